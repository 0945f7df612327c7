// What goes with a letter: the things in its draft, and those in the bag that may still be added.

import { MAIL_RULES } from "../../data/mail-rules";
import { inThousands } from "../../kit/text-layout";
import { itemSignature } from "../../net/features/goods";
import type { Draft } from "../../net/features/mail/state";
import { HV_TCP_DATA } from "../../net/tables";
import { button, list, type Parts, prose, words } from "../../panels/parts";
import { type Desk, type Enclosure, itemRow, type MailView, mailItemText, type Page, PROSE, paged, WIDE } from "./desk";
import { about, feeOf, openDraft } from "./draft";

/**
 * Shows the enclosures of a draft and the bag's remaining items as two lists, and moves amounts
 * between them. A row opens the page of its item, whose button asks for an amount and sends
 * mailAdd or mailRemove. Nothing is changed here: the draft belongs to the server, and the lists
 * are worked out from it and from the game's inventory each time they are built.
 */
const { mailItems } = HV_TCP_DATA.limits;
const MOST_OF_ONE = 65_535;

/** What is left in the bag beside what has been enclosed of it. */
const mailAvailableItems = ({ game }: Desk, { items }: Draft): Enclosure[] =>
	game.serverInventoryItems.flatMap((item) => {
		// Matched by place in the bag, not by kind, so two stacks of the same item are counted
		// apart. With 10 in the bag and 3 enclosed, 7 are left to add.
		const enclosed = items.find(({ index }) => index === item.index)?.amount ?? 0;
		const rest = item.amount - enclosed;
		// A full letter takes no further stack, but one that is already enclosed may still grow.
		const hasRoom = enclosed > 0 || items.length < mailItems;
		// Worn items are left out, as is a stack that is wholly enclosed. The copy carries the
		// rest as its amount, which leaves the inventory itself unchanged.
		return !item.wear && rest > 0 && hasRoom ? { ...item, amount: rest } : [];
	});

export function thingParts(desk: Desk, draft: Draft, view: MailView<"draftItems" | "pick">): Parts {
	const ready = !desk.mailBusy;
	const isPick = view.mode === "pick";
	const row = (source: "bag" | "draft", said: string) => (item: Enclosure) => {
		// The view goes along as it is, with its page, so that coming back from the item finds the
		// list where it was left.
		const show = (): void => desk.turnTo({ mode: "item", source, item, from: view });
		return itemRow(desk, item, `${said}: ${item.amount}`, show, ready);
	};
	const rows = isPick
		? mailAvailableItems(desk, draft).map(row("bag", "Boleh tambah"))
		: draft.items.map(row("draft", "Dilampirkan"));
	const fee = inThousands(feeOf(desk, draft).fee);
	return [
		isPick
			? button("mailTurn", "Lampiran dalam draf", () => desk.turnTo({ mode: "draftItems" }), ready, WIDE)
			: button("mailTurn", "Tambah item / jumlah", () => desk.turnTo({ mode: "pick" }), ready, WIDE),
		list("mailThing", rows, {
			step: 105,
			nothing: isPick ? "Tiada item yang boleh dipilih." : "Belum ada lampiran.",
			...paged(view),
		}),
		words("mailWeight", `Berat lampiran ${draft.weight} /${MAIL_RULES.attachmentWeight} · Caj ${fee} Zeny`),
	];
}

/** Everything about a single thing, and the button that adds it or takes it back. */
export function itemPage(desk: Desk, view: MailView<"item">): Page {
	const { source, item, from } = view;
	const text = source === "bag" ? "Tambah lampiran" : "Buang daripada lampiran";
	// A thing can only be moved while the draft is being edited and no answer is awaited. Items of
	// a received letter get no button at all.
	const mayMove = !desk.mailBusy && openDraft(desk.game) !== undefined;
	return {
		parts: [
			prose("mailItem", mailItemText(item), { perPage: 12, ...paged(view), ...PROSE }),
			source !== "received" && button("mailMove", text, () => mailItemAmount(desk, view), mayMove),
		],
		back: { text: "Kembali", act: () => desk.turnTo(from) },
	};
}

function mailItemAmount(desk: Desk, { source, item }: MailView<"item">): void {
	const { game, window } = desk;
	const draft = openDraft(game);
	if (!draft || desk.mailBusy) return;
	const { index = 0, itemId } = item;
	const isBag = source === "bag";
	// Looked up afresh, because the item in the view dates from when its row was pressed. The same
	// place may hold something else by now, which the comparison of signatures finds out.
	const now = (isBag ? mailAvailableItems(desk, draft) : draft.items).find((one) => one.index === index);
	if (!now || itemSignature(now) !== itemSignature(item)) {
		game.warn("Item berubah. Pilih semula.");
		return;
	}
	// For the bag this is what isn't enclosed yet, for the draft what is enclosed. A rest of 70000
	// would be capped at 65535 for one move.
	const most = Math.min(MOST_OF_ONE, now.amount);
	const answer = (amount: number): void => {
		// The draft's id and token are those from when the prompt was opened, so a late answer
		// names that draft and not a newer one.
		const same = { ...about(draft), index, amount };
		// Adding also says which item is meant, by id and signature; taking back needs only the
		// place and the amount.
		if (isBag) desk.mailCommand({ type: "mailAdd", ...same, itemId, itemSignature: itemSignature(now) });
		else desk.mailCommand({ type: "mailRemove", ...same });
	};
	window.askAmount(`${isBag ? "Tambah lampiran" : "Buang daripada lampiran"} (1–${most}):`, most, answer, {
		refusal: "Jumlah item tidak sah.",
	});
}
