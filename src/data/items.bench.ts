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
		// The shortest round is the one least disturbed by garbage collection and other work.
		best = Math.min(best, performance.now() - started);
	}
	return best;
}

export default async function measure(): Promise<Measured[]> {
	const ids = [...itemDatabase.items.keys()];
	const { items } = itemDatabase;
	const lookUp = (): void => {
		// Throwing on a miss keeps a broken table from passing as a fast one.
		for (const id of ids) if (!itemDatabase.get(id)) throw new Error(`${id} was not found.`);
	};
	// Milliseconds times 1e6 are nanoseconds: 2 ms over 4000 items makes 500 for each.
	const perItem = (work: () => void): number => (fastest(work) * 1e6) / items.size;
	// The constructor can write into the icon table it is given, so the shared one is copied.
	const tables = { ...made, base: baseItems, icons: { ...itemIcons }, companions: {} };
	return [
		{ name: "the whole table, for each item", value: perItem(() => new ItemDatabase(tables)) },
		{ name: "item by its number", value: perItem(lookUp) },
	].map((figure) => ({ ...figure, unit: "ns", reference: GOAL }));
}
