// The small map in the corner: the picture of the current map, its warps, and the player's marker.

import { worldWarps } from "../data/warps";
import { Image, Rectangle } from "../engine/gui";
import type { Gameplay } from "../game/gameplay";
import type { CollisionGrid } from "../maps/map";
import { entryOf } from "../shell/entry-of";
import { MINIMAP } from "./hud";

declare module "../game/gameplay" {
	interface Gameplay {
		updateMinimap(map?: string): void;
		/** What of the current map it shows. */
		minimapPart: Part;
		/** Moves the player's marker; shares of the map's width from the west and of its height from the north. */
		placeMinimapMarker(east: number, south: number): void;
	}
}

/** Warps closer than this on both axes share a dot. */
const APART = 8;

const within = (share: number): number => Math.min(1, Math.max(0, share));
const offset = (share: number, size: number): number => Math.round(within(share) * size - size / 2);

/** Which cells get a dot. */
export function warpDots<T extends { x: number; y: number }>(warps: readonly T[]): T[] {
	const dots: T[] = [];
	for (const warp of warps) {
		const near = dots.some((dot) => Math.abs(dot.x - warp.x) < APART && Math.abs(dot.y - warp.y) < APART);
		if (!near) dots.push(warp);
	}
	return dots;
}

type Ground = Pick<CollisionGrid, "width" | "height" | "isCellWalkable">;

/** Shares of a map, from its north-west corner. */
interface Part {
	left: number;
	top: number;
	width: number;
	height: number;
}

const WHOLE: Part = { left: 0, top: 0, width: 1, height: 1 };
/** Cells about a room. */
const MARGIN = 2;

/** What of a map is worth showing: a room may take only a corner of it. */
export function openPart(ground: Ground): Part {
	const { width, height } = ground;
	const box = { west: width, east: -1, south: height, north: -1 };
	for (let y = 0; y < height; y++)
		for (let x = 0; x < width; x++) {
			if (!ground.isCellWalkable(x, y)) continue;
			box.west = Math.min(box.west, x);
			box.east = Math.max(box.east, x);
			box.south = Math.min(box.south, y);
			box.north = y;
		}
	const [across, up] = [box.east - box.west + 1, box.north - box.south + 1].map((cells) => cells + 2 * MARGIN);
	if (box.north < 0 || (across! > width / 2 && up! > height / 2)) return WHOLE;
	const left = (box.west - MARGIN) / width;
	const top = (height - box.north - 1 - MARGIN) / height;
	return { left: within(left), top: within(top), width: across! / width, height: up! / height };
}

export function installMinimap(game: Gameplay): void {
	game.minimapPart = WHOLE;
	const across = (share: number, size: number): number => {
		const { left, width } = game.minimapPart;
		return offset((share - left) / width, size);
	};
	const down = (share: number, size: number): number => {
		const { top, height } = game.minimapPart;
		return offset((share - top) / height, size);
	};

	/** Pictures have their size once they are loaded. */
	function cutOut(image: Image): void {
		const { imageWidth, imageHeight } = image;
		const { left, top, width, height } = game.minimapPart;
		image.sourceLeft = left * imageWidth;
		image.sourceTop = top * imageHeight;
		image.sourceWidth = width * imageWidth;
		image.sourceHeight = height * imageHeight;
	}

	game.updateMinimap = (wanted) => {
		const map = wanted || game.currentMap || "dovezave";
		const content = game.mapContent;
		const grid = game.gat;
		game.minimapPart = grid ? openPart(grid) : WHOLE;
		if (game.minimapImg) {
			game.minimapImg.source = content?.files?.["minimap.png"]
				? `${content.base}minimap.png`
				: `app:///assets/hv/minimaps/${map}.png`;
			game.minimapImg.stretch = Image.STRETCH_FILL;
			if (game.minimapImg.isLoaded) cutOut(game.minimapImg);
			else game.minimapImg.onImageLoadedObservable.addOnce(cutOut);
		}
		const layer = game.minimapWarpContainer;
		if (!layer) return;
		for (const dot of [...layer.children]) dot.dispose();
		const unknown = map === "dovezave" ? { width: 312, height: 392 } : { width: 360, height: 360 };
		const { width, height } = grid ?? unknown;
		const size = game.minimapInnerSize || MINIMAP;
		for (const { x, y } of warpDots(entryOf(worldWarps, map) ?? [])) {
			const dot = new Rectangle("warpDot");
			dot.widthInPixels = 10;
			dot.heightInPixels = 10;
			dot.leftInPixels = across(x / width, size);
			dot.topInPixels = down((height - y) / height, size);
			dot.background = "#c084fc";
			dot.color = "#ffffff";
			dot.thickness = 1;
			dot.cornerRadius = 2;
			dot.isHitTestVisible = false;
			layer.addControl(dot);
		}
	};

	game.placeMinimapMarker = (east, south) => {
		const marker = game.minimapPlayerMarker;
		if (!marker) return;
		const size = game.minimapInnerSize || MINIMAP;
		marker.leftInPixels = across(east, size);
		marker.topInPixels = down(south, size);
		marker.rotation = (game.direction * Math.PI) / 4;
	};
}
