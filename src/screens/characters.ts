// The characters of an account: which there are, which one is chosen, and its way into the world. The windows around
// this state stand in files of their own: the list, the making of a character and its deletion.

import type { CharacterRecord } from "../data/character-record";
import { TITLE_MUSIC } from "../data/map-music";
import type { AdvancedDynamicTexture } from "../engine/gui";
import { askGateway, replyMessage, succeeded } from "../net/gateway-question";
import { gameNetwork } from "../net/network";
import { Era } from "../shell/era";
import type { HttpRequest } from "../shell/gateway-http";
import { publish } from "../shell/globals";
import { AccountScreen } from "./account-screen";
import { TELLS } from "./look";

export const SLOTS = 3;
const TITLE = "HALVANE ONLINE  |  CHARACTER SELECT  |  Account: ";
/** Time for the last frame of the screens to be drawn before the world takes the machine. */
const CURTAIN_MS = 50;

export class CharacterScreens extends AccountScreen {
	readonly backendUrl = globalThis.HV_SERVER_CONFIG.api;
	/** Held so that it stays alive until its answer. */
	_activeXhr?: HttpRequest;
	/** A list request is under way. */
	isLoading = false;
	/** A character is on its way into the world. */
	isEnteringGame = false;
	currentUsername = "";
	accountId = 0;
	selectedCharIndex = 0;
	characters: (CharacterRecord | null)[] = [null, null, null];
	/** Why the list could not be had; the slots say nothing then. */
	listFailure = "";
	private readonly listRequests = new Era();
	private readonly entries = new Era();
	/** Ends when somebody else logs in: what was asked for before names slots of another account. */
	readonly account = new Era();

	constructor() {
		super(14);
	}

	get fetchGeneration(): number {
		return this.listRequests.number;
	}

	get selected(): CharacterRecord | null {
		return this.characters[this.selectedCharIndex] ?? null;
	}

	init(screen: AdvancedDynamicTexture): void {
		const rule = "=".repeat(50);
		console.log(`${rule}\n[CHAR_SELECT_NO_DB] Initializing Authentic UI (No-DB)...\n${rule}`);
		this.adt = screen;
		screen.useInvalidateRectOptimization = false;
		this.buildCharSelectScreen();
		this.buildCharCreateScreen();
		this.buildDeleteConfirmModal();
		console.log("[CHAR_SELECT_DB] Ready with Live Backend!");
	}

	showScreen(name: "charSelect" | "charCreate", username?: string, accountId?: number): void {
		console.log("[CHAR_SELECT] Navigating to screen:", name);
		if (username && username !== this.currentUsername) {
			this.currentUsername = username;
			this.characters = [null, null, null];
			this.selectedCharIndex = 0;
			this.listFailure = "";
			this.accountId = 0;
			this.account.begin();
		}
		if (accountId && accountId > 0) this.accountId = accountId;
		const isList = name === "charSelect";
		if (this.charSelectContainer) this.charSelectContainer.isVisible = isList;
		if (this.charCreateContainer) this.charCreateContainer.isVisible = !isList;
		if (this.deleteConfirmModal) this.deleteConfirmModal.isVisible = false;
		if (!isList) return;
		this.isEnteringGame = false;
		this.renderCharacterCards();
		this.selectSlot(this.selectedCharIndex);
		this.fetchCharacters();
	}

	fetchCharacters(): void {
		this.isLoading = true;
		const counts = this.listRequests.begin();
		const serial = this.fetchGeneration;
		const username = this.currentUsername;
		console.log(
			`[CHAR_SELECT] Fetching characters for username '${username}' (acc_id: ${this.accountId}, gen: ${serial})...`,
		);
		this.showTitle(`${TITLE}${username} (Loading...)`);
		const body = { account_id: this.accountId, username };
		this._activeXhr = askGateway({ path: "/api/chars", body, session: true }, (reply) => {
			if (!counts()) {
				console.log(`[CHAR_SELECT] Discarding stale fetch response (gen ${serial} vs current ${this.fetchGeneration})`);
				return;
			}
			this.isLoading = false;
			const listed = reply.body?.characters;
			if (!succeeded(reply)) console.error("[CHAR_SELECT] Server returned HTTP error:", reply.status);
			else if (reply.body) console.log("[CHAR_SELECT] Characters loaded:", reply.body);
			else console.error("[CHAR_SELECT] Error parsing chars response:", reply.status);
			if (succeeded(reply) && reply.body?.success === true && Array.isArray(listed)) {
				this.listFailure = "";
				this.characters = listed;
				this.accountId = Number(reply.body.account_id) || this.accountId;
			} else this.listFailure = replyMessage(reply, `Sambungan pelayan gagal (${reply.status}).`);
			this.showTitle(`${TITLE}${username}  |  Server: ${globalThis.HV_SERVER_CONFIG.host}`);
			const first = this.characters.slice(0, SLOTS).findIndex(Boolean);
			if (!this.selected && first >= 0) this.selectedCharIndex = first;
			this.renderCharacterCards();
			this.selectSlot(this.selectedCharIndex);
		});
	}

	async enterSelectedCharacter(): Promise<void> {
		const character = this.selected;
		if (this.isLoading || this.isEnteringGame || !character) return;
		this.isEnteringGame = true;
		const counts = this.entries.begin();
		this.enterBtn?.say("ENTERING...");
		this.enterBtn?.wear({ ink: TELLS.underWay });
		// The gateway hands out what it has: the last stay's state must have reached it first.
		const unsaved = await globalThis.GameplayTest?.finishSaving(character.char_id);
		if (!counts() || !this.isEnteringGame || this.hasGoneBack()) return;
		gameNetwork()!.enter(
			character.char_id,
			(entered) => {
				if (!this.hasGoneBack()) this.leaveForWorld({ ...(entered as CharacterRecord), ...unsaved });
			},
			(message, status) => {
				this.isEnteringGame = false;
				this.updateButtonStates();
				this.showTitle(message, TELLS.error);
				if (status !== 0 && status !== 401 && status < 500) return;
				const login = globalThis.HV_LoginUI ?? globalThis.HVLoginUI;
				login?.showScreen("login");
				login?.setLoginStatus(`${message} Login semula selepas beberapa saat.`, TELLS.error);
			},
		);
	}

	/** Whoever has gone back to the log-in while a character was on its way wants nobody in the world. */
	private hasGoneBack(): boolean {
		if (this.charSelectContainer?.isVisible !== false || this.charCreateContainer?.isVisible) return false;
		const network = gameNetwork()!;
		if (network.mapActive) network.leave(undefined, () => network.stop());
		return true;
	}

	private leaveForWorld(character: CharacterRecord): void {
		console.log("[CHAR_SELECT_NO_DB] Entering Ambrel with character:", character.name);
		globalThis.HV_AudioManager?.stopTitleBGM();
		globalThis.HV_AudioManager?.unloadSound(TITLE_MUSIC);
		console.log(`[AUDIO_MEM] ${TITLE_MUSIC} unloaded via HV_AudioManager before entering gameplay.`);
		setTimeout(() => {
			// The map server's first words may have ended the session already; the log-in screen tells why.
			if (this.hasGoneBack()) return;
			for (const [name, screen] of [
				["charSelect", this.adt],
				["login", globalThis.HV_LoginUI?.adt],
			] as const) {
				try {
					if (screen) screen.rootContainer.isVisible = false;
				} catch (error) {
					console.error(`[ADT_HIDE] Error hiding ${name} adt:`, error);
				}
			}
			const world = globalThis.GameplayTest ?? globalThis.DovezaveWorld;
			world?.init(globalThis.hvScene, globalThis.hvCamera, character);
		}, CURTAIN_MS);
	}
}

export function installCharacterScreens(): CharacterScreens {
	const screens = new CharacterScreens();
	publish("HV_CharSelectUI", screens);
	publish("HVCharSelectUI", screens);
	publish("CharSelect2TestNoDB", screens);
	return screens;
}
