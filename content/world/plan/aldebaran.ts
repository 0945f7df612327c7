// Aldebaran: brick houses between canals, all within sight of a clock tower on the island in their midst.
import { between, chance, pick } from "../random";
import { Builder, distanceToWay, type Way, windingWay } from "./builder";
import { GroundPlan } from "./ground-plan";
import { plantBeyond } from "./outskirts";
import { paveTown, reserveTown, type Settlement, settleTown } from "./settlement";

const TOWER = { x: 140, y: 132 };
type Box = readonly [west: number, south: number, east: number, north: number];
/** Four round the island, and three that lead out into the country. */
const CANALS: readonly Box[] = [
	[78, 58, 202, 66],
	[78, 174, 202, 182],
	[78, 58, 86, 182],
	[194, 58, 202, 182],
	[0, 116, 80, 124],
	[200, 116, 280, 124],
	[136, 180, 144, 240],
];
const DEPTH = 2.6;
const straight = (halfWidth: number, ...points: [number, number][]): Way => ({ points, halfWidth });

const town: Settlement = {
	streets: [
		windingWay(
			[
				[140, 76],
				[186, 76],
				[186, 164],
				[94, 164],
				[94, 76],
				[140, 76],
			],
			3,
		),
		straight(3.6, [140, 0], [140, 118]),
		windingWay(
			[
				[0, 150],
				[40, 150],
				[94, 150],
				[122, 140],
			],
			3.4,
		),
	],
	lanes: [
		straight(2.6, [186, 146], [222, 146]),
		straight(2.6, [186, 94], [222, 94]),
		straight(2.6, [94, 94], [52, 94]),
		straight(2.6, [112, 164], [112, 204]),
		straight(2.6, [168, 164], [168, 204]),
		windingWay(
			[
				[140, 40],
				[96, 42],
				[54, 52],
				[52, 94],
			],
			2.5,
		),
		windingWay(
			[
				[140, 40],
				[184, 42],
				[228, 52],
				[222, 94],
			],
			2.5,
		),
		windingWay(
			[
				[112, 204],
				[72, 206],
				[54, 190],
				[52, 150],
			],
			2.5,
		),
		windingWay(
			[
				[168, 204],
				[208, 206],
				[230, 188],
				[222, 146],
			],
			2.5,
		),
	],
	squares: [
		{
			...TOWER,
			rings: [
				["setts", 6],
				["kerb", 0.7],
				["flags", 4],
				["flags", 4],
				["kerb", 0.7],
				["setts", 2.6],
				["kerb", 0.8],
			],
		},
	],
	houses: ["canal-house", "guildhall", "ferry-house", "canal-house"],
	low: ["ferry-house", "lockkeeper"],
	garden: ["oak-young", "rose-bush", "hedge", "flower-bed", "red-flowers", "white-flowers", "goods", "barrel", "bush"],
	wild: ["oak-copse", "oak-copse", "blossom-copse", "tufts", "gold-flowers"],
	inTown: (x, y) => x > 30 && x < 250 && y > 18 && y < 222,
	toWater: (x, y) =>
		Math.min(...CANALS.map(([west, south, east, north]) => Math.max(west - x, x - east, south - y, y - north))),
};

/** Stone bridges wherever a way meets a canal, with a rail on both sides. */
function bridgeCanals(builder: Builder): void {
	const ways = [...town.streets, ...town.lanes];
	for (let y = 1; y < builder.plan.height; y += 2)
		for (let x = 1; x < builder.plan.width; x += 2)
			if (town.toWater(x, y) < 0 && ways.some((way) => distanceToWay(way, x, y) < way.halfWidth + 0.8))
				builder.bridge(x - 1, y - 1, x + 1, y + 1, "cobble");
}

function railBridges(builder: Builder): void {
	for (const [x, y] of [
		[140, 62],
		[112, 178],
		[168, 178],
	] as const)
		for (const side of [-3.6, 3.6]) builder.place("parapet", x + side, y);
	for (const [x, y] of [
		[82, 94],
		[82, 150],
		[198, 94],
		[198, 146],
	] as const)
		for (const side of [-3.6, 3.6]) builder.place("parapet", x, y + side, 90);
}

/** How far from the water each band of a quay lies, and half its width. */
const QUAY = [
	["flags", 2.1, 1.5],
	["kerb", 0.35, 0.35],
] as const;

/** Quays along both banks of every canal; what would lie over water is left out by itself. */
function paveQuays({ paving }: GroundPlan): void {
	const corner = 3.6;
	for (const [west, south, east, north] of CANALS)
		for (const [band, away, halfWidth] of QUAY) {
			const lay = (...points: [number, number][]): void => paving.strip({ points, halfWidth }, band, false);
			if (east - west > north - south)
				for (const y of [south - away, north + away]) lay([west - corner, y], [east + corner, y]);
			else for (const x of [west - away, east + away]) lay([x, south - corner], [x, north + corner]);
		}
}

export function planAldebaran(): GroundPlan {
	const plan = new GroundPlan("aldebaran", 280, 240, "quay");
	plan.waterLevel = -0.9;
	const builder = new Builder(plan);
	const random = chance(1440);
	plan.eachCorner((x, y, cx, cy) => plan.paint(cx, cy, town.toWater(x, y) < 3 ? "flagstone" : "meadow"));
	for (let gy = 0; gy < plan.down; gy++)
		for (let gx = 0; gx < plan.across; gx++)
			if (town.toWater(gx * 2 + 1, gy * 2 + 1) < 0) plan.setTerrace(gx, gy, -DEPTH, "bed");
	bridgeCanals(builder);
	paveQuays(plan);
	paveTown(builder, town);
	plan.closeWater();
	plan.closeDrops();
	reserveTown(builder, town);
	railBridges(builder);
	builder.place("clock-tower", TOWER.x, TOWER.y);
	for (let k = 0; k < 8; k++) {
		const a = ((k + 0.5) / 8) * Math.PI * 2;
		const [x, y] = [TOWER.x + Math.sin(a) * 17.4, TOWER.y + Math.cos(a) * 17.4];
		builder.place(k % 2 ? "lamp" : "bench", x, y, (a * 180) / Math.PI);
	}
	for (const [west, south, east, north] of CANALS) {
		const lengthwise = east - west > north - south;
		const [from, to] = lengthwise ? [west, east] : [south, north];
		for (let at = from + 12; at < to - 8; at += between(random, 17, 30)) {
			const [x, y] = lengthwise ? [at, (south + north) / 2] : [(west + east) / 2, at];
			const clear = [-5, 0, 5].every(
				(away) => plan.heightAt(lengthwise ? x + away : x, lengthwise ? y : y + away) < -1,
			);
			if (clear)
				builder.float(pick(random, ["rowboat", "rowboat", "sailboat", "sailboat-gold"]), x, y, lengthwise ? 90 : 0);
		}
	}
	settleTown(builder, random, town);
	plantBeyond(builder, random, ["oak-copse", "oak-copse", "blossom-copse"]);
	builder.closeBlindSpots();
	builder.varyMeadow(53, 0.6, 0.42);
	return plan;
}
