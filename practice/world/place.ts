// One map of the practice world: its ground, who stands on it and what lies there.

import { existsSync, readFileSync } from "node:fs";
import { fileURLToPath } from "node:url";
import type { Words } from "../../content/words/shapes";
import { mapArt } from "../../src/data/map-art";
import { parseCollision } from "../../src/maps/collision-file";
import { CELL_NUMBERS, CellGrid } from "../../src/maps/collision-grid";
import { entryOf } from "../../src/shell/entry-of";
import type { Character, Item, Spot } from "../people";
import type { Laid } from "./fields";
import type { Player, Unit } from "./units";

export interface Cell {
	x: number;
	y: number;
}

interface Warp extends Cell {
	spanX: number;
	spanY: number;
	targetMap: string;
	targetX: number;
	targetY: number;
}

/** A herd strays about its place; without one it lives all over the map. */
export interface Herd {
	creature: string;
	count: number;
	at?: [x: number, y: number];
	stray?: number;
}

export type Role = "storage" | "shop" | "guard" | "guide" | "healer" | "talk";

export interface Townsperson {
	name: string;
	role: Role;
	at: [x: number, y: number];
	/** The class by which the client draws the person, where the role has no look of its own. */
	look?: number;
	facing?: number;
}

export interface Description {
	name: string;
	kind?: "town" | "field" | "indoor";
	width: number;
	height: number;
	arrival: [x: number, y: number];
	warps: Warp[];
	herds: Herd[];
	people: Townsperson[];
	/** Where whoever falls there wakes, when it isn't at home. */
	wakes?(character: Character): Spot;
}

export interface FloorItem extends Cell {
	id: number;
	item: Item;
	/** When it is swept away. */
	until: number;
	/** Who comes to it first, and until when. */
	owner?: { player: Player; until: number };
}

export class Place {
	readonly units = new Map<number, Unit>();
	readonly items = new Map<number, FloorItem>();
	/** What skills have left on the ground. */
	readonly fields: Laid[] = [];

	constructor(
		readonly map: string,
		readonly about: Description,
		readonly ground: CellGrid,
	) {}

	/** The cells of the way, without the first; empty when there is none. */
	route(from: Cell, to: Cell): Cell[] {
		const { halfW, halfH } = this.ground;
		const middle = ({ x, y }: Cell): [number, number] => [x + 0.5 - halfW, y + 0.5 - halfH];
		const way = this.ground.findPath(...middle(from), ...middle(to)) ?? [];
		return way
			.map(({ x, z }) => ({ x: Math.floor(x + halfW), y: Math.floor(z + halfH) }))
			.filter(({ x, y }, at) => at > 0 || x !== from.x || y !== from.y);
	}

	/** The nearest cell to stand on; where there is none, as after the map was rebuilt, the place of arrival. */
	standable({ x, y }: Cell): Cell {
		const [arrivalX, arrivalY] = this.about.arrival;
		const cell = this.ground.findNearestWalkableCell(x, y, 20);
		return cell ? { x: cell.gx, y: cell.gy } : { x: arrivalX, y: arrivalY };
	}

	/** This cell, or one beside it where one of these stands there already. */
	roomAt({ x, y }: Cell, others: readonly Cell[]): Cell {
		const taken = new Set(others.map((other) => `${other.x},${other.y}`));
		const near = [0, 1, -1].flatMap((up) => [0, 1, -1].map((right) => ({ x: x + right, y: y + up })));
		const room = near.find((cell) => {
			const isFree = this.ground.walkable[cell.x + cell.y * this.ground.width] && !taken.has(`${cell.x},${cell.y}`);
			// Beside a door one step may lead back through it.
			return isFree && !this.warpAt(cell);
		});
		return room ?? { x, y };
	}

	warpAt({ x, y }: Cell): Warp | undefined {
		return this.about.warps.find(
			(warp) => Math.abs(x - warp.x) <= Math.max(0, warp.spanX) && Math.abs(y - warp.y) <= Math.max(0, warp.spanY),
		);
	}
}

export const distance = (one: Cell, other: Cell): number =>
	Math.max(Math.abs(one.x - other.x), Math.abs(one.y - other.y));

export const openField = (width: number, height: number): CellGrid =>
	new CellGrid(width, height, new Float32Array(width * height * CELL_NUMBERS));

const ASSETS = fileURLToPath(new URL("../../assets/hv/", import.meta.url));

/** The same collision file that the client reads, or an open field where there is none. */
export function groundOf(map: string, about: Description): CellGrid {
	const art = entryOf(mapArt, map) ?? map;
	const path = `${ASSETS}maps/${art}/${art}.gat`;
	if (!existsSync(path)) return openField(about.width, about.height);
	// The client's reader speaks to the phone's log; here it would speak to whoever started the server.
	const { log } = console;
	console.log = () => {};
	try {
		return parseCollision(readFileSync(path), map);
	} finally {
		console.log = log;
	}
}

/** The world as the map workshop describes it. */
export function describedWorld(): Record<string, Description> | undefined {
	const path = `${ASSETS}world.json`;
	return existsSync(path) ? JSON.parse(readFileSync(path, "utf8")).maps : undefined;
}

/** What people say and ask for; in a world that nobody has written yet they have little to say. */
export function writtenWords(): Words {
	const path = `${ASSETS}words.json`;
	const none: Words = { voices: {}, wares: {}, quests: [], skills: {}, relief: {} };
	return existsSync(path) ? JSON.parse(readFileSync(path, "utf8")) : none;
}
