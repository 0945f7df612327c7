// The window with one thread of private messages, and the ways to others.

import type { Gameplay } from "../../game/gameplay";
import { LINE } from "../../kit/text-layout";
import { beside, button, type Part, words } from "../../panels/parts";
import type { Room, Sheet, SocialWindow } from "../../panels/window";
import { privateThread, rowsOf, type Thread } from "./threads";

export interface Desk {
	readonly game: Gameplay;
	readonly window: Pick<SocialWindow, "ask" | "isOpen" | "redraw">;
	/** Whose thread it is; nobody's as long as none has been chosen. */
	target: string;
	/** What it has room for. */
	rows: number;
	width: number;
}

export const ROOM = { rows: 11, width: 990 };
/** On a phone held upright there are at most so many rows of talk, and the rest of the window takes so much room. */
const UPRIGHT = { rows: 16, taken: 470 };

export function whisperSheet(desk: Desk, { shape, width, height }: Room): Sheet {
	const { game, window, target } = desk;
	const fitting = Math.min(UPRIGHT.rows, Math.floor((height - UPRIGHT.taken) / LINE));
	Object.assign(desk, shape === "upright" ? { rows: fitting, width: width - 8 } : ROOM);
	const canTalk = game.messagingReady();
	const thread = target ? privateThread(desk, target) : undefined;
	const { privateThreads: threads } = game;
	const next = threads[(threads.findIndex(({ name }) => name === target) + 1) % threads.length];
	const whom = target ? `Kepada: ${target}` : "Pilih nama penerima.";
	/** Whoever else writes in the meantime, it goes to this one. */
	const write = (): void => window.ask(`PM kepada ${target}:`, (text) => void game.sendPrivateMessage(target, text));
	const turnTo = (name: string): void => {
		desk.target = name;
	};
	const askName = (): void => window.ask("Nama penerima PM:", turnTo);
	return {
		title: "MESEJ PERIBADI",
		parts: [
			words("whisperTarget", whom, { most: 1 }),
			beside(
				button("whisperName", "Nama penerima", askName, canTalk),
				button("whisperNext", "PM terakhir", () => turnTo(next!.name), Boolean(next)),
			),
			...conversation(desk, thread),
			button("whisperWrite", "Tulis PM", write, canTalk && Boolean(target)),
			words("whisperHint", "Mesej di panel ini dihantar sebagai PM."),
		],
	};
}

function conversation(desk: Desk, thread: Thread | undefined): Part[] {
	const { rows } = desk;
	const all = thread?.messages.flatMap((message) => rowsOf(desk, thread.name, message)) ?? [];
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
		words("whisperText", shown.join("\n"), { most: rows }),
		beside(
			button("whisperOlder", "Lebih lama", scroll(rows), offset < farthest),
			words("whisperPlace", place),
			button("whisperNewer", "Terbaru", scroll(-rows), offset > 0),
		),
	];
}
