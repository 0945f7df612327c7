// The Kafra service of a world without a server: rest, travel, and a look into the bag.

import type { Rectangle } from "../engine/gui";
import type { Gameplay } from "../game/gameplay";
import { BUTTON, LAMP, PAPER, WINDOW } from "../kit/hud-style";
import { type TextLayoutLabel, textLabel } from "../kit/text-layout";
import { line, panel, place } from "../kit/window-kit";

/**
 * These are the only two services that go through executeKafraAction. Travel, the bag and Cancel
 * act directly from their buttons.
 */
type KafraService = "save" | "heal";

declare module "../game/gameplay" {
	interface Gameplay {
		/**
		 * Null until setupKafraDialog has built it. From then on the same window is shown and
		 * hidden again, not rebuilt.
		 */
		kafraDialogWindow: Rectangle | null;
		kafraDialogText: TextLayoutLabel | null;
		kafraWarpWindow: Rectangle | null;
		setupKafraDialog(): void;
		openKafraDialog(): void;
		showKafraWarpMenu(): void;
		/**
		 * `top` is a CSS-like length such as "250px". Its number places the button, and the whole
		 * string ends the control names, so two options of one dialog need different tops.
		 */
		createKafraOption(text: string, top: string, action: () => void): Rectangle;
		/** Performs a service; `done` hears when it has been performed. */
		executeKafraAction(service: KafraService, done: (reply: { message?: string }) => void): void;
	}
}

/**
 * The order here is the order of the rows in the warp menu, and the map name and cell go to
 * switchMap as they stand.
 */
const DESTINATIONS: readonly (readonly [label: string, map: string, x: number, y: number])[] = [
	["Yuno (Juno Republic)", "yuno", 157, 180],
	["Dovezave City", "dovezave", 156, 180],
	["Morroc (Desert Oasis)", "morocc", 156, 100],
	["Geffen (Magic City)", "geffen", 120, 100],
	["Payon (Mountain Village)", "payon", 160, 100],
	["Alberta (Port Town)", "alberta", 115, 60],
	["Izlude (Satellite Outpost)", "izlude", 128, 114],
	["Aldebaran (Canal City)", "aldebaran", 140, 120],
	["South Field (prt_fild08)", "prt_fild08", 170, 366],
];

const GREETING = "Welcome to the Kafra Corporation!\nHow may I assist you today?";
const LONG_GREETING =
	"Welcome to the Kafra Corporation!\nThe Kafra staff is always here to support your adventures in Ambrel.\n\nHow may I assist you today?";

export function installKafra(game: Gameplay): void {
	game.kafraDialogWindow = null;
	game.kafraDialogText = null;
	game.kafraWarpWindow = null;
	// The keys are the same names that openInPlace gets when either window is shown.
	game.addFeature({ windows: { kafraDialogWindow: {}, kafraWarpWindow: {} } });

	// Does nothing while the dialog hasn't been built, so callers needn't check.
	const say = (words: string): void => {
		if (game.kafraDialogText) game.kafraDialogText.text = words;
	};
	const close = (): void => {
		if (game.kafraDialogWindow) game.kafraDialogWindow.isVisible = false;
	};

	game.createKafraOption = (text, top, action) => {
		// parseInt drops the unit: "250px" gives 250. The options stand 70 apart and are 56 high,
		// which leaves 14 between them.
		const made = panel(`kOpt_${top}`, { top: Number.parseInt(top, 10), width: 680, height: 56 }, BUTTON);
		made.addControl(line(`kOptText_${top}`, text, { left: 24, width: 632 }, 27, PAPER));
		game.bindTouchButton(made, action);
		return made;
	};

	game.setupKafraDialog = () => {
		// Without a HUD nothing is built, and a later call may try again. With a dialog already
		// there the call changes nothing, so openKafraDialog can call it every time.
		if (!game.hudAdt || game.kafraDialogWindow) return;
		const dialog = panel("kafraDialog", { width: 760, height: 640 }, WINDOW);
		dialog.zIndex = 100;
		dialog.isVisible = false;
		dialog.addControl(line("kafraTitle", "Kafra Service (Dovezave)", { top: 16, width: 680, height: 40 }, 30, LAMP));
		// The greeting takes five lines.
		const room = { top: 56, width: 680, height: 180 };
		const message = place(textLabel("kafraMessage", room.width, room.height, 27, PAPER), room);
		// Kept apart from the window so that `say` can change the words without building the
		// dialog anew.
		game.kafraDialogText = message;
		dialog.addControl(message);
		// `saved` and `healed` are constants declared further down. That works because these
		// closures read them only at a press, when installKafra has long finished.
		const options: [string, string, () => void][] = [
			["Save Respawn Point", "250px", () => game.executeKafraAction("save", saved)],
			["Heal & Rest (Free)", "320px", () => game.executeKafraAction("heal", healed)],
			[
				"Kafra Warp Service (Travel Cities)",
				"390px",
				() => {
					// The dialog hides first, so the menu doesn't open over it.
					close();
					game.showKafraWarpMenu();
				},
			],
			[
				"Open Bag / Items",
				"460px",
				() => {
					close();
					game.toggleInventory(true);
				},
			],
			["Cancel", "530px", close],
		];
		for (const option of options) dialog.addControl(game.createKafraOption(...option));
		game.kafraDialogWindow = dialog;
		game.hudAdt.addControl(dialog);
		say(GREETING);
	};

	const saved = ({ message }: { message?: string }): void => {
		game.playEffectSound("ef_coin1.mp3", 0.2);
		// The reply of executeKafraAction below carries no message, so the words after `||` are
		// shown. An empty message would give way to them too.
		say(message || "Your respawn save point has been recorded at Dovezave Plaza!");
	};

	const healed = (): void => {
		game.playEffectSound("_heal_effect.mp3", 0.2);
		// Both values are filled before updateHUDStats, so the bars are drawn from the new
		// numbers.
		game.charHp = game.charMaxHp;
		game.charSp = game.charMaxSp;
		game.updateHUDStats();
		say("You have been fully restored! HP and SP are at 100%. Stay safe on your journey!");
	};

	game.openKafraDialog = () => {
		// Setting up comes first: `say` needs the text control, and showDialog gives up without a
		// window. The long greeting also replaces whatever the last service left there.
		game.setupKafraDialog();
		say(LONG_GREETING);
		showDialog(game);
	};

	game.showKafraWarpMenu = () => {
		if (!game.hudAdt) return;
		// The menu is built at the first visit and kept; `close` is handed over because warpMenu
		// stands outside this closure.
		const menu = (game.kafraWarpWindow ??= warpMenu(game, close));
		game.openInPlace("kafraWarpWindow", () => {
			menu.isVisible = true;
		});
	};

	// Both happen here and now: the fallen always rise in the capital, and rest costs nothing.
	game.executeKafraAction = (_service, done) => done({});
}

/**
 * Shows the dialog with the words it last had. The greeting is set only by openKafraDialog, so
 * Back in the warp menu doesn't start the talk again.
 */
function showDialog(game: Gameplay): void {
	const dialog = game.kafraDialogWindow;
	if (!dialog) return;
	game.openInPlace("kafraDialogWindow", () => {
		dialog.isVisible = true;
	});
}

function warpMenu(game: Gameplay, closeDialog: () => void): Rectangle {
	const menu = panel("kafraWarpWindow", { width: 780, height: 860 }, WINDOW);
	menu.zIndex = 120;
	menu.isVisible = false;
	menu.addControl(line("kafraWarpTitle", "Kafra Teleportation Service", { top: 16, width: 700, height: 38 }, 30, LAMP));
	menu.addControl(
		line("kafraWarpLine", "Select destination city across Ambrel:", { top: 54, width: 700, height: 38 }, 27, PAPER),
	);
	// The control names end in `top`, so no two rows may share one.
	const row = (label: string, top: number, action: () => void): void => {
		const made = panel(`kafraWarp${top}`, { top, width: 700, height: 52 }, BUTTON);
		made.addControl(line(`kafraWarpText${top}`, label, { left: 24, width: 652 }, 27, PAPER));
		game.bindTouchButton(made, action);
		menu.addControl(made);
	};
	DESTINATIONS.forEach(([label, map, x, y], index) => {
		// Rows are 52 high and 60 apart: the first is at 96, the ninth at 96 + 8 * 60 = 576.
		row(label, 96 + index * 60, () => {
			// Both windows are hidden before the journey starts, so neither is left open on the
			// new map. The map change isn't awaited.
			menu.isVisible = false;
			closeDialog();
			game.playEffectSound("ef_teleportation.mp3", 0.2);
			void game.switchMap(map, x, y);
		});
	});
	// Ten further down than the next row would be: with nine destinations 96 + 540 + 10 = 646,
	// ending at 698 in a window 860 high. A longer list needs a taller window.
	row("Back", 96 + DESTINATIONS.length * 60 + 10, () => {
		menu.isVisible = false;
		showDialog(game);
	});
	game.hudAdt!.addControl(menu);
	return menu;
}
