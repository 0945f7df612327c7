// Figures of pixel art in the world. Each pixel keeps its edges and its size at every distance: plain nearest sampling
// would drop or double rows of a figure that isn't shown at a whole multiple of its size. And a figure is drawn as tall as
// it was painted, standing straight on its spot, though the camera looks down on its upright plane.
// A texture may also hold many trimmed frames side by side: then it says which window of it is shown, and how that lies on
// the plane. Whatever takes the texture as its diffuse one is drawn this way.

import type { AbstractEngine } from "@babylonjs/core/Engines/abstractEngine";
import { EngineStore } from "@babylonjs/core/Engines/engineStore";
import type { Material } from "@babylonjs/core/Materials/material";
import type { MaterialDefines } from "@babylonjs/core/Materials/materialDefines";
import { MaterialPluginBase } from "@babylonjs/core/Materials/materialPluginBase";
import { RegisterMaterialPlugin } from "@babylonjs/core/Materials/materialPluginManager";
import { StandardMaterial } from "@babylonjs/core/Materials/standardMaterial";
import type { InternalTexture } from "@babylonjs/core/Materials/Textures/internalTexture";
import { Texture } from "@babylonjs/core/Materials/Textures/texture";
import type { UniformBuffer } from "@babylonjs/core/Materials/uniformBuffer";
import type { AbstractMesh } from "@babylonjs/core/Meshes/abstractMesh";
import type { SubMesh } from "@babylonjs/core/Meshes/subMesh";
import type { TransformNode } from "@babylonjs/core/Meshes/transformNode";
import type { Scene } from "@babylonjs/core/scene";

export type { InternalTexture };

/** How a figure's plane stands, in world units. */
export interface Stance {
	/** From the ground up to the middle of the plane, or of the plane that it hangs from. */
	middle: number;
	/** From the ground up to where the feet are painted. */
	feet: number;
	/** How wide a shade it casts, as a share of the plane's width. */
	shade: number;
}

const ON_ITS_EDGE: Stance = { middle: 0, feet: 0, shade: 0 };

export class PixelArtTexture extends Texture {
	/** Takes over one of the references held on the GPU texture. */
	constructor(
		scene: Scene,
		pixels: InternalTexture,
		readonly stance: Stance = ON_ITS_EDGE,
	) {
		super(null, scene, true, false, Texture.NEAREST_SAMPLINGMODE);
		this._texture = pixels;
		this.hasAlpha = true;
		this.wrapU = Texture.CLAMP_ADDRESSMODE;
		this.wrapV = Texture.CLAMP_ADDRESSMODE;
	}

	/** Left, bottom, right and top of what is shown, in pixels of the texture. */
	get window(): readonly [number, number, number, number] {
		return WHOLE;
	}
}

const WHOLE = [0, 0, 65536, 65536] as const;

/** Puts pixels on the GPU, the bottom row first. The result holds one reference. */
export function uploadPixels(scene: Scene, pixels: Uint32Array, width: number, height: number): InternalTexture {
	const bytes = new Uint8Array(pixels.buffer, pixels.byteOffset, pixels.byteLength);
	const RGBA = 5;
	return scene.getEngine().createRawTexture(bytes, width, height, RGBA, false, false, Texture.NEAREST_SAMPLINGMODE);
}

/** The same from a picture file; nothing is drawn before it has come. */
export const loadPixels = (scene: Scene, address: string): InternalTexture =>
	scene.getEngine().createTexture(address, true, true, scene, Texture.NEAREST_SAMPLINGMODE);

/**
 * How much nearer to the camera than it stands a figure counts when it is hidden by what is before it: the ground would
 * cut off the toes that point at the camera.
 */
const TOE_ROOM = 0.4;

// The plane is tilted about the feet until it faces the camera; what hides it is still decided where it stands upright.
const VERTEX = `
#ifdef PIXELART
	vec3 fromFeet = worldPos.xyz - pixelArtFeet.xyz;
	float tall = fromFeet.y - pixelArtFeet.w;
	vec3 beside = pixelArtFeet.xyz + vec3(fromFeet.x, 0.0, fromFeet.z);
	gl_Position = viewProjection * vec4(beside + pixelArtUp * tall, 1.0);
	vec3 upright = beside + vec3(0.0, max(0.0, tall), 0.0);
	vec4 nearer = viewProjection * vec4(upright + normalize(pixelArtEye - upright) * ${TOE_ROOM.toFixed(2)}, 1.0);
	gl_Position.z = nearer.z / nearer.w * gl_Position.w;
#endif
`;

// Each screen pixel takes the mean of the texture's pixels under it, weighted by what it covers of them.
const FRAGMENT = `
#ifdef PIXELART
	vec2 place = vDiffuseUV * pixelArtSize;
	vec2 reach = clamp(fwidth(place), 0.0001, 2.0);
	vec2 low = place - reach * 0.5;
	vec2 high = place + reach * 0.5;
	if (any(lessThan(high, pixelArtWindow.xy)) || any(greaterThan(low, pixelArtWindow.zw))) discard;
	vec2 corner = floor(low);
	vec4 covered = vec4(0.0);
	for (int row = 0; row < 3; row++) {
		for (int column = 0; column < 3; column++) {
			vec2 at = corner + vec2(float(column), float(row));
			vec2 share = clamp((min(high, at + 1.0) - max(low, at)) / reach, 0.0, 1.0);
			float weight = share.x * share.y;
			if (weight > 0.0) {
				vec4 seen = texture2D(diffuseSampler, (at + 0.5) / pixelArtSize);
				covered += vec4(seen.rgb * seen.a, seen.a) * weight;
			}
		}
	}
	if (covered.a < 0.004) discard;
	baseColor = vec4(covered.rgb / covered.a, covered.a);
	alpha = vDiffuseColor.a * covered.a;
#endif
`;

const spot = { x: 0, y: 0, z: 0, feet: 0 };

/**
 * The spot of ground that a plane's figure stands on, and how high above it the feet are painted. The record is the same
 * at every call.
 */
export function standingOf(plane: AbstractMesh, texture: PixelArtTexture): Readonly<typeof spot> {
	const body = (plane.parent as TransformNode | null) ?? plane;
	// What is worn stands as its wearer does.
	const worn = ((body as Partial<AbstractMesh>).material as StandardMaterial | null | undefined)?.diffuseTexture;
	const { middle, feet } = worn instanceof PixelArtTexture ? worn.stance : texture.stance;
	const { x, y, z } = body.absolutePosition;
	spot.x = x;
	spot.y = y - middle;
	spot.z = z;
	spot.feet = feet;
	return spot;
}

const UNIFORMS = [
	{ name: "pixelArtWindow", size: 4, type: "vec4" },
	{ name: "pixelArtSize", size: 2, type: "vec2" },
	{ name: "pixelArtFeet", size: 4, type: "vec4" },
	{ name: "pixelArtUp", size: 3, type: "vec3" },
	{ name: "pixelArtEye", size: 3, type: "vec3" },
];
const DECLARED = UNIFORMS.map(({ name, type }) => `uniform ${type} ${name};`).join("\n");

class PixelArt extends MaterialPluginBase {
	constructor(material: StandardMaterial) {
		super(material, "PixelArt", 300, { PIXELART: false }, true, true);
	}

	private get texture(): PixelArtTexture | undefined {
		const { diffuseTexture } = this._material as StandardMaterial;
		return diffuseTexture instanceof PixelArtTexture ? diffuseTexture : undefined;
	}

	override getClassName(): string {
		return "PixelArt";
	}

	override prepareDefines(defines: MaterialDefines): void {
		defines.PIXELART = this.texture !== undefined;
	}

	override getUniforms(): object {
		return { ubo: UNIFORMS, vertex: DECLARED, fragment: DECLARED };
	}

	override bindForSubMesh(uniforms: UniformBuffer, scene: Scene, _engine: AbstractEngine, subMesh: SubMesh): void {
		const texture = this.texture;
		if (!texture) return;
		const [left, bottom, right, top] = texture.window;
		const { width, height } = texture.getSize();
		uniforms.updateFloat4("pixelArtWindow", left, bottom, right, top);
		uniforms.updateFloat2("pixelArtSize", width, height);

		const { x, y, z, feet } = standingOf(subMesh.getMesh(), texture);
		uniforms.updateFloat4("pixelArtFeet", x, y, z, feet);
		const view = scene.getViewMatrix().m;
		uniforms.updateFloat3("pixelArtUp", view[1]!, view[5]!, view[9]!);
		uniforms.updateVector3("pixelArtEye", scene.activeCamera!.globalPosition);
	}

	override getCustomCode(shader: string): { [point: string]: string } | null {
		return shader === "vertex" ? { CUSTOM_VERTEX_MAIN_END: VERTEX } : { CUSTOM_FRAGMENT_UPDATE_ALPHA: FRAGMENT };
	}
}

function register(): void {
	RegisterMaterialPlugin("PixelArt", (material: Material) =>
		material instanceof StandardMaterial ? new PixelArt(material) : null,
	);
}

/** Runs before the first material is made. */
export function installPixelArt(): void {
	register();
	// The engine forgets its plugins when the last engine goes.
	EngineStore.OnEnginesDisposedObservable.add(register);
}
