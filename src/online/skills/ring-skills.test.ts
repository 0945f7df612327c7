/*
 * Feeds lists of granted skills to a quiet world and checks which ring skills the catalog holds
 * afterwards.
 */
import { expect, it } from "vitest";
import type { CatalogSkill } from "../../data/character-record";
import { quietWorld } from "../../game/quiet-world.fixture";
import { installOwnSkills } from "../own/skills";
import { installFamilySkills, withRingSkills } from "./ring-skills";

const BASIC: CatalogSkill = { id: "nv_basic", dbId: 1 };
const granted = (id: number, level = 1) => ({ id, level, sp: 1, range2: 9 });

it("has a ring's skills as long as the server grants them", () => {
	const game = quietWorld(
		(world) => Object.assign(world, { requestSkills() {}, persistLocalState() {}, renderSkillList() {} }),
		installOwnSkills,
		installFamilySkills,
	);
	Object.assign(game, { serverOnline: true, skillCatalog: [BASIC] });
	const keys = (): string[] => game.skillCatalog.map(({ id, level }) => `${id} ${level}`);
	// Of the three ring skills, 335 stays out because withRingSkills takes a ring skill at level 1
	// only. The others come out in the order of the wedding table, not in that of the grants.
	game.serverSkills([granted(336), granted(1, 9), granted(334), granted(335, 2)]);
	expect(keys()).toEqual(["nv_basic 9", "we_male 1", "we_callpartner 1"]);
	// Another class brings another catalog.
	game.skillCatalog = [{ ...BASIC }, { id: "we_male" }, { id: "we_female" }];
	// The bare ring rows go before the granted ones are appended, so we_male isn't doubled and
	// we_female, which isn't granted, disappears.
	game.renewServerSkills();
	expect(keys()).toEqual(["nv_basic 9", "we_male 1", "we_callpartner 1"]);
	game.serverSkills([granted(1, 9)]);
	expect(keys()).toEqual(["nv_basic 9"]);
	expect(withRingSkills(undefined, undefined)).toEqual([]);
});
