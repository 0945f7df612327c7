// Asks once more before a character is gone for good.

import type { Rectangle } from "../engine/gui";
import { type TextLayoutLabel, textLabel } from "../kit/text-layout";
import { arrange, place } from "../kit/window-kit";
import { askGateway, replyMessage, succeeded } from "../net/gateway-question";
import { Era } from "../shell/era";
import type { CharacterScreens } from "./characters";
import { framed, TELLS } from "./look";

declare module "./characters" {
	interface CharacterScreens {
		deleteConfirmModal?: Rectangle;
		delPromptTxt?: TextLayoutLabel;
		delTargetIndex: number;
		buildDeleteConfirmModal(): void;
		showDeleteConfirmation(slot: number, name: string): void;
	}
}

const SIZE = { width: 760, height: 380, upright: 1.4 };
/** Room for three lines: names and the gateway's refusals may be long. */
const PROMPT = { width: SIZE.width, height: 114 };
const QUESTION = "#7f3237";
const FAILURE = "#ac7373";

export function installCharacterDeletion(screens: CharacterScreens): void {
	screens.delTargetIndex = 0;
	/** Whom the question names. A list that comes meanwhile may hold somebody else in that slot. */
	let named: number | undefined;
	/** One question. What refuses it late writes nothing into the next one: a yes to that would mean somebody else. */
	const question = new Era();

	const say = (text: string, color: string): void => {
		const prompt = screens.delPromptTxt!;
		prompt.color = color;
		prompt.text = text;
	};

	screens.showDeleteConfirmation = (slot, name) => {
		screens.delTargetIndex = slot;
		named = screens.characters[slot]?.char_id;
		question.begin();
		say(`Padam watak '${name}' daripada Slot ${slot + 1}?`, QUESTION);
		screens.deleteConfirmModal!.isVisible = true;
	};

	function deleteTarget(): void {
		const slot = screens.delTargetIndex;
		const character = screens.characters[slot];
		if (!character || character.char_id !== named) {
			screens.deleteConfirmModal!.isVisible = false;
			return;
		}
		say("Memadam watak daripada pangkalan data...", TELLS.underWay);
		const sameAccount = screens.account.stamp();
		const isStillAsked = question.stamp();
		const fail = (text: string): void => {
			if (isStillAsked()) say(text, FAILURE);
		};
		const body = {
			account_id: screens.accountId,
			username: screens.currentUsername,
			char_id: character.char_id || 0,
			slot,
		};
		screens._activeXhr = askGateway({ path: "/api/delete_char", body, session: true }, (reply) => {
			if (!sameAccount()) return;
			if (!succeeded(reply)) return fail(`Ralat server (HTTP ${reply.status})`);
			if (!reply.body) return fail("Ralat data server!");
			if (reply.body.success !== true) return fail(replyMessage(reply, "Gagal memadam watak."));
			console.log(`[CHAR_SELECT] Character in Slot ${slot + 1} deleted from DB!`);
			// A list that came in the meantime may hold another character there.
			if (screens.characters[slot]?.char_id === character.char_id) screens.characters[slot] = null;
			// A list that was asked for before would bring the character back.
			if (screens.isLoading) screens.fetchCharacters();
			screens.deleteConfirmModal!.isVisible = false;
			screens.selectedCharIndex = 0;
			screens.renderCharacterCards();
			screens.updateStatsPanel();
			screens.updateButtonStates();
		});
	}

	screens.buildDeleteConfirmModal = () => {
		const window = framed("deleteConfirmModal", SIZE, 0);
		window.isVisible = false;
		screens.deleteConfirmModal = window;
		screens.adt!.addControl(window);
		arrange(screens.adt!, window, SIZE);
		screens.delPromptTxt = textLabel("deletePrompt", PROMPT.width, PROMPT.height, 30, QUESTION, true);
		window.addControl(place(screens.delPromptTxt, { ...PROMPT, top: 69 }));
		say("Adakah anda pasti mahu memadam watak ini?", QUESTION);
		const at = { bottom: 40, width: 280, height: 70 };
		const remove = { fill: "#f0dfdf", border: FAILURE };
		window.addControl(
			screens.button("YES, DELETEButton", "YES, DELETE", { ...at, left: 60 }, 28, deleteTarget, remove),
		);
		window.addControl(
			screens.button("CANCELButton", "CANCEL", { ...at, right: 60 }, 28, () => {
				question.begin();
				window.isVisible = false;
			}),
		);
	};
}
