// The quest log as the server keeps it, and its marks over those who have to do with a quest.

import { clock } from "../../shell/clock";
import { copyOf } from "../../shell/copy-of";
import { packet } from "../client-packet";
import type { ClientCommand } from "../commands";
import type { NewEvent } from "../events";
import type { MapSession } from "../map-session";
import type { PacketReader, ProtocolFeature } from "../protocol";
import { HV_TCP_DATA } from "../tables";
import { NAME_BYTES, number, textBetween, u16, u32 } from "../wire";

export interface QuestObjective {
	/** No other objective of the quest has it. */
	huntId: number;
	type: number;
	mobId: number;
	minLevel: number;
	maxLevel: number;
	current: number;
	/** Null until the server has told it, which for a new quest it does with the first progress. */
	total: number | null;
	/** The creature's. */
	name: string;
}

export interface Quest {
	id: number;
	/** 1 active, 0 inactive. */
	state: number;
	/** Seconds since 1970, on the server's clock on the wall; 0 for no end. */
	startTime: number;
	expireTime: number;
	objectives: QuestObjective[];
	/** Renewed when the quest is told anew or changes its state; a toggle names the one it was pressed for. */
	token: number;
}

declare module "../events" {
	interface ServerEvents {
		questsState: {
			ownerCharId: number;
			reason: "list" | "add" | "progress" | "delete" | "state" | "warp";
			/** The quest that was added, deleted or switched; 0 for all. */
			questId: number;
			serial: number;
			/** The whole log has arrived at least once. */
			ready: boolean;
			/** By rising number. */
			entries: Quest[];
		};
		/** The effect `questMarkerNone` takes the mark away. */
		questNpcMarker: { ownerCharId: number; id: number; x: number; y: number; effect: number; color: number };
	}
}
declare module "../commands" {
	interface ClientCommands {
		questToggle: {
			ownerCharId: number;
			questId: number;
			questToken: number;
			active: boolean;
			clientSession?: number;
		};
	}
}
declare module "../map-session" {
	interface MapSession {
		quests: {
			ready: boolean;
			entries: Map<number, Quest>;
			/** Until when the answer to a toggle is waited for, by quest. */
			toggled: Map<number, number>;
			serial: number;
			token: number;
		};
	}
}

const TOGGLE_MS = 8000;
const LAST_QUEST = 2147483647;
/** Of a quest in the list, of its objectives, and of those of a new quest, which bring no total. */
const [HEAD, ROW, NEW_ROW] = [15, 44, 42];
const NEW_QUEST_BYTES = 143;

const questNumber = (value: unknown): number => number(value, 1, LAST_QUEST);

const inOrder = ({ quests }: MapSession): Quest[] => [...quests.entries.values()].sort((one, two) => one.id - two.id);

function questEvent(session: MapSession, reason: NewEvent<"questsState">["reason"], questId = 0): undefined {
	const { quests, charId: ownerCharId } = session;
	quests.serial += 1;
	const { serial, ready } = quests;
	session.emit({ type: "questsState", ownerCharId, reason, questId, serial, ready, entries: copyOf(inOrder(session)) });
}

function objectivesAt(b: Uint8Array, from: number, count: number, size: number): QuestObjective[] {
	if (count > HV_TCP_DATA.limits.questObjectives) throw new Error("Terlalu banyak objektif quest.");
	if (from + count * size > b.length) throw new Error("Objektif quest terpotong.");
	const nameAt = size - NAME_BYTES;
	const objectives = Array.from({ length: count }, (_, place): QuestObjective => {
		const at = from + place * size;
		return {
			huntId: u32(b, at),
			type: u32(b, at + 4),
			mobId: u32(b, at + 8),
			minLevel: u16(b, at + 12),
			maxLevel: u16(b, at + 14),
			current: u16(b, at + 16),
			total: size === ROW ? u16(b, at + 18) : null,
			name: textBetween(b, at + nameAt, at + size),
		};
	});
	if (new Set(objectives.map(({ huntId }) => huntId)).size < count) throw new Error("Objektif quest berulang.");
	return objectives;
}

const questAt = (b: Uint8Array, at: number, rowsAt: number, rowSize: number): Quest => ({
	id: questNumber(u32(b, at)),
	state: number(b[at + 4], 0, 1),
	startTime: u32(b, at + 5),
	expireTime: u32(b, at + 9),
	objectives: objectivesAt(b, rowsAt, u16(b, at + 13), rowSize),
	token: 0,
});

function keep({ quests }: MapSession, quest: Quest): void {
	quests.token += 1;
	quests.entries.set(quest.id, { ...quest, token: quests.token });
	quests.toggled.delete(quest.id);
}

const list: PacketReader = (session, b) => {
	const count = b.length < 8 ? -1 : u32(b, 4);
	if (count < 0 || count > (b.length - 8) / HEAD) throw new Error("Senarai quest tidak sah.");
	const listed = new Map<number, Quest>();
	let at = 8;
	for (let left = count; left > 0; left--) {
		if (at + HEAD > b.length) throw new Error("Quest terpotong.");
		const quest = questAt(b, at, at + HEAD, ROW);
		if (listed.has(quest.id)) throw new Error("Quest berulang dalam senarai.");
		listed.set(quest.id, quest);
		at += HEAD + quest.objectives.length * ROW;
	}
	if (at !== b.length) throw new Error("Baki data quest tidak sah.");
	session.quests.entries.clear();
	session.quests.toggled.clear();
	for (const quest of [...listed.values()].sort((one, two) => one.id - two.id)) keep(session, quest);
	session.quests.ready = true;
	return questEvent(session, "list");
};

/** Rows of 12 bytes, which name their quest or only the hunt. */
const progress =
	(first: number): PacketReader =>
	(session, b) => {
		const rows = (b.length - first) / 12;
		const namesQuest = first === 6;
		if (!Number.isInteger(rows) || rows < 0 || (namesQuest && u16(b, 4) !== rows))
			throw new Error("Progress quest tidak sah.");
		let told = false;
		for (let at = first; at < b.length; at += 12) {
			const quests = namesQuest ? [session.quests.entries.get(u32(b, at))] : inOrder(session);
			const hunt = u32(b, namesQuest ? at + 4 : at);
			const objective = quests.flatMap((quest) => quest?.objectives ?? []).find(({ huntId }) => huntId === hunt);
			if (!objective) continue;
			objective.total = u16(b, at + 8);
			objective.current = u16(b, at + 10);
			if (!namesQuest) objective.mobId = u32(b, at + 4);
			told = true;
		}
		if (told) questEvent(session, "progress");
		return undefined;
	};

function marker({ charId }: MapSession, b: Uint8Array): NewEvent | undefined {
	const { questMarkerNone, questMarkerKinds, questMarkerColors } = HV_TCP_DATA.limits;
	const [id, effect, color] = [u32(b, 2), u16(b, 10), u16(b, 12)];
	const known = (effect === questMarkerNone || effect < questMarkerKinds) && color < questMarkerColors;
	if (!id || !known) return undefined;
	return { type: "questNpcMarker", ownerCharId: charId, id, x: u16(b, 6), y: u16(b, 8), effect, color };
}

function questCommand(command: ClientCommand<"questToggle">, { quests, charId }: MapSession): Uint8Array | null {
	const { ownerCharId, questToken, active } = command;
	if (ownerCharId !== charId) return null;
	const id = questNumber(command.questId);
	const quest = quests.entries.get(id);
	if (!quest || quest.token !== questToken || (quests.toggled.get(id) ?? 0) > clock()) return null;
	if (typeof active !== "boolean") throw new Error("Pilihan status quest tidak sah.");
	if (quest.state === Number(active)) return null;
	const bytes = packet("questStateAck", "IB", [id, Number(active)]);
	quests.toggled.set(id, clock() + TOGGLE_MS);
	return bytes;
}

export const quests: ProtocolFeature = {
	begins(session) {
		session.quests = { ready: false, entries: new Map(), toggled: new Map(), serial: 0, token: 0 };
	},
	leaves({ quests }) {
		quests.toggled.clear();
	},
	/** Windows forget the log with the map; it is the same on the next one. */
	watches: (next) => (session, event) => {
		next(session, event);
		if (event.type === "warp" && session.quests.ready) questEvent(session, "warp");
	},
	reads: {
		"0x9f8": list,
		"0x9f9": (session, b) => {
			if (b.length !== NEW_QUEST_BYTES) throw new Error("Quest baharu tidak sah.");
			const quest = questAt(b, 2, 17, NEW_ROW);
			keep(session, quest);
			return questEvent(session, "add", quest.id);
		},
		"0x8fe": progress(4),
		"0x9fa": progress(6),
		"0x2b4": (session, b) => {
			const id = questNumber(u32(b, 2));
			session.quests.entries.delete(id);
			session.quests.toggled.delete(id);
			return questEvent(session, "delete", id);
		},
		"0x2b7": (session, b) => {
			const id = questNumber(u32(b, 2));
			const state = number(b[6], 0, 1);
			const quest = session.quests.entries.get(id);
			if (quest) keep(session, { ...quest, state });
			session.quests.toggled.delete(id);
			return questEvent(session, "state", id);
		},
		"0x446": marker,
	},
	writes: { questToggle: questCommand },
};
