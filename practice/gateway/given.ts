// Reading what a client sends. Anything may stand in its place, so nothing is taken for what it should be.

import { Refusal } from "./refusal";

const MOST = 2 ** 31 - 1;

export const text = (value: unknown): string =>
	typeof value === "string" ? value.trim() : typeof value === "number" ? String(value) : "";

/** Numbers in an address arrive as text. */
export function whole(value: unknown, lowest = 0, highest = MOST): number {
	const number = typeof value === "string" && /^\d{1,10}$/.test(value) ? Number(value) : value;
	if (!Number.isInteger(number) || Number(number) < lowest || Number(number) > highest)
		throw new Refusal("Permintaan tidak sah.");
	return Number(number);
}
