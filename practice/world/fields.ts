// What skills leave on the ground: walls, gates, healing light, mud and songs. Each field is told cell by cell.

import { valueAt } from "../../src/data/skill-timing";
import type { Spot } from "../people";
import { type Skill, skillKeyed } from "../rules/skills";
import { type Power, powers } from "../rules/spells";
import type { Feature } from "./features";
import type { World } from "./living-world";
import { type Cell, distance, type Place } from "./place";
import { creaturesWithin, heal, strikeBySkill } from "./skill-hits";
import { befall, giveState } from "./states";
import { Creature, Player, type Unit } from "./units";
import { halt } from "./walking";

/** One cell of it. */
export interface Mark extends Cell {
	id: number;
	owner: number;
	/** The class by which the client draws it. */
	look: number;
	level: number;
}

export interface Laid {
	marks: Mark[];
	until: number;
	/** Milliseconds from one effect to the next, and when that is due. */
	every: number;
	next: number;
	charges: number;
	/** How near one must come to be met by it; on its own cells, where nothing is said. */
	near?: number | undefined;
	/** What it does to whoever stands on it; false when that costs it nothing. */
	meets(unit: Unit): boolean;
	/** Runs when it vanishes. */
	ends?(): void;
}

interface Source {
	skill: Skill;
	power: Power;
	level: number;
	owner: Player;
	until: number;
	marks: readonly Mark[];
}

const WALL_ARM = 1;

/** A wall stands across the way from the caster; everything else is a square. */
function cellsOf(power: Power, level: number, from: Cell, middle: Cell): Cell[] {
	const { size } = power.field!;
	if (size === "wall") {
		const [dx, dy] = [Math.abs(middle.x - from.x), Math.abs(middle.y - from.y)];
		const along = dx > dy ? { x: 0, y: 1 } : { x: 1, y: 0 };
		return [-WALL_ARM, 0, WALL_ARM].map((at) => ({ x: middle.x + along.x * at, y: middle.y + along.y * at }));
	}
	const reach = size(level);
	const side = Array.from({ length: reach * 2 + 1 }, (_, at) => at - reach);
	return side.flatMap((x) => side.map((y) => ({ x: middle.x + x, y: middle.y + y })));
}

/** A state that a field gives ends a little after one has left it. */
const LINGERS = 1500;
const HEAL = skillKeyed.get("al_heal")!.number;

/** Away from there, until something stands in the way. */
function throwAway(world: World, unit: Unit, from: Cell, cells: number): void {
	const [dx, dy] = [Math.sign(unit.x - from.x) || 1, Math.sign(unit.y - from.y)];
	halt(world, unit);
	for (let cell = 0; cell < cells && unit.place.ground.isCellWalkable(unit.x + dx, unit.y + dy); cell++) {
		unit.x += dx;
		unit.y += dy;
	}
	world.show(unit, "unitPlaced", { id: unit.id, x: unit.x, y: unit.y });
}

function meeting(world: World, { skill, power, level, owner, until, marks }: Source, unit: Unit): boolean {
	const { chance } = world.setting;
	if (power.heals && unit instanceof Player) {
		if (unit.fallen || unit.character.hp >= unit.maxHp) return false;
		const amount = power.heals(level, owner.stats.int, owner.character.baseLv);
		heal(unit, amount);
		// It comes from the ground: its owner would be seen to call the skill out each time.
		const { id: srcAID } = marks[0]!;
		world.show(unit, "ZC_USE_SKILL", { SKID: HEAL, level: amount, targetAID: unit.id, srcAID, result: 1 });
		return true;
	}
	const friendly = skill.aim === "Self" || power.field!.kind;
	if (power.state && Boolean(friendly) === unit instanceof Player) {
		const [status, change] = power.state;
		if (!unit.states.has(status)) giveState(world, unit, status, until - world.now + LINGERS, change(level));
		unit.states.get(status)!.until = world.now + power.field!.every + LINGERS;
	}
	if (!(unit instanceof Creature)) return false;
	// A blow brings it by itself.
	if (power.afflicts && !power.blow && chance() < power.afflicts[1](level)) befall(world, unit, power.afflicts[0]);
	const holy = power.element === "holy";
	if (!power.blow || (holy && !unit.breed.undead)) return false;
	if (power.field!.trap) {
		for (const near of creaturesWithin(owner, marks[0]!, power.radius ?? 1)) {
			strikeBySkill(world, owner, near, skill, power, level, 1);
			if (power.field!.throws) throwAway(world, near, marks[0]!, power.field!.throws(level));
		}
		return true;
	}
	halt(world, unit);
	const hits = holy || power.field!.unit === FIRE_PILLAR ? Math.abs(valueAt(skill.timing.hits, level, 1)) : 1;
	strikeBySkill(world, owner, unit, skill, power, level, hits);
	return true;
}
const FIRE_PILLAR = 135;
const ICE_WALL = 141;

const marked = (world: World, owner: Player, cells: readonly Cell[], look: number, level: number): Mark[] =>
	cells.map(({ x, y }) => ({ x, y, id: world.newId(), owner: owner.id, look, level }));

/** So many walls of a kind one can hold at a time; but nobody sings two songs at once. */
const MOST = 3;
const isSong = (look: number): boolean => look >= 158 && look <= 177;

function makeRoom(world: World, { id, place }: Player, look: number): void {
	const isAlike = (other: number): boolean => other === look || (isSong(other) && isSong(look));
	const own = place.fields.filter(({ marks: [first] }) => first?.owner === id && isAlike(first.look));
	const most = isSong(look) ? 1 : MOST;
	for (const field of own.slice(0, Math.max(0, own.length + 1 - most))) clear(world, place, field);
}

export function layField(world: World, owner: Player, skill: Skill, level: number, middle: Cell): void {
	const power = powers.get(skill.key)!;
	const { unit: look, every, charges } = power.field!;
	const { place } = owner;
	makeRoom(world, owner, look);
	const taken = look === ICE_WALL ? [...place.units.values()] : [];
	const cells = cellsOf(power, level, owner, middle).filter(
		({ x, y }) => place.ground.isCellWalkable(x, y) && !taken.some((unit) => unit.x === x && unit.y === y),
	);
	const until = world.now + valueAt(skill.timing.duration, level);
	const marks = marked(world, owner, cells, look, level);
	place.fields.push({
		marks,
		until,
		every,
		next: world.now + every,
		charges: charges?.(level) ?? Number.POSITIVE_INFINITY,
		near: power.field!.trap,
		meets: (unit) => meeting(world, { skill, power, level, owner, until, marks }, unit),
		// Nobody passes a wall of ice for as long as it stands.
		...(look === ICE_WALL && { ends: place.ground.closeCells(cells.map(({ x, y }) => ({ gx: x, gy: y }))) }),
	});
}

const GATE = 129;
const GUESTS = 8;

/** Whoever steps on it is carried to the spot, until it has carried enough. */
export function openGate(world: World, owner: Player, skill: Skill, level: number, cell: Cell, to: Spot): void {
	owner.place.fields.push({
		marks: marked(world, owner, [cell], GATE, level),
		until: world.now + valueAt(skill.timing.duration, level),
		every: 0,
		next: 0,
		charges: GUESTS,
		meets: (unit) => unit instanceof Player && world.sendBeside(unit, to),
	});
}

export function clear(world: World, place: Place, field: Laid): void {
	place.fields.splice(place.fields.indexOf(field), 1);
	field.ends?.();
	for (const { id } of field.marks)
		for (const watcher of world.watchers({ id, place })) {
			watcher.seen.delete(id);
			watcher.tell("skillUnitGone", { id });
		}
}

/** What someone has laid goes with them. Only a gate stays open, for those who are to follow. */
function clearFieldsOf(world: World, { id, place }: Player): void {
	for (const field of [...place.fields]) {
		const [first] = field.marks;
		if (first?.owner === id && first.look !== GATE) clear(world, place, field);
	}
}

const BURST_PILLAR = 136;
const BURSTS = 900;

/** The pillar that has struck is seen to fly apart before it is gone. */
function burst(world: World, place: Place, field: Laid): void {
	Object.assign(field, { until: world.now + BURSTS, charges: Number.POSITIVE_INFINITY, meets: () => false });
	for (const mark of field.marks) {
		mark.look = BURST_PILLAR;
		for (const watcher of world.watchers({ id: mark.id, place }))
			watcher.tell("look", { id: mark.id, look: 0, value: BURST_PILLAR });
	}
}

export function work(world: World, place: Place, now: number): void {
	for (const field of [...place.fields]) {
		if (field.until <= now || field.charges <= 0) {
			if (field.charges <= 0 && field.marks[0]?.look === FIRE_PILLAR) burst(world, place, field);
			else clear(world, place, field);
			continue;
		}
		if (field.next > now) continue;
		field.next = now + field.every;
		const { marks, near = 0 } = field;
		for (const unit of [...place.units.values()])
			if (marks.some((mark) => distance(mark, unit) <= near) && field.charges > 0 && field.meets(unit))
				field.charges -= 1;
	}
}

const isTrapOf =
	({ id }: Player) =>
	({ near, marks: [mark] }: Laid): boolean =>
		near !== undefined && mark?.owner === id;

/** One's own trap by the number that the client gives it, and by where it lies. */
export const trapNumbered = (player: Player, number: number): Cell | undefined =>
	player.place.fields.filter(isTrapOf(player)).find(({ marks }) => marks[0]!.id === number)?.marks[0];
export const trapAt = (player: Player, { x, y }: Cell): Laid | undefined =>
	player.place.fields.filter(isTrapOf(player)).find(({ marks: [mark] }) => mark!.x === x && mark!.y === y);

export const fields: Feature = {
	leaves: clearFieldsOf,
};
