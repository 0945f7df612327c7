// Saving a character of an account to the gateway: every half minute, and whenever something worth it happens. One
// request at a time for each character; the newest state waits behind it, and stays until the gateway has it.

import { askGateway, messageOf, succeeded } from "../net/gateway-question";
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
		stats: Record<"str" | "agi" | "vit" | "int" | "dex" | "luk", number>;
	};
	map: string;
	x: number;
	y: number;
	hp: number;
	sp: number;
	zeny: number;
}

interface SaveQueue {
	pending: CharacterSavePayload | null;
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
		/** Done when the gateway has the character's last state, or has had time enough to take it. */
		finishSaving(characterId: number): Promise<void>;
	}
}

const INTERVAL = 30_000;
const LONGEST = 15_000;

/** Why the gateway did not take the state; nothing when it did. */
function refusal(payload: CharacterSavePayload): Promise<string | undefined> {
	return new Promise((answered) => {
		askGateway({ path: "/api/save_character", body: payload, session: true, timeout: LONGEST }, (reply) => {
			const taken = succeeded(reply) && reply.body?.success !== false;
			answered(taken ? undefined : messageOf(reply, String(reply.status)));
		});
	});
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
		const id = payload.char_id;
		const queue = game._serverSaveQueues.get(id) ?? { pending: null, saving: null };
		game._serverSaveQueues.set(id, queue);
		queue.pending = payload;
		queue.saving ??= send(queue);
	};

	game.startAutoSave = () => {
		game.stopAutoSave();
		game.saveProgressTimer = setInterval(() => {
			game.saveCharacterProgress();
			// Another character of the account may have left before the gateway would take its last state.
			for (const queue of game._serverSaveQueues.values()) {
				if (queue.pending?.account_id === game.charAccountId) queue.saving ??= send(queue);
			}
		}, INTERVAL);
	};

	game.stopAutoSave = () => {
		if (game.saveProgressTimer) clearInterval(game.saveProgressTimer);
		game.saveProgressTimer = null;
	};

	game.finishSaving = async (characterId) => {
		const queue = game._serverSaveQueues.get(characterId);
		if (!queue?.pending && !queue?.saving) return;
		// A state that failed to be saved gets another try before the character is read back.
		queue.saving ??= send(queue);
		let timer: ReturnType<typeof setTimeout> | undefined;
		const patience = new Promise<void>((done) => {
			timer = setTimeout(done, LONGEST);
		});
		await Promise.race([queue.saving, patience]);
		clearTimeout(timer);
	};
}

/** Sends what waits until nothing does. A failure leaves the state waiting for the next save to come by. */
async function send(queue: SaveQueue): Promise<void> {
	while (queue.pending) {
		const payload = queue.pending;
		queue.pending = null;
		const { char_id, map, x, y } = payload;
		const reason = await refusal(payload);
		if (reason === undefined) {
			console.log(`[CHAR_SAVE] Saved character ${char_id} at ${map} (${x}, ${y})`);
			continue;
		}
		console.warn(`[CHAR_SAVE] Character ${char_id} could not be saved: ${reason}`);
		queue.pending ??= payload;
		break;
	}
	queue.saving = null;
}
