import { expect, test } from "vitest";
import { animations } from "./animations/all";
import { wantedFiles } from "./drawing/pictures";
import { FALCON_PAGE } from "./recipes/falcon";
import { recipes } from "./recipes/recipes";
import { sounds } from "./sounds";

test("everything that the recipes name exists", () => {
	const { skills, effects, states, statusEffects, statusSounds, units, levelEffects, quotes, textures } = recipes;
	const ids = [
		...Object.values(skills).flatMap((row) => Object.values(row).flat()),
		...[states, statusEffects, units, levelEffects].flatMap((section) => Object.values(section)),
	].filter((id) => id !== true);
	expect(ids.filter((id) => !(String(id) in effects))).toEqual([]);

	const rows = Object.values(effects).flat();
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
