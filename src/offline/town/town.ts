// The capital on its own: a walk through the town where no world session is there to run the game. No monsters, no
// server, nothing is saved.

import type { CharacterRecord } from "../../data/character-record";
import {
	type AbstractMesh,
	Color3,
	type FreeCamera,
	Mesh,
	PointerEventTypes,
	type PointerInfo,
	type Scene,
	StandardMaterial,
	Texture,
	type TransformNode,
	Vector3,
} from "../../engine/core";
import type { AdvancedDynamicTexture, TextBlock } from "../../engine/gui";
import { CreateGround, CreatePlane } from "../../engine/shapes";
import { STANDING_HEIGHT } from "../../engine/standing";
import { lightAfternoon } from "../../game/afternoon";
import { createGroundMark } from "../../game/ground-mark";
import { squeeze } from "../../kit/window-kit";
import type { CollisionGrid, MapLoadResult, Waypoint } from "../../maps/map";
import { mapLoader } from "../../maps/map-loader";
import type { WorldData } from "../../maps/world-file";
import { clock } from "../../shell/clock";
import { createPlayerPlane } from "../../sprites/player-plane";
import { readyWalk } from "../../sprites/ready-walk";
import { buildTownHud, NAME } from "./hud";
import { TownMusic } from "./music";
import { buildFountain, buildPortals, moveSights, type Portal } from "./sights";
import { writeSign } from "./sign";

const MAP = "dovezave";
const SQUARE = { width: 340, height: 420 };
const PLATE = { width: 460, height: 60 };
const PLATE_TEXT = 28;
/**
 * Far under the ground, where the marker waits for the first tap.
 */
const HIDDEN = -999;
/**
 * Nearer than this, a waypoint counts as reached. It is more than one step of moveSpeed.
 */
const REACHED = 0.28;
/**
 * Cells along each side of the walk sheet: steps of the walk across, directions down. It also
 * serves as the number of directions in step.
 */
const CELLS = 8;

/**
 * Built once by the first init and afterwards shown or hidden. The map, its models and the music
 * arrive later and in their own time, so whatever arrives takes its state from isLoaded.
 */
export class TownWorld {
	scene: Scene | null = null;
	camera: FreeCamera | null = null;
	gat: CollisionGrid | null = null;
	rsw: WorldData | null = null;
	groundMeshes: AbstractMesh[] = [];
	buildingMeshes: TransformNode[] = [];
	fountainMeshes: Mesh[] = [];
	fountainWaterMesh: Mesh | null = null;
	fountainJet: Mesh | null = null;
	warpMeshes: Portal[] = [];
	/**
	 * Means that the town is on show, not that the map has arrived: hide sets it back to false.
	 * Frames, taps and music all ask it.
	 */
	isLoaded = false;

	playerMesh: Mesh | null = null;
	charTexture: Texture | null = null;
	clickCursor: Mesh | null = null;
	/**
	 * Changed in place. The mesh holds a copy, so each change must be followed by copyFrom on its
	 * position.
	 */
	readonly playerPos = new Vector3(0, STANDING_HEIGHT, -2);
	readonly targetPos = new Vector3(0, STANDING_HEIGHT, -2);
	walkPath: Waypoint[] = [];
	pathIndex = 0;
	/** World units a frame. */
	moveSpeed = 0.18;
	isWalking = false;
	direction = 0;
	walkFrameIndex = 0;
	walkTimer = 0;
	frameInterval = 90;
	cursorPulse = 0;
	lastTime = 0;

	charName = "Adventurer";
	charGender: "m" | "f" = "m";
	charHair = 1;
	charHairColor = 0;
	charLevel = 1;
	charJob = "Novice";
	charHp = 40;
	charMaxHp = 40;
	charSp = 11;
	charMaxSp = 11;

	hudAdt: AdvancedDynamicTexture | null = null;
	nameText: TextBlock | null = null;
	pName: TextBlock | null = null;
	hpTxt: TextBlock | null = null;
	spTxt: TextBlock | null = null;
	/**
	 * Moves the town's own water; there is none until takeWater has run.
	 */
	private flow?: () => void;
	private readonly music = new TownMusic(() => this.isLoaded);

	/**
	 * The first call builds the town. A later one changes the character and shows what is there,
	 * keeping the scene and camera of the first. Without a character the last one stays; a plain
	 * string is a name, and the rest becomes a new character's.
	 */
	init(scene: Scene, camera: FreeCamera, character?: CharacterRecord | string): void {
		if (character !== undefined) this.take(typeof character === "string" ? { name: character } : character);
		if (this.playerMesh) {
			this.show();
			this.introduce();
			return;
		}
		console.log("[DOVEZAVE] Initializing Complete 3D Dovezave City for:", this.charName, "Gender:", this.charGender);
		this.scene = scene;
		this.camera = camera;
		this.buildGround(scene);
		this.setupFountainWater(scene);
		// Not waited for. Until the map comes, or if it fails, the town is walked on the paving
		// from buildGround. The answer cannot come before this method ends, so settle finds the
		// player already built.
		mapLoader.loadMap(scene, MAP).then(
			(map) => this.settle(scene, map),
			(error) => console.error("[DOVEZAVE] Error loading authentic map:", error),
		);
		this.buildPlayer(scene);
		camera.rotation.setAll(0);
		camera.position.set(0, 18, -20);
		camera.setTarget(this.playerPos.clone());
		// Added in the first init alone; adding it at each entry would make one tap count several
		// times.
		scene.onPointerObservable.add((pointer) => this.onTap(pointer), PointerEventTypes.POINTERDOWN);

		const hud = buildTownHud(scene, () => this.leave());
		this.hudAdt = hud.screen;
		[this.pName, this.hpTxt, this.spTxt] = [hud.name, hud.hp, hud.sp];
		// Needs the name plate from buildPlayer and the texts of the HUD, so it comes after both.
		this.introduce();
		// Set before the first frame, which would otherwise measure its time from 0.
		this.lastTime = clock();
		scene.onBeforeRenderObservable.add(() => this.onFrame(clock()));
		this.isLoaded = true;
		this.playBGM();
		console.log("[DOVEZAVE] Complete 3D Dovezave City & World Ready!");
	}

	/** Whatever the record leaves out, or gives as nothing, is a new character's. */
	private take(record: Partial<CharacterRecord>): void {
		this.charName = record.name || "Adventurer";
		// Either field can make the character female; anything else, or nothing at all, gives "m".
		this.charGender = record.gender === "Female" || record.sex === "F" ? "f" : "m";
		this.charHair = record.hairStyle || 1;
		this.charHairColor = record.hairColor ?? 0;
		this.charLevel = record.baseLv || 1;
		this.charJob = record.job || "Novice";
		// Each value falls back by itself: a record with 0 HP of 100 shows 40 / 100.
		this.charHp = record.hp || 40;
		this.charMaxHp = record.maxHp || 40;
		this.charSp = record.sp || 11;
		this.charMaxSp = record.maxSp || 11;
	}

	private introduce(): void {
		this.nameText!.text = `${this.charName}  Lv.${this.charLevel} ${this.charJob}`;
		this.pName!.text = `${this.charName} (${this.charJob} Lv ${this.charLevel})`;
		// Squeezed after the words are set, since it is the new name that has to fit.
		squeeze(this.nameText!, PLATE.width - 20, 0.5, PLATE_TEXT);
		squeeze(this.pName!, NAME.width, 0, NAME.size);
		this.hpTxt!.text = `HP ${this.charHp} / ${this.charMaxHp}`;
		this.spTxt!.text = `SP ${this.charSp} / ${this.charMaxSp}`;
		// The old sheet is released first, or each change of character would leave one behind.
		this.charTexture?.dispose();
		this.charTexture = readyWalk(this.scene!, this.charGender);
		const skin = this.playerMesh!.material as StandardMaterial;
		skin.diffuseTexture = this.charTexture;
		// The new sheet has not been set to a cell yet. The direction is kept, so the next
		// character faces the way the last one did.
		this.showStep(0);
	}

	/**
	 * Moves the sheet under the plane instead of changing the picture. Rows are counted from the
	 * top while the offset grows upward: step 3 in direction 2 gives 3 / 8 = 0.375 across and (7 -
	 * 2) / 8 = 0.625 up.
	 */
	private showStep(frame: number): void {
		this.walkFrameIndex = frame;
		if (!this.charTexture) return;
		this.charTexture.uOffset = frame / CELLS;
		this.charTexture.vOffset = (CELLS - 1 - this.direction) / CELLS;
	}

	private buildGround(scene: Scene): void {
		lightAfternoon(scene, "prtLight", "prtSun");
		const touched = CreateGround("pickPlane", SQUARE, scene);
		touched.position.y = 0.01;
		// Unseen but still found by picking, which isVisible = false would prevent. It is not in
		// groundMeshes, so settle and appear leave it alone.
		touched.visibility = 0;
		const ground = CreateGround("prt_fallback_ground", SQUARE, scene);
		const paving = new Texture("app:///assets/hv/textures/paving.png", scene);
		// One tile covers 340 / 25 = 13.6 by 420 / 30 = 14 units, so the stones look nearly
		// square.
		paving.uScale = 25;
		paving.vScale = 30;
		const stone = new StandardMaterial("prtStone", scene);
		stone.diffuseTexture = paving;
		stone.specularColor = Color3.Black();
		ground.material = stone;
		this.groundMeshes.push(ground);
	}

	private buildPlayer(scene: Scene): void {
		const { mesh: player, material } = createPlayerPlane("novicePlayer", scene);
		player.position.copyFrom(this.playerPos);
		material.useAlphaFromDiffuseTexture = true;
		this.playerMesh = player;

		const marker = createGroundMark("clickMarker", "goal", 1.7, scene);
		marker.position.y = HIDDEN;
		this.clickCursor = marker;

		const plate = CreatePlane("nameTag", { width: 4.8, height: 1.2 }, scene);
		// As a child of the player it follows each step without further work. Its words stay empty
		// until introduce.
		plate.parent = player;
		plate.position.y = 2.3;
		plate.billboardMode = Mesh.BILLBOARDMODE_ALL;
		plate.isPickable = false;
		const look = { width: 512, height: 128, size: PLATE_TEXT, color: "#ffffff", plate: PLATE };
		this.nameText = writeSign(plate, "", look);
	}

	/** Takes over what has been loaded of the town. */
	private settle(scene: Scene, map: MapLoadResult): void {
		if (map.terrainMesh) {
			// Hidden by isVisible and not by setEnabled, because appear enables everything in
			// groundMeshes at each entry and would bring the paving back. The loop must run before
			// the terrain joins the list, or it would hide that too.
			for (const fallback of this.groundMeshes) fallback.isVisible = false;
			this.groundMeshes.push(map.terrainMesh);
			// The player may have left while the map was loading; this holds for the water,
			// portals and models as well.
			map.terrainMesh.setEnabled(this.isLoaded);
			console.log("[DOVEZAVE] Authentic 3D GND terrain mesh active!");
		}
		if (map.gat) {
			this.gat = map.gat;
			// Until now the height was a guess without a grid, so the player is set on the real
			// ground at once instead of easing there.
			this.playerPos.y = map.gat.getAltitude(this.playerPos.x, this.playerPos.z) + STANDING_HEIGHT;
			this.targetPos.copyFrom(this.playerPos);
			this.playerMesh!.position.copyFrom(this.playerPos);
			console.log("[DOVEZAVE] GAT A* Collision & Altitude ready! Initial Y=", this.playerPos.y);
			this.setupWarpPortals(scene);
		}
		if (map.waterMesh) this.takeWater(map.waterMesh, map.waterAnim);
		if (!map.rsw) return;
		this.rsw = map.rsw;
		console.log("[DOVEZAVE] Spawning authentic HV 3D models across entire Dovezave City...");
		mapLoader.spawnPlazaObjects(scene, map.rsw, map.gat, { x: 0, z: 8 }, 350).then(
			(models) => {
				if (!models?.length) return;
				this.buildingMeshes.push(...models);
				for (const model of models) model.setEnabled(this.isLoaded);
				console.log(`[DOVEZAVE] All ${models.length} Dovezave world instances registered!`);
			},
			(error) => console.error("[DOVEZAVE] Error placing models:", error),
		);
	}

	/** The town's own water lies where its fountain really stands; what stood in for it goes. */
	private takeWater(water: TransformNode, flow?: () => void): void {
		// The list and both references are emptied along with the meshes, so that neither appear
		// nor moveSights touches something disposed.
		for (const mesh of this.fountainMeshes) mesh.dispose();
		this.fountainMeshes = [];
		this.fountainWaterMesh = this.fountainJet = null;
		// Listed with the buildings so that appear shows and hides it with them.
		this.buildingMeshes.push(water);
		water.setEnabled(this.isLoaded);
		this.flow = flow;
	}

	setupWarpPortals(scene: Scene): void {
		// Asking twice builds nothing new, and without a grid there are no heights to build on.
		if (this.warpMeshes.length || !this.gat) return;
		this.warpMeshes = buildPortals(scene, this.gat);
		for (const { root } of this.warpMeshes) root.setEnabled(this.isLoaded);
		console.log(`[DOVEZAVE] Created ${this.warpMeshes.length} authentic HV Warp Portals!`);
	}

	setupFountainWater(scene: Scene): void {
		const { meshes, basin, jet } = buildFountain(scene);
		this.fountainMeshes = meshes;
		this.fountainWaterMesh = basin;
		this.fountainJet = jet;
	}

	private onTap(pointer: PointerInfo): void {
		// While a finger or mouse is held on the GUI, the tap belongs to the GUI and must not send
		// the player off.
		if (!this.isLoaded || globalThis.activeGUIPointers?.size) return;
		const scene = this.scene!;
		const ray = scene.createPickingRay(scene.pointerX, scene.pointerY, null, this.camera);
		const { origin: from, direction: to } = ray;
		// The grid's own ray comes first. Only if it gives nothing is the picked point used, and
		// the scene is searched anew only if the event brought no hit.
		const hit = this.gat?.raycast(from.x, from.y, from.z, to.x, to.y, to.z);
		const picked = (): Vector3 | null | undefined =>
			pointer.pickInfo?.hit ? pointer.pickInfo.pickedPoint : scene.pick(scene.pointerX, scene.pointerY)?.pickedPoint;
		const goal = hit ?? picked();
		if (!goal) return;
		if (!this.gat) {
			// Without a grid there is no way to search, so the walk is one straight line to the
			// point, with no marker and no click.
			this.walk([{ x: goal.x, y: goal.y || 0, z: goal.z }]);
			return;
		}
		const path = this.gat.findPath(this.playerPos.x, this.playerPos.z, goal.x, goal.z);
		// With no way there, a walk already under way simply goes on.
		if (!path?.length) return;
		this.walk(path);
		const end = path.at(-1)!;
		const marker = this.clickCursor!;
		// Set where the path ends, which need not be where the tap fell, and slightly raised so
		// that the ground does not swallow it.
		marker.position.set(end.x, end.y + 0.08, end.z);
		marker.isVisible = true;
		marker.scaling.setAll(1.2);
		this.music.click();
	}

	/**
	 * The path must hold at least one waypoint. It replaces a walk under way and starts from where
	 * the player is now.
	 */
	private walk(path: Waypoint[]): void {
		const end = path.at(-1)!;
		this.targetPos.set(end.x, end.y + STANDING_HEIGHT, end.z);
		this.walkPath = path;
		this.pathIndex = 0;
		this.isWalking = true;
	}

	private stand(): void {
		this.isWalking = false;
		this.walkPath = [];
		this.pathIndex = 0;
		this.showStep(0);
		this.clickCursor!.isVisible = false;
	}

	onFrame(now: number): void {
		if (!this.playerMesh || !this.isLoaded) return;
		const passed = now - this.lastTime;
		this.lastTime = now;
		if (this.isWalking) this.step(passed);
		const { playerPos: player, camera } = this;
		if (camera) {
			// Each frame closes 8% of the gap, so the camera trails softly: 10 units off, it moves
			// 0.8 and then 0.736. It rests 20 behind the player and 17.5 above.
			camera.position.x += (player.x - camera.position.x) * 0.08;
			camera.position.z += (player.z - 20 - camera.position.z) * 0.08;
			camera.position.y += (player.y + 17.5 - camera.position.y) * 0.08;
			camera.setTarget(player);
		}
		this.flow?.();
		moveSights(this.warpMeshes, this.fountainWaterMesh, this.fountainJet, now);
	}

	private step(passed: number): void {
		const next = this.walkPath[this.pathIndex];
		if (!next) {
			this.stand();
			return;
		}
		const player = this.playerPos;
		const [dx, dz] = [next.x - player.x, next.z - player.z];
		const distance = Math.hypot(dx, dz);
		// Arrival takes a frame of its own without moving; the next waypoint is aimed at in the
		// frame after.
		if (distance < REACHED) {
			this.pathIndex += 1;
			if (this.pathIndex >= this.walkPath.length) this.stand();
			return;
		}
		// The share of the way covered in this frame: at 0.9 away, 0.18 / 0.9 = 0.2. It cannot
		// pass 1, so the waypoint is not overrun, and the check above keeps the distance from
		// being 0.
		const share = Math.min(distance, this.moveSpeed) / distance;
		player.x += dx * share;
		player.z += dz * share;
		const ground = this.gat?.getAltitude(player.x, player.z) ?? next.y;
		// Closes 28% of the difference per frame, so steps and edges in the ground do not jerk the
		// player.
		player.y += (ground + STANDING_HEIGHT - player.y) * 0.28;
		this.playerMesh!.position.copyFrom(player);
		const degrees = (Math.atan2(-dx, -dz) * 180) / Math.PI;
		// Eight directions of 45 degrees, with 0 toward negative z. Walking toward positive x
		// gives -90, so 270 and direction 6. The last remainder is needed because 350 rounds to 8,
		// which must be 0 again.
		this.direction = Math.round(((degrees + 360) % 360) / 45) % CELLS;
		this.walkTimer += passed;
		if (this.walkTimer >= this.frameInterval) {
			// What is left over is dropped: with frames of 16 ms the cell changes at 96, every
			// sixth frame.
			this.walkTimer = 0;
			this.walkFrameIndex = (this.walkFrameIndex + 1) % CELLS;
		}
		// Called even when the step is the same, since the direction may have changed.
		this.showStep(this.walkFrameIndex);
		this.cursorPulse += passed * 0.008;
		this.clickCursor!.scaling.setAll(1 + 0.18 * Math.sin(this.cursorPulse));
	}

	show(): void {
		this.appear(true);
		// No frames were counted while hidden; without this the whole absence would pass as one
		// long frame.
		this.lastTime = clock();
		this.playBGM();
	}

	hide(): void {
		this.stopBGM();
		this.appear(false);
	}

	/**
	 * Reaches what has arrived so far; settle gives later parts the same state. Enabling does not
	 * touch isVisible, so the replaced paving and a resting marker stay unseen.
	 */
	private appear(shown: boolean): void {
		this.isLoaded = shown;
		const portals = this.warpMeshes.map(({ root }) => root);
		const parts = [...this.groundMeshes, ...this.fountainMeshes, ...this.buildingMeshes, ...portals];
		for (const part of [...parts, this.playerMesh, this.clickCursor]) part?.setEnabled(shown);
		if (this.hudAdt) this.hudAdt.rootContainer.isVisible = shown;
	}

	private leave(): void {
		this.music.click(0.2);
		// Silences the town before the title is played. Where there is no login screen to return
		// to, leaving ends here.
		this.hide();
		const login = globalThis.HVLoginUI;
		if (!login) return;
		if (login.adt) login.adt.rootContainer.isVisible = true;
		login.showScreen("charSelect");
		this.music.playTitle();
	}

	playBGM(): void {
		this.music.play();
	}

	stopBGM(): void {
		this.music.stop();
	}
}
