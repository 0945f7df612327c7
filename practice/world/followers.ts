// Who walks with a player: how they keep up, and how they come onto a map and leave it.

import type { World } from "./living-world";
import { type Cell, distance } from "./place";
import type { Player, Unit } from "./units";
import { walkTo } from "./walking";

/** Cells that a companion may be away from its place while its owner walks, and from where on it is simply there. */
const SLACK = 2;
const LOST = 15;

/** The cell where a companion stands: so far behind that it hides neither its owner's name nor its own. */
export const beside = (owner: Player, aside = 2, { x, y }: Cell = owner): Cell =>
	owner.place.standable({ x: x - aside, y: y + 2 });

/** Catches up with its owner; `aside` keeps two of them apart. */
export function comeAlong(world: World, unit: Unit, owner: Player, aside?: number): void {
	const spot = beside(owner, aside, owner.walk?.way.at(-1));
	const heads = unit.walk?.way.at(-1) ?? unit;
	if (distance(heads, spot) <= (owner.walk ? SLACK : 0)) return;
	unit.pace = Math.min(owner.speed, 200);
	if (distance(unit, owner) < LOST && walkTo(world, unit, spot)) return;
	unit.walk = undefined;
	Object.assign(unit, beside(owner, aside));
	world.show(unit, "unitPlaced", { id: unit.id, x: unit.x, y: unit.y });
}
