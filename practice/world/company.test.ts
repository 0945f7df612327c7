// Friends, private words and an adoption between the client's own codec and this server: three players on real sockets.

import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll, expect, it } from "vitest";
import { type Practice, startPractice } from "../start";
import { TrialPlayer } from "../trial-player.fixture";
import { receive } from "./bag";
import { tellGrowth } from "./growth";
import { marry, WEDDING_RING } from "./marriages";
import type { Player } from "./units";

/**
 * The server keeps its people in a folder made for this run, so nothing is left over from an
 * earlier one.
 */
const folder = mkdtempSync(join(tmpdir(), "duskmere-company-"));
let practice: Practice;
let seri: TrialPlayer;
let budi: TrialPlayer;
let little: TrialPlayer;

beforeAll(async () => {
	practice = await startPractice(join(folder, "people.json"));
	// The server has to be up before anyone joins; the three then come at the same time, in no
	// fixed order.
	const comes = (name: string): Promise<TrialPlayer> => TrialPlayer.join(practice, name);
	[seri, budi, little] = await Promise.all([comes("seri"), comes("budi"), comes("little")]);
});
afterAll(async () => {
	for (const { socket } of [seri, budi, little]) socket.destroy();
	await practice.close();
	rmSync(folder, { recursive: true, force: true });
});

/**
 * Leads from a client to the server's own record of the same player, which lets a test change
 * things there without a packet. The player must have joined.
 */
const known = ({ id }: TrialPlayer): Player => practice.world.players.get(id)!;

it("two become friends and whisper, until one has heard enough", async () => {
	seri.does({ type: "friendAdd", name: "budi_1" });
	const { friends } = await budi.sees("friendsState", ({ reason }) => reason === "invite");
	// The reply has to carry the ids from the invitation, so they are read from what budi was
	// shown.
	const { id: target, charId, inviteId } = friends.invite!;
	budi.does({ type: "friendReply", target, charId, inviteId, accept: true });
	expect(await seri.sees("friendAddResult")).toMatchObject({ result: 0, friend: { name: "budi_1", online: true } });
	seri.does({ type: "whisper", name: "budi_1", text: "hai" });
	expect(await budi.sees("whisper")).toMatchObject({ from: "seri_1", text: "hai" });
	budi.does({ type: "pmIgnore", name: "seri_1", block: true });
	// The second whisper waits until budi's list names seri. Sent sooner, it could still get
	// through and the refusal would never come.
	await budi.sees("pmPrivacyState", ({ reason, privacy }) => reason === "list" && privacy.ignored.includes("seri_1"));
	seri.does({ type: "whisper", name: "budi_1", text: "hai?" });
	await seri.sees("whisperResult", ({ result }) => result === 2);
});

it("a married couple asks somebody of their party, who becomes their child", async () => {
	const { world } = practice;
	const people = [seri, budi, little].map(known);
	const [one, other, child] = people as [Player, Player, Player];
	marry(world, one, other);
	// Level, ring and party are set directly on the server, as playing up to them would take too
	// long. The 8 marks the ring as worn.
	for (const parent of [one, other]) {
		parent.character.baseLv = 70;
		tellGrowth(world, parent, { base: 1, job: 0 });
		receive(world, parent, { id: WEDDING_RING, amount: 1, worn: 0 });
		parent.character.bag.find((item) => item?.id === WEDDING_RING)!.worn = 8;
	}
	// This changes the shared state without telling anyone, so the party is sent to the three
	// clients by hand below.
	Object.assign(world.shared, { parties: [{ members: people.map(({ character }) => character.id) }] });
	const members = people.map(({ id: AID, character: { name: playerName } }) => ({ AID, playerName }));
	// Here tell is taken off its player, so it has to work without "this".
	for (const { tell } of people) tell("partyinfo", { partyName: "Rumah", members });
	await seri.sees("skills", ({ skills }) => skills.some(({ id }) => id === 334));
	const { charId: ownerCharId } = seri.session;
	seri.does({ type: "familyTick", ownerCharId });
	const { family } = await seri.sees("familyState", ({ reason }) => reason === "snapshot");
	// The token comes with the candidate in the snapshot and goes back with the request, so the
	// snapshot must be seen first.
	const { id: target, charId, token: candidateToken } = family.candidates.find(({ id }) => id === child.id)!;
	seri.does({ type: "familyAdopt", ownerCharId, target, charId, candidateToken });
	const { family: theirs } = await little.sees("familyState", ({ reason }) => reason === "invite");
	expect(theirs.invite).toMatchObject({ canAccept: true, parents: [{ name: "seri_1" }, { name: "budi_1" }] });
	// In both requests ownerCharId is the sender's own character: seri's when asking, the child's
	// when answering.
	little.does({ type: "familyReply", ownerCharId: charId, inviteId: theirs.invite!.inviteId, accept: true });
	// Parent and child each hear of it, and the parent's message also names the child's new class.
	expect(await seri.sees("familyAdopted")).toMatchObject({ id: child.id, class: 4023 });
	expect(await little.sees("familyAdopted")).toMatchObject({ id: child.id });
});
