// What an installation has from the start, and what it fetches in packs.

import type { PackedContent } from "../shell/content-pack";
import worldMaps from "./made/maps";
import packagedMusic from "./made/packaged-music";

/** Set by a build whose app brings only a part of the content. */
declare const PACKED_CONTENT: PackedContent | undefined;

const packed = typeof PACKED_CONTENT === "undefined" ? undefined : PACKED_CONTENT;

export const contentManifest = {
	format: 1,
	starterMaps: packed?.starterMaps ?? Object.keys(worldMaps),
	starterAudio: packed?.starterAudio ?? (packagedMusic as readonly string[]),
	packs: packed?.regions ?? [],
};

export const starterManifest = packed?.starter;

/** What readers go by; a client without one fetches everything from the gateway. */
export const publishedManifest = (): typeof globalThis.HV_CONTENT_MANIFEST => globalThis.HV_CONTENT_MANIFEST;
