// How the server's states show on a unit: stone, ice, poison, curses and hiding colour it.

import { statusMetadata } from "../data/status-effects";
import type { StandardMaterial } from "../engine/core";
import type { Gameplay } from "../game/gameplay";
import type { ServerEvent } from "../net/events";
import { extend } from "../shell/extend";
import type { EffectActor, Entity } from "./actors";

type States = Partial<Pick<Entity, "bodyState" | "healthState" | "effectState" | "virtue">>;
type Colour = readonly [red: number, green: number, blue: number];

declare module "../game/gameplay" {
	interface Gameplay {
		/** The active statuses of each unit, by the status's number. */
		serverStatusEffects: Map<number, Map<number, ServerEvent<"statusEffect">>>;
		applyServerActorTint(id: number, state: States): void;
		/** Dresses and moves a pet as the server wants it; absent until there are pets. */
		applyCompanionVisuals?(actor: EffectActor): void;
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
/**
 * This bit is handled apart from VIRTUES because it changes only two channels and leaves the red
 * of whatever colour was found: virtue 2 gives 1, 0.75, 0.75, while 2 | 32 gives 0.25, 0.75, 0.75.
 */
const PALE = 2;
/**
 * Either bit is enough to hide the unit.
 */
const HIDDEN = 2 | 4;
const HIDDEN_ALPHA = 0.45;

/** The colour that a unit's states give it; a status's own takes the place of a virtue's. */
export function tintOf({ bodyState = 0, healthState = 0, virtue = 0 }: States, status?: Colour): Colour {
	// The table is searched from its end, so of several matching bits the lower row decides:
	// virtue 9 holds 1 and 8 and gives 1, 0.75, 0.75, not yellow.
	let [red, green, blue] = VIRTUES.findLast(([bits]) => virtue & bits)?.[1] ?? WHITE;
	if (virtue & PALE) green = blue = 0.75;
	if (status) [red, green, blue] = status;
	// The body state is one number and is looked up whole, while the health state is a set of
	// bits, so several ailments darken the colour together. Health state 3 on a white unit gives
	// 0.9 * 0.5 = 0.45 red, 0.4 * 0.15 = 0.06 green and 0.8 * 0.1 = 0.08 blue.
	const marks = [BODIES.get(bodyState), ...AILMENTS.map(([bits, colour]) => (healthState & bits ? colour : undefined))];
	for (const mark of marks) {
		if (!mark) continue;
		red *= mark[0];
		green *= mark[1];
		blue *= mark[2];
	}
	return [red, green, blue];
}

const STATES = ["bodyState", "healthState", "effectState", "virtue"] as const;

/** Some packets tell only some of the states. */
export function takeStates(state: States, told: States): void {
	// Only undefined means untold. A 0 is copied, since that is how a state ends.
	for (const name of STATES) if (told[name] !== undefined) state[name] = told[name];
}

interface Base {
	diffuse: Colour;
	emissive: Colour;
	alpha: number;
}

export function installActorEffects(game: Gameplay): void {
	game.serverStatusEffects = new Map();
	/** What each material looks like without any state. */
	const bases = new WeakMap<StandardMaterial, Base>();

	function statusColour(id: number): Colour | undefined {
		const statuses = game.serverStatusEffects.get(id);
		let colour: Colour | undefined;
		// Below every status number, so that status 0 could win too. The highest tinted number
		// decides, whatever order the statuses came in.
		let highest = -1;
		for (const status of statuses?.keys() ?? []) {
			const tint = statusMetadata[status]?.tint;
			if (tint && status > highest) {
				highest = status;
				colour = tint;
			}
		}
		return colour;
	}

	game.applyServerActorTint = (id, state) => {
		const material = game.serverEffectActor(id)?.mesh.material as StandardMaterial | null | undefined;
		if (!material) return;
		const [red, green, blue] = tintOf(state, statusColour(id));
		const hidden = Boolean((state.effectState ?? 0) & HIDDEN);
		let base = bases.get(material);
		// The look is recorded just before the first tint. From then on a neutral state runs
		// through the whole calculation as well, for that is what gives the material its own
		// colours back.
		if (!base) {
			// Most units never have a state.
			if (!hidden && red === 1 && green === 1 && blue === 1) return;
			// The numbers are copied out because the colour objects themselves are overwritten
			// below; keeping the objects would make each tint multiply the one before.
			const { diffuseColor: lit, emissiveColor: own, alpha } = material;
			base = { diffuse: [lit.r, lit.g, lit.b], emissive: [own.r, own.g, own.b], alpha };
			bases.set(material, base);
		}
		const { diffuse, emissive, alpha } = base;
		material.diffuseColor.set(diffuse[0] * red, diffuse[1] * green, diffuse[2] * blue);
		material.emissiveColor.set(emissive[0] * red, emissive[1] * green, emissive[2] * blue);
		material.alpha = hidden ? alpha * HIDDEN_ALPHA : alpha;
	};

	const stateOf = (id: number): States =>
		(id === game.charAccountId ? game.serverSelfState : game.serverEntities.get(id)) ?? {};
	const retint = (id: number): void => game.applyServerActorTint(id, stateOf(id));
	const forgetAll = (): void => {
		game.serverStatusEffects = new Map();
	};

	extend(game, "renderServerEntity", (next) => (record) => {
		// The figure may first be made in here, so the tint has to come after it.
		next(record);
		retint(record.id);
	});
	extend(game, "removeServerEntity", (next) => (id, died) => {
		game.serverStatusEffects.delete(id);
		next(id, died);
	});

	game.addFeature({
		enter: forgetAll,
		hears: {
			warp: forgetAll,
			entityState({ id, ...told }) {
				const record = game.serverEntities.get(id);
				const actor = game.serverEntity(id);
				// The record feeds stateOf and later renderings, and the figure feeds the tint of
				// each frame. Changing one alone would let the other bring the old state back.
				if (record) takeStates(record, told);
				if (actor) takeStates(actor, told);
				// This path needs no retint of its own, as the extended renderServerEntity ends
				// with one.
				if (actor?.peerBuild && record) game.renderServerEntity(record);
				else retint(id);
			},
			statusEffect(event) {
				const { id, status, active } = event;
				const statuses = game.serverStatusEffects.get(id) ?? new Map();
				game.serverStatusEffects.set(id, statuses);
				if (active) statuses.set(status, event);
				else statuses.delete(status);
				retint(id);
			},
			spiritBalls({ id, amount }) {
				(stateOf(id) as Partial<Entity>).spiritBalls = amount;
			},
		},
	});
}
