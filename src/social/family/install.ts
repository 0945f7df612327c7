// The family: who is married to whom, whom a couple can adopt, and what either side reads and answers on the way there.

import { characterData } from "../../data/jobs";
import type { Rectangle } from "../../engine/gui";
import type { Gameplay } from "../../game/gameplay";
import type { NewCommand } from "../../net/commands";
import type { Candidate, Family } from "../../net/features/family";
import { send } from "../../net/network";
import { FELL } from "../../net/unit-kinds";
import { beside, button, list, type Part, type Parts, type Row, words } from "../../panels/parts";
import { socialWindow } from "../../panels/window";
import { clock } from "../../shell/clock";
import { NOT_READY } from "../messaging";

type Order = Omit<NewCommand<"familyTick" | "familyReply" | "familyAdopt">, "ownerCharId">;

declare module "../../game/gameplay" {
	interface Gameplay {
		/** As the session last told it. */
		family: Family;
		familyWindow: Rectangle | null;
		showFamilyWindow(): void;
	}
}

const INVITED = "Jemputan adoption diterima. Buka Action Family untuk menjawab.";
const OVER = "Jemputan adoption telah tamat atau syarat berubah.";

/** What the player reads when it ends without an answer. */
const ENDED: { readonly [Reason in string]?: string } = {
	unconfirmed: "Adoption belum disahkan. Calon mungkin masih memegang jemputan; minta mereka jawab dahulu.",
	expired: OVER,
	"actor-unavailable": OVER,
	"party-changed": OVER,
	death: OVER,
};

/** By the number of the server's refusal; the last one is for all others. */
const DENIED = [
	"Pasangan sudah mempunyai anak.",
	"Kedua-dua ibu bapa mesti mencapai level70.",
	"Calon yang sudah berkahwin tidak boleh diadopt.",
];

const noFamily = (): Family => ({ invite: null, pending: null, relations: {}, candidates: [] });

const isSame = (one: Candidate, other: Candidate): boolean =>
	one.id === other.id && one.charId === other.charId && one.token === other.token;

export function installFamily(game: Gameplay): void {
	/** The player whom one is about to ask. */
	let review: Candidate | undefined;
	/** What a reminder waits for: an invitation or a question that will run out. */
	let awaited: string | undefined;
	game.family = noFamily();

	function order(command: Order): boolean {
		const isReady = command.type === "familyTick" ? game.messagingReady() : game.socialReady();
		if (!isReady) game.warn(NOT_READY);
		const stamps = { ownerCharId: game.charId, clientSession: game._characterSession };
		return isReady && send({ ...command, ...stamps } as NewCommand);
	}

	/** The session ends what has run out only when it is asked. */
	function remind(): void {
		const { invite, pending } = game.family;
		const waits = invite ?? pending;
		const key = invite ? `invite${invite.inviteId}` : pending ? `pending${pending.expires}` : undefined;
		if (key === awaited) return;
		awaited = key;
		if (!waits) return;
		const counts = game.stampServerMap();
		const remember = (): void => {
			if (awaited !== key || !counts()) return;
			awaited = undefined;
			order({ type: "familyTick" });
		};
		game.scheduleGameplayTask(remember, Math.max(1, waits.expires - clock() + 10), true);
	}

	function invitation({ inviteId, parents, canAccept }: NonNullable<Family["invite"]>): Part[] {
		const answer = (accept: boolean) => (): void => void order({ type: "familyReply", inviteId, accept } as Order);
		const isReady = game.socialReady();
		const text = [
			"Jemputan adoption",
			parents.map(({ name }) => name || "Pasangan").join(" & "),
			"",
			"Jika diterima, watak kau menjadi Baby dan hubungan keluarga disimpan oleh server.",
			canAccept
				? "Kedua-dua ibu bapa berada dalam party berdekatan."
				: "Kedua-dua ibu bapa mesti kelihatan dan berada dalam party yang sama.",
		];
		return [
			words("familyInvitation", text.join("\n")),
			beside(
				button("familyDecline", "Tolak", answer(false), isReady),
				button("familyAccept", "Terima adoption", answer(true), isReady && canAccept),
			),
		];
	}

	function waiting(pending: NonNullable<Family["pending"]>): Part[] {
		const text =
			pending.kind === "reply"
				? "Jawapan dihantar. Menunggu pengesahan adoption daripada server."
				: `Jemputan dihantar kepada ${pending.name || "calon anak"}. Menunggu jawapan calon.`;
		const patience = "Jangan hantar berulang kali. Adoption hanya disahkan apabila server menukar watak kepada Baby.";
		return [words("familyWaits", text), words("familyPatience", patience)];
	}

	function question({ id: target, charId, token: candidateToken, name }: Candidate): Part[] {
		const text = [
			`Jemput ${name} sebagai anak?`,
			"",
			"Kedua-dua ibu bapa mesti berkahwin, Lv70+, memakai ring dan berada dalam party calon.",
			"Calon akan menerima jemputan dan perlu memilih Terima sebelum adoption berlaku.",
		];
		const back = (): void => {
			review = undefined;
		};
		const invite = (): void => {
			if (order({ type: "familyAdopt", target, charId, candidateToken } as Order)) back();
		};
		return [
			words("familyQuestion", text.join("\n")),
			beside(
				button("familyBack", "Kembali", back),
				button("familyInvite", "Hantar jemputan", invite, game.socialReady()),
			),
		];
	}

	function everybody(): Parts {
		const { relations, candidates } = game.family;
		const { partner, child } = relations;
		const isReady = game.socialReady();
		const row = (candidate: Candidate): Row => {
			const choose = (): void => {
				review = candidate;
			};
			return {
				...{ key: candidate.token, name: `${candidate.name} — ${characterData.jobName(candidate.class)}` },
				deeds: [{ name: "Choose", text: "Pilih", act: choose, enabled: isReady }],
			};
		};
		const own = [partner && `Pasangan: ${partner.name}`, child && `Anak: ${child.name}`].filter(Boolean).join(" | ");
		return [
			own !== "" && words("familyOwn", own),
			words(
				"familyRules",
				"Adoption: ibu bapa berkahwin, Lv70+, memakai ring dan dalam party calon. Satu anak bagi pasangan.",
			),
			list("familyChild", candidates.map(row), {
				perPage: 6,
				nothing: "Tiada calon yang kelihatan dalam party. Jemput calon ke party dahulu.",
			}),
		];
	}

	function parts(): Parts {
		const { invite, pending, candidates } = game.family;
		if (invite) return invitation(invite);
		if (pending) return waiting(pending);
		// Whoever went and came back is met anew.
		review = review && candidates.find((candidate) => isSame(candidate, review!));
		return review ? question(review) : everybody();
	}

	const window = socialWindow(game, "familyWindow", () => ({ title: "FAMILY", parts: parts() }), {
		closeFirst: "Tutup panel transaksi atau dialog dahulu.",
	});

	const refresh = (): void => {
		if (game.socialReady()) globalThis.HV_TCP?.refreshCatalog();
	};

	game.showFamilyWindow = () => {
		refresh();
		order({ type: "familyTick" });
		window.open();
	};

	const forget = (): void => {
		review = undefined;
		awaited = undefined;
		game.family = noFamily();
	};

	game.addFeature({
		actions: [
			{
				...{ id: "family", name: "Family", icon: "act_heart.png", category: "Interaction" },
				desc: "Semak atau jawab adoption. Ibu bapa perlu berkahwin, Lv70+, memakai wedding ring dan berada dalam party calon.",
				does() {
					review = undefined;
					game.showFamilyWindow();
				},
			},
		],
		commands: { "/family": (more) => !more && game.showFamilyWindow() },
		forPlayer: [
			{
				...{ id: "family", label: "Family" },
				does({ serverId, serverCharId }) {
					review = game.family.candidates.find(({ id, charId }) => id === serverId && charId === serverCharId);
					game.showFamilyWindow();
				},
			},
		],
		enter: forget,
		leave: forget,
		refused({ type, ...command }) {
			if (type !== "familyReply" && type !== "familyAdopt") return;
			if ((command as { clientSession?: number }).clientSession === game._characterSession)
				game.warn("Permintaan keluarga tidak dihantar. Semak keadaan semasa.");
		},
		hears: {
			warp: forget,
			disconnect: forget,
			vanish({ id, reason }) {
				if (id === game.charAccountId && reason === FELL) review = undefined;
			},
			familyState({ reason, family }) {
				game.family = family;
				remind();
				if (reason === "invite") {
					review = undefined;
					const open = (): void => {
						game.tell(INVITED);
						window.open();
					};
					game.openUnasked("familyWindow", open, INVITED);
				}
				const ended = ENDED[reason];
				if (ended) game.warn(ended);
				window.redraw();
			},
			familyDenied: ({ result }) => game.warn(DENIED[result] ?? "Adoption ditolak oleh server."),
			familyAdopted() {
				review = undefined;
				// The gateway knows who belongs to the family; it isn't asked by itself when only the other one has changed.
				refresh();
				game.tell("Adoption disahkan oleh server.");
			},
		},
	});
}
