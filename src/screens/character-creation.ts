// Making a character: the window around its looks and its traits, and the gateway's answer.

import type { Rectangle } from "../engine/gui";
import type { TextLayoutLabel } from "../kit/text-layout";
import { arrange, type Standing, stand } from "../kit/window-kit";
import { type AccountReply, askGateway, replyMessage, succeeded } from "../net/gateway-question";
import type { CharacterScreens } from "./characters";
import { installCreationLooks, LOOKS, SLIM_LOOKS } from "./creation-looks";
import { installCreationTraits, SLIM_TRAITS, TRAITS } from "./creation-traits";
import { framed, notice, TELLS } from "./look";
import { type CreateState, creationRequest, nameComplaint, newCharacter } from "./new-character";

/**
 * These members are merged into the class for the type checker only. `installCharacterCreation` or
 * the two installers it calls must have assigned them before `init` runs, since `init` calls
 * `buildCharCreateScreen`.
 */
declare module "./characters" {
	interface CharacterScreens {
		createState: CreateState;
		charCreateContainer?: Rectangle;
		createTitleTxt?: TextLayoutLabel;
		buildCharCreateScreen(): void;
		openCharCreation(slot: number): void;
		saveCreatedCharacter(): void;
	}
}

/**
 * Picks the refusal by two questions: did HTTP succeed, and was there a readable body? A body's
 * own message is preferred, with a fallback text. Without a body, a success status is reported as
 * unreadable data, while a failure names its status, as in "Ralat server (HTTP 500)".
 */
const creationRefusal = (reply: AccountReply): string => {
	if (succeeded(reply))
		return reply.body ? replyMessage(reply, "Gagal mencipta watak!") : "Ralat memproses data server!";
	return reply.body ? replyMessage(reply, "Gagal menghubungi database.") : `Ralat server (HTTP ${reply.status})`;
};

export function installCharacterCreation(screens: CharacterScreens): void {
	screens.createState = newCharacter(0);
	installCreationLooks(screens);
	installCreationTraits(screens);

	// The window's title doubles as its status line, so a complaint replaces the heading until the
	// next `say`. It needs `createTitleTxt`, which `buildCharCreateScreen` sets before its own
	// first call.
	const say = (text: string, color: string = TELLS.error): void => {
		screens.createTitleTxt!.color = color;
		screens.createTitleTxt!.tell(text);
	};

	screens.openCharCreation = (slot) => {
		// A new state for each opening, so nothing typed or chosen in an abandoned attempt carries
		// over. Slots count from 0 here and from 1 in the title: slot 2 reads "Slot 3".
		screens.createState = newCharacter(slot);
		screens.createDirection = 0;
		say(`CREATE NEW CHARACTER - Slot ${slot + 1}`, TELLS.title);
		screens.nameDisplayTxt!.text = "";
		screens.showLookChoices();
		screens.updateStatDisplays();
		screens.updateCreatePreview();
		screens.showScreen("charCreate");
	};

	screens.saveCreatedCharacter = () => {
		// Kept in a constant because `openCharCreation` may replace `createState` before the
		// answer comes. The reply must still fill the slot it was asked for.
		const { slotIndex: slot } = screens.createState;
		const name = screens.createState.name.trim();
		const complaint = nameComplaint(name);
		if (complaint) return say(complaint);
		const who = { account_id: screens.accountId, username: screens.currentUsername };
		const body = { ...who, ...creationRequest(screens.createState) };
		say(`Mencipta watak '${name}' dalam pangkalan data...`, TELLS.information);
		console.log("[CHAR_SELECT] Creating character via DB API:", body);
		// Taken before the request goes out. `showScreen` begins a new `account` era when another
		// username arrives, and an answer belonging to the earlier account is then dropped before
		// it can touch the slots.
		const sameAccount = screens.account.stamp();
		screens._activeXhr = askGateway({ path: "/api/create_char", body, session: true }, (reply) => {
			if (!sameAccount()) return;
			if (succeeded(reply)) {
				if (reply.body) console.log("[CHAR_SELECT] Create char response:", reply.body);
				else console.error("[CHAR_SELECT] Parse error in create_char:", reply.status);
			}
			const made = reply.body?.char;
			// A good HTTP status is not enough: the body must also say `success: true` and carry
			// the new character. Otherwise the window stays open with the reason in its title, and
			// the player's entries are kept for another try.
			if (!succeeded(reply) || reply.body?.success !== true || !made) {
				say(creationRefusal(reply));
				return;
			}
			// Stored before the visibility check below, so the character is in its slot even if no
			// window is brought forward.
			screens.characters[slot] = made as (typeof screens.characters)[number];
			console.log(`[CHAR_SELECT] Character '${name}' saved to DB successfully!`);
			// Who has gone back to the log-in meanwhile is not called back.
			if (!screens.charCreateContainer!.isVisible && !screens.charSelectContainer!.isVisible) return;
			// Must precede `showScreen`, which draws the cards and selects whatever
			// `selectedCharIndex` holds. It also fetches the list again, so the record stored
			// above only bridges the time until that answer.
			screens.selectedCharIndex = slot;
			screens.playSound();
			screens.showScreen("charSelect");
		});
	};

	screens.buildCharCreateScreen = () => {
		const window = framed("charCreateWindow", {}, 72);
		window.isVisible = false;
		screens.charCreateContainer = window;
		screens.adt!.addControl(window);
		const title = notice("createTitle", 1920, 72, 28, TELLS.title, false);
		screens.createTitleTxt = title;
		say("CREATE NEW CHARACTER - Slot 1", TELLS.title);
		// One array shared by both builders and both arrangements. The `taken` hooks pass it to
		// `stand` with false for the wide window and true for the upright one.
		const inside: Standing[] = [];
		const looks = screens.buildCreateLooks(inside);
		const traits = screens.buildCreateTraits(() => screens.showScreen("charSelect"), inside);
		for (const part of [title, looks, traits]) window.addControl(part);
		// Looked up by the window's name plus "Band", so renaming the window above means changing
		// this string too.
		const band = window.getChildByName("charCreateWindowBand")!;
		arrange(
			screens.adt!,
			window,
			{
				width: 2000,
				height: 940,
				parts: [
					[band, { top: 10, height: 62 }],
					[title, { left: 40, top: 5, width: 1920, height: 72 }],
					[looks, { ...LOOKS, left: 27, bottom: 22 }],
					[traits, { ...TRAITS, right: 27, bottom: 22 }],
				],
				taken: () => stand(inside, false),
			},
			{
				width: 760,
				height: 1396,
				upright: 1.6,
				parts: [
					[band, { top: 10, height: 80 }],
					[title, { left: 28, top: 14, width: 700, height: 72 }],
					[looks, { ...SLIM_LOOKS, top: 98 }],
					[traits, { ...SLIM_TRAITS, bottom: 14 }],
				],
				taken: () => stand(inside, true),
			},
		);
	};
}
