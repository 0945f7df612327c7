/*
 * Importing check-words runs all its checks and fills faults.
 */
import { expect, it } from "vitest";
import { faults } from "./check-words";

it("everything that is said and asked for can be read and played", () => {
	expect(faults).toEqual([]);
});
