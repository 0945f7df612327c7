// Private messages: sending them, who is answered, and what is told of those that come.

import type { Rectangle } from "../../engine/gui";
import type { Gameplay } from "../../game/gameplay";
import { nameAndText } from "../../game/typed";
import { send } from "../../net/network";
import { socialWindow } from "../../panels/window";
import { NOT_READY, nameProblem } from "../messaging";
import { appendPrivateMessage, isShown, type Thread, threadOf } from "./threads";
import { type Desk, ROOM, whisperSheet } from "./window";

/**
 * Adds private messaging to a `Gameplay`: the thread list, the window and the sending. Commands
 * and the window's own buttons end in `sendPrivateMessage`, which puts a message into its thread
 * only once `send` has taken it; what comes in goes through `hear` into the same threads. Both
 * share `desk`, whose `target` decides which thread is shown and whether an incoming message
 * counts as unread. A whisper that is refused later is found again by its token.
 */
declare module "../../game/gameplay" {
	interface Gameplay {
		/** The last one begun comes first. */
		privateThreads: Thread[];
		whisperWindow: Rectangle | null;
		/** Opens it on this player. Without a name it shows whom it showed last, or who has written last. */
		showWhisperWindow(name?: string): void;
		/** True when the message is on its way. */
		sendPrivateMessage(name: string, text: string): boolean;
	}
}

/** By the number of the server's answer, which doesn't say what message it means. */
const RESULTS = ["", "Penerima PM offline.", "Penerima menyekat PM kau.", "Penerima menyekat semua PM."];

export function installWhispers(game: Gameplay): void {
	let lastSender = "";
	/** Whoever was to be answered when the player began to type; others may have written since. */
	let answering = { line: -1, name: "" };
	// Goes on counting when a character enters, so a token isn't used twice while this
	// installation lasts.
	let serial = 0;
	game.privateThreads = [];

	const desk: Desk = {
		game,
		// Read late, because `window` is declared below and needs `desk` first; a plain property
		// would throw here.
		get window() {
			return window;
		},
		target: "",
		...ROOM,
	};
	const window = socialWindow(game, "whisperWindow", (room) => whisperSheet(desk, room), {
		ready: game.messagingReady,
		asksOnce: true,
	});

	game.sendPrivateMessage = (name, given) => {
		const trouble = game.messagingReady() ? nameProblem(name) : NOT_READY;
		if (trouble) {
			game.warn(trouble);
			return false;
		}
		const text = game.prepareChatMessage(given);
		if (!text) return false;
		const token = ++serial;
		const stamps = { ownerCharId: game.charId, clientSession: game._characterSession, whisperToken: token };
		if (!send({ type: "whisper", name, text, ...stamps })) return false;
		desk.target = name;
		appendPrivateMessage(desk, name, { outgoing: true, text, token });
		return true;
	};

	game.showWhisperWindow = (name) => {
		// An empty name given on purpose stays empty, since only a missing one falls through to
		// the others.
		desk.target = name ?? (desk.target || lastSender || game.privateThreads[0]?.name || "");
		window.open();
	};

	function write(line: string): string | undefined {
		const given = nameAndText(line);
		if (!given) return 'Guna /w "Nama Watak" mesej atau Action PM.';
		// The result is dropped: trouble with the name or the connection has already been warned
		// of there.
		game.sendPrivateMessage(given.name, given.text);
		return undefined;
	}

	function answer(text: string): string | undefined {
		// If Ali wrote last when typing began and Budi writes meanwhile, /r still goes to Ali; on
		// a later line it goes to Budi.
		const name = answering.line === game._chatInputNonce ? answering.name : lastSender;
		if (!name || !text) return "Belum ada penerima balasan. Gunakan Action PM.";
		game.sendPrivateMessage(name, text);
		return undefined;
	}

	function hear(from: string, text: string): void {
		if (game._chatInputOpen && answering.line !== game._chatInputNonce && lastSender)
			answering = { line: game._chatInputNonce, name: lastSender };
		lastSender = from;
		appendPrivateMessage(desk, from, { outgoing: false, text });
		if (!isShown(desk, from)) game.tell(`PM daripada ${from}. Buka Action PM atau /r untuk balas.`);
	}

	game.addFeature({
		actions: [
			{
				id: "whisper",
				name: "PM",
				icon: "act_heart.png",
				category: "Interaction",
				desc: 'Mesej peribadi kepada nama watak. /w "Nama Watak" mesej atau /r mesej untuk balas.',
				does: () => game.showWhisperWindow(),
			},
		],
		commands: { "/w": write, "/whisper": write, "/pm": write, "/r": answer },
		forPlayer: [
			{
				id: "whisper",
				label: "PM",
				evenFallen: true,
				waits: true,
				does: ({ name }) => game.showWhisperWindow(name),
			},
		],
		enter() {
			desk.target = lastSender = "";
			answering = { line: -1, name: "" };
			game.privateThreads = [];
		},
		refused(command) {
			// A refusal from an earlier character session must not mark a message of this one.
			if (command.type !== "whisper" || command.clientSession !== game._characterSession) return;
			// The thread or the message may have been dropped to make room; then there is nothing
			// to mark.
			const message = threadOf(game, command.name)?.messages.find(({ token }) => token === command.whisperToken);
			if (message) message.failed = true;
			window.redraw();
		},
		hears: {
			whisper: ({ from, text }) => hear(from, text),
			whisperResult({ result }) {
				if (result) game.warn(RESULTS[result] ?? "PM tidak dapat dihantar.");
			},
		},
	});
}
