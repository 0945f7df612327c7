// The server may want the mailbox open. It opens as soon as nothing is in its way.

import { isOpen } from "../../game/features";
import type { Gameplay } from "../../game/gameplay";
import { FELL } from "../../net/unit-kinds";
import { inbox } from "./desk";

export const BUSY = "Selesaikan panel atau sasaran semasa dahulu.";
const NOT_READY = "Tunggu sambungan gameplay sedia.";

/** These have something of their own to settle first. */
const IN_THE_WAY = ["economyWindow", "serverDialog", "serverCommerce", "serverCards"] as const;

/** Why nobody can turn to their letters now. */
export function whyNot(game: Gameplay): string | undefined {
	const isAiming = game.pendingSkillTarget || game.serverSkillMenu || game.companionAim;
	const isCasting = game.skillCast || game._serverCastRequest;
	const isBusy = isAiming || isCasting || IN_THE_WAY.some((other) => isOpen(game, other));
	return !game.socialReady() ? NOT_READY : isBusy ? BUSY : undefined;
}

export function installSummons(game: Gameplay): void {
	let isWaiting = false;
	const forget = (): void => void (isWaiting = false);
	game.addFeature({
		enter: forget,
		leave: forget,
		everyFrame() {
			if (!isWaiting || whyNot(game)) return;
			// Another window may have to be asked about first, and the player is asked once.
			isWaiting = false;
			game.showMailWindow(inbox());
		},
		hears: {
			mailOpenRequested() {
				isWaiting = true;
			},
			warp: forget,
			disconnect: forget,
			vanish: ({ id, reason }) => id === game.charAccountId && reason === FELL && forget(),
		},
	});
}
