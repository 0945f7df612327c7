/*
 * Holds drawn figures, sounds and tables to one another. Some tests only compare tables and names,
 * while the two about a creature's files draw it, pack it into sprite and action bytes, and read
 * those back with the parsers. No state is shared, so each test builds what it needs.
 */
import { expect, test } from "vitest";
import { breedNamed } from "../../practice/rules/creatures";
import { parseACT } from "../../src/sprites/actions";
import { parseSPR } from "../../src/sprites/images";
import { WEARERS } from "../items/companions";
import { WARDROBE } from "./creatures/finery";
import { CREATURES } from "./creatures/index";
import { actorEntry, creatureEntry } from "./files/catalogue";
import { drawCreature } from "./files/figures";
import { bodyActions, playerActions } from "./people/actions";
import { OUTFITS } from "./people/outfits/index";
import { TOWNSFOLK } from "./people/townsfolk/index";
import { cryFor } from "./sounds/companions";
import { companionSounds, soundFiles } from "./sounds/index";
import { actorAssets } from "./tables/actors";
import { companions, HOMUNCULI } from "./tables/companions";
import { equipmentTable } from "./tables/equipment";

// Hair is a sprite of its own laid over the body frame by frame, so a differing frame count would
// leave some frame without its partner. Poses and delays are not compared.
test("every body moves in the frames that hair is drawn for", () => {
	const frames = (actions: typeof hair) => actions.map((action) => [action.group, action.frames.length]);
	const hair = playerActions();
	for (const outfit of OUTFITS) expect(frames(bodyActions(outfit)), outfit.key).toEqual(frames(hair));
});

test("every actor strikes when it attacks, and each sound it names is shipped", () => {
	const shipped = new Set(soundFiles().map(([file]) => file));
	// The client looks for these elsewhere when a homunculus makes them.
	const { soundAliases } = companions();
	for (const { key, actions } of [...CREATURES, ...TOWNSFOLK]) {
		const events = actions.map((action) => [action.group, (action.events ?? []).map(([, name]) => name)] as const);
		expect(new Map(events).get(2), key).toContain("atk");
		const sounds = events.flatMap(([, names]) => names).filter((name) => name !== "atk");
		const isTame = key in HOMUNCULI;
		// The aliased sounds of a homunculus are sought under hv/companions, so a tame creature
		// may not name one of them itself, even if the plain file is shipped.
		const isLost = (name: string) => !shipped.has(`audio/monsters/${name}`) || (isTame && name in soundAliases);
		expect(sounds.filter(isLost)).toEqual([]);
	}
});

test("each sound that a companion names is shipped where the client looks for it", () => {
	const shipped = new Set([...soundFiles(), ...companionSounds()].map(([file]) => file));
	const { soundAliases } = companions();
	const looksFor = (name: string) =>
		name in soundAliases ? `hv/companions/${soundAliases[name]}` : `audio/monsters/${name}`;
	for (const { key, actions } of CREATURES)
		for (const [, name] of actions.flatMap(({ events = [] }) => events)) {
			if (name === "atk") continue;
			// These are the names its homunculi cry instead, in directions 0 and 1. A creature
			// without homunculi yields none, and only its own name is checked.
			const names = Object.keys(HOMUNCULI[key] ?? {}).flatMap((id) => [0, 1].map((d) => cryFor(Number(id))(name, d)));
			for (const one of [name, ...names]) expect(shipped, `${key}: ${one}`).toContain(looksFor(one));
		}
});

test("whatever a pet can wear is drawn on it, in pictures of its own sprite", async () => {
	const drawn = Object.entries(WARDROBE).flatMap(([key, things]) => Object.keys(things).map((view) => [view, key]));
	const known: Record<number, string> = { 1002: "poring", 1007: "fabre", 1063: "lunatic" };
	const meant = [...WEARERS].map(([view, wearer]) => {
		const { class: kind } = breedNamed.get(wearer)!;
		return [String(view), known[kind] ?? actorAssets()[kind]];
	});
	expect(Object.fromEntries(drawn)).toEqual(Object.fromEntries(meant));

	const files = new Map(
		(await creatureEntry(CREATURES.find(({ key }) => key === "fabre")!).files()) as [string, Uint8Array][],
	);
	const bytes = (name: string) => files.get(name)!.slice().buffer as ArrayBuffer;
	const { frames } = parseSPR(bytes("hv/raw/monsters/fabre.spr"));
	// Both action files point into the one fabre.spr, since accessories are placed in the pet's
	// own sprite. Tricks are added before either is written, so both hold them.
	const [bare, dressed] = ["hv/raw/monsters/fabre.act", "hv/companions/pet_accessory_10003.act"].map((name) =>
		parseACT(bytes(name)),
	);
	expect(dressed!.map((action) => action.length)).toEqual(bare!.map((action) => action.length));
	const worn = dressed!.flatMap((action) => action.flatMap(({ layers }) => layers.slice(1)));
	expect(worn.length).toBeGreaterThan(0);
	for (const { spr } of worn) expect(frames[spr]).toBeTruthy();
});

test("the client reads a creature's files as they were drawn, standing on the ground", async () => {
	const grub = CREATURES.find((one) => one.key === "fabre")!;
	const entry = actorEntry(grub.key, grub.actions.slice(0, 3), grub.materials, (m, d) => drawCreature(grub, m, d));
	const files = new Map(await entry.files());
	const bytes = (name: string) => files.get(`hv/raw/monsters/fabre.${name}`)!.slice().buffer;
	const images = parseSPR(bytes("spr"));
	const actions = parseACT(bytes("act"));
	// Three groups in eight directions make 24. Without a tame function no tricks are added.
	expect(actions).toHaveLength(24);
	// Action 16 is group 2 in direction 0, as 2 * 8 + 0 = 16. A frame without an event is written
	// with sound -1, which finds nothing in the list.
	expect(actions[16]!.map((frame) => actions.sounds[frame.sound])).toEqual([
		undefined,
		"grub_attack.wav",
		undefined,
		"atk",
		undefined,
	]);
	for (const action of actions.slice(0, 16)) {
		// The layer's y is the middle of the image and grows downwards from the feet, so a middle
		// of -15 and a height of 30 put the lower edge at 0, on the ground.
		const lowest = action.map(({ layers: [layer] }) => layer!.y + images.frames[layer!.spr]!.height / 2);
		expect(Math.max(...lowest)).toBeLessThanOrEqual(0);
		// Standing and walking are raised together by the deepest frame of both, so one of them
		// may end slightly above the ground.
		expect(Math.max(...lowest)).toBeGreaterThan(-8);
	}
});

test("the equipment table holds a row for all that players can be", () => {
	const table = equipmentTable();
	const rows = (part: object) => Object.keys(part).length;
	expect([rows(table.weaponActions), rows(table.bodySources), rows(table.clothPalettes)]).toEqual([115, 46, 203]);
	// Only the entries listed here are compared; the table may hold more.
	expect(table.weaponActions).toMatchObject({
		0: [
			{ 0: 0, 1: 2, 2: 1, 23: 1 },
			{ 0: 0, 1: 1, 2: 2, 23: 2 },
		],
		1: { 0: 0, 1: 1, 9: 1, 4: 2, 5: 2 },
		12: { 0: 0, 1: 1, 16: 2, 25: 1, 30: 1 },
		20: { 0: 0, 1: 0, 14: 1, 11: 2 },
		4036: { 5: 2 },
	});
	expect(table.weaponTypesByView).toMatchObject({ 30: 30, 38: 1, 98: 8, 102: 10, 1249: 1, 1250: 16, 1648: 10 });
	expect(table.attackCues.find(({ drawn }) => drawn.includes("4030/f"))?.cues).toHaveProperty("87");
});
