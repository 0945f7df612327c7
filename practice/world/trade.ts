// Trading face to face. What is offered stays where it lies until both have said yes: then all of it changes hands at once.
// So whatever breaks a trade off, a lost line or a killed program, there is nothing to bring back.

import type { Item } from "../people";
import { bagOf, FIRST_INDEX, pieceRow } from "./bag";
import { exchange, type Holder, type Move, type Trouble, troubleWith } from "./exchange";
import type { Feature } from "./features";
import type { World } from "./living-world";
import { distance } from "./place";
import { Player } from "./units";
import { halt } from "./walking";

/** A player's side of the table. */
interface Side {
	partner: Player;
	/** Asks for the trade, is asked for it, or is in the middle of it. */
	stage: "asks" | "asked" | "trades";
	/** By their places in the bag, and what was special about them when the other one saw them. */
	things: { at: number; amount: number; marks: string }[];
	zeny: number;
	locked: boolean;
	agreed: boolean;
}

declare module "./units" {
	interface Player {
		trade?: Side | undefined;
	}
}

/** Cells: as far as two people can reach over a table. */
const REACH = 3;
const MOST_KINDS = 10;

/** What comes of asking, by the client's numbers. */
const [TOO_FAR, ABSENT, ACCEPTED, REFUSED, BUSY] = [0, 1, 3, 4, 5];
/** Why something isn't taken. */
const [TOO_HEAVY, NOT_FOR_TRADE, FULL, ANY_REASON] = [1, 2, 3, 5];
const WHY_NOT = { heavy: TOO_HEAVY, full: FULL, missing: ANY_REASON, poor: ANY_REASON, rich: ANY_REASON };
const [DONE, FAILED] = [0, 1];
const [OWN, OTHERS] = [0, 1];
/** An answer about all of it: 0 would mean the money, and what lies in the bag begins at 2. */
const NEITHER = 1;

const sideOf = (partner: Player, stage: Side["stage"]): Side => ({
	partner,
	stage,
	things: [],
	zeny: 0,
	locked: false,
	agreed: false,
});

/** What makes it more than one of its kind. */
export const marksOf = (item: Item | null | undefined): string => JSON.stringify({ ...item, amount: undefined });

/** Something else lies where it was, or its cards are gone: nobody gets less than they were shown. */
const isSwapped = ({ character, trade }: Player): boolean =>
	trade!.things.some(({ at, marks }) => marksOf(character.bag[at]) !== marks);

const isBusy = (world: World, player: Player): boolean =>
	Boolean(player.talk || player.storage || player.stallSlots || player.casting) || world.isHeldUp(player);

/** Why these two can't trade now, if anything is in the way. */
function hindrance(world: World, player: Player, partner: Player): number | undefined {
	if (!partner.present || partner.place !== player.place || partner.fallen || player.fallen) return ABSENT;
	if (distance(player, partner) > REACH) return TOO_FAR;
	return isBusy(world, player) || isBusy(world, partner) ? BUSY : undefined;
}

function ask(world: World, player: Player, target: number): void {
	const partner = world.players.get(target);
	if (player.trade?.stage === "asked" && player.trade.partner === partner) {
		// Who asks whoever has just asked them says yes.
		reply(world, player, ACCEPTED);
		return;
	}
	const isTaken = player.trade || partner?.trade ? BUSY : undefined;
	const why = partner && partner !== player ? (hindrance(world, player, partner) ?? isTaken) : ABSENT;
	if (why !== undefined) player.tell("ZC_ACK_EXCHANGE_ITEM", { result: why, targetId: target });
	else {
		player.trade = sideOf(partner!, "asks");
		partner!.trade = sideOf(player, "asked");
		partner!.tell("ZC_REQ_EXCHANGE_ITEM", { requesterName: player.character.name, targetId: player.id });
	}
}

function reply(world: World, player: Player, said: number): void {
	const { stage, partner } = player.trade ?? {};
	if (stage !== "asked" || !partner) return;
	const result = said === ACCEPTED ? (hindrance(world, player, partner) ?? ACCEPTED) : REFUSED;
	const sit = (one: Player, other: Player): void => {
		one.trade = result === ACCEPTED ? sideOf(other, "trades") : undefined;
		if (one.trade) halt(world, one);
		one.tell("ZC_ACK_EXCHANGE_ITEM", { result, targetId: other.id });
	};
	sit(player, partner);
	sit(partner, player);
}

/** The client has taken what lies on the table out of its picture of the bag. */
function handBack(player: Player, { things }: Side): void {
	const { places, got } = bagOf(player);
	for (const { at, amount } of things) {
		const item = places[at];
		if (item) got!(at, { ...item, amount: Math.min(amount, item.amount) });
	}
}

/** Ends a trade that comes to nothing. */
function end(player: Player, packet: "tradeCancelled" | "tradeDone", result?: number): void {
	const partner = player.trade?.partner;
	for (const one of [player, partner]) {
		const side = one?.trade;
		if (!one || !side) continue;
		one.trade = undefined;
		handBack(one, side);
		one.tell(packet, result === undefined ? {} : { result });
	}
}

const callOff = (_: World, player: Player): void => end(player, "tradeCancelled");

/** Both hear nothing of what they give: it left their bags when it was laid on the table. */
function movesOf(player: Player, partner: Player): Move[] {
	const [one, other] = [player, partner].map((each): Holder => {
		const { lost: _, ...bag } = bagOf(each);
		return bag;
	}) as [Holder, Holder];
	const { things, zeny } = player.trade!;
	const back = partner.trade!;
	return [
		{ from: one, to: other, things, zeny },
		{ from: other, to: one, things: back.things, zeny: back.zeny },
	];
}

function offerMoney(player: Player, side: Side, amount: number): number {
	if (amount > player.character.zeny) return ANY_REASON;
	side.zeny = amount;
	side.partner.tell("ZC_ADD_EXCHANGE_ITEM", { amount });
	return DONE;
}

function offerThing({ character }: Player, { things, partner }: Side, at: number, amount: number): number {
	const item = character.bag[at];
	const offered = things.find((thing) => thing.at === at);
	const isThere = item && !item.worn && amount > 0 && amount + (offered?.amount ?? 0) <= item.amount;
	if (!isThere || (!offered && things.length >= MOST_KINDS)) return NOT_FOR_TRADE;
	if (offered) offered.amount += amount;
	else things.push({ at, amount, marks: marksOf(item) });
	partner.tell("ZC_ADD_EXCHANGE_ITEM", { amount, ...pieceRow(item) });
	return DONE;
}

function offer(player: Player, index: number, amount: number): void {
	const { trade: side } = player;
	if (side?.stage !== "trades") return;
	const lay = (): number =>
		index ? offerThing(player, side, index - FIRST_INDEX, amount) : offerMoney(player, side, amount);
	player.tell("tradeItemAnswer", { index, result: side.locked ? ANY_REASON : lay() });
}

/** Both may change their offers again, and know what was wrong with them. */
function reopen(player: Player, { why }: Trouble): void {
	for (const one of [player, player.trade!.partner]) {
		Object.assign(one.trade!, { locked: false, agreed: false });
		one.tell("tradeReopened");
		one.tell("tradeItemAnswer", { index: NEITHER, result: WHY_NOT[why] });
	}
}

function lock(player: Player): void {
	const { trade: side } = player;
	if (side?.stage !== "trades" || side.locked) return;
	const { partner } = side;
	side.locked = true;
	player.tell("tradeLocked", { side: OWN });
	partner.tell("tradeLocked", { side: OTHERS });
	const trouble = partner.trade!.locked && troubleWith(...movesOf(player, partner));
	if (trouble) reopen(player, trouble);
}

function commit(world: World, player: Player): void {
	const { trade: side } = player;
	const others = side?.partner.trade;
	if (!side?.locked || !others?.locked) return;
	side.agreed = true;
	if (!others.agreed) return;
	if (isSwapped(player) || isSwapped(side.partner) || exchange(world, ...movesOf(player, side.partner)))
		end(player, "tradeDone", FAILED);
	else
		for (const one of [player, side.partner]) {
			one.trade = undefined;
			one.tell("tradeDone", { result: DONE });
		}
}

export const trades: Feature = {
	answers: {
		TradeRequest: (world, player, { target }) => ask(world, player, target),
		TradeAck: (world, player, { answer }) => reply(world, player, answer),
		TradeAddItem: (_, player, { index, amount }) => offer(player, index, amount),
		TradeOk: (_, player) => lock(player),
		TradeCommit: commit,
		TradeCancel: callOff,
	},
	leaves: callOff,
	falls: (world, unit) => unit instanceof Player && callOff(world, unit),
	holds: ({ trade }) => trade?.stage === "trades",
};
