/*
 * Drives a map session with packets as the server would send them and checks both the events that
 * come out and the bytes that go in return. sessionOnTrial supplies the session with hear, which
 * gives the events of one packet, and say, which gives the bytes of one command or null when
 * nothing is sent. Commands need a "ready" first, so many tests begin with it. State such as
 * cooldowns, offers and waiting questions lives in the session between packets, which makes the
 * order of steps within a test matter.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { rowBytes, serverPacket } from "../../practice/packets";
import { type ProtocolFeature, protocolOf, reading } from "./protocol";
import { sessionOnTrial } from "./session.fixture";

/**
 * The account that the trial session plays. Packets naming this id concern the player, others
 * somebody else.
 */
const OWN = 2000001;

beforeEach(() => {
	// The fake clock lets cooldowns and waiting times pass by advanceTimersByTime.
	vi.useFakeTimers({ now: 1_000_000 });
});
afterEach(() => {
	vi.useRealTimers();
});

/**
 * A crafted item hides its maker in the card slots: 255 marks it, and the character id is split
 * into its low and high 16 bits. For 150077 that is 19005 and 2, as 2 × 65536 + 19005 = 150077.
 */
const crafted = (index: number, maker: number) => ({ index, ITID: 1201, slot: [255, 0, maker & 65535, maker >> 16] });

it("takes only whole packets that the tables know", () => {
	const { session, events } = sessionOnTrial();
	// In order: nothing, half a number, packets cut short, a number that the tables lack, an
	// unfinished length field, a length of 7 on six bytes, and zeros. The unknown number carries a
	// fitting length and is refused nevertheless.
	const wrong = [
		[],
		[0x80],
		[0x80, 0, 1],
		[0xff, 0xff, 4, 0],
		[0x8d, 0, 4],
		[0x8d, 0, 7, 0, 1, 1],
		[...new Uint8Array(8)],
	];
	for (const bytes of wrong)
		expect(() => session.decode(Uint8Array.from(bytes))).toThrow("Panjang paket server tidak sah.");
	expect(events).toEqual([]);
});

it("numbers its events, names their skills and remembers cooldowns", () => {
	const { session, hear, say } = sessionOnTrial();
	// One packet can give several events, and each gets its own seq. The vanish is preceded by a
	// buyingStore event here.
	expect(hear(serverPacket("vanish", { id: 9, reason: 1 }))).toMatchObject([
		{ type: "buyingStore", seq: 1 },
		{ type: "vanish", id: 9, reason: 1, seq: 2, generation: 3 },
	]);
	// The session adds the skill's key and name. until is the session's clock, which stands at 0
	// here, plus the 1500 milliseconds; it is not the date set above.
	expect(hear(serverPacket("skillDelay", { skill: 28, milliseconds: 1500 }))).toEqual([
		{
			type: "skillDelay",
			skill: 28,
			milliseconds: 1500,
			until: 1500,
			skillKey: "al_heal",
			skillName: "Heal",
			seq: 3,
			generation: 3,
		},
	]);
	say({ type: "ready" });
	const heal = { type: "skill", skill: 28, level: 1, target: OWN } as const;
	expect(() => say(heal)).toThrow("Tunggu cooldown skill ini selesai.");
	// The cooldown is over at exactly 1500, not a moment later.
	vi.advanceTimersByTime(1500);
	expect(say(heal)).toHaveLength(10);
	const kept = { type: "skillFail", skill: 28, reason: 1 } as const;
	// emit must number a copy: the caller's object is compared afterwards and has gained neither
	// seq nor generation.
	session.emit(kept);
	expect(kept).toEqual({ type: "skillFail", skill: 28, reason: 1 });
});

it("asks its features in order, and lets each see the events of the others", () => {
	const asked: string[] = [];
	const feature = (name: string, answer?: false): ProtocolFeature => ({
		reads: {
			328: () => {
				asked.push(name);
				// false means that the feature declines the packet and the next one is asked. As
				// ?? replaces just null and undefined, false gets through here.
				return answer ?? { type: "revive", id: 4 };
			},
		},
		writes: {
			memo: () => {
				asked.push(`${name} writes`);
				// For commands, undefined passes the question on, while null settles it with
				// nothing to send.
				return answer === false ? undefined : null;
			},
		},
		// Each watcher wraps the next one and must call it, or the features behind would not see
		// the event.
		watches: (next) => (session, event) => {
			asked.push(`${name} sees ${event.type}`);
			next(session, event);
			// The first feature emits a second event from inside its watcher. It does so after
			// next, so everybody has seen the revive before the new event starts its own round.
			if (event.type === "revive" && answer === false) session.emit({ type: "mvpOverweight" });
		},
	});
	const { session, hear, say } = sessionOnTrial(
		{},
		protocolOf([feature("mail", false), feature("party"), feature("never")]),
	);
	expect(hear(serverPacket("revive", { id: 4 })).map(({ type }) => type)).toEqual(["revive", "mvpOverweight"]);
	say({ type: "ready" });
	expect(say({ type: "memo" })).toBeNull();
	const levels = ["mail", "party", "never"];
	// "never" reads and writes nothing, because "party" has answered before it, yet it sees both
	// events. Declining a packet doesn't stop a feature from watching either.
	expect(asked).toEqual([
		"mail",
		"party",
		...levels.map((name) => `${name} sees revive`),
		...levels.map((name) => `${name} sees mvpOverweight`),
		"mail writes",
		"party writes",
	]);
	expect(session.sequence).toBe(2);
});

it("goes on where the server's definitions lack a structure", () => {
	// SKILLDATA is known but the other structure is not, and one gap is enough to leave the whole
	// reader out: its event does not appear. A feature may also name a packet that the tables lack
	// without breaking the session.
	const reader = reading(["SKILLDATA", "PACKET_NOBODY_DEFINED"], () => () => ({ type: "mvpOverweight" }));
	const { hear } = sessionOnTrial({}, protocolOf([{ reads: { 328: reader, nobodyDefined: () => undefined } }]));
	expect(hear(serverPacket("revive", { id: 4 }))).toEqual([]);
});

it("asks the server for makers' names, one at a time and nobody twice", () => {
	const { session, hear, say, written } = sessionOnTrial();
	const items = [crafted(2, 150000), crafted(3, 150077), crafted(4, 150077), crafted(5, 150088)];
	const bag = hear(serverPacket("inventorylistequipType", { items }))[0];
	// 150000 is the player's own character, so its name is filled in without a question.
	expect(bag).toMatchObject({ items: [{ creatorName: "Ayu" }, { index: 3 }, {}, {}] });
	// Names are wanted already, but nothing may be written before the session is ready.
	expect(written).toEqual([]);
	say({ type: "ready" });
	hear(serverPacket("mvpOverweight"));
	hear(serverPacket("mvpOverweight"));
	// Two packets came in, yet one question went out: the second waits for the first answer. The
	// last four bytes are 150077, low byte first.
	expect(written).toEqual([[0x67, 9, 0x3d, 0x4a, 2, 0]]);
	const answered = hear(serverPacket("characterName", { gid: 150077, name: "Budi" }));
	expect(answered.map(({ type }) => type)).toEqual(["inventory", "creatorName"]);
	// One answer names both items of that maker, so 150077 is not asked about again. It also frees
	// the way for the question about 150088.
	expect(answered[0]).toMatchObject({ items: [{}, { creatorName: "Budi" }, { creatorName: "Budi" }, {}] });
	expect(written).toHaveLength(2);
	// The longer list adds 150099 to the queue while the question about 150088 is still open.
	hear(serverPacket("inventorylistequipType", { items: [...items, crafted(6, 150099)] }));
	vi.advanceTimersByTime(4999);
	hear(serverPacket("mvpOverweight"));
	expect(written).toHaveLength(2);
	vi.advanceTimersByTime(1);
	// After five seconds the open question no longer blocks the queue, and the next packet,
	// whatever it is, brings out the one for 150099: 0x53 0x4a is 19027, its low half.
	hear(serverPacket("tickAnswer"));
	expect(written[2]?.slice(2, 4)).toEqual([0x53, 0x4a]);
	expect(session.creatorQueue).toEqual([]);
});

it("leaves everything of a map behind with it", () => {
	const { session, hear, say } = sessionOnTrial();
	say({ type: "ready" });
	// Storage, a menu and an item's skill are all left open, so that the warp has something to
	// clear.
	hear(serverPacket("storageCount", { count: 1, maximum: 300 }));
	hear(serverPacket("arrowMenu", { items: [{ itemId: 909 }] }));
	hear(serverPacket("ZC_AUTORUN_SKILL", { skill_id: 28, skill_lv: 1, skill_type: 16 }));
	const heard = hear(serverPacket("warp", { map: "meadow01.GAT", x: 40, y: 50 }));
	// The generation rises before anything is emitted, so even the closing of the old offer
	// carries 4. The map's name loses its ending in whatever case.
	expect(heard).toMatchObject([
		{ type: "itemSkillClosed", reason: "native", offerId: 1, generation: 4 },
		{ type: "warp", map: "meadow01", x: 40, y: 50, generation: 4 },
		{ type: "companionsState", reason: "warp" },
	]);
	expect(session).toMatchObject({ ready: false, menu: null, storageActive: false, generation: 4 });
	// A new map needs a new "ready". One that still carries generation 3 belongs to the map left
	// behind and is dropped, and a second one on the same map sends nothing.
	expect(say({ type: "move", x: 1, y: 1 })).toBeNull();
	expect(say({ type: "ready", generation: 3 })).toBeNull();
	expect(say({ type: "ready" })).toEqual([0x7d, 0]);
	expect(say({ type: "ready" })).toBeNull();
	expect(() => hear(serverPacket("warpToServer"))).toThrow("Warp antara map-server belum dikonfigurasi.");
	expect(() => hear(serverPacket("disconnected", { code: 2 }))).toThrow("Sambungan map ditolak map-server (2).");
});

it("tells who is in sight, how they look and what the own class can learn", () => {
	// A character without a class counts as class 0.
	expect(sessionOnTrial({ class: undefined }).session.ownClass).toBe(0);
	const { session, hear, asked } = sessionOnTrial({ class: 21, skills: [{ id: "kn_pierce" }] });
	const walking = { AID: 5, objecttype: 5, job: 1002, name: "Jelly", HP: -1, MoveData: { x: 9, y: 8, toX: 7, toY: 6 } };
	const [walker] = hear(serverPacket("unit_walkingType", walking));
	expect(walker).toMatchObject({ type: "entity", id: 5, kind: 5, class: 1002, name: "Jelly", hp: -1, toX: 7, toY: 6 });
	// A walking unit has a goal and no direction, a standing one the reverse. The missing field is
	// absent rather than zero, so a reader can't take it for a real value.
	expect(walker).not.toHaveProperty("dir");
	const [standing] = hear(serverPacket("idle_unitType", { PosDir: { x: 9, y: 8, dir: 3 }, state: 1, accessory2: 77 }));
	expect(standing).toMatchObject({ x: 9, y: 8, dir: 3, state: 1, headTop: 77 });
	expect(standing).not.toHaveProperty("toX");
	// The shield is passed on for look 2 but not for look 3, even though both packets carry one.
	expect(hear(serverPacket("look", { id: 5, look: 2, value: 3, shield: 4 }))[0]).toMatchObject({ shield: 4 });
	expect(hear(serverPacket("look", { id: 5, look: 3, value: 3, shield: 4 }))[0]).not.toHaveProperty("shield");
	// A look left at 0 changes the class. The skills that came with class 21 also serve 14, so
	// they go along with the event.
	expect(hear(serverPacket("look", { id: OWN, value: 14 }))[0]).toMatchObject({ catalog: [{ id: "kn_pierce" }] });
	// For 13 no skills are at hand, so the event goes without them and control is asked for the
	// catalogue, with 7 as the second value.
	expect(hear(serverPacket("look", { id: OWN, value: 13 }))[0]).not.toHaveProperty("catalog");
	// Unit 6 is somebody else, so the own class stays 13.
	hear(serverPacket("look", { id: 6, value: 9 }));
	expect(session.ownClass).toBe(13);
	hear(serverPacket("restartAnswer", { type: 1 }));
	hear(serverPacket("restartAnswer", { type: 2 }));
	hear(serverPacket("quitAnswer"));
	// Restart type 1 gives true; type 2 and the answer to quitting both give false. The single
	// catalogue question shows that 14 needed none.
	expect(asked).toEqual([
		["catalog", 13, 7],
		["restart", true],
		["restart", false],
		["restart", false],
	]);
	// The packet brings no map, so the position takes it from the session.
	expect(hear(serverPacket("ZC_ACCEPT_ENTER", { posDir: { x: 3, y: 4, dir: 5 }, sex: 1 }))[0]).toMatchObject({
		type: "position",
		map: "dovezave",
		id: OWN,
		dir: 5,
	});
	expect(asked.at(-1)).toEqual(["accept", { x: 3, y: 4, dir: 5 }, 1]);
});

it("reads every form in which the server tells a status", () => {
	const { hear } = sessionOnTrial();
	const values = { value1: -1, value2: 2, value3: 3 };
	// Four packets with different fields have to end in this same event. The values are signed, so
	// -1 must not turn into a large number.
	const full = { type: "statusEffect", id: 8, status: 12, active: true, duration: 700, values: [-1, 2, 3] };
	const times = { id: 8, status: 12, duration: 700, ...values };
	expect(hear(serverPacket("statusStart", { ...times, active: 1 }))[0]).toMatchObject(full);
	expect(hear(serverPacket("statusStartTotal", { ...times, active: 1, total: 9 }))[0]).toMatchObject(full);
	// This form has no active field: being told of it means that the status is on.
	expect(hear(serverPacket("statusSeen", times))[0]).toMatchObject(full);
	expect(hear(serverPacket("statusSeenTotal", { ...times, total: 9 }))[0]).toMatchObject(full);
	// With active left at zero the status ends.
	expect(hear(serverPacket("statusChange", { id: 8, status: 12 }))[0]).toMatchObject({ active: false });
	expect(hear(serverPacket("unitEffectState", { id: 8, effectState: 32, level: 9, virtue: 4 }))[0]).toMatchObject({
		effectState: 32,
		virtue: 4,
	});
	expect(hear(serverPacket("statBonus", { stat: 13, value: 20, bonus: -5 }))[0]).toMatchObject({ bonus: -5 });
	// A raise with result 0 gives no event at all.
	expect(hear(serverPacket("statRaised", { stat: 13, result: 0, value: 3 }))).toEqual([]);
});

it("keeps the skill list, whole or a skill at a time", () => {
	const { session, hear } = sessionOnTrial();
	const rows = [
		{ id: 28, inf: 16, level: 3, sp: 13, range2: 9, upFlag: 1 },
		{ id: 5, inf: 1, level: 1 },
	];
	// The list in the event is ordered by id, 5 before 28, whatever the order in the packet.
	expect(hear(serverPacket("skillList", { skills: rows }))[0]).toMatchObject({ skills: [{ id: 5 }, rows[0]!] });
	// A single update changes what the packet holds and keeps the rest: inf stays 16, while
	// upFlag, left out of the packet, falls to 0.
	expect(hear(serverPacket("skillLevel", { id: 28, level: 4, sp: 16 }))[0]).toMatchObject({
		skills: [{}, { id: 28, inf: 16, level: 4, sp: 16, upFlag: 0 }],
	});
	hear(serverPacket("skillRemoved", { id: 5 }));
	hear(serverPacket("skillAdded", { id: 8, level: 2 }));
	expect([...session.skills.keys()]).toEqual([28, 8]);
	// As the length field is corrected, the packet passes the general check and fails at its
	// incomplete last row. The skills known so far survive the error.
	const broken = serverPacket("skillList", { skills: rows }).slice(0, -1);
	broken[2] = broken.length;
	expect(() => session.decode(broken)).toThrow("Senarai skill tidak sah.");
	expect(session.skills.size).toBe(2);
	// An empty list is valid and clears everything, unlike a broken one.
	expect(hear(serverPacket("skillList"))[0]).toMatchObject({ skills: [] });
});

it("offers a skill from an item until it is used, replaced or out of place", () => {
	const { hear, say, written } = sessionOnTrial();
	const offer = (skill_id: number, skill_lv: number, skill_type: number) =>
		hear(serverPacket("ZC_AUTORUN_SKILL", { skill_id, skill_lv, skill_type, skill_name: "x" }));
	say({ type: "ready" });
	// Type 4 needs no choice of target, so no offer appears and the session writes the command
	// itself. The last four bytes are the own id, 2000001.
	expect(offer(26, 1, 4)).toEqual([]);
	expect(written).toEqual([[0x83, 8, 1, 0, 26, 0, 0x81, 0x84, 0x1e, 0]]);
	expect(offer(28, 5, 16)[0]).toMatchObject({
		type: "itemSkillOffer",
		offerId: 1,
		target: "Support",
		ownerCharId: 150000,
	});
	// One offer stands at a time: the new one closes the old and gets the next number, 2.
	expect(offer(89, 10, 3)).toMatchObject([{ type: "itemSkillClosed", reason: "replaced" }, { target: "Ground" }]);
	// Skill 0 is refused without harming the offer that stands, which is still answered below.
	expect(() => offer(0, 1, 0)).toThrow("Skill item daripada server tidak sah.");
	const answer = { offerId: 2, ownerCharId: 150000, skill: 89, level: 10 };
	// An answer to a past offer is dropped quietly, but a wrong kind of target or a changed level
	// for the current one throws. None of these three uses the offer up.
	expect(say({ type: "itemSkillGround", ...answer, offerId: 1, x: 1, y: 1 })).toBeNull();
	expect(() => say({ type: "itemSkill", ...answer, target: 5 })).toThrow("Jenis sasaran skill item tidak sah.");
	expect(() => say({ type: "itemSkillGround", ...answer, level: 9, x: 1, y: 1 })).toThrow(
		"Pilihan skill item sudah berubah.",
	);
	// Level 10, skill 89, then x and y, two bytes each: 300 is 44 + 1 × 256. A second try gives
	// null, since the offer is spent.
	expect(say({ type: "itemSkillGround", ...answer, x: 300, y: 2 })).toEqual([0x7a, 8, 10, 0, 89, 0, 44, 1, 2, 0]);
	expect(say({ type: "itemSkillGround", ...answer, x: 300, y: 2 })).toBeNull();
	offer(28, 1, 16);
	// Unit 9 used the same skill, not the player, so the one event is its own and the offer stays.
	// The failure that follows does close it, ahead of the skillFail event.
	expect(hear(serverPacket("ZC_USESKILL_ACK", { srcId: 9, skillId: 28 }))).toHaveLength(1);
	expect(hear(serverPacket("skillFail", { skill: 28, reason: 1 }))).toMatchObject([
		{ reason: "native" },
		{ type: "skillFail" },
	]);
});

it("reads dialogs, chat and the party", () => {
	const { hear } = sessionOnTrial();
	const heard = (name: string, values = {}) => hear(serverPacket(name, values))[0];
	expect(heard("dialogMenu", { npc: 7, text: "Beli:Jual" })).toMatchObject({
		type: "dialog",
		npc: 7,
		text: "Beli:Jual",
		menu: true,
	});
	expect(heard("dialogNext", { npc: 7 })).toMatchObject({ type: "dialogControl", next: true });
	expect(heard("dialogText", { npc: 7 })).toMatchObject({ type: "dialogInput", number: false });
	// The own chat packet carries no speaker. A line that starts with the player's name counts as
	// the player's; another is shown as a system message with source 0.
	expect(heard("ownChat", { text: "Ayu : hai" })).toMatchObject({ source: OWN, system: false, text: "Ayu : hai" });
	expect(heard("ownChat", { text: "Budi : hai" })).toMatchObject({ source: 0, system: true });
	// Each part of the colour is padded to two digits: 10 becomes 0a.
	expect(heard("colouredChat", { source: 4, red: 10, text: "x" })).toMatchObject({
		color: "#0a0000",
		text: "x",
		system: true,
	});
	// leader is 0 for the leader, so the value is turned round, while offline 1 does mean offline.
	const members = [{ AID: 4, playerName: "Budi", mapName: "meadow01.gat", leader: 0, offline: 1 }];
	expect(heard("partyinfo", { partyName: "Kawan", members })).toMatchObject({
		name: "Kawan",
		members: [{ id: 4, name: "Budi", map: "meadow01", leader: true, offline: true }],
	});
	// Pins the size of one member's row, on which the splitting of the list into members depends.
	expect(rowBytes("PACKET_ZC_GROUP_LIST_SUB", members[0]!)).toHaveLength(46);
	expect(
		heard("monsterInfo", { hp: 50, def: -3, resistances: Uint8Array.of(1, 2, 3, 4, 5, 6, 7, 8, 9) }),
	).toMatchObject({
		def: -3,
		resistances: [1, 2, 3, 4, 5, 6, 7, 8, 9],
	});
});

// Names are put in small letters and lose one ".bmp". What is left may have at most 59 characters
// and no dot or hyphen; otherwise the name becomes empty, and the event still goes out with its
// position.
it.each([
	["WEDDING_MARRY01.BMP", "wedding_marry01"],
	["marry.bmp.bmp", ""],
	["a".repeat(59), "a".repeat(59)],
	["a".repeat(60), ""],
	["not-ours", ""],
	["", ""],
])("shows an NPC's picture: %j as %j", (name, expected) => {
	const { hear } = sessionOnTrial();
	expect(hear(serverPacket("cutin", { name, position: 2 }))).toMatchObject([
		{ type: "npcCutin", name: expected, position: 2 },
	]);
});
