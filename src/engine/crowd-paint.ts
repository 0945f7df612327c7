// How a crowd of pixel art figures is painted. Each pixel keeps its edges and its size at every distance: plain nearest
// sampling would drop or double rows of a figure that isn't shown at a whole multiple of its size.

import type { AbstractEngine } from "@babylonjs/core/Engines/abstractEngine";
import { Material } from "@babylonjs/core/Materials/material";
import { MaterialPluginBase } from "@babylonjs/core/Materials/materialPluginBase";
import { StandardMaterial } from "@babylonjs/core/Materials/standardMaterial";
import type { UniformBuffer } from "@babylonjs/core/Materials/uniformBuffer";
import type { SubMesh } from "@babylonjs/core/Meshes/subMesh";
import type { Scene } from "@babylonjs/core/scene";
import type { PixelArtTexture } from "./pixel-art";

/** As many different textures as one draw can hold; phones promise 16 and lights may want some. */
export const MOST_ARTS = 12;

/** A stretch of the crowd that one draw paints. */
export interface Painted {
	readonly arts: readonly PixelArtTexture[];
}

/**
 * What a corner of a plane tells the painter besides the spot that its figure stands on: how far it is to the right of the
 * spot, and above it, as the camera sees it, and which of the textures it shows; then the rest.
 */
export const CORNER_PARTS = [
	{ kind: "figureCorner", size: 3, colour: false },
	{ kind: "figureArt", size: 4, colour: false },
	{ kind: "figureWindow", size: 4, colour: false },
	{ kind: "figureColour", size: 4, colour: true },
	{ kind: "figureGlow", size: 4, colour: true },
] as const;

const names = CORNER_PARTS.map(({ kind }) => kind);
const declare = (how: string, prefix = ""): string =>
	CORNER_PARTS.map(({ kind, size }) => `${how} vec${size} ${prefix}${kind};`).join("\n");

const samplers = Array.from({ length: MOST_ARTS }, (_, i) => `figureArt${i}`);

/**
 * How much nearer to the camera than it stands a figure counts when it is hidden by what is before it: the ground would
 * cut off the toes that point at the camera.
 */
const TOE_ROOM = 0.4;

const PLACE = "positionUpdated += figureRight * figureCorner.x + figureUp * figureCorner.y;";

// Where the figure stands decides what hides it, not where its tilted plane reaches.
const VERTEX = `
	vec3 upright = position + figureRight * figureCorner.x + vec3(0.0, max(0.0, figureCorner.y), 0.0);
	vec4 counted = viewProjection * vec4(upright + normalize(figureEye - upright) * ${TOE_ROOM}, 1.0);
	gl_Position.z = counted.z / counted.w * gl_Position.w;
	${names.map((name) => `seen_${name} = ${name};`).join("\n")}
`;

// Each screen pixel takes the mean of the texture's pixels under it, weighted by what it covers of them.
const MEAN = `
${declare("varying", "seen_")}
${samplers.map((name) => `uniform sampler2D ${name};`).join("\n")}
vec4 meanOf(sampler2D art, vec2 low, vec2 high, vec2 reach, vec2 pixel) {
	vec2 corner = floor(low);
	vec4 covered = vec4(0.0);
	for (int row = 0; row < 3; row++) {
		for (int column = 0; column < 3; column++) {
			vec2 at = corner + vec2(float(column), float(row));
			vec2 share = clamp((min(high, at + 1.0) - max(low, at)) / reach, 0.0, 1.0);
			float weight = share.x * share.y;
			if (weight > 0.0) {
				vec4 seen = texture2D(art, (at + 0.5) * pixel);
				covered += vec4(seen.rgb * seen.a, seen.a) * weight;
			}
		}
	}
	return covered;
}
`;

const choose = (first: number, end: number): string => {
	if (end - first === 1) return `covered = meanOf(${samplers[first]}, low, high, reach, seen_figureArt.zw);`;
	const middle = (first + end) >> 1;
	return `if (art < ${middle}.0) { ${choose(first, middle)} } else { ${choose(middle, end)} }`;
};

const FRAGMENT = `
	vec2 place = seen_figureArt.xy;
	vec2 reach = clamp(fwidth(place), 0.0001, 2.0);
	vec2 low = place - reach * 0.5;
	vec2 high = place + reach * 0.5;
	if (any(lessThan(high, seen_figureWindow.xy)) || any(greaterThan(low, seen_figureWindow.zw))) discard;
	float art = floor(seen_figureCorner.z + 0.5);
	vec4 covered = vec4(0.0);
	${choose(0, MOST_ARTS)}
	if (covered.a < 0.004) discard;
	baseColor = vec4(covered.rgb / covered.a, covered.a);
	diffuseColor = seen_figureColour.rgb;
	alpha = seen_figureColour.a * covered.a;
`;

type Three = [x: number, y: number, z: number];

/** How the camera sees the crowd: which way all planes face, what is right and up on the screen, and where it is itself. */
export interface Sight {
	readonly figureFacing: Three;
	readonly figureRight: Three;
	readonly figureUp: Three;
	readonly figureEye: Three;
}

class FigurePainter extends MaterialPluginBase {
	readonly sight: Sight = {
		figureFacing: [0, 0, -1],
		figureRight: [1, 0, 0],
		figureUp: [0, 1, 0],
		figureEye: [0, 0, 0],
	};

	constructor(
		material: StandardMaterial,
		private readonly paintedBy: (subMesh: SubMesh) => Painted,
	) {
		super(material, "FigurePainter", 300);
		this.registerForExtraEvents = true;
		this._enable(true);
	}

	override getClassName(): string {
		return "FigurePainter";
	}

	override getAttributes(attributes: string[]): void {
		attributes.push(...names);
	}

	override getSamplers(all: string[]): void {
		all.push(...samplers);
	}

	override getUniforms(): object {
		const parts = Object.keys(this.sight);
		const declared = parts.map((name) => `uniform vec3 ${name};`).join("\n");
		return { ubo: parts.map((name) => ({ name, size: 3, type: "vec3" })), vertex: declared, fragment: declared };
	}

	override bindForSubMesh(uniforms: UniformBuffer): void {
		for (const name in this.sight) uniforms.updateFloat3(name, ...this.sight[name as keyof Sight]);
	}

	/** Asked for at every draw; the rest only where another material came between. */
	override hardBindForSubMesh(uniforms: UniformBuffer, _scene: Scene, _engine: AbstractEngine, subMesh: SubMesh): void {
		const { arts } = this.paintedBy(subMesh);
		for (let i = 0; i < MOST_ARTS; i++) uniforms.setTexture(samplers[i]!, arts[i] ?? arts[0]!);
	}

	override getCustomCode(shader: string): { [point: string]: string } | null {
		if (shader === "vertex")
			return {
				CUSTOM_VERTEX_DEFINITIONS: `${declare("attribute")}\n${declare("varying", "seen_")}`,
				CUSTOM_VERTEX_UPDATE_POSITION: PLACE,
				CUSTOM_VERTEX_MAIN_END: VERTEX,
			};
		return {
			CUSTOM_FRAGMENT_DEFINITIONS: MEAN,
			CUSTOM_FRAGMENT_UPDATE_DIFFUSE: FRAGMENT,
			CUSTOM_FRAGMENT_BEFORE_LIGHTS: "normalW = figureFacing;",
			"!vec3 emissiveColor=vEmissiveColor;": "vec3 emissiveColor=seen_figureGlow.rgb;",
		};
	}
}

export function createFigurePaint(
	scene: Scene,
	paintedBy: (subMesh: SubMesh) => Painted,
): { material: StandardMaterial; sight: Sight } {
	const material = new StandardMaterial("crowd", scene);
	material.specularColor.set(0, 0, 0);
	material.backFaceCulling = false;
	material.transparencyMode = Material.MATERIAL_ALPHABLEND;
	return { material, sight: new FigurePainter(material, paintedBy).sight };
}
