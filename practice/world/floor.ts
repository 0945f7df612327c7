// What lies on the ground. It is written down like everything else, so that whoever puts something down for a friend
// finds it again after the server was killed.

import type { Item } from "../people";
import type { World } from "./living-world";
import type { Cell, Place } from "./place";

declare module "../people" {
	interface Shared {
		/** Until when on the wall clock: the other one begins anew with the server. */
		floor?: (Cell & { map: string; item: Item; until: number })[];
	}
}

/** How long a thing lies there. */
export const STAYS = 60_000;

export function noteFloor({ shared, setting }: World, { map }: Place, { x, y }: Cell, item: Item, stays: number): void {
	shared.floor = [...(shared.floor ?? []), { map, x, y, item, until: setting.date() + stays }];
}

export function clearFloor({ shared }: World, item: Item): void {
	if (shared.floor) shared.floor = shared.floor.filter((thing) => thing.item !== item);
}

/** A map comes to life, with what still lies there. */
export function layOut(world: World, place: Place): void {
	const { shared, setting } = world;
	const all = shared.floor;
	if (!all) return;
	shared.floor = all.filter(({ map }) => map !== place.map);
	for (const { map, x, y, item, until } of all) {
		// The clock may have been set back since.
		const stays = Math.min(STAYS, until - setting.date());
		if (map === place.map && stays > 0) world.drop(place, { x, y }, item, stays);
	}
}
