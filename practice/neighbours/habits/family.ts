// The couple next door adopts whoever asks for it; one of them lets herself be adopted, and one lends her name to people who
// need two on a paper.

import { marriageOf, marry } from "../../world/marriages";
import type { Player } from "../../world/units";
import { promise } from "../../world/weddings";
import type { Household, Resident } from "../household";
import type { Habit } from "./all";

declare module "../household" {
	interface Resident {
		/** Whom they would like to adopt. */
		adopting?: Player | undefined;
	}
}

const spouseOf = ({ residents }: Household, { who }: Resident): Resident | undefined =>
	residents.find((one) => one.who.name === who.spouse);

/** Theirs is a house with one small chair. Whoever sat on it has grown, and there is always the next one. */
function settleDown(home: Household, resident: Resident): void {
	const { who, player } = resident;
	if (who.signs) player.lendsName = true;
	const spouse = spouseOf(home, resident);
	const marriage = marriageOf(home.world, player.character);
	if (spouse && (!marriage || marriage.child)) marry(home.world, player, spouse.player);
}

const answer =
	(accept: number) =>
	(home: Household, resident: Resident): void => {
		const [one, other] = resident.player.adoption ?? [];
		if (one && other) home.ask(resident, "Adopt_reply", { parent1: one.id, parent2: other.id, accept });
	};

export const family: Habit = {
	lives: settleDown,
	senses: {
		/** Called by whom they are married to. */
		warp: (home, { player }) => home.world.arrive(player),
		adoptionInvite(home, resident, { parent1, parent2 }) {
			const guest = home.guest(Number(parent1)) ?? home.guest(Number(parent2));
			if (guest) home.happen(resident, guest, "asked", { for: "family" });
		},
		look(home, resident, { id }) {
			const guest = resident.adopting;
			if (!guest || guest.id !== id || !guest.character.baby) return;
			resident.adopting = undefined;
			home.happen(resident, guest, "agreed", { to: "family" });
		},
	},
	matters: {
		family: {
			accept: answer(1),
			refuse: answer(0),
			ask(home, resident, guest) {
				if (resident.who.signs) promise(resident.player, guest);
				const spouse = spouseOf(home, resident);
				if (!spouse || guest.character.baby) return;
				for (const parent of [resident, spouse]) parent.adopting = guest;
				home.ask(resident, "Adopt_request", { target: guest.id });
			},
		},
	},
};
