// Stores that buy, as the server tells of them: the signs in sight, the own store, and the one that the player looks at.

import { copyOf } from "../../../shell/copy-of";
import type { MapSession } from "../../map-session";

/** Something that a store still wants. */
export interface Wanted {
	itemId: number;
	amount: number;
	/** For one. */
	price: number;
	typeId: number;
}

export interface BuyingStore {
	/** The keeper's account. */
	ownerId: number;
	/** The server's number for it; 0 for the own one. */
	uid: number;
	/** What it may still spend. */
	budget: number;
	items: Wanted[];
	title: string;
	/** New with every list: a sale names the one that it was chosen from. */
	token: number;
}

/** A question to the server. */
export interface BuyingRequest {
	kind: "start" | "open" | "list" | "sell";
	token: number;
	/** Whose list. */
	target?: number;
	items?: { index: number; itemId: number; amount: number }[];
	/** The player has waited for long enough. */
	uncertain?: boolean;
}

export interface BuyingStores {
	serial: number;
	/** How many things the store that is being prepared may ask for; 0 when none is. */
	slots: number;
	draftId: number | null;
	pending: BuyingRequest | null;
	own: BuyingStore | null;
	shop: BuyingStore | null;
	/** Titles by keeper; one that is no valid text is empty. */
	boards: Record<number, string>;
	/** The character's money; null as long as nobody has told it. */
	wallet: number | null;
	draftTitle: string;
	/** The own store has been closed; a list of it that comes later says nothing. */
	ignoreOwnAck: boolean;
}

/** What has happened, with what it happened to. */
type Happening =
	/** `prepare`: a store may be opened. `own`, `shop`: a list has come. `closed`: by the player, or never opened. */
	| { reason: "prepare" | "own" | "shop" | "pending" | "wallet" | "timeout" | "closed" }
	| { reason: "board" | "boardGone"; id: number }
	/** With `itemId` a sale was refused, else the opening. */
	| { reason: "error"; result: number; weight?: number; itemId?: number }
	| { reason: "purchase"; itemId: number; amount: number }
	/** 4: everything has been bought. */
	| { reason: "completed"; result: number }
	| { reason: "sold"; index: number; itemId: number; amount: number; price: number };

declare module "../../events" {
	interface ServerEvents {
		buyingStore: { ownerCharId: number; state: BuyingStores } & Happening;
	}
}
declare module "../../map-session" {
	interface MapSession {
		buying: BuyingStores;
	}
}

export const noStores = (): BuyingStores => ({
	serial: 0,
	slots: 0,
	draftId: null,
	pending: null,
	own: null,
	shop: null,
	boards: {},
	wallet: null,
	draftTitle: "",
	ignoreOwnAck: false,
});

export function buyingEvent(session: MapSession, happening: Happening): undefined {
	const { buying, charId: ownerCharId } = session;
	buying.wallet = session.zeny;
	session.emit({ type: "buyingStore", ownerCharId, state: copyOf(buying), ...happening });
}

export function nextSerial(buying: BuyingStores): number {
	buying.serial += 1;
	return buying.serial;
}

export function ask(session: MapSession, request: Omit<BuyingRequest, "token">): void {
	session.buying.pending = { ...request, token: nextSerial(session.buying) };
	buyingEvent(session, { reason: "pending" });
}

/** Neither a store of one's own nor a look at somebody's. */
export function leaveStores(buying: BuyingStores): void {
	Object.assign(buying, { slots: 0, draftId: null, pending: null, own: null, shop: null });
	nextSerial(buying);
}

/** The player keeps a store, is about to, or waits for the answer of one. An answer that never came holds nobody. */
export const keepsStore = ({ own, slots, pending }: BuyingStores): boolean =>
	own !== null || slots > 0 || (pending !== null && !pending.uncertain);
