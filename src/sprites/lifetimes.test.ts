// How long sheets, looks and actors' sprites live, and what becomes of work that comes back too late.

import { NullEngine } from "@babylonjs/core/Engines/nullEngine";
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { FreeCamera, Mesh, Scene, StandardMaterial, Vector3 } from "../engine/core";
import { publish } from "../shell/globals";
import type { ActActor, PeerActor, PeerWorld } from "./actor";
import { packFrames, SHARED } from "./actor-files";
import { ActorRenderer } from "./actor-renderer";
import { shareOut } from "./frame-share";
import { otherPlayers } from "./other-players";
import { SpriteParser, spriteParser } from "./sprite-parser";
import { actFile, PALETTE, type Shown, sprFile } from "./written-sprites.fixture";

/**
 * Built anew for each test by beforeEach, so that no test sees a texture, a cached sheet or a read
 * path left over from the one before.
 */
let engine: NullEngine;
let scene: Scene;
let sprites: SpriteParser;
let read: string[];
/** Files that can't be read. */
let missing: RegExp;

const image = (width: number, height: number) => ({ width, height, pixels: new Array(width * height).fill(5) });
/**
 * Two frames of different widths, so sprite indexes 0 and 1 exist and any higher one is out of
 * range; the pet accessory test relies on that.
 */
const BODY = sprFile([image(20, 40), image(22, 40)]);
/**
 * Every action shows frame 0 and then frame 1. With 104 of them the eight directions from base 88,
 * the highest that these tests expect, end at 95 and still lie within the file.
 */
const ACTIONS = actFile(Array.from({ length: 104 }, () => [{ spr: 0 }, { spr: 1 }]));

beforeEach(() => {
	for (const method of ["log", "warn", "error"] as const) vi.spyOn(console, method).mockImplementation(() => {});
	engine = new NullEngine();
	scene = new Scene(engine);
	new FreeCamera("camera", Vector3.Zero(), scene);
	read = [];
	// Matches no path that is asked for, so every file can be read until a test sets another
	// pattern.
	missing = /^$/;
	// The one that everybody asks, as it was before anybody did.
	sprites = Object.assign(spriteParser, new SpriteParser());
	// Set on the shared spriteParser itself, because other-players.ts loads through that same
	// object and must get these files as well.
	sprites.loadFile = async (path) => {
		read.push(path.replace("app:///assets/hv/", ""));
		if (missing.test(path)) throw new Error(`${path} is missing`);
		// Whatever is neither actions nor a palette gets the sprite file, sounds included; the
		// tests look only at whether a sound was asked for.
		const file = path.endsWith(".act") ? ACTIONS : path.endsWith(".pal") ? PALETTE : BODY;
		return file.buffer as ArrayBuffer;
	};
	// A fresh renderer starts with generation 0 and no assets, which is why a single release can
	// be expected to bring it to generation 1.
	publish("HVMonsterRenderer", new ActorRenderer());
});
afterEach(() => {
	engine.dispose();
	globalThis.HV_EQUIPMENT_DATA = undefined;
	// Gives back the console, and performance.now where a test put a false clock in its place.
	vi.restoreAllMocks();
});

/**
 * A Babylon texture lets go of its internal texture when it is disposed, so null here means that
 * the sheet is gone.
 */
const alive = (texture: { getInternalTexture(): unknown }): boolean => texture.getInternalTexture() !== null;

describe("looks", () => {
	test("a host without the steady clock sees figures, too", async () => {
		vi.stubGlobal("performance", undefined);
		try {
			expect(alive(await sprites.createIdleTexture(scene, "f"))).toBe(true);
		} finally {
			// restoreAllMocks does not bring back stubbed globals, and the tests that follow need
			// performance again.
			vi.unstubAllGlobals();
		}
	});

	test("each file is read once for everyone who asks, whatever their colours, and again after a failure", async () => {
		missing = /pal_hair/;
		// Shows how odd values are settled: sexLetter doesn't know the lower-case "female" and
		// gives m, hair style 0 falls back to 1, and colour 9 is held to 7. That makes
		// pal_hair_m_1_7.pal.
		await expect(sprites.loadAndParseCharacter("female", 0, 9, null)).rejects.toThrow("pal_hair_m_1_7.pal");
		missing = /^$/;
		read = [];
		// Style 12 is held to 8 and a missing colour becomes 0, so the first two ask for one and
		// the same look and get the same object. The third differs only in its hair palette, which
		// adds one file to the five.
		const both = await Promise.all([
			sprites.loadAndParseCharacter("Female", 12, undefined, "Knight"),
			sprites.loadAndParseCharacter("f", 8, 0, "Knight"),
			sprites.loadAndParseCharacter("f", 8, 1, "Knight"),
		]);
		expect(both[0]).toBe(both[1]);
		const files = [
			"hair_f_8.act",
			"hair_f_8.spr",
			"knight_f.act",
			"knight_f.spr",
			"pal_hair_f_8_0.pal",
			"pal_hair_f_8_1.pal",
		];
		// The files are asked for side by side, so they are compared sorted, not in the order of
		// reading.
		expect(read.sort()).toEqual(files.map((name) => `raw/${name}`));
	});

	test("a dyed rider has a body and a palette of its own; an unknown dye leaves it its colours", async () => {
		globalThis.HV_EQUIPMENT_DATA = {
			bodySources: { "13/m": { spr: "a.spr", act: "a.act" } },
			clothPalettes: { "13/m/2": "b.pal" },
		} as never;
		const rider = (clothColor: number) => ({ classId: 4036, name: "Baby Knight", clothColor });
		// The job's source is 13/m, which has a body of its own, and dye 2 is looked up under
		// 13/m/2. Dye 3 further down has no such entry: the look still loads, but is marked
		// paletteMissing.
		const known = await sprites.loadAndParseCharacter("m", 1, 0, rider(2));
		expect([known.key, known.paletteMissing]).toEqual(["knight_riding13_baby4036_d2_m_h1_c0", false]);
		expect(read).toEqual(expect.arrayContaining(["equipment/a.spr", "equipment/a.act", "equipment/b.pal"]));
		expect((await sprites.loadAndParseCharacter("m", 1, 0, rider(3))).paletteMissing).toBe(true);
	});

	test("sheets stay while someone wears or shows them, and their pixels while a view does", async () => {
		const look = ["m", 1, 0, "Knight"] as const;
		// Two holds on one look, as when two people in sight wear the same. The sheet has to
		// outlive the first release and go with the second.
		const first = sprites.acquirePeerBuild(...look);
		const second = sprites.acquirePeerBuild(...look);
		const [sheet, same] = await Promise.all([
			sprites.loadCharacterTexture("walk", scene, ...look),
			sprites.loadCharacterTexture("walk", scene, ...look),
		]);
		expect(same === sheet).toBe(true);
		const view = sprites.createCharacterTextureView(sheet, scene);
		// Kept here because the sheet no longer gives it once it is disposed, while the last lines
		// still have to ask whether these very pixels were freed.
		const pixels = sheet.getInternalTexture()!;
		const freed = vi.spyOn(engine, "_releaseTexture");

		sprites.releasePeerBuild(first);
		// Releasing the same hold twice counts once. Were it counted again, it would take away the
		// hold of the second wearer and the cache would already be empty here.
		sprites.releasePeerBuild(first);
		expect([sprites.cache.size, alive(sheet)]).toEqual([1, true]);
		sprites.releasePeerBuild(second);
		// The caches let go of the sheet with its last wearer, but the view shares its internal
		// texture, so the pixels are freed only when the view is disposed.
		expect([sprites.cache.size, sprites.parsedDataCache.size, alive(sheet)]).toEqual([0, 0, false]);
		expect(() => sprites.createCharacterTextureView(sheet, scene)).toThrow("Character atlas is unavailable");
		expect(freed).not.toHaveBeenCalledWith(pixels);
		view.dispose();
		expect(freed).toHaveBeenCalledWith(pixels);
	});

	test("the player's old sheets stay until they are no longer shown", async () => {
		sprites.retainCharacterTextures("m", 1, 0, "Knight", []);
		const old = await sprites.loadCharacterTexture("walk", scene, "m", 1, 0, "Knight");
		// The player now wears colour 3 while the old sheet is still on screen. Naming it as shown
		// keeps it alive until the next call, which no longer lists it; null entries are allowed.
		sprites.retainCharacterTextures("m", 1, 3, "Knight", [old, null]);
		const next = await sprites.loadCharacterTexture("walk", scene, "m", 1, 3, "Knight");
		expect([alive(old), alive(next)]).toEqual([true, true]);
		sprites.retainCharacterTextures("m", 1, 3, "Knight", [next]);
		expect([alive(old), alive(next), sprites.cache.size]).toEqual([false, true, 1]);
		// Nobody wears this one by the time it is drawn.
		expect(alive(await sprites.loadCharacterTexture("walk", scene, "f", 1, 0, "Mage"))).toBe(false);
		await expect(sprites.loadCharacterTexture("fly", scene, "m")).rejects.toThrow("Unknown character action");
	});
});

const plane = (id: string): { id: string; mesh: Mesh; material: StandardMaterial } => {
	const mesh = new Mesh(id, scene);
	return { id, mesh, material: new StandardMaterial(id, scene) };
};

describe("other players", () => {
	// Without a HUD attach makes no anchors, bubble or cast bar, so these tests are about the body
	// alone. Session and generation are what current compares with the values noted at attach.
	const world = (): PeerWorld => ({ scene, hudAdt: null, monsters: [], _characterSession: 1, serverGeneration: 1 });
	const join = (game: PeerWorld, record: object): PeerActor => {
		const actor: PeerActor = plane("mob_server_1");
		// The actor has to be in the list before attach, because attach ends by asking for a
		// sheet, and load does nothing for an actor that current doesn't find among the monsters.
		(game.monsters as unknown[]).push(actor);
		otherPlayers.attach(actor, record, game);
		return actor;
	};
	const settle = () => vi.waitFor(() => expect(sprites.characterTexturePending.size).toBe(0));

	test("a missing sheet is asked for again after five seconds", async () => {
		// A failure at 1000 sets the next try to 1000 + 5000 = 6000, so 5999 is still too early
		// and 6000 is not. load takes the time from clock() and not from the argument of update,
		// hence both are moved together.
		const clock = vi.spyOn(performance, "now").mockReturnValue(1000);
		missing = /knight/;
		const actor = join(world(), { class: 7, sex: 1 });
		await vi.waitFor(() => expect(actor.peerRetryAfter?.idle).toBeDefined());
		missing = /^$/;
		clock.mockReturnValue(5999);
		otherPlayers.update(actor, 16, 5999, false);
		expect([actor.peerLoads!.idle, actor.mesh.isVisible]).toEqual([undefined, false]);
		clock.mockReturnValue(6000);
		otherPlayers.update(actor, 16, 6000, false);
		await vi.waitFor(() => expect(actor.mesh.isVisible).toBe(true));
	});

	test("the walk stands in until a pose is drawn; stone and ice hold every pose but death", async () => {
		const game = world();
		const actor = join(game, { class: 7, sex: 1, state: 2, dir: 3 });
		// Once the sit sheet has arrived, load calls update, which then asks for the walk that the
		// later steps show.
		await vi.waitFor(() => expect(actor.peerViews!.sit).toBeDefined());
		// Direction 3 of eight is at (8 - 1 - 3) / 8 = 4/8.
		expect([actor.peerState, actor.peerViews!.sit!.vOffset]).toEqual(["sit", 4 / 8]);
		actor.peerSitting = false;
		actor.bodyState = 1;
		otherPlayers.update(actor, 0, performance.now(), true);
		// The first update changes the pose and sets peerTime to 0, the second brings it to 150.
		// Held by its body state, the figure stays at column 0 all the same.
		otherPlayers.update(actor, 150, performance.now(), true);
		expect([actor.peerState, actor.peerViews!.walk!.uOffset]).toEqual(["walk", 0]);
		actor.bodyState = 0;
		// With a dt of 0 the pose still has the 150 ms counted while it was held, so the figure
		// goes straight to column 1.
		otherPlayers.update(actor, 0, performance.now(), true);
		expect(actor.peerViews!.walk!.uOffset).toBe(1 / 8);
	});

	test("only a change of looks draws the body anew, and what was asked for the old one is dropped", async () => {
		const game = world();
		const actor = join(game, { class: 7, sex: 1, hair: 2, hairColor: 1 });
		const old = actor.peerBuild!;
		// A shield is no part of the look's suffix, so nothing is drawn anew. The hair colour in
		// the next line is, and the hair style that its record leaves out stays at 2.
		expect(otherPlayers.appearance(actor, { class: 7, shield: 2101 })).toBe(false);
		expect(otherPlayers.appearance(actor, { class: 7, hairColor: 2 })).toBe(true);
		expect([old.released, actor.peerBuild!.suffix]).toEqual([true, "_knight_m_h2_c2"]);
		await settle();
		// An empty cache would pass the check on its keys without proving anything, so the new
		// walk must be there first.
		await vi.waitFor(() => expect(actor.peerViews!.walk).toBeDefined());
		expect([...sprites.cache.keys()].every((key) => key.endsWith("_c2"))).toBe(true);

		// Another server generation makes the actor stale, and a stale actor takes no new look,
		// however different the record.
		game.serverGeneration = 2;
		expect([otherPlayers.current(actor), otherPlayers.appearance(actor, { hairColor: 5 })]).toEqual([false, false]);
		otherPlayers.dispose(actor);
		// A second dispose must not release the hold again or fail on marks that are already gone.
		otherPlayers.dispose(actor);
		expect([sprites.peerBuilds.size, sprites.cache.size]).toEqual([0, 0]);
	});

	test("whoever has left is no longer drawn", async () => {
		const drawn = vi.spyOn(engine, "createRawTexture");
		// Leaves in the same turn as it joins, while its first sheet is still on its way.
		otherPlayers.dispose(join(world(), { class: 7, sex: 1 }));
		await settle();
		expect(drawn).not.toHaveBeenCalled();
	});

	test("a new weapon brings a new swing at once", async () => {
		// For class 3 the first list is for women and the second for men: type 11 gives 2 and base
		// 88 there, 1 and base 80 here. Type 2 is in neither and ends up at base 40.
		globalThis.HV_EQUIPMENT_DATA = {
			weaponTypesByView: { 2: 2, 11: 11 },
			weaponActions: { 3: [{ 11: 2 }, { 11: 1 }] },
			bodySources: {},
			clothPalettes: {},
		} as never;
		const actor = join(world(), { class: 3, sex: 0 });
		otherPlayers.weapon(actor, 11);
		// Overtakes the request for type 11 made just before. When that sheet arrives, the weapon
		// type no longer agrees and it is dropped.
		otherPlayers.weapon(actor, 2);
		await vi.waitFor(() => expect(actor.peerViews!.attack?.hvActionBase).toBe(40));
		otherPlayers.weapon(actor, 11);
		await vi.waitFor(() => expect(actor.peerViews!.attack?.hvActionBase).toBe(88));
		expect(sprites.weaponActionBase("Archer", "m", 11)).toBe(80);
	});

	// Directions are eighths of a turn, beginning with 0 towards negative z. The last row is only
	// 0.002 away, less than the 0.01 that face asks for, so the direction 5 set beforehand stays.
	test.each([
		[0, -1, 0],
		[-1, 0, 2],
		[0, 1, 4],
		[1, -1, 7],
		[0.001, 0.001, 5],
	])("looking towards (%d, %d) is direction %i", (x, z, direction) => {
		const actor: PeerActor = { ...plane("mob_1"), peerDirection: 5 };
		otherPlayers.face(actor, { x, z });
		expect(actor.peerDirection).toBe(direction);
	});
});

describe("monsters", () => {
	// The pixel data is left empty, as packing is checked here by sizes and places alone.
	const frames = (...sizes: [number, number][]) => ({
		actions: [] as never,
		frames: [],
		indexedCount: sizes.length,
		pixels: sizes.map(([width, height]) => ({ width, height, data: new Uint8Array() })),
	});

	test("frames are packed in rows, the tallest first", () => {
		// The frame 50 high goes first at 1, 1. The next ones begin 40 + 2 further on, at 43 and
		// 85, and the two of equal height keep their order.
		const { pieces, height } = packFrames([frames([40, 30], [40, 30], [40, 50])], SHARED);
		expect(pieces.map(({ index, x, y }) => [index, x, y])).toEqual([
			[2, 1, 1],
			[0, 43, 1],
			[1, 85, 1],
		]);
		expect([height, packFrames([frames()], SHARED).height]).toEqual([64, 2]);
		expect(() => packFrames([frames([1023, 1])], SHARED)).toThrow("SPR frame exceeds GPU atlas size");
		// Two frames 900 wide end up one below the other, and 1500 + 600 is already more than
		// 2048.
		expect(() => packFrames([frames([900, 1500], [900, 600])], SHARED)).toThrow("exceeds 2048px");
	});

	/** The files of one sprite type; the rest stays as it is. */
	function give(type: string, actions: Shown[][], sounds: string[] = [], ticks = 4): void {
		// The former reader is kept and asked for everything else, so several calls of give add up
		// within one test.
		const others = sprites.loadFile;
		sprites.loadFile = (path) =>
			path.endsWith(`${type}.act`)
				? Promise.resolve(actFile(actions, sounds, ticks).buffer as ArrayBuffer)
				: others.call(sprites, path);
	}
	const appear = async (type: string): Promise<ActActor> => {
		const mob: ActActor = plane("mob_1");
		const renderer = globalThis.HVMonsterRenderer;
		renderer.attach(mob, (await renderer.prepareActor(type, scene))!);
		return mob;
	};

	test("one drawing serves all of a kind, so its turn comes before that of a player", async () => {
		engine.runRenderLoop(() => {});
		let now = 0;
		vi.spyOn(performance, "now").mockImplementation(() => now);
		const drawn: string[] = [];
		function* draw(who: string): Generator<void, void> {
			for (let step = 0; step < 2; step++) {
				drawn.push(who);
				now += 100;
				yield;
			}
		}
		const all = Promise.all([shareOut(draw("player")), shareOut(draw("creature"), "kinds")]);
		// One end of frame for each of the four steps, two for the player and two for the
		// creature.
		for (let frame = 0; frame < 4; frame++) engine.onEndFrameObservable.notifyObservers(engine);
		await all;
		// The player queued first, yet the creature with its higher turn has to be finished before
		// the player's last step.
		expect(drawn.at(-1)).toBe("player");
	});

	test("a release makes everything on its way come to nothing", async () => {
		const renderer = globalThis.HVMonsterRenderer;
		// Both are under way when release is called, so they belong to the generation before and
		// come back as null instead of filling the new one.
		const late = [renderer.prepareAtlas(["poring", "poring"], scene), renderer.prepareActor("actor_wolf", scene)];
		renderer.release();
		expect(await Promise.all(late)).toEqual([null, null]);
		expect([renderer.generation, renderer.atlas, Object.keys(renderer.assets)]).toEqual([1, null, []]);
		const assets = (await renderer.prepareAtlas(["poring", "fabre", "poring"], scene))!;
		expect(Object.keys(assets).sort()).toEqual(["fabre", "poring"]);
		// While a shared atlas exists, a later call gets the same assets back, even for a type
		// that is not among them.
		expect(await renderer.prepareAtlas(["lunatic"], scene)).toBe(assets);
		expect(assets.lunatic).toBeUndefined();
	});

	test("a sprite that can't be read stays so until the next generation; a silent one is drawn", async () => {
		const renderer = globalThis.HVMonsterRenderer;
		missing = /wolf|\.wav/;
		await expect(renderer.prepareActor("actor_wolf", scene)).rejects.toThrow("missing");
		// Of the three names only flap.wav leads to a read of a .wav file. That read fails, and
		// the bat is prepared nonetheless.
		give("actor_bat", [[{ spr: 0 }]], ["flap.wav", "..\\gone.wav", "atk"]);
		const bat = await renderer.prepareActor("actor_bat", scene);
		expect(bat!.uvFrames).toHaveLength(2);
		expect(read.filter((path) => path.endsWith(".wav"))).toEqual(["app:///assets/audio/monsters/flap.wav"]);
		// The wolf's files could be read from here on, but its failure is remembered until release
		// begins a new generation.
		missing = /^$/;
		await expect(renderer.prepareActor("actor_wolf", scene)).rejects.toThrow("missing");
		renderer.release();
		expect(await renderer.prepareActor("actor_wolf", scene)).not.toBeNull();
	});

	test("a blow lands once, at its frame, and steps are heard near by", async () => {
		const step = (sound: number): Shown => ({ spr: 0, sound });
		// Five motions of 100 ms each. The one with the sound atk is the fourth, so it begins at
		// 300 ms, and that is when the blow lands.
		const attack = [step(-1), step(-1), step(-1), step(0), step(-1)];
		give(
			"poring",
			[...Array.from({ length: 8 }, () => [step(1), step(-1)]), ...Array(8).fill([step(1)]), ...Array(8).fill(attack)],
			["atk", "hop_step.wav"],
		);
		const played = vi.fn();
		globalThis.HV_AudioManager = { playSFX: played, registerVoicePool() {}, unloadVoicePool() {} } as never;
		const mob = await appear("poring");
		const hit = vi.fn();
		const renderer = globalThis.HVMonsterRenderer;
		mob.attackHitDealt = false;
		// The times add up to 0, 299, 300 and 800: the blow falls with the third call, and going
		// on past the end of the attack doesn't deal it again.
		for (const dt of [0, 299, 1, 500]) renderer.update(mob, dt, "attack", hit);
		expect(hit).toHaveBeenCalledTimes(1);
		expect(renderer.duration(mob, "attack")).toBe(500);

		played.mockClear();
		mob.soundDist = 16.5;
		renderer.update(mob, 0, "idle");
		mob.soundDist = 3;
		mob.soundVolume = 0.5;
		// Standing has two motions, so 200 ms is one whole round and comes back to the motion with
		// the step. The pause of 10,000 ms holds fifty rounds, yet three calls are expected in
		// all.
		renderer.update(mob, 200, "idle");
		// A long pause is one round of steps, not all of them.
		renderer.update(mob, 10_000, "idle");
		expect(played.mock.calls).toEqual(Array(3).fill(["mob_hop_step.wav", 0.1, 240]));
		globalThis.HV_AudioManager = undefined;
	});

	test("walking turns with the way, and held in place it goes on looking there", async () => {
		const mob = await appear("poring");
		const renderer = globalThis.HVMonsterRenderer;
		// Half a unit towards positive x is direction 6. No state is given to the update that
		// follows, so the walk is told from the change of place.
		mob.mesh.position.x += 0.5;
		renderer.update(mob, 16);
		expect([mob.actKey, mob.actDirection]).toEqual(["walk:6", 6]);
		// The mesh hasn't moved since the last update, so there is no way to turn to and direction
		// 6 has to stay.
		renderer.update(mob, 16, "walk");
		expect(mob.actDirection).toBe(6);
	});

	test("whoever is frozen as they stand takes on the colour of ice, and loses it again", async () => {
		const mob = await appear("poring");
		const glow = (): number => mob.actLayers![0]!.material.emissiveColor.b;
		for (const [timesTinted, blue] of [
			[undefined, 0.3],
			[1, 0.8],
			[2, 0],
		]) {
			// Count and colour change together while the pose stays idle, so the layers must
			// follow the tint without any change of pose.
			mob.timesTinted = timesTinted!;
			mob.material.emissiveColor.b = blue!;
			globalThis.HVMonsterRenderer.update(mob, 0, "idle");
			expect(glow()).toBe(blue);
		}
	});

	test("an accessory must fit the pet, and only the last one asked for is worn", async () => {
		globalThis.HV_PET_ACCESSORY_ACTS = { 10001: "hat.act", 10002: "wide.act" };
		give("hat", [[{ spr: 1 }]]);
		// The body has only frames 0 and 1, so an accessory that shows frame 9 can't belong to it.
		give("wide", [[{ spr: 9 }]]);
		const renderer = globalThis.HVMonsterRenderer;
		const pet = await appear("poring");
		const base = pet.actAsset;
		// Still on its way when view 0 takes the accessory off again, so it resolves to false and
		// leaves the body's own asset in place. Asking twice for the same view meanwhile gives the
		// same promise.
		const early = renderer.setPetAccessory(pet, 10001);
		expect(renderer.setPetAccessory(pet, 10001)).toBe(early);
		expect(await renderer.setPetAccessory(pet, 0)).toBe(true);
		expect([await early, pet.actAsset]).toEqual([false, base]);
		expect(await renderer.setPetAccessory(pet, 10001)).toBe(true);
		expect(pet.actAsset!.actions).toHaveLength(1);
		await expect(renderer.setPetAccessory(pet, 10002)).rejects.toThrow("does not match its body SPR (view 10002).");
		expect(await renderer.setPetAccessory(pet, 10021)).toBe(false);
	});
});
