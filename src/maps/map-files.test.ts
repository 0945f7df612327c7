/*
 * Checks the parsers of ground, collision, world and model files, and the triangles made from a
 * ground. Most tests write a tiny file with the fixture's field helpers, parse it and compare
 * numbers that can be worked out by hand. The last group spoils files instead: it puts odd bytes
 * into small ones and cuts shipped ones short, and accepts a RangeError as the only way to refuse
 * them.
 */
import { readFileSync } from "node:fs";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { beforeAll, describe, expect, it, vi } from "vitest";
import { HVBinaryReader } from "./binary-reader";
import { parseCollision } from "./collision-file";
import { parseGround } from "./ground-file";
import { terrainGeometry } from "./ground-shape";
import {
	blank,
	collisionFile,
	f32,
	fileOf,
	groundFile,
	i32,
	type ModelNodeFields,
	modelFile,
	placedModel,
	text,
	u8,
	worldFile,
} from "./map-files.fixture";
import { parseModel } from "./model-file";
import { parseWorld } from "./world-file";

beforeAll(() => {
	vi.spyOn(console, "log").mockImplementation(() => {});
});

describe("the reader", () => {
	it("reads a text field whole, up to its first zero byte, one character a byte", () => {
		// The first field is read as "ab" but still uses up its four bytes, else the next text
		// would start at the "c". After seven bytes nothing is left to read.
		const reader = new HVBinaryReader(fileOf(text("ab\0c"), text("\xb0\xa1"), u8(7)));
		expect([reader.readString(4), reader.readString(2), reader.readUByte()]).toEqual(["ab", "\xb0\xa1", 7]);
		expect(() => reader.readUByte()).toThrow(RangeError);
	});

	it("takes nothing but bytes", () => {
		expect(() => new HVBinaryReader("ZQGN" as never)).toThrow("[HV_BinaryReader] Invalid buffer type");
	});
});

describe("the ground file", () => {
	it("gives heights upwards in world units, and skips the lightmaps", () => {
		const ground = parseGround(groundFile(1, 2, [{ heights: [10, -5, 0, 0] }, { up: -1, front: 0 }]));
		// Stored heights point down, five to a world unit: 10 becomes -2 and -5 becomes 1.
		// Negating a stored 0 gives -0, which toEqual tells from 0.
		expect(ground.surfaces[0]).toEqual({ height: [-2, 1, -0, -0], tileUp: 0, tileFront: -1, tileRight: -1 });
		expect(ground.surfaces[1]).toMatchObject({ tileUp: -1, tileFront: 0 });
		expect(ground.textures).toEqual(["soil.bmp"]);
	});

	it("becomes tops and walls, and no wall beyond the last row", () => {
		const cells = [{ front: 0, heights: [0, 0, 5, 5] }, { front: 0 }];
		// Two tops and one wall make three faces of six indices. The second cell's front wall is
		// left out, as no row follows it.
		const { positions, uvs, indices } = terrainGeometry({ ...parseGround(groundFile(1, 2, cells)), atlasColumns: 2 });
		expect(indices).toHaveLength(3 * 6);
		// A top shares four vertices between its triangles, while a wall brings six of its own,
		// here 4 to 9.
		expect([...indices.slice(0, 12)]).toEqual([0, 1, 3, 0, 3, 2, 4, 5, 6, 7, 8, 9]);
		// The wall stands between the cells, from the second's height 0 down to the first's -1.
		expect([...positions.slice(12, 30)].map((value) => value + 0)).toEqual([
			-1, 0, 0, 1, -1, 0, 1, 0, 0, -1, 0, 0, 1, -1, 0, -1, -1, 0,
		]);
		// With two atlas columns, a tile that fills its texture covers only 0 to 0.5 each way.
		expect([...uvs.slice(0, 8)]).toEqual([0, 0, 0.5, 0, 0, 0.5, 0.5, 0.5]);
	});
});

it("refuses a map without cells, and a ground that wants a tile it doesn't bring", () => {
	// The fixture divides 0 by 0 for the height, and the NaN is stored as 0, so the file tells of
	// 0 by 0 cells.
	expect(() => parseCollision(collisionFile(0, []))).toThrow(RangeError);
	expect(() => terrainGeometry(parseGround(groundFile(1, 1, [{ up: 1 }])))).toThrow(RangeError);
});

describe("the world file", () => {
	const header = (major: number, minor: number) => [
		text("ZQSW"),
		u8(major, minor),
		blank(minor > 3 || major > 1 ? 160 : 120),
	];
	const light = f32(1, 1, 1, 0.5, 0.5, 0.5);
	const house = placedModel({ file: "house.rsm", pos: [50, -10, 25], rot: [0, 90, 0], scale: [1, 1, 1] });
	// Leaves out the name and the 12 bytes after it, so the file name follows the first number
	// directly.
	const oldHouse = [...house.slice(0, 1), ...house.slice(3)];

	// Only the values named in a row are compared: what its version stores, in world units, or the
	// default where it stores nothing. In 1.7 the stored wave height 5 becomes 1.
	it.each([
		["1.2", [...header(1, 2), i32(1), oldHouse], { waterLevel: 0, waveHeight: 0.2, animSpeed: 3 }],
		["1.3", [...header(1, 3), f32(10), i32(1), house], { waterLevel: 2, waterType: 0, wavePitch: 50 }],
		[
			"1.7",
			[...header(1, 7), f32(10), i32(4), f32(5, 1, 9), blank(8), light, f32(0.5), blank(16), i32(1), house],
			{ waterType: 4, waveHeight: 1, animSpeed: 3, light: expect.objectContaining({ opacity: 0.5 }) },
		],
		[
			"2.6",
			[...header(2, 6), blank(8), light, f32(1), blank(16), i32(3), i32(3), blank(192), i32(7), house],
			{ waterLevel: 0, animSpeed: 3 },
		],
	])("of version %s gives its water and its models", (_version, fields, water) => {
		const world = parseWorld(fileOf(...fields));
		expect(world).toMatchObject(water);
		expect(world.models).toHaveLength(1);
		// The house is the last thing in the bytes, so a field read at the wrong width before it
		// would spoil these values.
		expect(world.models[0]).toMatchObject({ file: "house.rsm", pos: [10, -2, 5], rot: [0, 90, 0] });
		expect(world.models[0]!.scale[0]).toBeCloseTo(0.2);
	});
});

describe("the model file", () => {
	const triangle = {
		vertices: [
			[0, -30, 0],
			[4, 12, 0],
			[0, 12, 2],
		],
		faces: [[0, 1, 2, 0]],
	};
	const shapeOf = (minor: number, ...nodes: ModelNodeFields[]): number[] =>
		[...parseModel(modelFile(minor, ["wall.bmp"], nodes)).submeshes[0]!.positions].map((value) => Math.round(value));

	it.each([1, 2, 4, 5])("of version 1.%s stands upright on its base, over the middle of its footprint", (minor) => {
		// Heights -30 to 12 point down in the file, so 12 becomes the base at 0 and -30 the top at
		// 42. The footprint, 4 by 2, is centred by taking off 2 and 1.
		expect(shapeOf(minor, triangle)).toEqual([-2, 42, -1, 2, 0, -1, -2, 0, 1]);
	});

	it("moves a node by its parent only when that stands earlier in the file", () => {
		const parent = { name: "base", position: [10, 0, 0], vertices: [], faces: [] };
		const child = { name: "top", parent: "base", ...triangle };
		// This point stays at x 0; without it, centring would cancel the parent's move. Moved by
		// 10, the child reaches from 10 to 14, the middle is 7 and its first corner lands on 3.
		// Unmoved, the middle is 2 and the corner -2.
		const post = { name: "post", vertices: [[0, 12, 0]], faces: [] };
		expect(shapeOf(5, parent, child, post).slice(0, 3)).toEqual([3, 42, -1]);
		expect(shapeOf(5, child, parent, post).slice(0, 3)).toEqual([-2, 42, -1]);
	});

	it("takes the first key's turn before the node's own, and an offset only among several nodes", () => {
		const quarter = Math.SQRT1_2;
		const turned = {
			...triangle,
			angle: 1,
			offset: [100, 0, 0],
			turns: [
				[0, quarter, 0, quarter],
				[0, 0, 0, 1],
			],
		};
		// The footprint of 4 by 2 has become 2 by 4, a plain quarter turn; the node's own angle of
		// 1 would have set it askew.
		expect(shapeOf(5, turned)).toEqual([-1, 42, 2, -1, 0, -2, 1, 0, 2]);
		const post = { vertices: [[0, 12, 0]], faces: [] };
		expect(shapeOf(5, { ...triangle, offset: [10, 0, 0] }, post)[0]).toBe(3);
	});

	it("drops faces whose texture or corners the file has not, and textures without faces", () => {
		const faces = [
			[0, 1, 2, 0],
			[0, 1, 9, 0],
			[0, 1, 2, 5],
			[0, 1, 2, 1],
		];
		// The node's texture 0 means "b.bmp", its texture 1 points to an 8 that the file lacks. So
		// only the first face stays, with its corners in reverse order, and "a.bmp" gets no
		// submesh.
		const model = parseModel(modelFile(5, ["a.bmp", "b.bmp"], [{ ...triangle, textures: [1, 8], faces }]));
		expect(model.submeshes.map(({ textureName, indices }) => [textureName, [...indices]])).toEqual([
			["b.bmp", [0, 2, 1]],
		]);
	});
});

describe("a damaged file", () => {
	const assets = fileURLToPath(new URL("../../assets/hv/", import.meta.url));
	// The copy has a buffer of its own that starts at the file's first byte, which the tests need
	// as they pass on the bare buffer.
	const shipped = (path: string): Uint8Array => new Uint8Array(readFileSync(join(assets, path)));
	const small = (file: ArrayBuffer): Uint8Array => new Uint8Array(file);
	const node = {
		vertices: [
			[0, 0, 0],
			[1, 0, 0],
			[0, 1, 0],
		],
		faces: [[0, 1, 2, 0]],
		turns: [[0, 0, 0, 1]],
	};
	const readers = [
		["ground", parseGround, small(groundFile(3, 3)), "maps/dovezave/dovezave.gnd"],
		["collision", parseCollision, small(collisionFile(3, [0, 1, 0, 1, 0, 1, 0, 1, 0])), "maps/dovezave/dovezave.gat"],
		["world", parseWorld, small(worldFile([{ file: "a.rsm" }, { file: "b.rsm" }])), "maps/dovezave/dovezave.rsw"],
		["model", parseModel, small(modelFile(5, ["a.bmp", "b.bmp"], [node, node])), "map_shared/models/fountain.rsm"],
	] as const;

	it.each(readers)("(%s) is refused or read at once, whatever its bytes", (_kind, parse, file) => {
		let seed = 5;
		// The seed is fixed, so a failing round comes back on the next run. The products stay far
		// below 2 ** 53 and are therefore exact.
		const chance = (limit: number): number => {
			seed = (seed * 48271) % 0x7fffffff;
			return seed % limit;
		};
		let slowest = 0;
		for (let round = 0; round < 3000; round++) {
			// A third of the rounds also cut the copy at a random length, possibly to nothing.
			const damaged = file.slice(0, chance(3) ? file.length : chance(file.length));
			// One to four bytes are overwritten, never the first four: a wrong header raises a
			// plain Error, which the check below would reject. Writes past the end of a short copy
			// have no effect.
			for (let hit = chance(4); hit >= 0; hit--)
				damaged[4 + chance(damaged.length - 4)] = [0, 1, 127, 128, 255, chance(256)][chance(6)]!;
			const timed = (): number => {
				const start = performance.now();
				try {
					parse(damaged.buffer);
				} catch (error) {
					expect(error).toBeInstanceOf(RangeError);
				}
				return performance.now() - start;
			};
			// A busy machine may take its time once; a slow file is slow again.
			let took = timed();
			// Keeps the shortest of up to six runs.
			for (let again = 0; again < 5 && took > 50; again++) took = Math.min(took, timed());
			slowest = Math.max(slowest, took);
		}
		expect(slowest).toBeLessThan(200);
	});

	it.each(readers)("(%s) that ends too early is refused as a whole", (_kind, parse, _small, path) => {
		const file = shipped(path);
		// The whole file must parse first, or the refusals below would prove nothing about the
		// cut.
		expect(() => parse(file.buffer as ArrayBuffer)).not.toThrow();
		// The last part, 1, takes away just the final byte.
		for (const part of [0.1, 0.5, 0.9, 1])
			expect(() => parse(file.slice(0, Math.floor(file.length * part) - 1).buffer as ArrayBuffer)).toThrow(RangeError);
		expect(() => parse(small(fileOf(text("ZZZZ"), blank(400))).buffer as ArrayBuffer)).toThrow("Invalid header: ZZZZ");
	});
});
