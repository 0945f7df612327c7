// Two players at two browsers in one world: what one does, the other sees.

import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { vi } from "vitest";
import { type Practice, startPractice } from "../practice/start";
import type { Player as Figure } from "../practice/world/units";
import { type Player, sitDown } from "./player";

export interface Pair {
	practice: Practice;
	seri: Player;
	budi: Player;
	/** The character as the server has it. */
	known(name: "Seri" | "Budi"): Figure;
	leave(): Promise<void>;
}

type Seat = Parameters<typeof sitDown>;

const AT_A_DESK: Seat = [{ viewport: { width: 1280, height: 800 } }, { socket: true }];

/** Both stand before their lists of characters. Seri sits at a desk and plays over a socket. */
export async function sitDownTogether([look, seat]: Seat = AT_A_DESK): Promise<Pair> {
	const folder = mkdtempSync(join(tmpdir(), "duskmere-pair-"));
	const practice = await startPractice(join(folder, "people.json"));
	const [seri, budi] = await Promise.all([
		sitDown(AT_A_DESK[0], { ...AT_A_DESK[1], practice }),
		sitDown(look, { ...seat, practice }),
	]);
	await Promise.all([
		seri.comeAs({ name: "Seri", sex: "F", hairStyle: 3, hairColor: 2 }),
		budi.comeAs({ name: "Budi", sex: "M", hairStyle: 5, hairColor: 4 }),
	]);
	return {
		practice,
		seri,
		budi,
		known: (name) => [...practice.world.players.values()].find(({ character }) => character.name === name)!,
		async leave() {
			await Promise.all([seri.leave(), budi.leave()]);
			await practice.close();
			rmSync(folder, { recursive: true, force: true });
		},
	};
}

export async function arrives({ page }: Player, map: string): Promise<void> {
	const loaded = (name: string) => {
		const { isLoaded, currentMap, serverOnline } = globalThis.GameplayTest;
		return isLoaded && serverOnline && currentMap === name;
	};
	await page.waitForFunction(loaded, map);
}

/** What one does takes a while to reach the other's screen. */
export const soon = (check: () => Promise<void> | void): Promise<void> =>
	vi.waitFor(check, { timeout: 120_000, interval: 100 });
