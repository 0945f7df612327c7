// What a player has in hand all day: a new hat, a sip from a fast slot, a first skill, a rest, and
// a word to the neighbours.

import { afterAll, beforeAll, describe, expect, test, vi } from "vitest";
import { receive, tellBag } from "../practice/world/bag";
import { STAT, tellSkills } from "../practice/world/stats";
import { type Player, playedHere, sitDown } from "./player";

const EGG_CAP = 5010;

describe.each(
	playedHere([
		["a mouse in a desktop window", { viewport: { width: 1280, height: 800 } }],
		["a thumb on an upright phone", { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true }],
	]),
)("with %s", (_name, look) => {
	let player: Player;

	beforeAll(async () => {
		player = await sitDown(look);
		await player.comeAs({ name: "Kenanga_Senja", sex: "F", hairStyle: 4, hairColor: 1 });
		await player.tap("enterButton");
		// The HUD's buttons are tapped from the first test on, so the world has to be loaded
		// before.
		await player.page.waitForFunction(() => globalThis.GameplayTest.isLoaded);
	});

	afterAll(() => player?.leave());

	// Takes the first player of the practice world, which is the right one as long as a single
	// player sits in it. Asked for at each call and not kept.
	const kenanga = () => [...player.practice.world.players.values()][0]!;

	test("puts on a hat", async () => {
		// The hat goes into the bag on the server's side, and the client learns of it by the
		// message that follows.
		receive(player.practice.world, kenanga(), { id: EGG_CAP, amount: 1, worn: 0 });
		tellBag(kenanga());
		await player.tap("bagBtn");
		await player.tap("bagTab-equip");
		// Counts on the hat being first under this tab.
		await player.tap("bagCell0");
		await player.tap("bagUse");
		// Looks at the server's own record and not at the screen: `worn` began as 0 and must have
		// become something else.
		await vi.waitFor(() => expect(kenanga().character.bag.find((item) => item?.id === EGG_CAP)?.worn).toBeTruthy());
		// An upright phone shows one half of the window at a time.
		if (look.hasTouch) await player.tap("bagFold-gear");
		await player.shows("slot-headTopName", "Novice");
		const doll = () => player.page.evaluate(() => globalThis.GameplayTest.eqDollImg!.source);
		// The doll's picture arrives later than the name, and the screenshot would miss it.
		await vi.waitFor(async () => expect(await doll()).toBeTruthy());
		await player.picture("bag");
		await player.tap("slot-headTop");
		await player.tap("unequip");
		await player.shows("slot-headTopName", "- Empty -");
		// The next test goes on in the open bag and taps its tabs, so the phone has to show that
		// half again.
		if (look.hasTouch) await player.tap("bagFold-bag");
	});

	test("lays a potion on a fast slot and drinks it", async () => {
		await player.tap("bagTab-usable");
		await player.tap("bagCell0");
		await player.tap("bagAssign1");
		await player.tap("bagClose");
		// The bag holds twenty to begin with, and one sip must leave nineteen.
		await player.shows("fastSlotCount1", "x20");
		await player.tap("fastSlot1");
		await player.shows("fastSlotCount1", "x19");
	});

	test("learns a skill, and reads why the next one must wait", async () => {
		// The point is set on the server and then told, before the window opens and reads it.
		kenanga().character.skillPoints = 1;
		kenanga().tell("stat", { stat: STAT.skillPoints, value: 1 });
		tellSkills(kenanga());
		await player.tap("hudSkillBtn");
		await player.shows("skillTitle", "Points: 1");
		await player.tap("skillRow0Learn");
		await player.shows("skillRow0Level", "Lv.1/9");
		// The only point went into the first tap, so this one must be answered with the reason and
		// not with a level.
		await player.tap("skillRow0Learn");
		await player.shows("skillNotice1", "Tiada baki skill point.");
		await player.picture("skills");
		await player.tap("skillClose");
	});

	test("sits down and speaks", async () => {
		await player.tap("hudActionBtn");
		await player.picture("actions");
		await player.tap("actionCard0");
		await player.page.waitForFunction(() => globalThis.GameplayTest.isSitting);
		await player.tap("actionClose");
		// Listening starts before the words are sent, so they can't have come and gone unseen
		// while `write` is finishing.
		await Promise.all([player.reads("Hai!"), player.write("chatInput", "Hai!")]);
		await player.picture("chat");
		// Checked here because the next test breaks the line on purpose.
		expect(player.errors).toEqual([]);
	});

	// Has to stay last: it ends the connection that the tests before it need.
	test("isn't asked for words once the line is cut", async () => {
		await player.tap("chatInput");
		await player.page.waitForSelector("dialog[open]");
		// Fails the network from within the page while the dialog for typing is open. The dialog
		// must leave the page, not just close, or it would lie over the login screen.
		await player.page.evaluate(() => globalThis.HV_GameNetwork!.fail("Sambungan terputus."));
		await player.page.waitForSelector("dialog", { state: "detached" });
		await player.shows("loginStatus", "Sambungan terputus.");
	});
});
