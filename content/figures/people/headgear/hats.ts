// Everything worn on top of the head.

import { band, bow, cap, crown, dome, ears, flowers, helm, on, piece, pointed, strawHat, type Worn } from "./shapes";

/**
 * Each entry pairs item numbers with a piece. The first number also becomes the view number, so
 * 5019 and 5020 both show view 5019, and reordering such a list changes its view. Colours are
 * handed to the drawing function in the order listed, whatever their names say.
 */
export const HATS: readonly Worn[] = [
	[
		[5010],
		piece(
			[
				["shell", "#f4ead2", 0.4],
				["speckles", "#b9a27a"],
			],
			(s, h, shell, speckles) => {
				// The shell leans back 12 degrees, more than the 9 that `dome` uses, and needs
				// folds, so it is lofted directly.
				const top = h.turned(-12);
				// Makes a round ring on the tilted axis. `fold` sets the strength of the nine
				// folds and is zero unless given.
				const ring = (up: number, r: number, fold = 0) => ({
					at: top.at(0, up, -1),
					wide: r,
					deep: r,
					frame: top,
					folds: 9,
					fold,
				});
				// The folds fade from 0.06 at the rim to 0.02 and then to none, so the shell is
				// uneven below and smooth above. The last ring has almost no radius and closes the
				// top.
				s.loft(
					shell,
					[ring(3.6, 16, 0.06), ring(7, 16.6, 0.02), ring(12, 14.4), ring(17, 8.6), ring(19.4, 0.01)],
					{ group: 6200 },
					36,
				);
				// The radii are matched by hand to the shell's outline. At height 10 the rings at
				// 7 and 12 give about 15.3, and the speckle sits at 15, just inside, with part of
				// it standing out. If the rings change, these numbers must follow.
				for (const [round, up, r] of [
					[20, 10, 15],
					[-50, 13, 12.4],
					[140, 11, 14.4],
					[-140, 8, 16],
					[70, 15, 10.6],
				] as const)
					s.ball(speckles, h.placed(on(h, round, up, r)), [1.8, 1.5, 1.8], { group: 6200 });
			},
		),
	],
	[
		[5011],
		piece(
			[
				["straw", "#ecca74"],
				["ribbon", "#c9503f"],
			],
			strawHat,
		),
	],
	[
		[5012],
		piece(
			[
				["felt", "#8a5a3c"],
				["band", "#e0ad45"],
				["feather", "#f2eee2"],
			],
			(s, h, felt, trim, feather) => {
				// The straw hat's shape is reused in felt. The feather starts beside the ribbon,
				// then climbs and swings backwards and outwards, thin at both ends and flattened
				// in the middle.
				strawHat(s, h, felt, trim);
				s.limb(feather, [
					{ at: on(h, 80, 9, 16), r: 0.8 },
					{ at: on(h, 110, 20, 20), r: 2.6, flat: 0.4 },
					{ at: on(h, 130, 24, 28), r: 0.3 },
				]);
			},
		),
	],
	[
		[5013],
		piece(
			[
				["wool", "#b8473f"],
				["trim", "#f2eee2"],
			],
			(s, h, wool, trim) => {
				cap(s, h, wool, trim);
				// The bobble sits above the cap's top ring, which is at 18.4, and 1 pixel behind
				// the axis.
				s.ball(trim, h.placed(on(h, 180, 19.6, 1)), [3.8, 3.6, 3.8]);
			},
		),
	],
	[[5014], piece([["silk", "#d8453f", 0.2]], (s, h, silk) => bow(s, h.placed(on(h, 0, 18.6, 2)), silk, 5.4))],
	[
		[5015],
		piece(
			[
				["leaves", "#6fa84c"],
				["petals", "#f7c3cf"],
				["petals", "#f3cf5a"],
				["petals", "#fff6ea"],
			],
			flowers,
		),
	],
	[
		[5016],
		piece(
			[
				["felt", "#3d4b8f"],
				["band", "#e4c26a", 0.3],
			],
			(s, h, felt, trim) => pointed(s, h, felt, trim, 22, 5),
		),
	],
	[
		[5017],
		piece(
			[
				["fur", "#7b859b"],
				["inner fur", "#e3c3c0"],
			],
			(s, h, fur, inner) => ears(s, h, fur, inner, 10, 4),
		),
	],
	[
		[5018],
		piece(
			[
				["fur", "#f6f1fb"],
				["inner fur", "#ee9fae"],
			],
			(s, h, fur, inner) => ears(s, h, fur, inner, 21, 3.4),
		),
	],
	[
		[5019, 5020],
		piece(
			[
				["steel", "#a9b7c6", 1],
				["brass", "#d9a441", 0.8],
				["plume", "#b8473f"],
			],
			helm,
		),
	],
	[
		[5021],
		piece(
			[
				["felt", "#5f8f48"],
				["trim", "#8a5636"],
				["feather", "#e8704d"],
			],
			(s, h, felt, trim, feather) => {
				cap(s, h, felt, trim);
				// The peak: a tapering limb that runs straight out from the brow, from radius 15
				// to 22, and dips slightly.
				s.limb(felt, [
					{ at: on(h, 0, 7, 15), r: 3 },
					{ at: on(h, 0, 5.4, 22), r: 1.2, flat: 0.5 },
				]);
				s.limb(feather, [
					{ at: on(h, 70, 8, 17), r: 0.8 },
					{ at: on(h, 100, 19, 19), r: 2.2, flat: 0.4 },
					{ at: on(h, 120, 25, 24), r: 0.3 },
				]);
			},
		),
	],
	[
		[5022],
		piece(
			[
				["linen", "#f7f2e6"],
				["band", "#3f6fb0"],
			],
			(s, h, linen, trim) => {
				// The rings widen from 14.6 to 17.4 before closing, so the linen puffs out above
				// the band, and the last three rings make a nearly flat top.
				dome(s, h, linen, [
					[9, 14.6],
					[12, 17.4],
					[15, 17],
					[17, 11],
					[17.4, 0.01],
				]);
				// Spans heights 7 to 11 and is wider than the lowest linen ring, so it covers that
				// edge.
				band(s, h, trim, 9, 15.8, 4);
			},
		),
	],
	[
		[5023],
		piece(
			[
				["silver", "#d3dde6", 1],
				["stones", "#58cfc0", 1],
			],
			(s, h, metal, gem) => {
				band(s, h, metal, 9.4, 15.4, 1.6);
				// `high` is added to a base of 10, giving tips at 18 over the brow, 15 beside it
				// and 13 at 46 degrees. Both sides carry equal values to keep the points
				// symmetric.
				for (const [round, high] of [
					[0, 8],
					[-24, 5],
					[24, 5],
					[-46, 3],
					[46, 3],
				] as const)
					s.limb(metal, [
						{ at: on(h, round, 9.6, 15.4), r: 1.5 },
						{ at: on(h, round, 10 + high, 16), r: 0.5 },
					]);
				s.ball(gem, h.placed(on(h, 0, 10.6, 16.4)), [2, 2.4, 1.4]);
			},
		),
	],
	[
		[5024],
		piece(
			[
				["gold", "#f0bf4a", 0.9],
				["rubies", "#d8453f", 1],
			],
			(s, h, metal, gem) => crown(s, h, metal, gem, 8, 7),
		),
	],
	[
		[5025],
		piece(
			[
				["silver", "#cfd9e6", 1],
				["moonstone", "#9fb8f0", 1],
			],
			(s, h, metal, gem) => {
				band(s, h, metal, 7.4, 15.8, 1.8);
				// Centred 0.6 further out than the band's radius so that the stone stands proud of
				// the metal.
				s.ball(gem, h.placed(on(h, 0, 7, 16.4)), [2.2, 2.6, 1.4]);
			},
		),
	],
	[
		[5026],
		piece([["cloth", "#c8434f"]], (s, h, cloth) => {
			dome(s, h, cloth, [
				[4.4, 15.8],
				[8, 16.4],
				[13, 14],
				[17, 7.6],
				[17.8, 0.01],
			]);
			// Both tails leave the same point behind the head. The uneven factors end them at x
			// -4.4 and 5.72, so they do not hang as a mirrored pair.
			for (const x of [-2, 2.6])
				s.limb(cloth, [
					{ at: on(h, 180, 3, 15.4), r: 1.8 },
					{ at: h.at(x * 2.2, -7, -19), r: 2.4, flat: 0.5 },
				]);
		}),
	],
	[
		[5027],
		piece(
			[
				["felt", "#7a3f5a"],
				["band", "#4f3a48"],
			],
			(s, h, felt, trim) => {
				// One flattened ball, shifted and tilted to the side, makes the whole crown. The
				// band below uses the untilted head, so it stays level while the felt slouches.
				s.ball(felt, h.moved(2.4, 12, -2).turned(-14, 0, 12), [18, 7, 17]);
				band(s, h, trim, 7, 15.8, 2);
				s.limb(felt, [
					{ at: h.at(3.4, 18, -3), r: 0.9 },
					{ at: h.at(4.4, 21.4, -3), r: 0.9 },
				]);
			},
		),
	],
	[
		[5028],
		piece(
			[
				["cap", "#c9503f", 0.4],
				["spots", "#fbf1dc"],
				["underside", "#f3dfbd"],
			],
			(s, h, red, spots, under) => {
				// Two rings make the underside, sloping slightly down from radius 12 to 21. The
				// outer ring equals the first ring of the red dome, [5, 21]; change both together
				// or a gap opens at the rim.
				dome(s, h, under, [
					[6, 12],
					[5, 21],
				]);
				dome(s, h, red, [
					[5, 21],
					[7.4, 22],
					[13, 18.6],
					[18, 11],
					[20.4, 0.01],
				]);
				// As on the shell, the radii follow the dome's outline: at height 17 the rings
				// give about 12.5 and the spot uses 12.4.
				for (const [round, up, r] of [
					[10, 9.4, 21],
					[-48, 11, 19.6],
					[64, 12, 18.6],
					[130, 10, 20.4],
					[-125, 12, 18.6],
					[180, 9.4, 21],
					[0, 17, 12.4],
					[150, 18, 10],
				] as const)
					s.ball(spots, h.placed(on(h, round, up, r)), [3, 2.6, 3]);
			},
		),
	],
	[
		[5029],
		piece(
			[
				["felt", "#4a3f5e"],
				["band", "#c978c0", 0.3],
			],
			(s, h, felt, trim) => pointed(s, h, felt, trim, 26, -11),
		),
	],
	[
		[5030],
		piece(
			[
				["felt", "#33507a"],
				["braid", "#e4c26a", 0.6],
				["plume", "#f2eee2"],
			],
			(s, h, felt, gold, plume) => {
				dome(s, h, felt, [
					[6, 15.8],
					[12, 15],
					[16, 9],
					[17, 0.01],
				]);
				// Three corners, the brim turned up between them.
				for (const a of [0, 120, 240]) {
					// Each panel covers 120 degrees, so neighbours meet at 60, 180 and 300. The
					// outline is widest there, at 23 below, and the panels' equal end radii make
					// them join without a step.
					const corners = [a - 60, a - 30, a, a + 30, a + 60];
					// The lower and upper edges of the panel. The radius lists run in parallel
					// with `corners`, so all three need the same length.
					const rows = [
						corners.map((round, i) => on(h, round, 5.4, [23, 18, 16.6, 18, 23][i])),
						corners.map((round, i) => on(h, round, 12.4, [23.6, 20, 18.6, 20, 23.6][i])),
					];
					s.sheet(felt, rows, { group: 6300 });
					// The braid reuses the upper row's points and so follows the brim's edge if
					// that is reshaped.
					s.limb(
						gold,
						rows[1].map((at) => ({ at, r: 0.9 })),
						{ group: 6301 },
					);
				}
				s.limb(plume, [
					{ at: on(h, 90, 12, 18), r: 1.6 },
					{ at: on(h, 120, 20, 20), r: 3.2 },
					{ at: on(h, 150, 17, 25), r: 1.2 },
				]);
			},
		),
	],
	[
		[5031],
		piece(
			[
				["band", "#4f7fc0"],
				["star", "#f3c24a", 0.6],
			],
			(s, h, cloth, gold) => {
				band(s, h, cloth, 7, 15.8, 3.4);
				const at = h.placed(on(h, 30, 8, 17));
				// Five tapering limbs leave one centre at steps of 72 degrees. The first has sin 0
				// and cos 1, so it runs along the frame's own up axis.
				for (let i = 0; i < 5; i++) {
					const a = (i / 5) * 2 * Math.PI;
					s.limb(
						gold,
						[
							{ at: at.origin, r: 1.8 },
							{ at: at.at(Math.sin(a) * 4.6, Math.cos(a) * 4.6, 0), r: 0.3 },
						],
						{ group: 6400 },
					);
				}
				// The loose ends start together at the back and part unevenly, to x -2.6 and 5.2.
				for (const x of [-1, 2])
					s.limb(cloth, [
						{ at: on(h, 180, 6, 15.8), r: 1.5 },
						{ at: h.at(x * 2.6, -4, -20), r: 2, flat: 0.5 },
					]);
			},
		),
	],
];
