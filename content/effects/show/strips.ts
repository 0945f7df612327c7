// Films effects as the game shows them, moment beside moment: npx tsx content/effects/show/strips.ts FOLDER [NAME...]

import { mkdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { parseArgs } from "node:util";
import sharp from "sharp";
import { ASSETS } from "../../output";
import type { Animation } from "../moves/part";
import { recipes } from "../recipes/recipes";
import type { Row } from "../recipes/table";
import { type PLACES, type Shot, withStage } from "./stage";

const { values, positionals } = parseArgs({
	allowPositionals: true,
	options: {
		/** Film animations, effects of the recipe table, or whole skills. */
		kind: { type: "string", default: "animation" },
		place: { type: "string", default: "meadow" },
		loop: { type: "boolean", default: false },
		hits: { type: "string", default: "1" },
		/** The film's length in milliseconds; without it the effect's own. */
		long: { type: "string", default: "0" },
	},
});
/**
 * The first bare argument is the folder and the rest are names; without names, everything of the
 * chosen kind is filmed.
 */
const [folder = "strips", ...only] = positionals;
const kind = values.kind as Shot["kind"];
/**
 * Read from the built assets, so these must exist before a run, whatever kind is filmed.
 */
const animations: Record<string, Animation> = JSON.parse(
	readFileSync(join(ASSETS, "hv/effects/animations.json"), "utf8"),
);

/**
 * Moments beside each other in a strip, and strips below each other on a sheet.
 */
const COLUMNS = 8;
const ROWS = 8;
const LONGEST = 4500;
/** These befall creatures; everything else is shown on the caster. */
const BLOWS =
	/hit|crash|storm|lord|mine|meteor|slash|pierce|brandish|bowling|cart|sonic|spear|shield_|pong|arrow|strip|steal|splash|invenom|poison|quagmire|hammerfall|claymore|curse|lex|provoke|연환|holy_cross|shock|sandman|bomb|firewall|firepillar|^fire$|stun|sleep|freeze/;
/** These cover many cells. */
const LARGE = /^(stormgust|lord|quagmire|meteor|thunderstorm|snow_storm|sky_falls)/;

/**
 * Frames to milliseconds: 90 frames at 60 per second last 1500.
 */
const ownLength = ({ maximum, fps }: Animation): number => (maximum * 1000) / fps;

/**
 * Time until the last copy of a row has ended. A duration of 500 with a delay of 200 and 3 copies
 * 100 apart gives 500 + 200 + 2 * 100 = 900. Only the first animation of a row counts, and it goes
 * before `duration`.
 */
const rowLength = (row: Row): number => {
	const [animation] = (row.animations ?? []) as string[];
	const own = animation ? ownLength(animations[animation]) : Number(row.duration ?? 1000);
	return own + Number(row.delayStart ?? 0) + Number(row.timeBetweenDupli ?? 0) * (Number(row.duplicate ?? 1) - 1);
};

/**
 * A length given by hand wins and is not capped. An effect lasts as long as its longest row, and
 * LONGEST caps effects and animations.
 */
function lengthOf(name: string): number {
	if (Number(values.long)) return Number(values.long);
	if (kind === "skill") return 1300;
	const own = kind === "animation" ? ownLength(animations[name]) : Math.max(...recipes.effects[name].map(rowLength));
	return Math.min(LONGEST, own);
}

function shotOf(name: string): Shot {
	// For 1000 ms the moments begin with 16 and 101 and end with 747 and 896: the gaps grow from
	// 85 to 149, and the last moment lies before the end, where little may be left to see.
	const long = lengthOf(name);
	// The first moments tell most.
	const moments = Array.from({ length: COLUMNS }, (_, i) =>
		Math.round(16 + (long * 0.9 - 20) * (i / (COLUMNS - 1)) ** 1.2),
	);
	const size = kind === "skill" ? { wide: 290, high: 230, zoom: 0.7 } : { wide: 190, high: 180, zoom: 1 };
	return {
		name,
		kind,
		on: kind === "skill" ? "both" : BLOWS.test(name) ? "target" : "caster",
		moments,
		loop: values.loop,
		hits: Number(values.hits),
		...size,
		...(LARGE.test(name) ? { wide: 480, high: 400, zoom: 0.4 } : {}),
	};
}

const title = (text: string): Buffer =>
	Buffer.from(
		`<svg width="260" height="22"><text x="5" y="16" font-family="DejaVu Sans" font-size="14" font-weight="bold" fill="white" stroke="black" stroke-width="3" paint-order="stroke">${text}</text></svg>`,
	);

/**
 * Stacks the strips with 3 pixels between them. Their heights are read first, because large
 * effects are cut differently: heights of 180 and 160 start at 0 and 183 and make a sheet of 346.
 * Each title follows its picture in the list and so lies on top of it.
 */
async function print(strips: { name: string; picture: Buffer }[], file: string): Promise<void> {
	const sizes = await Promise.all(strips.map(({ picture }) => sharp(picture).metadata()));
	let high = 0;
	const layers = strips.flatMap(({ name, picture }, i) => {
		const top = high;
		high += sizes[i].height + 3;
		return [
			{ input: picture, left: 0, top },
			{ input: title(name), left: 0, top },
		];
	});
	const width = Math.max(...sizes.map((size) => size.width));
	await sharp({ create: { width, height: high, channels: 3, background: "#222" } })
		.composite(layers)
		.png()
		.toFile(file);
	console.log(file);
}

const ALL: Record<Shot["kind"], () => string[]> = {
	animation: () => Object.keys(animations),
	effect: () => Object.keys(recipes.effects),
	// Skills with an empty row have nothing to show and are left out.
	skill: () => Object.keys(recipes.skills).filter((key) => Object.keys(recipes.skills[key]).length),
};

mkdirSync(folder, { recursive: true });
await withStage(values.place as keyof typeof PLACES, async (page) => {
	const names = only.length ? only : ALL[kind]();
	// 20 names make three sheets of 8, 8 and 4, all filmed one after another in the same page.
	for (let first = 0; first < names.length; first += ROWS) {
		const strips: { name: string; picture: Buffer }[] = [];
		for (const name of names.slice(first, first + ROWS)) {
			// The function runs inside the page, where page.ts has set `film`. It cannot see
			// variables from here, so the shot is handed over as plain data.
			const { picture, planes } = await page.evaluate((shot) => globalThis.film(shot), shotOf(name));
			const label = kind === "skill" ? recipes.profiles[name].id : name;
			// The number in brackets is the largest count of planes shown at any of the filmed
			// moments.
			strips.push({ name: `${label} (${planes})`, picture: Buffer.from(picture, "base64") });
		}
		await print(strips, join(folder, `${kind}-${values.place}-${String(first / ROWS + 1).padStart(2, "0")}.png`));
	}
});
