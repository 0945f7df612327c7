// Everyone who is drawn as pixel art: players, creatures, and what they wear. Each figure keeps planes of its own, which
// are moved, tinted and tapped like any mesh, but the engine doesn't draw them one by one. Once a frame all that are in
// sight are laid out anew, the farthest first, and painted in a few draws.
//
// A figure is drawn as tall as it was painted, standing straight on its spot, though the camera looks down on its
// upright planes.

import type { Buffer } from "@babylonjs/core/Buffers/buffer";
import { BoundingInfo } from "@babylonjs/core/Culling/boundingInfo";
import type { Material } from "@babylonjs/core/Materials/material";
import { StandardMaterial } from "@babylonjs/core/Materials/standardMaterial";
import { Vector3 } from "@babylonjs/core/Maths/math.vector";
import type { AbstractMesh } from "@babylonjs/core/Meshes/abstractMesh";
import { CreatePlaneVertexData } from "@babylonjs/core/Meshes/Builders/planeBuilder";
import { Geometry } from "@babylonjs/core/Meshes/geometry";
import { Mesh } from "@babylonjs/core/Meshes/mesh";
import { SubMesh } from "@babylonjs/core/Meshes/subMesh";
import type { Scene } from "@babylonjs/core/scene";
import { CORNER_PARTS, createFigurePaint, MOST_ARTS, type Painted, type Sight } from "./crowd-paint";
import { pickAsSeen } from "./crowd-picking";
import { type CrowdPlane, edgesOf, type Plane, PlaneNumbers } from "./crowd-planes";
import { isCurtainClosed } from "./curtain";
import { transparentInSight } from "./draw-order";
import { type InternalTexture, ON_ITS_EDGE, PixelArtTexture, type Stance } from "./pixel-art";
import { CORNERS, createQuads } from "./quads";
import { STANDING_HEIGHT } from "./standing";

/** Where a figure stands in this frame. */
interface Figure {
	readonly x: number;
	/** The ground below it. */
	readonly y: number;
	readonly z: number;
	/** Of the shade at its feet; 0 for none. */
	readonly shade: number;
}

interface Standing extends Figure {
	x: number;
	y: number;
	z: number;
	shade: number;
	readonly root: Mesh;
	readonly planes: Plane[];
	/** The plane that it began with. */
	body: Plane | undefined;
	stance: Stance | undefined;
	/** The same as its stance, for this frame. */
	middle: number;
	feet: number;
	distance: number;
	inSight: boolean;
}

/** A stretch of the crowd with nothing else between. */
interface Run extends Painted {
	readonly arts: PixelArtTexture[];
	readonly pixels: InternalTexture[];
	readonly subMesh: SubMesh;
	readonly bounds: BoundingInfo;
}

const MOST_PLANES = 2048;

/** No figure reaches farther from its middle. */
const REACH = 5;
/** Who is hidden or fading away casts no shade. */
const CLEARLY_SEEN = 0.6;

class Crowd {
	private readonly figures = new Map<AbstractMesh, Standing>();
	/** Kept in the order of the last frame, which is nearly that of this one. */
	private readonly inOrder: Standing[] = [];
	readonly inSight: Standing[] = [];
	private readonly laid = new PlaneNumbers(MOST_PLANES);
	private readonly buffer: Buffer;
	private readonly mesh: Mesh;
	private readonly material: StandardMaterial;
	private readonly sight: Sight;
	private readonly runs: Run[] = [];
	private readonly painted = new WeakMap<SubMesh, Run>();
	private readonly others: number[] = [];
	/** What the camera sees lies on the inner side of each: the plane's direction, then its distance. */
	private readonly walls = new Float64Array(6 * 4);
	private readonly rest = { data: [] as AbstractMesh[], length: 0 };
	/** How many meshes there were when `rest` was listed; -1 when it no longer holds. */
	private lookedAt = -1;

	constructor(private readonly scene: Scene) {
		const { mesh, buffer } = createQuads("crowd", scene, this.laid.numbers, CORNER_PARTS);
		this.mesh = mesh;
		this.buffer = buffer;
		Object.defineProperty(this.mesh, "isBlocked", { value: true });
		const { material, sight } = createFigurePaint(scene, (subMesh) => this.painted.get(subMesh)!);
		this.material = material;
		this.sight = sight;
		this.mesh.material = material;
		this.mesh.subMeshes = [];
		// Whoever waits for the scene waits for the crowd's shader.
		this.mesh.subMeshes = [this.addRun().subMesh];
		scene.getActiveMeshCandidates = () => this.drawnByEngine();
		scene.onMeshRemovedObservable.add(() => (this.lookedAt = -1));
		scene.onAfterActiveMeshesEvaluationObservable.add(() => this.layOut());
	}

	/** What the engine looks through before each frame. Most of the scene are the crowd's planes, which it would pass over. */
	private drawnByEngine(): typeof this.rest {
		const { rest, scene } = this;
		const { meshes } = scene;
		if (this.lookedAt !== meshes.length) {
			this.lookedAt = meshes.length;
			rest.data.length = 0;
			for (const mesh of meshes) if (!mesh.isBlocked) rest.data.push(mesh);
			rest.length = rest.data.length;
		}
		return rest;
	}

	private addRun(): Run {
		const subMesh = new SubMesh(0, 0, MOST_PLANES * CORNERS, 0, 0, this.mesh, this.mesh, false);
		const bounds = new BoundingInfo(Vector3.Zero(), Vector3.Zero());
		subMesh.setBoundingInfo(bounds);
		const run: Run = { subMesh, bounds, arts: [], pixels: [] };
		this.painted.set(subMesh, run);
		this.runs.push(run);
		return run;
	}

	join(mesh: Mesh, order: number, stance?: Stance): CrowdPlane {
		this.lookedAt = -1;
		const root = (mesh.parent as Mesh | null) ?? mesh;
		let figure = this.figures.get(root);
		if (!figure) {
			figure = {
				root,
				planes: [],
				body: undefined,
				stance,
				inSight: false,
				x: 0,
				y: 0,
				z: 0,
				middle: 0,
				feet: 0,
				shade: 0,
				distance: 0,
			};
			this.figures.set(root, figure);
			this.inOrder.push(figure);
			leaveToCrowd(root);
		}
		if (mesh !== root) leaveToCrowd(mesh);
		const standing = figure;
		pickAsSeen(mesh, () => stand(standing));
		// Planes may share their shape, but each shows a part of its own.
		const corners = new Float32Array(mesh.getVerticesData("uv")!);
		const plane: Plane = { mesh, order, corners, edges: undefined };
		// Bodies shrink when they become children's, and shake under some effects.
		const { setVerticesData } = mesh;
		mesh.setVerticesData = (...given) => {
			plane.edges = undefined;
			return setVerticesData.apply(mesh, given);
		};
		const { planes } = figure;
		planes.push(plane);
		if (planes.length === 1) figure.body = plane;
		mesh.onDisposeObservable.addOnce(() => {
			planes.splice(planes.indexOf(plane), 1);
			if (figure.body === plane) figure.body = planes[0];
			if (planes.length) return;
			this.figures.delete(root);
			this.inOrder.splice(this.inOrder.indexOf(figure), 1);
		});
		return plane;
	}

	private layOut(): void {
		const { scene, inOrder, inSight } = this;
		const camera = scene.activeCamera;
		inSight.length = 0;
		if (!camera || !inOrder.length || isCurtainClosed()) return;
		const eye = camera.globalPosition;
		const { walls } = this;
		scene.frustumPlanes.forEach(({ normal, d }, i) => {
			walls[i * 4] = normal.x;
			walls[i * 4 + 1] = normal.y;
			walls[i * 4 + 2] = normal.z;
			walls[i * 4 + 3] = d;
		});
		const { x, y, z } = eye;
		for (const figure of inOrder) findStanding(figure, x, y, z, walls);
		inOrder.sort(farFirst);
		let planes = 0;
		for (const figure of inOrder) {
			if (!figure.inSight) continue;
			planes += figure.planes.length;
			inSight.push(figure);
		}
		// Where there is no end of people, the farthest can be spared.
		while (planes > MOST_PLANES) planes -= inSight.shift()!.planes.length;
		if (!inSight.length) return;

		const { m: view } = scene.getViewMatrix();
		const { figureFacing, figureRight, figureUp, figureEye } = this.sight;
		const flat = Math.hypot(view[2]!, view[10]!) || 1;
		figureFacing[0] = -view[2]! / flat;
		figureFacing[2] = -view[10]! / flat;
		figureRight[0] = view[0]!;
		figureRight[2] = view[8]!;
		for (let axis = 0; axis < 3; axis++) figureUp[axis] = view[axis * 4 + 1]!;
		eye.toArray(figureEye);
		this.paint(eye);
	}

	/** Lays the planes out, and cuts the crowd where something else stands between or a draw has its fill of textures. */
	private paint(eye: Vector3): void {
		const others = transparentInSight(this.scene, eye, this.others);
		let next = 0;
		let runs = 0;
		let run: Run | undefined;
		let written = 0;
		const end = (): void => {
			if (run) run.subMesh.indexCount = written * 6 - run.subMesh.indexStart;
			run = undefined;
		};
		const begin = ({ x, y, z }: Standing): Run => {
			end();
			const begun = this.runs[runs++] ?? this.addRun();
			begun.arts.length = begun.pixels.length = 0;
			begun.subMesh.indexStart = written * 6;
			// The engine sorts by this among whatever else is transparent.
			begun.bounds.boundingSphere.centerWorld.set(x, y + STANDING_HEIGHT, z);
			return begun;
		};
		for (const figure of this.inSight) {
			while (next < others.length && others[next]! > figure.distance) {
				next++;
				end();
			}
			for (const plane of inDrawOrder(figure.planes)) {
				const art = shownOn(plane.mesh);
				const pixels = art?.getInternalTexture();
				if (!art || !pixels?.isReady || !art.placing[0]) continue;
				run ??= begin(figure);
				let number = run.pixels.indexOf(pixels);
				if (number < 0) {
					if (run.arts.length === MOST_ARTS) run = begin(figure);
					number = run.arts.push(art) - 1;
					run.pixels.push(pixels);
				}
				this.laid.write(written++, figure, plane, art, pixels, number);
			}
		}
		end();
		if (!written) return;
		this.buffer.updateDirectly(this.laid.numbers, 0, written * CORNERS);
		for (let i = 0; i < runs; i++)
			this.scene.renderingManager.dispatch(this.runs[i]!.subMesh, this.mesh, this.material);
	}
}

const farFirst = (a: Standing, b: Standing): number =>
	// Two on the same spot keep to the order in which they came.
	b.distance - a.distance || a.root.uniqueId - b.root.uniqueId;

function artOn(mesh: Mesh): PixelArtTexture | undefined {
	const texture = (mesh.material as StandardMaterial | null)?.diffuseTexture;
	return texture instanceof PixelArtTexture ? texture : undefined;
}

/** What a plane of somebody in sight shows now; nothing while it is hidden. */
const shownOn = (mesh: Mesh): PixelArtTexture | undefined =>
	mesh.isVisible && mesh.isEnabled(false) && mesh.visibility > 0 ? artOn(mesh) : undefined;

/** What is worn stands as its wearer does. */
const stanceOf = ({ body, stance }: Standing): Stance => stance ?? artOn(body!.mesh)?.stance ?? ON_ITS_EDGE;

function stand(figure: Standing, { middle, feet } = stanceOf(figure)): Standing {
	const { x, y, z } = figure.root.position;
	figure.x = x;
	figure.y = y - middle;
	figure.z = z;
	figure.middle = middle;
	figure.feet = feet;
	return figure;
}

function findStanding(figure: Standing, eyeX: number, eyeY: number, eyeZ: number, walls: Float64Array): void {
	const { root, body } = figure;
	figure.inSight = false;
	if (!root.isEnabled()) return;
	const { x, y, z } = root.position;
	for (let wall = 0; wall < walls.length; wall += 4) {
		if (walls[wall]! * x + walls[wall + 1]! * y + walls[wall + 2]! * z + walls[wall + 3]! < -REACH) return;
	}
	const stance = stanceOf(figure);
	stand(figure, stance);
	// As far away as a player's middle there would be, so that what lies at the feet is drawn before.
	const away = figure.y + STANDING_HEIGHT - eyeY;
	figure.distance = Math.sqrt((x - eyeX) ** 2 + away ** 2 + (z - eyeZ) ** 2);
	const { mesh } = body!;
	const clear = mesh.isVisible && (mesh.material as StandardMaterial).alpha * mesh.visibility >= CLEARLY_SEEN;
	const width = Math.abs(edgesOf(body!)[2] * mesh.scaling.x * (mesh === root ? 1 : root.scaling.x));
	figure.shade = clear ? width * stance.shade : 0;
	figure.inSight = true;
}

/** Sorts a figure's few planes where they lie. */
function inDrawOrder(planes: Plane[]): readonly Plane[] {
	for (let i = 1; i < planes.length; i++) {
		const plane = planes[i]!;
		let at = i;
		while (at > 0 && planes[at - 1]!.order > plane.order) {
			planes[at] = planes[at - 1]!;
			at--;
		}
		planes[at] = plane;
	}
	return planes;
}

/**
 * The engine passes the mesh over when it gathers what to draw. Whoever asks for its place in the world still gets the
 * present one.
 */
function leaveToCrowd(mesh: Mesh): void {
	if (mesh.isBlocked) return;
	Object.defineProperty(mesh, "isBlocked", { value: true });
	mesh.isReady = () => true;
	const { getBoundingInfo } = mesh;
	mesh.getBoundingInfo = () => {
		mesh.computeWorldMatrix();
		return getBoundingInfo.call(mesh);
	};
}

const crowds = new WeakMap<Scene, Crowd>();

function crowdOf(scene: Scene): Crowd {
	let crowd = crowds.get(scene);
	if (!crowd) crowds.set(scene, (crowd = new Crowd(scene)));
	return crowd;
}

const shapes = new WeakMap<Scene, Map<number, Geometry>>();

function shapeOf(size: number, scene: Scene): Geometry {
	let known = shapes.get(scene);
	if (!known) shapes.set(scene, (known = new Map()));
	let shape = known.get(size);
	// It goes with the last one who has it.
	if (!shape || shape.isDisposed()) {
		shape = new Geometry(`figure${size}`, scene, CreatePlaneVertexData({ size }));
		known.set(size, shape);
	}
	return shape;
}

/** A plane for a figure, or for a part of one. All of a size share their shape, but for those who are given another. */
export class FigurePlane extends Mesh {
	private hasOwnShape = false;

	constructor(name: string, size: number, scene: Scene) {
		super(name, scene);
		shapeOf(size, scene).applyToMesh(this);
	}

	override setVerticesData(...given: Parameters<Mesh["setVerticesData"]>): this {
		if (!this.hasOwnShape) {
			this.hasOwnShape = true;
			this.geometry!.copy(this.name).applyToMesh(this);
		}
		super.setVerticesData(...given);
		return this;
	}
}

/** What a plane of the crowd is painted with. */
export function figureMaterial(name: string, scene: Scene): StandardMaterial {
	const material = new StandardMaterial(name, scene);
	leaveUntold(material);
	material.useAlphaFromDiffuseTexture = true;
	material.backFaceCulling = false;
	material.specularColor.set(0, 0, 0);
	return material;
}

/** At every change of picture the engine would look through the whole scene for who draws with it. */
function leaveUntold(material: Material): void {
	material.blockDirtyMechanism = true;
}

/**
 * Draws a plane, whose texture is pixel art, with everyone else. It belongs to the figure that it hangs from, or is one
 * itself; that turns about its upright axis to the camera.
 */
export function joinCrowd(plane: Mesh, order = 0, stance?: Stance): CrowdPlane {
	if (plane.material) leaveUntold(plane.material);
	return crowdOf(plane.getScene()).join(plane, order, stance);
}

/** Everyone in the frame that is about to be drawn, the farthest first. The list is the same at every call. */
export const figuresInSight = (scene: Scene): readonly Figure[] => crowdOf(scene).inSight;
