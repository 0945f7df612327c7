// The camera looks north and down on the player: the closer it is zoomed in, the lower.

import { type FreeCamera, Vector3 } from "../engine/core";
import type { Gameplay } from "./gameplay";

declare module "./gameplay" {
	interface Gameplay {
		baseCameraOffsetY: number;
		baseCameraOffsetZ: number;
		/** 1 is farthest. The camera eases from the current towards the wanted zoom. */
		zoomFactor: number;
		targetZoomFactor: number;
		minZoom: number;
		maxZoom: number;
		/** Moves the wanted zoom, within its limits. */
		zoomBy(change: number): void;
	}
}

/** Radians from the view's lower edge to its upper one; and the least from left to right, on a screen held upright. */
const VIEW_HEIGHT = 0.8;
const LEAST_WIDTH = 0.62;
/** How far the view may reach above the player: higher up, a tall screen would show where the world ends. */
const VIEW_ABOVE = 0.45;
const ZOOM_EASING = 0.12;
const FOLLOWING = 0.1;
const aim = new Vector3();

export const viewHeight = (aspect: number): number =>
	Math.max(VIEW_HEIGHT, 2 * Math.atan(Math.tan(LEAST_WIDTH / 2) / aspect));

/** Keeps enough of the world to both sides in sight, whichever way the screen is held. */
export function keepViewWide(camera: FreeCamera): void {
	const engine = camera.getEngine();
	const widen = (): void => {
		camera.fov = viewHeight(engine.getRenderWidth() / engine.getRenderHeight());
	};
	engine.onResizeObservable.add(widen);
	widen();
}

/** Places the camera at once, after a jump. */
export function aimCamera(game: Gameplay): void {
	moveCamera(game, 1);
}

/** Lets it ease after a player who walks. */
export function followWithCamera(game: Gameplay): void {
	game.zoomFactor += (game.targetZoomFactor - game.zoomFactor) * ZOOM_EASING;
	moveCamera(game, FOLLOWING);
}

function moveCamera(game: Gameplay, share: number): void {
	const player = game.playerMesh?.position;
	const camera = game.camera;
	if (!camera || !player) return;
	const { zoomFactor } = game;
	const { position } = camera;
	position.x += (player.x - position.x) * share;
	position.y += (player.y + game.baseCameraOffsetY * zoomFactor - position.y) * share;
	position.z += (player.z + game.baseCameraOffsetZ * zoomFactor - position.z) * share;
	camera.setTarget(aim.set(player.x, player.y + 0.5 * (1 - zoomFactor), player.z));
	camera.rotation.x += Math.max(0, camera.fov / 2 - VIEW_ABOVE);
}

export function installCamera(game: Gameplay): void {
	game.baseCameraOffsetY = 17.5;
	game.baseCameraOffsetZ = -20;
	game.zoomFactor = 1;
	game.targetZoomFactor = 1;
	game.minZoom = 0.4;
	game.maxZoom = 1;
	game.zoomBy = (change) => {
		game.targetZoomFactor = Math.min(game.maxZoom, Math.max(game.minZoom, game.targetZoomFactor + change));
	};
}
