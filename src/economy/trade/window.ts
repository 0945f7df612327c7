// What the window shows of a trade: whom one can ask, an invitation, and both offers up to the last look before the yes.

import { itemName } from "../../data/item-words";
import type { Actor } from "../../game/actors";
import type { Gameplay } from "../../game/gameplay";
import { SMALLEST_TEXT, textWidth } from "../../kit/text-layout";
import type { Trade } from "../../net/features/trade";
import { PLAYER } from "../../net/unit-kinds";
import { beside, button, type List, type Parts, type Row, words } from "../../panels/parts";
import type { Room } from "../../panels/window";
import { type Desk, HALF, shelf, shelves } from "../desk";

/** What the player does there, besides what the server knows of it. */
export interface View {
	/** The offers that have been looked through before saying yes. */
	reviewed: string;
	/** The bag lies on the player's side. */
	picking: boolean;
	/** Who can be asked, as the window shows it. */
	listed: ReadonlySet<Actor>;
}

const MOST_ZENY = 2_000_000_000;

/** Which trade, and how the offers stand in it. */
export const stateOf = ({ tradeId, offerVersion }: Trade): string => `${tradeId} ${offerVersion}`;

const isWaiting = ({ busy }: Desk, { pending, lockPending, committing }: Trade): boolean =>
	Boolean(pending || lockPending || committing || busy);

/** Nothing has changed since the player was asked, and the own offer still may. */
const isOpenTo = (desk: Desk, trade: Trade): boolean =>
	desk.game.tradeState === trade && !trade.ownLocked && !isWaiting(desk, trade);

/** Asks this player for a trade, or shows the one that is under way. */
export function ask(game: Gameplay, { serverId = 0, name = "" }: Actor): void {
	if (game.tradeState || game.economySend({ type: "tradeRequest", target: serverId, name }))
		game.showEconomyWindow("trade");
}

const partnerOf = (game: Gameplay, { name, partnerId }: Trade): string =>
	name || game.serverEntity(partnerId)?.name || `Pemain #${partnerId}`;

export function tradeParts(desk: Desk, view: View, room: Room): Parts {
	const { tradeState: trade } = desk.game;
	if (!trade) return players(desk, view);
	const { status } = trade;
	const partner = partnerOf(desk.game, trade);
	if (status === "active") return offers(desk, view, trade, partner, room);
	if (status === "invited") return invited(desk, partner);
	const what = status === "cancelling" ? "Menunggu pembatalan server..." : "Menunggu jawapan trade...";
	return [words("tradePartner", partner), words("tradeHint", what)];
}

function players({ game, busy }: Desk, view: View): Parts {
	const near = game.monsters.filter(({ serverKind, isDead }) => serverKind === PLAYER && !isDead);
	view.listed = new Set(near);
	const rows = near.map((player) => ({
		key: player.serverId!,
		name: player.name || `Pemain #${player.serverId}`,
		enabled: !busy,
		act: () => ask(game, player),
	}));
	return [
		words("tradeHint", "Pilih pemain berdekatan. Basic Skill Lv.1 dan jarak ditentukan server."),
		shelf("tradePlayer", "PEMAIN", rows),
	];
}

function invited({ game }: Desk, partner: string): Parts {
	const reply = (accept: boolean) => () => game.economySend({ type: "tradeReply", accept });
	return [
		words("tradePartner", partner),
		words("tradeHint", `Jemputan trade daripada ${partner}`),
		beside(button("tradeYes", "Terima", reply(true)), button("tradeNo", "Tolak", reply(false))),
	];
}

function offers(desk: Desk, view: View, trade: Trade, partner: string, { shape }: Room): Parts {
	const { ownLocked, otherLocked, committing } = trade;
	const waiting = isWaiting(desk, trade);
	const isReviewed = view.reviewed === stateOf(trade);
	const mayChange = !ownLocked && !waiting;
	const isPicking = view.picking && !ownLocked;
	const pick = (): void => void (view.picking = !view.picking);
	const lock = (): unknown => desk.game.economySend({ type: "tradeLock" });
	const hint = waiting
		? "Menunggu server. Batal trade jika tiada jawapan."
		: isReviewed
			? "SEMAKAN AKHIR: semak item, kad, options dan Zeny kedua-dua pihak sebelum YA, TRADE."
			: "Tap tawaran untuk info. Kunci kedua-dua pihak sebelum semakan akhir.";
	const change = [
		button("tradeAdd", isPicking ? "Lihat tawaran" : "Tambah item", pick, mayChange),
		button("tradeZeny", "Zeny", () => offerMoney(desk, trade), mayChange),
	];
	const agree = [
		button("tradeLock", ownLocked ? "DIKUNCI" : "Kunci tawaran", lock, mayChange),
		button(
			"tradeCommit",
			committing ? "Menunggu..." : isReviewed ? "YA, TRADE" : "Semak trade",
			() => commit(desk, view, trade),
			ownLocked && otherLocked && !waiting,
		),
	];
	return [
		words("tradePartner", partner),
		shelves(isPicking ? bag(desk, view, trade) : ownOffer(desk, trade), otherOffer(desk, trade)),
		// Two by two on an upright phone, where not all of their words fit beside each other: none moves when they change.
		...(shape === "upright" ? [beside(...change), beside(...agree)] : [beside(...change, ...agree)]),
		// The last look takes two lines, and moves no button out from under the thumb.
		words("tradeHint", hint, { forButtons: true }),
	];
}

/** How much there is, and whether it still may change, is told whole. */
function headed(whose: string, zeny: number, locked: boolean): string {
	const offer = `${whose} | ${zeny} Zeny${locked ? " | LOCKED" : ""}`;
	const whole = `TAWARAN ${offer}`;
	return textWidth(whole, SMALLEST_TEXT) > HALF - 4 ? offer : whole;
}

const ownOffer = (desk: Desk, { ownItems, ownZeny, ownLocked }: Trade): List =>
	shelf(
		"tradeOwn",
		headed("SAYA", ownZeny, ownLocked),
		ownItems.map((item) => desk.row(item)),
	);

const otherOffer = (desk: Desk, { otherItems, otherZeny, otherLocked }: Trade): List =>
	shelf(
		"tradeOther",
		headed("PEMAIN", otherZeny, otherLocked),
		otherItems.map((item) => desk.row(item)),
	);

function bag(desk: Desk, view: View, trade: Trade): List {
	const { game } = desk;
	const rows = game.serverInventoryItems
		.filter(({ wear }) => !wear)
		.map((item): Row => {
			const { index } = item;
			const offer = (amount: number): void => {
				if (isOpenTo(desk, trade) && game.economySend({ type: "tradeAdd", index, amount })) view.picking = false;
			};
			const take = (): void => desk.askAmount((most) => `Jumlah ${itemName(item)} (1–${most}):`, item.amount, offer);
			return desk.row(item, take);
		});
	return shelf("tradeBag", "BAG: PILIH ITEM", rows);
}

function offerMoney(desk: Desk, trade: Trade): void {
	const { game, window } = desk;
	const most = Math.min(MOST_ZENY, game.charZeny);
	const offer = (amount: number): void => {
		if (isOpenTo(desk, trade)) game.economySend({ type: "tradeZeny", amount });
	};
	window.askAmount(`Zeny untuk ditawarkan (0–${most}):`, most, offer, { least: 0 });
}

/** The first press is for looking through both offers; the second one, of the same offers, is the yes. */
function commit({ game }: Desk, view: View, trade: Trade): void {
	const { tradeId, offerVersion } = trade;
	view.picking = false;
	if (view.reviewed === stateOf(trade)) game.economySend({ type: "tradeCommit", tradeId, offerVersion });
	else view.reviewed = stateOf(trade);
}
