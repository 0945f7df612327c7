/*
 * Tries the guild window, its chat commands and its answers to server events. Most trials feed
 * events in, press buttons by name and queue what the player would type, then compare the commands
 * sent, the toasts and the words on the sheet. Game, clock, sent commands and typed answers are
 * reset before each one, and time moves only when a trial moves it. The last trial replaces the
 * plain recorder with a practice world that answers for itself.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { goodsNamed } from "../../../practice/rules/items";
import { clientIn } from "../../../practice/world/trial-client.fixture";
import { TrialWorld } from "../../../practice/world/trial-world.fixture";
import type { Gameplay } from "../../game/gameplay";
import { quietWorld } from "../../game/quiet-world.fixture";
import type { NewCommand } from "../../net/commands";
import type { NewEvent } from "../../net/events";
import { type Guild, type GuildReason, noGuild } from "../../net/features/guild/state";
import { part, press, says, sheet, typed } from "../../panels/window.fixture";
import { runClock } from "../../shell/clock";
import { installGuild } from "./install";
import { resultWords } from "./state";

// Vitest lifts this above the imports, so the guild code gets the same fixture whose sheet and
// typed answers the trials read.
vi.mock("../../panels/window", () => import("../../panels/window.fixture"));

/**
 * The player's account, and so also the id of the first member below.
 */
const OWN = 2000001;

let game: Gameplay;
let now: number;
let sent: NewCommand[];
/**
 * Holds the scheduled tasks; they are collected here and not run.
 */
let later: (() => void)[];

/**
 * Buttons are named by place in this list, so guildMember1 is Budi. He is offline and Citra
 * online, which decides who can be handed the guild.
 */
const MEMBERS = [
	{ id: OWN, charId: 1, name: "Ayu", class: 0, level: 50, exp: 0, online: true, position: 0 },
	{ id: 7, charId: 70, name: "Budi", class: 0, level: 20, exp: 5, online: false, position: 3 },
	{ id: 9, charId: 90, name: "Citra", class: 0, level: 30, exp: 0, online: true, position: 3 },
];
/**
 * The player is master. The mode 273 is 256 + 16 + 1, and the last position has neither name nor
 * mode, as a rank that is not fully known.
 */
const GUILD: Guild = {
	...noGuild(),
	id: 5,
	name: "Pelita",
	master: true,
	mode: 273,
	emblemVersion: 1,
	members: MEMBERS,
	skillPoints: 1,
	positions: [
		{ id: 0, name: "Ketua", mode: 273, donation: 0 },
		{ id: 3, name: "Kawan", mode: 1, donation: 10 },
		{ id: 4, mode: undefined as never },
	],
	skills: [{ id: 10010, name: "Haste", inf: 4, level: 2, sp: 1, range: 0, upgrade: true }],
};

/**
 * Generation 1 matches the game's own, and an event that brings its own generation overrides it.
 */
const hear = (event: NewEvent): void => game.receiveServerEvent({ generation: 1, ...event } as never);
/**
 * Each state is a deep copy, so what the game does to it cannot leak into the next trial. The
 * extra fields replace whole fields and are not merged into them.
 */
const tell = (reason: GuildReason, more: Partial<Guild> = {}): void =>
	hear({ type: "guildState", reason, guild: { ...structuredClone(GUILD), ...more } });

/** Which of these buttons can be pressed. */
const enabled = (...names: string[]): boolean[] => names.map((name) => (part(name) as { enabled: boolean }).enabled);
const toasts = (): string[] => vi.mocked(game.spawnNotificationPopup).mock.calls.map(([words]) => words);

beforeEach(() => {
	now = 50_000;
	runClock(() => now);
	[sent, later] = [[], []];
	// The array belongs to the fixture, so it is emptied in place; a new one would not be seen
	// there.
	typed.length = 0;
	// Push returns a length above zero, so each command counts as sent.
	globalThis.HV_GameNetwork = { recovering: false, generation: 1, send: (one: NewCommand) => sent.push(one) } as never;
	globalThis.HV_TCP = { active: () => true } as never;
	game = quietWorld(installGuild);
	Object.assign(game, { serverOnline: true, isLoaded: true, serverGeneration: 1, charAccountId: OWN, charId: 1 });
	Object.assign(game, { serverEntities: new Map(), serverEntity: () => undefined, serverSkillCooldowns: new Map() });
	Object.assign(game, { chatHistory: [], appendChatMessage: vi.fn(), _serverCastRequest: null });
	// A mock, so that the drawing trial can find the handler of one square and call it.
	game.bindTouchButton = vi.fn();
	game.scheduleGameplayTask = (act) => void later.push(act) as never;
	// Vitest runs the returned function after each trial, which takes the fixed clock away again.
	return () => runClock();
});

it("founds a guild, and asks for nothing else meanwhile", () => {
	game.sendChatMessage("/guild  Kawan Lama");
	// The founding still waits for its answer, so neither this invitation nor the button below
	// sends anything. One command is expected in all.
	game.sendChatMessage("/guildinvite Budi");
	game.showGuildWindow();
	typed.push("Lain");
	press("guildCreate");
	expect(sent).toEqual([{ type: "guildCreate", name: "Kawan Lama", guildId: 0 }]);
	tell("membership", { id: 6, name: "Kawan Lama" });
	tell("guildCreated");
	expect(sheet().title).toBe("GUILD: Pelita");
	// A founding that fails is told by its result alone, and the player gets words for it.
	hear({ type: "guildCreated", result: 7 });
	expect(toasts()).toContain("Guild tidak dapat dibuat.");
});

it("asks for each kind of information once a second, by a clock that nobody sets back", () => {
	tell("membership");
	game.showGuildWindow("basic");
	// Another tab in the same moment causes no second request for the same information.
	game.showGuildWindow("relations");
	expect(sent.filter(({ type }) => type === "guildInfo")).toHaveLength(1);
	// A full second is enough. After the warp the count rises once more although the clock has not
	// moved.
	now += 1000;
	game.requestGuildInfo(0);
	hear({ type: "warp", generation: 1 } as never);
	game.requestGuildInfo(0);
	expect(sent.filter(({ type }) => type === "guildInfo")).toHaveLength(3);
});

it("dims what one may not do", () => {
	game.showGuildWindow();
	// Without the master's power, mode 1 still allows inviting. Anybody may leave, but notice and
	// emblem stay dim.
	tell("membership", { master: false, mode: 1 });
	expect(enabled("guildInvite", "guildNotice", "guildDraw", "guildLeave")).toEqual([true, false, false, true]);
	game.showGuildWindow("members");
	press("guildMember1");
	expect(enabled("guildKick", "guildRank", "guildHandOver")).toEqual([false, false, false]);
	tell("membership");
	press("guildMember1");
	// Even a master cannot hand the guild to Budi, who is offline.
	expect(enabled("guildKick", "guildRank", "guildHandOver")).toEqual([true, true, false]);
	press("guildMember0");
	// The player's own row has no button for kicking at all.
	expect(part("guildKick")).toBeUndefined();
	// Being dead counts as not ready: buttons dim, and a command sent past them is refused with
	// one toast.
	game.isPlayerDead = true;
	expect(enabled("guildRefresh")).toEqual([false]);
	expect(game.guildCommand({ type: "guildInfo", tab: 0 })).toBe(false);
	expect(toasts()).toEqual(["Tunggu sambungan server dan gameplay sedia."]);
});

it("asks before it hands the guild over, and forgets the question when somebody leaves", () => {
	tell("membership");
	game.showGuildWindow("members");
	press("guildMember2");
	press("guildHandOver");
	expect(says("guildQuestion")).toBe("Serahkan guild master kepada Citra?\nKau akan kehilangan kuasa master.");
	// Citra, whom the question was about, is no longer among the members, so a yes could not be
	// meant for her now.
	tell("leave", { members: MEMBERS.slice(0, 2) });
	expect(says("guildQuestion")).toBeUndefined();
	press("guildMember1");
	// Serves as the reason, which is asked for before the question is confirmed.
	typed.push("bising");
	press("guildKick", "guildYes");
	expect(sent.at(-1)).toEqual({ type: "guildKick", target: 7, charId: 70, reason: "bising", guildId: 5 });
});

it("loses no drawing to what others do, nor to a refusal", () => {
	// 576 is 24 × 24, a whole emblem in one colour, so a single changed point stands out.
	const pixels = Array<number>(576).fill(0xff);
	tell("membership");
	hear({ type: "guildEmblem", guildId: 5, version: 1, pixels, source: "data:old" });
	game.showGuildWindow();
	// One step back from the first part wraps round to the ninth.
	press("guildDraw", "guildTileBack");
	expect(says("guildDrawHint")).toContain("Bahagian 9 / 9");
	// The first cell of the last of nine parts.
	const tile = part("guildTile54")!;
	if (tile.kind !== "own") throw new Error("There is nothing to draw on.");
	const board = tile.make() as unknown as { children: never[] };
	// Calls the handler bound to the first square, as a tap would. The colour is still white, the
	// one a new drawing starts with.
	vi.mocked(game.bindTouchButton).mock.calls.find(([control]) => control === board.children[0])![1]();

	// Somebody leaving and an invitation to an alliance both arrive while the drawing is open. The
	// invitation is kept for later and does not take the window.
	tell("leave");
	press("guildSaveEmblem");
	tell("allianceInvite", { allianceInvite: { target: 7, name: "Lain", inviteId: 1 } });
	expect(toasts()).toEqual(["Tutup panel semasa dahulu. Jemputan guild disimpan."]);
	press("guildSaveEmblem", "guildYes");
	const upload = sent.at(-1)! as NewCommand<"guildEmblemUpload">;
	// The first cell of the ninth part is point 16 × 24 + 16 = 400; it is white now, and point 0
	// is untouched.
	expect([upload.type, upload.pixels[16 * 24 + 16], upload.pixels[0]]).toEqual(["guildEmblemUpload", 0xffffff, 0xff]);
	game.rejectQueuedSocialCommand({ ...upload, generation: 1 });

	// The refused drawing is still open, and saving it again sends the very same command.
	press("guildSaveEmblem", "guildYes");
	expect(sent.at(-1)).toEqual(upload);
	// The old version proves nothing about the upload, so the game goes on waiting; version 2 ends
	// the wait.
	hear({ type: "guildEmblem", guildId: 5, version: 1, pixels, source: "data:old" });
	expect(game.guildPending).not.toBeNull();
	hear({ type: "guildEmblem", guildId: 5, version: 2, pixels: upload.pixels, source: "data:new" });
	expect([game.guildPending, toasts().at(-1)]).toEqual([null, "Emblem guild dikemaskini."]);
});

it("opens the editor again when the server refuses what was written in it", () => {
	tell("membership");
	game.showGuildWindow();
	typed.push("Esok", "x".repeat(130));
	press("guildNotice", "guildSubject", "guildText", "guildSaveNotice");
	// Saving closes the editor at once, before the server has answered.
	expect(part("guildNoticeText")).toBeUndefined();
	game.rejectQueuedSocialCommand({ ...sent.at(-1)!, generation: 1 } as never);
	// Only the start of the long text is compared, so this trial sets no rule for its length.
	expect(says("guildNoticeText")).toContain("Esok\n\nxxx");
});

it("changes a rank", () => {
	tell("membership");
	game.showGuildWindow("ranks");
	press("guildRank2");
	// The rank at place 2 has no mode, so there is nothing to start an edit from.
	expect(enabled("guildEditRank")[0]).toBe(false);
	press("guildRank1");
	// Typed answers are used up in this order, one for each press of the donation button. The
	// first two are refused and 007 becomes 7.
	typed.push("101", "5.5", "007");
	press("guildEditRank", "guildDonation", "guildDonation");
	expect(toasts()).toEqual(["Masukkan nombor 0 hingga 100.", "Masukkan nombor 0 hingga 100."]);
	press("guildDonation", "guildToggleStorage", "guildSaveRank", "guildYes");
	// The mode was 1, and the right to the storage adds 256.
	expect(sent.at(-1)).toMatchObject({ type: "guildPosition", position: 3, name: "Kawan", mode: 257, donation: 7 });
});

it("shows an invitation at once", () => {
	const invite = { guildId: 8, name: "Pintu Sebelah", inviteId: 3 };
	tell("invite", { ...noGuild(), invite });
	expect(says("guildInvitation")).toBe("Jemputan guild: Pintu Sebelah");
	press("guildAccept");
	// The reply carries the number of the guild that invites, 8, and not that of the player's own,
	// which is 0.
	expect(sent).toEqual([{ type: "guildReply", guildId: 8, inviteId: 3, accept: true }]);
	tell("replySent", noGuild());
	expect(says("guildCreate")).toBe("Buat guild");
});

it("lets nobody be locked out of the window by what only the master answers", () => {
	tell("allianceInvite", { master: false, allianceInvite: { target: 7, name: "Lain", inviteId: 4 } });
	// Only a master can accept for the guild, yet the way back still works and leads to the usual
	// page.
	expect(enabled("guildAccept")[0]).toBe(false);
	sheet().back!.act();
	expect(says("guildFacts")).toContain("Ahli guild");
});

it("counts down until a skill can be used again", () => {
	tell("membership");
	game.showGuildWindow("skills");
	press("guildSkill0");
	// The map holds the time at which a skill is ready. 2500 ms are left, rounded up to 3 seconds
	// so that the count never shows too little.
	game.serverSkillCooldowns.set(10010, now + 2500);
	expect(says("guildUse")).toBe("Tunggu 3s");
	// At the very moment the wait ends, the skill can be used.
	now += 2500;
	press("guildUse");
	expect(sent.at(-1)).toMatchObject({ type: "guildSkill", skill: 10010 });
	// Source 7 is somebody else casting the same skill, which does not settle the player's own
	// use. The failure does.
	hear({ type: "cast", skill: 10010, source: 7 } as never);
	expect(game.guildPending).not.toBeNull();
	hear({ type: "skillFail", skill: 10010, reason: 0 });
	expect(game.guildPending).toBeNull();
});

it("speaks to the guild, also while something else is under way", () => {
	tell("membership");
	game.guildCommand({ type: "guildInvite", name: "Budi" });
	// Chat does not wait for the pending invitation, and the command works in capitals too.
	game.sendChatMessage("/G hai");
	expect(sent.at(-1)).toMatchObject({ type: "guildChat", text: "hai" });
	game.isPlayerDead = true;
	game.sendChatMessage("/g masih hai");
	// Two commands were sent, the invitation and the first line; the line of a dead player brings
	// only the toast.
	expect([sent.length, toasts()]).toEqual([2, ["Tunggu sambungan server dan gameplay sedia."]]);
	hear({ type: "guildChat", text: "Budi : hai" });
	expect(game.appendChatMessage).toHaveBeenCalledWith(expect.objectContaining({ sender: "Guild", text: "Budi : hai" }));
});

it("has words for every result", () => {
	expect(resultWords("guildAllianceResult", 5)).toBe("Alliance tidak dibenarkan.");
	expect(resultWords("guildDisbandResult", 2)).toBe("Guild tidak dapat dibubarkan; semak ahli dan syarat server.");
});

it("is founded by one, joined by another, handed over and left", () => {
	const trial = new TrialWorld();
	const budi = clientIn(trial, { name: "Budi" });
	const ayu = clientIn(trial, { name: "Ayu", bag: [{ id: goodsNamed("Emperium").id, amount: 1, worn: 0 }] });
	// The practice world gives out its own ids, so the game has to take them over to know which
	// member the player is.
	Object.assign(game, { charAccountId: ayu.player.id, charId: ayu.player.character.id });
	// What the world tells Ayu goes straight to the game, and the sender below carries the game's
	// commands back to her.
	ayu.listen = game.receiveServerEvent;
	const send = (command: NewCommand): true => {
		ayu.does(command);
		return true;
	};
	globalThis.HV_GameNetwork = { recovering: false, generation: 1, send } as never;

	game.showGuildWindow();
	// The first answer names the guild, the second the person to invite.
	typed.push("Pelita", "Budi");
	press("guildCreate", "guildInvite");
	// Budi has no window; his reply is built from the invitation his session was given.
	budi.does({ type: "guildReply", ...budi.session.guild.invite!, accept: true });
	press("guildTab-members");
	expect([sheet().title, says("guildMember")]).toEqual([
		"GUILD: Pelita",
		["Ayu · Lv.60 · ONLINE: Ketua | Donation EXP: 0", "Budi · Lv.60 · ONLINE: Ahli Baharu | Donation EXP: 0"],
	]);
	press("guildMember1", "guildHandOver", "guildYes");
	// Handing over takes effect on both sides: Budi is master, and Ayu is left with mode 0.
	expect([budi.session.guild.master, game.guild]).toMatchObject([true, { master: false, mode: 0 }]);
	// An empty reason for leaving is accepted.
	typed.push("");
	press("guildTab-basic", "guildLeave", "guildYes");
	expect([sheet().title, toasts().at(-1)]).toEqual(["GUILD", "Ayu keluar guild."]);
	// The guild lives on with Budi alone, who now holds position 0.
	expect(budi.session.guild.members).toMatchObject([{ name: "Budi", position: 0 }]);
});
