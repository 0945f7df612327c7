/*
 * Plays two characters in one trial world through asking, answering, parting and whispering, and
 * checks what each client is told. Both join anew before each test, so no friendship or ignored
 * name carries over. Where something must outlast a restart, a second world is built from a copy
 * of the first one's people.
 */
import { beforeEach, expect, it } from "vitest";
import { type Trial, TrialWorld } from "./trial-world.fixture";

let trial: TrialWorld;
let seri: Trial;
let budi: Trial;

/**
 * Pairs of result and name, oldest first: 0 for a friendship made, 1 for a refusal, 4 where
 * nothing can come of it.
 */
const answers = ({ heard }: Trial) => heard("friendAnswer").map(({ result, name }) => [result, name]);
const nameOf = ({ player }: Trial): string => player.character.name;

beforeEach(() => {
	trial = new TrialWorld();
	seri = trial.join(1);
	budi = trial.join(2);
});

function befriend(): void {
	seri.asks("FriendsListAdd", { name: nameOf(budi) });
	// The reply names the one who asked, so the request has to come first.
	budi.asks("FriendsListReply", { accountId: seri.player.id, charId: seri.player.character.id, accept: 1 });
}

it("makes friends of those who both want it", () => {
	seri.asks("FriendsListAdd", { name: nameOf(budi).toUpperCase() });
	expect(budi.heard("friendRequest")).toMatchObject([{ name: nameOf(seri), charId: seri.player.character.id }]);
	budi.asks("FriendsListReply", { charId: seri.player.character.id, accept: 0 });
	expect(answers(seri)).toEqual([[1, nameOf(budi)]]);
	// Asking twice more brings no answer while Budi hasn't decided, so the refusal is still the
	// only one.
	for (const name of [nameOf(budi), nameOf(budi)]) seri.asks("FriendsListAdd", { name });
	expect(answers(seri)).toHaveLength(1);
	// Whoever asks somebody who has asked them says yes.
	budi.asks("FriendsListAdd", { name: nameOf(seri) });
	// On a slow line they may have tapped yes as well.
	budi.asks("FriendsListReply", { charId: seri.player.character.id, accept: 1 });
	expect([answers(seri).at(-1), answers(budi)]).toEqual([[0, nameOf(budi)], [[0, nameOf(seri)]]]);
	// A friend already, oneself and a name that nobody bears all get the same 4.
	for (const name of [nameOf(budi), nameOf(seri), "Nobody"]) seri.asks("FriendsListAdd", { name });
	expect(answers(seri).slice(-3)).toEqual([nameOf(budi), nameOf(seri), "Nobody"].map((name) => [4, name]));
});

it("tells whoever says yes to somebody who has gone that nothing comes of it", () => {
	seri.asks("FriendsListAdd", { name: nameOf(budi) });
	trial.world.leave(seri.player);
	budi.asks("FriendsListReply", { charId: seri.player.character.id, accept: 1 });
	expect(answers(budi)).toEqual([[4, nameOf(seri)]]);
});

it("tells friends who comes and goes, and keeps them over a restart", () => {
	befriend();
	trial.world.leave(budi.player);
	const { id } = budi.player.character;
	expect(seri.heard("ZC_FRIENDS_STATE").at(-1)).toMatchObject({ CID: id, offline: 1 });
	// A copy, so that what the later world changes doesn't reach the records of the first.
	const later = new TrialWorld(structuredClone(trial.people));
	const told: [name: string, values: object][] = [];
	const { account, character } = later.world.someone(nameOf(seri))!;
	const player = later.world.enter(
		account,
		character,
		(name, values = {}) => told.push([name, values]),
		() => {},
	);
	// The list of friends is expected only after the player has arrived, with Budi in it though he
	// isn't in this world.
	later.world.arrive(player);
	expect(told).toContainEqual(["ZC_FRIENDS_LIST", { friends: [{ AID: budi.player.id, CID: id, name: nameOf(budi) }] }]);
	later.world.answer(player, { name: "FriendsListRemove", values: { charId: id } });
	expect(later.world.someone(id)!.character.friends).toEqual([]);
	// Nothing is expected of this but that it doesn't throw, with the list already empty.
	later.world.forget(character);
});

it("forgets who is deleted", () => {
	befriend();
	trial.world.leave(budi.player);
	trial.world.forget(budi.player.character);
	expect(seri.heard("friendRemoved")).toMatchObject([{ charId: budi.player.character.id }]);
	expect(seri.player.character.friends).toEqual([]);
});

it("carries private words to other maps, and says why they weren't heard", () => {
	// Gives the result of the latest whisper: 0 heard, 1 nobody of that name, 2 ignored by the
	// listener, 3 when they hear nobody.
	const says = (text = "hai", name = nameOf(budi)): unknown => {
		seri.asks("WisMessage", { name, text });
		return seri.heard("ZC_ACK_WHISPER").at(-1)?.result;
	};
	// Budi has been sent off but hasn't arrived yet, and the words must reach him even so.
	trial.world.send(budi.player, { map: "dovezave", x: 5, y: 5 });
	expect([says(), budi.heard("ZC_WHISPER")]).toMatchObject([0, [{ sender: nameOf(seri), text: "hai" }]]);
	trial.world.arrive(budi.player);
	budi.asks("PMIgnore", { name: nameOf(seri).toUpperCase(), type: 0 });
	expect(says()).toBe(2);
	budi.asks("PMIgnore", { name: nameOf(seri), type: 1 });
	expect(says()).toBe(0);
	budi.asks("PMIgnoreAll", { type: 0 });
	expect(says()).toBe(3);
	expect(says("hai", "Nobody")).toBe(1);
	// Only the two whispers answered with 0 came through.
	expect(budi.heard("ZC_WHISPER")).toHaveLength(2);
});

it("knows whom one doesn't hear, and forgets them only when everybody may speak already", () => {
	const named = (): unknown => {
		budi.asks("PMIgnoreList");
		return (budi.heard("ZC_WHISPER_LIST").at(-1)!.names as { name: string }[]).map(({ name }) => name);
	};
	// `__proto__` would go astray as a key of a plain object, and `citra` is the same name as
	// `Citra`, hence the 1.
	for (const name of ["__proto__", "Citra", "citra"]) budi.asks("PMIgnore", { name, type: 0 });
	expect(budi.heard("ZC_SETTING_WHISPER_PC").map(({ result }) => result)).toEqual([0, 0, 1]);
	budi.asks("PMIgnoreAll", { type: 0 });
	// This only lets everybody speak again and keeps the names; the same request once more, with
	// nothing left to lift, empties the list.
	budi.asks("PMIgnoreAll", { type: 1 });
	expect(named()).toEqual(["__proto__", "Citra"]);
	budi.asks("PMIgnoreAll", { type: 1 });
	expect(named()).toEqual([]);
});
