// How soon a player sees something, and how much the phone has to read for it.

import type { Measured } from "../commands/measured";

const GOAL_MS = 1000;
const GOAL_MB = 2.5;
const OPENINGS = 5;

/** Opens the game's page and gives its own time of the first drawn frame. */
async function open(): Promise<number> {
	const frame = document.createElement("iframe");
	frame.style.cssText = "position:fixed;inset:0;width:100%;height:100%;border:0";
	frame.src = "/host/page/index.html";
	document.body.append(frame);
	for (;;) {
		const page = frame.contentWindow as (Window & Pick<typeof globalThis, "hvScene">) | null;
		if (page?.hvScene?.getRenderId()) {
			const drawn = page.performance.now();
			frame.remove();
			return drawn;
		}
		await new Promise((done) => setTimeout(done, 1));
	}
}

export default async (): Promise<Measured[]> => {
	const times: number[] = [];
	for (let opening = 0; opening < OPENINGS; opening++) times.push(await open());
	// The first opening also reads the files from disk.
	const warm = times.slice(1).sort((a, b) => a - b);
	const bundle = await (await fetch("/duskmere.js")).arrayBuffer();
	return [
		{
			name: "Opening the page to the first drawn frame",
			value: warm[warm.length >> 1]!,
			unit: "ms",
			reference: GOAL_MS,
		},
		{ name: "The client's bundle", value: bundle.byteLength / 1e6, unit: "MB", reference: GOAL_MB },
	];
};
