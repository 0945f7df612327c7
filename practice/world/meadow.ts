// The smallest world one can play in, for when the map workshop has described none: a town, a meadow, a way between.

import type { Description } from "./place";

const gate = (x: number, y: number, targetMap: string, targetX: number, targetY: number) => ({
	x,
	y,
	spanX: 2,
	spanY: 1,
	targetMap,
	targetX,
	targetY,
});

export const meadow: Record<string, Description> = {
	dovezave: {
		name: "Dovezave",
		width: 312,
		height: 392,
		arrival: [156, 180],
		warps: [gate(156, 22, "prt_fild08", 170, 366)],
		herds: [],
		people: [
			{ name: "Kafra Seri", role: "storage", at: [150, 186] },
			{ name: "Pak Rahman", role: "shop", at: [162, 186] },
			{ name: "Mak Timah", role: "talk", at: [156, 192] },
			{ name: "Tuan Hakim", role: "guide", at: [146, 180] },
			{ name: "Bidan Melur", role: "healer", at: [166, 180] },
		],
	},
	prt_fild08: {
		name: "Padang Selatan",
		width: 400,
		height: 400,
		arrival: [170, 366],
		warps: [gate(170, 376, "dovezave", 156, 26)],
		herds: [
			{ creature: "Poring", count: 40 },
			{ creature: "Lunatic", count: 25 },
			{ creature: "Fabre", count: 25 },
		],
		people: [{ name: "Pengawal Pintu", role: "guard", at: [166, 368] }],
	},
};
