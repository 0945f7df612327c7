// Most of the game's content comes in packs: archives that the host downloads, checks and installs, and that stay from
// run to run. This module knows which are installed and where their files lie, and has the others fetched.

import { type ContentPack, isAlwaysPackaged, isPack, type PackNativeReply } from "./content-pack";
import type { HttpRequest } from "./gateway-http";
import { tellHost } from "./host-channel";
import { jsonOrNothing } from "./json";

export type PackProgress = PackNativeReply & { title: string };

interface PendingPack {
	pack: ContentPack;
	completion: Promise<void>;
	complete(): void;
	fail(reason: Error): void;
}

const DONE = 4;
const PATIENCE = 90_000;
const UNREACHABLE = "Muat turun tidak dapat disambungkan. Cuba semula.";
const APP = "app:///";

/** The installed copy of a packaged file, or nothing. The first root that fits counts, not the longest. */
export function installedCopy(path: string, roots: ReadonlyMap<string, string>): string | undefined {
	const relative = path.startsWith(APP) ? path.slice(APP.length) : path;
	if (isAlwaysPackaged(relative)) return undefined;
	for (const [prefix, root] of roots) if (relative.startsWith(prefix)) return root + relative.slice(prefix.length);
	return undefined;
}

export class ContentPacks {
	readonly pending = new Map<string, PendingPack>();
	/** Held until they finish, for nobody else holds them. */
	readonly requests = new Set<HttpRequest>();
	readonly installed = new Set(globalThis._hvInstalledMaps);
	readonly audio = new Set(globalThis._hvInstalledAudio);
	/** Pack id to the digest of what is installed. */
	readonly receipts = new Map(Object.entries(globalThis._hvInstalledPacks ?? {}));
	/** Packaged folder to where its installed copy lies. */
	readonly assetRoots = new Map(Object.entries(globalThis._hvAssetRoots ?? {}));
	/** The last news of any pack. */
	progress?: PackProgress;

	/** Shows the news; the windows put their own form here. */
	render(): void {}

	nativeAvailable(): boolean {
		return Boolean(globalThis._hvContentRoot && globalThis.NativeAudio?.speak);
	}

	hasMap(map: string): boolean {
		return this.installed.has(map);
	}

	mapPath(map: string): string {
		return `${globalThis._hvContentRoot}maps/${map}/`;
	}

	audioPath(name: string): string | undefined {
		return this.audio.has(name) ? `${globalThis._hvContentRoot}audio/${name}` : undefined;
	}

	assetPath(path: string): string {
		return installedCopy(String(path), this.assetRoots) ?? path;
	}

	isInstalled({ id, sha256 }: ContentPack): boolean {
		return this.receipts.get(id) === sha256;
	}

	/** Asks the gateway about content. Fails with what the player is to read. */
	get<Reply extends object>(path: string): Promise<Partial<Reply>> {
		return new Promise((done, failed) => {
			const request = globalThis.HV_HTTP!.create();
			let finished = false;
			const finish = (lost: boolean): void => {
				if (finished || (!lost && request.readyState !== DONE)) return;
				finished = true;
				clearTimeout(timer);
				this.requests.delete(request);
				const reply = jsonOrNothing<Partial<Reply> & { success?: unknown; message?: unknown }>(request.responseText);
				const { status } = request;
				if (!lost && status >= 200 && status <= 299 && reply?.success === true) done(reply);
				else failed(new Error(typeof reply?.message === "string" && reply.message ? reply.message : UNREACHABLE));
			};
			const timer = setTimeout(() => {
				finish(true);
				try {
					request.abort();
				} catch {}
			}, PATIENCE);
			this.requests.add(request);
			request.addEventListener("loadend", () => finish(false));
			request.addEventListener("readystatechange", () => finish(false));
			request.addEventListener("error", () => finish(true));
			request.open("GET", globalThis.HV_SERVER_CONFIG.api + path);
			request.send();
		});
	}

	/** Completes when the host has installed the pack. Everyone who asks for the same pack meanwhile waits together. */
	install(pack: ContentPack): Promise<void> {
		if (!this.nativeAvailable()) return Promise.reject(new Error("Pemasang pek tidak tersedia."));
		const { id, title } = pack;
		const known = this.pending.get(id);
		if (known) return known.completion;
		let complete = (): void => {};
		let fail = (_reason: Error): void => {};
		const completion = new Promise<void>((done, failed) => {
			complete = done;
			fail = failed;
		});
		this.pending.set(id, { pack, completion, complete, fail });
		this.progress = { id, title, phase: "queued", percent: 0 };
		this.render();
		try {
			tellHost(`__PACK__:${JSON.stringify({ ...pack, url: globalThis.HV_SERVER_CONFIG.assets + pack.path })}`);
		} catch {
			// The host has never heard of this one and won't end it; each new try would wait for it.
			this.onNative({ id, phase: "error", message: UNREACHABLE });
		}
		return completion;
	}

	/** Has the pack installed that brings a map. */
	async ensureMap(map: string): Promise<void> {
		if (this.hasMap(map)) return;
		const { pack } = await this.get<{ pack: ContentPack }>(`/api/content/map?name=${encodeURIComponent(map)}`);
		if (!isPack(pack)) throw new Error(UNREACHABLE);
		await this.install(pack);
	}

	onNative(reply: PackNativeReply): void {
		const pending = this.pending.get(reply.id);
		if (!pending) return;
		const { pack } = pending;
		this.progress = { title: pack.title, ...reply };
		if (reply.phase === "done") {
			for (const map of reply.maps ?? []) this.installed.add(map);
			for (const name of reply.audio ?? []) this.audio.add(name);
			this.receipts.set(pack.id, pack.sha256);
			for (const [prefix, root] of Object.entries(reply.assetRoots ?? {})) this.assetRoots.set(prefix, root);
			this.pending.delete(pack.id);
			pending.complete();
		} else if (reply.phase === "error") {
			this.pending.delete(pack.id);
			pending.fail(new Error(reply.message ?? ""));
		}
		const game = globalThis.GameplayTest;
		if (game?.isGameplayLoading) game.updateLoadingScreen();
		this.render();
	}
}
