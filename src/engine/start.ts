// The engine on whatever draws here: the phone host's native renderer, or a page's canvas.

import { Buffer } from "@babylonjs/core/Buffers/buffer";
import { InternalDeviceSourceManager } from "@babylonjs/core/DeviceInput/internalDeviceSourceManager";
import type { AbstractEngine } from "@babylonjs/core/Engines/abstractEngine";
// What the engine would bring along by itself, but for skies painted on cubes and the picture formats of other games.
import "@babylonjs/core/Engines/AbstractEngine/abstractEngine.dom";
import "@babylonjs/core/Engines/AbstractEngine/abstractEngine.loadFile";
import "@babylonjs/core/Engines/AbstractEngine/abstractEngine.loadingScreen";
import "@babylonjs/core/Engines/AbstractEngine/abstractEngine.renderPass";
import "@babylonjs/core/Engines/AbstractEngine/abstractEngine.states";
import "@babylonjs/core/Engines/AbstractEngine/abstractEngine.stencil";
import "@babylonjs/core/Engines/AbstractEngine/abstractEngine.texture";
import "@babylonjs/core/Engines/Extensions/engine.alpha";
import "@babylonjs/core/Engines/Extensions/engine.alphaToCoverage";
import "@babylonjs/core/Engines/Extensions/engine.dynamicBuffer";
import "@babylonjs/core/Engines/Extensions/engine.rawTexture";
import "@babylonjs/core/Engines/Extensions/engine.readTexture";
import "@babylonjs/core/Engines/Extensions/engine.renderTarget";
import "@babylonjs/core/Engines/Extensions/engine.renderTargetTexture";
import "@babylonjs/core/Engines/Extensions/engine.uniformBuffer";
import "@babylonjs/core/Engines/thinEngine.scissor";
import { Engine } from "@babylonjs/core/Engines/engine.pure";
import { NativeEngine } from "@babylonjs/core/Engines/nativeEngine";
import { Effect } from "@babylonjs/core/Materials/effect";
import { DynamicTexture } from "@babylonjs/core/Materials/Textures/dynamicTexture";
import { AdvancedDynamicTexture } from "@babylonjs/gui/2D/advancedDynamicTexture";

export function createEngine(): AbstractEngine {
	// The next map is painted by the same few shaders as the last; to make them anew holds its first frames up.
	Effect.PersistentMode = true;
	if (globalThis._native?.Engine) {
		rememberBuffers();
		const engine = new NativeEngine();
		engine.onContextLostObservable.add(() => renewCanvases(engine));
		surviveRestarts(engine);
		noticeTurns(engine);
		return engine;
	}
	const canvas = document.querySelector("canvas");
	if (!canvas) throw new Error("The page has no canvas to draw on.");
	// At another size the engine would have its picture made twice.
	canvas.width = canvas.clientWidth * devicePixelRatio;
	canvas.height = canvas.clientHeight * devicePixelRatio;
	const engine = new Engine(canvas, true, { preserveDrawingBuffer: false, stencil: true }, true);
	surviveRestarts(engine);
	addEventListener("resize", () => engine.resize());
	listenToPage(engine);
	return engine;
}

/**
 * A phone's renderer starts anew after the app was in the background, and then each buffer is made again from its numbers.
 * The engine forgets those as soon as only the first of them are handed over, as is done with everybody in every frame.
 */
export function rememberBuffers(): void {
	const { updateDirectly } = Buffer.prototype;
	Buffer.prototype.updateDirectly = function (data, offset, ...rest) {
		updateDirectly.call(this, data, offset, ...rest);
		if (!offset) this._data = data;
	};
}

/** Canvases of renderers that are gone. Let go of, each would tidy up in the new one, among things that aren't its own. */
const lost: unknown[] = [];

/**
 * A phone's canvases lie in its renderer. What they kept there is gone with it, and to write on them could end the program.
 * The engine writes them anew before it tells that it's ready again.
 */
function renewCanvases(engine: AbstractEngine): void {
	for (const { textures } of engine.scenes)
		for (const texture of textures) {
			if (!(texture instanceof DynamicTexture)) continue;
			lost.push(texture.getContext());
			const { width, height } = texture.getSize();
			const canvas = engine.createCanvas(width, height);
			Object.assign(texture, { _canvas: canvas, _context: canvas.getContext("2d") });
		}
	// With it the engine measures how high letters are.
	lost.push(Reflect.get(engine, "_fontMeasureContext"));
	Object.assign(engine, { _fontMeasureCanvas: undefined, _fontMeasureContext: undefined });
}

/**
 * A renderer that has started anew compiles its shaders again, and whatever is frozen would draw with its own before that is
 * done. A phone's canvases are empty.
 */
function surviveRestarts(engine: AbstractEngine): void {
	engine.onContextRestoredObservable.add(() => {
		for (const { materials, meshes, textures } of engine.scenes) {
			for (const material of materials) material._getDrawWrapper()._wasPreviouslyReady = false;
			for (const { subMeshes } of meshes)
				for (const { _drawWrapper } of subMeshes ?? []) _drawWrapper._wasPreviouslyReady = false;
			for (const texture of textures) if (texture instanceof AdvancedDynamicTexture) texture.markAsDirty();
		}
	});
}

/** Nobody tells the engine that a phone is held another way now. */
export function noticeTurns(engine: AbstractEngine): void {
	let width = engine.getRenderWidth();
	let height = engine.getRenderHeight();
	engine.onBeginFrameObservable.add(() => {
		if (width === engine.getRenderWidth() && height === engine.getRenderHeight()) return;
		width = engine.getRenderWidth();
		height = engine.getRenderHeight();
		engine.onResizeObservable.notifyObservers(engine);
	});
}

/**
 * Where it finds the host's object the engine takes fingers and keys from it, though a page's host only keeps fonts
 * there. So the engine doesn't see the object while it decides.
 */
function listenToPage(engine: Engine): void {
	const host = globalThis._native;
	globalThis._native = undefined;
	engine._deviceSourceManager = new InternalDeviceSourceManager(engine);
	globalThis._native = host;
}

/**
 * Draws frame after frame. The engine asks for the next frame only when this one returns, so a frame that throws asks
 * for it first: the error still reaches whoever watches the page, and the game goes on.
 */
export function keepDrawing(engine: AbstractEngine, frame: () => void): void {
	const drawn = (): void => {
		let whole = false;
		try {
			frame();
			whole = true;
		} finally {
			if (!whole) {
				// Copies of models that the frame had chosen and not drawn would count as drawn from now on.
				for (const scene of engine.scenes) scene.unfreezeActiveMeshes();
				engine.stopRenderLoop(drawn);
				engine.runRenderLoop(drawn);
			}
		}
	};
	engine.runRenderLoop(drawn);
}
