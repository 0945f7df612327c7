// What the people of the practice world have to say.

import { characterData } from "../../src/data/jobs";
import { topJobLevel } from "../rules/levels";
import { skillsOf } from "../rules/skills";
import { receive } from "./bag";
import { STAT, tellBody, tellExperience, tellMoney, tellSkills, tellStrength } from "./figures";
import type { Role } from "./place";
import { openShop, openStorage } from "./shops";
import { askNumber, askText, choose, next, say, type Talk } from "./talk";
import type { Person, Player } from "./units";
import type { World } from "./world";

type Encounter = (world: World, player: Player, person: Person) => Talk;

const RIDE = 100;

function* kafra(world: World, player: Player, { about }: Person): Talk {
	const { character } = player;
	yield* say(`[${about.name}]`, "Selamat datang. Apakah yang boleh saya bantu?");
	const { maps } = world.setting;
	const rides = Object.keys(maps).filter((map) => map !== player.place.map && maps[map]!.kind === "town");
	const names = rides.map((map) => `Ke ${maps[map]!.name} (${RIDE} zeny)`);
	const choice = yield* choose("Buka simpanan", "Simpan tempat kembali", ...names, "Tidak mengapa");
	if (choice === 0) openStorage(player);
	if (choice === 1) {
		character.home = { map: player.place.map, x: player.x, y: player.y };
		world.setting.keep();
		yield* say(`[${about.name}]`, "Tempat ini sudah disimpan. Anda akan kembali ke sini.");
	}
	const ride = rides[choice - 2];
	if (!ride) return;
	if (character.zeny < RIDE) {
		yield* say(`[${about.name}]`, "Maaf, zeny anda tidak mencukupi.");
		return;
	}
	character.zeny -= RIDE;
	tellMoney(player);
	const [x, y] = maps[ride]!.arrival;
	world.send(player, { map: ride, x, y });
}

// biome-ignore lint/correctness/useYield: a merchant opens the shop without a word.
function* merchant(_: World, player: Player, person: Person): Talk {
	openShop(player, person);
}

function* guard(_: World, player: Player, { about }: Person): Talk {
	yield* say(`[${about.name}]`, `Selamat petang, ${player.character.name}.`);
	if (about.says) yield* say(about.says);
	yield* next();
	yield* say(`[${about.name}]`, "Makhluk di padang tidak semuanya jinak. Bawa ubat sebelum keluar dari pintu ini.");
}

function* healer(_: World, player: Player, { about }: Person): Talk {
	const { character } = player;
	character.hp = player.maxHp;
	character.sp = player.maxSp;
	tellBody(player);
	yield* say(`[${about.name}]`, about.says ?? "Rehatlah sebentar.", "Luka anda sudah sembuh.");
}

const FIRST_JOBS = [1, 2, 3, 4, 5, 6];

function* guide(world: World, player: Player, { about }: Person): Talk {
	const { character } = player;
	yield* say(`[${about.name}]`, about.says ?? "Setiap pengembara memilih jalannya sendiri.");
	if (character.job !== 0) {
		yield* say(`Jalan ${characterData.jobName(character.job)} sesuai dengan anda.`);
		return;
	}
	const basics = skillsOf(0)[0]!;
	const ready =
		character.jobLv >= topJobLevel(0) && character.skills.some(([key, at]) => key === basics.key && at >= 9);
	if (!ready) {
		yield* say(`Kembali apabila Job Level anda ${topJobLevel(0)} dan ${basics.name} sudah mencapai tahap 9.`);
		return;
	}
	yield* next();
	yield* say(`[${about.name}]`, "Jalan mana yang anda pilih?");
	const job = FIRST_JOBS[yield* choose(...FIRST_JOBS.map((one) => characterData.jobName(one)), "Belum pasti")];
	if (!job) return;
	Object.assign(character, { job, jobLv: 1, jobExp: 0 });
	world.show(player, "look", { id: player.id, look: 0, value: job });
	player.tell("stat", { stat: STAT.jobLv, value: 1 });
	tellExperience(player);
	tellBody(player);
	tellStrength(player);
	tellSkills(player);
	world.setting.keep();
	yield* say(`[${about.name}]`, `Tahniah! Anda kini seorang ${characterData.jobName(job)}.`);
}

const PRIZE = { id: 501, amount: 5, worn: 0 };
const HIGHEST = 20;

function* villager({ setting }: World, player: Player, { about }: Person): Talk {
	yield* say(`[${about.name}]`, "Petang yang indah, bukan? Siapakah nama sahabat baik anda?");
	const friend = (yield* askText()).trim().slice(0, 40);
	yield* say(`[${about.name}]`, `${friend}! Nama yang bagus.`);
	yield* next();
	yield* say(
		`[${about.name}]`,
		`Mari bermain. Saya memikirkan satu nombor, 1 hingga ${HIGHEST}. Anda ada lima tekaan.`,
	);
	const secret = 1 + Math.floor(setting.chance() * HIGHEST);
	for (let guesses = 5; guesses > 0; guesses--) {
		const guess = yield* askNumber();
		if (guess === secret) {
			yield* say("Betul! Ini untuk perjalanan anda.");
			receive(player, { ...PRIZE });
			return;
		}
		yield* say(guess < secret ? "Lebih besar." : "Lebih kecil.");
	}
	yield* say(`Nombornya ${secret}. Cuba lagi lain kali.`);
}

export const encounters: Record<Role, Encounter> = {
	storage: kafra,
	shop: merchant,
	guard,
	guide,
	healer,
	talk: villager,
};
