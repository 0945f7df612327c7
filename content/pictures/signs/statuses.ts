// Status icons: a bead of glass, gold-rimmed for good and wine-red for harm, with the sign of what has happened.

import type { StatusMetadata } from "../../../src/data/status-effects";
import type { Picture } from "../drawing/picture";
import { p } from "../drawing/point";
import { cloth, frost, glass, gold, holy, ink, iron, linen, satin, soul, spark, venom } from "../drawing/stuffs";
import { Whim } from "../items/whim";
import * as s from "./signs";
import { all, put } from "./signs";
import { SKILLS } from "./skills";
import { onBead } from "./tile";

/**
 * Runs a dark zigzag from top to bottom over the finished sign. Its depth of 14 brings it in front
 * of signs that are built up of several layers.
 */
const broken = (sign: s.Sign): s.Sign =>
	all(sign, (b) =>
		b.line(ink("#2b1d2c"), [p(-4, 9, 0.9, 14), p(1, 3, 0.9, 14), p(-2, -1, 0.9, 14), p(3, -9, 0.9, 14)]),
	);
const less = put(s.down(), { x: 5, y: -4.4, z: 14, size: 0.66 });
const more = put(s.up(satin("#7cc45c")), { x: 5, y: -4.4, z: 14, size: 0.66 });
const slanted = (sign: s.Sign): s.Sign => put(sign, { turn: 45 });
const line = ink("#2b1d2c");
const sleepy = s.face(
	satin("#f0d8b8"),
	s.strokes(line, [p(-5, 1), p(-2, 1)], [p(2, 1), p(5, 1)], [p(-1, -4), p(1, -4)]),
);
const pained = s.face(
	satin("#d8d0a0"),
	s.strokes(line, [p(-5, 3), p(-2, 1), p(-5, -1)], [p(5, 3), p(2, 1), p(5, -1)], [p(-2, -4.6), p(2, -4.6)]),
);
/** Words of a status' name, the first that fits wins. */
const BY_WORD: readonly (readonly [words: string, sign: s.Sign])[] = [
	["weight", s.weight],
	["quicken quick haste acceleration atthaste agility speed", all(put(s.boot(), { x: 1 }), s.footwing)],
	["slowcast slow", s.hourglass],
	["weapon", slanted(s.sword())],
	["shield", s.shield()],
	["armor armour", s.armour],
	["helm", s.helm],
	["weight50 burden", s.weight],
	["venombleed toxin poison venom", s.drop(venom)],
	["criticalwound bleed wound", s.drop(satin("#d8453f"))],
	["paralyse paralysis stun jointbeat stop postdelay", put(s.lightning, { size: 0.94 })],
	["spiderweb web snare", s.web],
	["wink charm love", s.heart(satin("#f2a2c0"))],
	["sacrifice devotion", all(s.heart(), put(s.cross(gold), { z: 8, size: 0.5 }))],
	["suiton water", s.drop(glass("#4fa0e6"))],
	[
		"mushroom",
		(b) => {
			b.turned(linen, [p(-8, 2.6), p(0, 2.4)]);
			// The cap starts with a half-width of 0 at -1.4 and springs to 8 at -1, which closes
			// it from below. The stem ends at 0, inside the cap.
			b.turned(satin("#8d5cc0"), [p(-1.4, 0), p(-1, 8), p(4, 6), p(7, 0)]);
		},
	],
	["deathhurt death skull undead propertyundead", s.skull],
	["pyrexia fever fire burning", s.flame()],
	["oblivion oblivioncurse curse mind mindbreaker confusion illusion", put(s.swirl(soul), { size: 1.04 })],
	["leechesend leech", (b) => b.line(satin("#a8505a"), [p(-8, -4, 1.6), p(-3, 3, 3), p(3, -2, 3.2), p(8, 4, 1.4)])],
	["frost frostmisty freeze frozen cold", s.snowflake],
	["marsh abyss mud quagmire", s.mire],
	[
		"bite wugbite claw",
		(b) => {
			for (const x of [-4.4, 0, 4.4]) b.line(satin("#d8453f"), [p(x + 2.4, 8, 0.4), p(x, 0, 1.5), p(x - 2.4, -8, 0.4)]);
		},
	],
	[
		"confine root",
		(b) => {
			for (const x of [-5.4, 0, 5.4]) b.line(iron, [p(x, -9, 1.1), p(x, 9, 1.1)]);
			// The crossbars lie at depth 2, in front of the upright bars.
			for (const y of [-7, 7]) b.line(iron, [p(-8, y, 1.2, 2), p(8, y, 1.2, 2)]);
		},
	],
	["fury rage berserk", s.mark(satin("#f2705a"))],
	["thrust power strength overthrustmax", all(slanted(s.sword()), more)],
	["sleep", sleepy],
	["pain hurt", pained],
	[
		"food str agi vit int dex luk",
		(b) => {
			b.turned(cloth("#b8473f"), [p(-6, 3), p(0, 8.4), p(1.6, 8.6)]);
			// The filling is a ball pressed flat, 7 wide to each side, so it stays inside the
			// bowl's rim of 8.6.
			b.ball(cloth("#e8b85a"), 0, 2, 7, { ry: 2.4 });
		},
	],
	["exp", s.book(satin("#4a5fa8"))],
	["ride riding", s.horseshoe],
	[
		"hiding hide cloak invisible",
		s.face(satin("#6a5a8c"), s.strokes(ink("#ffe75a"), [p(-4, 1), p(-2, 1)], [p(2, 1), p(4, 1)])),
	],
	["coat", s.shield(glass("#7f9ae6"))],
	["resist", s.shield(satin("#6f9a48"))],
	[
		"song music poem",
		(b) => {
			b.ball(gold, -3.4, -5, 3.2, { ry: 2.6 });
			b.line(gold, [p(-0.8, -4.4, 0.9), p(-0.8, 7, 0.9), p(5, 4, 1.2)]);
		},
	],
	["aspd attack", slanted(s.sword())],
	["def", s.shield()],
	["magic", s.wand],
	["wind", s.gust],
	["light sight", s.glint(holy, 9)],
];
/**
 * Only the start of a word is held fast: "Stripped" fits by its beginning, but "flex" does not fit
 * "lex".
 */
const LOSSES = /\b(divest|broken|brokenarmor|brokenweapon|strip|decrease|lex|signum)/i;

/** What nobody has a sign for yet gets stars of its own: a constellation drawn by its number. */
const constellation =
	(number: number): s.Sign =>
	(b) => {
		const w = new Whim(number + 17, "");
		const count = 4 + Math.floor(w.chance() * 2);
		const stars = Array.from({ length: count }, (_, i) => {
			// Each star keeps to the middle part of its own slice of the circle. With four stars a
			// slice is 90 degrees and the star lies between 18 and 72, so neighbours are at least
			// 36 apart and the line goes round without crossing itself.
			const a = ((i + w.between(0.2, 0.8)) / count) * 2 * Math.PI;
			const r = w.between(4.4, 8.4);
			return [Math.sin(a) * r, Math.cos(a) * r] as const;
		});
		b.line(
			frost,
			stars.map(([x, y]) => [x, y, 0.55] as const),
			{ group: 1 },
		);
		stars.forEach(([x, y], i) => {
			// The first star is larger and of another stuff than the rest, and all lie at z 6,
			// over the line that joins them.
			s.glint(i ? holy : spark, i ? 3.8 : 5.4)(b.place({ x, y, z: 6 }));
		});
	};

/**
 * Looks for a sign in steps, each one only if the last found nothing: the skill behind the icon,
 * the words of the name, then a constellation, so that a sign is there in the end. Marks of loss
 * are added after that.
 */
export function statusPicture(number: number, { name, icon, debuff }: StatusMetadata): Picture {
	const words = name
		.toLowerCase()
		.replace(/[^a-z ]/g, " ")
		.split(/ +/);
	const skill = SKILLS[icon.replace(/\.png$/, "")];
	// The icon of nv_basic does not decide the sign; such a status goes on to the words of its
	// name.
	let sign = skill && icon !== "nv_basic.png" ? skill[1] : undefined;
	// The order of BY_WORD decides, not the order of words in the name: "Poison Weapon" gets the
	// sword, since "weapon" stands before "poison". Words of up to four letters must match whole,
	// so "web" does not fit "cobweb"; longer ones may sit inside a word, as "venom" does in
	// "envenom".
	sign ??= BY_WORD.find(([fits]) =>
		fits.split(" ").some((word) => words.some((w) => w === word || (word.length > 4 && w.includes(word)))),
	)?.[1];
	sign ??= /armor/i.test(name) ? s.armour : /weapon/i.test(name) ? slanted(s.sword()) : constellation(number);
	// A crack takes the place of the falling arrow, so a sign gets one or the other. The crack
	// goes by the name alone, the arrow needs a debuff as well.
	if (/broken/i.test(name)) sign = broken(sign);
	else if (debuff && LOSSES.test(name)) sign = all(sign, less);
	return debuff ? onBead("#7c3348", "#b8505a", sign) : onBead("#3f6a8c", "#e0ad45", sign);
}
