// Solids as nets of points: every ball, limb, skirt, cape and lock of hair is one net, built anew for each pose.

import type { Material } from "./materials";
import { add, type Frame, frameAlong, scale, sub, unit, type Vec } from "./space";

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

export interface Look {
	group?: number;
	lift?: number;
}

/** One cross-section of a loft: its middle, and its half widths to the side and to the front. */
export interface Ring {
	at: Vec;
	wide: number;
	deep: number;
	/** Leans the ring's plane; without it rings lie square to the loft's own axis. */
	frame?: Frame;
	/** Folds in cloth: how many, how deep (a share of the radius). */
	folds?: number;
	fold?: number;
}

const balls = new Map<number, Vec[][]>();

/** All balls are stretched from these few. */
function unitBall(rows: number, columns: number): Vec[][] {
	const key = rows * 100 + columns;
	let net = balls.get(key);
	if (!net) {
		net = Array.from({ length: rows + 1 }, (_, i) => {
			const up = Math.cos((i / rows) * Math.PI);
			const out = Math.sin((i / rows) * Math.PI);
			return Array.from({ length: columns }, (_, j): Vec => {
				const a = (j / columns) * 2 * Math.PI;
				return [Math.sin(a) * out, up, Math.cos(a) * out];
			});
		});
		balls.set(key, net);
	}
	return net;
}

export class Sculpture {
	readonly solids: Solid[] = [];
	private nextGroup = 1000;

	private push(
		material: Material,
		look: Look | undefined,
		points: Vec[][],
		normals: Vec[][],
		ring: boolean,
		closed = false,
	): void {
		this.solids.push({
			material,
			group: look?.group ?? this.nextGroup++,
			lift: look?.lift ?? 0,
			points,
			normals,
			ring,
			closed,
		});
	}

	/** An egg: `size` holds its half widths along the frame's axes. */
	ball(material: Material, frame: Frame, size: Vec, look?: Look): void {
		const net = unitBall(size[1] > 6 ? 10 : 7, size[0] > 6 ? 18 : 12);
		const points = net.map((row) => row.map((p) => frame.at(p[0] * size[0], p[1] * size[1], p[2] * size[2])));
		const normals = net.map((row) => row.map((p) => unit(frame.way(p[0] / size[0], p[1] / size[1], p[2] / size[2]))));
		this.push(material, look, points, normals, true, true);
	}

	/** A round tube through points of given radius, with domed ends: limbs, tails, straps, locks of hair. */
	limb(
		material: Material,
		path: readonly { at: Vec; r: number; flat?: number }[],
		look?: Look,
		front: Vec = [0, 0, 1],
	): void {
		const rings: Ring[] = [];
		const last = path.length - 1;
		const ringAt = (at: Vec, along: Vec, r: number, flat: number): Ring => ({
			at,
			wide: r,
			deep: r * flat,
			frame: frameAlong(at, along, front),
		});
		path.forEach((p, i) => {
			const before = path[Math.max(0, i - 1)].at;
			const after = path[Math.min(last, i + 1)].at;
			const along = unit(sub(after, before));
			const flat = p.flat ?? 1;
			if (i === 0 && p.r > 0.3) {
				rings.push(ringAt(sub(p.at, scale(along, p.r)), along, 0.01, flat));
				rings.push(ringAt(sub(p.at, scale(along, p.r * 0.7)), along, p.r * 0.7, flat));
			}
			rings.push(ringAt(p.at, along, Math.max(0.01, p.r), flat));
			if (i === last && p.r > 0.3) {
				rings.push(ringAt(add(p.at, scale(along, p.r * 0.7)), along, p.r * 0.7, flat));
				rings.push(ringAt(add(p.at, scale(along, p.r)), along, 0.01, flat));
			}
		});
		this.loft(material, rings, look, path.some((p) => p.r > 3) ? 12 : 8, path[0].r > 0.3);
	}

	/** Skin stretched over rings, open at both ends: trunks, skirts, sleeves, cloaks. */
	loft(material: Material, rings: readonly Ring[], look?: Look, columns = 20, closed = false): void {
		const points = rings.map((ring, i) => {
			const frame =
				ring.frame ??
				frameAlong(ring.at, sub(rings[Math.min(rings.length - 1, i + 1)].at, rings[Math.max(0, i - 1)].at), [0, 0, 1]);
			const row: Vec[] = [];
			for (let j = 0; j < columns; j++) {
				const a = (j / columns) * 2 * Math.PI;
				const k = 1 + (ring.fold ?? 0) * Math.cos(a * (ring.folds ?? 0));
				row.push(add(ring.at, frame.way(Math.sin(a) * ring.wide * k, 0, Math.cos(a) * ring.deep * k)));
			}
			return row;
		});
		const middles = rings.map((ring) => ring.at);
		this.push(material, look, points, netNormals(points, true, middles), true, closed);
	}

	/** A free piece of cloth given by its rows of points. */
	sheet(material: Material, points: Vec[][], look?: Look): void {
		this.push(material, look, points, netNormals(points, false), false);
	}
}

/** Normals from a net's neighbours; rings point away from their middles. */
function netNormals(points: Vec[][], ring: boolean, middles?: readonly Vec[]): Vec[][] {
	const rows = points.length;
	return points.map((row, i) => {
		const above = points[Math.max(0, i - 1)];
		const below = points[Math.min(rows - 1, i + 1)];
		const middle = middles?.[i];
		const last = row.length - 1;
		return row.map((p, j) => {
			const left = row[j > 0 ? j - 1 : ring ? last : 0];
			const right = row[j < last ? j + 1 : ring ? 0 : last];
			const [up, down] = [above[j], below[j]];
			const ax = right[0] - left[0];
			const ay = right[1] - left[1];
			const az = right[2] - left[2];
			const dx = down[0] - up[0];
			const dy = down[1] - up[1];
			const dz = down[2] - up[2];
			const x = ay * dz - az * dy;
			const y = az * dx - ax * dz;
			const z = ax * dy - ay * dx;
			const long = Math.sqrt(x * x + y * y + z * z);
			let k = 1 / (long || 1);
			if (middle) {
				const ox = p[0] - middle[0];
				const oy = p[1] - middle[1];
				const oz = p[2] - middle[2];
				if (long < 1e-5 || Math.sqrt(ox * ox + oy * oy + oz * oz) < 0.05)
					return unit(sub(middle, middles[i === 0 ? 1 : i - 1]));
				if (x * ox + y * oy + z * oz < 0) k = -k;
			}
			return [x * k, y * k, z * k];
		});
	});
}
