// The player's character falls when the map server says so, and rises where it says so, once the player asks for it.

import type { Rectangle } from "../../engine/gui";
import type { WindowName } from "../../game/features";
import type { Gameplay } from "../../game/gameplay";
import { WINDOW_LAYER } from "../../kit/frames";
import { isSlim } from "../../kit/slim";
import { arrange, centredLine, onScreenSize, panel } from "../../kit/window-kit";
import { send } from "../../net/network";
import { FELL } from "../../net/unit-kinds";
import { WHITE } from "../../shell/colors";
import { whileOnline } from "../server-mode";

declare module "../../game/gameplay" {
	interface Gameplay {
		serverRespawnButton: Rectangle | null;
		showServerRespawn(): void;
	}
}

/** The server's number for hit points among what it tells of the character. */
const HP = 5;

/** What nobody who lies there can go on with. Into everything else they may still look. */
const OUT_OF_HAND = [
	"questWindow",
	"mailWindow",
	"buyingStoreWindow",
	"familyWindow",
] as const satisfies readonly WindowName[];

function respawnButton(game: Gameplay): Rectangle {
	const size = { width: 500, height: 90 };
	const button = panel("serverRespawn", size, { fill: "#202020dd", border: "#999999", line: 2, round: 8 });
	// Who falls may still look into a window, or leave.
	button.zIndex = WINDOW_LAYER - 1;
	button.addControl(centredLine("serverRespawnText", "RETURN TO SAVE POINT", 500, 27, WHITE));
	game.bindTouchButton(button, () => void send({ type: "respawn" }));
	game.hudAdt!.addControl(button);
	arrange(game.hudAdt!, button, { ...size, upright: 1.2 });
	onScreenSize(game.hudAdt!, (width, height) => {
		// Held upright there is room for it below the fallen, so that one sees who it is.
		button.top = isSlim(width) ? "70px" : height > width ? "150px" : "0px";
	});
	return button;
}

export function installOwnDefeat(game: Gameplay): void {
	game.serverRespawnButton = null;

	game.showServerRespawn = () => {
		if (!game.hudAdt) return;
		game.serverRespawnButton ??= respawnButton(game);
		game.serverRespawnButton.isVisible = true;
	};

	const hideRespawn = (): void => {
		if (game.serverRespawnButton) game.serverRespawnButton.isVisible = false;
	};

	const rise = (): void => {
		game.isPlayerDead = false;
		game.characterActionMotion = null;
		game.playerMaterial?.emissiveColor.set(0, 0, 0);
		hideRespawn();
	};

	whileOnline(game, {
		handlePlayerDefeat() {
			game.cancelServerWalkRoute();
			game.charHp = 0;
			if (game.isPlayerDead) return;
			game.isPlayerDead = true;
			game.isSitting = false;
			game.stopWalking();
			game.cancelSkillCast("", true);
			game.cancelAutoAttack();
			for (const window of OUT_OF_HAND) game.closeWindow(window);
			game.showServerRespawn();
		},
	});

	game.addFeature({
		enter: hideRespawn,
		leave: hideRespawn,
		hears: {
			vanish({ id, reason }) {
				if (id === game.charAccountId && reason === FELL) game.handlePlayerDefeat();
			},
			revive({ id }) {
				if (id === game.charAccountId) rise();
			},
			stat({ stat, value }) {
				if (stat !== HP) return;
				if (!value) game.handlePlayerDefeat();
				else if (game.isPlayerDead) rise();
			},
		},
	});
}
