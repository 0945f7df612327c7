// The town's theme, straight through the host's sound player.

import { TITLE_MUSIC, TOWN_MUSIC } from "../../data/map-music";
import { readBytes } from "../../engine/files";
import { askHost } from "../../game/music";
import { LOUDEST } from "../../shell/loudness";

/** Some hosts end a looping track after a while; it is asked for again before that. */
const AGAIN_MS = 275_000;

/**
 * Keeps at most one repeating timer. The owner's isWanted is asked at the moment a start is due,
 * not when play is called, so a late start stays silent once the town is hidden.
 */
export class TownMusic {
	private bgmTimer: ReturnType<typeof setInterval> | undefined;

	constructor(private readonly isWanted: () => boolean) {}

	play(): void {
		if (!globalThis.NativeAudio?.play) return;
		for (const name of [TITLE_MUSIC, TOWN_MUSIC]) askHost((host) => host.stop(name));
		// The title is unloaded through the audio manager where there is one, otherwise by the
		// host itself.
		if (globalThis.HV_AudioManager) {
			globalThis.HV_AudioManager.unloadSound(TITLE_MUSIC);
			console.log(`[AUDIO_MEM] ${TITLE_MUSIC} unloaded via HV_AudioManager.`);
		} else {
			askHost((host) => host.unloadSound(TITLE_MUSIC));
			console.log(`[AUDIO_MEM] ${TITLE_MUSIC} unloaded from memory.`);
		}
		readBytes(`app:///assets/audio/${TOWN_MUSIC}`).then(
			(bytes) => {
				askHost((host) => host.loadSound(TOWN_MUSIC, bytes));
				console.log(`[AUDIO_MEM] ${TOWN_MUSIC} loaded into memory for Dovezave map.`);
				// Reading takes time, and the town may have been left meanwhile; stop cannot call
				// the reading back.
				if (this.isWanted()) this.start();
			},
			() => {},
		);
		// Clearing first keeps a second play from leaving two timers running. The new one does not
		// wait for the bytes.
		clearInterval(this.bgmTimer);
		this.bgmTimer = setInterval(() => this.isWanted() && this.start(), AGAIN_MS);
	}

	private start(): void {
		askHost((host) => host.play(TOWN_MUSIC, LOUDEST, true));
		console.log("[DOVEZAVE] Playing Dovezave BGM (Theme of Dovezave)...");
	}

	stop(): void {
		clearInterval(this.bgmTimer);
		askHost((host) => host.stop(TOWN_MUSIC));
	}

	playTitle(): void {
		askHost((host) => host.play(TITLE_MUSIC, LOUDEST));
	}

	click(volume?: number): void {
		askHost((host) => host.play("click.mp3", volume));
	}
}
