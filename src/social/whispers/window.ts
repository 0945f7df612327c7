// The window with one thread of private messages, who else has written, and what can be written to whom.

import type { Gameplay } from "../../game/gameplay";
import { fitText, SMALLEST_TEXT } from "../../kit/text-layout";
import { LINE } from "../../panels/layout";
import { beside, button, type Part, words } from "../../panels/parts";
import type { Room, Sheet, SocialWindow } from "../../panels/window";
import { openThread, rowsOf, type Thread, threadOf } from "./threads";

export interface Desk {
	readonly game: Gameplay;
	readonly window: Pick<SocialWindow, "ask" | "isOpen" | "redraw">;
	/** Whose thread it is; nobody's as long as none has been chosen. */
	target: string;
	/** What it has room for. */
	rows: number;
	width: number;
}

/** At most so many rows of talk, and how much room the rest of the window takes. */
const FLAT = [11, 293] as const;
const UPRIGHT = [18, 328] as const;
const WIDTH = 990;
export const ROOM = { rows: FLAT[0], width: WIDTH };

export function address(desk: Desk, name: string): void {
	desk.target = name;
	if (name) openThread(desk, name);
}

export function whisperSheet(desk: Desk, { shape, width, height }: Room): Sheet {
	const { game, window, target } = desk;
	const [most, taken] = shape === "upright" ? UPRIGHT : FLAT;
	desk.width = Math.min(WIDTH, width - 8);
	desk.rows = Math.min(most, Math.floor((height - taken) / LINE));
	const canTalk = game.messagingReady();
	const { privateThreads: threads } = game;
	const next = threads[(threads.findIndex(({ name }) => name === target) + 1) % threads.length];
	const whom = target ? fitText(`Kepada: ${target}`, desk.width, SMALLEST_TEXT) : "Pilih nama penerima.";
	const askName = (): void => window.ask("Nama penerima PM:", (name) => address(desk, name));
	return {
		title: "MESEJ PERIBADI",
		parts: [
			words("whisperTarget", `${whom}\n${waiting(desk)}`, { most: 2 }),
			...conversation(desk, threadOf(game, target)),
			words("whisperHint", "Mesej di panel ini dihantar sebagai PM."),
			beside(
				button("whisperName", "Nama penerima", askName, canTalk),
				button("whisperNext", "PM terakhir", () => address(desk, next!.name), Boolean(next)),
				button("whisperWrite", "Tulis PM", () => writeTo(desk, target), canTalk && Boolean(target)),
			),
		],
	};
}

/** Who else has written something that hasn't been read. */
function waiting({ game, target, width }: Desk): string {
	const others = game.privateThreads.filter(({ name, unread }) => unread && name !== target);
	const told = `Belum dibaca: ${others.map(({ name, unread }) => `${name} (${unread})`).join(", ")}`;
	return others.length ? fitText(told, width, SMALLEST_TEXT) : "";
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
		words("whisperText", shown.join("\n"), { most: rows, plain: true }),
		beside(
			button("whisperOlder", "Lebih lama", scroll(rows), offset < farthest),
			words("whisperPlace", place),
			button("whisperNewer", "Terbaru", scroll(-rows), offset > 0),
		),
	];
}

/** Whoever writes in the meantime, it goes to this one. */
function writeTo(desk: Desk, name: string): void {
	const { game, window } = desk;
	const say = (text: string): void => {
		const draft = game.sendPrivateMessage(name, text) ? "" : text;
		openThread(desk, name).draft = draft;
	};
	window.ask(`PM kepada ${name}:`, say, { given: openThread(desk, name).draft });
}
