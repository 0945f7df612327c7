// Windows that the menu opens and the world closes: skills, actions, the chat, and the card that tells of a thing.

import type { Container, Control, Rectangle } from "../engine/gui";
import type { Gameplay } from "../game/gameplay";

export interface ChatMessage {
	/** "HH:MM", or the kind of a line that nobody wrote. */
	time: string;
	sender: string;
	text: string;
}

declare module "../game/gameplay" {
	interface Gameplay {
		skillWindow: Rectangle | null;
		actionWindow: Rectangle | null;
		tooltipCard: Control | null;
		tooltipData: unknown;
		_skillRequestPending: boolean;
		_skillXhr: { abort(): void } | null;
		chatContainer: Container | null;
		/** Oldest first. */
		chatHistory: ChatMessage[];
		toggleSkillWindow(): void;
		toggleActionWindow(): void;
		hideTooltipCard(): void;
		setupChatUI(): void;
	}
}

export function installWindows(game: Gameplay): void {
	game.skillWindow = null;
	game.actionWindow = null;
	game.tooltipCard = null;
	game.tooltipData = null;
	game._skillRequestPending = false;
	game._skillXhr = null;
	game.chatContainer = null;
	game.chatHistory = [];
	game.addFeature({
		windows: ["skillWindow", "actionWindow"],
		enter: () => {
			game._skillRequestPending = false;
		},
		leave: () => game.hideTooltipCard(),
	});
	game.toggleSkillWindow = () => {};
	game.toggleActionWindow = () => {};
	game.setupChatUI = () => {};
	game.hideTooltipCard = () => {
		if (game.tooltipCard) game.tooltipCard.isVisible = false;
		game.tooltipData = null;
	};
}
