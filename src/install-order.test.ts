/*
 * Runs all installers and pins the order of the action ids they leave in the shared list.
 */
import { expect, test, vi } from "vitest";
import { installAll } from "./install-order";

test("what features add to the actions stands in the order in which players find it", () => {
	vi.spyOn(console, "log").mockImplementation(() => {});
	installAll();
	// The first eleven entries are skipped by position, so adding one there shifts what is
	// compared.
	const added = globalThis.GameplayTest!.HV_ACTIONS_DATA.slice(11).filter(({ category }) => category !== "Emote");
	expect(added.map(({ id }) => id)).toEqual(
		[
			"attack_once",
			"stop_attack",
			"party",
			"pvp_help",
			"trade",
			"cart",
			"vending",
			"guild",
			"friends",
			"whisper",
		].concat(["pet", "homunculus", "quests", "mail", "buying_store", "family"]),
	);
});
