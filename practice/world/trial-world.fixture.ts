// A small world for tests: its clock stands until it is told to go on, and whoever plays there keeps what they were told.

import type { Values } from "../packets";
import { serverPacket } from "../packets";
import { type Account, type Character, nobody } from "../people";
import { newCharacter } from "../rules/character";
import { breedNamed } from "../rules/creatures";
import { SKILLS } from "../rules/skills";
import { type Feature, features } from "./features";
import { type Setting, World } from "./living-world";
import { type Cell, openField } from "./place";
import { Creature, type Player } from "./units";

const MAP = "prt_fild08";
const BEAT = 50;
const SIDE = 60;

export interface Told {
	name: string;
	values: Values;
}

export interface Trial {
	player: Player;
	told: Told[];
	/** What the client of that name says. */
	asks(name: string, values?: object): void;
	heard(name: string): Values[];
}

const NOBODY = { name: "", email: "", password: { salt: "", hash: "" } };

export class TrialWorld {
	now = 1000;
	/** What every throw of the dice comes to. */
	chance = 0.5;
	private last = 2_000_000;
	readonly world: World;

	/** More features than the usual ones can be tried. */
	constructor(
		readonly people = nobody(),
		...more: Feature[]
	) {
		this.world = new World(this.setting(), [...features, ...more]);
	}

	private setting(): Setting {
		return {
			people: this.people,
			words: { voices: {}, wares: {}, quests: [], skills: {}, relief: {} },
			maps: {
				[MAP]: { name: "Padang", width: SIDE, height: SIDE, arrival: [30, 30], warps: [], herds: [], people: [] },
				dovezave: { name: "Kota", width: SIDE, height: SIDE, arrival: [9, 9], warps: [], herds: [], people: [] },
			},
			ground: (_, { width, height }) => openField(width, height),
			clock: () => this.now,
			date: () => this.now,
			chance: () => this.chance,
			keep: () => {},
		};
	}

	/** Someone of level 60 who knows everything that the job can teach; `hears` gets each packet as it is sent. */
	join(
		job: number,
		at: Cell = { x: 30, y: 30 },
		more: Partial<Character> = {},
		hears?: (packet: Uint8Array) => void,
	): Trial {
		const id = ++this.last;
		const stats = { str: 40, agi: 30, vit: 30, int: 50, dex: 40, luk: 10 };
		const wish = { name: `trial_${id}`, sex: "M", hairStyle: 1, hairColor: 0, stats } as const;
		const skills = SKILLS.map(({ key, top }): [string, number] => [key, top]);
		const character = { ...newCharacter(id, wish), ...at, map: MAP, job, baseLv: 60, skills, zeny: 100_000, ...more };
		const account: Account = { ...NOBODY, id, slots: [character], storage: [] };
		this.people.accounts.push(account);
		const told: Told[] = [];
		const tell = (name: string, values: Values = {}): void => {
			// Whatever the wire wouldn't carry is a fault of the world.
			const packet = serverPacket(name, values);
			told.push({ name, values });
			hears?.(packet);
		};
		const player = this.world.enter(account, character, tell, () => {});
		Object.assign(character, { hp: player.maxHp, sp: player.maxSp });
		this.world.arrive(player);
		return {
			player,
			told,
			asks: (name, values = {}) => this.world.answer(player, { name, values: values as never }),
			heard: (name) => told.filter((one) => one.name === name).map(({ values }) => values),
		};
	}

	creature(name: string, { x, y }: Cell, more: Partial<Creature> = {}): Creature {
		const place = this.world.place(MAP)!;
		const creature = new Creature(3_000_000 + place.units.size, place, { x, y }, breedNamed.get(name)!, {
			creature: name,
			count: 1,
		});
		this.world.add(Object.assign(creature, { next: Number.POSITIVE_INFINITY }, more));
		return creature;
	}

	pass(milliseconds: number): void {
		for (const end = this.now + milliseconds; this.now < end; ) {
			this.now += BEAT;
			this.world.tick();
		}
	}
}
