// The figures of those whom the map server shows: a plane that carries the sprite, and a name below it.

import { actorAssets } from "../../data/actor-assets";
import { companions } from "../../data/companions";
import { Mesh, type Scene } from "../../engine/core";
import { FigurePlane, figureMaterial } from "../../engine/crowd";
import { CreateBox } from "../../engine/shapes";
import { STANDING_HEIGHT } from "../../engine/standing";
import { WorldText } from "../../engine/world-text";
import type { Gameplay } from "../../game/gameplay";
import { nameSize } from "../../kit/slim";
import { FACE, SMALLEST_TEXT } from "../../kit/text-layout";
import { onScreenSize } from "../../kit/window-kit";
import { isTownsfolk, PLAYER } from "../../net/unit-kinds";
import { messageOf } from "../../shell/error-text";
import { actorRenderer } from "../../sprites/actor-renderer";
import { equipmentSprites } from "../../sprites/equipment-layers";
import { otherPlayers } from "../../sprites/other-players";
import type { Entity, ServerActor } from "./units";

const BODY_HEIGHT = 0.9;
const UNHURRIED = 200;
/** Where a name hangs: a player's from just above the ground, in world units, any other from the middle. */
const FEET = 0.15;
/** How far below that it stands, in units of the HUD. */
const BELOW_FEET = 22;
const BELOW_MIDDLE = 42;
const OUTLINE = 2;

const nameSizeOf = (kind: number, screenWidth: number): number =>
	kind === PLAYER ? nameSize(screenWidth) : SMALLEST_TEXT;

/** The server's classes of the creatures that local play knows, too. */
const LOCAL_KINDS = new Map([
	[1002, "poring"],
	[1007, "fabre"],
	[1063, "lunatic"],
]);

function spriteOf({ kind, class: of }: Entity): string | null {
	if (kind === PLAYER) return null;
	return companions.assets[of] ?? LOCAL_KINDS.get(of) ?? actorAssets[of] ?? null;
}

function createActor(scene: Scene, record: Entity): ServerActor {
	const { id: serverId, kind, class: serverClass, charId, hp, maxHp } = record;
	const id = `mob_server_${serverId}`;
	const type = spriteOf(record);
	const size = kind === PLAYER ? 2 * STANDING_HEIGHT : 2 * BODY_HEIGHT;
	const mesh =
		kind === PLAYER || type
			? new FigurePlane(id, size, scene)
			: CreateBox(id, { width: 0.65, height: 1.4, depth: 0.65 }, scene);
	mesh.billboardMode = Mesh.BILLBOARDMODE_Y;
	const material = figureMaterial(`${id}_material`, scene);
	material.diffuseColor.set(isTownsfolk(kind) ? 0.55 : 0.8, 0.7, 0.8);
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
		sinceTurn: 0,
		serverMove: null,
		guildId: 0,
		guildEmblemVersion: 0,
		nameLabel: null,
	};
	mesh.metadata = { monster: actor };
	if (isTownsfolk(kind)) actor.pickBody = pickBox(scene, actor);
	return actor;
}

/** A thin figure is hard to hit. */
function pickBox(scene: Scene, actor: ServerActor): Mesh {
	const box = CreateBox(`${actor.id}_pick`, { width: 0.75, height: 1.4, depth: 0.65 }, scene);
	box.visibility = 0;
	box.metadata = { monster: actor };
	actor.mesh.isPickable = false;
	return box;
}

export class ActorFigures {
	/** Everybody who is drawn, by the server's number. */
	readonly shown = new Map<number, ServerActor>();
	private names: WorldText | null = null;
	/** As the HUD counts it. */
	private screenWidth = 0;

	constructor(private readonly game: Gameplay) {}

	appear(record: Entity): ServerActor {
		const { game } = this;
		const scene = game.scene!;
		const actor = createActor(scene, record);
		this.place(actor, record.x, record.y);
		this.shown.set(actor.serverId, actor);
		game.monsters.push(actor);
		if (actor.serverKind === PLAYER) otherPlayers.attach(actor, record, game);
		if (game.hudAdt) {
			this.prepareNames();
			const size = nameSizeOf(actor.serverKind, this.screenWidth);
			const below = actor.serverKind === PLAYER ? BELOW_FEET : BELOW_MIDDLE;
			actor.nameLabel = this.names!.add(actor.name, size, "#ffffff", below);
		}
		if (actor.type) void this.dress(actor, actor.type);
		return actor;
	}

	prepareNames(): void {
		const { scene, hudAdt: screen } = this.game;
		if (this.names) return;
		this.names = new WorldText(scene!, screen!, FACE, "numbers", OUTLINE);
		onScreenSize(screen!, (width) => {
			this.screenWidth = width;
			for (const { nameLabel, serverKind } of this.shown.values())
				if (nameLabel) nameLabel.size = nameSizeOf(serverKind, width);
		});
	}

	place(actor: ServerActor, cellX: number, cellY: number): void {
		const { x, y, z } = this.game.serverPoint(cellX, cellY);
		actor.mesh.position.set(x, y + actor.offsetY, z);
	}

	private async dress(actor: ServerActor, type: string): Promise<void> {
		const { game } = this;
		const loaded = actorRenderer.assets[type];
		if (loaded?.uvFrames) return actorRenderer.attach(actor, loaded);
		// In full daylight its plane is an empty white square. Only where the sprite can't be had there is nothing better.
		actor.mesh.isVisible = false;
		const still = game.stampServerMap();
		const { generation } = actorRenderer;
		const counts = (): boolean =>
			still() && actorRenderer.generation === generation && this.shown.get(actor.serverId) === actor;
		try {
			const asset = await actorRenderer.prepareActor(type, game.scene!);
			if (!asset || !counts()) return;
			actorRenderer.attach(actor, asset);
			game.applyCompanionVisuals(actor);
		} catch (error) {
			if (!counts()) return;
			actor.mesh.isVisible = true;
			console.log(`[HV_GAME] Actor ${actor.serverClass} unavailable: ${messageOf(error)}`);
		}
	}

	/** Takes the name along; it is drawn with all others by `drawNames`. */
	moveName({ nameLabel, mesh, serverKind, offsetY }: ServerActor): void {
		if (!nameLabel) return;
		const { x, y, z } = mesh.position;
		nameLabel.x = x;
		nameLabel.y = serverKind === PLAYER ? y - offsetY + FEET : y;
		nameLabel.z = z;
	}

	drawNames(): void {
		this.names?.draw();
	}

	dispose(actor: ServerActor): void {
		const { game, shown } = this;
		this.free(actor);
		for (const layer of actor.actLayers ?? []) layer?.material.dispose();
		actor.mesh.dispose();
		actor.material.dispose();
		if (shown.get(actor.serverId) === actor) shown.delete(actor.serverId);
		game.monsters = game.monsters.filter((other) => other !== actor);
	}

	/** Lets go of everyone, whose meshes go with the world. The player, who stays, takes everything off, too. */
	clear(): void {
		if (this.game.scene) equipmentSprites.clear(this.game.scene);
		for (const actor of this.shown.values()) this.free(actor);
		this.shown.clear();
		// Nothing is drawn anew before the next world stands, and no name shall hang over what comes first.
		this.drawNames();
	}

	private free(actor: ServerActor): void {
		equipmentSprites.remove(actor, this.game.scene!);
		if (actor.serverKind === PLAYER) otherPlayers.dispose(actor);
		if (actor.nameLabel) this.names?.remove(actor.nameLabel);
		actor.nameLabel = null;
		actor.pickBody?.dispose();
	}
}
