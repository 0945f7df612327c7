// Private messages: one thread for everybody one has written with, and the window that shows one of them.

import type { Rectangle } from "../engine/gui";
import type { Gameplay } from "../game/gameplay";
import { NOT_SENT } from "../game/pending";
import { nameAndText } from "../game/typed";
import { fitText, SMALLEST_TEXT, wrapText } from "../kit/text-layout";
import { send } from "../net/network";
import { LINE } from "../panels/layout";
import { beside, button, type Part, words } from "../panels/parts";
import { type Room, type Sheet, socialWindow } from "../panels/window";
import { NOT_READY, nameProblem } from "./friends";

interface Message {
	outgoing: boolean;
	text: string;
	/** Finds the own message again that couldn't be sent. */
	token?: number;
	failed?: true;
}

interface Thread {
	/** The other's, letter for letter. */
	readonly name: string;
	/** Oldest first. */
	messages: Message[];
	/** How many rows below the last one shown. */
	offset: number;
	unread: number;
	/** Written for it, and not sent. */
	draft: string;
}

declare module "../game/gameplay" {
	interface Gameplay {
		/** The last one begun comes first. */
		privateThreads: Thread[];
		whisperWindow: Rectangle | null;
		/** Opens it on this player. Without a name it shows who has written something new, or whom one wrote to last. */
		showWhisperWindow(name?: string): void;
		/** True when the message is on its way. */
		sendPrivateMessage(name: string, text: string): boolean;
	}
}

const MOST_THREADS = 8;
const MOST_MESSAGES = 50;
const MOST_UNREAD = 99;
/** At most so many rows of talk, and how much room the rest of the window takes. */
const FLAT = [11, 293] as const;
const UPRIGHT = [18, 328] as const;
const WIDTH = 990;

/** By the number of the server's answer; the last one is for all others. It doesn't say which message it means. */
const RESULTS = ["", "Penerima PM offline.", "Penerima menyekat PM kau.", "Penerima menyekat semua PM."];

function lineOf(name: string, { outgoing, text, failed }: Message): string {
	if (failed) return `Belum dihantar: ${text}`;
	return `${outgoing ? "Aku" : name}: ${text}`;
}

export function installWhispers(game: Gameplay): void {
	let target = "";
	let lastSender = "";
	/** Whoever was to be answered when the player began to type; others may have written since. */
	let answering = { line: -1, name: "" };
	let serial = 0;
	/** What the window has room for. */
	let rows: number = FLAT[0];
	let width = WIDTH;

	const threadOf = (name: string): Thread | undefined => game.privateThreads.find((thread) => thread.name === name);
	const isShown = (name: string): boolean => window.isOpen && target === name;

	function openThread(name: string): Thread {
		const known = threadOf(name);
		if (known) return known;
		const { privateThreads } = game;
		const thread: Thread = { name, messages: [], offset: 0, unread: 0, draft: "" };
		privateThreads.unshift(thread);
		if (privateThreads.length > MOST_THREADS) privateThreads.splice(isShown(privateThreads.at(-1)!.name) ? -2 : -1, 1);
		return thread;
	}

	const rowsOf = (name: string, message: Message): string[] => wrapText(lineOf(name, message), width, SMALLEST_TEXT);

	function append(name: string, message: Message): void {
		const thread = openThread(name);
		// What others write moves nothing under one's eyes; what one writes oneself is to be seen.
		if (message.outgoing) thread.offset = 0;
		else if (thread.offset) thread.offset += rowsOf(name, message).length;
		thread.messages = [...thread.messages, message].slice(-MOST_MESSAGES);
		if (!message.outgoing && !isShown(name)) thread.unread = Math.min(MOST_UNREAD, thread.unread + 1);
		window.redraw();
	}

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
		if (!send({ type: "whisper", name, text, ...stamps })) {
			game.warn(NOT_SENT);
			return false;
		}
		target = name;
		append(name, { outgoing: true, text, token });
		return true;
	};

	const newest = (): string | undefined =>
		threadOf(lastSender)?.unread ? lastSender : game.privateThreads.find(({ unread }) => unread)?.name;

	function address(name: string): void {
		target = name;
		if (name) openThread(name);
	}

	/** Who else has written something that hasn't been read. */
	function waiting(): string {
		const others = game.privateThreads.filter(({ name, unread }) => unread && name !== target);
		const told = `Belum dibaca: ${others.map(({ name, unread }) => `${name} (${unread})`).join(", ")}`;
		return others.length ? fitText(told, width, SMALLEST_TEXT) : "";
	}

	function conversation(thread: Thread | undefined): Part[] {
		const all = thread?.messages.flatMap((message) => rowsOf(thread.name, message)) ?? [];
		const farthest = Math.max(0, all.length - rows);
		const offset = Math.min(farthest, thread?.offset ?? 0);
		if (thread) Object.assign(thread, { offset, unread: 0 });
		const last = all.length - offset;
		const first = Math.max(0, last - rows);
		const shown = Array.from({ length: rows }, (_, at) => all[first + at] ?? "");
		const scroll = (by: number) => (): void => {
			if (thread) thread.offset = Math.max(0, offset + by);
		};
		const place = all.length ? `${first + 1} - ${last} / ${all.length}` : "Tiada mesej";
		return [
			words("whisperText", shown.join("\n"), { most: rows, plain: true }),
			beside(
				button("whisperOlder", "Lebih lama", scroll(rows), offset < farthest),
				words("whisperPlace", place),
				button("whisperNewer", "Terbaru", scroll(-rows), offset > 0),
			),
		];
	}

	/** Whoever writes in the meantime, it goes to this one. */
	function writeTo(name: string): void {
		const say = (text: string): void => {
			const draft = game.sendPrivateMessage(name, text) ? "" : text;
			openThread(name).draft = draft;
		};
		window.ask(`PM kepada ${name}:`, say, { given: openThread(name).draft });
	}

	function sheet({ shape, width: wide, height }: Room): Sheet {
		width = Math.min(WIDTH, wide - 8);
		const [most, taken] = shape === "upright" ? UPRIGHT : FLAT;
		rows = Math.min(most, Math.floor((height - taken) / LINE));
		const canTalk = game.messagingReady();
		const whom = target;
		const { privateThreads: threads } = game;
		const next = threads[(threads.findIndex(({ name }) => name === whom) + 1) % threads.length];
		return {
			title: "MESEJ PERIBADI",
			parts: [
				words("whisperTarget", `${whom ? `Kepada: ${whom}` : "Pilih nama penerima."}\n${waiting()}`, { most: 2 }),
				...conversation(threadOf(whom)),
				words("whisperHint", "Mesej di panel ini dihantar sebagai PM."),
				beside(
					button("whisperName", "Nama penerima", () => window.ask("Nama penerima PM:", address), canTalk),
					button("whisperNext", "PM terakhir", () => address(next!.name), Boolean(next)),
					button("whisperWrite", "Tulis PM", () => writeTo(whom), canTalk && Boolean(whom)),
				),
			],
		};
	}

	const window = socialWindow(game, "whisperWindow", sheet, { ready: game.messagingReady });

	game.showWhisperWindow = (name) => {
		address(name ?? newest() ?? (target || lastSender || game.privateThreads[0]?.name || ""));
		// Whoever opens it wants to read what is new, wherever they looked the last time.
		if (!window.isOpen) for (const thread of game.privateThreads) thread.offset = 0;
		window.open();
	};

	/** From the chat's line, which keeps what can't go out now. */
	function say(name: string, text: string): void {
		if (game.sendPrivateMessage(name, text)) return;
		game.chatDraft = `/w "${name}" ${text}`;
		game.refreshChatLog();
	}

	function write(line: string): string | undefined {
		const given = nameAndText(line);
		if (!given) return 'Guna /w "Nama Watak" mesej atau Action PM.';
		say(given.name, given.text);
		return undefined;
	}

	function answer(text: string): string | undefined {
		const name = answering.line === game._chatInputNonce ? answering.name : lastSender;
		if (!name || !text) return "Belum ada penerima balasan. Gunakan Action PM.";
		say(name, text);
		return undefined;
	}

	const begin = (): void => {
		target = lastSender = "";
		answering = { line: -1, name: "" };
		game.privateThreads = [];
	};
	begin();

	game.addFeature({
		actions: [
			{
				...{ id: "whisper", name: "PM", icon: "act_heart.png", category: "Interaction" },
				desc: 'Mesej peribadi kepada nama watak. /w "Nama Watak" mesej atau /r mesej untuk balas.',
				does: () => game.showWhisperWindow(),
			},
		],
		commands: { "/w": write, "/whisper": write, "/pm": write, "/r": answer },
		forPlayer: [
			{
				...{ id: "whisper", label: "PM", evenFallen: true },
				does: ({ name }) => game.showWhisperWindow(name),
			},
		],
		enter: begin,
		refused(command) {
			if (command.type !== "whisper" || command.clientSession !== game._characterSession) return;
			const message = threadOf(command.name)?.messages.find(({ token }) => token === command.whisperToken);
			if (message) message.failed = true;
			window.redraw();
		},
		hears: {
			whisper({ from, text }) {
				if (game._chatInputOpen && answering.line !== game._chatInputNonce && lastSender)
					answering = { line: game._chatInputNonce, name: lastSender };
				lastSender = from;
				append(from, { outgoing: false, text });
				if (isShown(from)) return;
				const told = `PM daripada ${from}. Buka Action PM atau /r untuk balas.`;
				game.tell(told);
				if (threadOf(from)?.unread === 1) game.leaveWord(told);
			},
			whisperResult({ result }) {
				if (result) game.warn(RESULTS[result] ?? "PM tidak dapat dihantar.");
			},
		},
	});
}
