// Making an account without leaving the game: a form, the gateway's answer, and where to look for the letter that
// confirms the address.

import type { Rectangle, TextBlock } from "../engine/gui";
import { askText } from "../kit/text-input";
import { fitText, type TextLayoutLabel, textLabel, textWidth } from "../kit/text-layout";
import { arrange, box, place } from "../kit/window-kit";
import { type AccountReply, askGateway, replyMessage, succeeded } from "../net/gateway-question";
import { Era } from "../shell/era";
import type { HttpRequest } from "../shell/gateway-http";
import { type LoginScreen, masked, showValue } from "./login";
import { BAND, CALL, curtain, framed, TELLS } from "./look";
import { type Registration, registrationComplaint } from "./registration-rules";

declare module "./login" {
	interface LoginScreen {
		regData: Registration;
		regBackdrop?: Rectangle;
		registerModal?: Rectangle;
		regTxtUser?: TextBlock;
		regTxtPass?: TextBlock;
		regTxtEmail?: TextBlock;
		regStatusTxt?: TextLayoutLabel;
		regSuccessBackdrop?: Rectangle;
		regSuccessModal?: Rectangle;
		popupLine1?: TextBlock;
		popupLine2?: TextBlock;
		popupLine3?: TextLayoutLabel;
		popupLine4?: TextBlock;
		popupLine5?: TextBlock;
		/** Held so that it stays alive until its answer. */
		_activeXhr?: HttpRequest;
		openRegisterModal(): void;
		setRegStatus(message: string, color?: string): void;
		handleApplyWorkflow(): void;
		showRegisterSuccessPopup(username: string, email: string): void;
		buildRegisterModal(): void;
		buildRegisterSuccessModal(): void;
	}
}

const MARGIN = "    ";
const INVITATION = "Sila isi maklumat dan tekan APPLY.";
const FIELD_WIDTH = 740;
const FORM = { width: 1060, height: 760 };
const STATUS = { width: 1000, height: 74 };
/** Where the popup shows the e-mail address. */
const ADDRESS = { width: 740, size: 29, line: 37 };
const POPUP = { width: 980, height: 680 };

const UNREADABLE = "Ralat memproses jawapan database.";
const TAKEN = "Username atau Email telah didaftarkan!";

/** Why a free name and address were not found, if so. The HTTP status says nothing here. */
const checkRefusal = (reply: AccountReply): string | undefined =>
	!reply.body ? UNREADABLE : reply.body.available ? undefined : replyMessage(reply, TAKEN);

const registrationRefusal = (reply: AccountReply): string | undefined =>
	!succeeded(reply)
		? replyMessage(reply, UNREADABLE)
		: reply.body?.success === false
			? replyMessage(reply, TAKEN)
			: undefined;

const emptyForm = (): Registration => ({ username: "", password: "", email: "" });

export function installRegistration(login: LoginScreen): void {
	/** One APPLY and the answers it waits for. CANCEL, a new opening and an APPLY with other values end it. */
	const application = new Era();
	let applying: string | undefined;
	login.regData = emptyForm();

	const stopApplying = (): void => {
		application.begin();
		applying = undefined;
	};

	function showForm(): void {
		const { username, password, email } = login.regData;
		showValue(login.regTxtUser, username, 32, MARGIN, FIELD_WIDTH);
		showValue(login.regTxtPass, masked(password), 42, MARGIN, FIELD_WIDTH);
		showValue(login.regTxtEmail, email, 32, MARGIN, FIELD_WIDTH);
	}

	const fill = (field: keyof Registration, prompt: string) => (): void => {
		askText(prompt, field === "password" ? "" : login.regData[field], (text) => {
			if (!text.trim()) return;
			login.regData[field] = text.trim();
			showForm();
		});
	};

	login.openRegisterModal = () => {
		stopApplying();
		login.regData = emptyForm();
		showForm();
		login.showScreen("register");
		login.setRegStatus(INVITATION);
	};

	login.setRegStatus = (message, color = TELLS.information) => {
		if (!login.regStatusTxt) return;
		login.regStatusTxt.color = color;
		login.regStatusTxt.text = message;
	};

	login.handleApplyWorkflow = () => {
		const form = { ...login.regData };
		const complaint = registrationComplaint(form);
		if (complaint) {
			stopApplying();
			login.setRegStatus(complaint, TELLS.error);
			return;
		}
		// A second tap while the same values are on their way would find the name taken, by the player's own first tap.
		if (applying === JSON.stringify(form)) return;
		const counts = application.begin();
		applying = JSON.stringify(form);
		login.setRegStatus("Menyemak database server...", TELLS.underWay);

		/** Tells what stands in the way; true when nothing does. */
		const passes = (refusal: string | undefined): boolean => {
			if (refusal) {
				stopApplying();
				login.setRegStatus(refusal, TELLS.error);
			}
			return !refusal;
		};
		const { username, email } = form;
		const who = `username=${encodeURIComponent(username)}&email=${encodeURIComponent(email)}`;

		const onRegistered = (reply: AccountReply): void => {
			if (!counts() || !passes(registrationRefusal(reply))) return;
			stopApplying();
			// The fields may hold something else by now.
			login.regData = form;
			login.showRegisterSuccessPopup(username, email);
		};
		const onChecked = (reply: AccountReply): void => {
			if (!counts() || !passes(checkRefusal(reply))) return;
			login._activeXhr = askGateway({ path: "/api/register", body: form, session: false }, onRegistered);
		};
		login._activeXhr = askGateway({ method: "GET", path: `/api/check_reg?${who}`, session: false }, onChecked);
	};

	login.buildRegisterModal = () => {
		const backdrop = curtain("registerBackdrop");
		const window = framed("registerWindow", FORM, 88);
		login.regBackdrop = backdrop;
		login.registerModal = window;
		login.adt!.addControl(backdrop);
		backdrop.addControl(window);
		arrange(login.adt!, window, { ...FORM, upright: 1.1 });
		window.addControl(
			login.createCenteredText("registerHeader", "CREATE NEW ACCOUNT (HALVANE)", FORM.width, 36, TELLS.title, 24, 0),
		);
		const field = (name: string, label: string, top: number, ask: () => void): TextBlock =>
			login.addField(window, name, label, top, ask, FIELD_WIDTH);
		login.regTxtUser = field("regUser", "USER :", 124, fill("username", "Pilih Username Baru:"));
		login.regTxtPass = field("regPass", "PASS :", 236, fill("password", "Pilih Password Baru:"));
		login.regTxtEmail = field("regEmail", "EMAIL :", 348, fill("email", "Masukkan Email Anda:"));
		login.regStatusTxt = textLabel("regStatus", STATUS.width, STATUS.height, 27, TELLS.information, true);
		window.addControl(place(login.regStatusTxt, { ...STATUS, top: 486 }));
		login.setRegStatus(INVITATION);

		const apply = { left: 60, bottom: 50, width: 540, height: 110 };
		const cancel = { right: 60, bottom: 50, width: 370, height: 110 };
		window.addControl(
			login.button("applyButton", "APPLY / SUBMIT", apply, 34, () => login.handleApplyWorkflow(), CALL),
		);
		window.addControl(
			login.button("cancelRegisterButton", "CANCEL", cancel, 34, () => {
				stopApplying();
				login.showScreen("login");
			}),
		);
		showForm();
	};

	login.buildRegisterSuccessModal = () => {
		const backdrop = curtain("registerSuccessBackdrop");
		const window = framed("registerSuccessWindow", POPUP, 92);
		login.regSuccessBackdrop = backdrop;
		login.regSuccessModal = window;
		login.adt!.addControl(backdrop);
		backdrop.addControl(window);
		arrange(login.adt!, window, { ...POPUP, upright: 1.18 });
		const row = (name: string, text: string, size: number, color: string | undefined, top: number): TextBlock => {
			const made = login.createCenteredText(name, text, POPUP.width, size, color, top, 0);
			window.addControl(made);
			return made;
		};
		row("popupHeader", "PENDAFTARAN BERJAYA!", 38, TELLS.success, 26);
		login.popupLine1 = row("popupLine1", "", 30, undefined, 136);
		login.popupLine2 = row("popupLine2", "Pautan pengesahan telah dihantar ke emel anda:", 29, undefined, 200);
		const badge = box("popupBadge", { top: 264, width: 760, height: 82 }, { fill: BAND, round: 24 });
		login.popupLine3 = textLabel("popupLine3", ADDRESS.width, 2 * ADDRESS.line, ADDRESS.size, TELLS.success, true);
		badge.addControl(login.popupLine3);
		window.addControl(badge);
		login.popupLine4 = row("popupLine4", "Sila semak Inbox atau folder Spam anda,", 29, undefined, 364);
		login.popupLine5 = row("popupLine5", "dan klik pautan pengesahan sebelum log masuk!", 29, TELLS.success, 414);
		const ok = { bottom: 46, width: 700, height: 104 };
		window.addControl(login.button("popupOkButton", "OK / KEMBALI KE LOGIN", ok, 33, returnToLogin, CALL));
	};

	login.showRegisterSuccessPopup = (username, email) => {
		const accepted = `Pendaftaran akaun '${username}' diterima!`;
		login.updateCenteredPadding(login.popupLine1!, fitText(accepted, POPUP.width - 40, 30), POPUP.width, 30);
		// A long address takes two lines; a short one stands in the middle of the room for both.
		const shown = `[ ${email} ]`;
		const isShort = textWidth(shown, ADDRESS.size) <= ADDRESS.width - 4;
		place(login.popupLine3!, { width: ADDRESS.width, height: 2 * ADDRESS.line, y: isShort ? ADDRESS.line / 2 : 0 });
		login.popupLine3!.text = isShort ? shown : shown.replace("@", "\n@");
		login.showScreen("regSuccess");
	};

	function returnToLogin(): void {
		const { username } = login.regData;
		login.loginData.username = username;
		login.loginData.password = "";
		login.showPassword();
		login.regData = emptyForm();
		showForm();
		login.showScreen("login");
		login.setLoginStatus(`Akaun '${username}' sedia! Sila sahkan emel & log masuk.`, TELLS.success);
	}
}
