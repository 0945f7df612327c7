// A content pack as the gateway, the client and the host tell each other of it.

/** One downloadable pack. The whole record goes to the host; the client reads only the first fields. */
export interface ContentPack {
	id: string;
	title: string;
	/** Where the archive lies on the asset server. */
	path: string;
	bytes: number;
	/** The archive's digest, and the pack's receipt once it is installed. */
	sha256: string;
	maps?: readonly string[];
	audio?: readonly string[];
	starter?: boolean;
	unpackedBytes?: number;
	/** The packaged folders whose files the pack brings. */
	prefixes?: readonly string[];
}

/** "queued", "download", "verify", "install", and at the end "done" or "error". */
export interface PackNativeReply {
	id: string;
	phase: string;
	percent?: number;
	message?: string;
	maps?: readonly string[];
	audio?: readonly string[];
	assetRoots?: Readonly<Record<string, string>>;
}

/** What an app brings that fetches the rest in packs. */
export interface PackedContent {
	/** Without these packs there is no game. */
	starter: readonly ContentPack[];
	starterMaps: readonly string[];
	starterAudio: readonly string[];
	/** The packs of further regions, as far as the client knows them by itself. */
	regions: readonly ContentPack[];
}

export function isPack(given: unknown): given is ContentPack {
	const pack = given as ContentPack | null | undefined;
	const texts = [pack?.id, pack?.title, pack?.path, pack?.sha256];
	return texts.every((text) => typeof text === "string") && typeof pack?.bytes === "number";
}

/** New effect sounds arrive with a new app, while the installed music pack stays as it is. */
export const isAlwaysPackaged = (path: string): boolean =>
	path === "assets/audio/click.mp3" ||
	path === "assets/audio/hv_title.mp3" ||
	path.startsWith("assets/audio/skills/reference/");
