// Which outfit each job of the game is drawn in.

import type { Sex } from "../files/figures";

export interface Job {
	id: number;
	/** Key of its outfit. */
	outfit: string;
	sexes: readonly Sex[];
	/** Highest cloth dye, 0 for none. */
	dyes: (sex: Sex) => number;
}

const job = (id: number, outfit: string, sexes: readonly Sex[] = ["f", "m"], dyes: Job["dyes"] = () => 4): Job => ({
	id,
	outfit,
	sexes,
	dyes,
});

export const JOBS: readonly Job[] = [
	job(0, "novice"),
	job(1, "swordman"),
	job(2, "mage"),
	job(3, "archer"),
	job(4, "acolyte"),
	job(5, "merchant"),
	job(6, "thief"),
	job(7, "knight"),
	job(8, "priest"),
	job(9, "wizard"),
	job(10, "blacksmith"),
	job(11, "hunter"),
	job(12, "assassin", undefined, (sex) => (sex === "m" ? 3 : 4)),
	job(13, "knight_riding"),
	job(14, "crusader", undefined, () => 0),
	job(15, "monk", undefined, () => 3),
	job(16, "sage", undefined, () => 3),
	job(17, "rogue", undefined, () => 3),
	job(18, "alchemist"),
	job(19, "bard", ["m"]),
	job(20, "dancer", ["f"]),
	job(21, "crusader_riding", undefined, () => 0),
	job(22, "wedding", undefined, () => 0),
	job(23, "super_novice"),
];
/** The child form of the super novice has rows of its own with the adult's files. */
export const YOUNG_SUPER_NOVICE = 4045;
