// The large picture of somebody who speaks. Scripts show it and take it away; where it stands in the way, it can be moved.

import { npcCutins } from "../../data/appearance";
import { PointerEventTypes } from "../../engine/core";
import { Container, Image, pointerIdOf } from "../../engine/gui";
import { pixelsPerUnit } from "../../engine/projection";
import type { Gameplay } from "../../game/gameplay";
import { isSlim, SLIM } from "../../kit/slim";
import { box, onScreenSize, type Place, picture, place } from "../../kit/window-kit";
import type { ServerEvents } from "../../net/events";
import { FELL } from "../../net/unit-kinds";
import { entryOf } from "../../shell/entry-of";
import { feelPress } from "../touch";

declare module "../../game/gameplay" {
	interface Gameplay {
		npcCutinGroup: Container | null;
		showNpcCutin(event: ServerEvents["npcCutin"]): void;
		closeNpcCutin(): void;
	}
}

const LARGEST = 1.5;
const HIGHEST = 920;
const BAR = 48;
/** By the server's number of the place. The last two can be moved: by a bar above the picture, and by the picture. */
const EDGES: readonly Place[] = [{ left: 0, bottom: 0 }, { bottom: 0 }, { right: 0, bottom: 0 }, {}, {}];
const WITH_BAR = 3;
/** Beside the player, who stands in the middle of the screen. */
const WIDEST_UPRIGHT = 310;
/** Smaller than this a face says nothing. */
const SMALLEST = 0.3;

interface Size {
	width: number;
	height: number;
}

export function portraitSize({ width, height }: Size): Size {
	const scale = Math.min(LARGEST, HIGHEST / height);
	return { width: Math.round(width * scale), height: Math.round(height * scale) };
}

/** On a phone held upright, with so much room between the small map and the words; 0 where that is too little. */
export function scaleAboveWords({ width, height }: Size, room: number): number {
	return room / height < SMALLEST ? 0 : Math.min(1, room / height, WIDEST_UPRIGHT / width);
}

/** How far it may be moved from the middle without leaving the screen. */
export function keptOnScreen(moved: { x: number; y: number }, size: Size, screen: Size): { x: number; y: number } {
	const keep = (by: number, own: number, whole: number): number => {
		const most = Math.floor(Math.max(0, (whole - own) / 2));
		return Math.round(Math.min(most, Math.max(-most, by)));
	};
	return { x: keep(moved.x, size.width, screen.width), y: keep(moved.y, size.height, screen.height) };
}

export function installNpcCutin(game: Gameplay): void {
	game.npcCutinGroup = null;
	let stop = (): void => {};
	let stand = (): void => {};

	game.closeNpcCutin = () => {
		stop();
		stop = stand = () => {};
		game.npcCutinGroup?.dispose();
		game.npcCutinGroup = null;
	};

	/** The handle follows the finger that has come down on it, wherever that goes. */
	function letMove(shown: Container, handle: Container | Image, size: Size): void {
		const scene = game.scene!;
		let screen = size;
		let at = { x: 0, y: 0 };
		let drag: { finger: number; x: number; y: number } | undefined;
		const pointer = (): { x: number; y: number } => {
			const unit = pixelsPerUnit(game.hudAdt!);
			return { x: scene.pointerX / unit, y: scene.pointerY / unit };
		};
		const move = (to: { x: number; y: number }): void => {
			at = keptOnScreen(to, size, screen);
			place(shown, { ...size, ...at });
		};
		feelPress(handle);
		handle.onPointerDownObservable.add((_, state) => {
			const { x, y } = pointer();
			drag = { finger: pointerIdOf(state), x: x - at.x, y: y - at.y };
		});
		const watcher = scene.onPrePointerObservable.add(({ type, event }) => {
			if (!drag || ((event as PointerEvent).pointerId ?? 0) !== drag.finger) return;
			const { x, y } = pointer();
			if (type === PointerEventTypes.POINTERMOVE) move({ x: x - drag.x, y: y - drag.y });
			else if (type === PointerEventTypes.POINTERUP || event.type === "pointercancel") drag = undefined;
		});
		const deaf = onScreenSize(game.hudAdt!, (width, height) => {
			screen = { width, height };
			move(at);
		});
		stop = () => {
			watcher.remove();
			deaf();
		};
	}

	/** On a phone held upright the words would hide who says them, who stands there on the words, as large as there is room. */
	function keepInSight(shown: Container, size: Size, edges: Place): void {
		const screen = game.hudAdt!;
		let floor = 0;
		stand = () => {
			const { idealRatio } = screen;
			const { width, height } = screen.getSize();
			const words = game.serverDialog;
			let next = floor || SLIM.aboveChat;
			if (!isSlim(width / idealRatio)) next = 0;
			else if (words?.isVisible)
				next = Math.round((height / 2 - words.topInPixels + (words.heightInPixels * words.scaleY) / 2) / idealRatio);
			if (next === floor) return;
			floor = next;
			const scale = floor ? scaleAboveWords(size, height / idealRatio - SLIM.belowMap - floor) : 1;
			shown.isVisible = scale > 0;
			place(shown, { ...size, ...edges, bottom: floor, scale });
		};
		stand();
	}

	game.showNpcCutin = ({ name, position }) => {
		game.closeNpcCutin();
		const entry = entryOf(npcCutins.portraits, name);
		const edges = EDGES[position];
		if (!entry || !edges || !game.mainHudGroup || game.isGameplayLoading) return;
		const drawn = portraitSize(entry);
		const bar = position === WITH_BAR ? BAR : 0;
		const size = { width: drawn.width, height: drawn.height + bar };
		const shown = place(new Container("npcCutin"), { ...size, ...edges });
		// Behind everything that one reads or taps.
		shown.zIndex = -1;
		shown.isHitTestVisible = false;
		const face = picture("npcCutinPicture", `app:///assets/hv/cutins/${entry.file}`, { ...drawn, bottom: 0 });
		face.stretch = Image.STRETCH_UNIFORM;
		shown.addControl(face);
		game.mainHudGroup.addControl(shown);
		game.npcCutinGroup = shown;
		if (position < WITH_BAR) return keepInSight(shown, size, edges);
		shown.isHitTestVisible = shown.isPointerBlocker = true;
		const handle = bar
			? box("npcCutinBar", { top: 0, width: size.width, height: BAR }, { fill: "#303030", border: "#777777", line: 1 })
			: face;
		handle.isHitTestVisible = true;
		if (bar) shown.addControl(handle);
		letMove(shown, handle, size);
	};

	game.addFeature({
		enter: game.closeNpcCutin,
		leave: game.closeNpcCutin,
		everyFrame: () => stand(),
		hears: {
			npcCutin: game.showNpcCutin,
			warp: game.closeNpcCutin,
			disconnect: game.closeNpcCutin,
			vanish({ id, reason }) {
				if (id === game.charAccountId && reason === FELL) game.closeNpcCutin();
			},
		},
	});
}
