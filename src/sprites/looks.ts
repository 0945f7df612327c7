// A character's look: what it is called, which files it is drawn from, and those files read once for everyone who wears it.

import { publishedEquipment } from "../data/appearance";
import type { RenderJob } from "../data/jobs";
import { characterData } from "../data/jobs";
import type { readBytes } from "../engine/files";
import { type ActFile, readActions } from "./actions";
import type { FigureParts } from "./figure-sheet";
import { shareOut } from "./frame-share";
import { parseSPR } from "./images";

/** A job name, or the job to draw; without one the look is a Novice's. */
export type FigureJob = RenderJob | string | null | undefined;

export interface Look {
	g: "f" | "m";
	/** Hair style, 1 to 8. */
	h: number;
	/** Hair colour, 0 to 7. */
	c: number;
	jobKey: string;
	key: string;
}

export interface ParsedCharacter extends FigureParts, Look {
	/** The job asks for a dye that there is no palette for. */
	paletteMissing: boolean;
}

export const RAW = "app:///assets/hv/raw/";
export const EQUIPMENT = "app:///assets/hv/equipment/";

const clamp = (value: number, least: number, most: number): number => Math.min(most, Math.max(least, value));

export const sexLetter = (gender: unknown): "f" | "m" =>
	gender === "f" || gender === "F" || gender === "Female" ? "f" : "m";

export function lookOf(gender: unknown, hairStyle?: number, hairColor?: number, job?: FigureJob): Look {
	const g = sexLetter(gender);
	const h = clamp(Number(hairStyle) || 1, 1, 8);
	const c = clamp(Number(hairColor) || 0, 0, 7);
	const jobKey = characterData.spriteKey(job);
	return { g, h, c, jobKey, key: `${jobKey}_${g}_h${h}_c${c}` };
}

interface LookFiles {
	body: string;
	actions: string;
	hair: string;
	hairActions: string;
	hairColours: string;
	dye?: string;
	dyeMissing: boolean;
}

function filesOf(look: Look, job: FigureJob): LookFiles {
	const { g, h, c } = look;
	const equipment = publishedEquipment();
	const drawn = typeof job === "object" && job ? job : undefined;
	const source = drawn && `${characterData.sourceJobId(drawn)}/${g}`;
	const own = source ? equipment?.bodySources[source] : undefined;
	const body = `${RAW}${drawn ? characterData.spriteKey(drawn.name) : look.jobKey}_${g}`;
	const dye = drawn?.clothColor ? equipment?.clothPalettes[`${source}/${drawn.clothColor}`] : undefined;
	return {
		body: own ? EQUIPMENT + own.spr : `${body}.spr`,
		actions: own ? EQUIPMENT + own.act : `${body}.act`,
		hair: `${RAW}hair_${g}_${h}.spr`,
		hairActions: `${RAW}hair_${g}_${h}.act`,
		hairColours: `${RAW}pal_hair_${g}_${h}_${c}.pal`,
		dye: dye && EQUIPMENT + dye,
		dyeMissing: Boolean(drawn?.clothColor && !dye),
	};
}

/** Actions by their file, for as long as anyone has them: looks that differ in colours move alike. */
const actionsInUse = new Map<string, WeakRef<ActFile>>();

function* sharedActions(path: string, file: ArrayBuffer): Generator<void, ActFile> {
	const known = actionsInUse.get(path)?.deref();
	if (known) return known;
	const actions = yield* readActions(file);
	actionsInUse.set(path, new WeakRef(actions));
	return actions;
}

export async function loadLook(look: Look, job: FigureJob, read: typeof readBytes): Promise<ParsedCharacter> {
	const files = filesOf(look, job);
	// To ask for a file takes a slow phone a few milliseconds, and a town's people wear hundreds of them.
	const ask = (file: string): Promise<Promise<ArrayBuffer>> =>
		shareOut(
			(function* () {
				yield;
				return read(file);
			})(),
		);
	const [body, actions, hair, hairActions, hairColours, dye] = await Promise.all([
		ask(files.body),
		ask(files.actions),
		ask(files.hair),
		ask(files.hairActions),
		ask(files.hairColours),
		files.dye ? ask(files.dye) : undefined,
	]);
	const parts = await shareOut(
		(function* (): Generator<void, FigureParts> {
			const bodySpr = parseSPR(body, dye);
			const bodyAct = yield* sharedActions(files.actions, actions);
			const hairSpr = parseSPR(hair, hairColours);
			const hairAct = yield* sharedActions(files.hairActions, hairActions);
			return { bodySpr, bodyAct, hairSpr, hairAct };
		})(),
	);
	if (files.dyeMissing) {
		const { classId, clothColor } = job as RenderJob;
		console.log(`[SPRITE_PARSER] Original cloth palette unavailable: ${classId}/${look.g}/${clothColor}`);
	}
	return { ...parts, ...look, paletteMissing: files.dyeMissing };
}
