/*
 * Compares the packed maps with PLACES, both sorted, so a missing, doubled or unknown map fails.
 */
import { expect, test } from "vitest";
import { PLACES } from "../world/places";
import { FIRST_MAPS, REGIONS } from "./regions";

test("every place of the world comes with the app or in one pack", () => {
	const packed = [...FIRST_MAPS, ...REGIONS.flatMap(({ maps }) => maps)];
	expect(packed.sort()).toEqual(Object.keys(PLACES).sort());
});
