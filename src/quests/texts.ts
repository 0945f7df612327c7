// The words of quests. The map server tells them by their numbers only; titles and descriptions ship with the client.

import notes from "../data/made/quest-notes";
import quests from "../data/made/quests";
import type { Quest, QuestObjective } from "../net/features/quests";
import { LAST_CELL } from "../net/wire";
import { entryOf } from "../shell/entry-of";

interface Original {
	title?: string;
	/** In the language in which the game was first written. */
	originalSummary?: string;
	originalDescription?: string;
}

interface Notes {
	title?: string;
	summary?: string;
	description?: string;
}

export type QuestPage = "english" | "objectives" | "original";

const originals = quests as Readonly<Record<string, Original>>;
const english = notes.quests as Readonly<Record<string, Notes>>;

const COLOUR = /\^[0-9a-f]{6}/gi;
const WAY = /<NAVI>([\s\S]*?)<INFO>([\s\S]*?)<\/INFO>\s*<\/NAVI>/gi;
const INFO = /<INFO>[\s\S]*?<\/INFO>/gi;
const BREAK = /<br\s*\/?>/gi;
const MARK = /<[^>]+>/g;
/** Written out, for some phones' engines know no properties of letters and would refuse the whole client. */
const CONTROL = /[^\t\n\r -~\x80-\uffff]/g;

const MAP_NAME = /^[a-z0-9_]{1,24}$/;

const isCell = (text = ""): boolean => /^\d+$/.test(text) && Number(text) >= 1 && Number(text) <= LAST_CELL;

function withPlace(label: string, info: string): string {
	const [map = "", x, y] = info.split(",").map((part) => part.trim());
	return MAP_NAME.test(map) && isCell(x) && isCell(y) ? `${label} (${map} ${x}, ${y})` : label;
}

/** A quest's text without its markup; links become a name and its place. */
export const plainWords = (text = ""): string =>
	text
		.replace(COLOUR, "")
		.replace(WAY, (_, label: string, info: string) => withPlace(label, info))
		.replace(INFO, "")
		.replace(BREAK, "\n")
		.replace(MARK, "")
		.replace(CONTROL, "")
		.trim();

export const questTitle = ({ id }: Pick<Quest, "id">): string =>
	plainWords(entryOf(english, id)?.title || entryOf(originals, id)?.title) || `Quest ${id}`;

export const objectiveName = ({ name, mobId }: QuestObjective): string => name || `Monster ${mobId}`;
export const objectiveCount = ({ current, total }: QuestObjective): string => `${current} / ${total ?? "--"}`;

/** In one line. */
export const questSummary = ({ objectives }: Quest): string =>
	objectives.map((one) => `${objectiveName(one)}: ${objectiveCount(one)}`).join(" · ") ||
	"Ikut langkah dalam dialog NPC.";

/** `now` is the time on the wall, in milliseconds: the server names the end by it. */
export function questRemaining({ expireTime }: Pick<Quest, "expireTime">, now = Date.now()): string {
	if (!expireTime) return "Tiada had masa";
	const left = Math.max(0, Math.ceil(expireTime - now / 1000));
	if (!left) return "Had masa tamat; semak dengan NPC";
	const [days, hours] = [Math.floor(left / 86400), Math.floor(left / 3600) % 24];
	const minutes = Math.floor(left / 60) % 60;
	return `Baki ${days ? `${days}h ` : ""}${hours ? `${hours}j ` : ""}${minutes}m ${left % 60}s`;
}

const paragraphs = (...texts: string[]): string => texts.filter(Boolean).join("\n\n");

function objectiveWords(one: QuestObjective): string {
	const levels = one.minLevel || one.maxLevel ? ` · Monster Lv.${one.minLevel}–${one.maxLevel}` : "";
	return `${objectiveName(one)}\n${objectiveCount(one)}${levels}`;
}

const PAGES: Record<QuestPage, (quest: Quest) => string> = {
	english({ id }) {
		const { summary, description } = entryOf(english, id) ?? {};
		return description
			? paragraphs(plainWords(summary), plainWords(description))
			: "English notes are not available for this quest yet. Follow the NPC dialogue and check the Objektif tab for current server progress.";
	},
	objectives: ({ objectives }) =>
		paragraphs(
			...(objectives.length ? objectives.map(objectiveWords) : ["Ikut langkah quest dalam dialog NPC."]),
			"Status Aktif/Tidak aktif mengubah paparan jurnal. Progress tetap ditentukan server.",
		),
	original({ id }) {
		const { originalSummary, originalDescription } = entryOf(originals, id) ?? {};
		return originalDescription
			? `Teks asal ZQF (Korea)\n\n${plainWords(originalSummary)}\n\n${plainWords(originalDescription)}`
			: "Teks asal tidak tersedia untuk quest ini. Rujuk dialog NPC dan tab Objektif.";
	},
};

export const questPage = (quest: Quest, page: QuestPage): string => PAGES[page](quest);
