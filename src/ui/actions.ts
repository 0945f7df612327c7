// What everybody can do besides walking: sit, strike, look around, show a feeling. The window lists it in cards, and other
// features add theirs.

import { commonActions, type GameAction } from "../data/demo-catalogs";
import { Image, type Rectangle } from "../engine/gui";
import { drawCrisp } from "../engine/gui-images";
import { STANDING_HEIGHT } from "../engine/standing";
import type { Gameplay } from "../game/gameplay";
import { Tabs } from "../kit/buttons";
import { framed, standBeside } from "../kit/frames";
import { PAPER } from "../kit/hud-style";
import { Pager, pageOf } from "../kit/pager";
import { type Slot, Slots, showPicture } from "../kit/rows";
import { fitText } from "../kit/text-layout";
import { box, centre, centredLine, dress, hintLine, panel, picture } from "../kit/window-kit";
import { GREY, YELLOW } from "../shell/colors";
import { extend } from "../shell/extend";
import { needsPaper } from "./icons";

type ActionTab = "action" | "emote" | "all";

declare module "../game/gameplay" {
	interface Gameplay {
		/**
		 * Null until createActionWindow has built it. Closing only hides it, so one window serves
		 * every later toggle.
		 */
		actionWindow: Rectangle | null;
		actionActiveTab: ActionTab;
		/**
		 * Counts from zero. The pager adds its step without a check; renderActionList then writes
		 * back the page that pageOf settled on.
		 */
		actionPage: number;
		toggleActionWindow(): void;
		createActionWindow(): void;
		updateActionTabStyles(): void;
		renderActionList(): void;
		/** Shows where the player looks on every sheet of its figure. */
		updateCharacterFacing(): void;
		executeLootNearby(): void;
		executeBackslide(): void;
	}
}

const TABS = [
	["action", "Actions"],
	["emote", "Emotes"],
	["all", "All"],
] as const;
const TAB_LOOKS = {
	active: { fill: "#ca8a04", border: YELLOW, line: 1.5, round: 8, ink: "#ffffff" },
	idle: { fill: "#182234", border: "#334155", line: 1.5, round: 8, ink: GREY },
};
/**
 * The hint ends at 894 + 54 = 948, which leaves 12 of the 960 below it.
 */
const SIZE = { width: 840, height: 960 };
/**
 * Height in the second set of places below, where tabs and pager are 92 high: the hint then ends
 * at 1014 + 50 = 1064, again 12 short.
 */
const ON_PHONE = 1076;
/**
 * Three columns by four rows. The last row ends at 3 * 178 + 160 = 694, inside the 720 of the card
 * area; another row would not fit.
 */
const ON_A_PAGE = 12;
/**
 * Tied to the column step of 277 in actionCard: 2 * 277 + 254 = 808, exactly the width of the card
 * area.
 */
const CARD_WIDTH = 254;

/**
 * Compares two yes-or-no answers: is it an emote, and are emotes wanted. Whatever has another
 * category than "Emote" therefore lands under "action", also a category that is new.
 */
const actionsOf = (tab: ActionTab, all: readonly GameAction[]): readonly GameAction[] =>
	tab === "all" ? all : all.filter(({ category }) => (category === "Emote") === (tab === "emote"));

/** A card has no room for more. */
const shortName = (name: string): string =>
	name.replace("Emote: ", "").replace("Sit / Stand", "Sit/Stand").replace("Auto Attack", "Auto Atk");

/** Where one looks, by direction; along the ground. */
const LOOKS: readonly (readonly [x: number, z: number])[] = [
	[0, -1],
	[-0.7, -0.7],
	[-1, 0],
	[-0.7, 0.7],
	[0, 1],
	[0.7, 0.7],
	[1, 0],
	[0.7, -0.7],
];
/**
 * World units along the ground. On a diagonal each axis gets 5 * 0.7 = 3.5, which makes a leap of
 * about 4.95.
 */
const LEAP = 5;

/**
 * Names of fields, not textures: the sheets are read from the game at each turn, so one that is
 * loaded or swapped later is turned too. `satisfies` makes a misspelt field a compile error.
 */
const SHEETS = [
	"charTexture",
	"charWalkTexture",
	"charAttackTexture",
	"charSitTexture",
	"charDieTexture",
] as const satisfies readonly (keyof Gameplay)[];

/**
 * Sets the starting state and hangs the deeds on the game. The window itself is built at the first
 * toggle; until then the two drawing methods do nothing, so they can be called at any time.
 */
export function installActions(game: Gameplay): void {
	game.actionWindow = null;
	game.actionActiveTab = "action";
	game.actionPage = 0;
	game.updateActionTabStyles = () => {};
	game.renderActionList = () => {};

	// Takes a function, not a number, so that a turn starts from the direction at the time of the
	// press. The direction is set first because the figure and the bubble both read it.
	const turnTo = (direction: () => number) => (): void => {
		game.direction = direction();
		game.updateCharacterFacing();
		game.showSpeechBubble(`Facing: ${game.getDirectionName(game.direction)}`);
	};
	// The words are made at each press; a plain string would give the same dice roll every time.
	const say = (words: () => string) => (): void => game.showSpeechBubble(words());
	// Keyed by the ids of commonActions. Turning right adds 7 instead of taking 1 away, so the
	// remainder never falls below zero: from 0 it gives 7, from 3 it gives 10 % 8 = 2. The dice
	// gives 1 to 6.
	const deeds: Record<string, () => void> = {
		sit: () => game.toggleSitStand(),
		attack: () => game.executeAutoAttack(),
		loot: () => game.executeLootNearby(),
		turn_left: turnTo(() => (game.direction + 1) % 8),
		turn_right: turnTo(() => (game.direction + 7) % 8),
		turn_south: turnTo(() => 0),
		turn_north: turnTo(() => 4),
		emote_heart: say(() => "/lv"),
		emote_sweat: say(() => "/swt"),
		emote_angry: say(() => "/gg"),
		emote_dice: say(() => `Roll: ${1 + Math.floor(Math.random() * 6)}`),
	};
	// Asks at the press, not at the install, when there may be no figure yet.
	const whileAlive = (act: () => void) => (): void => {
		if (game.playerMesh && !game.isPlayerDead) act();
	};
	// Each id in commonActions needs a deed of the same name above. The `!` keeps the compiler
	// quiet about a missing one, which would then fail only when pressed.
	game.addFeature({
		windows: { actionWindow: {} },
		actions: commonActions.map((action) => ({ ...action, does: whileAlive(deeds[action.id]!) })),
	});

	// No list has it any more, but fast slots that were filled before still do.
	const leap = whileAlive(() => game.executeBackslide());
	// Catches this one id and hands the others on to the executeAction that was there before.
	extend(game, "executeAction", (next) => (id) => (id === "backslide" ? leap() : next(id)));

	// Moves every loaded sheet to the row of the present direction, so that a change from standing
	// to walking or sitting keeps the look. Call it after each change of `direction`.
	game.updateCharacterFacing = () => {
		// A sheet has eight rows, counted against the direction: 0 gives 7/8 = 0.875, 7 gives 0.
		const row = (7 - (game.direction || 0)) / 8;
		// What the figure wears right now is turned as well, even if it is none of the sheets
		// listed.
		const shown = game.playerMaterial?.diffuseTexture as (typeof game)["charTexture"] | undefined;
		for (const sheet of [shown, ...SHEETS.map((field) => game[field])]) if (sheet) sheet.vOffset = row;
		// An eighth of a circle for each step: direction 2 gives a quarter turn.
		if (game.minimapPlayerMarker) game.minimapPlayerMarker.rotation = (game.direction * Math.PI) / 4;
	};

	// Without a map server nothing lies on the ground: what a creature leaves goes straight into the bag.
	game.executeLootNearby = () => {
		game.playEffectSound("ef_coin1.mp3", 0.2);
		game.showSpeechBubble("(Searching for loot...)");
	};

	// Leaps against the look, without walking there. Direction 0 looks along z = -1, so z grows by
	// 5 and x stays.
	game.executeBackslide = () => {
		game.cancelSkillCast("Casting dibatalkan: bergerak.");
		const player = game.playerMesh;
		if (!player || game.isPlayerDead) return;
		const [lookX, lookZ] = LOOKS[game.direction] ?? LOOKS[0]!;
		const x = player.position.x - LEAP * lookX;
		const z = player.position.z - LEAP * lookZ;
		// The height is taken at the landing place, not at the start, or the figure would sink
		// into a slope or float above it. Without ground data it keeps its height.
		const y = game.gat ? game.gat.getAltitude(x, z) + STANDING_HEIGHT : player.position.y;
		player.position.set(x, y, z);
		game.stopWalking();
		// The goal moves along to the landing place, so that no earlier one is left to walk to.
		game.targetPos = { x, y, z };
		game.spawnNotificationPopup("Backslide!", "#a78bfa");
		game.playEffectSound("se_drink_potion.mp3", 0.2);
	};

	// Builds the window if need be, then hides or opens it. Without a HUD there is still none
	// afterwards, and nothing happens.
	game.toggleActionWindow = () => {
		game.createActionWindow();
		const window = game.actionWindow;
		if (!window) return;
		if (window.isVisible) {
			window.isVisible = false;
			return;
		}
		// The list is drawn anew at each opening, as HV_ACTIONS_DATA may have grown since the last
		// one.
		game.openInPlace("actionWindow", () => {
			window.isVisible = true;
			game.renderActionList();
		});
	};

	// Builds once: a second call finds actionWindow set and leaves. On the way it replaces the two
	// empty drawing methods with ones that hold on to the tabs, cards and pager made here.
	game.createActionWindow = () => {
		if (!game.hudAdt || game.actionWindow) return;
		const bind = game.bindTouchButton;
		const { window, bar } = framed(bind, "action", "Actions & Emotions [Alt+V]", SIZE, game.toggleActionWindow);
		dress(window, { fill: "#10192bf8", border: YELLOW, line: 2, round: 14 });
		dress(bar, { fill: "#1e293b", border: "#334155", line: 1 });
		bar.title.color = YELLOW;
		const tabs = new Tabs<ActionTab>(
			bind,
			"actionTab",
			{ top: 62, width: 808, height: 48 },
			{ width: 260, height: 48, step: 274 },
			TABS,
			(tab) => {
				game.actionActiveTab = tab;
				// Another tab has another number of pages, so it starts at its first.
				game.actionPage = 0;
				game.updateActionTabStyles();
				game.renderActionList();
			},
			TAB_LOOKS,
		);
		game.updateActionTabStyles = () => tabs.show(game.actionActiveTab);
		const area = box("actionCards", { top: 124, width: 808, height: 720 });
		// The card gets a function that looks its action up, since `cards` has no value yet while
		// its own constructor runs, and since a card shows other actions after each change of tab
		// or page.
		const cards: Slots<GameAction> = new Slots(area, ON_A_PAGE, (index) =>
			actionCard(game, index, () => cards.things[index]),
		);
		const pager = new Pager(
			bind,
			"actionPage",
			{ top: 842, width: 808, height: 46 },
			(by) => {
				game.actionPage += by;
				game.renderActionList();
			},
			{ back: "< PREV", next: "NEXT >", width: 140 },
		);
		const hint = box("actionHint", { top: 894, width: 808, height: 54 });
		const words = "Tekan: Laksana • Tahan 0.5s: Info • Tahan 2s: Fast Slot";
		hint.addControl(hintLine("actionHintText", words, 800, GREY));
		game.renderActionList = () => {
			const all = actionsOf(game.actionActiveTab, game.HV_ACTIONS_DATA);
			const { page, pages, things } = pageOf(all, game.actionPage, ON_A_PAGE);
			// Kept, so that the next step counts from the page really shown.
			game.actionPage = page;
			cards.show(things);
			pager.show(page, pages);
			pager.isVisible = pages > 1;
		};
		for (const part of [tabs, area, pager, hint]) window.addControl(part);
		const wide = { width: 808 };
		// Each part comes with two places: first the one for SIZE, then the one for the ON_PHONE
		// height. The first repeats what the part was made with; change both together.
		standBeside(game.hudAdt, window, SIZE, {
			height: ON_PHONE,
			parts: [
				...bar.parts(),
				...tabs.parts(),
				...pager.parts(),
				[tabs, { ...wide, top: 62, height: 48 }, { ...wide, top: 102, height: 92 }],
				[area, { ...wide, top: 124, height: 720 }, { ...wide, top: 208, height: 720 }],
				[pager, { ...wide, top: 842, height: 46 }, { ...wide, top: 920, height: 92 }],
				[hint, { ...wide, top: 894, height: 54 }, { ...wide, top: 1014, height: 50 }],
			],
		});
		game.actionWindow = window;
		game.hudAdt.addControl(window);
		game.updateActionTabStyles();
		game.renderActionList();
	};
}

/**
 * Makes one card that is filled again and again through `show`.
 */
function actionCard(game: Gameplay, index: number, actionHere: () => GameAction | undefined): Slot<GameAction> {
	// Index 7 stands in column 1 and row 2: left 277, top 356.
	const at = { left: (index % 3) * 277, top: Math.floor(index / 3) * 178, width: CARD_WIDTH, height: 160 };
	const control = panel(`actionCard${index}`, at, { fill: "#141e30", border: "#334155", line: 1.5, round: 10 });
	const icon = drawCrisp(picture(`actionCard${index}Icon`, null, { top: 16, width: 72, height: 72 }));
	icon.stretch = Image.STRETCH_UNIFORM;
	// Added before the icon and so drawn beneath it, with 8 to spare on each side.
	const paper = box(`actionCard${index}Paper`, { top: 8, width: 88, height: 88 }, { fill: PAPER, round: 16 });
	control.addControl(paper);
	const where = { top: 100, width: CARD_WIDTH, height: 40 };
	const name = centredLine(`actionCard${index}Name`, "", CARD_WIDTH, 27, "#f8fafc", where);
	control.addControl(icon);
	control.addControl(name);
	// The first function tells what is under the finger, null for an empty card; the second acts
	// on a press. It goes through executeAction, so whatever extends that also applies here.
	game.bindTouchHoldable(
		control,
		() => {
			const action = actionHere();
			if (!action) return null;
			const { id, name, icon, category, desc } = action;
			return { type: "action", actionId: id, name, icon, category, desc };
		},
		(pressed) => {
			if (pressed) game.executeAction(pressed.actionId!);
		},
	);
	return {
		control,
		show(action) {
			// Unused cards on the last page vanish, and nothing of a missing action is read.
			control.isVisible = Boolean(action);
			if (!action) return;
			paper.isVisible = needsPaper(action.icon);
			showPicture(icon, game.getIconSource({ type: "action", actionId: action.id, icon: action.icon }));
			centre(name, fitText(shortName(action.name), CARD_WIDTH - 12, 27), CARD_WIDTH, 27);
		},
	};
}
