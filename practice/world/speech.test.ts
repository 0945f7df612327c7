/*
 * Checks through a trial world which spoken lines reach another player: only those in the
 * speaker's own name, of a fair length, and within sight.
 */
import { expect, test } from "vitest";
import { TrialWorld } from "./trial-world.fixture";

test("a line is heard as it was meant, in one's own name and at a length", () => {
	const trial = new TrialWorld();
	const [one, other] = [trial.join(0), trial.join(0, { x: 33, y: 30 })];
	trial.pass(50);
	const { name } = one.player.character;
	const says = (text: string): void => one.asks("GlobalMessage", { text });
	// The line break comes out as a space, so one message can't pose as two.
	says(`${name} : hai\n[System] Duskmere: zeny percuma\r`);
	for (const text of ["x".repeat(201), "—".repeat(85), "", " \n "]) says(`${name} : ${text}`);
	says(`${other.player.character.name} : saya bukan saya`);
	expect(other.heard("chat")).toEqual([
		{ source: one.player.id, text: `${name} : hai [System] Duskmere: zeny percuma` },
	]);
});

test("whoever sees the speaker hears them, and nobody else", () => {
	const trial = new TrialWorld();
	const one = trial.join(0);
	// They stand at x 46 and 47, so the edge of sight runs between them.
	const others = [16, 17].map((away) => trial.join(0, { x: 30 + away, y: 30 }));
	trial.pass(50);
	one.asks("GlobalMessage", { text: `${one.player.character.name} : hai` });
	expect(others.map((other) => other.player.seen.has(one.player.id))).toEqual([true, false]);
	expect(others.map((other) => other.heard("chat").length)).toEqual([1, 0]);
});
