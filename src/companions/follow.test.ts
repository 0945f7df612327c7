/*
 * Puts the rule for calling a homunculus back through small scenes, with the time handed in as a
 * plain number. `walk` builds a scene whose `at` and `ordered` share one remembered state. The
 * tests change the entities, the position and the homunculus in place between questions, and the
 * next question sees it.
 */
import { expect, it } from "vitest";
import type { NewCommand } from "../net/commands";
import { atEase, type FollowInput, next, record } from "./follow";

const SHEEP = 900_002;
const WOLF = 7;
const CALL = { type: "homFollow", id: SHEEP };

function walk(x = 106, y = 100) {
	const entities = new Map<number, { x: number; y: number; toX?: number; toY?: number; hp?: number; state?: number }>([
		[SHEEP, { x, y }],
		[WOLF, { x: 107, y: 100, hp: 40 }],
	]);
	const homunculus = { id: SHEEP, present: true, alive: true };
	const position = { x: 100, y: 100 };
	const stay = { ready: true, ownerCharId: 1, generation: 2, castingUntil: 0 };
	const input = { ...stay, homunculus, entities, position } satisfies FollowInput;
	const state = atEase();
	return {
		input,
		entities,
		at: (now: number) => next(state, input, now),
		ordered: (command: NewCommand, now = 0) => record(state, input, command, now),
	};
}

it("calls from six cells away, twice a second at most", () => {
	const { at, entities } = walk();
	expect([0, 499, 500].map(at)).toEqual([CALL, null, CALL]);
	// The larger of both axes counts: five across and five down is a distance of 5, still near
	// enough.
	entities.set(SHEEP, { x: 105, y: 95 });
	expect(at(2000)).toBeNull();
	// It stands 12 cells off but is on its way to a cell only 4 away, so the goal decides.
	entities.set(SHEEP, { x: 112, y: 100, toX: 104, toY: 100 });
	expect(at(2000)).toBeNull();
	entities.delete(SHEEP);
	expect(at(2000)).toEqual(CALL);
});

it("lets it do what it was told until the player goes on", () => {
	const { at, ordered, input } = walk();
	ordered({ type: "homMove", id: SHEEP, x: 120, y: 100 });
	// One step from where the order was given keeps it; at 98 the player is two cells away and it
	// lapses.
	input.position.x = 101;
	expect(at(60_000)).toBeNull();
	input.position.x = 98;
	expect(at(60_000)).toEqual(CALL);
	ordered({ type: "homMove", id: SHEEP, x: 120, y: 100 });
	ordered({ type: "homFollow", id: SHEEP });
	expect(at(61_000)).toEqual(CALL);
});

it.each([
	["dies", { x: 107, y: 100, hp: 40, state: 1 }],
	["has no HP left", { x: 107, y: 100, hp: 0 }],
	["is gone", undefined],
])("fights until the foe %s", (_name, foe) => {
	const { at, ordered, entities } = walk();
	ordered({ type: "homAttack", id: SHEEP, target: WOLF });
	expect(at(60_000)).toBeNull();
	if (foe) entities.set(WOLF, foe);
	else entities.delete(WOLF);
	expect(at(60_000)).toEqual(CALL);
});

it("doesn't call away from a skill", () => {
	const { at, ordered, input } = walk();
	ordered({ type: "homSkill", id: SHEEP, skill: 8001, level: 1, target: 9 }, 1000);
	input.castingUntil = 4000;
	// The skill holds calls back until 1000 + 2000 = 3000, the cast until 4000, and the later of
	// the two counts.
	expect([2999, 3000, 4000].map(at)).toEqual([null, null, CALL]);
	ordered({ type: "homSkill", id: SHEEP, skill: 8001, level: 1, target: 9 }, 5000);
	// A new generation empties the state, so the wait until 7000 is forgotten.
	input.generation += 1;
	expect(at(5001)).toEqual(CALL);
});

it("forgets its orders while nobody can follow", () => {
	const { at, ordered, input } = walk();
	ordered({ type: "homMove", id: SHEEP, x: 120, y: 100 });
	for (const unable of [{ alive: false }, { resting: true }, { present: false }]) {
		Object.assign(input.homunculus, unable);
		expect(at(0)).toBeNull();
		Object.assign(input.homunculus, { alive: true, resting: false, present: true });
	}
	// The order to move is gone, though the player never left the spot.
	expect(at(0)).toEqual(CALL);
});
