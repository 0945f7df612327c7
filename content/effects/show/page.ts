// Runs in the game's own page: somebody and a creature stand still, and time passes only from picture to picture.

import type {} from "./stage";

const game = globalThis.GameplayTest;
const scene = game.scene!;
const engine = scene.getEngine();
const effects = globalThis.HV_SkillEffects!;
engine.stopRenderLoop();
// The stage raised this level to 8 while the game loaded; back at 1, a drawn pixel is a pixel of
// the screen again.
engine.setHardwareScalingLevel(1);
let clock = performance.now();
// Whatever asks for the time now gets this clock, which stands still until film() moves it. So a
// strip does not depend on how long a picture takes to draw.
performance.now = () => clock;
game.hudAdt!.rootContainer.isVisible = false;
const creature = game.monsters[0]!;
for (const { mesh } of game.monsters.slice(1)) mesh.setEnabled(false);
game.updateMonsters = () => {};
const { x, z } = game.playerMesh!.position;
const height = (mx: number, mz: number): number => game.gat!.getAltitude(mx, mz);
// The ground is looked up under the creature itself, as it may slope. The 1.1 added is the
// `offsetY` of `target` below, so that feet() leads back to the ground.
creature.mesh.position.set(x + 3.6, height(x + 3.6, z + 0.6) + 1.1, z + 0.6);
creature.mesh.setEnabled(true);

const draw = (): void => {
	engine.beginFrame();
	scene.render();
	engine.endFrame();
};
// The camera comes to rest.
for (let i = 0; i < 60; i++) game.updateGameplayFrame();
draw();

const caster = { mesh: game.playerMesh, offsetY: 1.6, serverId: 1 };
const target = { mesh: creature.mesh, offsetY: 1.1 };
type Somebody = typeof caster | typeof target;
const feet = ({ mesh, offsetY }: Somebody) => {
	const { x: fx, y, z: fz } = mesh!.position;
	return { x: fx, y: y - offsetY, z: fz };
};
/**
 * Projects a place in the world to pixels. Dividing by the fourth column gives -1 to 1 across the
 * screen, and y is turned over because pixels count downwards: in 1280 by 800, the shares 0.5 and
 * 0.5 become 960 and 200.
 */
const seen = (at: { x: number; y: number; z: number }): [number, number] => {
	const m = scene.getTransformMatrix().m;
	const on = (column: number): number =>
		at.x * m[column]! + at.y * m[4 + column]! + at.z * m[8 + column]! + m[12 + column]!;
	const [wide, high] = [engine.getRenderWidth(), engine.getRenderHeight()];
	return [((on(0) / on(3) + 1) * wide) / 2, ((1 - on(1) / on(3)) * high) / 2];
};

/** When the hits of what flies are seen. */
const WAITS: Record<string, number> = {
	mg_firebolt: 500,
	mg_coldbolt: 500,
	wz_waterball: 500,
	mg_fireball: 250,
	mg_soulstrike: 250,
	wz_jupitel: 250,
	ac_double: 140,
	ac_shower: 140,
	ac_chargearrow: 140,
	mg_frostdiver: 310,
	wz_earthspike: 310,
};

/** What the game does when the server tells of a skill, and when. */
const perform = (skill: string, hits: number): [at: number, act: () => void][] => {
	const profile = globalThis.HV_EFFECT_RECIPES!.profiles[skill];
	const isOwn = ["Self", "Support"].includes(profile?.targetType ?? "");
	const other = isOwn ? caster : target;
	const phase = (name: string) => () => void effects.phase(scene, skill, name, other, caster, feet(other));
	const wait = WAITS[profile?.id ?? ""] ?? 0;
	// Three hits of mg_firebolt give beforeHit at 0, 100 and 200 and hit at 500, 600 and 700. A
	// skill on oneself gets no hits, and one that WAITS lacks shows both phases at once.
	const each = Array.from({ length: isOwn ? 0 : hits }, (_, k): [number, () => void][] => [
		[k * 100, phase("beforeHit")],
		[wait + k * 100, phase("hit")],
	]).flat();
	return [[0, phase("begin")], [0, phase("release")], [0, phase("success")], ...each];
};

/**
 * Polls in real time, as the replaced clock does not touch setTimeout. A texture that has no
 * internal texture yet does not hold it up.
 */
const ready = async (): Promise<void> => {
	const { textures } = effects.resources(scene);
	while ([...textures.values()].some((texture) => texture.getInternalTexture()?.isReady === false))
		await new Promise((done) => setTimeout(done, 5));
};

globalThis.film = async ({ name, kind, on, moments, loop, hits, wide, high, zoom }) => {
	const actor: Somebody = on === "caster" ? caster : target;
	const other = actor === caster ? target : caster;
	const acts: [number, () => void][] =
		kind === "skill"
			? perform(name, hits)
			: kind === "effect"
				? [[0, () => void effects.reference(scene, name, feet(actor), { actor, other, loop })]]
				: [[0, () => void effects.play(scene, name, feet(actor), { follow: actor, loop })]];
	const middle = on === "both" ? [seen(feet(caster)), seen(feet(target))] : [seen(feet(actor))];
	const left = Math.round(middle.reduce((sum, [sx]) => sum + sx, 0) / middle.length - wide / 2);
	// The feet come to lie about two thirds down the cutting, which leaves more room above them:
	// 119 of 180 pixels.
	const top = Math.round(middle.reduce((sum, [, sy]) => sum + sy, 0) / middle.length - high * 0.66);
	const strip = new OffscreenCanvas(wide * zoom * moments.length, high * zoom);
	const paper = strip.getContext("2d")!;
	const from = clock;
	let planes = 0;
	// Acts stand before moments and the sort is stable, so an effect that starts at the very time
	// of a picture is already in it.
	const steps = [
		...acts.map(([at, act]): [number, () => void] => [at, act]),
		...moments.map((at, number): [number, () => void] => [
			at,
			() => {
				// Only what is cut out is painted.
				engine.enableScissor(left, engine.getRenderHeight() - top - high, wide, high);
				draw();
				engine.disableScissor();
				// Copied in the same task as the drawing, since a WebGL canvas may lose its
				// content once the browser has shown it.
				paper.drawImage(
					engine.getRenderingCanvas()!,
					left,
					top,
					wide,
					high,
					number * wide * zoom,
					0,
					wide * zoom,
					high * zoom,
				);
				planes = Math.max(planes, effects.resources(scene).planes.shown.length);
			},
		]),
	].sort(([a], [b]) => a - b);
	for (const [at, act] of steps) {
		// What builds on time passed, as a trail or a falcon, sees all of it.
		while (clock < from + at) {
			// Goes on by at most 16 ms and never past the step's own time: 40 ms are passed as 16,
			// 32, 40.
			clock = Math.min(from + at, clock + 16);
			effects.update(scene, clock);
		}
		await ready();
		act();
	}
	effects.clear(scene);
	clock += 1000;
	const bytes = new Uint8Array(await (await strip.convertToBlob()).arrayBuffer());
	let text = "";
	// btoa wants one character for each byte. Joining them singly avoids a call with too many
	// arguments for a large picture.
	for (const byte of bytes) text += String.fromCharCode(byte);
	return { picture: btoa(text), planes };
};
