// Long work, such as a town on its way into the scene, lets frames and fingers have their turn now and then.

import { clock } from "./clock";

/** Milliseconds that nobody notices. */
const STRETCH = 12;
let rested = 0;

/** Comes back at once, or after everybody else when the last time is a stretch ago. */
export async function breathe(): Promise<void> {
	if (clock() - rested < STRETCH) return;
	await new Promise((done) => setTimeout(done));
	rested = clock();
}
