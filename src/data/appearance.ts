// How player characters look and sound: bodies, dyes, attack motions and weapon sounds, and the forms that marriage
// and adoption add.

import equipment from "./made/equipment";
import family from "./made/family-appearance";

/** File names in the equipment folder. */
export interface BodySource {
	spr: string;
	act: string;
}

/** Weapon type to attack motion 0, 1 or 2. */
type Motions = Record<string, number>;

export interface SwingCue {
	file: string;
	/** Fraction of the attack after which it starts. */
	time: number;
}

/** As the table is stored: most jobs swing alike. */
interface AlikeSwings {
	drawn: string[];
	cues: Record<string, SwingCue[]>;
}

export interface EquipmentData {
	/** By job id; a pair holds the women's motions first. */
	weaponActions: Record<string, Motions | [Motions, Motions]>;
	weaponTypesByView: Record<string, number>;
	/** By "<source job id>/<f|m>". */
	bodySources: Record<string, BodySource>;
	/** By "<source job id>/<f|m>/<cloth colour>". */
	clothPalettes: Record<string, string>;
	soundFiles: string[];
	/** The server's status whose first value is the pushed cart's type. */
	cartStatus: number;
	/** By "<drawn job id>/<f|m>", then by attack action. */
	attackCues: Record<string, Record<string, SwingCue[]>>;
	weaponHitSounds: Record<string, string>;
}

export const equipmentData: EquipmentData = {
	...equipment,
	attackCues: Object.fromEntries(
		(equipment.attackCues as AlikeSwings[]).flatMap(({ drawn, cues }) => drawn.map((who) => [who, cues])),
	),
};

/** What readers go by: the table that stands published now, this one or a later one in its place. */
export const publishedEquipment = (): EquipmentData | undefined => globalThis.HV_EQUIPMENT_DATA;

export interface FamilyAppearance {
	schema: number;
	/** Baby job id to the job it is the child form of. */
	babyBaseJobs: Record<string, number>;
	actorScale: number;
	weddingBodies: Record<string, BodySource>;
}

export const familyAppearance: FamilyAppearance = family;

/** Wedding dress is drawn by the ordinary body look-up. */
export function dressWeddings(equipment: EquipmentData): void {
	Object.assign(equipment.bodySources, familyAppearance.weddingBodies);
}

const wedding = (name: string, width: number, height: number) =>
	[name, { file: `${name}.png`, width, height }] as const;

interface CutinPortrait {
	file: string;
	width: number;
	height: number;
}

export const npcCutins = {
	schema: 1,
	/** Where the fields of the cut-in packet stand. */
	wire: { id: 435, length: 67, nameOffset: 2, nameBytes: 64, typeOffset: 66 },
	/** Option bits of the costumes in which nothing can be cast. */
	costumeOptions: 939855872,
	portraits: Object.fromEntries([
		wedding("wedding_bomars01", 320, 480),
		wedding("wedding_bomars02", 320, 480),
		wedding("wedding_bomars03", 320, 480),
		wedding("wedding_marry01", 323, 482),
		wedding("wedding_marry02", 323, 482),
	]) as Record<string, CutinPortrait>,
};
