// How fast the machine is just now. The same program takes a third longer on a busy or a warm one, so a time is told beside
// that of a fixed piece of work, which never changes: whatever differs then is the program's own.

/**
 * How many times as long as usual the work takes: a bit of everything that the client's script does. It needs nothing from
 * outside, so a page can be asked, too.
 */
export function pace(): number {
	/** Milliseconds that a round takes where the goals were set, in a browser and in Node. */
	const usual = "document" in globalThis ? 5.5 : 4.6;
	const rounds: number[] = [];
	for (let round = 0; round < 11; round++) {
		const began = performance.now();
		const numbers = new Float32Array(8192);
		const known = new Map<string, { x: number; times: number }>();
		const order: { x: number; times: number }[] = [];
		for (let step = 0; step < 1_600_000; step++) {
			const at = (step * 7919) & 8191;
			numbers[at] = numbers[(at * 31) & 8191]! * 0.5 + Math.sqrt(step);
			if (step & 31) continue;
			const name = `unit ${at & 511}`;
			const one = known.get(name);
			if (one) one.times += 1;
			else {
				const made = { x: numbers[at]!, times: 1 };
				known.set(name, made);
				order.push(made);
			}
		}
		order.sort((one, other) => one.x - other.x);
		rounds.push(performance.now() - began);
	}
	return rounds.sort((one, other) => one - other)[rounds.length >> 1]! / usual;
}
