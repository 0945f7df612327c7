// The colour that the server's states give a unit: stone, ice, poison, curses and hiding.

import { statusMetadata } from "../../data/status-effects";
import type { StandardMaterial } from "../../engine/core";
import type { Gameplay } from "../../game/gameplay";
import { clock } from "../../shell/clock";
import { baseTint } from "../../sprites/state-tint";
import type { Entity } from "./units";

export type States = Partial<
	Pick<Entity, "bodyState" | "healthState" | "effectState" | "virtue"> & { spiritBalls: number }
>;
type Colour = readonly [red: number, green: number, blue: number];

declare module "../../game/gameplay" {
	interface Gameplay {
		applyServerActorTint(id: number, state: States, now?: number): void;
	}
}

const WHITE: Colour = [1, 1, 1];
/** The last that fits gives the colour. */
const VIRTUES: readonly (readonly [bits: number, colour: Colour])[] = [
	[1, [1, 1, 0]],
	[8, [1, 0.75, 0.75]],
	[32, [0.25, 0.25, 0.25]],
	[4 | 16384, [0.5, 0.5, 0.85]],
];
const BODIES = new Map<number, Colour>([
	[1, [0.1, 0.1, 0.1]],
	[6, [0.3, 0.3, 0.3]],
	[2, [0, 0.4, 0.8]],
]);
const AILMENTS: readonly (readonly [bits: number, colour: Colour])[] = [
	[1 | 128, [0.9, 0.4, 0.8]],
	[2, [0.5, 0.15, 0.1]],
];
const PALE = 2;
const HIDDEN = 2 | 4;
const HIDDEN_ALPHA = 0.45;

const isTouched = ({ bodyState, healthState, effectState, virtue }: States): boolean =>
	Boolean(bodyState || healthState || effectState || virtue);

/** Written anew for every unit that is tinted. */
const mixed: [red: number, green: number, blue: number] = [1, 1, 1];

function mix(by: Colour | undefined): void {
	if (!by) return;
	mixed[0] *= by[0];
	mixed[1] *= by[1];
	mixed[2] *= by[2];
}

/** The colour that a unit's states give it; a status's own takes the place of a virtue's. Good until the next call. */
export function tintOf({ bodyState = 0, healthState = 0, virtue = 0 }: States, status?: Colour): Colour {
	let colour = WHITE;
	for (const [bits, its] of VIRTUES) if (virtue & bits) colour = its;
	mixed[0] = colour[0];
	mixed[1] = virtue & PALE ? 0.75 : colour[1];
	mixed[2] = virtue & PALE ? 0.75 : colour[2];
	if (status) for (let channel = 0; channel < 3; channel++) mixed[channel] = status[channel]!;
	mix(BODIES.get(bodyState));
	for (const [bits, its] of AILMENTS) if (healthState & bits) mix(its);
	return mixed;
}

export function installStateTint(game: Gameplay): void {
	function statusColour(id: number): Colour | undefined {
		const statuses = game.serverStatusEffects.get(id);
		if (!statuses?.size) return undefined;
		let colour: Colour | undefined;
		let highest = -1;
		for (const status of statuses.keys()) {
			const tint = statusMetadata[status]?.tint;
			if (tint && status > highest) {
				highest = status;
				colour = tint;
			}
		}
		return colour;
	}

	game.applyServerActorTint = (id, state, now = clock()) => {
		const actor = game.serverEffectActor(id);
		const material = actor?.material ?? (actor?.mesh.material as StandardMaterial | null | undefined);
		if (!actor || !material) return;
		const flash = id === game.charAccountId ? game.playerHitFlashTimer : (actor.hitFlashTimer ?? 0);
		const effect = globalThis.HV_SkillEffects?.actorTint(actor, now);
		const isPlain = flash <= 0 && !effect && !isTouched(state) && !game.serverStatusEffects.get(id)?.size;
		// Most of a crowd look as they did in the frame before. One's own body is coloured by others, too.
		if (isPlain && actor.isPlain && id !== game.charAccountId) return;
		actor.isPlain = isPlain;
		actor.timesTinted = (actor.timesTinted ?? 0) + 1;
		const { diffuse, emissive, alpha } = baseTint(material);
		tintOf(state, statusColour(id));
		mix(effect);
		const [red, green, blue] = mixed;
		material.diffuseColor.set(diffuse[0] * red, diffuse[1] * green, diffuse[2] * blue);
		if (flash <= 0) material.emissiveColor.set(emissive[0] * red, emissive[1] * green, emissive[2] * blue);
		material.alpha = (state.effectState ?? 0) & HIDDEN ? alpha * HIDDEN_ALPHA : alpha;
	};
}
