// The characters of an account: listed, made, deleted, and played without the map server.

import type { KeptFile } from "../../host/kept-file";
import { STATS, type Stat } from "../../src/data/character-record";
import { type Character, characterNamed, type Item, type People } from "../people";
import { isFairStart, newCharacter, recordOf, topHp, topSp } from "../rules/character";
import { usable } from "../rules/items";
import { catchUp, progressionOf } from "../rules/levels";
import { allocationOf, catalogOf, learn, levelOf, skillKeyed } from "../rules/skills";
import { type OwnCall, Refusal, type Routes } from "./server";

/** What a client claims; nothing about it is certain. */
type Progress = Partial<Record<"baseLv" | "jobLv" | "baseExp" | "jobExp", unknown>> & {
	stats?: Record<string, unknown>;
};

const MOST = 2 ** 31 - 1;
const NAME = /^\w{4,23}$/;

const whole = (value: unknown, lowest: number, highest: number): number => {
	const number = typeof value === "string" ? Number(value) : value;
	if (!Number.isInteger(number) || Number(number) < lowest || Number(number) > highest)
		throw new Refusal("Permintaan tidak sah.");
	return Number(number);
};

export function ownCharacter({ account, given }: OwnCall): Character {
	const character = account.slots.find((own) => own && own.id === Number(given.char_id));
	if (!character) throw new Refusal("Watak ini bukan milik akaun anda.", 403);
	return character;
}

/** `isPlaying` holds while the map server owns the character; nobody else may change it then. */
export function characterRoutes(kept: KeptFile<People>, isPlaying: (character: Character) => boolean): Routes {
	const people = kept.value;

	function idle(call: OwnCall): Character {
		const character = ownCharacter(call);
		if (isPlaying(character)) throw new Refusal("Watak ini sedang berada dalam permainan.");
		return character;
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
				const name = String(given.name ?? "");
				if (!NAME.test(name)) throw new Refusal("Nama watak mesti 4 hingga 23 huruf, nombor atau _.");
				if (account.slots[slot]) throw new Refusal("Slot ini sudah berisi.");
				if (characterNamed(people, name)) throw new Refusal(`Nama '${name}' sudah digunakan.`);
				if (!isFairStart(given.stats)) throw new Refusal("Pembahagian stat tidak sah.");
				people.lastCharacter += 1;
				const character = newCharacter(people.lastCharacter, {
					name,
					sex: given.sex === "F" ? "F" : "M",
					hairStyle: whole(given.hairStyle, 1, 8),
					hairColor: whole(given.hairColor, 0, 7),
					stats: given.stats,
				});
				account.slots[slot] = character;
				kept.save();
				return { char: recordOf(character, account) };
			},

			"POST /api/delete_char"(call) {
				const character = idle(call);
				const { slots } = call.account;
				slots[slots.indexOf(character)] = null;
				kept.save();
				return {};
			},

			/** Play by the client's own rules: it may say where the character stands and how it fares, within bounds. */
			"POST /api/save_character"(call) {
				const character = idle(call);
				const { given } = call;
				const place = {
					map: /^[\w@-]{1,15}$/.test(String(given.map)) ? String(given.map) : character.map,
					x: whole(given.x, 0, 1023),
					y: whole(given.y, 0, 1023),
					zeny: whole(given.zeny, 0, MOST),
				};
				const [hp, sp] = [whole(given.hp, 0, MOST), whole(given.sp, 0, MOST)];
				const progress = given.progress as Progress | undefined;
				if (progress) {
					const { baseLv, jobLv, stats } = progress;
					const exp = { baseExp: whole(progress.baseExp, 0, MOST), jobExp: whole(progress.jobExp, 0, MOST) };
					const now = {
						baseLv: whole(baseLv, 1, MOST),
						jobLv: whole(jobLv, 1, MOST),
						stats: Object.fromEntries(STATS.map((stat) => [stat, whole(stats?.[stat], 1, MOST)])) as Record<
							Stat,
							number
						>,
					};
					if (!catchUp(character, now)) throw new Refusal("Kemajuan watak tidak sah.");
					Object.assign(character, exp);
				}
				Object.assign(character, place, { hp: Math.min(hp, topHp(character)), sp: Math.min(sp, topSp(character)) });
				kept.save();
				return {};
			},

			"GET /api/inventory"(call) {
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
				const id = Number(call.given.itemId);
				const place = character.bag.findIndex((item) => item?.id === id && !item.worn);
				const item: Item | null | undefined = character.bag[place];
				if (!item || !usable.has(id)) throw new Refusal("Item ini tidak boleh digunakan.");
				item.amount -= 1;
				if (!item.amount) character.bag[place] = null;
				kept.save();
				return { amountLeft: item.amount };
			},

			"GET /api/skills": (call) => skillReply(ownCharacter(call)),

			"POST /api/learn_skill"(call) {
				const character = idle(call);
				const skill = skillKeyed.get(String(call.given.skill_id));
				if (!skill || levelOf(character, skill.key) !== call.given.expected_level || !learn(character, skill))
					throw new Refusal("Skill ini belum boleh dinaikkan.");
				kept.save();
				return skillReply(character);
			},
		},
	};
}
