// Friends: who they are and whether they play now, who asks to be one, and whose private messages are kept away.

import type { Rectangle } from "../../engine/gui";
import type { Gameplay } from "../../game/gameplay";
import { OneCommand, type PendingCommand } from "../../game/pending";
import { nameIn } from "../../game/typed";
import type { Friend, Friends } from "../../net/features/friends";
import type { PmPrivacy } from "../../net/features/whispers";
import { socialWindow } from "../../panels/window";
import { NOT_READY, nameProblem } from "../messaging";
import { type Desk, friendsSheet, type Order } from "./window";

declare module "../../game/gameplay" {
	interface Gameplay {
		/** As the server last told them. */
		friends: Friends;
		pmPrivacy: PmPrivacy;
		friendPending: PendingCommand | null;
		friendsWindow: Rectangle | null;
		/** Opens the list, or whose messages are kept away, whichever was open last. */
		showFriendsWindow(): void;
		/**
		 * Opens the window on the privacy side and asks the server for a fresh list.
		 */
		showPrivacyWindow(): void;
		/** True when the command has gone out. */
		friendCommand(command: Order): boolean;
	}
}

/** By the number of the server's answer. */
const ADDED = ["", "Jemputan friend ditolak.", "Friend list kau penuh.", "Friend list penerima penuh."];
/**
 * Result 1 has an empty text, which the `||` at the place of use turns into the general "no
 * change" message, just as it does for unknown numbers.
 */
const PRIVACY = ["Sekatan PM dikemas kini.", "", "Senarai sekatan PM penuh."];

/** Which commands each piece of news answers. */
const ANSWERED: { readonly [Reason in string]?: readonly Order["type"][] } = {
	added: ["friendAdd", "friendReply"],
	removed: ["friendRemove"],
	replySent: ["friendReply"],
};

const noFriends = (): Friends => ({ members: [], invite: null });
const noPrivacy = (): PmPrivacy => ({ ignored: [], denyAll: false, pending: null });

/** One account may be there with several characters. */
const isSame = (one: Pick<Friend, "id" | "charId">, other: Pick<Friend, "id" | "charId">): boolean =>
	one.id === other.id && one.charId === other.charId;

/**
 * `orders`, `desk` and `window` refer to each other in a circle. It works because each reaches the
 * others only inside callbacks and getters, which run after all three exist; reading one directly
 * while building another would throw.
 */
export function installFriends(game: Gameplay): void {
	game.friends = noFriends();
	game.pmPrivacy = noPrivacy();

	const orders = new OneCommand(game, {
		shown: "friendPending",
		stamp: "friendToken",
		harmless: ["pmIgnoreList"],
		// False means that nothing stands in the way; otherwise this is the text for the player.
		whyNot: () => !game.messagingReady() && NOT_READY,
		unanswered: "Belum ada pengesahan. Semak keadaan sebelum cuba lagi.",
		over: () => window.redraw(),
	});

	// All changes pass here, from buttons, typed commands and the player menu alike. The name is
	// checked only when a change could go out at all; otherwise `orders.send` alone decides, so
	// nobody is told about a bad name while the real hindrance is the connection or a pending
	// command.
	game.friendCommand = (command) => {
		const problem = desk.isFree && "name" in command && nameProblem(command.name);
		if (problem) game.warn(problem);
		return !problem && orders.send(command);
	};

	// One object lives as long as the feature. The sheet's buttons write `showsPrivacy` and
	// `leaving` on it, and the handlers below reset them.
	const desk: Desk = {
		game,
		// A getter, because `window` is declared only after this object; as a plain property it
		// would be read too early and throw.
		get window() {
			return window;
		},
		// Worked out at each reading, so the sheet gets the state of the moment at which it is
		// built.
		get isFree() {
			return game.messagingReady() && !orders.current;
		},
		showsPrivacy: false,
		leaving: undefined,
	};
	const window = socialWindow(game, "friendsWindow", () => friendsSheet(desk), {
		ready: game.messagingReady,
		asksOnce: true,
	});

	// `open` is called as a method of `game` from here on, so it can't rely on `this` being the
	// window.
	game.showFriendsWindow = window.open;
	game.showPrivacyWindow = () => {
		// Set before opening, since `friendsSheet` picks the side by this flag.
		desk.showsPrivacy = true;
		game.showFriendsWindow();
		game.friendCommand({ type: "pmIgnoreList" });
	};

	// `void` hides the boolean from the chat, because `friendCommand` itself warns about a bad
	// name. `changeAll` below does return a text when a word follows, so `/exall name` blocks
	// nobody.
	const changePrivacy = (block: boolean) => (name: string) =>
		name ? void game.friendCommand({ type: "pmIgnore", name: nameIn(name), block }) : game.showPrivacyWindow();
	const changeAll = (block: boolean) => (more: string) =>
		more ? "Guna /exall atau /inall tanpa nama." : void game.friendCommand({ type: "pmIgnoreAll", block });

	const forget = (): void => {
		desk.leaving = undefined;
	};

	game.addFeature({
		actions: [
			{
				id: "friends",
				name: "Friends",
				icon: "act_heart.png",
				category: "Interaction",
				desc: "Tambah friend, jawab jemputan dan lihat status online.",
				does() {
					desk.showsPrivacy = false;
					game.showFriendsWindow();
				},
			},
		],
		commands: {
			"/friend": (name) => (name ? void game.friendCommand({ type: "friendAdd", name }) : game.showFriendsWindow()),
			"/friends": (more) => !more && game.showFriendsWindow(),
			"/ex": changePrivacy(true),
			"/in": changePrivacy(false),
			"/exall": changeAll(true),
			"/inall": changeAll(false),
		},
		forPlayer: [
			{
				id: "friend",
				label: "Tambah Friend",
				evenFallen: true,
				waits: true,
				// Compares both ids, so another character on a friend's account can still be
				// asked.
				mayDo: ({ serverId: id, serverCharId: charId }) =>
					!orders.current && !game.friends.members.some((friend) => isSame(friend, { id, charId })),
				does: ({ name }) => void game.friendCommand({ type: "friendAdd", name }),
			},
		],
		// Empties both the desk and the server's lists, so that nothing of the character played
		// before shows up for the next.
		enter() {
			forget();
			desk.showsPrivacy = false;
			game.friends = noFriends();
			game.pmPrivacy = noPrivacy();
		},
		hears: {
			warp: forget,
			disconnect: forget,
			// The list is stored before the rest, as the redraw reads it from `game`. Reasons that
			// aren't in `ANSWERED` leave a pending command as it is.
			friendsState({ reason, friends }) {
				game.friends = friends;
				const answered = ANSWERED[reason];
				if (answered) orders.answered(...answered);
				if (reason === "invite") game.tell(`Jemputan friend daripada ${friends.invite?.name}. Buka Action Friends.`);
				// Taken into a constant so that TypeScript knows inside the callback that it is
				// set. The question closes only if this very friend is missing from the new list.
				const { leaving } = desk;
				if (leaving && !friends.members.some((friend) => isSame(friend, leaving))) forget();
				window.redraw();
			},
			// 0 means that the friend was added; 1 to 3 have their own texts, and higher numbers
			// fall back to the general one.
			friendAddResult({ result, friend }) {
				orders.answered();
				game.tell(result ? (ADDED[result] ?? "Friend tidak dapat ditambah.") : `Friend ditambah: ${friend.name}`);
				window.redraw();
			},
			pmPrivacyState({ privacy: told }) {
				game.pmPrivacy = told;
				window.redraw();
			},
			// The flag picks the command that is answered: a result for one name must not settle a
			// change for everybody.
			pmPrivacyResult({ all, result }) {
				orders.answered(all ? "pmIgnoreAll" : "pmIgnore");
				game.tell(PRIVACY[result] || "Tiada perubahan pada sekatan PM.");
				window.redraw();
			},
		},
	});
}
