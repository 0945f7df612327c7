// Signs that go with somebody: a board over a stall's keeper, an emblem beside a name, a mark over whoever has work to give,
// a feeling. They are drawn in the world as names are, so a full market costs next to nothing, and they go with their
// figure and with the map.

import { pixelsPerUnit } from "../engine/projection";
import { type Board, loadPicture, type Words, WorldText } from "../engine/world-text";
import type { Gameplay } from "../game/gameplay";
import { FACE, fitText, SMALLEST_TEXT, textWidth } from "../kit/text-layout";
import { clock } from "../shell/clock";
import { messageOf } from "../shell/error-text";
import type { EffectActor } from "./actors/units";

/** A picture, or a sheet whose cells follow each other. */
interface SignPicture {
	address: string;
	/** How wide and high it is seen, in units of the HUD. */
	side: number;
	sheet?: { cell: number; columns: number; frames: number; delay: number };
	/** Stops at its last cell instead of beginning again. */
	once?: boolean;
}

interface Sign {
	board?: { text: string; fill: string; border: string; tapped?(): void };
	picture?: SignPicture;
	/** Where on the figure it is fixed: in its middle, unless something else is said. */
	at?: "head" | "feet";
	/** From there to the sign's middle, in units of the HUD. */
	up?: number;
	left?: number;
	/** Below people's names. */
	low?: boolean;
	/** It goes by itself after so many ms. */
	lasts?: number;
}

interface Hung {
	readonly unit: number;
	readonly kind: string;
	readonly look: string;
	sign: Sign;
	readonly words: Words;
	readonly layer: WorldText;
	readonly since: number;
}

declare module "../game/gameplay" {
	interface Gameplay {
		/**
		 * Gives a unit a sign, the player's own character too. It takes the place of the last one of its kind; the same sign
		 * again changes nothing. False when nobody is there: hang it when the figure is shown (`unitShown`).
		 */
		hangSign(unit: number, kind: string, sign: Sign): boolean;
		takeSign(unit: number, kind: string): void;
	}
}

const BOARD_HEIGHT = 62;
const BOARD_TEXT = 446;
/** Beside the words. In a market, boards would else cover each other. */
const BOARD_EDGE = 17;
/** Beyond the edge of a board, so that a thumb hits it. */
const FINGER = 13;
/** The head of whoever isn't dressed as a player, above the middle. */
const OWN_HEAD = 1.35;
const ABOVE_GROUND = 0.15;

const lookOf = ({ board, picture, at, up, left, low }: Sign): string =>
	JSON.stringify([board?.text, board?.fill, picture?.address, picture?.side, at, up, left, low]);

export function installSigns(game: Gameplay): void {
	let hung: Hung[] = [];
	const pictures = new Map<string, ReturnType<typeof loadPicture>>();
	let over: WorldText | undefined;
	let under: WorldText | undefined;

	const layerFor = (low = false): WorldText => {
		const make = (): WorldText => new WorldText(game.scene!, game.hudAdt!, FACE, low ? "names" : undefined);
		if (low) return (under ??= make());
		return (over ??= make());
	};

	const draw = (): void => {
		over?.draw();
		under?.draw();
	};

	async function paint(words: Words, { address, side, sheet }: SignPicture): Promise<void> {
		let picture = pictures.get(address);
		if (!picture) pictures.set(address, (picture = loadPicture(game.scene!, address)));
		try {
			const image = await picture;
			words.picture = { image, left: 0, top: 0, cell: sheet?.cell ?? image.width, side };
		} catch (error) {
			pictures.delete(address);
			console.log(`[HV_GAME] Sign unavailable: ${messageOf(error)}`);
		}
	}

	function takeWhere(isTaken: (one: Hung) => boolean): void {
		const kept: Hung[] = [];
		for (const one of hung) {
			if (isTaken(one)) one.layer.remove(one.words);
			else kept.push(one);
		}
		if (kept.length === hung.length) return;
		hung = kept;
		// No frame may follow for a while, and none draws where nothing hangs.
		if (!hung.length) draw();
	}

	game.takeSign = (unit, kind) => takeWhere((one) => one.unit === unit && one.kind === kind);

	game.hangSign = (unit, kind, sign) => {
		if (!game.scene || !game.hudAdt || !game.serverEffectActor(unit)) return false;
		const look = lookOf(sign);
		const old = hung.find((one) => one.unit === unit && one.kind === kind);
		if (old?.look === look && sign.lasts === undefined) {
			old.sign = sign;
			return true;
		}
		if (old) game.takeSign(unit, kind);
		const layer = layerFor(sign.low);
		const { board, picture, up = 0, left = 0 } = sign;
		const text = fitText(board?.text, BOARD_TEXT, SMALLEST_TEXT);
		const words = layer.add(text, SMALLEST_TEXT, "#ffffff", -up);
		words.beside = -left;
		if (board) {
			const width = textWidth(text, SMALLEST_TEXT) + 2 * BOARD_EDGE;
			words.board = { width, height: BOARD_HEIGHT, fill: board.fill, border: board.border } satisfies Board;
		}
		if (picture) void paint(words, picture);
		hung.push({ unit, kind, look, sign, words, layer, since: clock() });
		return true;
	};

	function follow({ sign, words, since }: Hung, actor: EffectActor, now: number): void {
		const { x, y, z } = actor.mesh.position;
		words.x = x;
		words.y = y;
		words.z = z;
		if (sign.at === "feet") words.y += ABOVE_GROUND - actor.offsetY;
		else if (sign.at === "head") words.y += actor.peerHeadAnchor?.position.y ?? Math.min(actor.offsetY, OWN_HEAD);
		words.alpha = actor.nameLabel?.alpha ?? 1;
		const { picture } = sign;
		if (!picture?.sheet || !words.picture) return;
		const { sheet, once } = picture;
		const passed = Math.floor((now - since) / Math.max(1, sheet.delay));
		const frame = once ? Math.min(sheet.frames - 1, passed) : passed % sheet.frames;
		words.picture.left = (frame % sheet.columns) * sheet.cell;
		words.picture.top = Math.floor(frame / sheet.columns) * sheet.cell;
	}

	function clear(): void {
		takeWhere(() => true);
		// What strangers have drawn isn't kept beyond their map.
		for (const address of pictures.keys()) if (address.startsWith("data:")) pictures.delete(address);
	}

	game.tapSign = (x, y, closely) => {
		const engine = game.scene?.getEngine();
		if (!over || !engine || !game.hudAdt) return false;
		const sharpness = engine.getHardwareScalingLevel();
		const unit = pixelsPerUnit(game.hudAdt);
		const left = (x - (engine.getRenderWidth() * sharpness) / 2) / unit;
		const top = (y - (engine.getRenderHeight() * sharpness) / 2) / unit;
		const tapped = over.touchedAt(left, top, closely ? 0 : FINGER);
		const one = tapped && hung.find(({ words }) => words === tapped);
		if (!one) return false;
		const still = game.stampServerMap();
		const act = (): void => {
			if (still() && hung.includes(one)) one.sign.board?.tapped?.();
		};
		game.scheduleGameplayTask(act, 0, true);
		return true;
	};

	game.addFeature({
		// Marks over those who have work to give are there as soon as the first town is.
		ahead: () => void layerFor(),
		enter: clear,
		leave: clear,
		hears: { warp: clear, disconnect: clear },
		unitGone: ({ serverId }) => takeWhere(({ unit }) => unit === serverId),
		everyFrame(_frameMs, now) {
			if (!hung.length) return;
			let isOver = false;
			for (const one of hung) {
				const actor = game.serverEffectActor(one.unit);
				if (actor && !(now - one.since >= one.sign.lasts!)) follow(one, actor, now);
				else isOver = true;
			}
			if (isOver) takeWhere(({ unit, sign, since }) => !game.serverEffectActor(unit) || now - since >= sign.lasts!);
			draw();
		},
	});
}
