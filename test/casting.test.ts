// Two players on the meadow, one of whom casts: what she does hits, heals and is refused as the map server says, and the
// other sees it.

import { afterAll, beforeAll, beforeEach, expect, test } from "vitest";
import { breedNamed } from "../practice/rules/creatures";
import { SKILLS } from "../practice/rules/skills";
import type { Practice } from "../practice/start";
import { takeUpJob } from "../practice/world/jobs";
import { befall, cure } from "../practice/world/states";
import { Creature, type Player as Figure } from "../practice/world/units";
import { arrives, type Pair, sitDownTogether, soon } from "./pair";
import type { Player } from "./player";

const WIZARD = 9;
const PRIEST = 8;
let pair: Pair;
let practice: Practice;
let seri: Player;
let budi: Player;
let seriThere: Figure;
let budiThere: Figure;
let foe: Creature;
/**
 * Counts up with each creature, so a page that waits for a new one can't be satisfied by the one
 * before.
 */
let foes = 150_000_000;

beforeAll(async () => {
	pair = await sitDownTogether();
	({ practice, seri, budi } = pair);
	// Both set out before either is waited for, so they load side by side.
	for (const player of [seri, budi]) await player.tap("enterButton");
	for (const player of [seri, budi]) await arrives(player, "prt_fild08");
	seriThere = pair.known("Seri");
	budiThere = pair.known("Budi");
	// The units are copied first, because removing them changes the collection being walked. With
	// the meadow empty, spells can hit only the creature that each test sets up.
	for (const unit of [...seriThere.place.units.values()]) if (unit instanceof Creature) practice.world.remove(unit);
	// Every skill at its top level, set on the server directly, so that no test depends on
	// learning.
	Object.assign(seriThere.character, { baseLv: 60, skills: SKILLS.map(({ key, top }) => [key, top]) });
	Object.assign(seriThere.character.stats, { int: 60, dex: 120 });
});

afterAll(() => pair?.leave());

/** A creature three steps away, seen by both, that strikes nobody. */
beforeEach(async () => {
	// Before the first test there is no creature, and the comparison with undefined is false. One
	// that was killed isn't removed a second time.
	if (foe?.hp > 0) practice.world.remove(foe);
	const { place, x, y } = seriThere;
	foe = new Creature(foes++, place, { x: x + 3, y: y - 1 }, breedNamed.get("Cairn Golem")!, place.about.herds[0]!);
	foe.held = { by: "stun", until: Number.POSITIVE_INFINITY };
	practice.world.add(foe);
	// Tests spend her points or set them to 0, so each begins with both full.
	Object.assign(seriThere.character, { sp: seriThere.maxSp, hp: seriThere.maxHp });
	// A skill can only be aimed at what the client knows, and he must see the creature too, so
	// both pages are waited for.
	for (const { page } of [seri, budi]) {
		await page.waitForFunction((id) => globalThis.GameplayTest.serverEntity(id), foe.id);
	}
});

async function takeUp(job: number): Promise<void> {
	takeUpJob(practice.world, seriThere, job);
	// Until the gateway has sent what the new job can learn, she knows the skills of the old one.
	const learned = (id: number) => {
		// Runs in the page, where the variables of the test don't exist; hence the job is handed
		// over as an argument. A catalogue with no learned level doesn't count yet.
		const { _serverCatalogClass, skillCatalog } = globalThis.GameplayTest;
		return _serverCatalogClass === id && skillCatalog.some(({ level }) => level);
	};
	await seri.page.waitForFunction(learned, job);
}

/** Once she can: chooses the skill, then whom or where it is for. */
async function cast(skill: string, at: { id?: number; ground?: boolean } = {}): Promise<void> {
	// Client and server must both be done with the last skill. Otherwise this one could be refused
	// for a reason the test isn't about.
	await soon(async () => {
		expect([await isFree(), Boolean(seriThere.casting)]).toEqual([true, false]);
		expect(seriThere.nextSkill).toBeLessThan(practice.world.now);
	});
	await seri.page.evaluate(
		([key, id, ground]) => {
			const game = globalThis.GameplayTest;
			// The client keeps waiting times of its own, which would hold back a skill that the
			// server allows.
			game.serverSkillCooldowns.clear();
			game.targetMonster = id ? (game.serverEntity(id) ?? null) : null;
			const { x, z } = game.playerMesh!.position;
			game.castSkill(key);
			// A ground skill is chosen first and placed after. The offset is the one at which
			// `beforeEach` puts the creature, so the skill lands on it.
			if (ground) game.chooseSkillGround(x + 3, z - 1);
		},
		[skill, at.id, at.ground] as const,
	);
}

/**
 * Free on the client means that no skill holds her and no cast bar is showing.
 */
const isFree = (): Promise<boolean> =>
	seri.page.evaluate(() => !globalThis.GameplayTest.isHeldBySkill() && !globalThis.GameplayTest.castHud?.isVisible);
interface Watching {
	seen: { amount: number | string; color: string | undefined }[];
	/** One's own, and those of others. */
	casts: number;
}

/** Counts the casts and keeps every number from now on: on a busy machine they come and go between two looks. */
const watch = ({ page }: Player): Promise<void> =>
	page.evaluate(() => {
		// Puts counting wrappers around the game's own methods, which still run. To be called once
		// for a page: a second call would wrap the wrappers and count everything twice. They stay
		// for the later tests.
		const game = globalThis.GameplayTest as typeof globalThis.GameplayTest & Watching;
		const { spawnDamagePopup, showCastHud } = game;
		game.seen = [];
		game.casts = 0;
		game.showCastHud = (name, castMs) => {
			game.casts++;
			showCastHud.call(game, name, castMs);
		};
		const others = game._serverPeerCasts;
		// Casts of others show up as entries in this map, so its `set` is covered by one that
		// counts and then calls the ordinary one.
		others.set = (id, cast) => {
			game.casts++;
			return Map.prototype.set.call(others, id, cast) as typeof others;
		};
		game.spawnDamagePopup = (x, y, z, amount, isCrit, isOwn, color) => {
			game.seen.push({ amount, color });
			spawnDamagePopup(x, y, z, amount, isCrit, isOwn, color);
		};
	});
const casts = ({ page }: Player): Promise<number> =>
	page.evaluate(() => (globalThis.GameplayTest as unknown as Watching).casts);
const HEALED = "#86efac";
/** Those of blows, or of healing. */
const numbers = ({ page }: Player, wanted?: string): Promise<(number | string)[]> =>
	page.evaluate((only) => {
		// Without a wanted color it keeps the numbers that were given none, which are those of
		// blows.
		const { seen } = globalThis.GameplayTest as unknown as Watching;
		return seen.filter(({ color }) => color === only).map(({ amount }) => amount);
	}, wanted);

test("bolts fall one after the other, and both see the same numbers", async () => {
	await takeUp(WIZARD);
	await Promise.all([seri, budi].map(watch));
	await cast("mg_firebolt", { id: foe.id });
	// Ten bolts at the skill's top level, each with a number of its own.
	await soon(async () => expect(await numbers(seri)).toHaveLength(10));
	// Hers is counted by the cast bar, his by the entry for another's cast.
	expect([await casts(seri), await casts(budi)]).toEqual([1, 1]);
	await soon(async () => expect(await numbers(budi)).toEqual(await numbers(seri)));
	// The numbers shown must add up to exactly what the creature lost on the server.
	const total = (await numbers(seri)).reduce<number>((sum, one) => sum + Number(one), 0);
	expect(total).toBe(foe.breed.hp - foe.hp);
	expect(await isFree()).toBe(true);
});

test("a storm goes on where it was called, and takes what it kills from sight", async () => {
	// So little is left that the storm is sure to have something to kill. She is still a wizard
	// from the test before.
	foe.hp = 60;
	await cast("wz_stormgust", { ground: true });
	await soon(() => expect(foe.hp).toBe(0));
	await budi.page.waitForFunction((id) => !globalThis.GameplayTest.serverEntity(id), foe.id);
	expect(await isFree()).toBe(true);
});

test("she heals him and blesses him, and walls of fire stand until they burn down", async () => {
	await takeUp(PRIEST);
	// Leaves room for healing, as he would otherwise have nothing to gain.
	budiThere.character.hp = 5;
	await cast("al_heal", { id: budiThere.id });
	// Relies on the wrappers that the first test put in. It is the first healing seen since, so
	// there must be exactly one number.
	await soon(async () => expect(await numbers(budi, HEALED)).toHaveLength(1));
	await soon(async () => expect(await numbers(seri, HEALED)).toEqual(await numbers(budi, HEALED)));
	await cast("al_blessing", { id: budiThere.id });
	// The time left is read as seconds or minutes, such as "45s" or "2m".
	await soon(async () => expect(await budi.read("buffTime0")).toMatch(/^\d+[sm]$/));
	await takeUp(WIZARD);
	await cast("mg_firewall", { ground: true });
	const walls = () => globalThis.GameplayTest.serverSkillUnits.size;
	await budi.page.waitForFunction(walls);
	await budi.picture("casting");
	// Puts the end of the fire into the past, so the test needn't wait for it to burn down.
	for (const field of seriThere.place.fields) field.until = 0;
	await budi.page.waitForFunction(() => !globalThis.GameplayTest.serverSkillUnits.size);
});

test("what is refused says why, and leaves her free", async () => {
	seriThere.character.sp = 0;
	// Else enough of it may have come back before she casts.
	seriThere.nextRest = Number.POSITIVE_INFINITY;
	await cast("mg_coldbolt", { id: foe.id });
	await soon(async () => expect(await isFree()).toBe(true));
	seriThere.character.sp = seriThere.maxSp;
	befall(practice.world, seriThere, "silence", 60_000);
	// He who is silenced must know it: the sign has to reach her client before she casts, or the
	// refusal could be of another kind.
	await soon(async () => expect(await seri.read("buffSlot0")).toBe(""));
	await cast("mg_coldbolt", { id: foe.id });
	await soon(async () => expect(await isFree()).toBe(true));
	// Neither of the two refused casts may have done harm.
	expect(foe.hp).toBe(foe.breed.hp);
	cure(practice.world, seriThere, ["silence"]);
	await soon(async () => expect(await seri.read("buffSlot0")).toBeUndefined());
	// The same cast goes through once points and voice are back, which shows that those two were
	// what stopped it.
	await cast("mg_coldbolt", { id: foe.id });
	await soon(() => expect(foe.hp).toBeLessThan(foe.breed.hp));
	expect([seri.errors, budi.errors]).toEqual([[], []]);
});
