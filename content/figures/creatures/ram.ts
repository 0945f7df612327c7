/*
 * Dresses the riders' mount in wild colours and gives it its own poses, leaving the modelling to
 * the imported function.
 */
import { material } from "../../drawing/materials";
import { ram as shape } from "../people/mount";
import { actions, type Creature, cycle, mood } from "./creature";

/** Wild relatives of the rams that knights ride. */
export function ram(): Creature {
	const wool = material("fleece", "#cdb79c");
	const hide = material("hide", "#6b5058");
	const horn = material("horn", "#e9d6ac", 0.4);
	return {
		key: "actor_ram",
		materials: [wool, hide, horn],
		actions: actions({
			voice: "ram",
			steps: [0, 4],
			stepSound: "paw_step.wav",
			walk: cycle(8, () => ({})),
			attack: [
				mood({ ahead: -4, rear: 20 }),
				mood({ ahead: -8, rear: 26 }),
				mood({ ahead: 2, rear: -30, phase: 0.3 }),
				mood({ ahead: 12, rear: -44, phase: 0.6 }),
				mood({ ahead: 5, rear: -10 }),
			],
			die: [
				mood({ ahead: -3, rear: 30 }),
				mood({ ahead: -3, rear: -14, fallen: 0.6 }),
				mood({ ahead: -3, rear: -34, fallen: 1 }),
				mood({ ahead: -3, rear: -38, fallen: 1 }),
			],
			pace: 85,
		}),
		// The shape called inside is the imported one, since a method's name is not in scope in
		// its own body, so this doesn't recurse. Stretch, lift, bite and eyes are not passed on,
		// so setting them in a pose changes nothing here.
		shape(s, m) {
			const stride = m.phase || undefined;
			shape(s, { stride, rest: m.fallen, toss: m.rear, ahead: m.ahead }, { wool, hide, horn });
			return [];
		},
	};
}
