// Parties: who goes together, who leads, and how they share what creatures leave. Members see how the others are as long as
// they are on the same map.

import { EXP_REFUSED } from "../../src/net/features/party";
import { isName } from "../../src/net/player-words";
import type { Values } from "../packets";
import { type Character, sameName } from "../people";
import { levelOf } from "../rules/skills";
import type { Experience, Feature } from "./features";
import type { World } from "./living-world";
import { note, spokenBy } from "./speech";
import type { Creature, Player } from "./units";

interface Party {
	id: number;
	name: string;
	/** By the numbers of their characters, the longest with it first. */
	members: number[];
	/**
	 * The number of the leader's character, not of their account. It is one of the members: when
	 * the leader goes, release hands it on before it is done.
	 */
	leader: number;
	/** Members on one map share experience. */
	exp: boolean;
	/** What one's creature leaves, all may pick up at once. */
	pickup: boolean;
	/** What is picked up goes to one after the other. */
	share: boolean;
	/** Whose turn it is. */
	turn: number;
}

declare module "../people" {
	interface Shared {
		/**
		 * No character stands in two of these at once: begin and answer both look with partyOf
		 * before they add anybody. The functions below change these objects in place.
		 */
		parties: Party[];
	}
}
declare module "./units" {
	interface Player {
		/** Which party has asked them in, and who asked. */
		partyInvitation?: { party: number; from: Player; until: number } | undefined;
		/** What their party knows of them. */
		known: { hp: number; maxHp: number; x: number; y: number; again: number };
	}
}

/**
 * Checked when somebody is invited and again when they accept, since several invitations may wait
 * at once and the last place may go meanwhile.
 */
const MOST_MEMBERS = 12;
/**
 * The level of nv_basic that somebody needs to begin a party. Joining one asks for none.
 */
const BASICS = 7;
/** Levels between members who share experience. */
const MOST_APART = 15;
/** How long an invitation waits. */
const WAITS = 60_000;
/** From one word about where somebody is to the next, in ms. */
const STEP = 1000;

const [MADE, NAME_TAKEN, HAS_ONE, NOT_ALLOWED] = [0, 1, 2, 3];
/**
 * The numbers go to the client as they stand, and 5 is left out. IN_ANOTHER is 0, so a reason has
 * to be compared with undefined and not merely tested for truth.
 */
const [IN_ANOTHER, DECLINED, ACCEPTED, FULL, SAME_ACCOUNT, STILL_THINKING, OFFLINE] = [0, 1, 2, 3, 4, 6, 7];
const [LEFT, EXPELLED] = [0, 1];

/**
 * It asks for nothing but the number of a character, so that forgets can use it where there is no
 * player.
 */
export const partyOf = ({ shared }: World, { id }: Pick<Character, "id">): Party | undefined =>
	shared.parties.find(({ members }) => members.includes(id));

/** Those who play now. */
const playing = ({ players }: World, { members }: Party): Player[] =>
	[...players.values()].filter(({ character }) => members.includes(character.id));

/** The members beside somebody who can do something. */
const company = (world: World, party: Party, { place }: Player): Player[] =>
	playing(world, party).filter((one) => one.present && one.place === place && !one.fallen);

/**
 * Gives undefined both to those without a party and to those who do not lead theirs. The leader's
 * commands then end without a word.
 */
const ledBy = (world: World, { character }: Player): Party | undefined => {
	const party = partyOf(world, character);
	return party?.leader === character.id ? party : undefined;
};

/**
 * Reaches the members who play now, on whatever map they are. Nothing is kept for the others; they
 * get the whole list when they arrive.
 */
function tellAll(world: World, party: Party, name: string, values: Values): void {
	for (const player of playing(world, party)) player.tell(name, values);
}

/**
 * Undefined when the world does not know the account or the character, and callers leave such a
 * member out. Both flags run against their names: leader is 0 for the one who leads and 1 for the
 * rest, and offline is 1 for whoever has no player.
 */
function rowOf(world: World, { leader }: Party, id: number) {
	const { account, character, player } = world.someone(id) ?? {};
	if (!account || !character) return undefined;
	// Where the player stands now counts before the map noted in the character, which serves for
	// those who are not playing.
	const place = { playerName: character.name, mapName: `${player?.place.map ?? character.map}.gat` };
	return { AID: account.id, ...place, leader: Number(id !== leader), offline: Number(!player) };
}

const optionsOf = ({ exp, pickup, share }: Party): Values => ({
	exp: Number(exp),
	pickup: Number(pickup),
	share: Number(share),
});

/** The list says nothing of how experience is shared, so the options go with it. */
function tellParty(world: World, party: Party, whom: readonly Player[] = playing(world, party)): void {
	// A member without a row becomes an empty list here, which flatMap drops, so the client gets
	// no gaps.
	const members = party.members.flatMap((id) => rowOf(world, party, id) ?? []);
	for (const player of whom) {
		player.tell("partyinfo", { partyName: party.name, members });
		player.tell("partyOptions", optionsOf(party));
	}
}

/** Where a member is now, or that they have gone. */
function tellMember(world: World, party: Party, { character, x, y }: Player): void {
	// The row is looked up afresh, so its offline flag says whether the world still has a player
	// for this character at the time of the call.
	const row = rowOf(world, party, character.id);
	const shares = { sharePickup: Number(party.pickup), shareLoot: Number(party.share) };
	if (row) tellAll(world, party, "partymemberinfo", { partyName: party.name, ...row, x, y, ...shares });
}

const tellHp = (to: Player, { id, character, maxHp }: Player): void =>
	to.tell("ZC_NOTIFY_HP_TO_GROUPM", { AID: id, hp: character.hp, maxhp: maxHp });
const tellPlace = (to: Player, { id, x, y }: Player): void =>
	to.tell("ZC_NOTIFY_POSITION_TO_GROUPM", { AID: id, xPos: x, yPos: y });

/** A player comes to a map or to a party: the members there see each other. */
function meet(world: World, party: Party, player: Player): void {
	for (const other of playing(world, party)) {
		// Leaves out the player themselves, those who are not present yet and those on other maps.
		if (other === player || !other.present || other.place !== player.place) continue;
		// Each pair is told both ways, as neither knows the other's health or place yet. Later
		// changes come from beat.
		for (const [to, of] of [
			[player, other],
			[other, player],
		] as const) {
			tellHp(to, of);
			tellPlace(to, of);
		}
	}
}

/**
 * Counts whoever plays now, on any map; those offline do not matter. Levels 40, 50 and 55 are 15
 * apart and may share, while 40 and 56 may not.
 */
const isClose = (world: World, party: Party): boolean => {
	const levels = playing(world, party).map(({ character }) => character.baseLv);
	return Math.max(...levels) - Math.min(...levels) <= MOST_APART;
};

/** Whoever has grown too far beyond the others, or joined from there, ends the sharing of experience. */
function stillShares(world: World, party: Party): boolean {
	// Gives false for a party that does not share and true for one whose levels are close. Only a
	// party that shares and has drifted apart goes on to the change below, and nothing here turns
	// sharing on again: that takes the leader, through change.
	if (!party.exp || isClose(world, party)) return party.exp;
	party.exp = false;
	tellAll(world, party, "partyOptions", optionsOf(party));
	return false;
}

function whyNotBegin(world: World, { character }: Player, name: string): number | undefined {
	if (partyOf(world, character)) return HAS_ONE;
	// Two troubles share one number, as the client has no other for them. That is why begin tests
	// the name once more before it speaks of the skill.
	if (!isName(name) || levelOf(character, "nv_basic") < BASICS) return NOT_ALLOWED;
	return world.shared.parties.some((party) => sameName(party.name, name)) ? NAME_TAKEN : undefined;
}

function begin(world: World, player: Player, name: string, pickup: boolean, share: boolean): void {
	const trouble = whyNotBegin(world, player, name);
	player.tell("partyCreated", { result: trouble ?? MADE });
	if (trouble === NOT_ALLOWED && isName(name)) note(player, `Party perlukan Basic Skill Lv.${BASICS}.`);
	if (trouble !== undefined) return;
	const { id } = player.character;
	// Whoever begins a party is its first member and its leader. Experience is not shared until
	// the leader asks for it, while the two rules for loot come from the request.
	const party: Party = { id: world.newNumber(), name, members: [id], leader: id, exp: false, pickup, share, turn: 0 };
	world.shared.parties.push(party);
	// An invitation to another party may still be waiting. This answers it with a no, so that
	// whoever asked hears of it.
	decline(world, player);
	tellParty(world, party);
}

/**
 * The first reason that fits is the one told. Whoever is not present counts as offline, even if
 * they have a player. An invitation that has run out no longer stands in the way, even if it was
 * never cleared.
 */
function whyNotInvite(world: World, party: Party, player: Player, whom: Player | undefined): number | undefined {
	if (!whom?.present) return OFFLINE;
	if (whom.account === player.account) return SAME_ACCOUNT;
	if (partyOf(world, whom.character)) return IN_ANOTHER;
	if (party.members.length >= MOST_MEMBERS) return FULL;
	// One is asked by one party at a time.
	return whom.partyInvitation && whom.partyInvitation.until > world.now ? STILL_THINKING : undefined;
}

/**
 * The name is passed along when the request came by name, so that the refusal can name somebody
 * who is not playing.
 */
function invite(world: World, player: Player, whom: Player | undefined, name = whom?.character.name ?? ""): void {
	const party = ledBy(world, player);
	if (!party) return;
	const trouble = whyNotInvite(world, party, player, whom);
	if (trouble === STILL_THINKING) note(player, `${name} masih memikirkan satu jemputan.`);
	if (trouble !== undefined) player.tell("ZC_PARTY_JOIN_REQ_ACK", { characterName: name, result: trouble });
	else {
		// Holds the number of the party and not the party itself. It may be gone by the time of
		// the answer, which therefore looks it up again.
		whom!.partyInvitation = { party: party.id, from: player, until: world.now + WAITS };
		whom!.tell("ZC_PARTY_JOIN_REQ", { GRID: party.id, groupName: party.name });
		note(player, `Jemputan party dihantar kepada ${whom!.character.name}.`);
	}
}

function answer(world: World, player: Player, partyId: number, accepts: boolean): void {
	const { partyInvitation: invitation, character } = player;
	const party = world.shared.parties.find(({ id }) => id === partyId);
	// The answer must fit the invitation that waits, the party must still exist and the time must
	// not be up. At exactly 60,000 ms it is too late, and from that same moment whyNotInvite
	// allows a new one.
	if (invitation?.party !== partyId || !party || invitation.until <= world.now) {
		if (accepts) note(player, "Jemputan party itu sudah tamat.");
		return;
	}
	// Cleared before the outcome is known, so one invitation is answered once, even if the party
	// turns out to be full.
	player.partyInvitation = undefined;
	const isFull = party.members.length >= MOST_MEMBERS;
	// Somebody who has a party by now counts as declining, even if they accept. Only then does it
	// matter whether there is room.
	const result = !accepts || partyOf(world, character) ? DECLINED : isFull ? FULL : ACCEPTED;
	if (result === ACCEPTED) party.members.push(character.id);
	invitation.from.tell("ZC_PARTY_JOIN_REQ_ACK", { characterName: character.name, result });
	if (result !== ACCEPTED) return;
	// The newcomer is already a member here and so gets the list too. It carries the options as
	// they were; stillShares comes last and corrects them if the newcomer's level is too far off.
	tellParty(world, party);
	meet(world, party, player);
	stillShares(world, party);
}

/** Whoever goes elsewhere or begins a party of their own has said no. */
function decline(world: World, player: Player): void {
	const { partyInvitation } = player;
	if (partyInvitation) answer(world, player, partyInvitation.party, false);
	// An answer to an invitation that has run out, or to a party that is gone, returns before it
	// clears anything, so it is done here.
	player.partyInvitation = undefined;
}

/** Everybody hears of it, they themselves too. The last one takes the party with them. */
function release(world: World, party: Party, id: number, result: number): void {
	const { account, player } = world.someone(id) ?? {};
	// Has to come before the member is taken out, because tellAll goes by the list of members.
	if (account) tellAll(world, party, "ZC_DELETE_MEMBER_FROM_GROUP", { AID: account.id, result });
	// Whoever leaves knows it; the other one would only wonder where the party is.
	if (player && result === EXPELLED) note(player, `Kau dikeluarkan daripada party ${party.name}.`);
	party.members = party.members.filter((member) => member !== id);
	const { parties } = world.shared;
	// The one who left is no longer in the list and cannot be chosen again. The lead goes to the
	// first member found playing, or, if nobody plays, to the one who has been in the party
	// longest.
	if (!party.members.length) parties.splice(parties.indexOf(party), 1);
	else if (party.leader === id) lead(world, party, playing(world, party)[0]?.character.id ?? party.members[0]!);
	world.setting.keep();
}

function lead(world: World, party: Party, leader: number): void {
	const accountOf = (id: number): number => world.someone(id)?.account.id ?? 0;
	// Read before the leader changes, or both numbers would be the new one's. An account that the
	// world does not know is told as 0.
	const values = { prev_leader_aid: accountOf(party.leader), new_leader_aid: accountOf(leader) };
	party.leader = leader;
	tellAll(world, party, "partyLeaderChanged", values);
}

/** The member of a party whom its leader names by the account. */
function memberOf(world: World, party: Party, account: number): number | undefined {
	// The leader is passed over, so they can neither expel themselves nor hand the lead to
	// themselves.
	return party.members.find((id) => id !== party.leader && world.someone(id)?.account.id === account);
}

function change(world: World, player: Player, wanted: Pick<Party, "exp" | "pickup" | "share">): void {
	const party = ledBy(world, player);
	if (!party) return;
	const isRefused = wanted.exp && !isClose(world, party);
	// A refused wish for experience is overwritten with the value from before, which is read
	// before anything is assigned. The other two options take effect all the same. Without a
	// refusal the last argument is false, which Object.assign ignores.
	Object.assign(party, wanted, isRefused && { exp: party.exp });
	tellAll(world, party, "partyOptions", optionsOf(party));
	// Comes after the word to everybody, so that the refusal is the last the leader hears.
	if (isRefused) player.tell("partyOptions", { ...optionsOf(party), exp: EXP_REFUSED });
}

function divide(world: World, shares: Map<Player, Experience>, creature: Creature): void {
	// Goes over a copy, because the loop changes the map. Walking the map itself would come upon
	// entries that were set again and divide them once more.
	for (const [player, { base, job }] of [...shares]) {
		const party = partyOf(world, player.character);
		// Asked last, as stillShares may end the sharing and tell everybody. It need not do so for
		// somebody who is on another map than the creature.
		if (!party || player.place !== creature.place || !stillShares(world, party)) continue;
		const mates = company(world, party, player);
		// Company leaves out the fallen and those not present. If the player is one of them, their
		// experience stays undivided.
		if (!mates.includes(player)) continue;
		shares.delete(player);
		for (const mate of mates) {
			const { base: more, job: moreJob } = shares.get(mate) ?? { base: 0, job: 0 };
			// Rounded up, so a small share never comes to nothing: 100 among three gives 34 each,
			// 102 in all.
			const part = { base: Math.ceil(base / mates.length), job: Math.ceil(job / mates.length) };
			shares.set(mate, { base: more + part.base, job: moreJob + part.job });
		}
	}
}

/** Whose turn it is to get what a member picks up. */
function inTurn(world: World, player: Player): Player | undefined {
	const party = partyOf(world, player.character);
	if (!party?.share) return undefined;
	const mates = company(world, party, player);
	// The turn only counts up, and the remainder picks among those who are there at the time. With
	// three mates and a turn of 0, the next finds go to places 1, 2 and 0. With no mates the
	// remainder is NaN and the result undefined.
	party.turn += 1;
	return mates[party.turn % mates.length];
}

export const parties: Feature = {
	keeps: { parties: (kept = []) => kept },
	answers: {
		CreateParty2: (world, player, { name, pickup, share }) => begin(world, player, name, pickup !== 0, share !== 0),
		PartyInvite: (world, player, { target }) => invite(world, player, world.players.get(target)),
		PartyInvite2: (world, player, { name }) => invite(world, player, world.someone(name)?.player, name),
		ReplyPartyInvite2: (world, player, { partyId, accept }) => answer(world, player, partyId, accept !== 0),
		LeaveParty(world, player) {
			const party = partyOf(world, player.character);
			if (party) release(world, party, player.character.id, LEFT);
		},
		RemovePartyMember(world, player, { target }) {
			const party = ledBy(world, player);
			const member = party && memberOf(world, party, target);
			if (member) release(world, party, member, EXPELLED);
		},
		PartyChangeLeader(world, player, { target }) {
			const party = ledBy(world, player);
			const member = party && memberOf(world, party, target);
			// The leader can only hand over to somebody who plays now. In release the lead may
			// also fall to somebody offline.
			if (member && world.someone(member)?.player) lead(world, party, member);
		},
		PartyChangeOption: (world, player, { exp, pickup, share }) =>
			change(world, player, { exp: exp !== 0, pickup: pickup !== 0, share: share !== 0 }),
		PartyMessage(world, player, { text: given }) {
			const party = partyOf(world, player.character);
			const text = spokenBy(player, given);
			if (party && text) tellAll(world, party, "partyChat", { source: player.id, text });
		},
	},
	begins(_, player) {
		// Zeros differ from the health of anybody alive, so the first beat tells it, and the first
		// step need not wait.
		player.known = { hp: 0, maxHp: 0, x: 0, y: 0, again: 0 };
	},
	arrives(world, player) {
		const party = partyOf(world, player.character);
		if (!party) return;
		tellParty(world, party, [player]);
		tellMember(world, party, player);
		meet(world, party, player);
	},
	leaves: decline,
	ends(world, player) {
		const party = partyOf(world, player.character);
		if (party) tellMember(world, party, player);
	},
	// Counts as leaving, so the lead passes on and a party without members goes away.
	forgets(world, { id }) {
		const party = partyOf(world, { id });
		if (party) release(world, party, id, LEFT);
	},
	beat(world, player, now) {
		const { known, character, maxHp, x, y } = player;
		const isHurt = known.hp !== character.hp || known.maxHp !== maxHp;
		// A changed place waits until the last word about it is a second old. After a word at 5000
		// the next can go out at 6000, and it gives the place of that moment, not the steps
		// between.
		const hasMoved = now >= known.again && (known.x !== x || known.y !== y);
		if (!isHurt && !hasMoved) return;
		const party = partyOf(world, character);
		const others = party ? playing(world, party).filter((one) => one !== player && one.place === player.place) : [];
		if (isHurt) {
			// Noted even when nobody is there to hear it. Whoever comes to the map later learns it
			// from meet.
			Object.assign(known, { hp: character.hp, maxHp });
			for (const other of others) tellHp(other, player);
		}
		if (hasMoved) {
			Object.assign(known, { x, y, again: now + STEP });
			for (const other of others) tellPlace(other, player);
		}
	},
	gained: divide,
	found: inTurn,
	mayTake(world, player, owner) {
		// The party of the owner decides: it must allow picking up, and the other player must
		// belong to it.
		const party = partyOf(world, owner.character);
		return Boolean(party?.pickup && party.members.includes(player.character.id));
	},
};
