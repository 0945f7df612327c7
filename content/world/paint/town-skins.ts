// Walls and roofs that belong to one town each: whitewashed boards, logs, stucco, honey stone, marble, clay, brick.
import { type Chance, chance, latticeValue, smoothNoise } from "../random";
import { door, paintRoof, rectangle, windowPane } from "./building-skins";
import { type Colour, hex, lit, mix, Picture } from "./picture";
import { type MasonryTones, paintMasonry } from "./wall-skins";

/**
 * The order counts: townWallSkins seeds each wall's chance with 300 plus its index here, so a name
 * put in the middle changes the seeds of the walls after it.
 */
export const TOWN_WALLS = ["boarded", "logs", "stucco", "honey", "marble", "adobe", "brick"] as const;
export type TownWall = (typeof TOWN_WALLS)[number];

const WIDTH = 128;
const HEIGHT = 112;

const ACCENT: Record<TownWall, Colour> = {
	boarded: hex("#2f8a94"),
	logs: hex("#a8502f"),
	stucco: hex("#31658f"),
	honey: hex("#8a3f5e"),
	marble: hex("#4a5f9e"),
	adobe: hex("#2f8f8a"),
	brick: hex("#3f7258"),
};

/**
 * Walls with an entry here go to paintMasonry; face paints the others pixel by pixel. A new wall
 * with neither an entry nor a branch of its own there would come out as bark.
 */
const MASONRY: Partial<Record<TownWall, MasonryTones>> = {
	honey: { rows: 7, across: 4, stones: ["#eccb86", "#e0b96f", "#f3d89a"].map(hex), joint: hex("#ab8146") },
	marble: { rows: 5, across: 3, stones: ["#efe9dc", "#dfe0e0", "#f8f2e4"].map(hex), joint: hex("#a9a6ae") },
	brick: { rows: 9, across: 6, stones: ["#bd6044", "#cb7050", "#b25640", "#c4684a"].map(hex), joint: hex("#dba57e") },
};
const PLINTH: Partial<Record<TownWall, Colour>> = {
	stucco: hex("#c9794a"),
	boarded: hex("#8fa9a6"),
	marble: hex("#a3a0ae"),
	adobe: hex("#b0714a"),
	brick: hex("#d8c4a0"),
};

function face(wall: TownWall): Picture {
	const picture = new Picture(WIDTH, HEIGHT);
	const stones = MASONRY[wall];
	if (stones) paintMasonry(picture, stones, 61);
	else
		picture.fill((x, y) => {
			const grain = smoothNoise((x / WIDTH) * 12, y / 3, 7, 12);
			if (wall === "stucco") {
				const worn = smoothNoise((x / WIDTH) * 5, y / 21, 8, 5);
				// The light falls off down the wall: before the grain is added the factor is 1.04
				// at the top and 0.96 at y 56, halfway.
				return lit(mix(hex("#f2c063"), hex("#e5a04c"), worn), 1.04 - (y / HEIGHT) * 0.16 + grain * 0.05);
			}
			if (wall === "adobe") {
				const worn = smoothNoise((x / WIDTH) * 4, y / 26, 9, 4);
				return lit(mix(hex("#ecc193"), hex("#dba36c"), worn), 1.03 - (y / HEIGHT) * 0.12 + grain * 0.07);
			}
			// Six logs of 18.6 or nine boards of 12.4 make 111.6, almost exactly the picture's
			// height. At y 30 a boarded wall is in row 2 with t at about 0.42.
			const tall = wall === "logs" ? 18.6 : 12.4;
			const row = Math.floor(y / tall);
			const t = y / tall - row;
			const tone = latticeValue(row, 3, 5);
			if (wall === "boarded") {
				const white = mix(hex("#f6efdd"), hex("#dfe3d6"), tone * 0.6 + grain * 0.4);
				// The first 12 hundredths of a board are dark, which parts it from the one before;
				// the rest fades from about 1.02 to 0.93.
				return lit(white, t < 0.12 ? 0.66 : 1.03 - t * 0.1);
			}
			const bark = mix(hex("#8f5d38"), hex("#b98049"), tone * 0.4 + grain * 0.6);
			// Half a sine wave rounds the log: 0.55 at both edges, 1.1 along the middle.
			return lit(bark, 0.55 + Math.sin(t * Math.PI) * 0.55);
		});
	// Logs and honey stone have no plinth colour of their own and take this brown.
	const under = PLINTH[wall] ?? hex("#6f5540");
	rectangle(picture, 0, HEIGHT - 14, WIDTH, HEIGHT, (_u, v) => lit(under, v < 0.15 ? 1.2 : 1 - v * 0.25));
	rectangle(picture, 0, 0, WIDTH, 6, (_u, v) => lit(under, 0.75 + v * 0.2));
	return picture;
}

export function townWallSkins(): [string, Picture][] {
	return TOWN_WALLS.flatMap((wall, k): [string, Picture][] => {
		const random: Chance = chance(300 + k);
		// The window and the door are painted straight onto the picture they are given, so each
		// variant needs a fresh face.
		const window = face(wall);
		windowPane(window, 64, 48, 34, 36, ACCENT[wall], wall !== "adobe" && wall !== "marble", random);
		const entrance = face(wall);
		door(entrance, 64, HEIGHT, 42, 86, ACCENT[wall]);
		return [
			[`${wall}-plain`, face(wall)],
			[`${wall}-window`, window],
			[`${wall}-door`, entrance],
		];
	});
}

/** Grass and flowers that grow on a roof, thick at the eaves. */
function turf(): Picture {
	const picture = new Picture(256, 160);
	const random = chance(71);
	picture.fill((x, y) => mix(hex("#4d6b45"), hex("#6f8a4c"), smoothNoise((x / 256) * 9, y / 19, 4, 9)));
	for (let k = 0; k < 2600; k++) {
		// Blades are laid from y 0 downwards, blade 1300 at y 80, so that lower ones overlap those
		// above.
		const y = (k / 2600) * 160;
		const tone = mix(hex("#41603f"), hex("#a3a958"), random());
		picture.dab(random() * 256, y, 2, 4.5, (random() - 0.5) * 0.7, tone, 0.85, 0.4);
	}
	for (let k = 0; k < 46; k++)
		picture.dab(random() * 256, random() * 150, 2.6, 2.2, 0, random() < 0.5 ? hex("#fff1d0") : hex("#f0a6b4"), 1, 0.3);
	return picture;
}

export function townRoofSkins(): [string, Picture][] {
	return [
		["roof-sea", paintRoof(256, 160, ["#23666c", "#338a8b", "#55aaa2", "#86c9b8"].map(hex), 81)],
		["roof-saffron", paintRoof(256, 160, ["#b5572a", "#d97b33", "#ee9f48", "#f9c36d"].map(hex), 82)],
		["roof-turf", turf()],
		["roof-lapis", paintRoof(256, 160, ["#2d4685", "#4165a8", "#5f89c4", "#9cbfe0"].map(hex), 83)],
		["roof-jade", paintRoof(256, 160, ["#2b5c50", "#3f7d66", "#5d9c7a", "#97c49a"].map(hex), 84)],
	];
}
