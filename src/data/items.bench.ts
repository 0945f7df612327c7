// Looking items up over the whole table, as windows do for every row they draw.

import type { Measured } from "../../commands/measured";
import { baseItems } from "./base-items";
import { ItemDatabase, itemDatabase, itemIcons } from "./items";
import made from "./made/items";

const ROUNDS = 200;
/** Nanoseconds; a windowful of rows must cost nothing. */
const GOAL = 1000;

function fastest(work: () => void): number {
	let best = Number.POSITIVE_INFINITY;
	for (let round = 0; round < ROUNDS; round++) {
		const started = performance.now();
		work();
		best = Math.min(best, performance.now() - started);
	}
	return best;
}

export default async function measure(): Promise<Measured[]> {
	const ids = [...itemDatabase.items.keys()];
	const names = ids.map((id) => ` ${itemDatabase.get(id)!.name.toUpperCase()}`);
	const { items } = itemDatabase;
	const lookUp =
		<K>(keys: readonly K[], find: (key: K) => object | null): (() => void) =>
		() => {
			for (const key of keys) if (!find(key)) throw new Error(`${key} was not found.`);
		};
	const perItem = (work: () => void): number => (fastest(work) * 1e6) / items.size;
	const tables = { ...made, base: baseItems, icons: { ...itemIcons }, companions: {} };
	return [
		{ name: "the whole table, for each item", value: perItem(() => new ItemDatabase(tables)) },
		{ name: "item by its number", value: perItem(lookUp(ids, (id) => itemDatabase.get(id))) },
		{ name: "item by its name", value: perItem(lookUp(names, (name) => itemDatabase.getByName(name))) },
	].map((figure) => ({ ...figure, unit: "ns", reference: GOAL }));
}
