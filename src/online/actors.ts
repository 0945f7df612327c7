// Everybody whom the map server shows near the player. The server's last word about each is kept for as long as it counts,
// through map loads too; the drawn figure comes and goes with what the client can show.

import { actorAssets } from "../data/actor-assets";
import { companions } from "../data/companions";
import { Color3, Mesh, type Scene, StandardMaterial } from "../engine/core";
import { CreateBox, CreatePlane } from "../engine/shapes";
import { STANDING_HEIGHT } from "../engine/standing";
import { type Words, WorldText } from "../engine/world-text";
import { type Actor, placeReticle } from "../game/actors";
import type { Gameplay } from "../game/gameplay";
import { centreOfCell } from "../game/place";
import { FACE } from "../kit/text-layout";
import type { ServerEvent } from "../net/events";
import { messageOf } from "../shell/error-text";
import { extend } from "../shell/extend";
import type { PeerSpriteState } from "../sprites/actor";
import type { ActorState } from "../sprites/actor-motion";
import { directionOf } from "../sprites/actor-motion";
import { actorRenderer } from "../sprites/actor-renderer";
import { equipmentSprites } from "../sprites/equipment-layers";
import { otherPlayers } from "../sprites/other-players";
import { WALKING_PACE, whileOnline } from "./server-mode";

/** The server's last word about a unit, with everything that it has told since. */
export type Entity = ServerEvent<"entity"> & { spiritBalls?: number };

export const PLAYER = 0;
export const MONSTER = 5;
export const PET = 7;
export const HOMUNCULUS = 8;
const NPC = 1;
const EVENT_NPC = 6;

export const isTownsfolk = (kind: number): boolean => kind === NPC || kind === EVENT_NPC;
/**
 * Units of other kinds still get a record, but renderServerEntity makes no figure for them.
 */
const DRAWN = new Set([PLAYER, NPC, MONSTER, EVENT_NPC, PET, HOMUNCULUS]);

/** One who is drawn. */
export interface ServerActor extends Actor, PeerSpriteState {
	serverId: number;
	serverKind: number;
	serverClass: number;
	serverCharId: number;
	name: string;
	/** The sprite that it is drawn with; null for players, and for whom the client has none. */
	type: string | null;
	hp: number;
	maxHp: number;
	/** Milliseconds from cell to cell. */
	speed: number;
	/** From the ground to the middle of its mesh. */
	offsetY: number;
	/** The middle of the cell that it walks to. */
	serverMove: { x: number; z: number } | null;
	/** Whom it hits. */
	serverAttackTarget?: number;
	healthState?: number;
	virtue?: number;
	spiritBalls?: number;
	guildId: number;
	guildEmblemVersion: number;
	nameLabel: Words | null;
	/** What is left of its dying, in ms. */
	deathTimer?: number;
	/** What a pet wears, 0 for nothing; the trick that it is asked for; and the one that it performs. */
	petAccessoryView?: number;
	petPerformanceValue?: number;
	petPerformance?: { state: ActorState; until: number } | null;
}

/** Anyone whom an effect, a blow or a look can find: the player's own character too. */
export type EffectActor = Pick<ServerActor, "mesh" | "offsetY" | "serverId" | "speed"> & Partial<ServerActor>;

declare module "../game/gameplay" {
	interface Gameplay {
		/**
		 * Keyed by the server's id. A unit may have a record and no figure, for instance while a
		 * map loads; showServerWorld makes up for that afterwards.
		 */
		serverEntities: Map<number, Entity>;
		/** The same about the player's own character. */
		serverSelfState: Partial<Entity>;
		serverEntity(id: number): ServerActor | undefined;
		/**
		 * Unlike serverEntity, this finds the player's own character as well, as long as it has a
		 * mesh.
		 */
		serverEffectActor(id: number): EffectActor | undefined;
		renderServerEntity(record: Entity): void;
		removeServerEntity(id: number, died: boolean): void;
		disposeServerEntity(actor: ServerActor): void;
		/** A map has been loaded: draws what the server has told of it. */
		showServerWorld(): void;
	}
}

/**
 * Half the side of a creature's plane, and also its offsetY, so that the plane's lower edge rests
 * on the ground.
 */
const BODY_HEIGHT = 0.9;
/**
 * Half the height of the pick box, which therefore stands on the ground too.
 */
const PICK_HEIGHT = 0.7;
const HEARD_WITHIN = 18;
const ARRIVED = 0.01;
/**
 * The least time per cell that a walk reckons with. It keeps a tiny speed value, which means a
 * fast unit, from making the figure leap.
 */
const QUICKEST = 50;
/**
 * Milliseconds per cell for a new figure whose record gives no speed or 0.
 */
const UNHURRIED = 200;
/** Stone and ice: they stand as they stood. */
const STIFF = new Set([1, 2, 6]);
/** A warp among the townsfolk: its portal shows it. */
const WARP_CLASS = 45;
export const FELL = 1;

/** The server's classes of the creatures that local play knows, too. */
const LOCAL_KINDS = new Map([
	[1002, "poring"],
	[1007, "fabre"],
	[1063, "lunatic"],
]);

function spriteOf({ kind, class: of }: Entity): string | null {
	if (kind === PLAYER) return null;
	// The companions' table goes first, then the few local creatures, then the general table. Null
	// leads createActor to a plain box instead of a plane.
	return companions.assets[of] ?? LOCAL_KINDS.get(of) ?? actorAssets[of] ?? null;
}

const NAMES = { player: { size: 34, below: 22 }, other: { size: 27, below: 42 } };

/**
 * Builds the figure only. Placing it, entering it in the map and giving it a name or sprite is
 * left to appear.
 */
function createActor(scene: Scene, record: Entity): ServerActor {
	const { id: serverId, kind, class: serverClass, charId, hp, maxHp } = record;
	const id = `mob_server_${serverId}`;
	const type = spriteOf(record);
	const size = kind === PLAYER ? 2 * STANDING_HEIGHT : 2 * BODY_HEIGHT;
	const mesh =
		kind === PLAYER || type
			? CreatePlane(id, { size }, scene)
			: CreateBox(id, { width: 0.65, height: 1.4, depth: 0.65 }, scene);
	mesh.billboardMode = Mesh.BILLBOARDMODE_Y;
	const material = new StandardMaterial(`${id}_material`, scene);
	material.specularColor = Color3.Black();
	material.emissiveColor = Color3.Black();
	material.diffuseColor = isTownsfolk(kind) ? new Color3(0.55, 0.7, 0.8) : new Color3(0.8, 0.7, 0.8);
	material.backFaceCulling = false;
	mesh.material = material;
	const actor: ServerActor = {
		id,
		serverId,
		serverKind: kind,
		serverClass,
		serverCharId: charId,
		name: record.name || `HV ${serverClass}`,
		type,
		mesh,
		material,
		hp,
		maxHp,
		isDead: false,
		isDying: false,
		hitFlashTimer: 0,
		attackAnimTimer: 0,
		speed: record.speed || UNHURRIED,
		offsetY: kind === PLAYER ? STANDING_HEIGHT : BODY_HEIGHT,
		serverDirection: record.dir,
		serverMove: null,
		guildId: 0,
		guildEmblemVersion: 0,
		nameLabel: null,
	};
	// Leads from a picked mesh back to its unit; the pick box carries the same link.
	mesh.metadata = { monster: actor };
	if (isTownsfolk(kind)) actor.pickBody = pickBox(scene, actor);
	return actor;
}

/** A thin figure is hard to hit. */
function pickBox(scene: Scene, actor: ServerActor): Mesh {
	const box = CreateBox(`${actor.id}_pick`, { width: 0.75, height: 1.4, depth: 0.65 }, scene);
	box.visibility = 0;
	box.metadata = { monster: actor };
	// From here on the box alone answers to the pointer, so advance has to carry it along with the
	// figure every frame.
	actor.mesh.isPickable = false;
	return box;
}

export function installServerActors(game: Gameplay): void {
	// The figures now drawn, by server id. Work that ends later compares its actor with the entry
	// here to learn whether it has been replaced meanwhile.
	const actors = new Map<number, ServerActor>();
	let names: WorldText | null = null;
	let self: EffectActor | undefined;

	const forgetEveryone = (): void => {
		game.serverEntities = new Map();
		game.serverSelfState = {};
	};
	// Both stores must exist before the first packet or rendering reads them.
	forgetEveryone();

	game.serverEntity = (id) => actors.get(id);
	game.serverEffectActor = (id) => {
		if (id !== game.charAccountId) return actors.get(id);
		if (!game.playerMesh) return undefined;
		// One object serves for every call. Mesh, id and speed are refreshed each time, since the
		// mesh may be another one by now, while whatever else was written on it stays.
		self ??= { mesh: game.playerMesh, offsetY: STANDING_HEIGHT, serverId: id, speed: WALKING_PACE };
		self.mesh = game.playerMesh;
		self.serverId = id;
		self.speed = game.serverSpeed || WALKING_PACE;
		return self;
	};

	function placeAt(actor: ServerActor, cellX: number, cellY: number): void {
		const { x, y, z } = game.serverPoint(cellX, cellY);
		actor.mesh.position.set(x, y + actor.offsetY, z);
	}

	// Needs a scene and must be called only for an id without a figure, because it would overwrite
	// the entry of the old one. The sprite is not awaited: the figure counts as present at once
	// and is dressed when its pictures arrive.
	function appear(record: Entity): ServerActor {
		const scene = game.scene!;
		const actor = createActor(scene, record);
		placeAt(actor, record.x, record.y);
		actors.set(actor.serverId, actor);
		game.monsters.push(actor);
		if (actor.type) void dress(actor, actor.type);
		if (actor.serverKind === PLAYER) otherPlayers.attach(actor, record, game);
		if (game.hudAdt) {
			// A name stands below its owner's feet, where others may stand before it.
			names ??= new WorldText(scene, game.hudAdt, FACE, true);
			const { size, below } = actor.serverKind === PLAYER ? NAMES.player : NAMES.other;
			actor.nameLabel = names.add(actor.name, size, "#ffffff", below);
		}
		return actor;
	}

	async function dress(actor: ServerActor, type: string): Promise<void> {
		const renderer = actorRenderer;
		const loaded = renderer.assets[type];
		// Pictures that are ready are put on at once, without hiding the figure for a moment.
		if (loaded?.uvFrames) return renderer.attach(actor, loaded);
		// A plain plane says less than the name alone.
		actor.mesh.isVisible = false;
		const still = game.stampServerMap();
		const { generation } = renderer;
		// While the pictures load, the map may change, the renderer may start a new generation, or
		// the unit may leave and come back as another figure. In each case the result belongs to
		// nobody and is dropped, and so is an error.
		const counts = (): boolean => still() && renderer.generation === generation && actors.get(actor.serverId) === actor;
		try {
			const asset = await renderer.prepareActor(type, game.scene!);
			// Without an asset the plane stays invisible and only the name shows. After an error,
			// by contrast, the plain plane is shown again.
			if (!asset || !counts()) return;
			renderer.attach(actor, asset);
			game.applyCompanionVisuals(actor);
		} catch (error) {
			if (!counts()) return;
			actor.mesh.isVisible = true;
			console.log(`[HV_GAME] Actor ${actor.serverClass} unavailable: ${messageOf(error)}`);
		}
	}

	// Brings the figure in line with the record and makes one if there is none, so it may be
	// called any number of times with the same record. When it returns early nothing is lost,
	// since the callers here keep the record in serverEntities.
	game.renderServerEntity = (record) => {
		if (!game.gat || !game.isLoaded || game.isGameplayLoading || record.id === game.charAccountId) return;
		if (!DRAWN.has(record.kind) || (isTownsfolk(record.kind) && record.class === WARP_CLASS)) return;
		const actor = actors.get(record.id) ?? appear(record);
		actor.hp = record.hp;
		actor.maxHp = record.maxHp;
		// A speed of 0 or none keeps the pace that the figure already has.
		actor.speed = record.speed || actor.speed;
		actor.serverClass = record.class;
		actor.serverCharId = record.charId;
		actor.guildId = record.guildId ?? 0;
		actor.guildEmblemVersion = record.emblemVersion ?? 0;
		// For these four, undefined means that nothing was told and the old value stays, while 0
		// replaces it. The guild fields above differ: there a missing value means none.
		actor.bodyState = record.bodyState ?? actor.bodyState;
		actor.healthState = record.healthState ?? actor.healthState;
		actor.effectState = record.effectState ?? actor.effectState;
		actor.spiritBalls = record.spiritBalls ?? actor.spiritBalls;
		if (actor.serverKind === PLAYER) dressPlayer(actor, record);
		else if (record.dir !== undefined) {
			// Directions run from 0 to 7; a 9 would become 1.
			actor.actDirection = record.dir % 8;
			actor.serverDirection = record.dir % 8;
		}
		// A figure already on the map walks on from where it is seen, and the record's x and y are
		// not used for it. Without a goal it is set straight onto its cell.
		if (record.toX !== undefined) actor.serverMove = centreOfCell({ x: record.toX, y: record.toY! }, game.gat);
		else {
			actor.serverMove = null;
			placeAt(actor, record.x, record.y);
		}
	};

	function dressPlayer(actor: ServerActor, record: Entity): void {
		otherPlayers.appearance(actor, record);
		if (record.weapon !== undefined) otherPlayers.weapon(actor, record.weapon, record.shield);
		if (record.dir !== undefined) actor.peerDirection = record.dir % 8;
		// A record that says nothing of the posture must neither raise a fallen player nor make a
		// sitting one stand.
		if (record.state === undefined) return;
		actor.peerSitting = record.state === SITTING;
		layDown(actor, record.state === DEAD);
	}

	// Works both ways: revive passes false to undo it. The dying flag is what makes advance skip
	// walking and fighting, and the name is only made transparent so that it can return.
	function layDown(actor: ServerActor, dead: boolean): void {
		actor.peerDead = dead;
		actor.isDead = dead;
		actor.isDying = dead;
		if (dead) actor.serverMove = null;
		if (actor.nameLabel) actor.nameLabel.alpha = dead ? 0 : 1;
	}

	// There are three ends. A fallen player stays lying with its record, a dying creature with a
	// sprite plays its death until the timer runs out, and all others go at once.
	game.removeServerEntity = (id, died) => {
		const actor = actors.get(id);
		const fallenPlayer = died && actor?.serverKind === PLAYER;
		// The kept record lets a fallen player be drawn lying again after the figures have been
		// cleared.
		if (!fallenPlayer) game.serverEntities.delete(id);
		if (actor) stopAimingAt(game, actor);
		else return game.targetGone?.(id);
		if (fallenPlayer) {
			layDown(actor, true);
			const record = game.serverEntities.get(id);
			if (record) record.state = DEAD;
			if (actor.peerBubble) actor.peerBubble.isVisible = false;
		} else if (died && actor.actAsset) {
			layDown(actor, true);
			// Lasts as long as the dying animation. advance counts it down and then reports the
			// figure as finished.
			actor.deathTimer = actorRenderer.duration(actor, "die");
			actor.actKey = null;
		} else game.disposeServerEntity(actor);
	};

	// Releases what hangs on a figure besides its mesh and materials. clearMonsters uses this part
	// alone before it hands on to next, while disposeServerEntity does the rest as well.
	function free(actor: ServerActor): void {
		equipmentSprites.remove?.(actor, game.scene!);
		if (actor.serverKind === PLAYER) otherPlayers.dispose(actor);
		if (actor.nameLabel) names?.remove(actor.nameLabel);
		actor.nameLabel = null;
		actor.pickBody?.dispose();
	}

	game.disposeServerEntity = (actor) => {
		free(actor);
		for (const layer of actor.actLayers ?? []) layer?.material.dispose();
		actor.mesh.dispose();
		actor.material.dispose();
		// A newer figure may stand under the same id by now, and its entry must survive the end of
		// the old one.
		if (actors.get(actor.serverId) === actor) actors.delete(actor.serverId);
		game.monsters = game.monsters.filter((other) => other !== actor);
	};

	extend(game, "clearMonsters", (next) => () => {
		for (const actor of actors.values()) free(actor);
		actors.clear();
		// Nothing is drawn anew before the next world stands, and no name shall hang over what comes first.
		names?.draw();
		next();
	});

	game.showServerWorld = () => {
		for (const record of game.serverEntities.values()) game.renderServerEntity(record);
	};

	whileOnline(game, {
		updateMonsters(frameMs, now) {
			game.updateServerWalkRoute(now);
			game.updateServerApproach(now);
			game.updatePendingPickup(now);
			const player = game.playerMesh!.position;
			let gone: ServerActor[] | undefined;
			// Finished figures are gathered and disposed of after the loop. The list is made only
			// when one is needed, so most frames create no array.
			for (const actor of actors.values()) {
				if (!advance(game, actor, frameMs, now, player)) (gone ??= []).push(actor);
				else game.applyServerActorTint(actor.serverId, actor);
				const { nameLabel, mesh } = actor;
				if (!nameLabel) continue;
				nameLabel.x = mesh.position.x;
				// A player's name hangs from a point near the feet, 1.45 below the middle of the
				// mesh. Others use the middle itself and rely on the larger distance in NAMES.
				nameLabel.y = actor.serverKind === PLAYER ? mesh.position.y - 1.45 : mesh.position.y;
				nameLabel.z = mesh.position.z;
			}
			for (const actor of gone ?? []) game.disposeServerEntity(actor);
			game.applyServerActorTint(game.charAccountId, game.serverSelfState);
			// Drawn once every name has been moved and those of finished figures have been
			// removed.
			names?.draw();
			placeReticle(game);
		},
	});

	/** Everything but a walk keeps the unit where it is seen: a new hat must not send it back to where it set out from. */
	function redraw(record: Entity): void {
		const actor = actors.get(record.id);
		// A creature's sprite is chosen when its figure is made, so a changed class needs a new
		// figure. Players are dressed again in place and keep theirs.
		if (actor && actor.serverKind !== PLAYER) {
			const { x, z } = actor.mesh.position;
			// The record takes the cell under the figure, because the new one is placed from the
			// record. A goal that is still set makes it walk on from there.
			const cell = game.serverCell(x, z);
			record.x = cell.x;
			record.y = cell.y;
			game.disposeServerEntity(actor);
		}
		game.renderServerEntity(record);
	}

	game.addFeature({
		enter(character) {
			forgetEveryone();
			if (typeof character !== "string") game.serverSelfState.effectState = Number(character.effectState) || 0;
		},
		hears: {
			warp: forgetEveryone,
			entity(event) {
				// A unit's own packet tells no shield: that came with its weapon.
				event.shield ??= game.serverEntities.get(event.id)?.shield;
				// The event replaces the record whole, so what later packets had added to the old
				// one is gone unless it is told again. The figure keeps its states where the new
				// record has none.
				game.serverEntities.set(event.id, event);
				game.renderServerEntity(event);
			},
			move({ id, x, y, toX, toY }) {
				const record = game.serverEntities.get(id);
				if (!record || id === game.charAccountId) return;
				const actor = actors.get(id);
				if (actor?.peerActionMotion?.state === "pickup") actor.peerActionMotion = null;
				game.renderServerEntity(Object.assign(record, { x, y, toX, toY }));
			},
			position({ id, x, y }) {
				const record = game.serverEntities.get(id);
				if (!record || id === game.charAccountId) return;
				// Clearing the goal is what makes renderServerEntity stop the walk and set the
				// figure down on the cell.
				game.renderServerEntity(Object.assign(record, { x, y, toX: undefined, toY: undefined }));
			},
			vanish({ id, reason }) {
				// The fall of the player's own character is passed over here; its other ways of
				// vanishing are not.
				if (id !== game.charAccountId || reason !== FELL) game.removeServerEntity(id, reason === FELL);
			},
			revive({ id }) {
				const record = game.serverEntities.get(id);
				// The record has to forget the death as well, or the next rendering would lay the
				// player down again.
				if (record) record.state = 0;
				const actor = actors.get(id);
				if (actor?.serverKind !== PLAYER) return;
				layDown(actor, false);
				actor.peerSitting = false;
				actor.peerActionMotion = null;
				actor.peerState = null;
			},
			actorName({ id, name }) {
				const record = game.serverEntities.get(id);
				if (record) record.name = name;
				const actor = actors.get(id);
				if (!actor) return;
				actor.name = name;
				if (actor.nameLabel) actor.nameLabel.text = name;
			},
			entityHp({ id, hp, maxHp }) {
				const actor = actors.get(id);
				if (actor) Object.assign(actor, { hp, maxHp });
			},
			appearance({ id, look, value, shield }) {
				// The number is a place in LOOKS: 2 is the weapon, 6 the hair colour. A number
				// past the end finds nothing and the packet is dropped.
				const field = LOOKS[look];
				const record = game.serverEntities.get(id);
				if (id === game.charAccountId || !record || !field) return;
				record[field] = value;
				if (shield !== undefined) record.shield = shield;
				const actor = actors.get(id);
				// A weapon can be exchanged on a player who is already built; every other look
				// goes through a full rendering.
				if (field === "weapon" && actor?.peerBuild) otherPlayers.weapon(actor, value, shield);
				else redraw(record);
			},
			action({ source, action }) {
				if (action !== SIT_DOWN && action !== STAND_UP) return;
				const sits = action === SIT_DOWN;
				const record = game.serverEntities.get(source);
				// Kept in the record too, since dressPlayer takes the posture from there at each
				// rendering.
				if (record) record.state = sits ? SITTING : 0;
				const actor = actors.get(source);
				if (!actor) return;
				actor.peerSitting = sits;
				if (sits) actor.serverMove = null;
			},
		},
	});
}

/** Nobody can do anything to it any more. */
export function stopAimingAt(game: Gameplay, actor: ServerActor): void {
	// Told for every unit that goes, whereas the attack is called off only if this very figure was
	// the target.
	game.targetGone?.(actor.serverId);
	if (actor !== game.targetMonster) return;
	game.cancelAutoAttack();
	game.targetMonster = null;
}

const DEAD = 1;
const SITTING = 2;
/**
 * An action's number, not a posture: it equals SITTING by value, but the two are compared with
 * different fields.
 */
export const SIT_DOWN = 2;
export const STAND_UP = 3;

/** What each number of a look means. */
const LOOKS = [
	...(["class", "hair", "weapon", "headBottom", "headTop", "headMid"] as const),
	...(["hairColor", "clothColor", "shield"] as const),
] as const;

/** One frame of a unit's life. False when it is over. */
function advance(
	game: Gameplay,
	actor: ServerActor,
	frameMs: number,
	now: number,
	player: { x: number; z: number },
): boolean {
	const { mesh } = actor;
	const isPlayer = actor.serverKind === PLAYER;
	const { position } = mesh;
	// A fallen player reports true for as long as it lies there, so only revive or a removal ends
	// this. A creature ends with its timer: 500 ms at 16 ms a frame leaves 4 after 31 frames, and
	// the 32nd returns false.
	if (actor.isDying) {
		if (isPlayer) otherPlayers.update(actor, frameMs, now, false);
		else {
			actorRenderer.update(actor, frameMs, "die");
			actor.deathTimer = (actor.deathTimer ?? 0) - frameMs;
			return actor.deathTimer > 0;
		}
		return true;
	}
	// Later checks override earlier ones: a hit shows over an attack, and an attack over walking.
	// Both timers run down even when their picture is not the one shown, and the walk itself goes
	// on beneath.
	let state: ActorState = walkTowards(game, actor, frameMs) ? "walk" : "idle";
	if ((actor.attackAnimTimer ?? 0) > 0) {
		actor.attackAnimTimer! -= frameMs;
		state = "attack";
	}
	if ((actor.hitFlashTimer ?? 0) > 0) {
		actor.hitFlashTimer! -= frameMs;
		state = "hurt";
	}
	if (actor.petPerformance && now >= actor.petPerformance.until) actor.petPerformance = null;
	// A trick shows only while the pet does nothing else, yet its time runs on meanwhile.
	if (state === "idle" && actor.petPerformance) state = actor.petPerformance.state;
	const away = Math.hypot(position.x - player.x, position.z - player.z);
	actor.soundDist = away;
	// Falls evenly with distance: 1 beside the player, 0.5 at 9, and 0 from 18 on.
	actor.soundVolume = Math.max(0, 1 - away / HEARD_WITHIN);
	const foe = actor.serverAttackTarget === undefined ? undefined : game.serverEffectActor(actor.serverAttackTarget);
	if (foe) actor.aimDirection = directionOf(foe.mesh.position.x - position.x, foe.mesh.position.z - position.z);
	else actor.aimDirection ??= actor.actDirection ?? 0;
	// Stiff creatures get a frame of 0 ms, so their animation stands still on its present picture.
	if (isPlayer) otherPlayers.update(actor, frameMs, now, actor.serverMove !== null);
	else if (actor.actAsset) actorRenderer.update(actor, STIFF.has(actor.bodyState ?? 0) ? 0 : frameMs, state);
	if (actor.pickBody) {
		// Taking off offsetY gives the ground beneath the figure, from which the box is raised by
		// half its height.
		actor.pickBody.position.set(position.x, position.y - actor.offsetY + PICK_HEIGHT, position.z);
	}
	return true;
}

/** In a straight line, at the pace that the server names. True while it is on its way. */
function walkTowards(game: Gameplay, actor: ServerActor, frameMs: number): boolean {
	const goal = actor.serverMove;
	if (!goal) return false;
	const { position } = actor.mesh;
	const dx = goal.x - position.x;
	const dz = goal.z - position.z;
	const distance = Math.hypot(dx, dz);
	// This also keeps a distance of 0 from reaching the division below.
	if (distance <= ARRIVED) {
		arrive(game, actor);
		return false;
	}
	if (actor.serverKind === PLAYER) {
		otherPlayers.face(actor, goal);
		actor.peerSitting = false;
	}
	// The share of the remaining way that this frame covers. At 200 ms a cell, a frame of 16 ms
	// covers 0.08; with 2 still to go that is a share of 0.04. With only 0.05 left the minimum
	// makes the share 1, so the figure lands on its goal without passing it, and the next frame
	// finds it arrived.
	const step = Math.min(distance, frameMs / Math.max(QUICKEST, actor.speed)) / distance;
	position.x += dx * step;
	position.z += dz * step;
	// The height is read anew at each step, so the figure follows slopes between the two cells.
	position.y = game.gat!.getAltitude(position.x, position.z) + actor.offsetY;
	return true;
}

/** The walk is over for the record, too, or the next change of clothes would begin it again. */
function arrive(game: Gameplay, actor: ServerActor): void {
	actor.serverMove = null;
	const record = game.serverEntities.get(actor.serverId);
	// No goal in the record, or no record at all, leaves nothing to bring up to date.
	if (record?.toX === undefined) return;
	record.x = record.toX;
	record.y = record.toY!;
	record.toX = undefined;
	record.toY = undefined;
	// The direction at the end of the walk is kept, or the next rendering would turn the unit back
	// to the one it was last told.
	record.dir = actor.serverKind === PLAYER ? actor.peerDirection : actor.actDirection;
}
