// People of town and country: players' outfits and plain country dress, each with hair and hat of its own.

import { type Material, material } from "../../../drawing/materials";
import type { Sculpture } from "../../../drawing/solids";
import * as wear from "../garments";
import { HAIR_MATERIALS, Hairdresser } from "../hair";
import type { Style } from "../hairstyles";
import * as styles from "../hairstyles";
import { alchemist } from "../outfits/alchemist";
import { bard } from "../outfits/bard";
import { blacksmith } from "../outfits/blacksmith";
import { dancer } from "../outfits/dancer";
import { girth, type Outfit } from "../outfits/outfit";
import { priest } from "../outfits/priest";
import { sage } from "../outfits/sage";
import { FACE, face, head, SKIN } from "../person";
import { type Bones, MAN, type Pose, WOMAN } from "../pose";
import { darkLeather, leather, linen } from "../stuffs";
import { hairOf, standing, type Townsman } from "./townsman";

/**
 * A hat gets its material from the caller, so one shape can be worn in different colours.
 */
type Hat = (s: Sculpture, b: Bones, m: Material) => void;

interface Person {
	key: string;
	outfit: Outfit;
	/**
	 * Left out means a man; it picks the build, the voice and the cut of the outfit.
	 */
	woman?: boolean;
	/** Its style, and the colours of hair and ribbon. */
	hair: readonly [style: Style, hair: string, ribbon: string];
	/**
	 * The material travels with the shape because `villager` must also enter it in the palette.
	 */
	hat?: { shape: Hat; material: Material };
	beard?: boolean;
	/**
	 * Changes the standing action alone; the other actions keep their usual poses.
	 */
	stance?: Partial<Pose>;
}

/** Everyday clothes: a smock and trousers for men, bodice and skirt for women. */
function country(cloth: string, skirt: string, apron: string): Outfit {
	// Made afresh on each call, so two villagers in country dress can have different colours under
	// the same material names.
	const top = material("smock", cloth);
	const bottom = material("skirt", skirt);
	// An apron on women, but on men a scarf around the neck, so the third colour always shows
	// somewhere.
	const front = material("apron", apron);
	return {
		key: "country",
		cloth: top,
		materials: [SKIN, FACE, top, bottom, front, linen, leather, darkLeather],
		dress(s, b, woman) {
			for (const arm of wear.arms(b)) {
				// A thin skin sleeve covers the arm first. The linen one over it is wider and
				// stops at 0.6 or 0.78, so the forearm stays bare below it.
				wear.sleeve(s, arm, SKIN, 1, [2.3, 2.3]);
				wear.hand(s, arm, SKIN);
				wear.sleeve(s, arm, linen, woman ? 0.6 : 0.78, [3.1, 3.7]);
			}
			for (const leg of wear.legs(b)) {
				if (!woman) wear.trouser(s, leg, bottom, 0.82, [4, 3.8]);
				wear.boot(s, leg, leather, woman ? 0.8 : 0.66, 3.3);
			}
			wear.trunk(s, b, woman ? linen : top, girth(woman, 0.2));
			// Women wear the smock colour as a bodice over a linen trunk, with the skirt colour
			// below. Men have the smock on the trunk and again as its long hem, and use the skirt
			// colour for trousers.
			if (woman) {
				wear.skirt(s, b, bottom, { top: 5, hem: 7.4, waist: 5.7, wide: 11.6, folds: 8, fold: 0.06 });
				s.ball(top, b.chest.moved(0, -8, 0.4), [6.6, 6.4, 5.8]);
				wear.panel(s, b, front, { top: 5, hem: 11, half: 4.4, flare: 1.8, out: 9.6 });
				wear.belt(s, b, front, 5, 6.2, 1.2);
			} else {
				wear.skirt(s, b, top, { top: 4, hem: 18, waist: 7.3, wide: 9.2, folds: 5, fold: 0.05 });
				wear.belt(s, b, darkLeather, 4, 7.6, 1.4);
				s.ball(front, b.chest.moved(0, 1.6, 1), [6.4, 2.6, 6]);
			}
		},
	};
}

/**
 * Gives a maker of round rings for hats. The head is tilted once and the rings share that frame,
 * so a hat leans as one piece. `up` is the height on the head and `r` the radius; centres lie 0.8
 * behind the head's middle.
 */
const round = (b: Bones, tilt = -8) => {
	const h = b.head.turned(tilt);
	return (up: number, r: number) => ({ at: h.at(0, up, -0.8), wide: r, deep: r, frame: h });
};

const strawHat: Hat = (s, b, m) => {
	const ring = round(b);
	// The brim goes out from 14.6 to 22 and comes back to 14.4 a little higher, which gives it
	// thickness. The crown is a loft of its own that starts inside the brim, at height 8, and
	// closes almost to a point.
	s.loft(m, [ring(6.4, 14.6), ring(6.8, 22), ring(8, 21.6), ring(8.6, 14.4)], { group: 81 }, 28);
	s.loft(m, [ring(8, 14.6), ring(13.4, 12.6), ring(16.6, 7.6), ring(17.4, 0.01)], { group: 82 }, 24);
};
const cap: Hat = (s, b, m) => {
	const ring = round(b, -12);
	s.loft(m, [ring(5.6, 15), ring(8.4, 16.8), ring(12.6, 15), ring(15.8, 8.6), ring(16.6, 0.01)], { group: 81 }, 24);
	// The peak is a flat ball set forward over the brow, with a tilt of its own close to the
	// cap's.
	s.ball(m, b.head.moved(0, 7, 13).turned(-14), [8.4, 1.7, 5]);
};
const kerchief: Hat = (s, b, m) => {
	// Set back and turned by 34 so that the brow stays free; the limb after it is the knotted end
	// hanging down the neck.
	s.ball(m, b.head.moved(0, 5.4, -3.4).turned(-34), [16, 13.2, 15.4]);
	s.limb(m, [
		{ at: b.head.at(0, -7, -13), r: 3 },
		{ at: b.head.at(0, -14, -15), r: 0.4 },
	]);
};
const crown: Hat = (s, b, m) => {
	const ring = round(b);
	s.loft(m, [ring(8, 14.4), ring(8.2, 15.2), ring(11.4, 15.4), ring(11.6, 14.4)], { group: 81 }, 24);
	// Seven points at equal angles around the band; the loop stops before a full turn, which would
	// repeat the first. Each leans out from 15 to 15.6 and thins from 1.9 to 0.5.
	for (let i = 0; i < 7; i++) {
		const a = (i / 7) * 2 * Math.PI;
		// The same tilt as the default in `round`, which the band uses. Change one without the
		// other and the points no longer stand upright on the band.
		const h = b.head.turned(-8);
		s.limb(m, [
			{ at: h.at(Math.sin(a) * 15, 11, Math.cos(a) * 15 - 0.8), r: 1.9 },
			{ at: h.at(Math.sin(a) * 15.6, 16.4, Math.cos(a) * 15.6 - 0.8), r: 0.5 },
		]);
	}
};

/** What fits under a hat. */
const tucked: Style = (h) => {
	// `h` is the hairdresser here, not the head frame as in the hats.
	h.cap(1.03);
	h.curtain(8, 3.6, { wide: 0.92 });
	for (const x of [-8, -3, 3, 8])
		h.lock({ from: [x * 4, 34], bend: [x, 8.4, 14.4], tip: [x * 1.3, 2.6, 13.4], r: 2.8 });
	h.pair({ from: [84, 20], bend: [14.4, 0, 4], tip: [12.8, -7.5, 5], r: 2.6 });
};

function villager(p: Person): Townsman {
	const woman = p.woman ?? false;
	// The hat's material goes after the outfit's and before the hair. Both lists below start with
	// this array, so the places still agree when there is no hat.
	const own = [...p.outfit.materials, ...(p.hat ? [p.hat.material] : [])];
	const [style, hair, ribbon] = p.hair;
	return {
		key: p.key,
		build: woman ? WOMAN : MAN,
		materials: [...own, ...HAIR_MATERIALS],
		colours: [...own, ...hairOf(hair, ribbon)],
		actions: standing(p.stance ?? {}, woman ? "lady" : "man"),
		dress(s, b, direction) {
			head(s, b);
			p.outfit.dress(s, b, woman);
			// Clothes come before the hair, and the beard and hat after it. The beard uses the
			// same hairdresser as the style, so it is made of the same hair.
			const dresser = new Hairdresser(s, b);
			style(dresser);
			if (p.beard) {
				// Four locks that draw together into a beard, longest in the middle. For x = 6 the
				// bend is 7.2 out and the tip 3 out at height -16.4; for x = 2.4 the tip reaches
				// down to about -18.6.
				for (const x of [-6, -2.4, 2.4, 6])
					dresser.lock({
						from: [x * 9, -30],
						bend: [x * 1.2, -11, 12.4],
						tip: [x * 0.5, -20 + Math.abs(x) * 0.6, 10],
						r: 3.4,
					});
				// Two small balls above the beard make the moustache.
				for (const side of [-1, 1]) dresser.ball([side * 2.6, -6.4, 12.8], [3, 1.4, 1.6]);
			}
			if (p.hat) p.hat.shape(s, b, p.hat.material);
			return face(b, direction);
		},
	};
}

/**
 * Both hands take the same numbers, as in the hostess's pose. The elder and the granny spread this
 * and add a bent trunk with the head raised against it.
 */
const folded: Partial<Pose> = { right: [-3.5, -9.5, 7.5], left: [-3.5, -9.5, 7.5] };
const onHip: Partial<Pose> = { left: [6.4, -11, 2], trunk: [0, 6, 2], head: [0, -6, -3] };

/**
 * Each entry calls its outfit maker anew, so the brother, the priestess and the king have separate
 * copies of the priest's outfit. The keys become sprite names and must differ from one another and
 * from the four figures listed ahead of these.
 */
export const VILLAGERS: readonly Townsman[] = [
	villager({
		key: "actor_farmer",
		outfit: country("#b98a4a", "#6d7f92", "#c9603c"),
		hair: [tucked, "#a8703c", "#d8524f"],
		hat: { shape: strawHat, material: material("straw", "#ecca74") },
		stance: onHip,
	}),
	villager({
		key: "actor_townsman",
		outfit: country("#5f7fa8", "#5a4a5e", "#e6d3a4"),
		hair: [tucked, "#6a4a3a", "#d8524f"],
		hat: { shape: cap, material: material("cap", "#8c3f4a") },
	}),
	villager({
		key: "actor_elder",
		outfit: country("#7a6a8c", "#4f5a4e", "#d9c3a0"),
		hair: [styles.lowTail, "#e6e0e0", "#7a5fa8"],
		beard: true,
		stance: { ...folded, trunk: [12, 0, 0], head: [-8, 0, 0] },
	}),
	villager({
		key: "actor_granny",
		outfit: country("#7a6a8c", "#4f6a5e", "#d9c3a0"),
		woman: true,
		hair: [styles.buns, "#e6e0e0", "#7a5fa8"],
		stance: { ...folded, trunk: [12, 0, 0], head: [-8, 0, 0] },
	}),
	villager({
		key: "actor_grocer",
		outfit: country("#5d7f3f", "#c9603c", "#f0dcae"),
		woman: true,
		hair: [tucked, "#6a4632", "#c9603c"],
		hat: { shape: kerchief, material: material("kerchief", "#c9603c") },
		stance: { right: [6, -7, 7], left: [2, -11, 6] },
	}),
	villager({
		key: "actor_brother",
		outfit: priest(),
		hair: [styles.sideParted, "#8a6a44", "#c9a24a"],
		stance: folded,
	}),
	villager({
		key: "actor_maiden",
		outfit: country("#c2566a", "#f0dcae", "#fbf4e6"),
		woman: true,
		hair: [styles.braids, "#e3b25a", "#4f8fc0"],
		stance: folded,
	}),
	villager({
		key: "actor_matron",
		outfit: country("#6f8f5c", "#8c4f5a", "#f3e6cf"),
		woman: true,
		hair: [tucked, "#8a5a44", "#e8a040"],
		hat: { shape: kerchief, material: material("kerchief", "#e8a84f") },
		stance: onHip,
	}),
	villager({
		key: "actor_florist",
		outfit: country("#5f9f9a", "#d98ba0", "#fff6ea"),
		woman: true,
		hair: [styles.wavy, "#b5583c", "#f7d36a"],
		stance: { right: [4, -8, 8], left: [2, -8, 9] },
	}),
	villager({
		key: "actor_smith",
		outfit: blacksmith(),
		hair: [styles.shaggy, "#4a3a3e", "#d8524f"],
		beard: true,
		stance: onHip,
	}),
	villager({
		key: "actor_priestess",
		outfit: priest(),
		woman: true,
		hair: [styles.longStraight, "#d9c9a8", "#c9a24a"],
		stance: folded,
	}),
	villager({
		key: "actor_scholar",
		outfit: sage(),
		hair: [styles.sweptBack, "#d9d3dc", "#7a5fa8"],
		beard: true,
		stance: folded,
	}),
	villager({
		key: "actor_apothecary",
		outfit: alchemist(),
		woman: true,
		hair: [styles.buns, "#7f6fb8", "#f0c45a"],
		stance: onHip,
	}),
	villager({ key: "actor_minstrel", outfit: bard(), hair: [styles.sideParted, "#d9a04a", "#d8524f"], stance: onHip }),
	villager({
		key: "actor_dancer",
		outfit: dancer(),
		woman: true,
		hair: [styles.highTail, "#4a3f5e", "#f0c45a"],
		stance: onHip,
	}),
	villager({
		key: "actor_king",
		outfit: priest(),
		hair: [styles.shaggy, "#c9c3cc", "#d8524f"],
		beard: true,
		hat: { shape: crown, material: material("crown", "#f0bf4a", 0.9) },
		stance: folded,
	}),
];
