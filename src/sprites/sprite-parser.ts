// Everything that is drawn from the game's sprite files starts here: the readers, characters put together from body and
// hair, their action sheets and who still needs them, and their portraits.

import { publishedEquipment } from "../data/appearance";
import { characterData } from "../data/jobs";
import type { BaseTexture, Scene } from "../engine/core";
import { uploadPixels } from "../engine/drawn-again";
import { readBytes } from "../engine/files";
import { toBase64 } from "../shell/base64";
import { clock } from "../shell/clock";
import { parseACT } from "./actions";
import {
	ACTION_BASES,
	ATTACKS,
	actionOfBase,
	characterActionDuration,
	characterFrame,
	type FigureAction,
	showAction,
} from "./figure-actions";
import { packFigure } from "./figure-sheet";
import { bodyStance, FigureTexture } from "./figure-texture";
import { shareOut } from "./frame-share";
import { blitFrame, parseSPR } from "./images";
import { type FigureJob, type Look, loadLook, lookOf, type ParsedCharacter, sexLetter } from "./looks";
import { adler32, crc32, encodeRGBAtoPNG, getCrcTable } from "./png";
import { drawPortrait, PORTRAITS } from "./portraits";
import { castShade } from "./shadows";

/** A hold on a look, so that its sheets stay while another player who wears it is in sight. */
export interface PeerBuild {
	readonly suffix: string;
	readonly gender: unknown;
	readonly hairStyle: number | undefined;
	readonly hairColor: number | undefined;
	readonly job: FigureJob;
	readonly jobId: number;
	/**
	 * Set by the first release, so that a second one for the same hold doesn't lower the count
	 * again.
	 */
	released: boolean;
}

/**
 * What callers may ask for by name. "attack" stands for several actions, and the weapon decides
 * which one is drawn.
 */
const STATES = new Set<string>(["idle", "walk", "attack", "sit", "die", "cast", "hurt", "pickup"]);

type Gender = unknown;

/**
 * Turns a look into sheets and portraits in steps that each keep their result: files are read,
 * parsed into one character per look, then drawn into one sheet per action and look. Wearers are
 * counted by look, and pruning compares those counts with the sheet keys to decide what may go.
 */
export class SpriteParser {
	/** Sheets by action and look. What stands here belongs to this object: nobody else disposes it. */
	readonly cache = new Map<string, FigureTexture>();
	/**
	 * Holds builds started by loadCharacterTexture only; the create methods go straight to draw.
	 */
	readonly characterTexturePending = new Map<string, Promise<FigureTexture>>();
	/**
	 * Keyed by the bare look key, without the underscore that suffixes start with.
	 */
	readonly parsedDataCache = new Map<string, ParsedCharacter>();
	/**
	 * The references are weak, so bytes can be collected once no parsed look holds them.
	 * sharedFile then reads the file again.
	 */
	private readonly files = new Map<string, WeakRef<ArrayBuffer>>();
	private readonly reading = new Map<string, Promise<ArrayBuffer>>();
	readonly loadingPromises = new Map<string, Promise<ParsedCharacter>>();
	/**
	 * Pruning leaves both portrait caches alone, because they hold plain text and no texture.
	 */
	readonly previewCache = new Map<string, string>();
	readonly avatarCache = new Map<string, string>();
	/** How many other players wear each look. */
	readonly peerBuilds = new Map<string, number>();
	/** The player's own look. */
	localBuildSuffix: string | undefined;
	/** What the player's own character shows or has asked for. */
	localActiveTextures: Set<BaseTexture> | undefined;

	readonly parseSPR = parseSPR;
	readonly parseACT = parseACT;
	readonly blitFrame = blitFrame;
	readonly characterFrame = characterFrame;
	readonly characterActionDuration = characterActionDuration;
	readonly encodeRGBAtoPNG = encodeRGBAtoPNG;
	readonly bytesToBase64 = toBase64;
	readonly _crc32 = crc32;
	readonly _adler32 = adler32;
	readonly _getCrcTable = getCrcTable;

	loadFile(url: string): Promise<ArrayBuffer> {
		return readBytes(url);
	}

	/** Looks keep their files. A crowd of many looks wears few bodies, and each is in memory once. */
	private async sharedFile(url: string): Promise<ArrayBuffer> {
		const held = this.files.get(url)?.deref();
		if (held) return held;
		let reading = this.reading.get(url);
		if (!reading) {
			// The entry goes on success and on failure alike, so a failed read can be tried again.
			reading = this.loadFile(url).finally(() => this.reading.delete(url));
			this.reading.set(url, reading);
		}
		const bytes = await reading;
		this.files.set(url, new WeakRef(bytes));
		return bytes;
	}

	/**
	 * Sheet keys are an action name followed by this suffix, and peerBuilds is keyed by it. Both
	 * must be built the same way, or pruning would drop sheets that are still worn.
	 */
	characterSuffix(gender: Gender, hairStyle?: number, hairColor?: number, job?: FigureJob): string {
		return `_${lookOf(gender, hairStyle, hairColor, job).key}`;
	}

	/** Reads a look's files once, however many ask at the same time. */
	loadAndParseCharacter(
		gender: Gender,
		hairStyle?: number,
		hairColor?: number,
		job?: FigureJob,
	): Promise<ParsedCharacter> {
		const look = lookOf(gender, hairStyle, hairColor, job);
		const known = this.parsedDataCache.get(look.key);
		if (known) return Promise.resolve(known);
		let loading = this.loadingPromises.get(look.key);
		if (!loading) {
			// The parsed look is stored before its pending entry goes, so a caller in between
			// finds one or the other and starts no second load. A failure stores nothing, and the
			// next call starts afresh.
			loading = loadLook(look, job, (url) => this.sharedFile(url))
				.then((parsed) => {
					this.parsedDataCache.set(look.key, parsed);
					return parsed;
				})
				.finally(() => this.loadingPromises.delete(look.key));
			this.loadingPromises.set(look.key, loading);
		}
		return loading;
	}

	/** The sheet of what a character does. Whoever asks for one that is being drawn waits for the same. */
	async loadCharacterTexture(
		state: string,
		scene: Scene,
		gender: Gender,
		hairStyle?: number,
		hairColor?: number,
		job?: FigureJob,
		weaponType = 0,
	): Promise<FigureTexture> {
		if (!STATES.has(state)) throw new Error("Unknown character action");
		// The key uses the resolved attack and not the weapon, so two weapons with the same motion
		// share a sheet.
		const name =
			state === "attack" ? actionOfBase(this.weaponActionBase(job, gender, weaponType)) : (state as FigureAction);
		const key = name + this.characterSuffix(gender, hairStyle, hairColor, job);
		const known = this.cache.get(key) ?? this.characterTexturePending.get(key);
		if (known) return known;
		const build = this.draw(name, scene, gender, hairStyle, hairColor, job).finally(() => {
			// The entry is removed only if it is still this build's own.
			if (this.characterTexturePending.get(key) === build) this.characterTexturePending.delete(key);
			// Wearers may have left while the sheet was drawn. This runs before the promise
			// settles, so a caller must first hold the look through acquirePeerBuild or
			// retainCharacterTextures; a sheet that nobody wears or shows is disposed here.
			this.pruneCharacterTextures();
		});
		this.characterTexturePending.set(key, build);
		return build;
	}

	/**
	 * This and the create methods below neither join a pending build nor prune afterwards. They do
	 * reuse a cached sheet, and draw settles the case where two builds finish for one key.
	 */
	createWalkTexture(scene: Scene, gender: Gender, hairStyle?: number, hairColor?: number, job?: FigureJob) {
		return this.draw("walk", scene, gender, hairStyle, hairColor, job);
	}
	createSitTexture(scene: Scene, gender: Gender, hairStyle?: number, hairColor?: number, job?: FigureJob) {
		return this.draw("sit", scene, gender, hairStyle, hairColor, job);
	}
	createDieTexture(scene: Scene, gender: Gender, hairStyle?: number, hairColor?: number, job?: FigureJob) {
		return this.draw("die", scene, gender, hairStyle, hairColor, job);
	}
	/**
	 * Takes the attack as an action base, such as weaponActionBase returns, where
	 * loadCharacterTexture takes a weapon type.
	 */
	createAttackTexture(
		scene: Scene,
		gender: Gender,
		hairStyle?: number,
		hairColor?: number,
		job?: FigureJob,
		actionBase: number = ACTION_BASES.attack,
	) {
		return this.draw(actionOfBase(actionBase), scene, gender, hairStyle, hairColor, job);
	}
	createIdleTexture(scene: Scene, gender: Gender, hairStyle?: number, hairColor?: number, job?: FigureJob) {
		return this.draw("idle", scene, gender, hairStyle, hairColor, job);
	}
	createPickupTexture(scene: Scene, gender: Gender, hairStyle?: number, hairColor?: number, job?: FigureJob) {
		return this.draw("pickup", scene, gender, hairStyle, hairColor, job);
	}
	createHurtTexture(scene: Scene, gender: Gender, hairStyle?: number, hairColor?: number, job?: FigureJob) {
		return this.draw("hurt", scene, gender, hairStyle, hairColor, job);
	}
	createCastTexture(scene: Scene, gender: Gender, hairStyle?: number, hairColor?: number, job?: FigureJob) {
		return this.draw("cast", scene, gender, hairStyle, hairColor, job);
	}

	/**
	 * Checks the cache, loads the look, then packs and uploads the sheet in portions through
	 * shareOut. The cache is checked again at the end, because other calls can run during each
	 * wait.
	 */
	private async draw(
		name: FigureAction,
		scene: Scene,
		gender: Gender,
		hairStyle?: number,
		hairColor?: number,
		job?: FigureJob,
	): Promise<FigureTexture> {
		const look = lookOf(gender, hairStyle, hairColor, job);
		const key = `${name}_${look.key}`;
		// Serves the log messages only: idle, cast, hurt, pickup and the various attacks all count
		// as "attack" here, while the key keeps the real name.
		const kind = name === "walk" || name === "sit" || name === "die" ? name : "attack";
		const title = kind[0]!.toUpperCase() + kind.slice(1);
		const talkative = kind === "walk" || kind === "attack";
		const known = this.cache.get(key);
		if (known) {
			if (talkative) console.log(`[SPRITE_PARSER] Reusing cached ${kind} texture for ${key}`);
			return known;
		}
		if (talkative)
			console.log(`[SPRITE_PARSER] Generating 100% Dynamic HV ${title} Texture for: ${described(look)}...`);
		const began = clock();
		// Reads the present wearers on each call, so the answer can change across a wait.
		const isWorn = (): boolean => this.localBuildSuffix === `_${look.key}` || this.peerBuilds.has(`_${look.key}`);
		// Noted before the first wait. A look that had no wearer from the start is still drawn;
		// only one that has lost its wearers since is given up with an error.
		const wasWorn = isWorn();
		const parsed = await this.loadAndParseCharacter(gender, hairStyle, hairColor, job);
		const stance = bodyStance(characterData.actorScale(job));
		// The same turn is used again if the pixels have to be packed a second time.
		const turn = name === "idle" ? "unseen" : name === "walk" ? "walk" : "later";
		const texture = await shareOut(
			(function* () {
				// It waits for its turn behind others, and may have lost its wearers meanwhile.
				if (wasWorn && !isWorn()) throw new Error("Everyone who wears this look has gone");
				const action = showAction(parsed, name);
				yield;
				const { pixels, width, height, spots } = yield* packFigure(action.frames);
				castShade(scene);
				const again = async () => (await shareOut(packFigure(action.frames), turn)).pixels;
				// The upload gets a way to pack the same frames again, should the pixels be needed
				// later.
				const drawn = yield* uploadPixels(scene, pixels, { width, height, again });
				return new FigureTexture(scene, drawn, spots, action, stance);
			})(),
			turn,
		);
		// Two builders called side by side draw the same sheet; one of them is enough.
		const other = this.cache.get(key);
		if (other) {
			// The sheet that finishes second is disposed, and its caller gets the one already in
			// the cache.
			texture.dispose();
			return other;
		}
		this.cache.set(key, texture);
		const took = Math.round(clock() - began);
		console.log(`[SPRITE_PARSER] ✅ ${title} Texture generated in ${took}ms for ${key}!`);
		return texture;
	}

	/** First action number of the attack that goes with a weapon. */
	weaponActionBase(job: FigureJob, gender: Gender, weaponType: number): number {
		const source = characterData.sourceJobId(job);
		const row = publishedEquipment()?.weaponActions[source];
		// A row may be one list for both sexes or a pair, with the female list first.
		const motions = Array.isArray(row) ? row[sexLetter(gender) === "f" ? 0 : 1] : row;
		// There are two fallbacks: a weapon without an entry uses motion 0, and a motion without a
		// known attack uses "attack".
		return ACTION_BASES[ATTACKS[motions?.[weaponType] ?? 0] ?? "attack"];
	}

	/**
	 * Counts one more wearer. Each hold must be given back through releasePeerBuild, or the count
	 * never reaches zero and the look's sheets stay.
	 */
	acquirePeerBuild(gender: Gender, hairStyle?: number, hairColor?: number, job?: FigureJob): PeerBuild {
		const suffix = this.characterSuffix(gender, hairStyle, hairColor, job);
		this.peerBuilds.set(suffix, (this.peerBuilds.get(suffix) ?? 0) + 1);
		return { suffix, gender, hairStyle, hairColor, job, jobId: characterData.jobId(job), released: false };
	}

	releasePeerBuild(lease: PeerBuild | null | undefined): void {
		// A missing hold or one already given back changes nothing, so callers needn't keep track.
		if (!lease || lease.released) return;
		lease.released = true;
		const left = (this.peerBuilds.get(lease.suffix) ?? 1) - 1;
		// With two wearers the first release leaves 1 and the second removes the entry. A zero
		// must not stay behind, because isWorn and pruning go by the key's presence and not by its
		// count.
		if (left > 0) this.peerBuilds.set(lease.suffix, left);
		else this.peerBuilds.delete(lease.suffix);
		this.pruneCharacterTextures();
	}

	/**
	 * Replaces the player's look and the set of shown textures as a whole. A texture missing from
	 * the new list survives only if its look is still worn by the player or a peer.
	 */
	retainCharacterTextures(
		gender: Gender,
		hairStyle: number | undefined,
		hairColor: number | undefined,
		job: FigureJob,
		active: readonly (BaseTexture | null | undefined)[],
	): void {
		this.localBuildSuffix = this.characterSuffix(gender, hairStyle, hairColor, job);
		this.localActiveTextures = new Set(active.filter((texture) => texture != null));
		this.pruneCharacterTextures();
	}

	/** Lets go of every sheet and look that nobody wears or shows. */
	pruneCharacterTextures(): void {
		const shown = this.localActiveTextures;
		const worn = [...this.peerBuilds.keys()];
		if (this.localBuildSuffix) worn.push(this.localBuildSuffix);
		const dropped: FigureTexture[] = [];
		for (const [key, texture] of this.cache) {
			// A texture on show is kept even when its look is no longer worn, for instance while a
			// change of look is under way. Otherwise the end of the key decides, so one wearer
			// keeps all actions of the look.
			if (shown?.has(texture) || worn.some((suffix) => key.endsWith(suffix))) continue;
			this.cache.delete(key);
			dropped.push(texture);
		}
		if (dropped.length) {
			// A dropped texture is disposed only if no remaining key leads to it.
			const kept = new Set(this.cache.values());
			for (const texture of dropped) if (!kept.has(texture)) texture.dispose();
		}
		// Parsed looks are kept for wearers alone; a texture that is merely shown doesn't hold
		// them. The underscore makes the bare key comparable with the suffixes.
		for (const key of this.parsedDataCache.keys()) if (!worn.includes(`_${key}`)) this.parsedDataCache.delete(key);
	}

	/** The same pixels with a cell of its own, for one more character that wears the look. */
	createCharacterTextureView(atlas: FigureTexture, scene: Scene): FigureTexture {
		const pixels = atlas.getInternalTexture();
		if (!pixels) throw new Error("Character atlas is unavailable");
		// The view takes a reference of its own, so disposing it leaves the atlas its pixels. It
		// isn't put in the cache, so whoever asked for it must dispose it.
		pixels.incrementReferences();
		try {
			return new FigureTexture(scene, pixels, atlas.spots, atlas, atlas.stance);
		} catch (error) {
			// Gives back the reference just taken, as no view exists that could do so later.
			pixels.dispose();
			throw error;
		}
	}

	/** A standing character, 70 by 105 pixels, as an address that an image loads. */
	getCharacterPreviewDataUri(
		gender: Gender,
		hairStyle?: number,
		hairColor?: number,
		direction?: number,
		job?: FigureJob,
	): Promise<string> {
		const look = lookOf(gender, hairStyle, hairColor, job);
		// Wraps any number into 0 to 7: -1 becomes 7, 9 becomes 1 and 2.7 becomes 2. NaN and
		// infinities end as 0.
		const d = ((Math.floor(direction ?? 0) % 8) + 8) % 8 || 0;
		return this.portrait("preview", `preview_${look.key}_d${d}`, d, gender, hairStyle, hairColor, job);
	}

	/** Head and shoulders, 60 by 60 pixels. */
	getCharacterAvatarDataUri(gender: Gender, hairStyle?: number, hairColor?: number, job?: FigureJob): Promise<string> {
		const look = lookOf(gender, hairStyle, hairColor, job);
		return this.portrait("avatar", `avatar_${look.key}`, 0, gender, hairStyle, hairColor, job);
	}

	/**
	 * Calls made side by side share the parsed look but may each draw the picture; the later one
	 * overwrites an equal entry. If drawing throws, nothing is cached and the next call tries
	 * again.
	 */
	private async portrait(
		kind: keyof typeof PORTRAITS,
		key: string,
		direction: number,
		...look: [Gender, number | undefined, number | undefined, FigureJob]
	): Promise<string> {
		const cache = kind === "preview" ? this.previewCache : this.avatarCache;
		const known = cache.get(key);
		if (known) return known;
		const picture = drawPortrait(await this.loadAndParseCharacter(...look), direction, PORTRAITS[kind]);
		cache.set(key, picture);
		return picture;
	}
}

const described = ({ jobKey, g, h, c }: Look): string => `Job=${jobKey}, Gender=${g}, Hair=${h}, Color=${c}`;

/** The one of the whole client: figures share their sheets. */
export const spriteParser = new SpriteParser();
