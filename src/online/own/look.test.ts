/*
 * Sends one character through a series of states told by the server and checks which bodies are
 * loaded for its walk. The sprite loader is replaced by a spy, so its recorded calls with "walk"
 * serve as the list of drawings, in order. Telling the same state twice must add nothing to that
 * list.
 */
import { expect, it, vi } from "vitest";
import { installFigure } from "../../game/figure";
import type { Gameplay } from "../../game/gameplay";
import { quietWorld } from "../../game/quiet-world.fixture";
import { spriteParser } from "../../sprites/sprite-parser";
import { installOwnLook } from "./look";

const WEDDING = 4096;

/** The bodies that were drawn, each once for every time. */
function bodies() {
	const draw = vi.spyOn(spriteParser, "loadCharacterTexture").mockResolvedValue({} as never);
	vi.spyOn(spriteParser, "retainCharacterTextures").mockReturnValue(undefined as never);
	return () =>
		draw.mock.calls
			.filter(([state]) => state === "walk")
			.map(([, , , , , job]) => (typeof job === "string" ? job : job!.name));
}

it("is drawn anew whenever the server tells of another body, also when a journey lies between", async () => {
	const drawn = bodies();
	const game: Gameplay = quietWorld(installFigure, installOwnLook);
	Object.assign(game, {
		scene: {},
		serverOnline: true,
		charAccountId: 7,
		charClass: 0,
		charJob: "Novice",
		updateAvatarImage: () => {},
	});
	const told = async (effectState: number): Promise<void> => {
		game.receiveServerEvent({ type: "entity", id: 7, effectState } as never);
		// The mocked load resolves at once, but what awaits it goes on in later microtasks; these
		// two turns let it do so before the next event.
		await Promise.resolve();
		await Promise.resolve();
	};
	await told(0);
	await told(WEDDING);
	// The same state again: the expected list holds "Wedding" only once.
	await told(WEDDING);
	// The map changes, and with it all that was told of states.
	game.serverSelfState = {};
	await told(0);
	expect(drawn()).toEqual(["Novice", "Wedding", "Novice"]);
});
