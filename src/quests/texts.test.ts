// What is read of a quest: its markup gone, its places named, its time told.

import { expect, it } from "vitest";
import type { Quest } from "../net/features/quests";
import { plainWords, questPage, questRemaining, questSummary, questTitle } from "./texts";

/**
 * A link as the server's texts write it; only the part in INFO differs between the cases.
 */
const way = (info: string): string => `<NAVI>[Guard]<INFO>${info}</INFO> </NAVI>`;

// A colour needs six digits, so ^12345 stays. A place needs a map name in small letters and two
// whole numbers from 1 to 1023; otherwise only the label is left. What follows the second number
// is ignored.
it.each<[written: string, read: string]>([
	["^ff0000Red^000000, ^12345 not", "Red, ^12345 not"],
	[
		`Ask ${way("dovezave, 150,180,0,101,0")} or ${way("geffen,1,1023")}.`,
		"Ask [Guard] (dovezave 150, 180) or [Guard] (geffen 1, 1023).",
	],
	...["Dovezave,1,1", "geffen,0,1", "geffen,1,1024", "geffen,1.5,2", "geffen,+1,2", "geffen,1"].map(
		(info): [string, string] => [way(info), "[Guard]"],
	),
	["Bring <ITEM>Apple<INFO>512</INFO></ITEM>s<br>now<BR />!", "Bring Apples\nnow\n!"],
	["  less < more\u0007\tand on ", "less < more\tand on"],
	["^ffffff<b></b>", ""],
])("reads %j as %j", (written, read) => {
	expect(plainWords(written)).toBe(read);
});

const NOW = 1_000_000;
// A part of a second counts as a whole one, so the time doesn't read as over too early. 90061 is
// 86400 + 3600 + 60 + 1, one of each unit.
it.each([
	[0, "Tiada had masa"],
	[-5, "Had masa tamat; semak dengan NPC"],
	[0.2, "Baki 0m 1s"],
	[3725, "Baki 1j 2m 5s"],
	[86_400, "Baki 1h 0m 0s"],
	[90_061, "Baki 1h 1j 1m 1s"],
])("tells that %d seconds are left", (left, told) => {
	// The end is a whole second, so for 0.2 the clock is moved instead: NOW + 1 less NOW + 0.8.
	const now = left === 0.2 ? NOW + 0.8 : NOW;
	// A left of 0 stays 0 as expireTime, which means no limit and not a limit that has run out.
	expect(questRemaining({ expireTime: left && Math.ceil(NOW + left) }, now * 1000)).toBe(told);
});

it("names what the tables and the server leave without a name", () => {
	// With no name the monster's number is shown, and a total of null becomes two dashes.
	const objective = { huntId: 1, type: 0, mobId: 1002, minLevel: 3, maxLevel: 9, current: 2, total: null, name: "" };
	const quest: Quest = { id: 9999, state: 1, startTime: 0, expireTime: 0, token: 1, objectives: [objective] };
	expect([questTitle(quest), questTitle({ id: 101 }), questSummary(quest)]).toEqual([
		"Quest 9999",
		"First Steps",
		"Monster 1002: 2 / --",
	]);
	expect(questPage(quest, "objectives")).toMatch(/^Monster 1002\n2 \/ -- · Monster Lv\.3–9\n\nStatus /);
	expect(questPage({ ...quest, objectives: [] }, "objectives")).toMatch(/^Ikut langkah quest dalam dialog NPC\.\n\n/);
	expect(questPage({ ...quest, id: 101 }, "english")).toMatch(
		/^Walk .*\n\nClick .*Corporal Brand \(Dovezave 152, 37\)/,
	);
});
