// Skills of those who have outgrown their first craft.

import { p } from "../drawing/point";
import {
	cloth,
	fire,
	frost,
	glass,
	gold,
	holy,
	ink,
	iron,
	metal,
	pale,
	satin,
	soul,
	spark,
	steel,
	venom,
	wind,
} from "../drawing/stuffs";
import * as s from "./signs";
import { all, put, times } from "./signs";
import { aslant, blue, falling, green, red, rises, type SkillSign, sinks, small, trapOf } from "./skill-parts";

/**
 * One stroke runs up the left stem, across the beam and down the right stem, and both heads join
 * it in group 1. The heads must overlap the stems to look attached: the left one reaches -4 + 3.2
 * = -0.8, past its stem at -1.4. The emotes have a separate note of their own, so a change here
 * does not reach them.
 */
const note: s.Sign = (b) => {
	const m = satin("#f6d26a");
	b.line(m, [p(-1.4, -5.4, 1.1), p(-1.4, 7, 1.1), p(6, 9, 1.1), p(6, -3.4, 1.1)], { group: 1 });
	for (const [x, y] of [p(-4, -6), p(3.4, -4)]) b.ball(m, x, y, 3.2, { ry: 2.5, group: 1 });
};
/**
 * Keeps enchanted weapons alike: the sword stays the same and only the small sign at the upper
 * left tells them apart. Moving or resizing that sign here changes every entry built this way,
 * from poison to lightning.
 */
const blessedBlade = (power: s.Sign): s.Sign => all(aslant(s.sword()), small(power, -4.6, 4.6, 0.62));
/**
 * The shield colour is fixed here, so only the emblem varies. cr_defender repeats the same blue
 * and gold in its own call, because it adds an arrow in place of an emblem; a new colour has to be
 * set in both places to keep them matching.
 */
const armed = (sign: s.Sign): s.Sign =>
	all(put(s.shield(satin("#5f86b8"), gold), { size: 0.98 }), small(sign, 0, 0.6, 0.54, 4));
/**
 * The bottle shifts left and down and leans by 24 degrees, which leaves the upper right corner
 * free for the sign of what it does. Both arguments must be finished signs, so the caller picks
 * the glass before passing the bottle in.
 */
const thrown = (bottle: s.Sign, sign: s.Sign): s.Sign =>
	all(put(bottle, { x: -2, y: -1, turn: 24, size: 0.9 }), small(sign, 5.4, 5, 0.52));
/**
 * A finished sign rather than a function, so entries resize or shift the whole group with put and
 * must not call it with a colour. The orbs stay apart: the lower two have centres 10.8 apart,
 * which leaves 2.8 between them at radius 4. mo_fingeroffensive places its own two orbs in the
 * same glass, so a new colour belongs there too.
 */
const spirits = times(s.orb(glass("#6fc0f0"), 4), [p(0, 5.6), p(-5.4, -2), p(5.4, -2)]);
/**
 * The ring lies 6 below the centre, while the sign is raised by 1 and brought forward by 6 so that
 * it stands in front of the ring. Leaving out light gives a holy ring, as sa_landprotector does;
 * the other ground spells pass the stuff of their element.
 */
const circled = (sign: s.Sign, light = holy): s.Sign =>
	all(put(s.ringOf(light, 9.6, 1.1, 3.6), { y: -6 }), put(sign, { y: 1, z: 6, size: 0.82 }));
/**
 * Each stroke thickens from 0.3 to 0.8 along the rising diagonal. The two offsets put them on
 * opposite sides of that diagonal: the first runs from (-9, -1) to (-3, 5), the second from (1.4,
 * -8) to (7.4, -2), which keeps the middle free for the thing that moves.
 */
const speedLines = times((b) => b.line(spark, [p(-3, -3, 0.3), p(3, 3, 0.8)]), [p(-6, 2), p(4.4, -5)]);
/**
 * Two brows whose inner ends are lower, 1.4 against 3, which gives the shouting face its strained
 * look. This is a ready sign, while s.strokes is the function that makes such signs; the entries
 * further down that need other strokes call the latter.
 */
const strokes = s.strokes(ink("#2b1d2c"), [p(-4, 3), p(-2, 1.4)], [p(4, 3), p(2, 1.4)]);
/**
 * The open mouth is a ball thinned to a depth of 0.6, so it reads as a dark patch on the face
 * instead of a bulge. It has to be called even for the usual skin colour, as in shout();
 * ba_frostjoker passes a pale blue instead.
 */
const shout = (m = satin("#f0d8b8")): s.Sign =>
	s.face(m, strokes, (b) => b.ball(cloth("#8c2f3f"), 0, -3.4, 2.8, { ry: 2.4, rz: 0.6 }));
/**
 * Shifts the item slightly up and left and lays the shared sinks mark over it, so the four strip
 * skills differ only in the item shown.
 */
const stolen = (sign: s.Sign): s.Sign => all(put(sign, { x: -1, y: 1, size: 0.92 }), sinks);

/**
 * Each value pairs a ground name with a finished sign. For example, sa_frostweapon becomes "ice"
 * with a sword and a snowflake at 0.62 of its size. The signs are put together while the module
 * loads, so the helpers above must stay above: a const read before its line has run throws. Makers
 * such as s.heart need their parentheses even without arguments; passed bare, one would take the
 * bench for its material and return a sign that nobody draws. Keys are plain strings, so the type
 * does not catch a misspelt one.
 */
export const GROWN_SKILLS: Record<string, SkillSign> = {
	wz_sightblaster: ["fire", all(s.burst(fire, 9, 12), put(s.eye(glass("#e8732c")), { size: 0.9 }))],

	kn_onehand: ["blade", all(aslant(s.sword(metal("#f2d060"))), speedLines)],
	kn_chargeatk: ["blade", all(put(s.horseshoe, { x: -3, y: -2, size: 0.8 }), put(aslant(s.spear()), { z: 10 }))],

	ac_chargearrow: ["hunt", all(put(s.burst(wind, 8, 8), { x: 4.6, y: 4.6 }), aslant(s.arrow()))],
	ht_blitzbeat: ["hunt", all(put(s.burst(spark, 8, 9), { y: -3 }), s.bird)],
	ht_detecting: ["hunt", all(put(s.bird, { y: 3, size: 0.8 }), put(s.eye(), { y: -4.6, z: 8, size: 0.66 }))],
	ht_talkiebox: ["hunt", trapOf("#c9a45c", s.mark(pale))],
	ht_power: ["hunt", all(s.burst(fire, 8, 10), aslant(s.arrow()))],
	ht_phantasmic: ["hunt", all(put(s.ghost, { x: -2, y: 2, size: 0.9 }), put(aslant(s.arrow()), { z: 10, size: 0.9 }))],

	tf_sprinklesand: [
		"earth",
		all(
			put(s.hand(), { x: -3.4, y: 3, turn: 120, size: 0.7 }),
			times(s.orb(cloth("#e6cf9a"), 1.8), [p(3, 1), p(6, -1.4), p(1.4, -3.4), p(5, -5), p(-1.6, -7), p(2, -8)]),
		),
	],
	tf_throwstone: ["earth", all(put(s.orb(cloth("#a8a2a0"), 5.6), { x: -2.4, y: -2.4 }), speedLines)],

	as_sonicblow: [
		"night",
		all(
			s.burst(soul, 9, 12),
			times(aslant(s.dagger()), [p(-4.4, 2.4, 0.74), p(0, 0, 0.78, 6), p(4.4, -2.4, 0.74, 12)]),
		),
	],
	as_grimtooth: ["night", times(put(s.spike, {}), [p(-6, -2, 0.72, -16), p(6, -2, 0.72, 16), p(0, 0, 1.02)])],
	as_enchantpoison: ["venom", blessedBlade(s.drop(venom))],
	as_poisonreact: ["venom", armed(s.drop(venom))],
	as_venomdust: [
		"venom",
		times(s.orb(venom, 4), [p(-5, -3), p(0.6, 2.4, 1.2), p(5.4, -2.4), p(-3, 5.4, 0.6), p(5, 6, 0.5), p(0, -6, 0.7)]),
	],
	as_splasher: ["venom", all(s.burst(venom, 9, 12), put(s.skull, { size: 0.74 }))],
	as_venomknife: ["venom", all(falling(s.dagger(metal("#b8d06a"))), small(s.drop(venom), 6, 4, 0.5))],

	rg_backstap: ["night", all(put(s.dagger(), { turn: 180, x: -1.4 }), small(s.drop(red), 5, -5, 0.6))],
	rg_raid: ["night", all(s.burst(spark, 8, 11), aslant(s.dagger()), put(s.dagger(), { turn: -45, z: 6 }))],
	rg_intimidate: ["night", all(put(s.skull, { y: 2, size: 0.8 }), put(s.ringOf(soul, 9.4, 1, 3), { y: -6.4, z: 8 }))],
	rg_stealcoin: ["night", all(put(s.hand(), { x: -3, y: -2, size: 0.78, turn: -12 }), small(s.coin, 4.6, 4.4, 0.62))],
	rg_striparmor: ["night", stolen(s.armour)],
	rg_striphelm: ["night", stolen(s.helm)],
	rg_stripshield: ["night", stolen(s.shield(satin("#94503f")))],
	rg_stripweapon: ["night", stolen(aslant(s.sword()))],
	rg_closeconfine: [
		"night",
		all(put(s.ringOf(iron, 5.2, 1.6), { x: -3.6, y: 2.4 }), put(s.ringOf(iron, 5.2, 1.6), { x: 3.6, y: -2.4, z: 6 })),
	],

	cr_autoguard: ["blade", all(put(s.shield(satin("#b8473f"), gold), {}), rises)],
	cr_reflectshield: ["blade", armed(s.glint(spark, 12))],
	cr_shrink: ["blade", all(put(s.shield(satin("#8a7ab0"), gold), { size: 0.8 }), sinks)],
	cr_defender: [
		"blade",
		all(s.shield(satin("#5f86b8"), gold), put(s.arrow(), { turn: 250, x: 3, y: 3, z: 12, size: 0.72 })),
	],
	cr_devotion: ["holy", armed(s.heart())],
	cr_providence: ["holy", all(put(s.shield(satin("#f2eee2"), gold), { y: -1, size: 0.9 }), s.halo)],
	cr_shieldcharge: [
		"blade",
		all(put(s.burst(spark, 8, 9), { x: 4 }), put(s.shield(satin("#b8473f"), gold), { x: -2.4, size: 0.9 })),
	],
	cr_shieldboomerang: [
		"blade",
		all(s.ringOf(wind, 9.2, 1.1), put(s.shield(satin("#b8473f"), gold), { size: 0.72, z: 4, turn: 24 })),
	],
	cr_holycross: ["holy", all(s.cross(), put(aslant(s.sword()), { z: 8, size: 0.92 }))],
	cr_grandcross: ["holy", all(s.burst(holy, 12, 12), put(s.plus(satin("#fff2c4")), { size: 1.1 }))],
	cr_spearquicken: ["blade", all(aslant(s.spear()), speedLines)],

	al_holylight: ["holy", all(s.burst(holy, 8, 12), put(s.orb(glass("#9fdcf4"), 4.6), { z: 2 }))],
	pr_redemptio: [
		"holy",
		all(put(s.wings(), { y: 2 }), put(s.cross(), { y: -1, z: 8, size: 0.86 }), small(s.heart(), 0, -6, 0.4, 16)),
	],

	mo_fingeroffensive: [
		"soul",
		all(
			put(s.hand(), { x: -3, y: -3, turn: 20, size: 0.74 }),
			times(s.orb(glass("#6fc0f0"), 3), [p(2.4, 5.4), p(6.4, 1.4)]),
		),
	],
	mo_explosionspirits: ["soul", all(s.burst(fire, 10, 12), put(spirits, { size: 0.86, z: 4 }))],
	mo_absorbspirits: ["soul", all(put(spirits, { y: 1, size: 0.94 }), sinks)],
	mo_kitranslation: [
		"soul",
		all(put(spirits, { x: -2, y: 1.4, size: 0.8 }), small(put(s.up(gold), { turn: 90 }), 5, -4, 0.62)),
	],
	mo_investigate: ["soul", all(put(s.eye(glass("#8d5cc0")), { y: 3 }), put(s.hand(), { y: -4, z: 10, size: 0.66 }))],
	mo_chaincombo: ["soul", times(s.hand(), [p(-4, -2.4, 0.66), p(4, 2.4, 0.66, 8)])],
	mo_combofinish: ["soul", all(s.burst(spark, 8, 11), put(s.hand(), { size: 0.78 }))],
	mo_extremityfist: ["fire", all(s.burst(fire, 11, 12.4), put(s.hand(satin("#f2b48a")), { size: 0.9, turn: 12 }))],
	mo_bladestop: [
		"soul",
		all(aslant(s.sword(steel, 2.4)), put(s.hand(), { x: 2.6, y: 2.6, z: 10, turn: -45, size: 0.64 })),
	],
	mo_steelbody: ["soul", all(put(s.ringOf(soul, 10, 1), {}), put(s.armour, { size: 0.88, z: 4 }))],
	mo_balkyoung: ["soul", all(s.ringOf(spark, 9.4, 1.2), put(s.hand(), { size: 0.7, z: 4 }))],

	sa_spellbreaker: [
		"storm",
		all(aslant(s.wand), s.strokes(satin("#f2705a"), [p(-7, 7), p(7, -7)], [p(-7, 3), p(3, -7)])),
	],
	sa_dispell: ["storm", all(s.swirl(soul, 1.4), s.strokes(satin("#f2705a"), [p(-7, 7), p(7, -7)]))],
	sa_autospell: ["storm", all(put(s.book(satin("#5a4a9c")), { y: -2 }), small(s.lightning, 0, 5, 0.62))],
	sa_flamelauncher: ["fire", blessedBlade(s.flame())],
	sa_frostweapon: ["ice", blessedBlade(s.snowflake)],
	sa_lightningloader: ["storm", blessedBlade(s.lightning)],
	sa_seismicweapon: ["earth", blessedBlade(s.spike)],
	sa_volcano: ["fire", circled(s.flame(), fire)],
	sa_deluge: ["ice", circled(s.drop(blue), frost)],
	sa_violentgale: ["wind", circled(s.gust, wind)],
	sa_landprotector: ["earth", circled(s.shield(satin("#8a6244"), gold))],
	sa_elementfire: ["fire", all(s.ringOf(fire, 9.6, 1), put(s.gem(glass("#e8632c")), { size: 0.74, z: 4 }))],
	sa_elementwater: ["ice", all(s.ringOf(frost, 9.6, 1), put(s.gem(glass("#4fa6e6")), { size: 0.74, z: 4 }))],
	sa_elementwind: ["wind", all(s.ringOf(wind, 9.6, 1), put(s.gem(glass("#7fd8a2")), { size: 0.74, z: 4 }))],
	sa_elementground: ["earth", all(s.ringOf(gold, 9.6, 1), put(s.gem(glass("#c98f4c")), { size: 0.74, z: 4 }))],

	am_demonstration: ["fire", thrown(s.bottle(glass("#e8632c")), s.flame())],
	am_acidterror: ["venom", thrown(s.bottle(glass("#a8c84a")), s.skull)],
	am_potionpitcher: ["trade", thrown(s.bottle(glass("#e0525a")), s.plus(green))],
	am_berserkpitcher: ["trade", thrown(s.bottle(glass("#f0b040")), s.mark())],
	am_callhomun: ["home", all(put(s.bell, { x: -1.6, y: -1, size: 0.94 }), small(s.heart(), 5, 5.4, 0.5))],
	am_rest: ["home", all(s.moon(), small(s.heart(satin("#f2a2c0")), 3.4, 1, 0.56))],
	am_resurrecthomun: ["home", all(put(s.wings(), { y: 1 }), put(s.heart(), { z: 6, size: 0.66 }), s.halo)],

	bs_greed: ["trade", all(put(s.bag, { x: -2, y: -1 }), times(s.coin, [p(5, 5, 0.4, 12), p(6, -3, 0.46, 14)]))],
	bs_adrenaline2: ["forge", all(s.burst(fire, 8, 11), aslant(s.axe), small(s.up(spark), 5.4, -4.6, 0.6))],
	mc_loud: ["trade", all(put(s.burst(spark, 10, 12), {}), put(shout(), { size: 0.9, z: 2 }))],

	ba_musicalstrike: ["home", all(aslant(s.arrow()), small(note, -3.6, 3.6, 0.72))],
	ba_frostjoker: ["ice", all(put(shout(satin("#c4e8f6")), {}), small(s.snowflake, 6, 6, 0.5, 16))],
	ba_pangvoice: ["home", all(s.ringOf(wind, 10, 1), s.ringOf(wind, 7, 1), put(note, { size: 0.8, z: 6 }))],
	ba_whistle: ["home", all(put(s.gust, { size: 0.94 }), small(note, 4, 4, 0.7))],
	dc_humming: ["home", all(put(s.heart(satin("#f2a2c0")), { x: -2, y: -1, size: 0.9 }), small(note, 4, 3, 0.7))],
	bd_lullaby: ["dusk", all(put(s.moon(), { x: -3, size: 0.92 }), small(note, 4, 1, 0.62))],
	dc_throwarrow: ["home", all(put(s.arrow(), { turn: -45 }), small(note, 3.8, 3.8, 0.72))],
	dc_winkcharm: ["home", all(put(s.eye(glass("#c45a9c")), { y: -2.4 }), small(s.heart(), 4, 6, 0.56))],
	dc_scream: ["home", all(s.ringOf(spark, 10.4, 1), put(shout(), { size: 0.92 }))],
};
