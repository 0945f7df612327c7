// Alberta: spice merchants on both sides of a canal that opens to the sea, and a windmill on the rise behind them.
import { between, chance, pick, smoothNoise } from "../random";
import { Builder, type Way, windingWay } from "./builder";
import { GroundPlan } from "./ground-plan";
import { plantBeyond } from "./outskirts";
import { paveTown, reserveTown, type Settlement, settleTown } from "./settlement";

/**
 * No east bound, because the canal runs on into the sea.
 */
const CANAL = { south: 118, north: 138, west: 84 };
const SEA = 216;
const BRIDGE = 125;
const MILL = { x: 70, y: 214 };
const straight = (halfWidth: number, ...points: [number, number][]): Way => ({ points, halfWidth });

const town: Settlement = {
	streets: [
		straight(3.8, [72, 110], [210, 110]),
		straight(3.8, [72, 146], [210, 146]),
		windingWay(
			[
				[0, 128],
				[40, 128],
				[72, 128],
			],
			3.8,
		),
		straight(3.4, [72, 110], [72, 146]),
		windingWay(
			[
				[115, 110],
				[118, 88],
				[115, 62],
			],
			3.4,
		),
	],
	lanes: [
		windingWay(
			[
				[72, 110],
				[60, 84],
				[84, 62],
				[115, 62],
				[160, 58],
				[196, 76],
				[200, 110],
			],
			2.6,
		),
		windingWay(
			[
				[115, 62],
				[112, 36],
				[140, 26],
				[180, 34],
			],
			2.4,
		),
		windingWay(
			[
				[72, 146],
				[62, 176],
				[74, 200],
			],
			2.6,
		),
		windingWay(
			[
				[110, 146],
				[114, 176],
				[150, 186],
				[190, 176],
				[194, 146],
			],
			2.6,
		),
		windingWay(
			[
				[114, 176],
				[104, 206],
				[130, 224],
				[170, 216],
				[178, 182],
			],
			2.4,
		),
	],
	squares: [
		{
			x: 115,
			y: 62,
			rings: [
				["setts", 3],
				["kerb", 0.7],
				["flags", 4],
				["setts", 3],
				["flags", 3.6],
				["kerb", 0.8],
			],
		},
	],
	houses: ["spice-house", "warehouse", "spice-house", "quay-cottage"],
	low: ["quay-cottage"],
	garden: ["blossom", "oak-young", "gold-flowers", "red-flowers", "goods", "barrel", "bush", "rose-bush", "tufts"],
	wild: ["oak-copse", "autumn-copse", "oak", "dry-tufts", "gold-flowers"],
	inTown: (x, y) => x > 40 && x < SEA - 8 && y > 18 && y < 236,
	// Below zero in water, above zero on land, roughly in cells. At (125, 128), in mid-canal, it
	// is -10; at (115, 110), on the south street, it is 8.
	toWater: (x, y) => {
		const canal = Math.max(CANAL.west - x, CANAL.south - y, y - CANAL.north);
		// The smaller of the two distances joins sea and canal into one water. Noise makes the
		// coast wander, except between y 100 and 156, where it stays straight at SEA to meet the
		// quay floors that end there.
		return Math.min(SEA + (smoothNoise(1, y / 18, 5) - 0.5) * (y > 100 && y < 156 ? 0 : 12) - x, canal);
	},
};

export function planAlberta(): GroundPlan {
	const plan = new GroundPlan("alberta", 280, 280, "quay");
	plan.waterLevel = -0.9;
	const builder = new Builder(plan);
	const random = chance(337);
	const atQuay = (x: number, y: number): boolean => y > 98 && y < 158 && x > 66;
	plan.eachCorner((x, y, cx, cy) => {
		const water = town.toWater(x, y);
		// The rise peaks at 0.1, 14 cells north of the mill, and is gone 40 cells from there; at
		// the mill itself it is 0.065.
		const hill = Math.max(0, 1 - Math.hypot(x - MILL.x, y - MILL.y - 14) / 40) * 0.1;
		// Away from the quay the beach slopes down from 3 cells before the water: -1.2 at its edge
		// and the full -2.8 at 4 cells in. The quay stays at 0 even over the canal, because the
		// terraces below make the drop there.
		plan.raise(cx, cy, atQuay(x, y) ? 0 : water < 3 ? Math.max(-2.8, (water - 3) * 0.4) : hill);
		plan.paint(cx, cy, water < -1 ? "bed" : water < 6 && !atQuay(x, y) ? "sand" : "meadow");
	});
	// Inside the harbour the ground drops straight down behind a wall of cut stone.
	for (let gy = 0; gy < plan.down; gy++)
		for (let gx = 0; gx < plan.across; gx++)
			if (atQuay(gx * 2 + 1, gy * 2 + 1) && town.toWater(gx * 2 + 1, gy * 2 + 1) < 0)
				plan.setTerrace(gx, gy, -2.8, "bed");
	plan.paving.floor(76, 104, SEA, CANAL.south, "flags");
	plan.paving.floor(76, CANAL.north, SEA, 152, "flags");
	plan.paving.floor(76, CANAL.south, CANAL.west, CANAL.north, "flags", false);
	paveTown(builder, town);
	plan.closeWater();
	plan.closeDrops();
	// Reaches 1.5 cells onto either bank, from y 116.5 to 139.5.
	const bridge = straight(3, [BRIDGE, CANAL.south - 1.5], [BRIDGE, CANAL.north + 1.5]);
	builder.boardwalk(bridge);
	reserveTown(builder, town);
	// The paved head of the canal belongs to no street or square in `town`, so it is reserved by
	// itself, before settleTown runs.
	builder.reserve(76, CANAL.south, CANAL.west, CANAL.north);
	builder.place("windmill", MILL.x, MILL.y);
	builder.reserve(MILL.x - 7, MILL.y - 7, MILL.x + 7, MILL.y + 7);
	for (const side of [-1, 1])
		for (let y = CANAL.south + 1; y < CANAL.north; y += 6) builder.moor(BRIDGE + side * (bridge.halfWidth + 0.2), y);
	// Steps of 13 from 84; only x 123 falls within 9 of the bridge and is skipped.
	for (let x = 84; x < 208; x += 13) {
		if (Math.abs(x - BRIDGE) < 9) continue;
		builder.place(pick(random, ["goods", "barrel", "crate", "lamp"]), x, 104.8);
		builder.place(pick(random, ["goods", "cloth-stall", "bread-stall", "fruit-stall"]), x + 6, 151);
		// Leaves out x 84, which is the very end of the canal.
		if (x > 90) builder.float(pick(random, ["sailboat", "sailboat-gold", "rowboat"]), x, between(random, 125, 132), 90);
	}
	// Offsets from (115, 62), the middle of the square.
	for (const [dx, dy, model] of [
		[-9, 9, "fruit-stall"],
		[0, 12, "cloth-stall"],
		[9, 9, "bread-stall"],
		[-12, -3, "bench"],
		[12, -3, "bench"],
	] as const)
		builder.place(model, 115 + dx, 62 + dy);
	// Goes on with the same `random` as the quay goods and boats, so one draw more or less above
	// changes what it gets from here on.
	settleTown(builder, random, town);
	plantBeyond(builder, random, ["oak-copse", "oak-copse", "autumn-copse"]);
	builder.closeBlindSpots();
	builder.varyMeadow(19, 0.64, 0.5);
	return plan;
}
