/*
 * Lays skill units through server events and reads back which effects are still held. The stubbed
 * effects global notes every effect under its name and scale, and its remove disposes the meshes
 * that were joined to the effect. A real scene on an engine without a screen lets the trap test
 * pick with the pointer. The camera looks down on the one cell that the units are laid on.
 */
import { NullEngine } from "@babylonjs/core/Engines/nullEngine";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { type AbstractMesh, FreeCamera, Scene, Vector3 } from "../../engine/core";
import type { Gameplay } from "../../game/gameplay";
import { meadow, quietWorld } from "../../game/quiet-world.fixture";
import type { ServerEvent } from "../../net/events";
import { installSkillUnits } from "./skill-units";

interface Shown {
	name: string;
	disposed: boolean;
	meshes: AbstractMesh[];
}

let game: Gameplay;
let scene: Scene;
let shown: Shown[];

beforeEach(() => {
	shown = [];
	scene = new Scene(new NullEngine());
	const camera = new FreeCamera("camera", new Vector3(0.5, 10, 0.5), scene);
	// The small step in z keeps the view from running exactly along the up axis, which would leave
	// it without a direction.
	camera.setTarget(new Vector3(0.5, 0, 0.501));
	// A scale of 1 is left out of the name, so 0.3 reads as "field_healing 0.3" and full size as
	// "field_flames".
	const show = (name: unknown, scale: unknown): Shown => {
		const effect = {
			name: `${name}${scale === undefined || scale === 1 ? "" : ` ${scale}`}`,
			disposed: false,
			meshes: [],
		};
		shown.push(effect);
		return effect;
	};
	vi.stubGlobal("HV_SkillEffects", {
		portal: () => show("portal", 1),
		reference: (_scene: unknown, id: unknown, _at: unknown, { scale }: { scale: number }) => show(id, scale),
		play: (_scene: unknown, name: string, _at: unknown, { scale }: { scale: number }) => show(name, scale),
		// takeAway calls this even for a unit that shows nothing, so the effect may be undefined.
		remove(_scene: unknown, effect?: Shown) {
			if (!effect) return;
			effect.disposed = true;
			for (const mesh of effect.meshes) mesh.dispose();
		},
	});
	game = quietWorld((world) => {
		Object.assign(world, { clearServerSkillVisuals: () => {}, syncServerEntities: () => {} });
		installSkillUnits(world);
	});
	// Cell 50, 50 comes out at 0.5, 0.5, right under the camera.
	const serverPoint = (x: number, y: number) => ({ x: x - 49.5, y: 0, z: y - 49.5 });
	Object.assign(game, { scene, gat: meadow(), isLoaded: true, serverPoint });
});
afterEach(() => {
	scene.getEngine().dispose();
	vi.unstubAllGlobals();
});

const hear = (event: object): void => game.receiveServerEvent(event as ServerEvent);
/**
 * Each unit has the number 5, so laying another replaces the one before.
 */
const lay = (kind: number, more: object = {}): void =>
	hear({ type: "skillUnit", id: 5, source: 1, x: 50, y: 50, class: kind, level: 1, visible: 1, ...more });
const seen = (): string[] => shown.filter(({ disposed }) => !disposed).map(({ name }) => name);

it.each([
	[129, "portal"],
	[127, "field_flames"],
	[131, "field_healing 0.3"],
	[165, "field_music"],
])("class %i looks like %s", (kind, look) => {
	lay(kind);
	expect(seen()).toEqual([look]);
});

it("shows nothing of what is hidden or unknown, and a unit that is told again only once", () => {
	lay(127, { visible: 0 });
	lay(9999);
	expect(seen()).toEqual([]);
	lay(127);
	lay(127);
	// The second event took the first effect away before drawing its own; a further render must
	// not add one.
	game.renderServerSkillUnit(game.serverSkillUnitData.get(5)!);
	expect(seen()).toEqual(["field_flames"]);
	hear({ type: "warp", map: "x", x: 1, y: 1 });
	expect([seen(), game.serverSkillUnitData.size]).toEqual([[], 0]);
});

it("a trap is found under a tap for as long as it lies there", () => {
	lay(143);
	// The pick needs the matrices of the camera and the box, which a render brings up to date.
	scene.render();
	scene.pointerX = scene.getEngine().getRenderWidth() / 2;
	scene.pointerY = scene.getEngine().getRenderHeight() / 2;
	expect(game.trapUnder!(scene)).toEqual({ id: 5, point: { x: 0.5, y: 0, z: 0.5 } });
	// The unit turns from a trap into fire: the invisible box has to go with the old effect, or
	// the tap would still find it.
	hear({ type: "appearance", id: 5, look: 0, value: 127 });
	expect([seen(), game.trapUnder!(scene)]).toEqual([["field_flames"], undefined]);
	hear({ type: "skillUnitGone", id: 5 });
	expect([seen(), scene.meshes.length]).toEqual([[], 0]);
});
