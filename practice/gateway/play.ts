// The gateway's part in the game on the map: letting a character in, and what the client asks for on the way.

import { characterData } from "../../src/data/jobs";
import { type Gate, takeOut } from "../map-server";
import { version } from "../packets";
import { recordOf } from "../rules/character";
import { progressionOf } from "../rules/levels";
import { allocationOf, catalogOf } from "../rules/skills";
import type { World } from "../world/living-world";
import { relationsOf } from "../world/marriages";
import { ownCharacter } from "./characters";
import { whole } from "./given";
import { Refusal } from "./refusal";
import type { Routes } from "./server";

/** The port that the client knows; the host finds the way to the server by itself. */
const MAP_PORT = 6511;
export const FIRST_GENERATION = 1;

export const playEnded = (): Refusal => new Refusal("Sesi map sudah tamat. Login semula.");

export function playRoutes(world: World, gate: Gate): Routes {
	return {
		open: {},
		own: {
			"POST /api/game/enter-tcp"(call) {
				const { account } = call;
				const character = ownCharacter(call);
				takeOut(world, account);
				return {
					tcp: { port: MAP_PORT, packetVersion: version, handoffId: gate.admit({ account, character }) },
					character: { ...recordOf(character, account), family: relationsOf(world, character) },
					generation: FIRST_GENERATION,
				};
			},

			/** The client asks every minute whether it still plays. */
			"POST /api/game/tcp-session"({ account }) {
				if (!world.players.has(account.id)) throw playEnded();
				return {};
			},

			"POST /api/game/catalog"({ account, given }) {
				const job = characterData.sourceJobId(whole(given.class ?? 0));
				const character = world.players.get(account.id)?.character;
				if (!character) throw playEnded();
				return {
					catalog: catalogOf(character, job),
					progression: progressionOf(job),
					skillAllocation: allocationOf(job),
					family: relationsOf(world, character),
				};
			},

			"POST /api/game/leave-tcp"({ account }) {
				gate.drop(account);
				takeOut(world, account);
				return {};
			},
		},
	};
}
