// What somebody else wants of the player: to join, to trade, to be friends. It opens its window by itself, but takes
// nobody away from what they are doing; then it waits until the window is opened.

import { controlOf, isOpen, type WindowName } from "../game/features";
import type { Gameplay } from "../game/gameplay";
import { clock, timeOfDay } from "../shell/clock";

declare module "../game/gameplay" {
	interface Gameplay {
		/** The player has hands and eyes free: no window, no text being typed, no aim and no fight. */
		isIdle(): boolean;
		/** Shows what has come unasked. Where it has to wait, the feature keeps it and shows it whenever its window is opened. */
		openUnasked(window: WindowName, open: () => void, waiting: Waiting): void;
		/** A line in the chat for what waits: its notice is gone before one has looked up from a fight or a text. */
		leaveWord(text: string): void;
	}
}

interface Waiting {
	/** The notice, such as "Jemputan party disimpan." */
	kept: string;
	/** What stands in the chat afterwards: who wants something, and where one answers. */
	word: string;
	/** Its own window shows what one is writing or deciding. */
	isBusy?: boolean;
}

/** A fight isn't over as soon as a blow has landed. */
const CALM_MS = 5000;
/** Whoever walks taps the ground about once a second. */
const WALKING_MS = 1500;
/** Nobody has seen a window before, and a tap there was meant for the ground. */
const UNSEEN_MS = 400;

export function installInvitations(game: Gameplay): void {
	let struck = Number.NEGATIVE_INFINITY;
	const feel = ({ target, source, damage }: { target: number; source: number; damage: number }): void => {
		const own = game.charAccountId;
		if ((target === own || source === own) && target !== source && damage > 0) struck = clock();
	};

	game.isIdle = () =>
		!game.isAnyModalOpen() &&
		!game.pendingSkillTarget &&
		!game.skillCast &&
		!game.attackIntentTarget &&
		clock() - struck > CALM_MS;

	game.leaveWord = (text) => game.appendChatMessage({ time: timeOfDay(), sender: "", text });

	/** A yes to somebody must not come from a finger that was on its way to the land behind. */
	function openUnderFingers(window: WindowName, open: () => void): void {
		const isWalking = clock() - (game.worldTap?.time ?? Number.NEGATIVE_INFINITY) < WALKING_MS;
		open();
		const panel = controlOf(game, window);
		if (!panel || !isWalking) return;
		panel.isEnabled = false;
		const wake = (): void => {
			panel.isEnabled = true;
		};
		game.scheduleGameplayTask(wake, UNSEEN_MS, true);
	}

	game.openUnasked = (window, open, { kept, word, isBusy = false }) => {
		if (!isBusy && isOpen(game, window)) return open();
		if (!isBusy && game.isIdle()) return openUnderFingers(window, open);
		game.warn(`${!isBusy && game.isAnyModalOpen() ? "Tutup panel semasa dahulu. " : ""}${kept}`);
		game.leaveWord(word);
	};

	game.addFeature({ hears: { action: feel, skillHit: feel } });
}
