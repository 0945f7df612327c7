// Map and model files name their models and textures in an old double-byte code page, folder first; the files ship under
// readable names in two flat folders. These tables lead from one to the other. Names compare exactly, letter case too.

import { entryOf } from "../shell/entry-of";
import assetNames from "./made/asset-names";

export interface AssetNames {
	/** Shipped names by stored names, which hold one character per byte. */
	names?: ReadonlyMap<string, string>;
	models?: ReadonlySet<string>;
	textures?: ReadonlySet<string>;
}

/** Which files a map's own list of contents gives for stored names. */
export interface ListedFiles {
	models?: Readonly<Record<string, string>>;
	textures: Readonly<Record<string, string>>;
	assetBase: string;
}

const made: { models: string[]; textures: string[]; names: Record<string, string> } = assetNames;

export const shippedAssets = {
	names: new Map(Object.entries(made.names)),
	models: new Set(made.models),
	textures: new Set(made.textures),
} satisfies AssetNames;

const SHIPPED = "app:///assets/hv/";

/** Folder names as stored and as shipped. The longer of two that begin alike comes first. */
const FOLDERS = [
	["\u00b3\u00aa\u00b9\u00ab\u00c0\u00e2\u00c3\u00ca\u00b2\u00c9", "나무잡초꽃"],
	["\u00bf\u00dc\u00ba\u00ce\u00bc\u00d2\u00c7\u00b0", "외부소품"],
	["\u00b3\u00bb\u00ba\u00ce\u00bc\u00d2\u00c7\u00b0", "내부소품"],
	["\u00c7\u00c1\u00b7\u00d0\u00c5\u00d7\u00b6\u00f3\u00b3\u00bb\u00ba\u00ce", "프론테라내부"],
	["\u00c7\u00c1\u00b7\u00d0\u00c5\u00d7\u00b6\u00f3", "프론테라"],
] as const;

// Only the white space that a stored name can hold; the language's own trimming would take more.
const trimmed = (name: string): string => name.replace(/^[\t-\r \u00a0]+|[\t-\r \u00a0]+$/g, "");
const joined = (name: string): string => name.replace(/[\\/]/g, "_");
const leaf = (name: string): string => trimmed(name.slice(Math.max(name.lastIndexOf("\\"), name.lastIndexOf("/")) + 1));

function withExtension(name: string, extension: string): string {
	const dot = name.lastIndexOf(".");
	return trimmed((dot < 0 ? name : name.slice(0, dot)) + extension);
}

/** A list of contents without such a table is damaged, which its reader has to hear. */
function listed(table: Readonly<Record<string, string>> | undefined, name: string): string | undefined {
	if (!table) throw new Error("The map's list of contents is damaged");
	return entryOf(table, name) || undefined;
}

const firstOf = <T>(names: readonly string[], look: (name: string) => T | undefined): T | undefined => {
	for (const name of names) {
		const found = look(name);
		if (found) return found;
	}
	return undefined;
};

/** The file name of a texture that a model names. */
export function textureNamed(stored: string, assets: AssetNames, content?: ListedFiles): string {
	const own = content && listed(content.textures, stored);
	if (own) return own;
	const joinedPng = withExtension(joined(stored), ".png");
	const leafPng = withExtension(leaf(stored), ".png");
	const leafBmp = withExtension(leaf(stored), ".bmp");
	const mapped = firstOf([stored, joined(stored), joinedPng, leaf(stored), leafPng, leafBmp], (name) =>
		assets.names?.get(name),
	);
	const { textures } = assets;
	if (!textures) return mapped ?? joinedPng;
	if (!mapped) return [leafBmp, joinedPng, leafPng, joined(stored)].find((name) => textures.has(name)) ?? leafBmp;
	const twin = mapped.replace(/\.png$/i, ".bmp");
	return textures.has(twin) ? twin : mapped;
}

/** The address of a texture by its file name; undefined when no such file ships, and none may be asked for. */
export function textureAddress(name: string, assets: AssetNames, content?: ListedFiles): string | undefined {
	if (content) return `${content.assetBase}textures/${name}`;
	const { textures } = assets;
	const candidates = [name, withExtension(leaf(name), ".bmp"), withExtension(leaf(name), ".png"), leaf(name)];
	const file = textures ? candidates.find((candidate) => textures.has(candidate)) : name;
	return file && `${SHIPPED}textures/${file}`;
}

/** The file of a model that a world names, and the name its instances bear; undefined when it does not ship. */
export function modelNamed(
	stored: string,
	assets: AssetNames,
	content?: ListedFiles,
): { name: string; file: string; address: string } | undefined {
	const plain = trimmed(joined(stored));
	let name = firstOf([stored, plain], (key) => assets.names?.get(key)) ?? plain;
	if (!name) return undefined;
	for (const [folder, shipped] of FOLDERS) name = name.replaceAll(folder, shipped);
	if (content) {
		const file = listed(content.models, stored);
		return file ? { name, file, address: `${content.assetBase}models/${file}` } : undefined;
	}
	const { models } = assets;
	const file = models ? [name, leaf(name)].find((candidate) => models.has(candidate)) : name;
	return file ? { name, file, address: `${SHIPPED}models/${file}` } : undefined;
}
