// What the guild's window shows besides the guild itself, what becomes of that when the server tells something new, and
// the words for its answers.

import type { ClientCommand, NewCommand } from "../../net/commands";
import type { Guild, GuildMember, GuildReason, GuildResults } from "../../net/features/guild/state";

export type Tab = "basic" | "members" | "ranks" | "skills" | "relations" | "expulsions";

/** The server's numbers for what each of them shows. */
export const INFO: Readonly<Record<Tab, number>> = {
	basic: 0,
	members: 1,
	ranks: 2,
	skills: 3,
	relations: 0,
	expulsions: 4,
};

/** What is being changed and hasn't been sent. */
export type Edit =
	| { kind: "rank"; position: number; name: string; mode: number; donation: number }
	| { kind: "notice"; subject: string; text: string }
	| { kind: "emblem"; drawing: Drawing }
	| { kind: "memberPosition"; member: GuildMember; page: number };

export interface View {
	tab: Tab;
	/** The key of the chosen row. */
	selected: string | number | null;
	edit: Edit | null;
	/** `edit` is what it came from. */
	confirmation: { text: string; edit: Edit | null; command: NewCommand } | null;
	/** An invitation that isn't the player's to answer. */
	putAside: number | null;
}

export const firstView = (): View => ({
	tab: "basic",
	selected: null,
	edit: null,
	confirmation: null,
	putAside: null,
});

export const yesNo = (is: number): string => (is ? "Ya" : "Tidak");

/** An emblem that is being drawn. */
export interface Drawing {
	/** 24 × 24 colours, row by row from the top. */
	pixels: number[];
	/** Which of its nine parts is open, and the colour in hand. */
	tile: number;
	colour: number;
}

/** What somebody has written or drawn, and not sent yet. */
export function workIn({ edit, confirmation }: View): Edit | null {
	const work = edit ?? confirmation?.edit;
	return work && work.kind !== "memberPosition" ? work : null;
}

/** Whatever was asked or chosen is over, but not the player's work. */
export function keepWork(view: View): void {
	view.edit = workIn(view);
	view.confirmation = null;
}

/** The server has told something about the guild, and what was chosen may be about somebody who is gone. */
export function takeNews(view: View, before: Guild, guild: Guild, reason: GuildReason): void {
	const isOther = before.id !== guild.id;
	const isChanged = isOther || before.master !== guild.master || before.mode !== guild.mode;
	if (!isChanged && reason !== "memberPosition" && reason !== "leave") return;
	keepWork(view);
	view.selected = null;
	if (isOther || !guild.master) view.edit = null;
}

type Kind = ClientCommand["type"];

/** Which commands each piece of news answers. */
export const ANSWERED: Readonly<Partial<Record<GuildReason, readonly Kind[]>>> = {
	guildCreated: ["guildCreate"],
	replySent: ["guildReply"],
	membership: ["guildReply", "guildMemberPosition"],
	guildInviteResult: ["guildInvite", "guildInviteId"],
	leave: ["guildKick", "guildLeave"],
	memberPosition: ["guildMemberPosition"],
	positions: ["guildPosition"],
	notice: ["guildNotice"],
	guildDisbandResult: ["guildDisband"],
	skills: ["guildLearn"],
	guildAllianceResult: ["guildAlliance"],
	guildOppositionResult: ["guildOpposition"],
	allianceReplySent: ["guildAllianceReply"],
	relations: ["guildAlliance", "guildOpposition", "guildAllianceReply", "guildRelationDelete"],
};

/** By the number of the result; the last one is for all others. */
const RESULTS: Readonly<Record<keyof GuildResults, readonly [told: readonly string[], other: string]>> = {
	guildCreated: [
		[
			"Guild berjaya dibuat.",
			"Kau sudah ada guild.",
			"Nama guild sudah digunakan.",
			"Item cipta guild tidak mencukupi.",
		],
		"Guild tidak dapat dibuat.",
	],
	guildInviteResult: [
		["Pemain sudah ada guild.", "Jemputan ditolak.", "Jemputan diterima.", "Guild penuh."],
		"Jemputan gagal.",
	],
	guildAllianceResult: [
		[
			"Sudah ada alliance.",
			"Alliance ditolak.",
			"Alliance diterima.",
			"Guild mereka sudah cukup alliance.",
			"Guild kau sudah cukup alliance.",
			"Alliance tidak dibenarkan.",
		],
		"Hubungan guild tidak dapat diubah.",
	],
	guildOppositionResult: [
		[
			"Guild dijadikan enemy.",
			"Senarai enemy penuh.",
			"Guild ini sudah menjadi enemy.",
			"Enemy guild tidak dibenarkan.",
		],
		"Hubungan guild tidak dapat diubah.",
	],
	guildDisbandResult: [["Guild dibubarkan."], "Guild tidak dapat dibubarkan; semak ahli dan syarat server."],
};

export function resultWords(type: keyof GuildResults, result: number): string {
	const [told, other] = RESULTS[type];
	return told[result] ?? other;
}
