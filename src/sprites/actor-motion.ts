// Moves an actor's picture: from what it does and where it looks to the frame that is shown, layer by layer, and to what
// is heard or done at that frame.

import type { Texture } from "../engine/core";
import { FigurePlane, figureMaterial, joinCrowd } from "../engine/crowd";
import { LOUDEST } from "../shell/loudness";
import type { ActAction, ActFrame } from "./actions";
import type { ActActor, ActAsset, ActLayerPlane } from "./actor";
import { BASE_HEIGHT } from "./actor-files";
import { takeTint } from "./state-tint";

/**
 * Turns what an actor does into the picture shown. On each call `animate` picks a state and a
 * direction, finds the action for them, advances its time, sounds the frames passed, then places
 * and tints the layers. All progress is kept on the actor itself, so `attachSprite` has to set it
 * up first. The order of these names is part of the file format's numbering: each takes eight
 * actions, so attack, at index 2, begins at 16.
 */
const STATES = ["idle", "walk", "attack", "hurt", "die", "special", "perform1", "perform2", "perform3"] as const;
export type ActorState = (typeof STATES)[number];

/** First action number of each state, facing south. */
const FIRST_ACTION = Object.fromEntries(STATES.map((state, group) => [state, group * 8])) as Record<ActorState, number>;

/** World units a sprite pixel. */
const PIXEL = 0.025;
/**
 * Added to every layer's height, so that its lower edge doesn't sink into the ground.
 */
const ABOVE_GROUND = 0.12;
/**
 * Sets each layer a little apart in depth from the one before, so they don't share one plane.
 */
const LAYER_GAP = 0.002;
const QUIETEST = 0.02;
const STEPS_HEARD = 16;

/** What the motion needs of the renderer that loaded the sprites. */
interface Stage {
	/**
	 * Used only for sprites without a texture of their own.
	 */
	readonly atlas: Texture | null;
	readonly sounds: Record<string, string>;
}

/** From south, clockwise, as a movement or a look goes. */
export const directionOf = (dx: number, dz: number): number =>
	(Math.round(Math.atan2(-dx, -dz) / (Math.PI / 4)) + 8) % 8;

/**
 * In milliseconds: 6 frames of 150 make 900. A missing action lasts 0.
 */
const lasts = (action: ActAction | undefined): number => (action ? action.length * action.delay : 0);

export function attachSprite(stage: Stage, mob: ActActor, asset: ActAsset): void {
	const { actions } = asset;
	mob.baseActAsset = asset;
	mob.actAsset = asset;
	mob.actLayers = [];
	mob.actFrame = null;
	// The double remainder also brings negative numbers into 0 to 7: -1 becomes 7. Anything but a
	// whole number means south.
	mob.actDirection = Number.isInteger(mob.serverDirection) ? ((mob.serverDirection! % 8) + 8) % 8 : 0;
	mob.actKey = null;
	mob.actPreviousX = mob.mesh.position.x;
	mob.actPreviousZ = mob.mesh.position.z;
	mob.attackDuration = lasts(actions[FIRST_ACTION.attack] ?? actions[0]);
	mob.hurtDuration = lasts(actions[FIRST_ACTION.hurt] ?? actions[0]);
	// Its place and its turning to the camera are still needed.
	mob.mesh.isVisible = false;
	// Puts up the first idle frame at once; the cleared `actKey` makes it start from the
	// beginning.
	animate(stage, mob, 0, "idle");
}

export function actionDuration(mob: ActActor, state: ActorState): number {
	const actions = mob.actAsset?.actions;
	return lasts(actions?.[FIRST_ACTION[state] + (mob.actDirection ?? 0)] ?? actions?.[0]);
}

/**
 * The order is the precedence: a dying actor that is also hit goes on dying.
 */
function stateOf(mob: ActActor, moved: boolean): ActorState {
	if (mob.isDying) return "die";
	if ((mob.hitFlashTimer ?? 0) > 0) return "hurt";
	if (mob.isAttackingPlayer) return "attack";
	return moved ? "walk" : "idle";
}

export function animate(
	stage: Stage,
	mob: ActActor,
	dt: number,
	forcedState?: ActorState | null,
	onAttack?: ((mob: ActActor) => void) | null,
): void {
	const asset = mob.actAsset;
	if (!asset) return;
	const { x, z } = mob.mesh.position;
	// Without a previous place the distance is 0, so a first call doesn't count as walking.
	const dx = x - (mob.actPreviousX ?? x);
	const dz = z - (mob.actPreviousZ ?? z);
	mob.actPreviousX = x;
	mob.actPreviousZ = z;
	const moved = Math.abs(dx) + Math.abs(dz) > 0.0001;
	const state = forcedState || stateOf(mob, moved);
	// Someone who is held in place while walking goes on looking where it looked.
	if (state === "walk" && moved) mob.actDirection = directionOf(dx, dz);
	else if (state === "attack" && mob.aimDirection != null) mob.actDirection = mob.aimDirection;

	const direction = mob.actDirection ?? 0;
	const { actions } = asset;
	// Attack in direction 3 is action 19; if the file lacks it, idle in direction 3 serves, then
	// the very first action.
	const action = actions[FIRST_ACTION[state] + direction] ?? actions[direction] ?? actions[0];
	if (!action?.length) return;
	const key = `${state}:${direction}`;
	if (key !== mob.actKey) {
		mob.actKey = key;
		mob.actFrame = null;
		mob.actTime = 0;
		// Below the first step, so the sound of frame 0 is heard too. `dt` isn't added on this
		// call: a new action begins at 0.
		mob.actStep = -1;
	} else mob.actTime = (mob.actTime ?? 0) + dt;

	const loops = state === "idle" || state === "walk";
	let step = Math.floor(mob.actTime! / action.delay);
	// Actions that don't loop stay on their last frame until the state or direction changes.
	if (!loops) step = Math.min(step, action.length - 1);
	// After a long pause one round is heard, not all that were missed.
	for (let i = Math.max(mob.actStep! + 1, step - action.length); i <= step; i++) {
		const name = actions.sounds[action[i % action.length]!.sound];
		// The blow falls when its frame is passed, and once only, until `attackHitDealt` is
		// cleared elsewhere.
		if (name === "atk") {
			if (state === "attack" && !mob.attackHitDealt && onAttack) {
				mob.attackHitDealt = true;
				onAttack(mob);
			}
		} else if (name) playStep(stage, mob, name);
	}
	mob.actStep = step;
	mob.mesh.scaling.setAll(1);
	const frame = action[step % action.length]!;
	const isSame = frame === mob.actFrame;
	if (!isSame) placeLayers(stage, mob, asset, frame);
	mob.actFrame = frame;
	// The colours may change while the frame stays.
	if (isSame && mob.timesTinted !== undefined && mob.timesTinted === mob.actTint) return;
	// Remembers which tint was painted, so the next call on the same frame can stop early. Without
	// a count, every call paints.
	mob.actTint = mob.timesTinted;
	paintLayers(mob, frame);
}

function playStep(stage: Stage, mob: ActActor, name: string): void {
	const voice = stage.sounds[name];
	if (!voice) return;
	const moves = /move|step|foot/.test(name);
	// An unknown distance counts as far away. Only footsteps are cut off by distance; other sounds
	// rely on their volume.
	if (moves && (mob.soundDist ?? 999) > STEPS_HEARD) return;
	const debounce = moves ? 240 : /die|dead/.test(name) ? 120 : 40;
	// Even a volume of 0 is raised to `QUIETEST`.
	const volume = Math.min(LOUDEST, Math.max(QUIETEST, (mob.soundVolume ?? 1) * LOUDEST));
	const audio = globalThis.HV_AudioManager;
	if (audio?.playSFX) audio.playSFX(voice, volume, debounce);
	else {
		try {
			globalThis.NativeAudio?.play(voice, volume, false);
		} catch {}
	}
}

function makePlane(stage: Stage, mob: ActActor, index: number): ActLayerPlane {
	const name = `${mob.id}_layer_${index}`;
	const scene = mob.mesh.getScene();
	const mesh = new FigurePlane(name, 1, scene);
	mesh.parent = mob.mesh;
	mesh.metadata = { monster: mob };
	// When the actor has a body for picking, its layers leave the picking to that.
	mesh.isPickable = !mob.pickBody;
	mesh.renderingGroupId = mob.mesh.renderingGroupId;
	const material = figureMaterial(`${name}_mat`, scene);
	material.diffuseTexture = mob.actAsset!.atlas ?? stage.atlas;
	mesh.material = material;
	const { corners } = joinCrowd(mesh, index);
	// `baseUV` is a copy because `corners` is overwritten for every new image. -1 matches no
	// image, so the first one is always mapped.
	return { mesh, material, baseUV: corners.slice(), corners, uvIndex: -1 };
}

function placeLayers(stage: Stage, mob: ActActor, asset: ActAsset, frame: ActFrame): void {
	const planes = (mob.actLayers ??= []);
	// Runs over the planes as well, so those left over from a frame with more layers are hidden.
	for (let i = 0; i < Math.max(frame.layers.length, planes.length); i++) {
		const layer = frame.layers[i];
		// True-colour images follow the indexed ones: with 40 indexed, true-colour number 3 is 43.
		const number = layer ? layer.spr + (layer.sprType === 1 ? asset.indexedCount : 0) : -1;
		// Tests `spr` itself: with the offset added, -1 would turn into 39 and show a wrong image.
		const size = layer && layer.spr >= 0 ? asset.frames[number] : undefined;
		if (!layer || !size) {
			planes[i]?.mesh.setEnabled(false);
			continue;
		}
		const plane = (planes[i] ??= makePlane(stage, mob, i));
		const { mesh } = plane;
		// Raises a layer whose lower edge hangs below the anchor. With y -20, height 60 and scale
		// 1 the edge is 10 pixels below: 0.25, plus 0.12, gives 0.37.
		const lift = Math.max(0, (layer.y + size.height * layer.sy * 0.5) * PIXEL) + ABOVE_GROUND;
		mesh.setEnabled(true);
		mesh.position.set(layer.x * PIXEL, -layer.y * PIXEL - BASE_HEIGHT + lift, -i * LAYER_GAP);
		const width = size.width * layer.sx * PIXEL;
		// A negative width mirrors the image without other texture coordinates.
		mesh.scaling.set(layer.mirror ? -width : width, size.height * layer.sy * PIXEL, 1);
		mesh.rotation.z = (-layer.angle * Math.PI) / 180;
		const place = asset.uvFrames?.[number];
		if (place && plane.uvIndex !== number) {
			const { baseUV, corners } = plane;
			for (let corner = 0; corner < corners.length; corner += 2) {
				// Reckoned from `baseUV`, not from the last result, or each change of image would
				// shrink the area further.
				corners[corner] = place.u + baseUV[corner]! * place.width;
				corners[corner + 1] = place.v + baseUV[corner + 1]! * place.height;
			}
			plane.uvIndex = number;
		}
	}
}

/** Shows its colours of now on the frame that it stands in. */
export function repaint(mob: ActActor): void {
	if (mob.actFrame) paintLayers(mob, mob.actFrame);
}

function paintLayers({ actLayers, material: body }: ActActor, { layers }: ActFrame): void {
	for (let i = 0; i < layers.length; i++) {
		const material = actLayers![i]?.material;
		// A layer without an image may never have been given a plane.
		if (!material) continue;
		takeTint(material, layers[i]!.color, body);
		material.emissiveColor.copyFrom(body.emissiveColor);
	}
}
