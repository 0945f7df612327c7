/*
 * Joins the five themed lists into one, keeping their order and leaving every entry unchanged.
 */
import { battle } from "./battle";
import { creatures } from "./creatures";
import type { Effect } from "./effect";
import { greatSpells } from "./great-spells";
import { hands } from "./hands";
import { spells } from "./spells";

export const effects: Effect[] = [...hands, ...battle, ...creatures, ...spells, ...greatSpells];
