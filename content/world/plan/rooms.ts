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

/** Far more dark than floor: the camera must never see past the map. */
const SIZE = 160;
const FLOOR = { west: 66, east: 94, south: 68, north: 88 };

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
		if (Math.abs(x - 80) > 2.5) builder.place(`${room.walls}-rail`, x, south - 0.5);
	}
	for (let y = south + 2; y < north; y += 4)
		for (const x of [west - 0.5, east + 0.5]) builder.place(`${room.walls}-wall`, x, y, 90);
	for (const [model, x, y, turn] of room.things) builder.place(model, x, y, turn);
	return plan;
}

export const planInn = (): GroundPlan =>
	furnish({
		map: "prt_in",
		floor: "boards",
		walls: "inn",
		things: [
			["hearth", 80, 86.8],
			["counter", 71, 83],
			["barrel", 68, 86.6],
			["barrel", 69.6, 86.6],
			["goods", 73, 86.4],
			["table", 72, 76],
			["table", 79, 79],
			["table", 87, 74],
			["bed", 92, 85.6],
			["bed", 88.6, 85.6],
			["crate", 67.4, 70],
			["lamp", 84, 86.4],
		],
	});

export const planClockworks = (): GroundPlan =>
	furnish({
		map: "gef_in01",
		floor: "flags",
		walls: "works",
		things: [
			["great-gear", 80, 86],
			["small-gear", 84.4, 85.4],
			["small-gear", 75.6, 85.4],
			["great-gear", 70, 82],
			["small-gear", 74, 81.4],
			["great-gear", 90, 82],
			["small-gear", 86, 81.4],
			["table", 71, 73],
			["goods", 91, 73],
			["crate", 89, 71],
			["lamp", 67.4, 86],
			["lamp", 92.6, 86],
		],
	});
