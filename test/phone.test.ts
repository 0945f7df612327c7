// The client in the phone app, whose engine is another than a page's.

import { expect, test } from "vitest";
import { type Phone, startPhone } from "./phone";

/** How many groups of like things a frame draws, and how many buffers it lays out anew: one for each, and one for people. */
async function drawnAtOnce({ client, until }: Phone): Promise<{ groups: number; buffers: number }> {
	const engine = client.hvScene.getEngine() as unknown as Record<string, (...given: unknown[]) => unknown>;
	const { drawElementsType, updateDynamicVertexBuffer } = engine;
	const frames = async (count: number): Promise<void> => {
		const last = client.hvScene.getFrameId() + count;
		await until(() => client.hvScene.getFrameId() >= last);
	};
	// Shaders are compiled, and files read, beside the first ones.
	await frames(60);
	let groups = 0;
	let buffers = 0;
	engine.drawElementsType = function (...given) {
		if (given[3]) groups++;
		return drawElementsType!.apply(this, given);
	};
	engine.updateDynamicVertexBuffer = function (...given) {
		buffers++;
		return updateDynamicVertexBuffer!.apply(this, given);
	};
	await frames(1);
	Object.assign(engine, { drawElementsType, updateDynamicVertexBuffer });
	return { groups, buffers };
}

test.runIf(process.env.PLAYED_ON === "mobile")("the world outlives a rest in the background, and a turn", async () => {
	const phone = startPhone();
	const { client, errors, until } = phone;
	// It has its place once it's painted.
	await until(() => client.HV_LoginUI?.adt?.rootContainer.centerX);
	client.HV_LoginUI!.adt!.rootContainer.isVisible = false;
	const game = client.GameplayTest;
	game.init(client.hvScene, client.hvCamera, "Wanderer");
	await until(() => game.isLoaded);

	const { groups } = await drawnAtOnce(phone);
	// As in a room, which takes only a corner of its map.
	game.minimapImg!.sourceWidth = 10;
	phone.startAnew();
	const later = await drawnAtOnce(phone);
	expect(later.groups).toBe(groups);
	expect(later.buffers).toBeGreaterThan(groups);

	phone.turn(720, 1600);
	await until(() => game.hudAdt!.getSize().width === 720);
	expect(errors).toEqual([]);
});
