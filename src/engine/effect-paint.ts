// The material of effects: a picture in a colour, and nothing else. Hundreds of them are drawn in a frame, each with
// another picture and colour than in the frame before, for which the engine's own materials prepare themselves anew.

import { ShaderStore } from "@babylonjs/core/Engines/shaderStore";
import type { Effect } from "@babylonjs/core/Materials/effect";
import { ShaderMaterial } from "@babylonjs/core/Materials/shaderMaterial";
import type { BaseTexture } from "@babylonjs/core/Materials/Textures/baseTexture";
import { Color3 } from "@babylonjs/core/Maths/math.color";
import type { Matrix } from "@babylonjs/core/Maths/math.vector";
import type { AbstractMesh } from "@babylonjs/core/Meshes/abstractMesh";
import type { Mesh } from "@babylonjs/core/Meshes/mesh";
import type { SubMesh } from "@babylonjs/core/Meshes/subMesh";
import type { Scene } from "@babylonjs/core/scene";

const NAME = "effectPaint";

ShaderStore.ShadersStore[`${NAME}VertexShader`] = `
precision highp float;
attribute vec3 position;
attribute vec2 uv;
uniform mat4 world;
uniform mat4 viewProjection;
varying vec2 place;
#ifdef VERTEXCOLOR
attribute vec4 color;
varying vec4 own;
#endif
void main(void) {
	place = uv;
#ifdef VERTEXCOLOR
	own = color;
#endif
	gl_Position = viewProjection * world * vec4(position, 1.0);
}
`;
ShaderStore.ShadersStore[`${NAME}PixelShader`] = `
precision highp float;
uniform sampler2D picture;
uniform vec4 tint;
varying vec2 place;
#ifdef VERTEXCOLOR
varying vec4 own;
#endif
void main(void) {
	vec4 seen = texture2D(picture, place) * tint;
#ifdef VERTEXCOLOR
	seen *= own;
#endif
	gl_FragColor = seen;
}
`;

/** In front of what lies in the same place. */
const NEARER = -2;

export class EffectPaint extends ShaderMaterial {
	/** Nothing is drawn without one, nor before it has come. */
	picture: BaseTexture | null = null;
	readonly tint = Color3.White();
	opacity = 1;

	constructor(scene: Scene) {
		super("", scene, NAME, {
			attributes: ["position", "uv"],
			uniforms: ["world", "viewProjection", "tint"],
			samplers: ["picture"],
			needAlphaBlending: true,
		});
		this.backFaceCulling = false;
		this.disableDepthWrite = true;
		this.zOffset = NEARER;
		this.freeze();
	}

	/** The first mesh would else wait for it, and the frame with it. */
	compileFor(mesh: Mesh): void {
		super.isReady(mesh, false, mesh.subMeshes[0]);
	}

	override isReady(mesh?: AbstractMesh, useInstances?: boolean, subMesh?: SubMesh): boolean {
		return !!this.picture?.isReady() && super.isReady(mesh, useInstances, subMesh);
	}

	override bind(world: Matrix, mesh?: Mesh, chosen?: Effect | null, subMesh?: SubMesh): void {
		const effect = chosen ?? subMesh?.effect ?? this.getEffect();
		if (!effect) return;
		this._activeEffect = effect;
		const { r, g, b } = this.tint;
		effect.setMatrix("world", world);
		effect.setMatrix("viewProjection", this.getScene().getTransformMatrix());
		effect.setTexture("picture", this.picture);
		effect.setFloat4("tint", r, g, b, this.opacity);
		this._afterBind(mesh, effect, subMesh);
	}
}
