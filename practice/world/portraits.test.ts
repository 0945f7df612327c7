// The album hangs a picture wherever one likes, and puts it away again.

import { expect, it } from "vitest";
import { clientIn } from "./trial-client.fixture";
import { TrialWorld } from "./trial-world.fixture";
import { Person } from "./units";

/**
 * Clicks through the Beta Helper's album in a trial world as a client would: it opens the talk,
 * answers the menus by their labels and looks at the last picture packet that came back. The
 * second visit starts a new talk and takes the picture down.
 */
const HELPER = 7;

it("hangs a picture up, and takes it down", () => {
	const home = new TrialWorld();
	const place = home.world.place("prt_fild08")!;
	home.world.add(new Person(HELPER, place, { name: "Beta Helper", role: "talk", at: [30, 33] }));
	const ayu = clientIn(home, { name: "Ayu" });
	home.pass(100);
	const chooses = (wanted: string): void => {
		const menu = ayu.events.findLast((event) => event.type === "dialog");
		// Menu choices count from 1, so the label at index 2 is choice 3.
		const choice = menu!.text.split(":").indexOf(wanted) + 1;
		ayu.does({ type: "npcMenu", target: HELPER, choice });
	};
	const visit = (...answers: string[]): unknown => {
		ayu.does({ type: "npc", target: HELPER });
		for (const answer of answers) chooses(answer);
		return ayu.events.findLast((event) => event.type === "npcCutin");
	};
	expect(visit("Album potret", "Potret 4", "Kanan")).toMatchObject({ name: "wedding_marry01", position: 2 });
	expect(visit("Album potret", "Simpan album")).toMatchObject({ name: "" });
});
