/*
 * Checks the titles of portals, and then in a real scene their place, the fading of their signs
 * and their removal. One engine and one scene serve the whole run, so what a test creates it must
 * also dispose.
 */
import { afterAll, beforeAll, expect, test } from "vitest";
import { FreeCamera, Scene, Vector3 } from "../engine/core";
import { createEngine } from "../engine/start";
import { portalTitle, WarpPortals } from "./warp-portals";

let scene: Scene;
beforeAll(() => {
	document.body.append(document.createElement("canvas"));
	scene = new Scene(createEngine());
	new FreeCamera("camera", Vector3.Zero(), scene);
});
afterAll(() => scene.getEngine().dispose());

const LONG = "The Lanternmead beyond the old mill";

// "toString" must not find what every object inherits. A title of 30 characters stays whole; the
// one of 35 keeps 27 and gets three dots.
test.each([
	[{ targetMap: "prt_fild08", name: "south01" }, "Lanternmead"],
	[{ targetMap: "far_fild01", name: "south01" }, "far_fild01"],
	[{ targetMap: "toString", name: "south01" }, "toString"],
	[{ name: "south01" }, "south01"],
	[{ targetMap: LONG.slice(0, 30) }, LONG.slice(0, 30)],
	[{ targetMap: LONG }, `${LONG.slice(0, 27)}...`],
])("a portal for %j is headed %j", (plan, title) => {
	expect(portalTitle(plan)).toBe(title);
});

test("where a portal leads is told to who comes near, and its owner takes all of it away", () => {
	const portals = new WarpPortals();
	// Counted before the first create: the hidden portal that prepare builds is disposed within
	// that same call, so it leaves no mesh behind.
	const meshes = scene.meshes.length;
	const portal = portals.create(scene, { pos: [10, 20], targetMap: "prt_fild08" }, 3, 998);
	const silent = portals.create(scene, { pos: [0, 0], showLabel: false }, 0, 1);
	// The phase repeats every 997 indices, so 998 and 1 move alike.
	expect([portal.root.position.asArray(), portal.phase]).toEqual([[10, 3, 20], silent.phase]);
	expect(silent.label).toBeUndefined();
	// At 22 cells the sign has (28 - 22) / 12 = 0.5 of its strength; at 28 it is already hidden.
	const seen = [10, 22, 28].map((away) => {
		portals.update([portal, silent], 1000, { x: 10, z: 20 - away });
		return [portal.label!.isVisible, portal.labelMaterial!.alpha];
	});
	expect(seen).toEqual([
		[true, 1],
		[true, 0.5],
		[false, 0],
	]);
	// However much the sign is enlarged, it covers the player up to between 5.4 and 6.2 cells
	// north, so 4 is covered and 9 is not.
	const northOfIt = [4, 9].map((north) => {
		portals.update([portal], 1000, { x: 10, z: 20 + north });
		return portal.labelMaterial!.alpha;
	});
	expect(northOfIt, "over the player it pales").toEqual([0.3, 1]);
	for (const { root } of [portal, silent]) root.dispose();
	expect(scene.meshes).toHaveLength(meshes);
});
