// Short sounds that must be ready when the world calls for them.

import { equipmentData } from "../data/appearance";
import { readBytes } from "../engine/files";
import { breathe } from "../shell/breath";
import type { Gameplay } from "./gameplay";

declare module "./gameplay" {
	interface Gameplay {
		/** Names of the sounds that are ready. */
		loadedAudioBuffers: Record<string, boolean>;
		preloadAudioBuffers(): Promise<void>;
	}
}

/** How many of a sound may be heard at once. */
const VOICES: readonly (readonly [voices: number, names: readonly string[]])[] = [
	[2, ["se_drink_potion.mp3", "ef_teleportation.mp3", "_heal_effect.mp3", "ef_levelup.mp3"]],
	[3, ["ef_coin1.mp3", "novice_attack.wav", "novice_attack.mp3", "poring_damage.mp3", "poring_die.mp3"]],
	[4, ["swordman_hit.wav", "swordman_hit.mp3"]],
];
const WEAPON_VOICES = 3;

export function installSounds(game: Gameplay): void {
	game.loadedAudioBuffers = {};

	const load = async (name: string, address: string, voices: number): Promise<void> => {
		if (game.loadedAudioBuffers[name]) return;
		let bytes: ArrayBuffer;
		try {
			bytes = await readBytes(address);
		} catch {
			return;
		}
		try {
			if (globalThis.HV_AudioManager) globalThis.HV_AudioManager.registerVoicePool(name, bytes, voices);
			else globalThis.NativeAudio?.loadSound(name, bytes);
			game.loadedAudioBuffers[name] = true;
			console.log(`[AUDIO_PRELOAD] ${name} preloaded into voice pool (voices: ${voices})!`);
		} catch (error) {
			console.error(`[AUDIO_PRELOAD] Error loading ${name}`, error);
		}
	};

	game.preloadAudioBuffers = async () => {
		if (!globalThis.NativeAudio?.loadSound) return;
		// To ask for all of them in one go would hold a slow phone's picture up.
		for (const [voices, names] of VOICES) {
			for (const name of names) {
				await breathe();
				void load(name, `app:///assets/audio/${name}`, voices);
			}
		}
		for (const file of equipmentData.soundFiles) {
			await breathe();
			void load(`hv_weapon_${file}`, `app:///assets/hv/equipment/${file}`, WEAPON_VOICES);
		}
	};
}
