// Where a map's files lie, and how they come from there: from the phone, from an installed pack or from the gateway.

import { publishedManifest } from "../data/content-manifest";
import { readBytes } from "../engine/files";
import type { HttpRequest } from "../shell/gateway-http";

/** The host app's package names, under which the phone keeps files that a player copied there. Set by the build. */
declare const HOST_PACKAGES: readonly string[] | undefined;

const packages = typeof HOST_PACKAGES === "undefined" ? ["com.halvane.duskmere", "com.halvane.online"] : HOST_PACKAGES;
const DEVICE_ROOTS = ["file:///storage/emulated/0/Android/data/", "file:///sdcard/Android/data/"];

/** The maps that every installation has, when the list of contents can't tell. */
const FIRST_MAPS = ["dovezave", "prt_fild08"];
const MAP_NAME = /^[a-z0-9_]{1,32}$/;
const DONE = 4;

const newRequest = (): HttpRequest => globalThis.HV_HTTP?.create() ?? new XMLHttpRequest();

/** Sends the request and waits for its end, whatever that is. */
function finished(request: HttpRequest, address: string): Promise<HttpRequest> {
	return new Promise((done) => {
		const settle = (): void => {
			if (request.readyState === DONE) done(request);
		};
		request.addEventListener("loadend", settle);
		request.addEventListener("readystatechange", settle);
		request.open("GET", address, true);
		request.send();
	});
}

export async function loadBinary(path: string): Promise<ArrayBuffer> {
	const address = globalThis.HV_ContentPacks?.assetPath(path) ?? path;
	if (!/^https?:\/\//.test(address)) return readBytes(address);
	const request = newRequest();
	request.responseType = "arraybuffer";
	const { status, response } = await finished(request, address);
	const bytes = response as ArrayBuffer | null | undefined;
	if (status < 200 || status > 299 || !bytes?.byteLength) throw new Error(`HTTP error ${status} on ${address}`);
	return bytes;
}

/** Asks the gateway to have a map's files at hand before they are read. Its answer doesn't matter. */
export async function askGatewayToPrepare(map: string): Promise<void> {
	try {
		await finished(globalThis.HV_HTTP!.create(), `${globalThis.HV_SERVER_CONFIG.assets}/api/map/prepare?name=${map}`);
	} catch (error) {
		console.log("[HV_MAP_LOADER] Prepare ping handled:", error);
	}
}

async function folderOnDevice(map: string): Promise<string | undefined> {
	for (const app of packages)
		for (const root of DEVICE_ROOTS) {
			const folder = `${root}${app}/files/hv_maps/${map}/`;
			try {
				await readBytes(`${folder}${map}.gat`);
				console.log(`[HV_MAP_LOADER] Map ${map} found on device storage: ${folder}`);
				return folder;
			} catch {}
		}
	return undefined;
}

const isStarterMap = (map: string): boolean => (publishedManifest()?.starterMaps ?? FIRST_MAPS).includes(map);

/** Whether a map can be read without fetching anything, or searching the device for it. */
export const isInstalled = (map: string): boolean =>
	globalThis.HV_ContentPacks?.hasMap(map) === true || isStarterMap(map);

/** The address of the folder with a map's files, ending in "/". */
export async function findMapFolder(map: string): Promise<string> {
	if (!MAP_NAME.test(map)) throw new Error("Nama peta tidak sah.");
	const packs = globalThis.HV_ContentPacks;
	if (packs?.hasMap(map)) return packs.mapPath(map);
	if (isStarterMap(map)) {
		const packaged = `app:///assets/hv/maps/${map}/`;
		return packs?.assetPath(packaged) ?? packaged;
	}
	const onDevice = await folderOnDevice(map);
	if (onDevice) return onDevice;
	if (packs?.nativeAvailable()) {
		await packs.ensureMap(map);
		return packs.mapPath(map);
	}
	return `${globalThis.HV_SERVER_CONFIG.assets}/hv_maps/${map}/`;
}
