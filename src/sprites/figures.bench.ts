// How long a new look takes to draw, without an engine.

import { readFileSync } from "node:fs";
import type { Measured } from "../../commands/measured";
import { parseACT } from "./actions";
import { type FigureAction, showAction } from "./figure-actions";
import { packFigure } from "./figure-sheet";
import { parseSPR } from "./images";

const ACTIONS: FigureAction[] = ["walk", "attack", "sit", "die", "cast", "idle", "hurt", "pickup"];
const LOOKS: [body: string, hair: string][] = [
	["knight_m", "hair_m_3"],
	["wizard_f", "hair_f_5"],
	["archer_f", "hair_f_2"],
	["thief_m", "hair_m_7"],
];

const file = (name: string): Buffer => readFileSync(new URL(`../../assets/hv/raw/${name}`, import.meta.url));

/**
 * Reading the files is left out of the time; parsing, choosing frames and packing are in it.
 */
function drawLook(body: string, hair: string): number {
	const files = [`${body}.spr`, `${body}.act`, `${hair}.spr`, `${hair}.act`, `pal_${hair}_1.pal`].map(file);
	const began = performance.now();
	const parts = {
		bodySpr: parseSPR(files[0]!),
		bodyAct: parseACT(files[1]!),
		hairSpr: parseSPR(files[2]!, files[4]),
		hairAct: parseACT(files[3]!),
	};
	// packFigure works step by step, so the empty loop is what runs it to its end.
	for (const action of ACTIONS) for (const _ of packFigure(showAction(parts, action).frames));
	return performance.now() - began;
}

export default async function measure(): Promise<Measured[]> {
	// Has to come before the others, whose runs find the code already warmed up.
	const first = drawLook(...LOOKS[0]!);
	// Twelve runs give each of the four looks three turns. They are sorted by number, since the
	// default order compares as text, and times[6], the upper of the two middle ones, is reported.
	const times = Array.from({ length: 12 }, (_, i) => drawLook(...LOOKS[i % LOOKS.length]!)).sort((a, b) => a - b);
	return [
		{ name: "the first look of a run, all eight actions", value: first, unit: "ms", reference: 60 },
		{ name: "a new look, all eight actions", value: times[times.length >> 1]!, unit: "ms", reference: 60 },
	];
}
