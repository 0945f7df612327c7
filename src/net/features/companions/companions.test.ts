/*
 * Plays server packets and player orders through a whole trial session and checks the companions'
 * state, the events that come out and the packets that would be sent. Each test starts from
 * owner(), a ready session with two pieces of gear, or from withBoth(), which adds a named and
 * visible pet and homunculus. Packets are built and read back by field name, so the tests hardly
 * touch bytes. The order in which packets are heard matters throughout, because a companion's
 * details, its number and its coming into sight arrive separately.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { readClientPacket, serverPacket, type Values } from "../../../../practice/packets";
import type { NewCommand } from "../../commands";
import { sessionOnTrial } from "../../session.fixture";

const AYU = 150000;
const PET = 900_001;
const SHEEP = 900_002;
/**
 * Flags as the server combines them: 6 is the bit for alive, 4, together with the bit for resting,
 * 2.
 */
const [ALIVE, RESTING] = [4, 6];

// The cooldown test moves the clock by hand, so time must stand still in between.
beforeEach(() => {
	vi.useFakeTimers();
});
afterEach(() => {
	vi.useRealTimers();
});

function owner() {
	const trial = sessionOnTrial();
	trial.say({ type: "ready" });
	const { session, hear, say } = trial;
	// The petEquip tests need both: the piece at 5 is accepted for a pet, the one at 6 is refused.
	const gear = [
		{ index: 5, ITID: 10013, type: 8, Flag: 1 },
		{ index: 6, ITID: 1101, type: 5, Flag: 1 },
	];
	hear(serverPacket("inventorylistequipType", { items: gear }));
	return {
		...trial,
		// A function, so that each check reads the state as the latest packet left it.
		now: () => session.companions,
		/** The packet's name and fields. */
		ask: (command: NewCommand) => {
			const { name, values } = readClientPacket(Uint8Array.from(say(command) ?? []));
			return [name, values];
		},
		// Object type 7 stands for a pet and 8 for a homunculus.
		seen: (AID: number, objecttype: number, job = 1063) =>
			hear(serverPacket("idle_unitType", { AID, objecttype, job })),
		pet: (type: number, GID = PET, data = 0) => hear(serverPacket("ZC_CHANGESTATE_PET", { type, GID, data })),
		sheep: (state: number, gid = SHEEP, data = 0) => hear(serverPacket("ZC_CHANGESTATE_MER", { state, gid, data })),
		// Alive and loved unless a test says otherwise; with flags and intimacy both 0 the
		// homunculus is dropped altogether.
		sheepIs: (values: Values) =>
			hear(serverPacket("ZC_PROPERTY_HOMUN", { flags: ALIVE, hp: 90, intimacy: 250, name: "Benang", ...values })),
	};
}

/**
 * The pet is introduced first and described afterwards, the homunculus the other way round, so
 * both orders are exercised.
 */
function withBoth() {
	const trial = owner();
	trial.pet(0);
	trial.hear(serverPacket("ZC_PROPERTY_PET", { szName: "Tepat", nLevel: 4, nFullness: 70, ITID: 10013, job: 1063 }));
	trial.seen(PET, 7);
	trial.sheepIs({ skillPoints: 1 });
	// The description left the homunculus without a number; this gives it one and keeps the name
	// and skill points already told.
	trial.sheep(0);
	trial.seen(SHEEP, 8, 6001);
	const skills = [
		{ id: 8001, inf: 4, level: 2, upgradable: 1, name: "Healing Touch" },
		{ id: 8002, inf: 2, level: 1, name: "Avoid" },
	];
	// Must come after the homunculus is known, since a skill list without one is dropped.
	trial.hear(serverPacket("ZC_HOSKILLINFO_LIST", { skills }));
	return trial;
}

it("knows the own pet again after every journey, at one's feet", () => {
	const { now, hear, seen, pet } = withBoth();
	expect(now().pet).toMatchObject({ id: PET, present: true, visible: true, name: "Tepat", hunger: 70, class: 1063 });
	// The warp itself is passed on first, and the companions' new state follows it.
	const [warp, state] = hear(serverPacket("warp", { map: "geffen.gat" }));
	expect([warp, state]).toMatchObject([
		{ type: "warp" },
		{ reason: "warp", companions: { pet: { id: 0, present: false } } },
	]);
	// Comes into sight before the server says whose it is; the class 1002 is remembered and given
	// to the pet on the next line.
	seen(PET + 50, 7, 1002);
	expect(pet(0, PET + 50)).toMatchObject([{ type: "companionsState", ownerCharId: AYU, reason: "petInit" }]);
	expect(now().pet).toMatchObject({ id: PET + 50, visible: true, class: 1002, name: "Tepat", accessoryItem: 10013 });
	// The pet already has a number, so another one means another pet, and nothing of the old may
	// remain. It has not been seen, hence no class.
	pet(0, PET + 51);
	expect(now().pet).toEqual({ id: PET + 51, present: true });
});

it("tells what pets do and wear, one's own and those of others", () => {
	const { now, pet, hear } = withBoth();
	expect(pet(3, 77, 5)).toMatchObject([{ type: "petAppearance", id: 77, change: 3, value: 5 }]);
	// The own pet's change is told twice, as state and as appearance; pet 77 of somebody else only
	// as appearance.
	expect(pet(4, PET, 2).map(({ type }) => type)).toEqual(["companionsState", "petAppearance"]);
	pet(1, PET, 900);
	pet(2, PET, 35);
	// Wearing nothing also clears the item, which petInfo had set to 10013.
	pet(3, PET, 0);
	expect(now().pet).toMatchObject({ intimacy: 900, hunger: 35, accessoryView: 0, accessoryItem: 0 });
	expect(hear(serverPacket("ZC_PET_ACT", { GID: 77, data: 3 }))).toMatchObject([
		{ type: "petEmotion", id: 77, value: 3 },
	]);
	const fed = hear(serverPacket("ZC_FEED_MER", { result: 1, itemId: 537 }));
	expect(fed).toMatchObject([{ type: "companionFeedResult", kind: "homunculus", success: true, itemId: 537 }]);
});

it("tells a homunculus that fell behind from one that fell", () => {
	const { now, hear, ask, say, seen, sheepIs } = withBoth();
	const follow = { type: "homFollow", id: SHEEP } as const;
	// Reason 0 is merely going out of sight: the homunculus can still be called, the pet cannot.
	hear(serverPacket("vanish", { id: SHEEP, reason: 0 }));
	hear(serverPacket("vanish", { id: PET, reason: 0 }));
	expect(now()).toMatchObject({ pet: { present: false }, homunculus: { present: true, visible: false } });
	expect(ask(follow)).toEqual(["HomMoveToMaster", { id: SHEEP }]);
	expect(() => say({ type: "petFeed", id: PET })).toThrow("Companion itu tidak lagi aktif.");
	seen(SHEEP, 8);
	// Resting takes away its presence, so the order fails for that first. Only once it is seen
	// again does the refusal name the resting itself.
	sheepIs({ flags: RESTING });
	expect(() => say(follow)).toThrow("Companion itu tidak lagi aktif.");
	seen(SHEEP, 8);
	expect(() => say(follow)).toThrow("Homunculus sedang mati atau berehat.");
	sheepIs({});
	hear(serverPacket("ZC_HO_PAR_CHANGE", { type: 5, value: 12 }));
	// Reason 1 is a fall, which sets the 12 points left to 0 but keeps the name.
	hear(serverPacket("vanish", { id: SHEEP, reason: 1 }));
	expect(now().homunculus).toMatchObject({ present: false, alive: false, hp: 0, name: "Benang" });
	sheepIs({ flags: 0, intimacy: 0 });
	expect(now().homunculus).toBeNull();
	expect(hear(serverPacket("ZC_HOSKILLINFO_LIST", { skills: [{ id: 8001 }] }))).toEqual([]);
});

// Only the listed fields are compared. 1023 is the highest coordinate let through; 1024 stands
// among the refusals below.
it.each<[NewCommand, string, object]>([
	[{ type: "petInfo" }, "PetMenu", { command: 0 }],
	[{ type: "petPerform", id: PET }, "PetMenu", { command: 2 }],
	[{ type: "petReturn", id: PET, ownerCharId: AYU }, "PetMenu", { command: 3 }],
	[{ type: "petRename", id: PET, name: "Tepat" }, "ChangePetName", { name: "Tepat" }],
	[{ type: "homDelete", id: SHEEP }, "HomMenu", { type: 0, command: 2 }],
	[{ type: "homMove", id: SHEEP, x: 1023, y: 5 }, "HomMoveTo", { id: SHEEP, to: { x: 1023, y: 5, dir: 0 } }],
	[{ type: "homAttack", id: SHEEP, target: 9, continuous: true }, "HomAttack", { id: SHEEP, target: 9, continuous: 1 }],
	[{ type: "homLearn", id: SHEEP, skill: 8001 }, "SkillUp", { skill: 8001 }],
	[{ type: "homSkill", id: SHEEP, skill: 8001, level: 2, target: 9 }, "UseSkillToId", { level: 2, target: 9 }],
	[
		{ type: "homSkillGround", id: SHEEP, skill: 8002, level: 1, x: 3, y: 4 },
		"UseSkillToPos",
		{ skill: 8002, x: 3, y: 4 },
	],
])("gives the order %o", (command, name, values) => {
	expect(withBoth().ask(command)).toMatchObject([name, values]);
});

// Most rows miss by one step: 24 letters where 23 fit, level 3 of a skill known to 2, skill 8002
// that is listed but not upgradable, 8003 that is not listed.
it.each<[NewCommand, string]>([
	[{ type: "petFeed", id: SHEEP }, "Companion itu tidak lagi aktif."],
	[{ type: "petRename", id: PET, name: "x".repeat(24) }, "Nama companion maksimum23bait."],
	[{ type: "petEquip", id: PET, index: 6 }, "Aksesori pet itu tiada dalam Beg."],
	[{ type: "homLearn", id: SHEEP, skill: 8002 }, "Skill homunculus tidak boleh dinaikkan."],
	[{ type: "homSkill", id: SHEEP, skill: 8003, level: 1, target: 9 }, "Skill homunculus tidak tersedia."],
	[{ type: "homSkill", id: SHEEP, skill: 8001, level: 3, target: 9 }, "Nilai arahan HV tidak sah."],
	[{ type: "homMove", id: SHEEP, x: 1024, y: 5 }, "Nilai arahan HV tidak sah."],
])("refuses the order %o", (command, refusal) => {
	expect(() => withBoth().say(command)).toThrow(refusal);
});

it("drops what another character wanted, and waits until a skill has cooled down", () => {
	const { say, hear } = withBoth();
	// An order meant for another character is dropped without an error, unlike one for a companion
	// that is gone.
	expect(say({ type: "homFeed", id: SHEEP, ownerCharId: 4 })).toBeNull();
	hear(serverPacket("skillDelay", { skill: 8001, milliseconds: 900 }));
	const heal = { type: "homSkill", id: SHEEP, skill: 8001, level: 1, target: 9 } as const;
	expect(() => say(heal)).toThrow("Tunggu cooldown skill homunculus.");
	// Exactly the 900 milliseconds told: the skill is free at that moment, not one later.
	vi.advanceTimersByTime(900);
	expect(say(heal)).toHaveLength(10);
});

it("dresses a pet, and leaves all other gear to the bag", () => {
	const { ask, hear, session, pet } = withBoth();
	const answer = (index: number, result: number) =>
		hear(serverPacket("ZC_REQ_WEAR_EQUIP_ACK", { index, location: 2, result }));
	expect(ask({ type: "petEquip", id: PET, index: 5 })).toEqual(["EquipItem", { index: 5, location: 0 }]);
	// Piece 6 is not the one the pet waits for, so the answer goes on to the bag.
	expect(answer(6, 0)).toMatchObject([{ type: "inventory" }]);
	expect(answer(5, 1)).toMatchObject([{ type: "companionEquipResult", id: PET, index: 5, success: false }]);
	// The first refusal settled the pet's request, so the same answer now counts as the bag's.
	expect(answer(5, 1)).toMatchObject([{ type: "message" }]);
	ask({ type: "petEquip", id: PET, index: 5 });
	// Seeing the pet wear something is the only sign of success, and it ends the waiting.
	pet(3, PET, 10013);
	expect(session.petDressing).toBeNull();
});

it("answers each question of the server once", () => {
	const { ask, say, hear, now } = owner();
	expect(hear(serverPacket("petEggs", { eggs: [{ index: 5 }, { index: 9 }] }))).toMatchObject([{ reason: "eggs" }]);
	const { menuId } = now().eggs!;
	// A wrong choice leaves the menu open, so the right one can still follow; after that the menu
	// is used up.
	expect(() => say({ type: "petSelectEgg", menuId, index: 6 })).toThrow("Telur pet tidak lagi dalam menu.");
	expect(ask({ type: "petSelectEgg", menuId, index: 9 })).toEqual(["SelectEgg", { index: 9 }]);
	expect(say({ type: "petSelectEgg", menuId, index: 9 })).toBeNull();
	hear(serverPacket("petEggs", { eggs: [{ index: 5 }] }));
	// Choosing no egg is still an answer, sent as 65535.
	expect(ask({ type: "petSelectEgg", menuId: now().eggs!.menuId, index: null })).toEqual([
		"SelectEgg",
		{ index: 65535 },
	]);
	// Places start at 2, so 1 is refused, and so is the same place twice.
	for (const eggs of [[{ index: 1 }], [{ index: 5 }, { index: 5 }]])
		expect(() => hear(serverPacket("petEggs", { eggs }))).toThrow("Indeks telur pet tidak sah.");

	hear(serverPacket("ZC_START_CAPTURE"));
	const { captureId } = now().capture!;
	// A second question replaces the first. Its number is one higher, so the old answer is dropped
	// and captureId + 1 is taken.
	hear(serverPacket("ZC_START_CAPTURE"));
	expect(say({ type: "petCapture", captureId, target: 7 })).toBeNull();
	expect(ask({ type: "petCapture", captureId: captureId + 1, target: 7 })).toEqual(["CatchPet", { target: 7 }]);
	hear(serverPacket("ZC_START_CAPTURE"));
	const open = now().capture!.captureId;
	// Giving up is sent as a throw at target 0.
	expect(ask({ type: "petCancelCapture", captureId: open })).toEqual(["CatchPet", { target: 0 }]);
	expect(hear(serverPacket("ZC_TRYCAPTURE_MONSTER", { result: 1 }))).toMatchObject([{ success: true }]);
});
