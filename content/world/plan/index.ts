// Every map's plan by its name.

import { planAlberta } from "./alberta";
import { planDowns, planMoor, planRidge, planStrand } from "./country";
import { planDovezave } from "./dovezave";
import { planGeffen } from "./geffen";
import type { GroundPlan } from "./ground-plan";
import { planIzlude } from "./izlude";
import { planPayon } from "./payon";
import { planField } from "./prt-fild08";
import { planClockworks, planInn } from "./rooms";

export const PLANS: Record<string, () => GroundPlan> = {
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
