// What the window shows of the family: whom one is married to, whom a couple can adopt, and what either side reads and
// answers on the way there.

import { characterData } from "../../data/jobs";
import type { Gameplay } from "../../game/gameplay";
import type { NewCommand } from "../../net/commands";
import type { Candidate, Family } from "../../net/features/family/state";
import { beside, button, list, type Part, type Parts, type Row, words } from "../../panels/parts";

/**
 * The order leaves out `ownerCharId`, so nothing in this window has to know for whom it acts;
 * whoever carries out `order` must supply it.
 */
export type Order = Omit<NewCommand<"familyTick" | "familyReply" | "familyAdopt">, "ownerCharId">;

export interface Desk {
	readonly game: Gameplay;
	/** The player whom one is about to ask. */
	review: Candidate | undefined;
	/** True when it has gone out. */
	order(command: Order): boolean;
}

/**
 * The token counts as well as the two ids: the same character under a new token is another
 * candidate, and a question opened for the old one is dropped.
 */
const isSame = (one: Candidate, other: Candidate): boolean =>
	one.id === other.id && one.charId === other.charId && one.token === other.token;

/**
 * The order of the cases is the rule here. An invitation that waits for an answer hides everything
 * else, then comes a request under way, and only without either can a candidate be looked at.
 * Building the parts also writes to the desk, since `review` is checked against the present
 * candidates each time it gets that far.
 */
export function familyParts(desk: Desk): Parts {
	const { invite, pending, candidates } = desk.game.family;
	if (invite) return invitation(desk, invite);
	if (pending) return waiting(pending);
	// Whoever went and came back is met anew.
	const { review } = desk;
	// The candidate is taken from the present list rather than kept from the click, so name and
	// class are the latest. If no entry matches, `review` becomes undefined and the list is shown
	// again.
	desk.review = review && candidates.find((candidate) => isSame(candidate, review));
	return desk.review ? question(desk, desk.review) : everybody(desk);
}

/**
 * `order` is taken off the desk and called on its own, so whoever implements it can't rely on
 * `this`.
 */
function invitation({ game, order }: Desk, { inviteId, parents, canAccept }: NonNullable<Family["invite"]>): Part[] {
	const answer = (accept: boolean) => (): void => void order({ type: "familyReply", inviteId, accept } as Order);
	// Declining needs only a ready connection. Accepting also needs `canAccept`, so somebody whose
	// parents are out of sight can still say no.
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

function question(desk: Desk, { id: target, charId, token: candidateToken, name }: Candidate): Part[] {
	const text = [
		`Jemput ${name} sebagai anak?`,
		"",
		"Kedua-dua ibu bapa mesti berkahwin, Lv70+, memakai ring dan berada dalam party calon.",
		"Calon akan menerima jemputan dan perlu memilih Terima sebelum adoption berlaku.",
	];
	const back = (): void => {
		desk.review = undefined;
	};
	// The question closes only if the order has gone out. Otherwise `review` stays, and the player
	// can press again without choosing anew.
	const invite = (): void => {
		if (desk.order({ type: "familyAdopt", target, charId, candidateToken } as Order)) back();
	};
	return [
		words("familyQuestion", text.join("\n")),
		beside(
			button("familyBack", "Kembali", back),
			button("familyInvite", "Hantar jemputan", invite, desk.game.socialReady()),
		),
	];
}

function everybody(desk: Desk): Parts {
	const { relations, candidates } = desk.game.family;
	const { partner, child } = relations;
	const isReady = desk.game.socialReady();
	const row = (candidate: Candidate): Row => {
		// Choosing sends nothing; it sets `review`, and the next call of `familyParts` turns that
		// into the question.
		const choose = (): void => {
			desk.review = candidate;
		};
		return {
			key: candidate.token,
			name: `${candidate.name} — ${characterData.jobName(candidate.class)}`,
			deeds: [{ name: "Choose", text: "Pilih", act: choose, enabled: isReady }],
		};
	};
	// Whichever of the two is missing is filtered out before joining: with a partner and no child
	// it reads "Pasangan: A" without a trailing bar. With neither it is empty, and the part below
	// becomes false instead of a blank line of words.
	const own = [partner && `Pasangan: ${partner.name}`, child && `Anak: ${child.name}`].filter(Boolean).join(" | ");
	return [
		own !== "" && words("familyOwn", own),
		words(
			"familyRules",
			"Adoption: ibu bapa berkahwin, Lv70+, memakai ring dan dalam party calon. Satu anak bagi pasangan.",
		),
		list("familyChild", candidates.map(row), {
			perPage: 6,
			counted: true,
			nothing: "Tiada calon yang kelihatan dalam party. Jemput calon ke party dahulu.",
		}),
	];
}
