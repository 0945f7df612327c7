// Solids of all kinds: every ball, limb, skirt, cape and lock of hair is a net of points, built anew for each pose.

import type { Material } from "./materials";
import { ballNet, faceNet, type Joint, loftNet, type Net, netOfRows, type Ring, rowsOf, tube } from "./nets";
import type { Frame, Vec } from "./space";

export interface Solid {
	material: Material;
	/** Solids of one group run into each other without an outline between them. */
	group: number;
	/** Added to the light, to set a part back or to lift it. */
	lift: number;
	points: Vec[][];
	normals: Vec[][];
	/** The net's rows close into rings. */
	ring: boolean;
	/** Nobody can look inside. */
	closed: boolean;
}

/** What a sculpture is made of. Sprites are drawn from its net, larger pictures from its rows. */
class Cast implements Solid {
	private pointRows?: Vec[][];
	private normalRows?: Vec[][];

	constructor(
		readonly material: Material,
		readonly group: number,
		readonly lift: number,
		readonly net: Net,
		readonly ring: boolean,
		readonly closed: boolean,
	) {}

	get points(): Vec[][] {
		this.pointRows ??= rowsOf(this.net, 0);
		return this.pointRows;
	}

	get normals(): Vec[][] {
		this.normalRows ??= rowsOf(this.net, 3);
		return this.normalRows;
	}
}

export const netOf = (solid: Solid): Net =>
	solid instanceof Cast ? solid.net : netOfRows(solid.points, solid.normals);

export interface Look {
	group?: number;
	lift?: number;
}

/**
 * The nets of late, by the sum of all numbers that they are made from. A figure is built once for each side it is seen
 * from, and then little but its head has moved.
 */
const recent = new Map<number, Net>();
const MOST_RECENT = 256;

function remembered(sum: number, build: () => Net): Net {
	let net = recent.get(sum);
	if (!net) {
		net = build();
		if (recent.size === MOST_RECENT) recent.clear();
		recent.set(sum, net);
	}
	return net;
}

/** Each place in a sum has its own weight. */
const WEIGHT = 1.0173;
const plus = (sum: number, v: number): number => sum * WEIGHT + v;
const plusVec = (sum: number, v: Vec): number => plus(plus(plus(sum, v[0]), v[1]), v[2]);
const plusFrame = (sum: number, f: Frame): number => plusVec(plusVec(plusVec(plusVec(sum, f.origin), f.x), f.y), f.z);

export class Sculpture {
	readonly solids: Solid[] = [];
	private nextGroup = 1000;

	private push(material: Material, look: Look | undefined, net: Net, ring: boolean, closed = false): void {
		this.solids.push(new Cast(material, look?.group ?? this.nextGroup++, look?.lift ?? 0, net, ring, closed));
	}

	/** An egg: `size` holds its half widths along the frame's axes. */
	ball(material: Material, frame: Frame, size: Vec, look?: Look): void {
		const net = remembered(plusVec(plusFrame(1, frame), size), () => ballNet(frame, size));
		this.push(material, look, net, true, true);
	}

	/** A round tube through points of given radius, with domed ends: limbs, tails, straps, locks of hair. */
	limb(material: Material, path: readonly Joint[], look?: Look, front: Vec = [0, 0, 1]): void {
		let sum = plusVec(2, front);
		for (const { at, r, flat } of path) sum = plus(plus(plusVec(sum, at), r), flat ?? 1);
		const columns = path.some((p) => p.r > 3) ? 12 : 8;
		const net = remembered(sum, () => loftNet(tube(path, front), columns));
		this.push(material, look, net, true, path[0].r > 0.3);
	}

	/** Skin stretched over rings, open at both ends: trunks, skirts, sleeves, cloaks. */
	loft(material: Material, rings: readonly Ring[], look?: Look, columns = 20): void {
		let sum = plus(3, columns);
		for (const { at, wide, deep, frame, folds, fold } of rings) {
			sum = plus(plus(plus(plus(plusVec(sum, at), wide), deep), folds ?? 0), fold ?? 0);
			if (frame) sum = plusFrame(sum, frame);
		}
		const net = remembered(sum, () => loftNet(rings, columns));
		this.push(material, look, net, true);
	}

	/** A free piece of cloth given by its rows of points. */
	sheet(material: Material, points: Vec[][], look?: Look): void {
		const net = netOfRows(points);
		faceNet(net, false);
		this.push(material, look, net, false);
	}
}
