// Chance that is the same on every machine.

import { smoothNoise } from "../../world/random";

export { clamp, ease } from "../../world/random";

/** Clouds of noise from 0 to 1, each layer finer and fainter. */
export function clouds(x: number, y: number, seed: number, layers = 4): number {
	let sum = 0;
	let whole = 0;
	for (let i = 0, weight = 1, k = 1; i < layers; i++, weight *= 0.5, k *= 2) {
		sum += smoothNoise(x * k, y * k, seed + i) * weight;
		whole += weight;
	}
	return sum / whole;
}
