// Saving a character of an account to the gateway: every half minute, and whenever something worth it happens. One
// request at a time for each character; the newest state waits behind it, and stays until the gateway has it. It belongs
// to the log-in under which it came about: whoever has logged in elsewhere since then has played on from there.

import type { CharacterRecord, Stat } from "../data/character-record";
import { type AccountReply, askGateway, noAnswerText, replyMessage, succeeded } from "../net/gateway-question";
import { gameNetwork } from "../net/network";
import type { Gameplay } from "./gameplay";

export interface CharacterSavePayload {
	char_id: number;
	account_id: number;
	class: number;
	progress?: {
		baseLv: number;
		jobLv: number;
		baseExp: number;
		jobExp: number;
		stats: Record<Stat, number>;
	};
	map: string;
	x: number;
	y: number;
	hp: number;
	sp: number;
	zeny: number;
}

interface Save {
	payload: CharacterSavePayload;
	/** The log-in's session. */
	session: string;
	/** The gateway reckons them from the levels and stats that it is told. */
	statusPoints: number;
}

interface SaveQueue {
	pending: Save | null;
	/** The newest state that the gateway is not known to have. */
	unsaved: Save | null;
	/** The request in flight. */
	saving: Promise<void> | null;
}

declare module "./gameplay" {
	interface Gameplay {
		backendUrl: string;
		saveProgressTimer: ReturnType<typeof setInterval> | null;
		_serverSaveQueues: Map<number, SaveQueue>;
		saveCharacterProgress(): void;
		queueServerSave(payload: CharacterSavePayload): void;
		startAutoSave(): void;
		stopAutoSave(): void;
		/**
		 * Done when the gateway has the character's last state, or has had time enough to take it. Gives what it lacks, as
		 * its record would tell it.
		 */
		finishSaving(characterId: number): Promise<Partial<CharacterRecord>>;
	}
}

const INTERVAL = 30_000;
const LONGEST = 15_000;
const SESSION_OVER = 401;

const sessionNow = (): string | null => gameNetwork()?.token ?? null;

function ask(payload: CharacterSavePayload): Promise<AccountReply> {
	return new Promise((answered) => {
		askGateway({ path: "/api/save_character", body: payload, session: true, timeout: LONGEST }, answered);
	});
}

function asRecord({ payload, statusPoints }: Save): Partial<CharacterRecord> {
	const { progress, map, x, y, hp, sp, zeny } = payload;
	return { ...progress, ...progress?.stats, statusPoints, location: map, lastX: x, lastY: y, hp, sp, zeny };
}

export function installSaving(game: Gameplay): void {
	game.backendUrl = globalThis.HV_SERVER_CONFIG.api;
	game.saveProgressTimer = null;
	game._serverSaveQueues = new Map();

	game.saveCharacterProgress = () => {
		game.persistLocalState();
		if (game.isGameplayLoading || game.charId <= 0 || !game.playerMesh) return;
		const { charStr, charAgi, charVit, charInt, charDex, charLuk } = game;
		game.queueServerSave({
			char_id: game.charId,
			account_id: game.charAccountId,
			class: game.charClass,
			...(game.serverCharacter && {
				progress: {
					baseLv: game.charLevel,
					jobLv: game.charJobLevel,
					baseExp: game.charBaseExp,
					jobExp: game.charJobExp,
					stats: { str: charStr, agi: charAgi, vit: charVit, int: charInt, dex: charDex, luk: charLuk },
				},
			}),
			...game.placeToSave(),
			hp: game.charHp,
			sp: game.charSp,
			zeny: game.charZeny,
		});
	};

	game.queueServerSave = (payload) => {
		const session = sessionNow();
		if (!session) return;
		const id = payload.char_id;
		const queue = game._serverSaveQueues.get(id) ?? { pending: null, unsaved: null, saving: null };
		game._serverSaveQueues.set(id, queue);
		queue.pending = queue.unsaved = { payload, session, statusPoints: game.charStatusPoints };
		queue.saving ??= send(game, queue);
	};

	game.startAutoSave = () => {
		game.stopAutoSave();
		game.saveProgressTimer = setInterval(() => {
			game.saveCharacterProgress();
			// Another character of the account may have left before the gateway would take its last state.
			for (const queue of game._serverSaveQueues.values()) {
				if (queue.pending) queue.saving ??= send(game, queue);
			}
		}, INTERVAL);
	};

	game.stopAutoSave = () => {
		if (game.saveProgressTimer) clearInterval(game.saveProgressTimer);
		game.saveProgressTimer = null;
	};

	game.finishSaving = async (characterId) => {
		const queue = game._serverSaveQueues.get(characterId);
		if (!queue?.unsaved) return {};
		// A state that failed to be saved gets another try before the character is read back.
		queue.saving ??= send(game, queue);
		let timer: ReturnType<typeof setTimeout> | undefined;
		const patience = new Promise<void>((done) => {
			timer = setTimeout(done, LONGEST);
		});
		await Promise.race([queue.saving, patience]);
		clearTimeout(timer);
		return queue.unsaved?.session === sessionNow() ? asRecord(queue.unsaved) : {};
	};
}

/** Sends what waits until nothing does. A failure leaves the state waiting for the next save to come by. */
async function send(game: Gameplay, queue: SaveQueue): Promise<void> {
	while (queue.pending) {
		const save = queue.pending;
		queue.pending = null;
		const settle = (): void => {
			if (queue.unsaved === save) queue.unsaved = null;
		};
		if (save.session !== sessionNow()) {
			settle();
			// The queue knows of this run only once it has paused; it must not end before that.
			await null;
			continue;
		}
		const { char_id, map, x, y } = save.payload;
		const reply = await ask(save.payload);
		if (reply.status === SESSION_OVER) {
			settle();
			if (save.session === sessionNow()) endSession(game, replyMessage(reply, noAnswerText(reply.status)));
			continue;
		}
		if (succeeded(reply) && reply.body?.success !== false) {
			settle();
			console.log(`[CHAR_SAVE] Saved character ${char_id} at ${map} (${x}, ${y})`);
			continue;
		}
		console.warn(`[CHAR_SAVE] Character ${char_id} could not be saved: ${replyMessage(reply, String(reply.status))}`);
		queue.pending ??= save;
		break;
	}
	queue.saving = null;
}

/** The account plays elsewhere by now, or its log-in is too old. Nothing of this window counts any more. */
function endSession(game: Gameplay, message: string): void {
	gameNetwork()!.token = null;
	game.characterState = null;
	game.stopAutoSave();
	game.handleServerDisconnect(message);
}
