// The start-up of the whole client, top to bottom. Where modules extend the same method, the one installed last runs
// first, so the order of these lines is behaviour. Nothing here reads a file, sends a message or may throw.

import { actorAssets } from "../data/actor-assets";
import { dressWeddings, equipmentData, familyAppearance, npcCutins } from "../data/appearance";
import { companions } from "../data/companions";
import { fontAdvances } from "../data/font-advances";
import { characterData } from "../data/jobs";
import { mapMusic } from "../data/map-music";
import { weddingSkills } from "../data/wedding-skills";
import { worldNames, worldWarps } from "../data/world";
import { installGuiClipGuard } from "../engine/gui-clip";
import { installGuiImageCache } from "../engine/gui-images";
import { installPixelArt } from "../engine/pixel-art";
import { AudioManager } from "../fx/audio-manager";
import { WarpPortals } from "../fx/warp-portals";
import { installGameplay } from "../game/install";
import { installGameNetwork } from "../net/game-network";
import { installMapProtocol } from "../net/map-protocol";
import { installNpcCutinDecoder } from "../net/npc-cutin";
import { installTcpLink } from "../net/tcp-link";
import { installMonsterBehaviour } from "../offline/behaviour";
import { installDefeat } from "../offline/defeat";
import { installMelee } from "../offline/melee";
import { installLocalMonsters } from "../offline/monsters";
import { installAccountScreens } from "../screens/install";
import { ActorRenderer } from "../sprites/actor-renderer";
import { equipmentSprites } from "../sprites/equipment-layers";
import { otherPlayers } from "../sprites/other-players";
import { SpriteParser } from "../sprites/sprite-parser";
import { installBag } from "../ui/bag";
import { installDerivedValues } from "../ui/derived-values";
import { installFastSlots } from "../ui/fast-slots";
import { installMinimap } from "../ui/minimap";
import { installNumbers } from "../ui/numbers";
import { installPosture } from "../ui/posture";
import { installSpeech } from "../ui/speech";
import { installToasts } from "../ui/toasts";
import { installWindows } from "../ui/windows";
import { installWorldMap } from "../ui/world-map";
import { installDiagnostics } from "./diagnostics";
import { installGatewayHttp } from "./gateway-http";
import { publish } from "./globals";
import { serverConfig } from "./server-config";
import { installStorageBridge } from "./storage";
import { textLayout } from "./text-layout";

/** The world session, its windows, and play without a server; what a map server changes comes on top of them. */
function installWorldSession(): void {
	// The one game object is handed to each installer below, so they all extend the same session.
	const game = installGameplay();
	installToasts(game);
	installNumbers(game);
	installSpeech(game);
	installMinimap(game);
	installWorldMap(game);
	installBag(game);
	installFastSlots(game);
	installWindows(game);
	installDerivedValues(game);
	installPosture(game);
	installLocalMonsters(game);
	installMonsterBehaviour(game);
	installMelee(game);
	installDefeat(game);
}

/**
 * Runs once, before startClient. A throw from one of these calls would leave the rest uninstalled
 * and the client unstarted, as neither this function nor the bundle's top level catches it.
 */
export function installAll(): void {
	installGuiClipGuard();
	installGuiImageCache();
	// The gateway's name is read from _hvGatewayHost at this moment and frozen into the record. A
	// host that sets the name later changes nothing in it. Where the host gave none, the build's
	// name counts, and after that "localhost".
	publish("HV_SERVER_CONFIG", serverConfig());
	installGatewayHttp();
	// Copies the settings the host left in _androidPrefs, so they must be there before this line.
	// It takes over the name localStorage only where the platform has no store of its own, so code
	// that uses that name should run after it.
	installStorageBridge();
	// Its listeners for errors and unhandled rejections hear only what happens from here on, which
	// is why it stands ahead of the bulk of the start-up.
	installDiagnostics();
	publish("HV_CharacterData", characterData);
	publish("HV_EQUIPMENT_DATA", equipmentData);
	publish("HV_FAMILY_APPEARANCE_DATA", familyAppearance);
	// Gets the same equipmentData object that was published two lines above, so the two calls
	// belong together.
	dressWeddings(equipmentData);
	publish("HV_NPC_CUTIN_DATA", npcCutins);
	publish("HV_ACTOR_ASSETS", actorAssets);
	publish("HV_ALL_WARPS", worldWarps);
	publish("HV_MAP_NAMES", worldNames);
	publish("HV_BGM_TABLE", mapMusic);
	publish("HV_AudioManager", new AudioManager());
	publish("HV_WarpPortal", new WarpPortals());
	installPixelArt();
	publish("HVSpriteParser", new SpriteParser());
	publish("HV_EquipmentSprites", equipmentSprites);
	// The companions module yields three tables, each published under a name of its own.
	publish("HV_COMPANION_ASSETS", companions.assets);
	publish("HV_COMPANION_SOUND_ALIASES", companions.soundAliases);
	publish("HV_PET_ACCESSORY_ACTS", companions.petAccessoryActs);
	publish("HVMonsterRenderer", new ActorRenderer());
	publish("HV_FONT_ADVANCES", fontAdvances);
	publish("HV_TextLayout", textLayout);
	publish("HV_PeerRenderer", otherPlayers);
	installMapProtocol();
	installNpcCutinDecoder();
	installTcpLink();
	installGameNetwork();
	installAccountScreens();
	// Comes after the network and the account screens, so what the session's installers extend may
	// already have been extended by those.
	installWorldSession();
	// Published after the world session is installed, so an installer there can't count on this
	// name while it runs. By the time startClient is called it is in place.
	publish("HV_FAMILY_DATA", weddingSkills);
}
