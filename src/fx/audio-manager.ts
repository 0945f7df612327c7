// Every sound the client plays. The host decodes, mixes and loops; here we decide what it holds, what plays now, and
// that a phone keeps only the music of the place where the player is.

import { publishedManifest } from "../data/content-manifest";
import { MEADOW_MUSIC, packagedTrack, TITLE_MUSIC, TOWN_MUSIC } from "../data/map-music";
import { readBytes } from "../engine/files";
import { clock } from "../shell/clock";
import { LOUDEST } from "../shell/loudness";
import { getMp3DurationMs } from "./mp3-duration";

const VOICES = 3;
const REPEAT_MS = 40;
const CLICK_REPEAT_MS = 50;
const CLICK = "click.mp3";
const AUDIO = "app:///assets/audio/";

/** Copies of one effect that the host holds, so that it can sound again before it has ended. */
interface VoicePool {
	size: number;
	/** The voice to play next. */
	index: number;
	voices: string[];
}

type HostCall = "loadSound" | "play" | "stop" | "unloadSound";
const hostCan = (call: HostCall): boolean => typeof globalThis.NativeAudio?.[call] === "function";

/** The host raises an error for a sound that it doesn't hold; stopping and unloading such a one is no trouble. */
function quietly(call: "stop" | "unloadSound", id: string): void {
	try {
		if (hostCan(call)) globalThis.NativeAudio![call](id);
	} catch {}
}

export class AudioManager {
	/** What the host was given, by id. */
	readonly loadedBuffers = new Map<string, ArrayBuffer>();
	readonly voicePools = new Map<string, VoicePool>();
	readonly lastPlayedTime = new Map<string, number>();
	/** The map's track, also while it is still loading. */
	currentBgm: string | null = null;
	private readonly loads = new Map<string, Promise<ArrayBuffer | null>>();
	private trackRequests = 0;

	getMp3DurationMs = getMp3DurationMs;

	registerVoicePool(id: string, bytes: ArrayBuffer | null | undefined, poolSize = VOICES): void {
		if (!id || !bytes) return;
		const pool: VoicePool = { size: poolSize || VOICES, index: 0, voices: [] };
		if (hostCan("loadSound")) {
			try {
				globalThis.NativeAudio!.loadSound(id, bytes);
			} catch {}
			for (let voice = 0; voice < pool.size; voice++) {
				try {
					globalThis.NativeAudio!.loadSound(`${id}_v${voice}`, bytes);
					pool.voices.push(`${id}_v${voice}`);
				} catch {}
			}
		}
		this.voicePools.set(id, pool);
		this.loadedBuffers.set(id, bytes);
	}

	unloadVoicePool(id: string): void {
		const pool = this.voicePools.get(id);
		if (pool) {
			for (const call of ["stop", "unloadSound"] as const) for (const one of [id, ...pool.voices]) quietly(call, one);
			this.voicePools.delete(id);
		}
		this.loadedBuffers.delete(id);
		this.lastPlayedTime.delete(id);
	}

	unloadSound(name: string): void {
		if (!name) return;
		const id = packagedTrack(name);
		if (this.voicePools.has(id)) {
			this.unloadVoicePool(id);
			return;
		}
		// Unloading what it was never given can leave the host's audio lock held.
		if (!this.loadedBuffers.has(id)) {
			console.log(`[HV_AUDIO] Skip unloading unregistered sound: ${id}`);
			return;
		}
		quietly("stop", id);
		quietly("unloadSound", id);
		this.loadedBuffers.delete(id);
		this.lastPlayedTime.delete(id);
	}

	/** Gives the file's bytes, or nothing where the sound can't be had. Never fails. Who asks again meanwhile waits along. */
	loadSound(id: string, path: string, poolSize?: number): Promise<ArrayBuffer | null> {
		const load = this.loads.get(id) ?? this.load(id, path, poolSize).finally(() => this.loads.delete(id));
		this.loads.set(id, load);
		return load;
	}

	private async load(id: string, path: string, poolSize?: number): Promise<ArrayBuffer | null> {
		if (!hostCan("loadSound")) return null;
		let bytes: ArrayBuffer;
		try {
			bytes = await readBytes(path);
		} catch (error) {
			console.error(`[HV_AUDIO] Failed loading asset '${path}':`, error);
			return null;
		}
		try {
			const isMusic = id.includes("bgm") || id.includes("hv_title");
			const voices = poolSize || (isMusic ? 1 : VOICES);
			if (voices > 1) this.registerVoicePool(id, bytes, voices);
			else {
				globalThis.NativeAudio!.loadSound(id, bytes);
				this.loadedBuffers.set(id, bytes);
			}
			const seconds = (getMp3DurationMs(bytes) / 1000).toFixed(1);
			console.log(`[HV_AUDIO] Loaded sound '${id}' (${bytes.byteLength} bytes, ${seconds}s, voices: ${voices})`);
			return bytes;
		} catch (error) {
			console.error(`[HV_AUDIO] Exception in loadSound('${id}'):`, error);
			return null;
		}
	}

	/** The sounds of the first screens. */
	async preloadCoreBgm(): Promise<void> {
		console.log("[HV_AUDIO] Preloading login audio...");
		for (const name of [CLICK, TITLE_MUSIC])
			if (!this.loadedBuffers.has(name)) await this.loadSound(name, AUDIO + name);
		console.log("[HV_AUDIO] Login audio preload finished.");
	}

	playTitleBGM(): void {
		if (!hostCan("play")) return;
		this.stopTitleBGM();
		this.stopBGM();
		const start = (): void => {
			if (!this.loadedBuffers.has(TITLE_MUSIC)) {
				console.warn("[HV_AUDIO] Title BGM unavailable: audio did not load.");
				return;
			}
			try {
				globalThis.NativeAudio!.play(TITLE_MUSIC, LOUDEST, true);
				console.log(`[HV_AUDIO] Playing ${TITLE_MUSIC}, looped by the host`);
			} catch (error) {
				console.error(`[HV_AUDIO] Error starting ${TITLE_MUSIC}:`, error);
			}
		};
		if (this.loadedBuffers.has(TITLE_MUSIC)) start();
		else
			void this.loadSound(TITLE_MUSIC, AUDIO + TITLE_MUSIC).then((bytes) => {
				if (bytes && !this.currentBgm) start();
			});
	}

	stopTitleBGM(): void {
		quietly("stop", TITLE_MUSIC);
	}

	/** Plays a map's track in a loop; the track that already plays goes on undisturbed. */
	playBGM(track?: string | null, volume: number = LOUDEST): void {
		if (!hostCan("play")) return;
		const name = packagedTrack(track || TOWN_MUSIC);
		this.stopTitleBGM();
		if (name === this.currentBgm) return;
		this.stopBGM();
		this.currentBgm = name;
		const loudness = Math.min(LOUDEST, volume);
		const play = (): void => {
			try {
				globalThis.NativeAudio!.play(name, loudness, true);
				console.log(`[HV_AUDIO] Playing BGM '${name}' for map (Vol: ${loudness}, Loop: Native)`);
			} catch (error) {
				console.error(`[HV_AUDIO] Error playing '${name}':`, error);
			}
		};
		if (this.loadedBuffers.has(name)) {
			play();
			return;
		}
		const request = ++this.trackRequests;
		void this.loadSound(name, trackAddress(name), 1).then(() => {
			if (this.currentBgm !== name) this.unloadSound(name);
			else if (request === this.trackRequests) play();
		});
	}

	stopBGM(): void {
		const track = this.currentBgm;
		for (const id of new Set([track, TOWN_MUSIC, MEADOW_MUSIC])) if (id) quietly("stop", id);
		this.currentBgm = null;
		if (track) this.unloadSound(track);
	}

	/** Plays an effect once. The same effect again within the pause is dropped, so events of one frame don't pile up. */
	playSFX(id: string, volume: number = LOUDEST, debounceMs: number = REPEAT_MS): void {
		if (!id || !hostCan("play")) return;
		const now = clock();
		const before = this.lastPlayedTime.get(id);
		if (before !== undefined && now - before < debounceMs) return;
		this.lastPlayedTime.set(id, now);
		const pool = this.voicePools.get(id);
		let voice = id;
		if (pool?.voices.length) {
			voice = pool.voices[pool.index]!;
			pool.index = (pool.index + 1) % pool.voices.length;
		}
		try {
			globalThis.NativeAudio!.play(voice, Math.max(0, Math.min(LOUDEST, volume)));
		} catch (error) {
			console.error(`[HV_AUDIO] playSFX failed for '${voice}':`, error);
		}
	}

	/** A button's click. */
	playSound(id: string = CLICK, volume: number = LOUDEST): void {
		this.playSFX(id, Math.min(LOUDEST, volume), CLICK_REPEAT_MS);
	}
}

/** Where a track lies: beside the client, in an installed pack, or on the server. */
function trackAddress(name: string): string {
	if (/^https?:\/\//.test(name)) return name;
	const packs = globalThis.HV_ContentPacks;
	const packaged = packs?.assetPath(AUDIO + name) ?? AUDIO + name;
	if (!/^\d+\.mp3$/.test(name)) return packaged;
	const installed = packs?.audioPath(name);
	if (installed) return installed;
	if (publishedManifest()?.starterAudio.includes(name)) return packaged;
	return `${globalThis.HV_SERVER_CONFIG.assets}/hv_bgm/${name}`;
}
