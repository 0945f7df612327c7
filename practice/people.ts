// Everyone who plays on the practice server: accounts, their characters and what these own. One file keeps them.

import { type KeptFile, keptFile, type Told } from "../host/kept-file";
import type { Stat } from "../src/data/character-record";

export interface Item {
	id: number;
	amount: number;
	/** The places on the body where it is worn, as the map protocol's bits; 0 in the bag. */
	worn: number;
	refine?: number;
	cards?: number[];
	/** Nobody has told yet what it is; it can't be worn before. */
	unidentified?: true;
	/** Broken: it can't be worn until a smith has mended it. */
	damaged?: true;
}

export interface Spot {
	map: string;
	x: number;
	y: number;
}

/** What only one feature has to do with, that feature declares. Older files have nothing of it, so it is optional. */
export interface Character extends Spot {
	id: number;
	name: string;
	sex: "M" | "F";
	hairStyle: number;
	hairColor: number;
	job: number;
	stats: Record<Stat, number>;
	baseLv: number;
	jobLv: number;
	baseExp: number;
	jobExp: number;
	statusPoints: number;
	skillPoints: number;
	hp: number;
	sp: number;
	zeny: number;
	/** Where the character wakes after a defeat. */
	home: Spot;
	/** The places of the bag keep their numbers for as long as something lies in them. */
	bag: (Item | null)[];
	/** Skill key to learned level. */
	skills: [key: string, level: number][];
	/** In the saddle. */
	mount?: true;
	/** Adopted. Whatever they become, they stay small. */
	baby?: true;
	cart?: Cart;
}

interface Cart {
	/** Its looks, from 1 to 5. */
	type: number;
	holds: (Item | null)[];
}

export interface Account {
	id: number;
	name: string;
	email: string;
	/** Only what a password turns into is kept, never the password. */
	password: { salt: string; hash: string };
	slots: (Character | null)[];
	storage: (Item | null)[];
}

interface Session {
	/** What the token turns into, so that the file opens no session. */
	hash: string;
	account: number;
	used: number;
}

/** What belongs to no single character, like parties, guilds and letters. The feature that keeps it declares it here. */
// biome-ignore lint/suspicious/noEmptyInterface: it is filled where features are.
export interface Shared {}

export interface People {
	version: 1;
	lastAccount: number;
	lastCharacter: number;
	accounts: Account[];
	sessions: Session[];
	/** Older files have nothing of it, or less. What no feature knows is left as it is. */
	shared?: Partial<Shared>;
	/** The last number that `World.newNumber` gave. */
	lastNumber?: number;
}

export const SLOTS = 3;

/** Account numbers also name units on a map, so they lie apart from those of creatures. */
const FIRST_ACCOUNT = 2_000_000;
const FIRST_CHARACTER = 150_000;

export const nobody = (): People => ({
	version: 1,
	lastAccount: FIRST_ACCOUNT,
	lastCharacter: FIRST_CHARACTER,
	accounts: [],
	sessions: [],
});

/** What another version has written would be lost with the first change. */
function arePeople(held: unknown): held is People {
	const { version, accounts, sessions } = (held ?? {}) as Partial<People>;
	return version === 1 && Array.isArray(accounts) && Array.isArray(sessions);
}

export const openPeople = (path: string, told?: Told): KeptFile<People> => keptFile(path, nobody, told, arePeople);

export const sameName = (one: string, other: string): boolean => one.toLowerCase() === other.toLowerCase();

export const accountNamed = (people: People, name: string): Account | undefined =>
	people.accounts.find((account) => sameName(account.name, name));

export const accountWithEmail = (people: People, email: string): Account | undefined =>
	people.accounts.find((account) => sameName(account.email, email));

/** A character by number or by name, and whose it is. */
export function findCharacter(
	people: People,
	who: number | string,
): { account: Account; character: Character } | undefined {
	const isMeant = ({ id, name }: Character): boolean => (typeof who === "number" ? id === who : sameName(name, who));
	for (const account of people.accounts)
		for (const character of account.slots) if (character && isMeant(character)) return { account, character };
	return undefined;
}
