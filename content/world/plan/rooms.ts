// Indoor maps: one lit floor in the dark, walled on three sides and open to the camera in the south.
import type { Band } from "../paint/paving-sheet";
import { Builder } from "./builder";
import { CELL_SOLID, GroundPlan } from "./ground-plan";

type Thing = readonly [model: string, x: number, y: number, turn?: number];

interface Room {
	map: string;
	floor: Band;
	walls: "inn" | "works";
	things: readonly Thing[];
}

const SIZE = 64;
const FLOOR = { west: 14, east: 50, south: 16, north: 44 };

function furnish(room: Room): GroundPlan {
	const plan = new GroundPlan(room.map, SIZE, SIZE, "quay");
	const builder = new Builder(plan);
	const { west, east, south, north } = FLOOR;
	plan.eachCorner((_x, _y, cx, cy) => plan.paint(cx, cy, "night"));
	plan.paving.floor(west, south, east, north, room.floor);
	for (let y = 0; y < SIZE; y++)
		for (let x = 0; x < SIZE; x++) if (x < west || x >= east || y < south || y >= north) plan.close(x, y, CELL_SOLID);
	for (let x = west + 2; x < east; x += 4) {
		builder.place(`${room.walls}-wall`, x, north + 0.5);
		if (Math.abs(x - 32) > 2.5) builder.place(`${room.walls}-rail`, x, south - 0.5);
	}
	for (let y = south + 2; y < north; y += 4)
		for (const x of [west - 0.5, east + 0.5]) builder.place(`${room.walls}-wall`, x, y, 90);
	for (const [model, x, y, turn] of room.things) builder.place(model, x, y, turn);
	return plan;
}

export const planInn = (): GroundPlan =>
	furnish({
		map: "copper_kettle",
		floor: "boards",
		walls: "inn",
		things: [
			["hearth", 32, 42.6],
			["counter", 20, 38],
			["barrel", 16, 42],
			["barrel", 17.6, 42],
			["goods", 21, 42],
			["table", 22, 29],
			["table", 31, 32],
			["table", 23, 21],
			["bed", 46, 41],
			["bed", 42, 41],
			["bed", 46, 34],
			["table", 42, 24],
			["lamp", 37, 40],
		],
	});

export const planClockworks = (): GroundPlan =>
	furnish({
		map: "clockworks",
		floor: "flags",
		walls: "works",
		things: [
			["great-gear", 32, 40],
			["small-gear", 36.6, 39],
			["small-gear", 27.4, 39],
			["great-gear", 20, 34],
			["small-gear", 24, 33],
			["great-gear", 44, 32],
			["small-gear", 40, 31],
			["table", 22, 22],
			["goods", 46, 22],
			["crate", 44, 21],
			["lamp", 18, 40],
			["lamp", 46, 40],
		],
	});
