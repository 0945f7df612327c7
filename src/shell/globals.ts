// Every name under which the host, or a module that looks up late, reaches another module: typed once, here.
// A collaborator may be absent; whoever looks it up skips it then.

import type { actorAssets } from "../data/actor-assets";
import type { EquipmentData, FamilyAppearance, npcCutins } from "../data/appearance";
import type { EffectRecipes } from "../data/effect-recipes";
import type { ItemDatabase, ItemIcons, ItemRows } from "../data/items";
import type { CharacterData } from "../data/jobs";
import type { MAIL_RULES } from "../data/mail-rules";
import type { CollisionPatches } from "../data/map-art";
import type { SkillData } from "../data/skill-timing";
import type { StatusMetadata } from "../data/status-effects";
import type { Warp } from "../data/warps";
import type { WeddingSkill } from "../data/wedding-skills";
import type { FreeCamera, Scene } from "../engine/core";
import type { AudioManager } from "../fx/audio-manager";
import type { skillEffects } from "../fx/skill-effects";
import type { WarpPortals } from "../fx/warp-portals";
import type { Gameplay } from "../game/gameplay";
import type { textLayout } from "../kit/text-layout";
import type { HVBinaryReader as BinaryReader } from "../maps/binary-reader";
import type { mapParsers } from "../maps/install";
import type { MapLoader } from "../maps/map";
import type { guildEmblem } from "../net/emblem";
import type { GameNetwork } from "../net/game-network";
import type { MapProtocol } from "../net/map-protocol";
import type { TcpLink } from "../net/tcp-link";
import type { TownWorld } from "../offline/town/town";
import type { CharacterScreens } from "../screens/characters";
import type { LoginScreen } from "../screens/login";
import type { ActorRenderer } from "../sprites/actor-renderer";
import type { EquipmentSprites } from "../sprites/equipment-layers";
import type { EquipmentPose } from "../sprites/equipment-pose";
import type { OtherPlayers } from "../sprites/other-players";
import type { SpriteParser } from "../sprites/sprite-parser";
import type { ContentPack } from "./content-pack";
import type { ContentPacks } from "./content-packs";
import type { Diagnostics } from "./diagnostics";
import type { gatewayHttp } from "./gateway-http";
import type { ServerConfig } from "./server-config";
import type { KeyValueStore } from "./storage";

/** What the phone host and the desktop host put in place before the bundle runs. Absent means not offered. */
declare global {
	var NativeAudio: NativeAudio | undefined;
	var _hvHttpAvailable: boolean | undefined;
	var _hvTcpAvailable: boolean | undefined;
	var _androidPrefs: Record<string, string> | undefined;
	var _hvContentRoot: string | undefined;
	var _hvInstalledMaps: string[] | undefined;
	var _hvInstalledAudio: string[] | undefined;
	var _hvInstalledPacks: Record<string, string> | undefined;
	var _hvAssetRoots: Record<string, string> | undefined;
	/** A gateway other than the one the bundle was built for. */
	var _hvGatewayHost: string | undefined;
	var _native: { Engine?: unknown; Canvas?: NativeCanvas } | undefined;
	var _nativeKeyboard:
		| {
				requestTextInput(prompt: string, callback: (text?: string | null) => void): void;
				/** Takes the question back, as if the player had given up; older hosts leave it open. */
				cancelTextInput?(): void;
		  }
		| undefined;
	/** A host may bring it: its own names of classes, and how far one goes and what its skills ask for, if no gateway says so. */
	var HV_BETA_JOBS:
		| Readonly<
				Record<number, { name?: string; label?: string; skillAllocation?: unknown; maxJobLevel?: number } | undefined>
		  >
		| undefined;

	interface NativeAudio {
		/** The message channel: always called with -1 and -1. */
		speak(message: string, rate: number, pitch: number): void;
		loadSound(name: string, bytes: ArrayBuffer): void | Promise<void>;
		play(name: string, volume?: number, loop?: boolean): void;
		stop(name: string): void;
		unloadSound(name: string): void;
	}
	interface NativeCanvas {
		loadTTFAsync?(name: string, bytes: ArrayBuffer): Promise<void>;
		loadTTF?(name: string, bytes: ArrayBuffer): void;
	}
}

/** What the client's own modules publish, in the order of installation. */
declare global {
	var HV_SERVER_CONFIG: ServerConfig;
	var HV_HTTP: typeof gatewayHttp | undefined;
	var HV_Storage: KeyValueStore | undefined;
	var HV_Diagnostics: Diagnostics | undefined;
	/** Advance widths of the interface face, by code point, in thousandths of an em. */
	var HV_FONT_ADVANCES: Readonly<Record<number, number>> | undefined;
	var HV_TextLayout: typeof textLayout | undefined;
	var HV_CONTENT_MANIFEST:
		| { starterMaps: readonly string[]; starterAudio: readonly string[]; packs?: readonly ContentPack[] }
		| undefined;
	/** The packs without which there is no game, in the order in which they are fetched. */
	var HV_STARTER_MANIFEST: readonly ContentPack[] | undefined;
	var HV_MapProtocol: MapProtocol | undefined;
	var HV_GuildEmblem: typeof guildEmblem | undefined;
	var HV_TCP: TcpLink | undefined;
	var HV_GameNetwork: GameNetwork | undefined;
	var HV_ContentPacks: ContentPacks | undefined;
	/** Map name to its warps. */
	var HV_ALL_WARPS: Readonly<Record<string, readonly Warp[]>> | undefined;
	/** What the player reads for a map's name. */
	var HV_MAP_NAMES: Readonly<Record<string, string>> | undefined;
	var HV_WarpPortal: WarpPortals | undefined;
	var HV_ItemDB: Pick<ItemDatabase, "get" | "getByName"> | undefined;
	/** Icon file by item; it wins over the item's own. */
	var HV_ITEM_ICONS: ItemIcons | undefined;
	/** What pets and homunculi need: rows that win over the items' own. */
	var HV_COMPANION_ITEMS: ItemRows | undefined;
	/** The quests' words by the server's number, as they were first written and in English. */
	var HV_QUEST_DATA: Readonly<Record<string, object>> | undefined;
	var HV_QUEST_ENGLISH_DATA: { language: string; quests: Readonly<Record<string, object>> } | undefined;
	/** The pictures over whoever has a quest, and on the small map. */
	var HV_QUEST_MARKER_DATA: { icons: object; minimap: object } | undefined;
	/** By the server's number of the feeling. */
	var HV_EMOTE_DATA: Readonly<Record<string, object>> | undefined;
	var HV_MAIL_RULES: typeof MAIL_RULES | undefined;
	var HV_MAIL_MESSAGES: Readonly<Record<string, string>> | undefined;
	var HV_SKILL_DATA: SkillData | undefined;
	/** Names of the skill icon files that ship with the client. */
	var HV_SKILL_ICONS: ReadonlySet<string> | undefined;
	/** By the map server's number of the status. */
	var HV_STATUS_METADATA: Readonly<Record<string, StatusMetadata>> | undefined;
	/** Shipped names of models and textures by the names that map files store. */
	var HV_NAME_MAP: ReadonlyMap<string, string> | undefined;
	var HV_AVAILABLE_MODELS: ReadonlySet<string> | undefined;
	var HV_AVAILABLE_TEXTURES: ReadonlySet<string> | undefined;
	/** The map whose files show a server's map of another name. */
	var HV_MAP_ASSET_ALIASES: Readonly<Record<string, string>> | undefined;
	var HV_MAP_COLLISION_DATA: CollisionPatches | undefined;
	var HVBinaryReader: typeof BinaryReader;
	var HVGNDParser: (typeof mapParsers)["ground"];
	var HVGATParser: (typeof mapParsers)["collision"];
	var HVRSWParser: (typeof mapParsers)["world"];
	var HVRSMParser: (typeof mapParsers)["model"];
	var HVMapLoader: MapLoader;
	var HV_SkillEffects: typeof skillEffects | undefined;
	var HV_EFFECT_RECIPES: EffectRecipes | undefined;
	var HV_CharacterData: CharacterData;
	var HV_EQUIPMENT_DATA: EquipmentData | undefined;
	var HV_FAMILY_APPEARANCE_DATA: FamilyAppearance | undefined;
	var HV_NPC_CUTIN_DATA: typeof npcCutins | undefined;
	/** The wedding-ring skills by the server's skill id. */
	var HV_FAMILY_DATA: Record<string, WeddingSkill> | undefined;
	/** Puts those that the server grants into a catalog of skills. */
	var HV_FamilySkills: { catalog: typeof import("../online/skills/ring-skills").withRingSkills } | undefined;
	/** Sprite of each server unit that is no player, by its class. */
	var HV_ACTOR_ASSETS: typeof actorAssets | undefined;
	var HVSpriteParser: SpriteParser;
	var HV_EquipmentPose: EquipmentPose | undefined;
	var HV_EquipmentSprites: EquipmentSprites | undefined;
	var HV_COMPANION_ASSETS: Record<string, string> | undefined;
	var HV_COMPANION_SOUND_ALIASES: Record<string, string> | undefined;
	var HV_PET_ACCESSORY_ACTS: Record<string, string> | undefined;
	var HVMonsterRenderer: ActorRenderer;
	var HV_PeerRenderer: OtherPlayers;
	/** Map name to the music file that plays there. */
	var HV_BGM_TABLE: Readonly<Record<string, string>> | undefined;
	var HV_AudioManager: AudioManager | undefined;
	var HV_LoginUI: LoginScreen | undefined;
	var HVLoginUI: LoginScreen | undefined;
	var HVLoginUI2TestNoDB: LoginScreen | undefined;
	var HV_CharSelectUI: CharacterScreens | undefined;
	var HVCharSelectUI: CharacterScreens | undefined;
	var CharSelect2TestNoDB: CharacterScreens | undefined;
	/** What the client remembers of a character between runs. */
	var HV_GameplayState: typeof import("../game/character-cache").HV_GameplayState | undefined;
	/** EXP from each level to the next. */
	var HV_BASE_EXP_TABLE: readonly number[] | undefined;
	var HV_JOB_EXP_TABLE: readonly number[] | undefined;
	var GameplayTest: Gameplay;
	/** The town that stands in where there is no world session. */
	var DovezaveWorld: TownWorld | undefined;
	var hvScene: Scene;
	var hvCamera: FreeCamera;
}

type Published = typeof globalThis;

export function publish<K extends keyof Published & string>(name: K, value: NonNullable<Published[K]>): void {
	(globalThis as Record<string, unknown>)[name] = value;
}
