/*
 * Runs the service against a temporary folder and a real lock, and follows its news in order: a
 * file that is there is answered within `take`, a missing one by a later look, the rest once the
 * lock is released.
 */
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, test, vi } from "vitest";
import { lockedAsync } from "../lock.mjs";
import { filesBeingMade } from "./being-made";

test("the page is told when a file has been made, and when nothing more is to come", async () => {
	const root = mkdtempSync(join(tmpdir(), "made-"));
	const told: object[] = [];
	const files = filesBeingMade(root, join(root, "being-made"), (_owner, news) => told.push(news));
	await lockedAsync(join(root, "being-made"), async () => {
		writeFileSync(join(root, "first.png"), "");
		files.take("first.png");
		expect(told).toEqual([{ path: "first.png" }]);
		// Query and escapes matter only for finding the file; the news repeats the path exactly as
		// asked.
		files.take("second%20one.png?1");
		files.take("never.png");
		expect(told).toHaveLength(1);
		writeFileSync(join(root, "second one.png"), "");
		await vi.waitFor(() => expect(told.slice(1)).toEqual([{ path: "second%20one.png?1" }]));
	});
	// `never.png` is named although it was never written: with the lock gone, waiting for it has
	// no more use.
	await vi.waitFor(() => expect(told.slice(2)).toEqual([{ path: "never.png" }, { isOver: true }]));
	rmSync(root, { recursive: true });
});
