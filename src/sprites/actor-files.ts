// Monsters, townspeople and companions as their files tell of them, and the textures that their frames are packed into.

import { publishedSoundAliases } from "../data/companions";
import type { Scene } from "../engine/core";
import { uploadPixels } from "../engine/drawn-again";
import { blankPixels } from "../engine/give-back";
import { PixelArtTexture } from "../engine/pixel-art";
import { entryOf } from "../shell/entry-of";
import type { ActAsset } from "./actor";
import { shareOut } from "./frame-share";
import { copyFrame, type SprFrame } from "./images";
import { RAW } from "./looks";
import { castShade } from "./shadows";

const COMPANIONS = "app:///assets/hv/companions/";
const SOUNDS = "app:///assets/audio/monsters/";

export const isCompanion = (name: string): boolean => name.startsWith("companion_");

/** The sprite's files, without their endings. */
export function spriteFiles(type: string): string {
	if (isCompanion(type)) return COMPANIONS + type;
	return `${RAW}${type.startsWith("actor_") ? "actors" : "monsters"}/${type}`;
}

export const accessoryFile = (name: string): string => COMPANIONS + name;

export function soundFile(name: string): string {
	if (isCompanion(name)) return COMPANIONS + name;
	return SOUNDS + (name === "spore_move.wav" ? "spore_move1.wav" : name);
}

/** Companions name their sounds as the original files did; they are packaged under names of their own. */
export function packagedSounds(sounds: readonly string[]): string[] {
	const aliases = publishedSoundAliases();
	return sounds.map((name) => entryOf(aliases, name.replaceAll("\\", "/").toLowerCase()) ?? name);
}

const WIDTH = 1024;
const WIDEST = WIDTH - 2;

interface Limits {
	/** The tallest frame. */
	frame: number;
	/** The tallest texture. */
	texture: number;
	frameMessage: string;
	textureMessage: string;
}

/** For a sprite with a texture to itself. */
export const OWN: Limits = {
	frame: 4094,
	texture: 4096,
	frameMessage: "Actor frame exceeds atlas limit",
	textureMessage: "Actor atlas exceeds GPU limit",
};

/** For the one texture that a map's monsters share. */
export const SHARED: Limits = {
	frame: 2048,
	texture: 2048,
	frameMessage: "SPR frame exceeds GPU atlas size",
	textureMessage: "Monster sprite atlas exceeds 2048px",
};

/** An actor's layers hang from a plane this high above its feet. */
export const BASE_HEIGHT = 0.9;
const STANCE = { middle: BASE_HEIGHT, feet: 0.2, shade: 0.75 };

interface Piece {
	asset: ActAsset;
	index: number;
	image: SprFrame;
	x: number;
	y: number;
}

/** Sets the frames in rows, the tallest first, two clear pixels apart. */
export function packFrames(assets: readonly ActAsset[], limits: Limits): { pieces: Piece[]; height: number } {
	const pieces = assets.flatMap((asset) =>
		asset.pixels!.map((image, index): Piece => {
			if (image.width > WIDEST || image.height > limits.frame) throw new Error(limits.frameMessage);
			return { asset, index, image, x: 0, y: 0 };
		}),
	);
	pieces.sort((a, b) => b.image.height - a.image.height || b.image.width - a.image.width);
	let x = 1;
	let y = 1;
	let row = 0;
	for (const piece of pieces) {
		const { width, height } = piece.image;
		if (x + width + 1 > WIDTH) {
			x = 1;
			y += row + 2;
			row = 0;
		}
		if (y + height + 1 > limits.texture) throw new Error(limits.textureMessage);
		piece.x = x;
		piece.y = y;
		x += width + 2;
		row = Math.max(row, height);
	}
	let height = 1;
	while (height < y + row + 1) height *= 2;
	return { pieces, height };
}

function* drawPieces(pieces: readonly Piece[], height: number): Generator<void, Uint32Array> {
	const pixels = blankPixels(WIDTH * height);
	for (const { image, x, y } of pieces) {
		const start = (height - 1 - y) * WIDTH + x;
		copyFrame(image, { pixels, start, step: -WIDTH, width: image.width, height: image.height });
		yield;
	}
	return pixels;
}

/** Draws the packed frames into a texture and tells each asset where its own lie. */
export function* drawAtlas(
	assets: readonly ActAsset[],
	limits: Limits,
	scene: Scene,
): Generator<void, { texture: PixelArtTexture; frames: number; height: number }> {
	const { pieces, height } = packFrames(assets, limits);
	const pixels = yield* drawPieces(pieces, height);
	const places = new Map(assets.map((asset) => [asset, [] as NonNullable<ActAsset["uvFrames"]>[number][]]));
	for (const { asset, index, image, x, y } of pieces) {
		places.get(asset)![index] = {
			u: x / WIDTH,
			v: 1 - (y + image.height) / height,
			width: image.width / WIDTH,
			height: image.height / height,
		};
	}
	castShade(scene);
	const again = (): Promise<Uint32Array> => shareOut(drawPieces(pieces, height), "kinds");
	const sheet = yield* uploadPixels(scene, pixels, { width: WIDTH, height, again });
	const texture = new PixelArtTexture(scene, sheet, STANCE);
	for (const [asset, uvFrames] of places) {
		asset.uvFrames = uvFrames;
		delete asset.pixels;
	}
	return { texture, frames: pieces.length, height };
}
