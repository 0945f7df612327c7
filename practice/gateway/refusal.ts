import type { KeptFile } from "../../host/kept-file";

/** What the player reads when the gateway says no. */
export class Refusal extends Error {
	constructor(
		message: string,
		readonly status = 400,
	) {
		super(message);
	}
}

/** Nothing is confirmed before it is on the disk. What can't be written is undone, so that it can be asked for again. */
export function keepOrRefuse(kept: KeptFile<unknown>, undo: () => void): void {
	try {
		kept.commit();
	} catch (error) {
		undo();
		console.error((error as Error).message);
		throw new Refusal("Pelayan tidak dapat menyimpan sekarang. Cuba lagi sebentar.", 507);
	}
}
