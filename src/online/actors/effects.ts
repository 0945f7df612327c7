// What the server's states and statuses show on a unit for as long as they last: its colour, and the effects that go
// with it.

import { equipmentData } from "../../data/appearance";
import { effectRecipes } from "../../data/effect-recipes";
import type { HeldEffect } from "../../game/cast";
import type { Gameplay } from "../../game/gameplay";
import type { Waypoint } from "../../maps/map";
import type { ServerEvent } from "../../net/events";
import { FELL } from "../../net/unit-kinds";
import { entryOf } from "../../shell/entry-of";
import { extend } from "../../shell/extend";
import type { States } from "./state-tint";
import type { EffectActor } from "./units";

type StateName = "freeze" | "stun" | "sleep" | "curse" | "silence";
type EffectName = "falcon" | "spirits" | "sight" | "ruwach" | StateName | `status_${number}`;

/** The lasting effects of one unit. */
interface OptionEffects {
	running: Map<EffectName, HeldEffect>;
	spiritCount: number;
}

type ActiveStatus = ServerEvent<"statusEffect"> & {
	/** When it should be over, by the client's clock; null when it has no end of its own. */
	hudExpiresAt?: number | null | undefined;
};

declare module "../../game/gameplay" {
	interface Gameplay {
		/** The active statuses of each unit, by the status's number. */
		serverStatusEffects: Map<number, Map<number, ActiveStatus>>;
		serverOptionEffects: Map<number, OptionEffects>;
		/** Makes what is seen of a unit's states what they are now. */
		syncServerOptionEffects(id: number, state: States | undefined): void;
		serverStatusEffect(event: ServerEvent<"statusEffect">): void;
		/** Ends all that is seen on a unit, and forgets its statuses. */
		clearServerActorEffects(id: number): void;
		/** Ends every effect in the world. */
		clearServerSkillVisuals(): void;
	}
}

const FALCON = 16;
const ORBITS = [
	["sight", 1],
	["ruwach", 8192],
] as const;
const CARTS = 8 | 128 | 256 | 512 | 1024;
/** Also riding, and wedding dress. */
const KEPT_IN_DEATH = FALCON | CARTS | 32 | 4096;
const MOST_SPHERES = 5;

const STATES: readonly (readonly [name: StateName, isOn: (state: States) => boolean])[] = [
	["freeze", ({ bodyState }) => bodyState === 2],
	["stun", ({ bodyState }) => bodyState === 3],
	["sleep", ({ bodyState }) => bodyState === 4],
	["curse", ({ healthState = 0 }) => Boolean(healthState & 2)],
	["silence", ({ healthState = 0 }) => Boolean(healthState & 4)],
];
const THAWING = "state_freeze_end";

/** Those with an effect, and under which name it runs. */
const STATUSES = Object.keys(effectRecipes.statusEffects).map((id) => [Number(id), `status_${Number(id)}`] as const);

const STATE_WORDS = ["bodyState", "healthState", "effectState", "virtue"] as const;

/** Some packets tell only some of the states. */
export function takeStates(state: States, told: States): void {
	for (const name of STATE_WORDS) if (told[name] !== undefined) state[name] = told[name];
}

/** An effect made of several is over when all of them are. */
export const isRunning = (effect: HeldEffect | undefined): boolean =>
	Boolean(
		effect && !effect.disposed && (!effect.children?.length || effect.children.some(({ disposed }) => !disposed)),
	);

const fx = () => globalThis.HV_SkillEffects;
const under = (game: Gameplay, { mesh }: EffectActor): Waypoint =>
	game.skillGroundPoint(mesh.position.x, mesh.position.z);
const canShow = (game: Gameplay): boolean => Boolean(game.scene && game.isLoaded && !game.isGameplayLoading);

function effectsOf(game: Gameplay, id: number): OptionEffects {
	let effects = game.serverOptionEffects.get(id);
	if (!effects) game.serverOptionEffects.set(id, (effects = { running: new Map(), spiritCount: 0 }));
	return effects;
}

function end({ scene }: Gameplay, { running }: OptionEffects, name: EffectName): void {
	const effect = running.get(name);
	if (!effect) return;
	fx()?.remove(scene, effect);
	running.delete(name);
}

/** Starts what should be seen and isn't, and ends what should not. */
function keep(game: Gameplay, effects: OptionEffects, name: EffectName, isOn: boolean, start: () => HeldEffect): void {
	if (!isOn) end(game, effects, name);
	else if (!isRunning(effects.running.get(name))) effects.running.set(name, start());
}

function startState(game: Gameplay, name: StateName, actor: EffectActor): HeldEffect {
	const recipe = entryOf(effectRecipes.states, name);
	const endless = { loop: true, duration: Number.POSITIVE_INFINITY };
	return recipe === undefined
		? fx()?.play(game.scene, name, under(game, actor), { follow: actor, ...endless })
		: fx()?.reference(game.scene, recipe, under(game, actor), { actor, loop: true });
}

const startStatus = (game: Gameplay, status: number, actor: EffectActor): HeldEffect =>
	fx()?.reference(game.scene, effectRecipes.statusEffects[status]!, under(game, actor), {
		actor,
		loop: true,
		silent: true,
	});

/** Everything that a unit's states and statuses show for as long as they last. */
function showStates(game: Gameplay, actor: EffectActor, id: number, state: States): void {
	const { scene } = game;
	const statuses = game.serverStatusEffects.get(id);
	const isPlain = !state.effectState && !state.bodyState && !state.healthState && !state.spiritBalls && !statuses?.size;
	// Nearly everybody is, at every step that they take.
	if (isPlain && !game.serverOptionEffects.get(id)?.running.size) return;
	const effects = effectsOf(game, id);
	const show = (name: EffectName, isOn: boolean, start: () => HeldEffect): void =>
		keep(game, effects, name, isOn, start);
	const options = state.effectState ?? 0;
	show("falcon", Boolean(options & FALCON), () => fx()?.falcon(scene, actor));
	const spheres = Math.min(MOST_SPHERES, Math.max(0, state.spiritBalls ?? 0));
	if (spheres !== effects.spiritCount) end(game, effects, "spirits");
	effects.spiritCount = spheres;
	show("spirits", spheres > 0, () => fx()?.orbit(scene, "spirits", actor, 0, spheres));
	for (const [name, bit] of ORBITS) show(name, Boolean(options & bit), () => fx()?.orbit(scene, name, actor));
	for (const [name, isOn] of STATES) {
		const on = isOn(state);
		if (name === "freeze" && !on && isRunning(effects.running.get(name))) {
			fx()?.reference(scene, THAWING, under(game, actor), { actor });
		}
		show(name, on, () => startState(game, name, actor));
	}
	for (const [status, name] of STATUSES) {
		show(name, Boolean(statuses?.has(status)), () => startStatus(game, status, actor));
	}
}

export function installActorEffects(game: Gameplay): void {
	game.serverStatusEffects = new Map();
	game.serverOptionEffects = new Map();

	const stateOf = (id: number): States =>
		(id === game.charAccountId ? game.serverSelfState : game.serverEntity(id)) ?? {};

	game.syncServerOptionEffects = (id, state) => {
		const actor = game.serverEffectActor(id);
		if (!state || !actor || !canShow(game)) return;
		game.applyServerActorTint(id, state);
		showStates(game, actor, id, state);
	};

	game.serverStatusEffect = (event) => {
		const { id, status, active } = event;
		const statuses = game.serverStatusEffects.get(id) ?? new Map<number, ActiveStatus>();
		game.serverStatusEffects.set(id, statuses);
		const isNew = active && !statuses.has(status);
		if (active) statuses.set(status, event);
		else statuses.delete(status);
		const actor = game.serverEffectActor(id);
		if (!actor || !canShow(game)) return;
		if (status in effectRecipes.statusEffects) {
			keep(game, effectsOf(game, id), `status_${status}`, active, () => startStatus(game, status, actor));
		}
		if (isNew) fx()?.sound(game.scene, entryOf(effectRecipes.statusSounds, status), under(game, actor));
		game.applyServerActorTint(id, stateOf(id));
	};

	/** A unit that is drawn anew keeps its statuses, and shows them again. */
	function endEffects(id: number): void {
		const effects = game.serverOptionEffects.get(id);
		for (const name of effects?.running.keys() ?? []) end(game, effects!, name);
		game.serverOptionEffects.delete(id);
	}

	game.clearServerActorEffects = (id) => {
		endEffects(id);
		game.serverStatusEffects.delete(id);
		if (id !== game.charAccountId) return;
		// Death ends every state, but takes neither mount nor cart nor falcon.
		const kept = (game.serverSelfState.effectState ?? 0) & KEPT_IN_DEATH;
		game.serverSelfState = kept ? { effectState: kept } : {};
	};

	/** Some servers tell of a cart as a status. */
	function endInDeath(id: number): void {
		const { cartStatus } = equipmentData;
		const cart = game.serverStatusEffects.get(id)?.get(cartStatus);
		game.clearServerActorEffects(id);
		if (cart) game.serverStatusEffects.set(id, new Map([[cartStatus, cart]]));
	}

	const forgetAll = (): void => {
		game.serverOptionEffects = new Map();
		game.serverStatusEffects = new Map();
	};

	game.clearServerSkillVisuals = () => {
		fx()?.clear(game.scene);
		forgetAll();
		game.serverSelfState = {};
		game.applyServerActorTint(game.charAccountId, {});
	};

	extend(game, "removeServerEntity", (next) => (id, died) => {
		if (died) endInDeath(id);
		else game.clearServerActorEffects(id);
		next(id, died);
	});

	game.addFeature({
		enter: forgetAll,
		unitShown: (actor) => game.syncServerOptionEffects(actor.serverId, actor),
		unitGone(actor) {
			if (game.serverEntity(actor.serverId) === actor) endEffects(actor.serverId);
		},
		worldShown: () => game.syncServerOptionEffects(game.charAccountId, game.serverSelfState),
		leave() {
			if (game.serverOnline) game.clearServerSkillVisuals();
		},
		hears: {
			warp() {
				fx()?.clear(game.scene);
				forgetAll();
			},
			/** Heard after the character's own states have been taken from it. */
			entity({ id }) {
				if (id === game.charAccountId) game.syncServerOptionEffects(id, game.serverSelfState);
			},
			entityState({ id, ...told }) {
				const record = game.serverEntities.get(id);
				const actor = game.serverEntity(id);
				if (record) takeStates(record, told);
				if (actor) takeStates(actor, told);
				if (actor?.peerBuild && record) {
					// A state has no direction: who fights goes on looking at the foe.
					record.dir = actor.peerDirection;
					game.renderServerEntity(record);
				} else game.syncServerOptionEffects(id, stateOf(id));
			},
			statusEffect: (event) => game.serverStatusEffect(event),
			spiritBalls({ id, amount }) {
				const record = game.serverEntities.get(id);
				if (record) record.spiritBalls = amount;
				const state = stateOf(id);
				state.spiritBalls = amount;
				game.syncServerOptionEffects(id, state);
			},
			vanish({ id, reason }) {
				if (id === game.charAccountId && reason === FELL) endInDeath(id);
			},
			/** The falcon has stayed with whoever fell, but was not seen. */
			revive: ({ id }) => game.syncServerOptionEffects(id, stateOf(id)),
		},
	});
}
