/*
 * Sends server events to a quiet world and reads back what two units then show: the effects, the
 * sounds and the colours of their material. Before each test the global effects module is replaced
 * by a recorder, which puts every effect it starts into `shown` and marks it when it is disposed,
 * so `seen` lists what still runs in the order it began. The player's own unit keeps its states in
 * `serverSelfState`, while the other carries them on its actor. The tint table calls `tintOf`
 * directly.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { equipmentData } from "../../data/appearance";
import type { Gameplay } from "../../game/gameplay";
import { quietWorld, standing } from "../../game/quiet-world.fixture";
import type { ServerEvent } from "../../net/events";
import { installActorEffects } from "./effects";
import { installStateTint, type States, tintOf } from "./state-tint";

interface Shown {
	name: string;
	disposed: boolean;
}

const OWN = 7;
const OTHER = 8;
let game: Gameplay;
let shown: Shown[];
let heard: string[];

const seen = (): string[] => shown.filter(({ disposed }) => !disposed).map(({ name }) => name);
const material = () => {
	const colour = (r: number, g: number, b: number) => ({
		r,
		g,
		b,
		set(...to: number[]) {
			Object.assign(this, { r: to[0], g: to[1], b: to[2] });
		},
	});
	// Alpha starts at 0.9 rather than 1, so a test can tell a tint that scales it from one that
	// overwrites it, and can see it restored.
	return { diffuseColor: colour(1, 1, 1), emissiveColor: colour(0.5, 0.5, 0.5), alpha: 0.9 };
};

beforeEach(() => {
	shown = [];
	heard = [];
	const show = (name: unknown): Shown => {
		// The same object goes to the caller and into `shown`, so disposing of the one is seen in
		// the other.
		const effect = { name: String(name), disposed: false };
		shown.push(effect);
		return effect;
	};
	vi.stubGlobal("HV_SkillEffects", {
		actorTint: () => undefined,
		falcon: () => show("falcon"),
		// The count becomes part of the name: three spheres are "spirits3", while an orbit started
		// without a count keeps its bare name.
		orbit: (_scene: unknown, kind: string, _on: unknown, _time: unknown, count?: number) => show(kind + (count ?? "")),
		reference: (_scene: unknown, id: unknown) => show(id),
		play: (_scene: unknown, name: string) => show(name),
		sound: (_scene: unknown, files?: string[]) => files && heard.push(...files),
		remove: (_scene: unknown, effect?: Shown) => effect && Object.assign(effect, { disposed: true }),
		clear: () => {
			for (const effect of shown) effect.disposed = true;
		},
	});
	// `installActorEffects` wraps `removeServerEntity`, so these empty functions have to be on the
	// world before it is installed.
	const units = ["renderServerEntity", "removeServerEntity", "disposeServerEntity", "syncServerEntities"];
	const install = (world: Gameplay) => Object.assign(world, Object.fromEntries(units.map((name) => [name, () => {}])));
	game = quietWorld(install, installStateTint, installActorEffects);
	const actors = new Map(
		[OWN, OTHER].map((id) => [id, { mesh: Object.assign(standing(), { material: material() }), serverId: id }]),
	);
	Object.assign(game, {
		scene: {},
		isLoaded: true,
		charAccountId: OWN,
		playerHitFlashTimer: 0,
		serverEntities: new Map(),
		serverSelfState: {},
		// With no entity for the own id, and `serverEntities` empty, an `entityState` event can
		// change only the other unit's actor.
		serverEntity: (id: number) => (id === OWN ? undefined : actors.get(id)),
		serverEffectActor: (id: number) => actors.get(id),
		skillGroundPoint: (x: number, z: number) => ({ x, y: 0, z }),
	});
});
afterEach(() => vi.unstubAllGlobals());

const hear = (event: object): void => game.receiveServerEvent(event as ServerEvent);
const colour = (id: number): number[] => {
	const { diffuseColor, alpha } = game.serverEffectActor(id)!.mesh.material as unknown as ReturnType<typeof material>;
	return [diffuseColor.r, diffuseColor.g, diffuseColor.b, alpha];
};

it.each<[string, States, readonly [number, number, number] | undefined, number[]]>([
	["the later virtue wins", { virtue: 1 | 8 }, undefined, [1, 0.75, 0.75]],
	["a pale one keeps its red", { virtue: 1 | 2 }, undefined, [1, 0.75, 0.75]],
	["a status hides the virtue", { virtue: 32 }, [1, 1, 0], [1, 1, 0]],
	["ice and a curse go together", { bodyState: 2, healthState: 2 }, undefined, [0, 0.06, 0.08]],
	["both kinds of poison look the same", { healthState: 1 | 128 }, undefined, [0.9, 0.4, 0.8]],
])("%s", (_, state, status, expected) => {
	const tint = tintOf(state, status);
	// Only the channels listed in a case are compared, and closely rather than exactly, because
	// products of fractions carry rounding errors.
	for (const [channel, value] of expected.entries()) expect(tint[channel]).toBeCloseTo(value);
});

it("shows each state for as long as it lasts, and thaws once", () => {
	const state = (told: States): void => hear({ type: "entityState", id: OTHER, ...told });
	state({ bodyState: 2, healthState: 4, effectState: 16 | 1 });
	expect(seen()).toEqual(["falcon", "sight", "state_freeze", "state_silence"]);
	// A packet that tells only `bodyState` leaves the other states as they were, so nothing new
	// starts and the count stays at four.
	state({ bodyState: 2 });
	expect(shown).toHaveLength(4);
	state({ bodyState: 3, healthState: 2, effectState: 8192 | 2 });
	expect(seen()).toEqual(["ruwach", "state_freeze_end", "state_stun", "state_curse"]);
	expect(colour(OTHER)).toEqual([0.5, 0.15, 0.1, 0.9 * 0.45]);
	state({ bodyState: 0, healthState: 0, effectState: 0 });
	// The thaw runs once and isn't held in the unit's running effects, so clearing the states
	// doesn't dispose of it. A second one would show here as a repeated name.
	expect(seen()).toEqual(["state_freeze_end"]);
	expect(colour(OTHER)).toEqual([1, 1, 1, 0.9]);
});

it("counts spheres up to five", () => {
	// The repeated 3 starts nothing, 2 replaces the three spheres with two, and 7 is cut to 5.
	for (const amount of [3, 3, 2, 7]) hear({ type: "spiritBalls", id: OWN, amount });
	expect(shown.map(({ name }) => name)).toEqual(["spirits3", "spirits2", "spirits5"]);
	hear({ type: "spiritBalls", id: OWN, amount: 0 });
	expect(seen()).toEqual([]);
});

it("begins a status once, however often it is told, and draws what began while the map was loading", () => {
	const status = (id: number, active: boolean): void => hear({ type: "statusEffect", id: OTHER, status: id, active });
	status(2, true);
	status(2, true);
	expect([seen(), heard]).toEqual([["swift"], ["sweep.wav"]]);
	expect(colour(OTHER).slice(0, 3)).toEqual([1, 1, 0]);
	status(2, false);
	expect([seen(), colour(OTHER)[2]]).toEqual([[], 1]);
	game.isGameplayLoading = true;
	status(13, true);
	expect(seen()).toEqual([]);
	game.isGameplayLoading = false;
	// The status was recorded while loading, though nothing was drawn. Even with no states given,
	// this call finds it there and starts its effect.
	game.syncServerOptionEffects(OTHER, {});
	expect(seen()).toEqual(["slowed"]);
});

it("death ends every state, but takes neither cart nor falcon", () => {
	const { cartStatus } = equipmentData;
	for (const status of [2, cartStatus]) hear({ type: "statusEffect", id: OWN, status, active: true });
	game.serverSelfState = { bodyState: 3, healthState: 1, effectState: 8 | 16 | 2 };
	game.syncServerOptionEffects(OWN, game.serverSelfState);
	hear({ type: "vanish", id: OWN, reason: 1 });
	// Bit 2 is gone with the body and health states, since death keeps only the bits that outlast
	// it: 26 becomes 24.
	expect(game.serverSelfState).toEqual({ effectState: 8 | 16 });
	expect([...game.serverStatusEffects.get(OWN)!.keys()]).toEqual([cartStatus]);
	hear({ type: "revive", id: OWN });
	expect([seen(), colour(OWN)]).toEqual([["falcon"], [1, 1, 1, 0.9]]);
});

it("leaves nothing behind with the character", () => {
	hear({ type: "statusEffect", id: OTHER, status: 2, active: true });
	// Leaving clears the effects only while the server is online.
	game.serverOnline = true;
	game.serverSelfState = { bodyState: 2 };
	game.syncServerOptionEffects(OWN, game.serverSelfState);
	for (const { leave } of game.features) leave?.();
	expect([seen(), game.serverOptionEffects.size, game.serverStatusEffects.size]).toEqual([[], 0, 0]);
	expect(colour(OWN)).toEqual([1, 1, 1, 0.9]);
});
