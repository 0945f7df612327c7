// Walking, and sitting down: the server finds the way and decides where everyone stands.

import type { Feature } from "./features";
import type { World } from "./living-world";
import { type Cell, distance } from "./place";
import { Player, type Unit } from "./units";

/** The longest way that one request may cover. */
const FARTHEST = 17;
/**
 * A diagonal step covers more ground, so it takes longer: at speed 150 it lasts 210 ms.
 */
const DIAGONAL = 1.4;

/** The eight directions, clockwise from south. */
const FACINGS = [
	[0, -1],
	[-1, -1],
	[-1, 0],
	[-1, 1],
	[0, 1],
	[1, 1],
	[1, 0],
	[1, -1],
];

/**
 * Only the signs of the offset count, so the target may be far off: from (5, 5) to (8, 5) gives
 * [1, 0], which is index 6. On the unit's own cell nothing matches and the facing stays.
 */
export function face(unit: Unit, to: Cell): void {
	const [dx, dy] = [Math.sign(to.x - unit.x), Math.sign(to.y - unit.y)];
	const facing = FACINGS.findIndex(([x, y]) => x === dx && y === dy);
	if (facing >= 0) unit.facing = facing;
}

const duration = (unit: Unit, to: Cell): number => unit.speed * (to.x !== unit.x && to.y !== unit.y ? DIAGONAL : 1);

/**
 * When it returns false, any walk already under way goes on untouched.
 */
export function walkTo(world: World, unit: Unit, goal: Cell): boolean {
	if (distance(unit, goal) > FARTHEST) return false;
	const way = unit.place.route(unit, goal);
	// A way around obstacles can be longer than the distance checked above.
	if (!way.length || way.length > FARTHEST) return false;
	unit.walk = { way, due: world.now + duration(unit, way[0]!) };
	const { x: toX, y: toY } = way.at(-1)!;
	if (unit instanceof Player)
		unit.tell("ownWalk", { startTime: world.now >>> 0, way: { x: unit.x, y: unit.y, toX, toY } });
	const figure = unit.figure();
	for (const watcher of world.watchers(unit)) watcher.tell(...figure);
	return true;
}

/** Stops where the unit stands now, and says so. */
export function halt(world: World, unit: Unit): void {
	if (!unit.walk) return;
	unit.walk = undefined;
	world.show(unit, "unitPlaced", { id: unit.id, x: unit.x, y: unit.y });
}

/**
 * Catches up on every cell due by now, so one late call may move the unit several cells.
 */
export function step(world: World, unit: Unit, now: number): void {
	while (unit.walk && unit.walk.due <= now) {
		const { walk } = unit;
		const cell = walk.way.shift()!;
		if (!unit.place.ground.isCellWalkable(cell.x, cell.y)) {
			// A wall has risen across the way.
			halt(world, unit);
			return;
		}
		face(unit, cell);
		// The unit must move first, because duration judges from its position whether the next
		// step is diagonal.
		unit.x = cell.x;
		unit.y = cell.y;
		// Adding to the old due time keeps lateness from piling up: due at 1150 and handled at
		// 1200, the next straight cell at speed 150 is due at 1300, not 1350.
		if (walk.way.length) walk.due += duration(unit, walk.way[0]!);
		else unit.walk = undefined;
		if (!(unit instanceof Player)) continue;
		const warp = unit.place.warpAt(unit);
		// Once the player has been sent elsewhere, the rest of the old way must not be walked.
		if (warp && world.sendBeside(unit, { map: warp.targetMap, x: warp.targetX, y: warp.targetY })) return;
	}
}

/** The client's kinds of action. */
export const [SIT, STAND] = [2, 3];

export function sit(world: World, player: Player): void {
	halt(world, player);
	player.sitting = true;
	player.aim = undefined;
	world.show(player, "ZC_NOTIFY_ACT", { srcID: player.id, type: SIT });
}

export function stand(world: World, player: Player): void {
	player.sitting = false;
	world.show(player, "ZC_NOTIFY_ACT", { srcID: player.id, type: STAND });
}

export const walking: Feature = {
	answers: {
		WalkToXY(world, player, { to }) {
			if (player.fallen || player.casting || player.held || player.hiding || world.isHeldUp(player)) return;
			if (player.sitting) stand(world, player);
			player.aim = undefined;
			walkTo(world, player, to);
		},
	},
	leaves(_, player) {
		player.walk = undefined;
	},
};
