// The two pictures that fill the screen: the capital at dusk, and a morning by the mere.

import { buns, highTail, tousled, twinTails, wavy } from "../../figures/people/hairstyles";
import { planDovezave } from "../../world/plan/dovezave";
import { planField } from "../../world/plan/prt-fild08";
import type { Picture } from "../drawing/picture";
import { p } from "../drawing/point";
import { brushed, develop } from "./develop";
import { lit } from "./hour";
import { growKnoll } from "./knoll";
import { landOf } from "./land";
import { DUSK, MORNING } from "./sky";
import { FEET, inLight, jelly, traveller } from "./travellers";
import { view } from "./view";

/**
 * Paints two full scenes in layers, from far to near. Each lays out a land from a plan, views it
 * at twice these measures, lights and develops it for its hour, and brushes the result. Grass is
 * then grown on that picture, and figures are set into it one by one, so a later figure lies over
 * an earlier one where they meet.
 */
const WIDTH = 1920;
const HEIGHT = 1080;

/** Sets a figure into the grass, its feet at x, y. */
function stand(picture: Picture, grass: ReturnType<typeof growKnoll>, figure: Picture, x: number, y: number): void {
	const half = Math.round(figure.width * 0.14);
	// The shadow must be there before the figure is laid, or it would darken the feet; the grass
	// covers them afterwards for the same reason of depth.
	grass.shade(x + 6, y, Math.round(half * 1.4));
	// Turns the foot point into the picture's upper left corner. A traveller at scale 3 is 330 by
	// 312 with its feet at 282, so x 150, y 868 gives -15, 586.
	picture.lay(figure, Math.round(x - figure.width / 2), Math.round(y - figure.height * FEET));
	grass.cover(x, y, half);
}

export function capitalAtDusk(): Picture {
	const land = landOf(planDovezave(false));
	const seen = view(land, { at: [-66, 40, -262], to: [-4, 17, 0], angle: 29 }, WIDTH * 2, HEIGHT * 2);
	// The hour is used twice, for the light and for the exposure, and both must come from the same
	// one.
	const picture = brushed(develop(lit(seen, land, DUSK), DUSK.exposure), 3);
	const grass = growKnoll(picture, {
		// Starts at 0.765 and passes 1 near x 0.43, so the knoll falls away to the right and
		// leaves the view open.
		back: (x) => 0.765 + x * x * 1.15 + Math.max(0, x - 0.3) * 0.2,
		tones: [p(168, 104, 110), p(78, 66, 92), p(48, 44, 76), p(28, 26, 54)],
	});
	// Yaws near 180 turn their backs to us, so none of them needs a mien.
	const companions = [
		{ x: 150, y: 868, who: { job: "mage", woman: true, hair: wavy, colour: 4, weapon: "staff", yaw: 196 } },
		{
			x: 306,
			y: 880,
			who: { job: "swordman", hair: tousled, colour: 1, weapon: "sword", yaw: 168, pose: { head: [0, -14, 0] } },
		},
		{ x: 452, y: 918, who: { job: "acolyte", woman: true, hair: twinTails, colour: 7, sits: true, yaw: 160 } },
	] as const;
	for (const { x, y, who } of companions)
		stand(picture, grass, inLight(traveller(who, 3), [118, 100, 152], [255, 172, 110], true, 8), x, y);
	return picture;
}

export function morningByTheMere(): Picture {
	const land = landOf(planField(false));
	const seen = view(land, { at: [58, 17, -104], to: [84, 7.4, -60], angle: 42 }, WIDTH * 2, HEIGHT * 2);
	const picture = brushed(develop(lit(seen, land, MORNING), MORNING.exposure), 3);
	const grass = growKnoll(picture, {
		// The dusk curve the other way round: lowest value at x 1, above 1 left of about 0.43. The
		// company therefore stands on the right.
		back: (x) => 0.66 + (1 - x) ** 2 * 1.05,
		tones: [p(240, 240, 140), p(162, 200, 70), p(112, 166, 58), p(66, 122, 62)],
		flowers: [p(255, 246, 232), p(246, 170, 180), p(250, 214, 110)],
	});
	// A common face; the archer and the novice spread it and replace single features, the merchant
	// wears it as it is.
	const smile = { eyes: "open", mouth: "smile", iris: ["#9fd0f0", "#4f86c0", "#2c4470"], brow: "#8a5a34" } as const;
	const company = [
		{
			x: 1392,
			y: 838,
			who: {
				job: "archer",
				woman: true,
				hair: highTail,
				colour: 0,
				weapon: "bow",
				yaw: -24,
				mien: { ...smile, lashes: true, iris: ["#b8e09a", "#5f9f5a", "#2f5a40"] },
			},
		},
		{
			x: 1566,
			y: 800,
			who: {
				job: "novice",
				hair: tousled,
				colour: 1,
				yaw: -14,
				pose: { right: [6, 9, 4] },
				mien: { ...smile, mouth: "laugh", eyes: "smiling" },
			},
		},
		{
			x: 1750,
			y: 812,
			who: { job: "merchant", woman: true, hair: buns, colour: 7, sits: true, yaw: -34, mien: smile },
		},
	] as const;
	for (const { x, y, who } of company)
		stand(picture, grass, inLight(traveller(who, 3.4), [255, 250, 240], [255, 250, 220], false, 4), x, y);
	// The jelly can go through stand() like a person because it is painted on the same board, with
	// its feet at the same share of the height.
	stand(picture, grass, inLight(jelly(3, -18), [255, 250, 240], [255, 252, 230], false, 4), 1226, 898);
	return picture;
}
