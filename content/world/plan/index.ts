// Every map's plan by its name.

import { PLACES, type Place } from "../places";
import { planAlberta } from "./alberta";
import { planAldebaran } from "./aldebaran";
import { planDowns, planDunes, planMoor, planPass, planRidge, planStrand, planWood } from "./country";
import { planDovezave } from "./dovezave";
import { planGeffen } from "./geffen";
import { CELL_GAP, type GroundPlan, reachable } from "./ground-plan";
import { planIzlude } from "./izlude";
import { planMorocc } from "./morocc";
import { planPayon } from "./payon";
import { planField } from "./prt-fild08";
import { planBellInn, planClockworks, planInn } from "./rooms";
import { planYuno } from "./yuno";

/**
 * Ties each map's name to the function that lays it out, and hands out only wrapped versions that
 * also close ground out of reach. Nothing is built until a plan is asked for, and each call builds
 * a new one.
 */
const LAYOUTS: Record<string, () => GroundPlan> = {
	dovezave: planDovezave,
	prt_fild08: planField,
	izlude: planIzlude,
	payon: planPayon,
	alberta: planAlberta,
	geffen: planGeffen,
	yuno: planYuno,
	morocc: planMorocc,
	aldebaran: planAldebaran,
	prt_fild09: planStrand,
	pay_fild01: planRidge,
	pay_fild08: planDowns,
	gef_fild00: planMoor,
	prt_fild01: planWood,
	moc_fild01: planDunes,
	yuno_fild01: planPass,
	prt_in: planInn,
	geffen_in: planBellInn,
	gef_in01: planClockworks,
};

/** Shelves of rock and walled-in yards that nobody can walk to are closed, or creatures would live there out of reach. */
function closePockets(plan: GroundPlan): GroundPlan {
	// Needs an entry in PLACES under the plan's own name; without one this throws.
	const [x, y] = (PLACES[plan.name] as Place).arrival;
	// Found once, before any cell is closed, so closing cells below doesn't change the answer.
	const within = reachable(plan, x, y);
	for (let cell = 0; cell < plan.access.length; cell++)
		if (!within.has(cell)) {
			// Cells are numbered row by row: on a plan 240 wide, cell 500 is column 20 of row 2.
			const [cx, cy] = [cell % plan.width, Math.floor(cell / plan.width)];
			if (plan.isOpen(cx, cy)) plan.close(cx, cy, CELL_GAP);
		}
	return plan;
}

export const PLANS: Record<string, () => GroundPlan> = Object.fromEntries(
	Object.entries(LAYOUTS).map(([map, layOut]) => [map, () => closePockets(layOut())]),
);
