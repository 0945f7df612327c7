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
		showPrivacyWindow(): void;
		/** True when the command has gone out. */
		friendCommand(command: Order): boolean;
	}
}

/** By the number of the server's answer. */
const ADDED = ["", "Jemputan friend ditolak.", "Friend list kau penuh.", "Friend list penerima penuh."];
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

export function installFriends(game: Gameplay): void {
	game.friends = noFriends();
	game.pmPrivacy = noPrivacy();

	const orders = new OneCommand(game, {
		shown: "friendPending",
		stamp: "friendToken",
		harmless: ["pmIgnoreList"],
		whyNot: () => !game.messagingReady() && NOT_READY,
		// Whoever is asked to be a friend may take their time; the server has long heard of it.
		unanswered: ({ type }) => type !== "friendAdd" && "Belum ada pengesahan. Semak keadaan sebelum cuba lagi.",
		over: () => window.redraw(),
	});

	/** True, or why it can't be sent. */
	function trySending(command: Order): true | string {
		return ("name" in command && nameProblem(command.name)) || orders.trySending(command);
	}

	const desk: Desk = {
		game,
		get window() {
			return window;
		},
		get isFree() {
			return game.messagingReady() && !orders.current;
		},
		showsPrivacy: false,
		leaving: undefined,
		putAside: undefined,
		order(command) {
			const sent = trySending(command);
			if (sent !== true) game.warn(sent);
			return sent === true;
		},
		add(name) {
			if (desk.order({ type: "friendAdd", name })) game.tell("Jemputan friend dihantar.");
		},
	};
	const window = socialWindow(game, "friendsWindow", () => friendsSheet(desk), { ready: game.messagingReady });

	game.friendCommand = (command) => (orders.current && command.type !== "pmIgnoreList" ? false : desk.order(command));

	game.showFriendsWindow = () => {
		if (!window.isOpen) desk.putAside = undefined;
		window.open();
	};
	game.showPrivacyWindow = () => {
		desk.showsPrivacy = true;
		game.showFriendsWindow();
		game.friendCommand({ type: "pmIgnoreList" });
	};

	const changePrivacy = (block: boolean) => (name: string) =>
		name ? trySending({ type: "pmIgnore", name: nameIn(name), block }) : game.showPrivacyWindow();
	const changeAll = (block: boolean) => (more: string) =>
		more ? "Guna /exall atau /inall tanpa nama." : trySending({ type: "pmIgnoreAll", block });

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
			"/friend": (name) => (name ? desk.add(nameIn(name)) : game.showFriendsWindow()),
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
				mayDo: ({ serverId: id, serverCharId: charId }) =>
					!orders.current && !game.friends.members.some((friend) => isSame(friend, { id, charId })),
				does: ({ name }) => desk.add(name),
			},
		],
		enter() {
			forget();
			Object.assign(desk, { showsPrivacy: false, putAside: undefined });
			game.friends = noFriends();
			game.pmPrivacy = noPrivacy();
		},
		hears: {
			warp: forget,
			disconnect: forget,
			friendsState({ reason, friends }) {
				game.friends = friends;
				const answered = ANSWERED[reason];
				if (answered) orders.answered(...answered);
				if (reason === "invite") {
					const asked = `Jemputan friend daripada ${friends.invite?.name}. Buka Action Friends.`;
					game.tell(asked);
					game.leaveWord(asked);
				}
				const { leaving } = desk;
				if (leaving && !friends.members.some((friend) => isSame(friend, leaving))) forget();
				window.redraw();
			},
			friendAddResult({ result, friend }) {
				orders.answered();
				game.tell(result ? (ADDED[result] ?? "Friend tidak dapat ditambah.") : `Friend ditambah: ${friend.name}`);
				window.redraw();
			},
			pmPrivacyState({ privacy: told }) {
				game.pmPrivacy = told;
				window.redraw();
			},
			pmPrivacyResult({ all, result }) {
				orders.answered(all ? "pmIgnoreAll" : "pmIgnore");
				game.tell(PRIVACY[result] || "Tiada perubahan pada sekatan PM.");
				window.redraw();
			},
		},
	});
}
