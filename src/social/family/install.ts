// The family: how one comes to its window, what is asked of the session, and what it tells.

import type { Rectangle } from "../../engine/gui";
import { isOpen } from "../../game/features";
import type { Gameplay } from "../../game/gameplay";
import type { NewCommand } from "../../net/commands";
import type { Family } from "../../net/features/family/state";
import { send } from "../../net/network";
import { FELL } from "../../net/unit-kinds";
import { socialWindow } from "../../panels/window";
import { clock } from "../../shell/clock";
import { NOT_READY } from "../messaging";
import { type Desk, familyParts, type Order } from "./window";

declare module "../../game/gameplay" {
	interface Gameplay {
		/** As the session last told it. */
		family: Family;
		familyWindow: Rectangle | null;
		showFamilyWindow(): void;
	}
}

const CLOSE_FIRST = "Tutup panel transaksi atau dialog dahulu.";
const OVER = "Jemputan adoption telah tamat atau syarat berubah.";

/** What the player reads when it ends without an answer. */
const ENDED: { readonly [Reason in string]?: string } = {
	unconfirmed: "Adoption belum disahkan. Calon mungkin masih memegang jemputan; minta mereka jawab dahulu.",
	expired: OVER,
	"actor-unavailable": OVER,
	"party-changed": OVER,
	death: OVER,
};

/** By the number of the server's refusal. */
const DENIED = [
	"Pasangan sudah mempunyai anak.",
	"Kedua-dua ibu bapa mesti mencapai level70.",
	"Calon yang sudah berkahwin tidak boleh diadopt.",
];

/**
 * Makes a new record at each call, so no two resets share their lists.
 */
const noFamily = (): Family => ({ invite: null, pending: null, relations: {}, candidates: [] });

/**
 * Three things change over time: game.family, replaced whole by each familyState; desk.review, the
 * candidate being asked about; and awaited, the key of the running reminder. forget drops all
 * three together.
 */
export function installFamilyWindow(game: Gameplay): void {
	/** What a reminder waits for: an invitation or a question that will run out. */
	let awaited: string | undefined;
	game.family = noFamily();

	// Returns false without sending when the game isn't ready. A familyTick needs only
	// messagingReady, so the fallen can still look; the other orders need socialReady. The stamps
	// are spread last and win over fields of the same name, and clientSession is what refused
	// compares later.
	function familyCommand(command: Order): boolean {
		const isReady = command.type === "familyTick" ? game.messagingReady() : game.socialReady();
		if (!isReady) game.warn(NOT_READY);
		const stamps = { ownerCharId: game.charId, clientSession: game._characterSession };
		return isReady && send({ ...command, ...stamps } as NewCommand);
	}

	/** The session ends what has run out only when it is asked. */
	function scheduleFamilyExpiry(): void {
		const { invite, pending } = game.family;
		const waits = invite ?? pending;
		const key = invite ? `invite${invite.inviteId}` : pending ? `pending${pending.expires}` : undefined;
		// The session repeats its state for many reasons. As long as the key is the same, the
		// reminder already scheduled stands and no second one is added.
		if (key === awaited) return;
		awaited = key;
		if (!waits) return;
		const counts = game.stampServerMap();
		const remember = (): void => {
			// Scheduled reminders are not cancelled. One that has been overtaken by another key,
			// by forget or by a change of map ends here.
			if (awaited !== key || !counts()) return;
			// Cleared before asking, so that an answer which still holds the same invitation can
			// schedule a new reminder.
			awaited = undefined;
			familyCommand({ type: "familyTick" });
		};
		// Ten milliseconds past the end, so that the time has run out when the session is asked. A
		// deadline already behind gives 1: with the clock at 1000, expires 900 would come to -90.
		game.scheduleGameplayTask(remember, Math.max(1, waits.expires - clock() + 10), true);
	}

	// familyParts gets this same object whenever the parts are built, so a change of review shows
	// at the next opening or redraw.
	const desk: Desk = { game, review: undefined, order: familyCommand };
	const window = socialWindow(game, "familyWindow", () => ({ title: "FAMILY", parts: familyParts(desk) }), {
		closeFirst: CLOSE_FIRST,
		beside: ["serverCommerce"],
	});

	/** Letters and stores are closed by the player. */
	function open(show = window.open): void {
		if (isOpen(game, "mailWindow") || isOpen(game, "buyingStoreWindow")) game.warn(CLOSE_FIRST);
		else show();
	}

	// Wrapped so that an argument from a caller can't be taken for the function that shows the
	// window.
	game.showFamilyWindow = () => open();

	/** The gateway knows who belongs to the family. */
	const refreshFamilyCatalog = (): void => {
		if (game.socialReady()) globalThis.HV_TCP?.refreshCatalog();
	};

	/** Shows what is true now. */
	function look(): void {
		refreshFamilyCatalog();
		familyCommand({ type: "familyTick" });
		game.showFamilyWindow();
	}

	// Emptying awaited also disarms a reminder that is still scheduled.
	const forget = (): void => {
		desk.review = undefined;
		awaited = undefined;
		game.family = noFamily();
	};

	game.addFeature({
		actions: [
			{
				id: "family",
				name: "Family",
				icon: "act_heart.png",
				category: "Interaction",
				desc: "Semak atau jawab adoption. Ibu bapa perlu berkahwin, Lv70+, memakai wedding ring dan berada dalam party calon.",
				does() {
					// Comes before look, or the window would open on a question left from an
					// earlier visit.
					desk.review = undefined;
					look();
				},
			},
		],
		commands: { "/family": (more) => !more && look() },
		forPlayer: [
			{
				id: "family",
				label: "Family",
				waits: true,
				does({ serverId, serverCharId }) {
					// Both numbers have to match. With no such candidate review becomes undefined,
					// and the window opens without a question.
					desk.review = game.family.candidates.find(({ id, charId }) => id === serverId && charId === serverCharId);
					refreshFamilyCatalog();
					game.showFamilyWindow();
				},
			},
		],
		enter: forget,
		leave: forget,
		refused({ type, ...command }) {
			if (type !== "familyReply" && type !== "familyAdopt") return;
			// A command left over from another character's session is dropped without a word.
			if ((command as { clientSession?: number }).clientSession === game._characterSession)
				game.warn("Permintaan keluarga tidak dihantar. Semak keadaan semasa.");
		},
		hears: {
			warp: forget,
			disconnect: forget,
			vanish({ id, reason }) {
				if (id === game.charAccountId && reason === FELL) desk.review = undefined;
			},
			familyState({ reason, family }) {
				// Has to come first, since the reminder and the parts read game.family. The redraw
				// stands last for the same reason: it shows the new family and a review that may
				// just have been cleared.
				game.family = family;
				scheduleFamilyExpiry();
				if (reason === "invite") {
					desk.review = undefined;
					game.tell("Jemputan adoption diterima. Buka Action Family untuk menjawab.");
					open(window.openUnasked);
				}
				// A reason without an entry, such as "declined", ends quietly.
				const ended = ENDED[reason];
				if (ended) game.warn(ended);
				window.redraw();
			},
			// Numbers beyond the three listed get the general refusal.
			familyDenied: ({ result }) => game.warn(DENIED[result] ?? "Adoption ditolak oleh server."),
			familyAdopted() {
				desk.review = undefined;
				game.tell("Adoption disahkan oleh server.");
			},
		},
	});
}
