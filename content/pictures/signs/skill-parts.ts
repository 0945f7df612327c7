// What the pictures of skills share: their grounds, and the usual ways to place a sign.

import { glass, satin } from "../drawing/stuffs";
import * as s from "./signs";
import { all, put } from "./signs";

/** Grounds are deep, so that their signs shine. */
export const GROUNDS = {
	fire: "#7c3340",
	ice: "#35609a",
	storm: "#4a3f80",
	earth: "#6e5442",
	holy: "#4f7fa0",
	soul: "#5a3f78",
	venom: "#4a6448",
	wind: "#3f7a72",
	blade: "#94503f",
	hunt: "#4c7a48",
	trade: "#96702f",
	night: "#473c62",
	forge: "#6a4a4a",
	home: "#c98a8a",
	dusk: "#3f5f86",
} as const;
export type Ground = keyof typeof GROUNDS;

export const red = satin("#e0525a");
export const blue = glass("#4fa0e6");
export const green = satin("#6fbf5a");

export const falling = (sign: s.Sign): s.Sign => put(sign, { turn: 200 });
export const aslant = (sign: s.Sign, turn = 45): s.Sign => put(sign, { turn });
export const small = (sign: s.Sign, x: number, y: number, size = 0.5, z = 12): s.Sign => put(sign, { x, y, z, size });
export const rises = small(s.up(satin("#7cc45c")), 5.2, -4.6, 0.62);
export const sinks = small(s.down(), 5.2, -4.6, 0.62);
export const trapOf = (lid: string, sign: s.Sign): s.Sign => all(s.trap(satin(lid)), small(sign, 0, 0, 0.56, 4));
export const forged = (sign: s.Sign): s.Sign =>
	all(put(s.anvil, { y: -4, size: 0.9 }), put(aslant(sign), { y: 3.6, z: 8, size: 0.86 }));

/** What a skill's picture is made of: the ground it lies on, and its sign. */
export type SkillSign = readonly [Ground, s.Sign];
