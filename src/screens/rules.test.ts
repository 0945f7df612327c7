/*
 * Checks the rules behind the account and character screens: registration complaints, paired
 * stats, the facts listed for a character, and the cleaning of a typed name. Plain functions are
 * called with plain values, and no test leaves anything behind for the next. Where a case needs a
 * whole form or record, it spreads its few changes over a valid base, so the answer can be traced
 * to those changes.
 */
import { expect, test } from "vitest";
import type { CharacterRecord } from "../data/character-record";
import { factsOf } from "./character-facts";
import { cleanName } from "./new-character";
import { registrationComplaint } from "./registration-rules";
import { drawPreset, STAT_ROWS, shiftStat } from "./stat-axes";

/**
 * Passes every rule by itself, as the row with an empty change proves.
 */
const good = { username: "Seri_1", password: "Rahsi4", email: "a.b@c-d.example.my" };

// The rows also pin the order of the rules: "a-b" is both too short and wrongly spelt, and the
// length is what gets complained of. 23 characters pass and 24 don't. A line break after an
// otherwise good address spoils it.
test.each([
	[{}, undefined],
	[{ username: "abcd", password: "aB3!?*" }, undefined],
	[{ username: "a".repeat(23) }, undefined],
	[{ username: "a".repeat(24) }, "Username mestilah antara 4 hingga 23 aksara."],
	[{ username: "a-b" }, "Username mestilah antara 4 hingga 23 aksara."],
	[{ username: "seri-dewi" }, "Username hanya boleh huruf, nombor & _"],
	[{ username: "séri" }, "Username hanya boleh huruf, nombor & _"],
	[{ password: "rahsia123" }, "Password mesti ada huruf besar, kecil & nombor (min 6 aksara)!"],
	[{ password: "aB3aB" }, "Password mesti ada huruf besar, kecil & nombor (min 6 aksara)!"],
	[{ email: "a@b" }, "Format emel tidak sah. Sila masukkan emel sebenar."],
	[{ email: "a+b@c.my" }, "Format emel tidak sah. Sila masukkan emel sebenar."],
	[{ email: "a@b.my\n" }, "Format emel tidak sah. Sila masukkan emel sebenar."],
])("a form with %o is answered with %s", (change, complaint) =>
	expect(registrationComplaint({ ...good, ...change })).toBe(complaint),
);

test("paired stats always make ten, whatever is pressed", () => {
	// 0.999 * 7 is 6.993, so the last of the seven presets is drawn.
	let stats = drawPreset(0.999);
	expect(Object.values(stats)).toEqual([5, 5, 5, 5, 5, 5]);
	// Four presses bring vit from 5 to 9. The fifth would make it 10 and dex 0, so it is refused.
	for (let press = 0; press < 5; press++) stats = shiftStat(stats, "vit", 1);
	expect(stats).toMatchObject({ vit: 9, dex: 1 });
	// `toBe` asks for the very same object: a refused press makes no copy.
	expect(shiftStat(stats, "dex", -1)).toBe(stats);
	for (let press = 0; press < 200; press++) {
		// 7 leaves 1 when divided by 6, so the presses go through the six rows in turn. Each press
		// divisible by three takes a point, the others give one.
		stats = shiftStat(stats, STAT_ROWS[(press * 7) % 6]!.key, press % 3 ? 1 : -1);
		expect([stats.str + stats.int, stats.agi + stats.luk, stats.vit + stats.dex]).toEqual([10, 10, 10]);
		expect(Math.min(...Object.values(stats))).toBeGreaterThan(0);
	}
});

test("a draw is a copy, and one build comes up twice as often", () => {
	const seen = new Map<string, number>();
	// Seventy evenly spread chances over seven presets make ten draws for each entry of the list.
	for (let draw = 0; draw < 70; draw++) {
		// The digits follow the order of the record's keys: str, int, agi, luk, vit, dex.
		const build = Object.values(drawPreset(draw / 70)).join("");
		seen.set(build, (seen.get(build) ?? 0) + 1);
	}
	expect(Object.fromEntries(seen)).toMatchObject({ "919119": 20, "919191": 10, "555555": 10 });
	// Writing into a drawn record must not reach the shared preset, or the next new character
	// would start from it.
	drawPreset(0).str = 4;
	expect(drawPreset(0).str).toBe(9);
});

const record = (fields: Partial<CharacterRecord>): CharacterRecord => ({ char_id: 1, name: "A", ...fields });

test("the list falls back on a new character's values, except where there can really be nothing", () => {
	const bare = factsOf(record({}));
	expect([bare.hp, bare.sp, bare.zeny, bare.place]).toEqual(["140 / 140", "11 / 11", "500 Z", "Dovezave"]);
	expect(Object.values(bare.combat)).toEqual([
		"ATK : 17 + 0",
		"DEF : 7 + 0",
		"HIT : 10",
		"MATK: 9 ~ 9",
		"FLEE: 10",
		"CRIT: 3",
	]);
	// Zeros for life and money are real values and must not give way to the defaults. `stats.str`
	// wins over the `str` beside it, and a map without a title of its own shows its file name
	// without the ending.
	const poor = factsOf(
		record({ hp: 0, maxHp: 50, zeny: 0, str: 0, stats: { str: 7, agi: 3 }, location: "nowhere.gat" }),
	);
	expect([poor.hp, poor.zeny, poor.stats.str, poor.stats.agi, poor.place]).toEqual(["0 / 50", "0 Z", 7, 3, "nowhere"]);
	expect(factsOf(record({ location: "prt_fild08.gat" })).place).toBe("South Gate");
});

test("a typed name keeps only what the gateway takes", () => {
	expect(cleanName(" Sir Lancelot! ")).toBe("SirLancelot");
	expect(cleanName("鳥 !")).toBe("");
});
