// The map server's protocol as other modules reach it.

import { craftedItem } from "../data/crafted-items";
import { fromBase64, toBase64 } from "../shell/base64";
import { publish } from "../shell/globals";
import { packet } from "./client-packet";
import { guildEmblem } from "./emblem";
import { forgeMaterials } from "./features/skill-menus";
import { MapSession } from "./map-session";
import { companionName, friendName } from "./player-words";
import { bytesField, field, number, text, u16, u32, utf8 } from "./wire";

/** Features add their own checks of names here, for the windows that ask before they send. */
const HV_MapProtocol = {
	MapSession,
	packet,
	forgeMaterials,
	craftedItem,
	friendName,
	companionName,
	toBase64,
	fromBase64,
	wire: { u16, u32, field, bytesField, text, utf8, number },
};
export type MapProtocol = typeof HV_MapProtocol;

export function installMapProtocol(): void {
	publish("HV_MapProtocol", HV_MapProtocol);
	publish("HV_GuildEmblem", guildEmblem);
}
