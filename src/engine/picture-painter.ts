// Paints many small pictures in the world with few draws: all their corners lie in one buffer that is filled anew every
// frame, in the order in which they shall cover each other. Nothing hides them but those that come later.

import type { Buffer } from "@babylonjs/core/Buffers/buffer";
import { BoundingInfo } from "@babylonjs/core/Culling/boundingInfo";
import { Constants } from "@babylonjs/core/Engines/constants";
import { ShaderStore } from "@babylonjs/core/Engines/shaderStore";
import type { Effect } from "@babylonjs/core/Materials/effect";
import { ShaderMaterial } from "@babylonjs/core/Materials/shaderMaterial";
import type { BaseTexture } from "@babylonjs/core/Materials/Textures/baseTexture";
import type { Matrix } from "@babylonjs/core/Maths/math.vector";
import { Vector3 } from "@babylonjs/core/Maths/math.vector";
import type { Mesh } from "@babylonjs/core/Meshes/mesh";
import { SubMesh } from "@babylonjs/core/Meshes/subMesh";
import type { Scene } from "@babylonjs/core/scene";
import { drawOrders, setDrawOrders, usualOrder } from "./draw-order";
import { byte, CORNERS, createQuads, strideOf } from "./quads";

/** How a picture meets what is behind it. */
export enum Blend {
	/** It covers it. */
	Over,
	/** Its light is added, as much as its opacity says. */
	Light,
	/** All of its light is added. */
	WholeLight,
}

/** As many different pictures as one draw can hold; phones promise 16. */
const MOST_PICTURES = 16;
const MOST_QUADS = 6000;
/** What a corner shows, of which picture and how, and its colour. */
const CORNER_PARTS = [
	{ kind: "shown", size: 3, colour: false },
	{ kind: "tint", size: 4, colour: true },
];
const STRIDE = strideOf(CORNER_PARTS);
const NAME = "pictures";
const pictures = Array.from({ length: MOST_PICTURES }, (_, i) => `picture${i}`);

ShaderStore.ShadersStore[`${NAME}VertexShader`] = `
precision highp float;
attribute vec3 position;
attribute vec3 shown;
attribute vec4 tint;
uniform mat4 viewProjection;
varying vec3 place;
varying vec4 colour;
void main(void) {
	place = shown;
	colour = tint;
	gl_Position = viewProjection * vec4(position, 1.0);
}
`;

const choose = (first: number, end: number): string => {
	if (end - first === 1) return `seen = texture2D(${pictures[first]}, place.xy);`;
	const middle = (first + end) >> 1;
	return `if (number < ${middle}.0) { ${choose(first, middle)} } else { ${choose(middle, end)} }`;
};

ShaderStore.ShadersStore[`${NAME}PixelShader`] = `
precision highp float;
${pictures.map((name) => `uniform sampler2D ${name};`).join("\n")}
varying vec3 place;
varying vec4 colour;
void main(void) {
	float which = floor(place.z + 0.5);
	float blend = floor(which / ${MOST_PICTURES}.0);
	float number = which - blend * ${MOST_PICTURES}.0;
	vec4 seen;
	${choose(0, MOST_PICTURES)}
	seen *= colour;
	gl_FragColor = vec4(seen.rgb * (blend > 1.5 ? 1.0 : seen.a), blend > 0.5 ? 0.0 : seen.a);
}
`;

interface Run {
	readonly pictures: BaseTexture[];
	readonly subMesh: SubMesh;
}

class Paint extends ShaderMaterial {
	readonly runs = new WeakMap<SubMesh, Run>();

	constructor(scene: Scene) {
		super(NAME, scene, NAME, {
			attributes: ["position", "shown", "tint"],
			uniforms: ["viewProjection"],
			samplers: pictures,
			needAlphaBlending: true,
		});
		this.backFaceCulling = false;
		this.disableDepthWrite = true;
		this.alphaMode = Constants.ALPHA_PREMULTIPLIED;
		this.freeze();
	}

	override bind(_world: Matrix, mesh?: Mesh, chosen?: Effect | null, subMesh?: SubMesh): void {
		const effect = chosen ?? subMesh?.effect;
		const run = subMesh && this.runs.get(subMesh);
		if (!effect || !run) return;
		this._activeEffect = effect;
		effect.setMatrix("viewProjection", this.getScene().getTransformMatrix());
		for (let i = 0; i < MOST_PICTURES; i++) effect.setTexture(pictures[i]!, run.pictures[i] ?? run.pictures[0]!);
		this._afterBind(mesh, effect, subMesh);
	}
}

export class PicturePainter {
	private readonly numbers = new Float32Array(MOST_QUADS * CORNERS * STRIDE);
	private readonly colours = new Uint32Array(this.numbers.buffer);
	private readonly buffer: Buffer;
	private readonly mesh: Mesh;
	private readonly paint: Paint;
	private readonly runs: Run[] = [];
	private readonly restoreOrder: () => void;
	private running = 0;
	private corners = 0;
	private which = 0;
	private colour = 0;

	constructor(scene: Scene, group: number) {
		const { mesh, buffer } = createQuads(NAME, scene, this.numbers, CORNER_PARTS);
		this.mesh = mesh;
		this.buffer = buffer;
		this.mesh.alwaysSelectAsActiveMesh = true;
		this.mesh.doNotSyncBoundingInfo = true;
		this.mesh.renderingGroupId = group;
		this.mesh.material = this.paint = new Paint(scene);
		this.mesh.subMeshes = [];
		const before = drawOrders(scene, group);
		const others = before.transparent ?? usualOrder;
		setDrawOrders(scene, group, {
			...before,
			transparent: (a, b) => (a.getMesh() === b.getMesh() ? a.indexStart - b.indexStart : others(a, b)),
		});
		this.restoreOrder = () => setDrawOrders(scene, group, before);
		// Its shader is compiled before the first picture waits for it.
		this.begin();
		this.paint.isReady(this.mesh, false, this.addRun().subMesh);
		this.end();
	}

	/** Forgets the last frame. */
	begin(): void {
		this.running = 0;
		this.corners = 0;
	}

	private addRun(): Run {
		let run = this.runs[this.running];
		if (!run) {
			const subMesh = new SubMesh(0, 0, MOST_QUADS * CORNERS, 0, 0, this.mesh, this.mesh, false, false);
			subMesh.setBoundingInfo(new BoundingInfo(Vector3.Zero(), Vector3.Zero()));
			run = { pictures: [], subMesh };
			this.runs.push(run);
			this.paint.runs.set(subMesh, run);
		}
		run.pictures.length = 0;
		run.subMesh.indexStart = (this.corners / CORNERS) * 6;
		this.running++;
		return run;
	}

	/** What the next corners show; false when the frame has its fill. Colours and opacity go from 0 to 1. */
	take(
		picture: BaseTexture,
		blend: Blend,
		red: number,
		green: number,
		blue: number,
		opacity: number,
		quads: number,
	): boolean {
		if (this.corners + quads * CORNERS > MOST_QUADS * CORNERS) return false;
		let run = this.running ? this.runs[this.running - 1]! : this.addRun();
		let number = run.pictures.indexOf(picture);
		if (number < 0) {
			if (run.pictures.length === MOST_PICTURES) run = this.addRun();
			number = run.pictures.push(picture) - 1;
		}
		this.which = number + blend * MOST_PICTURES;
		this.colour = (byte(opacity) << 24) | (byte(blue) << 16) | (byte(green) << 8) | byte(red);
		return true;
	}

	/** Four of them make a quad, told around it. */
	corner(x: number, y: number, z: number, u: number, v: number): void {
		const { numbers } = this;
		const at = this.corners++ * STRIDE;
		numbers[at] = x;
		numbers[at + 1] = y;
		numbers[at + 2] = z;
		numbers[at + 3] = u;
		numbers[at + 4] = v;
		numbers[at + 5] = this.which;
		this.colours[at + 6] = this.colour;
	}

	/** Fades single corners of what is being painted. */
	fade(opacity: number): void {
		this.colour = (this.colour & 0xffffff) | (byte(opacity) << 24);
	}

	end(): void {
		const { subMeshes } = this.mesh;
		subMeshes.length = this.corners ? this.running : 0;
		for (let i = 0; i < subMeshes.length; i++) {
			const { subMesh } = this.runs[i]!;
			const next = i + 1 < this.running ? this.runs[i + 1]!.subMesh.indexStart : (this.corners / CORNERS) * 6;
			subMesh.indexCount = next - subMesh.indexStart;
			subMeshes[i] = subMesh;
		}
		if (this.corners) this.buffer.updateDirectly(this.numbers, 0, this.corners);
	}

	/** Draws of this frame. */
	get draws(): number {
		return this.mesh.subMeshes.length;
	}

	dispose(): void {
		this.restoreOrder();
		this.paint.dispose();
		this.mesh.dispose();
		this.buffer.dispose();
	}
}
