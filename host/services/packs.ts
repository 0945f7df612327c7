// Installs content packs: fetches an archive, going on where an earlier try ended, checks it, and unpacks it into a
// folder of its own. A pack is there as a whole or not at all.

import { createHash } from "node:crypto";
import { createReadStream, createWriteStream, mkdirSync, readdirSync, renameSync, rmSync } from "node:fs";
import { mkdir, open, stat, statfs } from "node:fs/promises";
import type { IncomingMessage } from "node:http";
import { dirname, join } from "node:path";
import { pipeline } from "node:stream/promises";
import { Unzip, UnzipInflate } from "fflate";
import type { ContentPack, PackNativeReply } from "../../src/shell/content-pack";
import { inside } from "../files";
import { askGateway, type Gateway } from "../gateway";
import { isFull, readKept, writeKept } from "../kept-file";
import { lockedAsync } from "../lock.mjs";
import type { Answer, Service } from "../service";

/** What the page finds in place about content when it starts. */
interface InstalledContent {
	_hvContentRoot: string;
	_hvInstalledMaps: string[];
	_hvInstalledAudio: string[];
	_hvInstalledPacks: Record<string, string>;
	_hvAssetRoots: Record<string, string>;
}

/** What an installed pack holds; it lies in the pack's folder and was written last. */
type Receipt = Pick<Wanted, "id" | "sha256" | "maps" | "audio" | "prefixes">;

type News = (news: Omit<PackNativeReply, "id">) => void;
type Wanted = Required<Pick<ContentPack, "id" | "bytes" | "sha256" | "maps" | "audio" | "prefixes">> & {
	url: string;
	/** Not every pack announces it. */
	unpackedBytes: number | undefined;
};

interface PackStore {
	installed(): InstalledContent;
	/** Where an installed file lies, by its address under the content root. */
	find(path: string): string | undefined;
	service(answer: Answer): Service;
	close(): void;
}

const ROOT = "app:///content/";
const RECEIPT = "receipt.json";
const SILENCE = 20_000;
/** Maps shrink to a fifth. What grows so much more was never one. */
const MOST_GROWTH = 100;
/** So much room stays free, for the player's settings and characters. */
const SPARE_ROOM = 32 << 20;
/** So much of an archive is unpacked at once, in memory. */
const PIECE = 64 << 10;

const ID = /^[a-z0-9][a-z0-9_-]{0,63}$/i;
const DIGEST = /^[0-9a-f]{64}$/;
const MAP = /^[a-z0-9_]{1,32}$/;
const AUDIO = /^[a-z0-9_-]{1,64}\.(mp3|wav)$/i;
const PREFIX = /^assets\/([a-z0-9_-]+\/)+$/i;

const FULL = "Ruang storan penuh. Kosongkan sedikit ruang.";
const BROKEN_LINE = "Sambungan terputus. Muat turun akan disambung.";
const DAMAGED = "Fail pek rosak dan perlu dimuat turun semula.";
const REFUSED = "Pek ini tidak sah dan tidak dipasang.";

/** What the player reads. */
class Trouble extends Error {}

/** What has come of the archive is good, and the next try goes on from there. */
class Interrupted extends Trouble {}

function wordsFor(error: unknown): string {
	if (error instanceof Trouble) return error.message;
	if (isFull(error)) return FULL;
	console.error("A content pack can't be installed:", error);
	return "Pek ini tidak dapat dipasang.";
}

/** Ids, maps and music become names of files, so a pack that names anything else is refused whole. */
function checked(given: unknown): Wanted {
	const pack = (given ?? {}) as Partial<Record<keyof Wanted, unknown>>;
	const fits = (value: unknown, form: RegExp): value is string => typeof value === "string" && form.test(value);
	const list = (value: unknown, form: RegExp): string[] => {
		if (value === undefined) return [];
		if (!Array.isArray(value) || !value.every((name) => fits(name, form))) throw new Trouble(REFUSED);
		return value;
	};
	const isSize = (value: unknown): value is number => Number.isSafeInteger(value) && Number(value) > 0;
	const { id, bytes, sha256, url, unpackedBytes } = pack;
	if (!fits(id, ID) || !fits(sha256, DIGEST) || !isSize(bytes)) throw new Trouble(REFUSED);
	return {
		id,
		sha256,
		bytes,
		unpackedBytes: isSize(unpackedBytes) ? unpackedBytes : undefined,
		url: String(url),
		maps: list(pack.maps, MAP),
		audio: list(pack.audio, AUDIO),
		prefixes: list(pack.prefixes, PREFIX),
	};
}

/** Tells of whole percents only, and of none twice. */
function percentTeller(phase: string, whole: number, tell: News): (part: number) => void {
	let last = -1;
	return (part) => {
		const percent = Math.min(100, Math.floor((part / whole) * 100));
		if (percent === last) return;
		last = percent;
		tell({ phase, percent });
	};
}

const sizeOf = async (path: string): Promise<number> => (await stat(path).catch(() => undefined))?.size ?? 0;

/** A disk that is filled to its last byte keeps neither settings nor characters. */
async function lookForRoom({ bytes, unpackedBytes = bytes }: Wanted, folder: string, have: number): Promise<void> {
	const { bavail, bsize } = await statfs(folder);
	if (bytes - have + unpackedBytes + SPARE_ROOM > bavail * bsize) throw new Trouble(FULL);
}

async function download(gateway: Gateway, pack: Wanted, file: string, tell: News, ends: AbortSignal): Promise<void> {
	let have = await sizeOf(file);
	if (have > pack.bytes) {
		rmSync(file);
		have = 0;
	}
	await lookForRoom(pack, dirname(file), have);
	const progress = percentTeller("download", pack.bytes, tell);
	progress(have);
	if (have === pack.bytes) return;
	const headers = have ? { range: `bytes=${have}-` } : {};
	const request = askGateway(gateway, pack.url, { method: "GET", headers, timeout: SILENCE, signal: ends });
	if (!request) throw new Trouble(REFUSED);
	const reply = await new Promise<IncomingMessage>((done, failed) => {
		request.on("response", done).on("error", failed);
		request.on("timeout", () => request.destroy(new Error("silent"))).end();
	}).catch(() => {
		throw new Interrupted(BROKEN_LINE);
	});
	const goesOn = reply.statusCode === 206 && reply.headers["content-range"]?.startsWith(`bytes ${have}-`);
	if (!goesOn) have = 0;
	if (!goesOn && reply.statusCode !== 200) {
		request.destroy();
		throw new Interrupted(`Pek ini tidak dapat dimuat turun (${reply.statusCode}).`);
	}
	reply.on("data", (part: Buffer) => {
		have += part.length;
		if (have > pack.bytes) request.destroy();
		else progress(have);
	});
	try {
		await pipeline(reply, createWriteStream(file, { flags: goesOn ? "a" : "w" }));
	} catch (error) {
		if (isFull(error)) throw error;
		if (have <= pack.bytes) throw new Interrupted(BROKEN_LINE);
	}
	if (have < pack.bytes) throw new Interrupted(BROKEN_LINE);
	if (have > pack.bytes) throw new Trouble(DAMAGED);
}

async function verify(pack: Wanted, file: string, tell: News): Promise<void> {
	const progress = percentTeller("verify", pack.bytes, tell);
	const hash = createHash("sha256");
	let read = 0;
	for await (const part of createReadStream(file)) {
		hash.update(part);
		read += part.length;
		progress(read);
	}
	if (hash.digest("hex") !== pack.sha256) throw new Trouble(DAMAGED);
}

/** Only what the pack announced, and nothing that would lie elsewhere. */
function placeOf(pack: Wanted, folder: string, name: string): string {
	const isAnnounced =
		pack.prefixes.some((prefix) => name.startsWith(prefix)) ||
		pack.maps.some((map) => name.startsWith(`maps/${map}/`)) ||
		pack.audio.some((file) => name === `audio/${file}`);
	const parts = name.split("/");
	const isPlain = !/[\\:\0]/.test(name) && parts.every((part) => part && part !== "." && part !== "..");
	if (!isAnnounced || !isPlain) throw new Trouble(REFUSED);
	return join(folder, ...parts);
}

async function unpack(pack: Wanted, file: string, folder: string, tell: News): Promise<void> {
	const progress = percentTeller("install", pack.bytes, tell);
	/** Pieces wait here for the disk; the reader below lets only a few come together. */
	const waiting: { path: string; piece: Uint8Array; isFirst: boolean }[] = [];
	const { unpackedBytes = pack.bytes * MOST_GROWTH } = pack;
	let unpacked = 0;
	let trouble: unknown;
	const unzip = new Unzip((entry) => {
		if (entry.name.endsWith("/")) return;
		const path = placeOf(pack, folder, entry.name);
		let isFirst = true;
		entry.ondata = (error, piece) => {
			trouble ??= error;
			unpacked += piece?.length ?? 0;
			if (unpacked > unpackedBytes) throw new Trouble(REFUSED);
			waiting.push({ path, piece, isFirst });
			isFirst = false;
		};
		entry.start();
	});
	unzip.register(UnzipInflate);
	let written: Awaited<ReturnType<typeof open>> | undefined;
	let read = 0;
	try {
		for await (const part of createReadStream(file, { highWaterMark: PIECE })) {
			read += part.length;
			unzip.push(part, read === pack.bytes);
			if (trouble) throw new Trouble(DAMAGED);
			for (const { path, piece, isFirst } of waiting.splice(0)) {
				if (isFirst) {
					await written?.close();
					written = undefined;
					await mkdir(dirname(path), { recursive: true });
					written = await open(path, "wx");
				}
				await written!.writeFile(piece);
			}
			progress(read);
		}
	} finally {
		await written?.close();
	}
}

const rootOf = (id: string, prefix: string): string => `${ROOT}packs/${id}/${prefix}`;

const rootsOf = ({ id, prefixes }: Receipt): Record<string, string> =>
	Object.fromEntries(prefixes.map((prefix) => [prefix, rootOf(id, prefix)]));

/** `folder` keeps what is installed from run to run; several hosts may share it. */
export function packStore(folder: string, gateway: Gateway): PackStore {
	const packs = join(folder, "installed");
	const downloads = join(folder, "downloads");
	const ends = new AbortController();
	/** Everyone who waits for a pack that is being installed. */
	const running = new Map<string, Set<News>>();
	let receipts: Receipt[] = [];

	const receiptOf = (id: string): Receipt | undefined => readKept<Receipt>(join(packs, id, RECEIPT));
	function readReceipts(): void {
		mkdirSync(packs, { recursive: true });
		receipts = readdirSync(packs).flatMap((id) => receiptOf(id) ?? []);
	}
	readReceipts();

	async function bring(pack: Wanted, tell: News): Promise<void> {
		const { id, sha256, maps, audio, prefixes } = pack;
		const name = `${id}.${sha256}.zip`;
		const archive = join(downloads, name);
		const fresh = join(folder, "unpacking", id);
		await mkdir(downloads, { recursive: true });
		for (const other of readdirSync(downloads))
			if (other.startsWith(`${id}.`) && other !== name) rmSync(join(downloads, other));
		rmSync(fresh, { recursive: true, force: true });
		let goesOn = false;
		try {
			await download(gateway, pack, archive, tell, ends.signal);
			await verify(pack, archive, tell);
			await unpack(pack, archive, fresh, tell);
			const receipt: Receipt = { id, sha256, maps, audio, prefixes };
			writeKept(join(fresh, RECEIPT), receipt);
			rmSync(join(packs, id), { recursive: true, force: true });
			renameSync(fresh, join(packs, id));
		} catch (error) {
			goesOn = error instanceof Interrupted;
			throw error;
		} finally {
			// Whatever failed, a pack that isn't there takes no room.
			rmSync(fresh, { recursive: true, force: true });
			if (!goesOn) rmSync(archive, { force: true });
		}
	}

	async function install(given: unknown, tell: News): Promise<void> {
		try {
			const pack = checked(given);
			const key = `${pack.id} ${pack.sha256}`;
			const waiting = running.get(key);
			if (waiting) {
				waiting.add(tell);
				return;
			}
			const all = new Set([tell]);
			const tellAll: News = (news) => {
				for (const one of all) one(news);
			};
			running.set(key, all);
			let end: Parameters<News>[0];
			try {
				await lockedAsync(join(folder, pack.id), async () => {
					// Another host may have brought it meanwhile.
					if (receiptOf(pack.id)?.sha256 !== pack.sha256) await bring(pack, tellAll);
				});
				readReceipts();
				end = { phase: "done", percent: 100, maps: pack.maps, audio: pack.audio, assetRoots: rootsOf(pack) };
			} catch (error) {
				end = { phase: "error", message: wordsFor(error) };
			}
			running.delete(key);
			tellAll(end);
		} catch (error) {
			tell({ phase: "error", message: wordsFor(error) });
		}
	}

	return {
		installed() {
			readReceipts();
			return {
				_hvContentRoot: ROOT,
				_hvInstalledMaps: receipts.flatMap(({ maps }) => maps),
				_hvInstalledAudio: receipts.flatMap(({ audio }) => audio),
				_hvInstalledPacks: Object.fromEntries(receipts.map(({ id, sha256 }) => [id, sha256])),
				_hvAssetRoots: Object.assign({}, ...receipts.map(rootsOf)),
			};
		},
		find(path) {
			const [, kind, name = "", rest = ""] = /^(maps|audio|packs)\/([^/]+)(?:\/(.+))?$/.exec(path) ?? [];
			if (kind === "packs") return receipts.some(({ id }) => id === name) ? inside(join(packs, name), rest) : undefined;
			const holder = receipts.find(({ maps, audio }) => (kind === "maps" ? maps : audio).includes(name));
			return holder && inside(join(packs, holder.id), path);
		},
		service: (answer) => ({
			kind: "__PACK__:",
			take(text) {
				const given = JSON.parse(text) as { id?: unknown } | null;
				void install(given, (news) => answer("HV_ContentPacks", { id: given?.id, ...news }));
			},
		}),
		close: () => ends.abort(),
	};
}
