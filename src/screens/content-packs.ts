// The panel beside the log-in window, where the packs of further regions are fetched.

import { publishedManifest } from "../data/content-manifest";
import type { Rectangle } from "../engine/gui";
import { fitText, SMALLEST_TEXT, type TextLayoutLabel, textLabel, wrapText } from "../kit/text-layout";
import { box, dress, type Look, onScreenSize, type Place, panel, place } from "../kit/window-kit";
import { type ContentPack, isPack } from "../shell/content-pack";
import { ContentPacks, type PackProgress } from "../shell/content-packs";
import { publish } from "../shell/globals";
import type { LoginScreen } from "./login";
import { installStarterPacks } from "./starter-packs";

/**
 * The controls of one line on a page. They are made once in buildUI and used again for whichever
 * pack the current page puts there.
 */
interface PackRow {
	button: Rectangle;
	label: TextLayoutLabel;
}

/**
 * These members merge into the class's type. The controls among them stay undefined until buildUI
 * has run.
 */
declare module "../shell/content-packs" {
	interface ContentPacks {
		/** The gateway's list, once it has come. */
		catalog?: { packs?: unknown };
		panel?: Rectangle;
		rows?: PackRow[];
		status?: TextLayoutLabel;
		pagerText?: TextLayoutLabel;
		/** Counts from 0. */
		packPage?: number;
		buildUI(ui: LoginScreen): void;
	}
}

/**
 * Packs on a page, and row buttons made. Neither layout has room for a sixth: it would overlap the
 * pager, at y 235 in the column or at top 362 on the right of the broad panel.
 */
const ROWS = 5;
const MEGABYTE = 1024 * 1024;

/** How the phases of an install are called. */
const PHASES = new Map([
	["queued", "Menunggu"],
	["download", "Memuat turun"],
	["verify", "Semak pek"],
	["install", "Memasang pek"],
	["done", "Pek siap dipasang"],
]);

/**
 * An error shows the first two lines of its wrapped message. A phase that PHASES lacks appears
 * under its own name, and a missing percent counts as 0.
 */
function panelText(progress: PackProgress | undefined): string {
	if (!progress) return "Pilih pek untuk download.";
	const { phase, percent = 0, message } = progress;
	if (phase === "error")
		return wrapText(message, ROW.width - 4, SMALLEST_TEXT)
			.slice(0, 2)
			.join("\n");
	return `${PHASES.get(phase) ?? phase}\n${percent}%`;
}

/**
 * Must agree with WINDOW in login.ts, because the panel is placed and scaled around a window of
 * this size.
 */
const LOGIN = { width: 1140, height: 760 };
const TALL = { width: 510, height: 840 };
const WIDE = { width: LOGIN.width, height: 476 };
const ROW = { width: 454, height: 74 };
const ROW_STEP = 80;
const TEXT_WIDTH = 428;
const GAP = 24;

const WINDOW: Look = { fill: "#fffffff0", border: "#a5adb7", line: 2, round: 12 };
const PLAIN: Look = { fill: "#edf0f3", border: "#a5adb7", line: 1 };
const INSTALLED: Look = { fill: "#e0eddf" };

/** Where the parts stand when the panel is a column, and when it is as broad as the log-in window. */
const column = {
	title: { y: -312, width: ROW.width, height: 40 },
	note: { y: -258, width: ROW.width, height: 76 },
	status: { y: 345, width: ROW.width, height: 76 },
	pager: { y: 258, width: ROW.width, height: 66 },
	row: (index: number): Place => ({ y: -165 + index * ROW_STEP, ...ROW }),
};
const broad = {
	title: { left: 84, top: 48, width: ROW.width, height: 40 },
	note: { left: 84, top: 102, width: ROW.width, height: 76 },
	status: { right: 84, top: 102, width: ROW.width, height: 76 },
	pager: { right: 84, top: 366, width: ROW.width, height: 66 },
	// Index 2 gets top 362 on the left and index 3 starts again at 202 on the right, which leaves
	// the pager free space under index 4.
	row: (index: number): Place =>
		index < 3
			? { left: 84, top: 202 + index * ROW_STEP, ...ROW }
			: { right: 84, top: 202 + (index - 3) * ROW_STEP, ...ROW },
};

export function installContentPacks(): void {
	const packs = new ContentPacks();
	publish("HV_ContentPacks", packs);
	installStarterPacks(packs);

	// Worked out anew on each call, so a list that arrives later counts from the next render. The
	// gateway's array wins even when it is empty, less the entries that fail isPack; otherwise the
	// manifest's packs are used.
	const offered = (): readonly ContentPack[] => {
		const listed = packs.catalog?.packs;
		return Array.isArray(listed) ? listed.filter(isPack) : (publishedManifest()?.packs ?? []);
	};
	// At least 1, so the pager's remainder has no zero divisor; 11 packs give 3 pages.
	const pages = (): number => Math.max(1, Math.ceil(offered().length / ROWS));
	const packInRow = (row: number): ContentPack | undefined => offered()[(packs.packPage ?? 0) * ROWS + row];

	packs.render = () => {
		packs.tellSplash();
		const { progress, rows } = packs;
		if (!rows) return;
		// The gateway's list may be shorter than the one shown before it, so the page is pulled
		// back to the last that exists before the rows are filled.
		packs.packPage = Math.min(packs.packPage ?? 0, pages() - 1);
		packs.pagerText!.text = `Pek ${packs.packPage + 1} / ${pages()}  (Next)`;
		for (const [index, { button, label }] of rows.entries()) {
			const pack = packInRow(index);
			button.isVisible = Boolean(pack);
			if (!pack) continue;
			const isInstalled = packs.isInstalled(pack);
			const news = isInstalled ? "Sudah dipasang" : `Download ${Math.ceil(pack.bytes / MEGABYTE)} MB`;
			label.text = `${fitText(pack.title, TEXT_WIDTH - 4, SMALLEST_TEXT)}\n${news}`;
			dress(button, isInstalled ? INSTALLED : PLAIN);
		}
		packs.status!.text = panelText(progress);
	};

	// The pack is looked up at the press, since a row stands for another pack on each page. A
	// press does nothing while any install is pending. A failure is stored as progress with the
	// phase "error", which render hands to panelText.
	const choose = (row: number): void => {
		const pack = packInRow(row);
		if (!pack || packs.pending.size || packs.isInstalled(pack)) return;
		packs.install(pack).catch((error: Error) => {
			packs.progress = { id: pack.id, title: pack.title, phase: "error", message: error.message };
			packs.render();
		});
	};

	// Needs the surface and the log-in window that it moves aside, so it runs after
	// buildLoginScreen. After an early return `rows` stays unset, and render then stops once it
	// has told the splash.
	packs.buildUI = (ui) => {
		// An app that brings everything has nothing to offer here.
		if (!packs.nativeAvailable() && !offered().length) return;
		const window = panel("packPanel", TALL, WINDOW);
		window.zIndex = 5;
		const label = (name: string, width: number, height: number, centred = false): TextLayoutLabel =>
			textLabel(name, width, height, SMALLEST_TEXT, undefined, centred);
		const title = label("packTitle", ROW.width, 40);
		title.text = "PEK KAWASAN";
		const note = label("packNote", ROW.width, 76);
		note.text = "Data permulaan sudah\ndipasang.";
		packs.status = label("packStatus", ROW.width, 76);
		packs.rows = Array.from({ length: ROWS }, (_, index) => {
			const button = box(`packRow${index}`, ROW, PLAIN);
			const text = label(`packRow${index}Text`, TEXT_WIDTH, 70);
			button.addControl(text);
			ui.bindResponsiveButton(button, () => choose(index));
			return { button, label: text };
		});
		const pager = box("packPager", {}, PLAIN);
		packs.pagerText = label("packPagerText", TEXT_WIDTH, 60, true);
		pager.addControl(packs.pagerText);
		ui.bindResponsiveButton(pager, () => {
			packs.packPage = ((packs.packPage ?? 0) + 1) % pages();
			packs.render();
		});
		for (const part of [title, note, packs.status, ...packs.rows.map(({ button }) => button), pager])
			window.addControl(part);
		packs.panel = window;
		const screen = ui.adt!;
		screen.addControl(window);

		onScreenSize(screen, (width, height) => {
			// The space under the log-in window must exceed 476 + 4 * 24 = 572: a height of 2000
			// leaves 620 and puts the panel below, a height of 1800 leaves 520 and puts it beside.
			const isBelow = (height - LOGIN.height) / 2 > WIDE.height + 4 * GAP;
			const parts = isBelow ? broad : column;
			place(title, parts.title);
			place(note, parts.note);
			place(packs.status!, parts.status);
			place(pager, parts.pager);
			for (const [index, { button }] of packs.rows!.entries()) place(button, parts.row(index));
			const login = ui.loginContainer;
			if (isBelow) {
				place(window, { ...WIDE, y: (LOGIN.height + WIDE.height) / 2 + GAP });
				// It made room beside it when the phone was held across.
				if (login) login.left = "0px";
				return;
			}
			// Both windows shrink by one factor to fit side by side. A width of 1392 gives (1392 -
			// 72) / 1650 = 0.8; the log-in window then moves to -216, and its left edge lies 24
			// inside the screen.
			const scale = Math.min(1, (width - 3 * GAP) / (LOGIN.width + TALL.width));
			place(window, { ...TALL, right: GAP, scale });
			if (!login) return;
			login.scaleX = login.scaleY = scale;
			// Where both are made smaller there is just room for them.
			login.left = `${scale < 1 ? width / 2 - 2 * GAP - (TALL.width + LOGIN.width / 2) * scale : -245}px`;
		});
		// Drawn at once from what is known, so the panel needn't wait for the gateway; the answer
		// draws it again.
		packs.render();
		packs.get("/api/content/catalog").then(
			(catalog) => {
				packs.catalog = catalog;
				packs.render();
			},
			// The packs that the client knows by itself stay listed.
			() => {},
		);
	};
}
