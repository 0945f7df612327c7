// Words over the world: everyone's name, and the numbers of a fight. All of them are drawn in one stroke. As controls of
// the GUI they would have the whole screen's surface painted anew whenever somebody moves.

import { Buffer } from "@babylonjs/core/Buffers/buffer";
import { Constants } from "@babylonjs/core/Engines/constants";
import { ShaderMaterial } from "@babylonjs/core/Materials/shaderMaterial";
import { DynamicTexture } from "@babylonjs/core/Materials/Textures/dynamicTexture";
import { Mesh } from "@babylonjs/core/Meshes/mesh";
import type { Scene } from "@babylonjs/core/scene";
import type { AdvancedDynamicTexture } from "@babylonjs/gui/2D/advancedDynamicTexture";

export interface Words {
	text: string;
	/** The height of the letters, in units of the GUI, and their colour. Another size is seen when the screen's changes. */
	size: number;
	readonly colour: string;
	/** The point of the world that they belong to, and how far below it their middle stands, in units of the GUI. */
	x: number;
	y: number;
	z: number;
	below: number;
	alpha: number;
	/** Where their middle was last drawn, from the middle of the screen. */
	readonly seen: { left: number; top: number };
}

/** Where a text lies in the picture, in pixels. */
interface Written {
	left: number;
	top: number;
	width: number;
	height: number;
}

interface Kept extends Words {
	/** What was last drawn of it, and in which picture it lies. */
	said: string;
	place: Written;
	picture: number;
}

const NOWHERE: Written = { left: 0, top: 0, width: 0, height: 0 };
/** Numbers a corner: its place on the screen, its opacity, and the place in the picture. */
const STRIDE = 5;
const CORNERS = 4;

const WIDTH = 1024;
const FIRST_HEIGHT = 256;
const TALLEST = 4096;
const OUTLINE = 3;
const LINE = 1.35;
/**
 * The farther is drawn earlier. Where the mesh is matters to nothing else: here it is farther from the camera than anybody,
 * and nearer than the shade of the map.
 */
const UNDER_PEOPLE = -200;
/** Texts that are there from the start. */
const ROOM = 64;

// The corners are reckoned beside the graphics card, in whole pixels, so that letters at rest are sharp.
const VERTEX = `
precision highp float;
attribute vec3 position;
attribute vec2 uv;
varying vec3 place;
void main(void) {
	place = vec3(uv, position.z);
	gl_Position = vec4(position.xy, 0.0, 1.0);
}`;
const FRAGMENT = `
precision highp float;
varying vec3 place;
uniform sampler2D texts;
void main(void) {
	vec4 letter = texture2D(texts, place.xy);
	gl_FragColor = vec4(letter.rgb, letter.a * place.z);
}`;

export class WorldText {
	private readonly words: Kept[] = [];
	private readonly written = new Map<string, Written>();
	private picture: DynamicTexture;
	private readonly material: ShaderMaterial;
	private readonly mesh: Mesh;
	private numbers = new Float32Array();
	private buffer: Buffer | undefined;
	/** Where the next text is written. */
	private left = 0;
	private top = 0;
	private line = 0;
	/** The renderer's pixels in a unit of the GUI. */
	private ratio = 0;
	/** Counts the pictures begun. */
	private begun = 0;
	private dirty = false;

	constructor(
		private readonly scene: Scene,
		private readonly screen: AdvancedDynamicTexture,
		private readonly face: string,
		isUnderPeople = false,
	) {
		this.picture = this.blank(FIRST_HEIGHT);
		const options = { attributes: ["position", "uv"], samplers: ["texts"], needAlphaBlending: true };
		this.material = new ShaderMaterial("worldText", scene, { vertexSource: VERTEX, fragmentSource: FRAGMENT }, options);
		this.material.setTexture("texts", this.picture);
		this.material.backFaceCulling = false;
		this.material.disableDepthWrite = true;
		this.material.depthFunction = Constants.ALWAYS;
		this.mesh = new Mesh("worldText", scene);
		this.mesh.material = this.material;
		this.mesh.alwaysSelectAsActiveMesh = true;
		this.mesh.isPickable = false;
		if (isUnderPeople) this.mesh.position.y = UNDER_PEOPLE;
		else this.mesh.renderingGroupId = 3;
		this.reserve(ROOM);
	}

	add(text: string, size: number, colour: string, below = 0): Words {
		const words: Kept = {
			...{ text, size, colour, below, x: 0, y: 0, z: 0, alpha: 1, seen: { left: 0, top: 0 } },
			...{ said: "", place: NOWHERE, picture: 0 },
		};
		this.words.push(words);
		return words;
	}

	remove(words: Words): void {
		const at = this.words.indexOf(words as Kept);
		if (at < 0) return;
		const last = this.words.pop()!;
		if (last !== words) this.words[at] = last;
	}

	/** Once a frame, when everybody has been moved. */
	draw(): void {
		if (!this.words.length && !this.mesh.isEnabled()) return;
		if (this.screen.idealRatio !== this.ratio) this.beginPicture(this.picture.getSize().height);
		if (this.words.length * CORNERS * STRIDE > this.numbers.length) this.reserve(this.words.length * 2);
		const { begun } = this;
		let drawn = this.place();
		// What was placed before the picture was begun anew shows the wrong part of it.
		if (this.begun !== begun) drawn = this.place();
		this.mesh.setEnabled(drawn > 0);
		if (!drawn) return;
		this.mesh.subMeshes[0]!.indexCount = drawn * 6;
		this.buffer!.updateDirectly(this.numbers, 0, drawn * CORNERS);
		if (this.dirty) this.picture.update(false);
		this.dirty = false;
	}

	/** Gives the number of texts that are in view. */
	private place(): number {
		const { numbers, ratio, screen } = this;
		const { width, height } = screen.getSize();
		const tall = this.picture.getSize().height;
		const m = this.scene.getTransformMatrix().m;
		let drawn = 0;
		for (const words of this.words) {
			const { x, y, z, below, alpha, seen } = words;
			if (!words.text || alpha <= 0) continue;
			const depth = x * m[3]! + y * m[7]! + z * m[11]! + m[15]!;
			if (depth <= 0) continue;
			const across = (x * m[0]! + y * m[4]! + z * m[8]! + m[12]!) / depth;
			const up = (x * m[1]! + y * m[5]! + z * m[9]! + m[13]!) / depth;
			if (across < -1.2 || across > 1.2 || up < -1.2 || up > 1.2) continue;
			seen.left = Math.round((across * width) / 2 / ratio);
			seen.top = Math.round((-up * height) / 2 / ratio) + below;
			if (words.picture !== this.begun || words.said !== words.text) this.find(words);
			const text = words.place;
			const left = Math.round(width / 2 + seen.left * ratio - text.width / 2);
			const top = Math.round(height / 2 + seen.top * ratio - text.height / 2);
			let at = drawn * CORNERS * STRIDE;
			for (let corner = 0; corner < CORNERS; corner++, at += STRIDE) {
				const right = corner === 1 || corner === 2 ? text.width : 0;
				const down = corner >= 2 ? text.height : 0;
				numbers[at] = ((left + right) * 2) / width - 1;
				numbers[at + 1] = 1 - ((top + down) * 2) / height;
				numbers[at + 2] = alpha;
				numbers[at + 3] = (text.left + right) / WIDTH;
				numbers[at + 4] = (text.top + down) / tall;
			}
			drawn += 1;
		}
		return drawn;
	}

	/** Looks a text up in the picture, or writes it there. */
	private find(words: Kept): void {
		words.place = this.written.get(`${words.size}${words.colour}${words.text}`) ?? this.write(words);
		words.said = words.text;
		words.picture = this.begun;
	}

	private blank(height: number): DynamicTexture {
		return new DynamicTexture("worldText", { width: WIDTH, height }, this.scene, false);
	}

	/** Room for so many texts at once. */
	private reserve(count: number): void {
		const engine = this.scene.getEngine();
		this.buffer?.dispose();
		this.numbers = new Float32Array(count * CORNERS * STRIDE);
		this.buffer = new Buffer(engine, this.numbers, true, STRIDE);
		this.mesh.setVerticesBuffer(this.buffer.createVertexBuffer("position", 0, 3));
		this.mesh.setVerticesBuffer(this.buffer.createVertexBuffer("uv", 3, 2));
		const corners = Array.from({ length: count }, (_, at) => [0, 1, 2, 0, 2, 3].map((corner) => at * CORNERS + corner));
		this.mesh.setIndices(corners.flat());
		// Part of a mesh has no place of its own to be sorted by.
		this.mesh.subMeshes[0]!.setBoundingInfo(this.mesh.getBoundingInfo());
	}

	/** Forgets the texts that are gone; whatever is still there is written anew when next seen. */
	private beginPicture(height: number): void {
		this.begun += 1;
		this.written.clear();
		this.left = 0;
		this.top = 0;
		this.line = 0;
		this.ratio = this.screen.idealRatio;
		if (height !== this.picture.getSize().height) {
			this.picture.dispose();
			this.picture = this.blank(height);
			this.material.setTexture("texts", this.picture);
		}
		this.picture.getContext().clearRect(0, 0, WIDTH, height);
		this.dirty = true;
	}

	private write({ text, size, colour }: Words): Written {
		const context = this.picture.getContext() as CanvasRenderingContext2D;
		const pixels = Math.max(8, Math.round(size * this.ratio));
		const edge = OUTLINE * this.ratio;
		context.font = `${pixels}px ${this.face}`;
		const width = Math.min(WIDTH, Math.ceil(context.measureText(text).width + 2 * edge) + 2);
		const height = Math.ceil(pixels * LINE);
		if (this.left + width > WIDTH) {
			this.left = 0;
			this.top += this.line;
			this.line = 0;
		}
		const tall = this.picture.getSize().height;
		if (this.top + height > tall) {
			// Most of what fills the picture is usually gone. When not, it was too small.
			const crowded = this.written.size < this.words.length * 2;
			this.beginPicture(crowded ? Math.min(TALLEST, tall * 2) : tall);
			return this.write({ text, size, colour } as Words);
		}
		const place = { left: this.left, top: this.top, width, height };
		const x = place.left + edge + 1;
		const y = place.top + height / 2;
		context.textBaseline = "middle";
		context.lineJoin = "round";
		context.lineWidth = edge;
		context.strokeStyle = "#000000";
		context.fillStyle = colour;
		context.strokeText(text, x, y);
		context.fillText(text, x, y);
		this.left += width;
		this.line = Math.max(this.line, height);
		this.written.set(`${size}${colour}${text}`, place);
		this.dirty = true;
		return place;
	}
}
