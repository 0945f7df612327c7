import { guard } from "./guard";
import { hostess } from "./hostess";
import { peddler } from "./peddler";
import { skeleton } from "./skeleton";
import type { Townsman } from "./townsman";

export const TOWNSFOLK: readonly Townsman[] = [hostess(), guard(), peddler(), skeleton()];
