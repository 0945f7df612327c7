// Turns solids into pixel art: per pixel one material and one of five tones, shadows of near parts on far ones, and
// dark lines where parts or the figure end.

import { type Material, TONES, Tone } from "../../drawing/materials";
import type { Solid } from "../../drawing/solids";
import { CELL } from "./camera";
import { AROUND, gather, pixelDepth, pixelLight, pixelOwner } from "./pixels";
import { ALL, type Box, clear, FINE, keep, reach, touched, wipe } from "./samples";
import { drawSolids } from "./triangles";

/** Pixel painted over a solid's group where that group is what one sees. */
export interface Dab {
	x: number;
	y: number;
	material: Material;
	tone: number;
	group: number;
}

/** Palette indexes, 0 where nothing is drawn, cut out of a sprite's cell where there is something. */
export interface Cut {
	left: number;
	top: number;
	width: number;
	height: number;
	pixels: Uint8Array;
}

/** What becomes one picture. */
export interface Drawing {
	solids: readonly Solid[];
	materials: readonly Material[];
	dabs?: readonly Dab[];
}

/** The light at which each tone ends, from glint to shade. */
const STEPS = [0.955, 0.8, 0.52, 0.3] as const;
const toneOf = (v: number): number => {
	let tone = 0;
	while (tone < STEPS.length && v < STEPS[tone]) tone++;
	return tone;
};

/** How far a part must stand out before it throws a shadow or gets a line around it. */
const SHADOW_GAP = 3.2;
const LINE_GAP = 2.4;

const pixelTone = new Uint8Array(CELL * CELL);
/** The picture in hand. */
const pixels = new Uint8Array(CELL * CELL);

export const render = (drawing: Drawing, direction: number): Cut => renderOver([], [drawing], direction)[0];

/**
 * Draws things that one body wears, each as a picture of its own that can later be laid over the body: they leave out
 * what it hides.
 */
export function renderOver(body: readonly Solid[], drawings: readonly Drawing[], direction: number): Cut[] {
	drawSolids(body, direction, 1);
	keep();
	const cuts = drawings.map((drawing) => {
		drawSolids(drawing.solids, direction, body.length + 1);
		const cut = paint(body, drawing, boxOf(drawing));
		wipe();
		return cut;
	});
	clear();
	return cuts;
}

/** How far beside a drawing its body still matters, for shadows and lines. */
const MARGIN = 4;

/** The pixels of a drawing, and what there is of its body around it and its dabs. */
function boxOf({ dabs = [] }: Drawing): Box {
	const frame = { ...reach };
	for (const { x, y } of dabs) {
		frame.left = Math.min(frame.left, x * FINE);
		frame.top = Math.min(frame.top, y * FINE);
		frame.right = Math.max(frame.right, (x + 1) * FINE);
		frame.bottom = Math.max(frame.bottom, (y + 1) * FINE);
	}
	const body = touched(
		{
			left: Math.floor(frame.left) - MARGIN * FINE,
			top: Math.floor(frame.top) - MARGIN * FINE,
			right: Math.ceil(frame.right) + MARGIN * FINE,
			bottom: Math.ceil(frame.bottom) + MARGIN * FINE,
		},
		true,
	);
	const own = touched(ALL);
	return {
		left: Math.floor(Math.min(own.left, body.left) / FINE),
		top: Math.floor(Math.min(own.top, body.top) / FINE),
		right: Math.floor(Math.max(own.right, body.right) / FINE),
		bottom: Math.floor(Math.max(own.bottom, body.bottom) / FINE),
	};
}

/** Stands where no solid is. */
const NOTHING: Solid = {
	material: { name: "nothing", tones: [], gloss: 0 },
	group: Number.NaN,
	lift: 0,
	points: [],
	normals: [],
	ring: false,
	closed: false,
};

function paint(body: readonly Solid[], { solids, materials, dabs = [] }: Drawing, box: Box): Cut {
	gather(box);
	const all = [NOTHING, ...body, ...solids];
	const slotOf = (m: Material): number => {
		const slot = materials.indexOf(m);
		if (slot < 0) throw new Error(`Material "${m.name}" is missing from the figure's list`);
		return 1 + slot * TONES;
	};
	/** Where a solid's tones begin in the palette; the body has none. */
	const slots = all.map((solid, i) => (i > body.length ? slotOf(solid.material) : 0));
	shade(box);
	soften(box, all);
	colour(box, all, slots);
	for (const { x, y, material, tone, group } of dabs) {
		const at = y * CELL + x;
		if (all[pixelOwner[at]]?.group === group) pixels[at] = slotOf(material) + tone;
	}
	outline(box, slots);
	return cutOut(box);
}

/** Light comes from the upper left, so a pixel lies in the shadow of one that is two rows up and one column left. */
function shade(box: Box): void {
	for (let y = Math.max(3, box.top); y <= box.bottom; y++) {
		for (let x = Math.max(2, box.left); x <= box.right; x++) {
			const at = y * CELL + x;
			if (!pixelOwner[at]) continue;
			const caster = at - 2 * CELL - 1;
			const shadow = pixelOwner[caster] && pixelDepth[caster] - pixelDepth[at] > SHADOW_GAP ? 0.24 : 0;
			pixelTone[at] = toneOf(pixelLight[at] - shadow);
		}
	}
}

/** A lone pixel of another tone reads as dirt; it takes the tone of its neighbours. */
function soften(box: Box, all: readonly Solid[]): void {
	for (let y = box.top + 1; y < box.bottom; y++) {
		for (let x = box.left + 1; x < box.right; x++) {
			const at = y * CELL + x;
			if (!pixelOwner[at]) continue;
			const { material } = all[pixelOwner[at]];
			const tone = pixelTone[at];
			let other = tone;
			for (let i = 0; i < 4; i++) {
				const beside = at + AROUND[i];
				if (all[pixelOwner[beside]].material !== material) continue;
				other = pixelTone[beside];
				if (other === tone) break;
			}
			pixelTone[at] = other;
		}
	}
}

/** Gives each pixel of the drawing its tone, or a line where something nearer begins. */
function colour(box: Box, all: readonly Solid[], slots: readonly number[]): void {
	for (let y = box.top; y <= box.bottom; y++) {
		for (let x = box.left; x <= box.right; x++) {
			const at = y * CELL + x;
			const owner = pixelOwner[at];
			const slot = slots[owner];
			if (!slot) continue;
			let tone = pixelTone[at];
			for (let i = 0; i < 4; i++) {
				const beside = at + AROUND[i];
				const other = pixelOwner[beside];
				if (other === owner || !slots[other] || pixelDepth[beside] - pixelDepth[at] <= LINE_GAP) continue;
				if (all[other].group !== all[owner].group) tone = slots[other] === slot ? Tone.deep : Tone.line;
			}
			pixels[at] = slot + tone;
		}
	}
}

/** The dark rim lies outside the shape, so thin limbs keep their colour. */
function outline(box: Box, slots: readonly number[]): void {
	for (let y = Math.max(1, box.top - 1); y <= Math.min(CELL - 2, box.bottom + 1); y++) {
		for (let x = Math.max(1, box.left - 1); x <= Math.min(CELL - 2, box.right + 1); x++) {
			const at = y * CELL + x;
			if (pixels[at]) continue;
			let nearest = pixelOwner[at] ? pixelDepth[at] : -1e9;
			for (let i = 0; i < 4; i++) {
				const beside = at + AROUND[i];
				const slot = slots[pixelOwner[beside]];
				if (!slot || pixelDepth[beside] <= nearest) continue;
				nearest = pixelDepth[beside];
				pixels[at] = slot + Tone.line;
			}
		}
	}
}

/** Takes the picture out of its cell, and leaves that empty. */
function cutOut(box: Box): Cut {
	let left = CELL;
	let right = -1;
	let top = CELL;
	let bottom = -1;
	for (let y = Math.max(0, box.top - 1); y <= Math.min(CELL - 1, box.bottom + 1); y++) {
		for (let x = Math.max(0, box.left - 1); x <= Math.min(CELL - 1, box.right + 1); x++) {
			if (!pixels[y * CELL + x]) continue;
			if (x < left) left = x;
			if (x > right) right = x;
			if (y < top) top = y;
			bottom = y;
		}
	}
	if (right < 0) return { left: 0, top: 0, width: 0, height: 0, pixels: new Uint8Array(0) };
	// Even sizes have a whole-pixel middle, on which every drawer agrees.
	const width = (right - left + 2) & ~1;
	const height = (bottom - top + 2) & ~1;
	const cut = new Uint8Array(width * height);
	for (let y = top; y <= bottom; y++) {
		const row = pixels.subarray(y * CELL + left, y * CELL + right + 1);
		cut.set(row, (y - top) * width);
		row.fill(0);
	}
	return { left, top, width, height, pixels: cut };
}
