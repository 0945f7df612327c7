// The practice world: who is where, who sees whom, and the beat by which everything goes on.

import type { Words } from "../../content/words/shapes";
import type { CellGrid } from "../../src/maps/collision-grid";
import type { ClientPacket, Values } from "../packets";
import {
	type Account,
	type Character,
	findCharacter,
	type Item,
	type People,
	type Shared,
	type Spot,
	sameName,
} from "../people";
import type { Chance } from "../rules/battle";
import { START } from "../rules/character";
import { breedNamed } from "../rules/creatures";
import { HAND, SHIELD } from "../rules/items";
import { live } from "./creatures";
import type { Deed } from "./deeds";
import { type Answer, features as allFeatures, type Feature, type Tool } from "./features";
import { type Mark, work } from "./fields";
import { clearFloor, layOut, noteFloor, STAYS } from "./floor";
import { type Cell, type Description, distance, type FloorItem, type Herd, Place } from "./place";
import { fade, tellStates } from "./states";
import { Creature, GONE, Person, Player, type Tell, type Unit } from "./units";
import { step } from "./walking";

export interface Setting {
	/** Everyone who has a character here, and what they keep together. */
	people: People;
	words: Words;
	maps: Record<string, Description>;
	ground(map: string, about: Description): CellGrid;
	clock(): number;
	/** The time of day, for what goes on while the server is off. */
	date(): number;
	chance: Chance;
	/** Something has changed about the people. What one turn changes is kept in one piece. */
	keep(): void;
	/** Hears what went wrong for one player or creature, and the game goes on for all others. Without it, it is thrown. */
	stumbles?(error: unknown): void;
}

/** Cells, in every direction. */
const SIGHT = 16;
/** Milliseconds in which whoever has come to a map can see where they are, and turn round. */
const LOOKS_ABOUT = 5000;
const FIRST_PERSON = 110_000_000;
const FIRST_CREATURE = 120_000_000;
const FIRST_ITEM = 130_000_000;
const FIRST_OTHER = 140_000_000;
/** Where everybody is, and how they are, is written at least so often. */
const ROLL_CALL = 10_000;
/** These are over as soon as they are done. After anything else that a client asks for, the world is written. */
const PASSING = new Set([
	"TickSend",
	"WalkToXY",
	"ActionRequest",
	"StopAttack",
	"GlobalMessage",
	"WisMessage",
	"PMIgnoreList",
	"Emotion",
]);
/** While it loads a map, a client can only keep the link awake, say when it is ready, and leave. */
const ALWAYS = new Set(["LoadEndAck", "TickSend", "Restart"]);

const joined = <Entry>(tables: readonly (Readonly<Record<string, Entry>> | undefined)[]): ReadonlyMap<string, Entry> =>
	new Map(tables.flatMap((table) => Object.entries(table ?? {})));

export class World {
	readonly players = new Map<number, Player>();
	private readonly places = new Map<string, Place>();
	private nextRollCall = 0;
	private waiting: { due: number; happens: () => void }[] = [];
	private people = FIRST_PERSON;
	private creatures = FIRST_CREATURE;
	private items = FIRST_ITEM;
	private others = FIRST_OTHER;

	/** By the client's packets; who is asked first stands first. */
	private readonly answers = new Map<string, Answer[]>();
	/** What features have said of their skills and tools. */
	readonly skills: ReadonlyMap<string, Deed>;
	readonly tools: ReadonlyMap<string, Tool>;

	/** What belongs to nobody alone. Whoever changes it calls `setting.keep`. */
	readonly shared: Shared;

	constructor(
		readonly setting: Setting,
		readonly features: readonly Feature[] = allFeatures,
	) {
		for (const feature of features)
			for (const [name, answer] of Object.entries(feature.answers ?? {}))
				this.answers.set(name, [answer, ...(this.answers.get(name) ?? [])]);
		this.skills = joined(features.map(({ skills }) => skills));
		this.tools = joined(features.map(({ tools }) => tools));
		const shared = (setting.people.shared ??= {}) as Record<string, unknown>;
		for (const { keeps = {} } of features)
			for (const [name, keep] of Object.entries(keeps as Record<string, (kept: unknown) => unknown>))
				shared[name] = keep(shared[name]);
		this.shared = shared as unknown as Shared;
	}

	get now(): number {
		return this.setting.clock();
	}

	/** For what outlives the server: nothing else ever has this number. */
	newNumber(): number {
		const { people } = this.setting;
		people.lastNumber = (people.lastNumber ?? 0) + 1;
		return people.lastNumber;
	}

	/**
	 * Anybody by the character's number or name, whether they play now or not. Neighbours are in no file; they are known
	 * while they are there.
	 */
	someone(who: number | string): { account: Account; character: Character; player?: Player } | undefined {
		for (const player of this.players.values()) {
			const { account, character } = player;
			if (typeof who === "number" ? character.id === who : sameName(character.name, who))
				return { account, character, player };
		}
		return findCharacter(this.setting.people, who);
	}

	/** A client asks for something. Whoever has left is not heard any more, and what no feature knows is left undone. */
	answer(player: Player, { name, values, id }: Omit<ClientPacket, "id"> & Partial<ClientPacket>): void {
		if (this.players.get(player.id) !== player) return;
		if (name !== "TickSend") player.lastDeed = this.now;
		if (!player.present && !ALWAYS.has(name)) return;
		const isHeard = this.answers.get(name)?.some((answer) => answer(this, player, values, id) !== false);
		if (isHeard && !PASSING.has(name)) this.setting.keep();
	}

	/** Whatever goes wrong in it, the others still have their turn. */
	private apart(work: () => void): void {
		try {
			work();
		} catch (error) {
			if (!this.setting.stumbles) throw error;
			this.setting.stumbles(error);
		}
	}

	isHeldUp(player: Player): boolean {
		return this.features.some(({ holds }) => holds?.(player));
	}
	/** A character is deleted. */
	forget(character: Character): void {
		for (const { forgets } of this.features) forgets?.(this, character);
	}

	/** A map comes to life with its first visitor. */
	place(map: string): Place | undefined {
		const held = this.places.get(map);
		if (held || !Object.hasOwn(this.setting.maps, map)) return held;
		const about = this.setting.maps[map]!;
		const place = new Place(map, about, this.setting.ground(map, about));
		this.places.set(map, place);
		for (const person of about.people) this.add(new Person(this.people++, place, person));
		for (const herd of about.herds) for (let one = 0; one < herd.count; one++) this.spawn(place, herd);
		layOut(this, place);
		return place;
	}

	/** For whatever comes onto a map and has no number yet, like a cell of what a skill leaves on the ground. */
	newId(): number {
		return this.others++;
	}

	spawn(place: Place, herd: Herd): void {
		const breed = breedNamed.get(herd.creature);
		if (!breed) return;
		const { width, height } = place.about;
		const [middleX, middleY] = herd.at ?? [width / 2, height / 2];
		const stray = (middle: number, size: number): number => {
			const away = (this.setting.chance() * 2 - 1) * (herd.stray ?? size / 2);
			return Math.min(size - 2, Math.max(1, Math.round(middle + away)));
		};
		const somewhere = (): Cell => ({ x: stray(middleX, width), y: stray(middleY, height) });
		let cell = somewhere();
		// Of those who fall into the sea nobody may be washed up where players arrive.
		for (let tries = 0; tries < 30 && !place.ground.isCellWalkable(cell.x, cell.y); tries++) cell = somewhere();
		this.add(new Creature(this.creatures++, place, place.standable(cell), breed, herd));
	}

	add(unit: Unit): void {
		unit.place.units.set(unit.id, unit);
	}

	/** Takes a unit off its map. Whoever saw it sees it go, or fall. */
	remove(unit: Unit, reason = GONE): void {
		unit.place.units.delete(unit.id);
		for (const watcher of this.watchers(unit)) {
			this.lose(watcher, unit, reason);
		}
	}

	private lose(watcher: Player, unit: Unit, reason: number): void {
		watcher.seen.delete(unit.id);
		watcher.tell("vanish", { id: unit.id, reason });
		for (const { lost } of this.features) lost?.(watcher, unit);
	}

	*watchers({ id, place }: { id: number; place: Place }): Generator<Player> {
		for (const player of this.players.values())
			if (player.present && player.place === place && player.seen.has(id)) yield player;
	}

	/** To everyone who sees the unit, and to the unit itself if it is a player. */
	show(unit: Unit, name: string, values: Values): void {
		if (unit instanceof Player) unit.tell(name, values);
		for (const watcher of this.watchers(unit)) watcher.tell(name, values);
	}

	drop(place: Place, cell: Cell, item: Item, stays = STAYS): FloorItem {
		const at = place.standable(cell);
		const thing: FloorItem = { ...at, id: this.items++, item, until: this.now + stays };
		place.items.set(thing.id, thing);
		noteFloor(this, place, at, item, stays);
		for (const player of this.players.values())
			if (player.present && player.place === place && distance(player, thing) <= SIGHT) {
				player.seen.add(thing.id);
				const { x: xPos, y: yPos } = thing;
				player.tell("dropped", { ITAID: thing.id, ITID: item.id, xPos, yPos, count: item.amount });
			}
		return thing;
	}

	sweep(place: Place, thing: FloorItem): void {
		place.items.delete(thing.id);
		clearFloor(this, thing.item);
		for (const watcher of this.watchers({ id: thing.id, place })) {
			watcher.seen.delete(thing.id);
			watcher.tell("floorItemGone", { id: thing.id });
		}
	}

	/** A character comes from the gateway. It stands on its map once the client has loaded it. */
	enter(account: Account, character: Character, tell: Tell, hangUp: () => void): Player {
		const place = this.place(character.map) ?? this.place(START.map)!;
		if (place.map !== character.map) Object.assign(character, START);
		if (character.hp <= 0) character.hp = 1;
		const player = new Player(place, account, character, tell, hangUp);
		Object.assign(player, this.roomFor(player, place, player));
		this.players.set(player.id, player);
		player.lastDeed = this.now;
		for (const { begins } of this.features) begins?.(this, player);
		const { x, y, facing: dir } = player;
		tell("ZC_ACCEPT_ENTER", { posDir: { x, y, dir }, sex: character.sex === "F" ? 0 : 1 });
		return player;
	}

	/** The client has loaded the map. */
	arrive(player: Player): void {
		if (player.present) return;
		player.present = true;
		player.spared = this.now + LOOKS_ABOUT;
		this.add(player);
		for (const { arrives } of this.features) this.apart(() => arrives?.(this, player));
		this.look(player);
	}

	private noteSpot({ character, place, x, y }: Player): void {
		Object.assign(character, { map: place.map, x, y });
		this.setting.keep();
	}

	private vacate(player: Player): void {
		// Who never arrived has not been moved by this world either.
		if (player.present) {
			for (const { leaves } of this.features) this.apart(() => leaves?.(this, player));
			this.remove(player);
			this.noteSpot(player);
		}
		player.present = false;
		player.seen.clear();
		this.setting.keep();
	}

	leave(player: Player): void {
		if (this.players.get(player.id) !== player) return;
		this.vacate(player);
		this.players.delete(player.id);
		for (const { ends } of this.features) this.apart(() => ends?.(this, player));
	}

	/** That cell, or one beside it where somebody stands already, or comes to stand once their client is there. */
	private roomFor(player: Player, place: Place, cell: Cell): Cell {
		// Creatures come and go; nobody makes way for them.
		const people = [...place.units.values()].filter((unit) => unit !== player && !(unit instanceof Creature));
		const coming = [...this.players.values()].filter((one) => one !== player && one.place === place);
		return place.roomAt(cell, [...people, ...coming]);
	}

	/** To where others come out, too, as behind a gate or where one wakes: whoever is there already is stood beside. */
	sendBeside(player: Player, { map, x, y }: Spot): boolean {
		const place = this.place(map);
		return place !== undefined && this.send(player, { map, ...this.roomFor(player, place, { x, y }) });
	}

	/** Takes the player to another place, on this map or on another. */
	send(player: Player, { map, x, y }: Spot): boolean {
		const place = this.place(map);
		if (!place) return false;
		this.vacate(player);
		player.place = place;
		Object.assign(player, place.standable({ x, y }));
		player.sitting = false;
		Object.assign(player.character, { map, x: player.x, y: player.y });
		player.tell("warp", { map: `${map}.gat`, x: player.x, y: player.y });
		return true;
	}

	later(milliseconds: number, happens: () => void): void {
		this.waiting.push({ due: this.now + milliseconds, happens });
	}

	/** One beat. Maps without players sleep. */
	tick(): void {
		const { now } = this;
		const due = this.waiting.filter((event) => event.due <= now);
		this.waiting = this.waiting.filter((event) => event.due > now);
		for (const { happens } of due) this.apart(happens);
		const awake = new Set([...this.players.values()].filter(({ present }) => present).map(({ place }) => place));
		for (const place of awake) {
			for (const unit of [...place.units.values()])
				this.apart(() => {
					step(this, unit, now);
					fade(this, unit, now);
					if (unit instanceof Creature) live(this, unit, now);
				});
			this.apart(() => work(this, place, now));
			for (const thing of [...place.items.values()]) if (thing.until <= now) this.sweep(place, thing);
		}
		const isRollCall = now >= this.nextRollCall;
		if (isRollCall) this.nextRollCall = now + ROLL_CALL;
		for (const player of [...this.players.values()]) {
			if (!player.present) continue;
			if (isRollCall) this.noteSpot(player);
			for (const { beat } of this.features) this.apart(() => beat?.(this, player, now));
			this.apart(() => this.look(player));
		}
	}

	/** Everything that one sees of someone who comes into sight. */
	private introduce(player: Player, unit: Unit): void {
		const [packet, values] = unit.figure();
		if (unit instanceof Creature) {
			player.unnamed.add(unit);
			player.tell(packet, { ...values, name: "" });
		} else player.tell(packet, values);
		if (unit instanceof Player) {
			const shield = unit.view(SHIELD);
			if (shield) player.tell("look", { id: unit.id, look: 2, value: unit.view(HAND), shield });
		}
		tellStates(player, unit, this.now);
		for (const { seen } of this.features) seen?.(player, unit);
	}

	private lookAt(player: Player, mark: Mark): void {
		const near = distance(mark, player) <= SIGHT;
		if (near === player.seen.has(mark.id)) return;
		const { id, owner, look: job, level, x: xPos, y: yPos } = mark;
		if (near) {
			player.seen.add(id);
			player.tell("skill_entryType", { AID: id, creatorAID: owner, xPos, yPos, job, level, isVisible: 1 });
		} else {
			player.seen.delete(id);
			player.tell("skillUnitGone", { id });
		}
	}

	/** Tells the client of what has come into sight and what has left it. */
	look(player: Player): void {
		const { place, seen, unnamed } = player;
		for (const { id, breed } of unnamed)
			if (seen.has(id)) player.tell("ZC_ACK_REQNAMEALL_NPC", { gid: id, name: breed.name });
		unnamed.clear();
		for (const unit of place.units.values()) {
			if (unit === player) continue;
			const near = distance(unit, player) <= SIGHT;
			if (near === seen.has(unit.id)) continue;
			if (near) {
				seen.add(unit.id);
				this.introduce(player, unit);
			} else {
				this.lose(player, unit, GONE);
			}
		}
		for (const { marks } of place.fields) for (const mark of marks) this.lookAt(player, mark);
		for (const thing of place.items.values()) {
			const near = distance(thing, player) <= SIGHT;
			if (near === seen.has(thing.id)) continue;
			const { id, item, x, y } = thing;
			if (near) {
				seen.add(id);
				player.tell("floorItem", {
					id,
					itemId: item.id,
					identified: Number(!item.unidentified),
					x,
					y,
					amount: item.amount,
				});
			} else {
				seen.delete(id);
				player.tell("floorItemGone", { id });
			}
		}
	}
}
