// Who is whose friend, and private words: they reach every map, unless somebody doesn't want to hear them.

import { HV_TCP_DATA } from "../../src/net/tables";
import { checkMessage } from "../../src/shell/chat-line";
import { type Character, sameName } from "../people";
import type { Feature } from "./features";
import type { World } from "./living-world";
import type { Player } from "./units";

/** As others know a character; neighbours are in no file, so the name is kept, too. */
export interface Acquaintance {
	/** The account's number, and the character's. */
	id: number;
	charId: number;
	name: string;
}

declare module "../people" {
	interface Character {
		friends?: Acquaintance[];
		/** Whose private words are kept away. */
		unheard?: { names: string[]; everybody?: true };
	}
}
declare module "./units" {
	interface Player {
		/** Who wants to be a friend. The client shows only the last one who asked. */
		friendRequest?: Player | undefined;
		/** The client knows whom it doesn't hear. */
		knowsUnheard?: true;
	}
}

/**
 * The name is copied as it stands at this moment, so an entry can still be shown when its owner is
 * away. Comparisons elsewhere go by charId and leave the name aside.
 */
export const acquaintanceOf = ({ account, character }: Pick<Player, "account" | "character">): Acquaintance => ({
	id: account.id,
	charId: character.id,
	name: character.name,
});

/**
 * The list is made on first use and stored on the character, so callers may push to the result and
 * have it kept.
 */
const friendsOf = (character: Character): Acquaintance[] => (character.friends ??= []);
const isFriend = (character: Character, { id }: Pick<Character, "id">): boolean =>
	friendsOf(character).some(({ charId }) => charId === id);

/** Neighbours forget it when they go, but the other doesn't. */
const areFriends = (one: Character, other: Character): boolean => isFriend(one, other) || isFriend(other, one);

const [NOW_FRIENDS, REFUSED, OWN_FULL, THEIRS_FULL, IMPOSSIBLE] = [0, 1, 2, 3, 4];

function answer(player: Player, other: Acquaintance, result: number): void {
	player.tell("friendAnswer", { result, accountId: other.id, charId: other.charId, name: other.name });
}

/**
 * Nothing is checked here: neither the limit nor whether the two are friends already. Callers must
 * have settled both, because each side gets a new entry without a look at the old ones.
 */
function befriend(world: World, one: Player, other: Player): void {
	for (const [player, friend] of [
		[one, other],
		[other, one],
	] as const) {
		friendsOf(player.character).push(acquaintanceOf(friend));
		answer(player, acquaintanceOf(friend), NOW_FRIENDS);
	}
	world.setting.keep();
}

const isFull = ({ character }: Player): boolean => friendsOf(character).length >= HV_TCP_DATA.limits.friends;

/** Whoever asks somebody who has asked them says yes. */
function ask(world: World, player: Player, name: string): void {
	// Somebody unknown and somebody who isn't playing end alike, without a player. The refusal
	// still needs numbers, so it carries zeros and the name as it was typed.
	const other = world.someone(name)?.player;
	const whom = other ? acquaintanceOf(other) : { id: 0, charId: 0, name };
	if (!other || other === player || areFriends(player.character, other.character)) answer(player, whom, IMPOSSIBLE);
	else if (isFull(player)) answer(player, whom, OWN_FULL);
	else if (isFull(other)) answer(player, whom, THEIRS_FULL);
	else if (player.friendRequest === other) reply(world, player, other, true);
	else {
		// Whoever asks once more hasn't been refused.
		if (other.friendRequest !== player) refuse(other);
		// A wish lies with the one who was asked. When A asks B, B.friendRequest is A; if B then
		// asks A, the branch above finds A there and makes them friends without another question.
		// There is room for one wish, which is why an older one from somebody else is refused
		// first.
		other.friendRequest = player;
		const { id: accountId, charId, name: from } = acquaintanceOf(player);
		other.tell("friendRequest", { accountId, charId, name: from });
	}
}

/** The wish that a player hasn't answered comes to nothing. */
function refuse(player: Player): void {
	// The wish is taken away before its sender is told, so it can be answered once at most.
	const { friendRequest: from } = player;
	player.friendRequest = undefined;
	if (from) answer(from, acquaintanceOf(player), REFUSED);
}

function reply(world: World, player: Player, from: Player, accepts: boolean): void {
	// An answer counts only for the wish that is still open; one that was replaced or withdrawn
	// changes nothing.
	if (player.friendRequest !== from) return;
	// Either list may have filled up since the question was asked, so both are measured again. A
	// yes that no longer fits reaches the asker as a refusal.
	if (!accepts || isFull(player) || isFull(from)) refuse(player);
	else {
		player.friendRequest = undefined;
		befriend(world, from, player);
	}
}

/**
 * Takes one entry out of one list, and does nothing if the character or the entry isn't found.
 * That lets a friendship known to one side alone be ended by the same two calls. An absent owner
 * loses the entry without being told.
 */
function strike(world: World, whose: number, charId: number): void {
	const { character, player } = world.someone(whose) ?? {};
	const gone = character?.friends?.find((friend) => friend.charId === charId);
	if (!gone) return;
	// A new array replaces the old one instead of a splice, because `forgets` walks this very list
	// while entries are struck from it. Removing them in place would make that loop skip every
	// second friend.
	character!.friends = character!.friends!.filter((friend) => friend !== gone);
	player?.tell("friendRemoved", { accountId: gone.id, charId });
}

/** Friendship ends for both. */
function part(world: World, one: number, other: number): void {
	strike(world, one, other);
	strike(world, other, one);
	world.setting.keep();
}

/** To everybody whose friend it is. */
function tellState(world: World, { id, character }: Player, offline: number): void {
	// What counts is the list of the one who is told, not that of the one who comes or goes.
	for (const player of world.players.values())
		if (isFriend(player.character, character)) player.tell("ZC_FRIENDS_STATE", { AID: id, CID: character.id, offline });
}

function tellFriends(world: World, player: Player): void {
	const friends = friendsOf(player.character);
	player.tell("ZC_FRIENDS_LIST", { friends: friends.map(({ id: AID, charId: CID, name }) => ({ AID, CID, name })) });
	for (const { id: AID, charId: CID } of friends)
		if (world.someone(CID)?.player) player.tell("ZC_FRIENDS_STATE", { AID, CID, offline: 0 });
}

const unheardBy = (character: Character) => (character.unheard ??= { names: [] });

const tellUnheard = (player: Player): void =>
	player.tell("ZC_WHISPER_LIST", { names: unheardBy(player.character).names.map((name) => ({ name })) });

/** The other one is to let them in again. */
const BLOCK = 0;
const [CHANGED, SAME, FULL] = [0, 1, 2];

/**
 * Type 0 adds a name and any other type removes it. With Ana and Budi on the list, blocking Ana
 * finds her known and yields SAME; letting her in leaves Budi alone and yields CHANGED. A blank
 * name is SAME either way.
 */
function changeName(player: Player, name: string, type: number): number {
	const unheard = unheardBy(player.character);
	const others = unheard.names.filter((one) => !sameName(one, name));
	const isKnown = others.length < unheard.names.length;
	if (!name.trim() || isKnown === (type === BLOCK)) return SAME;
	// The name is known to be new here, so `others` is the whole list and its length can be held
	// against the limit.
	if (type === BLOCK && others.length >= HV_TCP_DATA.limits.ignored) return FULL;
	unheard.names = type === BLOCK ? [...others, name] : others;
	return CHANGED;
}

/** Whoever lets everybody in who is let in already forgets the names, too. */
function changeAll(player: Player, type: number): void {
	// Letting everybody in takes two steps if both kinds of block are set: the first call lifts
	// the general one and keeps the names, the second empties the names.
	const unheard = unheardBy(player.character);
	if (type === BLOCK) unheard.everybody = true;
	else if (unheard.everybody) delete unheard.everybody;
	else unheard.names = [];
}

const [DELIVERED, NOT_THERE, UNHEARD, HEARS_NOBODY] = [0, 1, 2, 3];

/**
 * Undefined means that the text was empty or not valid, and the sender then gets no answer at all.
 * Every other outcome is a number for the acknowledgement.
 */
function whisper(world: World, player: Player, name: string, given: string): number | undefined {
	const { value: text, valid } = checkMessage(given);
	if (!text || !valid) return undefined;
	const to = world.someone(name)?.player;
	if (!to) return NOT_THERE;
	const { names, everybody } = unheardBy(to.character);
	// The general block comes before the names, so a sender who is also on the list gets
	// HEARS_NOBODY.
	if (everybody) return HEARS_NOBODY;
	const { id: senderGID, name: sender } = player.character;
	if (names.some((one) => sameName(one, sender))) return UNHEARD;
	to.tell("ZC_WHISPER", { sender, senderGID, isAdmin: 0, text });
	return DELIVERED;
}

export const friends: Feature = {
	answers: {
		FriendsListAdd: (world, player, { name }) => ask(world, player, name),
		FriendsListReply(world, player, { charId, accept }) {
			// The number in the answer must be that of the open wish. A yes that comes too late is
			// told it is impossible, unless the two are friends by now; a late no needs no answer.
			const from = player.friendRequest;
			const gone = world.someone(charId);
			if (from && from.character.id === charId) reply(world, player, from, Boolean(accept));
			else if (accept && gone && !areFriends(player.character, gone.character))
				answer(player, acquaintanceOf(gone), IMPOSSIBLE);
		},
		FriendsListRemove: (world, player, { charId }) => part(world, player.character.id, charId),
		WisMessage(world, player, { name, text }) {
			const result = whisper(world, player, name, text);
			if (result !== undefined) player.tell("ZC_ACK_WHISPER", { CID: player.character.id, result });
		},
		PMIgnore(_, player, { name, type }) {
			player.tell("ZC_SETTING_WHISPER_PC", { type, result: changeName(player, name, type) });
		},
		PMIgnoreAll(_, player, { type }) {
			changeAll(player, type);
			player.tell("ZC_SETTING_WHISPER_STATE", { type, result: CHANGED });
		},
		PMIgnoreList: (_, player) => tellUnheard(player),
	},
	arrives(world, player) {
		tellFriends(world, player);
		// The friends are told on every arrival, the unheard names once for each Player object,
		// since the flag lives there and not on the character.
		if (player.knowsUnheard) return;
		player.knowsUnheard = true;
		tellUnheard(player);
		if (player.character.unheard?.everybody) player.tell("ZC_SETTING_WHISPER_STATE", { type: BLOCK, result: CHANGED });
	},
	begins: (world, player) => tellState(world, player, 0),
	ends(world, player) {
		tellState(world, player, 1);
		refuse(player);
		// Wishes that this player sent must go as well, or others would hold on to somebody who
		// has left and could still accept them.
		for (const other of world.players.values()) if (other.friendRequest === player) other.friendRequest = undefined;
	},
	forgets(world, character) {
		for (const { charId } of friendsOf(character)) part(world, character.id, charId);
	},
};
