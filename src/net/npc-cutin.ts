// An NPC's large picture over the dialog. Its packet is described with the pictures, not in the packet tables.

import { npcCutins } from "../data/appearance";
import { MapSession } from "./map-session";
import { textBetween } from "./wire";

const { id, nameOffset, nameBytes, typeOffset } = npcCutins.wire;

export function installNpcCutinDecoder(): void {
	MapSession.decoders.set("cutin", {
		[id]: (_session, b) => {
			const name = textBetween(b, nameOffset, nameOffset + nameBytes)
				.toLowerCase()
				.replace(/\.bmp$/, "");
			// No other name can be a picture; an empty one still closes the picture that is shown.
			return { type: "npcCutin", name: /^[a-z0-9_]{1,59}$/.test(name) ? name : "", position: b[typeOffset]! };
		},
	});
}
