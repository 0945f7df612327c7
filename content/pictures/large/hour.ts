// The light of an hour on all that is seen: glow on the walls, candles behind windows, haze over far roofs.

import { dot, sub, unit } from "../../drawing/space";
import { latticeValue } from "../../world/random";
import { p } from "../drawing/point";
import type { Land } from "./land";
import { clouds } from "./noise";
import { farAt, type Hour, LINEAR, type Light, mix, skyAt } from "./sky";
import type { Seen } from "./view";

/** Light as numbers without an upper end; `glow` holds what shines by itself. */
export interface Lit {
	/**
	 * Counted in finished pixels, half the samples of the view each way; both arrays hold three
	 * numbers a pixel.
	 */
	width: number;
	height: number;
	colour: Float32Array;
	glow: Float32Array;
}

/** Lamps light what stands so near to them. */
const LAMP_REACH = 13;
const LAMP: Light = [1, 0.56, 0.2];
/** Steps round the horizon. */
const HORIZON = 720;
/** Nearer than that nothing lies in haze. */
const CLEAR = 90;

/** Adds the light of all lamps to the samples around them. */
function lightLamps(
	direct: Float32Array,
	{ width: w, height: h, depth, eye, right, up, ahead, focal }: Seen,
	land: Land,
) {
	for (const lamp of land.lamps) {
		const away = sub(lamp, eye.at);
		const z = dot(away, ahead);
		// Leaves out lamps behind the eye or almost at it, where dividing by z would flip or burst
		// the projection.
		if (z < 4) continue;
		const px = w / 2 + (dot(away, right) / z) * focal;
		const py = h / 2 - (dot(away, up) / z) * focal;
		// The lamp's reach as seen on the picture: at z 26 it is half the focal length. The box
		// only narrows the search; the true distance decides below.
		const reach = (LAMP_REACH / z) * focal;
		for (let y = Math.max(0, Math.floor(py - reach)); y < Math.min(h, py + reach); y++)
			for (let x = Math.max(0, Math.floor(px - reach)); x < Math.min(w, px + reach); x++) {
				const at = y * w + x;
				const d = depth[at];
				if (!d) continue;
				const a = (x + 0.5 - w / 2) / focal;
				const b = (h / 2 - y - 0.5) / focal;
				// The ray has length 1 along the view, so times the depth it leads from the eye to
				// the surface; less the lamp's own offset, it leads from lamp to surface.
				const dx = (ahead[0] + right[0] * a + up[0] * b) * d - away[0];
				const dy = (ahead[1] + right[1] * a + up[1] * b) * d - away[1];
				const dz = (ahead[2] + right[2] * a + up[2] * b) * d - away[2];
				const far = Math.sqrt(dx * dx + dy * dy + dz * dz);
				if (far > LAMP_REACH) continue;
				// 1.5 at the lamp, about 0.41 at a distance of 3.4, and exactly 0 at the reach, so
				// no rim shows.
				const power = ((1 - far / LAMP_REACH) ** 2 * 1.5) / (1 + (far / 3.4) ** 2);
				direct[at] += power;
			}
	}
}

/** Two by two samples make one pixel of the result. */
export function lit(seen: Seen, land: Land, hour: Hour): Lit {
	const { width: w, height: h, depth, paint, normal, eye, right, up, ahead, focal } = seen;
	const direct = new Float32Array(w * h);
	if (hour.night) lightLamps(direct, seen, land);
	const { sun, beam, beamPower } = hour;
	const [above, below] = hour.ambient;
	const width = w >> 1;
	const height = h >> 1;
	const colour = new Float32Array(width * height * 3);
	const glow = new Float32Array(width * height * 3);

	// Haze takes the colour of the horizon behind it.
	const horizon = Array.from({ length: HORIZON }, (_, i): Light => {
		const around = (i / HORIZON) * 2 * Math.PI - Math.PI;
		return skyAt(hour, [Math.sin(around), 0.015, Math.cos(around)]);
	});
	// Must turn the same way as the table above, sine for x and cosine for z. The remainder brings
	// an angle of exactly half a turn, step 720, back to 0.
	const hazeTowards = (x: number, z: number): Light =>
		horizon[Math.floor(((Math.atan2(x, z) + Math.PI) / (2 * Math.PI)) * HORIZON) % HORIZON];

	const waterAt = (x: number, y: number, z: number, d: number): Light => {
		const ripple = (clouds((eye.at[0] + x * d) * 0.3, (eye.at[2] + z * d) * 1.1, 3, 3) - 0.5) * 0.3;
		// The look down is turned up to mirror the sky; 0.03 keeps a level look just above the
		// horizon.
		return mix(skyAt(hour, unit([x + ripple * 0.3, Math.abs(y) + 0.03 + ripple * 0.4, z])), hour.water, 0.4);
	};
	const shiningAt = (at: number): Light => {
		const pane = LINEAR[paint[at * 4 + 1]] * 1.3 + 0.5;
		if (paint[at * 4 + 3] === 2) return [1.7 * pane, 0.78 * pane, 0.2 * pane];
		const [r, g, b] = [LINEAR[paint[at * 4]], LINEAR[paint[at * 4 + 1]], LINEAR[paint[at * 4 + 2]]];
		return [1.2 * r + 0.4, 0.8 * g + 0.16, 0.5 * b + 0.04];
	};

	for (let py = 0, to = 0; py < height; py++)
		for (let px = 0; px < width; px++, to += 3) {
			// The sky is worked out once a pixel, at the first corner that sees it, and shared by
			// the others.
			let far: Light | undefined;
			for (let corner = 0; corner < 4; corner++) {
				const sx = px * 2 + (corner & 1);
				const sy = py * 2 + (corner >> 1);
				const at = sy * w + sx;
				const a = (sx + 0.5 - w / 2) / focal;
				const b = (h / 2 - sy - 0.5) / focal;
				const x = ahead[0] + right[0] * a + up[0] * b;
				const y = ahead[1] + right[1] * a + up[1] * b;
				const z = ahead[2] + right[2] * a + up[2] * b;
				const d = depth[at];
				if (!d) {
					far ??= farAt(hour, unit([x, y, z]), hazeTowards(x, z));
					for (let c = 0; c < 3; c++) colour[to + c] += far[c] / 4;
					continue;
				}
				// The fourth byte of the paint is a kind, not opacity: 1 is water, 2 and 3 shine
				// at night, 4 takes the shade of things.
				const kind = paint[at * 4 + 3];
				const shines = hour.night > 0 && (kind === 2 || kind === 3);
				const own = kind === 1 ? waterAt(x, y, z, d) : shines ? shiningAt(at) : undefined;
				const ny = normal[at * 4 + 1] / 127;
				const facing = Math.max(0, (normal[at * 4] / 127) * sun[0] + ny * sun[1] + (normal[at * 4 + 2] / 127) * sun[2]);
				const shade = kind === 4 ? land.shadeAt(eye.at[0] + x * d, eye.at[2] + z * d) : 0;
				// None up to 90; one haze length further it hides about 0.54. It stays under 0.86,
				// and under 0.43 for lights, so these pierce it.
				const hidden = d > CLEAR ? (1 - Math.exp((CLEAR - d) / hour.haze)) * (shines ? 0.5 : 1) * 0.86 : 0;
				const haze = hidden ? hazeTowards(x, z) : hour.beam;
				for (let c = 0; c < 3; c++) {
					// Upward faces take the light from above, downward ones that from below,
					// upright ones half of each. Full shade takes 85 percent of the beam but only
					// 40 of the ambient light, and nothing from the lamps.
					const fall =
						(below[c] + (above[c] - below[c]) * (ny * 0.5 + 0.5)) * (1 - shade * 0.4) +
						beam[c] * beamPower * (facing + 0.07) * (1 - shade * 0.85) +
						direct[at] * LAMP[c];
					const near = own ? own[c] : LINEAR[paint[at * 4 + c]] * fall;
					const light = near + (haze[c] - near) * hidden;
					// Each corner adds a quarter, so edges are averaged as light, before any
					// exposure.
					colour[to + c] += light / 4;
					if (shines) glow[to + c] += light / 4;
				}
			}
		}
	const result: Lit = { width, height, colour, glow };
	if (hour.night) stars(result, seen);
	return result;
}

function stars(picture: Lit, { depth, width: w }: Seen): void {
	const { width, height, colour, glow } = picture;
	for (let i = 0; i < 420; i++) {
		// The first one is the evening star.
		const x = Math.floor((i ? latticeValue(i, 1, 77) : 0.815) * width);
		const y = Math.floor((i ? latticeValue(i, 2, 77) ** 1.7 * 0.42 : 0.135) * height);
		// Depth is kept by sample, hence the doubled steps and the row length w; a star behind
		// land or roofs is dropped.
		if (depth[y * 2 * w + x * 2]) continue;
		// The fifth power leaves few bright stars, and they pale towards the horizon.
		const power = i ? latticeValue(i, 3, 77) ** 5 * 0.9 * (1 - y / (height * 0.44)) + 0.05 : 5;
		const long = i ? (power > 0.5 ? 5 : power > 0.34 ? 2 : 0) : 22;
		// At k = 0 the centre is added once, not once for each arm.
		for (let k = -long; k <= long; k++)
			for (const [dx, dy] of k ? [p(k, 0), p(0, k)] : [[0, 0]]) {
				const [px, py] = [x + dx, y + dy];
				if (px < 0 || py < 0 || px >= width || py >= height) continue;
				const fade = (power * 1.4) / (1 + k * k * 0.7);
				const at = (py * width + px) * 3;
				for (let c = 0; c < 3; c++) {
					colour[at + c] += fade * [1, 0.95, 0.85][c];
					// Only stars with arms longer than 2 feed the glow and so get halos.
					if (long > 2) glow[at + c] += fade * [0.5, 0.5, 0.6][c];
				}
			}
	}
}
