// The country that one sees beyond a map's edge but never enters. Without it a map would end in the open sky.
import type { ModelMesh } from "../kit/shape";
import { SURFACE_CELLS } from "../paint/ground-surfaces";
import { BEYOND } from "../places";
import { between, type Chance, pick } from "../random";
import { type Builder, distanceToWay } from "./builder";
import type { GroundPlan } from "./ground-plan";

/** The camera sees little to the south, and trees there would stand before the players. */
const BEYOND_SOUTH = 16;
const SPACING = 11.5;

export type BeyondSurface = "meadow" | "sand" | "night" | "water";
/** Walkable cells that one picture of each covers; ground runs on in step with the map's own. */
const PICTURE: Record<BeyondSurface, number> = {
	meadow: SURFACE_CELLS * 2,
	sand: SURFACE_CELLS * 2,
	night: SURFACE_CELLS * 2,
	water: 10,
};

type Heights = readonly [southWest: number, southEast: number, northWest: number, northEast: number];

/** The ground beyond, by what it is made of: every cell of the edge is drawn out as far as one can see. */
export function groundBeyond(plan: GroundPlan): Map<BeyondSurface, ModelMesh> {
	const made = new Map<BeyondSurface, { positions: number[]; uvs: number[] }>();
	const lay = (surface: BeyondSurface, x0: number, y0: number, x1: number, y1: number, heights: Heights): void => {
		let { positions, uvs } = made.get(surface) ?? {};
		if (!positions || !uvs) {
			[positions, uvs] = [[], []];
			made.set(surface, { positions, uvs });
		}
		// An upright piece is as wide as the edge that it stands on.
		const upright = x0 === x1 || y0 === y1;
		for (const corner of upright ? [0, 1, 3, 0, 3, 2, 0, 3, 1, 0, 2, 3] : [0, 1, 3, 0, 3, 2]) {
			const along = upright ? corner & 1 : corner >> 1;
			const [x, y] = [corner & 1 ? x1 : x0, along ? y1 : y0];
			positions.push(x - plan.width / 2, heights[corner] as number, y - plan.height / 2);
			uvs.push(x / PICTURE[surface], -y / PICTURE[surface]);
		}
	};
	const drawOut = (gx: number, gy: number, x0: number, y0: number, x1: number, y1: number, heights: Heights): void => {
		const surfaces = plan.surfacesOf(gx, gy);
		const most = (surface: string): boolean => surfaces.filter((one) => one === surface).length > 1;
		const { waterLevel: level } = plan;
		const land = most("night") ? "night" : most("sand") || most("bed") ? "sand" : "meadow";
		if (Math.max(...heights) > level) lay(land, x0, y0, x1, y1, heights);
		if (Math.min(...heights) < level) lay("water", x0, y0, x1, y1, [level, level, level, level]);
	};
	/** The water's depth at the edge: without it one would see the sky between its surface and the bed. */
	const shut = (x0: number, y0: number, x1: number, y1: number, from: number, to: number): void => {
		const { waterLevel: level } = plan;
		if (Math.min(from, to) < level)
			lay("water", x0, y0, x1, y1, [from, to, Math.max(from, level), Math.max(to, level)]);
	};
	const { width, height, across, down } = plan;
	const [east, north] = [width + BEYOND, height + BEYOND];
	for (let gy = 0; gy < down; gy++) {
		const [y0, y1] = [gy * 2, gy * 2 + 2];
		const [sw, , nw] = plan.cornerHeights(0, gy);
		drawOut(0, gy, -BEYOND, y0, 0, y1, [sw, sw, nw, nw]);
		shut(0, y0, 0, y1, sw, nw);
		const [, se, , ne] = plan.cornerHeights(across - 1, gy);
		drawOut(across - 1, gy, width, y0, east, y1, [se, se, ne, ne]);
		shut(width, y0, width, y1, se, ne);
	}
	for (let gx = 0; gx < across; gx++) {
		const [x0, x1] = [gx * 2, gx * 2 + 2];
		const [sw, se] = plan.cornerHeights(gx, 0);
		drawOut(gx, 0, x0, -BEYOND, x1, 0, [sw, se, sw, se]);
		shut(x0, 0, x1, 0, sw, se);
		const [, , nw, ne] = plan.cornerHeights(gx, down - 1);
		drawOut(gx, down - 1, x0, height, x1, north, [nw, ne, nw, ne]);
		shut(x0, height, x1, height, nw, ne);
	}
	for (const [gx, x0, x1] of [
		[0, -BEYOND, 0],
		[across - 1, width, east],
	] as const)
		for (const [gy, y0, y1] of [
			[0, -BEYOND, 0],
			[down - 1, height, north],
		] as const) {
			const level = plan.heightAt(x0 < 0 ? 0 : width, y0 < 0 ? 0 : height);
			drawOut(gx, gy, x0, y0, x1, y1, [level, level, level, level]);
		}
	return new Map(
		[...made].map(([surface, { positions, uvs }]) => [
			surface,
			{ positions: new Float32Array(positions), uvs: new Float32Array(uvs), triangles: positions.length / 9 },
		]),
	);
}

/** Sand ends in a straight line out there; grass grows over it. */
function softenShores(builder: Builder, random: Chance): void {
	const { plan } = builder;
	const sandy = (gx: number, gy: number): boolean => plan.surfacesOf(gx, gy).includes("sand");
	for (const [gx, edge, away] of [
		[0, 0, -1],
		[plan.across - 1, plan.width, 1],
	] as const)
		for (let gy = 1; gy < plan.down; gy++) {
			if (sandy(gx, gy) === sandy(gx, gy - 1) || plan.heightAt(edge, gy * 2) < plan.waterLevel + 0.3) continue;
			for (let out = -1; out < BEYOND; out += between(random, 1.4, 2.6))
				builder.place(
					pick(random, ["tufts", "bush", "dry-tufts", "tufts", "rock"]),
					edge + away * out,
					gy * 2 + between(random, -0.7, 0.7),
				);
		}
}

/** Woods on dry land, with room for the roads that lead away. */
export function plantBeyond(builder: Builder, random: Chance, trees: readonly string[]): void {
	const { plan } = builder;
	const { width, height } = plan;
	softenShores(builder, random);
	for (let row = -BEYOND_SOUTH; row < height + BEYOND; row += SPACING)
		for (let column = -BEYOND; column < width + BEYOND; column += SPACING) {
			const [x, y] = [column + between(random, 0, SPACING * 0.7), row + between(random, 0, SPACING * 0.4)];
			const model = pick(random, trees);
			if (x > -7 && x < width + 7 && y > -11 && y < height + 7) continue;
			if (plan.heightAt(x, y) < plan.waterLevel + 0.5) continue;
			if (plan.paving.onwards.some((way) => distanceToWay(way, x, y) < way.halfWidth + 7)) continue;
			builder.place(model, x, y, between(random, -16, 16));
		}
}
