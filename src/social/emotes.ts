// Feelings, shown over somebody's head to everybody nearby: sent as an action or by a word in the chat.

import made from "../data/made/emotes";
import type { Gameplay } from "../game/gameplay";
import { send } from "../net/network";
import { FELL } from "../net/unit-kinds";
import { clock } from "../shell/clock";
import { entryOf } from "../shell/entry-of";
import { extend } from "../shell/extend";

declare module "../game/gameplay" {
	interface Gameplay {
		sendServerEmote(emotion: number): void;
	}
}

const sheets: Readonly<Record<string, { file: string; cell: number; columns: number; frames: number; delay: number }>> =
	made;

/** The server's number of each, what it is called, and what one types for it. */
export const EMOTES: readonly (readonly [emotion: number, name: string, word: `/${string}`])[] = [
	[0, "Surprise", "/!"],
	[1, "Question", "/?"],
	[2, "Delight", "/ho"],
	[3, "Heart", "/lv"],
	[4, "Sweat", "/swt"],
	[5, "Aha", "/ic"],
	[6, "Frustrated", "/an"],
	[7, "Angry", "/ag"],
	[8, "Money", "/$"],
	[9, "Thinking", "/..."],
	[10, "Scissors", "/gawi"],
	[11, "Rock", "/bawi"],
	[12, "Paper", "/bo"],
	[14, "Big Heart", "/lv2"],
	[15, "Thanks", "/thx"],
	[16, "Laugh", "/gg"],
	[17, "Sorry", "/sry"],
	[18, "Smile", "/heh"],
	[19, "Sweating", "/swt2"],
	[20, "Scratch", "/hmm"],
	[21, "Best", "/no1"],
	[22, "Confused", "/??"],
	[23, "Shock", "/omg"],
	[24, "Yes", "/o"],
	[25, "No", "/x"],
	[26, "Help", "/hlp"],
	[27, "Go", "/go"],
	[28, "Cry", "/sob"],
	[29, "Giggle", "/hehe"],
	[30, "Kiss", "/kis"],
	[31, "Kisses", "/kis2"],
	[32, "Hng", "/pif"],
	[33, "OK", "/ok"],
	[58, "Dice", "/dice"],
];
/** Actions that everybody has without a server, too, where they only say something. */
const OLDER = new Map([
	["emote_heart", 3],
	["emote_sweat", 4],
	["emote_angry", 7],
	["emote_dice", 58],
]);

const PAUSE = 1500;
const KIND = "emote";
const PICTURE = { side: 256, up: 155 };
const [SHORTEST, LONGEST] = [1200, 4500];

export function installEmotes(game: Gameplay): void {
	let last = Number.NEGATIVE_INFINITY;

	game.sendServerEmote = (emotion) => {
		if (!game.serverOnline) return;
		const now = clock();
		if (now - last < PAUSE) game.tell("Tunggu sekejap sebelum emote berikutnya.");
		else if (send({ type: "emote", emotion })) last = now;
	};

	function show(id: number, emotion: number): void {
		const entry = entryOf(sheets, emotion);
		if (!entry || game.isGameplayLoading) return;
		const { file, ...sheet } = entry;
		game.hangSign(id, KIND, {
			picture: { address: `app:///assets/hv/emotes/${file}`, side: PICTURE.side, sheet, once: true },
			// Other players have it right above their heads, and all others a little higher.
			at: game.serverEffectActor(id)?.peerNameAnchor ? "feet" : undefined,
			up: PICTURE.up,
			lasts: Math.min(LONGEST, Math.max(SHORTEST, sheet.frames * sheet.delay)),
		});
	}

	extend(game, "executeAction", (next) => (id) => {
		const emotion = game.serverOnline ? OLDER.get(id) : undefined;
		if (emotion === undefined) next(id);
		else game.sendServerEmote(emotion);
	});

	game.addFeature({
		actions: EMOTES.map(([emotion, name]) => ({
			id: `emote_${emotion}`,
			name: `Emote: ${name}`,
			category: "Emote",
			icon: `app:///assets/hv/emotes/icon_${emotion}.png`,
			desc: "Emote HV asal. Pemain berdekatan boleh melihatnya. Basic Skill Lv.2 diperlukan.",
			does: () => game.sendServerEmote(emotion),
		})),
		// With more behind it, or without a server, the word is only said.
		commands: Object.fromEntries(
			EMOTES.map(([emotion, , word]) => [
				word,
				(rest: string) => game.serverOnline && !rest && game.sendServerEmote(emotion),
			]),
		),
		hears: {
			emote: ({ id, emotion }) => show(id, emotion),
			vanish({ id, reason }) {
				if (reason === FELL && id !== game.charAccountId) game.takeSign(id, KIND);
			},
		},
	});
}
