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

export interface Sign {
	board?: { text: string; fill: string; border: string; tapped?(): void };
	picture?: SignPicture;
	/** Where on the figure it is fixed: in its middle, unless something else is said. */
	at?: "head" | "feet";
	/** From there to the sign's middle, in units of the HUD. */
	up?: number;
	left?: number;
	/** Below people, as names are. */
	low?: boolean;
	/** It goes by itself after so many ms. */
	lasts?: number;
}

interface Hung {
	readonly look: string;
	sign: Sign;
	readonly words: Words;
	readonly layer: WorldText;
	since: number;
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
	const hung = new Map<number, Map<string, Hung>>();
	const pictures = new Map<string, ReturnType<typeof loadPicture>>();
	let over: WorldText | undefined;
	let under: WorldText | undefined;

	const layerFor = (low = false): WorldText => {
		const make = (): WorldText => new WorldText(game.scene!, game.hudAdt!, FACE, low);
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

	game.takeSign = (unit, kind) => {
		const signs = hung.get(unit);
		const old = signs?.get(kind);
		if (!old) return;
		old.layer.remove(old.words);
		signs!.delete(kind);
		if (!signs!.size) hung.delete(unit);
		// No frame may follow for a while, and none draws where nothing hangs.
		if (!hung.size) draw();
	};

	game.hangSign = (unit, kind, sign) => {
		if (!game.scene || !game.hudAdt || !game.serverEffectActor(unit)) return false;
		const look = lookOf(sign);
		const signs = hung.get(unit) ?? new Map<string, Hung>();
		const old = signs.get(kind);
		if (old?.look === look && sign.lasts === undefined) {
			old.sign = sign;
			return true;
		}
		game.takeSign(unit, kind);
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
		signs.set(kind, { look, sign, words, layer, since: clock() });
		hung.set(unit, signs);
		return true;
	};

	function follow({ sign, words, since }: Hung, { mesh, offsetY, ...actor }: EffectActor, now: number): void {
		const { x, y, z } = mesh.position;
		words.x = x;
		words.z = z;
		words.y = y;
		if (sign.at === "feet") words.y += ABOVE_GROUND - offsetY;
		else if (sign.at === "head") words.y += actor.peerHeadAnchor?.position.y ?? Math.min(offsetY, OWN_HEAD);
		words.alpha = actor.nameLabel?.alpha ?? 1;
		const { sheet, once } = sign.picture ?? {};
		if (!sheet || !words.picture) return;
		const passed = Math.floor((now - since) / Math.max(1, sheet.delay));
		const frame = once ? Math.min(sheet.frames - 1, passed) : passed % sheet.frames;
		words.picture.left = (frame % sheet.columns) * sheet.cell;
		words.picture.top = Math.floor(frame / sheet.columns) * sheet.cell;
	}

	function clear(): void {
		for (const signs of hung.values()) for (const { layer, words } of signs.values()) layer.remove(words);
		hung.clear();
		draw();
	}

	game.tapSign = (x, y) => {
		const engine = game.scene?.getEngine();
		if (!over || !engine || !game.hudAdt) return false;
		const sharpness = engine.getHardwareScalingLevel();
		const unit = pixelsPerUnit(game.hudAdt);
		const left = (x - (engine.getRenderWidth() * sharpness) / 2) / unit;
		const top = (y - (engine.getRenderHeight() * sharpness) / 2) / unit;
		const tapped = over.boardAt(left, top, FINGER);
		if (!tapped) return false;
		for (const signs of hung.values()) {
			for (const [, one] of signs) {
				if (one.words !== tapped) continue;
				const still = game.stampServerMap();
				const act = (): void => {
					if (still() && [...signs.values()].includes(one)) one.sign.board?.tapped?.();
				};
				game.scheduleGameplayTask(act, 0, true);
			}
		}
		return true;
	};

	game.addFeature({
		enter: clear,
		leave: clear,
		hears: { warp: clear, disconnect: clear },
		unitGone({ serverId }) {
			for (const kind of [...(hung.get(serverId)?.keys() ?? [])]) game.takeSign(serverId, kind);
		},
		everyFrame(_frameMs, now) {
			if (!hung.size) return;
			for (const [unit, signs] of hung) {
				const actor = game.serverEffectActor(unit);
				for (const [kind, one] of signs) {
					if (!actor || now - one.since >= (one.sign.lasts ?? Number.POSITIVE_INFINITY)) game.takeSign(unit, kind);
					else follow(one, actor, now);
				}
			}
			draw();
		},
	});
}
