// The client in the phone app, whose engine is another than a page's.

import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { PointerEventTypes } from "@babylonjs/core/Events/pointerEvents";
import { expect, onTestFinished, test } from "vitest";
import { moveIn } from "../practice/neighbours/household";
import { newNeeds } from "../practice/rules/companions";
import { breedNamed } from "../practice/rules/creatures";
import { born } from "../practice/rules/homunculi";
import { type Practice, startPractice } from "../practice/start";
import { PASSWORD, register } from "../practice/trial-player.fixture";
import { giveState } from "../practice/world/states";
import { type Phone, startPhone } from "./phone";

/** Lets this many frames be drawn. */
async function draw({ client, until }: Phone, count: number): Promise<void> {
	const last = client.hvScene.getFrameId() + count;
	// The wait itself runs the frames, so nothing is drawn unless somebody waits.
	await until(() => client.hvScene.getFrameId() >= last);
}

/** How many groups of like things a frame draws, and how many buffers it lays out anew: one for each, and one for people. */
async function drawnAtOnce(phone: Phone): Promise<{ groups: number; buffers: number }> {
	// The engine is treated as a plain record, so that two of its methods can be swapped for
	// counting ones.
	const engine = phone.client.hvScene.getEngine() as unknown as Record<string, (...given: unknown[]) => unknown>;
	const { drawElementsType, updateDynamicVertexBuffer } = engine;
	// Shaders are compiled, and files read, beside the first ones.
	await draw(phone, 60);
	let groups = 0;
	let buffers = 0;
	// Both replacements pass the call on with its own receiver and arguments, so the frame is
	// drawn as usual while it is counted.
	engine.drawElementsType = function (...given) {
		// The fourth argument is the number of instances; a draw without any is a single thing and
		// isn't counted.
		if (given[3]) groups++;
		return drawElementsType!.apply(this, given);
	};
	engine.updateDynamicVertexBuffer = function (...given) {
		buffers++;
		return updateDynamicVertexBuffer!.apply(this, given);
	};
	await draw(phone, 1);
	// The originals go back, or a second measurement would wrap the counters of the first.
	Object.assign(engine, { drawElementsType, updateDynamicVertexBuffer });
	return { groups, buffers };
}

test("the world outlives a rest in the background, and a turn", async () => {
	const phone = startPhone();
	const { client, errors, until } = phone;
	// It has its place once it's painted.
	await until(() => client.HV_LoginUI?.adt?.rootContainer.centerX);
	client.HV_LoginUI!.adt!.rootContainer.isVisible = false;
	const game = client.GameplayTest;
	// No server was given to this phone, so the game is started directly, without logging in.
	game.init(client.hvScene, client.hvCamera, "Wanderer");
	await until(() => game.isLoaded);

	const zoom = game.targetZoomFactor;
	// Somebody has joined a mouse to it.
	const wheel = { type: PointerEventTypes.POINTERWHEEL, event: { deltaY: -100, deltaMode: 0 } };
	client.hvScene.onPointerObservable.notifyObservers(wheel as never);
	expect(game.targetZoomFactor).toBeLessThan(zoom);

	const { groups } = await drawnAtOnce(phone);
	// The measurement before this gives the number to expect: after the loss the same groups must
	// be drawn again.
	phone.startAnew();
	const later = await drawnAtOnce(phone);
	expect(later.groups).toBe(groups);
	// With 12 groups at least 13 buffers must be filled, the extra one being that for people.
	expect(later.buffers).toBeGreaterThan(groups);

	phone.turn(720, 1600);
	// The turn only changes what the renderer reports, so the interface has to notice the new size
	// by itself.
	await until(() => game.hudAdt!.getSize().width === 720);
	expect(errors).toEqual([]);
});

/** The server to play on in one test. */
async function serve(): Promise<Practice> {
	const kept = mkdtempSync(join(tmpdir(), "duskmere-phone-"));
	const practice = await startPractice(join(kept, "people.json"));
	// This runs after a failed test too. Vitest calls such hooks in reverse order, so a phone
	// started later is closed before its server.
	onTestFinished(async () => {
		await practice.close();
		rmSync(kept, { recursive: true });
	});
	return practice;
}

function startPhoneOn(practice: Practice): Phone {
	const phone = startPhone(practice);
	onTestFinished(phone.close);
	return phone;
}

test("an account is made, a character comes and goes, and the next one walks through the lone town", async () => {
	const phone = startPhoneOn(await serve());
	const { client, errors, until, tap, typed } = phone;
	// The text is laid ready before the tap, because the tap opens the keyboard, which takes the
	// next text in line. An empty line shows that it was taken.
	const write = async (field: string, text: string): Promise<void> => {
		typed.push(text);
		await tap(field);
		await until(() => !typed.length);
	};
	const make = async (name: string): Promise<void> => {
		await tap("makeButton");
		await write("createNameBox", name);
		await tap("createFemale");
		await tap("createCharacter");
		// The new name appears only when the server's answer has come back and the list shows it.
		await until(() => phone.read("statName") === name);
	};
	await tap("registerButton");
	await write("regUserField", "Melati_Senja");
	await write("regPassField", PASSWORD);
	await write("regEmailField", "melati@contoh.my");
	await tap("applyButton");
	await tap("popupOkButton");
	await write("passField", PASSWORD);
	await tap("connectButton");
	await make("Melati");
	// Turning here means that the deletion and the second creation have to work on the upright
	// screen.
	phone.turn(720, 1600);
	await tap("deleteButton");
	await tap("YES, DELETEButton");
	// No text and a hidden control both count as gone.
	await until(() => !phone.read("statName"));
	await make("Kenanga");

	client.HV_LoginUI!.adt!.rootContainer.isVisible = false;
	const town = client.DovezaveWorld!;
	town.init(client.hvScene, client.hvCamera, client.HV_CharSelectUI!.selected!);
	await until(() => town.warpMeshes.length && town.buildingMeshes.length > 1);
	// A path of a single point is enough: the town clears the walking flag itself on arrival,
	// which ends the wait below.
	town.walkPath = [{ x: 0, y: 0, z: -3 }];
	town.isWalking = true;
	await until(() => !town.isWalking);
	expect(errors).toEqual([]);
});

const ALCHEMIST = 18;
const RAM = 6001;

test("a crowd, every window and every effect are drawn", async () => {
	const practice = await serve();
	const { world } = practice;
	await register(practice, "Seri");
	// The server is new, so the account just registered is its first, with the character in the
	// first slot.
	const character = world.setting.people.accounts[0]!.slots[0]!;
	const companions = {
		pet: { ...newNeeds(Date.now(), 900), creature: breedNamed.get("Poring")!.class, name: "Bulat" },
		homunculus: born(RAM, Date.now()),
		cart: { type: 1, holds: [] },
	};
	// The record is changed before the phone logs in, so the character enters the world with its
	// level, job and companions already in place.
	Object.assign(character, { map: "dovezave", x: 157, y: 190, job: ALCHEMIST, baseLv: 99, ...companions });
	moveIn(world);

	const phone = startPhoneOn(practice);
	const { client, errors, until, tap, typed } = phone;
	const game = client.GameplayTest;
	// Only the password is typed, since the phone's stored settings already hold the user name
	// Seri.
	typed.push(PASSWORD);
	await tap("passField");
	await until(() => client.HV_LoginUI!.loginData.password);
	await tap("connectButton");
	await until(() => phone.read("statName") === character.name);
	await tap("enterButton");
	await until(() => game.isLoaded && game.serverOnline);
	// The player is found by the very record changed above, not by a name that somebody else might
	// bear.
	const seri = [...world.players.values()].find((player) => player.character === character)!;
	for (const status of [10, 12, 9, 41]) giveState(world, seri, status, 180_000, {}, [5]);

	for (const [width, height] of [
		[1600, 720],
		[720, 1600],
	] as const) {
		// Both ways of holding the phone go through the same windows, as each lays them out
		// differently.
		phone.turn(width, height);
		for (const button of ["hudStBtn", "hudSkillBtn", "bagBtn"]) await tap(button);
		for (const { id } of game.HV_ACTIONS_DATA) {
			game.executeAction(id);
			await draw(phone, 2);
			// Checking after each action, with its id as the message, tells which window failed.
			// One check at the end would not.
			expect(errors, id).toEqual([]);
		}
	}
	const { effects } = client.HV_EFFECT_RECIPES!;
	// The effects all start at once on the player's spot, and the 60 frames that follow give them
	// time to be drawn.
	for (const id of Object.keys(effects)) client.HV_SkillEffects!.reference(game.scene, id, game.playerMesh!.position);
	await draw(phone, 60);
	expect(errors).toEqual([]);
});
