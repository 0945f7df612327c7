// Lets the neighbours live on the practice server: sees that they are there when somebody plays, tells them what happens
// about them, and has carried out what `manners.ts` decides; how that is done is told in `habits/`. Each is a player
// without a client. What the server sends them is what they notice, and what they want they ask for by the client's own
// packets.

import { sayingsFor } from "../../content/words/telling";
import type { Values } from "../packets";
import type { Account, Character, Item } from "../people";
import { newCharacter } from "../rules/character";
import { newNeeds } from "../rules/companions";
import { breedNamed } from "../rules/creatures";
import { born } from "../rules/homunculi";
import { AMMUNITION, goodsNamed } from "../rules/items";
import type { World } from "../world/living-world";
import { type Cell, distance, type Place } from "../world/place";
import { listenerOf } from "../world/quests";
import { Creature, type Player } from "../world/units";
import { stand, walkTo } from "../world/walking";
import { habits } from "./habits/all";
import { ARM } from "./habits/company";
import { HEAL } from "./habits/fights";
import { type Act, type Bond, type Happenings, react, stranger, whereabouts } from "./manners";
import { NEIGHBOURS, type Neighbour } from "./neighbours";

declare module "../people" {
	interface Character {
		/** What the neighbours remember, by their names. */
		bonds?: Record<string, Bond>;
	}
}

/** Those of other players lie above these. */
const FIRST_ACCOUNT = 1_900_000;
const FIRST_CHARACTER = 140_000;

/** Milliseconds from look to look. */
const LOOK = 1000;
/** Cells: who comes by. */
const NEAR = 4;
/** Whoever comes along with somebody has heard what was said to them. */
const SAID = 10_000;
/** The longest way walked at once. What lies further is reached on a wing, as by other players. */
const WALK = 14;
/** How long they stay with whoever wanted something of them, before the day takes them on. */
const STAYS = 60_000;

const gearOf = ({ wears }: Neighbour): Item[] =>
	wears.map((name) => {
		const { id, type, location = 0 } = goodsNamed(name);
		return type === "ammo" ? { id, amount: 500, worn: AMMUNITION } : { id, amount: 1, worn: location };
	});

function characterOf(who: Neighbour, id: number, hour: number, now: number): Character {
	const { job, baseLv, jobLv, stall, helps, companion } = who;
	const [, map, x, y] = whereabouts(who, hour);
	const character = newCharacter(id, who);
	Object.assign(character, { job, baseLv, jobLv, map, x, y, home: { map, x, y }, bag: gearOf(who) });
	if (stall) character.cart = { type: stall.cart, holds: [] };
	character.skills.push(["nv_basic", 9]);
	if (helps === "heals") character.skills.push(["al_heal", HEAL.level]);
	if (companion && "creature" in companion) {
		const { creature, name, wears = "" } = companion;
		const dressed = wears && { wears: goodsNamed(wears).id };
		character.pet = {
			...newNeeds(now, 900),
			creature: breedNamed.get(creature)!.class,
			name,
			renamed: true,
			...dressed,
		};
	}
	if (companion && "homunculus" in companion)
		character.homunculus = { ...born(companion.homunculus, now), name: companion.name, renamed: true, level: 40 };
	return character;
}

/** `Habit.does` without the kinds of acts told apart. */
type Doings = Record<string, (home: Household, resident: Resident, guest: Player, act: Act) => void>;

/** What a habit has to know of one of them, it declares here. */
export class Resident {
	/** Whom they go along with. */
	with: Player | undefined;
	occupied = 0;
	/** Who stood near at the last look. */
	near: readonly Player[] = [];
	/** When they last turned to somebody who came by. */
	turned = Number.NEGATIVE_INFINITY;
	/** How often something has changed on the trading tables where they sat. */
	tables = 0;
	player!: Player;
	constructor(readonly who: Neighbour) {}
}

/**
 * Where one stands with somebody: a step behind, or else before them, for side by side each would hide the other's name;
 * and not in front of anybody else.
 */
function placeBeside(place: Place, { x, y }: Cell, away: number, others: readonly Cell[]): Cell {
	const cells = [1, -1].flatMap((up) => [away, -away].map((right) => place.standable({ x: x + right, y: y + up })));
	return cells.find((cell) => others.every((other) => distance(other, cell) > 1)) ?? cells[0]!;
}

export class Household {
	readonly residents: Resident[] = [];

	constructor(readonly world: World) {}

	private get hour(): number {
		return new Date(this.world.setting.date()).getHours();
	}
	/** Everybody who isn't a neighbour, also who is just loading a map. */
	get guests(): Player[] {
		return [...this.world.players.values()].filter((player) => !this.residents.some((one) => one.player === player));
	}
	/** By the account or the name, as packets tell of people. */
	guest(who: number | string): Player | undefined {
		return this.guests.find(({ id, character }) => id === who || character.name === who);
	}

	look(): void {
		const { world, guests } = this;
		// First of all: whatever goes wrong now, they look again.
		world.later(LOOK, () => this.look());
		if (guests.length && !this.residents.length)
			for (const [at, who] of NEIGHBOURS.entries()) this.bringIn(new Resident(who), at + 1);
		// Where nobody comes nobody waits, so that empty maps can sleep.
		if (!guests.length) for (const { player } of this.residents.splice(0)) world.leave(player);
		for (const resident of this.residents) this.live(resident, guests);
	}

	private bringIn(resident: Resident, number: number): void {
		const { world } = this;
		const { who } = resident;
		const character = characterOf(who, FIRST_CHARACTER + number, this.hour, world.setting.date());
		const account: Account = {
			id: FIRST_ACCOUNT + number,
			name: who.name,
			email: "",
			password: { salt: "", hash: "" },
			slots: [character],
			storage: [],
		};
		const notice = (name: string, values: Values = {}): void => {
			for (const { senses } of habits) senses?.[name]?.(this, resident, values);
		};
		resident.player = world.enter(account, character, notice, () => {});
		this.residents.push(resident);
		Object.assign(character, { hp: resident.player.maxHp, sp: resident.player.maxSp });
		world.arrive(resident.player);
	}

	private live(resident: Resident, guests: readonly Player[]): void {
		const { world } = this;
		const { who, player } = resident;
		if (player.fallen) {
			this.ask(resident, "Restart", { type: 0 });
			world.arrive(player);
		}
		if (!guests.includes(resident.with!)) resident.with = undefined;
		const [, map, x, y] = whereabouts(who, this.hour);
		if (resident.with) {
			if (resident.with.present) this.approach(resident, resident.with.place.map, resident.with, ARM);
		} else if (world.now >= resident.occupied && this.approach(resident, map, { x, y }))
			for (const { settles } of habits) settles?.(this, resident);
		const near = guests.filter(
			(guest) => guest.present && guest.place === player.place && distance(guest, player) <= NEAR,
		);
		const passer = near.find((one) => !resident.near.includes(one));
		if (passer && world.now - resident.turned >= SAID) {
			resident.turned = world.now;
			this.happen(resident, passer, "passed", { sayings: sayingsFor(who, listenerOf(world, passer)) });
		}
		resident.near = near;
		for (const { lives } of habits) lives?.(this, resident);
	}

	/** They leave what they have settled down to. */
	rise(resident: Resident): void {
		for (const { rises } of habits) rises?.(this, resident);
	}

	/** True when they are there; else they are on the way. */
	approach(resident: Resident, map: string, cell: Cell, within = 0): boolean {
		const { world } = this;
		const { player } = resident;
		const place = world.place(map)!;
		const isHere = player.place === place;
		const spot = place.standable(cell);
		if (isHere && distance(player, spot) <= within) return true;
		// Nobody comes to stand where somebody else does, or is going.
		const own: readonly unknown[] = [player, player.pet, player.homunculus];
		const others = [...place.units.values(), ...world.players.values()]
			.filter((one) => one.place === place && !(one instanceof Creature) && !own.includes(one))
			.map((one) => one.walk?.way.at(-1) ?? one);
		const goal = place.roomAt(within ? placeBeside(place, spot, within, others) : spot, others);
		if (isHere && distance(player, goal) === 0) return true;
		if (player.walk || player.casting) return false;
		if (player.sitting) stand(world, player);
		this.rise(resident);
		const walks = isHere && distance(player, goal) <= WALK && walkTo(world, player, goal);
		if (!walks && world.send(player, { map, ...goal })) world.arrive(player);
		return false;
	}

	/** Asks the server for something, as a client would. */
	ask({ player }: Resident, name: string, values: object = {}): void {
		this.world.answer(player, { name, values });
	}

	/** Something happens to a neighbour that has to do with a guest, and they do about it what they like. */
	happen<What extends keyof Happenings>(resident: Resident, guest: Player, what: What, event: Happenings[What]): void {
		const { world, hour } = this;
		const { who } = resident;
		const bonds = (guest.character.bonds ??= {});
		const surroundings = { now: world.setting.date(), hour, chance: world.setting.chance, worth: goodsNamed };
		const { bond, deeds } = react(who, bonds[who.name] ?? stranger(), what, event, surroundings);
		bonds[who.name] = bond;
		if (what !== "passed") resident.occupied = world.now + STAYS;
		if (deeds.length) world.setting.keep();
		// What they wanted to do about a trade is void once something has changed there.
		if (what === "table") resident.tables += 1;
		const { tables } = resident;
		for (const { after, ...act } of deeds)
			world.later(after, () => {
				const isVoid = what === "table" && tables !== resident.tables;
				if (this.residents.includes(resident) && !resident.player.fallen && !isVoid) this.perform(resident, guest, act);
			});
	}

	/** What no habit knows is left undone. */
	private perform(resident: Resident, guest: Player, act: Act): void {
		for (const { says, matters, does } of habits)
			if (act.does === "say") {
				const text = act.text.replace("{place}", resident.player.place.about.name);
				says?.[act.channel]?.(this, resident, guest, text);
			} else if ("matter" in act) matters?.[act.matter]?.[act.does]?.(this, resident, guest);
			else (does as Doings | undefined)?.[act.does]?.(this, resident, guest, act);
	}
}

/** From now on somebody is there for whoever plays alone. */
export const moveIn = (world: World): void => new Household(world).look();
