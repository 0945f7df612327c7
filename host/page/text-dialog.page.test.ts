/*
 * Asks three questions in a row and checks that one dialog stands and each replaced question is
 * answered with null.
 */
import { expect, test, vi } from "vitest";
import { cancelTextInput, requestTextInput } from "./text-dialog";

test("a question takes the place of the last one, however often it is asked", async () => {
	const answers = [vi.fn(), vi.fn(), vi.fn()];
	for (const answer of answers) requestTextInput("Masukkan nombor:", answer);
	expect(document.querySelectorAll("dialog[open]")).toHaveLength(1);
	// A dialog's close event comes later than close() itself, hence the waiting.
	await vi.waitFor(() => expect(answers.map(({ mock }) => mock.calls)).toEqual([[[null]], [[null]], []]));
	cancelTextInput();
	await vi.waitFor(() => expect(answers[2]!.mock.calls).toEqual([[null]]));
	expect(document.querySelector("dialog")).toBeNull();
});
