// Things that lie on the ground, and picking them up.

import type { AbstractMesh } from "../engine/core";
import { figureMaterial } from "../engine/crowd";
import { CreateBox } from "../engine/shapes";
import type { Gameplay } from "../game/gameplay";
import type { ServerEvent } from "../net/events";
import { send } from "../net/network";
import { clock } from "../shell/clock";
import { GREY } from "../shell/colors";
import type { Stamp } from "../shell/era";
import { whileOnline } from "./server-mode";

type Drop = ServerEvent<"drop">;

declare module "../game/gameplay" {
	interface Gameplay {
		/**
		 * All that the server has told of, drawn or not. serverDropMeshes holds only what is
		 * drawn, under the same numbers.
		 */
		serverDrops: Map<number, Drop>;
		serverDropMeshes: Map<number, AbstractMesh>;
		/** What the player is on the way to. */
		pendingServerPickup: { id: number; counts: Stamp; expires: number } | null;
		renderServerDrop(drop: Drop): void;
		removeServerDrop(id: number): void;
		/**
		 * Takes away the meshes only; serverDrops is left to the caller.
		 */
		clearServerDrops(): void;
		pickupServerDrop(id: number): void;
		/**
		 * Has to be called again and again while the player walks, with a time from the same clock
		 * as `expires`.
		 */
		updatePendingPickup(now: number): void;
		executeLootNearby(): void;
	}
}

/** World units. */
const SIZE = 0.3;
const ABOVE_GROUND = 0.2;
const TOUCHED = 1;
/** World units, along each axis. */
const REACH = 2;
/**
 * In ms; a walk that takes longer no longer ends in picking up.
 */
const PATIENCE_MS = 12_000;

export function installFloorItems(game: Gameplay): void {
	game.serverDrops = new Map();
	game.serverDropMeshes = new Map();
	game.pendingServerPickup = null;

	// While the map isn't ready nothing is drawn, but the drop stays in serverDrops and worldShown
	// draws it later. A number that already has a mesh is passed over, so calling twice makes no
	// second one.
	game.renderServerDrop = ({ id, x: cellX, y: cellY }) => {
		if (!game.gat || game.isGameplayLoading || !game.isLoaded || game.serverDropMeshes.has(id)) return;
		const scene = game.scene!;
		const thing = CreateBox(`serverDrop_${id}`, { size: SIZE }, scene);
		const { x, y, z } = game.serverPoint(cellX, cellY);
		thing.position.set(x, y + ABOVE_GROUND, z);
		const material = figureMaterial(`serverDropMat_${id}`, scene);
		material.diffuseColor.set(0.9, 0.8, 0.35);
		thing.material = material;
		// A fingertip covers more than the thing.
		const touched = CreateBox(`serverDropTouch_${id}`, { size: TOUCHED }, scene);
		touched.visibility = 0;
		touched.parent = thing;
		// Both meshes carry the drop's number, so a touch on either leads to the same thing.
		for (const mesh of [thing, touched]) mesh.metadata = { serverDrop: id };
		game.serverDropMeshes.set(id, thing);
	};

	game.removeServerDrop = (id) => {
		const thing = game.serverDropMeshes.get(id);
		// The material is made for this one thing alone, so it goes with it. An unknown number
		// does nothing.
		thing?.material?.dispose();
		thing?.dispose();
		game.serverDropMeshes.delete(id);
	};

	game.clearServerDrops = () => {
		// Works on a copy of the keys, as each removal deletes from the map.
		for (const id of [...game.serverDropMeshes.keys()]) game.removeServerDrop(id);
	};

	function isInReach({ x: cellX, y: cellY }: Drop): boolean {
		const { x, z } = game.serverPoint(cellX, cellY);
		const { position } = game.playerMesh!;
		// Under way the server has the character a step behind what is drawn, and it says nothing to who can't reach a thing.
		const reach = game.isWalking ? REACH - 1 : REACH;
		// A square, not a circle: 1.5 along one axis is near enough when standing, but not while
		// walking, where the reach is 1.
		return Math.abs(x - position.x) <= reach && Math.abs(z - position.z) <= reach;
	}

	// Asks at once when the thing is in reach. Otherwise it notes the thing and walks there, and
	// updatePendingPickup asks later. There is one such note, so a new choice replaces the last.
	game.pickupServerDrop = (id) => {
		const drop = game.serverDrops.get(id);
		if (!drop || game.isPlayerDead || game.isGameplayLoading) return;
		game.cancelAutoAttack();
		if (isInReach(drop)) {
			send({ type: "pickup", target: id });
			return;
		}
		game.pendingServerPickup = { id, counts: game.stampServerMap(), expires: clock() + PATIENCE_MS };
		const { x, z } = game.serverPoint(drop.x, drop.y);
		game.requestServerWalk(x, z, true);
	};

	game.updatePendingPickup = (now) => {
		const pending = game.pendingServerPickup;
		if (!pending) return;
		const drop = game.serverDrops.get(pending.id);
		// Somebody else may have taken the thing, the map may have changed, or the time is up. The
		// wish is dropped, but the walk goes on.
		if (!drop || !pending.counts() || now > pending.expires) game.pendingServerPickup = null;
		else if (isInReach(drop)) {
			// Forgotten before sending, so the next call doesn't ask a second time.
			game.pendingServerPickup = null;
			game.cancelServerWalkRoute();
			send({ type: "pickup", target: pending.id });
		}
	};

	whileOnline(game, {
		executeLootNearby() {
			const { position } = game.playerMesh!;
			const distanceTo = (drop: Drop): number => {
				const { x, z } = game.serverPoint(drop.x, drop.y);
				return Math.hypot(x - position.x, z - position.z);
			};
			// Nearest in a straight line, unlike the reach, which goes by axis. With nothing on
			// the ground, `nearest` is undefined and the player gets a notice.
			const [nearest] = [...game.serverDrops.values()].sort((one, other) => distanceTo(one) - distanceTo(other));
			if (nearest) game.pickupServerDrop(nearest.id);
			else game.spawnNotificationPopup("Tiada loot berdekatan.", GREY);
		},
	});

	// Clears the wish, the list and the meshes together, so that nothing of one map is drawn or
	// picked up on the next.
	const forgetAll = (): void => {
		game.pendingServerPickup = null;
		game.serverDrops = new Map();
		game.clearServerDrops();
	};

	game.addFeature({
		enter: forgetAll,
		leave: forgetAll,
		// Draws what was told of while the map was still loading.
		worldShown() {
			for (const drop of game.serverDrops.values()) game.renderServerDrop(drop);
		},
		hears: {
			warp: forgetAll,
			drop(drop) {
				game.serverDrops.set(drop.id, drop);
				game.renderServerDrop(drop);
			},
			// Both must go: left in serverDrops, the thing could still be chosen as the nearest
			// loot.
			dropGone({ id }) {
				game.serverDrops.delete(id);
				game.removeServerDrop(id);
			},
		},
	});
}
