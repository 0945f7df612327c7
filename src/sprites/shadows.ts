// A patch of shade under everyone's feet, which ties the painted figures to the ground that they stand on. All patches are
// one mesh, laid out anew for each frame from the figures in it.

import { type Scene, StandardMaterial } from "../engine/core";
import { figuresInSight } from "../engine/crowd";
import { CreateDisc } from "../engine/shapes";

const MOST = 256;
const NUMBERS = 16;
/** Above the ground's small bumps. */
const LIFT = 0.04;
/** Depth steps by which a patch counts as nearer than a slope that would cut into it. */
const NEARER = -6000;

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

	const figures = figuresInSight(scene);
	scene.onAfterActiveMeshesEvaluationObservable.add(() => {
		let count = 0;
		// The last are the nearest.
		for (let i = figures.length - 1; i >= 0 && count < MOST; i--) {
			const { x, y, z, shade } = figures[i]!;
			if (shade) lay(places, count++ * NUMBERS, shade, x, y + LIFT, z);
		}
		if (!count) lay(places, count++, 0, 0, 0, 0);
		patch.thinInstanceCount = count;
		patch.thinInstanceBufferUpdated("matrix");
	});
}

/** A disc is made upright; here it lies flat. */
function lay(places: Float32Array, at: number, radius: number, x: number, y: number, z: number): void {
	places[at] = places[at + 6] = radius;
	places[at + 9] = 1;
	places[at + 12] = x;
	places[at + 13] = y;
	places[at + 14] = z;
	places[at + 15] = 1;
}
