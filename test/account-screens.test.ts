// The whole road from the title to the world, by mouse and by finger, over a slow line on which things go wrong.

import { afterAll, beforeAll, describe, expect, test, vi } from "vitest";
import { bar, type Player, playedHere, sitDown } from "./player";

// The tests of one look share a player and go on from the screen the last one left, so their order
// matters and the later ones can't run alone.
describe.each(
	playedHere([
		["mouse in a desktop window", { viewport: { width: 1280, height: 800 } }],
		["finger on a phone", { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true }],
	]),
)("with a %s", (_name, look) => {
	let player: Player;
	beforeAll(async () => {
		player = await sitDown(look);
		player.road.delayMs = 150;
	});
	afterAll(() => player?.leave());

	// Asks again until it fits, since answers come late. A string must be the whole trimmed text,
	// a pattern may match a part, and a control that isn't there counts as not yet.
	const sees = (control: string, text: string | RegExp): Promise<void> =>
		vi.waitFor(async () => {
			const shown = (await player.read(control))?.trim();
			if (typeof text === "string") expect(shown).toBe(text);
			else expect(shown).toMatch(text);
		});
	/** The account's characters may have changed on another device. */
	const listAnew = async (characters?: unknown[]): Promise<void> => {
		const body = JSON.stringify({ success: true, characters });
		// Given characters, the gateway's answer is replaced by them. The tests count on this
		// holding for one request: a later call without any reads the true list again.
		if (characters) player.road.instead.set("/api/chars", { status: 200, body });
		await player.page.evaluate(() => globalThis.HV_CharSelectUI!.fetchCharacters());
		await sees("charAccountTitle", /Server/);
	};
	// Ends with the tap and doesn't wait for the outcome, because callers expect a new character
	// in one case and a refusal in another.
	const makeCharacter = async (slot: number, name: string): Promise<void> => {
		// A list that is still under way would choose another slot.
		await sees("charAccountTitle", /Server/);
		await player.tap(`slotCard${slot}`);
		await player.tap("makeButton");
		await player.write("createNameBox", name);
		await player.tap("createFemale");
		await player.tap("createCharacter");
	};

	test("an account is made once the gateway says so, and not before", async () => {
		await sees("loginStatus", /^Sedia untuk login/);
		await player.picture("login");
		await player.tap("registerButton");
		await player.write("regUserField", "Seri_Dewi");
		await player.write("regPassField", "Rahsia123");
		await player.write("regEmailField", "seri@contoh.my");

		player.road.instead.set("/api/register", { status: 400, body: '{"success":false,"message":"Cuba lagi esok."}' });
		// Holds the line until `answer` is called, so the status shown while waiting can be read
		// for certain.
		const answer = bar(player.road);
		await player.tap("applyButton");
		await sees("regStatus", "Menyemak database server...");
		answer();
		await sees("regStatus", "Cuba lagi esok.");

		const open = bar(player.road);
		await player.tap("applyButton");
		// Going back while the request is held: whatever comes of it must not bring the player
		// anywhere else.
		await player.tap("cancelRegisterButton");
		open();
		// Nothing on the screen would mark a late answer, so the test gives it a fixed time, well
		// over the line's delay of 150 ms.
		await new Promise((done) => setTimeout(done, 500));
		await sees("loginStatus", /^Sedia untuk login/);
		// Apply was tapped twice by now, yet the record may hold a single request.
		expect(player.road.asked.filter((path) => path === "/api/register")).toHaveLength(1);

		await player.tap("registerButton");
		await player.write("regUserField", "Seri_Dewi");
		await player.write("regPassField", "Rahsia123");
		await player.write("regEmailField", "seri@contoh.my");
		await player.tap("applyButton");
		await sees("popupLine1", "Pendaftaran akaun 'Seri_Dewi' diterima!");
		await player.tap("popupOkButton");
		// The new account's name is carried over to the login, so the next test writes only the
		// password.
		await sees("userField", "Seri_Dewi");
	});

	test("the player logs in, and a list that can't be had is told of", async () => {
		await player.tap("connectButton");
		await sees("loginStatus", "Sila masukkan USERNAME dan PASSWORD dahulu!");
		await player.write("passField", "Rahsia123");
		await player.tap("rememberRow");
		// Only the list fails; the login itself goes through, and the error is shown on the
		// character screen.
		player.road.instead.set("/api/chars", { status: 500, body: "" });
		await player.tap("connectButton");
		await sees("statsEmpty", "Senarai watak gagal dimuatkan.\nSambungan pelayan gagal (500).");
		await player.tap("backButton");
		// The password isn't written again, so the login form has to keep it when the player comes
		// back.
		await player.tap("connectButton");
		await sees("statsEmpty", /^\[ EMPTY CHARACTER SLOT \]/);
		await sees("charAccountTitle", /Account: Seri_Dewi {2}\| {2}Server: localhost$/);
	});

	test("characters are made and one is deleted; a refusal leaves the window as it was", async () => {
		await makeCharacter(0, "Melati");
		await sees("statName", "Melati");
		// The name is taken by the first character, so this one is refused and the window stays
		// open.
		await makeCharacter(2, "Melati");
		await sees("createTitle", /sudah digunakan/);
		// Only the name is written anew; slot and sex must have outlived the refusal. The space
		// and the exclamation mark are gone from the name that is made.
		await player.write("createNameBox", "Kenanga !");
		await player.tap("createCharacter");
		await sees("statName", "Kenanga");
		await player.tap("deleteButton");
		// Slots are counted from 0 in the controls and from 1 in the words, so slot 2 reads "Slot
		// 3".
		await sees("deletePrompt", "Padam watak 'Kenanga' daripada Slot 3?");
		// While the question about Kenanga is open, her slot comes to hold somebody else. A yes
		// given now must not delete Cempaka.
		await listAnew([null, null, { char_id: 7, name: "Cempaka" }]);
		await player.tap("YES, DELETEButton");
		expect(await player.read("deletePrompt")).toBeUndefined();
		expect(player.road.asked).not.toContain("/api/delete_char");
		// With the true list back, the same two taps do delete Kenanga.
		await listAnew();
		await player.tap("deleteButton");
		await player.tap("YES, DELETEButton");
		await sees("statName", "Melati");
		await sees("slotEmpty2", "[ EMPTY SLOT ]");
		await player.picture("characters");
	});

	test("the character enters the world, unless the player has gone back before it was let in", async () => {
		// Entering is held up, so that the player can go back before the answer is in.
		const open = bar(player.road);
		await player.tap("enterButton");
		expect(await player.read("enterButton")).toBe("ENTERING...");
		await player.tap("backButton");
		open();
		// An entry that succeeds too late has to be undone, which shows in a request to leave.
		await vi.waitFor(() => expect(player.road.asked.some((path) => path.startsWith("/api/game/leave"))).toBe(true));
		await player.tap("connectButton");
		await sees("charAccountTitle", /Server/);
		await player.tap("enterButton");
		await player.page.waitForFunction(() => !globalThis.HV_LoginUI!.adt!.rootContainer.isVisible);
		expect(await player.page.evaluate(() => globalThis.GameplayTest.charName)).toBe("Melati");
	});

	test("the name is remembered; the password is written nowhere", async () => {
		// Waits until the name is stored, so that the password is looked for in something that has
		// been written.
		await vi.waitFor(() => expect(player.written()).toContain('"hv_saved_username"'));
		expect(player.written()).not.toContain("Rahsia123");
		// Comes last in the file to cover the page errors of the whole road.
		expect(player.errors).toEqual([]);
	});
});
