// Which frame of something worn goes with what the body shows. It keeps step with the body; a headgear may have several
// frames of its own to each of the body's, and runs through them by the time that the action has lasted.

import { type ActAction, type ActFrame, USUAL_TICKS } from "./actions";

const LEAST = -(2 ** 31);
const TICK = 24;
const single = Math.fround;

/** As processors turn numbers into whole ones of 32 bits: what doesn't fit becomes the least. */
const whole = (value: number): number => (value >= LEAST && value < -LEAST ? Math.trunc(value) + 0 : LEAST);

interface ChosenFrame {
	animation: ActFrame;
	action: number;
	frame: number;
}

type Actions = readonly ActAction[];

export const equipmentPose = {
	/** A frame that the action lacks is its first. */
	frame(actions: Actions | null | undefined, index: number, number: number): ActFrame | null {
		const action = actions?.[index];
		return action?.[number] ?? action?.[0] ?? null;
	},

	/** How far a headgear is within one frame of the body, in the single precision that its timing was made for. */
	phase(elapsed: number, rawDelay: number, ratio: number): number {
		const delay = whole(single(rawDelay)) || USUAL_TICKS;
		const ticks = whole(single(single(single(elapsed >>> 0) / TICK) / single(delay)));
		return ratio ? (ticks % ratio) + 0 : 0;
	},

	/** Null when nothing is drawn. `headActions` are the hair's, for what is worn on the head. */
	select(
		actions: Actions,
		index: number,
		bodyFrame: number,
		headActions?: Actions | null,
		clockElapsed = 0,
	): ChosenFrame | null {
		const action = actions[index];
		if (!action?.length || bodyFrame >= action.length) return null;
		let frame = bodyFrame;
		if (headActions) {
			const ratio = action.length / Math.max(1, headActions[index]?.length ?? 0);
			if (ratio > 1 && Number.isInteger(ratio))
				frame = bodyFrame * ratio + equipmentPose.phase(clockElapsed, action.rawDelay ?? USUAL_TICKS, ratio);
		}
		const animation = equipmentPose.frame(actions, index, frame);
		return animation && { animation, action: index, frame };
	},
};

export type EquipmentPose = typeof equipmentPose;
