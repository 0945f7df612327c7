// What the window shows of friends, and of those whose private messages are kept away.

import type { Gameplay } from "../../game/gameplay";
import type { NewCommand } from "../../net/commands";
import type { Friend, Friends } from "../../net/features/friends";
import { HV_TCP_DATA } from "../../net/tables";
import { beside, button, list, type Part, type Row, words } from "../../panels/parts";
import type { Sheet, SocialWindow } from "../../panels/window";

export type Order = NewCommand<
	"friendAdd" | "friendReply" | "friendRemove" | "pmIgnore" | "pmIgnoreAll" | "pmIgnoreList"
>;

/** What it shows besides what the server has told, and what it can do; `install.ts` carries it out. */
export interface Desk {
	readonly game: Gameplay;
	/**
	 * Only `ask` is needed here; opening and redrawing remain with the installer.
	 */
	readonly window: Pick<SocialWindow, "ask">;
	/** The server can be asked, and no other change is under way. */
	readonly isFree: boolean;
	/**
	 * While this is true, it hides the friends' side entirely, including an open question or
	 * invitation.
	 */
	showsPrivacy: boolean;
	/** Who is to go, once the player has confirmed it. */
	leaving: Friend | undefined;
}

const { friends: MOST_FRIENDS, ignored: MOST_IGNORED } = HV_TCP_DATA.limits;

/**
 * Builds the sheet from the state at the time of the call; the buttons only change the desk or
 * send an order, and the next call shows the outcome. Privacy comes first, then the question about
 * a leaving friend, then an invitation, then the list. So an invitation that arrives during the
 * question waits until that is settled.
 */
export function friendsSheet(desk: Desk): Sheet {
	const { game, leaving, showsPrivacy } = desk;
	if (showsPrivacy) {
		const toFriends = (): void => {
			desk.showsPrivacy = false;
		};
		return { title: "PRIVASI PM", parts: buildPrivacyControls(desk), back: { text: "Friends", act: toFriends } };
	}
	const { members, invite } = game.friends;
	const title = `FRIENDS ${members.length} / ${MOST_FRIENDS}`;
	if (leaving) return { title, parts: farewell(desk, leaving) };
	return { title, parts: invite ? invitation(desk, invite) : everybody(desk) };
}

function farewell(desk: Desk, { id: target, charId, name }: Friend): Part[] {
	const keep = (): void => {
		desk.leaving = undefined;
	};
	// The question is closed only if the order went out, so a failed try leaves it there to be
	// pressed again.
	const remove = (): void => {
		if (desk.game.friendCommand({ type: "friendRemove", target, charId })) keep();
	};
	return [
		words("friendQuestion", `Buang ${name} daripada friend list?`),
		beside(button("friendKeep", "Batal", keep), button("friendRemove", "Buang friend", remove, desk.isFree)),
	];
}

function invitation({ game, isFree }: Desk, invite: NonNullable<Friends["invite"]>): Part[] {
	const { id: target, charId, inviteId, name } = invite;
	// Called while the buttons are built, with the answer fixed, and gives the handler for the
	// press. `inviteId` goes along, so the answer names the invitation that was shown.
	const answer = (accept: boolean) => (): void =>
		void game.friendCommand({ type: "friendReply", target, charId, inviteId, accept });
	return [
		words("friendInvitation", `${name} mahu menjadi friend kau.`),
		beside(
			button("friendDecline", "Tolak", answer(false), isFree),
			button("friendAccept", "Terima", answer(true), isFree),
		),
	];
}

function everybody(desk: Desk): Part[] {
	const { game, window, isFree } = desk;
	const { members } = game.friends;
	// Kept apart from `isFree`: while a change is awaiting its answer, one can still write
	// messages and open the privacy side, but not add or remove.
	const canTalk = game.messagingReady();
	// The key needs both ids, as two characters of one account share the first.
	const row = (friend: Friend): Row => ({
		key: `${friend.id}:${friend.charId}`,
		name: friend.name,
		note: friend.online ? "ONLINE" : "OFFLINE",
		deeds: [
			{ name: "Whisper", text: "PM", act: () => game.showWhisperWindow(friend.name), enabled: canTalk },
			{ name: "Remove", text: "Buang", act: () => (desk.leaving = friend), enabled: isFree },
		],
	});
	// Tells of the request only when it went out; when the name is bad, `friendCommand` has
	// already warned.
	const add = (name: string): void => {
		if (game.friendCommand({ type: "friendAdd", name })) game.tell("Jemputan friend dihantar.");
	};
	const askName = (): void => window.ask("Nama watak untuk friend:", add);
	return [
		list("friend", members.map(row), {
			counted: true,
			nothing: "Tiada friend lagi. Tekan lama pemain atau tambah namanya.",
		}),
		beside(
			button("friendAdd", "Tambah nama", askName, isFree && members.length < MOST_FRIENDS),
			button("friendWhisper", "PM", () => game.showWhisperWindow(), canTalk),
			button("friendPrivacy", "Privasi PM", game.showPrivacyWindow, canTalk),
		),
	];
}

/**
 * `isFree` is read once here and so holds for all buttons of this drawing. A finished change shows
 * only when the sheet is built anew.
 */
function buildPrivacyControls({ game, window, isFree }: Desk): Part[] {
	const { ignored, denyAll, pending } = game.pmPrivacy;
	// The server may still be working on a change after our own command is settled, so its
	// `pending` blocks as well.
	const may = isFree && !pending;
	const block = (name: string): void => void game.friendCommand({ type: "pmIgnore", name, block: true });
	const askName = (): void => window.ask("Nama watak untuk sekat PM:", block);
	const blockAll = (all: boolean) => (): void => void game.friendCommand({ type: "pmIgnoreAll", block: all });
	// Enabled by the connection alone and not by `may`, so the list can be fetched again even
	// while a change hangs.
	const refresh = (): unknown => game.friendCommand({ type: "pmIgnoreList" });
	// The blocked are known by name only, so the name serves both as the row's key and as what the
	// order carries.
	const row = (name: string): Row => {
		const allow = (): void => void game.friendCommand({ type: "pmIgnore", name, block: false });
		return { key: name, name, deeds: [{ name: "Allow", text: "Buka sekatan", act: allow, enabled: may }] };
	};
	// Blocking everybody and the list of names are independent: with all blocked and one name
	// listed it reads "Semua PM disekat. Nama disekat: 1 / 100".
	const state = denyAll ? "Semua PM disekat." : "PM diterima.";
	return [
		beside(
			button("privacyNobody", "Sekat semua PM", blockAll(true), may),
			button("privacyEverybody", "Benarkan PM", blockAll(false), may),
		),
		words("privacyState", `${state} Nama disekat: ${ignored.length} / ${MOST_IGNORED}`),
		list("privacyName", ignored.map(row), { counted: true, nothing: "Tiada nama dalam senarai sekatan PM." }),
		beside(
			button("privacyBlock", "Sekat nama", askName, may && ignored.length < MOST_IGNORED),
			button("privacyRefresh", "Refresh", refresh, game.messagingReady()),
		),
	];
}
