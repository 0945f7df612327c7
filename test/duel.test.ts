// Two players, one at a desk and one with a phone held upright: a held finger invites, the party sees how its members are
// and shares what a creature brings, and in the arena two taps strike.

import { afterAll, beforeAll, expect, test } from "vitest";
import { breedNamed } from "../practice/rules/creatures";
import { ARENA } from "../practice/world/arena";
import { hurtCreature, hurtPlayer } from "../practice/world/fighting";
import { Creature } from "../practice/world/units";
import { arrives, type Pair, sitDownTogether, soon } from "./pair";
import type { Player } from "./player";

/**
 * Both tests play in this one session, so the second begins with whatever the first left behind,
 * the party included.
 */
let pair: Pair;
let seri: Player;
let budi: Player;

beforeAll(async () => {
	// This seat is Budi's; sitDownTogether gives Seri the desk whatever is passed here.
	pair = await sitDownTogether([
		{ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true },
		{ socket: true },
	]);
	({ seri, budi } = pair);
	await Promise.all([seri.tap("enterButton"), budi.tap("enterButton")]);
	for (const player of [seri, budi]) {
		await arrives(player, "prt_fild08");
		await player.page.waitForFunction(() => globalThis.GameplayTest.socialReady());
	}
});
// If sitting down fails, pair is still undefined, and the question mark keeps a second error from
// piling onto the first.
afterAll(() => pair?.leave());

/** Where the other player is seen. */
async function seen({ page, seenAt }: Player, name: string): Promise<{ x: number; y: number }> {
	// The function runs in the page and can't see this scope, so the name travels as an argument.
	// An undefined result keeps the wait going until the actor turns up.
	const found = await page.waitForFunction((wanted) => {
		const actor = globalThis.GameplayTest.monsters.find((one) => one.name === wanted);
		// Plain numbers are copied out, because the position is an engine object and only simple
		// data comes back whole.
		return actor && (({ x, y, z }) => ({ x, y, z }))(actor.mesh.position);
	}, name);
	return seenAt((await found.jsonValue())!);
}

test("a held finger invites into a party, whose members see each other and share experience", async () => {
	const { practice, known } = pair;
	const { place, character } = known("Seri");
	character.skills.push(["nv_basic", 9]);
	// Whoever strays out of sight closes the menu.
	for (const unit of [...place.units.values()]) if (unit instanceof Creature) practice.world.remove(unit);
	await seri.page.evaluate(() => globalThis.GameplayTest.sendChatMessage("/party Pelita"));
	await seri.page.waitForFunction(() => globalThis.GameplayTest.party.members.length === 1);
	const { x, y } = await seen(seri, "Budi");
	await seri.page.mouse.move(x, y);
	// The button stays down until the menu shows, which makes this a hold and not a click.
	await seri.page.mouse.down();
	await seri.shows("playerMenu_party");
	await seri.page.mouse.up();
	await seri.tap("playerMenu_party");
	await budi.shows("partyInvitation", "Pelita");
	await budi.picture("party-invitation");
	await budi.tap("partyAccept");
	await budi.page.waitForFunction(() => globalThis.GameplayTest.party.members.length === 2);
	await seri.page.evaluate(() => globalThis.GameplayTest.showPartyWindow());
	await seri.tap("partyExp");
	await seri.shows("partyExp", "EXP: Share");
	// It takes him a while to recover from this.
	hurtPlayer(practice.world, known("Budi"), 40);
	// A missing second member or an hp of 0 counts as not yet, so the wait ends only once a
	// lowered value has reached her page.
	await seri.page.waitForFunction(() => {
		const { hp, maxHp } = globalThis.GameplayTest.party.members[1] ?? {};
		return hp && hp < maxHp!;
	});
	await seri.picture("party");
	const poring = new Creature(1, place, known("Seri"), breedNamed.get("Poring")!, { creature: "Poring", count: 1 });
	practice.world.add(poring);
	// The blow takes all the creature's hp and names Seri as the striker. Budi does nothing, so
	// his gain below has to come from sharing.
	hurtCreature(practice.world, poring, poring.hp, known("Seri"));
	for (const player of [seri, budi])
		await player.page.waitForFunction(
			() => globalThis.GameplayTest.charBaseExp > 0 || globalThis.GameplayTest.charLevel > 1,
		);
});

test("in the arena the first tap chooses, and the second strikes", async () => {
	const { practice, known } = pair;
	// The index is 0 for Seri and 1 for Budi, so they stand on neighbouring cells.
	for (const [at, name] of (["Seri", "Budi"] as const).entries())
		practice.world.send(known(name), { ...ARENA, x: ARENA.x + at });
	await Promise.all([seri, budi].map((player) => arrives(player, ARENA.map)));
	const before = known("Budi").character.hp;
	// A double tap may miss, so each try looks for Budi anew and taps again. The hp to compare
	// with was read before the first try, so a hit from an earlier one counts too.
	await soon(async () => {
		const { x, y } = await seen(seri, "Budi");
		await seri.page.mouse.dblclick(x, y);
		expect(known("Budi").character.hp).toBeLessThan(before);
	});
	await seri.picture("duel");
});
