// A phone app as the client finds it: a bare script engine without a page, a renderer of its own, and files. Nothing is
// painted, and texts are zero wide, as some phones' canvases say.

import { mkdtempSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { createContext, runInContext } from "node:vm";
import { ThinNativeEngine } from "@babylonjs/core/Engines/thinNativeEngine";
import { DIST, ROOT } from "../host/build";
import type { Answer } from "../host/service";
import { mapLink } from "../host/services/map-link";
import { gatewayRequests } from "../host/services/requests";
import type { Practice } from "../practice/start";
import type { Control, TextBlock } from "../src/engine/gui";

export interface Phone {
	client: typeof globalThis;
	/** What the client reported as gone wrong. */
	errors: string[];
	/** Lets frames be drawn until this has come about. */
	until(over: () => unknown): Promise<void>;
	/** The renderer forgets everything, as while the app is in the background. */
	startAnew(): void;
	turn(width: number, height: number): void;
	/** Taps what the interface shows under this name. */
	tap(control: string): Promise<void>;
	/** The text of a control, or nothing while it isn't shown. */
	read(control: string): string | undefined;
	/** What is given to the next questions for a text. */
	readonly typed: string[];
	close(): void;
}

type Done = () => void;

/** No machine is so busy that it takes longer. */
const PATIENCE = 120_000;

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
	/** Where the app leaves what came from the gateway. */
	static replies = "";
	readyState = 0;
	status = 0;
	response: unknown;
	responseText = "";
	responseType = "";
	private path = "";

	open(_: string, address: string): void {
		const [, folder, name] = /^app:\/\/\/(\w+)\/(.*)/.exec(address) ?? [];
		this.path = folder === "replies" ? join(FileRequest.replies, name!) : join(ROOT, folder ?? "", name ?? address);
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

/** Without a server only the client's own world can be played. */
export function startPhone(practice?: Practice): Phone {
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
	FileRequest.replies = mkdtempSync(join(tmpdir(), "duskmere-phone-"));
	const answer: Answer = (owner, reply) => Reflect.get(client, owner)?.onNative?.(reply);
	const services = practice
		? [
				gatewayRequests({ name: "localhost", port: practice.gatewayPort }, FileRequest.replies, answer),
				mapLink({ host: "127.0.0.1", port: practice.mapPort }, answer),
			]
		: [];
	const speak = (message: string): void => {
		if (message.includes('"kind":"error"')) errors.push(message);
		const service = services.find(({ kind }) => message.startsWith(kind));
		service?.take(message.slice(service.kind.length));
	};
	const typed: string[] = [];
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
		NativeAudio: { speak, loadSound() {}, play() {}, stop() {}, unloadSound() {} },
		_nativeKeyboard: {
			requestTextInput: (_question: string, answered: (text: string | null) => void) =>
				soon(() => answered(typed.shift() ?? null)),
			cancelTextInput() {},
		},
		...(practice ? { _hvHttpAvailable: true, _hvTcpAvailable: true, _hvGatewayHost: "localhost" } : {}),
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

	async function until(over: () => unknown): Promise<void> {
		const end = performance.now() + PATIENCE;
		while (!over()) {
			for (const frame of frames.splice(0)) frame();
			if (performance.now() > end) throw new Error(`This never comes about: ${over}`);
			await new Promise((done) => setTimeout(done, 5));
		}
	}

	function find(name: string): Control | undefined {
		const surfaces = [client.GameplayTest.hudAdt, client.HV_LoginUI?.adt];
		const surface = surfaces.find((one) => one?.rootContainer.isVisible);
		const control = surface?.getDescendants(false, (one) => one.name === name).at(-1);
		for (let one: Control | null | undefined = control; one; one = one.parent) if (!one.isVisible) return undefined;
		return control;
	}

	return {
		client,
		errors,
		typed,
		until,
		read: (name) => (find(name) as Partial<TextBlock> | undefined)?.text,
		async tap(name) {
			await until(() => find(name)).catch(() => {
				throw new Error(`${name} isn't shown.`);
			});
			const control = find(name)!;
			for (const moment of ["Down", "Up", "Click"] as const)
				control[`onPointer${moment}Observable`].notifyObservers(undefined as never);
			const drawn = client.hvScene.getFrameId() + 2;
			await until(() => client.hvScene.getFrameId() >= drawn);
		},
		close() {
			for (const service of services) service.close?.();
			rmSync(FileRequest.replies, { recursive: true, force: true });
		},
		startAnew() {
			Context.life++;
			forget();
		},
		turn: (width, height) => void Object.assign(screen, { width, height }),
	};
}
