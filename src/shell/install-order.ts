// The start-up of the whole client, top to bottom. Where modules extend the same method, the one installed last runs
// first, so the order of these lines is behaviour. Nothing here reads a file, sends a message or may throw.

import { actorAssets } from "../data/actor-assets";
import { dressWeddings, equipmentData, familyAppearance, npcCutins } from "../data/appearance";
import { companions } from "../data/companions";
import { fontAdvances } from "../data/font-advances";
import { characterData } from "../data/jobs";
import { weddingSkills } from "../data/wedding-skills";
import { installGuiClipGuard } from "../engine/gui-clip";
import { installGuiImageCache } from "../engine/gui-images";
import { installPixelArt } from "../engine/pixel-art";
import { installGameNetwork } from "../net/game-network";
import { installMapProtocol } from "../net/map-protocol";
import { installNpcCutinDecoder } from "../net/npc-cutin";
import { installTcpLink } from "../net/tcp-link";
import { ActorRenderer } from "../sprites/actor-renderer";
import { equipmentSprites } from "../sprites/equipment-layers";
import { otherPlayers } from "../sprites/other-players";
import { SpriteParser } from "../sprites/sprite-parser";
import { installDiagnostics } from "./diagnostics";
import { installGatewayHttp } from "./gateway-http";
import { publish } from "./globals";
import { serverConfig } from "./server-config";
import { installStorageBridge } from "./storage";
import { textLayout } from "./text-layout";

export function installAll(): void {
	installGuiClipGuard();
	installGuiImageCache();
	publish("HV_SERVER_CONFIG", serverConfig());
	installGatewayHttp();
	installStorageBridge();
	installDiagnostics();
	publish("HV_CharacterData", characterData);
	publish("HV_EQUIPMENT_DATA", equipmentData);
	publish("HV_FAMILY_APPEARANCE_DATA", familyAppearance);
	dressWeddings(equipmentData);
	publish("HV_NPC_CUTIN_DATA", npcCutins);
	publish("HV_ACTOR_ASSETS", actorAssets);
	installPixelArt();
	publish("HVSpriteParser", new SpriteParser());
	publish("HV_EquipmentSprites", equipmentSprites);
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
	publish("HV_FAMILY_DATA", weddingSkills);
}
