// The way out of the world and back to the character list.

import type { Rectangle } from "../engine/gui";
import { createScreen } from "../engine/screen";
import type { Gameplay } from "../game/gameplay";
import { question } from "../kit/frames";
import { LOUDEST } from "../shell/loudness";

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
	game.addFeature({ windows: { logoutConfirmModal: { place: "apart" } } });

	game.setupLogoutConfirmModal = () => {
		if (!game.hudAdt || game.logoutConfirmModal) return;
		const title = "RETURN TO CHARACTER SELECTION";
		game.logoutConfirmModal = question(game.hudAdt, game.bindTouchButton, "logout", title, QUESTION, [
			{ label: "CANCEL", action: () => game.click(LOUDEST) },
			{
				label: "CONFIRM",
				waits: true,
				action: () => {
					game.click(LOUDEST);
					game.executeLogout();
				},
			},
		]);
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
		// Nothing may begin on the last frames: whoever falls there would rise over the character list.
		game.isLoaded = false;
		// A skill that has just been chosen is learned all the same.
		game.abortRequests(["_inventoryXhr", "_itemUseXhr"]);
		if (game.hudAdt) game.hudAdt.rootContainer.isVisible = false;
		game.closeWindows();
		game.stopAutoSave();
		game.stopWalking();
		game.forgetPointers();
		globalThis.activeGUIPointers?.clear();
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
