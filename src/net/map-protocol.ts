// The map server's protocol as other modules and later features reach it.

import { publish } from "../shell/globals";
import { fromBase64, toBase64 } from "./base64";
import { packet } from "./client-packet";
import { battlePackets } from "./decode/battle";
import { itemPackets } from "./decode/items";
import { talkPackets } from "./decode/talk";
import { unitPackets } from "./decode/units";
import { encodeCoreCommand, encodeItemSkill, refuseDuringCooldown } from "./encode/core";
import { forgeMaterials } from "./encode/skill-menus";
import { MapSession } from "./map-session";
import { bytesField, craftedItem, field, number, text, u16, u32, utf8 } from "./wire";

/** Features add their own checks of names here, for the windows that ask before they send. */
export interface MapProtocol {
	MapSession: typeof MapSession;
	packet: typeof packet;
	forgeMaterials: typeof forgeMaterials;
	craftedItem: typeof craftedItem;
	toBase64: typeof toBase64;
	fromBase64: typeof fromBase64;
	wire: {
		u16: typeof u16;
		u32: typeof u32;
		field: typeof field;
		bytesField: typeof bytesField;
		text: typeof text;
		utf8: typeof utf8;
		number: typeof number;
	};
}

export function installMapProtocol(): void {
	MapSession.decoders.set("units", unitPackets);
	MapSession.decoders.set("battle", battlePackets);
	MapSession.decoders.set("items", itemPackets);
	MapSession.decoders.set("talk", talkPackets);
	MapSession.encoders.set("itemSkill", encodeItemSkill);
	MapSession.encoders.set("cooldown", refuseDuringCooldown);
	MapSession.encoders.set("core", encodeCoreCommand);
	publish("HV_MapProtocol", {
		MapSession,
		packet,
		forgeMaterials,
		craftedItem,
		toBase64,
		fromBase64,
		wire: { u16, u32, field, bytesField, text, utf8, number },
	});
}
