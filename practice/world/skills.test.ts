/*
 * Plays skills through in a trial world whose clock and chance are set by hand, and judges them by
 * the messages that players hear and the state left on people and creatures. Each test starts with
 * a new world, lets players join by job number, sends a cast as a client's request, then passes
 * time so that it can finish. One table tries the usable skills one after another; the other tests
 * follow single rules of casting, of things on the ground, of certain jobs and of states. What a
 * player has heard piles up, so many checks look at the last message or count the whole list.
 * Chance has to be set before the time in which it is rolled passes.
 */
import { beforeEach, describe, expect, it, test } from "vitest";
import type { Item } from "../people";
import { born } from "../rules/homunculi";
import { goodsNamed } from "../rules/items";
import { SKILLS, skillKeyed } from "../rules/skills";
import { powers } from "../rules/spells";
import { hurtPlayer } from "./fighting";
import { takeUpJob } from "./jobs";
import { befall, FOR_GOOD, giveState } from "./states";
import { type Trial, TrialWorld } from "./trial-world.fixture";

/** Low enough for every blow to land. */
const HITS = 0.1;

let trial: TrialWorld;
beforeEach(() => {
	trial = new TrialWorld();
});

/**
 * Keyed by the kind of weapon that a skill's power asks for. A new kind needs an entry here, or
 * bagFor fails on the missing name.
 */
const WEAPONS: Record<string, string> = {
	bow: "Bow",
	spear: "Spear",
	twohand_sword: "Katana",
	axe: "Axe",
	katar: "Jur",
	instrument: "Fiddle",
	whip: "Rope",
};

/** Armed for the skill, with a gemstone, a quiver and a cart. */
function bagFor(key: string): { bag: Item[]; cart: { type: number; holds: Item[] } } {
	// The first kind that the skill accepts is enough; a skill that asks for none gets the axe.
	const kind = powers.get(key)?.with?.[0];
	const [weapon, arrows] = [goodsNamed(WEAPONS[kind ?? "axe"]!), goodsNamed("Arrow")];
	// The weapon comes first on purpose: requests count the bag from 2, so a test can take it off
	// with index 2.
	const bag = [
		{ id: weapon.id, amount: 1, worn: weapon.location! },
		{ id: arrows.id, amount: 50, worn: arrows.location! },
		{ id: goodsNamed("Blue Gemstone").id, amount: 5, worn: 0 },
		{ id: goodsNamed("Red Gemstone").id, amount: 5, worn: 0 },
	];
	return { bag, cart: { type: 1, holds: [{ id: 501, amount: 9, worn: 0 }] } };
}

/**
 * Sends the request and nothing more: a skill with a cast time shows its effect after trial.pass.
 * A number as target means a unit, a cell means the ground, and without a level the highest is
 * used.
 */
const cast = ({ asks }: Trial, key: string, target: number | { x: number; y: number }, level?: number): void => {
	const { number: skill, top } = skillKeyed.get(key)!;
	if (typeof target === "number") asks("UseSkillToId", { skill, level: level ?? top, target });
	else asks("UseSkillToPos", { skill, level: level ?? top, ...target });
};

/** By what one knows that something came of it. */
const SIGNS = [
	"ZC_NOTIFY_SKILL",
	"ZC_USE_SKILL",
	"skill_entryType",
	"warpMenu",
	"identifyMenu",
	"repairMenu",
	"vendingOffered",
	"monsterInfo",
	"autoSpellMenu",
];
const FURY = 86;
/**
 * What must be true of the caster before a skill may work, run after everybody has joined and just
 * before the cast. The table is built once, but its functions read trial when called, so they
 * reach the world of the running test.
 */
const PREPARED: Record<string, (one: Trial) => void> = {
	kn_brandishspear: ({ player }) => Object.assign(player.character, { mount: true }),
	as_grimtooth: ({ player }) => Object.assign(player, { hiding: true }),
	wz_sightrasher: ({ player }) => Object.assign(player, { light: { by: "sight", until: Number.POSITIVE_INFINITY } }),
	...Object.fromEntries(
		SKILLS.filter(({ jobs: [job] }) => job === 15).map(({ key }) => [
			key,
			({ player }: Trial) => Object.assign(player, { spheres: 5 }),
		]),
	),
	// Calls the other skill's effect directly, without a cast, so that there is a homunculus to
	// put to rest.
	am_rest: ({ player }) => trial.world.skills.get("am_callhomun")!.does!(trial.world, player, {} as never),
	// A homunculus with no HP left, since a living one would give the skill nothing to raise.
	am_resurrecthomun: ({ player }) =>
		Object.assign(player.character, { homunculus: { ...born(6001, trial.now), hp: 0 } }),
	// Stands after the spread, so it would replace an entry made there under the same key; hence
	// it sets the spheres itself. The state lasts a minute, well beyond the 20 seconds that the
	// test passes.
	mo_extremityfist({ player }) {
		player.spheres = 5;
		giveState(trial.world, player, FURY, 60_000, {});
	},
};
/** What there must be something to do for is tried on its own. */
const APART = ["ht_removetrap", "ht_detecting", "sa_castcancel"];

// Passive skills can't be asked for, and those set apart need a situation that this common scene
// lacks. Everything else in SKILLS is picked up by itself, so a new skill is tried without a new
// test.
it.each(SKILLS.filter(({ aim, key }) => aim !== "Passive" && !APART.includes(key)).map(({ key }) => key))(
	"%s can be used, and shows",
	(key) => {
		const { jobs, aim, number } = skillKeyed.get(key)!;
		const one = trial.join(jobs[0]!, undefined, bagFor(key));
		const friend = trial.join(0, { x: 31, y: 31 });
		const foe = trial.creature("Bone Squire", { x: 31, y: 30 });
		PREPARED[key]?.(one);
		// Raising someone needs a fallen friend; for the other skills the friend stays alive.
		if (key === "all_resurrection") friend.player.character.hp = 0;
		// A roll this low also brings the ailments, which need a roll below their chance.
		trial.chance = 0.01;
		// Skills aimed at the ground match none of the three keys, so the target is undefined and
		// the cast goes to the cell where the creature stands.
		const target = { Attack: foe.id, Support: friend.player.id, Self: one.player.id }[aim as "Self"];
		cast(one, key, target ?? { x: 31, y: 30 });
		trial.pass(20_000);
		// Four things must hold: no refusal, a delay told for this very skill, at least one
		// visible sign, and a wounded creature if the skill's power has a blow.
		expect(one.heard("skillFail")).toEqual([]);
		expect(one.heard("skillDelay")[0]).toMatchObject({ skill: number });
		expect(one.told.some(({ name }) => SIGNS.includes(name))).toBe(true);
		if (powers.get(key)!.blow) expect(foe.hp).toBeLessThan(foe.breed.hp);
	},
);

describe("a cast", () => {
	it("takes its time, in its element, and costs nothing when a blow breaks it", () => {
		const mage = trial.join(2);
		const sp = mage.player.character.sp;
		const foe = trial.creature("Bone Squire", { x: 31, y: 30 });
		cast(mage, "mg_firebolt", foe.id, 10);
		// 40 DEX take more than a quarter off seven seconds.
		expect(mage.heard("ZC_USESKILL_ACK")).toMatchObject([{ dstId: foe.id, delayTime: 5133, element: 3 }]);
		trial.chance = HITS;
		// Makes the creature an enemy of the mage whose next move is due at once, so that a blow
		// falls early in the cast.
		Object.assign(foe, { foe: mage.player, next: 0 });
		trial.pass(2000);
		expect(mage.heard("castCancel")).toEqual([{ source: mage.player.id }]);
		// Together with the two seconds before, eight have passed, more than the 5133 ms that the
		// cast would take. No hit by now means that it was really broken, not just late.
		trial.pass(6000);
		expect(mage.heard("ZC_NOTIFY_SKILL")).toEqual([]);
		// Compared with "at least", because SP may have risen in the meantime.
		expect(mage.player.character.sp).toBeGreaterThanOrEqual(sp);
	});

	it("goes on under blows for whoever endures them", () => {
		const mage = trial.join(2);
		// State 1 is what sm_endure brings; it is given directly here and outlasts the four
		// seconds of the test. The count of 3 below matches the level of the bolt.
		giveState(trial.world, mage.player, 1, 30_000, {});
		const foe = trial.creature("Bone Squire", { x: 31, y: 30 }, { next: 0, foe: mage.player });
		cast(mage, "mg_firebolt", foe.id, 3);
		trial.pass(4000);
		expect(mage.heard("ZC_NOTIFY_SKILL")).toMatchObject([{ count: 3, targetID: foe.id }]);
	});

	type Case = readonly [why: string, reason: number, key: string, change: (one: Trial) => void];
	// Each row spoils one thing after the player has joined and names the reason number that the
	// client must hear. Rows with an empty change rely on what a newly joined player lacks anyway.
	test.each<Case>([
		["too little SP", 1, "sm_bash", ({ player }) => Object.assign(player.character, { sp: 3 })],
		["too little HP", 2, "sm_magnum", ({ player }) => Object.assign(player.character, { hp: 9 })],
		["no zeny", 5, "mc_mammonite", ({ player }) => Object.assign(player.character, { zeny: 3 })],
		["the wrong weapon", 6, "kn_pierce", () => {}],
		["no arrows", 3, "ac_double", ({ player }) => void (player.character.bag = [{ id: 1701, amount: 1, worn: 34 }])],
		[
			"too heavy a bag",
			9,
			"sm_bash",
			({ player }) => void player.character.bag.push({ id: 909, amount: 9000, worn: 0 }),
		],
		["not learned", 0, "sm_bash", ({ player }) => void (player.character.skills = [])],
		["silenced", 23, "sm_bash", ({ player }) => void player.health.set("silence", Number.POSITIVE_INFINITY)],
		["no light to send out", 16, "wz_sightrasher", () => {}],
		["no cart", 57, "mc_cartrevolution", () => {}],
	])("is refused: %s", (_, reason, key, change) => {
		// Joins without bagFor, unlike the table above, because its weapon, arrows and cart would
		// cure some of the very lacks tried here.
		const one = trial.join(skillKeyed.get(key)!.jobs[0]!);
		const foe = trial.creature("Poring", { x: 31, y: 30 });
		change(one);
		cast(one, key, skillKeyed.get(key)!.aim === "Self" ? one.player.id : foe.id);
		expect(one.heard("skillFail")).toMatchObject([{ reason }]);
	});

	// The reasons follow the casts, not the title: 11 for aiming at oneself, 0 for the creature
	// out of reach, 8 for the missing gemstone. The first healing goes through, and the second,
	// with no time passed between them, gets 4.
	it("is refused on the wrong target, out of reach, too soon, and without its gemstone", () => {
		const priest = trial.join(8);
		const far = trial.creature("Poring", { x: 45, y: 30 });
		cast(priest, "al_decagi", priest.player.id);
		cast(priest, "al_decagi", far.id);
		cast(priest, "pr_sanctuary", { x: 31, y: 30 });
		cast(priest, "al_heal", priest.player.id);
		cast(priest, "al_heal", priest.player.id);
		expect(priest.heard("skillFail").map(({ reason }) => reason)).toEqual([11, 0, 8, 4]);
	});
});

it("healing that is sent to a creature is for the healer", () => {
	const priest = trial.join(8);
	const foe = trial.creature("Cairn Golem", { x: 31, y: 30 });
	// Nearly dead, so that any healing shows.
	priest.player.character.hp = 1;
	cast(priest, "al_heal", foe.id);
	trial.pass(1000);
	expect(priest.heard("ZC_USE_SKILL")).toMatchObject([{ srcAID: priest.player.id, targetAID: priest.player.id }]);
	expect(priest.player.character.hp).toBeGreaterThan(1);
});

it("whoever puts away what a cast takes has cast in vain", () => {
	const bard = trial.join(19, undefined, bagFor("ba_musicalstrike"));
	const priest = trial.join(8, undefined, bagFor("pr_sanctuary"));
	const foe = trial.creature("Cairn Golem", { x: 31, y: 30 });
	cast(bard, "ba_musicalstrike", foe.id);
	cast(priest, "pr_sanctuary", { x: 31, y: 30 });
	// Both casts have begun with all they need, and the bags are emptied before time passes. So
	// the needs are checked again at the end: 6 for the missing weapon, 8 for the missing
	// gemstone, and neither a wound nor a field comes of it.
	for (const { player } of [bard, priest]) player.character.bag = [];
	trial.pass(6000);
	expect([bard, priest].map((one) => one.heard("skillFail")[0]?.reason)).toEqual([6, 8]);
	expect([foe.hp, priest.player.place.fields]).toEqual([foe.breed.hp, []]);
});

describe("on the ground", () => {
	it("holy light heals by itself, and goes with whoever called it", () => {
		const priest = trial.join(8, undefined, bagFor("pr_sanctuary"));
		const friend = trial.join(0, { x: 31, y: 30 });
		cast(priest, "pr_sanctuary", { x: 31, y: 30 }, 3);
		trial.pass(4000);
		// HP drops after the light has been laid, so the healing heard next comes from the light
		// and not from the cast. Its amount, 300, travels in the field called level.
		friend.player.character.hp = 100;
		trial.pass(1000);
		const { id } = friend.player;
		const [healed] = friend.heard("ZC_USE_SKILL");
		expect(healed).toMatchObject({ SKID: 28, level: 300, targetAID: id });
		expect(healed!.srcAID).not.toBe(priest.player.id);
		// The priest leaves the map, and all 25 pieces of the light must go at once.
		trial.world.send(priest.player, { map: "dovezave", x: 9, y: 9 });
		expect(friend.heard("skillUnitGone")).toHaveLength(25);
	});

	it("a wall of fire stands across the way, burns whoever comes, and is gone when it is used up", () => {
		const mage = trial.join(2);
		cast(mage, "mg_firewall", { x: 30, y: 33 }, 1);
		trial.pass(2000);
		const cells = mage.heard("skill_entryType");
		expect(cells.map(({ xPos, yPos, job }) => [xPos, yPos, job])).toEqual([29, 30, 31].map((x) => [x, 33, 127]));
		// Set down on the middle of the three burning cells. Three hits use up the wall, and then
		// all its pieces vanish, in the order in which they appeared.
		const foe = trial.creature("Cairn Golem", { x: 30, y: 33 });
		trial.pass(2000);
		expect(mage.heard("ZC_NOTIFY_SKILL")).toHaveLength(3);
		expect(foe.hp).toBeLessThan(foe.breed.hp);
		expect(mage.heard("skillUnitGone").map(({ id }) => id)).toEqual(cells.map(({ AID }) => AID));
	});

	it("a new song ends the one before, and sings to friends alone", () => {
		const bard = trial.join(19, undefined, bagFor("ba_whistle"));
		const friend = trial.join(0, { x: 31, y: 30 });
		// The second song replaces the first, and the third is the second sung again. One field is
		// left, and its state has started just once for each listener, so singing it again does
		// not start it anew.
		for (const song of ["bd_lullaby", "ba_whistle", "ba_whistle"]) {
			cast(bard, song, bard.player.id, skillKeyed.get(song)!.top);
			trial.pass(2100);
		}
		expect(bard.player.place.fields).toHaveLength(1);
		const listeners = [bard, friend].map(({ player }) => ({ id: player.id, status: 70 }));
		expect(friend.heard("statusStart")).toMatchObject(listeners);
		// Out of the song's reach, the friend alone loses the state; the bard keeps it.
		friend.player.x = 40;
		trial.pass(3000);
		expect(friend.heard("statusChange")).toMatchObject([{ id: friend.player.id, status: 70 }]);
	});

	it("a wall of light takes as many blows as it is told to", () => {
		const mage = trial.join(2, undefined, bagFor("mg_safetywall"));
		cast(mage, "mg_safetywall", { x: 30, y: 30 }, 2);
		trial.pass(4000);
		trial.chance = HITS;
		trial.creature("Grey Wolf", { x: 31, y: 30 }, { next: 0, foe: mage.player });
		// Time enough for the wolf to strike at least four times. At level 2 the wall swallows
		// three blows, and the fourth hurts.
		trial.pass(1600 * 5);
		const blows = mage.heard("ZC_NOTIFY_ACT").map(({ damage }) => Number(damage) > 0);
		expect(blows.slice(0, 4)).toEqual([false, false, false, true]);
	});

	it("nobody passes ice before it melts", () => {
		const wizard = trial.join(9);
		const { place } = wizard.player;
		// Finds a way from y 30 to y 34 and gives the x at which it crosses row 32: straight on
		// that is 30, and around ice on 29 to 31 it is 28 or 32.
		const crossed = (): number[] => {
			const way = place.route({ x: 30, y: 30 }, { x: 30, y: 34 });
			return way.filter(({ y }) => y === 32).map(({ x }) => x);
		};
		expect(crossed()).toEqual([30]);
		cast(wizard, "wz_icewall", { x: 30, y: 32 }, 1);
		trial.pass(500);
		expect([29, 30, 31, 32].map((x) => place.ground.isCellWalkable(x, 32))).toEqual([false, false, false, true]);
		expect([28, 32]).toContain(crossed()[0]);
		const wolf = trial.creature("Grey Wolf", { x: 30, y: 34 });
		// The way is written by hand straight through the ice, as if it had been planned before
		// the ice stood there. The wolf takes the free step to 33, then stops and drops the rest.
		wolf.walk = { way: [33, 32, 31].map((y) => ({ x: 30, y })), due: trial.now };
		trial.pass(1000);
		expect(wolf).toMatchObject({ x: 30, y: 33, walk: undefined });
		trial.pass(5000);
		expect(crossed()).toEqual([30]);
	});

	it("a storm comes down in waves, and spares whoever has left", () => {
		const wizard = trial.join(9);
		const foe = trial.creature("Cairn Golem", { x: 34, y: 30 }, { hp: 90_000 });
		cast(wizard, "wz_stormgust", { x: 34, y: 30 }, 10);
		// Long enough for the cast and the first waves, after which the creature is moved far off.
		// The loose bounds, more than two hits and fewer than nine, say that some waves struck and
		// the later ones did not.
		trial.pass(11_000 + 450 * 4);
		Object.assign(foe, { x: 55, walk: undefined });
		trial.pass(5000);
		expect(wizard.heard("ZC_NOTIFY_SKILL").length).toBeGreaterThan(2);
		expect(wizard.heard("ZC_NOTIFY_SKILL").length).toBeLessThan(9);
	});

	it("a gate carries friends to the place it was opened for", () => {
		const acolyte = trial.join(4, undefined, { ...bagFor("al_warp"), home: { map: "dovezave", x: 20, y: 20 } });
		const friends = [trial.join(0, { x: 30, y: 31 }), trial.join(0, { x: 31, y: 31 })];
		cast(acolyte, "al_warp", { x: 30, y: 32 });
		trial.pass(1500);
		// The cast alone does not fix where the gate leads: the acolyte has to answer with a map
		// first. The home place given on joining, 20 20, is where the gate comes out.
		acolyte.asks("UseSkillMap", { map: "dovezave.gat" });
		for (const { asks } of friends) asks("WalkToXY", { to: { x: 30, y: 32 } });
		trial.pass(1000);
		// The second friend arrives one cell beside the first, not on the same spot.
		expect(friends.flatMap(({ heard }) => heard("warp"))).toMatchObject([
			{ map: "dovezave.gat", x: 20, y: 20 },
			{ map: "dovezave.gat", x: 21, y: 20 },
		]);
	});
});

describe("what only some can do", () => {
	const HUNTER = 11;
	const MONK = 15;
	const SAGE = 16;

	it("a trap waits, springs once under whoever comes near, and can be taken up again by its owner alone", () => {
		const [one, other] = [trial.join(HUNTER), trial.join(HUNTER, { x: 31, y: 31 })];
		const marks = () => one.heard("skill_entryType").map(({ AID }) => Number(AID));
		cast(one, "ht_landmine", { x: 32, y: 30 });
		trial.pass(1000);
		// Four cells from the trap, too far to spring it; moved to 33 later, it is one cell away
		// and does.
		const foe = trial.creature("Bone Squire", { x: 36, y: 30 });
		trial.pass(1000);
		expect([marks().length, foe.hp]).toEqual([1, foe.breed.hp]);
		trial.chance = HITS;
		foe.x = 33;
		trial.pass(1000);
		expect(foe.hp).toBeLessThan(foe.breed.hp);
		expect(one.heard("skillUnitGone")).toMatchObject([{ id: marks()[0] }]);

		cast(one, "ht_skidtrap", { x: 32, y: 30 }, 5);
		trial.pass(1000);
		// Pushed on from 33 to 41, eight cells away from the trap.
		expect(foe.x).toBe(41);
		cast(one, "ht_skidtrap", { x: 28, y: 30 });
		trial.pass(1000);
		// The third mark is the trap that nobody has come near. Of the three that are gone in the
		// end, two have sprung and this one was taken up.
		const laid = marks()[2]!;
		cast(other, "ht_removetrap", laid);
		expect(other.heard("skillFail")).toHaveLength(1);
		cast(one, "ht_removetrap", laid);
		expect(one.heard("skillUnitGone")).toHaveLength(3);
	});

	it("a falcon comes to whoever can call it, finds the hidden, and dives by itself", () => {
		const one = trial.join(HUNTER, undefined, bagFor("ac_double"));
		const FALCON = 16;
		expect(one.player.options & FALCON).toBe(FALCON);
		const thief = trial.join(6, { x: 32, y: 32 });
		thief.player.hiding = true;
		cast(one, "ht_detecting", { x: 32, y: 31 });
		expect(thief.player.hiding).toBe(false);
		const foe = trial.creature("Bone Squire", { x: 33, y: 30 }, { hp: 9999 });
		// Lower than HITS, so that the falcon's own chance succeeds too. The request is a plain
		// attack, so the one skill hit heard below must be the dive.
		trial.chance = 0.01;
		one.asks("ActionRequest", { target: foe.id, action: 0 });
		trial.pass(2000);
		expect(one.heard("ZC_NOTIFY_SKILL")).toMatchObject([{ SKID: skillKeyed.get("ht_blitzbeat")!.number }]);
	});

	it("spheres are gathered one by one, seen by others, thrown, and gone with whoever falls", () => {
		const [one, other] = [trial.join(MONK), trial.join(0, { x: 31, y: 31 })];
		for (let sphere = 0; sphere < 7; sphere++) {
			cast(one, "mo_callspirits", one.player.id);
			trial.pass(3000);
		}
		const seen = () => other.heard("spiritBalls").map(({ amount }) => amount);
		// Five is the most that can be held, yet each later cast is still told to others, with the
		// same amount. Throwing three then leaves 5 - 3 = 2.
		expect(seen()).toEqual([1, 2, 3, 4, 5, 5, 5]);
		const foe = trial.creature("Bone Squire", { x: 33, y: 30 }, { hp: 9999 });
		trial.chance = HITS;
		cast(one, "mo_fingeroffensive", foe.id, 3);
		trial.pass(3000);
		expect([one.heard("ZC_NOTIFY_SKILL").at(-1), seen().at(-1)]).toMatchObject([{ count: 3 }, 2]);
		hurtPlayer(trial.world, one.player, 99_999);
		expect(seen().at(-1)).toBe(0);
	});

	it("an assassin holds a dagger in either hand, until taking up another job", () => {
		const [ASSASSIN, LEFT] = [12, 32];
		const daggers = ["Dirk", "Knife"].map((name) => ({ id: goodsNamed(name).id, amount: 1, worn: 0 }));
		const { player, asks, heard } = trial.join(ASSASSIN, undefined, { bag: daggers });
		const gear = heard("inventorylistequipType").at(-1)!.items as { location: number }[];
		// Hands are bits: 2 for the right and 32 for the left, so 34 means that a dagger fits
		// either.
		expect(gear.map(({ location }) => location)).toEqual([34, 34]);
		asks("EquipItem", { index: 2, location: 34 });
		const withOne = player.fighter.gearAtk;
		asks("EquipItem", { index: 3, location: 34 });
		expect(player.character.bag.map((item) => item!.worn)).toEqual([2, LEFT]);
		// The second dagger, asked for with 34 as well, went to the free left hand, where it adds
		// half of its attack, rounded.
		expect(player.fighter.gearAtk - withOne).toBe(Math.round(goodsNamed("Knife").atk! / 2));
		// The new job can't hold two: the left dagger goes back to the bag, and the right one
		// stays in hand.
		takeUpJob(trial.world, player, 6);
		expect(player.character.bag.map((item) => item!.worn)).toEqual([2, 0]);
	});

	it("a sage stops a spell halfway, and can't stop none", () => {
		const one = trial.join(SAGE);
		const foe = trial.creature("Bone Squire", { x: 33, y: 30 });
		// With no cast under way the skill is refused. The second time a firebolt is being cast,
		// and nine seconds are more than it needs, so an unhurt creature proves the stop.
		cast(one, "sa_castcancel", one.player.id);
		expect(one.heard("skillFail")).toHaveLength(1);
		cast(one, "mg_firebolt", foe.id);
		cast(one, "sa_castcancel", one.player.id);
		trial.pass(9000);
		expect([one.heard("castCancel").length, foe.hp]).toEqual([1, foe.breed.hp]);
	});
});

it("whoever has fallen is no longer in a fight: risen on the same field, they may leave the world", () => {
	const one = trial.join(0, { x: 10, y: 10 });
	const foe = trial.creature("Poring", { x: 11, y: 10 }, { foe: one.player });
	one.asks("Restart", { type: 1 });
	expect(one.heard("quitAnswer")).toHaveLength(1);
	hurtPlayer(trial.world, one.player, 99_999);
	// A home on the same field brings the player back right beside the creature, so distance can't
	// be what ends the fight.
	one.player.character.home = { map: "prt_fild08", x: 12, y: 10 };
	one.asks("Restart", { type: 0 });
	one.asks("LoadEndAck");
	expect(foe.foe).toBeUndefined();
	one.asks("Restart", { type: 1 });
	expect(one.heard("restartAnswer")).toHaveLength(1);
});

describe("what befalls someone", () => {
	it("is seen by all, and ends in time", () => {
		const one = trial.join(1);
		const other = trial.join(0, { x: 33, y: 30 });
		cast(one, "sm_endure", one.player.id, 1);
		const { id } = one.player;
		expect(other.heard("statusStart")).toMatchObject([{ status: 1, id, duration: 10_000 }]);
		trial.pass(10_100);
		expect(other.heard("statusChange")).toEqual([{ status: 1, id, active: 0 }]);
	});

	// After a minute, 180 of the blessing's 240 seconds are left, so both numbers are told. The
	// state that comes with the heavy bag has no end and is told as FOR_GOOD.
	it("is told again after a warp, and to those who come into sight", () => {
		const one = trial.join(4);
		cast(one, "al_blessing", one.player.id, 10);
		one.player.character.bag.push({ id: 909, amount: 9000, worn: 0 });
		trial.pass(60_000);
		trial.world.send(one.player, { map: "prt_fild08", x: 20, y: 20 });
		// Forgets what was heard before, so that the check sees just what is told on arrival.
		one.told.length = 0;
		one.asks("LoadEndAck");
		const { id } = one.player;
		const left = [
			{ id, status: 10, total: 240_000, duration: 180_000 },
			{ id, status: 36, duration: FOR_GOOD },
		];
		expect(one.heard("statusStartTotal")).toMatchObject(left);
		expect(trial.join(0, { x: 22, y: 20 }).heard("statusSeenTotal")).toMatchObject(left);
	});

	it("frost holds a creature still until it is struck", () => {
		const mage = trial.join(2);
		const foe = trial.creature("Grey Wolf", { x: 31, y: 30 }, { hp: 9000, foe: mage.player });
		trial.chance = HITS;
		cast(mage, "mg_frostdiver", foe.id);
		trial.pass(1000);
		// The creature is due to strike again, so its silence over the next three seconds comes
		// from the frost and not from waiting its turn.
		foe.next = 0;
		expect(mage.heard("unitState").at(-1)).toMatchObject({ id: foe.id, bodyState: 2 });
		const before = mage.heard("ZC_NOTIFY_ACT").length;
		trial.pass(3000);
		expect(mage.heard("ZC_NOTIFY_ACT")).toHaveLength(before);
		cast(mage, "mg_coldbolt", foe.id, 1);
		trial.pass(1000);
		expect(mage.heard("unitState").at(-1)).toMatchObject({ id: foe.id, bodyState: 0 });
	});

	it("who hides is left alone and can't walk, until a blow or a light finds them", () => {
		const thief = trial.join(6);
		// Newcomers are left alone at first; without this wait the wolf would not pick the thief.
		trial.pass(5000);
		const foe = trial.creature("Grey Wolf", { x: 31, y: 30 }, { next: 0 });
		trial.pass(100);
		expect(foe.foe).toBe(thief.player);
		cast(thief, "tf_hiding", thief.player.id);
		trial.pass(2000);
		expect(foe.foe).toBeUndefined();
		expect(thief.heard("unitState").at(-1)).toMatchObject({ effectState: 2 });
		thief.asks("WalkToXY", { to: { x: 33, y: 33 } });
		expect(thief.player.walk).toBeUndefined();
		const acolyte = trial.join(4, { x: 31, y: 31 });
		cast(acolyte, "al_ruwach", acolyte.player.id);
		trial.pass(100);
		expect(thief.heard("unitState").at(-1)).toMatchObject({ effectState: 0 });
	});

	it("ends with the weapon that it was roused with", () => {
		const knight = trial.join(7, undefined, bagFor("kn_twohandquicken"));
		cast(knight, "kn_twohandquicken", knight.player.id);
		// Index 2 is the first place in the bag, where bagFor puts the weapon.
		knight.asks("UnequipItem", { index: 2 });
		expect(knight.heard("statusChange")).toMatchObject([{ status: 2, active: 0 }]);
	});

	it("ends with a fall, and everybody sees it", () => {
		const one = trial.join(1, undefined, { hp: 1 });
		const other = trial.join(0, { x: 33, y: 30 });
		befall(trial.world, one.player, "poison");
		hurtPlayer(trial.world, one.player, 1e6);
		expect(other.heard("unitState").slice(-2)).toMatchObject([{ healthState: 1 }, { healthState: 0 }]);
	});

	it("the dead rise where they lie", () => {
		const priest = trial.join(8, undefined, bagFor("all_resurrection"));
		const friend = trial.join(0, { x: 31, y: 30 });
		// The friend is still alive, which makes a wrong target, reason 11; the same cast is
		// accepted once HP is 0.
		cast(priest, "all_resurrection", friend.player.id);
		expect(priest.heard("skillFail")).toMatchObject([{ reason: 11 }]);
		friend.player.character.hp = 0;
		cast(priest, "all_resurrection", friend.player.id, 3);
		trial.pass(2000);
		expect(friend.heard("revive")).toEqual([{ id: friend.player.id }]);
		expect(friend.player.character.hp).toBeGreaterThanOrEqual(friend.player.maxHp / 2);
	});
});

it("whoever has just come can look about before a fierce creature goes for them", () => {
	const { player } = trial.join(1);
	const wolf = trial.creature("Grey Wolf", { x: 32, y: 30 }, { next: 0 });
	trial.pass(100);
	expect(wolf.foe).toBeUndefined();
	trial.pass(5000);
	// Due at once again, so that the short wait below is enough for the wolf to choose.
	wolf.next = 0;
	trial.pass(100);
	expect(wolf.foe).toBe(player);
});

it("a pack stands around its prey, not on one spot", () => {
	const one = trial.join(1);
	trial.pass(5000);
	const pack = [0, 1, 2, 3, 4].map((at) => trial.creature("Grey Wolf", { x: 35, y: 28 + at }, { next: 0 }));
	trial.pass(4000);
	// As many different cells as wolves means that no two share one. The larger of the two
	// distances must then be exactly 1: next to the prey, but not on its cell.
	expect(new Set(pack.map(({ x, y }) => `${x} ${y}`)).size).toBe(pack.length);
	for (const { x, y } of pack) expect(Math.max(Math.abs(x - one.player.x), Math.abs(y - one.player.y))).toBe(1);
});
