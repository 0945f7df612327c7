// A phone app as the client finds it: a bare script engine without a page, a renderer of its own, and files. Nothing is
// painted, and texts are zero wide, as some phones' canvases say.

import { readFileSync } from "node:fs";
import { join } from "node:path";
import { createContext, runInContext } from "node:vm";
import { ThinNativeEngine } from "@babylonjs/core/Engines/thinNativeEngine";
import { DIST, ROOT } from "../host/build";

export interface Phone {
	client: typeof globalThis;
	/** What the client reported as gone wrong. */
	errors: string[];
	/** Lets frames be drawn until this has come about. */
	until(over: () => unknown): Promise<void>;
	/** The renderer forgets everything, as while the app is in the background. */
	startAnew(): void;
	turn(width: number, height: number): void;
}

type Done = () => void;

const handle = (): Uint32Array => new Uint32Array(2);
const soon = (done: Done): void => void setTimeout(done);

/** Answers to whatever isn't among `known`. */
const orElse = <T extends object>(known: T, answer: (name: string) => unknown): T =>
	new Proxy(known, {
		get: (own, name) => Reflect.get(own, name) ?? (typeof name === "string" ? answer(name) : undefined),
	});

/** All that a phone's canvas can do besides pictures, whatever else a page's can. */
const STROKES =
	"save restore scale rotate translate beginPath closePath moveTo lineTo arc rect clip fill stroke clearRect fillRect strokeRect fillText strokeText flush";

class Context {
	/** Counts the renderer's lives. No canvas outlives one. */
	static life = 0;
	private readonly life = Context.life;
	readonly measureText = (): object => ({ width: 0 });

	constructor() {
		for (const stroke of STROKES.split(" "))
			Reflect.set(this, stroke, () => {
				if (this.life !== Context.life) throw new Error("The canvas is gone with its renderer.");
			});
	}
	set fillStyle(colour: string) {
		if (/\d\.\d/.test(colour)) throw new Error(`A phone's canvas doesn't know the colour ${colour}.`);
	}
	set strokeStyle(colour: string) {
		this.fillStyle = colour;
	}
	drawImage({ width, height }: Picture, ...places: number[]): void {
		const [left, top, across, down] = places.length > 4 ? places : [0, 0, width, height];
		if (places.length < 4 || left || top || across !== width || down !== height)
			throw new Error("A phone's canvas only draws whole pictures, and has to be told how large.");
	}
}

class Canvas {
	static loadTTFAsync = async (): Promise<void> => {};
	width = 1;
	height = 1;
	private readonly context = new Context();
	getContext = (): object => this.context;
	getCanvasTexture = handle;
	dispose(): void {}
}

class Picture {
	width = 64;
	height = 64;
	onload?: Done;
	set src(_: string) {
		soon(() => this.onload?.());
	}
}

/** Reads the packaged files. */
class FileRequest extends EventTarget {
	readyState = 0;
	status = 0;
	response: unknown;
	responseText = "";
	responseType = "";
	private path = "";

	open(_: string, address: string): void {
		this.path = join(ROOT, address.replace("app:///", ""));
	}

	send(): void {
		soon(() => {
			try {
				const file = readFileSync(this.path);
				this.response = Uint8Array.from(file).buffer;
				if (this.responseType !== "arraybuffer") this.response = this.responseText = file.toString();
				this.status = 200;
			} catch {
				this.status = 404;
			}
			this.readyState = 4;
			for (const type of ["readystatechange", "load", "loadend"]) this.dispatchEvent(new Event(type));
		});
	}

	setRequestHeader(): void {}
	getResponseHeader = (): null => null;
	abort(): void {}
}

export function startPhone(): Phone {
	const screen = { width: 1600, height: 720 };
	const errors: string[] = [];
	const frames: Done[] = [];
	let forget: Done = () => {};
	const renderer = orElse(
		{
			requestAnimationFrame: (frame: Done) => frames.push(frame),
			getRenderWidth: () => screen.width,
			getRenderHeight: () => screen.height,
			setRenderResetCallback: (done: Done) => (forget = done),
			createProgramAsync(_vertex: string, _pixel: string, compiled: Done) {
				soon(compiled);
				return handle();
			},
			getUniforms: (_program: object, names: string[]) => names.map(handle),
			getAttributes: (_program: object, names: string[]) => names.map((_, place) => place),
			loadTexture: (...given: unknown[]) => soon(given[5] as Done),
		},
		() => handle,
	);
	const numbers: string[] = [];
	const Engine = orElse(
		Object.assign(
			function engine() {
				return renderer;
			},
			{ PROTOCOL_VERSION: Reflect.get(ThinNativeEngine, "PROTOCOL_VERSION"), CAPS_LIMITS_MAX_TEXTURE_SIZE: 8192 },
		),
		(name) => numbers.indexOf(name) + 1 || numbers.push(name),
	);
	const speak = (message: string): void => {
		if (message.includes('"kind":"error"')) errors.push(message);
	};
	const NativeDataStream = class {
		writeBuffer(): void {}
	};
	const client = createContext({
		setTimeout,
		clearTimeout,
		setInterval,
		clearInterval,
		XMLHttpRequest: FileRequest,
		console: { log() {}, warn() {}, error() {} },
		NativeAudio: { speak },
		_androidPrefs: { hv_saved_username: "Seri", hv_saved_isSaved: "true" },
		_native: { Engine, Canvas, Image: Picture, NativeDataStream },
	}) as typeof globalThis;
	Object.assign(client, { window: client });
	const program = readFileSync(join(DIST, "duskmere.js"), "utf8");
	// Its script engine is built without the world's languages, and then reads no program that asks for kinds of letters.
	const [kind] = /\\p\{\w+/i.exec(program) ?? [];
	if (kind) throw new SyntaxError(`Invalid property name: ${kind}}`);
	runInContext("delete globalThis.Intl", client);
	runInContext(program, client);
	return {
		client,
		errors,
		async until(over) {
			while (!over()) {
				for (const frame of frames.splice(0)) frame();
				await new Promise((done) => setTimeout(done, 5));
			}
		},
		startAnew() {
			Context.life++;
			forget();
		},
		turn: (width, height) => void Object.assign(screen, { width, height }),
	};
}
