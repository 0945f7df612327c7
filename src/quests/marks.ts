// Marks for people who have something to do with the player's quests: over their heads, and on the small map, where they
// show before one sees the person.

import table from "../data/made/quest-markers";
import { Container, Image } from "../engine/gui";
import type { Gameplay } from "../game/gameplay";
import type { ServerEvent } from "../net/events";
import { HV_TCP_DATA } from "../net/tables";
import { isTownsfolk } from "../net/unit-kinds";
import { entryOf } from "../shell/entry-of";
import { extend } from "../shell/extend";

type Mark = Pick<ServerEvent<"questNpcMarker">, "id" | "x" | "y" | "effect" | "color">;

/**
 * file and folder make the address of the picture. The other fields go to hangSign together, as
 * its sheet.
 */
interface Bubble {
	file: string;
	folder?: string;
	cell: number;
	columns: number;
	frames: number;
	delay: number;
}

/**
 * The size is that of the picture file; it is multiplied by DOT_SCALE before it is drawn.
 */
interface Dot {
	file: string;
	width: number;
	height: number;
}

const bubbles = table.icons as Readonly<Record<string, Bubble>>;
/**
 * The keys join effect and colour with an underscore, while the bubbles go by effect alone.
 */
const dots = table.minimap as Readonly<Record<string, Dot>>;

/**
 * The number of marks kept at one time; take makes room when it is reached.
 */
const MOST = 512;
/**
 * Signs are hung and taken down under this name, so both calls must use the same one.
 */
const KIND = "quest";
const BUBBLE = { side: 256, up: 110 };
/** The pictures on the small map are drawn for half a screen. */
const DOT_SCALE = 2;

const within = (value: number, most: number): number => Math.min(most, Math.max(-most, value));

/** Where a cell's picture stands on the small map, from its middle; the whole picture stays on it. */
export function dotPlace(
	{ x, y }: { x: number; y: number },
	grid: { width: number; height: number },
	side: number,
	dot: { width: number; height: number },
): { left: number; top: number } {
	const across = x / grid.width;
	// Cells count upwards and the screen counts downwards, so y is turned over: 150 on a grid 200
	// high gives 0.25 from the top.
	const down = (grid.height - y) / grid.height;
	return {
		left: Math.round(within(across * side - side / 2, (side - dot.width) / 2)),
		top: Math.round(within(down * side - side / 2, (side - dot.height) / 2)),
	};
}

export function installQuestMarkers(game: Gameplay): void {
	// What the server has told, whether or not it can be drawn yet. The images in shown are a part
	// of these, and both go by the unit's id.
	const marks = new Map<number, Mark>();
	const shown = new Map<number, Image>();
	let layer: Container | undefined;

	function hang({ id, effect }: Mark): void {
		const bubble = entryOf(bubbles, effect);
		// The sign is taken down but the mark is kept, so unitShown can hang it once the unit is
		// there.
		if (!bubble || !isTownsfolk(game.serverEntity(id)?.serverKind)) {
			game.takeSign(id, KIND);
			return;
		}
		const { file, folder = "emotes", ...sheet } = bubble;
		const address = `app:///assets/hv/${folder}/${file}`;
		game.hangSign(id, KIND, { picture: { address, side: BUBBLE.side, sheet }, up: BUBBLE.up });
	}

	function dropDot(id: number): void {
		shown.get(id)?.dispose();
		shown.delete(id);
	}

	function applyQuestMinimapMarker(mark: Mark): void {
		const { id, x, y, effect, color } = mark;
		const { gat: grid, minimapInnerSize: side } = game;
		const dot = entryOf(bubbles, effect) && entryOf(dots, `${effect}_${color}`);
		// The dot goes away when there is nothing to draw it on, no picture for it, or a cell
		// beyond the grid. The mark stays, and the next refresh tries again.
		if (!layer || !grid || !dot || x >= grid.width || y >= grid.height) {
			dropDot(id);
			return;
		}
		const image = shown.get(id) ?? new Image(`questDot${id}`);
		if (!shown.has(id)) {
			// The dots lie over the small map and mustn't catch touches meant for it.
			image.isHitTestVisible = false;
			layer.addControl(image);
			shown.set(id, image);
		}
		const address = `app:///assets/hv/quest_markers/${dot.file}`;
		// This runs for every mark at each update of the small map, so the source is written only
		// when the picture is another one.
		if (image.source !== address) image.source = address;
		const size = { width: DOT_SCALE * dot.width, height: DOT_SCALE * dot.height };
		// dotPlace needs the size as drawn, not that of the file, or dots at the rim would stick
		// out.
		const { left, top } = dotPlace(mark, grid, side, size);
		image.width = `${size.width}px`;
		image.height = `${size.height}px`;
		image.left = `${left}px`;
		image.top = `${top}px`;
	}

	const refreshQuestMinimapMarkers = (): void => {
		for (const mark of marks.values()) applyQuestMinimapMarker(mark);
	};

	function drop(id: number): void {
		// Units vanish all the time and few have a mark, so an unknown id ends here and no sign is
		// touched.
		if (!marks.delete(id)) return;
		game.takeSign(id, KIND);
		dropDot(id);
	}

	function clearQuestMarkers(): void {
		for (const id of [...marks.keys()]) drop(id);
	}

	function take(mark: Mark): void {
		// A mark that is already known is replaced without making room. For a new one at 512, the
		// lowest id goes, which needn't be the oldest.
		if (!marks.has(mark.id) && marks.size >= MOST) drop(Math.min(...marks.keys()));
		marks.set(mark.id, mark);
		hang(mark);
		applyQuestMinimapMarker(mark);
	}

	// The map's own update runs first, then the dots are placed anew by the grid and size that
	// hold after it.
	extend(game, "updateMinimap", (next) => (map) => {
		next(map);
		refreshQuestMinimapMarkers();
	});

	game.addFeature({
		hudBuilt() {
			layer = new Container("questDots");
			layer.isHitTestVisible = false;
			game.minimapWarpContainer!.parent!.addControl(layer);
			// Marks may have come before there was a layer, and are drawn now.
			refreshQuestMinimapMarkers();
		},
		// The map's size is known only now.
		worldShown: refreshQuestMinimapMarkers,
		unitShown({ serverId }) {
			// A mark can arrive before its unit does, and hang could do nothing for it then.
			const mark = marks.get(serverId);
			if (mark) hang(mark);
		},
		enter: clearQuestMarkers,
		leave: clearQuestMarkers,
		hears: {
			questNpcMarker(mark) {
				if (mark.effect === HV_TCP_DATA.limits.questMarkerNone) drop(mark.id);
				else take(mark);
			},
			// The mark is forgotten, not just hidden, so a person who comes back needs a new one
			// from the server.
			vanish: ({ id }) => drop(id),
			warp: clearQuestMarkers,
			disconnect: clearQuestMarkers,
		},
	});
}
