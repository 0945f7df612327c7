// Writing to newcomers on their first evening, and answering letters. What somebody sends along goes back: they have enough.

import { goodsNamed } from "../../rules/items";
import { type Letter, lettersTo, post, throwAway } from "../../world/mail";
import type { Player } from "../../world/units";
import type { Household, Resident } from "../household";
import type { Habit } from "./all";

declare module "../../people" {
	interface Character {
		/** When the neighbours first saw them, on the clock on the wall. */
		movedIn?: number;
	}
}

const MINUTE = 60_000;

function write(
	{ world }: Household,
	{ player }: Resident,
	{ character }: Player,
	letter: Pick<Letter, "title" | "body"> & Partial<Letter>,
): void {
	const { id: from, name: sender } = player.character;
	// The letter is spread last, so whatever it gives wins over the address and sender filled in
	// here.
	post(world, { to: character.id, from, sender, ...letter });
}

function greet(home: Household, resident: Resident, guest: Player): void {
	const { character } = guest;
	const now = home.world.setting.date();
	// Kept on the character, so all neighbours count from the same moment, whichever of them sees
	// the guest first.
	character.movedIn ??= now;
	const minutes = (now - character.movedIn) / MINUTE;
	const { name, letter } = resident.who;
	// With letter.minutes at 30, a guest first seen at nine is written to from half past nine on.
	// A letter already in the bond's past stops a second one.
	if (minutes >= letter.minutes && !character.bonds?.[name]?.past.letter)
		home.happen(resident, guest, "evening", { minutes });
}

function readPost(home: Household, resident: Resident): void {
	const { player } = resident;
	if (!player.present) return;
	for (const letter of lettersTo(home.world, player.character)) {
		const { id, from, title, body, zeny, holds, returned } = letter;
		// Mail from somebody who isn't a guest now is left in the box, to be read when they are.
		const writer = home.guests.find(({ character }) => character.id === from);
		// What they get back themselves they keep.
		if (returned) throwAway(home.world, letter);
		else if (writer) {
			home.happen(resident, writer, "told", { text: `${title} ${body}`, channel: "letter" });
			// Either way the letter is dealt with here, so it isn't answered again next time. One
			// with 50 zeny or a single filled place in holds goes back; one with words alone is
			// deleted.
			home.ask(resident, zeny > 0 || holds.some(Boolean) ? "Mail_return" : "Mail_delete", { id });
		}
	}
}

export const letters: Habit = {
	says: {
		letter: (home, resident, guest, text) =>
			write(home, resident, guest, { title: `Balasan ${resident.who.name}`, body: text }),
	},
	does: {
		write(home, resident, guest) {
			const { title, text, holds, zeny } = resident.who.letter;
			// The neighbour's letter lists goods by name with an amount, while the post wants
			// items by number.
			const things = Object.entries(holds).map(([name, amount]) => ({ id: goodsNamed(name).id, amount, worn: 0 }));
			write(home, resident, guest, { title, body: text, holds: things, zeny });
		},
	},
	lives(home, resident) {
		// Guests who are away are skipped, so their count of minutes starts only when they are
		// first seen present.
		for (const guest of home.guests) if (guest.present) greet(home, resident, guest);
		readPost(home, resident);
	},
};
