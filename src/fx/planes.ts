// What effects are painted on: quads, walls and strips. One that has served is put aside for the next effect, since making
// a mesh takes longer than drawing it for a second.

import {
	type AbstractMesh,
	Constants,
	Matrix,
	Mesh,
	type Scene,
	type Texture,
	VertexBuffer,
	VertexData,
} from "../engine/core";
import { drawOrders, setDrawOrders, usualOrder } from "../engine/draw-order";
import { EffectPaint } from "../engine/effect-paint";
import { clock } from "../shell/clock";
import type { Point } from "./effect";

/** Effects are drawn over the world. The engine empties the depth buffer before each group. */
const GROUP = 2;

export interface Outline {
	positions: Float32Array;
	uvs: Float32Array;
	indices: readonly number[];
	/** Four numbers for each corner. */
	colors?: Float32Array;
}

/** The whole picture upright; corners are told from the upper left one clockwise. */
const QUAD: Outline = {
	positions: new Float32Array([-0.5, 0.5, 0, 0.5, 0.5, 0, 0.5, -0.5, 0, -0.5, -0.5, 0]),
	uvs: new Float32Array([0, 1, 1, 1, 1, 0, 0, 0]),
	indices: [0, 1, 2, 0, 2, 3],
};

type Axis = [x: number, y: number, z: number];

/** Where the camera is, and what it sees as right and up. */
interface Look {
	eye: Axis;
	right: Axis;
	up: Axis;
}

const EAST: Axis = [1, 0, 0];
const NORTH: Axis = [0, 0, 1];

/** A quad's own plane: how its width and height are laid in it, and how far its middle is moved. */
export interface Laying {
	wideX: number;
	wideY: number;
	highX: number;
	highY: number;
	right: number;
	up: number;
}

export class EffectPlane extends Mesh {
	readonly paint: EffectPaint;
	/** Where its corners are; `redraw` shows a change. */
	readonly corners: Float32Array;
	readonly uvs: Float32Array;
	readonly colors: Float32Array | undefined;
	/** Of two at the same distance, the one taken later is drawn later. */
	turn = 0;
	idleSince = 0;
	/** Its corners are others than its outline's. */
	isBent = false;
	private isFlat = false;
	private distance = 0;
	private readonly laid = new Matrix();

	constructor(
		scene: Scene,
		readonly kind: string,
		readonly outline: Outline,
		private readonly look: Look,
	) {
		super("", scene);
		const data = new VertexData();
		data.positions = this.corners = outline.positions.slice();
		data.uvs = this.uvs = outline.uvs.slice();
		data.indices = [...outline.indices];
		if (outline.colors) data.colors = this.colors = outline.colors.slice();
		data.applyToMesh(this, true);
		this.isPickable = false;
		this.alwaysSelectAsActiveMesh = true;
		this.doNotSyncBoundingInfo = true;
		this.renderingGroupId = GROUP;
		this.material = this.paint = new EffectPaint(scene);
	}

	// The engine's own ways of changing a mesh's corners prepare it anew each time.

	redraw(): void {
		this.geometry!.getVertexBuffer(VertexBuffer.PositionKind)!.updateDirectly(this.corners, 0);
	}

	redrawPicture(): void {
		this.geometry!.getVertexBuffer(VertexBuffer.UVKind)!.updateDirectly(this.uvs, 0);
	}

	redrawColors(): void {
		this.geometry!.getVertexBuffer(VertexBuffer.ColorKind)!.updateDirectly(this.colors!, 0);
	}

	show(isShown: boolean): void {
		if (this.isEnabled(false) !== isShown) this.setEnabled(isShown);
	}

	/** Places it at a point, facing the camera or flat on the ground, without changing its corners. */
	lay({ x, y, z }: Point, { wideX, wideY, highX, highY, right, up }: Laying): void {
		const { eye } = this.look;
		const [rx, ry, rz] = this.isFlat ? EAST : this.look.right;
		const [ux, uy, uz] = this.isFlat ? NORTH : this.look.up;
		Matrix.FromValuesToRef(
			...([wideX * rx + wideY * ux, wideX * ry + wideY * uy, wideX * rz + wideY * uz, 0] as const),
			...([highX * rx + highY * ux, highX * ry + highY * uy, highX * rz + highY * uz, 0] as const),
			...([0, 0, 1, 0] as const),
			...([x + right * rx + up * ux, y + right * ry + up * uy, z + right * rz + up * uz, 1] as const),
			this.laid,
		);
		this.distance = Math.hypot(x - eye[0], y - eye[1], z - eye[2]);
		if (!this.isWorldMatrixFrozen) this.freezeWorldMatrix(this.laid);
	}

	get farness(): number {
		if (this.isWorldMatrixFrozen) return this.distance;
		const { x, y, z } = this.position;
		const { eye } = this.look;
		return Math.hypot(x - eye[0], y - eye[1], z - eye[2]);
	}

	/** As good as new. */
	renew(name: string, texture: Texture | null, ground: boolean): void {
		this.name = name;
		if (this.isBent) {
			this.corners.set(this.outline.positions);
			this.redraw();
			this.isBent = false;
		}
		if (this.uvs.some((value, at) => value !== this.outline.uvs[at])) {
			this.uvs.set(this.outline.uvs);
			this.redrawPicture();
		}
		if (this.isWorldMatrixFrozen) this.unfreezeWorldMatrix();
		this.isFlat = ground;
		this.position.setAll(0);
		this.scaling.setAll(1);
		this.rotation.set(ground ? Math.PI / 2 : 0, 0, 0);
		this.billboardMode = ground ? Mesh.BILLBOARDMODE_NONE : Mesh.BILLBOARDMODE_ALL;
		this.alphaIndex = Number.MAX_VALUE;
		this.show(true);
		const { paint } = this;
		paint.name = `${name}_material`;
		paint.picture = texture;
		paint.tint.set(1, 1, 1);
		paint.opacity = 1;
		paint.alphaMode = Constants.ALPHA_ADD;
		paint.depthFunction = 0;
	}
}

export class Planes {
	private readonly idle: EffectPlane[] = [];
	private readonly look: Look = { eye: [0, 0, 0], right: [1, 0, 0], up: [0, 1, 0] };
	private turns = 0;

	constructor(private readonly scene: Scene) {
		const before = drawOrders(scene, GROUP);
		const others = before.transparent ?? usualOrder;
		setDrawOrders(scene, GROUP, {
			...before,
			transparent(a, b) {
				const left = a.getMesh();
				const right = b.getMesh();
				if (!(left instanceof EffectPlane && right instanceof EffectPlane)) return others(a, b);
				return left.alphaIndex - right.alphaIndex || right.farness - left.farness || left.turn - right.turn;
			},
		});
	}

	/** Turns what will be laid toward the camera. */
	lookFromCamera(): void {
		const camera = this.scene.activeCamera;
		if (!camera) return;
		const { m } = camera.getViewMatrix();
		const { eye, right, up } = this.look;
		camera.globalPosition.toArray(eye);
		for (let axis = 0; axis < 3; axis++) {
			right[axis] = m[axis * 4]!;
			up[axis] = m[axis * 4 + 1]!;
		}
	}

	/** Flat on the ground, or always facing the camera. Planes of one kind have the same outline. */
	take(
		name: string,
		texture: Texture | null,
		ground = false,
		kind = "quad",
		outline = (): Outline => QUAD,
	): EffectPlane {
		const at = this.idle.findLastIndex((plane) => plane.kind === kind);
		const plane = at < 0 ? new EffectPlane(this.scene, kind, outline(), this.look) : this.idle.splice(at, 1)[0]!;
		plane.turn = ++this.turns;
		plane.renew(name, texture, ground);
		return plane;
	}

	/** Has the way of drawing compiled before the first effect needs it. */
	prepare(): void {
		const plane = this.take("hvEffect", null);
		plane.paint.compileFor(plane);
		this.putAside(plane, clock());
	}

	/** Takes back one of its own; any other mesh is disposed of with its material. */
	putAside(mesh: AbstractMesh, now: number): void {
		if (mesh.isDisposed()) return;
		if (mesh instanceof EffectPlane) {
			mesh.show(false);
			mesh.idleSince = now;
			this.idle.push(mesh);
			return;
		}
		mesh.material?.dispose();
		mesh.dispose();
	}

	/** Lets those go that have lain aside since before the given time. */
	release(before: number): void {
		let left = 0;
		for (const plane of this.idle) {
			if (plane.idleSince >= before) this.idle[left++] = plane;
			else {
				plane.paint.dispose();
				plane.dispose();
			}
		}
		this.idle.length = left;
	}
}
