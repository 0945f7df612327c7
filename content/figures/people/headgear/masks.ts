// What hangs before the face or under the chin.

import { band, bow, mirrored, on, piece, spectacles, type Worn } from "./shapes";

export const MASKS: readonly Worn[] = [
	[
		[2201],
		piece(
			[
				["frame", "#5a4450"],
				["panes", "#dcebf2", 0.8],
			],
			(s, h, frame, pane) => spectacles(s, h, frame, pane, [-1, 1], 3.5),
		),
	],
	[
		[2202],
		piece(
			[
				["brass", "#c9923f", 0.8],
				["panes", "#7fc9c4", 1],
				["strap", "#6b4636"],
			],
			(s, h, brass, pane, strap) => {
				band(s, h, strap, 6.4, 15.8, 2.2);
				// The goggles rest on the brow, 7.6 above the head's middle, where `spectacles`
				// puts its lenses 2.2 below it. The pane is moved from the cup's own frame, so it
				// follows the tilt and shows in front of the brass.
				mirrored((side) => {
					const at = h.moved(side * 5.6, 7.6, 14).turned(-24, side * 16);
					s.ball(brass, at, [4.8, 4.4, 2]);
					s.ball(pane, at.moved(0, 0, 1.4), [3.4, 3, 1.2]);
				});
			},
		),
	],
	[
		[2203],
		piece(
			[
				["silver", "#cfd9e6", 1],
				["pane", "#dcebf2", 0.8],
			],
			(s, h, frame, pane) => spectacles(s, h, frame, pane, [1], 3.5),
		),
	],
	[
		[2204],
		piece(
			[
				["mask", "#f6efe4", 0.3],
				["paint", "#d8503f"],
			],
			(s, h, mask, paint) => {
				// Worn pushed up on the side of the head, as at a fair.
				const at = h.placed(on(h, 48, 8, 15.4)).turned(-20, 48);
				// Everything else on the mask is placed from `at`, so moving or turning that one
				// frame carries snout, ears and paint along.
				s.ball(mask, at, [7, 7.4, 2.6]);
				s.limb(mask, [
					{ at: at.at(0, -2, 1), r: 2.6 },
					{ at: at.at(0, -3, 5), r: 1 },
				]);
				mirrored((side) => {
					s.limb(mask, [
						{ at: at.at(side * 4, 5, 0), r: 2.4 },
						{ at: at.at(side * 6.4, 11, 0), r: 0.4 },
					]);
					// The painted eyes rise outwards, from height 0 to 2, and sit in front of the
					// mask's middle so that they are not hidden inside it.
					s.limb(paint, [
						{ at: at.at(side * 1.8, 0, 2.6), r: 0.7 },
						{ at: at.at(side * 4.6, 2, 2.2), r: 0.8 },
					]);
				});
				s.ball(paint, at.moved(0, 4, 2.6), [1.3, 1.6, 0.8]);
			},
		),
	],
	[
		[2250, 2251],
		piece(
			[
				["leaf", "#8fae4a"],
				["veins", "#d9a23f"],
			],
			(s, h, leaf, vein) => {
				s.ball(leaf, h.moved(0, -7.6, 8.4), [8.6, 4.6, 6.4]);
				// The vein's middle point is lower and further forward than its ends, which bends
				// it round the front of the leaf.
				s.limb(vein, [
					{ at: h.at(-6.4, -6.4, 13), r: 0.7 },
					{ at: h.at(0, -8, 15.2), r: 0.8 },
					{ at: h.at(6.4, -6.4, 13), r: 0.7 },
				]);
			},
		),
	],
	[[2252], piece([["silk", "#c94f6a", 0.2]], (s, h, silk) => bow(s, h.moved(0, -14.4, 8.6), silk, 3.6))],
];
