// The portals that lead from map to map: a vortex on the ground, light that rises from it, and above it where it leads.
// All portals of a scene share two textures, drawn once, and three materials.

import { worldNames } from "../data/warps";
import {
	Color3,
	Constants,
	DynamicTexture,
	Mesh,
	type Scene,
	StandardMaterial,
	Texture,
	TransformNode,
	Vector3,
} from "../engine/core";
import { reckonedTexture } from "../engine/drawn-again";
import { CreatePlane } from "../engine/shapes";
import { writtenWidth } from "../engine/world-text";
import type { PortalPlan, WarpPortalHandle } from "../game/portals";
import { entryOf } from "../shell/entry-of";

type Plan = Omit<PortalPlan, "name" | "targetMap" | "targetX" | "targetY"> & Partial<PortalPlan>;
type Pixel = (u: number, v: number) => [red: number, green: number, blue: number, alpha: number];

interface Shared {
	vortex: Texture;
	mist: Texture;
	ground: StandardMaterial;
	aura: StandardMaterial;
	spark: StandardMaterial;
}

interface WarpPortal extends WarpPortalHandle {
	ringOuter: Mesh;
	ringInner: Mesh;
	ribbons: Mesh[];
	sparks: Mesh[];
	/** Seconds by which its motion is ahead of the others'. */
	phase: number;
	label?: Mesh;
}

const SPARKS = 6;
const OUT_OF_SIGHT = 130;
const LABEL_HEIGHT = 3.8;
/** The height of a sign's letters in the world, and the least on the screen, in points. */
const LETTERS = 0.17;
const LEAST_LETTERS = 6;
const LARGEST_LABEL = 2.6;
/** A sign that stands between the camera and the player lets the player be seen. */
const BEFORE_A_FACE = 0.3;
/** How far the camera's look falls on each cell northward. */
const LOOKING_DOWN = 17.5 / 20;
/** How far north of its foot the top of a sign stands, for each cell of its height. */
const LEANS = 0.7;
/** How near one must come to read where it leads. */
const SEEN_WITHIN = 28;
const FADES_OVER = 12;
const LONGEST_TITLE = 30;

const bell = (distance: number, width: number): number => Math.exp(-((distance / width) ** 2));

const vortexPixel: Pixel = (u, v) => {
	const x = (u - 0.5) * 2;
	const y = (v - 0.5) * 2;
	const r = Math.hypot(x, y);
	const edge = Math.min(1, Math.max(0, (1 - r) * 12));
	const ring = bell(r - 0.76, 0.027) + bell(r - 0.76, 0.11) * 0.3;
	const arms = bell(Math.sin(3 * Math.atan2(y, x) - 12 * r), 0.16) * Math.max(0, 1 - r) * Math.min(1, 8 * r);
	const light = Math.min(1, ring + arms + Math.exp(-30 * r * r) * 0.5);
	return [80 + Math.round(175 * light), 160 + Math.round(95 * light), 255, Math.round(255 * light * edge)];
};

const mistPixel: Pixel = (u, v) => {
	const x = 2 * u - 1;
	const h = 1 - v;
	const bend = Math.sin(15 * h) * (0.3 + 0.15 * h);
	const ribbon = bell(x - bend, 0.1) + bell(x + bend, 0.08) * 0.55;
	const light = Math.min(1, ribbon + Math.exp(-6 * x * x) * 0.14);
	const fade = Math.max(0, 1 - h) ** 1.7 * Math.min(1, 15 * h);
	return [100 + Math.round(155 * light), 190 + Math.round(65 * light), 255, Math.round(210 * light * fade)];
};

export function portalTitle({ targetMap, name }: Partial<PortalPlan>): string {
	const [title = ""] = (entryOf(worldNames, targetMap ?? "") || targetMap || name || "").split("\n");
	return title.length > LONGEST_TITLE ? `${title.slice(0, LONGEST_TITLE - 3)}...` : title;
}

export class WarpPortals {
	scene: Scene | null = null;
	resources: Shared | null = null;
	private model: TransformNode | undefined;

	texture(scene: Scene, name: string, width: number, height: number, pixel: Pixel): Texture {
		return reckonedTexture(name, scene, width, height, () => {
			const bytes = new Uint8Array(width * height * 4);
			for (let row = 0, at = 0; row < height; row++) {
				for (let column = 0; column < width; column++, at += 4) {
					bytes.set(pixel((column + 0.5) / width, (row + 0.5) / height), at);
				}
			}
			return bytes;
		});
	}

	material(scene: Scene, name: string, texture: Texture): StandardMaterial {
		const made = new StandardMaterial(name, scene);
		made.diffuseTexture = texture;
		made.useAlphaFromDiffuseTexture = true;
		made.disableLighting = true;
		made.emissiveColor = new Color3(0.7, 0.9, 1);
		made.specularColor = Color3.Black();
		made.backFaceCulling = false;
		made.alphaMode = Constants.ALPHA_ADD;
		made.disableDepthWrite = true;
		return made;
	}

	prepare(scene: Scene): Shared {
		if (this.scene === scene && this.resources) return this.resources;
		this.scene = scene;
		const vortex = this.texture(scene, "hvWarpVortex", 256, 256, vortexPixel);
		const mist = this.texture(scene, "hvWarpRisingLight", 128, 256, mistPixel);
		mist.wrapU = Texture.CLAMP_ADDRESSMODE;
		mist.wrapV = Texture.WRAP_ADDRESSMODE;
		// Its first row lies at the foot of a plane: turned over, the light is brightest at the ground and rises.
		mist.vScale = -1;
		this.resources = {
			vortex,
			mist,
			ground: this.material(scene, "hvWarpGround", vortex),
			aura: this.material(scene, "hvWarpAura", mist),
			spark: this.material(scene, "hvWarpSpark", vortex),
		};
		// Shaders are compiled for what is to be painted: for a portal that nobody sees, before the first real one.
		this.model = this.create(scene, { pos: [0, 0], showLabel: false }, 0, 0).root;
		for (const mesh of this.model.getChildMeshes()) mesh.isVisible = false;
		return this.resources;
	}

	create(scene: Scene, plan: Plan, groundY: number, index: number): WarpPortal {
		const { ground, aura, spark } = this.prepare(scene);
		this.model?.dispose();
		this.model = undefined;
		const root = new TransformNode(`hvWarp_${index}`, scene);
		root.position.set(plan.pos[0], groundY, plan.pos[1]);
		const plane = (name: string, width: number, height: number, y: number, material: StandardMaterial): Mesh => {
			const made = CreatePlane(`${name}_${index}`, { width, height }, scene);
			made.parent = root;
			made.position.y = y;
			made.material = material;
			made.isPickable = false;
			return made;
		};
		const disc = (name: string, size: number, y: number): Mesh => {
			const made = plane(name, size, size, y, ground);
			made.rotation.x = Math.PI / 2;
			return made;
		};
		const portal: WarpPortal = {
			name: "",
			targetMap: "",
			...plan,
			root,
			pos: root.position,
			ringOuter: disc("warpOuterVortex", 4.6, 0.09),
			ringInner: disc("warpInnerVortex", 2.7, 0.13),
			ribbons: [0, 1].map((i) => {
				const made = plane(`warpLightRibbon_${i}`, 2.2 - 0.5 * i, 3.4 - 0.4 * i, 1.7, aura);
				made.billboardMode = Mesh.BILLBOARDMODE_Y;
				made.position.x = i ? 0.25 : -0.25;
				// What is stretched has a shader of its own, which would else be built when one first comes near.
				made.scaling.x = 1.08;
				made.computeWorldMatrix(true);
				return made;
			}),
			sparks: Array.from({ length: SPARKS }, (_, i) => {
				const made = plane(`warpSpark_${i}`, 0.15, 0.15, 0, spark);
				made.billboardMode = Mesh.BILLBOARDMODE_ALL;
				return made;
			}),
			phase: (index % 997) * 0.73,
		};
		if (plan.showLabel === false) return portal;
		const material = labelMaterial(scene, portalTitle(plan), index);
		const label = plane("warpDestination", 4, 1, LABEL_HEIGHT, material);
		label.billboardMode = Mesh.BILLBOARDMODE_ALL;
		return Object.assign(portal, { label, labelMaterial: material });
	}

	update(portals: readonly WarpPortalHandle[], time: number, player?: { x: number; z: number }): void {
		if (!this.resources) return;
		const t = time / 1000;
		const { ground, aura, mist } = this.resources;
		ground.alpha = 0.68 + 0.12 * Math.sin(2.3 * t);
		aura.alpha = 0.65 + 0.1 * Math.sin(1.7 * t);
		mist.vOffset = (0.18 * t) % 1;
		for (const portal of portals) {
			const { root, pos } = portal;
			// Out of every camera's sight a portal costs nothing.
			if (player) root.setEnabled(Math.hypot(player.x - pos.x, player.z - pos.z) < OUT_OF_SIGHT);
			if (root.isEnabled(false)) move(portal as WarpPortal, t, player);
		}
	}
}

function move(portal: WarpPortal, t: number, player?: { x: number; z: number }): void {
	const { ringOuter, ringInner, ribbons, sparks, label } = portal;
	const p = t + portal.phase;
	// Laid flat by a turn about x, a disc spins about its own z.
	ringOuter.rotation.z = 0.55 * p;
	ringInner.rotation.z = -0.9 * p;
	ringInner.scaling.setAll(1 + 0.04 * Math.sin(2.4 * p));
	for (let i = 0; i < ribbons.length; i++) {
		ribbons[i]!.position.x = 0.2 * Math.sin(1.4 * p + i * Math.PI);
		ribbons[i]!.scaling.x = 1 + 0.08 * Math.sin(1.7 * p + i);
	}
	for (let i = 0; i < sparks.length; i++) {
		const h = (0.55 * p + i / SPARKS) % 1;
		const angle = 1.8 * p + 2.4 * i;
		const radius = 0.8 * (1 - 0.55 * h);
		sparks[i]!.position.set(Math.cos(angle) * radius, 0.25 + 3 * h, Math.sin(angle) * radius);
		sparks[i]!.scaling.setAll(0.3 + 0.9 * Math.sin(Math.PI * h));
	}
	if (!label || !player) return;
	const east = player.x - portal.pos.x;
	const north = player.z - portal.pos.z;
	const distance = Math.hypot(east, north);
	label.isVisible = distance < SEEN_WITHIN;
	const size = label.isVisible ? legibleSize(label) : 1;
	label.scaling.setAll(size);
	label.position.y = LABEL_HEIGHT + (size - 1) / 2;
	// It leans back towards the house whose door it names, and enlarged it would stick in its eaves.
	const forward = LEANS * (size - 1);
	label.position.z = -forward;
	// Seen from above, the sign reaches so many cells north; the player's name hangs below the feet.
	const reach = (LABEL_HEIGHT - 0.5 + size) / LOOKING_DOWN + 0.5;
	const hidesPlayer = Math.abs(east) < 2 * size + 0.5 && north > 1 - forward && north < reach - forward;
	const opacity = hidesPlayer ? BEFORE_A_FACE : 1;
	portal.labelMaterial!.alpha = opacity * Math.min(1, Math.max(0, (SEEN_WITHIN - distance) / FADES_OVER));
}

/** How much larger a sign must be drawn to be read on this screen, from where the camera is. */
function legibleSize(label: Mesh): number {
	const scene = label.getScene();
	const camera = scene.activeCamera;
	if (!camera) return 1;
	const engine = scene.getEngine();
	const points = engine.getRenderHeight() * engine.getHardwareScalingLevel();
	const away = Vector3.Distance(camera.globalPosition, label.absolutePosition);
	const lettersHigh = (LETTERS * points) / (2 * away * Math.tan(camera.fov / 2));
	return Math.min(LARGEST_LABEL, Math.max(1, LEAST_LETTERS / lettersHigh));
}

const SIGN = { width: 512, height: 128 };

/** Both lines stand in the middle, which a phone's canvas can't find by itself. */
function paintSign(canvas: CanvasRenderingContext2D, title: string): void {
	canvas.clearRect(0, 0, SIGN.width, SIGN.height);
	canvas.fillStyle = "#071321cc";
	canvas.fillRect(8, 10, 496, 108);
	canvas.strokeStyle = "#69dfff";
	canvas.lineWidth = 2;
	canvas.strokeRect(8, 10, 496, 108);
	canvas.font = "30px TahomaBold";
	canvas.fillStyle = "#e4faff";
	canvas.fillText(title, (SIGN.width - writtenWidth(title, 30)) / 2, 56);
	canvas.font = "27px Tahoma";
	canvas.fillStyle = "#7dd3fc";
	canvas.fillText("WARP PORTAL", 168, 93);
}

function labelMaterial(scene: Scene, title: string, index: number): StandardMaterial {
	const texture = new DynamicTexture(`hvWarpLabel_${index}`, SIGN, scene, false);
	texture.hasAlpha = true;
	const write = (): void => {
		paintSign(texture.getContext() as unknown as CanvasRenderingContext2D, title);
		texture.update();
	};
	write();
	// A phone's canvas is empty when its renderer has started anew.
	const rewritten = scene.getEngine().onContextRestoredObservable.add(write);
	texture.onDisposeObservable.addOnce(() => rewritten.remove());
	const made = new StandardMaterial(`hvWarpLabelMat_${index}`, scene);
	made.diffuseTexture = texture;
	made.useAlphaFromDiffuseTexture = true;
	made.disableLighting = true;
	made.emissiveColor = Color3.White();
	made.backFaceCulling = false;
	return made;
}
