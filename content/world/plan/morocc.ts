// Morocc: a bazaar of clay houses round the one spring in the desert, with palms, flat roofs and blue domes.
import { chance, ease, landNoise, smoothNoise } from "../random";
import { Builder, type Way, windingWay } from "./builder";
import { GroundPlan } from "./ground-plan";
import { plantBeyond } from "./outskirts";
import { paveTown, reserveTown, type Settlement, settleTown } from "./settlement";

/**
 * Lays out a desert town round a spring, with a bazaar to its south. One settlement record holds
 * the ways, the town's limit and the distance to water. The plan itself asks that record for the
 * water when it shapes the land and plants the bank, so ground and settlement share one shoreline.
 * Paving and reserving come before the hall, plants and stalls, and settling the houses comes
 * after them.
 */
const SPRING = { x: 150, y: 133, radius: 11 };
const BAZAAR = { x: 156, y: 98 };
/**
 * Rings are 1.12 times wider from east to west. The town's limit and the start of the dunes divide
 * by the same number, so all keep one shape.
 */
const about = (radius: number, halfWidth: number): Way => ({
	halfWidth,
	points: Array.from({ length: 41 }, (_, k) => {
		const a = (k / 40) * Math.PI * 2;
		return [SPRING.x + Math.sin(a) * radius * 1.12, SPRING.y + Math.cos(a) * radius] as const;
	}),
});

const town: Settlement = {
	streets: [
		about(21, 3),
		windingWay(
			[
				[300, 128],
				[262, 128],
				[226, 136],
				[SPRING.x + 24, SPRING.y],
			],
			3.4,
		),
	],
	lanes: [
		about(58, 2.6),
		windingWay(
			[
				[BAZAAR.x, BAZAAR.y],
				[150, 74],
				[158, 48],
				[150, 26],
			],
			2.6,
		),
		windingWay(
			[
				[SPRING.x - 23, SPRING.y],
				[104, 128],
				[78, 136],
				[48, 126],
			],
			2.6,
		),
		windingWay(
			[
				[SPRING.x, SPRING.y + 21],
				[154, 176],
				[146, 200],
				[152, 222],
			],
			2.6,
		),
		windingWay(
			[
				[158, 48],
				[204, 52],
				[238, 84],
				[244, 128],
				[226, 178],
				[184, 210],
				[148, 206],
			],
			2.4,
		),
		windingWay(
			[
				[152, 46],
				[104, 54],
				[66, 86],
				[58, 130],
				[74, 178],
				[112, 208],
				[148, 206],
			],
			2.4,
		),
	],
	squares: [
		{
			...BAZAAR,
			rings: [
				["setts", 3.4],
				["kerb", 0.7],
				["flags", 4],
				["flags", 4],
				["kerb", 0.8],
			],
		},
	],
	houses: ["riad", "spice-riad", "clay-house", "domed-house", "clay-house"],
	low: ["clay-hut", "clay-house"],
	garden: ["palm", "palm", "cactus", "goods", "dry-tufts", "crate", "rock", "palm", "barrel"],
	wild: ["cactus", "dry-tufts", "dry-tufts", "rock", "palm", "dry-tufts", "cactus", "palm"],
	// Four cells short of the 98 at which the dunes begin, so the town stands on level ground.
	inTown: (x, y) => Math.hypot((x - SPRING.x) / 1.12, y - SPRING.y) < 94,
	toWater: (x, y) =>
		Math.hypot((x - SPRING.x) * 0.86, y - SPRING.y) - SPRING.radius * (0.8 + smoothNoise(x / 9, y / 9, 14) * 0.4),
};

export function planMorocc(): GroundPlan {
	const plan = new GroundPlan("morocc", 300, 260, "cliff");
	plan.waterLevel = -0.7;
	plan.fringe = "sand";
	const builder = new Builder(plan);
	const random = chance(2203);
	plan.eachCorner((x, y, cx, cy) => {
		const water = town.toWater(x, y);
		const out = Math.max(0, Math.hypot((x - SPRING.x) / 1.12, y - SPRING.y) - 98);
		// Keeps the dunes down within seven cells of y 130, where the eastern road comes in, and
		// lets them reach full height at 21.
		const road = x > 220 ? ease(7, 21, Math.abs(y - 130)) : 1;
		// Stretching y by 1.5 makes the noise change faster from north to south, so dunes lie long
		// from east to west.
		const dunes = Math.min(6, out * 0.2) * landNoise(x, y * 1.5, 28, 15) * road;
		plan.raise(cx, cy, water < 3 ? Math.max(-2.4, (water - 3) * 0.34) : dunes);
		// Only about the spring does grass grow.
		plan.paint(cx, cy, water < -1 ? "bed" : water > 1.5 && water < 6.4 ? "lush" : "sand");
	});
	paveTown(builder, town);
	plan.closeWater();
	plan.closeDrops();
	reserveTown(builder, town);
	builder.place("caravan-hall", 150, 170);
	builder.reserve(140, 162, 160, 178);
	for (let k = 0; k < 14; k++) {
		const a = ((k + 0.4) / 14) * Math.PI * 2;
		// Walks outwards from the spring until the ground is at least 1.4 cells from the water,
		// and tries one plant there. If that plant would hide a way, the direction stays empty,
		// since the walk ends either way.
		for (let r = 8; r < 18; r += 0.5) {
			const [x, y] = [SPRING.x + Math.sin(a) * r * 1.1, SPRING.y + Math.cos(a) * r];
			if (town.toWater(x, y) < 1.4) continue;
			const plant = ["palm", "reeds", "white-flowers"][k % 3] as string;
			if (!builder.hidesWay(plant, x, y, 0)) builder.place(plant, x, y);
			break;
		}
	}
	// The wares stand 11 to 12 cells from the middle, on the outer band of flags, and leave the
	// centre open.
	for (const [dx, dy, model] of [
		[-8, 8.6, "cloth-stall"],
		[0, 11, "fruit-stall"],
		[8, 8.6, "bread-stall"],
		[-11.6, -1, "goods"],
		[11.6, -1, "barrel"],
		[-10.4, -6, "cloth-stall"],
		[10.4, -6, "green-stall"],
	] as const)
		builder.place(model, BAZAAR.x + dx, BAZAAR.y + dy);
	settleTown(builder, random, town);
	// Comes after paveTown, whose strips record the road that leads off the map and must stay
	// clear of trees.
	plantBeyond(builder, random, ["cactus", "palm-copse", "dry-tufts", "boulder", "cactus"]);
	builder.closeBlindSpots();
	return plan;
}
