// What has befallen the player's own character, as icons with the time that is left. An icon goes when the map server ends
// the state, not when the time is over: the countdown only informs.

import { Container, type Image, type Rectangle, type TextBlock } from "../../engine/gui";
import type { Gameplay } from "../../game/gameplay";
import { button, type TextButton } from "../../kit/buttons";
import { BUTTON, FRAME } from "../../kit/hud-style";
import { RIGHT_COLUMN } from "../../kit/notice-place";
import { showPicture } from "../../kit/rows";
import { isSlim, SLIM } from "../../kit/slim";
import { type TextLayoutLabel, textLabel } from "../../kit/text-layout";
import { centre, centredLine, dress, onScreenSize, panel, picture, place } from "../../kit/window-kit";
import { clock } from "../../shell/clock";
import { extend } from "../../shell/extend";
import { iconSource } from "../icons";
import { type Buff, buffsOf, clockText, detailsOf, expiryOf, secondsLeft } from "./buffs";

/**
 * Slots are made once and lent to whatever buff falls on them. `key` is that buff's key, or null
 * while the slot is empty.
 */
interface BuffSlot {
	box: Rectangle;
	image: Image;
	text: TextBlock;
	key: string | null;
}

declare module "../../game/gameplay" {
	interface Gameplay {
		/**
		 * Null until `build` has run. `renderBuffHUD` tests this one alone and then takes the
		 * button, the tooltip and the details for granted, so they must be made together.
		 */
		buffHud: Container | null;
		buffSlots: BuffSlot[];
		buffPageButton: TextButton | null;
		buffPageText: TextBlock | null;
		buffTooltip: Rectangle | null;
		buffDetails: TextLayoutLabel | null;
		/** From 0. */
		_buffPage: number;
		/** Whose details are shown. */
		_buffSelected: string | null;
		/**
		 * An unforced draw before this time, in milliseconds of `clock`, returns at once. 0 lets
		 * the next frame draw.
		 */
		_buffNextTick: number;
		clearBuffHUD(): void;
		selfBuffs(): Buff[];
		/** Unless it must, it draws once a second. */
		renderBuffHUD(force: boolean, now?: number): void;
		/** Where there is room below them on a phone held upright. */
		belowBuffs(): number;
	}
}

const COLUMNS = 6;
const SLOTS = 12;
const SLOT = { width: 72, height: 78, across: 82, down: 86 };
/**
 * Two rows of slots end at 86 + 78 = 164, and the page button, from 174 to 222, still fits below
 * them.
 */
const GRID = { width: 495, height: 228 };
/** On a phone held upright, where they stand between the character's box and the small map. */
const SLIM_SCALE = 0.95;
const DETAILS = { width: 650, height: 94 };
const TICK_MS = 1000;
const HARMFUL = "#f3a3a3";
const HARMLESS = "#dddddd";

const pictureOf = ({ icon, statusIcon }: Buff["meta"]): string =>
	statusIcon ? `app:///assets/hv/status/${statusIcon}` : iconSource({ type: "skill", icon });

function makeSlot(game: Gameplay, index: number): BuffSlot {
	const { width, height, across, down } = SLOT;
	// Slot 7 stands in the second column of the second row: left 82, top 86.
	const at = { left: (index % COLUMNS) * across, top: Math.floor(index / COLUMNS) * down, width, height };
	const box = panel(`buffSlot${index}`, at, { fill: "#130e1fb3", line: 2, round: 4 });
	const image = picture(`buffIcon${index}`, null, { top: 3, width: 44, height: 44 });
	const text = centredLine(`buffTime${index}`, "", width, 27, "white", { bottom: -2, height: 34 });
	text.fontFamily = "Tahoma";
	text.outlineWidth = 3;
	text.outlineColor = "#000000";
	box.addControl(image);
	box.addControl(text);
	const slot: BuffSlot = { box, image, text, key: null };
	// The key is read at the tap, since `showSlot` changes it with each draw. A second tap on the
	// same icon closes the details.
	game.bindTouchButton(box, () => {
		game._buffSelected = game._buffSelected === slot.key ? null : slot.key;
		game.renderBuffHUD(true);
	});
	return slot;
}

function build(game: Gameplay): void {
	const grid = place(new Container("buffHud"), GRID);
	grid.zIndex = 10;
	game.buffSlots = Array.from({ length: SLOTS }, (_, index) => makeSlot(game, index));
	for (const { box } of game.buffSlots) grid.addControl(box);
	const under = { left: 0, top: 174, width: 240, height: 48 };
	game.buffPageButton = button(game.bindTouchButton, "buffPage", "", under, () => {
		// It only counts up. `renderBuffHUD` brings it back into range, so the first page follows
		// the last.
		game._buffPage += 1;
		game._buffSelected = null;
		game.renderBuffHUD(true);
	});
	game.buffPageText = game.buffPageButton.label;
	grid.addControl(game.buffPageButton);
	game.buffHud = grid;

	const details = panel("buffTooltip", DETAILS, { ...FRAME, round: BUTTON.round! });
	details.zIndex = 11;
	details.isVisible = false;
	game.buffDetails = textLabel("buffDetails", 626, 86, 27, "white");
	details.addControl(game.buffDetails);
	game.bindTouchButton(details, () => {
		game._buffSelected = null;
		details.isVisible = false;
	});
	game.buffTooltip = details;

	for (const part of [grid, details]) game.mainHudGroup!.addControl(part);
	onScreenSize(game.hudAdt!, (width, height) => {
		if (isSlim(width)) {
			place(grid, { ...GRID, left: SLIM.side, top: SLIM.belowBox, scale: SLIM_SCALE });
			place(details, { ...DETAILS, left: SLIM.side, top: SLIM.belowBox + GRID.height });
			return;
		}
		// A tablet held upright has room for a thumb, but only beside the small map and below its buttons.
		const upright = height > width;
		// Held sideways, the grid ends at 220 + 228 = 448, and the details start 10 below it.
		place(grid, upright ? { ...GRID, left: 30, top: 224, scale: 1.4 } : { ...GRID, left: 195, top: 220 });
		const below = { ...DETAILS, left: 30, top: RIGHT_COLUMN.bottom + 12, scale: 1.4 };
		place(details, upright ? below : { ...DETAILS, left: 195, top: 458 });
	});
}

function showSlot(slot: BuffSlot, buff: Buff | undefined, now: number): void {
	slot.box.isVisible = Boolean(buff);
	// An empty slot must lose its key, because `belowBuffs` counts the keys to learn how many rows
	// are taken.
	slot.key = buff?.key ?? null;
	if (!buff) return;
	dress(slot.box, { border: buff.meta.debuff ? HARMFUL : HARMLESS });
	showPicture(slot.image, pictureOf(buff.meta));
	const { count, hudExpiresAt } = buff.state;
	// A count takes the place of the time. A count of 0 or none leaves it to the clock, and a
	// status without end then has no text.
	const text = count ? String(count) : clockText(secondsLeft(hudExpiresAt, now));
	if (slot.text.text !== text) centre(slot.text, text, SLOT.width, 27);
}

export function installBuffHud(game: Gameplay): void {
	game.buffHud = null;
	game.buffSlots = [];
	game.buffPageButton = null;
	game.buffPageText = null;
	game.buffTooltip = null;
	game.buffDetails = null;
	game._buffPage = 0;
	game._buffSelected = null;
	game._buffNextTick = 0;

	// This forgets the page and the selection, not the statuses themselves. With the tick at 0 the
	// next frame draws again, and whatever the server's records still hold comes back.
	game.clearBuffHUD = () => {
		game._buffPage = 0;
		game._buffSelected = null;
		game._buffNextTick = 0;
		if (game.buffHud) game.buffHud.isVisible = false;
		if (game.buffTooltip) game.buffTooltip.isVisible = false;
	};

	game.selfBuffs = () => buffsOf(game);

	game.belowBuffs = () => {
		if (!game.buffHud?.isVisible) return SLIM.belowBox;
		// Seven icons take two rows: 0.95 * 172 is 163.4, rounded up to 164. With the page button
		// the whole grid counts, which gives 217.
		const rows = Math.ceil(game.buffSlots.filter(({ key }) => key).length / COLUMNS);
		return SLIM.belowBox + Math.ceil(SLIM_SCALE * (game.buffPageButton!.isVisible ? GRID.height : rows * SLOT.down));
	};

	game.renderBuffHUD = (force, now = clock()) => {
		if (!game.buffHud || (!force && now < game._buffNextTick)) return;
		game._buffNextTick = now + TICK_MS;
		const buffs = game.serverOnline ? game.selfBuffs() : [];
		// At least one page, even without buffs: the remainder by 0 below would turn the page into
		// NaN.
		const pages = Math.max(1, Math.ceil(buffs.length / SLOTS));
		// When buffs end, the page shown may be gone. The second page of one becomes the first.
		game._buffPage %= pages;
		game.buffHud.isVisible = buffs.length > 0;
		for (const [index, slot] of game.buffSlots.entries()) showSlot(slot, buffs[game._buffPage * SLOTS + index], now);
		game.buffPageButton!.isVisible = pages > 1;
		if (pages > 1) game.buffPageButton!.say(`Buff ${game._buffPage + 1} / ${pages} >`);
		// The search is by key, so the details stay open through redraws and close when the buff
		// itself is gone. The states of the body share one key: if Frozen follows Stone Curse, the
		// details pass over to it.
		const selected = buffs.find(({ key }) => key === game._buffSelected);
		if (!selected) game._buffSelected = null;
		game.buffTooltip!.isVisible = Boolean(selected);
		if (!selected) return;
		const details = detailsOf(selected, now);
		if (game.buffDetails!.text !== details) game.buffDetails!.text = details;
	};

	extend(game, "serverStatusEffect", (next) => (event) => {
		const { id, status, duration } = event;
		// Read before `next`, which may put a new entry in place of the old one and lose the time
		// with it.
		const before = game.serverStatusEffects.get(id)?.get(status)?.hudExpiresAt;
		next(event);
		const entry = game.serverStatusEffects.get(id)?.get(status);
		// Without a duration the earlier end is kept. A status that has just ended has no entry to
		// write to.
		if (entry) entry.hudExpiresAt = expiryOf(duration, before, clock());
		if (id === game.charAccountId) game.renderBuffHUD(true);
	});
	extend(game, "syncServerOptionEffects", (next) => (id, state) => {
		// `next` goes first, so that the draw sees the state it leaves behind.
		next(id, state);
		if (id === game.charAccountId) game.renderBuffHUD(true);
	});
	extend(game, "clearServerActorEffects", (next) => (id) => {
		next(id);
		if (id === game.charAccountId) game.clearBuffHUD();
	});
	extend(game, "clearServerSkillVisuals", (next) => () => {
		game.clearBuffHUD();
		next();
	});

	game.addFeature({
		hudBuilt() {
			build(game);
			game.clearBuffHUD();
			game.renderBuffHUD(true);
		},
		// Called each frame, but the tick lets it draw only once a second.
		everyFrame: (_frameMs, now) => game.renderBuffHUD(false, now),
		enter: game.clearBuffHUD,
		hears: { warp: game.clearBuffHUD },
	});
}
