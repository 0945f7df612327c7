/*
 * Holds the recipe tables against what they refer to, and checks that skills can be told apart and
 * that an orbiting part keeps to its path once it has become keyframes. The tests share only the
 * imported tables. They filter for offenders and expect an empty list, so a failure prints the
 * names at fault.
 */
import { expect, test } from "vitest";
import { sample } from "../../src/fx/keyframe-track";
import { animations } from "./animations/all";
import { pic, wantedFiles } from "./drawing/pictures";
import { orbits } from "./moves/moves";
import { animation } from "./moves/part";
import { FALCON_PAGE } from "./recipes/falcon";
import { recipes } from "./recipes/recipes";
import { sounds } from "./sounds";

test("everything that the recipes name exists", () => {
	const { skills, effects, states, statusEffects, statusSounds, units, levelEffects, quotes, textures } = recipes;
	// A value of `true` names no effect, so it is dropped before the ids are looked up.
	const ids = [
		...Object.values(skills).flatMap((row) => Object.values(row).flat()),
		...[states, statusEffects, units, levelEffects].flatMap((section) => Object.values(section)),
	].filter((id) => id !== true);
	expect(ids.filter((id) => !(String(id) in effects))).toEqual([]);

	const rows = Object.values(effects).flat();
	// Rows without the field add nothing and lists are spread, so a field may hold one name or
	// several.
	const named = (field: string): unknown[] =>
		rows.flatMap((row) => (row[field] as unknown[] | string | undefined) ?? []);
	const moving = animations();
	expect(named("animations").filter((name) => !(String(name) in moving))).toEqual([]);
	expect(named("kind").filter((kind) => !(String(kind) in quotes))).toEqual([]);
	expect(
		[...named("sounds"), ...Object.values(statusSounds).flat()].filter((file) => !(String(file) in sounds)),
	).toEqual([]);

	const drawn = new Set([...wantedFiles(), FALCON_PAGE, "white.png", "magic_target.tga.png"]);
	const spawned = (named("spawn") as { texture: string }[]).map(({ texture }) => texture);
	const files = [...named("texture"), ...named("textures"), ...spawned, ...Object.values(textures)];
	expect(files.filter((file) => !drawn.has(String(file)))).toEqual([]);
});

test("every skill is told from all others by its look alone, and by its sound alone", () => {
	const { skills, effects, profiles } = recipes;
	const shown = Object.entries(skills).flatMap(([number, row]) => {
		const ids = Object.values(row).flatMap((value) => (value === true ? [] : [value].flat()));
		// An id without an effect throws here, where the test above would list it.
		const sounds = ids.flatMap((id) => effects[String(id)]!.flatMap((one) => one.sounds ?? []));
		// The set and the sorting make the order and number of plays irrelevant for sound, while a
		// look keeps the order of its ids.
		return ids.length
			? [{ skill: profiles[number]!.id, look: ids.join(), sound: [...new Set(sounds)].sort().join() }]
			: [];
	});
	for (const sense of ["look", "sound"] as const) {
		const alike = shown.filter((one) => shown.some((other) => other !== one && other[sense] === one[sense]));
		expect(alike.map(({ skill }) => skill)).toEqual([]);
	}
});

test("a part that goes round somebody is where its way leads, also between its keys", () => {
	const way = orbits(pic("leaf"), { radius: 40, rounds: 2, y: 30, long: 1000 });
	const [, layer] = animation([way]).layers;
	for (let frame = 0; frame < 60; frame += 0.7) {
		const { x, y } = way.pose(frame / 60);
		const [seenX, seenY] = sample(layer!, frame)!.pos;
		// Layers are measured from 320, 320 with y downwards, poses with y upwards: a pose at 40,
		// 30 is expected near 360, 290.
		expect(Math.hypot(seenX! - 320 - x, 320 - seenY! - y)).toBeLessThan(1.5);
	}
	expect(sample(layer!, 60.5)).toBeNull();
});
