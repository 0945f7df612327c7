/*
 * Counts the arena table, samples three entries and compares each collision patch with the size of
 * its arena's art, where that art is among the world maps.
 */
import { expect, it } from "vitest";
import worldMaps from "./made/maps";
import { mapArt, serverCollision } from "./map-art";

it("shows every arena with another map's art, and patches only arenas of that map's size", () => {
	// Two families of five arts with eight arenas each make 80, and four more rooms make 84.
	expect(Object.keys(mapArt)).toHaveLength(84);
	expect([mapArt["pvp_y_8-1"], mapArt["pvp_y_3-5"], mapArt["pvp_n_1-2"]]).toEqual(["dovezave", "morocc", "job_hunter"]);
	const maps: Record<string, { width: number; height: number }> = worldMaps;
	for (const [arena, id] of Object.entries(serverCollision.maps)) {
		const art = maps[mapArt[arena]!];
		const patch = serverCollision.patches[id]!;
		if (art) expect([arena, patch.width, patch.height]).toEqual([arena, art.width, art.height]);
	}
});
