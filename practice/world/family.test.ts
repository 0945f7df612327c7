/*
 * Plays out married life with two players, `seri` and `budi`, who are made afresh before each
 * case, married by a family put straight into the shared state, and each given a worn ring. The
 * ring's skills appear only once a beat has run, so time has to pass after a ring or a marriage
 * changes. The first cases cover those skills; the later ones go through `adopts`, which joins a
 * child, puts all three in a party and lets `seri` ask.
 */
import { beforeEach, expect, it } from "vitest";
import { relationsOf, WEDDING_RING } from "./marriages";
import { distance } from "./place";
import { type Trial, TrialWorld } from "./trial-world.fixture";

/**
 * `skillsOf` takes everything from the first to the last of these, so they have to stay in one
 * run.
 */
const [MALE, FEMALE, CALL] = [334, 335, 336];

let trial: TrialWorld;
let seri: Trial;
let budi: Trial;

const ringOn = ({ player }: Trial): void => void player.character.bag.push({ id: WEDDING_RING, amount: 1, worn: 8 });

// Both stand side by side at level 80, above the 70 asked of parents. Family and rings come before
// the pause, so that the beat within it finds them.
beforeEach(() => {
	trial = new TrialWorld();
	seri = trial.join(7, { x: 30, y: 30 }, { baseLv: 80 });
	budi = trial.join(8, { x: 31, y: 30 }, { baseLv: 80 });
	trial.world.shared.families.push({ parents: [seri, budi].map(({ player }) => nameOf(player)) as never });
	for (const one of [seri, budi]) ringOn(one);
	trial.pass(50);
});

const nameOf = ({ id, character }: Trial["player"]) => ({ id, charId: character.id, name: character.name });
/**
 * The target is the caster, since the deeds find the spouse through the marriage and not through
 * the target.
 */
const usesOn = (one: Trial, skill: number): void =>
	one.asks("UseSkillToId", { level: 1, skill, target: one.player.id });
const skillsOf = ({ heard }: Trial): number[] =>
	(heard("skillList").at(-1)!.skills as { id: number }[]).map(({ id }) => id).filter((id) => id >= MALE && id <= CALL);

it("grants a ring's skills while it is worn by somebody who is married", () => {
	expect(skillsOf(seri)).toEqual([MALE, FEMALE, CALL]);
	seri.player.character.bag.at(-1)!.worn = 0;
	trial.pass(50);
	expect(skillsOf(seri)).toEqual([]);
	// A worn ring alone isn't enough: this one has no family.
	const single = trial.join(7);
	ringOn(single);
	trial.pass(50);
	expect(skillsOf(single)).toEqual([]);
});

it("shares health and spirit with a spouse who is near", () => {
	const { character, maxHp, maxSp } = budi.player;
	Object.assign(character, { hp: 1, sp: 1 });
	for (const skill of [MALE, FEMALE]) {
		usesOn(seri, skill);
		trial.pass(4000);
	}
	// From 1, a tenth rounded up always passes a tenth rounded down: with 205 at most, 1 + 21 = 22
	// against 20.
	expect([character.hp, character.sp].map((value, at) => value > Math.floor([maxHp, maxSp][at]! / 10))).toEqual([
		true,
		true,
	]);
	expect(seri.player.character.hp).toBeLessThan(seri.player.maxHp);
	// Twenty cells from `seri`, where nine are allowed.
	budi.player.x = 50;
	usesOn(seri, MALE);
	expect(seri.heard("skillFail")).toMatchObject([{ skill: MALE }]);
});

it("calls a spouse from any map, after a while, and once however often one calls", () => {
	trial.world.send(budi.player, { map: "dovezave", x: 5, y: 5 });
	trial.world.arrive(budi.player);
	usesOn(seri, CALL);
	trial.pass(10_000);
	// The second call falls within the first one's wait and is refused. At 19,000 nobody has come
	// yet; at 20,100 `budi` is there.
	usesOn(seri, CALL);
	trial.pass(9000);
	expect(budi.player.place.map).toBe("dovezave");
	trial.pass(1100);
	expect([budi.player.place, distance(budi.player, seri.player)]).toEqual([seri.player.place, 1]);
	trial.world.arrive(budi.player);
	// Long enough for the second call to have brought him as well, had it counted. The two warps
	// are the journey away and the one back.
	trial.pass(20_000);
	expect(budi.heard("warp")).toHaveLength(2);
});

/**
 * By default the child is fit for adoption: job 5, one step from `seri`, and in the couple's
 * party. The party lists character ids, while the request names the id of the player.
 */
function adopts(job = 5, more = {}) {
	const child = trial.join(job, { x: 30, y: 31 }, more);
	const members = [seri, budi, child].map(({ player }) => player.character.id);
	trial.pass(50);
	Object.assign(trial.world.shared, { parties: [{ members }] });
	seri.asks("Adopt_request", { target: child.player.id });
	const reply = (accept: number): void =>
		child.asks("Adopt_reply", { parent1: seri.player.id, parent2: budi.player.id, accept });
	return { child, reply };
}

it("makes a child of whoever agrees, whom everybody sees grow small", () => {
	const { child, reply } = adopts();
	expect(child.heard("adoptionInvite")).toMatchObject([{ parent1: seri.player.id, parent2: budi.player.id }]);
	reply(1);
	for (const one of [seri, budi, child])
		expect(one.heard("look").at(-1)).toMatchObject({ id: child.player.id, look: 0, value: 4028 });
	const { world } = trial;
	expect(relationsOf(world, seri.player.character)).toMatchObject({
		partner: { charId: budi.player.character.id },
		child: { charId: child.player.character.id },
	});
	expect(relationsOf(world, child.player.character)).toMatchObject({ father: nameOf(seri.player) });
	// Another child, just as fit, is refused with 0 because the family has one already.
	adopts();
	expect(seri.heard("adoptionRefused")).toEqual([{ code: 0 }]);
});

// The changes are functions because the table is built before `beforeEach` has made anybody. Each
// spoils one condition and leaves the others met; 69 is just below the level needed.
it.each<[code: number, why: string, job: number, change: () => void]>([
	[1, "a parent is too young", 5, () => (budi.player.character.baseLv = 69)],
	[3, "a ring lies in the bag", 5, () => (budi.player.character.bag.at(-1)!.worn = 0)],
	[3, "they are grown up", 7, () => {}],
	[3, "a parent is elsewhere", 5, () => (budi.player.x = 55)],
])("refuses with %i when %s", (code, _, job, change) => {
	change();
	const { child } = adopts(job);
	expect([seri.heard("adoptionRefused"), child.heard("adoptionInvite")]).toEqual([[{ code }], []]);
});

// Only `seri` asked, so she hears both: the spoken no, and the one that leaving stands for.
it("tells the parents of a no, and of a child who has gone", () => {
	adopts().reply(0);
	const { child } = adopts();
	trial.world.leave(child.player);
	expect(seri.heard("adoptionRefused")).toEqual([{ code: 3 }, { code: 3 }]);
});
