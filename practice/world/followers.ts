// Who walks with a player: how they keep up, and how they come onto a map and leave it.

import type { World } from "./living-world";
import { distance } from "./place";
import type { Player, Unit } from "./units";
import { walkTo } from "./walking";

/** How near is near enough, and from where on they are simply there, as after a leap. */
const NEAR = 2;
const LOST = 15;

/** The cell beside somebody where a companion stands. */
export const beside = ({ place, x, y }: Player, aside = 1) => place.standable({ x: x - aside, y: y - 1 });

/** Catches up with its owner; `aside` keeps two of them apart. */
export function comeAlong(world: World, unit: Unit, owner: Player, aside?: number): void {
	const goal = owner.walk?.way.at(-1) ?? owner;
	const heads = unit.walk?.way.at(-1) ?? unit;
	if (distance(heads, goal) <= NEAR) return;
	unit.pace = Math.min(owner.speed, 200);
	const { x, y } = owner.place.standable({ x: goal.x - (aside ?? 1), y: goal.y - 1 });
	if (distance(unit, owner) < LOST && walkTo(world, unit, { x, y })) return;
	unit.walk = undefined;
	Object.assign(unit, beside(owner, aside));
	world.show(unit, "unitPlaced", { id: unit.id, x: unit.x, y: unit.y });
}
