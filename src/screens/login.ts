// The first screen the player meets, and the frame of all account screens: they share its surface, and it decides which
// of them shows.

import type { Control, Rectangle, TextBlock } from "../engine/gui";
import { createScreen } from "../engine/screen";
import { askText } from "../kit/text-input";
import type { TextLayoutLabel } from "../kit/text-layout";
import { arrange, box, dress, line, onScreenSize, picture, place, writeWhole } from "../kit/window-kit";
import { gameNetwork } from "../net/network";
import { publish } from "../shell/globals";
import { AccountScreen } from "./account-screen";
import { BAND, CALL, FIELD, framed, HINT_INK, notice, TELLS, VALUE_INK } from "./look";
import { hangTitleScene } from "./title-scene";

type AccountScreenName = "login" | "register" | "regSuccess" | "charSelect";

/**
 * Two entries are kept, the name and whether to remember it. The password isn't among them.
 */
const SAVED_NAME = "hv_saved_username";
const SAVED_FLAG = "hv_saved_isSaved";
/**
 * Leading spaces that set a text off from the left edge of its box.
 */
export const MARGIN = "    ";
const NAME_HINT = `${MARGIN}Tekan untuk isi Username`;
const PASSWORD_HINT = `${MARGIN}Tekan untuk isi Password`;
const WORD_MARK = { width: 1060, height: 282 };
const FIELD_WIDTH = 820;
const FIELD_MARGIN = 40;
/**
 * LOGIN in content-packs.ts repeats this size and must change with it.
 */
const WINDOW = { width: 1140, height: 760 };

/** One sign for each letter, so that the player sees how much is typed and nobody sees what. */
export const masked = (password: string): string => "•".repeat(Array.from(password).length);

/**
 * Keeps what the player typed and leads from one account screen to the next. The dialogs write to
 * loginData, connect sends it, and the answer adds the account's number before the character list
 * opens. The controls are undefined until init has built them, so most methods that touch them
 * check first.
 */
export class LoginScreen extends AccountScreen {
	/**
	 * Read when the object is made, so HV_SERVER_CONFIG must be set before installLoginScreen
	 * runs.
	 */
	readonly backendUrl = globalThis.HV_SERVER_CONFIG.api;
	/** The password lives here only, for as long as the client runs. */
	readonly loginData: { username: string; password: string; account_id?: number; isSaved: boolean } = {
		username: "",
		password: "",
		account_id: 0,
		isSaved: false,
	};
	loginContainer?: Rectangle;
	userFieldTxt?: TextBlock;
	passFieldTxt?: TextBlock;
	loginStatusTxt?: TextLayoutLabel;
	saveBox?: Rectangle;
	saveCheckmark?: Control;
	diagnosticsButton?: Control;
	private wordMark?: Control;

	constructor() {
		super(12);
	}

	/**
	 * Can be run again, as the former surface is disposed of first. An error in any step is
	 * reported and ends the building there, without reaching the caller.
	 */
	init(): void {
		console.log("[HV_LOGIN_NO_DB] Starting the account screens...");
		try {
			this.adt?.dispose();
			const screen = createScreen("HV_LOGIN_NO_DB_UI", globalThis.hvScene);
			this.adt = screen;
			// The backdrop and the title scene go in first, so that the windows added later are
			// drawn over them.
			screen.addControl(box("accountBackdrop", {}));
			hangTitleScene(screen);
			this.buildLoginScreen();
			globalThis.HV_Diagnostics?.buildUI(this as AccountSurface);
			// After buildLoginScreen, because the panel is hung on the same surface and shifts the
			// log-in window to make room.
			globalThis.HV_ContentPacks?.buildUI(this);
			this.buildRegisterModal();
			this.buildRegisterSuccessModal();
			characterScreens()?.init(screen);
			// Needs the fields and the tick box, which it fills from what was stored; only then is
			// the first screen shown.
			this.loadAccountFromStorage();
			this.showScreen("login");
			void globalThis.HV_AudioManager?.loadSound("error.mp3", "app:///assets/audio/error.mp3");
			console.log("[HV_LOGIN_NO_DB] The account screens are ready.");
		} catch (error) {
			globalThis.HV_Diagnostics?.error(error);
			console.error("[HV_LOGIN_NO_DB_ERROR] Exception in init:", error);
		}
	}

	/**
	 * Sets the visibility of the windows that init built. The diagnostics button and the pack
	 * panel belong to the log-in screen and are hidden with it.
	 */
	showScreen(name: AccountScreenName): void {
		const isLogin = name === "login";
		const packs = globalThis.HV_ContentPacks?.panel;
		if (this.diagnosticsButton) this.diagnosticsButton.isVisible = isLogin;
		if (packs) packs.isVisible = isLogin;
		console.log("[HV_LOGIN_NO_DB] Navigating to screen:", name);
		// The type binds only checked code; a caller that comes through the published globals may
		// pass any string.
		if (!["login", "register", "regSuccess", "charSelect"].includes(name)) return;
		// Characters can't be listed without a name, so the player is sent back to log in. The
		// inner call asks for "login" and so can't come here again.
		if (name === "charSelect" && !this.loginData.username) {
			this.showScreen("login");
			this.setLoginStatus("Sila masukkan akaun dahulu!", TELLS.error);
			return;
		}
		const shown = (control: Control | undefined, isShown: boolean): void => {
			if (control) control.isVisible = isShown;
		};
		shown(this.loginContainer, isLogin);
		shown(this.wordMark, isLogin);
		shown(this.regBackdrop, name === "register");
		shown(this.regSuccessBackdrop, name === "regSuccess");
		const characters = characterScreens();
		// The character windows lie on the same surface and would otherwise stay visible. For
		// "charSelect" their own showScreen decides what is seen.
		if (isLogin) {
			for (const window of [
				characters?.charSelectContainer,
				characters?.charCreateContainer,
				characters?.deleteConfirmModal,
			])
				shown(window, false);
			// The name may have changed while another screen was shown.
			this.showName();
		}
		if (name === "charSelect")
			characters?.showScreen("charSelect", this.loginData.username, this.loginData.account_id ?? 0);
	}

	setLoginStatus(message: string, color: string = TELLS.information): void {
		if (!this.loginStatusTxt) return;
		this.loginStatusTxt.color = color;
		this.loginStatusTxt.tell(message);
	}

	/**
	 * Restores the name but doesn't log in. The name counts only if the flag is exactly "true"; a
	 * blank one is treated as not saved, so the tick goes off too.
	 */
	loadAccountFromStorage(): void {
		try {
			const store = keptSettings();
			const name = store?.getItem(SAVED_FLAG) === "true" ? (store.getItem(SAVED_NAME) ?? "").trim() : "";
			this.loginData.username = name;
			this.loginData.isSaved = Boolean(name);
			this.showName();
			this.showRemembering();
			console.log(
				...(name
					? ["[HV_LOGIN] Loaded saved account from storage:", name]
					: ["[HV_LOGIN] No saved account found. Fresh empty state."]),
			);
		} catch (error) {
			console.error("[HV_LOGIN] Exception in loadAccountFromStorage:", error);
		}
	}

	/**
	 * Stores the name if it is to be remembered and isn't empty; in every other case the stored
	 * name is removed and the flag set to "false". Storage may refuse a write, which is logged and
	 * doesn't stop the log-in.
	 */
	saveAccountToStorage(): void {
		try {
			const store = keptSettings();
			if (!store) return;
			const { username, isSaved } = this.loginData;
			if (isSaved && username) {
				store.setItem(SAVED_NAME, username);
				store.setItem(SAVED_FLAG, "true");
				console.log("[HV_LOGIN] Account saved:", username);
			} else {
				store.removeItem(SAVED_NAME);
				store.setItem(SAVED_FLAG, "false");
				console.log("[HV_LOGIN] Saved account cleared.");
			}
		} catch (error) {
			console.error("[HV_LOGIN] Exception saving account:", error);
		}
	}

	buildLoginScreen(): void {
		const screen = this.adt!;
		const window = framed("loginWindow", WINDOW, 88);
		this.loginContainer = window;
		screen.addControl(window);
		arrange(screen, window, WINDOW);
		this.hangWordMark();

		window.addControl(
			line("loginHeader", `${MARGIN}HALVANE ONLINE : DUSKMERE`, { top: 12, height: 74 }, 36, TELLS.title),
		);
		const badge = box("loginBadge", { left: 60, top: 104, width: 640, height: 46 }, { fill: BAND, round: 23 });
		badge.addControl(line("loginBadgeText", `${MARGIN}SAMBUNGAN GAME MELALUI GATEWAY`, {}, 27, "#8a4f2a"));
		window.addControl(badge);

		this.userFieldTxt = this.addField(window, "user", "USER :", 172, () =>
			askText("Masukkan Username:", this.loginData.username, (text) => {
				this.loginData.username = text.trim();
				this.showName();
				// Keeps the stored name in step with the typed one once the player has chosen to
				// be remembered.
				if (this.loginData.isSaved) this.saveAccountToStorage();
			}),
		);
		// Unlike the name's dialog, this one opens empty, so a password typed before is not shown
		// again.
		this.passFieldTxt = this.addField(window, "pass", "PASS :", 282, () =>
			askText("Masukkan Password:", "", (text) => {
				this.loginData.password = text.trim();
				this.showPassword();
			}),
		);

		const remember = box("rememberRow", { left: 60, top: 394, width: 520, height: 64 });
		this.saveBox = box("saveBox", { left: 0, width: 48, height: 48 }, FIELD);
		this.saveCheckmark = tick();
		this.saveBox.addControl(this.saveCheckmark);
		remember.addControl(this.saveBox);
		remember.addControl(line("saveLabel", "Save Account & Auto Login", { left: 64, width: 456 }, 27));
		// The whole row takes the press, not just the small box. The choice is stored at once,
		// without waiting for a log-in.
		this.bindResponsiveButton(remember, () => {
			this.loginData.isSaved = !this.loginData.isSaved;
			this.showRemembering();
			this.saveAccountToStorage();
		});
		window.addControl(remember);

		const beside = { right: 60, top: 394, width: 450, height: 64 };
		window.addControl(
			this.button("registerButton", "[ + REGISTER ACCOUNT ]", beside, 25, () => this.openRegisterModal()),
		);

		this.loginStatusTxt = notice("loginStatus", 1060, 74, 27, TELLS.information);
		place(this.loginStatusTxt, { top: 486, width: 1060, height: 74 });
		window.addControl(this.loginStatusTxt);
		// Works only once loginStatusTxt is set, since setLoginStatus does nothing without it.
		this.setLoginStatus("Sedia untuk login atau tekan [+ REGISTER ACCOUNT] untuk akaun baru.");

		const below = { bottom: 44, width: 1020, height: 116 };
		window.addControl(this.button("connectButton", "CONNECT / LOGIN", below, 35, () => this.connect(), CALL));

		// Brings the new controls in line with loginData, which outlives them when init runs
		// again.
		this.showName();
		this.showPassword();
		this.showRemembering();
	}

	/** Who empties the name before the answer is asked for it again; one typed since doesn't change who logs in. */
	connect(): void {
		// Copied before the request, so the answer is matched to the name that was sent even if
		// the field changes meanwhile.
		const username = this.loginData.username.trim();
		const password = this.loginData.password.trim();
		if (!username || !password) {
			this.setLoginStatus("Sila masukkan USERNAME dan PASSWORD dahulu!", TELLS.error);
			this.playSound("error.mp3");
			return;
		}
		this.setLoginStatus("Menyemak log masuk...");
		gameNetwork()!.login(
			username,
			password,
			(reply) => {
				// If "ana" was sent and "budi" typed since, "ana" is put back. If the field was
				// emptied, it stays empty, and showScreen then leads back to the log-in.
				if (this.loginData.username) this.loginData.username = username;
				this.loginData.account_id = reply.account_id;
				this.setLoginStatus("Log masuk berjaya!", TELLS.success);
				// Name and account number are set before this and before showScreen, because both
				// read loginData.
				this.saveAccountToStorage();
				this.showScreen("charSelect");
			},
			(message) => {
				this.setLoginStatus(message, TELLS.error);
				this.playSound("error.mp3");
			},
		);
	}

	/** A row with its name and a field that opens the text dialog; gives the field's text. */
	addField(
		window: Rectangle,
		name: string,
		label: string,
		top: number,
		ask: () => void,
		width: number = FIELD_WIDTH,
	): TextBlock {
		window.addControl(line(`${name}Label`, label, { left: 64, top, width: 190, height: 92 }, 34, TELLS.title));
		// With 60 free on the right, the field begins at 1140 - 60 - 820 = 260, just past the
		// label's end at 254.
		const field = box(`${name}Field`, { right: 60, top, width, height: 92 }, FIELD);
		const text = line(`${name}Value`, MARGIN, {}, 32, VALUE_INK);
		field.addControl(text);
		this.bindResponsiveButton(field, ask);
		window.addControl(field);
		return text;
	}

	showName(): void {
		showValue(this.userFieldTxt, this.loginData.username, 32, NAME_HINT);
	}

	showPassword(): void {
		// The signs replace the letters before the text reaches the control; they are drawn larger
		// than a name, at 42 instead of 32.
		showValue(this.passFieldTxt, masked(this.loginData.password), 42, PASSWORD_HINT);
	}

	private showRemembering(): void {
		if (!this.saveBox || !this.saveCheckmark) return;
		this.saveCheckmark.isVisible = this.loginData.isSaved;
		dress(this.saveBox, this.loginData.isSaved ? { fill: "#f4b566", border: "#a8622f" } : FIELD);
	}

	/** The game's name stands in the sky above the window, as large as there is room. */
	private hangWordMark(): void {
		const screen = this.adt!;
		const mark = picture("wordMark", "app:///assets/hv/wordmark.png", { ...WORD_MARK });
		this.wordMark = mark;
		screen.addControl(mark);
		onScreenSize(screen, (width, height) => {
			const sky = (height - WINDOW.height) / 2;
			// The tighter of height and width decides, and the picture isn't enlarged beyond its
			// size. On 1920 by 1080 the sky is 160 high, so the scale is 144 / 282, about 0.51.
			const scale = Math.min(1, (sky - 16) / WORD_MARK.height, (width - 60) / WORD_MARK.width);
			const markHeight = WORD_MARK.height * scale;
			// The mark's middle lies half its height above the window's top edge, plus a gap of
			// half the sky left over, 40 at most. With a sky of 160 and a mark of 144 that is -452
			// - 8 = -460, which leaves 8 above and below.
			place(mark, {
				width: WORD_MARK.width * scale,
				height: markHeight,
				y: -(WINDOW.height + markHeight) / 2 - Math.min(40, (sky - markHeight) / 2),
			});
		});
	}
}

/** Shows what a field holds, as much of it as there is room for, or what it is there for. */
export function showValue(
	block: TextBlock | undefined,
	value: string,
	size: number,
	hint = MARGIN,
	width: number = FIELD_WIDTH,
): void {
	if (!block) return;
	// An empty value shows the hint at 32, whatever size the value would have. The text gets 780
	// of a field 820 wide.
	writeWhole(block, value ? MARGIN + value : hint, width - FIELD_MARGIN, value ? size : 32);
	block.color = value ? VALUE_INK : HINT_INK;
}

/** The texture exists whenever a builder is handed this object. */
type AccountSurface = LoginScreen & { adt: NonNullable<LoginScreen["adt"]> };

/**
 * Looked up at each call, so the character screens may be published after the log-in screen. The
 * second name is used where the first isn't set.
 */
const characterScreens = (): typeof globalThis.HV_CharSelectUI =>
	globalThis.HV_CharSelectUI ?? globalThis.CharSelect2TestNoDB;

/**
 * The host's own store goes before the browser's, and there may be neither. Merely reading
 * localStorage can throw where storage is blocked, so this is called inside a try.
 */
const keptSettings = (): Pick<Storage, "getItem" | "setItem" | "removeItem"> | undefined =>
	globalThis.HV_Storage ?? globalThis.localStorage;

/**
 * Drawn, because the interface's typeface has no such sign that every host shows; of boxes, because a phone's canvas may
 * refuse the GUI's lines, and with them the whole screen.
 */
function tick(): Control {
	const mark = box("saveTick", {});
	// Two strokes make the tick: a short one falling to the right at 45 degrees and a long one
	// rising at 53. Rotation is given in radians, hence the conversion below.
	for (const [x, y, width, degrees] of [
		[-9, 5, 16, 45],
		[3, -1, 29, -53],
	] as const) {
		const stroke = box("saveTickStroke", { x, y, width, height: 5 }, { fill: "#43260f" });
		stroke.rotation = (degrees * Math.PI) / 180;
		// Neither the strokes nor their box catch presses, which are meant for the row around
		// them.
		stroke.isHitTestVisible = false;
		mark.addControl(stroke);
	}
	mark.isHitTestVisible = false;
	return mark;
}

/**
 * All three published names refer to the same object, so state set through one is seen through the
 * others. Nothing is drawn until its init is called.
 */
export function installLoginScreen(): LoginScreen {
	const screen = new LoginScreen();
	publish("HV_LoginUI", screen);
	publish("HVLoginUI", screen);
	publish("HVLoginUI2TestNoDB", screen);
	return screen;
}
