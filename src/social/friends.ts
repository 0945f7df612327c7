// Friends: who they are and whether they play now, who asks to be one, and whose private messages are kept away.

import type { Rectangle } from "../engine/gui";
import type { Gameplay } from "../game/gameplay";
import { OneCommand, type PendingCommand } from "../game/pending";
import { nameIn } from "../game/typed";
import type { NewCommand } from "../net/commands";
import type { Friend, Friends } from "../net/features/friends";
import type { PmPrivacy } from "../net/features/whispers";
import { friendName } from "../net/player-words";
import { HV_TCP_DATA } from "../net/tables";
import { beside, button, list, type Part, type Row, words } from "../panels/parts";
import { type Sheet, socialWindow } from "../panels/window";
import { messageOf } from "../shell/error-text";

type Order = NewCommand<"friendAdd" | "friendReply" | "friendRemove" | "pmIgnore" | "pmIgnoreAll" | "pmIgnoreList">;

declare module "../game/gameplay" {
	interface Gameplay {
		/** As the server last told them. */
		friends: Friends;
		/**
		 * Replaced as a whole with each `pmPrivacyState`, never changed in place here; its own
		 * `pending` blocks further changes besides `friendPending`.
		 */
		pmPrivacy: PmPrivacy;
		/**
		 * `OneCommand` gets this field's name as `shown`, so renaming it means changing the name
		 * there too.
		 */
		friendPending: PendingCommand | null;
		friendsWindow: Rectangle | null;
		/** Opens the list, or whose messages are kept away, whichever was open last. */
		showFriendsWindow(): void;
		/**
		 * Besides switching to that side of the window, this asks the server for the list anew.
		 */
		showPrivacyWindow(): void;
		/** True when the command has gone out. */
		friendCommand(command: Order): boolean;
	}
}

/** What the game's private messages need of whoever speaks: the fallen may, too. */
export const NOT_READY = "Tunggu sambungan game sedia.";

/** Why nobody can be called that. */
export function nameProblem(name: string): string | undefined {
	// `friendName` is called only for what it throws: its result is dropped, and the error's
	// message becomes the text the player reads. Undefined means that the name will do.
	try {
		friendName(name);
	} catch (error) {
		return messageOf(error);
	}
	return undefined;
}

/** By the number of the server's answer; the last one is for all others. */
const ADDED = ["", "Jemputan friend ditolak.", "Friend list kau penuh.", "Friend list penerima penuh."];
/**
 * The empty text for 1 is deliberate input for the `||` where it is read: 1 and any number past
 * the end both give "Tiada perubahan pada sekatan PM.", while 2 says that the list is full.
 */
const PRIVACY = ["Sekatan PM dikemas kini.", "", "Senarai sekatan PM penuh."];

/** Which commands each piece of news answers. */
const ANSWERED: { readonly [Reason in string]?: readonly Order["type"][] } = {
	added: ["friendAdd", "friendReply"],
	removed: ["friendRemove"],
	replySent: ["friendReply"],
};

/**
 * A function rather than a shared constant, so each reset gets its own object and array.
 */
const noFriends = (): Friends => ({ members: [], invite: null });
const noPrivacy = (): PmPrivacy => ({ ignored: [], denyAll: false, pending: null });

/** One account may be there with several characters. */
const isSame = (one: Pick<Friend, "id" | "charId">, other: Pick<Friend, "id" | "charId">): boolean =>
	one.id === other.id && one.charId === other.charId;

/**
 * What the window shows is decided by the three variables below together with `game.friends` and
 * `game.pmPrivacy`. Inside this function `window` is the social window declared further down, not
 * the browser's; the callbacks above it may name it because they run only after it has been set.
 */
export function installFriends(game: Gameplay): void {
	let showsPrivacy = false;
	/** Who is to go, once the player has confirmed it. */
	let leaving: Friend | undefined;
	/** An invitation that is to wait while one looks at the list. */
	let putAside: number | undefined;

	const orders = new OneCommand(game, {
		shown: "friendPending",
		stamp: "friendToken",
		harmless: ["pmIgnoreList"],
		// Gives false when nothing stands in the way, otherwise the text to show.
		whyNot: () => !game.messagingReady() && NOT_READY,
		// Whoever is asked to be a friend may take their time; the server has long heard of it.
		unanswered: ({ type }) => type !== "friendAdd" && "Belum ada pengesahan. Semak keadaan sebelum cuba lagi.",
		over: () => window.redraw(),
	});

	/** True, or why it can't be sent. */
	function order(command: Order): true | string {
		// A name is checked before anything is sent. `nameProblem` gives undefined for a good one,
		// which lets `||` go on to the sending; orders without a name, such as `friendRemove`, go
		// there at once.
		return ("name" in command && nameProblem(command.name)) || orders.trySending(command);
	}

	/** Nothing that somebody has typed is dropped without a word. */
	function orderAloud(command: Order): boolean {
		// The comparison must be with true itself: a refusal is a text and would count as truthy.
		const sent = order(command);
		if (sent !== true) game.warn(sent);
		return sent === true;
	}

	// This is the way for buttons. While a change is under way it gives false without a warning,
	// as a second press of the same button needs none. The refresh of the privacy list is let
	// through even then.
	game.friendCommand = (command) => (orders.current && command.type !== "pmIgnoreList" ? false : orderAloud(command));

	// Goes through `orderAloud` and not `friendCommand`, which would silently swallow a typed name
	// while another command is pending. The good news is told only once the command has really
	// gone out.
	const add = (name: string): void => {
		if (orderAloud({ type: "friendAdd", name })) game.tell("Jemputan friend dihantar.");
	};

	// Evaluated at each call, so buttons built after an answer has come are enabled again.
	const isFree = (): boolean => game.messagingReady() && !orders.current;

	function farewell({ id: target, charId, name }: Friend): Part[] {
		const keep = (): void => {
			leaving = undefined;
		};
		// The question stays open if the removal couldn't go out; once it has, it closes without
		// waiting for the server, and the row disappears with the next `friendsState`.
		const remove = (): void => {
			if (game.friendCommand({ type: "friendRemove", target, charId })) keep();
		};
		return [
			words("friendQuestion", `Buang ${name} daripada friend list?`),
			beside(button("friendKeep", "Batal", keep), button("friendRemove", "Buang friend", remove, isFree())),
		];
	}

	function invitation({ id: target, charId, inviteId, name }: NonNullable<Friends["invite"]>): Part[] {
		const answer = (accept: boolean) => (): void =>
			void game.friendCommand({ type: "friendReply", target, charId, inviteId, accept });
		return [
			words("friendInvitation", `${name} mahu menjadi friend kau.`),
			beside(
				button("friendDecline", "Tolak", answer(false), isFree()),
				button("friendAccept", "Terima", answer(true), isFree()),
			),
		];
	}

	function everybody(): Part[] {
		const { members } = game.friends;
		// Private messages need only the connection. A friend command under way therefore disables
		// removing and adding, but not "PM".
		const canTalk = game.messagingReady();
		// The key joins both ids, because two characters of one account share the first: 7:70 and
		// 7:71 are separate rows.
		const row = (friend: Friend): Row => ({
			...{ key: `${friend.id}:${friend.charId}`, name: friend.name },
			...{ note: friend.online ? "ONLINE" : "OFFLINE", dim: !friend.online },
			deeds: [
				{ name: "Whisper", text: "PM", act: () => game.showWhisperWindow(friend.name), enabled: canTalk },
				{ name: "Remove", text: "Buang", act: () => (leaving = friend), enabled: isFree() },
			],
		});
		// With the list at its limit the button is off, so no name is asked for that could not be
		// added.
		const mayAdd = isFree() && members.length < HV_TCP_DATA.limits.friends;
		return [
			list("friend", members.map(row), { nothing: "Tiada friend lagi. Tekan lama pemain atau tambah namanya." }),
			beside(
				button("friendPrivacy", "Privasi PM", game.showPrivacyWindow, canTalk),
				button("friendWhisper", "PM", () => game.showWhisperWindow(), canTalk),
				button("friendAdd", "Tambah nama", () => window.ask("Nama watak untuk friend:", add), mayAdd),
			),
		];
	}

	function privacy(): Part[] {
		const { ignored, denyAll, pending } = game.pmPrivacy;
		// Two separate waits are heeded: our own command that has no answer yet, and a change that
		// the server's state still reports as pending.
		const may = isFree() && !pending;
		const most = HV_TCP_DATA.limits.ignored;
		// The name was typed, so a refusal is spoken aloud; the other privacy buttons use the
		// quiet `friendCommand`.
		const block = (name: string): void => void orderAloud({ type: "pmIgnore", name, block: true });
		const blockAll = (all: boolean) => (): void => void game.friendCommand({ type: "pmIgnoreAll", block: all });
		const row = (name: string): Row => {
			const allow = (): void => void game.friendCommand({ type: "pmIgnore", name, block: false });
			return { key: name, name, deeds: [{ name: "Allow", text: "Buka sekatan", act: allow, enabled: may }] };
		};
		const state = denyAll ? "Semua PM disekat." : "PM diterima.";
		return [
			words("privacyState", `${state} Nama disekat: ${ignored.length} / ${most}`),
			list("privacyName", ignored.map(row), { nothing: "Tiada nama dalam senarai sekatan PM." }),
			beside(
				button("privacyRefresh", "Refresh", () => game.friendCommand({ type: "pmIgnoreList" }), game.messagingReady()),
				button(
					"privacyBlock",
					"Sekat nama",
					() => window.ask("Nama watak untuk sekat PM:", block),
					may && ignored.length < most,
				),
			),
			beside(
				button("privacyNobody", "Sekat semua PM", blockAll(true), may),
				button("privacyEverybody", "Benarkan PM", blockAll(false), may),
			),
		];
	}

	// Privacy wins over all else, then the question about a leaving friend, then an invitation,
	// and last the list. The invitation is hidden only while its own id is the one put aside:
	// after 4 has been put aside, an invitation with id 5 shows at once.
	function sheet(): Sheet {
		if (showsPrivacy) {
			const toFriends = (): void => {
				showsPrivacy = false;
			};
			return { title: "PRIVASI PM", parts: privacy(), back: { text: "Friends", act: toFriends } };
		}
		const { members, invite } = game.friends;
		const title = `FRIENDS ${members.length} / ${HV_TCP_DATA.limits.friends}`;
		if (leaving) return { title, parts: farewell(leaving) };
		if (!invite || invite.inviteId === putAside) return { title, parts: everybody() };
		const later = (): void => {
			putAside = invite.inviteId;
		};
		return { title, parts: invitation(invite), back: { text: "Kembali", act: later } };
	}

	// `messagingReady` is handed over as a bare function, so it has to work without `this`.
	const window = socialWindow(game, "friendsWindow", sheet, { ready: game.messagingReady });

	game.showFriendsWindow = () => {
		// Opening a closed window brings back an invitation that was put aside. If the window is
		// already open, the player's choice to look at the list stands.
		if (!window.isOpen) putAside = undefined;
		window.open();
	};
	game.showPrivacyWindow = () => {
		// The flag has to be set before the window opens, because `sheet` chooses its side by it.
		// The refresh may follow while another change is pending, as `friendCommand` exempts it.
		showsPrivacy = true;
		game.showFriendsWindow();
		game.friendCommand({ type: "pmIgnoreList" });
	};

	// Without a name the command opens the window. With one it returns what `order` gave, true or
	// the reason, and leaves it to the caller to show that reason.
	const changePrivacy = (block: boolean) => (name: string) =>
		name ? order({ type: "pmIgnore", name: nameIn(name), block }) : game.showPrivacyWindow();
	// A word after the command is refused rather than ignored, so that someone who meant `/ex
	// name` doesn't block everybody.
	const changeAll = (block: boolean) => (more: string) =>
		more ? "Guna /exall atau /inall tanpa nama." : order({ type: "pmIgnoreAll", block });

	const forget = (): void => {
		leaving = undefined;
	};

	game.addFeature({
		actions: [
			{
				...{ id: "friends", name: "Friends", icon: "act_heart.png", category: "Interaction" },
				desc: "Tambah friend, jawab jemputan dan lihat status online.",
				// The action leads to the friends' side even if privacy was open last, unlike
				// `showFriendsWindow` alone.
				does() {
					showsPrivacy = false;
					game.showFriendsWindow();
				},
			},
		],
		commands: {
			"/friend": (name) => (name ? add(nameIn(name)) : game.showFriendsWindow()),
			"/friends": (more) => !more && game.showFriendsWindow(),
			"/ex": changePrivacy(true),
			"/in": changePrivacy(false),
			"/exall": changeAll(true),
			"/inall": changeAll(false),
		},
		forPlayer: [
			{
				...{ id: "friend", label: "Tambah Friend", evenFallen: true },
				// Somebody who is already a friend isn't offered this. The comparison goes by both
				// ids, so another character of a friend's account can still be asked.
				mayDo: ({ serverId: id, serverCharId: charId }) =>
					!orders.current && !game.friends.members.some((friend) => isSame(friend, { id, charId })),
				does: ({ name }) => add(name),
			},
		],
		// Everything is emptied on entering, so that no list, question or put-aside invitation of
		// one character is carried over to the next.
		enter() {
			forget();
			showsPrivacy = false;
			putAside = undefined;
			game.friends = noFriends();
			game.pmPrivacy = noPrivacy();
		},
		hears: {
			warp: forget,
			disconnect: forget,
			// The new state is stored first, since all that follows reads it or redraws from it. A
			// reason without an entry in `ANSWERED`, such as "invite", leaves a pending command
			// waiting.
			friendsState({ reason, friends }) {
				game.friends = friends;
				const answered = ANSWERED[reason];
				if (answered) orders.answered(...answered);
				if (reason === "invite") {
					const asked = `Jemputan friend daripada ${friends.invite?.name}. Buka Action Friends.`;
					game.tell(asked);
					game.leaveWord(asked);
				}
				// The question closes once its friend is no longer in the list, however that came
				// about; news about other friends leaves it open. The `!` is needed because
				// TypeScript doesn't carry the check of a `let` into the callback.
				if (leaving && !friends.members.some((friend) => isSame(friend, leaving!))) forget();
				window.redraw();
			},
			// Result 0 is success. Other numbers look up their text: 2 gives "Friend list kau
			// penuh.", and a number past the table gives the general refusal.
			friendAddResult({ result, friend }) {
				orders.answered();
				game.tell(result ? (ADDED[result] ?? "Friend tidak dapat ditambah.") : `Friend ditambah: ${friend.name}`);
				window.redraw();
			},
			pmPrivacyState({ privacy: told }) {
				game.pmPrivacy = told;
				window.redraw();
			},
			// `all` tells which of the two commands this answers, so an answer about one name
			// isn't booked as one about everybody.
			pmPrivacyResult({ all, result }) {
				orders.answered(all ? "pmIgnoreAll" : "pmIgnore");
				game.tell(PRIVACY[result] || "Tiada perubahan pada sekatan PM.");
				window.redraw();
			},
		},
	});
	// Both fields need a value before the first `enter`, as the window and the player menu read
	// them without checking.
	game.friends = noFriends();
	game.pmPrivacy = noPrivacy();
}
