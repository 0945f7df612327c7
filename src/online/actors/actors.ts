// Everybody whom the map server shows near the player. The server's last word about each is kept for as long as it counts,
// through map loads too; the drawn figure comes and goes with what the client can show.

import { STANDING_HEIGHT } from "../../engine/standing";
import { placeReticle } from "../../game/actors";
import type { Feature } from "../../game/features";
import type { Gameplay } from "../../game/gameplay";
import { centreOfCell } from "../../game/place";
import { SIT_DOWN, STAND_UP } from "../../net/features/fighting";
import { EVENT_NPC, FELL, HOMUNCULUS, isTownsfolk, MONSTER, NPC, PET, PLAYER } from "../../net/unit-kinds";
import { clock } from "../../shell/clock";
import { extend } from "../../shell/extend";
import { actorRenderer } from "../../sprites/actor-renderer";
import { otherPlayers } from "../../sprites/other-players";
import { WALKING_PACE, whileOnline } from "../server-mode";
import { ActorFigures } from "./figures";
import { advance } from "./steps";
import type { EffectActor, Entity, ServerActor } from "./units";

declare module "../../game/gameplay" {
	interface Gameplay {
		serverEntities: Map<number, Entity>;
		/** The same about the player's own character. */
		serverSelfState: Partial<Entity>;
		serverEntity(id: number): ServerActor | undefined;
		serverEffectActor(id: number): EffectActor | undefined;
		renderServerEntity(record: Entity): void;
		removeServerEntity(id: number, died: boolean): void;
		disposeServerEntity(actor: ServerActor): void;
		/** A map has been loaded: draws what the server has told of it. */
		syncServerEntities(): void;
	}
}

const DRAWN = new Set([PLAYER, NPC, MONSTER, EVENT_NPC, PET, HOMUNCULUS]);
/** A warp among the townsfolk: its portal shows it. */
const WARP_CLASS = 45;

/** Among more than these nobody sees that each takes on its next picture at every second frame only. */
const CROWD = 60;

/** Milliseconds of a frame for the figures of those who come into sight; a tenth of a long one. */
const ARRIVALS_MS = 4;

/** Without frames for so long, in ms, the page is out of sight, and nobody's dying would come to its end. */
const UNSEEN = 2000;

/** The states of a record. */
const DEAD = 1;
const SITTING = 2;

/** Where the session keeps whom the player is after. */
const AIMS = ["targetMonster", "attackIntentTarget", "currentCombatTarget"] as const;

/** What each number of a look means. */
const LOOKS = [
	"class",
	"hair",
	"weapon",
	"headBottom",
	"headTop",
	"headMid",
	"hairColor",
	"clothColor",
	"shield",
] as const;

export function installServerActors(game: Gameplay): void {
	const figures = new ActorFigures(game);
	const actors = figures.shown;
	let self: EffectActor | undefined;
	let frame = 0;
	/** Those who are still to be given a figure, and what was spent on others in this frame. */
	const waiting = new Set<number>();
	let spent = 0;
	let room = ARRIVALS_MS;

	const forgetEveryone = (): void => {
		game.serverEntities = new Map();
		game.serverSelfState = {};
	};
	forgetEveryone();

	game.serverEntity = (id) => actors.get(id);
	game.serverEffectActor = (id) => {
		if (id !== game.charAccountId) return actors.get(id);
		if (!game.playerMesh) return undefined;
		self ??= { mesh: game.playerMesh, offsetY: STANDING_HEIGHT, serverId: id, speed: WALKING_PACE };
		self.mesh = game.playerMesh;
		self.serverId = id;
		self.speed = game.serverSpeed || WALKING_PACE;
		return self;
	};

	game.renderServerEntity = (record) => {
		if (!game.gat || !game.isLoaded || game.isGameplayLoading || record.id === game.charAccountId) return;
		if (!DRAWN.has(record.kind) || (isTownsfolk(record.kind) && record.class === WARP_CLASS)) return;
		let actor = actors.get(record.id);
		if (!actor) {
			// Who arrives in a full town meets hundreds at once; built in one go they would hold the picture up for seconds.
			if (spent > room) {
				waiting.add(record.id);
				return;
			}
			const began = clock();
			actor = figures.appear(record);
			spent += clock() - began;
		}
		takeRecord(actor, record);
		if (record.toX !== undefined) actor.serverMove = centreOfCell({ x: record.toX, y: record.toY! }, game.gat);
		else {
			actor.serverMove = null;
			figures.place(actor, record.x, record.y);
		}
	};

	/** Nobody sits down or falls on the way without a word about where: whoever did has arrived, if unseen. */
	const endWalk = (id: number): void => {
		const record = game.serverEntities.get(id);
		if (record?.toX === undefined) return;
		Object.assign(record, { x: record.toX, y: record.toY, toX: undefined, toY: undefined });
		const actor = actors.get(id);
		if (!actor) return;
		actor.serverMove = null;
		figures.place(actor, record.x, record.y);
	};

	game.removeServerEntity = (id, died) => {
		const actor = actors.get(id);
		const record = game.serverEntities.get(id);
		// Players lie there until they are raised; also those who are still to be given a figure.
		const fallenPlayer = died && record?.kind === PLAYER;
		if (fallenPlayer) {
			endWalk(id);
			record.state = DEAD;
		} else game.serverEntities.delete(id);
		if (!actor) return game.targetGone?.(id);
		stopAimingAt(game, actor);
		if (fallenPlayer) layDown(actor, true);
		else if (died && actor.actAsset && clock() - game.lastTime < UNSEEN) {
			layDown(actor, true);
			actor.deathTimer = actorRenderer.duration(actor, "die");
			actor.actKey = null;
		} else game.disposeServerEntity(actor);
	};

	game.disposeServerEntity = (actor) => figures.dispose(actor);

	extend(game, "clearMonsters", (next) => () => {
		game.cancelServerApproach("clear");
		figures.clear();
		next();
	});

	game.syncServerEntities = () => {
		for (const record of game.serverEntities.values()) game.renderServerEntity(record);
	};

	whileOnline(game, {
		updateMonsters(frameMs, now) {
			game.updateServerWalkRoute(now);
			game.updateServerApproach(now);
			game.updatePendingPickup(now);
			spent = 0;
			room = Math.max(ARRIVALS_MS, frameMs / 10);
			for (const id of waiting) {
				if (spent > room) break;
				waiting.delete(id);
				const record = game.serverEntities.get(id);
				if (record) game.renderServerEntity(record);
			}
			const player = game.playerMesh!.position;
			const isCrowded = actors.size > CROWD;
			frame += 1;
			let gone: ServerActor[] | undefined;
			for (const actor of actors.values()) {
				const isItsTurn = !isCrowded || ((actor.serverId + frame) & 1) === 0;
				if (!advance(game, actor, frameMs, now, player, isItsTurn)) (gone ??= []).push(actor);
				else game.applyServerActorTint(actor.serverId, actor, now);
				figures.moveName(actor);
			}
			for (const actor of gone ?? []) game.disposeServerEntity(actor);
			game.applyServerActorTint(game.charAccountId, game.serverSelfState, now);
			figures.drawNames();
			placeReticle(game);
		},
	});

	game.addFeature({
		ahead: () => figures.prepareNames(),
		enter(character) {
			forgetEveryone();
			if (typeof character !== "string") game.serverSelfState.effectState = Number(character.effectState) || 0;
		},
		hears: { ...whatUnitsDo(game, endWalk), warp: forgetEveryone },
	});
}

/** Makes the figure what the server's last word about it says. */
function takeRecord(actor: ServerActor, record: Entity): void {
	actor.hp = record.hp;
	actor.maxHp = record.maxHp;
	actor.speed = record.speed || actor.speed;
	actor.serverClass = record.class;
	actor.serverCharId = record.charId;
	actor.guildId = record.guildId ?? 0;
	actor.guildEmblemVersion = record.emblemVersion ?? 0;
	actor.bodyState = record.bodyState ?? actor.bodyState;
	actor.healthState = record.healthState ?? actor.healthState;
	actor.effectState = record.effectState ?? actor.effectState;
	actor.spiritBalls = record.spiritBalls ?? actor.spiritBalls;
	if (actor.serverKind === PLAYER) dressPlayer(actor, record);
	else if (record.dir !== undefined) {
		actor.actDirection = record.dir % 8;
		actor.serverDirection = record.dir % 8;
	}
}

function dressPlayer(actor: ServerActor, record: Entity): void {
	otherPlayers.appearance(actor, record);
	if (record.weapon !== undefined) otherPlayers.weapon(actor, record.weapon, record.shield);
	if (record.dir !== undefined) actor.peerDirection = record.dir % 8;
	if (record.state === undefined) return;
	actor.peerSitting = record.state === SITTING;
	layDown(actor, record.state === DEAD);
}

function layDown(actor: ServerActor, dead: boolean): void {
	actor.peerDead = dead;
	actor.isDead = dead;
	actor.isDying = dead;
	actor.serverMove = null;
	if (actor.nameLabel) actor.nameLabel.alpha = dead ? 0 : 1;
}

/** Nobody can do anything to it any more. */
function stopAimingAt(game: Gameplay, actor: ServerActor): void {
	game.targetGone?.(actor.serverId);
	if (actor !== game.targetMonster) return;
	game.cancelAutoAttack();
	game.targetMonster = null;
}

/** Everything but a walk keeps the unit where it is seen: a new hat must not send it back to where it set out from. */
function redraw(game: Gameplay, record: Entity): void {
	const actor = game.serverEntity(record.id);
	if (actor && actor.serverKind !== PLAYER) {
		const { x, z } = actor.mesh.position;
		const cell = game.serverCell(x, z);
		record.x = cell.x;
		record.y = cell.y;
		game.disposeServerEntity(actor);
	}
	game.renderServerEntity(record);
	// Whoever was after it is after what it has become.
	for (const aim of AIMS) if (actor && game[aim] === actor) game[aim] = game.serverEntity(record.id) ?? null;
}

/** Each of these changes the record, and the figure where one is drawn. */
function whatUnitsDo(game: Gameplay, endWalk: (id: number) => void): NonNullable<Feature["hears"]> {
	return {
		entity(event) {
			// A unit's own packet tells no shield: that came with its weapon.
			event.shield ??= game.serverEntities.get(event.id)?.shield;
			game.serverEntities.set(event.id, event);
			const old = game.serverEntity(event.id);
			// Some servers let a creature come back under its number, perhaps while its old self still falls.
			if (old?.isDead && old.serverKind !== PLAYER) game.disposeServerEntity(old);
			game.renderServerEntity(event);
		},
		move({ id, x, y, toX, toY }) {
			const record = game.serverEntities.get(id);
			if (!record || id === game.charAccountId) return;
			const actor = game.serverEntity(id);
			if (actor?.peerActionMotion?.state === "pickup") actor.peerActionMotion = null;
			game.renderServerEntity(Object.assign(record, { x, y, toX, toY }));
		},
		position({ id, x, y }) {
			const record = game.serverEntities.get(id);
			if (!record || id === game.charAccountId) return;
			game.renderServerEntity(Object.assign(record, { x, y, toX: undefined, toY: undefined }));
		},
		vanish({ id, reason }) {
			if (id !== game.charAccountId || reason !== FELL) game.removeServerEntity(id, reason === FELL);
		},
		revive({ id }) {
			const record = game.serverEntities.get(id);
			if (record) record.state = 0;
			const actor = game.serverEntity(id);
			if (actor?.serverKind !== PLAYER) return;
			layDown(actor, false);
			actor.peerSitting = false;
			actor.peerActionMotion = null;
			actor.peerState = null;
		},
		actorName({ id, name }) {
			const record = game.serverEntities.get(id);
			if (record) record.name = name;
			const actor = game.serverEntity(id);
			if (!actor) return;
			actor.name = name;
			if (actor.nameLabel) actor.nameLabel.text = name;
		},
		entityHp({ id, hp, maxHp }) {
			const actor = game.serverEntity(id);
			if (actor) Object.assign(actor, { hp, maxHp });
		},
		appearance({ id, look, value, shield }) {
			const field = LOOKS[look];
			const record = game.serverEntities.get(id);
			if (id === game.charAccountId || !record || !field) return;
			record[field] = value;
			if (shield !== undefined) record.shield = shield;
			const actor = game.serverEntity(id);
			if (field === "weapon" && actor?.peerBuild) otherPlayers.weapon(actor, value, shield);
			else redraw(game, record);
		},
		action({ source, action }) {
			if (action !== SIT_DOWN && action !== STAND_UP) return;
			const sits = action === SIT_DOWN;
			const record = game.serverEntities.get(source);
			if (record) record.state = sits ? SITTING : 0;
			const actor = game.serverEntity(source);
			if (sits) endWalk(source);
			if (actor) actor.peerSitting = sits;
		},
	};
}
