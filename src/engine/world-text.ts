// Words over the world: everyone's name, the numbers of a fight, and the signs that people carry. All of them are drawn in
// one stroke. As controls of the GUI they would have the whole screen's surface painted anew whenever somebody moves.

import { Buffer } from "@babylonjs/core/Buffers/buffer";
import { Constants } from "@babylonjs/core/Engines/constants";
import type { IImage } from "@babylonjs/core/Engines/ICanvas";
import { ShaderMaterial } from "@babylonjs/core/Materials/shaderMaterial";
import { DynamicTexture } from "@babylonjs/core/Materials/Textures/dynamicTexture";
import { Vector2 } from "@babylonjs/core/Maths/math.vector";
import { Mesh } from "@babylonjs/core/Meshes/mesh";
import { Tools } from "@babylonjs/core/Misc/tools";
import type { Scene } from "@babylonjs/core/scene";
import type { AdvancedDynamicTexture } from "@babylonjs/gui/2D/advancedDynamicTexture";
import { LETTER_AIR } from "./gui";

/** A board behind the words, in units of the GUI, with a border of two. */
export interface Board {
	readonly width: number;
	readonly height: number;
	readonly fill: string;
	readonly border: string;
}

/** A picture, or the part of it that is shown now, in its own pixels. */
interface Shown {
	readonly image: IImage;
	left: number;
	top: number;
	readonly cell: number;
	/** How wide and high it is seen, in units of the GUI. */
	readonly side: number;
}

/** Loads a picture that is to be shown over the world. */
export function loadPicture(scene: Scene, address: string): Promise<IImage> {
	return new Promise((done, failed) => {
		const image = scene.getEngine().createCanvasImage();
		image.onload = () => done(image);
		image.onerror = () => failed(new Error(`${address} can't be read.`));
		Tools.SetCorsBehavior(address, image);
		image.src = address;
	});
}

/** How wide a canvas writes a text in the interface's face. It leaves out the air that the GUI puts between letters. */
export const writtenWidth = (text: string, pixels: number): number =>
	Math.max(0, (globalThis.HV_TextLayout?.width(text, pixels) ?? 0) - LETTER_AIR * [...text].length);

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
	/** How far to the right of it. */
	beside: number;
	alpha: number;
	board?: Board;
	picture?: Shown;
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
	begun: number;
	isSeen: boolean;
}

const NOWHERE: Written = { left: 0, top: 0, width: 0, height: 0 };
/** The part of a sheet that is being placed. */
const CELL: Written = { ...NOWHERE };
/** Numbers a corner: its place on the screen, its opacity, the place in the picture, and how much that is enlarged. */
const STRIDE = 6;
const CORNERS = 4;
/** Of a board with words: its border, what lies within, and the words. */
const MOST_PARTS = 3;
const BORDER = 2;
/** A patch of one colour in the picture; only its middle is shown. */
const PATCH = 4;

const WIDTH = 1024;
const FIRST_HEIGHT = 256;
const TALLEST = 4096;
const LINE = 1.35;
/** How far below the middle of a text its letters stand, for their size. */
const BASELINE = 0.26;
/** All of them lie over the world and everybody in it. Among each other the lower rank is drawn earlier. */
const UNDER = { signs: 3, numbers: 2, names: 1 };
/** Texts that are there from the start. */
const ROOM = 64;

// The corners are reckoned beside the graphics card, in whole pixels, so that letters at rest are sharp.
const VERTEX = `
precision highp float;
attribute vec3 position;
attribute vec3 uv;
varying vec4 place;
void main(void) {
	place = vec4(uv, position.z);
	gl_Position = vec4(position.xy, 0.0, 1.0);
}`;
// The pixels of an enlarged picture keep their edges.
const FRAGMENT = `
precision highp float;
varying vec4 place;
uniform sampler2D texts;
uniform vec2 size;
void main(void) {
	vec2 at = place.xy * size;
	vec2 seam = floor(at + 0.5);
	vec4 letter = texture2D(texts, (seam + clamp((at - seam) * place.z, -0.5, 0.5)) / size);
	gl_FragColor = vec4(letter.rgb, letter.a * place.w);
}`;

export class WorldText {
	private readonly words: Kept[] = [];
	private readonly written = new Map<string, Written>();
	private readonly copied = new Map<IImage, Written>();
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
	/** Parts placed in this frame, on a screen of this size. */
	private drawn = 0;
	private wide = 0;
	private high = 0;

	constructor(
		private readonly scene: Scene,
		private readonly screen: AdvancedDynamicTexture,
		private readonly face: string,
		under?: keyof typeof UNDER,
		private readonly outline = 3,
	) {
		this.picture = this.blank(FIRST_HEIGHT);
		const options = {
			attributes: ["position", "uv"],
			uniforms: ["size"],
			samplers: ["texts"],
			needAlphaBlending: true,
		};
		this.material = new ShaderMaterial("worldText", scene, { vertexSource: VERTEX, fragmentSource: FRAGMENT }, options);
		this.show(this.picture);
		this.material.backFaceCulling = false;
		this.material.disableDepthWrite = true;
		this.material.depthFunction = Constants.ALWAYS;
		this.mesh = new Mesh("worldText", scene);
		this.mesh.material = this.material;
		this.mesh.alwaysSelectAsActiveMesh = true;
		this.mesh.isPickable = false;
		if (under) this.mesh.alphaIndex = UNDER[under];
		this.mesh.renderingGroupId = 3;
		this.reserve(ROOM);
		// A phone's canvas is empty when its renderer has started anew.
		scene.getEngine().onContextRestoredObservable.add(() => this.beginPicture(this.picture.getSize().height));
		// Its shader is compiled before the first word waits for it, but not without a picture.
		this.picture.update();
		this.material.isReady(this.mesh, false, this.mesh.subMeshes[0]);
	}

	add(text: string, size: number, colour: string, below = 0): Words {
		const words: Kept = {
			text,
			size,
			colour,
			below,
			beside: 0,
			x: 0,
			y: 0,
			z: 0,
			alpha: 1,
			seen: { left: 0, top: 0 },
			said: "",
			place: NOWHERE,
			begun: 0,
			isSeen: false,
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
		if (this.words.length * MOST_PARTS * CORNERS * STRIDE > this.numbers.length) this.reserve(this.words.length * 2);
		const { begun } = this;
		let drawn = this.place();
		// What was placed before the picture was begun anew shows the wrong part of it.
		if (this.begun !== begun) drawn = this.place();
		this.mesh.setEnabled(drawn > 0);
		if (!drawn) return;
		this.mesh.subMeshes[0]!.indexCount = drawn * 6;
		this.buffer!.updateDirectly(this.numbers, 0, drawn * CORNERS);
		if (this.dirty) this.picture.update();
		this.dirty = false;
	}

	/** The topmost board at a point of the screen, which counts from its middle; a finger needs a little more room. */
	touchedAt(left: number, top: number, room = 0): Words | undefined {
		for (let at = this.words.length - 1; at >= 0; at--) {
			const { board, isSeen, seen } = this.words[at]!;
			if (!board || !isSeen) continue;
			const across = Math.abs(left - seen.left) - board.width / 2;
			const up = Math.abs(top - seen.top) - board.height / 2;
			if (across <= room && up <= room) return this.words[at];
		}
		return undefined;
	}

	/** Gives the number of parts that are in view. */
	private place(): number {
		const { ratio, screen } = this;
		const { width, height } = screen.getSize();
		const m = this.scene.getTransformMatrix().m;
		this.drawn = 0;
		this.wide = width;
		this.high = height;
		for (const words of this.words) {
			const { x, y, z, below, beside, alpha, seen, board, picture } = words;
			words.isSeen = false;
			if (alpha <= 0 || !(words.text || picture)) continue;
			const depth = x * m[3]! + y * m[7]! + z * m[11]! + m[15]!;
			if (depth <= 0) continue;
			const across = (x * m[0]! + y * m[4]! + z * m[8]! + m[12]!) / depth;
			const up = (x * m[1]! + y * m[5]! + z * m[9]! + m[13]!) / depth;
			if (across < -1.2 || across > 1.2 || up < -1.2 || up > 1.2) continue;
			words.isSeen = true;
			seen.left = Math.round((across * width) / 2 / ratio) + beside;
			seen.top = Math.round((-up * height) / 2 / ratio) + below;
			const left = width / 2 + seen.left * ratio;
			const top = height / 2 + seen.top * ratio;
			if (board) {
				const edge = 2 * BORDER;
				this.part(left, top, board.width * ratio, board.height * ratio, alpha, this.patch(board.border));
				this.part(
					left,
					top,
					(board.width - edge) * ratio,
					(board.height - edge) * ratio,
					alpha,
					this.patch(board.fill),
				);
			}
			if (picture) {
				const { cell, side } = picture;
				const sheet = this.copy(picture.image);
				CELL.left = sheet.left + picture.left;
				CELL.top = sheet.top + picture.top;
				CELL.width = CELL.height = cell;
				this.part(left, top, side * ratio, side * ratio, alpha, CELL);
			}
			if (!words.text) continue;
			if (words.begun !== this.begun || words.said !== words.text) this.find(words);
			const text = words.place;
			this.part(left, top, text.width, text.height, alpha, text);
		}
		return this.drawn;
	}

	/** One rectangle of the picture, with its middle here, in the renderer's pixels. */
	private part(x: number, y: number, wide: number, high: number, alpha: number, from: Written): void {
		const { numbers, wide: width, high: height } = this;
		const tall = this.picture.getSize().height;
		const left = Math.round(x - wide / 2);
		const top = Math.round(y - high / 2);
		const enlarged = from.width ? Math.max(1, wide / from.width) : 1;
		let at = this.drawn * CORNERS * STRIDE;
		for (let corner = 0; corner < CORNERS; corner++, at += STRIDE) {
			const right = corner === 1 || corner === 2 ? 1 : 0;
			const down = corner >= 2 ? 1 : 0;
			numbers[at] = ((left + right * wide) * 2) / width - 1;
			numbers[at + 1] = 1 - ((top + down * high) * 2) / height;
			numbers[at + 2] = alpha;
			numbers[at + 3] = (from.left + right * from.width) / WIDTH;
			numbers[at + 4] = 1 - (from.top + down * from.height) / tall;
			numbers[at + 5] = enlarged;
		}
		this.drawn += 1;
	}

	/** Looks a text up in the picture, or writes it there. */
	private find(words: Kept): void {
		words.place = this.written.get(`${words.size}${words.colour}${words.text}`) ?? this.write(words);
		words.said = words.text;
		words.begun = this.begun;
	}

	private patch(colour: string): Written {
		const known = this.written.get(colour);
		if (known) return known;
		const { left, top } = this.roomFor(PATCH, PATCH);
		const context = this.picture.getContext() as CanvasRenderingContext2D;
		context.fillStyle = colour;
		context.fillRect(left, top, PATCH, PATCH);
		const middle = { left: left + PATCH / 2, top: top + PATCH / 2, width: 0, height: 0 };
		this.written.set(colour, middle);
		return middle;
	}

	private copy(image: IImage): Written {
		const known = this.copied.get(image);
		if (known) return known;
		// A small one is full of colour up to its edge, where its neighbours' would be seen; a sheet has air around its cells.
		const air = image.width < WIDTH / 4 ? 1 : 0;
		const room = this.roomFor(image.width + 2 * air, image.height + 2 * air);
		const place = { left: room.left + air, top: room.top + air, width: image.width, height: image.height };
		const { left, top, width, height } = place;
		// Not told the size, a phone's canvas shows nothing.
		(this.picture.getContext() as CanvasRenderingContext2D).drawImage(image as never, left, top, width, height);
		this.copied.set(image, place);
		return place;
	}

	private show(picture: DynamicTexture): void {
		this.material.setTexture("texts", picture);
		this.material.setVector2("size", new Vector2(WIDTH, picture.getSize().height));
	}

	private blank(height: number): DynamicTexture {
		return new DynamicTexture("worldText", { width: WIDTH, height }, this.scene, false);
	}

	/** Room for so many texts at once. */
	private reserve(texts: number): void {
		const count = texts * MOST_PARTS;
		const engine = this.scene.getEngine();
		this.buffer?.dispose();
		this.numbers = new Float32Array(count * CORNERS * STRIDE);
		this.buffer = new Buffer(engine, this.numbers, true, STRIDE);
		this.mesh.setVerticesBuffer(this.buffer.createVertexBuffer("position", 0, 3));
		this.mesh.setVerticesBuffer(this.buffer.createVertexBuffer("uv", 3, 3));
		const corners = Array.from({ length: count }, (_, at) => [0, 1, 2, 0, 2, 3].map((corner) => at * CORNERS + corner));
		this.mesh.setIndices(corners.flat());
		// Part of a mesh has no place of its own to be sorted by.
		this.mesh.subMeshes[0]!.setBoundingInfo(this.mesh.getBoundingInfo());
	}

	/** Forgets the texts that are gone; whatever is still there is written anew when next seen. */
	private beginPicture(height: number): void {
		this.begun += 1;
		this.written.clear();
		this.copied.clear();
		this.left = 0;
		this.top = 0;
		this.line = 0;
		this.ratio = this.screen.idealRatio;
		if (height !== this.picture.getSize().height) {
			this.picture.dispose();
			this.picture = this.blank(height);
			this.show(this.picture);
		}
		this.picture.getContext().clearRect(0, 0, WIDTH, height);
		this.dirty = true;
	}

	private write({ text, size, colour }: Words): Written {
		const pixels = Math.max(8, Math.round(size * this.ratio));
		const edge = this.outline * this.ratio;
		// A phone's canvas can't measure, and knows only one line for letters to stand on.
		const wide = writtenWidth(text, pixels);
		const width = Math.min(WIDTH, Math.ceil(wide + 2 * edge) + 2);
		const height = Math.ceil(pixels * LINE);
		const place = this.roomFor(width, height);
		const x = place.left + edge + 1;
		const y = place.top + height / 2 + BASELINE * pixels;
		// Only now: where there was no room, the picture is another one.
		const context = this.picture.getContext() as CanvasRenderingContext2D;
		context.font = `${pixels}px ${this.face}`;
		context.lineJoin = "round";
		context.lineWidth = edge;
		context.strokeStyle = "#000000";
		context.fillStyle = colour;
		context.strokeText(text, x, y);
		context.fillText(text, x, y);
		this.written.set(`${size}${colour}${text}`, place);
		return place;
	}

	/** A free place in the picture, which is begun anew when it is full. */
	private roomFor(width: number, height: number): Written {
		if (this.left + width > WIDTH) {
			this.left = 0;
			this.top += this.line;
			this.line = 0;
		}
		const tall = this.picture.getSize().height;
		if (this.top + height > tall) {
			// Most of what fills the picture is usually gone. When not, it was too small.
			const crowded = height > tall || this.written.size < this.words.length * 2;
			this.beginPicture(crowded ? Math.min(TALLEST, tall * 2) : tall);
			return this.roomFor(width, height);
		}
		const place = { left: this.left, top: this.top, width, height };
		this.left += width;
		this.line = Math.max(this.line, height);
		this.dirty = true;
		return place;
	}
}
