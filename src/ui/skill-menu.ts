// What the server lets the player choose from: ways, spells, things to make, to name and to mend. The same window shows
// what a skill has found out about a creature.

import { ELEMENTS, itemName } from "../data/item-words";
import { worldNames } from "../data/warps";
import type { Rectangle } from "../engine/gui";
import type { Gameplay } from "../game/gameplay";
import { type Sized, wordyButton } from "../kit/buttons";
import { shapedWindow, type WindowShape } from "../kit/frames";
import { COUNTER, LAMP, PAPER } from "../kit/hud-style";
import { Pager, pageOf } from "../kit/pager";
import { SMALLEST_TEXT, textLabel, textWidth } from "../kit/text-layout";
import { centredLine, place } from "../kit/window-kit";
import type { ServerEvents } from "../net/events";
import type { SkillMenuOption } from "../net/features/skill-menus";
import { send } from "../net/network";
import { MONSTER } from "../net/unit-kinds";
import { withoutGat } from "../net/wire";
import { entryOf } from "../shell/entry-of";

/** What the client tells by itself: nobody waits for an answer. */
interface Sheet {
	localOnly: true;
	menuKind: "info";
	details: string;
	options: [];
	skill?: undefined;
	menuId?: undefined;
}
type Menu = (ServerEvents["skillMenu"] & { localOnly?: undefined; details?: undefined }) | Sheet;
type OpenMenu = Menu & {
	/** The character's stay and the server's map generation that it belongs to. */
	generation: number;
	session: number;
	page: number;
};

declare module "../game/gameplay" {
	interface Gameplay {
		/** While a list is open, the character does nothing else. */
		serverSkillMenu: OpenMenu | null;
		serverSkillMenuPanel: Rectangle | null;
		showServerSkillMenu(menu: Menu & { generation: number }): void;
		closeServerSkillMenu(): void;
		showServerMonsterInfo(event: ServerEvents["monsterInfo"]): void;
		/** Takes a choice over that needs more than a name; absent until there is forging. */
		openServerForgeOptions?(menu: OpenMenu, choice: number): boolean;
	}
}

// --- Rules ---

const WARP_PORTAL = 27;

const TITLES: Record<Menu["menuKind"], string> = {
	warp: "TELEPORT",
	autoSpell: "AUTO SPELL",
	identify: "IDENTIFY",
	arrow: "ARROW MAKING",
	produce: "CRAFTING / PHARMACY",
	cooking: "CRAFTING",
	repair: "REPAIR WEAPON",
	info: "SENSE",
};
const HINTS: Record<Exclude<Menu["menuKind"], "info">, string> = {
	warp: "Pilih destinasi teleport.",
	autoSpell: "Pilih skill yang akan dicetuskan oleh Auto Spell.",
	identify: "Pilih satu item yang belum dikenal pasti.",
	arrow: "Pilih bahan untuk ditukar kepada anak panah.",
	produce: "Pilih item untuk dibuat. Bahan dan hasil ditentukan server.",
	cooking: "Pilih item untuk dibuat. Bahan dan hasil ditentukan server.",
	repair: "Pilih equipment rosak. Bahan dan jarak disemak server.",
};
const NOTHING = "Tiada pilihan tersedia. Semak bahan, item dan tahap skill.";
const PORTAL_HINT = "Pilih lokasi. Taip /memo dalam chat untuk simpan lokasi baharu.";

export const titleOf = ({ menuKind, skill }: Menu): string =>
	menuKind === "warp" && skill === WARP_PORTAL ? "WARP PORTAL" : (TITLES[menuKind] ?? "PILIHAN SKILL");

export function hintOf(menu: Menu): string {
	if (menu.localOnly) return menu.details;
	if (!menu.options.length) return NOTHING;
	return menu.menuKind === "warp" && menu.skill === WARP_PORTAL ? PORTAL_HINT : (HINTS[menu.menuKind] ?? "");
}

function placeName(map: string): string {
	const name = withoutGat(map);
	if (/^random$/i.test(name)) return "Rawak (map ini)";
	return entryOf(worldNames, name) ?? name;
}

export function optionText(kind: Menu["menuKind"], { value, label, itemId, index, refine }: SkillMenuOption): string {
	if (kind === "warp") return placeName(String(value));
	if (label) return label;
	// Both count the places of the bag from 1; the server counts them from 0 for one list and from 2 for the other.
	const place = index === undefined ? "" : `  [slot ${kind === "repair" ? index + 1 : index - 1}]`;
	return `${itemName({ itemId: itemId ?? 0, refine }, `Item ${itemId}`)}${place}`;
}

const SIZES = ["Small", "Medium", "Large"];
const RACES = ["Formless", "Undead", "Brute", "Plant", "Insect", "Fish", "Demon", "Demi-Human", "Angel", "Dragon"];

function creatureSheet(name: string, creature: ServerEvents["monsterInfo"]): string {
	const { level, hp, def, mdef, size, race, element, resistances } = creature;
	const rates = resistances.map((rate, index) => `${ELEMENTS[index + 1]}: ${rate}%`);
	return [
		`${name}  Lv. ${level}`,
		`HP: ${hp}   DEF: ${def}   MDEF: ${mdef}`,
		`Size: ${SIZES[size] ?? size}   Race: ${RACES[race] ?? race}`,
		`Element: ${ELEMENTS[element] ?? element}`,
		"Kadar damage mengikut elemen:",
		...[0, 3, 6].map((from) => rates.slice(from, from + 3).join("   ")),
	].join("\n");
}

// --- View ---

const ROWS = 4;
/** Above the talk and the shop from which it may have come. */
const LAYER = 480;

interface Shape extends WindowShape {
	hint: number;
	/** How wide the lines of a creature's sheet may be; three rates stand side by side. */
	sheet: number;
	rows: { top: number; height: number; step: number };
	pager: Sized;
	cancel: Sized;
}
const WIDE: Shape = {
	width: 1040,
	height: 740,
	hint: 70,
	sheet: 940,
	rows: { top: 156, height: 82, step: 96 },
	pager: { bottom: 98, width: 360, height: 66 },
	cancel: { bottom: 22, width: 340, height: 62 },
};
const UPRIGHT: Shape = {
	width: 660,
	height: 1040,
	upright: 1.6,
	hint: 105,
	sheet: 632,
	rows: { top: 200, height: 120, step: 136 },
	pager: { bottom: 130, width: 440, height: 90 },
	cancel: { bottom: 24, width: 560, height: 90 },
};

/** On a phone held upright a list is only as high as its choices, so that one sees where one stands. */
function uprightFor({ localOnly, options }: Menu): Shape {
	const { height, rows, pager } = UPRIGHT;
	if (localOnly || options.length > ROWS) return UPRIGHT;
	return { ...UPRIGHT, height: height - (ROWS - options.length) * rows.step - pager.height! };
}

// --- Install ---

const SENSE = 93;

export function installServerSkillMenu(game: Gameplay): void {
	game.serverSkillMenu = null;
	game.serverSkillMenuPanel = null;
	/** A choice from it is on its way. */
	let chosenFrom: OpenMenu | null = null;

	game.closeServerSkillMenu = () => {
		game.serverSkillMenu = null;
		game.serverSkillMenuPanel?.dispose();
		game.serverSkillMenuPanel = null;
	};

	const counts = (menu: OpenMenu): boolean =>
		game.serverOnline && game.serverSkillMenu === menu && game.isCurrent(menu);

	/** No choice is a no. */
	function answer(menu: OpenMenu, choice?: number): void {
		if (!counts(menu)) return;
		if (choice !== undefined && game.openServerForgeOptions?.(menu, choice)) return;
		const { menuId } = menu;
		const sent =
			menuId === undefined ||
			send(choice === undefined ? { type: "skillMenuCancel", menuId } : { type: "skillMenuChoice", menuId, choice });
		if (!sent) return;
		chosenFrom = menu;
		game.closeServerSkillMenu();
	}

	function draw(window: Rectangle, menu: OpenMenu, shape: Shape): void {
		const inner = shape.width - 100;
		window.clearControls();
		window.addControl(
			centredLine("skillMenuTitle", titleOf(menu), inner, SMALLEST_TEXT, LAMP, { top: 16, width: inner }),
		);
		const room = menu.localOnly
			? { width: shape.sheet, height: shape.height - 200 }
			: { width: inner, height: shape.hint };
		const hint = textLabel("skillMenuHint", room.width, room.height, 27, PAPER, !menu.localOnly);
		hint.text = hintOf(menu);
		window.addControl(place(hint, { top: 74, ...room }));

		const shown = pageOf<SkillMenuOption>(menu.options, menu.page, ROWS);
		const { top, height, step } = shape.rows;
		for (const [row, option] of shown.things.entries()) {
			const at = { top: top + row * step, width: inner, height };
			const choose = (): void => answer(menu, shown.page * ROWS + row);
			const said = optionText(menu.menuKind, option);
			// Where one line is too short, the place in the bag takes the next one and stays whole.
			const text = textWidth(said, SMALLEST_TEXT) > inner - 20 ? said.replace("  [", "\n[") : said;
			window.addControl(wordyButton(game.bindTouchButton, `skillMenu${row}`, text, at, choose, COUNTER));
		}
		const turn = (by: number): void => {
			if (!counts(menu)) return;
			menu.page = Math.min(shown.pages - 1, Math.max(0, shown.page + by));
			draw(window, menu, shape);
		};
		const pager = new Pager(game.bindTouchButton, "skillMenuPager", shape.pager, turn, { width: 110, look: COUNTER });
		pager.show(shown.page, shown.pages);
		pager.back.isVisible = pager.next.isVisible = shown.pages > 1;
		window.addControl(pager);
		const way = menu.options.length ? "BATAL" : "TUTUP";
		const leave = (): void => answer(menu);
		window.addControl(wordyButton(game.bindTouchButton, "skillMenuCancel", way, shape.cancel, leave, COUNTER));
	}

	game.showServerSkillMenu = (event) => {
		game.closeServerSkillMenu();
		game.cancelServerWalkRoute();
		if (!event.localOnly) {
			game.pendingSkillTarget = null;
			game.cancelSkillCast("", true);
			game.cancelAutoAttack();
		}
		const menu: OpenMenu = { ...event, session: game._characterSession, page: 0 };
		game.serverSkillMenu = menu;
		const window = shapedWindow(game.hudAdt!, "serverSkillMenu", LAYER, [WIDE, uprightFor(menu)], (shape, at) =>
			draw(at, menu, shape),
		);
		game.serverSkillMenuPanel = window;
		game.openAtOnce("serverSkillMenuPanel", () => {
			window.isVisible = true;
		});
	};

	game.showServerMonsterInfo = (event) => {
		game.finishServerCast(SENSE);
		if (game.serverSkillMenu && !game.serverSkillMenu.localOnly) return;
		const known = [...game.serverEntities.values()].find((one) => one.kind === MONSTER && one.class === event.class);
		const details = creatureSheet(known?.name || `Monster ${event.class}`, event);
		const generation = game.serverGeneration ?? 0;
		game.showServerSkillMenu({ localOnly: true, menuKind: "info", details, options: [], generation });
	};

	game.addFeature({
		windows: {
			serverSkillMenuPanel: { place: "stays", close: () => game.serverSkillMenu && answer(game.serverSkillMenu) },
		},
		enter: game.closeServerSkillMenu,
		leave: game.closeServerSkillMenu,
		/** The server still waits for a choice, and until then much else is refused. */
		refused(command) {
			if (command.type !== "skillMenuChoice" || command.menuId !== chosenFrom?.menuId) return;
			if (!game.serverSkillMenu && game.isCurrent(chosenFrom)) game.showServerSkillMenu(chosenFrom);
		},
		hears: {
			skillMenu: (event) => game.showServerSkillMenu(event),
			skillMenuClosed({ menuId }) {
				const open = game.serverSkillMenu;
				if (open && !open.localOnly && open.menuId === menuId) game.closeServerSkillMenu();
				if (chosenFrom?.menuId === menuId) chosenFrom = null;
			},
			monsterInfo: (event) => game.showServerMonsterInfo(event),
			warp: game.closeServerSkillMenu,
		},
	});
}
