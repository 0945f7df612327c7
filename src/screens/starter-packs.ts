// The splash that stands until the packs without which nothing can be played are there.

import type { Scene } from "../engine/core";
import type { Rectangle } from "../engine/gui";
import { createScreen } from "../engine/screen";
import { type TextLayoutLabel, textLabel } from "../kit/text-layout";
import { box, centredLine, onScreenSize, panel, picture, place } from "../kit/window-kit";
import { clock } from "../shell/clock";
import type { ContentPacks, PackProgress } from "../shell/content-packs";

declare module "../shell/content-packs" {
	interface ContentPacks {
		/** The splash's text, while there is a splash. */
		bootstrapStatus?: TextLayoutLabel;
		ensureStarter(scene: Scene): Promise<void>;
		/** Writes how far the install has come on the splash, where there is one. */
		tellSplash(): void;
	}
}

const SPLASH_STANDS = 1000;
const PICTURE_SHAPE = 16 / 9;

/** How the phases of an install are called where there is little room. */
const PHASES = new Map([
	["queued", "Menunggu"],
	["download", "Download"],
	["verify", "Semak fail"],
	["install", "Memasang"],
	["done", "Siap"],
]);

function splashText({ title, phase, percent = 0 }: PackProgress): string {
	const word = PHASES.get(phase) ?? phase;
	return `${title}\n${word} ${percent}%\nDownload boleh disambung jika terputus.`;
}

function buildSplash(scene: Scene): { status: TextLayoutLabel; retry: Rectangle; dispose(): void } {
	const screen = createScreen("STARTER_PACKS_UI", scene);
	const backdrop = panel("starterBackdrop", {}, { line: 1 });
	const art = picture("starterPicture", "app:///assets/hv/Duskmere_name.jpg", {});
	backdrop.addControl(art);
	const footer = box("starterFooter", { bottom: 0, height: 180 }, { fill: "#303030dd", border: "#303030dd", line: 1 });
	const status = textLabel("starterStatus", 1000, 154, 32, "#ffffff", true);
	footer.addControl(status);
	backdrop.addControl(footer);
	const retry = panel("starterRetry", {}, { fill: "#dce8f3", border: "#416786", line: 2 });
	retry.addControl(centredLine("starterRetryText", "SAMBUNG DOWNLOAD", 500, 30));
	retry.hoverCursor = "pointer";
	retry.isVisible = false;
	backdrop.addControl(retry);
	screen.addControl(backdrop);

	onScreenSize(screen, (width, height) => {
		// The picture covers the screen from its top on, where the game's name is, unless the name would be cut.
		const isUpright = width < height * 1.2;
		const wide = isUpright ? width : Math.max(width, height * PICTURE_SHAPE);
		place(art, { width: wide, height: wide / PICTURE_SHAPE, ...(isUpright ? {} : { top: 0 }) });
		backdrop.background = backdrop.color = isUpright ? "#1b1a2b" : "#ffffff";
		// On a phone held upright there is room for letters that one can read there.
		const scale = isUpright ? 1.6 : 1;
		place(footer, { bottom: 0, height: 180 * scale });
		place(status, { width: isUpright ? 720 : 1000, height: 154, scale });
		place(retry, { bottom: 200 * scale, width: 500, height: 80, scale });
	});
	return { status, retry, dispose: () => screen.dispose() };
}

const tapped = (button: Rectangle): Promise<void> =>
	new Promise((done) => {
		button.isVisible = true;
		button.onPointerUpObservable.addOnce(() => {
			button.isVisible = false;
			done();
		});
	});

export function installStarterPacks(packs: ContentPacks): void {
	packs.tellSplash = () => {
		const { bootstrapStatus, progress } = packs;
		if (bootstrapStatus && progress && progress.phase !== "error") bootstrapStatus.text = splashText(progress);
	};

	packs.ensureStarter = async (scene) => {
		const starters = globalThis.HV_STARTER_MANIFEST;
		if (!starters || !packs.nativeAvailable()) return;
		const since = clock();
		const splash = buildSplash(scene);
		packs.bootstrapStatus = splash.status;
		splash.status.text = "Menyiapkan Halvane Online...";
		try {
			for (const pack of starters)
				while (!packs.isInstalled(pack)) {
					try {
						await packs.install(pack);
					} catch (error) {
						splash.status.text = `${(error as Error).message}\nTekan sambung untuk cuba lagi.`;
						await tapped(splash.retry);
					}
				}
			const left = SPLASH_STANDS - (clock() - since);
			if (left > 0) await new Promise((done) => setTimeout(done, left));
		} finally {
			packs.bootstrapStatus = undefined;
			splash.dispose();
		}
	};
}
