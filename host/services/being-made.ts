// The first time, the game is played while its last pictures and sounds are still being made. A browser asks a server for
// six files at once and no more, so the page asks here first, and then only for what is there.

import { existsSync } from "node:fs";
import { inside } from "../files";
import { isLocked } from "../lock.mjs";
import type { Answer, Service } from "../service";

const LOOK = 100;

/** `root` holds what the page names; `beingMade` is locked while anything is made. */
export function filesBeingMade(root: string, beingMade: string, answer: Answer): Service {
	const awaited = new Set<string>();
	let timer: NodeJS.Timeout | undefined;

	function look(): void {
		const isOver = !isLocked(beingMade);
		for (const path of awaited) {
			const file = inside(root, path.split("?")[0]!);
			if (!isOver && file && !existsSync(file)) continue;
			awaited.delete(path);
			answer("files", { path });
		}
		if (isOver) answer("files", { isOver });
		if (awaited.size) timer ??= setInterval(look, LOOK);
		else stop();
	}
	function stop(): void {
		clearInterval(timer);
		timer = undefined;
	}
	return {
		kind: "__FILE__:",
		take(path) {
			awaited.add(path);
			look();
		},
		close: stop,
	};
}
