// The chat: a few rows of a log that one drags through, at a size of one's own, and a bar to type into.

import { PointerEventTypes } from "../../engine/core";
import { type Control, pointerIdOf, type Rectangle, type TextBlock } from "../../engine/gui";
import { pixelsPerUnit } from "../../engine/projection";
import { paintApart } from "../../engine/restless";
import type { Gameplay } from "../../game/gameplay";
import { button } from "../../kit/buttons";
import { isSlim, SLIM } from "../../kit/slim";
import { askText } from "../../kit/text-input";
import { fitText } from "../../kit/text-layout";
import { box, type Look, line, panel, place, widthOf } from "../../kit/window-kit";
import { checkMessage } from "../../shell/chat-line";
import { timeOfDay } from "../../shell/clock";
import { WHITE } from "../../shell/colors";
import { jsonOrNothing } from "../../shell/json";
import {
	barGrowth,
	type ChatMessage,
	type ChatSize,
	chatLine,
	chatRows,
	chatSize,
	chatView,
	ROWS,
	rowsDragged,
	textWidthOf,
	visibleRows,
} from "./measures";

type Mode = "scroll" | "height" | "width" | "both";

/**
 * What was true when the finger went down. Each update reckons from these values and not from the
 * last frame, so a drag beyond a limit and back returns to where the finger is.
 */
interface Gesture extends ChatSize {
	mode: Mode;
	pid: number;
	start: { x: number; y: number };
	offset: number;
}

declare module "../../game/gameplay" {
	interface Gameplay {
		chatContainer: Rectangle | null;
		/** Oldest first. */
		chatHistory: ChatMessage[];
		/** How many rows lie below the last one shown. */
		chatScrollOffset: number;
		chatWidth: number;
		chatHeight: number;
		chatTextWidth: number;
		chatVisibleRows: number;
		_chatGesture: Gesture | null;
		_chatInputOpen: boolean;
		_chatInputNonce: number;
		/** The pointer's place in the GUI's own units. */
		chatGuiPoint(): { x: number; y: number };
		chatMessageText(message: ChatMessage): string;
		/** The text as it may be sent; nothing when it may not, and the player has read why. */
		prepareChatMessage(value: unknown): string | undefined;
		appendChatMessage(message: ChatMessage): void;
		/** Positive towards older rows. */
		scrollChat(rows: number): void;
		beginChatGesture(mode: Mode, pointer: number): void;
		updateChatGesture(): void;
		endChatGesture(): void;
		layoutChatWindow(width: number, height: number): void;
		refreshChatLog(): void;
		setupChatUI(): void;
	}
}

/** Which way a phone is held tells which size is meant. */
const sizeKey = (screenWidth: number): string => (isSlim(screenWidth) ? "hv_chat_size_upright" : "hv_chat_size");
const LONGEST_LOG = 50;
const PART: Look = { fill: "#37373799", border: "#888888", line: 1, round: 8 };
const AT_THE_END = 0.35;
const INVITATION = "Tekan untuk taip mesej...";

const WELCOME: readonly ChatMessage[] = [
	{ time: "System", sender: "Duskmere", text: "Selamat datang ke Dovezave!" },
	{ time: "Tip", sender: "Guide", text: "Seret tepi chat untuk resize; tatal untuk mesej lama." },
];

export function installChatWindow(game: Gameplay): void {
	game.chatContainer = null;
	game.chatHistory = [];
	game.chatScrollOffset = 0;
	game._chatGesture = null;
	game._chatInputOpen = false;
	game._chatInputNonce = 0;
	// These two do nothing until build replaces them, so messages can be logged before there is a
	// HUD to show them.
	game.refreshChatLog = () => {};
	game.layoutChatWindow = () => {};

	game.addFeature({
		isBusy: () => Boolean(game._chatGesture) || game._chatInputOpen,
		// Nobody else has taken the line: it is said aloud.
		words(line) {
			const text = game.prepareChatMessage(line);
			// A refused line still counts as handled, since the player has already been told why.
			if (!text) return true;
			game.appendChatMessage({ time: timeOfDay(), sender: game.charName || "Player", text });
			game.showSpeechBubble(text);
			return true;
		},
		leave() {
			game.endChatGesture();
			game._chatInputOpen = false;
			// A text prompt may still be open. Moving the number on makes its answer stale, so it
			// neither sends a line nor touches the flag of a later prompt.
			game._chatInputNonce += 1;
		},
	});

	game.chatGuiPoint = () => {
		const unit = game.hudAdt ? pixelsPerUnit(game.hudAdt) : 1;
		return { x: (game.scene?.pointerX ?? 0) / unit, y: (game.scene?.pointerY ?? 0) / unit };
	};

	game.chatMessageText = chatLine;

	game.prepareChatMessage = (value) => {
		const { value: text, count, valid } = checkMessage(value as string);
		// An empty line is dropped without a word; only a line that has text and is refused gets a
		// reason.
		if (!text) return undefined;
		if (valid) return text;
		const reason = count > 200 ? "Chat maksimum 200 aksara." : "Mesej terlalu panjang untuk aksara ini.";
		game.tell(reason);
		return undefined;
	};

	game.appendChatMessage = (message) => {
		// The offset counts from the newest row, so someone reading older rows would see them
		// slide away. With an offset of 3, a message of two rows makes it 5 and the same rows stay
		// in view. At offset 0 the log follows the newest. The width of 600 serves until the chat
		// has been laid out.
		if (game.chatScrollOffset > 0) game.chatScrollOffset += chatRows(message, game.chatTextWidth || 600).length;
		game.chatHistory.push(message);
		if (game.chatHistory.length > LONGEST_LOG) game.chatHistory.shift();
		game.refreshChatLog();
	};

	game.scrollChat = (rows) => {
		// Only the lower end is held here. The upper end depends on how many rows the log has, and
		// refreshChatLog writes the limited offset back.
		game.chatScrollOffset = Math.max(0, game.chatScrollOffset + rows);
		game.refreshChatLog();
	};

	game.beginChatGesture = (mode, pointer) => {
		// One drag at a time: a second finger changes nothing until the first drag has ended.
		if (game._chatGesture) return;
		globalThis.activeGUIPointers ??= new Set();
		// The pointer stays in this shared set for as long as the drag lasts; endChatGesture has
		// to take it out again.
		globalThis.activeGUIPointers.add(pointer);
		const { chatWidth: width, chatHeight: height, chatScrollOffset: offset } = game;
		game._chatGesture = { mode, pid: pointer, start: game.chatGuiPoint(), width, height, offset };
	};

	game.updateChatGesture = () => {
		const gesture = game._chatGesture;
		if (!gesture) return;
		const { mode, start, width, height, offset } = gesture;
		const { x, y } = game.chatGuiPoint();
		if (mode === "scroll") {
			const wanted = Math.max(0, offset + rowsDragged(y - start.y));
			if (wanted !== game.chatScrollOffset) game.scrollChat(wanted - game.chatScrollOffset);
			return;
		}
		// The chat stands on its lower left corner, so moving up makes it higher: from height 320,
		// a drag from y 500 to 460 asks for 360. layoutChatWindow then applies the limits.
		game.layoutChatWindow(
			mode === "height" ? width : width + x - start.x,
			mode === "width" ? height : height - (y - start.y),
		);
	};

	// May be called more than once for the same lift, as both the touched part and the scene
	// report it; the second call finds no gesture. A resize is stored as it was laid out, within
	// its limits, and scrolling stores nothing.
	game.endChatGesture = () => {
		const gesture = game._chatGesture;
		if (!gesture) return;
		globalThis.activeGUIPointers?.delete(gesture.pid);
		game._chatGesture = null;
		if (gesture.mode === "scroll") return;
		const size = { width: game.chatWidth, height: game.chatHeight };
		globalThis.HV_Storage?.setItem(sizeKey(widthOf(game.hudAdt)), JSON.stringify(size));
	};

	game.setupChatUI = () => {
		if (!game.hudAdt || game.chatContainer) return;
		// The welcome goes in before the first layout, which draws the log.
		game.chatHistory.push(...WELCOME);
		build(game);
		const { width, height } = keptSize(widthOf(game.hudAdt));
		game.layoutChatWindow(width, height);
		followGestures(game);
	};
}

/**
 * Where nothing was kept both numbers are NaN, for which chatSize gives the usual size.
 */
function keptSize(screen: number): ChatSize {
	const kept = jsonOrNothing(globalThis.HV_Storage?.getItem(sizeKey(screen)) ?? "") as Partial<ChatSize> | undefined;
	return { width: Number(kept?.width), height: Number(kept?.height) };
}

/** A tap on the bar asks the host for a line. */
function typeLine(game: Gameplay): void {
	if (game._chatInputOpen) return;
	game._chatInputOpen = true;
	const nonce = ++game._chatInputNonce;
	const sameStay = game.stay.stamp();
	const asked = globalThis._nativeKeyboard?.requestTextInput ? "Mesej Chat:" : "Mesej Chat (maksimum 200 aksara):";
	// Tells whether this prompt is still the current one, and frees the bar if so. After a newer
	// prompt or a leave the numbers differ, and the flag is left alone.
	const close = (): boolean => {
		if (nonce !== game._chatInputNonce) return false;
		game._chatInputOpen = false;
		return true;
	};
	const say = (text: string): void => {
		// The answer may come much later, so it is sent only in the same stay and with the game
		// loaded.
		if (close() && sameStay() && game.isLoaded) game.sendChatMessage(text);
	};
	// If no prompt could be opened, neither callback can be counted on, and the bar would stay
	// locked without this.
	if (!askText(asked, "", say, close)) close();
}

function build(game: Gameplay): void {
	const chat = panel("chat", {}, { fill: "#202020cc", border: "#777777", line: 1, round: 10 });
	chat.zIndex = 120;
	const log = panel("chatLog", { left: 16, top: 18 });
	// The blocks are made once, as many as can ever be in view; logShower changes their text and
	// hides those it doesn't need.
	const rows = Array.from({ length: ROWS }, (_, index) => {
		const row = line(`chatRow${index}`, "", { left: 0, top: index * 38, height: 36 }, 27, WHITE);
		log.addControl(row);
		return row;
	});
	const bar = panel("chatInput", { left: 16, bottom: 10, height: 52 }, PART);
	game.bindTouchButton(bar, () => typeLine(game));
	const prompt = line("chatPrompt", INVITATION, { left: 12, top: 8, height: 36 }, 27, WHITE);
	const limit = line("chatLimit", "0/200", { right: 62, top: 8, width: 84, height: 36 }, 27, WHITE);
	const mark = box(
		"chatSend",
		{ right: 6, width: 48, height: 40 },
		{ fill: "#555555cc", border: "#aaaaaa", line: 1, round: 6 },
	);
	// The mark is part of the bar to the finger: a tap on it falls through and opens the prompt.
	mark.isHitTestVisible = false;
	mark.addControl(line("chatSendText", ">", { width: 20 }, 27, WHITE));
	for (const part of [prompt, limit, mark]) bar.addControl(part);

	const page = (name: string, label: string, at: object, by: 1 | -1): Rectangle =>
		button(
			game.bindTouchButton,
			name,
			label,
			{ right: 26, width: 32, height: 36, ...at },
			() => {
				// Reads the number of rows at the tap, so a page fits the size the chat has by
				// then.
				game.scrollChat(by * game.chatVisibleRows);
			},
			{ ...PART, round: 6, ink: WHITE },
		);
	const older = page("chatOlder", "^", { top: 24 }, 1);
	const newer = page("chatNewer", "v", { bottom: 66 }, -1);

	const grip = (name: string, at: object, cursor: string): Rectangle => {
		const made = panel(name, at);
		made.zIndex = 10;
		made.hoverCursor = cursor;
		return made;
	};
	const topEdge = grip("chatTopEdge", { left: 0, top: 0, height: 20 }, "ns-resize");
	const rightEdge = grip("chatRightEdge", { right: 0, bottom: 0, width: 20 }, "ew-resize");
	// Fingers are led to it as to a button: it is small, and a button stands beside it.
	const corner = grip("chatCorner", { right: 0, top: 0, width: 28, height: 28 }, "pointer");
	corner.addControl(line("chatCornerMark", "+", { width: 20 }, 27, WHITE));
	for (const [part, mode] of [
		[log, "scroll"],
		[topEdge, "height"],
		[rightEdge, "width"],
		[corner, "both"],
	] as const) {
		part.onPointerDownObservable.add((_, state) => game.beginChatGesture(mode, pointerIdOf(state)));
		part.onPointerUpObservable.add(() => {
			// Takes in the last movement before the gesture is dropped, or the final stretch since
			// the last frame would be lost.
			game.updateChatGesture();
			game.endChatGesture();
		});
	}
	for (const part of [log, bar, older, newer, topEdge, rightEdge, corner]) chat.addControl(part);
	game.chatContainer = chat;
	(game.mainHudGroup ?? game.hudAdt!).addControl(chat);
	paintApart(game.hudAdt!, log, rows);

	let laidOutFor = 0;
	// Runs on every frame as well as during drags, so it has to return early when neither size nor
	// screen has changed. Sizes asked for are wishes; chatSize decides.
	game.layoutChatWindow = (wantedWidth, wantedHeight) => {
		const screen = widthOf(game.hudAdt);
		// When the screen turns from slim to wide or back, the size kept for that way of holding
		// replaces the one asked for. The first layout has nothing to compare with and never
		// counts as a turn.
		const isTurned = laidOutFor > 0 && isSlim(screen) !== isSlim(laidOutFor);
		const wanted = isTurned ? keptSize(screen) : { width: wantedWidth, height: wantedHeight };
		const { width, height } = chatSize(wanted, screen);
		if (width === game.chatWidth && height === game.chatHeight && screen === laidOutFor) return;
		// Another width breaks messages into other rows, so the old offset would point elsewhere;
		// the log returns to its newest row.
		if (width !== game.chatWidth) game.chatScrollOffset = 0;
		laidOutFor = screen;
		Object.assign(game, { chatWidth: width, chatHeight: height, chatTextWidth: textWidthOf(width) });
		const grown = barGrowth(screen);
		game.chatVisibleRows = visibleRows(height - grown);
		const resize = (part: Control, across?: number, down?: number): void => {
			if (across !== undefined) part.width = `${across}px`;
			if (down !== undefined) part.height = `${down}px`;
		};
		place(chat, {
			width,
			height,
			...(isSlim(screen) ? { left: SLIM.side, bottom: SLIM.chat } : { left: 25, bottom: 40 }),
		});
		// What the bar gains in height the log gives up. At height 320 without growth the log is
		// 238 high, and its sixth row ends at 226 (5 * 38 + 36).
		resize(log, width - 76, height - 82 - grown);
		resize(bar, width - 32, 52 + grown);
		// Half of the growth keeps the text in the middle: a bar of 52 leaves 8 above a text of
		// 36, and one grown by 20 leaves 18.
		prompt.top = limit.top = `${8 + grown / 2}px`;
		newer.top = `${-66 - grown}px`;
		resize(prompt, width - 196);
		prompt.text = fitText(INVITATION, width - 196, 27);
		resize(topEdge, width - 28);
		resize(rightEdge, undefined, height - 28);
		for (const row of rows) resize(row, game.chatTextWidth);
		game.refreshChatLog();
	};

	game.refreshChatLog = logShower(game, rows, older, newer);
}

/** Only what is new in the log is broken into rows. */
function logShower(game: Gameplay, blocks: readonly TextBlock[], older: Rectangle, newer: Rectangle): () => void {
	// Keyed by the message object itself, so what falls out of the log takes its rows along
	// without any cleaning up.
	const broken = new WeakMap<ChatMessage, string[]>();
	let width = 0;
	const rowsOf = (message: ChatMessage): string[] => {
		const known = broken.get(message) ?? chatRows(message, width);
		broken.set(message, known);
		return known;
	};
	return () => {
		if (!game.chatTextWidth) return;
		// Rows broken for another width are useless, so they are forgotten and broken anew below.
		if (width !== game.chatTextWidth) {
			width = game.chatTextWidth;
			for (const message of game.chatHistory) broken.delete(message);
		}
		const visible = game.chatVisibleRows;
		const { offset, farthest, rows } = chatView(game.chatHistory.flatMap(rowsOf), game.chatScrollOffset, visible);
		// Writing the limited offset back keeps the next scroll from first having to work off
		// steps beyond the end.
		game.chatScrollOffset = offset;
		blocks.forEach((block, index) => {
			block.text = rows[index] ?? "";
			block.isVisible = index < rows.length;
		});
		// With one row the two buttons would lie on each other: at height 120 the upper spans 24
		// to 60 and the lower 18 to 54.
		older.isVisible = newer.isVisible = visible > 1;
		older.alpha = offset < farthest ? 1 : AT_THE_END;
		newer.alpha = offset > 0 ? 1 : AT_THE_END;
	};
}

/** A drag goes on wherever the finger is, and ends wherever it is lifted. */
function followGestures(game: Gameplay): void {
	const scene = game.scene!;
	const frames = scene.onBeforeRenderObservable.add(() => {
		// A chat that is hidden or unloaded in the middle of a drag gets no further updates, so
		// the drag ends here.
		if (!game.isLoaded || !game.chatContainer?.isVisible) return game.endChatGesture();
		// Asks for the size it already has; this does something only when the screen has changed,
		// and comes first so that a drag is reckoned on the new layout.
		game.layoutChatWindow(game.chatWidth, game.chatHeight);
		game.updateChatGesture();
	});
	const lifts = scene.onPrePointerObservable.add(({ type, event }) => {
		const gesture = game._chatGesture;
		if (!gesture || (type !== PointerEventTypes.POINTERUP && event.type !== "pointercancel")) return;
		// Another finger's lift doesn't end the drag. A gesture whose pointer is 0 ends at any
		// lift.
		if (gesture.pid && gesture.pid !== ((event as PointerEvent).pointerId ?? 0)) return;
		game.updateChatGesture();
		game.endChatGesture();
	});
	// The observers belong to the scene and not to the chat, so they would go on running after it
	// is disposed unless removed here.
	game.chatContainer!.onDisposeObservable.addOnce(() => {
		game.endChatGesture();
		frames?.remove();
		lifts?.remove();
	});
}
