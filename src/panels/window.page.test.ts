// A window that is only described stands well on every screen, and changes no more than what its author describes anew.

import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from "vitest";
import { fontAdvances } from "../data/font-advances";
import { areaOf, overlap } from "../engine/area";
import { Color4, FreeCamera, Scene, Vector3 } from "../engine/core";
import { readBytes } from "../engine/files";
import type { Control, Rectangle } from "../engine/gui";
import { createScreen } from "../engine/screen";
import { createEngine } from "../engine/start";
import type { Gameplay } from "../game/gameplay";
import { quietWorld } from "../game/quiet-world.fixture";
import { SLIM_WIDTH } from "../kit/slim";
import { FACE } from "../kit/text-layout";
import { installTouch } from "../ui/touch";
import { installPanelKit } from "./kit";
import { beside, button, list, type Row, words } from "./parts";
import { type SocialWindow, socialWindow } from "./window";

declare module "../game/gameplay" {
	interface Gameplay {
		crewWindow: Rectangle | null;
	}
}

let scene: Scene;
let game: Gameplay;
let window: SocialWindow;
let crew: { name: string; hp: number }[];
let question: string;
let asked: { prompt: string; answer(text?: string): void }[];
const did = vi.fn();

beforeAll(async () => {
	globalThis.HV_FONT_ADVANCES = fontAdvances;
	const canvas = document.createElement("canvas");
	canvas.style.cssText = "position:fixed;left:0;top:0;width:1280px;height:800px";
	document.body.append(canvas);
	document.fonts.add(await new FontFace(FACE, await readBytes("app:///assets/fonts/tahomabd.ttf")).load());
	scene = new Scene(createEngine());
	scene.clearColor = new Color4(0.35, 0.45, 0.25, 1);
	new FreeCamera("camera", Vector3.Zero(), scene);
});
afterAll(() => scene.getEngine().dispose());

beforeEach(() => {
	vi.useFakeTimers();
	did.mockClear();
	asked = [];
	question = "";
	crew = Array.from({ length: 12 }, (_, at) => ({ name: `Mate ${at}`, hp: 100 }));
	globalThis._nativeKeyboard = { requestTextInput: (prompt, answer) => void asked.push({ prompt, answer }) };
	globalThis.HV_GameNetwork = { recovering: false } as never;
	globalThis.HV_TCP = { active: () => true } as never;
	game = quietWorld(installTouch, installPanelKit);
	Object.assign(game, { serverOnline: true, isLoaded: true, serverGeneration: 1 });
	game.hudAdt = createScreen("hud", scene, SLIM_WIDTH);
	const row = ({ name, hp }: (typeof crew)[0]): Row => ({
		...{ key: name, name, note: `HP ${hp} / 100`, act: () => did(name) },
	});
	window = socialWindow(game, "crewWindow", () =>
		question
			? {
					title: "CREW",
					parts: [
						words("crewQuestion", question),
						beside(
							button("crewNo", "Batal", () => did("no")),
							button("crewYes", "SAHKAN", () => did("yes"), false),
						),
					],
				}
			: {
					title: "CREW: The Lantern Carriers",
					parts: [
						list("crewMate", crew.map(row), { round: true }),
						beside(
							button("crewExp", "EXP: Individual", () => did("exp")),
							button("crewPickup", "Pickup: Party", () => did("pickup")),
							button("crewLoot", "Loot: Share", () => did("loot"), false),
						),
						beside(
							button("crewAsk", "Invite", () => window.ask("Nama watak:", did)),
							button("crewChat", "Chat party", () => did("chat")),
							button("crewLeave", "Leave party", () => did("leave")),
						),
					],
				},
	);
});
afterEach(() => {
	game.hudAdt!.dispose();
	vi.useRealTimers();
});

const find = (name: string): Control | undefined =>
	game.hudAdt!.getDescendants(false, (control) => control.name === name).at(-1);

const PARTS = ["crewWindowTitle", "crewMate0", "crewMate1", "crewMateNext", "crewExp", "crewLoot", "crewAsk"];

test.each([
	["a desktop window", 1280, 800],
	["a phone held across", 1600, 720],
	["a phone held upright", 780, 1688],
])("on %s everything lies apart and inside", (_, width, height) => {
	scene.getEngine().setSize(width, height);
	window.open();
	for (let frame = 0; frame < 3; frame++) scene.render();
	const places = [...PARTS, "crewWindowClose"].map((name) => areaOf(find(name)!));
	for (const [index, one] of places.entries()) {
		expect(overlap(one, areaOf(find("crewWindow")!))).toBeCloseTo(one.width * one.height, -1);
		for (const other of places.slice(index + 1)) expect(overlap(one, other)).toBe(0);
	}
});
