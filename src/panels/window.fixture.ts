// Windows for tests without a screen: what stands in them is read from their description, and pressed by its name.
//
//	vi.mock("../panels/window", () => import("../panels/window.fixture"));

import { vi } from "vitest";
import type { WindowName } from "../game/features";
import type { Gameplay } from "../game/gameplay";
import { amountIn, rangeWords } from "./amount";
import { type Part, there } from "./parts";
import type { Room, Sheet, SocialWindow, WindowWays } from "./window";

const ROOM: Room = { shape: "desk", width: 1040, height: 860 };

/** Of each player who has a screen. */
let open: { game: Gameplay; key: WindowName; describe(room: Room): Sheet }[] = [];
/**
 * What the player will type, one answer after the other; a function has something happen meanwhile. Nothing is left: they
 * give up.
 */
export const typed: (string | (() => string))[] = [];
/** What they were asked. */
export const prompts: string[] = [];

export function socialWindow(
	game: Gameplay,
	key: WindowName,
	describe: (room: Room) => Sheet,
	{ closed, place, mayClose, beside, closeFirst }: WindowWays = {},
): SocialWindow {
	const manners = { place, mayClose, beside, closeFirst } as WindowWays;
	const own = (): number => open.findIndex((one) => one.game === game && one.key === key);
	const build = (): void => {
		close();
		open.push({ game, key, describe });
		Object.assign(game, { [key]: { isVisible: true } });
	};
	function close(): void {
		const at = own();
		Object.assign(game, { [key]: null });
		if (at < 0) return;
		open.splice(at, 1);
		closed?.();
	}
	// The last test may have left some.
	open = open.filter((one) => one.key !== key);
	close();
	game.addFeature({
		windows: { [key]: { ...manners, close } },
		enter: close,
		leave: close,
		hears: { warp: close, disconnect: close },
	});
	let isAsking = false;
	const ask: SocialWindow["ask"] = (prompt, answer, { empty } = {}) => {
		prompts.push(prompt);
		const next = typed.shift();
		isAsking = true;
		const text = (typeof next === "function" ? next() : next)?.trim();
		isAsking = false;
		if (text !== undefined && (text || empty)) answer(text);
	};
	const show = (unasked: boolean): void => {
		if (own() < 0) game.openInPlace(key, build, unasked);
	};
	return {
		get isOpen() {
			return own() >= 0;
		},
		get isAsking() {
			return isAsking;
		},
		open: () => show(false),
		openUnasked: () => show(true),
		openAtOnce: () => (own() < 0 ? game.openAtOnce(key, build) : undefined),
		close,
		redraw() {},
		ask,
		askAmount(prompt, most, answer, { least = 1, refusal = rangeWords(most, least) } = {}) {
			const heard = (text: string): void => {
				const amount = amountIn(text, most, least);
				if (amount === undefined) game.spawnNotificationPopup(refusal);
				else answer(amount);
			};
			ask(prompt, heard, { empty: true });
		},
	};
}

/** The window that was opened last. */
export function sheet(room: Partial<Room> = {}): Sheet {
	const top = open.at(-1);
	if (!top) throw new Error("No window is open.");
	return top.describe({ ...ROOM, ...room });
}

type Leaf = Exclude<Part, { parts: unknown }>;

const leaves = (parts: readonly Part[]): Leaf[] => parts.flatMap((one) => ("parts" in one ? leaves(one.parts) : one));

export const part = (name: string): Leaf | undefined => leaves(there(sheet().parts)).find((one) => one.name === name);

/** What a text, a button or a list's rows say. */
export function says(name: string): string | string[] | undefined {
	const one = part(name);
	if (one?.kind === "list") return one.rows.map(({ name: row, note }) => (note ? `${row}: ${note}` : row));
	return one?.kind === "own" ? undefined : one?.text;
}

/**
 * Presses one after the other: buttons, rows by their list and number, "crewMate0", and what stands at their end,
 * "crewMate0Kick". Whatever is dimmed does nothing.
 */
export function press(...names: readonly string[]): void {
	for (const name of names) {
		const [, list = "", at = "", deed = ""] = /^(.*?)(\d+)(\D*)$/.exec(name) ?? [];
		const from = part(list);
		const row = from?.kind === "list" ? from.rows[Number(at)] : undefined;
		const found = deed ? row?.deeds?.find((one) => one.name === deed) : (row ?? part(name));
		if (!found || !("act" in found)) throw new Error(`${name} can't be pressed.`);
		if (found.enabled !== false) found.act?.();
	}
}

/** Longer than a command waits before it goes out. */
const ON_THE_LINE = 32;
export const pass = (ms = ON_THE_LINE): void => void vi.advanceTimersByTime(ms);

/** The same, and what was pressed reaches the server before the next. */
export function presses(...names: readonly string[]): void {
	for (const name of names) {
		press(name);
		pass();
	}
}

export function leave(): void {
	const { out } = sheet();
	if (out?.act) out.act();
	else open.pop();
}
