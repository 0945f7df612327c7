// Draws everyone who is not a player straight from sprite and action files: monsters, townspeople and companions. What
// is loaded belongs to one generation and goes with it.

import type { Scene } from "../engine/core";
import type { PixelArtTexture } from "../engine/pixel-art";
import { Era, type Stamp } from "../shell/era";
import { messageOf } from "../shell/error-text";
import { type ActFile, readActions } from "./actions";
import type { ActActor, ActAsset } from "./actor";
import { drawAtlas, isCompanion, OWN, packagedSounds, SHARED, soundFile, spriteFiles } from "./actor-files";
import { type ActorState, actionDuration, animate, attachSprite, repaint } from "./actor-motion";
import { shareOut } from "./frame-share";
import { parseSPR } from "./images";
import { dressPet } from "./pet-accessories";
import { spriteParser } from "./sprite-parser";

const VOICES = 3;
const PLAIN_SOUND = /^[A-Za-z0-9_.-]+\.wav$/i;

const table = <T>(): Record<string, T> => Object.create(null);

const read = (path: string): Promise<ArrayBuffer> => spriteParser.loadFile(path);

export class ActorRenderer {
	private readonly era = new Era();
	/** Every sprite loaded in this generation, by its type. */
	assets = table<ActAsset>();
	/** The texture that a map's own monsters share. */
	atlas: PixelArtTexture | null = null;
	atlasPending: Promise<Record<string, ActAsset> | null> | null = null;
	/** Sound name to the voice that plays it. */
	sounds = table<string>();
	/** Loads of this generation, the failed ones too: they are not tried again before the next. */
	pending = table<Promise<ActAsset | null>>();
	soundPending = table<Promise<void>>();
	petActionPending = table<Promise<ActFile | null>>();

	get generation(): number {
		return this.era.number;
	}

	/** A sprite with its actions and sounds, not in a texture yet; null when it came too late. */
	load(type: string, _scene?: Scene): Promise<ActAsset | null> {
		return (this.pending[type] ??= this.read(type));
	}

	private async read(type: string): Promise<ActAsset | null> {
		const current = this.era.stamp();
		const generation = this.generation;
		try {
			const files = spriteFiles(type);
			const [spr, act] = await Promise.all([read(`${files}.spr`), read(`${files}.act`)]);
			if (!current()) return null;
			const { frames, indexedCount } = parseSPR(spr);
			const actions = await shareOut(readActions(act), "kinds");
			if (!current()) return null;
			if (isCompanion(type)) actions.sounds = packagedSounds(actions.sounds);
			await this.loadSounds(actions, generation, (name, error) =>
				console.error(`[MOB_AUDIO] Failed ${name}: ${messageOf(error)}`),
			);
			if (!current()) return null;
			const sizes = frames.map(({ width, height }) => ({ width, height }));
			const asset: ActAsset = { actions, frames: sizes, pixels: frames, indexedCount };
			this.assets[type] = asset;
			console.log(`[MOB_ACT] Ready ${type}: ${actions.length} actions, ${frames.length} SPR frames`);
			return asset;
		} catch (error) {
			if (!current()) return null;
			throw error;
		}
	}

	/** A sound that can't be had leaves its sprite silent, no more. */
	async loadSounds(actions: ActFile, generation: number, failed: (name: string, error: unknown) => void) {
		await Promise.all(
			actions.sounds.map((name) => this.loadSound(name, generation).catch((error) => failed(name, error))),
		);
	}

	async loadSound(name: string, generation: number): Promise<void> {
		// "atk" marks the moment of a blow, not a sound.
		if (!name || name === "atk") return;
		if (!PLAIN_SOUND.test(name)) throw new Error(`Unsupported ACT sound: ${name}`);
		await (this.soundPending[name] ??= read(soundFile(name)).then((bytes) => {
			if (generation !== this.generation) return;
			const voice = `mob_${name}`;
			const audio = globalThis.HV_AudioManager;
			if (audio?.registerVoicePool) audio.registerVoicePool(voice, bytes, VOICES);
			else void globalThis.NativeAudio?.loadSound(voice, bytes);
			this.sounds[name] = voice;
			console.log(`[MOB_AUDIO] Ready ${name} (${bytes.byteLength} bytes)`);
		}));
	}

	/** A sprite with a texture to itself. */
	async prepareActor(type: string, scene: Scene): Promise<ActAsset | null> {
		const current = this.era.stamp();
		const asset = await this.load(type, scene);
		if (!asset || !current()) return null;
		return this.pack(current, function* () {
			// Several of a kind often come into sight at once; the first of them has it drawn.
			if (!asset.uvFrames) asset.atlas = (yield* drawAtlas([asset], OWN, scene)).texture;
			return asset;
		});
	}

	/** The shared texture, packed once a generation. */
	prepareAtlas(types: readonly string[], scene: Scene): Promise<Record<string, ActAsset> | null> {
		if (this.atlas) return Promise.resolve(this.assets);
		if (this.atlasPending) return this.atlasPending;
		const packing = this.packShared([...new Set(types)], scene).finally(() => {
			if (this.atlasPending === packing) this.atlasPending = null;
		});
		this.atlasPending = packing;
		return packing;
	}

	private async packShared(types: string[], scene: Scene): Promise<Record<string, ActAsset> | null> {
		const current = this.era.stamp();
		try {
			await Promise.all(types.map((type) => this.load(type, scene)));
		} catch (error) {
			if (!current()) return null;
			throw error;
		}
		if (!current()) return null;
		const renderer = this;
		return this.pack(current, function* () {
			const { assets } = renderer;
			for (const type of types) if (!assets[type]?.pixels) throw new Error(`Monster sprite unavailable: ${type}`);
			const packed = types.map((type) => assets[type]!);
			const { texture, frames, height } = yield* drawAtlas(packed, SHARED, scene);
			renderer.atlas = texture;
			console.log(`[MOB_ATLAS] ${frames} frames packed into 1024x${height}`);
			return assets;
		});
	}

	/** Draws between the frames of the world, and stops as soon as the result would come too late. */
	private pack<T>(current: Stamp, draw: () => Generator<void, T>): Promise<T | null> {
		return shareOut(
			(function* () {
				const steps = draw();
				while (current()) {
					const { done, value } = steps.next();
					if (done) return value as T;
					yield;
				}
				return null;
			})(),
			"kinds",
		);
	}

	/** Begins a new generation without anything of the old one. */
	release(): void {
		this.era.begin();
		this.atlas?.dispose();
		for (const asset of Object.values(this.assets)) asset.atlas?.dispose();
		for (const voice of Object.values(this.sounds)) unload(voice);
		this.assets = table();
		this.sounds = table();
		this.pending = table();
		this.soundPending = table();
		this.petActionPending = table();
		this.atlas = null;
		this.atlasPending = null;
	}

	attach(mob: ActActor, asset: ActAsset): void {
		attachSprite(this, mob, asset);
	}

	/** Once a frame, `dt` milliseconds after the last. */
	update(
		mob: ActActor,
		dt: number,
		forcedState?: ActorState | null,
		onAttack?: ((mob: ActActor) => void) | null,
	): void {
		animate(this, mob, dt, forcedState, onAttack);
	}

	/** For whoever is held still and isn't updated. */
	repaint(mob: ActActor): void {
		repaint(mob);
	}

	duration(mob: ActActor, state: ActorState): number {
		return actionDuration(mob, state);
	}

	/** Shows a pet with what it wears; 0 takes it off. True when that look is shown. */
	setPetAccessory(mob: ActActor, view: number | null | undefined): Promise<boolean> {
		return dressPet(this, mob, view);
	}
}

function unload(voice: string): void {
	const audio = globalThis.HV_AudioManager;
	if (audio?.unloadVoicePool) audio.unloadVoicePool(voice);
	else {
		try {
			globalThis.NativeAudio?.stop(voice);
			globalThis.NativeAudio?.unloadSound(voice);
		} catch {}
	}
}

export const actorRenderer = new ActorRenderer();
