// How guilds grow and what they learn: plain numbers and names.

import type { Change } from "./battle";

export const TOP_GUILD_LEVEL = 50;

/** The practice world is for trying things out, so the first level comes with an afternoon's creatures. */
export const guildExpAt = (level: number): number => 300 * level ** 2;

export interface GuildSkill {
	/** The client knows guilds' skills by numbers from 10,000 on. */
	number: number;
	name: string;
	top: number;
	/** What its use does for everybody of the guild who stands near: for how long, and how long the master rests from it. */
	use?: {
		sp: number;
		rests: number;
		/** The client's number for the state, and what it changes. */
		state?: readonly [status: number, lasts: number, change: (level: number) => Change];
		/** A share of all HP. */
		heals?: (level: number) => number;
	};
}

const [GUILD_HASTE, GUILD_GUARD] = [236, 237];
const MINUTE = 60_000;

export const CHAIRS: GuildSkill = { number: 10_000, name: "More Chairs", top: 5 };

const SKILLS: readonly GuildSkill[] = [
	CHAIRS,
	{
		number: 10_010,
		name: "Guild Haste",
		top: 3,
		use: { sp: 10, rests: 2 * MINUTE, state: [GUILD_HASTE, MINUTE, (level) => ({ swift: 0.1 + 0.05 * level })] },
	},
	{
		number: 10_011,
		name: "Guild Guard",
		top: 3,
		use: { sp: 10, rests: 2 * MINUTE, state: [GUILD_GUARD, MINUTE, (level) => ({ gearDef: 5 * level })] },
	},
	{
		number: 10_012,
		name: "Soup for All",
		top: 3,
		use: { sp: 10, rests: MINUTE, heals: (level) => 0.2 * level },
	},
];
export const GUILD_SKILLS: ReadonlyMap<number, GuildSkill> = new Map(SKILLS.map((skill) => [skill.number, skill]));

/** How many have a place in a guild that knows so much of `CHAIRS`. */
export const placesFor = (chairs: number): number => 16 + 4 * chairs;
