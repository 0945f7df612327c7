// The party: what the server tells of it, what the player asks for, and the window that shows both.

import type { Rectangle } from "../../engine/gui";
import type { Gameplay } from "../../game/gameplay";
import { OneCommand, type PendingCommand } from "../../game/pending";
import type { NewCommand } from "../../net/commands";
import type { ServerEvent } from "../../net/events";
import { EXP_REFUSED, followParty, noParty, type Party, type PartyEvent } from "../../net/features/party";
import { socialWindow } from "../../panels/window";
import { timeOfDay } from "../../shell/clock";
import { copyOf } from "../../shell/copy-of";
import { type Desk, leaveQuestion, ownMember, partySheet } from "./window";

declare module "../../game/gameplay" {
	interface Gameplay {
		/** As the server last told it; without members for whoever is in none. */
		party: Party;
		partyWindow: Rectangle | null;
		partyPending: PendingCommand | null;
		showPartyWindow(): void;
		/** True when the command has gone out. */
		partyCommand(command: NewCommand): boolean;
	}
}

type Kind = PartyEvent["type"];

const NOT_READY = "Tunggu sambungan server dan gameplay sedia.";

/** Which commands an event answers. */
const ANSWERED: Partial<Record<Kind, readonly NewCommand["type"][]>> = {
	partyCreated: ["partyCreate"],
	partyList: ["partyCreate", "partyReply"],
	partyMember: ["partyCreate", "partyReply"],
	partyReplySent: ["partyReply"],
	partyOptions: ["partyOptions"],
	partyLeave: ["partyLeave", "partyKick"],
	partyLeader: ["partyLeader"],
	partyInviteResult: ["partyInvite", "partyInviteId"],
};

const CREATED = ["Party berjaya dibuat.", "Nama party sudah digunakan.", "Kau sudah ada party."];
const NOT_CREATED = "Party tidak dapat dibuat.";

/**
 * Any number without an entry, 6 for example, is told as `NOT_INVITED`.
 */
const INVITED: Readonly<Record<number, string>> = {
	0: "Sudah ada party",
	1: "Jemputan ditolak",
	2: "Jemputan diterima",
	3: "Party penuh",
	4: "Akaun sama",
	5: "Jemputan disekat",
	7: "Pemain offline",
	8: "Party tidak dibenarkan",
	9: "Map tidak membenarkan party",
	10: "Instance sedang berjalan",
	11: "Level tidak sesuai",
};
const NOT_INVITED = "Jemputan gagal";

export function installParty(game: Gameplay): void {
	game.party = noParty();
	/** What the own row says; the server tells the party of it later than the player. */
	let shownHp = "";

	const orders = new OneCommand(game, {
		shown: "partyPending",
		whyNot: () => !game.socialReady() && NOT_READY,
		harmless: ["partyChat"],
		unanswered: "Belum ada pengesahan party. Semak ahli sebelum cuba lagi.",
		// Wrapped in a function because `window` is declared below; it is read only when an order
		// is over, not while the orders are being set up.
		over: () => window.redraw(),
	});

	game.partyCommand = (command) => orders.send(command);

	const desk: Desk = {
		game,
		get window() {
			return window;
		},
		get isReady() {
			return game.socialReady() && !orders.current;
		},
		chosen: null,
		question: null,
		// The question stays open when the command is refused, so the player can confirm it again.
		send(command) {
			if (game.partyCommand(command)) desk.question = null;
		},
	};

	// Both values in one text, such as "350 400", so a single comparison notices a change of
	// either.
	const hpNow = (): string => `${game.charHp} ${game.charMaxHp}`;
	const window = socialWindow(
		game,
		"partyWindow",
		() => {
			// Noted at the moment of drawing, whatever caused it, so `everyFrame` compares with
			// what is really on the screen and doesn't redraw twice for one change.
			shownHp = hpNow();
			return partySheet(desk);
		},
		{ closeFirst: "Tutup panel semasa dahulu. Jemputan party disimpan.", beside: ["serverCommerce"] },
	);
	game.showPartyWindow = window.open;

	function forget(): void {
		desk.question = desk.chosen = null;
	}

	/** Takes over what an event tells of the party; then comes what is special about it. */
	const news =
		<Type extends Kind>(then?: (event: ServerEvent<Type>) => void) =>
		(event: ServerEvent<Type>): void => {
			// Some events bring the whole party, others only a change. For these `followParty`
			// alters the party it is given, so it works on a copy and the party in use is replaced
			// in one step, not changed halfway.
			const party = event.party ?? copyOf(game.party);
			if (!event.party) followParty(party, event as PartyEvent, game.charAccountId);
			game.party = party;
			const answered = ANSWERED[event.type];
			// An event without an entry in `ANSWERED`, such as chat or HP, leaves a pending order
			// waiting.
			if (answered) orders.answered(...answered);
			// Comes after the party is replaced and the order answered, so that a special step
			// sees the new state, and before the redraw, so that what it changes is shown at once.
			then?.(event);
			window.redraw();
		};

	const say = (text: string): unknown => Boolean(text) && void game.partyCommand({ type: "partyChat", text });
	game.addFeature({
		actions: [
			{
				id: "party",
				name: "Party",
				icon: "act_heart.png",
				category: "Interaction",
				desc: "Buat party, jemput pemain, lihat HP ahli dan tetapkan perkongsian EXP/item.",
				does: () => game.showPartyWindow(),
			},
		],
		forPlayer: [
			{
				id: "party",
				label: "Invite Party",
				// Without a party there is no own member, and the result is false instead of an
				// error.
				mayDo: () => desk.isReady && Boolean(ownMember(game)?.leader),
				does: ({ serverId: target }) => void game.partyCommand({ type: "partyInviteId", target }),
			},
		],
		commands: {
			"/party": (name) => (name ? void game.partyCommand({ type: "partyCreate", name }) : game.showPartyWindow()),
			"/invite": (name) => Boolean(name) && void game.partyCommand({ type: "partyInvite", name }),
			"/p": say,
			"/partychat": say,
			"/leaveparty": (more) => {
				// Any further word stops the command before a question is asked, so text typed
				// behind it by mistake doesn't lead to leaving.
				if (more) return false;
				// Set before the window opens, so that its first drawing already has the question.
				// Nothing is sent yet.
				desk.question = leaveQuestion(game.party);
				return game.showPartyWindow();
			},
		},
		enter() {
			forget();
			game.party = noParty();
		},
		everyFrame() {
			// The player's own HP changes without any party event, so it is watched here; a closed
			// window costs no more than the first test.
			if (window.isOpen && hpNow() !== shownHp) window.redraw();
		},
		hears: {
			warp() {
				// A question and an invitation don't outlast a change of map; the members and the
				// chosen row do.
				desk.question = null;
				game.party = { ...game.party, invite: null };
			},
			partyList: news(),
			partyMember: news(),
			partyReplySent: news(),
			partyHp: news(),
			partyPosition: news(),
			partyLeave: news(forget),
			partyLeader: news(forget),
			partyOptions: news(({ exp }) => {
				// The new options have already been taken over by `news`; this only adds the
				// warning for the one value that stands for a refusal.
				if (exp === EXP_REFUSED) game.warn("EXP Share ditolak: semak beza level ahli.");
			}),
			partyCreated: news(({ result }) => game.tell(CREATED[result] ?? NOT_CREATED)),
			partyInviteResult: news(({ name, result }) => game.tell(`${name}: ${INVITED[result] ?? NOT_INVITED}`)),
			partyChat: news(({ text }) => game.appendChatMessage({ time: timeOfDay(), sender: "Party", text })),
			partyInvite: news(() => {
				// Clears a question that was still open before the invitation is shown. `news` has
				// put the party in place by now, so the window opens on the current state.
				desk.question = null;
				window.openUnasked();
			}),
		},
	});
}
