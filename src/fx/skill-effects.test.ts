// Effects from the moment they are asked for until nothing of them is left, in a scene that draws nothing.

import { NullEngine } from "@babylonjs/core/Engines/nullEngine";
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { type EffectRecipeRow, effectRecipes } from "../data/effect-recipes";
import { skillData } from "../data/skill-timing";
import { FreeCamera, type Mesh, Scene, Vector3 } from "../engine/core";
import { CreatePlane } from "../engine/shapes";
import type { EffectActor, EffectInstance } from "./effect";
import type { EffectPlane } from "./planes";
import { skillEffects as fx } from "./skill-effects";

const PICTURE = "white.png";
const HERE = { x: 10, y: 2, z: 20 };

/**
 * A key whose middle is the point itself: `pos` shifts it nowhere, and its corners lie 35 pixels
 * to each side, two world units across.
 */
const STILL = {
	frame: 0,
	type: 0,
	pos: [320, 320],
	xy: [-35, 35, 35, -35, -35, -35, 35, 35],
	image: 0,
	imageType: 0,
	delay: 0,
	angle: 0,
	color: [1.4, 1, 1, 1],
	src: 5,
	dst: 2,
};

let scene: Scene;
let now: number;
/**
 * The same object as `effectRecipes`, typed so that its table can be swapped; `shipped` keeps the
 * real one to put back.
 */
const recipes = effectRecipes as { effects: Record<string, readonly EffectRecipeRow[]> };
const shipped = recipes.effects;

beforeEach(() => {
	vi.useFakeTimers({ now: 1_000_000 });
	now = performance.now();
	// At 0.5 a spread comes to 0 and a pair gives its middle, so rows land where their plain
	// fields say.
	vi.spyOn(Math, "random").mockReturnValue(0.5);
	scene = new Scene(new NullEngine());
	new FreeCamera("camera", new Vector3(0, 18, -20), scene).setTarget(Vector3.Zero());
	recipes.effects = { ...shipped };
	// Twenty frames at ten a second make two seconds. The first layer is empty and must draw
	// nothing.
	skillData.animations = {
		flash: {
			fps: 10,
			maximum: 20,
			layers: [
				{ textures: [], keys: [] },
				{ textures: [PICTURE], keys: [STILL, { ...STILL, frame: 20 }] },
			],
		},
	};
});
// Recipes and animations are held by modules, not by the scene, so disposing the scene alone would
// carry one test's tables into the next.
afterEach(() => {
	scene.dispose();
	scene.getEngine().dispose();
	recipes.effects = shipped;
	skillData.animations = {};
	vi.unstubAllGlobals();
	vi.useRealTimers();
	vi.restoreAllMocks();
});

/**
 * The middle of the mesh is 1.1 above the ground, which puts the feet at height 0. `updatable`
 * lets a shake rewrite the corners.
 */
function somebody(x = 0, z = 0, more: Omit<EffectActor, "mesh"> = {}): EffectActor & { mesh: Mesh } {
	const mesh = CreatePlane("somebody", { size: 1, updatable: true }, scene);
	mesh.position.set(x, 1.1, z);
	return { mesh, ...more };
}

/**
 * Moves to `ms` after the setup, not after the last call, and runs a single update there:
 * pass(100), then pass(150) is 50 ms further on.
 */
const pass = (ms: number): void => {
	vi.setSystemTime(now + ms);
	fx.update(scene, now + ms);
};
const running = (): EffectInstance[] => fx.resources(scene).active;
const seen = (): EffectPlane[] => fx.resources(scene).planes.shown;
/**
 * Puts the rows under one id beside the shipped recipes and returns that id; another call replaces
 * them.
 */
const rows = (...made: EffectRecipeRow[]): string => {
	recipes.effects = { ...shipped, tried: made };
	return "tried";
};
const quad = (more: EffectRecipeRow = {}): EffectRecipeRow => ({ type: "3D", texture: PICTURE, ...more });
const places = (): number[][] =>
	seen().map(({ position }) => position.asArray().map((value) => Math.round(value * 1000) / 1000));

describe("a drawn animation", () => {
	test("lasts as long as it is, as it is told, or until it is removed", () => {
		// A duration of 0 leaves the animation its own two seconds, so it is alive at 1999 and
		// gone at 2000.
		const own = fx.play(scene, "flash", HERE, { duration: 0 })!;
		const endless = fx.play(scene, "flash", HERE, { duration: Number.POSITIVE_INFINITY, loop: true })!;
		pass(1999);
		expect([own.disposed, endless.disposed, seen().length]).toEqual([undefined, undefined, 2]);
		pass(2000);
		expect([own.disposed, endless.disposed]).toEqual([true, undefined]);
		fx.remove(scene, endless);
		fx.remove(scene, endless);
		expect([running(), seen()]).toEqual([[], []]);
		// Plain objects inherit `toString`, so a careless lookup by name would find something
		// here.
		expect(fx.play(scene, "toString", HERE)).toBeNull();
		expect(fx.play(null, "flash", HERE)).toBeNull();
	});

	test("ends although no frame is drawn, as under a page that nobody looks at", () => {
		// No update is called between the plays. The first three are long over when the fourth is
		// asked for, and only that one may be left.
		for (const minutes of [0, 1, 2, 3]) {
			vi.advanceTimersByTime(minutes * 60_000);
			fx.play(scene, "flash", HERE);
		}
		expect(running()).toHaveLength(1);
	});

	test("stands where its pixels say, at the feet of whom it follows, and goes with him", () => {
		const actor = somebody(3, 4);
		const effect = fx.play(scene, "flash", HERE, { follow: actor, scale: 2, offsetY: 1 })!;
		pass(0);
		// Feet at 0 and `offsetY` 1 give height 1; `HERE` counts for nothing once somebody is
		// followed. Seventy pixels are two units, which `scale` doubles to 4.
		expect(places()).toEqual([[3, 1, 4]]);
		expect([seen()[0]!.wideX, seen()[0]!.highY]).toEqual([4, 4]);
		actor.mesh.dispose();
		pass(10);
		expect(effect.disposed).toBe(true);
	});
});

test("a bolt strikes only whom it can still reach", () => {
	fx.bolt(scene, "ice", somebody(0, 0, { isDead: true }));
	fx.bolt(scene, "ice", null);
	expect(running()).toEqual([]);
	const target = somebody(1, 1);
	fx.bolt(scene, "soul", target);
	pass(90);
	expect(seen()[0]!.position.asArray()).toEqual([1, 3.6, 1]);
	target.isDead = true;
	pass(100);
	expect(running()).toEqual([]);
});

describe("a recipe", () => {
	test("starts its duplicates one after the other and is heard once", () => {
		const played: string[] = [];
		vi.stubGlobal("HV_AudioManager", {
			loadedBuffers: new Map([["hv_ref_a.wav", 1]]),
			playSFX: (id: string) => played.push(id),
		});
		// Duplicates are due at 100, 150 and 200, the one sound at 100 + 20 = 120.
		const row = quad({ delayStart: 100, timeBetweenDupli: 50, duplicate: 3, delayWav: 20, sounds: ["a.wav"] });
		fx.reference(scene, rows(row), HERE);
		const counts = [99, 100, 119, 120, 150, 200].map((ms) => {
			pass(ms);
			return [seen().length, played.length];
		});
		expect(counts).toEqual([
			[0, 0],
			[1, 0],
			[1, 0],
			[1, 1],
			[2, 1],
			[3, 1],
		]);
		pass(2000);
		expect(running()).toEqual([]);
		// 100 duplicates are held to 64 and 0 is raised to 1, which makes 65; being silent, the
		// row adds no instance for its sound.
		fx.reference(scene, rows({ ...row, duplicate: 100 }, quad({ duplicate: 0 })), HERE, { silent: true });
		expect(running()).toHaveLength(65);
	});

	test("is stretched to the time that it is given, or repeats until its end", () => {
		// Places are in half units, so 4 means 2 to the right; halfway through, x is 10 + 1 = 11.
		const id = rows(quad({ duration: 500, posxStart: 0, posxEnd: 4 }));
		fx.reference(scene, id, HERE, { duration: 2000 });
		pass(1000);
		expect(places()).toEqual([[11, 2, 20]]);
		pass(2000);
		const loop = fx.reference(scene, id, HERE, { loop: true })!;
		// A looping row keeps its own 500 ms; 62,250 leaves a rest of 250, which is halfway again.
		pass(62_250);
		expect(places()).toEqual([[11, 2, 20]]);
		fx.remove(scene, loop);
		expect([running(), loop.disposed]).toEqual([[], true]);
	});

	test("of unknown things, missing pictures and people who have gone shows nothing and leaves nothing", () => {
		const gone = somebody();
		gone.mesh.dispose();
		// Names that plain objects inherit, kinds with nothing to show, and followers of a body
		// already disposed: each must be dropped without throwing or leaving an instance.
		const lost: EffectRecipeRow[] = [
			...["constructor", "STR", "3D", "SPR", "RSM", "TILE", "TRAIL", "BODY"].map((type) => ({ type })),
			...["166", "122", "toString"].map((id) => ({ type: "CUSTOM", id })),
			{ type: "3D", sprite: "toString" },
			{ type: "STR", animations: ["toString"] },
			{ type: "STR", animations: ["flash"], attachedEntity: true },
			quad({ attachedEntity: true }),
		];
		fx.reference(scene, rows(...lost), HERE, { actor: gone, other: gone });
		pass(10);
		expect([running(), seen()]).toEqual([[], []]);
		expect(fx.reference(scene, "toString", HERE)).toBeUndefined();
		expect(fx.reference(scene, "tried", null)).toBeUndefined();
	});

	test("flies from the other party to the point", () => {
		const other = somebody(HERE.x + 3, HERE.z);
		other.mesh.position.y = HERE.y + 1.1;
		fx.reference(scene, rows(quad({ toSrc: true, zOffset: 2 })), HERE, { other });
		// From 13 to 10 within the usual 1000 ms; the last look comes just before the end, since
		// at 1000 its time is up.
		const way = [0, 500, 999.9].map((ms) => {
			pass(ms);
			return places()[0]![0]!;
		});
		expect(way.map((x) => Math.round(x * 10) / 10)).toEqual([13, 11.5, 10]);
	});

	test("sends horns over the ground, which go with it", () => {
		const trail = { type: "TRAIL", duration: 9000, spawn: [{ texture: PICTURE, height: [1, 1] }] };
		fx.reference(scene, rows(trail), HERE, { other: somebody(HERE.x + 10, HERE.z), terrain: () => 5 });
		pass(100);
		const first = running().length;
		pass(830);
		const later = running().length;
		// The count grows as the trail moves on. Although the row tells 9000 ms, nothing may be
		// running any more at 1640.
		expect([first, later]).toEqual([4, 15]);
		pass(840);
		pass(1640);
		expect(running()).toEqual([]);
	});

	test("shakes and colours a body and gives it back as it was", () => {
		const actor = somebody();
		const corners = [...actor.mesh.getVerticesData("position")!];
		const shake = { type: "BODY", law: "shake", shakeStart: 300, rgb: [1, 0, 0], duration: 600 };
		fx.reference(scene, rows(shake), HERE, { actor });
		// Neither tint nor shake shows before `shakeStart` at 300, and both are over at 600, the
		// end of the row.
		const states = [299, 300, 450, 600].map((ms) => {
			pass(ms);
			const isShaken = actor.mesh.getVerticesData("position")!.some((value, at) => value !== corners[at]);
			return [fx.actorTint(actor, now + ms), isShaken];
		});
		expect(states).toEqual([
			[undefined, false],
			[[1, 0, 0], true],
			[[1, 0, 0], true],
			[undefined, false],
		]);
		fx.reference(scene, rows({ type: "BODY", rgb: [1, 0.2, 0.2], duration: 2000 }), HERE, { actor });
		const start = performance.now();
		// Without a law the tint is bright at first, then absent, then nears the given colour. At
		// 833 it is halfway from 1 to 0.2, that is 0.6; by 1700 it is plain white.
		expect(
			[0, 60, 200, 833, 933, 1700].map((ms) => fx.actorTint(actor, start + ms)?.map((c) => Math.round(c * 10) / 10)),
		).toEqual([[1.9, 1.9, 1.9], undefined, undefined, [1, 0.6, 0.6], [1, 0.2, 0.2], [1, 1, 1]]);
	});

	test("speaks only for the own character, online, once the skill is confirmed", () => {
		const send = vi.fn();
		const game = { serverOnline: true, charAccountId: 7, prepareChatMessage: (text: string) => text };
		vi.stubGlobal("HV_GameNetwork", { send });
		vi.stubGlobal("GameplayTest", game);
		// The delay and the two duplicates matter: both lines go out at once, without any `pass`,
		// which is why two calls are expected.
		const id = rows({ type: "CHATQUOTE", kind: "scream", delayStart: 500, duplicate: 2 });
		const say = (serverId: number, confirmed: boolean): void =>
			void fx.reference(scene, id, HERE, { actor: somebody(0, 0, { serverId }), confirmed });
		// Somebody else's skill, one not confirmed, and one while offline: each fails a single
		// condition.
		say(8, true);
		say(7, false);
		game.serverOnline = false;
		say(7, true);
		expect(send).not.toHaveBeenCalled();
		game.serverOnline = true;
		say(7, true);
		expect(send.mock.calls).toHaveLength(2);
		expect(send.mock.calls[0]![0]).toMatchObject({ type: "chat", text: expect.any(String) });
	});
});

describe("a skill", () => {
	// Replaces the whole table, so 900 is the only skill; `restoreAllMocks` brings back the real
	// one.
	const withSkill = (row: object): void => {
		vi.spyOn(effectRecipes, "skills", "get").mockReturnValue({ 900: row });
	};

	test("shows each phase on the side that its field names", () => {
		const [target, source] = [somebody(1, 0), somebody(5, 0)];
		rows(quad());
		withSkill({
			beginCastEffectId: "tried",
			effectId: ["tried", "unknown"],
			effectIdOnCaster: "tried",
			hitEffectId: "tried",
		});
		const shown = (phase: string, options = {}): number[] => {
			fx.clear(scene);
			fx.phase(scene, 900, phase, target, source, null, options);
			pass(0);
			return places().map(([x]) => x!);
		};
		// The x of a picture tells its side: 1 is the target, 5 the caster. The id `unknown` adds
		// nothing, and `skipTarget` leaves only the caster's picture.
		expect([shown("begin"), shown("success"), shown("hit"), shown("main", { skipTarget: true })]).toEqual([
			[5],
			[1, 5],
			[1],
			[5],
		]);
		expect(fx.phase(scene, "toString", "begin", target, source)).toBe(false);
	});

	test("is cast under an aura, with a ring under whom or what it is aimed at", () => {
		const caster = somebody(0, 0, { skillLevel: 9 });
		const target = somebody(4, 0);
		const rings = (...args: [EffectActor | null, typeof HERE | null, number]): number => {
			fx.clear(scene);
			fx.cast(scene, caster, args[0], args[1], 900, 3, args[2]);
			pass(10);
			return seen().filter(({ name }) => name === "hvTargetRing").length;
		};
		withSkill({ hideCastAura: true });
		// With the aura hidden, a ring on the ground still shows but one under a person doesn't;
		// with 0 as the last argument there is none.
		expect([rings(target, null, 500), rings(null, HERE, 500), rings(null, HERE, 0)]).toEqual([0, 1, 0]);
		withSkill({});
		expect([rings(target, null, 500), rings(target, HERE, 500)]).toEqual([1, 1]);
		const [aim] = seen().filter(({ name }) => name === "hvTargetRing");
		// Reaches from the middle to one corner, which is enough because only the ratio of two
		// moments is compared: the ring closes in to a fifth.
		const width = (): number => {
			const { corners } = aim!;
			return Math.hypot(corners[0]!, corners[2]!);
		};
		const early = width();
		pass(300);
		expect(early / width()).toBeCloseTo(5);
		target.mesh.dispose();
		pass(310);
		expect(seen()).not.toContain(aim);
	});
});

test("spheres of spirit circle their owner, at most five", () => {
	const owner = somebody(1, 1);
	const spheres = fx.orbit(scene, "spirits", owner, 0, 7)!;
	pass(0);
	expect([
		spheres.meshes.length,
		seen()[0]!
			.position.asArray()
			.map((v) => Math.round(v * 10) / 10),
	]).toEqual([5, [1.7, 1.5, 1]]);
	owner.mesh.dispose();
	pass(1);
	expect(running()).toEqual([]);
});

test("a falcon stays with its owner, swoops past a target and comes back", () => {
	const owner = somebody(0, 0);
	const bird = fx.falcon(scene, owner)!;
	expect(fx.falcon(scene, owner)).toBe(bird);
	fx.falconSkill(scene, 28, owner, somebody(10, 0));
	expect(bird.flight).toBeUndefined();
	fx.falconSkill(scene, 129, owner, somebody(10, 0));
	expect(bird.flight!.duration).toBe(420);
	// The flight goes to 12, two past the target at 10, so half of 420 ms brings it to 6. Then it
	// turns back and is at 11 after 100 ms more.
	pass(210);
	expect([bird.point.x, bird.direction, bird.action]).toEqual([6, 6, 14]);
	pass(420);
	expect(bird.point.x).toBe(12);
	pass(520);
	expect(bird.point.x).toBe(11);
	for (let ms = 600; ms < 3000; ms += 100) pass(ms);
	expect(Math.abs(bird.point.x)).toBeLessThan(2);
	expect(bird.action).toBeLessThan(8);
	owner.mesh.dispose();
	pass(3100);
	expect([bird.disposed, running()]).toEqual([true, []]);
});

test("after a minute's quiet nothing of all effects is left but the pictures that anybody may use", () => {
	fx.texture(scene, "ring_yellow.png");
	const kept = scene.textures.length;
	for (const id of Object.keys(shipped)) fx.reference(scene, id, HERE, { silent: true, actor: somebody() });
	pass(100);
	fx.clear(scene);
	// The bodies are the test's own and would spoil the count. The list is copied because
	// disposing takes meshes out of it.
	for (const mesh of [...scene.meshes]) if (mesh.name === "somebody") mesh.dispose();
	// Twelve updates, from 1 second to 56, give the stage time to let go of what is unused.
	for (let seconds = 1; seconds <= 60; seconds += 5) pass(seconds * 1000);
	expect([scene.meshes.length, scene.materials.length, scene.textures.length]).toEqual([0, 0, kept]);
});
