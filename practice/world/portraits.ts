// The Beta Helper's album: the large pictures that speakers show, in each of the places where a client has them.

import { npcCutins } from "../../src/data/appearance";
import type { Feature } from "./features";
import { choose, type Meeting, speak, type Talk } from "./talk";

const PLACES = ["Kiri", "Tengah", "Kanan", "Boleh diseret pada bar", "Boleh diseret pada gambar"];

function* showAlbum(meeting: Meeting): Talk {
	const names = Object.keys(npcCutins.portraits);
	yield* speak(meeting, "Album saya. Yang mana satu?");
	const name = names[yield* choose(...names.map((_, at) => `Potret ${at + 1}`), "Simpan album")];
	if (!name) {
		meeting.player.tell("cutin", { name: "", position: 255 });
		return;
	}
	yield* speak(meeting, "Gantung di mana?");
	const position = yield* choose(...PLACES);
	meeting.player.tell("cutin", { name, position });
	yield* speak(meeting, "Cantik. Kalau sudah puas, datang semula dan saya simpan.");
}

export const portraits: Feature = {
	serves: (meeting) =>
		meeting.person.about.name === "Beta Helper" ? [["Album potret", () => showAlbum(meeting)]] : [],
};
