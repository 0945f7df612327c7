/*
 * Checks how job names, numbers and option bits become the job that is drawn, its sprite key, its
 * weapon type and the size of its body. Drawn jobs are passed on to the sprite key, so one row
 * covers both steps. The weapon tests publish their table through a global, and the scaling test
 * runs one mesh through a sequence of calls whose order matters.
 */
import { afterEach, describe, expect, test } from "vitest";
import { characterData as jobs } from "./jobs";

const MOUNTED = 32;
const WEDDING = 4096;

// Case, blanks, hyphens and underscores don't count. Where two numbers share a name the first one
// holds it, so Knight is 7 and not the mounted 13.
test.each([
	["Swordsman", 1],
	["sword_man", 1],
	["SWORDMAN", 1],
	["Magician", 2],
	["baby-magician", 4025],
	["Knight", 7],
	["Crusader", 14],
	["High Wizard", 0],
	["", 0],
	["Baby Super Novice", 4045],
	[{ classId: 4036, name: "", clothColor: 0 }, 4036],
])("the job id of %j is %i", (job, id) => expect(jobs.jobId(job)).toBe(id));

test.each([
	[13, "Knight"],
	["7", "Knight"],
	[4044, "Baby Crusader"],
	[{ class: 4045 }, "Baby Super Novice"],
	[{ class: 999, job: "Gunner" }, "Gunner"],
	[{ job: "Gunner" }, "Gunner"],
	[999, "Novice"],
	[undefined, "Novice"],
])("the job name of %j is %s", (character, name) => expect(jobs.jobName(character)).toBe(name));

describe("the job to draw", () => {
	// A baby knight 4030 is 4023 + 7 and mounts to 4023 + 13 = 4036, while its key names the
	// adult's body, 13. A class given in digits isn't taken as a number, so the name decides. Dyes
	// are cut to whole numbers from 0 to 65535.
	test.each([
		[[7, "Knight", 0, MOUNTED], { classId: 13, name: "Knight", clothColor: 0 }, "knight_riding13"],
		[[7, "Knight", 0, MOUNTED | WEDDING], { classId: 22, name: "Wedding", clothColor: 0 }, "wedding"],
		[[4030, "", 2, MOUNTED], { classId: 4036, name: "Baby Knight", clothColor: 2 }, "knight_riding13_baby4036_d2"],
		[[4, "Acolyte", 0, 0], "Acolyte", "acolyte"],
		[[4, "Acolyte", 3, 0], { classId: 4, name: "Acolyte", clothColor: 3 }, "acolyte_d3"],
		[[4024, "anything", 0, 0], { classId: 4024, name: "Baby Swordman", clothColor: 0 }, "swordman_baby4024"],
		[["7", "Ranger", 0, MOUNTED], "Ranger", "novice"],
		[["7", "Knight", 0, MOUNTED], { classId: 13, name: "Knight", clothColor: 0 }, "knight_riding13"],
		[[999, "", 0, 0], "Novice", "novice"],
		[[2, "", 70000, 0], { classId: 2, name: "Mage", clothColor: 65535 }, "mage_d65535"],
		[[2, "", -3, 0], "Mage", "mage"],
		[[2, "", "2.9", 0], { classId: 2, name: "Mage", clothColor: 2 }, "mage_d2"],
	] as [Parameters<typeof jobs.renderJob>, ReturnType<typeof jobs.renderJob>, string][])("%j", (given, drawn, key) => {
		const job = jobs.renderJob(...given);
		expect(job).toEqual(drawn);
		expect(jobs.spriteKey(job)).toBe(key);
	});
});

describe("weapon types", () => {
	afterEach(() => {
		// The table is global and would otherwise reach the test that expects none.
		globalThis.HV_EQUIPMENT_DATA = undefined;
	});

	test("a weapon in each hand makes a type of its own; a shield doesn't", () => {
		globalThis.HV_EQUIPMENT_DATA = { weaponTypesByView: { 1: 1, 1201: 1, 1101: 2 } } as never;
		// Left views above 500 count as weapons. The third pair has view 1 on the left, a shield,
		// even though the table gives that view a type.
		const types = [jobs.weaponType(1, 1201), jobs.weaponType(1, 1101), jobs.weaponType(1, 1), jobs.weaponType(0, 1201)];
		expect(types).toEqual([25, 28, 1, 0]);
		// The order of the hands doesn't matter for a known pair; for an unknown one the right
		// hand's type stands.
		expect([jobs.dualWeaponType(6, 2), jobs.dualWeaponType(1, 3), jobs.dualWeaponType(3, 1)]).toEqual([30, 1, 3]);
	});

	test("without the table every view is bare-handed", () => expect(jobs.weaponType(1201, 1201)).toBe(0));
});

test("a child's body shrinks toward its feet, once, and grows back exactly", () => {
	const adult = Float32Array.from([-1.6, -1.6, 0, 1.6, 1.6, 0.5]);
	const mesh = {
		positions: adult.slice() as Float32Array,
		writes: 0,
		// This hands out the current, perhaps shrunken, shape, so growing back relies on the copy
		// kept at the first scaling.
		getVerticesData: () => mesh.positions,
		setVerticesData(_: string, data: Float32Array) {
			mesh.positions = data;
			mesh.writes++;
		},
	};
	jobs.applyRenderScale(mesh, "Knight");
	expect(mesh.writes).toBe(0);
	jobs.applyRenderScale(mesh, 4030);
	// Another baby job has the same scale, so nothing is written again.
	jobs.applyRenderScale(mesh, 4024);
	expect(mesh.writes).toBe(1);
	// Width is 1.6 × 0.8 = 1.28; height is measured from the foot, -1.6 + 3.2 × 0.8 = 0.96; depth
	// stays.
	expect([...mesh.positions].map((n) => Math.round(n * 100) / 100)).toEqual([-1.28, -1.6, 0, 1.28, 0.96, 0.5]);
	jobs.applyRenderScale(mesh, 7);
	// No rounding here: at full size the saved numbers are put back as they were.
	expect(mesh.positions).toEqual(adult);
});
