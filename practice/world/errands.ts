// The talks of quests: what is asked of the player, what is said on the way, and the thanks at the end.

import type { Quest, Question } from "../../content/words/shapes";
import { errandsOf, giveUp, isLate, listenerOf, takeStep } from "./quests";
import { askNumber, askText, choose, type Meeting, next, speak, type Talk } from "./talk";

const LONGEST_ANSWER = 24;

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
	const taken = takeStep(world, player, quest, step);
	if (!taken && !reply) yield* next();
	if (!taken) reply = "Beg awak penuh. Kosongkan sedikit, kemudian datang balik.";
	if (reply) yield* speak(meeting, reply);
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
