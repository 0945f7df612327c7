// Ten casters let storms fall on forty creatures: what the worst frame costs, and what is left when they have gone quiet.
// And a quiet field: whoever is somebody's companion costs no more there than any creature.

import type { Measured } from "../../../commands/measured";
import type { Gameplay } from "../../game/gameplay";
import { enterMeadow, frameCost, frameTimes, returnToNow, until } from "../../game/meadow.fixture";
import type { ServerEvent } from "../../net/events";
import { HOMUNCULUS, MONSTER, PLAYER } from "../../net/unit-kinds";
import { runClock } from "../../shell/clock";
import type { ServerActor } from "../actors/units";

const CASTERS = 10;
const CREATURES = 40;
const FIRST_CREATURE = 1000;
const PORING = 1002;
const STORM_GUST = 89;
const LEVEL = 10;
/** The first frames find the screen in another size. */
const SETTLED = 5;
/** A storm lasts so many frames, and hits this often. */
const STORM = 90;
const BETWEEN_HITS = 27;
const REACH = 5;
const ROUNDS = 6;
const GOAL_MS = 8;
const MINUTE = 60_000;
const IN_A_FIELD = 50;
const RAM = 6002;

type Told = { type: ServerEvent["type"]; [field: string]: unknown };

export default async function storms(): Promise<Measured[]> {
	console.log = () => {};
	const game = await enterMeadow();
	await globalThis.HV_SkillEffects!.loadData();
	const tell = (event: Told): void => game.receiveServerEvent({ seq: 0, generation: 0, ...event } as never);
	const middle = becomeOnline(game);
	const place = (index: number, across: number) => ({
		x: middle.x + (index % across) * 2 - across,
		y: middle.y + Math.floor(index / across) * 2 - 4,
	});
	const appear = (id: number, kind: number, looks: number, at: { x: number; y: number }): void =>
		tell({ type: "entity", id, kind, class: looks, name: `No ${id}`, hp: 50, maxHp: 50, dir: 0, speed: 150, ...at });
	for (let one = 0; one < CASTERS; one++) appear(one + 1, PLAYER, 9, { ...place(one, CASTERS), y: middle.y - 6 });
	for (let one = 0; one < CREATURES; one++) appear(FIRST_CREATURE + one, MONSTER, PORING, place(one, 8));
	const isDrawn = ({ actAsset, peerViews }: ServerActor): unknown => actAsset ?? peerViews?.walk;
	await until(() => (game.monsters as ServerActor[]).every(isDrawn));

	const cast = (caster: number): void => {
		const at = place(caster * 4, 8);
		const skill = { source: caster + 1, skill: STORM_GUST, level: LEVEL };
		tell({ type: "cast", target: 0, castMs: 1000, element: 1, ...skill, ...at });
		tell({ type: "skillGround", ...skill, ...at });
	};
	const hit = (caster: number): void => {
		const middle = place(caster * 4, 8);
		for (let one = 0; one < CREATURES; one++) {
			const { x, y } = place(one, 8);
			if (Math.max(Math.abs(x - middle.x), Math.abs(y - middle.y)) > REACH) continue;
			const blow = { damage: 300 + one * 7 + caster, level: LEVEL, count: 1, delay: 300, hurtDelay: 300, action: 5 };
			tell({ type: "skillHit", source: caster + 1, target: FIRST_CREATURE + one, skill: STORM_GUST, ...blow });
		}
	};
	const storm = async (): Promise<number[]> => {
		const times = await frameTimes(game, SETTLED + STORM, (passed) => {
			const frame = passed - SETTLED;
			// They don't all begin in the same moment.
			for (let caster = 0; caster < CASTERS; caster++) {
				if (frame === caster * 3) cast(caster);
				else if (frame > BETWEEN_HITS && frame % BETWEEN_HITS === caster * 2) hit(caster);
			}
		});
		return times.slice(SETTLED);
	};
	let minutes = 0;
	/** What is found idle goes when it still is a minute later. Each look is later than the last, or nobody would tidy up. */
	const minutesLater = async (): Promise<number> => {
		for (const last = minutes + 2; minutes < last; ) {
			const ahead = ++minutes * MINUTE;
			runClock(() => performance.now() + ahead);
			const began = performance.now();
			await until(() => performance.now() - began > 500);
		}
		returnToNow(game);
		const { meshes, materials } = game.scene!;
		return meshes.length + materials.length + game.scene!.getEngine().getLoadedTexturesCache().length;
	};

	await storm();
	const before = await minutesLater();
	// Other programs hold a frame up now and then; the quietest of several rounds tells what is our own.
	const rounds: number[][] = [];
	for (let round = 0; round < ROUNDS; round++) rounds.push(await storm());
	const worst = Math.max(...rounds[0]!.map((_, frame) => Math.min(...rounds.map((times) => times[frame]!))));
	const after = await minutesLater();

	const field = async (kind: number, looks: number): Promise<number> => {
		game.clearMonsters();
		game.serverEntities.clear();
		for (let one = 0; one < IN_A_FIELD; one++) appear(FIRST_CREATURE + one, kind, looks, place(one, 8));
		await until(() => game.monsters.length === IN_A_FIELD && (game.monsters as ServerActor[]).every(isDrawn));
		return frameCost(game);
	};
	const creatures = await field(MONSTER, PORING);
	// One of them is the player's own, who has to keep up.
	const own = { id: FIRST_CREATURE, present: true, alive: true };
	tell({ type: "companionsState", ownerCharId: game.charId, reason: "homInfo", companions: { homunculus: own } });
	const companions = await field(HOMUNCULUS, RAM);
	return [
		{ name: "Longest frame while ten storms fall on 40 creatures", value: worst, unit: "ms", reference: GOAL_MS },
		{ name: "Things in the scene two minutes after the storms", value: after, unit: "things", reference: before },
		{
			name: "Script time of a frame with 50 companions",
			value: companions,
			unit: "ms",
			reference: creatures + 0.2,
		},
	];
}

/** The map server's word counts from now on; it says nothing of itself. Gives the player's cell. */
function becomeOnline(game: Gameplay): { x: number; y: number } {
	game.clearMonsters();
	Object.assign(globalThis.HV_GameNetwork!, { mapActive: true, send: () => true });
	Object.assign(game, { serverOnline: true, serverGeneration: 0, charAccountId: 99 });
	const { x, z } = game.playerMesh!.position;
	return game.serverCell(x, z);
}
