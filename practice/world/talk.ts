// Talks with townsfolk. A talk is written as one goes through it, top to bottom: each question waits for its answer.

import { characterData } from "../../src/data/jobs";
import { classOf } from "../rules/character";
import type { World } from "./living-world";
import type { Person, Player } from "./units";

type Step = { tell: string; text?: string; waits: boolean };
type Answer = number | string | undefined;

/** What a talk is made of: it gives steps and gets the player's answers. */
export type Talk<T = void> = Generator<Step, T, Answer>;

interface Conversation {
	partner: Person;
	talk: Talk;
	/** What was told last, and is to be answered; nothing yet at the beginning. */
	awaits: string;
}

declare module "./units" {
	interface Player {
		talk?: Conversation | undefined;
	}
}

/** Who talks to whom. */
export interface Meeting {
	world: World;
	player: Player;
	person: Person;
}

/** One thing that a person can do, and how the menu names it. */
export type Service = readonly [label: string, act: () => Talk | undefined];

/** Says something in the person's name, with what only the moment knows put into its gaps. */
export function* speak({ player, person }: Meeting, text: string, gaps: Record<string, string> = {}): Talk {
	const known: Record<string, string> = { job: characterData.jobName(classOf(player.character)), ...gaps };
	yield* say(
		`[${person.about.name}]`,
		text.replace(/\{(\w+)\}/g, (gap, key: string) => known[key] ?? gap),
	);
}

export function* say(...lines: string[]): Talk {
	for (const text of lines) yield { tell: "dialog", text, waits: false };
}

export function* next(): Talk {
	yield { tell: "dialogNext", waits: true };
}

/** Gives the number of the choice, from 0. */
export function* choose(...choices: string[]): Talk<number> {
	return Number(yield { tell: "dialogMenu", text: choices.join(":"), waits: true }) - 1;
}

export function* askNumber(): Talk<number> {
	return Number(yield { tell: "dialogNumber", waits: true });
}

export function* askText(): Talk<string> {
	return String(yield { tell: "dialogText", waits: true });
}

const CLOSE = "dialogClose";

/** A client that begins anew has given up whatever talk it was in. */
export function begin(player: Player, partner: Person, talk: Talk): void {
	// Who is tapped twice greets twice, but only one greeting is to be read.
	if (player.talk) player.tell("dialogClear", { npc: partner.id });
	player.talk = { partner, talk, awaits: "" };
	goOn(player);
}

function goOn(player: Player, answer?: Answer): void {
	const conversation = player.talk;
	if (!conversation) return;
	const npc = conversation.partner.id;
	for (;;) {
		const { value: step, done } = conversation.talk.next(answer);
		// The talk may have sent the player to another map.
		if (player.talk !== conversation) return;
		if (done || !step) {
			// Who only opened a shop has not begun to talk.
			if (!conversation.awaits) player.talk = undefined;
			else player.tell(CLOSE, { npc });
			conversation.awaits = CLOSE;
			return;
		}
		player.tell(step.tell, { npc, ...(step.text === undefined ? {} : { text: step.text }) });
		conversation.awaits = step.tell;
		if (step.waits) return;
	}
}

const CANCELLED = 255;

/** An answer of the wrong kind, or to somebody else, is no answer. */
export function reply(player: Player, npc: number, kind: string, answer?: Answer): void {
	const { talk } = player;
	if (!talk || talk.partner.id !== npc || talk.awaits !== kind) return;
	if (kind === "dialogMenu" && answer === CANCELLED) player.talk = undefined;
	else goOn(player, answer);
}

export function endTalk(player: Player, npc: number): void {
	if (player.talk?.partner.id === npc) player.talk = undefined;
}
