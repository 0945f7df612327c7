// Trading face to face: asking somebody, laying things and money on the table, locking, and a last look before the yes.

import { itemName } from "../data/item-words";
import type { Actor } from "../game/actors";
import type { Gameplay } from "../game/gameplay";
import type { ServerEvents } from "../net/events";
import { isTrading } from "../net/features/dealings";
import type { Trade } from "../net/features/trade";
import { PLAYER } from "../net/unit-kinds";
import { beside, button, list, type Parts, words } from "../panels/parts";
import { PALE_GREEN, YELLOW } from "../shell/colors";
import type { Desk } from "./desk";

/**
 * Keeps the trade as the server last told it and draws the window from that: players to ask, an
 * invitation, a line to wait by, or both offers. The buttons send orders without touching
 * tradeState; the server's events replace it, free the desk and bring the window up to date. The
 * yes takes two presses, joined by the id and version kept in reviewed, so offers under another
 * version must be looked through again.
 */
declare module "../game/gameplay" {
	interface Gameplay {
		/** The trade as the server has told of it last. */
		tradeState: Trade | null;
	}
}

const MOST_ZENY = 2_000_000_000;

/**
 * The result number of a closed trade is the index here, so the order matters: 0 is the player too
 * far away, 5 the busy one.
 */
const REFUSALS: readonly string[] = [
	...["Pemain terlalu jauh.", "Pemain tidak tersedia.", "Trade gagal."],
	...["Trade ditolak server.", "Trade ditolak.", "Pemain sedang sibuk."],
];
/**
 * Indexed by the result of tradeError, a numbering apart from that of REFUSALS.
 */
const NOT_TAKEN: readonly string[] = [
	...["Item ditolak server.", "Penerima terlalu berat.", "Item ini tidak boleh ditrade."],
	...["Bag penerima penuh.", "Jumlah stack melebihi had."],
];

/**
 * A trade can end as complete and still have failed: only result 0 counts as done.
 */
const isDone = ({ reason, result }: ServerEvents["tradeClosed"]): boolean => reason === "complete" && !result;

function closingWords(closed: ServerEvents["tradeClosed"]): string {
	if (isDone(closed)) return "Trade selesai.";
	if (closed.reason === "complete") return "Trade gagal.";
	// The result is looked up only when the reason is neither complete nor cancel. A number past
	// the list, such as 6, gets the general refusal.
	return closed.reason === "cancel" ? "Trade dibatalkan." : (REFUSALS[closed.result] ?? "Trade ditolak server.");
}

/** What comes back into the bag from a trade that has come to nothing. */
function returned({ ownItems }: Trade): string {
	// Names two items at most and counts the others: five items give the first two and " dan 3
	// lagi". Without items the text is empty, and forget then tells nothing.
	const [first, second, ...more] = ownItems.map((item) => `${item.amount} ${itemName(item)}`);
	if (!first) return "";
	const rest = more.length ? ` dan ${more.length} lagi` : "";
	return `Dikembalikan ke bag: ${second ? `${first}, ${second}` : first}${rest}.`;
}

export function installTrade(game: Gameplay, desk: Desk): void {
	const { window } = desk;
	/** The offers that the player has looked through before saying yes. */
	let reviewed = "";
	/** The bag lies on the player's side of the table. */
	let picking = false;
	/** Who can be asked, as the window shows it. */
	let listed: ReadonlySet<Actor> = new Set();
	game.tradeState = null;

	// One string catches both another trade and changed offers: trade 7 at version 2 gives "7 2",
	// which no longer matches once the version is 3.
	const stateOf = ({ tradeId, offerVersion }: Trade): string => `${tradeId} ${offerVersion}`;
	const isWaiting = ({ pending, lockPending, committing }: Trade): boolean =>
		Boolean(pending || lockPending || committing || desk.busy);
	/** The same trade is still open to changes of the own offer. */
	const isOpenTo = ({ tradeId }: Trade): boolean => {
		// Looks at the present state rather than the trade given, because the server may have told
		// of a lock or an end while the player was typing an amount. Only the id has to match, so
		// a newer version of the same trade still takes the offer.
		const now = game.tradeState;
		return now?.tradeId === tradeId && !now.ownLocked && !isWaiting(now);
	};

	function ask({ serverId = 0, name = "" }: Actor): void {
		// With a trade under way nothing is sent and the window just shows it. Otherwise the
		// window opens only if the request went out.
		if (game.tradeState || game.economySend({ type: "tradeRequest", target: serverId, name }))
			game.showEconomyWindow("trade");
	}

	const players = (): Parts => {
		const near = game.monsters.filter(({ serverKind, isDead }) => serverKind === PLAYER && !isDead);
		// Noted at each drawing, so that unitShown and unitGone can tell whether a player's coming
		// or going changes the rows.
		listed = new Set(near);
		const rows = near.map((player) => ({
			...{ key: player.serverId!, name: player.name || `Pemain #${player.serverId}` },
			...{ enabled: !desk.busy, act: () => ask(player) },
		}));
		return [
			words("tradeHint", "Pilih pemain berdekatan. Basic Skill Lv.1 dan jarak ditentukan server."),
			list("tradePlayer", rows, { heading: "PEMAIN", nothing: "Tiada pemain berdekatan." }),
		];
	};

	function crowdChanges({ serverKind }: Actor, changes: boolean): void {
		if (changes && serverKind === PLAYER && !game.tradeState && desk.shows("trade")) window.redraw();
	}

	function offerMoney(trade: Trade): void {
		// A player with 5000 Zeny may offer 0 to 5000; a larger purse is capped at MOST_ZENY. The
		// least of 0 allows an offer of no money.
		const most = Math.min(MOST_ZENY, game.charZeny);
		const offer = (amount: number): void => {
			if (isOpenTo(trade)) game.economySend({ type: "tradeZeny", amount });
		};
		window.askAmount(`Zeny untuk ditawarkan (0–${most}):`, most, offer, { least: 0 });
	}

	function commit(trade: Trade): void {
		picking = false;
		// The first press only notes which offers are on view. The second sends the commit if they
		// are still the same, and carries their version along, so the order names exactly what was
		// looked through.
		if (reviewed !== stateOf(trade)) reviewed = stateOf(trade);
		else game.economySend({ type: "tradeCommit", tradeId: trade.tradeId, offerVersion: trade.offerVersion });
	}

	const bag = (trade: Trade) =>
		game.serverInventoryItems
			.filter(({ wear }) => !wear)
			.map((item) => {
				const { index } = item;
				const offer = (amount: number): void => {
					// The bag stays out when the order isn't sent, so the player can pick again.
					if (isOpenTo(trade) && game.economySend({ type: "tradeAdd", index, amount })) picking = false;
				};
				const take = (): void => desk.askAmount((most) => `Jumlah ${itemName(item)} (1–${most}):`, item.amount, offer);
				return { ...desk.row(item, take), enabled: !isWaiting(trade) };
			});

	function table(trade: Trade, partner: string): Parts {
		const { ownLocked, otherLocked, ownZeny, otherZeny, ownItems, otherItems, committing } = trade;
		const waiting = isWaiting(trade);
		const isReviewed = reviewed === stateOf(trade);
		const mayChange = !ownLocked && !waiting;
		// A lock puts the bag away even if picking is still set, since nothing more can be added.
		const isPicking = picking && !ownLocked;
		const headed = (whose: string, zeny: number, locked: boolean): string =>
			`${whose} | ${zeny} Zeny${locked ? " | LOCKED" : ""}`;
		const own = isPicking
			? list("tradeBag", bag(trade), { heading: "BAG: PILIH ITEM", nothing: "Tiada item" })
			: list(
					"tradeOwn",
					ownItems.map((item) => desk.row(item)),
					{ heading: headed("TAWARAN SAYA", ownZeny, ownLocked), nothing: "Tiada item" },
				);
		const others = list(
			"tradeOther",
			otherItems.map((item) => desk.row(item)),
			{ heading: headed("TAWARAN PEMAIN", otherZeny, otherLocked), nothing: "Tiada item" },
		);
		const hint = waiting
			? "Menunggu server. Batal trade jika tiada jawapan."
			: isReviewed
				? "SEMAKAN AKHIR: semak item, kad, options dan Zeny kedua-dua pihak sebelum YA, TRADE."
				: "Tap tawaran untuk info. Kunci kedua-dua pihak sebelum semakan akhir.";
		return [
			words("tradePartner", partner),
			beside(own, others),
			beside(
				button("tradeAdd", isPicking ? "Lihat tawaran" : "Tambah item", () => (picking = !picking), mayChange),
				button("tradeZeny", "Zeny", () => offerMoney(trade), mayChange),
				button(
					"tradeLock",
					ownLocked ? "DIKUNCI" : "Kunci tawaran",
					() => game.economySend({ type: "tradeLock" }),
					mayChange,
				),
				button(
					"tradeCommit",
					committing ? "Menunggu..." : isReviewed ? "YA, TRADE" : "Semak trade",
					() => commit(trade),
					ownLocked && otherLocked && !waiting,
				),
			),
			words("tradeHint", hint),
		];
	}

	function parts(): Parts {
		const { tradeState: trade } = game;
		if (!trade) return players();
		const { status, partnerId } = trade;
		const partner = trade.name || game.serverEntity(partnerId)?.name || `Pemain #${partnerId}`;
		if (status === "active") return table(trade, partner);
		if (status !== "invited") {
			const what = status === "cancelling" ? "Menunggu pembatalan server..." : "Menunggu jawapan trade...";
			return [words("tradePartner", partner), words("tradeHint", what)];
		}
		// Makes a handler for each answer; nothing is sent until its button is pressed.
		const reply = (accept: boolean) => () => game.economySend({ type: "tradeReply", accept });
		return [
			words("tradeHint", `Jemputan trade daripada ${partner}`),
			beside(button("tradeNo", "Tolak", reply(false)), button("tradeYes", "Terima", reply(true), game.socialReady())),
		];
	}

	desk.add({
		trade: {
			title: "TRADE",
			parts,
			out: {
				text: "Batal trade",
				act() {
					// Its answer closes the window.
					const { tradeState: trade } = game;
					// While the order is on its way the window stays open, until tradeClosed
					// comes. Without a trade, with one already being cancelled, or when the order
					// doesn't go out, no answer is due and the window closes at once.
					const calledOff = trade && trade.status !== "cancelling" && game.economySend({ type: "tradeCancel" });
					if (!calledOff) window.close();
				},
			},
		},
	});

	/** There is no trade any more, and what lay on the table is the player's own again. */
	function forget(givesBack: boolean): void {
		// Taken before the state is cleared, because the items to tell of are read from it.
		const { tradeState: trade } = game;
		game.tradeState = null;
		reviewed = "";
		picking = false;
		const back = trade && givesBack ? returned(trade) : "";
		if (back) game.tell(back);
	}

	game.addFeature({
		actions: [
			{
				...{ id: "trade", name: "Trade", icon: "act_heart.png", category: "Interaction" },
				desc: "Tukar item/zeny dengan pemain berdekatan. Kunci tawaran dan sahkan pertukaran.",
				does: () => game.showEconomyWindow("trade"),
			},
		],
		commands: { "/trade": (rest) => !rest && game.showEconomyWindow("trade") },
		forPlayer: [
			{
				...{ id: "trade", label: "Trade", does: ask },
				mayDo: () => !isTrading(game.tradeState) && !game.vendingOwn && !game.vendingDraft,
			},
		],
		enter: () => forget(false),
		// Somebody new matters if not yet listed, somebody gone only if listed; other units leave
		// the window alone.
		unitShown: (player) => crowdChanges(player, !listed.has(player)),
		unitGone: (player) => crowdChanges(player, listed.has(player)),
		hears: {
			tradeState({ trade }) {
				const before = game.tradeState;
				game.tradeState = trade;
				desk.answered("tradeRequest", "tradeAdd", "tradeLock", "tradeCommit");
				// News with the same id and version keeps the look already taken. Anything else
				// voids it, so the next press on the commit button is a look again.
				if (!before || stateOf(before) !== stateOf(trade)) {
					reviewed = "";
					if (desk.shows("trade")) desk.lookAway();
				}
				const show = (): void => game.showEconomyWindow("trade");
				// An invitation doesn't push aside a window open on something else: the player
				// gets a warning, and the trade stays in tradeState to be shown later. With no
				// window open it's left to openUnasked.
				if (trade.status !== "invited" || desk.shows("trade")) show();
				else if (window.isOpen) game.warn("Jemputan trade disimpan.");
				else game.openUnasked("economyWindow", show, "Jemputan trade disimpan.");
			},
			tradeClosed(closed) {
				desk.answered("tradeRequest", "tradeAdd", "tradeLock", "tradeCommit");
				game.spawnNotificationPopup(closingWords(closed), isDone(closed) ? PALE_GREEN : YELLOW);
				// After a finished trade the own items are gone, so their return is told only for
				// one that failed or was called off.
				forget(!isDone(closed));
				if (desk.shows("trade")) window.close();
			},
			tradeError: ({ result }) => void game.warn(NOT_TAKEN[result] ?? "Item ditolak server."),
			// A warp ends the trade here without waiting for tradeClosed and tells what comes
			// back; a disconnect clears it silently.
			warp: () => forget(true),
			disconnect: () => forget(false),
			// The rows of the bag come from the inventory, so a change there matters only while
			// the bag is out.
			inventory: () => desk.shows("trade") && picking && window.redraw(),
		},
	});
}
