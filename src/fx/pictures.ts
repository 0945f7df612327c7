// The pictures that effects show, loaded once a scene. Those that no effect has shown for a while are given away; the few
// that anybody may use are kept.

import { type Scene, Texture } from "../engine/core";

export const EFFECTS = "app:///assets/hv/effects/";
/** Marks the copy of a picture that goes on and on along its width. */
const REPEATED = "|repeated";

export class Pictures {
	readonly textures = new Map<string, Texture>();
	/** Kept for as long as the scene. */
	private readonly kept = new Set<string>();
	private readonly lastUsed = new Map<string, number>();

	constructor(private readonly scene: Scene) {}

	get(path: string): Texture {
		return this.textures.get(path) ?? this.load(path);
	}

	/** The name under which a picture is had that goes on and on along its width. */
	static repeated(path: string): string {
		return path + REPEATED;
	}

	/** Loads what will be shown soon. What is asked for when it is first shown comes a few frames too late. */
	prepare(paths: Iterable<string>): void {
		for (const path of paths) this.get(path);
	}

	/** One that anybody may use. The others do without being called transparent: the engine would prepare all materials anew. */
	keep(path: string): Texture {
		this.kept.add(path);
		const texture = this.get(path);
		texture.hasAlpha = true;
		return texture;
	}

	/** Gives away what was last in use before the given time. */
	release(inUse: Iterable<string>, now: number, before: number): void {
		for (const path of inUse) this.lastUsed.set(path, now);
		for (const [path, texture] of this.textures) {
			if (this.kept.has(path)) continue;
			const used = this.lastUsed.get(path);
			if (used === undefined) this.lastUsed.set(path, now);
			else if (used < before) {
				texture.dispose();
				this.textures.delete(path);
				this.lastUsed.delete(path);
			}
		}
	}

	dispose(): void {
		for (const texture of this.textures.values()) texture.dispose();
		this.textures.clear();
		this.kept.clear();
		this.lastUsed.clear();
	}

	private load(path: string): Texture {
		const address = EFFECTS + path.replace(REPEATED, "");
		const texture: Texture = new Texture(address, this.scene, {
			samplingMode: Texture.BILINEAR_SAMPLINGMODE,
			// The engine would show a chequered picture in place of one that is missing.
			onError: () => texture.releaseInternalTexture(),
		});
		texture.wrapU = path.endsWith(REPEATED) ? Texture.WRAP_ADDRESSMODE : Texture.CLAMP_ADDRESSMODE;
		texture.wrapV = Texture.CLAMP_ADDRESSMODE;
		this.textures.set(path, texture);
		return texture;
	}
}
