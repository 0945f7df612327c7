// Draws what a character wears over its body: headgear, weapon, shield and the cart that follows it, each a sprite of its
// own that keeps step with the body.

import { characterData } from "../data/jobs";
import { Mesh, type Scene, type StandardMaterial } from "../engine/core";
import { FigurePlane, figureMaterial, joinCrowd } from "../engine/crowd";
import type { CrowdPlane } from "../engine/crowd-planes";
import { readText } from "../engine/files";
import type { Stance } from "../engine/pixel-art";
import { STANDING_HEIGHT } from "../engine/standing";
import { clock } from "../shell/clock";
import { messageOf } from "../shell/error-text";
import type { ActFile, ActFrame, ActLayer, ActPoint } from "./actions";
import { directionOf } from "./actor-motion";
import { type Appearance, type EquipmentManifest, type PartKind, type WornPart, wornParts } from "./equipment-parts";
import { equipmentPose } from "./equipment-pose";
import { type EquipmentAsset, EquipmentSpriteShelf } from "./equipment-sprites";
import { ACTION_BASES, ATTACKS } from "./figure-actions";
import { CELL, FEET, HEAD } from "./figure-sheet";
import { bodyStance, PIXELS_A_UNIT } from "./figure-texture";
import { spriteParser } from "./sprite-parser";
import { takeTint } from "./state-tint";

/** What the body shows in this frame. */
interface BodyPose {
	/**
	 * Any whole number; draw folds it into 0 to 7.
	 */
	direction?: number;
	/**
	 * The first of eight actions in a row, one for each direction.
	 */
	actionBase?: number;
	frame?: number;
	/** Milliseconds into the current attack. */
	elapsed?: number;
	duration?: number;
}

interface Ground {
	getAltitude(x: number, z: number): number;
}

/** Another player's record, or the world session itself for one's own character. */
export interface Wearer {
	mesh?: Mesh | null;
	playerMesh?: Mesh | null;
	/**
	 * For another player, the world that holds the ground; one's own session has the ground
	 * itself.
	 */
	peerGame?: unknown;
	gat?: Ground | null;
}

interface Layer {
	mesh: Mesh;
	material: StandardMaterial;
	drawn: CrowdPlane;
}

/** How a part's layers lie: around which point, in which frame, and how far in front of the body. */
interface Shown extends ActPoint {
	frame: ActFrame | undefined;
	order: number;
}

interface Part {
	kind: PartKind;
	asset: EquipmentAsset;
	/**
	 * By layer number, with holes where no image has been needed yet.
	 */
	layers: (Layer | undefined)[];
	shown?: Shown;
	/** A cart stands on its own. */
	cart?: { root: Mesh; placed: boolean };
}

/** What one wearer has on. */
interface Outfit {
	readonly appearance: Appearance;
	/**
	 * Filled in the order in which the files arrive, so nothing may depend on their places here.
	 */
	readonly parts: Part[];
	readonly scale: number;
	/** There once everything has come; nothing is drawn before. */
	body?: { actions: ActFile; hair: ActFile };
	/**
	 * The action that the clock runs for; -1 before the first.
	 */
	clockBase: number;
	clockStart: number;
	lastElapsed: number;
}

const MANIFEST = "app:///assets/hv/equipment/manifest.json";
const RETRY_AFTER = 5000;
const IN_FRONT = -0.002;
const BEHIND = 0.002;
/**
 * The body counts as 0, so these are drawn over it, and a negative order goes under it.
 */
const ORDERS: Record<Exclude<PartKind, "cart">, number> = {
	headBottom: 1,
	headMid: 2,
	headTop: 3,
	weapon: 4,
	shield: 5,
};
const SHIELD_BEHIND = -2;
const CART_LEASH = 8;
/** A cart is pulled one unit behind; less than this more doesn't move it. */
const SLACK = 1.001;
const CART_SHADE = 0.8;
/**
 * The clock is kept below this and wraps to 0; differences are taken around the wrap.
 */
const CLOCK = 2 ** 32;

const ATTACK_BASES = new Set<number>(ATTACKS.map((name) => ACTION_BASES[name]));

/**
 * Set once loadData has succeeded. Nobody is dressed before, which is why dress may take it for
 * granted.
 */
let manifest: EquipmentManifest | undefined;
let loading: Promise<EquipmentManifest> | undefined;

/**
 * The outfits of one scene. An outfit is made as soon as a look is seen, filled by dress in the
 * background and drawn by update from the first frame after everything has come. Whether an outfit
 * is still the one in the map tells late loads if they are wanted.
 */
class Wardrobe {
	readonly shelf: EquipmentSpriteShelf;
	readonly outfits = new Map<object, Outfit>();
	/** Looks that couldn't be had, and when to try them again. */
	private readonly failures = new WeakMap<object, { appearance: Appearance; until: number }>();

	constructor(private readonly scene: Scene) {
		this.shelf = new EquipmentSpriteShelf(scene);
	}

	update(wearer: Wearer, owner: Mesh, appearance: Appearance, pose: BodyPose): void {
		const failure = this.failures.get(wearer);
		// The wait holds only for the look that failed; another one is tried at once.
		if (failure && clock() < failure.until && looksSame(failure.appearance, appearance)) {
			this.remove(wearer);
			return;
		}
		let outfit = this.outfits.get(wearer);
		if (!outfit || !looksSame(outfit.appearance, appearance)) {
			// The clock passes to the new outfit, so a change of gear in the middle of an attack
			// doesn't start its motion over.
			const { clockBase = -1, clockStart = 0, lastElapsed = 0 } = outfit ?? {};
			this.remove(wearer);
			const scale = characterData.actorScale(appearance.jobId);
			outfit = { appearance, parts: [], scale, clockBase, clockStart, lastElapsed };
			this.outfits.set(wearer, outfit);
			void this.dress(wearer, owner, outfit);
		}
		// Read while the files are still loading too, so that the pieces appear in step with the
		// action under way.
		const since = readClock(outfit, pose);
		if (outfit.body) draw(outfit, outfit.body, wearer, owner, pose, since);
	}

	/**
	 * Fetches the figure's actions and every worn piece side by side. It deals with its own
	 * failures, since nobody awaits it.
	 */
	private async dress(wearer: Wearer, owner: Mesh, outfit: Outfit): Promise<void> {
		const { appearance, parts } = outfit;
		const { gender, hair, hairColor, job } = appearance;
		// Compares the outfit itself and not the look: one that was taken off and put on again
		// during the load is a new one.
		const isWorn = (): boolean => this.outfits.get(wearer) === outfit;
		const put = async ({ kind, id }: WornPart): Promise<void> => {
			const asset = await this.shelf.acquire(manifest!, id);
			// Whoever acquires must release. A piece that comes too late goes back here; one that
			// is in the parts goes back in remove.
			if (!isWorn()) this.shelf.release(asset);
			else parts.push({ kind, asset, layers: [], cart: kind === "cart" ? makeCart(this.scene, owner) : undefined });
		};
		try {
			const [character] = await Promise.all([
				spriteParser.loadAndParseCharacter(gender, hair, hairColor, job),
				...wornParts(manifest!, appearance).map(put),
			]);
			outfit.body = { actions: character.bodyAct, hair: character.hairAct };
		} catch (error) {
			// A failure of an outfit that has been replaced must not undress its successor.
			if (!isWorn()) return;
			// The first failure ends the wait while other pieces may still be on their way; with
			// the outfit out of the map, they give themselves back as they arrive.
			this.remove(wearer);
			this.failures.set(wearer, { appearance, until: clock() + RETRY_AFTER });
			console.error(`[HV_EQUIPMENT] ${messageOf(error)}`);
		}
	}

	remove(wearer: object): void {
		const outfit = this.outfits.get(wearer);
		if (!outfit) return;
		this.outfits.delete(wearer);
		for (const { layers, cart, asset } of outfit.parts) {
			for (const layer of layers) {
				layer?.mesh.dispose();
				layer?.material.dispose();
			}
			cart?.root.dispose();
			this.shelf.release(asset);
		}
	}
}

function looksSame(a: Appearance, b: Appearance): boolean {
	for (const field in b) {
		const was = a[field as keyof Appearance];
		const is = b[field as keyof Appearance];
		// Objects are compared by what they hold, so a caller may build a new appearance each
		// frame without dressing anew. Their keys must come in the same order.
		if (was !== is && (typeof is !== "object" || JSON.stringify(was) !== JSON.stringify(is))) return false;
	}
	return true;
}

/** Milliseconds since the action began. An attack that starts over starts the clock over. */
function readClock(outfit: Outfit, { actionBase = 0, elapsed = 0 }: BodyPose): number {
	const now = clock() % CLOCK;
	const attacks = ATTACK_BASES.has(actionBase);
	const into = Math.max(0, elapsed);
	// Time that runs backwards within an attack, say from 450 to 20, means that a new one has
	// begun with the same action.
	if (actionBase !== outfit.clockBase || (attacks && into < outfit.lastElapsed)) {
		outfit.clockBase = actionBase;
		// An attack is dated back by what has already passed: seen at 5000 with 120 elapsed, it
		// starts at 4880. Other actions start now.
		outfit.clockStart = attacks ? now - into : now;
	}
	outfit.lastElapsed = into;
	// Adding the full circle keeps this right across the wrap: a start 40 before it and a now of
	// 10 give 50.
	return (now - outfit.clockStart + CLOCK) % CLOCK;
}

const NOWHERE: ActPoint = { x: 0, y: 0 };
/**
 * One object for all calls; showFrame copies its numbers, and nobody may keep it.
 */
const anchor = { x: 0, y: 0 };

function draw(
	outfit: Outfit,
	body: NonNullable<Outfit["body"]>,
	wearer: Wearer,
	owner: Mesh,
	{ direction: looks = 0, actionBase = 0, frame = 0 }: BodyPose,
	since: number,
): void {
	// The remainder of a negative number is negative, hence the second step: -1 becomes 7, and 9
	// becomes 1.
	const direction = ((looks % 8) + 8) % 8;
	const index = actionBase + direction;
	const head = equipmentPose.frame(body.actions, index, frame)?.pos[0] ?? HEAD;
	for (const part of outfit.parts) {
		const { kind, asset, cart } = part;
		if (cart) {
			const { direction: pulled, moves } = pullCart(cart, wearer, owner, direction);
			const action = asset.actions[pulled];
			// A cart that stands shows its first frame. One that rolls runs by the common clock:
			// at 1000, with a delay of 150 and four frames, it is at step 6 % 4 = 2. A delay of 0
			// counts as 100.
			const step = moves && action ? Math.floor(clock() / Math.max(1, action.delay || 100)) % action.length : 0;
			showFrame(part, action?.[step], NOWHERE, 0, outfit.scale, owner);
			continue;
		}
		const onHead = kind !== "weapon" && kind !== "shield";
		const chosen = equipmentPose.select(asset.actions, index, frame, onHead ? body.hair : undefined, since);
		const joint = onHead ? chosen?.animation.pos[0] : undefined;
		// Headgear hangs by its joint on the head of the body's present frame, so it nods along.
		// Weapon and shield share the body's own origin and need no shift.
		anchor.x = joint ? head.x - joint.x : 0;
		anchor.y = joint ? head.y - joint.y : 0;
		// Seen from the left and from behind, the arm with the shield is on the far side.
		const order =
			kind === "shield" && direction >= 2 && direction <= 5 ? SHIELD_BEHIND : ORDERS[kind as keyof typeof ORDERS];
		showFrame(part, chosen?.animation, anchor, order, outfit.scale, owner);
	}
}

/** Planes stay from frame to frame; those without an image now are hidden. */
function showFrame(
	part: Part,
	frame: ActFrame | undefined,
	{ x, y }: ActPoint,
	order: number,
	scale: number,
	owner: Mesh,
): void {
	const { layers, shown } = part;
	// The planes are laid out anew only when something here has changed. Scale is left out because
	// it is fixed for the life of an outfit.
	if (!shown || shown.frame !== frame || shown.x !== x || shown.y !== y || shown.order !== order) {
		part.shown = { frame, x, y, order };
		placeLayers(part, part.shown, scale, owner);
	}
	if (!frame) return;
	// Colours are taken every frame, even when the layout stays, because the wearer may fade or
	// change its tint meanwhile.
	for (let i = 0; i < frame.layers.length; i++) if (layers[i]) colourLayer(layers[i]!, frame.layers[i]!, owner);
}

function placeLayers(part: Part, shown: Shown, scale: number, owner: Mesh): void {
	const { asset, layers, cart } = part;
	const { frame, order } = shown;
	// Goes past the frame's own layers to the planes left from earlier ones: with two layers now
	// and five planes, the last three are hidden.
	const count = Math.max(frame?.layers.length ?? 0, layers.length);
	for (let i = 0; i < count; i++) {
		const layer = frame?.layers[i];
		const number = layer ? layer.spr + (layer.sprType ? asset.indexed : 0) : -1;
		if (!layer || layer.spr < 0 || !layer.sx || !layer.sy || !asset.frames[number]) {
			layers[i]?.mesh.setEnabled(false);
			continue;
		}
		const plane = (layers[i] ??= makeLayer(part, i, scale, owner));
		// A cart is a figure of its own, whose layers stack by number; on the body, all layers of
		// a piece share the order of its kind.
		plane.drawn.order = cart ? i : order;
		placeLayer(plane, layer, asset, number, shown, scale);
		plane.mesh.setEnabled(true);
	}
}

function makeLayer({ kind, cart }: Part, index: number, scale: number, owner: Mesh): Layer {
	const scene = owner.getScene();
	const name = `hvEquipment_${kind}_${index}`;
	const mesh = new FigurePlane(name, 1, scene);
	// Under the body's mesh a piece moves and turns with it; a cart's layers hang on its own root
	// instead.
	mesh.parent = cart?.root ?? owner;
	mesh.isPickable = false;
	const material = figureMaterial(`${name}_material`, scene);
	material.disableLighting = true;
	mesh.material = material;
	const stance: Stance | undefined = cart && { ...bodyStance(scale), shade: CART_SHADE };
	return { mesh, material, drawn: joinCrowd(mesh, index, stance) };
}

function placeLayer(
	{ mesh, material, drawn }: Layer,
	{ x, y, sx, sy, angle, mirror }: ActLayer,
	asset: EquipmentAsset,
	number: number,
	at: Shown,
	scale: number,
): void {
	const { w, h, page, uv } = asset.frames[number]!;
	// An odd size puts the middle on half a pixel, so that the edges fall on whole ones: 25 wide
	// at x 0 has its middle at 0.5 and its left edge at -12.
	const across = (x + at.x + (w % 2) / 2) / PIXELS_A_UNIT;
	// Sprite files count y downwards from the feet point, the plane upwards from the middle of the
	// cell.
	const up = (CELL / 2 - FEET.y - y - at.y - (h % 2) / 2) / PIXELS_A_UNIT;
	// Scaling is done around the ground and not the mesh's middle: a point at -STANDING_HEIGHT
	// stays there at any scale, so small figures don't float.
	mesh.position.set(
		across * scale,
		scale === 1 ? up : (up + STANDING_HEIGHT) * scale - STANDING_HEIGHT,
		at.order < 0 ? BEHIND : IN_FRONT,
	);
	const pixel = scale / PIXELS_A_UNIT;
	// Sizes stay positive; a negative scale is shown by swapping the corners below.
	mesh.scaling.set(w * Math.abs(sx) * pixel, h * Math.abs(sy) * pixel, 1);
	mesh.rotation.z = (-angle * Math.PI) / 180;
	// A mirrored layer with a negative sx is turned twice, which leaves it as it was.
	const turned = mirror !== sx < 0;
	const { corners } = drawn;
	corners[0] = corners[6] = turned ? uv[2] : uv[0];
	corners[2] = corners[4] = turned ? uv[0] : uv[2];
	corners[1] = corners[3] = sy < 0 ? uv[3] : uv[1];
	corners[5] = corners[7] = sy < 0 ? uv[1] : uv[3];
	const texture = asset.textures[page]!;
	if (material.diffuseTexture !== texture) material.diffuseTexture = texture;
}

/** It fades, and takes the colour of a state, with its wearer. */
function colourLayer({ mesh, material }: Layer, { color }: ActLayer, owner: Mesh): void {
	takeTint(material, color, owner.material as StandardMaterial | null);
	// Lighting is off for these planes, so the colour has to come from the emissive part.
	material.emissiveColor.copyFrom(material.diffuseColor);
	mesh.visibility = owner.visibility;
	mesh.alphaIndex = owner.alphaIndex;
	mesh.renderingGroupId = owner.renderingGroupId;
}

function makeCart(scene: Scene, { position }: Mesh): Part["cart"] {
	const root = new Mesh("hvCartRoot", scene);
	root.billboardMode = Mesh.BILLBOARDMODE_Y;
	root.isPickable = false;
	root.position.copyFrom(position);
	return { root, placed: false };
}

/**
 * Filled anew by each call of pullCart; read it before the next.
 */
const pulled = { direction: 0, moves: false };

/** A cart follows on the line between itself and whoever pulls it; after a leap it stands behind them. */
function pullCart(cart: NonNullable<Part["cart"]>, wearer: Wearer, owner: Mesh, direction: number): typeof pulled {
	const { root } = cart;
	const { x, y, z } = owner.position;
	let dx = x - root.position.x;
	let dz = z - root.position.z;
	let distance = Math.hypot(dx, dz);
	if (!cart.placed || distance > CART_LEASH) {
		// Directions are eighths of a turn. For direction 2 the pull points to -x, so the cart is
		// put one unit to the +x side.
		const behind = (direction * Math.PI) / 4;
		dx = -Math.sin(behind);
		dz = -Math.cos(behind);
		distance = 1;
		root.position.x = x - dx;
		root.position.z = z - dz;
		cart.placed = true;
	}
	// Rounding can leave the cart a hair more than one unit away after a pull; without the slack
	// its wheels would go on turning at rest.
	pulled.moves = distance > SLACK;
	if (pulled.moves) {
		// Keeps the line and shortens it to one unit: with the wearer at x 10 and the cart at 7,
		// it goes to 9.
		root.position.x = x - dx / distance;
		root.position.z = z - dz / distance;
	}
	const ground = ((wearer.peerGame as Wearer | undefined) ?? wearer).gat;
	// The root's origin lies above the ground by the standing height, like a figure's. Where no
	// ground is known, the cart takes the wearer's height.
	root.position.y = ground ? ground.getAltitude(root.position.x, root.position.z) + STANDING_HEIGHT : y;
	root.renderingGroupId = owner.renderingGroupId;
	root.alphaIndex = owner.alphaIndex;
	pulled.direction = directionOf(dx, dz);
	return pulled;
}

const wardrobes = new WeakMap<Scene, Wardrobe>();

export const equipmentSprites = {
	/** Read once; a failure is forgotten, so that the next call tries again. */
	loadData(): Promise<EquipmentManifest> {
		loading ??= readText(MANIFEST)
			.then((text) => {
				if (!text) throw new Error("Equipment manifest unavailable");
				manifest = JSON.parse(text) as EquipmentManifest;
				return manifest;
			})
			.catch((error) => {
				// Forgotten before the error is passed on, so whoever catches it may call again
				// straight away.
				loading = undefined;
				throw error;
			});
		return loading;
	},

	/** Once a frame, after the body's own frame is chosen. */
	update(wearer: Wearer | null | undefined, scene: Scene, appearance: Appearance, pose: BodyPose): void {
		const owner = wearer?.mesh ?? wearer?.playerMesh;
		if (!manifest || !wearer || !owner) return;
		let wardrobe = wardrobes.get(scene);
		if (!wardrobe) wardrobes.set(scene, (wardrobe = new Wardrobe(scene)));
		wardrobe.update(wearer, owner, appearance, pose);
	},

	// To be called when a wearer leaves: the wardrobe holds on to it, its meshes and its sprites
	// until then.
	remove(wearer: object, scene: Scene): void {
		wardrobes.get(scene)?.remove(wearer);
	},

	/** Undresses everyone. */
	clear(scene: Scene): void {
		const wardrobe = wardrobes.get(scene);
		// A Map allows entries to be deleted while its keys are walked. The wardrobe itself stays
		// for whoever is dressed next.
		for (const wearer of wardrobe?.outfits.keys() ?? []) wardrobe!.remove(wearer);
	},
};

export type EquipmentSprites = typeof equipmentSprites;
