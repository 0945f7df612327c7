// A homunculus that keeps close to its owner by itself: the rule is asked in every frame.

import type { Gameplay } from "../game/gameplay";
import { clock } from "../shell/clock";
import { atEase, type FollowInput, next, record } from "./follow";
import type { Order } from "./orders";

/** Gives what wants to hear of every order: one that the player has given may keep the homunculus where it is. */
export function installKeepingClose(game: Gameplay): (order: Order) => void {
	let following = atEase();

	function companionAIInput(): FollowInput {
		const { homunculus } = game.companions;
		const at = game.gat && game.playerMesh?.position;
		return {
			ready: game.socialReady(),
			ownerCharId: game.charId,
			generation: game.serverGeneration ?? 0,
			homunculus,
			entities: game.serverEntities,
			castingUntil: game._serverPeerCasts.get(homunculus?.id ?? 0)?.until ?? 0,
			position: at ? game.serverCell(at.x, at.z) : null,
		};
	}

	const forget = (): void => {
		following = atEase();
	};
	game.addFeature({
		enter: forget,
		leave: forget,
		everyFrame(_, now) {
			if (!game.serverOnline) return;
			if (!game.companions.homunculus?.present) {
				following.manual = null;
				return;
			}
			const call = next(following, companionAIInput(), now);
			if (call) game.sendCompanionCommand(call);
		},
	});

	return (order) => {
		if (!order.type.startsWith("hom")) return;
		const input = companionAIInput();
		if (input.position) record(following, input, order, clock());
	};
}
