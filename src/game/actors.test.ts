/*
 * Checks which creature findNearestMonster picks, and where its reach ends.
 */
import { expect, it } from "vitest";
import { PLAYER } from "../net/unit-kinds";
import type { Actor } from "./actors";
import { quietWorld, standing } from "./quiet-world.fixture";

it("finds the nearest creature that lives, within reach and among whatever else stands there", () => {
	const game = quietWorld();
	const at = (x: number, more: Partial<Actor> = {}): Actor => ({ mesh: standing(x), ...more }) as Actor;
	const nearest = at(3);
	game.playerMesh = standing();
	// The two nearer ones drop out, one as a player and one as dead.
	game.monsters = [at(4), at(1, { serverKind: PLAYER }), at(2, { isDead: true }), nearest];
	// The reach includes its edge: 3 finds what stands 3 away.
	expect([game.findNearestMonster(3), game.findNearestMonster(2.99)]).toEqual([nearest, null]);
});
