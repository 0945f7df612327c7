// Geffen: clockmakers and beekeepers in rings about a tower whose bells keep the hours, with orchards outside.
import { chance, ease, landNoise } from "../random";
import { Builder, type Way, windingWay } from "./builder";
import { GroundPlan } from "./ground-plan";
import { plantBeyond } from "./outskirts";
import { paveTown, reserveTown, type Settlement, settleTown } from "./settlement";

/**
 * Lays out a round town whose ring streets, lanes, square and limits are all measured from this
 * one point. The ways are gathered into a settlement record, which is paved, then reserved, then
 * filled with houses and gardens. The tower, inn and square's furniture are set between the last
 * two steps, before settleTown fills the rest.
 */
const TOWER = { x: 120, y: 122 };
/**
 * The 41st point falls on the first again, which is how the paving knows a ring and gives it no
 * tapered ends.
 */
const ring = (radius: number, halfWidth: number): Way => ({
	halfWidth,
	points: Array.from({ length: 41 }, (_, k) => {
		const a = (k / 40) * Math.PI * 2;
		return [TOWER.x + Math.sin(a) * radius, TOWER.y + Math.cos(a) * radius] as const;
	}),
});
/** Five lanes leave the square like the petals of a flower, each with the same bend. */
const spokes = [0, 1, 2, 3, 4].map((k) => {
	const at = (radius: number, turn: number): [number, number] => {
		const a = Math.PI + (k / 5) * Math.PI * 2 + turn;
		return [TOWER.x + Math.sin(a) * radius, TOWER.y + Math.cos(a) * radius];
	};
	// Starting at 18 hides the lane's end under the square, whose bands add up to a radius of
	// 25.6.
	return windingWay([at(18, 0), at(44, 0.16), at(70, 0.1), at(92, 0)], 2.6);
});

const town: Settlement = {
	streets: [
		ring(46, 3.2),
		windingWay(
			[
				[240, 112],
				[214, 112],
				[190, 118],
				[164, 112],
			],
			3.4,
		),
	],
	lanes: [...spokes, ring(78, 2.5)],
	squares: [
		{
			...TOWER,
			rings: [
				["setts", 6],
				["kerb", 0.7],
				["flags", 4],
				["flags", 4],
				["kerb", 0.7],
				["setts", 3],
				["flags", 4],
				["setts", 2.4],
				["kerb", 0.8],
			],
		},
	],
	houses: ["clockmaker", "ringers-house", "beekeeper", "clockmaker"],
	low: ["beekeeper"],
	garden: ["violet-flowers", "gold-flowers", "rose-bush", "blossom", "bush", "violet-flowers", "hedge"],
	wild: ["blossom-copse", "blossom-copse", "blossom", "violet-flowers", "tufts"],
	inTown: (x, y) => Math.hypot(x - TOWER.x, y - TOWER.y) < 95,
	toWater: () => 99,
};

export function planGeffen(): GroundPlan {
	const plan = new GroundPlan("geffen", 240, 240, "cliff");
	const builder = new Builder(plan);
	const random = chance(604);
	plan.eachCorner((x, y, cx, cy) => {
		const out = Math.max(0, Math.hypot(x - TOWER.x, y - TOWER.y) - 98);
		const road = ease(6, 20, Math.abs(y - 112));
		// The land starts to rise 98 cells out and its cap of 4.5 is reached about 28 cells later.
		// East of x 190 the road factor keeps a level gap along y 112.
		plan.raise(cx, cy, Math.min(4.5, out * 0.16) * landNoise(x, y, 22, 6) * (x > 190 ? road : 1));
		plan.paint(cx, cy, "meadow");
	});
	paveTown(builder, town);
	plan.closeDrops();
	reserveTown(builder, town);
	builder.place("bell-tower", TOWER.x, TOWER.y);
	builder.place("inn", 216, 125);
	for (let k = 0; k < 10; k++) {
		// The half step puts each piece 18 degrees to one side of a lane, so none stands in a
		// lane's mouth.
		const a = ((k + 0.5) / 10) * Math.PI * 2;
		builder.place(
			k % 2 ? "lamp" : "bench",
			TOWER.x + Math.sin(a) * 19.4,
			TOWER.y + Math.cos(a) * 19.4,
			(a * 180) / Math.PI,
		);
	}
	settleTown(builder, random, town);
	plantBeyond(builder, random, ["blossom-copse", "blossom-copse", "oak-copse"]);
	builder.closeBlindSpots();
	builder.varyMeadow(29, 0.52, 0.3);
	return plan;
}
