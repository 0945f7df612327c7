// The practice server as a program of its own, with a small town in which everybody one can deal with stands together. It
// says where it is as soon as it is there. Tests end it in the middle of anything.

import type { Voice, Words } from "../content/words/shapes";
import { joinPractice } from "./join";
import { START } from "./rules/character";
import { openField } from "./world/place";

const voice = (more: Partial<Voice>): Voice => ({ sayings: ["Petang."], ...more });
const words: Words = {
	voices: { Finch: voice({ lists: { cook: "Masak apa?" } }), Sparks: voice({ shop: { hello: "Besi!" } }) },
	wares: { Sparks: ["Red Potion"] },
	quests: [],
	skills: {},
	relief: {},
};
const SIDE = 40;

const { gateway, maps } = await joinPractice(process.argv[2]!, {
	words,
	maps: {
		[START.map]: {
			name: "Padang",
			kind: "town",
			width: SIDE,
			height: SIDE,
			arrival: [20, 20],
			warps: [],
			herds: [],
			people: [
				{ name: "Wren", role: "storage", at: [12, 12] },
				{ name: "Sparks", role: "shop", at: [14, 12] },
				{ name: "Finch", role: "talk", at: [16, 12] },
			],
		},
	},
	ground: () => openField(SIDE, SIDE),
});
console.log(JSON.stringify({ gatewayPort: gateway.port, mapPort: maps.port }));
