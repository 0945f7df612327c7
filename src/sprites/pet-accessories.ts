// What a pet wears. An accessory is another set of actions over the pet's own frames, so nothing new is drawn.

import { publishedAccessories } from "../data/companions";
import { entryOf } from "../shell/entry-of";
import { messageOf } from "../shell/error-text";
import { type ActFile, parseACT } from "./actions";
import type { ActActor, ActAsset } from "./actor";
import { accessoryFile, packagedSounds } from "./actor-files";
import type { ActorRenderer } from "./actor-renderer";
import { spriteParser } from "./sprite-parser";

/**
 * Dresses or undresses a pet by putting another action set over its body's frames. Each new
 * request takes a serial on the pet, and a result is shown only while that serial, the renderer's
 * generation and the mesh still hold, so a slow load can't undo a later choice. A repeated request
 * gets the promise already made. The promise gives false when the body or file is missing or the
 * request is outdated, and rejects when loading fails or the actions don't fit.
 */
export function dressPet(renderer: ActorRenderer, mob: ActActor, view: number | null | undefined): Promise<boolean> {
	if (view === mob.petAccessoryRequested && mob.petAccessoryPromise) return mob.petAccessoryPromise;
	// The base comes first because actAsset may already carry an accessory's actions.
	const base = mob.baseActAsset ?? mob.actAsset;
	const { generation } = renderer;
	const serial = (mob.petAppearanceSerial ?? 0) + 1;
	mob.petAppearanceSerial = serial;
	mob.petAccessoryRequested = view;
	const current = (): boolean =>
		renderer.generation === generation &&
		mob.petAppearanceSerial === serial &&
		Boolean(mob.mesh) &&
		!mob.mesh.isDisposed();
	const show = (asset: ActAsset): void => {
		mob.actAsset = asset;
		mob.actKey = null;
		renderer.update(mob, 0);
	};

	const file = view ? entryOf(publishedAccessories(), view) : undefined;
	if (!view) {
		if (base && current()) show(base);
		mob.petAccessoryPromise = Promise.resolve(true);
	} else if (!base || !file) mob.petAccessoryPromise = Promise.resolve(false);
	else {
		// Pets with the same view share one load, and each checks the result against its own body.
		renderer.petActionPending[view] ??= loadAccessory(renderer, file);
		mob.petAccessoryPromise = renderer.petActionPending[view]!.then((actions) => {
			if (!actions || !current()) return false;
			if (!fits(actions, base)) throw new Error(`Pet accessory ACT does not match its body SPR (view ${view}).`);
			show({ ...base, actions });
			return true;
		});
	}
	return mob.petAccessoryPromise;
}

async function loadAccessory(renderer: ActorRenderer, file: string): Promise<ActFile | null> {
	const { generation } = renderer;
	const bytes = await spriteParser.loadFile(accessoryFile(file));
	if (renderer.generation !== generation) return null;
	const actions = parseACT(bytes);
	actions.sounds = packagedSounds(actions.sounds);
	await renderer.loadSounds(actions, generation, (_name, error) => console.warn(`[PET_AUDIO] ${messageOf(error)}`));
	return renderer.generation === generation ? actions : null;
}

/**
 * Each layer must point at a frame that the body has. With indexedCount 10 and 12 frames, an
 * sprType 1 layer with spr 1 lands on 11 and fits, while spr 2 lands on 12 and doesn't.
 */
const fits = (actions: ActFile, base: ActAsset): boolean =>
	actions.every((action) =>
		action.every((frame) =>
			frame.layers.every(
				({ spr, sprType }) => spr < 0 || spr + (sprType === 1 ? base.indexedCount : 0) < base.frames.length,
			),
		),
	);
