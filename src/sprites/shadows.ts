// A patch of shade under everyone's feet, which ties the painted figures to the ground that they stand on. All patches are
// one mesh, laid out anew for each frame from the figures in it.

import { type AbstractMesh, Matrix, type Scene, StandardMaterial } from "../engine/core";
import { PixelArtTexture, standingOf } from "../engine/pixel-art";
import { CreateDisc } from "../engine/shapes";

const MOST = 256;
const NUMBERS = 16;
/** Above the ground's small bumps. */
const LIFT = 0.04;
/** Depth steps by which a patch counts as nearer than a slope that would cut into it. */
const NEARER = -6000;
/** Who is hidden or fading away casts none. */
const CLEARLY_SEEN = 0.6;

const shaded = new WeakSet<Scene>();

/** Lets every figure of the scene cast its shade, from now on. */
export function castShade(scene: Scene): void {
	if (shaded.has(scene)) return;
	shaded.add(scene);
	const patch = CreateDisc("figureShade", { radius: 1, tessellation: 20 }, scene);
	patch.isPickable = false;
	patch.alwaysSelectAsActiveMesh = true;
	patch.alphaIndex = 0;
	const shade = new StandardMaterial("figureShade", scene);
	shade.disableLighting = true;
	shade.emissiveColor.set(0.08, 0.1, 0.2);
	shade.alpha = 0.26;
	shade.backFaceCulling = false;
	shade.zOffsetUnits = NEARER;
	patch.material = shade;
	const places = new Float32Array(MOST * NUMBERS);
	patch.thinInstanceSetBuffer("matrix", places, NUMBERS, false);

	const standing = new Set<unknown>();
	scene.onAfterActiveMeshesEvaluationObservable.add(() => {
		standing.clear();
		places.fill(0);
		const { data, length } = scene.getActiveMeshes();
		for (let i = 0; i < length && standing.size < MOST; i++) {
			const plane = data[i]!;
			const texture = figureOn(plane);
			const figure = plane.parent ?? plane;
			if (!texture || standing.has(figure)) continue;
			const { x, y, z } = standingOf(plane, texture);
			const radius = plane.getBoundingInfo().boundingBox.extendSizeWorld.x * texture.stance.shade;
			lay(places, standing.size * NUMBERS, radius, x, y + LIFT, z);
			standing.add(figure);
		}
		patch.thinInstanceCount = Math.max(1, standing.size);
		patch.thinInstanceBufferUpdated("matrix");
	});
}

function figureOn(plane: AbstractMesh): PixelArtTexture | undefined {
	const material = plane.material;
	if (!(material instanceof StandardMaterial) || material.alpha * plane.visibility < CLEARLY_SEEN) return undefined;
	return material.diffuseTexture instanceof PixelArtTexture ? material.diffuseTexture : undefined;
}

const placing = new Matrix();

/** A disc is made upright; here it lies flat. */
function lay(places: Float32Array, at: number, radius: number, x: number, y: number, z: number): void {
	Matrix.FromValuesToRef(radius, 0, 0, 0, 0, 0, radius, 0, 0, 1, 0, 0, x, y, z, 1, placing);
	placing.copyToArray(places, at);
}
