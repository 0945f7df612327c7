/*
 * Checks how stored model and texture names lead to shipped files, using small tables made here in
 * place of the shipped ones. The tables hold near misses on purpose, so that a lookup falling back
 * too early gives another file. Calls with a third argument cover a map that brings its own list.
 */
import { expect, it } from "vitest";
import { type AssetNames, modelNamed, textureAddress, textureNamed } from "./asset-names";

/**
 * One character per byte, so eight characters stand for the four letters of 프론테라.
 */
const TOWN = "\u00c7\u00c1\u00b7\u00d0\u00c5\u00d7\u00b6\u00f3";
/**
 * The names lead to a .png while the texture set holds the .bmp, so the swap to the twin has to
 * happen.
 */
const assets: AssetNames = {
	names: new Map([
		[`${TOWN}\\weed.bmp`, "프론테라_weed.png"],
		[`${TOWN}_weed.png`, "프론테라_weed.png"],
		[`${TOWN}_\u00b5\u00b5\u00bc\u00ad\u00b0\u00fc.rsm`, "프론테라_도서관.rsm"],
	]),
	textures: new Set(["프론테라_weed.bmp", "weed.bmp", "wall.bmp", "folder_door.png", "gid..(side).bmp"]),
	models: new Set(["프론테라_도서관.rsm", "well.rsm", "프론테라_gate.rsm"]),
};

it.each([
	[`${TOWN}\\weed.bmp`, "프론테라_weed.bmp"],
	[`${TOWN}/weed.tga  `, "프론테라_weed.bmp"],
	["weed.BMP", "weed.bmp"],
	["folder\\wall.bmp", "wall.bmp"],
	["folder\\door.bmp", "folder_door.png"],
	["folder\\gid..(side).tga", "gid..(side).bmp"],
	["folder\\gone", "gone.bmp"],
])("the texture %j is the file %s", (stored, file) => {
	expect(textureNamed(stored, assets)).toBe(file);
});

it("asks only for textures that ship, unless the map lists its own", () => {
	const content = { textures: { "gone.bmp": "own.png" }, assetBase: "app:///maps/" };
	expect(textureAddress("gone.bmp", assets)).toBeUndefined();
	expect(textureAddress("folder\\wall.png", assets)).toBe("app:///assets/hv/textures/wall.bmp");
	expect(textureNamed("gone.bmp", assets, content)).toBe("own.png");
	expect(textureAddress("own.png", assets, content)).toBe("app:///maps/textures/own.png");
});

// A folder is never dropped from a model's name: "folder\well.rsm" becomes "folder_well.rsm",
// which has no separator left to cut at.
it.each([
	[`${TOWN}\\\u00b5\u00b5\u00bc\u00ad\u00b0\u00fc.rsm`, "프론테라_도서관.rsm"],
	[`${TOWN}\\gate.rsm`, "프론테라_gate.rsm"],
	["folder\\well.rsm", undefined],
	["well.rsm ", "well.rsm"],
	["", undefined],
])("the model %j is the file %s", (stored, file) => {
	expect(modelNamed(stored, assets)?.file).toBe(file);
});

it("takes a model from the map's own list alone where there is one", () => {
	const content = { models: { "house.rsm": "a.rsm" }, textures: {}, assetBase: "app:///maps/" };
	expect(modelNamed("house.rsm", assets, content)?.address).toBe("app:///maps/models/a.rsm");
	// "toString" exists on every plain object, so it must not pass for a listed file.
	expect([modelNamed("well.rsm", assets, content), modelNamed("toString", assets, content)]).toEqual([
		undefined,
		undefined,
	]);
	const damaged = { textures: {}, assetBase: "app:///maps/" };
	expect(() => modelNamed("well.rsm", assets, damaged)).toThrow("list of contents is damaged");
});
