// Yuno: scholars' houses of marble on three steps of a mountain. Stairs lead up to the observatory.
import { chance, smoothNoise } from "../random";
import { Builder, distanceToWay, windingWay } from "./builder";
import { GroundPlan } from "./ground-plan";
import { plantBeyond } from "./outskirts";
import { paveTown, reserveTown, type Settlement, settleTown } from "./settlement";

/**
 * Both streets and three of the lanes meet here. Their other points are plain numbers, so moving
 * this bends the ways but leaves the rest of them in place.
 */
const SQUARE = { x: 157, y: 178 };
const DOME = { x: 150, y: 248 };
/**
 * The height of one step. With two rises, level ground lies at 0, 3.4 or 6.8.
 */
const STEP = 3.4;
/** How far a stair or a grassy slope leads up a step of the mountain. */
const STAIR = 12;
/** Beyond this the steps run out into slopes, or one would see the sky under the country about the map. */
const EDGE = 18;
/** Where the mountain rises, from west to east. */
const RISES = [(x: number) => 84 + 7 * Math.sin(x / 40), (x: number) => 212 + 7 * Math.sin(x / 33 + 1)] as const;

const town: Settlement = {
	streets: [
		windingWay(
			[
				[150, 0],
				[150, 58],
				[150, 96],
				[160, 122],
				[SQUARE.x, SQUARE.y],
			],
			3.6,
		),
		windingWay(
			[
				[SQUARE.x, SQUARE.y],
				[150, 198],
				[150, 224],
				[DOME.x, DOME.y],
			],
			3.4,
		),
	],
	lanes: [
		windingWay(
			[
				[150, 110],
				[104, 106],
				[64, 122],
				[52, 154],
				[80, 186],
				[SQUARE.x, SQUARE.y],
			],
			2.5,
		),
		windingWay(
			[
				[156, 114],
				[204, 104],
				[246, 128],
				[250, 162],
				[212, 190],
				[SQUARE.x, SQUARE.y],
			],
			2.5,
		),
		windingWay(
			[
				[84, 140],
				[120, 150],
				[SQUARE.x, SQUARE.y],
				[206, 152],
				[228, 140],
			],
			2.4,
		),
		windingWay(
			[
				[150, 34],
				[100, 28],
				[62, 46],
				[92, 66],
				[150, 62],
				[208, 66],
				[240, 46],
				[200, 28],
				[150, 34],
			],
			2.4,
		),
		windingWay(
			[
				[DOME.x, DOME.y - 12],
				[100, 236],
				[76, 256],
				[112, 276],
				[DOME.x, 274],
				[192, 276],
				[226, 256],
				[200, 236],
				[DOME.x, DOME.y - 12],
			],
			2.4,
		),
	],
	squares: [
		{
			...SQUARE,
			rings: [
				["setts", 4],
				["kerb", 0.7],
				["flags", 4],
				["kerb", 0.7],
				["flags", 4],
				["setts", 2.4],
				["kerb", 0.8],
			],
		},
		{
			...DOME,
			rings: [
				["flags", 5],
				["flags", 5],
				["kerb", 0.7],
				["setts", 2.6],
				["kerb", 0.8],
			],
		},
	],
	houses: ["scholars-hall", "reading-house", "archive", "scribe", "scholars-hall"],
	low: ["scribe", "reading-house", "archive"],
	garden: ["fir-young", "violet-flowers", "white-flowers", "hedge", "bush", "rock", "fir", "blossom", "violet-flowers"],
	wild: ["fir-copse", "fir-copse", "boulder", "rock", "fir"],
	// Keeps 16 clear of the strips in the west and east where EDGE turns the steps into slopes: 34
	// against 18, and 266 against 282.
	inTown: (x, y) => x > 34 && x < 266 && y > 14 && y < 286,
	toWater: () => 99,
};
/**
 * Lanes count as well as streets, so a lane that crosses a rise gets stairs too.
 */
const ways = [...town.streets, ...town.lanes];

/** The height by way of the stairs. */
const climb = (x: number, y: number): number =>
	RISES.reduce((sum, rise) => sum + STEP * Math.min(1, Math.max(0, (y - rise(x)) / STAIR + 0.5)), 0);

/**
 * Gives each cell either a ramp or a level height. At x 150 the rises lie near y 80 and y 207, so
 * a level cell at y 100 is past one of them and lies at 3.4, and one at y 230 lies at 6.8. Ramps
 * take their corners from climb, which starts 6 before a rise, is halfway up at it and ends 6
 * behind it.
 */
function layTerraces(plan: GroundPlan): void {
	for (let gy = 0; gy < plan.down; gy++)
		for (let gx = 0; gx < plan.across; gx++) {
			// A cell is 2 wide, so this is its middle, and its corners lie 1 away on either axis.
			const [x, y] = [gx * 2 + 1, gy * 2 + 1];
			const stairs = ways.some((way) => distanceToWay(way, x, y) < way.halfWidth + 1.2);
			if (stairs || Math.min(x, plan.width - x) < EDGE) {
				// The height of a corner depends on its place alone, so neighbouring ramps agree
				// along the edge they share.
				plan.setRamp(gx, gy, [climb(x - 1, y - 1), climb(x + 1, y - 1), climb(x - 1, y + 1), climb(x + 1, y + 1)]);
				// Reaches 9 from a rise: the 6 that the ramp takes on that side, and 3 of level
				// ground.
				const landing = RISES.some((rise) => Math.abs(y - rise(x)) < STAIR / 2 + 3);
				if (stairs && landing) plan.setTerrace(gx, gy, 0, "flagstone");
			} else plan.setTerrace(gx, gy, RISES.filter((rise) => y > rise(x)).length * STEP);
		}
}

export function planYuno(): GroundPlan {
	const plan = new GroundPlan("yuno", 300, 300, "quay");
	const builder = new Builder(plan);
	const random = chance(1618);
	// The distance to the nearer rise, measured along y and not square to its winding line.
	const toRise = (x: number, y: number): number => Math.min(...RISES.map((rise) => Math.abs(y - rise(x))));
	plan.eachCorner((x, y, cx, cy) => {
		// Makes the strip of bare rock ragged: at noise 0.5 it reaches 4 to either side of a rise,
		// at noise 0 only 1.
		const bare = toRise(x, y) < 1 + smoothNoise(x / 8, y / 8, 4) * 6;
		plan.paint(cx, cy, bare ? "rock" : "meadow");
	});
	layTerraces(plan);
	paveTown(builder, town);
	plan.closeDrops();
	// What is to stay free must be reserved before settleTown sets out the gardens.
	reserveTown(builder, town);
	// The foot and the rim of every wall stay free, or gardens would hang over it.
	for (let x = 0; x < plan.width; x++) for (const rise of RISES) builder.reserve(x, rise(x) - 4, x + 1, rise(x) + 4);
	builder.place("observatory", DOME.x, DOME.y);
	// Offsets from the middle of the square, in pairs that mirror each other in x: the stalls
	// stand at 148 and 166, both at y 188.
	for (const [dx, dy, model] of [
		[-9, 10, "cloth-stall"],
		[9, 10, "bread-stall"],
		[-13, 1, "bench"],
		[13, 1, "bench"],
		[-9, -11, "flower-bed"],
		[9, -11, "flower-bed"],
	] as const)
		builder.place(model, SQUARE.x + dx, SQUARE.y + dy);
	settleTown(builder, random, town);
	plantBeyond(builder, random, ["fir-copse", "fir-copse", "boulder"]);
	builder.closeBlindSpots();
	builder.varyMeadow(87, 0.6, 0.4);
	return plan;
}
