// Everyone who stands on a map, and how the client is told of them.

import type { Stat } from "../../src/data/character-record";
import type { Values } from "../packets";
import type { Account, Character, Item } from "../people";
import { type Fighter, playerFighter } from "../rules/battle";
import { topHp, topSp } from "../rules/character";
import { type Breed, breedFighter } from "../rules/creatures";
import { goodsNumbered, HAND, SHIELD } from "../rules/items";
import type { OpenChoice } from "./choices";
import type { Cell, Herd, Place, Townsperson } from "./place";
import type { Conversation } from "./talk";

/** Why a unit vanishes from sight. */
export const GONE = 0;
export const FELL = 1;

export interface Walk {
	/** The cells still ahead. */
	way: Cell[];
	/** When the first of them is reached. */
	due: number;
}

export abstract class Unit implements Cell {
	walk: Walk | undefined;
	facing = 0;
	/** Milliseconds from cell to cell. */
	speed = 150;

	constructor(
		readonly id: number,
		public place: Place,
		public x: number,
		public y: number,
	) {}

	protected abstract looks(): Values;

	/** The packet that puts the unit before someone's eyes. */
	figure(): [name: string, values: Values] {
		const values = { AID: this.id, speed: this.speed, ...this.looks() };
		const goal = this.walk?.way.at(-1);
		if (goal) return ["unit_walkingType", { ...values, MoveData: { x: this.x, y: this.y, toX: goal.x, toY: goal.y } }];
		return ["idle_unitType", { ...values, PosDir: { x: this.x, y: this.y, dir: this.facing } }];
	}
}

/** The classes by which the client draws townsfolk. */
const LOOKS: Record<Townsperson["role"], number> = {
	storage: 112,
	shop: 83,
	guard: 105,
	guide: 120,
	healer: 79,
	talk: 90,
};

export class Person extends Unit {
	constructor(
		id: number,
		place: Place,
		readonly about: Townsperson,
	) {
		const { x, y } = place.standable({ x: about.at[0], y: about.at[1] });
		super(id, place, x, y);
		this.facing = about.facing ?? 0;
	}
	protected looks(): Values {
		const { look, role, name } = this.about;
		return { objecttype: 1, job: look ?? LOOKS[role], name };
	}
}

export class Creature extends Unit {
	hp: number;
	/** The player it is after. */
	foe: Player | undefined;
	/** When it does the next thing. */
	next = 0;

	constructor(
		id: number,
		place: Place,
		{ x, y }: Cell,
		readonly breed: Breed,
		readonly herd: Herd,
	) {
		super(id, place, x, y);
		this.hp = breed.hp;
		this.speed = breed.speed;
	}
	get fighter(): Fighter {
		return breedFighter(this.breed);
	}
	protected looks(): Values {
		const { class: job, name, hp: maxHP } = this.breed;
		return { objecttype: 5, job, name, HP: this.hp, maxHP };
	}
}

export interface Aim {
	target: number;
	/** One blow, or until one of the two falls. */
	lasting: boolean;
}

export interface Casting {
	skill: number;
	level: number;
	target: number;
	cell: Cell;
	until: number;
}

export type Tell = (name: string, values?: Values) => void;

export class Player extends Unit {
	/** False while the client loads a map; nobody sees the character then. */
	present = false;
	sitting = false;
	/** Units and floor items that the client knows of. */
	readonly seen = new Set<number>();
	aim: Aim | undefined;
	/** When the next blow, the next skill and the next bit of rest are due. */
	nextBlow = 0;
	nextSkill = 0;
	nextRest = 0;
	casting: Casting | undefined;
	/** Passing states, by the client's number for each. */
	readonly states = new Map<number, { until: number; stats: Partial<Record<Stat, number>> }>();
	talk: Conversation | undefined;
	/** How often each person has been talked to, so that they don't repeat themselves. */
	readonly talks = new Map<string, number>();
	/** The shop or the storage that is open. */
	shop: Person | undefined;
	storage = false;
	/** A spell that breaks out by itself between blows. */
	hindsight: { skill: number; until: number } | undefined;
	/** The list from which the player is to choose. */
	choice: OpenChoice | undefined;
	/** What the client's journal and its marks over people's heads say, and when to look whether it is still true. */
	readonly told = {
		quests: new Map<number, string>(),
		marks: new Map<number, { effect: number; color: number }>(),
		next: 0,
	};

	constructor(
		place: Place,
		readonly account: Account,
		readonly character: Character,
		readonly tell: Tell,
		/** Ends the player's link, after everything told so far. */
		readonly hangUp: () => void,
	) {
		const { x, y } = place.standable(character);
		super(account.id, place, x, y);
	}

	get fallen(): boolean {
		return this.character.hp <= 0;
	}
	get maxHp(): number {
		return topHp(this.character);
	}
	get maxSp(): number {
		return topSp(this.character);
	}
	get fighter(): Fighter {
		const { bag, stats, baseLv } = this.character;
		const gear = bag.flatMap((item) => (item?.worn ? [goodsNumbered.get(item.id)!] : []));
		const sum = (value: "atk" | "def"): number => gear.reduce((total, goods) => total + (goods[value] ?? 0), 0);
		const now = { ...stats };
		for (const state of this.states.values())
			for (const [stat, more] of Object.entries(state.stats)) now[stat as Stat] += more;
		return playerFighter(now, baseLv, sum("atk"), sum("def"));
	}
	worn(location: number): Item | undefined {
		return this.character.bag.find((item) => item && item.worn & location) ?? undefined;
	}
	/** How gear looks on the body: by a number of its own, or by the item's. */
	view(location: number): number {
		const item = this.worn(location);
		return item ? goodsNumbered.get(item.id)?.viewId || (location & (HAND | SHIELD) ? item.id : 0) : 0;
	}
	protected looks(): Values {
		const { character } = this;
		return {
			objecttype: 0,
			GID: character.id,
			job: character.job,
			name: character.name,
			sex: character.sex === "F" ? 0 : 1,
			head: character.hairStyle,
			headpalette: character.hairColor,
			weapon: this.view(HAND),
			accessory: this.view(1),
			accessory2: this.view(256),
			accessory3: this.view(512),
			HP: character.hp,
			maxHP: this.maxHp,
		};
	}
	override figure(): [name: string, values: Values] {
		const [name, values] = super.figure();
		return [name, name === "idle_unitType" ? { ...values, state: this.fallen ? 1 : this.sitting ? 2 : 0 } : values];
	}
}
