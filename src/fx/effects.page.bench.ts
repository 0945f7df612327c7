// Effects in a full meadow: what they cost a frame, in their first moment too, and whether they leave anything behind.

import type { Measured } from "../../commands/measured";
import type { Gameplay } from "../game/gameplay";
import { enterMeadow, frameCost, gatherCrowd, nextFrame, until } from "../game/meadow.fixture";
import { runClock } from "../shell/clock";
import type { EffectGroup, Point } from "./effect";

const EFFECTS = 60;
const COST_GOAL_MS = 2.5;
const SONG_CELLS = 9;
const SONG_CLASS = 158;
const DRAWS_GOAL = 100;
const FIRST_USE_GOAL_MS = 20;
const SEEN_MS = 300;
const ROUNDS = 5;
const MINUTE = 60_000;

/** What a fight shows: blows, bolts, blessings and states. */
const FIGHT = [
	1,
	2,
	49,
	51,
	"soul_hits",
	312,
	"struck_by_lightning",
	42,
	"state_stun",
	"field_flames",
	55,
	"frozen_hit",
];
/** None of these has been seen before they are measured. */
const NEW = ["meteors", "sky_falls", "snow_storm", "springs_blast", "ef_sonicblow", 77, "hammer_falls", "level_up"];

const quietly = (): void => {};

function around({ playerMesh }: Gameplay, number: number): Point {
	const { x, y, z } = playerMesh!.position;
	return { x: x + (number % 10) * 1.8 - 8, y: y - 1.6, z: z + Math.floor(number / 10) * 1.8 - 4 };
}

const drawsOf = ({ scene }: Gameplay): number => globalThis.HV_SkillEffects!.resources(scene!).planes.draws;

async function costOfFight(game: Gameplay): Promise<number> {
	const alone = await frameCost(game);
	for (let number = 0; number < EFFECTS; number++) {
		const { mesh } = game.monsters[number]!;
		globalThis.HV_SkillEffects!.reference(game.scene, FIGHT[number % FIGHT.length]!, around(game, number), {
			actor: { mesh, offsetY: 1.1 },
			loop: true,
		});
	}
	const together = await frameCost(game);
	globalThis.HV_SkillEffects!.clear(game.scene);
	return Math.max(0, together - alone);
}

async function drawsOfSong(game: Gameplay): Promise<number> {
	const effects = globalThis.HV_SkillEffects!;
	const { x, y, z } = game.playerMesh!.position;
	const look = globalThis.HV_EFFECT_RECIPES!.units[SONG_CLASS]!;
	for (let cell = 0; cell < SONG_CELLS ** 2; cell++) {
		const place = { x: x + (cell % SONG_CELLS) - 4, y: y - 1.6, z: z + Math.floor(cell / SONG_CELLS) - 4 };
		effects.reference(game.scene, look, place, { loop: true });
	}
	const began = performance.now();
	let most = 0;
	await until(() => {
		most = Math.max(most, drawsOf(game));
		return performance.now() - began > SEEN_MS;
	});
	effects.clear(game.scene);
	return most;
}

let ahead = 0;

/** Until whatever no effect shows any more has been given back. The clock never goes back to what has been. */
async function minuteLater(): Promise<void> {
	// What is in use is looked after every few seconds; here once to see that it no longer is, and once to give it back.
	for (let look = 0; look < 2; look++) {
		ahead += MINUTE;
		runClock(() => performance.now() + ahead);
		await nextFrame();
		await nextFrame();
	}
}

/** The longest time for which nothing else got a turn while effects were seen for the first time. */
async function longestHold(game: Gameplay): Promise<number> {
	// Where the graphics card is a program, a whole picture would take the processor from what is measured.
	game.engine!.setHardwareScalingLevel(20);
	const { port1, port2 } = new MessageChannel();
	let last = performance.now();
	let longest = 0;
	port1.onmessage = () => {
		const now = performance.now();
		longest = Math.max(longest, now - last);
		last = now;
		port2.postMessage(0);
	};
	// Other programs hold the page up now and then; the quietest of several first uses tells what is our own.
	const holds = NEW.map(() => Number.POSITIVE_INFINITY);
	port2.postMessage(0);
	for (let round = 0; round < ROUNDS; round++) {
		for (const [number, effect] of NEW.entries()) {
			longest = 0;
			const { mesh } = game.monsters[0]!;
			globalThis.HV_SkillEffects!.reference(game.scene, effect, around(game, 5), { actor: { mesh, offsetY: 1.1 } });
			await new Promise((done) => setTimeout(done, SEEN_MS));
			holds[number] = Math.min(holds[number]!, longest);
		}
		globalThis.HV_SkillEffects!.clear(game.scene);
		await minuteLater();
	}
	port1.close();
	return Math.max(...holds);
}

const belongings = ({ scene }: Gameplay): number =>
	scene!.meshes.length + scene!.materials.length + scene!.getEngine().getLoadedTexturesCache().length;

/** Everything that there is to see, at once; then nothing for a minute. */
async function leftBehind(game: Gameplay): Promise<number> {
	const groups: (EffectGroup | undefined)[] = Object.keys(globalThis.HV_EFFECT_RECIPES!.effects).map((id, number) =>
		globalThis.HV_SkillEffects!.reference(game.scene, id, around(game, number % EFFECTS), { silent: true }),
	);
	await until(() => groups.every((group) => group!.children.every(({ disposed }) => disposed)));
	await minuteLater();
	return belongings(game);
}

export default async function effects(): Promise<Measured[]> {
	console.log = quietly;
	const game = await enterMeadow();
	await globalThis.HV_SkillEffects!.loadData();
	await gatherCrowd(game);
	const before = belongings(game);
	const hold = await longestHold(game);
	const cost = await costOfFight(game);
	const draws = await drawsOfSong(game);
	const after = await leftBehind(game);
	return [
		{ name: `Script that ${EFFECTS} effects add to a frame`, value: cost, unit: "ms", reference: COST_GOAL_MS },
		{ name: `Draws of a song over ${SONG_CELLS ** 2} cells`, value: draws, unit: "draws", reference: DRAWS_GOAL },
		{ name: "Longest hold-up by an effect's first use", value: hold, unit: "ms", reference: FIRST_USE_GOAL_MS },
		{ name: "Things in the scene a minute after all effects", value: after, unit: "things", reference: before },
	];
}
