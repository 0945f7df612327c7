// The mailbox: how one comes to it, what it shows, and what closing it means while a letter is being written.

import type { GameAction } from "../../data/demo-catalogs";
import type { Rectangle } from "../../engine/gui";
import type { Gameplay } from "../../game/gameplay";
import { nameIn } from "../../game/typed";
import type { MailReason } from "../../net/features/mail/state";
import { isName } from "../../net/player-words";
import { beside, button, words } from "../../panels/parts";
import { socialWindow } from "../../panels/window";
import { BLUE } from "../../shell/colors";
import { extend } from "../../shell/extend";
import { type Desk, inbox, type MailView, type Page } from "./desk";
import { writerAt } from "./draft";
import { lettersOn } from "./letters";
import { installRequests } from "./requests";

declare module "../../game/gameplay" {
	interface Gameplay {
		mailWindow: Rectangle | null;
		/** Opens it, where it was left or on this. True when it is open. */
		showMailWindow(view?: MailView): boolean;
	}
}

const NOT_READY = "Tunggu sambungan gameplay sedia.";
const BUSY = "Selesaikan panel atau sasaran semasa dahulu.";
/** These are worth coming back to when the window is opened again. */
const KEPT: readonly MailView["mode"][] = ["list", "read", "attachments"];

export function installMail(game: Gameplay): void {
	let view: MailView = inbox();
	/** The server wants the mailbox open, and the player isn't free yet. */
	let requested = false;
	/** Whom a cut line has thrown out. It costs nobody what they have written. */
	let cutOff = 0;

	const requests = installRequests(game, hear);
	const desk: Desk = {
		game,
		get window() {
			return window;
		},
		get view() {
			return view;
		},
		get busy() {
			return requests.busy;
		},
		turnTo(next) {
			view = next;
			window.redraw();
		},
		leave(then = () => {}) {
			if (!mayClose(then)) return;
			window.close();
			then();
		},
		send: (order) => requests.send(order),
	};
	const letters = lettersOn(desk);
	const writer = writerAt(desk);

	const discard = ({ from, then }: MailView<"discard">): Page => {
		const isSending = game.mailbox.draft?.phase === "sending";
		const question = isSending
			? "Status penghantaran masih menunggu. Tutup paparan tanpa menghantar semula?"
			: "Buang draf ini? Item dan Zeny yang masih dilampirkan belum digunakan.";
		const giveUp = (): void => {
			// What is on its way may still be refused, and then its words are wanted again.
			if (!isSending) writer.forget();
			window.close();
			then();
		};
		return {
			parts: [
				words("mailHint", question),
				beside(
					button("mailBack", "Kembali", () => desk.turnTo(from)),
					button("mailDiscard", "Tutup draf", giveUp),
				),
			],
		};
	};

	const screens = { ...letters.screens, ...writer.screens, discard } as Record<string, (view: MailView) => Page>;
	const isWriting = (): boolean => game.mailbox.draft !== null && !requests.isClosing;

	/** False when the player is asked first. */
	function mayClose(then?: () => void): boolean {
		if (!isWriting()) return true;
		if (then) desk.turnTo({ mode: "discard", from: view.mode === "discard" ? view.from : view, then });
		return false;
	}

	const window = socialWindow(
		game,
		"mailWindow",
		() => ({
			title: game.mailbox.unread ? "MAIL · BELUM DIBACA" : "MAIL",
			...screens[view.mode]!(view),
			out: { act: () => desk.leave() },
		}),
		{
			mayClose,
			closeFirst: BUSY,
			closed() {
				requests.cancelDraft();
				letters.stop();
				if (!KEPT.includes(view.mode)) view = inbox();
			},
		},
	);

	function whyNot(): string | undefined {
		const isAiming = game.pendingSkillTarget || game.serverSkillMenu || game.companionAim;
		const isCasting = game.skillCast || game._serverCastRequest;
		return !game.socialReady() ? NOT_READY : isAiming || isCasting ? BUSY : undefined;
	}

	game.showMailWindow = (next) => {
		const why = whyNot();
		if (why) game.warn(why);
		if (why) return false;
		if (!window.isOpen) {
			game.cancelServerWalkRoute();
			game.cancelAutoAttack();
		}
		// A draft that couldn't be closed is still there.
		view = next ?? (isWriting() ? { mode: "compose" } : view);
		window.open();
		if (window.isOpen && view.mode === "list") letters.look(view.tab);
		return window.isOpen;
	};

	/** Everything that has changed about the mailbox comes through here. */
	function hear(what: MailReason | "refused"): void {
		const { result, unread, details, headers } = game.mailbox;
		if (what === "unread") tellUnread(unread === true);
		if (what === "timeout") game.warn("Jawapan surat belum diterima. Semak status sebelum cuba semula.");
		if ((what === "timeout" || what === "refused") && view.mode === "read" && headers[view.id] && !details[view.id])
			letters.look(view.tab);
		if (result?.kind === what) (result.id === undefined ? writer : letters).settled(result);
		letters.catchUp();
		window.redraw();
	}

	const action: GameAction & { does(): void } = {
		...{ id: "mail", name: "Mail", icon: "act_mail.png", category: "Interaction" },
		desc: "Baca/hantar surat, item dan Zeny melalui HVDEX.",
		does: () => void game.showMailWindow(),
	};

	function tellUnread(unread: boolean): void {
		const name = unread ? "Mail *" : "Mail";
		if (unread) letters.outOfDate();
		if (action.name === name) return;
		action.name = name;
		if (unread) game.spawnNotificationPopup("Ada surat baharu. Buka Action Mail.", BLUE);
		if (game.actionWindow?.isVisible) game.renderActionList();
	}

	function write(typed: string): string | undefined {
		const receiver = nameIn(typed);
		if (typed.trim() && !isName(receiver)) return "Nama penerima tidak sah.";
		if (game.showMailWindow(receiver ? { mode: "compose" } : undefined) && receiver) game.startMailDraft(receiver);
		return undefined;
	}

	function begin(): void {
		view = inbox();
		requested = false;
		action.name = "Mail";
		letters.stop();
		if (cutOff !== game.charId) writer.forget();
		cutOff = 0;
	}
	extend(game, "handleServerDisconnect", (next) => (message) => {
		cutOff = game.charId;
		next(message);
	});

	const forgetRequest = (): void => void (requested = false);
	game.addFeature({
		actions: [action],
		commands: { "/mail": write, "/hvdex": write },
		enter: begin,
		leave: forgetRequest,
		everyFrame() {
			if (requested && game.isIdle() && !whyNot()) requested = !game.showMailWindow(inbox());
		},
		hears: {
			mailOpenRequested({ ownerCharId }) {
				if (ownerCharId === game.charId) requested = !window.isOpen;
			},
			warp: forgetRequest,
			disconnect: forgetRequest,
			inventory: () => window.redraw(),
		},
	});
}
