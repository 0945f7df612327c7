// The arena: a ring in Izlude where players strike each other. One pays at its door, in the inns of Dovezave and Geffen,
// and wakes there after a defeat, none the poorer.

import type { Character, Spot } from "../people";
import { bagOf } from "./bag";
import { exchange } from "./exchange";
import type { Feature } from "./features";
import type { Description } from "./place";
import { note } from "./speech";
import { choose, type Meeting, speak, type Talk } from "./talk";
import { Player } from "./units";

declare module "../people" {
	interface Character {
		/** Where they last paid to be let into the arena. */
		enteredFrom?: Spot;
	}
}

/** The ring of the map whose art it borrows. */
export const ARENA = { map: "pvp_y_1-2", x: 122, y: 120 };
const BORROWED = "izlude";
/** Beside the Gate Keeper in Dovezave, for who has never paid. */
const ARENA_DOOR: Spot = { map: "prt_in", x: 52, y: 138 };
const KEEPER = "Gate Keeper";

const FEE = 500;
const LEAST_LEVEL = 31;

const wayOut = ({ enteredFrom = ARENA_DOOR }: Character): Spot => enteredFrom;

/** The arena as a map, where there is the one that it borrows. */
export function withArena(maps: Record<string, Description>): Record<string, Description> {
	const art = maps[BORROWED];
	if (!art) return maps;
	const about: Description = {
		...art,
		name: "Gelanggang",
		arrival: [ARENA.x, ARENA.y],
		warps: [],
		herds: [],
		wakes: wayOut,
		people: [{ name: KEEPER, role: "talk", at: [ARENA.x, ARENA.y + 6], look: 105 }],
	};
	return { ...maps, [ARENA.map]: about };
}

function* letIn(meeting: Meeting): Talk {
	const { world, player } = meeting;
	if (player.character.baseLv < LEAST_LEVEL)
		return yield* speak(meeting, `Gelanggang untuk Base Level ${LEAST_LEVEL} ke atas. Datang lagi nanti.`);
	yield* speak(meeting, `Masuk ${FEE} zeny. Yang tumbang bangun semula di sini, tak hilang apa-apa.`);
	if ((yield* choose("Masuk", "Tidak")) !== 0) return;
	if (exchange(world, { from: bagOf(player), zeny: FEE })) return yield* speak(meeting, "Zeny awak tak cukup.");
	const { character, place, x, y } = player;
	character.enteredFrom = { map: place.map, x, y };
	world.sendBeside(player, ARENA);
}

export const arena: Feature = {
	serves(meeting) {
		const { world, player, person } = meeting;
		if (person.about.name !== KEEPER) return [];
		return player.place.map === ARENA.map
			? [["Keluar", () => void world.sendBeside(player, wayOut(player.character))]]
			: [["Gelanggang PvP", () => letIn(meeting)]];
	},
	falls(world, unit, by) {
		if (!(unit instanceof Player) || !by || unit.place.map !== ARENA.map) return;
		for (const player of world.players.values())
			if (player.place === unit.place) note(player, `${by.character.name} menewaskan ${unit.character.name}.`);
	},
};
