// The player's pet and homunculus: how one comes to their window, and what the server tells of them.

import type { Rectangle } from "../engine/gui";
import type { Gameplay } from "../game/gameplay";
import { nobody } from "../net/features/companions/state";
import { socialWindow } from "../panels/window";
import { extend } from "../shell/extend";
import { installAim } from "./aim";
import { installPetGear } from "./gear";
import { installKeepingClose } from "./keep-close";
import { installOrders, isDone } from "./orders";
import { companionSheet, type Desk, type Page } from "./window";

declare module "../game/gameplay" {
	interface Gameplay {
		companionWindow: Rectangle | null;
		showCompanionWindow(page?: Page): void;
		/** Tells the server that none of the eggs it offers is to be hatched. */
		cancelCompanionEggs(): void;
		/** Lets its owner rest, call or revive the homunculus. */
		castCompanionOwnerSkill(key: string): void;
	}
}

const PERFORMS = 4;

export function installCompanions(game: Gameplay): void {
	/**
	 * The server is telling something. What opens or closes then is nobody's choice, such as a stranger's invitation, and
	 * gives up neither the egg that is to be hatched nor the creature that is to be tamed: what was used for them is gone.
	 */
	let isTelling = false;
	extend(game, "receiveServerEvent", (next) => (event) => {
		const before = isTelling;
		isTelling = true;
		try {
			next(event);
		} finally {
			isTelling = before;
		}
	});

	const window = socialWindow(game, "companionWindow", () => companionSheet(desk), { asksOnce: true });
	const desk: Desk = {
		game,
		window,
		page: "pet",
		listPage: 0,
		question: null,
		skill: null,
		skillLevel: 1,
		turnTo(page) {
			Object.assign(desk, { page, listPage: 0, question: null, skill: null });
		},
	};
	const orders = installOrders(game, { sent: installKeepingClose(game), over: window.redraw });

	game.cancelCompanionEggs = () => {
		const { eggs } = game.companions;
		if (eggs) game.sendCompanionCommand({ type: "petSelectEgg", menuId: eggs.menuId, index: null });
	};

	game.showCompanionWindow = (page = desk.page) => {
		// The server still waits to hear which egg it is to be.
		const shown = page === "pet" && game.companions.eggs ? "eggs" : page;
		desk.turnTo(shown);
		window.open();
	};

	game.castCompanionOwnerSkill = (key) => {
		if (!game.socialReady() || !game.skillInfo(key)?.level) return;
		game.cancelCompanionSelection();
		window.close();
		game.castSkill(key);
	};

	game.isOwnCompanion = (id) => {
		const { pet, homunculus } = game.companions;
		return id > 0 && (pet?.id === id || homunculus?.id === id);
	};

	installPetGear(game, window);

	function forget(): void {
		game.companions = nobody();
		Object.assign(desk, { page: "pet", question: null, skill: null });
	}

	game.addFeature({
		enter: forget,
		leave: forget,
		unitTapped({ serverId }) {
			const { pet, homunculus } = game.companions;
			if (!game.socialReady() || !game.isOwnCompanion!(serverId)) return false;
			game.showCompanionWindow(serverId === pet?.id ? "pet" : homunculus ? "homunculus" : undefined);
			return true;
		},
		actions: [
			{
				id: "pet",
				name: "Pet",
				icon: "act_heart.png",
				category: "Interaction",
				desc: "Status, makanan, nama dan telur pet.",
				does: () => game.showCompanionWindow("pet"),
			},
			{
				id: "homunculus",
				name: "Homunculus",
				icon: "act_heart.png",
				category: "Interaction",
				desc: "Status, makanan, gerakan dan skill homunculus.",
				does: () => game.showCompanionWindow("homunculus"),
			},
		],
		hears: {
			companionsState({ companions, reason }) {
				game.companions = companions;
				if (orders.current && isDone(orders.current, companions)) orders.forget();
				if (reason === "eggs") {
					desk.turnTo("eggs");
					window.open();
				} else if (reason === "capture") {
					game.cancelAutoAttack();
					window.close();
					game.tell("Pilih monster untuk ditangkap. Action Pet untuk batal.");
				} else window.redraw();
			},
			companionFeedResult({ kind, success }) {
				orders.answered(kind === "pet" ? "petFeed" : "homFeed");
				game.tell(success ? "Companion diberi makan." : "Feed gagal. Semak makanan dalam Beg.");
				window.redraw();
			},
			companionEquipResult({ id }) {
				if (orders.current?.id === id) orders.answered("petEquip");
				game.warn("Aksesori pet ditolak server.");
				window.redraw();
			},
			petCaptureResult: ({ success }) => game.tell(success ? "Pet berjaya ditangkap." : "Pet tidak berjaya ditangkap."),
			petAppearance(event) {
				if (event.change === PERFORMS && orders.current?.id === event.id && orders.answered("petPerform"))
					window.redraw();
				game.applyPetAppearance(event);
			},
			petEmotion: (event) => game.applyPetEmotion(event),
			// A scroll is about to ask for its target.
			itemSkillOffer: window.close,
			// What can be hatched, worn and eaten lies there.
			inventory: window.redraw,
			warp() {
				// What the old map asked for has no answer any more.
				Object.assign(game.companions, { eggs: null, capture: null });
			},
		},
	});
	// Installed last, it is asked first: an aim takes every tap.
	installAim(game, window, () => !isTelling);
}
