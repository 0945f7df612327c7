// The talks of quests: what is asked of the player, what is said on the way, and the thanks at the end.

import type { Quest, Question } from "../../content/words/shapes";
import { errandsOf, giveUp, isLate, type Lost, listenerOf, lostOnTheWay, lostSince, replace, takeStep } from "./quests";
import { askNumber, askText, choose, type Meeting, next, speak, type Talk } from "./talk";

const LONGEST_ANSWER = 24;

const NO_ROOM = "Beg penuh. Kosongkan sedikit, kemudian datang balik.";
const WHY_NOT = {
	poor: "Zeny tak cukup. Datang balik bila ada.",
	missing: "Barangnya sudah tiada dalam beg. Cari dulu.",
	full: NO_ROOM,
	heavy: NO_ROOM,
	rich: NO_ROOM,
};

/** Asks until the answer will do, and gives what is said to it. */
function* hear(meeting: Meeting, { number, right, wrong = "", reply }: Question): Talk<string> {
	for (;;) {
		// The client's input hides the panel, so the question is read first.
		yield* next();
		const written = number ? String(yield* askNumber()) : (yield* askText()).trim();
		const answer = [...written].slice(0, LONGEST_ANSWER).join("");
		if (right === undefined || written === right) return reply.replaceAll("{answer}", answer);
		yield* speak(meeting, wrong, { answer });
	}
}

export function* playStep(meeting: Meeting, quest: Quest, step: number): Talk {
	const { says, writes, answers } = quest.steps[step]!;
	for (const [page, text] of says.entries()) {
		if (page) yield* next();
		yield* speak(meeting, text);
	}
	let reply = writes && (yield* hear(meeting, writes));
	if (answers) {
		const chosen = yield* choose(...answers.map(([answer]) => answer));
		reply = answers[chosen]?.[1];
		if (!step && chosen === answers.length - 1) {
			if (reply) yield* speak(meeting, reply);
			return;
		}
	}
	const { world, player } = meeting;
	const lost = lostSince(player, quest, step);
	if (lost?.price) {
		if (reply) yield* speak(meeting, reply);
		if (!(yield* pays(meeting, lost))) return;
	}
	const trouble = takeStep(world, player, quest, step);
	if (trouble && !reply) yield* next();
	if (trouble) reply = WHY_NOT[trouble.why];
	if (reply) yield* speak(meeting, reply);
}

function* pays(meeting: Meeting, { items, price }: Lost): Talk<boolean> {
	const things = Object.keys(items).join(", ");
	yield* speak(meeting, "{things} tadi hilang? Saya ada lagi: {price} zeny.", { things, price: String(price) });
	return (yield* choose("Bayar", "Nanti dulu")) === 0;
}

/** Whoever entrusted the player with something has another one. */
export function* replaceLost(meeting: Meeting): Talk {
	const { world, player, person } = meeting;
	for (const lost of lostOnTheWay(world, player, person.about.name)) {
		if (!(yield* pays(meeting, lost))) continue;
		const trouble = replace(world, player, lost);
		if (!trouble) continue;
		yield* speak(meeting, WHY_NOT[trouble.why]);
		yield* next();
	}
}

/** Goes on with a quest for which this person waits; false when there is none. */
export function* goOnWithQuest(meeting: Meeting): Talk<boolean> {
	const { world, player, person } = meeting;
	const { name } = person.about;
	const { doing } = listenerOf(world, player);
	for (const { quest, errand } of errandsOf(world, player.character)) {
		if (isLate(world, errand) && quest.steps[0]!.with === name) {
			giveUp(world, player, quest.id);
			yield* speak(meeting, quest.late ?? "");
			yield* next();
			yield* playStep(meeting, quest, 0);
			return true;
		}
		const step = errand.step + 1;
		if (doing.get(quest.title)?.ready && quest.steps[step]?.with === name) {
			yield* playStep(meeting, quest, step);
			return true;
		}
	}
	return false;
}

/** What this person says while the player is still busy with what they asked for. */
export const remindersOf = ({ world, player, person }: Meeting): string[] =>
	errandsOf(world, player.character).flatMap(({ quest, errand }) => {
		const { with: who, meanwhile } = quest.steps[errand.step]!;
		return who === person.about.name && meanwhile ? [meanwhile] : [];
	});
