// How a trade's end is told, and what the server wouldn't take into it.

import type { ServerEvents } from "../../net/events";

/**
 * Turns the server's result numbers into words for the player, from two lists with separate
 * numbering: one for a trade that ended, one for an item not taken.
 */
type Closed = ServerEvents["tradeClosed"];

const REFUSALS: readonly string[] = [
	"Pemain terlalu jauh.",
	"Pemain tidak tersedia.",
	"Trade gagal.",
	"Trade ditolak server.",
	"Trade ditolak.",
	"Pemain sedang sibuk.",
];
const NOT_TAKEN: readonly string[] = [
	"Item ditolak server.",
	"Penerima terlalu berat.",
	"Item ini tidak boleh ditrade.",
	"Bag penerima penuh.",
	"Jumlah stack melebihi had.",
];

export const isDone = ({ reason, result }: Closed): boolean => reason === "complete" && !result;

export function closingWords(closed: Closed): string {
	if (isDone(closed)) return "Trade selesai.";
	if (closed.reason === "complete") return "Trade gagal.";
	// Result 5 gives "Pemain sedang sibuk."; 6 lies past the list and falls back to the general
	// refusal.
	return closed.reason === "cancel" ? "Trade dibatalkan." : (REFUSALS[closed.result] ?? "Trade ditolak server.");
}

export const refusalWords = (result: number): string => NOT_TAKEN[result] ?? "Item ditolak server.";
