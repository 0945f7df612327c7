/*
 * Checks that known marks leave a letter while stray brackets and carets stay, and that the time
 * left is rounded up to hours and stops at zero.
 */
import { afterEach, expect, it, vi } from "vitest";
import { mailDisplay, mailExpiryText } from "./words";

afterEach(() => void vi.useRealTimers());

it.each([
	["^FF0000Merah^000000 <ITEMLINK>Knife</itemlink>", "Merah Knife"],
	["<msg> 2950 </MSG>! <MSG>17</MSG>", "Thank you for purchasing! [Mesej sistem 17]"],
	["1 < 2 ^ 3\n<b>", "1 < 2 ^ 3\n<b>"],
])("%j reads as %j", (written, read) => {
	expect(mailDisplay(written)).toBe(read);
});

// 5400 seconds are 1.5 hours, shown as 2.
it.each([
	[0, 5400, "Baki tempoh: 2 jam"],
	[2, -60, "Baki tempoh: 0 jam"],
	[1, 5400, "Tab Akaun: tiada luput automatik."],
])("a letter of tab %i that lasts for %i seconds says so", (tab, lasts, said) => {
	// The clock stands still at the second expiresAt counts from, given here in milliseconds.
	vi.useFakeTimers({ now: 1_800_000_000_000 });
	expect(mailExpiryText({ tab, expiresAt: 1_800_000_000 + lasts })).toBe(said);
});
