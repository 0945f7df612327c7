// Which music a map has, and the short sounds that the world plays.

import { MEADOW_MUSIC, mapMusic, packagedTrack, TITLE_MUSIC, TOWN_MUSIC } from "../data/map-music";
import { entryOf } from "../shell/entry-of";
import { LOUDEST } from "../shell/loudness";
import type { Gameplay } from "./gameplay";
import { DEFAULT_MAP } from "./place";

declare module "./gameplay" {
	interface Gameplay {
		currentBgmTrack: string | null;
		playBGM(track?: string): void;
		stopBGM(): void;
		/** Frees what the host holds of the two town tracks, and of a map's own. */
		unloadMapMusic(map?: string): void;
		/** A short sound: through the audio manager, or straight to the host where there is none. */
		playEffectSound(name: string, volume?: number, repeatGuard?: number): void;
		/** The sound of every button, as loud as the host plays it by itself. */
		click(volume?: number): void;
	}
}

const TOWN_TRACKS = [TOWN_MUSIC, MEADOW_MUSIC];

function mapTrack(map: string): string {
	const track = entryOf(mapMusic, map) || "08.mp3";
	return track.includes(".mp3") ? track : `${track}.mp3`;
}

/** The host may refuse any sound; the game goes on without it. */
export function askHost(action: (host: NativeAudio) => void): void {
	try {
		if (globalThis.NativeAudio) action(globalThis.NativeAudio);
	} catch {}
}

export function installMusic(game: Gameplay): void {
	game.currentBgmTrack = null;

	game.playBGM = (wanted) => {
		const map = game.currentMap || DEFAULT_MAP;
		const track = packagedTrack(wanted || mapTrack(map));
		game.currentBgmTrack = track;
		console.log(`[AUDIO] Switching BGM to '${track}' for map '${map}'`);
		if (globalThis.HV_AudioManager) return globalThis.HV_AudioManager.playBGM(track, LOUDEST);
		for (const name of [TITLE_MUSIC, ...TOWN_TRACKS]) askHost((host) => host.stop(name));
		askHost((host) => host.play(track, LOUDEST, true));
	};

	game.stopBGM = () => {
		globalThis.HV_AudioManager?.stopBGM();
		for (const name of [TITLE_MUSIC, ...TOWN_TRACKS]) askHost((host) => host.stop(name));
		const track = game.currentBgmTrack;
		if (track) askHost((host) => host.stop(track));
		game.currentBgmTrack = null;
	};

	game.unloadMapMusic = (map) => {
		const tracks = map ? [...TOWN_TRACKS, mapTrack(map)] : TOWN_TRACKS;
		for (const track of tracks) globalThis.HV_AudioManager?.unloadSound(track);
	};

	game.playEffectSound = (name, volume, repeatGuard) => {
		if (globalThis.HV_AudioManager) globalThis.HV_AudioManager.playSFX(name, volume, repeatGuard);
		else askHost((host) => host.play(name, volume));
	};

	game.click = (...volume) => askHost((host) => host.play("click.mp3", ...volume));
}
