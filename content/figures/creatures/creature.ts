// A creature is a shape that follows a mood, a few numbers that its actions move.

import { inks, type Material } from "../../drawing/materials";
import type { Sculpture } from "../../drawing/solids";
import { Frame, type Vec } from "../../drawing/space";
import { Painter, type Stamp } from "../drawing/painter";
import type { Dab } from "../drawing/raster";

export interface Mood {
	/** Share of the stride or wing beat, 0 to 1. */
	phase: number;
	/** Above the ground and ahead of its place, in pixels. */
	lift: number;
	ahead: number;
	/** Taller (above 0) or flatter (below 0). */
	stretch: number;
	/** Degrees the body tips back. */
	rear: number;
	/** 0 calm, 1 mouth wide open. */
	bite: number;
	/** 0 alive, 1 lying still. */
	fallen: number;
	eyes: "open" | "shut" | "pain";
}

const CALM: Mood = { phase: 0, lift: 0, ahead: 0, stretch: 0, rear: 0, bite: 0, fallen: 0, eyes: "open" };
export const mood = (changes: Partial<Mood>): Mood => ({ ...CALM, ...changes });

interface CreatureAction {
	name: string;
	group: number;
	frames: readonly Mood[];
	delay: number;
	events?: readonly (readonly [number, string])[];
}

export interface Creature {
	/** Name of the sprite files. */
	key: string;
	materials: readonly Material[];
	actions: readonly CreatureAction[];
	/** Builds the shape and gives back what is painted on it. */
	shape(s: Sculpture, m: Mood, direction: number): Dab[];
}

export const cycle = (n: number, f: (t: number) => Partial<Mood>): Mood[] =>
	Array.from({ length: n }, (_, i) => mood({ phase: i / n, ...f(i / n) }));
export const wave = (t: number): number => Math.sin(t * 2 * Math.PI);

interface Temper {
	/** Its sounds begin with this. */
	voice: string;
	/** Walking frames at which a move sound is heard, and which one if not the voice's own. */
	steps?: readonly number[];
	stepSound?: string;
	stand?: Mood[];
	walk: Mood[];
	attack?: Mood[];
	die?: Mood[];
	pace?: number;
}

export function actions(t: Temper): CreatureAction[] {
	const cry = (moment: string): string => `${t.voice}_${moment}.wav`;
	return [
		{
			name: "stand",
			group: 0,
			frames: t.stand ?? cycle(4, (k) => ({ stretch: -0.05 + 0.05 * Math.cos(k * 2 * Math.PI) })),
			delay: 200,
		},
		{
			name: "walk",
			group: 1,
			frames: t.walk,
			delay: t.pace ?? 90,
			events: t.steps?.map((frame) => [frame, t.stepSound ?? cry("move")] as const),
		},
		{
			name: "attack",
			group: 2,
			frames: t.attack ?? [
				mood({ ahead: -3, stretch: -0.12, rear: 8 }),
				mood({ ahead: -5, stretch: -0.2, rear: 14, bite: 0.4 }),
				mood({ ahead: 6, lift: 7, stretch: 0.12, rear: 4, bite: 1 }),
				mood({ ahead: 12, lift: 2, stretch: 0.06, rear: -14, bite: 0.6 }),
				mood({ ahead: 5, stretch: -0.1 }),
			],
			delay: 90,
			events: [
				[1, cry("attack")],
				[3, "atk"],
			],
		},
		{
			name: "hurt",
			group: 3,
			frames: [
				mood({ ahead: -3, stretch: -0.12, rear: 14, eyes: "pain" }),
				mood({ ahead: -5, lift: 2, stretch: 0.05, rear: 20, eyes: "pain" }),
				mood({ ahead: -2, eyes: "pain" }),
			],
			delay: 90,
			events: [[0, cry("damage")]],
		},
		{
			name: "die",
			group: 4,
			frames: t.die ?? [
				mood({ ahead: -3, lift: 4, rear: 18, eyes: "pain" }),
				mood({ ahead: -4, lift: 2, fallen: 0.45, eyes: "pain" }),
				mood({ ahead: -4, fallen: 0.85, eyes: "shut" }),
				mood({ ahead: -4, fallen: 1, eyes: "shut" }),
			],
			delay: 130,
			events: [[0, cry("die")]],
		},
	];
}

/** For low bodies, which sink down instead of rolling over. */
export const sinking = (): Mood[] => [
	mood({ ahead: -3, lift: 3, rear: 14, eyes: "pain" }),
	mood({ ahead: -4, stretch: -0.2, eyes: "pain" }),
	mood({ ahead: -4, stretch: -0.42, eyes: "shut" }),
	mood({ ahead: -4, stretch: -0.5, eyes: "shut" }),
];

/** White, gleam of the iris, pupil, mouth, tongue or blush, tooth. */
export const ink = (name: string, iris: string, mouth = "#5a2436", blush = "#f08a7a"): Material =>
	inks(name, "#fffaf2", iris, "#2a1b2e", mouth, blush, "#fff3d6");

/** Faces stick to the solids of this group. */
export const FACE_GROUP = 1;
export const painter = (direction: number, face: Material): Painter =>
	new Painter(direction, face, "wipmbt", FACE_GROUP);

/** Two eyes at the same place on either side; `spread` tells how far they look apart. */
export function eyes(p: Painter, f: Frame, at: Vec, state: Mood["eyes"], open: Stamp, spread = 0.7): void {
	for (const side of [-1, 1]) {
		const pain = side < 0 ? ["p..", ".pp", "p.."] : ["..p", "pp.", "..p"];
		const stamp = { open, shut: ["...", "ppp"], pain }[state];
		p.stampOn(f.at(side * at[0], at[1], at[2]), f.way(side * spread, 0, 0.75), stamp);
	}
}

/** A body's place: lifted, moved ahead, tipped back, or rolled on its side when it has fallen. */
export const placed = (m: Mood, height: number): Frame =>
	new Frame([0, height * (1 - 0.35 * m.fallen) + m.lift, m.ahead]).turned(-m.rear, 0, 82 * m.fallen);
