// Open country between the towns: each field is a mood, its roads, its water and one thing to find.
import type { Surface } from "../paint/ground-surfaces";
import type { Cell } from "../places";
import { between, chance, ease, landNoise, pick, smoothNoise } from "../random";
import { Builder, distanceToWay, type Way, windingWay } from "./builder";
import { GroundPlan } from "./ground-plan";
import { plantBeyond } from "./outskirts";

/**
 * Builds the plans of the open-country maps from one shared routine and a small record of settings
 * for each. A pass over the corners shapes and paints the land, then roads are paved and reserved,
 * wet ground is reserved and the landmark set, and only then are woods and trifles scattered over
 * what is left. Distances to road and water, in cells, steer much of this. The scatter and the
 * planting beyond the edge draw from one seeded generator, so an extra draw shifts what follows.
 */
interface Country {
	map: string;
	size: number;
	seed: number;
	roads: readonly Way[];
	hills: number;
	/**
	 * Picked from by chance, so a name given twice comes up more often.
	 */
	trees: readonly string[];
	trifles: readonly string[];
	/** Share of the land that is wood. */
	wooded: number;
	grass: readonly [lush: number, straw: number];
	/** What grows over the land where it isn't grass. */
	ground?: Surface;
	/**
	 * Signed cells to the shore, negative in the water. Under -1 is bed, under 3 slopes down,
	 * under 4 is reserved against the scatter and under 5 is painted sand.
	 */
	toWater(x: number, y: number): number;
	landmark(builder: Builder): void;
}

function layOut(country: Country): GroundPlan {
	const { size, seed, roads } = country;
	const plan = new GroundPlan(country.map, size, size, "cliff");
	plan.waterLevel = -0.7;
	if (country.ground === "sand") plan.fringe = "sand";
	const builder = new Builder(plan);
	const random = chance(seed);
	const toRoad = (x: number, y: number): number =>
		Math.min(...roads.map((way) => distanceToWay(way, x, y) - way.halfWidth));
	plan.eachCorner((x, y, cx, cy) => {
		const water = country.toWater(x, y);
		// Hills end before the map does: the country beyond takes the light otherwise wherever it slopes.
		const edge = Math.min(x, y, size - x, size - y);
		// The smallest factor wins, so land stays flat wherever road, shore or map edge is near,
		// however far off the other two are.
		const calm = Math.min(ease(1.5, 17.5, toRoad(x, y)), ease(4, 18, water), ease(0, 16, edge));
		const hill = Math.max(0, landNoise(x, y, 40, seed) - 0.3) * country.hills;
		// The bank falls from 0 at three cells to -0.9 at the shoreline, a little under the water
		// level of -0.7, and bottoms out at -2.6. Hills are still held at nothing there, because
		// calm begins to rise only at four cells, so the two halves meet without a step.
		plan.raise(cx, cy, water < 3 ? Math.max(-2.6, (water - 3) * 0.3) : hill * calm);
		plan.paint(cx, cy, water < -1 ? "bed" : water < 5 ? "sand" : (country.ground ?? "meadow"));
	});
	for (const way of roads) {
		// The strip also records where a road runs off the map, and plantBeyond reads that record
		// to keep the way clear, so paving must come first.
		plan.paving.strip({ ...way, halfWidth: way.halfWidth + 0.7 }, "dirt", false);
		builder.reserveWay(way, 0.9);
	}
	plan.closeWater();
	plan.closeDrops();
	for (let y = 0; y < size; y++)
		for (let x = 0; x < size; x++) if (country.toWater(x, y) < 4) builder.reserve(x, y, x + 1, y + 1);
	// Set before the scatter, so that the ground it reserves is already taken when tryPlace runs.
	country.landmark(builder);
	for (let k = 0; k < size * 13; k++) {
		const [x, y] = [between(random, 6, size - 6), between(random, 6, size - 6)];
		const border = Math.min(x, y, size - x, size - y) < 15 ? 0.4 : 0;
		// With wooded at 0.4 the noise must pass 0.6 inland but only 0.2 within 15 cells of the
		// edge, so woods close in round the map.
		const wood = landNoise(x, y, 30, seed + 4) + border > 1 - country.wooded;
		const turn = between(random, -16, 16);
		if (wood) builder.tryPlace(pick(random, country.trees), x, y, turn, 0.8);
		else builder.tryPlace(pick(random, country.trifles), x, y, turn, 2.6, between(random, 0.85, 1.15));
	}
	plantBeyond(builder, random, country.trees);
	builder.closeBlindSpots();
	builder.varyMeadow(seed + 9, ...country.grass);
	return plan;
}

const across = (...points: [number, number][]): Way => windingWay(points, 2.9);
/**
 * 99 lies beyond every distance that layOut tests, so no bank, sand or flattening comes of it.
 */
const dry = (): number => 99;
/** Cells to the uneven shore of a pond. */
const pond = (x: number, y: number, middle: Cell, radius: number, deep: number): number =>
	Math.hypot(x - middle[0], (y - middle[1]) * deep) - radius * (0.66 + smoothNoise(x / 11, y / 11, radius) * 0.68);
/** The sea south of the strand. */
const toSea = (x: number, y: number): number => y - 42 - smoothNoise(x / 26, 2, 5) * 18;

export const planStrand = (): GroundPlan =>
	layOut({
		map: "prt_fild09",
		size: 240,
		seed: 201,
		roads: [across([0, 150], [60, 158], [120, 142], [180, 156], [240, 150])],
		hills: 5,
		trees: ["fir-copse", "oak-copse"],
		trifles: ["dry-tufts", "dry-tufts", "white-flowers", "rock", "tufts"],
		wooded: 0.4,
		grass: [0.74, 0.56],
		toWater: (x, y) => Math.min(toSea(x, y), pond(x, y, [70, 112], 14, 1.4), pond(x, y, [168, 110], 11, 1.3)),
		landmark: (builder) => {
			// The sea's shoreline depends on x alone, so -toSea(x, 0) is the y at which the water
			// begins. With noise at 0.5 that is 51, which beaches a boat at y 55.
			for (const [x, turn] of [
				[112, 70],
				[121, 96],
				[187, 80],
			] as const)
				builder.place("rowboat", x, 4 - toSea(x, 0), turn);
			for (const x of [107, 116, 126, 182]) {
				builder.place("net-rack", x, 10 - toSea(x, 0));
				builder.reserve(x - 5, 2 - toSea(x, 0), x + 5, 14 - toSea(x, 0));
			}
			// Once the tenth stone of the ring on Mossback Ridge. It wanted to see the sea.
			builder.place("boulder", 140, 3 - toSea(140, 0), 30, 1.2);
		},
	});

export const planRidge = (): GroundPlan =>
	layOut({
		map: "pay_fild01",
		size: 260,
		seed: 311,
		roads: [across([130, 260], [122, 210], [158, 170], [112, 120], [136, 60], [128, 0])],
		hills: 17,
		trees: ["fir-copse", "fir-copse", "autumn-copse"],
		trifles: ["rock", "boulder", "tufts", "violet-flowers", "fir"],
		wooded: 0.5,
		grass: [0.46, 0.18],
		toWater: (x, y) => pond(x, y, [196, 132], 21, 1.2),
		landmark: (builder) => {
			for (let k = 0; k < 9; k++) {
				// Sine on x and cosine on y start the ring in the north and lead it round by the
				// east. The turn of k * 40 degrees keeps step with the angle, a ninth of a circle
				// for each stone.
				const a = (k / 9) * Math.PI * 2;
				builder.place("boulder", 66 + Math.sin(a) * 10, 150 + Math.cos(a) * 9, k * 40);
			}
			// Takes in the middle as well as the stones, so the scatter leaves the inside of the
			// ring bare.
			builder.reserve(54, 138, 78, 161);
		},
	});

export const planDowns = (): GroundPlan =>
	layOut({
		map: "pay_fild08",
		size: 240,
		seed: 421,
		roads: [across([240, 128], [186, 120], [150, 142], [90, 124], [48, 132], [0, 120])],
		hills: 8,
		trees: ["autumn-copse", "oak-copse"],
		trifles: ["gold-flowers", "red-flowers", "tufts", "dry-tufts", "bush"],
		wooded: 0.34,
		grass: [0.66, 0.46],
		toWater: dry,
		landmark: (builder) => {
			builder.place("quay-cottage", 168, 158);
			builder.place("cart", 156, 152, 20);
			for (let row = 0; row < 4; row++)
				for (let k = 0; k < 7; k++) builder.tryPlace("autumn", 62 + k * 9, 160 + row * 9, 0, 1);
		},
	});

export const planMoor = (): GroundPlan =>
	layOut({
		map: "gef_fild00",
		size: 240,
		seed: 531,
		roads: [across([240, 120], [190, 132], [140, 108], [84, 126], [40, 112], [0, 112])],
		hills: 11,
		trees: ["blossom-copse", "fir-copse"],
		trifles: ["violet-flowers", "violet-flowers", "violet-flowers", "rock", "dry-tufts", "white-flowers"],
		wooded: 0.3,
		grass: [0.6, 0.4],
		toWater: (x, y) => pond(x, y, [90, 66], 17, 1.3),
		landmark: (builder) => {
			for (const [dx, model] of [
				[-8, "pillar"],
				[0, "ruined-arch"],
				[8, "broken-pillar"],
			] as const)
				builder.place(model, 150 + dx, 164);
			// Ten cells stay free south of the ruin but only three north of it.
			builder.reserve(138, 154, 162, 167);
		},
	});

export const planDunes = (): GroundPlan =>
	layOut({
		map: "moc_fild01",
		size: 240,
		seed: 641,
		roads: [across([240, 120], [190, 134], [140, 112], [84, 128], [40, 116], [0, 120])],
		hills: 13,
		trees: ["palm-copse", "cactus", "cactus"],
		trifles: ["cactus", "dry-tufts", "dry-tufts", "rock", "boulder", "dry-tufts"],
		wooded: 0.24,
		grass: [1, 0],
		ground: "sand",
		toWater: (x, y) => pond(x, y, [196, 66], 12, 1.3),
		// The two rows stand 14 cells apart. A pillar is whole only where k * 3 + side divides by
		// four: east at k 1, west at k 3 and east again at k 5, three out of twelve.
		landmark: (builder) => {
			// A road of pillars that leads nowhere any more.
			for (let k = 0; k < 6; k++)
				for (const side of [-1, 1])
					builder.place((k * 3 + side) % 4 ? "broken-pillar" : "pillar", 52 + side * 7, 160 + k * 8);
			builder.place("ruined-arch", 52, 208);
			builder.reserve(40, 154, 64, 212);
		},
	});

export const planWood = (): GroundPlan =>
	layOut({
		map: "prt_fild01",
		size: 240,
		seed: 751,
		roads: [across([0, 120], [48, 110], [96, 138], [118, 176], [112, 206], [120, 240])],
		hills: 7,
		trees: ["oak-copse", "oak-copse", "fir-copse", "blossom-copse"],
		trifles: ["white-flowers", "red-flowers", "tufts", "bush", "tufts", "rock"],
		wooded: 0.62,
		grass: [0.5, 0.2],
		toWater: (x, y) => pond(x, y, [188, 168], 19, 1.2),
		landmark: (builder) => {
			builder.place("log-cabin", 60, 158);
			builder.place("cart", 48, 152, 20);
			for (let k = 0; k < 4; k++) builder.place("fence", 52 + k * 4, 170);
			builder.reserve(44, 148, 72, 172);
		},
	});

export const planPass = (): GroundPlan =>
	layOut({
		map: "yuno_fild01",
		size: 240,
		seed: 861,
		roads: [across([240, 120], [196, 132], [148, 112], [110, 138], [132, 190], [124, 240])],
		hills: 24,
		trees: ["fir-copse", "fir", "boulder"],
		trifles: ["rock", "boulder", "dry-tufts", "violet-flowers", "fir-young", "rock"],
		wooded: 0.36,
		grass: [0.66, 0.5],
		toWater: (x, y) => pond(x, y, [60, 60], 16, 1.3),
		landmark: (builder) => {
			// Odd k gives a whole pillar four cells north of the broken ones, so the row zigzags.
			for (let k = 0; k < 5; k++) builder.place(k % 2 ? "pillar" : "broken-pillar", 168 + k * 8, 176 + (k % 2) * 4);
			builder.place("ruined-wall", 186, 168);
			builder.reserve(162, 164, 206, 184);
		},
	});
