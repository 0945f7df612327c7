// What the world session asks of online play. All of it is absent until a map server drives the world.

import type { AbstractMesh, Scene } from "../engine/core";
import type { Rectangle } from "../engine/gui";
import type { Actor } from "../game/actors";

declare module "../game/gameplay" {
	interface Gameplay {
		serverGeneration?: number;
		/** What the server says of the player's own character. */
		serverSelfState?: { effectState?: number };
		serverWeaponType?: number;
		serverDropMeshes?: Map<number, AbstractMesh>;
		serverCards?: Rectangle | null;
		updateEquipmentSprites?(): void;
		requestServerWalk?(x: number, z: number): void;
		pickupServerDrop?(id: number): void;

		/** A long press on another player opens a menu; a short one is a tap. */
		beginPlayerPress?(player: Actor, pointerId: number, scene: Scene): void;
		movePlayerPress?(pointerId: number, x: number, y: number): void;
		endPlayerPress?(pointerId: number, x: number, y: number): void;
		cancelPlayerPress?(): void;
	}
}
