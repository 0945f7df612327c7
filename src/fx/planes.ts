// What effects are painted on: quads, walls, strips and sheets, each with its own picture, colour and place. They are no
// meshes of the engine; once a frame all that are shown are sorted and painted together.

import { Color3, Matrix, type Scene, type Texture, Vector3 } from "../engine/core";
import { Blend, PicturePainter } from "../engine/picture-painter";
import type { Point } from "./effect";

export { Blend };

/** Effects are drawn over the world. The engine empties the depth buffer before each group. */
const GROUP = 2;

export interface Outline {
	/** Three numbers for each corner. */
	readonly corners: Float32Array;
	/** What of the picture each corner shows. */
	readonly uvs: Float32Array;
	/** Four corners for each quad, told around it. */
	readonly quads: ArrayLike<number>;
}

/** The whole picture, one unit wide and high; its corners are told from the upper left one clockwise. */
const QUAD: Outline = {
	corners: new Float32Array([-0.5, 0.5, 0, 0.5, 0.5, 0, 0.5, -0.5, 0, -0.5, -0.5, 0]),
	uvs: new Float32Array([0, 1, 1, 1, 1, 0, 0, 0]),
	quads: [0, 1, 2, 3],
};

/** It turns to the camera, lies on the ground, or stands as it is told. */
type Stance = "facing" | "flat" | "free";

export class EffectPlane {
	readonly tint = Color3.White();
	opacity = 1;
	blend = Blend.Light;
	/** The higher covers the lower; among equals the nearer the farther, then the later the earlier. */
	order = Number.MAX_VALUE;
	isShown = true;
	readonly position = new Vector3();
	/** In radians, of one that stands as it is told. */
	readonly rotation = new Vector3();
	/** How its width and its height lie in the view or on the ground: to the right, and up or away. */
	wideX = 1;
	wideY = 0;
	highX = 0;
	highY = 1;
	/** How far its middle is moved there. */
	right = 0;
	up = 0;
	corners: Float32Array;
	uvs: Float32Array;
	/** How much one sees of each corner. */
	seen: Float32Array | undefined;
	/** From the camera, in this frame. */
	distance = 0;

	constructor(
		readonly name: string,
		public picture: Texture | null,
		readonly stance: Stance = "facing",
		readonly outline = QUAD,
	) {
		this.corners = outline.corners;
		this.uvs = outline.uvs;
	}

	/** Shows it at a point, so wide and high, turned against the clock. */
	lay({ x, y, z }: Point, wide: number, high: number, turn = 0, right = 0, up = 0): void {
		const cos = Math.cos(turn);
		const sin = Math.sin(turn);
		this.position.set(x, y, z);
		this.wideX = wide * cos;
		this.wideY = wide * sin;
		this.highX = -high * sin;
		this.highY = high * cos;
		this.right = right;
		this.up = up;
		this.isShown = true;
	}
}

type Axis = [x: number, y: number, z: number];
const EAST: Axis = [1, 0, 0];
const NORTH: Axis = [0, 0, 1];

export class Planes {
	private readonly all = new Set<EffectPlane>();
	private readonly inOrder: EffectPlane[] = [];
	private painter: PicturePainter | undefined;
	private idleSince = 0;
	private readonly right: Axis = [1, 0, 0];
	private readonly upward: Axis = [0, 1, 0];
	private readonly turned = new Matrix();

	constructor(private readonly scene: Scene) {
		scene.onBeforeActiveMeshesEvaluationObservable.add(() => this.paint());
	}

	add(plane: EffectPlane): EffectPlane {
		this.all.add(plane);
		return plane;
	}

	remove(plane: EffectPlane): void {
		this.all.delete(plane);
	}

	/** Has everything compiled before the first effect needs it. */
	prepare(): void {
		this.painter ??= new PicturePainter(this.scene, GROUP);
	}

	get shown(): EffectPlane[] {
		return [...this.all].filter(({ isShown }) => isShown);
	}

	/** Draws in the last frame. */
	get draws(): number {
		return this.painter?.draws ?? 0;
	}

	/** Gives back what painting needs, once nothing has been painted since the given time. */
	release(now: number, before: number): void {
		if (this.all.size || !this.idleSince) this.idleSince = now;
		else if (this.idleSince < before) {
			this.painter?.dispose();
			this.painter = undefined;
		}
	}

	private paint(): void {
		const { scene, inOrder, all } = this;
		const camera = scene.activeCamera;
		inOrder.length = 0;
		if (camera) {
			const { x, y, z } = camera.globalPosition;
			for (const plane of all) {
				if (!plane.isShown || plane.opacity <= 0 || !plane.picture?.isReady()) continue;
				const { position } = plane;
				plane.distance = Math.hypot(position.x - x, position.y - y, position.z - z);
				inOrder.push(plane);
			}
		}
		if (!inOrder.length && !this.draws) return;
		this.prepare();
		const painter = this.painter!;
		painter.begin();
		if (inOrder.length) {
			const { m } = scene.getViewMatrix();
			for (let axis = 0; axis < 3; axis++) {
				this.right[axis] = m[axis * 4]!;
				this.upward[axis] = m[axis * 4 + 1]!;
			}
			// Equals stay in the order in which they were added.
			inOrder.sort((a, b) => a.order - b.order || b.distance - a.distance);
			for (const plane of inOrder) this.paintOne(painter, plane);
		}
		painter.end();
	}

	private paintOne(painter: PicturePainter, plane: EffectPlane): void {
		const { picture, blend, tint, opacity, position, corners, uvs, seen, outline, stance } = plane;
		const { quads } = outline;
		if (!painter.take(picture!, blend, tint.r, tint.g, tint.b, opacity, quads.length / 4)) return;
		let { x, y, z } = position;
		// Where the corners' own axes point in the world.
		let ax: number;
		let ay: number;
		let az: number;
		let bx: number;
		let by: number;
		let bz: number;
		let cx = 0;
		let cy = 0;
		let cz = 0;
		if (stance === "free") {
			const { rotation } = plane;
			Matrix.RotationYawPitchRollToRef(rotation.y, rotation.x, rotation.z, this.turned);
			const { m } = this.turned;
			ax = m[0]!;
			ay = m[1]!;
			az = m[2]!;
			bx = m[4]!;
			by = m[5]!;
			bz = m[6]!;
			cx = m[8]!;
			cy = m[9]!;
			cz = m[10]!;
		} else {
			const [rx, ry, rz] = stance === "flat" ? EAST : this.right;
			const [ux, uy, uz] = stance === "flat" ? NORTH : this.upward;
			const { wideX, wideY, highX, highY, right, up } = plane;
			ax = wideX * rx + wideY * ux;
			ay = wideX * ry + wideY * uy;
			az = wideX * rz + wideY * uz;
			bx = highX * rx + highY * ux;
			by = highX * ry + highY * uy;
			bz = highX * rz + highY * uz;
			x += right * rx + up * ux;
			y += right * ry + up * uy;
			z += right * rz + up * uz;
		}
		for (let i = 0; i < quads.length; i++) {
			const corner = quads[i]!;
			const u = corners[corner * 3]!;
			const v = corners[corner * 3 + 1]!;
			const w = corners[corner * 3 + 2]!;
			if (seen) painter.fade(opacity * seen[corner]!);
			painter.corner(
				x + u * ax + v * bx + w * cx,
				y + u * ay + v * by + w * cy,
				z + u * az + v * bz + w * cz,
				uvs[corner * 2]!,
				uvs[corner * 2 + 1]!,
			);
		}
	}
}
