// What one reads after a registration: the name that is one's own now, and where to look for the letter that confirms the
// address.

import type { Rectangle, TextBlock } from "../engine/gui";
import { fitText, SMALLEST_TEXT, type TextLayoutLabel, textWidth } from "../kit/text-layout";
import { box, writeWhole } from "../kit/window-kit";
import type { LoginScreen } from "./login";
import { BAND, CALL, notice, popup, TELLS } from "./look";
import { emptyForm } from "./registration-rules";

/**
 * The window and its lines stay undefined until buildRegisterSuccessModal has run.
 * showRegisterSuccessPopup reads popupLine1 and popupLine3 without a check, so the window must be
 * built before it is shown.
 */
declare module "./login" {
	interface LoginScreen {
		regSuccessBackdrop?: Rectangle;
		regSuccessModal?: Rectangle;
		popupLine1?: TextBlock;
		popupLine2?: TextBlock;
		popupLine3?: TextLayoutLabel;
		popupLine4?: TextBlock;
		popupLine5?: TextBlock;
		showRegisterSuccessPopup(username: string, email: string): void;
		buildRegisterSuccessModal(): void;
	}
}

/** Where the popup shows the e-mail address. */
const ADDRESS = { width: 740, size: 29, line: 37 };
const POPUP = { width: 980, height: 680, upright: 1.18 };

export function installRegistered(login: LoginScreen): void {
	// Needs login.adt to be set, since the popup is hung on that screen. The first and third lines
	// start empty and get their text at each showing.
	login.buildRegisterSuccessModal = () => {
		const names = { curtain: "registerSuccessBackdrop", window: "registerSuccessWindow" };
		const { curtain, window } = popup(login.adt!, names, 92, POPUP);
		login.regSuccessBackdrop = curtain;
		login.regSuccessModal = window;
		const row = (name: string, text: string, size: number, color: string | undefined, top: number): TextBlock => {
			const made = login.createCenteredText(name, text, POPUP.width, size, color, top, 0);
			window.addControl(made);
			return made;
		};
		row("popupHeader", "PENDAFTARAN BERJAYA!", 38, TELLS.success, 26);
		login.popupLine1 = row("popupLine1", "", 30, undefined, 136);
		login.popupLine2 = row("popupLine2", "Pautan pengesahan telah dihantar ke emel anda:", 29, undefined, 200);
		const badge = box("popupBadge", { top: 264, width: 760, height: 82 }, { fill: BAND, round: 24 });
		// Two lines of 37 make 74, which leaves 8 of the badge's height of 82 free.
		login.popupLine3 = notice("popupLine3", ADDRESS.width, 2 * ADDRESS.line, ADDRESS.size, TELLS.success);
		badge.addControl(login.popupLine3);
		window.addControl(badge);
		login.popupLine4 = row("popupLine4", "Sila semak Inbox atau folder Spam anda,", 29, undefined, 364);
		login.popupLine5 = row("popupLine5", "dan klik pautan pengesahan sebelum log masuk!", 29, TELLS.success, 414);
		const ok = { bottom: 46, width: 700, height: 104 };
		window.addControl(login.button("popupOkButton", "OK / KEMBALI KE LOGIN", ok, 33, () => returnToLogin(login), CALL));
	};

	login.showRegisterSuccessPopup = (username, email) => {
		const accepted = (name: string): string => `Pendaftaran akaun '${name}' diterima!`;
		// What the sentence leaves for the name at the smallest text size, so that a long name
		// gives way and not the words around it.
		const beside = POPUP.width - 40 - textWidth(accepted(""), SMALLEST_TEXT);
		const first = login.popupLine1!;
		const size = writeWhole(first, accepted(fitText(username, beside, SMALLEST_TEXT)), POPUP.width - 40, 30);
		// The line was built for a size of 30; its padding has to follow the size it was really
		// written in.
		login.updateCenteredPadding(first, first.text, POPUP.width, size);
		// A long address takes two lines.
		const shown = `[ ${email} ]`;
		const room = ADDRESS.width - 4;
		const lines = textWidth(shown, ADDRESS.size) <= room ? [shown] : shown.split(/(?=@)/);
		login.popupLine3!.text = lines.map((line) => fitText(line, room, ADDRESS.size)).join("\n");
		login.showScreen("regSuccess");
	};
}

function returnToLogin(login: LoginScreen): void {
	// Taken out before the form is emptied, because the login field and the status message below
	// both need it. The password is not carried over and has to be typed again.
	const { username } = login.regData;
	login.loginData.username = username;
	login.loginData.password = "";
	login.showPassword();
	login.regData = emptyForm();
	login.showRegistration();
	login.showScreen("login");
	login.setLoginStatus(`Akaun '${username}' sedia! Sila sahkan emel & log masuk.`, TELLS.success);
}
