// One window for whatever changes hands between players: trades, the cart, and stalls. Each of them brings its own screens;
// here stands what they share, and the one way by which their commands go out.

import { economyItemDetails, itemName, itemStock } from "../data/item-words";
import type { Rectangle } from "../engine/gui";
import { isOpen } from "../game/features";
import type { Gameplay } from "../game/gameplay";
import { OneCommand } from "../game/pending";
import type { ClientCommand, ClientCommands } from "../net/commands";
import { ZENY } from "../net/features/character";
import type { Goods } from "../net/features/goods";
import { writesLetter } from "../net/features/mail/state";
import { STACK } from "../net/wire";
import { PANEL_LOOKS } from "../panels/panel-button";
import { type Beside, inRow, type List, list, type Parts, prose, type Row, type Words, words } from "../panels/parts";
import { type Room, type SocialWindow, socialWindow } from "../panels/window";

type EconomyMode = "trade" | "cart" | "vending" | "vendingDraft" | "vendingBuy" | "vendingOwn";

/** What this window asks the server for. */
type Kind = Extract<keyof ClientCommands, `${"trade" | "cart" | "vending"}${string}`> | "skill";
type EconomyCommand = { [K in Kind]: { type: K } & ClientCommands[K] }[Kind];

declare module "../game/gameplay" {
	interface Gameplay {
		economyWindow: Rectangle | null;
		/** What it shows, or has shown last. */
		economyMode: EconomyMode;
		/** `atOnce`: it comes through others, also above a window for which one types. */
		showEconomyWindow(mode: EconomyMode, atOnce?: boolean): void;
		closeEconomyWindow(): void;
		/** False when the command can't go out now; the player has been told why, where that isn't plain to see. */
		economySend(command: EconomyCommand): boolean;
	}
}

interface Screen {
	title: string;
	parts(room: Room): Parts;
	/** Where the way out does more than close the window. */
	out?: { text?: string; act(): void };
	/** What the player reads when the server hasn't answered one of its commands. */
	unanswered?: Partial<Record<Kind, string>>;
}

/** Whatever may have a row. */
type Thing = Pick<Goods, "itemId"> & Partial<Goods> & { index?: number; price?: number };

export interface Desk {
	readonly game: Gameplay;
	readonly window: SocialWindow;
	/** A command is out, and its answer hasn't come. */
	readonly busy: boolean;
	/** An answer to one of these has come, or to whatever was waited for. */
	answered(...types: readonly Kind[]): boolean;
	waitsFor(type: Kind): boolean;
	add(screens: Partial<Record<EconomyMode, Screen>>): void;
	/** It is open and shows this. */
	shows(mode: EconomyMode): boolean;
	/** A row for a thing. A press tells everything about it, or does something else. */
	row(thing: Thing, act?: () => void): Row;
	/** Asks how many of so many. */
	askAmount(prompt: (most: number) => string, held: number, answer: (amount: number) => void): void;
	/** Back from the look at a single thing. */
	lookAway(): void;
	/** The player asks for this screen, whatever they look at. */
	turnTo(mode: EconomyMode): void;
}

/** All lists of this window are alike. */
export const shelf = (name: string, heading: string, rows: readonly Row[]): List =>
	list(name, rows, { heading, nothing: "Tiada item", step: 108, counted: true, widest: 1120 });

/** Of two lists beside each other, each is so wide, in the middle of its place. */
export const HALF = 600;
const PLACE = 628;

export const shelves = (...both: readonly [List, List]): Beside =>
	inRow(PLACE, ...both.map((one) => ({ ...one, widest: HALF })));

/** A stall's title with what else there is to say; of the two, the title is cut. */
export const titled = (name: string, title: string, more: string): Words =>
	words(name, title + more, { most: 2, last: more });

/** Above the other panels. */
const LAYER = 495;
/** Its buttons tell in words what they wait for, and are never dimmed. */
const LOOKS = { ...PANEL_LOOKS, off: PANEL_LOOKS.on };
/** How the largest windows look. */
export const LARGEST = { width: 1340, height: 1020, border: "#aaaaaa" };
const NO_SERVER = "Log masuk dengan APK semasa untuk trade, cart dan vending.";
const TALKING = "Tutup dialog NPC, storage atau menu skill dahulu.";
/** It opens above these, and sends nothing before they are closed. */
const TALKS = ["serverDialog", "serverCommerce", "serverCards", "serverSkillMenuPanel", "serverForgeWindow"] as const;
const NO_KEYBOARD = "Input keyboard tidak tersedia.";
const WRITING = "Tutup draf atau tunggu status penghantaran surat dahulu.";

/** These end something, so they go out whenever there is something to end. */
const ENDS: readonly Kind[] = ["tradeCancel", "vendingCancel", "vendingClose"];
/** Whoever asks for these waits for nobody's word. */
const HARMLESS: readonly Kind[] = [...ENDS, "tradeReply", "tradeZeny", "vendingList", "vendingBuy"];
/** The window waits for the end of these, also when the link has refused them. */
const WAITED_OUT: readonly Kind[] = ["cartPut", "cartGet", "skill"];

export function installDesk(game: Gameplay): Desk {
	const screens = new Map<EconomyMode, Screen>();
	const unanswered: Screen["unanswered"] = {};
	let looked: Thing | null = null;
	game.economyMode = "trade";

	const window = socialWindow(
		game,
		"economyWindow",
		(room) => {
			const { title, parts, out } = screens.get(game.economyMode)!;
			const back = { text: "Kembali", act: lookAway };
			return looked
				? { title, parts: [prose("economyThing", economyItemDetails(looked), { perPage: 19 })], back, out }
				: { title, parts: parts(room), out };
		},
		{
			...LARGEST,
			layer: LAYER,
			looks: LOOKS,
			place: "stays",
			beside: TALKS,
			closed: lookAway,
			/** What was typed stands, also when it can't be sent just now. */
			ready: () => true,
			noKeyboard: NO_KEYBOARD,
		},
	);

	function lookAway(): void {
		looked = null;
	}

	const orders = new OneCommand(game, {
		harmless: HARMLESS,
		waitedOut: WAITED_OUT,
		unanswered: ({ type }) => unanswered[type as Kind],
		over: () => window.redraw(),
	});

	const isTalking = (): boolean => Boolean(game.serverSkillMenu) || TALKS.some((other) => isOpen(game, other));

	/** A trade's command is about the trade that the player sees. */
	const meant = (command: EconomyCommand): EconomyCommand => {
		const { tradeState: trade } = game;
		if (!trade || !command.type.startsWith("trade") || command.type === "tradeRequest") return command;
		return { tradeId: trade.tradeId, offerVersion: trade.offerVersion, ...command } as EconomyCommand;
	};

	game.economySend = (command) => {
		const refuse = (why?: string): false => {
			if (why) game.warn(why);
			return false;
		};
		if (!ENDS.includes(command.type) && writesLetter(game.mailbox)) return refuse(WRITING);
		if (!game.serverOnline || !globalThis.HV_TCP?.active()) return refuse(NO_SERVER);
		if (!game.messagingReady()) return refuse();
		if (!ENDS.includes(command.type)) {
			if (game.isPlayerDead || orders.current?.type === "skill") return refuse();
			if (isTalking()) return refuse(TALKING);
		}
		if (command.type === "tradeRequest") game.cancelServerWalkRoute();
		return orders.send(meant(command));
	};

	game.showEconomyWindow = (mode, atOnce = false) => {
		if (mode !== game.economyMode) lookAway();
		game.economyMode = mode;
		if (atOnce) window.openAtOnce();
		else window.open();
	};
	game.closeEconomyWindow = window.close;
	// What one can pay stands in it.
	game.addFeature({ hears: { stat: ({ stat }) => stat === ZENY && window.redraw() } });

	return {
		game,
		window,
		get busy() {
			return orders.current !== null;
		},
		answered: (...types) => orders.answered(...(types as ClientCommand["type"][])),
		waitsFor: (type) => orders.current?.type === type,
		add(more) {
			for (const [mode, screen] of Object.entries(more)) {
				screens.set(mode as EconomyMode, screen);
				Object.assign(unanswered, screen.unanswered);
			}
		},
		shows: (mode) => window.isOpen && game.economyMode === mode,
		row: (thing, act) => ({
			key: JSON.stringify([thing.index, thing.itemId, thing.price]),
			name: itemName(thing),
			note: itemStock(thing),
			picture: game.getIconSource({ type: "item", itemId: thing.itemId }),
			act: act ?? (() => (looked = thing)),
		}),
		askAmount(prompt, held, answer) {
			const most = Math.min(STACK, held);
			window.askAmount(prompt(most), most, answer);
		},
		lookAway,
		turnTo(mode) {
			lookAway();
			game.showEconomyWindow(mode);
		},
	};
}
