// Writes the tables by which the client and the practice server know every item.

import { writeTable } from "../output";
import { ITEM_WORDS } from "../words/things";
import { COMPANION_ITEMS } from "./companions";
import { shelves } from "./stock";

writeTable("items", { words: ITEM_WORDS, shelves: shelves() });
writeTable("companion-items", Object.fromEntries(COMPANION_ITEMS));
