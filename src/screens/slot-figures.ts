// The figures that stand in the character list's slots. One that is chosen turns round once and looks at the player again.

import type { CharacterRecord } from "../data/character-record";
import { characterData } from "../data/jobs";
import type { Image } from "../engine/gui";
import { DIRECTIONS } from "../sprites/figure-sheet";
import { spriteParser } from "../sprites/sprite-parser";

/** One step of a figure that turns. */
const TURN_MS = 130;

function figureOf(record: CharacterRecord, direction: number): Promise<string> {
	const job = characterData.renderJob(
		record.class,
		characterData.jobName(record),
		record.clothColor,
		record.effectState,
	);
	const { gender, hairStyle, hairColor } = record;
	return spriteParser.getCharacterPreviewDataUri(gender, hairStyle, hairColor, direction, job);
}

export class SlotFigures {
	private readonly images = new Map<number, Image>();
	private turning: ReturnType<typeof setInterval> | undefined;

	clear(): void {
		clearInterval(this.turning);
		this.images.clear();
	}

	show(slot: number, image: Image, record: CharacterRecord): void {
		this.images.set(slot, image);
		figureOf(record, 0).then(
			(source) => {
				if (this.images.get(slot) === image) image.source = source;
			},
			(error) => console.error("[SLOT_CARD] Error updating card sprite:", error),
		);
	}

	/** `isChosen` tells, once the pictures have come, whether the player still wants to see it. */
	async turnRound(slot: number, record: CharacterRecord, isChosen: () => boolean): Promise<void> {
		clearInterval(this.turning);
		const image = this.images.get(slot);
		if (!image) return;
		try {
			const views = await Promise.all(
				Array.from({ length: DIRECTIONS }, (_, direction) => figureOf(record, direction)),
			);
			if (this.images.get(slot) !== image || !isChosen()) return;
			let direction = 0;
			clearInterval(this.turning);
			this.turning = setInterval(() => {
				direction = (direction + 1) % DIRECTIONS;
				image.source = views[direction]!;
				if (direction === 0) clearInterval(this.turning);
			}, TURN_MS);
		} catch {
			// A figure that can't be drawn has been told of when its card was filled.
		}
	}
}
