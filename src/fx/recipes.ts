// Plays an effect by its id: each row of its recipe becomes what its kind builds, at its time.

import { type EffectId, type EffectRecipeRow, effectRecipes } from "../data/effect-recipes";
import type { Scene } from "../engine/core";
import { readBytes } from "../engine/files";
import { send } from "../net/network";
import { clock } from "../shell/clock";
import { entryOf } from "../shell/entry-of";
import { LOUDEST, nearness } from "../shell/loudness";
import { type EffectActor, type EffectGroup, type EffectInstance, isPresent, type Point } from "./effect";
import { play } from "./keyframes";
import { particle, tile } from "./particles";
import { afterimages, body, model, quake, turn } from "./recipe-bodies";
import { begin, type GroundHeight, type Showing } from "./recipe-row";
import { cylinder, property, quadHorn, ribbon, trail } from "./recipe-shapes";
import { clamp, drawn, numberOf, pick } from "./recipe-values";
import { resources } from "./stage";

export interface ReferenceOptions {
	/** Whom it plays on, and the other party. */
	actor?: EffectActor | null | undefined;
	other?: EffectActor | null | undefined;
	/** It repeats, for `duration` or until it is removed. */
	loop?: boolean | undefined;
	/** Milliseconds; without `loop` every row is stretched to them. */
	duration?: number | undefined;
	level?: number | undefined;
	scale?: number | undefined;
	/** Nothing of it is heard. */
	silent?: boolean | undefined;
	/** The server has said yes to the skill: what it makes one say may be said. */
	confirmed?: boolean | undefined;
	terrain?: GroundHeight | undefined;
}

/**
 * Makes one value and a list alike: "a" gives ["a"], a list of two stays two, undefined gives an
 * empty list.
 */
const listOf = (value: unknown): string[] => (value === undefined ? [] : [value].flat().map(String));

type Builder = (
	scene: Scene,
	row: EffectRecipeRow,
	point: Point,
	showing: Showing,
	options: ReferenceOptions,
) => EffectInstance | null | undefined;

/**
 * Leaves the playing to `play` and then sets the start, so that the row's delays hold. Looping, it
 * lasts for the given duration or endlessly; otherwise a given duration, even 0, comes before the
 * row's own. With neither, 0 is passed on.
 */
function drawnAnimation(
	scene: Scene,
	row: EffectRecipeRow,
	point: Point,
	{ start, loop, follow }: Showing,
	{ duration, scale }: ReferenceOptions,
): EffectInstance | null {
	const name = pick(listOf(row.animations)) ?? "";
	const length = loop ? duration || Number.POSITIVE_INFINITY : (duration ?? numberOf(row.duration));
	const effect = play(scene, name, point, { duration: length, loop, follow, scale });
	if (effect) effect.start = start;
	return effect;
}

/** The own character says one of the lines, once the server has confirmed the skill. */
function quote(row: EffectRecipeRow, { actor, confirmed }: ReferenceOptions): void {
	const game = globalThis.GameplayTest;
	// The actor may be anybody; without comparing the ids, the player would say the lines of other
	// people's skills.
	if (!confirmed || !game?.serverOnline || !isPresent(actor) || actor.serverId !== game.charAccountId) return;
	const said = pick(entryOf(effectRecipes.quotes, String(row.kind)) ?? []);
	const text = said && game.prepareChatMessage?.(said);
	if (text) send({ type: "chat", text });
}

/**
 * Looked up by a row's `type`. A type without an entry builds nothing, though the row's sound is
 * still queued.
 */
const KINDS: Readonly<Record<string, Builder>> = {
	STR: drawnAnimation,
	CYLINDER: cylinder,
	PROPERTY: property,
	QuadHorn: quadHorn,
	"3D": particle,
	"2D": particle,
	SPR: particle,
	HOVER: particle,
	TILE_TEXTURE: particle,
	TILE: tile,
	RIBBON: ribbon,
	TRAIL: trail,
	BODY: body,
	RSM: model,
	QUAKE: quake,
	// Speaks as soon as it is built, whatever the row's delays, and once for each duplicate. It
	// leaves no instance behind.
	CHATQUOTE(_scene, row, _point, _showing, options) {
		quote(row, options);
		return undefined;
	},
	// `CUSTOM` is declared further down, which works because it is read only when a row is built,
	// after the module has loaded.
	CUSTOM: (scene, row, point, showing) => entryOf(CUSTOM, String(row.id))?.(scene, row, point, showing),
};

const CUSTOM: Readonly<Record<string, typeof turn>> = { quake, quake_magnum: quake, 166: afterimages, 122: turn };

const MOST_DUPLICATES = 64;
const SOUND_MS = 1000;

/**
 * Builds all rows of a recipe at once, each duplicate with a start time that may still lie ahead,
 * and returns them as one group that can be removed whole. Without scene, recipe or point nothing
 * is made.
 */
export function reference(
	scene: Scene | null | undefined,
	id: EffectId,
	point: Point | null | undefined,
	options: ReferenceOptions = {},
): EffectGroup | undefined {
	const rows = entryOf(effectRecipes.effects, id);
	if (!scene || !rows || !point) return undefined;
	const { actor, other, loop = false, duration, level, terrain } = options;
	// 0 stands for not stretched and lets the `||` below fall through to the row's own time. A
	// looping, zero, negative or endless duration never stretches.
	const stretched = !loop && duration !== undefined && Number.isFinite(duration) && duration > 0 ? duration : 0;
	const now = clock();
	const children: EffectInstance[] = [];
	for (const row of rows) {
		const build = entryOf(KINDS, row.type ?? "");
		const delay = numberOf(row.delayStart);
		const { sounds } = row;
		if (sounds?.length && !options.silent) {
			// One sound for the row, however many duplicates: with `delayStart` 100 and `delayWav`
			// 20 it is due 120 ms from now.
			const timing = { start: now + delay + numberOf(row.delayWav), duration: SOUND_MS, period: 1, loop, index: 0 };
			children.push(begin(scene, point, timing, { happen: () => sound(scene, sounds, point) }));
		}
		if (!build) continue;
		const first = now + delay + numberOf(row.delayOffset) + numberOf(row.delayLate);
		const spacing = numberOf(row.timeBetweenDupli) + numberOf(row.delayOffsetDelta) + numberOf(row.delayLateDelta);
		// Between 1 and 64: 0 still shows one, 2.9 gives 2, 100 gives 64.
		const count = clamp(Math.floor(numberOf(row.duplicate, 1)), 1, MOST_DUPLICATES);
		for (let index = 0; index < count; index++) {
			// Drawn anew for each duplicate, so a `durationRand` pair may give them different
			// lengths. It never falls below 1 ms.
			const period = Math.max(1, stretched || drawn(row.durationRand) || numberOf(row.duration, 1000));
			const showing: Showing = {
				start: first + index * spacing,
				period,
				duration: loop ? duration || Number.POSITIVE_INFINITY : (duration ?? period),
				loop,
				index,
				level,
				follow: row.attachedEntity && actor ? actor : undefined,
				actor,
				other,
				terrain,
			};
			const built = build(scene, row, point, showing, options);
			if (built) children.push(built);
		}
	}
	return { children, meshes: [] };
}

const SOUNDS = "app:///assets/audio/skills/reference/";
const REPEAT_MS = 80;
const VOICES = 2;

/** Plays one of the files, the softer the farther from the player. One that is still on its way isn't heard late. */
export function sound(scene: Scene | null | undefined, files: readonly string[] | undefined, point: Point): void {
	const file = files && pick(files);
	const audio = globalThis.HV_AudioManager;
	if (!scene || !file || !audio) return;
	const id = `hv_ref_${file}`;
	const ears = globalThis.GameplayTest?.playerMesh?.position;
	// Only the distance over the ground counts, not the height; without a player mesh it is 0.
	const distance = ears ? Math.hypot(point.x - ears.x, point.z - ears.z) : 0;
	const volume = LOUDEST * nearness(distance);
	if (!volume) return;
	const playNow = (): void => audio.playSFX(id, volume, REPEAT_MS);
	// A call made while the file is on its way gets no promise from `loadSound` and stays silent;
	// only the call that began the load plays it on arrival.
	if (audio.loadedBuffers.has(id)) playNow();
	else void loadSound(scene, file)?.then((isReady) => isReady && playNow());
}

/** Nothing for a sound that is already on its way. */
function loadSound(scene: Scene, file: string): Promise<boolean> | undefined {
	const state = resources(scene);
	const audio = globalThis.HV_AudioManager;
	const id = `hv_ref_${file}`;
	if (!audio || state.soundLoads.has(id)) return undefined;
	const { epoch, soundLoads, soundNames } = state;
	const load = readBytes(SOUNDS + file)
		.then((bytes) => {
			// The epoch moved on while the bytes were being read, so they are dropped rather than
			// registered.
			if (state.epoch !== epoch) return false;
			try {
				audio.registerVoicePool(id, bytes, VOICES);
			} catch {
				console.warn("[HV_GAME] Skill audio unavailable.");
				return false;
			}
			soundNames.add(id);
			return true;
		})
		.catch(() => false)
		.finally(() => {
			// Only its own entry is taken away; a newer load under the same id may have replaced
			// it.
			if (soundLoads.get(id) === load) soundLoads.delete(id);
		});
	soundLoads.set(id, load);
	return load;
}
