// What has befallen the player's own character, as icons with the time that is left. An icon goes when the map server ends
// the state, not when the time is over: the countdown only informs.

import { type StatusMetadata, statusMetadata } from "../data/status-effects";
import { Container, type Image, type Rectangle, type TextBlock } from "../engine/gui";
import type { Gameplay } from "../game/gameplay";
import { button, type TextButton } from "../kit/buttons";
import { BUTTON, FRAME } from "../kit/hud-style";
import { showPicture } from "../kit/rows";
import { type TextLayoutLabel, textLabel } from "../kit/text-layout";
import { centre, centredLine, dress, onScreenSize, panel, picture, place } from "../kit/window-kit";
import { clock } from "../shell/clock";
import { entryOf } from "../shell/entry-of";
import { extend } from "../shell/extend";
import { iconSource } from "./icons";

/** One icon: a status of the server's, or a state of the body. */
interface Buff {
	/**
	 * Tells one icon from another across redraws, so a selection survives when icons move to
	 * another slot or page.
	 */
	key: string;
	meta: Pick<StatusMetadata, "name" | "icon" | "statusIcon" | "debuff">;
	/**
	 * A missing or null expiry means no countdown. A count, where there is one, is shown instead
	 * of the time.
	 */
	state: { hudExpiresAt?: number | null | undefined; count?: number };
}

interface BuffSlot {
	box: Rectangle;
	image: Image;
	text: TextBlock;
	/**
	 * Null while the slot is empty. The tap handler reads it at the time of the tap, as slots are
	 * filled anew with each page.
	 */
	key: string | null;
}

declare module "../game/gameplay" {
	interface Gameplay {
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
		 * Unforced draws before this time are skipped; 0 lets the next one through.
		 */
		_buffNextTick: number;
		clearBuffHUD(): void;
		selfBuffs(): Buff[];
		/** Unless it must, it draws once a second. */
		renderBuffHUD(force: boolean, now?: number): void;
	}
}

const COLUMNS = 6;
/**
 * Two rows of six. The page arithmetic and the number of slots built both use it.
 */
const SLOTS = 12;
const SLOT = { width: 72, height: 78, across: 82, down: 86 };
/**
 * Six columns end at 5 * 82 + 72 = 482 and two rows at 86 + 78 = 164, which leaves room for the
 * page button from 174 to 222.
 */
const GRID = { width: 495, height: 228 };
const DETAILS = { width: 650, height: 94 };
const TICK_MS = 1000;
const HARMFUL = "#f3a3a3";
const HARMLESS = "#dddddd";

/** The server gives these to what has no end of its own. */
const ENDLESS = 9999;
/**
 * The largest signed 32-bit number; a duration that reaches it counts as having no end.
 */
const LONGEST = 2147483647;

interface SelfState {
	effectState?: number;
	healthState?: number;
	bodyState?: number;
	spiritBalls?: number;
}

/**
 * The last member may return a number or a boolean; selfBuffs asks only whether it is truthy.
 */
type Row = [key: string, name: string, icon: string, isOn: (state: SelfState) => unknown];

/**
 * Each of these takes the wanted bits or kinds and gives back a test. One matching bit is enough:
 * with the mask 1 | 128, a healthState of 128 passes and 2 does not. A missing field counts as 0
 * and matches nothing.
 */
const option = (bits: number) => (state: SelfState) => (state.effectState ?? 0) & bits;
const health = (bits: number) => (state: SelfState) => (state.healthState ?? 0) & bits;
const body =
	(...kinds: number[]) =>
	({ bodyState = 0 }: SelfState) =>
		kinds.includes(bodyState);

const HELPFUL_STATES: readonly Row[] = [
	["sight", "Sight", "mg_sight", option(1)],
	["ruwach", "Ruwach", "al_ruwach", option(8192)],
	["spirits", "Spirit Spheres", "mo_callspirits", ({ spiritBalls = 0 }) => spiritBalls > 0],
];
/**
 * The four "body" rows can share a key because bodyState holds one value and their kinds don't
 * overlap, so at most one is on.
 */
const HARMFUL_STATES: readonly Row[] = [
	["body", "Stone Curse", "mg_stonecurse", body(1, 6)],
	["body", "Frozen", "mg_frostdiver", body(2)],
	["body", "Stunned", "mc_cartrevolution", body(3)],
	["body", "Sleep", "nv_basic", body(4)],
	["poison", "Poison", "tf_poison", health(1 | 128)],
	["silence", "Silence", "al_lexdivina", health(4)],
	["blind", "Blind", "nv_basic", health(16)],
	["curse", "Curse", "nv_basic", health(2)],
];

/** Until when a status lasts; `before` when the server doesn't say, null when it has no end. */
export function expiryOf(duration: number | undefined, before: number | null | undefined, now: number) {
	if (duration === undefined) return before;
	// At now = 5000 a duration of 30000 gives 35000. Zero, a negative number, exactly 9999 or the
	// 32-bit limit gives null.
	return duration > 0 && duration < LONGEST && duration !== ENDLESS ? now + duration : null;
}

/**
 * Rounded up, so 1500 ms left reads 2 and 0 appears only once the time is over. It stays at 0
 * after that, while null means there is nothing to count.
 */
export const secondsLeft = (expires: number | null | undefined, now: number): number | null =>
	expires == null ? null : Math.max(0, Math.ceil((expires - now) / 1000));

export function clockText(seconds: number | null): string {
	if (seconds === null) return "";
	// Minutes are rounded down: 59 gives "59s", while 60 and 119 both give "1m".
	return seconds < 60 ? `${seconds}s` : `${Math.floor(seconds / 60)}m`;
}

function detailsOf({ meta, state }: Buff, now: number): string {
	// Three cases: null has no known end, 0 has run out but awaits the server's word, and anything
	// else is counted down.
	const seconds = secondsLeft(state.hudExpiresAt, now);
	const count = state.count ? ` x${state.count}` : "";
	const time =
		seconds === null
			? "Aktif; tempoh mengikut server."
			: seconds
				? `Baki ${seconds} saat.`
				: "Menunggu pengesahan tamat daripada server.";
	return `${meta.name}${count}\n${time}`;
}

const pictureOf = ({ icon, statusIcon }: Buff["meta"]): string =>
	statusIcon ? `app:///assets/hv/status/${statusIcon}` : iconSource({ type: "skill", icon });

export function installStatusIcons(game: Gameplay): void {
	game.buffHud = null;
	game.buffSlots = [];
	game.buffPageButton = null;
	game.buffPageText = null;
	game.buffTooltip = null;
	game.buffDetails = null;
	game._buffPage = 0;
	game._buffSelected = null;
	game._buffNextTick = 0;

	// Resets and hides the display but leaves the statuses themselves alone. If some are still
	// held, the next draw brings their icons back.
	game.clearBuffHUD = () => {
		game._buffPage = 0;
		game._buffSelected = null;
		game._buffNextTick = 0;
		if (game.buffHud) game.buffHud.isVisible = false;
		if (game.buffTooltip) game.buffTooltip.isVisible = false;
	};

	game.selfBuffs = () => {
		// Copied into an array and sorted by status number, so that icons keep their order however
		// the statuses arrived.
		const statuses = [...(game.serverStatusEffects.get(game.charAccountId) ?? [])].sort(
			([one], [other]) => one - other,
		);
		const buffs: Buff[] = [];
		for (const [status, state] of statuses) {
			// A status without metadata still gets an icon, under its number.
			const meta = entryOf(statusMetadata, status) ?? { name: `Status ${status}`, icon: "nv_basic.png" };
			// The mere presence of "hidden" keeps a status out, whatever its value.
			if (!("hidden" in meta)) buffs.push({ key: `efst:${status}`, meta, state });
		}
		const own: SelfState = game.serverSelfState;
		for (const rows of [HELPFUL_STATES, HARMFUL_STATES]) {
			for (const [key, name, icon, isOn] of rows) {
				if (!isOn(own)) continue;
				const meta = { name, icon: `${icon}.png`, ...(rows === HARMFUL_STATES && { debuff: true as const }) };
				// The "spirits" test has already required a count above 0, so the value is there.
				buffs.push({ key, meta, state: key === "spirits" ? { count: own.spiritBalls! } : {} });
			}
		}
		return buffs;
	};

	function showSlot(slot: BuffSlot, buff: Buff | undefined, now: number): void {
		slot.box.isVisible = Boolean(buff);
		slot.key = buff?.key ?? null;
		if (!buff) return;
		dress(slot.box, { border: buff.meta.debuff ? HARMFUL : HARMLESS });
		showPicture(slot.image, pictureOf(buff.meta));
		const { count, hudExpiresAt } = buff.state;
		const text = count ? String(count) : clockText(secondsLeft(hudExpiresAt, now));
		// The text is laid out again only when it differs, as most draws change few of the slots.
		if (slot.text.text !== text) centre(slot.text, text, SLOT.width, 27);
	}

	game.renderBuffHUD = (force, now = clock()) => {
		if (!game.buffHud || (!force && now < game._buffNextTick)) return;
		game._buffNextTick = now + TICK_MS;
		// Offline the list is empty, which hides the icons and drops the selection through the
		// same path as usual.
		const buffs = game.serverOnline ? game.selfBuffs() : [];
		// At least 1, since the remainder below would be NaN with 0 pages. Thirteen buffs make 2
		// pages.
		const pages = Math.max(1, Math.ceil(buffs.length / SLOTS));
		// Wraps the page button's step past the end (2 % 2 is 0) and also brings the page back
		// into range when buffs have gone.
		game._buffPage %= pages;
		game.buffHud.isVisible = buffs.length > 0;
		// On page 1, slot 0 shows buff 12. Past the end of the list the buff is undefined, and
		// showSlot hides the slot.
		for (const [index, slot] of game.buffSlots.entries()) showSlot(slot, buffs[game._buffPage * SLOTS + index], now);
		game.buffPageButton!.isVisible = pages > 1;
		if (pages > 1) game.buffPageButton!.say(`Buff ${game._buffPage + 1} / ${pages} >`);
		// Searched in the whole list, not just this page. Once the selected buff has ended, its
		// details close.
		const selected = buffs.find(({ key }) => key === game._buffSelected);
		if (!selected) game._buffSelected = null;
		game.buffTooltip!.isVisible = Boolean(selected);
		if (!selected) return;
		const details = detailsOf(selected, now);
		if (game.buffDetails!.text !== details) game.buffDetails!.text = details;
	};

	function makeSlot(index: number): BuffSlot {
		const { width, height, across, down } = SLOT;
		// Slot 7, for example, is column 1 of row 1: left 82, top 86.
		const at = { left: (index % COLUMNS) * across, top: Math.floor(index / COLUMNS) * down, width, height };
		const box = panel(`buffSlot${index}`, at, { fill: "#130e1fb3", line: 2, round: 4 });
		const image = picture(`buffIcon${index}`, null, { top: 3, width: 44, height: 44 });
		const text = centredLine(`buffTime${index}`, "", width, 27, "white", { bottom: -2, height: 34 });
		text.outlineWidth = 3;
		text.outlineColor = "#000000";
		box.addControl(image);
		box.addControl(text);
		const slot: BuffSlot = { box, image, text, key: null };
		game.bindTouchButton(box, () => {
			// A second tap on the same icon closes its details.
			game._buffSelected = game._buffSelected === slot.key ? null : slot.key;
			game.renderBuffHUD(true);
		});
		return slot;
	}

	function build(): void {
		const grid = place(new Container("buffHud"), GRID);
		grid.zIndex = 10;
		game.buffSlots = Array.from({ length: SLOTS }, (_, index) => makeSlot(index));
		for (const { box } of game.buffSlots) grid.addControl(box);
		const under = { left: 0, top: 174, width: 240, height: 48 };
		game.buffPageButton = button(game.bindTouchButton, "buffPage", "", under, () => {
			// No upper limit is needed here, because the forced draw wraps the number.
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
			// A phone held upright has room for a thumb, but only beside the small map and below its buttons.
			const upright = height > width;
			place(grid, upright ? { ...GRID, left: 30, top: 224, scale: 1.4 } : { ...GRID, left: 195, top: 220 });
			place(details, upright ? { ...DETAILS, left: 30, top: 572, scale: 1.4 } : { ...DETAILS, left: 195, top: 440 });
		});
	}

	extend(game, "setupUpgradedHUD", (next) => () => {
		// The HUD's own setup goes first, so that mainHudGroup is looked for after it has run. The
		// buffHud check keeps a repeated setup from building the icons twice.
		next();
		if (!game.mainHudGroup || game.buffHud) return;
		build();
		game.clearBuffHUD();
		game.renderBuffHUD(true);
	});

	extend(game, "serverStatusEffect", (next) => (event) => {
		const { id, status, duration } = event;
		// Read before next, which may replace or remove the entry; expiryOf falls back on it when
		// the event carries no duration.
		const before = game.serverStatusEffects.get(id)?.get(status)?.hudExpiresAt;
		next(event);
		const entry = game.serverStatusEffects.get(id)?.get(status);
		// After next the entry may be gone, and then there is no expiry to keep.
		if (entry) entry.hudExpiresAt = expiryOf(duration, before, clock());
		// Expiry is kept for any actor, but the icons show the player's own, so other ids need no
		// redraw.
		if (id === game.charAccountId) game.renderBuffHUD(true);
	});
	extend(game, "syncServerOptionEffects", (next) => (id, state) => {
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
	extend(game, "updateMonsters", (next) => (frameMs, now) => {
		// The countdown's regular beat: called along with the monsters' update, it draws at most
		// once per TICK_MS.
		next(frameMs, now);
		game.renderBuffHUD(false, now);
	});

	game.addFeature({ enter: game.clearBuffHUD, hears: { warp: game.clearBuffHUD } });
}
