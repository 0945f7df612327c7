/*
 * Checks, without a graphics card, that planes of one size share a shape until one is given other
 * corners.
 */
import { NullEngine } from "@babylonjs/core/Engines/nullEngine";
import { Scene } from "@babylonjs/core/scene";
import { expect, test } from "vitest";
import { FigurePlane } from "./crowd";

test("who is given another shape has it alone, whoever came first", () => {
	const scene = new Scene(new NullEngine());
	const heights = (plane: FigurePlane) => plane.getVerticesData("position")!.filter((_, at) => at % 3 === 1);
	const shrink = (plane: FigurePlane) =>
		plane.setVerticesData(
			"position",
			Array.from(plane.getVerticesData("position")!, (value) => value / 2),
		);
	const child = new FigurePlane("child", 2, scene);
	// Changed before the adult exists, the sibling after: neither order may halve the adult's 1 to
	// 0.5.
	shrink(child);
	const [adult, sibling] = [new FigurePlane("adult", 2, scene), new FigurePlane("sibling", 2, scene)];
	shrink(sibling);
	for (const small of [child, sibling]) expect([...heights(small)]).toEqual([-0.5, -0.5, 0.5, 0.5]);
	expect([...heights(adult)]).toEqual([-1, -1, 1, 1]);
	// The last one on the shared shape; the next must still get a whole one.
	adult.dispose();
	expect([...heights(new FigurePlane("next", 2, scene))]).toEqual([-1, -1, 1, 1]);
});
