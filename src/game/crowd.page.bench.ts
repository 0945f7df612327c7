// A meadow full of creatures and players, half of them walking: what the script costs a frame, HUD included.

import type { Measured } from "../../commands/measured";
import { pace } from "../../commands/pace";
import { Mesh, StandardMaterial } from "../engine/core";
import { drawCurtain } from "../engine/curtain";
import { CreatePlane } from "../engine/shapes";
import { STANDING_HEIGHT } from "../engine/standing";
import { guildEmblem } from "../net/emblem";
import type { PeerActor, PeerRecord } from "../sprites/actor";
import type { Actor } from "./actors";
import type { Gameplay } from "./gameplay";
import { enterMeadow, frameCost, gatherCrowd, nextFrame, placeInCrowd, until } from "./meadow.fixture";

function join(game: Gameplay, index: number, record: PeerRecord): PeerActor {
	const scene = game.scene!;
	const id = `mob_server_${index}`;
	const mesh = CreatePlane(id, { size: 2 * STANDING_HEIGHT }, scene);
	mesh.billboardMode = Mesh.BILLBOARDMODE_Y;
	const material = new StandardMaterial(id, scene);
	material.specularColor.set(0, 0, 0);
	material.backFaceCulling = false;
	mesh.material = material;
	const player: PeerActor = { id, mesh, material, serverId: index };
	game.monsters.push(player as Actor);
	globalThis.HV_PeerRenderer.attach(player, record, game);
	return player;
}

/** Everything that one can wear, in as many ways as a town square would show. */
const gear = (i: number): PeerRecord => ({
	weapon: [1101, 1201, 1301, 1501][i % 4],
	shield: 2101 + (i % 5),
	headTop: 5010 + (i % 10),
	headMid: 2201 + (i % 4),
	headBottom: 2250 + 2 * (i % 2),
});

/** Players of many looks. They are moved from here, as online play would. */
async function gatherPlayers(game: Gameplay, from: number, count: number, dressed = false): Promise<PeerActor[]> {
	const entities = new Map(Array.from({ length: count }, (_, i) => [from + i, dressed ? gear(i) : {}]));
	Object.assign(game, { serverEntities: entities });
	const players = Array.from({ length: count }, (_, i) => {
		const record = { class: i % 20, sex: i % 2, hair: (i % 8) + 1, hairColor: i % 7, dir: i % 8 };
		return join(game, from + i, record);
	});
	players.forEach((player, i) => {
		placeInCrowd(game, player.mesh, from + i);
		const { x, z } = player.mesh.position;
		player.mesh.position.y = game.gat!.getAltitude(x, z) + STANDING_HEIGHT;
	});
	// All of them are drawn at once here; in play it takes a little of each frame.
	drawCurtain(true);
	await until(() => players.every((player) => player.peerViews?.walk && player.peerViews.idle));
	// All that one wears comes at once, but from behind little of it is seen.
	if (dressed) await until(() => players.every((player) => player.mesh.getChildMeshes().length));
	drawCurtain(false);
	return players;
}

/** Everybody belongs to one of so many guilds. */
const GUILDS = 20;

/** Gives each player the emblem of a guild, as online play would. */
async function wearEmblems(game: Gameplay, players: readonly PeerActor[]): Promise<void> {
	const units = new Map(players.map((player) => [player.serverId, { ...player, offsetY: STANDING_HEIGHT }]));
	game.serverEffectActor = (id) => units.get(id) as ReturnType<Gameplay["serverEffectActor"]>;
	for (const { serverId } of players) {
		const address = guildEmblem.preview(Array(576).fill((serverId! % GUILDS) * 1000));
		game.hangSign(serverId!, "guild", { picture: { address, side: 54 }, at: "feet", up: -22, left: 90, low: true });
	}
	for (let frame = 0; frame < GUILDS; frame++) await nextFrame();
}

/** Milliseconds of script a frame, how fast the machine was, and how often the graphics card is asked to draw. */
interface Cost {
	ms: number;
	pace: number;
	draws: number;
}

function countDraws(game: Gameplay): number {
	const engine = game.scene!.getEngine();
	const { drawElementsType } = engine;
	let draws = 0;
	engine.drawElementsType = (...given) => {
		draws++;
		drawElementsType.apply(engine, given);
	};
	game.scene!.render();
	engine.drawElementsType = drawElementsType;
	return draws;
}

async function crowdCost(
	game: Gameplay,
	creatures: number,
	players: number,
	{ dressed = false, emblems = false } = {},
): Promise<Cost> {
	await gatherCrowd(game, creatures);
	const mobs = game.monsters;
	const { updateMonsters } = game;
	const others: PeerActor[] = [];
	game.updateMonsters = (frameMs, now) => {
		game.monsters = mobs;
		updateMonsters(frameMs, now);
		game.monsters = everyone;
		others.forEach((player, i) => {
			const walking = i % 2 === 0;
			if (walking) player.mesh.position.x += Math.sin(now / 1000) * 0.02;
			globalThis.HV_PeerRenderer.update(player, frameMs, now, walking);
		});
	};
	const everyone = [...mobs];
	game.monsters = everyone;
	const arriving = gatherPlayers(game, creatures, players, dressed);
	others.push(...(everyone.slice(creatures) as PeerActor[]));
	await arriving;
	if (emblems) {
		const bare = countDraws(game);
		await wearEmblems(game, others);
		if (countDraws(game) <= bare) throw new Error("Nobody's emblem is drawn.");
	}
	const cost = { ms: await frameCost(game), pace: pace(), draws: countDraws(game) };
	game.updateMonsters = updateMonsters;
	for (const player of others) {
		globalThis.HV_EquipmentSprites!.remove(player, game.scene!);
		globalThis.HV_PeerRenderer.dispose(player);
		player.mesh.dispose(false, true);
	}
	game.monsters = mobs;
	return cost;
}

export default async function crowd(): Promise<Measured[]> {
	console.log = () => {};
	const game = await enterMeadow();
	await globalThis.HV_EquipmentSprites!.loadData();
	const few = await crowdCost(game, 60, 0);
	const many = await crowdCost(game, 100, 100);
	const plain = await crowdCost(game, 0, 30);
	const dressed = await crowdCost(game, 0, 30, { dressed: true });
	const alone = await crowdCost(game, 0, 100);
	const inGuilds = await crowdCost(game, 0, 100, { emblems: true });
	return [
		{
			name: "Script time of a frame with 60 creatures and the HUD",
			value: few.ms,
			unit: "ms",
			reference: 1.5,
			pace: few.pace,
		},
		{
			name: "Script time of a frame with 100 creatures and 100 players",
			value: many.ms,
			unit: "ms",
			reference: 4,
			pace: many.pace,
		},
		{
			name: "Script time of a frame with 30 dressed players",
			value: dressed.ms,
			unit: "ms",
			reference: plain.ms + 1.5,
			pace: dressed.pace,
		},
		{
			name: "Script time of a frame with 100 players of 20 guilds",
			value: inGuilds.ms,
			unit: "ms",
			reference: alone.ms + 0.5,
			pace: inGuilds.pace,
		},
		{ name: "Draws of a frame with 30 dressed players", value: dressed.draws, unit: "draws", reference: plain.draws },
	];
}
