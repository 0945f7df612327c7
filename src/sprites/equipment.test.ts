// What is worn: which sprites, which of their frames, and where they lie on the body.

import { NullEngine } from "@babylonjs/core/Engines/nullEngine";
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { FreeCamera, type Mesh, Scene, StandardMaterial, Vector3 } from "../engine/core";
import { CreatePlane } from "../engine/shapes";
import { runClock } from "../shell/clock";
import { parseACT } from "./actions";
import { equipmentSprites, type Wearer } from "./equipment-layers";
import { type Appearance, type EquipmentManifest, wornParts } from "./equipment-parts";
import { equipmentPose } from "./equipment-pose";
import { packEquipment } from "./equipment-sprites";
import { SpriteParser, spriteParser } from "./sprite-parser";
import { actFile, PALETTE, type Shown, sprFile } from "./written-sprites.fixture";

const file = vi.hoisted(() => ({ manifest: "" }));
vi.mock("../engine/files", async (original) => ({
	...(await original<typeof import("../engine/files")>()),
	readText: async () => file.manifest,
}));

const NAKED: Appearance = {
	jobId: 7,
	job: "Knight",
	gender: "m",
	hair: 1,
	hairColor: 0,
	clothColor: 0,
	weapon: 0,
	weaponType: 0,
	shield: 0,
	headTop: 0,
	headMid: 0,
	headBottom: 0,
	cartType: 0,
};

beforeEach(() => {
	globalThis.HV_EQUIPMENT_DATA = { weaponTypesByView: { 1201: 1 }, bodySources: {}, clothPalettes: {} } as never;
});
afterEach(() => {
	globalThis.HV_EQUIPMENT_DATA = undefined;
	runClock();
	vi.restoreAllMocks();
});

describe("the frame that goes with the body's", () => {
	test.each([
		[0, 4, 2, 0],
		[95, 4, 2, 0],
		[96, 4, 2, 1],
		[192, 4, 2, 0],
		[1000, 3, 4, 1],
		[1000, 4.5, 3, 1],
		[1000, 0.5, 2, 0],
		[1000, -1.5, 3, -2],
		[5000, Number.NaN, 3, 0],
		[4294967396, 4, 2, 1],
		[16777247, 4, 2, 1],
		[100, 4, 0, 0],
	])("after %d ms at %d ticks, one of %d: %d", (elapsed, ticks, ratio, step) =>
		expect(equipmentPose.phase(elapsed, ticks, ratio)).toBe(step),
	);

	const run = (length: number) => parseACT(actFile([Array.from({ length }, (_, spr) => ({ spr }))]));
	test.each([
		["a weapon without that frame isn't drawn", 3, 3, undefined, 0, null],
		["a weapon keeps step", 4, 3, undefined, 0, 3],
		["a lively hat has two frames to each of the hair's", 8, 1, 4, 0, 2],
		["and shows the second in time", 8, 1, 4, 96, 3],
		["a hat of another length keeps step", 6, 1, 4, 96, 1],
		["a hat as long as the hair keeps step", 4, 1, 4, 96, 1],
	])("%s", (_, frames, body, hair, clock, frame) => {
		const chosen = equipmentPose.select(run(frames), 0, body, hair === undefined ? undefined : run(hair), clock);
		expect(chosen && [chosen.frame, chosen.animation.layers[0]!.spr]).toEqual(frame === null ? null : [frame, frame]);
	});

	test("hair without the action counts as one frame, and a frame that is missing is the first", () => {
		expect(equipmentPose.select(run(3), 0, 1, [], 0)).toMatchObject({ frame: 3, animation: { layers: [{ spr: 0 }] } });
		expect([equipmentPose.select(run(3), 8, 0), equipmentPose.frame(null, 0, 0)]).toEqual([null, null]);
	});
});

describe("which sprites a look needs", () => {
	const manifest: EquipmentManifest = {
		schema: 1,
		sprites: {},
		headgear: { "m/5": "hat", "m/6": "mask" },
		weapons: { "7/m/2": "sword", "7/m/1201": "knife", "7/m/26": "two swords", "23/m/2": "stick" },
		shields: { "7/m/1": "guard", "7/m/1201": "no shield" },
		carts: { 1: "barrow", super: "wagon", 6: "coach", "6/baby": "pram" },
	};
	test.each([
		["a hat over two places is one", { headTop: 5, headMid: 5, headBottom: 6 }, ["headBottom mask", "headMid hat"]],
		["sword and shield", { weapon: 2, shield: 1 }, ["weapon sword", "shield guard"]],
		["a weapon in the left hand", { weapon: 2, shield: 1201 }, ["weapon sword", "shield knife"]],
		["a pair drawn as one", { weapon: 2, shield: 1201, weaponType: 26 }, ["weapon two swords"]],
		["a pair without a drawing of its own", { weapon: 2, shield: 1, weaponType: 27 }, ["weapon sword", "shield guard"]],
		["a child wears what its parents' job does", { jobId: 4045, weapon: 2 }, ["weapon stick"]],
		["carts", { cartType: 1 }, ["cart barrow"]],
		["the super novice's", { jobId: 23, cartType: 1 }, ["cart wagon"]],
		["a child's", { jobId: 4045, cartType: 6 }, ["cart pram"]],
		["names that are no entries", { headTop: 99, weapon: 77, shield: 88, gender: "constructor" }, []],
	])("%s", (_, look, parts) =>
		expect(wornParts(manifest, { ...NAKED, ...look }).map(({ kind, id }) => `${kind} ${id}`)).toEqual(parts),
	);
});

test("frames are packed in their own order, on further pages when one is full", () => {
	const small = packEquipment([
		{ width: 10, height: 20 },
		{ width: 30, height: 5 },
	]);
	expect([small.width, small.heights]).toEqual([32, [32]]);
	expect(small.frames.map(({ x, y, page }) => [x, y, page])).toEqual([
		[1, 1, 0],
		[1, 23, 0],
	]);
	expect(small.frames[1]!.uv).toEqual([1 / 32, 1 - 28 / 32, 31 / 32, 1 - 23 / 32]);
	const large = packEquipment(new Array(3).fill({ width: 2046, height: 1000 }));
	expect([large.width, large.heights, large.frames[2]!.page]).toEqual([2048, [2048, 1024], 1]);
	expect(() => packEquipment([{ width: 2047, height: 1 }])).toThrow("Equipment sprite exceeds atlas size");
});

describe("over the body", () => {
	let engine: NullEngine;
	let scene: Scene;
	let missing: RegExp;
	let read: string[];
	const shelf = { hat: "a", sword: "b", shield: "c", cart: "d" };
	const actions = (shown: Shown) => actFile(Array.from({ length: 104 }, () => [shown]));

	beforeEach(async () => {
		vi.spyOn(console, "log").mockImplementation(() => {});
		file.manifest = JSON.stringify({
			schema: 1,
			sprites: Object.fromEntries(
				Object.entries(shelf).map(([id, name]) => [id, { spr: `${name}.spr`, act: `${name}.act` }]),
			),
			headgear: { "m/5": "hat" },
			weapons: { "7/m/2": "sword" },
			shields: { "7/m/1": "shield" },
			carts: { 1: "cart" },
		});
		await equipmentSprites.loadData();
		engine = new NullEngine();
		scene = new Scene(engine);
		new FreeCamera("camera", new Vector3(0, 10, -10), scene);
		missing = /^$/;
		read = [];
		const sprites = Object.assign(spriteParser, new SpriteParser());
		const frames = [{ width: 31, height: 20, pixels: new Array(620).fill(3) }];
		sprites.loadFile = async (path) => {
			read.push(path);
			if (missing.test(path)) throw new Error(`${path} is missing`);
			if (path.endsWith(".pal")) return PALETTE.buffer;
			if (path.endsWith(".spr")) return sprFile(frames).buffer;
			return actions({ spr: 0, x: 2, y: -50, joint: path.endsWith("a.act") ? [1, -50] : [4, -60] }).buffer;
		};
	});
	afterEach(() => engine.dispose());

	const wearer = (): Wearer & { mesh: Mesh } => {
		const mesh = CreatePlane("body", { size: 3.2 }, scene);
		mesh.material = new StandardMaterial("body", scene);
		return { mesh };
	};
	const worn = (): string[] =>
		scene.meshes.filter((mesh) => mesh.name.startsWith("hvEquipment") && mesh.isEnabled()).map(({ name }) => name);
	const wear = (who: Wearer, look: Partial<Appearance>, pose = { direction: 0 }) =>
		equipmentSprites.update(who, scene, { ...NAKED, ...look }, pose);
	const dressed = (who: Wearer, look: Partial<Appearance>, names: string[]) =>
		vi.waitFor(() => {
			wear(who, look);
			expect(worn().sort()).toEqual(names);
		});

	test("whoever wears what can't be had is seen without anything, and dressed again later", async () => {
		const errors = vi.spyOn(console, "error").mockImplementation(() => {});
		runClock(() => 1000);
		const who = wearer();
		const look = { headTop: 5, weapon: 2 };
		missing = /b\.spr/;
		wear(who, look);
		await vi.waitFor(() => expect(errors).toHaveBeenCalled());
		await dressed(who, { headTop: 5 }, ["hvEquipment_headTop_0"]);
		missing = /^$/;
		runClock(() => 5999);
		read = [];
		wear(who, look);
		expect([worn(), read]).toEqual([[], []]);
		runClock(() => 6000);
		await dressed(who, look, ["hvEquipment_headTop_0", "hvEquipment_weapon_0"]);
		expect(errors.mock.calls).toEqual([["[HV_EQUIPMENT] app:///assets/hv/equipment/b.spr is missing"]]);
	});

	test("whoever changes something is dressed anew, in sprites that go with the last who wears them", async () => {
		const [one, other] = [wearer(), wearer()];
		const [hat, sword] = ["hvEquipment_headTop_0", "hvEquipment_weapon_0"] as const;
		await dressed(other, { headTop: 5 }, [hat]);
		const texture = (scene.getMaterialByName(`${hat}_material`) as StandardMaterial).diffuseTexture!;
		read = [];
		await dressed(one, { headTop: 5 }, [hat, hat]);
		wear(one, { headTop: 5, weapon: 2 });
		expect(worn()).toEqual([hat]);
		await dressed(one, { headTop: 5, weapon: 2 }, [hat, hat, sword]);
		expect(read.filter((path) => path.includes("/a."))).toEqual([]);
		// Gone before its gear arrives.
		wear(other, { shield: 1, headTop: 5 });
		equipmentSprites.remove(other, scene);
		await vi.waitFor(() => expect(read.some((path) => path.includes("/c.act"))).toBe(true));
		expect(texture.getInternalTexture()).not.toBeNull();
		equipmentSprites.clear(scene);
		await vi.waitFor(() => expect(texture.getInternalTexture()).toBeNull());
		expect(worn()).toEqual([]);
	});

	test("it lies where the body's frame would draw it, with the head, and fades and shrinks with its wearer", async () => {
		const who = wearer();
		(who.mesh.material as StandardMaterial & { _hvBaseTint?: object })._hvBaseTint = { diffuse: [1, 1, 0] };
		(who.mesh.material as StandardMaterial).diffuseColor.set(0.5, 1, 1);
		(who.mesh.material as StandardMaterial).alpha = 0.45;
		await dressed(who, { headTop: 5 }, ["hvEquipment_headTop_0"]);
		const hat = scene.getMeshByName("hvEquipment_headTop_0")!;
		// The head is at (4, -60), the hat's joint at (1, -50): 3 to the right, 10 up; an odd width adds half a pixel.
		expect(hat.position.x).toBeCloseTo((2 + 3 + 0.5) / 40);
		expect(hat.position.y).toBeCloseTo((64 - 104 + 50 + 10) / 40);
		const { diffuseColor, alpha } = hat.material as StandardMaterial;
		expect([diffuseColor.asArray(), alpha]).toEqual([[0.5, 1, 1], 0.45]);
		await vi.waitFor(() => {
			wear(who, { jobId: 4030, headTop: 5 });
			const { position, scaling } = scene.getMeshByName("hvEquipment_headTop_0")!;
			expect(position.y).toBeCloseTo((0.5 + 1.6) * 0.8 - 1.6);
			expect(scaling.x).toBeCloseTo((31 / 40) * 0.8);
		});
	});

	test("a cart is pulled, and comes after whoever leaps away", async () => {
		const who = wearer();
		await dressed(who, { cartType: 1 }, ["hvEquipment_cart_0"]);
		const cart = scene.getMeshByName("hvCartRoot")!.position;
		const pull = (x: number, z: number, direction: number): number[] => {
			who.mesh.position.set(x, 1.6, z);
			wear(who, { cartType: 1 }, { direction });
			return [cart.x, cart.z].map((at) => Number(at.toFixed(3)) + 0);
		};
		expect(pull(0, 0, 0)).toEqual([0, 1]);
		expect(pull(0, -0.0005, 0)).toEqual([0, 1]);
		expect(pull(0, -2, 0)).toEqual([0, -1]);
		expect(pull(50, 50, 2)).toEqual([51, 50]);
	});
});
