// The planes of a crowd as the graphics card reads them: four corners each, in numbers that are new in every frame.

import type { StandardMaterial } from "@babylonjs/core/Materials/standardMaterial";
import type { Mesh } from "@babylonjs/core/Meshes/mesh";
import { CORNER_PARTS } from "./crowd-paint";
import type { Spot } from "./crowd-picking";
import type { Four, InternalTexture, PixelArtTexture } from "./pixel-art";
import { byte, CORNERS, strideOf } from "./quads";

/** One plane of a figure. */
export interface CrowdPlane {
	/** Among the planes of one figure the lower is drawn first; the body itself has 0. */
	order: number;
	/** What of its texture each corner shows, from the lower left one counterclockwise. */
	readonly corners: Float32Array;
}

export interface Plane extends CrowdPlane {
	readonly mesh: Mesh;
	/** The mesh's corners: left, bottom, right and top. None since they have last changed. */
	edges: Four | undefined;
}

/** The figure that a plane belongs to. */
interface Body extends Spot {
	readonly root: Mesh;
	/** From the ground up to its middle. */
	readonly middle: number;
}

const STRIDE = strideOf(CORNER_PARTS);

export class PlaneNumbers {
	readonly numbers: Float32Array;
	/** The same memory; colours take a byte each. */
	private readonly colours: Uint32Array;

	constructor(most: number) {
		this.numbers = new Float32Array(most * CORNERS * STRIDE);
		this.colours = new Uint32Array(this.numbers.buffer);
	}

	write(
		index: number,
		figure: Body,
		plane: Plane,
		art: PixelArtTexture,
		{ width, height }: InternalTexture,
		number: number,
	): void {
		const { numbers, colours } = this;
		const { root, x, y, z, middle, feet } = figure;
		const { mesh, corners } = plane;
		// Taking lists apart in one go is slow, and this runs for every plane of every frame.
		const edges = edgesOf(plane);
		const edgeLeft = edges[0];
		const edgeBottom = edges[1];
		const edgeWidth = edges[2] - edgeLeft;
		const edgeHeight = edges[3] - edgeBottom;
		const { scaling } = mesh;
		const worn = mesh !== root;
		const outer = root.scaling;
		const across = worn ? outer.x : 1;
		const up = worn ? outer.y : 1;
		const left = worn ? mesh.position.x : 0;
		const low = worn ? mesh.position.y : 0;
		const turned = mesh.rotation.z;
		const cos = turned ? Math.cos(turned) : 1;
		const sin = turned ? Math.sin(turned) : 0;

		const material = mesh.material as StandardMaterial;
		const { diffuseColor, emissiveColor } = material;
		const alpha = byte(material.alpha * mesh.visibility) << 24;
		// What isn't lit shows its glow alone.
		const colour = material.disableLighting
			? 0
			: (byte(diffuseColor.b) << 16) | (byte(diffuseColor.g) << 8) | byte(diffuseColor.r);
		const glow = (byte(emissiveColor.b) << 16) | (byte(emissiveColor.g) << 8) | byte(emissiveColor.r);
		const { placing, window } = art;
		// Figures fill a fifth of their planes; the rest needn't be painted.
		const fromX = placing[2] + corners[0]! * placing[0];
		const fromY = placing[3] + corners[1]! * placing[1];
		const overX = placing[2] + corners[4]! * placing[0] - fromX;
		const overY = placing[3] + corners[5]! * placing[1] - fromY;
		findSeen(fromX, overX, window[0], window[2], seenAcross);
		findSeen(fromY, overY, window[1], window[3], seenUp);

		let at = index * CORNERS * STRIDE;
		for (let corner = 0; corner < CORNERS; corner++, at += STRIDE) {
			const shareX = seenAcross[corner === 1 || corner === 2 ? 1 : 0]!;
			const shareY = seenUp[corner >= 2 ? 1 : 0]!;
			const cornerX = (edgeLeft + edgeWidth * shareX) * scaling.x;
			const cornerY = (edgeBottom + edgeHeight * shareY) * scaling.y;
			numbers[at] = x;
			numbers[at + 1] = y;
			numbers[at + 2] = z;
			numbers[at + 3] = across * (left + cos * cornerX - sin * cornerY);
			numbers[at + 4] = up * (low + sin * cornerX + cos * cornerY) + middle - feet;
			numbers[at + 5] = number;

			numbers[at + 6] = fromX + overX * shareX;
			numbers[at + 7] = fromY + overY * shareY;
			numbers[at + 8] = 1 / width;
			numbers[at + 9] = 1 / height;
			numbers[at + 10] = window[0];
			numbers[at + 11] = window[1];
			numbers[at + 12] = window[2];
			numbers[at + 13] = window[3];
			colours[at + 14] = colour | alpha;
			colours[at + 15] = glow;
		}
	}
}

const seenAcross: [number, number] = [0, 1];
const seenUp: [number, number] = [0, 1];

/** Which stretch of a plane, from 0 to 1, shows the window of its texture; with a pixel around it for soft edges. */
function findSeen(from: number, over: number, low: number, high: number, seen: [number, number]): void {
	const first = (low - 1 - from) / over;
	const last = (high + 1 - from) / over;
	seen[0] = Math.max(0, Math.min(first, last));
	seen[1] = Math.min(1, Math.max(first, last));
}

export function edgesOf(plane: Plane): Four {
	if (!plane.edges) {
		const corner = plane.mesh.getVerticesData("position")!;
		plane.edges = [corner[0]!, corner[1]!, corner[6]!, corner[7]!];
	}
	return plane.edges;
}
