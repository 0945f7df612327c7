// Writing a letter. The server holds its receiver and what goes with it; the words stay here until it has gone, whatever
// becomes of the server's draft.

import { MAIL_RULES, postage } from "../../data/mail-rules";
import { inThousands } from "../../kit/text-layout";
import { itemSignature } from "../../net/features/goods";
import { type Enclosed, manifest } from "../../net/features/mail/draft";
import type { Draft, MailResult } from "../../net/features/mail/state";
import { isName, isOneLine } from "../../net/player-words";
import { HV_TCP_DATA } from "../../net/tables";
import { utf8 } from "../../net/wire";
import { beside, button, list, type Parts, prose, words } from "../../panels/parts";
import {
	type Desk,
	type Enclosure,
	inbox,
	itemRow,
	itemText,
	type MailView,
	type Page,
	paged,
	type Screens,
} from "./desk";
import { isUnconfirmed, markUnconfirmed } from "./requests";

interface Texts {
	receiver: string;
	title: string;
	body: string;
	zeny: number;
}

/** What the player has looked through before it goes. */
type Review = Texts & { draftId: number; draftToken: number; manifest: Enclosed[] };

declare module "../../game/gameplay" {
	interface Gameplay {
		/** Begins a letter, or goes on with the one that is being written. */
		startMailDraft(receiver?: string): void;
	}
}

type Writing = "compose" | "draftItems" | "pick" | "review" | "item" | "unconfirmed" | "receipt";

export interface Writer {
	screens: Screens<Writing>;
	settled(result: MailResult): void;
	/** Nothing of the letter is wanted any more. */
	forget(): void;
}

const { mailItems, mailTitleBytes, mailBodyBytes, mailMaxZeny } = HV_TCP_DATA.limits;
const MOST_OF_ONE = 65_535;
/** Names and titles are as long as they are, also where two buttons don't fit beside each other. */
const WIDE = { wide: true };

const PROMPTS = {
	receiver: "Nama watak penerima:",
	title: `Tajuk surat (maks.${mailTitleBytes - 1} bait UTF-8):`,
	body: `Isi surat (maks.${mailBodyBytes - 1} bait UTF-8; kosong dibenarkan):`,
};

const FITS: Record<keyof typeof PROMPTS, (text: string) => boolean> = {
	receiver: (text) => !text || isName(text),
	title: (text) => !text || (isOneLine(text) && utf8(text).length < mailTitleBytes),
	body: (text) => !text.includes("\0") && utf8(text).length < mailBodyBytes,
};

/** By the server's number for why something isn't taken. */
const NOT_ATTACHED: Readonly<Record<number, string>> = {
	1: "Lampiran terlalu berat.",
	3: "Slot lampiran penuh.",
	4: "Item ini tidak boleh dihantar.",
};

const nothing = (): Texts => ({ receiver: "", title: "", body: "", zeny: 0 });

export function writerAt(desk: Desk): Writer {
	const { game } = desk;
	let texts = nothing();
	let review: Review | undefined;

	const turn = (view: MailView) => (): void => desk.turnTo(view);
	const compose = turn({ mode: "compose" });
	const openDraft = (): Draft | undefined => {
		const { draft } = game.mailbox;
		return draft?.phase === "editing" ? draft : undefined;
	};
	const about = ({ id, token }: Draft) => ({ draftId: id, draftToken: token });

	game.startMailDraft = (receiver) => {
		const { draft } = game.mailbox;
		if (draft && (!openDraft() || desk.busy)) {
			game.warn("Tunggu status surat semasa selesai.");
			return;
		}
		if (receiver) texts.receiver = receiver;
		review = undefined;
		desk.turnTo({ mode: draft || !isUnconfirmed(game) ? "compose" : "unconfirmed" });
		if (draft || isUnconfirmed(game)) return;
		if (!desk.send({ type: "mailBegin", receiver: texts.receiver })) game.warn("Tunggu operasi surat semasa selesai.");
	};

	/** An answer counts only for the letter that it was meant for. */
	function edit(key: keyof typeof PROMPTS): void {
		const letter = texts;
		const write = (text: string): void => {
			if (letter !== texts || game.mailbox.draft?.phase === "sending") return;
			if (!FITS[key](text)) game.warn("Teks terlalu panjang atau mengandungi aksara tidak sah.");
			else {
				texts[key] = text;
				review = undefined;
			}
		};
		desk.window.ask(PROMPTS[key], write, {
			...{ given: texts[key], empty: true },
			...(key === "body" && { whole: true }),
		});
	}

	function editZeny(): void {
		const letter = texts;
		const write = (zeny: number): void => {
			if (letter !== texts || game.mailbox.draft?.phase === "sending") return;
			texts.zeny = zeny;
			review = undefined;
		};
		desk.window.askAmount(`Jumlah Zeny (0–${mailMaxZeny}):`, mailMaxZeny, write, {
			...{ least: 0, given: String(texts.zeny), refusal: "Jumlah Zeny tidak sah." },
		});
	}

	/** What stands there while nothing can be written. */
	function waiting(): Parts {
		const { draft } = game.mailbox;
		if (draft?.phase === "sending") return [words("mailHint", "Menunggu status penghantaran...")];
		if (draft || desk.busy) return [words("mailHint", draft ? "Membuka draf surat..." : "Menutup draf surat...")];
		return [words("mailHint", "Tiada draf aktif."), button("mailWrite", "Karang", () => game.startMailDraft())];
	}

	const feeOf = (draft: Draft) => postage(texts.zeny, draft.items.length);

	function composeParts(draft: Draft): Parts {
		const { receiver, title, body, zeny } = texts;
		const { recipient, items, weight } = draft;
		const { wallet, dailyCount } = game.mailbox;
		const ready = !desk.busy;
		const isChecked = recipient !== null && recipient.name === receiver;
		const check = isChecked ? `Disahkan: ${recipient.name} · Lv.${recipient.level}` : "Semak penerima";
		const { fee, total } = feeOf(draft);
		const day =
			dailyCount === null
				? `Had harian: ${MAIL_RULES.dailyLimit} surat`
				: `Hari ini: ${dailyCount} /${MAIL_RULES.dailyLimit}`;
		const purse = wallet === null ? "--" : inThousands(wallet);
		return [
			beside(
				button("mailReceiver", `Penerima: ${receiver || "(nama watak)"}`, () => edit("receiver"), ready, WIDE),
				button(
					"mailCheck",
					check,
					() => desk.send({ type: "mailRecipient", ...about(draft), name: receiver }),
					ready && receiver !== "",
					WIDE,
				),
			),
			button("mailSubject", `Tajuk: ${title || "(isi tajuk)"}`, () => edit("title"), ready, WIDE),
			body !== "" && words("mailDraftText", body, { most: 4, plain: true }),
			button("mailText", body ? "Isi surat" : "(tap untuk isi surat)", () => edit("body"), ready, WIDE),
			beside(
				button("mailMoney", `Zeny: ${inThousands(zeny)}`, editZeny, ready, WIDE),
				button(
					"mailThings",
					`Lampiran ${items.length} /${mailItems} · Berat ${weight} /${MAIL_RULES.attachmentWeight}`,
					turn({ mode: "draftItems" }),
					ready,
					WIDE,
				),
			),
			// Not the last one: on a phone it would stand where the letter is then sent.
			button("mailReview", "Semak sebelum hantar", look, ready, WIDE),
			words("mailFee", `Caj pos: ${inThousands(fee)} · Jumlah: ${inThousands(total)} Zeny\n${day} · Baki: ${purse}`),
		];
	}

	const attachedFrom = (draft: Draft, index: number | undefined): number =>
		draft.items.find((item) => item.index === index)?.amount ?? 0;

	const available = (draft: Draft): Enclosure[] =>
		game.serverInventoryItems.flatMap((item) => {
			const attached = attachedFrom(draft, item.index);
			const rest = item.amount - attached;
			const hasRoom = attached > 0 || draft.items.length < mailItems;
			return !item.wear && rest > 0 && hasRoom ? { ...item, amount: rest } : [];
		});

	function thingParts(draft: Draft, view: MailView<"draftItems" | "pick">): Parts {
		const ready = !desk.busy;
		const isPick = view.mode === "pick";
		const row = (source: "bag" | "draft", said: string) => (item: Enclosure) =>
			itemRow(desk, item, `${said}: ${item.amount}`, turn({ mode: "item", source, item, from: view }), ready);
		const rows = isPick
			? available(draft).map(row("bag", "Boleh tambah"))
			: draft.items.map(row("draft", "Dilampirkan"));
		const { weight } = draft;
		return [
			words(
				"mailWeight",
				`Berat lampiran ${weight} /${MAIL_RULES.attachmentWeight} · Caj ${inThousands(feeOf(draft).fee)} Zeny`,
			),
			list("mailThing", rows, {
				...{ perPage: 5, nothing: isPick ? "Tiada item yang boleh dipilih." : "Belum ada lampiran." },
				...paged(view),
			}),
			isPick
				? button("mailTurn", "Lampiran dalam draf", turn({ mode: "draftItems" }), ready, WIDE)
				: button("mailTurn", "Tambah item / jumlah", turn({ mode: "pick" }), ready, WIDE),
		];
	}

	/** Adds something from the bag, or takes it back. */
	function move({ source, item }: MailView<"item">): void {
		const draft = openDraft();
		if (!draft || desk.busy) return;
		const { index = 0, itemId } = item;
		const isBag = source === "bag";
		const now = (isBag ? available(draft) : draft.items).find((one) => one.index === index);
		if (!now || itemSignature(now) !== itemSignature(item)) {
			game.warn("Item berubah. Pilih semula.");
			return;
		}
		const most = Math.min(MOST_OF_ONE, now.amount);
		const answer = (amount: number): void => {
			const same = { ...about(draft), index, amount };
			if (isBag) desk.send({ type: "mailAdd", ...same, itemId, itemSignature: itemSignature(now) });
			else desk.send({ type: "mailRemove", ...same });
		};
		desk.window.askAmount(`${isBag ? "Tambah lampiran" : "Buang daripada lampiran"} (1–${most}):`, most, answer, {
			...{ refusal: "Jumlah item tidak sah." },
			...(most === 1 && { given: "1" }),
		});
	}

	function itemSheet(view: MailView<"item">): Page {
		const { source, item, from } = view;
		const text = source === "bag" ? "Tambah lampiran" : "Buang daripada lampiran";
		const mayMove = !desk.busy && openDraft() !== undefined;
		return {
			parts: [
				prose("mailItem", itemText(item), { perPage: 12, ...paged(view) }),
				source !== "received" && button("mailMove", text, () => move(view), mayMove),
			],
			back: { text: "Kembali", act: turn(from) },
		};
	}

	/** Every change of the draft gives it a new token, and every change of the words ends the review. */
	function isStill({ draftId, draftToken, manifest: things, zeny }: Review): boolean {
		const draft = openDraft();
		const { wallet } = game.mailbox;
		const isThere = ({ index, amount, signature }: Enclosed): boolean => {
			const row = game.serverInventoryItems.find((item) => item.index === index);
			return row !== undefined && !row.wear && row.amount >= amount && itemSignature(row) === signature;
		};
		return (
			draft?.id === draftId &&
			draft.token === draftToken &&
			things.every(isThere) &&
			(wallet === null || postage(zeny, things.length).total <= wallet)
		);
	}

	function look(): void {
		const draft = openDraft();
		if (!draft || desk.busy) return;
		const seen = { ...about(draft), ...texts, manifest: manifest(draft) };
		if (draft.recipient?.name !== texts.receiver) game.warn("Semak nama penerima dahulu.");
		else if (!texts.title.trim()) game.warn("Isi tajuk dan semak panjang surat.");
		else if (!isStill(seen)) game.warn("Beg atau Zeny berubah. Semak lampiran dan caj pos.");
		else {
			review = seen;
			desk.turnTo({ mode: "review" });
		}
	}

	function reviewParts(draft: Draft, seen: Review, view: MailView<"review">): Parts {
		const { receiver, title, body, zeny } = seen;
		const valid = isStill(seen);
		const { fee, total } = feeOf(draft);
		const sum = `Zeny ${inThousands(zeny)} + caj ${inThousands(fee)} = ${inThousands(total)} Zeny`;
		const lines = [`Kepada: ${receiver}`, `Tajuk: ${title}`, "", body || "(Surat kosong)", "", "LAMPIRAN"];
		return [
			prose("mailWhole", [...lines, ...draft.items.map(itemText)].join("\n"), { perPage: 14, ...paged(view) }),
			words("mailSum", valid ? sum : "Beg atau Zeny berubah. Kembali ke draf dan semak semula."),
			button("mailSend", "HANTAR SURAT", () => desk.send({ type: "mailSend", ...seen }), valid && !desk.busy, {
				wide: true,
			}),
		];
	}

	/** A view of the draft, as long as there is one. */
	const drafting =
		<View extends MailView>(parts: (draft: Draft, view: View) => Parts) =>
		(view: View): Page => {
			const draft = openDraft();
			const isForm = view.mode === "compose";
			return {
				parts: draft ? parts(draft, view) : waiting(),
				back: isForm
					? { text: "Inbox", act: () => desk.leave(() => game.showMailWindow(inbox())) }
					: { text: "Draf", act: compose },
			};
		};

	const toInbox = button("mailInbox", "Inbox", () => game.showMailWindow(inbox()));

	return {
		screens: {
			compose: drafting(composeParts),
			draftItems: drafting(thingParts),
			pick: drafting(thingParts),
			review: drafting<MailView<"review">>((draft, view) =>
				review ? reviewParts(draft, review, view) : composeParts(draft),
			),
			item: itemSheet,
			unconfirmed: () => ({
				parts: [
					words(
						"mailHint",
						"Status penghantaran dari sesi terdahulu belum disahkan. Semak dengan penerima sebelum menghantar semula.",
					),
					beside(
						toInbox,
						button("mailAnyway", "Sudah semak, karang", () => {
							markUnconfirmed(game, false);
							game.startMailDraft();
						}),
					),
				],
			}),
			receipt: ({ success }) => ({
				parts: [
					words(
						"mailHint",
						success ? "Surat berjaya dihantar." : "Surat tidak dihantar. Semak beg dan pilih lampiran semula.",
					),
					beside(
						toInbox,
						button("mailAgain", success ? "Surat baharu" : "Karang semula", () => game.startMailDraft(), !desk.busy),
					),
				],
			}),
		},
		forget() {
			texts = nothing();
			review = undefined;
		},
		settled({ kind, success, result = 0, changed }) {
			const shows = (view: MailView): void => {
				if (desk.window.isOpen) desk.turnTo(view);
			};
			if (kind === "begin") {
				if (success || !desk.window.isOpen || desk.view.mode !== "compose") return;
				game.warn("Draf tidak dapat dibuka. Tutup transaksi lain dahulu.");
				game.showMailWindow(inbox());
			} else if (kind === "recipient") {
				if (success) texts.receiver = game.mailbox.draft?.recipient?.name ?? texts.receiver;
				else game.warn("Nama penerima tidak ditemui.");
			} else if (kind === "send") {
				review = undefined;
				// After a refusal the words are there for another attempt.
				if (success) texts = nothing();
				shows({ mode: "receipt", success });
				if (success) game.tell("Surat berjaya dihantar.");
				else game.warn("Surat tidak dihantar. Semak beg sebelum cuba semula.");
			} else if (success) shows({ mode: "draftItems" });
			else if (changed) game.warn("Item berubah. Draf ditutup; semak beg.");
			else game.warn(NOT_ATTACHED[result] ?? "Lampiran ditolak server.");
		},
	};
}
