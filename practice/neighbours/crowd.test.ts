// That everybody can be seen and read where players arrive: no name, emblem, mark or board lies over anybody else.

import { expect, it } from "vitest";
import { type Cell, describedWorld, writtenWords } from "../world/place";
import { GUILD, NEIGHBOURS } from "./neighbours";

/** A desktop's window at the usual zoom, in pixels from the feet of whoever arrives. Phones show the same, only smaller. */
const CELL = { wide: 34, high: 23.7 };
/** How much smaller everybody is with each cell that they stand farther away. */
const SHRINKS = 0.026;
/**
 * Pixels from the arriving player's feet: to either side, up the screen and down it.
 */
const VIEW = { beside: 640, behind: 410, before: 390 };
/**
 * Half the width of one character, since `areasOf` measures from the middle: a name of 13 letters
 * at 7.7 reaches 100.1 pixels to each side.
 */
const LETTER = { own: 7.7, player: 7.2, companion: 5.4, townsperson: 5.1, board: 5.6 };

/**
 * A rectangle in pixels around the feet of whoever arrives; `foot` and `top` grow upwards.
 */
interface Area {
	whose: string;
	left: number;
	right: number;
	foot: number;
	top: number;
}

interface Shown extends Cell {
	name: string;
	letter: number;
	marked?: boolean;
	inGuild?: boolean;
	board?: string | undefined;
}

function areasOf({ name, x, y, letter, marked, inGuild, board }: Shown, from: Cell): Area[] {
	// Somebody 2 cells to the side and 10 behind has `far` 1.26, and so stands 68 / 1.26 = 54
	// pixels across and 237 / 1.26 = 188 up.
	const far = 1 + SHRINKS * (y - from.y);
	const [across, up] = [((x - from.x) * CELL.wide) / far, ((y - from.y) * CELL.high) / far];
	// From about 39 cells in front, `far` is no longer positive and the division would turn the
	// picture over. The feet alone decide whether somebody is in view.
	if (far <= 0 || Math.abs(across) > VIEW.beside || up > VIEW.behind || up < -VIEW.before) return [];
	const area = (what: string, half: number, foot: number, top: number, beside = 0): Area => ({
		whose: `${name}'s ${what}`,
		left: across + beside - half,
		right: across + beside + half,
		foot: up + foot,
		top: up + top,
	});
	// Figures shrink with distance, but names, emblems, marks and boards keep their size; only the
	// height at which marks and boards hang shrinks.
	return [
		area("figure", 15 / far, 4, 64 / far),
		area("name", name.length * letter, -30, -7),
		...(inGuild ? [area("emblem", 17, -35, -2, -name.length * letter - 27)] : []),
		...(marked ? [area("mark", 24, 33 / far + 53, 33 / far + 101)] : []),
		...(board ? [area("board", board.length * LETTER.board + 13, 57 / far + 64, 57 / far + 107)] : []),
	];
}

const givers = new Set(writtenWords().quests.flatMap(({ steps }) => steps.map((step) => step.with)));

function neighboursOn(map: string, hour: number): Shown[] {
	return NEIGHBOURS.flatMap(({ name, day, stall, store, companion }): Shown[] => {
		// Before the first entry of the day the last one still holds, as the night runs on past
		// midnight.
		const [, where, x, y] = day.findLast(([from]) => from <= hour) ?? day.at(-1)!;
		if (where !== map) return [];
		const board = stall?.title ?? (store && `BELI: ${store.title}`);
		const beside = companion && { x: x + ("homunculus" in companion ? 2 : -2), y: y + 2 };
		return [
			{ name, x, y, letter: LETTER.player, inGuild: name in GUILD.members, board },
			...(beside ? [{ ...beside, name: companion.name, letter: LETTER.companion }] : []),
		];
	});
}

it.each(Object.entries(describedWorld()!))(
	"on %s nobody hides anybody from who arrives",
	(map, { arrival, people }) => {
		const [x, y] = arrival;
		const hidden = Array.from({ length: 24 }, (_, hour) => {
			const shown: Shown[] = [
				{ name: "Kenanga_Senja", x, y, letter: LETTER.own },
				...people.map(({ name, at }) => ({
					name,
					x: at[0],
					y: at[1],
					letter: LETTER.townsperson,
					marked: givers.has(name),
				})),
				...neighboursOn(map, hour),
			];
			const areas = shown.map((one) => areasOf(one, { x, y }));
			// Compares each pair once, and nobody with themselves: one's own name may touch one's
			// own figure.
			return areas.flatMap((own, at) =>
				areas.slice(at + 1).flatMap((others) =>
					own.flatMap((a) =>
						others.flatMap((b) => {
							// Edges that just touch don't count as an overlap.
							const beside = a.right <= b.left || b.right <= a.left;
							return beside || a.top <= b.foot || b.top <= a.foot ? [] : [`${a.whose} and ${b.whose}, ${hour}:00`];
						}),
					),
				),
			);
		});
		// Compared with an empty list, so that a failure names each overlapping pair and its hour.
		expect(hidden.flat()).toEqual([]);
	},
);
