// The small map in the corner: the picture of the current map, its warps, and the player's marker.

import { worldWarps } from "../data/warps";
import { Image, Rectangle } from "../engine/gui";
import type { Gameplay } from "../game/gameplay";
import { entryOf } from "../shell/entry-of";
import { MINIMAP } from "./hud";

declare module "../game/gameplay" {
	interface Gameplay {
		updateMinimap(map?: string): void;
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

export function installMinimap(game: Gameplay): void {
	game.updateMinimap = (wanted) => {
		const map = wanted || game.currentMap || "dovezave";
		const content = game.mapContent;
		const grid = game.gat;
		if (game.minimapImg) {
			game.minimapImg.source = content?.files?.["minimap.png"]
				? `${content.base}minimap.png`
				: `app:///assets/hv/minimaps/${map}.png`;
			game.minimapImg.stretch = Image.STRETCH_FILL;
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
			dot.leftInPixels = offset(x / width, size);
			dot.topInPixels = offset((height - y) / height, size);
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
		marker.leftInPixels = offset(east, size);
		marker.topInPixels = offset(south, size);
		marker.rotation = (game.direction * Math.PI) / 4;
	};
}
