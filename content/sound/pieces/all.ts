/*
 * Gathers the fifteen pieces into one array, in an order of its own and not that of the imports;
 * an import alone doesn't put a piece on the list.
 */
import type { Piece } from "../score/piece";
import { arena } from "./arena";
import { bells } from "./bells";
import { canals } from "./canals";
import { capital } from "./capital";
import { cave } from "./cave";
import { desert } from "./desert";
import { fields } from "./fields";
import { forest } from "./forest";
import { heights } from "./heights";
import { inn } from "./inn";
import { market } from "./market";
import { mountain } from "./mountain";
import { seaside } from "./seaside";
import { shore } from "./shore";
import { title } from "./title";

export const pieces: Piece[] = [
	title,
	capital,
	fields,
	seaside,
	mountain,
	forest,
	cave,
	inn,
	market,
	bells,
	arena,
	shore,
	desert,
	canals,
	heights,
];
