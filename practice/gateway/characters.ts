// The characters of an account: listed, made, deleted, and played without the map server.

import type { KeptFile } from "../../host/kept-file";
import { STATS, type Stat } from "../../src/data/character-record";
import { neighbourNamed } from "../neighbours/neighbours";
import { type Account, type Character, findCharacter, type Item, type People, type Spot } from "../people";
import { isFairStart, newCharacter, recordOf, topHp, topSp } from "../rules/character";
import { goodsNumbered } from "../rules/items";
import { catchUp, progressionOf } from "../rules/levels";
import { allocationOf, catalogOf, learn, levelOf, skillKeyed } from "../rules/skills";
import { useOf } from "../rules/uses";
import { text, whole } from "./given";
import { keepOrRefuse, Refusal } from "./refusal";
import type { OwnCall, Routes } from "./server";

/** What a client claims; nothing about it is certain. */
type Progress = Partial<Record<"baseLv" | "jobLv" | "baseExp" | "jobExp", unknown>> & {
	stats?: Record<string, unknown>;
};

const NAME = /^\w{4,23}$/;

/** What the gateway has to know of the map server's world. */
interface Surroundings {
	/** Holds while the map server owns the character; nobody else may change it then. */
	isPlaying(character: Character): boolean;
	isPlace(spot: Spot): boolean;
	/** The character is no more, so it can't be on its way to the map either. */
	forget(account: Account, character: Character): void;
}

/**
 * Looks only through the slots of the account that asks. A character of somebody else and one that
 * doesn't exist therefore get the same 403.
 */
export function ownCharacter({ account, given }: OwnCall): Character {
	const character = account.slots.find((own) => own && own.id === whole(given.char_id));
	if (!character) throw new Refusal("Watak ini bukan milik akaun anda.", 403);
	return character;
}

export function characterRoutes(kept: KeptFile<People>, around: Surroundings): Routes {
	const people = kept.value;

	// For requests that change a character. While the map server plays it, a change made here
	// would compete with the one who owns it.
	function idle(call: OwnCall): Character {
		const character = ownCharacter(call);
		if (around.isPlaying(character)) throw new Refusal("Watak ini sedang berada dalam permainan.");
		return character;
	}

	/** Changes a character and keeps it, or leaves it as it was. */
	function change(character: Character, how: () => void): void {
		// A deep copy, since the bag and other nested values are changed in place. After an undo
		// the character holds the copy's nested objects, so an item fetched before the change no
		// longer belongs to its bag.
		const before = structuredClone(character);
		const undo = (): void => void Object.assign(character, before);
		try {
			how();
		} catch (error) {
			// The change may have got halfway before it threw, as when a save fails after the
			// levels have been touched.
			undo();
			throw error;
		}
		keepOrRefuse(kept, undo);
	}

	const skillReply = (character: Character): object => ({
		skills: catalogOf(character),
		skillPoints: character.skillPoints,
		progression: progressionOf(character.job),
		skillAllocation: allocationOf(character.job),
	});

	return {
		open: {},
		own: {
			"POST /api/chars": ({ account }) => ({
				account_id: account.id,
				characters: account.slots.map((character) => character && recordOf(character, account)),
			}),

			"POST /api/create_char"({ account, given }) {
				const slot = whole(given.slot, 0, account.slots.length - 1);
				const name = text(given.name);
				if (!NAME.test(name)) throw new Refusal("Nama watak mesti 4 hingga 23 huruf, nombor atau _.");
				if (account.slots[slot]) throw new Refusal("Slot ini sudah berisi.");
				// Names are unique among the characters of all accounts and the neighbours too,
				// not just within this account.
				if (findCharacter(people, name) || neighbourNamed(name)) throw new Refusal("Nama ini sudah digunakan.");
				if (!isFairStart(given.stats)) throw new Refusal("Pembahagian stat tidak sah.");
				// The number isn't given back when a later step refuses, for example over the
				// hair; that costs a number, and no character is left behind.
				people.lastCharacter += 1;
				const character = newCharacter(people.lastCharacter, {
					name,
					sex: given.sex === "F" ? "F" : "M",
					hairStyle: whole(given.hairStyle, 1, 8),
					hairColor: whole(given.hairColor, 0, 7),
					stats: given.stats,
				});
				account.slots[slot] = character;
				keepOrRefuse(kept, () => {
					account.slots[slot] = null;
				});
				return { char: recordOf(character, account) };
			},

			"POST /api/delete_char"(call) {
				const character = idle(call);
				const { slots } = call.account;
				// Its party and its guild can't be given back, so the disk is tried before they are told.
				keepOrRefuse(kept, () => {});
				// Emptied with null instead of being cut out, so the other characters keep their
				// slot numbers.
				slots[slots.indexOf(character)] = null;
				around.forget(call.account, character);
				kept.commit();
				return {};
			},

			/** Play by the client's own rules: it may say where the character stands and how it fares, within bounds. */
			"POST /api/save_character"(call) {
				const character = idle(call);
				const { given } = call;
				// Everything outside the progress is read before the change begins, so a bad
				// number or an unknown map is refused with the character untouched.
				const place = { map: text(given.map), x: whole(given.x), y: whole(given.y) };
				if (!around.isPlace(place)) throw new Refusal("Peta ini tidak wujud.");
				const [hp, sp, zeny] = [whole(given.hp), whole(given.sp), whole(given.zeny)];
				const progress = given.progress as Progress | null | undefined;
				change(character, () => {
					if (progress) {
						const { stats } = progress;
						const now = {
							baseLv: whole(progress.baseLv, 1),
							jobLv: whole(progress.jobLv, 1),
							stats: Object.fromEntries(STATS.map((stat) => [stat, whole(stats?.[stat], 1)])) as Record<Stat, number>,
						};
						const exp = { baseExp: whole(progress.baseExp), jobExp: whole(progress.jobExp) };
						// Raises the character to the claimed levels and stats if its rules allow
						// that. On false the refusal travels through the enclosing change, which
						// puts the old state back.
						if (!catchUp(character, now)) throw new Refusal("Kemajuan watak tidak sah.");
						Object.assign(character, exp);
					}
					// Worked out after the progress, so the limits are those of the character as
					// it now is. With a top of 40, a claimed 10 stays 10 and a claimed 900 becomes
					// 40.
					const body = { hp: Math.min(hp, topHp(character)), sp: Math.min(sp, topSp(character)) };
					Object.assign(character, place, body, { zeny });
				});
				return {};
			},

			"GET /api/inventory"(call) {
				// Reading is allowed during play as well, so this asks for ownership only. Empty
				// places are left out of the list but still count in the numbering: things in the
				// first and third place get the ids 1 and 3.
				const character = ownCharacter(call);
				return {
					items: character.bag.flatMap((item, place) =>
						item ? [{ inventory_id: place + 1, itemId: item.id, amount: item.amount }] : [],
					),
					zeny: character.zeny,
					hp: character.hp,
					maxHp: topHp(character),
					sp: character.sp,
					maxSp: topSp(character),
				};
			},

			"POST /api/use_item"(call) {
				const character = idle(call);
				const id = whole(call.given.itemId);
				// Worn things are passed over. If nothing matches, the index is -1, the lookup
				// gives undefined, and the request is refused below.
				const place = character.bag.findIndex((item) => item?.id === id && !item.worn);
				const item: Item | null | undefined = character.bag[place];
				if (!item || !useOf(goodsNumbered.get(id))) throw new Refusal("Item ini tidak boleh digunakan.");
				const amountLeft = item.amount - 1;
				change(character, () => {
					item.amount = amountLeft;
					// The last piece leaves an empty place behind instead of closing the gap, so
					// the things after it keep their inventory ids.
					if (!amountLeft) character.bag[place] = null;
				});
				return { amountLeft };
			},

			"GET /api/skills": (call) => skillReply(ownCharacter(call)),

			"POST /api/learn_skill"(call) {
				const character = idle(call);
				const skill = skillKeyed.get(text(call.given.skill_id));
				change(character, () => {
					// The client names the level it believes it has, so a request sent twice costs
					// one point: the second still says 0 when the level is already 1. Learning
					// comes last in the condition because it changes the character.
					if (!skill || levelOf(character, skill.key) !== call.given.expected_level || !learn(character, skill))
						throw new Refusal("Skill ini belum boleh dinaikkan.");
				});
				return skillReply(character);
			},
		},
	};
}
