// The quest that is followed, on the screen while one plays: what is to be done, how much of it is, and the time left.

import type { Rectangle } from "../engine/gui";
import type { Gameplay } from "../game/gameplay";
import { RIGHT_COLUMN } from "../kit/notice-place";
import { isSlim, SLIM } from "../kit/slim";
import { fitText, LINE, SMALLEST_TEXT, type TextLayoutLabel, textLabel, textWidth } from "../kit/text-layout";
import { onScreenSize, panel, place } from "../kit/window-kit";
import type { Quest } from "../net/features/quests";
import { objectiveCount, objectiveName, questRemaining, questTitle } from "./texts";

declare module "../game/gameplay" {
	interface Gameplay {
		questTracker: Rectangle | null;
	}
}

const LINES = 5;
const EDGE = 15;
/** A label leaves so much of its width free. */
const SPARE = 4;
const LOOK = { fill: "#303030dd", border: "#999999", line: 1, round: 10 };
/** Below the small map and the menu. */
const USUAL = { right: 20, top: RIGHT_COLUMN.bottom + 10, width: 500, height: 190 };
/** Below the character's box and what has befallen it, beside the small map. Further down people stand, and their marks. */
const UPRIGHT = { left: SLIM.side, width: 260, widest: 476 };
const LOWEST = 416;
const FEWEST_LINES = 2;

const linesBelow = (top: number): number =>
	Math.min(LINES, Math.max(FEWEST_LINES, Math.floor((LOWEST - top - EDGE) / LINE)));

function trackerLines(quest: Quest, room: number): string[] {
	const counted = quest.objectives.map((one) => `${objectiveName(one)}: ${objectiveCount(one)}`);
	return [
		questTitle(quest),
		...(counted.length ? counted : ["Ikut dialog NPC."]),
		...(quest.expireTime ? [questRemaining(quest)] : []),
	].map((line) => fitText(line, room, SMALLEST_TEXT));
}

interface Followed {
	quest(): Quest | undefined;
	open(quest: number): void;
}

/** Gives what brings it up to date; the screen is painted anew only when something in it has changed. */
export function installTracker(game: Gameplay, followed: Followed): () => void {
	let label: TextLayoutLabel;
	let isUpright = false;
	let shown = "";
	let hadPortrait = false;
	game.questTracker = null;

	function build(): void {
		const box = panel("questTracker", { width: USUAL.width, height: LINE }, LOOK);
		label = textLabel("questTrackerText", USUAL.width - 2 * EDGE, LINES * LINE, SMALLEST_TEXT, "#ffffff");
		box.addControl(label);
		game.bindTouchButton(box, () => {
			const quest = followed.quest();
			if (quest && game.socialReady()) followed.open(quest.id);
		});
		box.isVisible = false;
		game.mainHudGroup!.addControl(box);
		game.questTracker = box;
		onScreenSize(game.hudAdt!, (width) => {
			isUpright = isSlim(width);
			shown = "";
			renderQuestTracker();
		});
	}

	function renderQuestTracker(): void {
		const box = game.questTracker;
		if (!box) return;
		hadPortrait = Boolean(game.npcCutinGroup);
		// A large picture fills a phone held upright, and is moved by its upper edge.
		const quest = isUpright && hadPortrait ? undefined : followed.quest();
		const top = isUpright ? game.belowBuffs() : USUAL.top;
		const most = isUpright ? linesBelow(top) : LINES;
		const widest = (isUpright ? UPRIGHT.widest : USUAL.width) - 2 * EDGE - SPARE;
		const lines = quest ? trackerLines(quest, widest).slice(0, most) : [];
		const text = lines.join("\n");
		const now = `${top} ${text}`;
		if (now === shown && box.isVisible === Boolean(quest)) return;
		shown = now;
		box.isVisible = Boolean(quest);
		if (!quest) return;
		const needed = Math.max(...lines.map((one) => textWidth(one, SMALLEST_TEXT))) + SPARE + 2 * EDGE;
		const width = Math.max(UPRIGHT.width, needed);
		const upright = { left: UPRIGHT.left, top, width, height: lines.length * LINE + EDGE };
		const at = isUpright ? upright : USUAL;
		place(box, at);
		place(label, { left: EDGE, top: EDGE / 2, width: at.width - 2 * EDGE, height: LINES * LINE });
		label.text = text;
	}

	game.addFeature({
		hudBuilt: build,
		everyFrame() {
			if (hadPortrait !== Boolean(game.npcCutinGroup)) renderQuestTracker();
		},
	});
	return renderQuestTracker;
}
