// The sprites of things worn. Everyone in a scene who wears the same shares one; it goes with the last of them.

import type { Scene } from "../engine/core";
import { uploadPixels } from "../engine/drawn-again";
import { type Four, PixelArtTexture } from "../engine/pixel-art";
import { type ActFile, readActions } from "./actions";
import type { EquipmentManifest } from "./equipment-parts";
import { shareOut } from "./frame-share";
import { copyFrame, parseSPR, type SprFrame } from "./images";
import { EQUIPMENT } from "./looks";
import { spriteParser } from "./sprite-parser";

const PAGE = 2048;
/**
 * A frame starts at pixel 1 and needs a clear pixel after it, so 2046 is the most that fits a side
 * of 2048.
 */
const LARGEST = PAGE - 2;

interface PackedFrame {
	x: number;
	y: number;
	w: number;
	h: number;
	page: number;
	/** Left, bottom, right and top, 0 to 1 from the texture's lower left corner. */
	uv: Four;
}

export interface EquipmentAsset {
	key: string;
	actions: ActFile;
	/** How many frames have a palette; the true-colour ones follow. */
	indexed: number;
	/** Pieces that are drawn from it. */
	references: number;
	/**
	 * One for each page, so a frame's `page` is the index here.
	 */
	textures: PixelArtTexture[];
	frames: PackedFrame[];
}

/**
 * Rounds up to a power of two: 23 gives 32, and 0 gives 1.
 */
const powerFrom = (least: number): number => 2 ** Math.ceil(Math.log2(Math.max(1, least)));

/** Sets the frames in rows, in their own order, on as many pages as it takes; clear pixels between. */
export function packEquipment(images: readonly { width: number; height: number }[]) {
	let area = 0;
	let widest = 1;
	for (const { width, height } of images) {
		if (width > LARGEST || height > LARGEST) throw new Error("Equipment sprite exceeds atlas size");
		area += (width + 2) * (height + 2);
		widest = Math.max(widest, width + 2);
	}
	// About the side of a square that holds everything, but never narrower than the widest frame.
	// Frames of 10×20 and 30×5 have an area of 488, whose root rounds up to 23; the widest needs
	// 32, so the width is 32.
	const width = powerFrom(Math.min(PAGE, Math.max(widest, Math.ceil(Math.sqrt(area)))));
	const used = [1];
	let [x, y, row] = [1, 1, 0];
	const frames = images.map(({ width: w, height: h }): PackedFrame => {
		// In that example x is 13 after the first frame, and 13 + 30 + 1 exceeds 32, so the second
		// starts a row at y = 1 + 20 + 2 = 23. This must come before the page check, which needs
		// the new y.
		if (x + w + 1 > width) [x, y, row] = [1, y + row + 2, 0];
		if (y + h + 1 > PAGE) {
			[x, y, row] = [1, 1, 0];
			used.push(1);
		}
		const page = used.length - 1;
		const frame: PackedFrame = { x, y, w, h, page, uv: [0, 0, 0, 0] };
		x += w + 2;
		row = Math.max(row, h);
		used[page] = Math.max(used[page]!, y + h + 1);
		return frame;
	});
	// A page's height is known only once its last frame is placed, so the `uv` values have to wait
	// until here.
	const heights = used.map(powerFrom);
	for (const frame of frames) {
		const high = heights[frame.page]!;
		frame.uv = [frame.x / width, 1 - (frame.y + frame.h) / high, (frame.x + frame.w) / width, 1 - frame.y / high];
	}
	return { width, heights, frames };
}

function* drawPages(
	scene: Scene,
	images: readonly SprFrame[],
): Generator<void, Pick<EquipmentAsset, "textures" | "frames">> {
	const { width, heights, frames } = packEquipment(images);
	function* draw(page: number): Generator<void, Uint32Array> {
		const height = heights[page]!;
		const pixels = new Uint32Array(width * height);
		for (const [index, { x, y, w, h, page: at }] of frames.entries()) {
			if (at !== page) continue;
			// Rows are stored from the bottom up while y counts from the top. This is the frame's
			// top row, and the negative step walks down the picture from there.
			const start = (height - 1 - y) * width + x;
			copyFrame(images[index]!, { pixels, start, step: -width, width: w, height: h });
			if (index % 8 === 7) yield;
		}
		return pixels;
	}
	yield;
	const textures: PixelArtTexture[] = [];
	for (const [page, height] of heights.entries()) {
		// Holds on to the images and their layout, so that this page alone can be drawn anew.
		const again = (): Promise<Uint32Array> => shareOut(draw(page), "later");
		const sheet = yield* uploadPixels(scene, yield* draw(page), { width, height, again });
		textures.push(new PixelArtTexture(scene, sheet));
	}
	return { textures, frames };
}

export class EquipmentSpriteShelf {
	readonly assets = new Map<string, EquipmentAsset>();
	readonly pending = new Map<string, Promise<EquipmentAsset>>();

	constructor(private readonly scene: Scene) {}

	/** Each call wants a release. */
	async acquire(manifest: EquipmentManifest, id: string): Promise<EquipmentAsset> {
		let asset = this.assets.get(id);
		if (!asset) {
			let loading = this.pending.get(id);
			if (!loading) {
				// Whoever asks meanwhile awaits this same promise. A failed load is forgotten too,
				// so the next call tries again.
				loading = this.read(manifest, id).finally(() => this.pending.delete(id));
				this.pending.set(id, loading);
			}
			asset = await loading;
		}
		// Counted only after the load, so a call that fails owes no release.
		asset.references += 1;
		return asset;
	}

	release(asset: EquipmentAsset): void {
		asset.references -= 1;
		if (asset.references > 0) return;
		for (const texture of asset.textures) texture.dispose();
		// Another asset may have taken the key since; that one has to stay.
		if (this.assets.get(asset.key) === asset) this.assets.delete(asset.key);
	}

	private async read(manifest: EquipmentManifest, id: string): Promise<EquipmentAsset> {
		const files = manifest.sprites[id];
		if (!files) throw new Error(`Equipment sprite unavailable: ${id}`);
		const [spr, act] = await Promise.all([files.spr, files.act].map((name) => spriteParser.loadFile(EQUIPMENT + name)));
		const { frames, indexedCount } = parseSPR(spr!);
		const actions = await shareOut(readActions(act!), "later");
		const drawn = await shareOut(drawPages(this.scene, frames), "later");
		const asset = { key: id, actions, indexed: indexedCount, references: 0, ...drawn };
		// Stored before the promise settles, so the asset can already be found here when its
		// `pending` entry goes.
		this.assets.set(id, asset);
		return asset;
	}
}
