/*
 * Follows two files from the first question to the news that ends the wait, with a mock as the
 * server.
 */
import { expect, test, vi } from "vitest";
import { filesBeingMade } from "./being-made";

test("files are waited for while they are being made, but the title music only when it is asked for again", async () => {
	const asked = vi.fn();
	const files = filesBeingMade(asked);
	const title = "/assets/audio/hv_title.mp3";
	expect(files.until(title)).toBeUndefined();
	const waiting = [files.until(title), files.until("/assets/a.png")];
	expect(asked.mock.calls).toEqual([[title], ["/assets/a.png"]]);
	files.hear({ path: title });
	await waiting[0];
	// No news ever named a.png; the end of all the work must release it too.
	files.hear({ isOver: true });
	await waiting[1];
	expect(files.until("/assets/b.png")).toBeUndefined();
});
