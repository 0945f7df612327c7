// Indoor maps: one lit floor in the dark, walled on three sides and open to the camera in the south.
import type { Band } from "../paint/paving-sheet";
import { PLACES } from "../places";
import { Builder } from "./builder";
import { CELL_SOLID, GroundPlan } from "./ground-plan";

/** Measured from the room's south-west corner. */
type Thing = readonly [model: string, x: number, y: number, turn?: number];

interface Room {
	map: string;
	floor: Band;
	walls: "inn" | "works";
	/** What its bays look like, one after the other, from the west. */
	bays: readonly string[];
	things: readonly Thing[];
}

const FLOOR = { width: 28, height: 20 };
/** Dark cells between the floor and the map's east and north side. */
const BESIDE = 2;
const BEHIND = 4;
/** At height 0 a bright line shows in the dark before the room, where the map ends; an upright phone sees that far. */
const RAISED = 20;

function furnish(room: Room): GroundPlan {
	const { width, height } = PLACES[room.map]!;
	const plan = new GroundPlan(room.map, width, height, "quay");
	const builder = new Builder(plan);
	const [east, north] = [width - BESIDE, height - BEHIND];
	const [west, south] = [east - FLOOR.width, north - FLOOR.height];
	plan.eachCorner((_x, _y, cx, cy) => {
		plan.paint(cx, cy, "night");
		plan.raise(cx, cy, RAISED);
	});
	plan.paving.floor(west, south, east, north, room.floor);
	for (let y = 0; y < height; y++)
		for (let x = 0; x < width; x++) if (x < west || x >= east || y < south || y >= north) plan.close(x, y, CELL_SOLID);
	const bay = (k: number): string => `${room.walls}-${room.bays[k % room.bays.length]}`;
	for (let x = west + 2; x < east; x += 4) {
		builder.place(bay((x - west - 2) / 4), x, north + 0.5);
		if (Math.abs(x - (west + east) / 2) > 2.5) builder.place(`${room.walls}-rail`, x, south - 0.5);
	}
	for (let y = south + 2; y < north; y += 4)
		for (const x of [west - 0.5, east + 0.5]) builder.place(bay((y - south - 2) / 4), x, y, x < west ? 270 : 90);
	for (const [model, x, y, turn] of room.things) builder.place(model, west + x, south + y, turn);
	return plan;
}

export const planInn = (): GroundPlan =>
	furnish({
		map: "prt_in",
		floor: "boards",
		walls: "inn",
		bays: ["window", "picture", "window", "wall"],
		things: [
			["hearth", 14, 18.8],
			["counter", 5, 15],
			["barrel", 2, 18.6],
			["barrel", 3.6, 18.6],
			["goods", 7, 18.4],
			["table", 6, 8],
			["table", 20, 12],
			["table", 21, 6],
			["bed", 26, 17.6],
			["bed", 22.6, 17.6],
			["crate", 1.4, 2],
			["shelf", 18.4, 19.2],
			["rug", 14, 15],
		],
	});

/** Ringers sleep by day, and the beekeepers come in for the evening. */
export const planBellInn = (): GroundPlan =>
	furnish({
		map: "geffen_in",
		floor: "boards",
		walls: "inn",
		bays: ["picture", "wall", "window", "wall"],
		things: [
			["hearth", 22, 18.8],
			["counter", 14, 16.4],
			["barrel", 17.6, 18.6],
			["shelf", 13, 19.2],
			["goods", 10, 18.6],
			["bed", 2, 17.6],
			["bed", 5.4, 17.6],
			["table", 5, 10],
			["table", 22, 11],
			["table", 6, 4],
			["crate", 26.4, 2],
			["barrel", 26.4, 4],
			["rug", 14, 8],
		],
	});

export const planClockworks = (): GroundPlan =>
	furnish({
		map: "gef_in01",
		floor: "flags",
		walls: "works",
		bays: ["wall", "clock", "wall", "wall"],
		things: [
			["great-gear", 14, 18],
			["small-gear", 18.4, 17.4],
			["small-gear", 9.6, 17.4],
			["great-gear", 4, 14],
			["small-gear", 8, 13.4],
			["great-gear", 24, 14],
			["small-gear", 20, 13.4],
			["table", 5, 5],
			["goods", 25, 5],
			["crate", 23, 3],
			["shelf", 0.8, 9, 270],
			["shelf", 27.2, 9, 90],
			["rug", 14, 8],
		],
	});
