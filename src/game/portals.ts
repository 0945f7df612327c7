// The portals of the current map: where they stand, and what happens when one is entered.

import type { Warp } from "../data/warps";
import { worldWarps } from "../data/warps";
import type { Scene, StandardMaterial, TransformNode, Vector3 } from "../engine/core";
import { entryOf } from "../shell/entry-of";
import type { Gameplay } from "./gameplay";
import { centreOfCell, DEFAULT_MAP, halvesOf, isMapName } from "./place";

/** One portal in the world, as its maker gives it. */
export interface WarpPortalHandle {
	name: string;
	root: TransformNode;
	pos: Vector3;
	targetMap: string;
	targetX?: number;
	targetY?: number;
	labelMaterial?: StandardMaterial;
}

/** What a portal is made from. */
export interface PortalPlan {
	name: string;
	/** World x and z. */
	pos: [number, number];
	targetMap: string;
	targetX: number;
	targetY: number;
	showLabel?: boolean;
}

declare module "./gameplay" {
	interface Gameplay {
		warpMeshes: WarpPortalHandle[];
		/** Set on arrival: one must leave every portal's circle before one works again. */
		_warpBlockedUntilExit: boolean;
		/** No portal works before this time. */
		portalCooldownUntil: number;
		setupWarpPortals(scene: Scene, map?: string): void;
		handleWarpPortal(portal: WarpPortalHandle): void;
		disposeWarpPortals(): void;
	}
}

/** Two warps to the same map closer than this are one gate. */
const ONE_GATE = 4;

/** Used where the table knows no warp of the map. */
const GATES: Record<string, PortalPlan> = {
	dovezave: {
		name: "South Gate\n(prt_fild08)",
		pos: [0, -172],
		targetMap: "prt_fild08",
		targetX: 170,
		targetY: 366,
	},
	prt_fild08: {
		name: "Dovezave City\n(South Gate)",
		pos: [0, 172],
		targetMap: "dovezave",
		targetX: 156,
		targetY: 26,
	},
};

function portalName({ name, targetMap }: Warp): string {
	const target = targetMap ? targetMap.toUpperCase() : (name ?? "");
	return name && name !== target && !name.includes("#") ? `${target}\n(${name})` : target;
}

function planPortals(map: string, warps: readonly Warp[], halves: { halfW: number; halfH: number }): PortalPlan[] {
	const portals: PortalPlan[] = [];
	for (const warp of warps) {
		const { x, z } = centreOfCell(warp, halves);
		const { targetMap, targetX, targetY } = warp;
		const known = portals.some(
			(other) => other.targetMap === targetMap && Math.hypot(other.pos[0] - x, other.pos[1] - z) < ONE_GATE,
		);
		if (!known) portals.push({ name: portalName(warp), pos: [x, z], targetMap, targetX, targetY });
	}
	const gate = entryOf(GATES, map);
	return portals.length || !gate ? portals : [gate];
}

export function installPortals(game: Gameplay): void {
	game.warpMeshes = [];
	game._warpBlockedUntilExit = false;
	game.portalCooldownUntil = 0;

	game.setupWarpPortals = (scene, map = game.currentMap || DEFAULT_MAP) => {
		game.disposeWarpPortals();
		const warps = entryOf(worldWarps, map) ?? [];
		planPortals(map, warps, halvesOf(game.gat)).forEach((plan, index) => {
			const height = game.gat ? game.gat.getAltitude(...plan.pos) : 0.4;
			const portal = globalThis.HV_WarpPortal?.create(scene, plan, height, index);
			if (portal) game.warpMeshes.push(portal);
		});
	};

	game.handleWarpPortal = (portal) => {
		if (game.isWarping || game._itemUseXhr) return;
		const target = portal.targetMap || (game.currentMap === DEFAULT_MAP ? "prt_fild08" : DEFAULT_MAP);
		console.log("[WARP] Entering portal:", portal.name, target);
		// A portal that leads nowhere is refused here, or it would hold the player for good.
		if (!isMapName(target)) {
			game._warpBlockedUntilExit = true;
			return;
		}
		game.isWarping = true;
		game.playEffectSound("ef_teleportation.mp3", 0.2);
		void game.switchMap(target, portal.targetX, portal.targetY);
	};

	game.disposeWarpPortals = () => {
		for (const { root, labelMaterial } of game.warpMeshes) {
			root.dispose();
			labelMaterial?.dispose(false, true);
		}
		game.warpMeshes = [];
	};
}
