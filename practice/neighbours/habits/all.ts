// What the neighbours notice, and how they carry out what `manners.ts` decides: one file a topic, and its line below.

import type { Values } from "../../packets";
import type { Player } from "../../world/units";
import type { Household, Resident } from "../household";
import type { Act, Channel, Matter } from "../manners";
import { companions } from "./companions";
import { company } from "./company";
import { customers } from "./customers";
import { duels } from "./duels";
import { emotes } from "./emotes";
import { family } from "./family";
import { fights } from "./fights";
import { guild } from "./guild";
import { letters } from "./letters";
import { messages } from "./messages";
import { party } from "./party";
import { stall } from "./stall";
import { store } from "./store";
import { talk } from "./talk";
import { trade } from "./trade";

type Named<Does extends Act["does"]> = Act & { does: Does };
/** What is answered with yes or no, and can be asked for. */
type Question = "accept" | "refuse" | "ask";

export interface Habit {
	/** By the names of the server's packets: what their clients would be told. `home.happen` tells it to their manners. */
	senses?: Readonly<Record<string, (home: Household, resident: Resident, values: Values) => void>>;
	/** How they say something there. */
	says?: { readonly [Where in Channel]?: (home: Household, resident: Resident, guest: Player, text: string) => void };
	/** Their yes and their no to it, and how they ask for it themselves. */
	matters?: {
		readonly [What in Matter]?: {
			readonly [How in Question]?: (home: Household, resident: Resident, guest: Player) => void;
		};
	};
	/** Whatever else they do. */
	does?: {
		readonly [Does in Exclude<Act["does"], "say" | Question>]?: (
			home: Household,
			resident: Resident,
			guest: Player,
			act: Named<Does>,
		) => void;
	};
	/** Once a second, for each of them. */
	lives?(home: Household, resident: Resident): void;
	/** They are where the hour wants them; they get up and go elsewhere. */
	settles?(home: Household, resident: Resident): void;
	rises?(home: Household, resident: Resident): void;
}

export const habits: readonly Habit[] = [
	companions,
	company,
	customers,
	duels,
	emotes,
	family,
	fights,
	guild,
	letters,
	messages,
	party,
	stall,
	store,
	talk,
	trade,
];
