/*
 * Gathers the single-sprite people into one list, built on loading; its order is the contact
 * sheet's row order.
 */
import { guard } from "./guard";
import { hostess } from "./hostess";
import { peddler } from "./peddler";
import { skeleton } from "./skeleton";
import type { Townsman } from "./townsman";
import { VILLAGERS } from "./villagers";

export const TOWNSFOLK: readonly Townsman[] = [hostess(), guard(), peddler(), skeleton(), ...VILLAGERS];
