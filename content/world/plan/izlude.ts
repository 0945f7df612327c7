// Izlude: a fishing town that curves round its bay, with boardwalks out over the water and a light on the headland.
import { between, chance, ease, landNoise, pick, smoothNoise } from "../random";
import { Builder, distanceToWay, type Way, windingWay } from "./builder";
import { GroundPlan } from "./ground-plan";
import { plantBeyond } from "./outskirts";

/**
 * Shapes a coastal town round one ellipse. The shore ways, the piers and the distance to the sea
 * are all worked out from it, so they move together when it changes, while the square, the light
 * and the points written out by hand stay put. The plan raises and paints the land, paves it,
 * closes water and drops, then reserves ways, shore and square. Landmarks, boats and houses
 * follow, and the loose scatter fills what remains.
 */
const BAY = { x: 214, y: 58, across: 92, deep: 70 };
const SQUARE = { x: 122, y: 120 };
const LIGHT = { x: 232, y: 160 };

/** A line that follows the shore; 1 is the water's edge, larger numbers lie inland. */
const along = (share: number, from: number, to: number, halfWidth: number): Way => ({
	halfWidth,
	points: Array.from({ length: 33 }, (_, k) => {
		// Angles are in degrees, with 0 in the east and 90 in the north. For the promenade, k 16
		// gives 138, halfway from 62 to 214.
		const a = ((from + ((to - from) * k) / 32) * Math.PI) / 180;
		return [BAY.x + Math.cos(a) * BAY.across * share, BAY.y + Math.sin(a) * BAY.deep * share] as const;
	}),
});

const promenade = along(1.26, 62, 214, 3.6);
const backLane = along(1.66, 84, 196, 2.4);
const hillLane = along(2.06, 96, 172, 2.4);
const westRoad = windingWay(
	[
		[0, 150],
		[30, 148],
		[62, 134],
		[92, 128],
		[SQUARE.x, SQUARE.y],
	],
	3.4,
);
/**
 * The last of these stops six cells south of the light, at the edge of the ground reserved for it.
 */
const climbs = [
	windingWay(
		[
			[SQUARE.x, SQUARE.y],
			[112, 146],
			[92, 168],
			[96, 200],
		],
		2.4,
	),
	windingWay(
		[
			[172, 140],
			[168, 168],
			[150, 190],
			[152, 214],
		],
		2.4,
	),
	windingWay(
		[
			[210, 146],
			[222, 150],
			[LIGHT.x, LIGHT.y - 6],
		],
		2.4,
	),
];
/**
 * Each pier has just two points, landward end first; the mooring code below takes them apart in
 * that order.
 */
const piers: readonly Way[] = [170, 135, 108].map((angle) => {
	const a = (angle * Math.PI) / 180;
	const at = (share: number) =>
		[BAY.x + Math.cos(a) * BAY.across * share, BAY.y + Math.sin(a) * BAY.deep * share] as const;
	return { points: [at(1.2), at(0.5)], halfWidth: 2.6 };
});
const paved = [promenade, westRoad];
const lanes = [backLane, hillLane, ...climbs];

/** Cells from the water's edge, negative in the water. */
function toSea(x: number, y: number): number {
	const share = Math.hypot((x - BAY.x) / BAY.across, (y - BAY.y) / BAY.deep);
	// Scales the share to rough cells with one factor for both axes, between the radii of 70 and
	// 92, then lets the line waver. The promenade's 1.26 comes to about 20 cells inland.
	return (share - 1) * 78 + (smoothNoise(x / 19, y / 19, 31) - 0.5) * 5;
}

export function planIzlude(): GroundPlan {
	const plan = new GroundPlan("izlude", 268, 300, "quay");
	plan.waterLevel = -0.8;
	const builder = new Builder(plan);
	const random = chance(515);
	const toWay = (x: number, y: number): number =>
		Math.min(...[...paved, ...lanes].map((way) => distanceToWay(way, x, y) - way.halfWidth));
	plan.eachCorner((x, y, cx, cy) => {
		const sea = toSea(x, y);
		// Noise under about 0.27 stays flat, and nothing rises south of y 222, which keeps the
		// town level.
		const hill = Math.max(0, landNoise(x, y, 38, 8) * 6 - 1.6) * ease(222, 256, y);
		// The beach starts to fall two cells inland and stands at -0.72 on the shoreline, so it
		// dips under the water level of -0.8 just beyond.
		plan.raise(cx, cy, sea < 2 ? Math.max(-2.8, (sea - 2) * 0.36) : hill);
		plan.paint(cx, cy, sea < -2 ? "bed" : sea < 9 ? "sand" : "meadow");
	});
	for (const way of lanes) plan.paving.strip({ ...way, halfWidth: way.halfWidth + 0.7 }, "dirt");
	for (const way of paved) plan.paving.strip({ ...way, halfWidth: way.halfWidth + 0.4 }, "cobble", false);
	// The returned radius, 14.8 with these bands, is what gets reserved later, so the two agree
	// when a band changes.
	const radius = plan.paving.round(SQUARE.x, SQUARE.y, [
		["setts", 2.6],
		["kerb", 0.7],
		["flags", 4],
		["kerb", 0.7],
		["setts", 2.6],
		["flags", 3.4],
		["kerb", 0.8],
	]);
	plan.closeWater();
	plan.closeDrops();
	for (const pier of piers) builder.boardwalk(pier);

	for (const way of [...paved, ...lanes]) builder.reserveWay(way, 0.8);
	for (const pier of piers) builder.reserveWay(pier, 1);
	for (let y = 0; y < plan.height; y++)
		for (let x = 0; x < plan.width; x++) if (toSea(x, y) < 5) builder.reserve(x, y, x + 1, y + 1);
	builder.reserveSquare(SQUARE.x, SQUARE.y, radius);

	builder.place("lighthouse", LIGHT.x, LIGHT.y);
	builder.reserve(LIGHT.x - 6, LIGHT.y - 6, LIGHT.x + 6, LIGHT.y + 6);
	builder.place("well", SQUARE.x - 5, SQUARE.y + 6);
	for (const [dx, dy, model] of [
		[-9, 8, "green-stall"],
		[3, 11.5, "cloth-stall"],
		[10.5, 6, "bread-stall"],
		[-12, -2, "goods"],
		[11, -6, "lamp"],
		[-8, -10, "lamp"],
	] as const)
		builder.place(model, SQUARE.x + dx, SQUARE.y + dy);
	piers.forEach((pier, k) => {
		const [[ax, ay], [bx, by]] = pier.points as [readonly [number, number], readonly [number, number]];
		const long = Math.hypot(bx - ax, by - ay);
		// The pier's direction turned by a quarter and cut to length one, so the offsets below are
		// in cells.
		const [nx, ny] = [-(by - ay) / long, (bx - ax) / long];
		// All three shares lie past the shoreline: at 0.5 the pier has already come in to 0.85 of
		// the bay's radius.
		for (const [j, t] of [0.5, 0.72, 0.94].entries())
			for (const side of [-1, 1]) {
				const [x, y] = [ax + (bx - ax) * t, ay + (by - ay) * t];
				builder.moor(x + nx * side * (pier.halfWidth + 0.2), y + ny * side * (pier.halfWidth + 0.2));
				// Just one side of each pair of posts gets a boat, and the side swaps from post to
				// post and from pier to pier.
				if ((j + k + (side > 0 ? 1 : 0)) % 2)
					builder.float(
						pick(random, ["rowboat", "sailboat", "sailboat-gold"]),
						x + nx * side * 6.6,
						y + ny * side * 6.6,
						between(random, -20, 20),
					);
			}
	});
	const houses = ["net-loft", "chandler", "fisher-hut", "smoke-house", "net-loft"];
	const low = ["fisher-hut", "smoke-house"];
	// Houses end at y 236, where the scatter below turns to woods.
	const onLand = (x: number, y: number): boolean => toSea(x, y) > 9 && y < 236;
	for (const way of [promenade, westRoad, backLane, hillLane, ...climbs])
		builder.lineWay(way, random, houses, low, onLand);

	const meadow = ["white-flowers", "dry-tufts", "tufts", "bush", "oak-young", "violet-flowers", "oak"];
	// Used within 16 cells of a way; farther out only the meadow list is drawn from.
	const yards = ["net-rack", "goods", "barrel", ...meadow];
	for (let k = 0; k < 5200; k++) {
		const [x, y] = [between(random, 4, 264), between(random, 4, 296)];
		const sea = toSea(x, y);
		const turn = between(random, -16, 16);
		// The beach gets no tryPlace, only a one in twenty chance of reeds or tufts.
		if (sea > 1.5 && sea < 9) {
			if (random() < 0.05) builder.place(pick(random, ["reeds", "dry-tufts"]), x, y);
		} else if (sea > 9 && y > 236)
			builder.tryPlace(
				pick(random, ["fir-copse", "fir-copse", "oak-copse", "oak-copse", "autumn-copse"]),
				x,
				y,
				turn,
				0.8,
			);
		else if (sea > 9 && toWay(x, y) > 1)
			builder.tryPlace(pick(random, toWay(x, y) < 16 ? yards : meadow), x, y, turn, 1.8);
	}
	plantBeyond(builder, random, ["fir-copse", "oak-copse", "oak-copse"]);
	builder.closeBlindSpots();
	builder.varyMeadow(47, 0.62, 0.47);
	return plan;
}
