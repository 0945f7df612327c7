// Letters that have come: their lists, their words, and what they bring.

import { fitText, inThousands, SMALLEST_TEXT } from "../../kit/text-layout";
import type { Letter, LetterHead, MailResult } from "../../net/features/mail/state";
import { beside, button, list, type Parts, prose, type Row, tabs, words } from "../../panels/parts";
import { type Desk, inbox, itemRow, type MailView, paged, type Screens } from "./desk";
import { isUnconfirmed } from "./requests";
import { dateText, expiryText, letterText } from "./words";

const TABS = [
	["0", "Biasa"],
	["1", "Akaun"],
	["2", "Dipulangkan"],
] as const;
const ROWS = 7;
const WIDTH = 980;

const REFUSED = "Operasi surat ditolak. Refresh surat dan semak beg/berat/Zeny.";

type Claim = "mailClaimZeny" | "mailClaimItems";

export interface Letters {
	screens: Screens<"list" | "read" | "confirm" | "attachments">;
	/** Shows a tab, and asks for whatever of it is missing or out of date. */
	look(tab: number, refresh?: boolean): void;
	/** Asks for the list that is waited for, once the server can be asked. */
	catchUp(): void;
	/** A letter has come: what is known of the lists is old. */
	outOfDate(): void;
	settled(result: MailResult): void;
	/** Everything that was to follow is forgotten. */
	stop(): void;
}

export function lettersOn(desk: Desk): Letters {
	const { game } = desk;
	/** The list that is still to be asked for. */
	let wanted: { tab: number; cursor?: number; refresh?: boolean } | undefined;
	let old = new Set<number>();
	/** The letter of which everything is being taken. */
	let emptying: number | undefined;

	/** All that is held of a tab, and where the rest of it begins. */
	function shelfOf(tab: number): { rows: LetterHead[]; next?: number; held: boolean } {
		const pages = game.mailbox.pages[tab] ?? {};
		const rows: LetterHead[] = [];
		for (let cursor = 0; ; cursor = rows.at(-1)!.id) {
			const page = pages[cursor];
			if (!page?.rows.length) return { rows, next: page || !cursor ? undefined : cursor, held: Boolean(pages[0]) };
			rows.push(...page.rows);
			if (page.end) return { rows, held: true };
		}
	}

	function catchUp(): void {
		if (!wanted || !desk.window.isOpen || desk.busy) return;
		const order = wanted;
		wanted = undefined;
		if (desk.send({ type: "mailList", ...order })) old.delete(order.tab);
	}

	function look(tab: number, refresh = false): void {
		desk.turnTo(inbox(tab));
		const isOld = refresh || old.has(tab);
		wanted = isOld || !game.mailbox.pages[tab]?.[0] ? { tab, refresh: isOld } : undefined;
		catchUp();
	}

	function more(tab: number, cursor: number): void {
		wanted = { tab, cursor };
		catchUp();
	}

	function open({ id, tab, token }: LetterHead): void {
		if (desk.send({ type: "mailRead", id, tab, rowToken: token })) desk.turnTo({ mode: "read", id, tab });
	}

	const footer = (): string => {
		const { pending } = game.mailbox;
		if (pending?.uncertain) return "Jawapan surat belum diterima. Log masuk semula untuk semak statusnya.";
		if (isUnconfirmed(game)) return "Penghantaran sesi terdahulu belum disahkan.";
		return "Cache server: sehingga30surat. Padam surat lama dan refresh untuk surat lain.";
	};

	function listParts(view: MailView<"list">): Parts {
		const { tab } = view;
		const { rows, next, held } = shelfOf(tab);
		const ready = !desk.busy;
		const row = (head: LetterHead): Row => ({
			key: head.id,
			name: `${head.read ? "" : "[Belum baca] "}${letterText(head.title)}`,
			note: `${head.sender} · ${dateText(head.receivedAt)}`,
			enabled: ready,
			act: () => open(head),
		});
		const isComing = wanted || game.mailRequest || game.mailbox.pending?.kind === "list";
		const missing = isComing ? "Memuatkan senarai surat..." : "Senarai belum diterima. Tekan Refresh.";
		return [
			tabs("mailTab", TABS, String(tab) as "0", (chosen) => look(Number(chosen))),
			list("mailRow", rows.map(row), {
				...{ perPage: ROWS, nothing: held ? "Tiada surat dalam tab ini." : missing },
				...paged(view),
				more: next === undefined ? undefined : () => more(tab, next),
			}),
			words("mailFooter", footer(), { most: 2 }),
			beside(
				button("mailRefresh", ready ? "Refresh" : "Menunggu...", () => look(tab, true), ready),
				button("mailWrite", "Karang", () => game.startMailDraft(), ready),
			),
		];
	}

	const claim = (type: Claim, { id, tab, token }: Letter): boolean => desk.send({ type, id, tab, detailToken: token });

	function claimAll(letter: Letter): void {
		emptying = letter.id;
		if (!claim(letter.zeny ? "mailClaimZeny" : "mailClaimItems", letter)) emptying = undefined;
	}

	const brings = ({ zeny, items }: Letter): string => `Zeny: ${inThousands(zeny)} · Lampiran: ${items.length}`;

	/** What stands above each letter, and the letter itself once it is there. */
	function opened(id: number): { head: Parts; letter?: Letter } {
		const { headers, details } = game.mailbox;
		const about = headers[id];
		if (!about) return { head: [words("mailHint", "Surat tiada dalam senarai. Refresh inbox.")] };
		const from = fitText(`Daripada: ${about.sender}`, WIDTH, SMALLEST_TEXT);
		const head = [
			words("mailTitle", letterText(about.title), { most: 2 }),
			words("mailSender", `${from}\n${expiryText(about)}`),
		];
		const letter = details[id];
		return letter ? { head, letter } : { head: [...head, words("mailHint", "Memuatkan kandungan surat...")] };
	}

	function readParts(view: MailView<"read">): Parts {
		const { id, tab } = view;
		const { head, letter } = opened(id);
		if (!letter) return head;
		const { zeny, items, token: detailToken } = letter;
		const ready = !desk.busy;
		const ask = (deed: "mailDelete" | "mailReturn") => (): void =>
			desk.turnTo({ mode: "confirm", id, tab, deed, detailToken });
		const holds = zeny > 0 || items.length > 0;
		return [
			...head,
			prose("mailBody", letterText(letter.body) || "(Surat kosong)", { perPage: 8, ...paged(view) }),
			words("mailBrings", brings(letter)),
			beside(
				button("mailZeny", "Ambil Zeny", () => claim("mailClaimZeny", letter), ready && zeny > 0),
				button("mailItems", "Ambil item", () => claim("mailClaimItems", letter), ready && items.length > 0),
				button("mailAll", "Ambil semua", () => claimAll(letter), ready && holds),
			),
			beside(
				button("mailDelete", "Padam", ask("mailDelete"), ready && !holds),
				button("mailAttached", "Lihat lampiran", () => desk.turnTo({ mode: "attachments", id, tab }), items.length > 0),
				button("mailReturn", "Pulangkan", ask("mailReturn"), ready),
			),
		];
	}

	function confirmParts({ id, tab, deed, detailToken }: MailView<"confirm">): Parts {
		const { head, letter } = opened(id);
		if (!letter) return head;
		const back = (): void => desk.turnTo({ mode: "read", id, tab });
		const question =
			deed === "mailDelete" ? "Padam surat ini secara kekal?" : "Pulangkan surat serta lampiran kepada penghantar?";
		const confirm = (): void => {
			if (game.mailbox.details[id]?.token === detailToken) desk.send({ type: deed, id, tab, detailToken });
			else {
				game.warn("Surat berubah. Semak semula.");
				back();
			}
		};
		// Never on the side of the button that has just been pressed.
		const choices = [button("mailNo", "Batal", back), button("mailYes", "SAHKAN", confirm, !desk.busy)];
		return [
			...head,
			words("mailQuestion", `${question}\n${brings(letter)}`, { most: 6 }),
			beside(...(deed === "mailDelete" ? choices : choices.reverse())),
		];
	}

	function attachedParts(view: MailView<"attachments">): Parts {
		const letter = game.mailbox.details[view.id];
		if (!letter) return [words("mailHint", "Lampiran berubah. Buka surat semula.")];
		const rows = letter.items.map((item, at) => ({
			...itemRow(desk, item, `Jumlah: ${item.amount}`, () =>
				desk.turnTo({ mode: "item", source: "received", item, from: view }),
			),
			key: at,
		}));
		return [list("mailThing", rows, { perPage: ROWS, nothing: "Tiada lampiran.", ...paged(view) })];
	}

	return {
		look,
		catchUp,
		screens: {
			list: (view) => ({ parts: listParts(view) }),
			read: (view) => ({
				parts: readParts(view),
				back: { text: "Inbox", act: () => look(view.tab) },
			}),
			confirm: (view) => ({ parts: confirmParts(view) }),
			attachments: (view) => ({
				parts: attachedParts(view),
				back: { text: "Surat", act: () => desk.turnTo({ mode: "read", id: view.id, tab: view.tab }) },
			}),
		},
		outOfDate() {
			old = new Set([0, 1, 2]);
			if (desk.window.isOpen && desk.view.mode === "list") wanted ??= { tab: desk.view.tab, refresh: true };
		},
		stop() {
			wanted = emptying = undefined;
		},
		settled({ kind, success, id = 0 }) {
			const { view } = desk;
			const isRead = desk.window.isOpen && view.mode === "read" && view.id === id;
			const isEmptying = emptying === id;
			emptying = undefined;
			if (!success) game.warn(REFUSED);
			else if (kind === "claimZeny") {
				const letter = game.mailbox.details[id];
				if (isEmptying && isRead && letter?.items.length) claim("mailClaimItems", letter);
			} else if ((kind === "delete" || kind === "return") && desk.window.isOpen)
				look("tab" in view ? view.tab : 0, true);
		},
	};
}
