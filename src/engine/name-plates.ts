// Names under everyone in sight, drawn in one stroke. As controls of the GUI they would have the whole screen's surface
// painted anew whenever somebody walks.

import { Constants } from "@babylonjs/core/Engines/constants";
import { ShaderMaterial } from "@babylonjs/core/Materials/shaderMaterial";
import { DynamicTexture } from "@babylonjs/core/Materials/Textures/dynamicTexture";
import { Mesh } from "@babylonjs/core/Meshes/mesh";
import { VertexData } from "@babylonjs/core/Meshes/mesh.vertexData";
import type { Scene } from "@babylonjs/core/scene";
import type { AdvancedDynamicTexture } from "@babylonjs/gui/2D/advancedDynamicTexture";

export interface NamePlate {
	text: string;
	/** The height of the letters, and how far below the point the name's middle stands, in units of the GUI. */
	readonly size: number;
	readonly below: number;
	/** The point of the world that it belongs to. */
	x: number;
	y: number;
	z: number;
	shown: boolean;
}

/** Where a name lies in the picture, in pixels. */
interface Written {
	left: number;
	top: number;
	width: number;
	height: number;
}

const WIDTH = 1024;
const HEIGHT = 512;
const TALLEST = 4096;
const OUTLINE = 4;

// The corners are reckoned beside the graphics card, in whole pixels, so that letters at rest are sharp.
const VERTEX = `
precision highp float;
attribute vec3 position;
attribute vec2 uv;
varying vec2 place;
void main(void) {
	place = uv;
	gl_Position = vec4(position.xy, 0.0, 1.0);
}`;
const FRAGMENT = `
precision highp float;
varying vec2 place;
uniform sampler2D names;
void main(void) {
	gl_FragColor = texture2D(names, place);
}`;

export class NamePlates {
	private readonly plates: NamePlate[] = [];
	private readonly written = new Map<string, Written>();
	private picture: DynamicTexture;
	private readonly material: ShaderMaterial;
	private readonly mesh: Mesh;
	private positions = new Float32Array();
	private places = new Float32Array();
	/** Where the next name is written. */
	private left = 0;
	private top = 0;
	private line = 0;
	private ratio = 0;
	private dirty = false;
	private begun = 0;

	constructor(
		private readonly scene: Scene,
		private readonly screen: AdvancedDynamicTexture,
		private readonly face: string,
	) {
		this.picture = this.blank(HEIGHT);
		const options = { attributes: ["position", "uv"], samplers: ["names"], needAlphaBlending: true };
		this.material = new ShaderMaterial(
			"namePlates",
			scene,
			{ vertexSource: VERTEX, fragmentSource: FRAGMENT },
			options,
		);
		this.material.setTexture("names", this.picture);
		this.material.backFaceCulling = false;
		this.material.disableDepthWrite = true;
		this.material.depthFunction = Constants.ALWAYS;
		this.mesh = new Mesh("namePlates", scene);
		this.mesh.material = this.material;
		this.mesh.alwaysSelectAsActiveMesh = true;
		this.mesh.isPickable = false;
		this.mesh.renderingGroupId = 3;
		this.reserve(64);
	}

	add(text: string, size: number, below: number): NamePlate {
		const plate = { text, size, below, x: 0, y: 0, z: 0, shown: true };
		this.plates.push(plate);
		return plate;
	}

	remove(plate: NamePlate): void {
		const at = this.plates.indexOf(plate);
		if (at < 0) return;
		const last = this.plates.pop()!;
		if (last !== plate) this.plates[at] = last;
	}

	/** Once a frame, when everybody has been moved. */
	draw(): void {
		const { begun } = this;
		this.place();
		// What was placed before the picture was begun anew shows the wrong part of it.
		if (this.begun !== begun) this.place();
	}

	private place(): void {
		const { plates, screen, scene } = this;
		const { width, height } = screen.getSize();
		if (screen.idealRatio !== this.ratio) this.beginPicture(this.picture.getSize().height);
		if (plates.length * 4 > this.positions.length / 3) this.reserve(plates.length * 2);
		const m = scene.getTransformMatrix().m;
		const { positions, places, ratio } = this;
		const tall = this.picture.getSize().height;
		let drawn = 0;
		for (const { text, size, below, x, y, z, shown } of plates) {
			if (!shown || !text) continue;
			const depth = x * m[3]! + y * m[7]! + z * m[11]! + m[15]!;
			if (depth <= 0) continue;
			const seenX = (x * m[0]! + y * m[4]! + z * m[8]! + m[12]!) / depth;
			const seenY = (x * m[1]! + y * m[5]! + z * m[9]! + m[13]!) / depth;
			if (seenX < -1.2 || seenX > 1.2 || seenY < -1.2 || seenY > 1.2) continue;
			const name = this.written.get(`${size}${text}`) ?? this.write(text, size);
			const left = Math.round(((seenX + 1) * width) / 2 - name.width / 2);
			const top = Math.round(((1 - seenY) * height) / 2 + below * ratio - name.height / 2);
			const x0 = (left * 2) / width - 1;
			const x1 = ((left + name.width) * 2) / width - 1;
			const y0 = 1 - (top * 2) / height;
			const y1 = 1 - ((top + name.height) * 2) / height;
			const at = drawn * 12;
			positions[at] = positions[at + 9] = x0;
			positions[at + 3] = positions[at + 6] = x1;
			positions[at + 1] = positions[at + 4] = y0;
			positions[at + 7] = positions[at + 10] = y1;
			const to = drawn * 8;
			places[to] = places[to + 6] = name.left / WIDTH;
			places[to + 2] = places[to + 4] = (name.left + name.width) / WIDTH;
			places[to + 1] = places[to + 3] = name.top / tall;
			places[to + 5] = places[to + 7] = (name.top + name.height) / tall;
			drawn += 1;
		}
		this.mesh.setEnabled(drawn > 0);
		if (!drawn) return;
		// What is left over draws nothing.
		positions.fill(0, drawn * 12);
		this.mesh.updateVerticesData("position", positions);
		this.mesh.updateVerticesData("uv", places);
		if (this.dirty) this.picture.update(false);
		this.dirty = false;
	}

	dispose(): void {
		this.mesh.dispose();
		this.material.dispose();
		this.picture.dispose();
	}

	private blank(height: number): DynamicTexture {
		return new DynamicTexture("names", { width: WIDTH, height }, this.scene, false);
	}

	/** Room for so many names at once. */
	private reserve(count: number): void {
		this.positions = new Float32Array(count * 12);
		this.places = new Float32Array(count * 8);
		const data = new VertexData();
		data.positions = this.positions;
		data.uvs = this.places;
		data.indices = Array.from({ length: count }, (_, at) => [0, 1, 2, 0, 2, 3].map((corner) => at * 4 + corner)).flat();
		data.applyToMesh(this.mesh, true);
	}

	/** Forgets the names of those who have gone; whoever is here is written anew when next seen. */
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
			this.material.setTexture("names", this.picture);
		}
		this.picture.getContext().clearRect(0, 0, WIDTH, height);
		this.dirty = true;
	}

	private write(text: string, size: number): Written {
		const context = this.picture.getContext() as CanvasRenderingContext2D;
		const pixels = Math.max(8, Math.round(size * this.ratio));
		context.font = `${pixels}px ${this.face}`;
		const width = Math.min(WIDTH, Math.ceil(context.measureText(text).width) + 2 * OUTLINE);
		const height = Math.ceil(pixels * 1.35);
		if (this.left + width > WIDTH) {
			this.left = 0;
			this.top += this.line;
			this.line = 0;
		}
		const tall = this.picture.getSize().height;
		if (this.top + height > tall) {
			// Most of what fills the picture belongs to people who have gone. When it fills up at once, it was too small.
			const crowded = this.written.size < this.plates.length;
			this.beginPicture(crowded ? Math.min(TALLEST, tall * 2) : tall);
			return this.write(text, size);
		}
		const name = { left: this.left, top: this.top, width, height };
		context.textBaseline = "middle";
		context.lineJoin = "round";
		context.lineWidth = 4 * this.ratio;
		context.strokeStyle = "#000000";
		context.fillStyle = "#ffffff";
		context.strokeText(text, name.left + OUTLINE, name.top + height / 2);
		context.fillText(text, name.left + OUTLINE, name.top + height / 2);
		this.left += width;
		this.line = Math.max(this.line, height);
		this.written.set(`${size}${text}`, name);
		this.dirty = true;
		return name;
	}
}
