// The two ways out of a world that a map server rules: by its leave, back to one's characters; or by the end of the line,
// back to the log-in with the reason.

import type { Rectangle } from "../engine/gui";
import type { Gameplay } from "../game/gameplay";
import { noticePlace } from "../kit/notice-place";
import { centredLine, onScreenSize, panel, place } from "../kit/window-kit";
import { gameNetwork } from "../net/network";

declare module "../game/gameplay" {
	interface Gameplay {
		/** The server has been asked to let the character go. */
		_serverLoggingOut: boolean;
		connectionStatus: Rectangle | null;
		handleServerDisconnect(message: string): void;
		/** The banner over the world while a lost connection may still come back. */
		showConnectionStatus(visible: boolean): void;
	}
}

const REFUSED = 400;
const RED = "#a62f35";
const BANNER = { top: 100, width: 760, height: 70 };

export function installFarewell(game: Gameplay): void {
	game._serverLoggingOut = false;
	game.connectionStatus = null;
	const executeLocalLogout = game.executeLogout;

	game.showConnectionStatus = (visible) => {
		if (!game.hudAdt) return;
		if (!game.connectionStatus) {
			const banner = panel("serverConnection", BANNER, { fill: "#303030dd", border: "#999999", line: 1 });
			banner.zIndex = 550;
			const text = "Sambungan terputus. Menyambung semula...";
			banner.addControl(centredLine("serverConnectionText", text, BANNER.width, 27, "white"));
			game.connectionStatus = banner;
			game.hudAdt.addControl(banner);
			onScreenSize(game.hudAdt, (width, height) => place(banner, noticePlace(BANNER, { width, height })));
		}
		game.connectionStatus.isVisible = visible;
	};

	game.executeLogout = () => {
		if (!game.serverOnline) return executeLocalLogout();
		if (game._serverLoggingOut) return;
		game._serverLoggingOut = true;
		// Nobody may come into a fight while asking to leave.
		game.cancelServerApproach("logout");
		game.cancelServerWalkRoute();
		const network = gameNetwork()!;
		const still = game.stay.stamp();
		// What is open stays open until the server agrees: whoever has to stay needs it to end what was begun there.
		network.leave(
			() => {
				if (!still()) return;
				game._serverLoggingOut = false;
				executeLocalLogout();
			},
			(message, status) => {
				if (!still()) return;
				game._serverLoggingOut = false;
				if (status !== REFUSED) return game.handleServerDisconnect(message);
				// Over the gateway the delivery has stopped before the question went out.
				network.mapActive = true;
				network.startPolling();
				if (game.logoutConfirmModal) game.logoutConfirmModal.isVisible = false;
				game.warn(message);
			},
		);
	};

	game.handleServerDisconnect = (message) => {
		game._serverLoggingOut = false;
		game.stay.begin();
		game.mapLoad.begin();
		game.loadingParts = null;
		game.isGameplayLoading = false;
		game.cancelSkillCast("", true);
		game.clearSkillTraces();
		game.cancelAutoAttack();
		game.stopWalking();
		game.forgetPointers();
		game.showConnectionStatus(false);
		game.hide();
		if (game.loadingPanel) game.loadingPanel.isVisible = false;
		game.isLoaded = false;
		game.serverOnline = false;
		const login = globalThis.HV_LoginUI;
		if (login?.adt) login.adt.rootContainer.isVisible = true;
		login?.showScreen("login");
		login?.setLoginStatus(message, RED);
		globalThis.HV_AudioManager?.playTitleBGM();
	};

	game.addFeature({
		enter() {
			game._serverLoggingOut = false;
			game.showConnectionStatus(false);
		},
	});
}
