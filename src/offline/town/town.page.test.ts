/*
 * Drives one TownWorld through its life in a real page: a first character enters, the town is
 * hidden, a second character enters, and a short walk is played with frames called by hand. Each
 * stage builds on the state the last one left. Nothing is awaited, so the map cannot arrive in
 * between and the walk runs without a collision grid.
 */
import { expect, test, vi } from "vitest";
import { FreeCamera, Scene, Vector3 } from "../../engine/core";
import { createEngine } from "../../engine/start";
import { TownWorld } from "./town";

test("the town takes the next character without being built again, and walks where it is open", () => {
	vi.spyOn(console, "log").mockImplementation(() => {});
	document.body.append(document.createElement("canvas"));
	const scene = new Scene(createEngine());
	const camera = new FreeCamera("camera", Vector3.Zero(), scene);
	const town = new TownWorld();
	town.init(scene, camera, "Hero");
	expect([town.nameText!.text, town.hpTxt!.text]).toEqual(["Hero  Lv.1 Novice", "HP 40 / 40"]);
	// Counted after the first entry; the same sum after the second shows that nothing was built
	// twice.
	const built = scene.meshes.length + scene.lights.length;

	town.hide();
	expect([town.playerMesh!.isEnabled(), town.hudAdt!.rootContainer.isVisible]).toEqual([false, false]);
	town.init(scene, camera, { char_id: 1, name: "Melati", sex: "F", hp: 0, baseLv: 7 });
	expect(town.pName!.text).toBe("Melati (Novice Lv 7)");
	// A record with 0 HP enters with 40, as a new character would.
	expect([town.charGender, town.charHp, town.playerMesh!.isEnabled()]).toEqual(["f", 40, true]);
	expect(scene.meshes.length + scene.lights.length).toBe(built);

	town.walkPath = [{ x: 0, y: 0, z: -1 }];
	town.isWalking = true;
	for (let frame = 1; frame < 40 && town.isWalking; frame++) town.onFrame(performance.now() + frame * 16);
	expect(town.isWalking).toBe(false);
	// From -2, four steps of 0.18 reach -1.28, which is past -1.3 whether or not a fifth follows.
	expect(town.playerPos.z).toBeGreaterThan(-1.3);
	expect(town.direction).toBe(4);
	scene.getEngine().dispose();
});
