// What the party's window shows: an invitation, how to begin a party, or its members, with what its leader may change.

import type { Gameplay } from "../../game/gameplay";
import type { NewCommand } from "../../net/commands";
import type { Party, PartyMember } from "../../net/features/party";
import { beside, button, list, type Part, type Row, words } from "../../panels/parts";
import type { Sheet, SocialWindow } from "../../panels/window";

/** A question before what can't be taken back, and the command that a yes sends. */
interface Question {
	text: string;
	command: NewCommand;
}

/** What the window shows besides the party, and what it can do; `install.ts` carries it out. */
export interface Desk {
	readonly game: Gameplay;
	readonly window: Pick<SocialWindow, "ask" | "close">;
	/** The server can be asked, and no other change is under way. */
	readonly isReady: boolean;
	/** The account of the member who was tapped last. */
	chosen: number | null;
	/**
	 * While this is set, the question is the only thing the sheet shows. A yes, a no and the way
	 * out each clear it.
	 */
	question: Question | null;
	/** Sends a change, and leaves the question that led to it. */
	send(command: NewCommand): void;
}

/**
 * A full party of twelve fills two pages.
 */
const PER_PAGE = 6;

/**
 * Undefined while the own account isn't among the members, as in an empty party, so callers have
 * to allow for that.
 */
export const ownMember = ({ party, charAccountId }: Gameplay): PartyMember | undefined =>
	party.members.find(({ id }) => id === charAccountId);

export const leaveQuestion = ({ name }: Party): Question => ({
	text: `Keluar daripada party ${name}?`,
	command: { type: "partyLeave" },
});

export function partySheet(desk: Desk): Sheet {
	const { game, window, question } = desk;
	const { name, members, invite } = game.party;
	// The first case that holds wins: a question hides an invitation, and an invitation hides the
	// members. Someone in a party who is invited to another sees the invitation until it is gone.
	const parts = question
		? asked(desk, question)
		: invite
			? invited(desk, invite)
			: members.length
				? together(desk)
				: alone(desk);
	const out = {
		act() {
			// Without this the old question would be waiting when the window is opened again.
			desk.question = null;
			window.close();
		},
	};
	return { title: name ? `PARTY: ${name}` : "PARTY", parts, out };
}

const asked = (desk: Desk, { text, command }: Question): Part[] => [
	words("partyQuestion", text),
	beside(
		button("partyNo", "Batal", () => {
			// `chosen` stays as it was, so the buttons for the same member come back.
			desk.question = null;
		}),
		button("partyYes", "SAHKAN", () => desk.send(command), desk.isReady),
	),
];

function invited({ game, isReady, send }: Desk, { partyId, inviteId, name }: NonNullable<Party["invite"]>): Part[] {
	// Makes the handler for one answer. It keeps the ids of the invitation that was drawn, so a
	// reply can't slip over to one that arrives later. `send` is called without its desk here, so
	// it mustn't rely on `this`.
	const answer = (accept: boolean) => (): void => send({ type: "partyReply", partyId, inviteId, accept });
	const parts = [
		words("partyInvitation", `Jemputan party: ${name}`),
		beside(
			button("partyAccept", "Terima", answer(true), isReady),
			button("partyDecline", "Tolak", answer(false), isReady),
		),
	];
	return game.partyPending ? [...parts, words("partyWaits", "Menunggu penghantaran / pengesahan server...")] : parts;
}

const alone = ({ window, isReady, send }: Desk): Part[] => [
	words("partyTerms", "Maksimum 12 ahli. Basic Skill Lv.7 diperlukan.\nEXP Share mengikut syarat level server."),
	button(
		"partyCreate",
		"Buat party",
		() => window.ask("Nama party (maksimum 23 bait):", (name) => send({ type: "partyCreate", name })),
		isReady,
	),
	words("partyHelp", "Chat: /party nama | /invite nama | /p mesej"),
];

function rowOf(desk: Desk, { id, name, leader, offline, map, ...member }: PartyMember): Row {
	const { charAccountId, charHp, charMaxHp } = desk.game;
	// What one has lost oneself is known at once.
	const { hp, maxHp } = id === charAccountId ? { hp: charHp, maxHp: charMaxHp } : member;
	// A missing `hp` isn't finite and gives dashes, while 0 is a known value. Anything below zero
	// is shown as 0, and so is a missing maximum: -5 without `maxHp` reads HP 0 / 0.
	const isKnown = Number.isFinite(hp);
	return {
		key: id,
		name: `${leader ? "Leader  " : ""}${name}  ${offline ? "OFFLINE" : map}`,
		note: isKnown ? `HP ${Math.max(0, hp!)} / ${Math.max(0, maxHp ?? 0)}` : "HP --",
		chosen: id === desk.chosen,
		act() {
			desk.chosen = id;
		},
	};
}

/**
 * `isReady` and `chosen` are read once here, so the parts show the state at the time of drawing
 * and have to be built again after a change.
 */
function together(desk: Desk): Part[] {
	const { game, window, isReady, chosen, send } = desk;
	const { party } = game;
	const own = ownMember(game);
	const leads = Boolean(own?.leader);
	// Needed for the three ways of sharing and for inviting. Leaving asks only for `isReady`, and
	// chat for neither.
	const mayChange = isReady && leads;
	// Only an `exp` of exactly 1 counts as shared, whereas any nonzero `pickup` or `share` does.
	// An `exp` of 2 would read Individual.
	const shares = { exp: party.exp === 1, pickup: Boolean(party.pickup), share: Boolean(party.share) };
	// The command carries all three settings, so the other two are sent along unchanged, and the
	// one named comes last to override its copy. From exp 1, pickup 0 and share 0, a press on
	// pickup sends true, true and false.
	const change = (what: keyof typeof shares) => (): void =>
		send({ type: "partyOptions", ...shares, [what]: !shares[what] });
	// Leading implies that `own` was found. Nothing comes out when one doesn't lead, has chosen
	// nobody or oneself, or the chosen member has gone; the hint then takes the place of the
	// buttons.
	const other = leads && party.members.find(({ id }) => id === chosen && id !== own!.id);
	return [
		list(
			"partyMember",
			party.members.map((member) => rowOf(desk, member)),
			{ perPage: PER_PAGE, step: 80, counted: true, round: true, steps: ["Back", "Next"] },
		),
		beside(
			button("partyExp", `EXP: ${shares.exp ? "Share" : "Individual"}`, change("exp"), mayChange),
			button("partyPickup", `Pickup: ${shares.pickup ? "Party" : "Self"}`, change("pickup"), mayChange),
			button("partyLoot", `Loot: ${shares.share ? "Share" : "Self"}`, change("share"), mayChange),
		),
		beside(
			button(
				"partyInvite",
				"Invite",
				() => window.ask("Nama watak:", (name) => send({ type: "partyInvite", name })),
				mayChange,
			),
			button(
				"partyChat",
				"Chat party",
				() => window.ask("Mesej party:", (text) => void game.partyCommand({ type: "partyChat", text })),
				game.socialReady(),
			),
			button(
				"partyLeave",
				"Leave party",
				() => {
					// Sends nothing yet; the command travels with the question and goes out on a
					// yes.
					desk.question = leaveQuestion(party);
				},
				isReady,
			),
		),
		other
			? aboutMember(desk, other)
			: words(
					"partyHint",
					game.partyPending ? "Menunggu pengesahan server..." : "Perkongsian dan jemputan hanya boleh diubah leader.",
					{ forButtons: leads },
				),
	];
}

function aboutMember(desk: Desk, { id: target, name, offline }: PartyMember): Part {
	// Returns a handler, so the question is raised by a press and not while drawing. The member's
	// name goes on a line of its own under the text.
	const ask = (text: string, command: NewCommand) => (): void => {
		desk.question = { text: `${text}\n${name}`, command };
	};
	const kick = ask("Keluarkan ahli daripada party?", { type: "partyKick", target, name });
	const handOver = ask("Serahkan jawatan leader?", { type: "partyLeader", target, name });
	// An offline member can be kicked, but only one who is online can be made leader.
	return beside(
		button("partyKick", "Kick ahli", kick, desk.isReady),
		button("partyHandOver", "Serah leader", handOver, desk.isReady && !offline),
	);
}
