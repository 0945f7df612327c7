// The trading table between them and a player: coming over to it, laying things there, and counting.

import { goodsNamed, goodsNumbered } from "../../rules/items";
import { FIRST_INDEX } from "../../world/bag";
import type { Player } from "../../world/units";
import type { Household, Resident } from "../household";
import type { Pile } from "../manners";
import type { Habit } from "./all";
import { ARM } from "./company";

declare module "../household" {
	interface Resident {
		/** What lay on the table when they said yes. */
		agreed?: { guest: Player; mine: Pile; theirs: Pile };
	}
}

const [ACCEPT, REFUSE] = [3, 4];
const OTHERS = 1;
const DONE = 0;
/** How often they look, and how many times, whether they have come near enough to ask. */
const PATIENCE = { every: 500, times: 60 };

function pileOf({ trade, character }: Player): Pile {
	const things: Record<string, number> = {};
	// A thing on the table points to a place in the bag, so its name has to be looked up there.
	// Two stacks of 3 and 2 of one kind count as 5.
	for (const { at, amount } of trade?.things ?? []) {
		const { name } = goodsNumbered.get(character.bag[at]?.id ?? 0) ?? {};
		if (name) things[name] = (things[name] ?? 0) + amount;
	}
	return { things, zeny: trade?.zeny ?? 0 };
}

function look(home: Household, resident: Resident): void {
	const { trade } = resident.player;
	const guest = home.guest(trade?.partner.id ?? 0);
	// Both must be sitting at the table; a partner who is no guest, or who has no side yet, ends
	// it here.
	if (!guest?.trade) return;
	const [mine, theirs] = [pileOf(resident.player), pileOf(guest)];
	// The lock passed on is the guest's, as the resident knows their own.
	home.happen(resident, guest, "table", { mine, theirs, locked: guest.trade.locked });
}

/**
 * Tries at once and then up to 60 times more, 500 ms apart, which gives them 30 seconds to walk
 * over. Whether the guest is present and the resident still belongs to the home is checked again
 * on each try, since either may change in between.
 */
function request(home: Household, resident: Resident, guest: Player, times = PATIENCE.times): void {
	if (!guest.present || !home.residents.includes(resident)) return;
	if (home.approach(resident, guest.place.map, guest, ARM)) home.ask(resident, "TradeRequest", { target: guest.id });
	else if (times) home.world.later(PATIENCE.every, () => request(home, resident, guest, times - 1));
}

export const trade: Habit = {
	senses: {
		ZC_REQ_EXCHANGE_ITEM(home, resident, { targetId }) {
			const guest = home.guest(Number(targetId));
			if (guest) home.happen(resident, guest, "asked", { for: "trade" });
		},
		ZC_ACK_EXCHANGE_ITEM(home, resident, { result }) {
			if (result !== ACCEPT) return;
			// What the last trade brought has been put away.
			const { character } = resident.player;
			// Only worn things stay. The places in the bag shift by this, so it has to happen
			// before anything is laid, because the table refers to things by place.
			character.bag = character.bag.filter((item) => item?.worn);
			// The other side sits down in the same moment.
			home.world.later(0, () => look(home, resident));
		},
		ZC_ADD_EXCHANGE_ITEM: look,
		tradeReopened: look,
		// Their own lock comes back as tradeLocked too, and needs no new look at the table.
		tradeLocked: (home, resident, { side }) => side === OTHERS && look(home, resident),
		tradeDone(home, resident, { result }) {
			const { agreed } = resident;
			// The event tells of the piles noted in commit, not of the bags as they are after the
			// exchange.
			if (agreed && result === DONE) home.happen(resident, agreed.guest, "traded", agreed);
		},
	},
	matters: {
		trade: {
			accept: (home, resident) => home.ask(resident, "TradeAck", { answer: ACCEPT }),
			refuse: (home, resident) => home.ask(resident, "TradeAck", { answer: REFUSE }),
			ask: request,
		},
	},
	does: {
		lay(home, resident, _, { things, zeny }) {
			const { character, trade: side } = resident.player;
			if (!side) return;
			for (const [name, amount] of Object.entries(things)) {
				// What they offer is put into the bag first, since only things in it can be laid.
				// A push onto two items returns 3, so the new one is at place 2.
				const at = character.bag.push({ id: goodsNamed(name).id, amount, worn: 0 }) - 1;
				home.ask(resident, "TradeAddItem", { index: at + FIRST_INDEX, amount });
			}
			// The purse is set to just the sum offered, so it always covers it.
			character.zeny = zeny;
			// Index 0 stands for money here. It is sent only when the sum differs from what lies
			// there already.
			if (zeny !== side.zeny) home.ask(resident, "TradeAddItem", { index: 0, amount: zeny });
		},
		lock: (home, resident) => home.ask(resident, "TradeOk"),
		commit(home, resident, guest) {
			// Noted before the commit goes out, because tradeDone may follow from it and needs
			// these piles.
			resident.agreed = { guest, mine: pileOf(resident.player), theirs: pileOf(guest) };
			home.ask(resident, "TradeCommit");
		},
		"call off": (home, resident) => home.ask(resident, "TradeCancel"),
	},
};
