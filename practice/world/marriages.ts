// Who is married to whom, and whose child somebody is.

import type { Relations } from "../../src/net/features/family/state";
import type { Character } from "../people";
import { goodsNamed } from "../rules/items";
import { type Acquaintance, acquaintanceOf } from "./friends";
import type { World } from "./living-world";
import type { Player } from "./units";

export const WEDDING_RING = goodsNamed("Wedding Ring").id;

interface Family {
	parents: [Acquaintance, Acquaintance];
	/** One a couple. */
	child?: Acquaintance;
	/** They have parted, and are still the child's parents. */
	apart?: true;
}

declare module "../people" {
	interface Shared {
		families: Family[];
	}
}
type Named = Pick<Character, "id">;
export const isParent = ({ parents }: Family, id: number): boolean => parents.some(({ charId }) => charId === id);

/** Who lends their name to many has many; the one without a child comes first. */
export function marriageOf({ shared }: World, { id }: Named): Family | undefined {
	const own = shared.families.filter((family) => !family.apart && isParent(family, id));
	return own.find(({ child }) => !child) ?? own[0];
}

export const spouseIn = ({ parents }: Family, { id }: Named): Acquaintance =>
	parents.find(({ charId }) => charId !== id)!;

export function marry(world: World, one: Player, other: Player): void {
	world.shared.families.push({ parents: [acquaintanceOf(one), acquaintanceOf(other)] });
	world.setting.keep();
}

export function part(world: World, { character }: Player): void {
	const family = marriageOf(world, character);
	if (family?.child) family.apart = true;
	else world.shared.families = world.shared.families.filter((one) => one !== family);
	world.setting.keep();
}

/** As the gateway tells the client of them. */
export function relationsOf(world: World, character: Named): Relations & Record<string, unknown> {
	const { families } = world.shared;
	const own = marriageOf(world, character);
	const home = families.find(({ child }) => child?.charId === character.id);
	const [father, mother] = home?.parents ?? [];
	return { ...(own && { partner: spouseIn(own, character) }), ...(own?.child && { child: own.child }), father, mother };
}

export const isChild = ({ baby }: Character): boolean => baby === true;
