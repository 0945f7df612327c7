// The way out of the world and back to the character list.

import type { Rectangle } from "../engine/gui";
import { createScreen } from "../engine/screen";
import type { Gameplay } from "../game/gameplay";
import { BUTTON, FAINT, PAPER, WINDOW } from "../kit/hud-style";
import { centredLine, panel } from "../kit/window-kit";

declare module "../game/gameplay" {
	interface Gameplay {
		logoutConfirmModal: Rectangle | null;
		setupLogoutConfirmModal(): void;
		showLogoutConfirmation(): void;
		executeLogout(): void;
	}
}

/** The world is put away on a later frame than the tap, so that the screen answers at once. */
const NEXT_FRAME = 20;

const QUESTION = [
	"Are you sure you want to leave the world?",
	"Character location & progress will be saved.",
	"All server connections will be safely closed.",
];

export function installLogout(game: Gameplay): void {
	game.logoutConfirmModal = null;
	game.addFeature({ windows: ["logoutConfirmModal"] });

	game.setupLogoutConfirmModal = () => {
		if (!game.hudAdt || game.logoutConfirmModal) return;
		const modal = panel("logoutConfirmModal", {});
		modal.zIndex = 500;
		modal.isVisible = false;
		const close = (): void => {
			modal.isVisible = false;
		};
		const backdrop = panel("logoutBackdrop", {}, { fill: "#0c0914b8" });
		game.bindTouchButton(backdrop, close);
		const question = panel("logoutBox", { width: 760, height: 400 }, WINDOW);
		question.addControl(
			centredLine("logoutTitle", "RETURN TO CHARACTER SELECTION", 740, 28, PAPER, { top: 14, width: 740 }),
		);
		QUESTION.forEach((words, index) => {
			const at = { top: 110 + index * 45, width: 720 };
			question.addControl(centredLine(`logoutLine${index}`, words, 720, 25, FAINT, at));
		});
		const button = (label: string, side: "left" | "right", fill: string, action: () => void): void => {
			const made = panel(`logout${label}`, { [side]: 40, bottom: 20, width: 240, height: 58 }, { ...BUTTON, fill });
			made.addControl(centredLine(`logout${label}Text`, label, 240, 26, PAPER));
			game.bindTouchButton(made, () => {
				game.playEffectSound("click.mp3", 0.2);
				action();
			});
			question.addControl(made);
		};
		button("CANCEL", "left", "#5d5a6b", close);
		button("CONFIRM", "right", "#a5373c", () => game.executeLogout());
		modal.addControl(backdrop);
		modal.addControl(question);
		game.logoutConfirmModal = modal;
		game.hudAdt.addControl(modal);
	};

	game.showLogoutConfirmation = () => {
		game.setupLogoutConfirmModal();
		if (game.logoutConfirmModal) game.logoutConfirmModal.isVisible = true;
	};

	game.executeLogout = () => {
		game.cancelSkillCast("", true);
		game.clearSkillTraces();
		game.saveCharacterProgress();
		game.stay.begin();
		game.mapLoad.begin();
		game.abortRequests();
		if (game.hudAdt) game.hudAdt.rootContainer.isVisible = false;
		game.closeWindows();
		game.stopAutoSave();
		game.stopWalking();
		game.forgetPointers();
		globalThis.activeGUIPointers?.clear();
		// Entered over the relay but played by the local rules: the gateway still holds the character in the world.
		// It takes the last state only once it has let the character go.
		const { charId } = game;
		if (!game.serverOnline && globalThis.HV_GameNetwork?.mapActive) {
			globalThis.HV_GameNetwork.leave(() => void game.finishSaving(charId));
		}
		setTimeout(() => {
			game.hide();
			globalThis.HV_AudioManager?.playTitleBGM();
			showCharacterList(game);
			console.log("[GAMEPLAY_TEST] Disconnected everything from server. Returned to CharSelect smoothly!");
		}, NEXT_FRAME);
	};
}

function showCharacterList(game: Gameplay): void {
	const list = globalThis.HV_CharSelectUI ?? globalThis.CharSelect2TestNoDB;
	if (!list) {
		const login = globalThis.HVLoginUI;
		if (!login?.adt) return;
		login.adt.rootContainer.isVisible = true;
		login.showScreen("charSelect");
		return;
	}
	// A disposed texture belongs to no scene.
	if (!list.adt?.getScene()) list.init(createScreen("charSelectUI", game.scene ?? globalThis.hvScene));
	if (!list.adt) return;
	list.adt.rootContainer.isVisible = true;
	list.showScreen("charSelect");
}
