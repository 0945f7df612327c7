/**
 * What a table says of a name. Names come from outside too, and a plain look-up would answer to "constructor" with what
 * every object has.
 */
export const entryOf = <T>(table: Readonly<Record<string, T>> | undefined, name: string | number): T | undefined =>
	table && Object.hasOwn(table, name) ? table[name] : undefined;
