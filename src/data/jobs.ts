// Jobs: their names, which of them is drawn for a character, and how large.

import { publishedEquipment } from "./appearance";

/** A job in a drawn form of its own: mounted, in wedding dress, a baby, or dyed. Every other is drawn by its name. */
export interface RenderJob {
	classId: number;
	name: string;
	/** 0 is the sprite's own palette. */
	clothColor: number;
}

/** Wherever a job is taken it may be the job to draw, a job id or a job name. */
type Job = RenderJob | number | string;

const JOB_NAMES = [
	"Novice",
	"Swordman",
	"Mage",
	"Archer",
	"Acolyte",
	"Merchant",
	"Thief",
	"Knight",
	"Priest",
	"Wizard",
	"Blacksmith",
	"Hunter",
	"Assassin",
	"Knight",
	"Crusader",
	"Monk",
	"Sage",
	"Rogue",
	"Alchemist",
	"Bard",
	"Dancer",
	"Crusader",
	"Wedding",
	"Super Novice",
] as const;

const MOUNTED_KNIGHT = 13;
const MOUNTED_CRUSADER = 21;
const WEDDING = 22;
export const SUPER_NOVICE = 23;
const FIRST_BABY = 4023;
export const BABY_SUPER_NOVICE = 4045;

const MOUNTED_OPTION = 32;
const WEDDING_OPTION = 4096;

/** Job id on foot to job id in the saddle. */
const MOUNTED = new Map([
	[7, MOUNTED_KNIGHT],
	[14, MOUNTED_CRUSADER],
	[FIRST_BABY + 7, FIRST_BABY + MOUNTED_KNIGHT],
	[FIRST_BABY + 14, FIRST_BABY + MOUNTED_CRUSADER],
]);

/** Baby job id to the job it is the child form of. There is no baby in wedding dress. */
const BABY_BASES = new Map([
	...Array.from({ length: WEDDING }, (_, base) => [FIRST_BABY + base, base] as const),
	[BABY_SUPER_NOVICE, SUPER_NOVICE] as const,
]);

const JOBS = new Map<number, string>([
	...JOB_NAMES.entries(),
	...[...BABY_BASES].map(([baby, base]) => [baby, `Baby ${JOB_NAMES[base]}`] as const),
]);

const plain = (name: string): string => name.toLowerCase().replace(/[ _-]/g, "");

const JOB_IDS = new Map<string, number>();
for (const [id, name] of JOBS) if (!JOB_IDS.has(plain(name))) JOB_IDS.set(plain(name), id);

const KEYED_BY_NAME = new Set(
	["swordman", "archer", "acolyte", "merchant", "thief", "knight", "priest", "blacksmith", "hunter", "assassin"].concat(
		["crusader", "monk", "sage", "rogue", "alchemist", "bard", "dancer"],
	),
);

/** Weapon types of a weapon in each hand, by the two types in ascending order. */
const DUAL_WEAPONS = new Map([
	["1/1", 25],
	["2/2", 26],
	["6/6", 27],
	["1/2", 28],
	["1/6", 29],
	["2/6", 30],
]);

/** Left-hand views above this are weapons, named by their item id; lower ones are shields. */
export const LAST_SHIELD_VIEW = 500;

const BABY_SCALE = 0.8;

interface SavedBody {
	unscaled: Float32Array;
	foot: number;
	scale: number;
}

/** Goes with its mesh. */
const bodies = new WeakMap<object, SavedBody>();

interface BodyMesh {
	getVerticesData(kind: string): ArrayLike<number> | null;
	setVerticesData(kind: string, data: Float32Array, updatable?: boolean): unknown;
	refreshBoundingInfo?(): unknown;
}

const isRecord = (value: unknown): value is RenderJob => typeof value === "object" && value !== null;

function nameKey(name: string | undefined | null): string {
	const word = plain(name || "Novice").replace(/^baby/, "");
	if (word === "wedding") return "wedding";
	if (word.includes("supernovice")) return "super_novice";
	if (word.includes("highwizard")) return "high_wizard";
	if (word.includes("wizard")) return "wizard";
	if (word === "mage" || word === "magician") return "mage";
	if (word === "swordsman") return "swordman";
	return KEYED_BY_NAME.has(word) ? word : "novice";
}

export const characterData = {
	/** 0 for a name that no job bears. */
	jobId(job: Job | undefined | null): number {
		if (isRecord(job)) return job.classId;
		if (typeof job === "number") return job;
		const word = plain(job || "Novice")
			.replace("magician", "mage")
			.replace("swordsman", "swordman");
		return JOB_IDS.get(word) ?? 0;
	},

	jobName(character: { class?: number | string; job?: string } | number | string | undefined | null): string {
		if (typeof character !== "object" || character === null)
			return JOBS.get(character == null ? 0 : Number(character)) ?? "Novice";
		return (JOBS.get(Number(character.class ?? Number.NaN)) ?? character.job) || "Novice";
	},

	/** The name under which sprite caches keep a drawn form, and the start of its body's file name. */
	spriteKey(job: Job | undefined | null): string {
		if (!isRecord(job)) return nameKey(typeof job === "string" ? job : undefined);
		const source = characterData.sourceJobId(job);
		const riding = source === MOUNTED_KNIGHT || source === MOUNTED_CRUSADER ? `_riding${source}` : "";
		const baby = characterData.isBaby(job) ? `_baby${job.classId}` : "";
		return `${nameKey(job.name)}${riding}${baby}${job.clothColor ? `_d${job.clothColor}` : ""}`;
	},

	renderJob(
		classId: number | string | undefined,
		name?: string,
		clothColor?: number | string,
		options?: number,
	): RenderJob | string {
		const known = typeof classId === "number" && Number.isInteger(classId);
		let id = known ? classId : characterData.jobId(name);
		if ((options ?? 0) & MOUNTED_OPTION) id = MOUNTED.get(id) ?? id;
		if ((options ?? 0) & WEDDING_OPTION) id = WEDDING;
		const dye = Math.min(65535, Math.max(0, Math.trunc(Number(clothColor)) || 0));
		const label = id === WEDDING ? "Wedding" : (known && JOBS.get(id)) || name || characterData.jobName(id);
		const ownForm = id === MOUNTED_KNIGHT || id === MOUNTED_CRUSADER || id === WEDDING || BABY_BASES.has(id);
		return ownForm || dye ? { classId: id, name: label, clothColor: dye } : label;
	},

	isBaby: (job: Job | undefined | null): boolean => BABY_BASES.has(characterData.jobId(job)),

	/** What somebody of this job is as an adopted child. */
	babyId: (job: number): number => (job === SUPER_NOVICE ? BABY_SUPER_NOVICE : FIRST_BABY + job),

	/** The job whose body, palettes and attack motions are used: a baby's is the adult's. */
	sourceJobId(job: Job | undefined | null): number {
		const id = characterData.jobId(job);
		return BABY_BASES.get(id) ?? id;
	},

	actorScale: (job: Job | undefined | null): number => (characterData.isBaby(job) ? BABY_SCALE : 1),

	/** Shrinks a body toward its feet, always from the unscaled shape, so that repeated changes never add up. */
	applyRenderScale(mesh: BodyMesh | undefined | null, job: Job | undefined | null): void {
		if (!mesh?.getVerticesData || !mesh.setVerticesData) return;
		const scale = characterData.actorScale(job);
		let body = bodies.get(mesh);
		if ((body?.scale ?? 1) === scale) return;
		if (!body) {
			const now = mesh.getVerticesData("position");
			if (!now?.length) return;
			const unscaled = Float32Array.from(now);
			let foot = Number.POSITIVE_INFINITY;
			for (let i = 1; i < unscaled.length; i += 3) foot = Math.min(foot, unscaled[i]!);
			body = { unscaled, foot, scale: 1 };
			bodies.set(mesh, body);
		}
		const { unscaled, foot } = body;
		const scaled = unscaled.slice();
		for (let i = 0; i < scaled.length; i += 3) {
			scaled[i] = unscaled[i]! * scale;
			scaled[i + 1] = scale === 1 ? unscaled[i + 1]! : foot + (unscaled[i + 1]! - foot) * scale;
		}
		mesh.setVerticesData("position", scaled, true);
		mesh.refreshBoundingInfo?.();
		body.scale = scale;
	},

	dualWeaponType(right: number, left: number): number {
		return DUAL_WEAPONS.get(right < left ? `${right}/${left}` : `${left}/${right}`) ?? right;
	},

	weaponType(view: number | undefined, leftView?: number): number {
		const types = publishedEquipment()?.weaponTypesByView;
		const typeOf = (id: number | undefined): number => types?.[String(id ?? 0)] ?? 0;
		const right = typeOf(view);
		const left = (leftView ?? 0) > LAST_SHIELD_VIEW ? typeOf(leftView) : 0;
		return left ? characterData.dualWeaponType(right, left) : right;
	},
};

export type CharacterData = typeof characterData;
