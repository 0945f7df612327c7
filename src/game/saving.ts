// Saving a character of an account to the gateway: every half minute, and whenever something worth it happens. One
// request at a time for each character; the newest state waits behind it, and stays until the gateway has it.

import { gatewayHttp } from "../shell/gateway-http";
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
const DONE = 4;

/** The status of the gateway's answer; 0 when there was none. */
function post(url: string, payload: CharacterSavePayload): Promise<number> {
	return new Promise((answered) => {
		const request = gatewayHttp.create();
		const answer = (): void => {
			if (request.readyState === DONE) answered(request.status);
		};
		request.addEventListener("readystatechange", answer);
		request.addEventListener("loadend", answer);
		request.open("POST", url, true);
		request.timeout = LONGEST;
		request.setRequestHeader("Content-Type", "application/json");
		globalThis.HV_GameNetwork?.addSessionHeader(request);
		request.send(JSON.stringify(payload));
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
		queue.saving ??= send(game, queue);
	};

	game.startAutoSave = () => {
		game.stopAutoSave();
		game.saveProgressTimer = setInterval(() => game.saveCharacterProgress(), INTERVAL);
	};

	game.stopAutoSave = () => {
		if (game.saveProgressTimer) clearInterval(game.saveProgressTimer);
		game.saveProgressTimer = null;
	};

	game.finishSaving = async (characterId) => {
		const queue = game._serverSaveQueues.get(characterId);
		if (!queue?.pending && !queue?.saving) return;
		// A state that failed to be saved gets another try before the character is read back.
		queue.saving ??= send(game, queue);
		let timer: ReturnType<typeof setTimeout> | undefined;
		const patience = new Promise<void>((done) => {
			timer = setTimeout(done, LONGEST);
		});
		await Promise.race([queue.saving, patience]);
		clearTimeout(timer);
	};
}

/** Sends what waits until nothing does. A failure leaves the state waiting for the next save to come by. */
async function send(game: Gameplay, queue: SaveQueue): Promise<void> {
	while (queue.pending) {
		const payload = queue.pending;
		queue.pending = null;
		const { char_id, map, x, y } = payload;
		const status = await post(`${game.backendUrl}/api/save_character`, payload);
		if (status >= 200 && status < 300) {
			console.log(`[CHAR_SAVE] Saved character ${char_id} at ${map} (${x}, ${y})`);
			continue;
		}
		console.warn(`[CHAR_SAVE] Character ${char_id} could not be saved (${status})`);
		queue.pending ??= payload;
		break;
	}
	queue.saving = null;
}
