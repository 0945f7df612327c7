// The server may want the mailbox open. It opens as soon as the player is free for it.

import type { Gameplay } from "../../game/gameplay";
import { inbox } from "./desk";

export const BUSY = "Selesaikan panel atau sasaran semasa dahulu.";
const NOT_READY = "Tunggu sambungan gameplay sedia.";

/** Why nobody can turn to their letters now. */
export function whyNot(game: Gameplay): string | undefined {
	const isAiming = game.pendingSkillTarget || game.serverSkillMenu || game.companionAim;
	const isCasting = game.skillCast || game._serverCastRequest;
	return !game.socialReady() ? NOT_READY : isAiming || isCasting ? BUSY : undefined;
}

export function installSummons(game: Gameplay): void {
	let isWaiting = false;
	const forget = (): void => void (isWaiting = false);
	game.addFeature({
		enter: forget,
		leave: forget,
		everyFrame() {
			if (isWaiting && game.isIdle() && !whyNot(game)) isWaiting = !game.showMailWindow(inbox());
		},
		hears: {
			mailOpenRequested() {
				isWaiting = game.mailWindow === null;
			},
			warp: forget,
			disconnect: forget,
		},
	});
}
