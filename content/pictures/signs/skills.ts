// What each skill's picture shows. The ground tells the power behind it, the sign what it does.

import type { Picture } from "../drawing/picture";
import { p } from "../drawing/point";
import {
	cloth,
	fire,
	frost,
	glass,
	gold,
	holy,
	ink,
	leather,
	linen,
	metal,
	satin,
	soul,
	spark,
	steel,
	venom,
	wind,
} from "../drawing/stuffs";
import { GROWN_SKILLS } from "./grown-skills";
import * as s from "./signs";
import { all, put, times } from "./signs";
import {
	aslant,
	blue,
	falling,
	forged,
	GROUNDS,
	green,
	red,
	rises,
	type SkillSign,
	sinks,
	small,
	trapOf,
} from "./skill-parts";
import { onTile } from "./tile";

/**
 * Each skill's code leads to its ground and its sign. A sign is a function that draws only when it
 * is handed a bench, so this table holds no pictures. Inside all, the signs draw in the order
 * given on one bench, and z tells which stands in front: small lifts to 12 unless told otherwise,
 * and times lifts each copy 2 above the last. Some signs are ready for use, such as s.skull;
 * others, such as s.sword, must be called first. A misspelt ground fails to compile, a misspelt
 * code does not.
 */
const FIRST: Record<string, SkillSign> = {
	nv_basic: [
		"dusk",
		all(s.glint(holy, 9.4), small(s.glint(holy, 6), 6.6, 6.6, 0.5), small(s.glint(holy, 6), -6.4, -6, 0.4)),
	],
	nv_firstaid: [
		"dusk",
		all(
			aslant((b) => b.line(cloth("#f0d2a8"), [p(0, -7.4, 3.4), p(0, 7.4, 3.4)], { flat: 0.4 })),
			small(s.plus(red), 0, 0, 0.44),
		),
	],
	nv_trickdead: [
		"dusk",
		all(put(s.skull, { turn: -70, y: -2 }), small(s.glint(spark, 7), -5, 7, 0.5), small(s.glint(spark, 7), 5, 8, 0.4)),
	],

	sm_sword: ["blade", aslant(s.sword())],
	sm_twohand: ["blade", aslant(s.sword(steel, 3))],
	sm_recovery: ["blade", all(s.heart(), rises)],
	sm_bash: [
		"blade",
		all(
			put(s.burst(spark, 7, 8), { x: -4.6, y: -4.6 }),
			put(s.sword(steel, 2.2), { turn: 225, x: 2, y: 2, size: 0.98 }),
		),
	],
	sm_provoke: ["blade", s.mark(satin("#f2705a"))],
	sm_magnum: [
		"fire",
		all(
			put(s.burst(fire, 9, 11), { y: -2 }),
			put(s.sword(steel, 2.2), { turn: 180, y: 1 }),
			put(s.ringOf(fire, 9.4, 1, 3), { y: -6, z: 8 }),
		),
	],
	sm_endure: ["blade", all(s.shield(satin("#94503f")), small(s.heart(), 0, 0.6, 0.5, 3))],

	mg_srecovery: ["storm", all(s.drop(blue), rises)],
	mg_sight: ["fire", all(s.eye(glass("#e8732c")), small(s.flame(), 0, 7.4, 0.46))],
	mg_napalmbeat: ["soul", all(s.burst(soul, 7, 12), put(s.ghost, { size: 0.9, z: 4 }))],
	mg_safetywall: [
		"soul",
		all(
			(b) => {
				// The posts get shorter towards the sides: at x = 1.8 the top is 6 - 1.08 = 4.92,
				// at 5.4 it is 2.76, and the absolute value keeps left and right alike. Their feet
				// stand at y = -7, the middle of the ring that follows, which passes in front of
				// them with its z of 4.
				for (const x of [-5.4, -1.8, 1.8, 5.4])
					b.line(satin("#f2a2c0"), [p(x, -7, 1.7), p(x, 6 - Math.abs(x) * 0.6, 1.4)], { flat: 0.6 });
			},
			put(s.ringOf(holy, 8, 1, 2.4), { y: -7, z: 4 }),
		),
	],
	mg_soulstrike: ["soul", times(s.comet(soul), [p(3.4, 4.4, 0.5), p(-4, 1, 0.6), p(3, -4.4, 0.72)])],
	mg_coldbolt: ["ice", times(put(s.icicle, { turn: 30 }), [p(6, 3.4, 0.66), p(-3.6, -0.4, 0.92)])],
	mg_frostdiver: ["ice", times(s.iceBlock, [p(-7, -4.4, 0.5, -14), p(-1.6, -2, 0.76, -4), p(5, 0, 1, 10)])],
	mg_stonecurse: [
		"earth",
		s.face(cloth("#a8a2a0"), (b) => {
			// Both eyes are level strokes 2 long, from -4 to -2 and from 2 to 4. These strokes go
			// to s.face as its second argument, so that they belong to the face and need no
			// placing of their own.
			for (const x of [-3, 3]) b.line(cloth("#4a4456"), [p(x - 1, 1, 0.8), p(x + 1, 1, 0.8)]);
			// A crack down one side of the brow, thinner than the eyes and the mouth and in a
			// lighter grey, so that it does not read as a third feature.
			b.line(cloth("#6a6478"), [p(-5, 6, 0.5, -1), p(-2, 3.4, 0.5), p(-4, 0, 0.5)]);
			// The mouth is a level line in the colour of the eyes. It runs from -1.4 to 1.8, a
			// little off the middle.
			b.line(cloth("#4a4456"), [p(-1.4, -3.4, 0.7), p(1.8, -3.4, 0.7)]);
		}),
	],
	mg_fireball: ["fire", put(s.comet(fire), { size: 1.06 })],
	mg_firewall: ["fire", times(s.flame(), [p(-6.4, -1, 0.72), p(6.4, -1, 0.72), p(0, 0, 0.94)])],
	mg_firebolt: ["fire", times(falling(s.flame()), [p(5.4, 4.4, 0.56), p(-2.4, -1, 0.94)])],
	mg_lightningbolt: ["storm", put(s.lightning, { size: 0.98 })],
	mg_thunderstorm: ["storm", all(put(s.lightning, { y: -4, size: 0.72 }), put(s.cloud, { y: 5, z: 4, size: 0.94 }))],
	mg_energycoat: [
		"storm",
		all(put(s.ringOf(soul, 9, 1.3), {}), put(s.shield(glass("#7f9ae6"), metal("#c3cfdc")), { size: 0.72 })),
	],

	al_dp: ["holy", all(s.shield(satin("#f2eee2")), small(s.cross(gold), 0, 0.6, 0.56, 3))],
	al_demonbane: ["holy", all(put(s.skull, { y: -3, size: 0.74 }), put(s.cross(), { y: 5, z: 14, size: 0.6 }))],
	al_ruwach: ["holy", all(s.eye(glass("#6fc0ea")), small(s.glint(holy, 8), 0, 8, 0.5))],
	al_pneuma: ["wind", all(put(s.gust, { y: -2, size: 0.96 }), small(aslant(s.arrow()), 4.4, 5, 0.62))],
	al_teleport: ["holy", all(s.wings(), small(s.up(holy), 0, 0.6, 0.72))],
	al_warp: ["holy", all(put(s.swirl(glass("#6fc0ea")), { size: 1.04 }), small(s.glint(holy, 8), 0, 0, 0.5))],
	al_heal: [
		"holy",
		all(put(s.hand(), { y: -4, size: 0.76, turn: 90 }), put(s.plus(green), { y: 4.4, z: 6, size: 0.62 })),
	],
	al_incagi: ["holy", all(put(s.boot(), { x: 1 }), s.footwing, rises)],
	al_decagi: ["night", all(put(s.boot(satin("#a08cc8")), { x: -0.6 }), sinks)],
	al_holywater: ["holy", all(s.bottle(glass("#9cd4f0")), small(s.cross(gold), 0, -3, 0.36))],
	al_crucis: ["holy", all(s.burst(holy, 8, 11), s.cross(satin("#f2eee2")))],
	al_angelus: ["holy", all(put(s.wings(), { y: 1 }), put(s.bell, { size: 0.76, y: -0.4, z: 6 }))],
	al_blessing: [
		"holy",
		all(
			put(s.hand(), { x: -3.4, y: -3.4, turn: -16, size: 0.72 }),
			put(s.glint(holy, 9), { x: 4, y: 4, z: 4, size: 0.8 }),
		),
	],
	al_cure: ["holy", all(s.leafSign, small(s.drop(blue), 4.6, -4, 0.56))],

	mc_inccarry: ["trade", all(s.bag, rises)],
	mc_discount: ["trade", all(s.coin, sinks)],
	mc_overcharge: ["trade", all(s.coin, rises)],
	mc_pushcart: ["trade", s.cart],
	mc_identify: ["trade", s.lens],
	mc_vending: ["trade", s.stall],
	mc_mammonite: ["trade", all(s.burst(spark), times(s.coin, [p(-3.4, -3, 0.5), p(4, -1.4, 0.54), p(0, 4, 0.6)]))],
	mc_cartrevolution: ["trade", all(put(s.cart, { size: 0.8 }), put(s.ringOf(spark, 9.6, 0.9, 4), { z: 10, y: -4 }))],

	ac_owl: ["hunt", s.owl],
	ac_vulture: ["hunt", s.bird],
	ac_concentration: ["hunt", s.target],
	ac_double: ["hunt", times(aslant(s.arrow()), [p(-3.4, 3.4, 0.9), p(3.4, -3.4, 0.9)])],
	ac_shower: ["hunt", times(put(s.arrow(), { turn: 180 }), [p(-6, 1.4, 0.7), p(6, 2.4, 0.7), p(0, -1, 0.84)])],

	tf_double: ["night", all(aslant(s.dagger()), put(s.dagger(), { turn: -45, z: 6 }))],
	tf_miss: [
		"night",
		all(
			put(s.boot(satin("#8a7ab0")), { x: -4, y: 1.4, size: 0.84 }),
			put(s.boot(), { x: 3, y: -1.4, z: 8, size: 0.84 }),
		),
	],
	tf_steal: [
		"night",
		all(put(s.bag, { x: -1.4, y: -1, size: 0.96 }), put(s.dagger(), { x: 4.4, y: 3.4, z: 10, size: 0.76, turn: 225 })),
	],
	tf_hiding: [
		"night",
		(b) => {
			// The pairs for turned are a height and the half-width there, not x and y. This hood
			// is 8.8 wide to each side at its foot and comes down to 0 at height 9.6, which closes
			// it at the top.
			b.turned(cloth("#6a5a8c"), [p(-9.6, 8.8), p(-5, 7.4), p(1, 7.8), p(6, 5.8), p(9, 2), p(9.6, 0)]);
			// The dark of the face has to come through the front of the hood. At height 0 the hood
			// is about 7.7 deep, while this flattened ball reaches 6.8 + 2 = 8.8; with a smaller z
			// it would sink into the cloth.
			b.ball(cloth("#2b1d3a"), 0, 0, 5.4, { ry: 5.6, rz: 2, z: 6.8 });
			// The last number of each point is its depth. At 10 the eyes lie in front of the dark
			// ball, which ends at 8.8. Each is 1.8 long, the left one from -3.1 to -1.3.
			for (const x of [-2.2, 2.2]) b.line(spark, [p(x - 0.9, 0.6, 0.8, 10), p(x + 0.9, 0.6, 0.8, 10)]);
		},
	],
	tf_poison: ["venom", all(aslant(s.dagger(metal("#b8d06a"))), small(s.drop(venom), 6, -4.4, 0.5))],
	tf_detoxify: ["venom", all(put(s.drop(venom), { x: -1 }), small(s.plus(satin("#f2eee2")), 5.4, -4.6, 0.5))],

	all_resurrection: [
		"holy",
		all(put(s.wings(), { y: 1.4, size: 1.04 }), put(s.heart(satin("#f0c070")), { y: -2, z: 6, size: 0.56 }), s.halo),
	],

	kn_spearmastery: ["blade", aslant(s.spear())],
	kn_pierce: ["blade", all(put(s.burst(spark, 8, 8), { x: 4.4, y: 4.4 }), aslant(s.spear()))],
	kn_brandishspear: [
		"blade",
		all(
			(b) => b.line(holy, [p(-9, 4, 0.3), p(-4, 8.4, 1.5), p(3.4, 8, 1.9), p(8.6, 2, 0.3)], { flat: 0.4 }),
			put(s.spear(), { turn: 70, y: -2.4 }),
		),
	],
	kn_spearstab: [
		"blade",
		all(
			put(s.spear(), { turn: 90 }),
			times((b) => b.line(holy, [p(-8, 0, 0.3), p(3, 0, 0.9)]), [p(0, 5), p(0, -5)]),
		),
	],
	kn_spearboomerang: ["blade", all(put(s.ringOf(wind, 8.8, 1), {}), put(aslant(s.spear()), { size: 0.9, z: 4 }))],
	kn_twohandquicken: [
		"blade",
		all(
			aslant(s.sword(metal("#f2d060"), 2.8)),
			times((b) => b.line(spark, [p(-3, -3, 0.3), p(3, 3, 0.8)]), [p(-6, 2), p(4.4, -5)]),
		),
	],
	kn_autocounter: ["blade", all(aslant(s.sword()), put(s.sword(), { turn: -45, z: 6 }))],
	kn_bowlingbash: ["blade", all(put(s.burst(fire, 8, 9), { x: 3, y: -3 }), put(s.sword(steel, 2.8), { turn: 135 }))],
	kn_riding: ["blade", s.horseshoe],
	kn_cavaliermastery: ["blade", all(s.horseshoe, small(s.glint(spark, 9), 0, -1.4, 0.6))],

	pr_macemastery: ["holy", aslant(s.mace)],
	pr_impositio: [
		"holy",
		all(
			put(s.sword(metal("#f2e2a0"), 2.2), {}),
			times((b) => b.line(holy, [p(0, -3, 0.3), p(0, 3, 0.9)]), [p(-6, 1), p(6, 1)]),
		),
	],
	pr_suffragium: ["holy", all(s.hourglass, small(s.glint(holy, 8), 6, 6, 0.6))],
	pr_aspersio: ["holy", all(aslant(s.sword()), times(s.drop(blue), [p(-5, 4.6, 0.5), p(5, -4, 0.5)]))],
	pr_benedictio: [
		"holy",
		all(
			put((b) => {
				// Heights and half-widths again: 6.4 at the foot, drawn in to 5 at height -2, out
				// to 6.4 at height 4 and in to 3 at the top. The cross that follows is lifted to z
				// 12 to lie in front.
				b.turned(linen, [p(-8, 6.4), p(-2, 5), p(4, 6.4), p(6.4, 3)], { deep: 0.6 });
				// k mirrors one side into the other. The strokes begin at 5 from the middle,
				// inside the body, which is 6.4 wide at that height, so no gap shows where they
				// join it.
				for (const k of [-1, 1]) b.line(linen, [p(k * 5, 4, 2.4), p(k * 8, -1, 2.2)]);
			}, {}),
			small(s.cross(gold), 0, -0.6, 0.6),
		),
	],
	pr_sanctuary: [
		"holy",
		all(put(s.ringOf(holy, 9.6, 1.2, 4), { y: -5 }), put(s.plus(green), { y: 1, z: 6, size: 0.8 })),
	],
	pr_slowpoison: [
		"venom",
		all(put(s.drop(venom), { x: -3.4, size: 0.9 }), put(s.hourglass, { x: 4.4, y: -1.4, z: 8, size: 0.66 })),
	],
	pr_strecovery: ["holy", all(put(s.eye(), { y: -2 }), small(s.plus(green), 0, 6.4, 0.5))],
	pr_kyrie: ["holy", all(put(s.wings(), { y: 2 }), put(s.shield(satin("#f2eee2")), { size: 0.72, y: -1, z: 6 }))],
	pr_magnificat: [
		"holy",
		all(put(s.book(satin("#4a5fa8")), { y: -1.4 }), times(s.glint(frost, 7), [p(-5, 7.4, 0.5), p(4, 8, 0.6)])),
	],
	pr_gloria: ["holy", all(s.burst(holy, 10, 12), put(s.clover, { size: 0.9 }))],
	pr_lexdivina: [
		"holy",
		s.face(
			satin("#f0d8b8"),
			s.strokes(ink("#2b1d2c"), [p(-3.2, 2.4), p(-3.2, 1)], [p(3.2, 2.4), p(3.2, 1)]),
			s.strokes(ink("#c0393f"), [p(-3, -1.8), p(3, -5.6)], [p(3, -1.8), p(-3, -5.6)]),
		),
	],
	pr_turnundead: ["holy", all(s.burst(holy, 8, 12), put(s.skull, { size: 0.8 }))],
	pr_lexaeterna: [
		"holy",
		all(
			put(s.sword(), { turn: 150, x: -3.4 }),
			put(s.sword(), { turn: 210, x: 3.4, z: 6 }),
			small(s.burst(spark, 6, 8), 0, -7, 0.7, 20),
		),
	],
	pr_magnus: ["holy", all(put(s.ringOf(holy, 9.6, 1, 3.4), { y: -6 }), put(s.cross(), { size: 1.04, z: 4 }))],

	wz_firepillar: [
		"fire",
		all(
			(b) => b.line(fire, [p(0, -8, 4.4), p(0, 0, 3.6), p(0, 9, 2.4)], { flat: 0.6 }),
			put(s.ringOf(fire, 8.6, 1, 2.6), { y: -7, z: 6 }),
		),
	],
	wz_sightrasher: [
		"fire",
		all(
			times(s.comet(fire), [p(0, 7, 0.4, 135), p(7, 0, 0.4, 225), p(0, -7, 0.4, 315), p(-7, 0, 0.4, 45)]),
			small(s.orb(fire, 6), 0, 0, 0.6),
		),
	],
	wz_meteorstorm: [
		"fire",
		all(
			(b) => {
				// The tail starts 4 thick under the rock and thins to 0.3 at (9, 10). It leans the
				// same way as the tail of s.comet, so that the small comet beside it seems to fall
				// along with it.
				b.line(fire, [p(-1, 0, 4), p(3, 4.4, 2.6), p(9, 10, 0.3)], { flat: 0.6 });
				// The rock's middle is about 3.1 away from the thick start of the tail and its
				// radius is 5.4, so it covers that end. The z of 3 brings it in front of the
				// flames.
				b.ball(cloth("#8a5448"), -3, -2.4, 5.4, { z: 3 });
				// Glowing spots half sunk into the rock. At these two places its surface lies at a
				// depth of about 7.8, so balls of 1.3 set at 8 stand out; moving the rock or
				// changing its size means setting this z anew.
				for (const [x, y] of [p(-5, -1), p(-1.4, -4.4)]) b.ball(fire, x, y, 1.3, { z: 8 });
			},
			small(s.comet(fire), 6, -5.4, 0.46),
		),
	],
	wz_jupitel: [
		"storm",
		all(put(s.burst(spark, 9, 12), {}), put(s.orb(glass("#6fa0f0"), 6), { z: 2 }), small(s.lightning, 0, 0, 0.56)),
	],
	wz_lord: [
		"storm",
		all(
			put(s.lightning, { x: -6, size: 0.74 }),
			put(s.lightning, { x: 6, size: 0.74 }),
			put(s.lightning, { y: -0.6, z: 8, size: 0.98 }),
		),
	],
	wz_waterball: [
		"ice",
		all(
			s.orb(glass("#4fa6e6"), 8),
			(b) => b.line(frost, [p(-4.4, -3, 0.4, 9), p(0, -5, 1, 9), p(4.6, -2.6, 0.4, 9)]),
			small(s.drop(blue), 7, 7, 0.4),
		),
	],
	wz_icewall: ["ice", times(s.iceBlock, [p(-6.4, -1, 0.84, -4), p(6.4, -1, 0.84, 4), p(0, 0, 1.04)])],
	wz_frostnova: ["ice", all(s.burst(frost, 8, 12), small(s.orb(glass("#8ad2ee"), 8), 0, 0, 0.6))],
	wz_stormgust: ["ice", all(put(s.snowflake, { size: 1 }))],
	wz_earthspike: [
		"earth",
		all(put(s.spike, { size: 1.06 }), times(s.orb(cloth("#8a6244"), 3), [p(-6, -6.4, 0.8), p(6, -6.4, 0.7)])),
	],
	wz_heavendrive: ["earth", times(s.spike, [p(-6, -2, 0.74, -12), p(6, -2, 0.74, 12), p(0, 0, 1.04)])],
	wz_quagmire: ["earth", s.mire],
	wz_estimation: ["storm", all(put(s.skull, { x: -2, y: 2, size: 0.66 }), s.lens)],

	bs_iron: ["forge", s.ingot(metal("#98a3b0"))],
	bs_steel: ["forge", all(s.ingot(metal("#d3dde6")), small(s.glint(spark, 8), 5.4, 6, 0.6))],
	bs_enchantedstone: ["forge", all(s.gem(glass("#e8732c")), small(s.glint(spark, 8), 6, 6, 0.6))],
	bs_orideocon: ["forge", s.ore(metal("#b48fd8"))],
	bs_dagger: ["forge", forged(s.dagger())],
	bs_sword: ["forge", forged(s.sword())],
	bs_twohandsword: ["forge", forged(s.sword(steel, 2.8))],
	bs_axe: ["forge", forged(s.axe)],
	bs_mace: ["forge", forged(s.mace)],
	bs_knuckle: [
		"forge",
		forged((b) => {
			// The spikes spread a little as they rise, since the tip takes 1.1 times the x of the
			// root: 4 becomes 4.4 and the middle one stays upright. This sign is drawn upright,
			// for forged leans it by 45, shrinks it and lifts it above the anvil.
			for (const x of [-4, 0, 4]) b.line(steel, [p(x, 0, 1.3), p(x * 1.1, 8, 0.2)]);
			// The strap is 2.4 thick around y = -2 and so reaches up to 0.4, just over the roots
			// of the spikes at y = 0. Its depth of 1 helps it to lie over them.
			b.line(leather, [p(-4.4, -2, 2.4, 1), p(4.4, -2, 2.4, 1)]);
		}),
	],
	bs_spear: ["forge", forged(s.spear())],
	bs_hiltbinding: [
		"forge",
		aslant((b) => {
			// The blade is cut off by the edge of the picture, not by a point. It runs to y = 13,
			// beyond the usual 9, but aslant turns it by 45, and its end then lies about 9.2 along
			// both axes, in the corner.
			b.line(steel, [p(0, 5, 3), p(0, 13, 3)], { flat: 0.5 });
			// The guard covers y from 2.5 to 5.5 and so hides the joint, where the blade begins at
			// 5 and the grip ends near 2.
			b.line(gold, [p(-6, 4, 1.5), p(6, 4, 1.5)]);
			b.line(leather, [p(0, 2, 2.1), p(0, -8, 2.1)]);
			// Three windings, each rising 1.4 from left to right: the first goes from -0.7 to 0.7.
			// At depth 2 with a thickness of 0.7 they come out to 2.7, in front of the leather,
			// which is 2.1 thick.
			for (const y of [0, -3, -6]) b.line(linen, [p(-2, y - 0.7, 0.7, 2), p(2, y + 0.7, 0.7, 2)]);
			// The knob is 2.4 in radius, so its upper edge is at -8, right where the grip ends.
			// Move both together.
			b.ball(gold, 0, -10.4, 2.4);
		}),
	],
	bs_findingore: [
		"forge",
		all(put(s.ore(metal("#e0ad45")), { x: -2, y: -2, size: 0.86 }), put(s.lens, { x: 3, y: 3, z: 10, size: 0.72 })),
	],
	bs_weaponresearch: ["forge", all(s.book(satin("#b8473f")), small(aslant(s.sword()), 0, 1, 0.78))],
	bs_repairweapon: ["forge", all(aslant(s.sword()), put(s.hammer(), { turn: -45, z: 8, size: 0.9 }))],
	bs_skintemper: ["forge", all(put(s.flame(), { y: 1, size: 1.06 }), put(s.hand(), { y: -2.4, z: 8, size: 0.66 }))],
	bs_hammerfall: ["forge", all(put(s.burst(spark, 8, 8), { y: -5 }), put(s.hammer(), { turn: 180, y: 2 }))],
	bs_adrenaline: ["forge", all(aslant(s.axe), small(s.up(spark), 5.4, -4.6, 0.6))],
	bs_weaponperfect: ["forge", all(aslant(s.sword()), times(s.glint(spark, 8), [p(-5, 4, 0.6), p(4.6, -4.6, 0.5)]))],
	bs_overthrust: ["forge", all(s.burst(fire, 8, 11), aslant(s.sword(), 0), small(s.up(red), 6, -5, 0.5))],
	bs_maximize: ["forge", all(s.burst(spark, 10, 12), put(s.hammer(gold), { turn: 40 }))],

	ht_skidtrap: ["hunt", trapOf("#7fcfa2", s.swirl(linen, 1.2))],
	ht_landmine: ["hunt", trapOf("#a67c48", s.spike)],
	ht_anklesnare: ["hunt", trapOf("#8a5636", s.boot(linen))],
	ht_shockwave: ["hunt", trapOf("#8d5cc0", s.ringOf(linen, 7, 2))],
	ht_sandman: ["hunt", trapOf("#54609c", s.moon())],
	ht_flasher: ["hunt", trapOf("#e0ad45", s.glint(linen, 11))],
	ht_freezingtrap: ["hunt", trapOf("#4384d6", s.snowflake)],
	ht_blastmine: ["hunt", trapOf("#4fae86", s.gust)],
	ht_claymoretrap: ["hunt", trapOf("#b8473f", s.flame())],
	ht_removetrap: [
		"hunt",
		all(
			put(s.trap(satin("#8a5636")), { x: -1.4, y: -1.4, size: 0.9 }),
			put(s.hammer(), { x: 2.4, y: 2.4, z: 8, size: 0.84, turn: 225 }),
		),
	],

	mo_callspirits: ["soul", times(s.orb(glass("#6fc0f0"), 4.4), [p(0, 5.4), p(-5, -1.4), p(5, -1.4), p(0, -6.4, 0.6)])],
	sa_magicrod: ["storm", all(s.swirl(soul, 1), aslant(s.wand))],
	we_male: ["home", s.weddingRing(red)],
	we_female: ["home", s.weddingRing(blue)],
	we_callpartner: [
		"home",
		all(
			put(s.heart(), { x: -3.4, y: 2.4, size: 0.66 }),
			put(s.heart(satin("#f2a2c0")), { x: 3.6, y: -2, z: 6, size: 0.72 }),
		),
	],
	we_baby: [
		"home",
		all((b) => {
			// The bottle's body, by height and half-width. It is 5 wide to each side from -7 to 2,
			// and the marks below count on that number.
			b.turned(linen, [p(-9, 4.6), p(-7, 5), p(2, 5), p(4, 4)]);
			// The teat begins at 3.4, a little below the end of the body at 4, so that the two
			// overlap without a gap. The half-width of 0 at height 9.6 closes it.
			b.turned(satin("#f2a2c0"), [p(3.4, 4.8), p(5.4, 4.8), p(7.4, 2), p(9.4, 1.4), p(9.6, 0)]);
			// The marks follow the round glass. The body is 5 deep in the middle and, at x = 3,
			// the root of 25 - 9, which is 4; depths of 5.4 and 4.4 keep both ends 0.4 in front of
			// it.
			for (const y of [-5, -2]) b.line(satin("#6fb0d8"), [p(0, y, 0.6, 5.4), p(3, y, 0.6, 4.4)]);
		}),
	],
};
/**
 * Later entries win: a code that stands in both tables takes its picture from GROWN_SKILLS. The
 * older name at the end reads FIRST, so a new pr_lexdivina in GROWN_SKILLS would not change it.
 * Status pictures look up their signs here too, by the name of their icon.
 */
export const SKILLS: Record<string, SkillSign> = {
	...FIRST,
	...GROWN_SKILLS,
	/** Older name of the same prayer. */
	al_lexdivina: FIRST.pr_lexdivina,
};

/** Skills that one has rather than does stand on parchment. */
const KNOWLEDGE = new Set(
	"sm_sword sm_twohand sm_recovery mg_srecovery al_dp al_demonbane mc_inccarry mc_discount mc_overcharge mc_pushcart ac_owl ac_vulture tf_double tf_miss kn_spearmastery kn_riding kn_cavaliermastery pr_macemastery bs_hiltbinding bs_findingore bs_weaponresearch bs_skintemper".split(
		" ",
	),
);

/**
 * Draws one skill on its tile. Being in KNOWLEDGE decides the tile alone: sm_sword is listed under
 * "blade", yet it lies on parchment and its ground goes unused, while its sign is drawn as for any
 * other skill.
 */
export function skillPicture(code: string): Picture {
	// An unknown code gives undefined, and taking it apart throws a TypeError. The Record type
	// does not warn of this, so callers must pass a code that is in SKILLS.
	const [ground, sign] = SKILLS[code];
	// Parchment has a second colour of its own; the other tiles pass their ground for both.
	return KNOWLEDGE.has(code) ? onTile("#e3c993", "#a8703f", sign) : onTile(GROUNDS[ground], GROUNDS[ground], sign);
}
