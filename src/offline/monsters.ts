// The creatures of a world without a server. They wander about their homes, turn on whoever strikes them, and come back
// some time after they were slain.

import { Mesh, type Scene } from "../engine/core";
import { figureMaterial } from "../engine/crowd";
import { CreatePlane } from "../engine/shapes";
import { type Actor, groundAt } from "../game/actors";
import type { Gameplay } from "../game/gameplay";
import { createGroundMark } from "../game/ground-mark";
import { actorRenderer } from "../sprites/actor-renderer";
import { type Home, homesOn, MOB_DEFS, type MonsterDefinition, type MonsterKind } from "./roster";

/**
 * Creates the creatures of a map and takes them away again. spawnMonstersForMap first clears the
 * old ones, then loads the pictures for the kinds needed, and only when these have arrived does
 * settle build each creature at its home and the renderer attach to it. Each creature carries its
 * own state, so melee and spells write hits, HP and end times straight onto it. Loading takes
 * time, and a run overtaken by another load must leave nothing behind.
 */
export interface LocalMonster extends Actor, MonsterDefinition {
	name: string;
	type: MonsterKind;
	hp: number;
	maxHp: number;

	/** It has been hurt, and is after the player. */
	targetPlayer: boolean;
	/** No new attack before this time. */
	attackCooldown: number;
	isAttackingPlayer: boolean;
	attackAnimTimer: number;
	attackHitDealt: boolean;
	hitFlashTimer: number;

	/**
	 * Its home, kept apart from the target below, which starts out as the same place.
	 */
	spawnX: number;
	spawnZ: number;
	/** Where it wanders to. */
	targetX: number;
	targetZ: number;
	isMoving: boolean;
	wanderTimer: number;
	hopTimer: number;
	animTimer: number;

	isDead: boolean;
	isDying: boolean;
	deathTimer: number;
	respawnTimer: number;

	/** Spells, each until a time. */
	frozenUntil?: number;
	/**
	 * Missing until a spell sets it to a moment on the clock; it holds a point in time, not a time
	 * left.
	 */
	stoneUntil?: number;
	slowUntil?: number;
	stormHits?: number;
	_spellStatusVisual?: boolean;
}

declare module "../game/gameplay" {
	interface Gameplay {
		/** The disc under the selected creature. */
		targetReticle: Mesh | null;
		setupMonsterSystem(scene: Scene): void;
		spawnMonstersForMap(map?: string): Promise<void>;
		clearMonsters(): void;
	}
}

/** A creature's middle above the ground. */
export const BODY_HEIGHT = 0.9;
/**
 * Each creature draws its own first wait from this range, so they don't all set off together.
 */
const WANDERS_AFTER = [2000, 5000] as const;

export const between = (low: number, high: number): number => low + Math.random() * (high - low);

/** The local creatures among the actors; online there are none. */
export const localMonsters = (game: Gameplay): LocalMonster[] => game.monsters as LocalMonster[];

function settle(game: Gameplay, scene: Scene, id: string, [kind, x, z]: Home): LocalMonster {
	const { name, hp, exp, minAtk, maxAtk, attackDelay, attackRange, drops } = MOB_DEFS[kind];
	const mesh = CreatePlane(id, { size: 1.8 }, scene);
	mesh.billboardMode = Mesh.BILLBOARDMODE_Y;
	// The plane is 1.8 high and placed by its middle, so 0.9 above the ground puts its lower edge
	// on it: ground at 2 gives a middle at 2.9.
	mesh.position.set(x, groundAt(game, x, z) + BODY_HEIGHT, z);
	const material = figureMaterial(`mobMat_${id}`, scene);
	mesh.material = material;
	return {
		id,
		name,
		type: kind,
		mesh,
		material,
		hp,
		maxHp: hp,
		exp,
		minAtk,
		maxAtk,
		attackDelay,
		attackRange,
		drops,
		targetPlayer: false,
		attackCooldown: 0,
		isAttackingPlayer: false,
		attackAnimTimer: 0,
		attackHitDealt: false,
		hitFlashTimer: 0,
		spawnX: x,
		spawnZ: z,
		targetX: x,
		targetZ: z,
		isMoving: false,
		wanderTimer: between(...WANDERS_AFTER),
		hopTimer: 0,
		animTimer: between(0, 10),
		isDead: false,
		isDying: false,
		deathTimer: 0,
		respawnTimer: 0,
	};
}

export function installLocalMonsters(game: Gameplay): void {
	game.targetReticle = null;
	game.addFeature({ enter: () => game.clearMonsters() });

	game.setupMonsterSystem = (scene) => {
		game.monsters = [];
		game.clearDamagePopups();
		game.targetReticle = createGroundMark("targetReticle", "foe", 2, scene);
	};

	game.spawnMonstersForMap = async (wanted) => {
		const scene = game.scene;
		if (!scene) return;
		game.clearMonsters();
		// An empty name counts as none and falls through to the next choice.
		const map = wanted || game.currentMap || "dovezave";
		const homes = homesOn(map);
		// This and the loading generation are read after clearing and before the wait, so a change
		// in either while loading shows that this run is out of date.
		const { generation } = actorRenderer;
		const load = game.loadingGeneration;
		try {
			// Each kind is asked for once, however many homes it has. The lookup by type below
			// relies on every kind being in this list.
			const assets = await actorRenderer.prepareAtlas([...new Set(homes.map(([kind]) => kind))], scene);
			// Checked before any mesh is made; otherwise creatures of a map already left would
			// join the new one.
			if (!assets || actorRenderer.generation !== generation || game.loadingGeneration !== load) return;
			homes.forEach((home, index) => {
				const monster = settle(game, scene, `mob_${map}_${index}`, home);
				game.monsters.push(monster);
				actorRenderer.attach(monster, assets[monster.type]!);
			});
			console.log(`[MOB_ACT] ${homes.length} monsters on ${map}`);
		} catch (error) {
			// A failure in an outdated run is dropped silently. In a current one it is logged, and
			// the part is still reported as complete below, so the load goes on without the
			// creatures.
			if (actorRenderer.generation !== generation || game.loadingGeneration !== load) return;
			console.error("[MOB_ACT]", error);
		}
		game.completeGameplayLoadPart("mobs", map, load);
	};

	game.clearMonsters = () => {
		for (const { mesh, material, actLayers } of game.monsters) {
			// The layers have materials of their own besides the creature's, and the list may be
			// absent or have gaps.
			for (const layer of actLayers ?? []) layer?.material.dispose();
			mesh.dispose();
			material.dispose();
		}
		game.monsters = [];
		actorRenderer.release();
		// Together with the next line this drops the references to creatures whose meshes were
		// just disposed. It needs cancelAutoAttack to be installed before the first clearing.
		game.cancelAutoAttack();
		game.targetMonster = null;
		if (game.targetReticle) game.targetReticle.isVisible = false;
		game.clearDamagePopups();
	};
}
