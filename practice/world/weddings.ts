// Weddings. Two grown-ups name each other to the registrar in the capital; then they are married, and each has a ring.

import { OPTION } from "../rules/ailments";
import { bagOf } from "./bag";
import { exchange } from "./exchange";
import type { Feature } from "./features";
import type { World } from "./living-world";
import { isChild, marriageOf, marry, part, WEDDING_RING } from "./marriages";
import { note } from "./speech";
import { tellCondition } from "./states";
import { askText, choose, type Meeting, next, type Service, say, type Talk } from "./talk";
import type { Player } from "./units";

/**
 * Merges these fields into the Player class as types only; each is undefined until code here or
 * elsewhere sets it.
 */
declare module "./units" {
	interface Player {
		/** Whom they have named, by the number of the character. */
		promised?: number | undefined;
		/** They lend their name to whoever needs one on paper, however often. */
		lendsName?: true;
		/** Until when they are in wedding dress. */
		wedding?: number | undefined;
		/** Whose picture stands beside what is said. */
		portrait?: true | undefined;
	}
}

const REGISTRAR = "Barnaby Troth";
const CELEBRANT = "Posy Troth";
/**
 * Level 20 itself is enough, since only lower levels are refused.
 */
const GROWN_UP = 20;
/** As long as the cake lasts. */
const FEAST = 120_000;

type Portrait = `wedding_${"bomars01" | "bomars02" | "bomars03" | "marry01" | "marry02"}`;
const AT_THE_RIGHT = 2;
const NOWHERE = 255;

/**
 * Marks the player as having a picture on screen, which beat later takes away. The speaker follows
 * from the picture's name: wedding_marry01 gives Posy Troth, wedding_bomars01 gives Barnaby Troth.
 */
function* tell({ player }: Meeting, picture: Portrait, text: string): Talk {
	player.portrait = true;
	player.tell("cutin", { name: picture, position: AT_THE_RIGHT });
	yield* say(`[${picture.includes("marry") ? CELEBRANT : REGISTRAR}]`, text);
}

/** Why somebody can't marry. */
function whyNot(world: World, { character, lendsName }: Player): string | undefined {
	// Skips every check, marriage included, so such a player can be wed again and again.
	if (lendsName) return undefined;
	const { name, baseLv } = character;
	if (marriageOf(world, character)) return `${name} sudah ada dalam buku saya. Muka surat yang cantik.`;
	if (isChild(character)) return `${name} masih kecil. Kek ada, tapi buku ini untuk orang dewasa.`;
	return baseLv < GROWN_UP
		? `Pengantin mesti Level ${GROWN_UP}. ${name} belum. Cinta boleh tunggu; ia selalu tunggu.`
		: undefined;
}

/** Writes another's name into the registrar's book; who is named hears of it, and may write theirs. */
export function promise(player: Player, other: Player): void {
	// There is room for one name only, so naming somebody new replaces the earlier promise.
	player.promised = other.character.id;
	const { name } = player.character;
	note(other, `${name} menulis nama kau dalam buku perkahwinan. Jumpa ${REGISTRAR} di Dovezave untuk menjawab.`);
}

/**
 * Checks the asker before asking for a name, then the one named. If that player has already named
 * the asker, the ceremony starts at once; otherwise the promise is noted and the talk ends until
 * the other answers.
 */
function* propose(meeting: Meeting): Talk {
	const { world, player } = meeting;
	const trouble = whyNot(world, player);
	if (trouble) return yield* tell(meeting, "wedding_bomars02", trouble);
	yield* tell(meeting, "wedding_bomars01", "Bagus! Saya buka muka surat baharu. Siapa namanya? Eja perlahan-lahan.");
	yield* next();
	const other = world.someone(yield* askText())?.player;
	// Both must be on the same map, and nobody can name themselves.
	if (!other || other === player || other.place !== player.place)
		return yield* tell(
			meeting,
			"wedding_bomars02",
			"Saya tak nampak orangnya di sini. Buku ini perlukan dua orang, bukan seorang dan satu harapan.",
		);
	const theirs = whyNot(world, other);
	if (theirs) return yield* tell(meeting, "wedding_bomars02", theirs);
	const { name } = other.character;
	// Whoever lends their name answers at once, so the next line goes straight to the ceremony.
	if (other.lendsName) other.promised = player.character.id;
	if (other.promised === player.character.id) return yield* agree(meeting, other);
	promise(player, other);
	yield* tell(
		meeting,
		"wedding_marry01",
		`${name}! Nama yang sedap disebut. Suruh ${name} datang kepada kami, dan sebut nama awak pula.`,
	);
}

/**
 * Being no generator itself, it writes the promise as soon as it is called, before the first page
 * of the ceremony is shown. The later check needs both promises.
 */
function agree(meeting: Meeting, other: Player): Talk {
	meeting.player.promised = other.character.id;
	return wed(meeting, other);
}

function* wed(meeting: Meeting, other: Player): Talk {
	const { world, player } = meeting;
	yield* tell(
		meeting,
		"wedding_bomars01",
		`${player.character.name}. ${other.character.name}. Dua nama, satu baris. Sekejap, dakwatnya tersenyum.`,
	);
	yield* next();
	yield* tell(
		meeting,
		"wedding_marry02",
		"Pejam mata. Bayangkan pinggan terakhir di dalam sinki. Siapa yang basuh? ...Kalau awak tersenyum, awak sudah sedia.",
	);
	yield* next();
	// One of them may have gone, or married somebody else, with closed eyes.
	const isStill = other.promised === player.character.id && player.promised === other.character.id;
	// Comparing the object and not just the number also catches somebody who left and came back as
	// a new Player. Both are checked again because the pauses leave time for another wedding.
	if (!isStill || world.players.get(other.id) !== other || whyNot(world, player) || whyNot(world, other))
		return yield* tell(meeting, "wedding_bomars02", "Eh. Tadi ada dua orang.");
	const rings = [player, other].filter((one) => !one.lendsName);
	// A result that counts as true means the rings could not be given. This comes before marry, so
	// a full bag leaves both unmarried with their promises intact, and they can try again.
	if (exchange(world, ...rings.map((one) => ({ to: bagOf(one), made: [{ id: WEDDING_RING, amount: 1, worn: 0 }] }))))
		return yield* tell(
			meeting,
			"wedding_bomars02",
			"Beg salah seorang penuh, dan cincin tak suka bersesak. Kosongkan satu tempat, kemudian kita sambung.",
		);
	marry(world, player, other);
	for (const one of [player, other]) {
		// A promise left standing would still offer this partner in the other's menu after a
		// divorce.
		one.promised = undefined;
		if (!one.lendsName) dressUp(world, one, world.now + FEAST);
	}
	// Only one of them is sure to hear the registrar.
	for (const one of rings) {
		// Each is told the name of the other, not their own.
		const { name } = (one === player ? other : player).character;
		note(one, `Kau dan ${name} sudah berkahwin. Cincin ada dalam beg. Pakai, dan SKILL > All ada tiga yang baharu.`);
	}
	yield* tell(
		meeting,
		"wedding_bomars03",
		"Sah! Cincin dalam beg, kek di dapur, dan majlis ini tamat bila senja. Jadi jangan tergesa-gesa.",
	);
}

/**
 * With a time it puts the dress on, with undefined it takes it off. The costume feeds the player's
 * options, so the condition has to be told after both fields are set.
 */
function dressUp(world: World, player: Player, until: number | undefined): void {
	player.wedding = until;
	player.costume = until ? OPTION.wedding : 0;
	tellCondition(world, player);
}

function* tear(meeting: Meeting): Talk {
	const { world, player } = meeting;
	yield* tell(meeting, "wedding_bomars02", "Saya ada pemadam. Ia kecil, dan ia malu. Betul-betul?");
	// The answer is the index of the line, so the first, "Tidak", is 0 and leaves the marriage as
	// it is.
	if (yield* choose("Tidak", "Ya, berpisah")) {
		part(world, player);
		yield* tell(
			meeting,
			"wedding_marry01",
			"Barisnya kosong semula. Kertasnya masih ingat, tapi ia pandai menyimpan rahsia.",
		);
	}
}

/**
 * The married are offered only a divorce. Anyone else gets a line for each player who has named
 * them, followed by the line for naming somebody themselves.
 */
function services(meeting: Meeting): Service[] {
	const { world, player } = meeting;
	if (marriageOf(world, player.character)) return [["Berpisah", () => tear(meeting)]];
	const waiting = [...world.players.values()].filter(({ promised }) => promised === player.character.id);
	return [
		...waiting.map((other): Service => [`Ya, dengan ${other.character.name}`, () => agree(meeting, other)]),
		["Mahu berkahwin", () => propose(meeting)],
	];
}

export const weddings: Feature = {
	// The registrar is known by his name alone; any other person gets no lines from here.
	serves: (meeting) => (meeting.person.about.name === REGISTRAR ? services(meeting) : []),
	leaves(_, player) {
		player.costume = 0;
		player.wedding = undefined;
	},
	beat(world, player, now) {
		// The dress comes off on the first beat at or after its end, and clearing the time keeps
		// this from repeating.
		if (player.wedding && player.wedding <= now) dressUp(world, player, undefined);
		// The picture stays while the talk lasts. Clearing the mark means that its removal is sent
		// once, however the talk ended.
		if (!player.portrait || player.talk) return;
		player.portrait = undefined;
		player.tell("cutin", { position: NOWHERE });
	},
};
