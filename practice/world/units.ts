// Everyone who stands on a map, and how the client is told of them.

import type { Stat } from "../../src/data/character-record";
import type { Values } from "../packets";
import type { Account, Character, Item } from "../people";
import { BODY_STATES, type BodyState, HEALTH_BITS, type HealthBit, OPTION } from "../rules/ailments";
import { type Change, changed, type Fighter, playerFighter, statsWith, sumOf } from "../rules/battle";
import { classOf, companyOf, topHp, topSp } from "../rules/character";
import { type Breed, breedFighter } from "../rules/creatures";
import { giftsOf } from "../rules/gifts";
import { goodsNumbered, HAND, SHIELD } from "../rules/items";
import { knowledgeOf, ridingChange } from "../rules/knowledge";
import type { Cell, Herd, Place, Townsperson } from "./place";

/** Why a unit vanishes from sight. */
export const GONE = 0;
export const FELL = 1;

interface Walk {
	/** The cells still ahead. */
	way: Cell[];
	/** When the first of them is reached. */
	due: number;
}

/** Something that lasts: the client shows it by its number. */
export interface State {
	until: number;
	/** Milliseconds it was given for. */
	total: number;
	change: Change;
	values: readonly number[];
}

export abstract class Unit implements Cell {
	walk: Walk | undefined;
	facing = 0;
	/** Milliseconds from cell to cell, when nothing drives or hinders. */
	pace = 150;
	/** Passing states, by the client's number for each. */
	readonly states = new Map<number, State>();
	/** What holds it still, and until when. */
	held: { by: BodyState; until: number } | undefined;
	readonly health = new Map<HealthBit, number>();
	/** When poison takes the next bit. */
	nextAche = 0;
	/** What features add to its looks, by the fields of a figure's packet: a guild's emblem, say. */
	readonly signs: Values = {};

	constructor(
		readonly id: number,
		public place: Place,
		public x: number,
		public y: number,
	) {}

	protected abstract looks(): Values;

	get change(): Change {
		return sumOf([...this.states.values()].map(({ change }) => change));
	}
	get speed(): number {
		return Math.round(this.pace / Math.max(0.3, 1 + (this.change.swift ?? 0)));
	}
	/** What is worn, ridden, pulled or hidden behind, as the client's bits. */
	get options(): number {
		return 0;
	}
	get condition(): { bodyState: number; healthState: number; effectState: number } {
		const bits = [...this.health.keys()].reduce((sum, ailment) => sum | HEALTH_BITS[ailment], 0);
		return { bodyState: this.held ? BODY_STATES[this.held.by] : 0, healthState: bits, effectState: this.options };
	}

	/** The packet that puts the unit before someone's eyes. */
	figure(): [name: string, values: Values] {
		const values = { AID: this.id, speed: this.speed, ...this.condition, ...this.looks(), ...this.signs };
		const goal = this.walk?.way.at(-1);
		if (goal) return ["unit_walkingType", { ...values, MoveData: { x: this.x, y: this.y, toX: goal.x, toY: goal.y } }];
		return ["idle_unitType", { ...values, PosDir: { x: this.x, y: this.y, dir: this.facing } }];
	}
}

/** The client's kinds of townsfolk: who serves, and who is there for what goes on. */
const [PERSON, EVENT_PERSON] = [1, 6];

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
		return { objecttype: role === "talk" ? EVENT_PERSON : PERSON, job: look ?? LOOKS[role], name };
	}
}

export class Creature extends Unit {
	hp: number;
	/** Whom it is after. */
	foe: Player | Ally | undefined;
	/** When it does the next thing. */
	next = 0;
	/** How much of it each player took. */
	readonly wounds = new Map<Player, number>();
	/** It has nothing left to steal. */
	robbed = false;

	constructor(
		id: number,
		place: Place,
		{ x, y }: Cell,
		readonly breed: Breed,
		readonly herd: Herd,
	) {
		super(id, place, x, y);
		this.hp = breed.hp;
		this.pace = breed.speed;
	}
	get fighter(): Fighter {
		return changed(breedFighter(this.breed), this.change);
	}
	protected looks(): Values {
		const { class: job, name, hp: maxHP } = this.breed;
		return { objecttype: 5, job, name, HP: this.hp, maxHP };
	}
}

/** Fights beside a player, and can fall like one. */
export abstract class Ally extends Unit {
	/** False once it has left the map. */
	present = true;
	readonly hiding = false;
	abstract readonly fallen: boolean;
	protected abstract readonly strength: Fighter;
	get fighter(): Fighter {
		return changed(this.strength, this.change);
	}
	abstract suffers(damage: number): void;
}

export type Tell = (name: string, values?: Values) => void;

/** Somebody who plays. What a feature notes about them is declared where the feature is. */
export class Player extends Unit {
	/** False while the client loads a map; nobody sees the character then. */
	present = false;
	/** Until then no creature goes for them unprovoked. */
	spared = 0;
	sitting = false;
	/** When the player last asked for anything; clients that are left alone only keep the link awake. */
	lastDeed = 0;
	/** Units and floor items that the client knows of. */
	readonly seen = new Set<number>();
	/** Creatures that came into sight just now; what they are called is told a moment later. */
	readonly unnamed = new Set<Creature>();
	/** Nobody sees whoever hides, and takes whoever plays dead for dead. */
	hiding = false;
	/** A dress for an occasion, as the client's bits. */
	costume = 0;
	/** Until when a light circles, in which nobody hides. */
	light: { by: "sight" | "ruwach"; until: number } | undefined;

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
		return topHp(this.character) + (this.gifts.hp ?? 0);
	}
	get maxSp(): number {
		return topSp(this.character) + (this.gifts.sp ?? 0);
	}
	get weaponType(): string {
		return goodsNumbered.get(this.worn(HAND)?.id ?? 0)?.weaponType ?? "";
	}
	/** What gear and knowledge give for as long as one has them. */
	private get gifts(): Change {
		const { bag } = this.character;
		return sumOf([
			...bag.flatMap((item) => (item?.worn ? giftsOf(item) : [])),
			...knowledgeOf(this.character, this.weaponType),
		]);
	}
	override get change(): Change {
		const cursed = this.health.has("curse") ? { luk: -99, swift: -0.4 } : {};
		return sumOf([super.change, this.gifts, ridingChange(this.character), cursed]);
	}
	get stats(): Record<Stat, number> {
		return statsWith(this.character.stats, this.change);
	}
	get fighter(): Fighter {
		const { bag, baseLv } = this.character;
		// The left hand strikes half as hard.
		const share = ({ worn }: Item): number => (worn === SHIELD ? 0.5 : 1);
		const sum = (value: "atk" | "def"): number =>
			bag.reduce((total, item) => {
				const strength = item?.worn ? (goodsNumbered.get(item.id)?.[value] ?? 0) : 0;
				return total + (value === "atk" && strength ? Math.round(strength * share(item!)) : strength);
			}, 0);
		return changed(playerFighter(this.stats, baseLv, sum("atk"), sum("def")), this.change);
	}
	override get options(): number {
		const light = this.light ? OPTION[this.light.by] : 0;
		return light | (this.hiding ? OPTION.hidden : 0) | this.costume | companyOf(this.character);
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
			job: classOf(character),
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
