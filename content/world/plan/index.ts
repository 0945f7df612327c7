// Every map's plan by its name.

import { PLACES, type Place } from "../world";
import { planAlberta } from "./alberta";
import { planDowns, planMoor, planRidge, planStrand } from "./country";
import { planDovezave } from "./dovezave";
import { planGeffen } from "./geffen";
import { CELL_GAP, type GroundPlan, reachable } from "./ground-plan";
import { planIzlude } from "./izlude";
import { planPayon } from "./payon";
import { planField } from "./prt-fild08";
import { planClockworks, planInn } from "./rooms";

const LAYOUTS: Record<string, () => GroundPlan> = {
	dovezave: planDovezave,
	prt_fild08: planField,
	izlude: planIzlude,
	payon: planPayon,
	alberta: planAlberta,
	geffen: planGeffen,
	prt_fild09: planStrand,
	pay_fild01: planRidge,
	pay_fild08: planDowns,
	gef_fild00: planMoor,
	prt_in: planInn,
	gef_in01: planClockworks,
};

/** Shelves of rock and walled-in yards that nobody can walk to are closed, or creatures would live there out of reach. */
function closePockets(plan: GroundPlan): GroundPlan {
	const [x, y] = (PLACES[plan.name] as Place).arrival;
	const within = reachable(plan, x, y);
	for (let cell = 0; cell < plan.access.length; cell++)
		if (!within.has(cell)) {
			const [cx, cy] = [cell % plan.width, Math.floor(cell / plan.width)];
			if (plan.isOpen(cx, cy)) plan.close(cx, cy, CELL_GAP);
		}
	return plan;
}

export const PLANS: Record<string, () => GroundPlan> = Object.fromEntries(
	Object.entries(LAYOUTS).map(([map, layOut]) => [map, () => closePockets(layOut())]),
);
