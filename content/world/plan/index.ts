// Every map's plan by its name.
import { planChimering } from "./chimering";
import { planDowns, planMoor, planRidge, planStrand } from "./country";
import { planDovezave } from "./dovezave";
import { planFernhold } from "./fernhold";
import type { GroundPlan } from "./ground-plan";
import { planGullhaven } from "./gullhaven";
import { planField } from "./prt-fild08";
import { planClockworks, planInn } from "./rooms";
import { planSaffronQuay } from "./saffron-quay";

export const PLANS: Record<string, () => GroundPlan> = {
	dovezave: planDovezave,
	prt_fild08: planField,
	gullhaven: planGullhaven,
	fernhold: planFernhold,
	saffron_quay: planSaffronQuay,
	chimering: planChimering,
	samphire_strand: planStrand,
	mossback_ridge: planRidge,
	cider_downs: planDowns,
	heather_moor: planMoor,
	copper_kettle: planInn,
	clockworks: planClockworks,
};
