// Payon: log houses under roofs of grass, in a clearing between wooded heights, round a tree one can live in.
import { chance, ease, smoothNoise } from "../random";
import { Builder, distanceToWay, type Way, windingWay } from "./builder";
import { CELL_GAP, GroundPlan } from "./ground-plan";
import { plantBeyond } from "./outskirts";
import { paveTown, reserveTown, type Settlement, settleTown } from "./settlement";

const TREE = { x: 150, y: 206 };
/**
 * Both ends lie at x = 300, the plan's east edge, so the stream bends into the map and leaves it
 * on the same side.
 */
const stream = windingWay(
	[
		[300, 268],
		[246, 250],
		[222, 214],
		[226, 168],
		[208, 130],
		[214, 84],
		[252, 50],
		[300, 40],
	],
	3.6,
);
/** All lanes meet about the tree. */
const green: Way = {
	halfWidth: 2.8,
	points: Array.from({ length: 33 }, (_, k) => {
		// k runs from 0 to 32, so the last point falls on the first and the ring closes. k = 0
		// lies 12 north of the tree, k = 8 lies 13 east of it.
		const a = (k / 32) * Math.PI * 2;
		return [TREE.x + Math.sin(a) * 13, TREE.y + Math.cos(a) * 12] as const;
	}),
};
/**
 * Grows outward from (146, 166) and reaches 1 on an ellipse 96 wide to each side and 118 long,
 * before noise bends the outline. The limits build on each other: houses below 0.94, rising ground
 * from 0.95, rock shelves above 1.08. Moving one alone can put houses on a slope.
 */
const clearing = (x: number, y: number): number =>
	Math.hypot((x - 146) / 96, (y - 166) / 118) + (smoothNoise(x / 24, y / 24, 3) - 0.5) * 0.22;

const town: Settlement = {
	streets: [],
	lanes: [
		windingWay(
			[
				[156, 0],
				[150, 40],
				[160, 76],
				[158, 104],
				[138, 140],
				[146, 176],
				[TREE.x, TREE.y - 12],
			],
			3.2,
		),
		windingWay(
			[
				[TREE.x - 10, TREE.y - 8],
				[108, 190],
				[86, 158],
				[94, 118],
				[128, 100],
				[158, 104],
			],
			2.6,
		),
		windingWay(
			[
				[TREE.x + 10, TREE.y - 8],
				[186, 190],
				[192, 150],
				[180, 120],
				[158, 104],
			],
			2.6,
		),
		windingWay(
			[
				[TREE.x - 8, TREE.y + 8],
				[118, 236],
				[126, 262],
				[160, 266],
				[184, 240],
				[TREE.x + 9, TREE.y + 7],
			],
			2.6,
		),
		windingWay(
			[
				[86, 158],
				[48, 166],
				[0, 160],
			],
			2.8,
		),
	],
	squares: [
		{
			x: 160,
			y: 104,
			rings: [
				["setts", 3],
				["kerb", 0.7],
				["flags", 4],
				["kerb", 0.8],
			],
		},
	],
	houses: ["log-hall", "log-cabin", "woodcutter"],
	low: ["woodcutter", "log-cabin"],
	garden: [
		"fir",
		"autumn",
		"fir-young",
		"tufts",
		"white-flowers",
		"rock",
		"bush",
		"red-flowers",
		"boulder",
		"violet-flowers",
	],
	wild: ["fir-copse", "fir-copse", "fir-copse", "autumn-copse", "fir"],
	inTown: (x, y) => clearing(x, y) < 0.94,
	// Negative within the stream, 0 at its bank.
	toWater: (x, y) => distanceToWay(stream, x, y) - stream.halfWidth,
};

export function planPayon(): GroundPlan {
	const plan = new GroundPlan("payon", 300, 360, "cliff");
	plan.waterLevel = -0.7;
	const builder = new Builder(plan);
	// One sequence serves settleTown, plantBeyond and overgrowEdges in turn, so an extra draw in
	// one changes what the later ones plant.
	const random = chance(911);
	const toLane = (x: number, y: number): number =>
		Math.min(...town.lanes.map((way) => distanceToWay(way, x, y) - way.halfWidth));
	plan.eachCorner((x, y, cx, cy) => {
		const water = town.toWater(x, y);
		const rise = Math.max(0, clearing(x, y) - 0.95) * 13;
		const calm = Math.min(ease(2, 16, toLane(x, y)), ease(3, 15, water));
		// At the bank, water = 0 gives -0.8, just under the water level of -0.7; in midstream -3.6
		// would give -2.6 and is held at -2.3. Hills stop at 7, and the lesser of the two eases
		// counts, so a lane or the stream alone can keep the ground low.
		plan.raise(cx, cy, water < 1.6 ? Math.max(-2.3, (water - 1.6) * 0.5) : Math.min(7, rise) * calm);
		plan.paint(cx, cy, water < -1 ? "bed" : water < 1.6 ? "rock" : "meadow");
	});
	paveTown(builder, town);
	// The green is not among the town's lanes, so it is paved here and reserved below, and
	// settleTown lines it with no houses.
	plan.paving.strip({ ...green, halfWidth: green.halfWidth + 0.7 }, "dirt", false);
	// Shelves of rock behind the houses. They end before the map does, and nobody walks round behind them.
	for (let gy = 0; gy < plan.down; gy++)
		for (let gx = 0; gx < plan.across; gx++) {
			const [x, y] = [gx * 2 + 1, gy * 2 + 1];
			if (clearing(x, y) <= 1.08 || toLane(x, y) <= 9 || town.toWater(x, y) <= 8) continue;
			// A ground cell spans two by two walkable cells, which is why four are closed in the
			// outer strip where no shelf is raised.
			if (Math.min(x, y, plan.width - x, plan.height - y) > 8) plan.setTerrace(gx, gy, 3.2);
			else
				for (const [cx, cy] of [
					[x, y],
					[x - 1, y],
					[x, y - 1],
					[x - 1, y - 1],
				] as const)
					plan.close(cx, cy, CELL_GAP);
		}
	plan.closeWater();
	plan.closeDrops();
	reserveTown(builder, town);
	builder.reserveWay(green, 0.8);
	builder.place("hollow-tree", TREE.x, TREE.y);
	builder.reserve(TREE.x - 9, TREE.y - 9, TREE.x + 9, TREE.y + 9);
	// These stand just outside the square, whose rings reach 8.5 from (160, 104): the bench is
	// about 9.2 away.
	for (const [x, y, model] of [
		[152, 110, "well"],
		[168, 109, "green-stall"],
		[167, 98, "bench"],
		[151, 98, "signpost"],
	] as const)
		builder.place(model, x, y);
	settleTown(builder, random, town);
	plantBeyond(builder, random, town.wild.slice(0, 4));
	builder.overgrowEdges(random);
	builder.closeBlindSpots();
	builder.varyMeadow(73, 0.44, 0.16);
	return plan;
}
