// From the first frame to the log-in screen. Each step waits for the one before and looks its collaborator up only
// then, so the flow runs with any of them absent.

import { Color4 } from "../engine/core";
import { readBytes } from "../engine/files";
import { messageOf } from "./error-text";

export const NIGHT = new Color4(0.05, 0.08, 0.14, 1);

const FONTS = [
	["TahomaBold", "app:///assets/fonts/tahomabd.ttf"],
	["Tahoma", "app:///assets/fonts/tahoma.ttf"],
	["Rajdhani", "app:///assets/fonts/rajdhani.bold.ttf"],
	["ShareTechMono", "app:///assets/fonts/ShareTechMono-Regular.ttf"],
] as const;

/** Registers a typeface with the host's canvas. A face that can't be had is skipped. */
async function loadNativeFont(fontName: string, fontPath: string): Promise<void> {
	try {
		const bytes = await readBytes(fontPath);
		const canvas = globalThis._native?.Canvas;
		if (canvas?.loadTTFAsync) {
			await canvas.loadTTFAsync(fontName, bytes);
			console.log(`[FONT] ${fontName} loaded OK.`);
		} else canvas?.loadTTF?.(fontName, bytes);
	} catch {}
}

export async function runBootFlow(): Promise<void> {
	try {
		for (const [name, path] of FONTS) await loadNativeFont(name, path);
	} catch (error) {
		console.error("[FONT] Error loading fonts:", error);
	}
	try {
		await globalThis.HV_SkillEffects!.loadData();
	} catch (error) {
		console.error(`[HV_EFFECT] ${messageOf(error)}`);
	}
	try {
		await globalThis.HV_EquipmentSprites!.loadData();
	} catch (error) {
		console.error(`[HV_EQUIPMENT] ${messageOf(error)}`);
	}
	await globalThis.HV_ContentPacks?.ensureStarter(globalThis.hvScene);
	try {
		if (globalThis.HV_AudioManager) {
			await globalThis.HV_AudioManager.preloadCoreBgm();
			globalThis.HV_AudioManager.playTitleBGM();
		}
	} catch (error) {
		console.error("[HV_AUDIO] Error initializing title audio:", error);
	}
	globalThis.hvScene.clearColor = NIGHT.clone();
	if (globalThis.HV_LoginUI) {
		console.log("[GAME] Starting Standalone Halvane Online (HV_LoginUI)...");
		globalThis.HV_LoginUI.init();
	} else console.warn("[GAME] No login module found to initialize!");
}
