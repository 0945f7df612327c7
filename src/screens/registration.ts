// Making an account without leaving the game: a form, and the gateway's answer.

import type { Rectangle, TextBlock } from "../engine/gui";
import { askText } from "../kit/text-input";
import type { TextLayoutLabel } from "../kit/text-layout";
import { place } from "../kit/window-kit";
import { type AccountReply, askGateway, replyMessage, succeeded } from "../net/gateway-question";
import { Era } from "../shell/era";
import type { HttpRequest } from "../shell/gateway-http";
import { type LoginScreen, MARGIN, masked, showValue } from "./login";
import { CALL, notice, popup, TELLS } from "./look";
import { emptyForm, type Registration, registrationComplaint } from "./registration-rules";

/**
 * regData is there as soon as installRegistration has run; the controls exist only after
 * buildRegisterModal.
 */
declare module "./login" {
	interface LoginScreen {
		regData: Registration;
		regBackdrop?: Rectangle;
		registerModal?: Rectangle;
		regTxtUser?: TextBlock;
		regTxtPass?: TextBlock;
		regTxtEmail?: TextBlock;
		regStatusTxt?: TextLayoutLabel;
		/** Held so that it stays alive until its answer. */
		_activeXhr?: HttpRequest;
		openRegisterModal(): void;
		/** Writes what has been filled in into the fields. */
		showRegistration(): void;
		setRegStatus(message: string, color?: string): void;
		handleApplyWorkflow(): void;
		buildRegisterModal(): void;
	}
}

const INVITATION = "Sila isi maklumat dan tekan APPLY.";
const FIELD_WIDTH = 740;
const FORM = { width: 1060, height: 760, upright: 1.1 };
const STATUS = { width: 1000, height: 74 };

const UNREADABLE = "Ralat memproses jawapan database.";
const TAKEN = "Username atau Email telah didaftarkan!";

/** Why a free name and address were not found, if so. The HTTP status says nothing here. */
const checkRefusal = (reply: AccountReply): string | undefined =>
	!reply.body ? UNREADABLE : reply.body.available ? undefined : replyMessage(reply, TAKEN);

/**
 * The HTTP status is judged first, then the body. A good status with no body counts as registered,
 * so a 201 with an empty answer still leads to the success popup; only an explicit success of
 * false refuses it.
 */
const registrationRefusal = (reply: AccountReply): string | undefined =>
	!succeeded(reply)
		? replyMessage(reply, UNREADABLE)
		: reply.body?.success === false
			? replyMessage(reply, TAKEN)
			: undefined;

export function installRegistration(login: LoginScreen): void {
	/** One APPLY and the answers it waits for. CANCEL, a new opening and an APPLY with other values end it. */
	const application = new Era();
	// The form under way as JSON, or undefined when none is. It is set right after
	// application.begin() and cleared by stopApplying, so the two stay in step.
	let applying: string | undefined;
	login.regData = emptyForm();

	// Beginning a new era without keeping its test makes the answers of the one before count no
	// more.
	const stopApplying = (): void => {
		application.begin();
		applying = undefined;
	};

	// The fields are drawn from regData and never read back, so whoever changes regData has to
	// call this afterwards.
	login.showRegistration = () => {
		const { username, password, email } = login.regData;
		showValue(login.regTxtUser, username, 32, MARGIN, FIELD_WIDTH);
		showValue(login.regTxtPass, masked(password), 42, MARGIN, FIELD_WIDTH);
		showValue(login.regTxtEmail, email, 32, MARGIN, FIELD_WIDTH);
	};

	// The password question opens empty instead of offering the old one. A blank answer leaves the
	// value as it was, and " seri_1 " is kept as "seri_1".
	const fill = (field: keyof Registration, prompt: string) => (): void => {
		askText(prompt, field === "password" ? "" : login.regData[field], (text) => {
			if (!text.trim()) return;
			login.regData[field] = text.trim();
			login.showRegistration();
		});
	};

	login.openRegisterModal = () => {
		// Ended before the form is emptied, or a late answer could put the old values back and
		// open the popup.
		stopApplying();
		login.regData = emptyForm();
		login.showRegistration();
		login.showScreen("register");
		login.setRegStatus(INVITATION);
	};

	login.setRegStatus = (message, color = TELLS.information) => {
		// Before the window is built there is nowhere to write, and the message is dropped.
		if (!login.regStatusTxt) return;
		login.regStatusTxt.color = color;
		login.regStatusTxt.tell(message);
	};

	login.handleApplyWorkflow = () => {
		// A copy, because the player can go on changing regData while the gateway is asked. The
		// check, the registration and the popup all use these same values.
		const form = { ...login.regData };
		const complaint = registrationComplaint(form);
		if (complaint) {
			// Values that break a rule also end an application already under way, so its answer
			// can't overwrite this complaint.
			stopApplying();
			login.setRegStatus(complaint, TELLS.error);
			return;
		}
		// A second tap while the same values are on their way would find the name taken, by the player's own first tap.
		if (applying === JSON.stringify(form)) return;
		// Ends the application before it: if seri_1 is still being checked when seri_2 is applied
		// for, the answer for seri_1 finds its own counts() false.
		const counts = application.begin();
		applying = JSON.stringify(form);
		login.setRegStatus("Menyemak database server...", TELLS.underWay);

		/** Tells what stands in the way; true when nothing does. */
		const passes = (refusal: string | undefined): boolean => {
			// Stopping clears applying too, so the player may send the very same values again
			// after a refusal.
			if (refusal) {
				stopApplying();
				login.setRegStatus(refusal, TELLS.error);
			}
			return !refusal;
		};
		const { username, email } = form;
		const who = `username=${encodeURIComponent(username)}&email=${encodeURIComponent(email)}`;

		const onRegistered = (reply: AccountReply): void => {
			if (reply.body) console.log("[BACKGROUND RESULT]", reply.body);
			else console.error("[BACKGROUND PARSE ERR]", reply.status);
			// counts() has to come first, since passes writes the status and would otherwise tell
			// of an application that was given up. The result is logged above in either case.
			if (!counts() || !passes(registrationRefusal(reply))) return;
			stopApplying();
			// The fields may hold something else by now.
			login.regData = form;
			login.showRegisterSuccessPopup(username, email);
		};
		// The first of two steps: only when name and address are free does it send the
		// registration. The password goes out with that second request and is not part of the
		// check.
		const onChecked = (reply: AccountReply): void => {
			if (!reply.body) console.error("[PARSE ERROR]", reply.status);
			if (!counts() || !passes(checkRefusal(reply))) return;
			console.log("[DB CHECK OK]", username);
			console.log("[BACKGROUND] Registering...");
			login._activeXhr = askGateway({ path: "/api/register", body: form, session: false }, onRegistered);
		};
		login._activeXhr = askGateway({ method: "GET", path: `/api/check_reg?${who}`, session: false }, onChecked);
	};

	// Needs login.adt. It comes before the first use of the window, while the form's data may
	// already exist without it.
	login.buildRegisterModal = () => {
		const { curtain, window } = popup(login.adt!, { curtain: "registerBackdrop", window: "registerWindow" }, 88, FORM);
		login.regBackdrop = curtain;
		login.registerModal = window;
		window.addControl(
			login.createCenteredText("registerHeader", "CREATE NEW ACCOUNT (HALVANE)", FORM.width, 36, TELLS.title, 24, 0),
		);
		const field = (name: string, label: string, top: number, ask: () => void): TextBlock =>
			login.addField(window, name, label, top, ask, FIELD_WIDTH);
		login.regTxtUser = field("regUser", "USER :", 124, fill("username", "Pilih Username Baru:"));
		login.regTxtPass = field("regPass", "PASS :", 236, fill("password", "Pilih Password Baru:"));
		login.regTxtEmail = field("regEmail", "EMAIL :", 348, fill("email", "Masukkan Email Anda:"));
		login.regStatusTxt = notice("regStatus", STATUS.width, STATUS.height, 27, TELLS.information);
		window.addControl(place(login.regStatusTxt, { ...STATUS, top: 486 }));
		login.setRegStatus(INVITATION);

		// The two buttons share the width of 1060: APPLY ends at 60 + 540 = 600 and CANCEL starts
		// at 1060 - 60 - 370 = 630.
		const apply = { left: 60, bottom: 50, width: 540, height: 110 };
		const cancel = { right: 60, bottom: 50, width: 370, height: 110 };
		window.addControl(
			login.button("applyButton", "APPLY / SUBMIT", apply, 34, () => login.handleApplyWorkflow(), CALL),
		);
		window.addControl(
			login.button("cancelRegisterButton", "CANCEL", cancel, 34, () => {
				// Without this, an answer arriving after CANCEL could still open the success popup
				// over the login screen.
				stopApplying();
				login.showScreen("login");
			}),
		);
		login.showRegistration();
	};
}
