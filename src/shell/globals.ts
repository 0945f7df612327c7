// Every name under which the host, or a module that looks up late, reaches another module: typed once, here.
// A collaborator may be absent; whoever looks it up skips it then.

import type { FreeCamera, Scene } from "../engine/core";
import type { Diagnostics } from "./diagnostics";
import type { gatewayHttp } from "./gateway-http";
import type { ServerConfig } from "./server-config";
import type { KeyValueStore } from "./storage";
import type { textLayout } from "./text-layout";

/** What the phone host and the desktop host put in place before the bundle runs. Absent means not offered. */
declare global {
	var NativeAudio: NativeAudio | undefined;
	var _hvHttpAvailable: boolean | undefined;
	var _hvTcpAvailable: boolean | undefined;
	var _androidPrefs: Record<string, string> | undefined;
	var _hvContentRoot: string | undefined;
	var _hvInstalledMaps: string[] | undefined;
	var _hvInstalledAudio: string[] | undefined;
	var _hvInstalledPacks: Record<string, string> | undefined;
	var _hvAssetRoots: Record<string, string> | undefined;
	/** A gateway other than the one the bundle was built for. */
	var _hvGatewayHost: string | undefined;
	var _native: { Engine?: unknown; Canvas?: NativeCanvas } | undefined;
	var _nativeKeyboard: { requestTextInput(prompt: string, callback: (text?: string | null) => void): void } | undefined;

	interface NativeAudio {
		/** The message channel: always called with -1 and -1. */
		speak(message: string, rate: number, pitch: number): void;
		loadSound(name: string, bytes: ArrayBuffer): void | Promise<void>;
		play(name: string, volume?: number, loop?: boolean): void;
		stop(name: string): void;
		unloadSound(name: string): void;
	}
	interface NativeCanvas {
		loadTTFAsync?(name: string, bytes: ArrayBuffer): Promise<void>;
		loadTTF?(name: string, bytes: ArrayBuffer): void;
	}
}

/** What the client's own modules publish, in the order of installation. */
declare global {
	var HV_SERVER_CONFIG: ServerConfig;
	var HV_HTTP: typeof gatewayHttp | undefined;
	var HV_Storage: KeyValueStore | undefined;
	var HV_Diagnostics: Diagnostics | undefined;
	/** Advance widths of the interface face, by code point, in thousandths of an em. */
	var HV_FONT_ADVANCES: Readonly<Record<number, number>> | undefined;
	var HV_TextLayout: typeof textLayout | undefined;
	var HV_ContentPacks: { assetPath(path: string): string; ensureStarter(scene: Scene): Promise<void> } | undefined;
	var HV_SkillEffects: { loadData(): Promise<void> } | undefined;
	var HV_EquipmentSprites: { loadData(): Promise<unknown> } | undefined;
	var HV_AudioManager: { preloadCoreBgm(): Promise<void>; playTitleBGM(): void } | undefined;
	var HV_LoginUI: { init(): void } | undefined;
	var hvScene: Scene;
	var hvCamera: FreeCamera;
}

type Published = typeof globalThis;

export function publish<K extends keyof Published & string>(name: K, value: NonNullable<Published[K]>): void {
	(globalThis as Record<string, unknown>)[name] = value;
}
