/*
 * Guards the numbering of the status table by sampling names across it, and checks that each
 * status has a shipped icon.
 */
import { expect, it } from "vitest";
import { skillIcons } from "./skill-icons";
import { statusMetadata } from "./status-effects";

it("numbers the statuses as the map server does", () => {
	const names = [0, 35, 86, 129, 188, 211, 286, 342, 361].map((status) => statusMetadata[status]?.name);
	expect(names).toEqual([
		"Provoke",
		"Weight 50%+",
		"Fury",
		"Spiderweb",
		"Overthrustmax",
		"Nj Suiton",
		"Criticalwound",
		"Toxin",
		"Acceleration",
	]);
	// Numbers 0 to 361 must have no gap, so a dropped name or line shows up here.
	expect(Array.from({ length: 362 }, (_, status) => status).filter((status) => !statusMetadata[status])).toEqual([]);
	expect(statusMetadata[2000]).toBeUndefined();
});

it("shows each by a skill icon that ships", () => {
	for (const { name, icon } of Object.values(statusMetadata)) expect(skillIcons.has(icon), name).toBe(true);
});
