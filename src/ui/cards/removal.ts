// The visit to the Beta Helper, who takes all cards out of what is worn: the client goes through the talk by itself.

import type { Gameplay } from "../../game/gameplay";
import type { ServerEvent } from "../../net/events";
import { isTownsfolk } from "../../net/unit-kinds";

declare module "../../game/gameplay" {
	interface Gameplay {
		/** Whom the player visits to have cards taken out. */
		_cardRemoveNpc: number | null;
		openBetaCardRemoval(): void;
	}
}

const PATIENCE = 10_000;
const HELPER = "Beta Helper";
const HELPER_REACH = 5;
const FAR_AWAY = "Pakai equipment berkad dan pergi dekat Beta Helper di Dovezave (155,186).";
/** The helper's first menu, and its choice that takes the cards out. */
const HELPER_MENU = "Tukar job:";
const TAKE_OUT = 6;

export function installCardRemoval(game: Gameplay): void {
	let visit: ReturnType<typeof setTimeout> | undefined;
	game._cardRemoveNpc = null;

	const endVisit = (): void => {
		clearTimeout(visit);
		game._cardRemoveNpc = null;
	};

	game.openBetaCardRemoval = () => {
		const { x, z } = game.playerMesh!.position;
		const near = ({ position }: { position: { x: number; z: number } }): boolean =>
			Math.max(Math.abs(position.x - x), Math.abs(position.z - z)) <= HELPER_REACH;
		const helper = game.monsters.find(
			({ serverKind, name, mesh }) => isTownsfolk(serverKind) && name === HELPER && mesh && near(mesh),
		);
		if (!helper) return game.warn(FAR_AWAY);
		game.closeServerCards();
		game.closeWindow("unifiedBagModal");
		const npc = helper.serverId!;
		endVisit();
		if (!game.talkToServerNpc(npc)) return;
		game._cardRemoveNpc = npc;
		// Left standing, this would strip the character at its next ordinary talk with the helper.
		visit = setTimeout(endVisit, PATIENCE);
	};

	function goThroughPages(event: ServerEvent<"dialogControl">): boolean {
		if (event.npc !== game._cardRemoveNpc || !event.next) return false;
		clearTimeout(visit);
		game.controlServerNpcDialog(event, true);
		return true;
	}

	function chooseRemoval(event: ServerEvent<"dialog">): boolean {
		if (event.npc !== game._cardRemoveNpc) return false;
		clearTimeout(visit);
		if (!event.menu || !event.text.startsWith(HELPER_MENU)) return false;
		endVisit();
		game.showServerDialog(event);
		const state = game.serverDialogState;
		game.chooseServerNpcMenu(event.npc, TAKE_OUT, state, state?.revision);
		return true;
	}

	game.addFeature({
		enter: endVisit,
		leave: endVisit,
		hears: { dialog: chooseRemoval, dialogControl: goThroughPages, warp: endVisit },
	});
}
