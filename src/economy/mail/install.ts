// The mailbox: how one comes to it, what closing it means while a letter is being written, and the mark of new letters.

import type { GameAction } from "../../data/demo-catalogs";
import type { Rectangle } from "../../engine/gui";
import type { Gameplay } from "../../game/gameplay";
import { nameIn } from "../../game/typed";
import { isName } from "../../net/player-words";
import { socialWindow } from "../../panels/window";
import { extend } from "../../shell/extend";
import { draftSettled, letterSettled } from "./answers";
import { type Desk, inbox, type MailView } from "./desk";
import { beginLetter, forgetLetter, noTexts } from "./draft";
import { catchUp, look, want } from "./lists";
import { installRequests, type MailNews } from "./requests";
import { BUSY, installSummons, whyNot } from "./summons";
import { mailPage } from "./window";

declare module "../../game/gameplay" {
	interface Gameplay {
		mailWindow: Rectangle | null;
		/** Opens it, where it was left or on this. True when it is open. */
		showMailWindow(view?: MailView): boolean;
		/** Begins a letter, or goes on with the one that is being written. */
		startMailDraft(receiver?: string): void;
	}
}

/** Its name has a mark while there are new letters. */
const actionOf = (game: Gameplay): GameAction & { does(): void } => ({
	id: "mail",
	name: "Mail",
	icon: "act_mail.png",
	category: "Interaction",
	desc: "Baca/hantar surat, item dan Zeny melalui HVDEX.",
	does: () => void game.showMailWindow(),
});

/** The mailbox for whoever types its name alone, a letter for whoever names its receiver. */
const typed =
	(game: Gameplay) =>
	(rest: string): string | undefined => {
		const receiver = nameIn(rest);
		if (rest.trim() && !isName(receiver)) return "Nama penerima tidak sah.";
		if (game.showMailWindow(receiver ? { mode: "compose" } : undefined) && receiver) game.startMailDraft(receiver);
		return undefined;
	};

export function installMailbox(game: Gameplay): void {
	/** Whom a cut line has thrown out. It costs nobody what they have written. */
	let cutOff = 0;
	/** Somebody wants to trade, and waits for the words that are just being typed. */
	let isCalled = false;

	const requests = installRequests(game, hear);
	const desk: Desk = {
		game,
		get window() {
			return window;
		},
		get mailBusy() {
			return requests.mailBusy;
		},
		get isClosing() {
			return requests.isClosing;
		},
		view: inbox(),
		lists: {},
		emptying: undefined,
		texts: noTexts(),
		review: undefined,
		turnTo(view) {
			desk.view = view;
			window.redraw();
		},
		requestMailClose(then = () => {}) {
			if (!mayClose(then)) return;
			window.close();
			then();
		},
		mailCommand: (order) => requests.mailCommand(order),
	};
	const isWriting = (): boolean => game.mailbox.draft !== null && !requests.isClosing;

	/** False when the player is asked first. */
	function mayClose(then?: () => void): boolean {
		if (!isWriting()) return true;
		const { view } = desk;
		if (then) desk.turnTo({ mode: "discard", from: view.mode === "discard" ? view.from : view, then });
		return false;
	}

	/** What was to follow is forgotten. */
	function stop(): void {
		desk.lists.wanted = desk.emptying = undefined;
	}

	const window = socialWindow(
		game,
		"mailWindow",
		(room) => ({
			title: game.mailbox.unread ? "MAIL · BELUM DIBACA" : "MAIL",
			...mailPage(desk, room),
			titleAt: { left: -55, top: -446, width: 880, height: 35 },
			out: { act: () => desk.requestMailClose(), at: { left: 450, top: -446, width: 150, height: 66 } },
		}),
		{
			mayClose,
			// What is written stays here, so it counts also while the line is down.
			ready: () => true,
			asksOnce: true,
			closeFirst: BUSY,
			closed() {
				requests.cancelDraft();
				stop();
				// What the question was about is gone.
				if (desk.view.mode === "discard") desk.view = desk.view.from;
			},
		},
	);

	game.showMailWindow = (view) => {
		const why = whyNot(game);
		if (why) {
			game.warn(why);
			return false;
		}
		if (!window.isOpen) {
			game.cancelServerWalkRoute();
			game.cancelAutoAttack();
		}
		desk.view = view ?? desk.view;
		desk.lists.wanted = undefined;
		if (desk.view.mode === "list") want(desk, desk.view.tab);
		window.open();
		catchUp(desk);
		return window.isOpen;
	};
	game.startMailDraft = (receiver) => beginLetter(desk, receiver);

	/** Everything that has changed about the mailbox comes through here. */
	function hear(what: MailNews): void {
		const { result, unread } = game.mailbox;
		const { view } = desk;
		if (what === "unread") tellUnread(unread === true);
		if (what === "timeout") game.warn("Jawapan surat belum diterima. Semak status sebelum cuba semula.");
		if (what === "refusedRead" && view.mode === "read") look(desk, view.tab);
		// The page that was turned to doesn't come.
		if ((what === "refused" || what === "timeout") && view.mode === "list") view.page = 0;
		if (result?.kind === what) (result.id === undefined ? draftSettled : letterSettled)(desk, result);
		catchUp(desk);
		window.redraw();
	}

	const action = actionOf(game);
	function tellUnread(unread: boolean): void {
		action.name = unread ? "Mail *" : "Mail";
		if (game.actionWindow?.isVisible) game.renderActionList();
	}

	extend(game, "handleServerDisconnect", (next) => (message) => {
		cutOff = game.charId;
		next(message);
	});

	game.addFeature({
		actions: [action],
		commands: { "/mail": typed(game), "/hvdex": typed(game) },
		enter() {
			desk.view = inbox();
			isCalled = false;
			action.name = "Mail";
			stop();
			if (cutOff !== game.charId) forgetLetter(desk);
			cutOff = 0;
		},
		everyFrame() {
			// It may open only after the player has given up what another window held.
			catchUp(desk);
			if (!isCalled || window.isAsking) return;
			isCalled = false;
			if (!game.tradeState) return;
			window.close();
			game.showEconomyWindow("trade", true);
		},
		// Nobody writes on while the server wants an answer.
		hears: {
			dialog: window.close,
			skillMenu: window.close,
			itemSkillOffer: window.close,
			tradeState() {
				isCalled = window.isAsking;
				if (!isCalled) window.close();
			},
			storage: window.close,
			inventory: window.redraw,
		},
	});
	installSummons(game);
}
