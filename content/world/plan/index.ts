// Every map's plan by its name.
import { planChimering } from "./chimering";
import { planDovezave } from "./dovezave";
import { planFernhold } from "./fernhold";
import type { GroundPlan } from "./ground-plan";
import { planGullhaven } from "./gullhaven";
import { planField } from "./prt-fild08";
import { planSaffronQuay } from "./saffron-quay";

export const PLANS: Record<string, () => GroundPlan> = {
	dovezave: planDovezave,
	prt_fild08: planField,
	gullhaven: planGullhaven,
	fernhold: planFernhold,
	saffron_quay: planSaffronQuay,
	chimering: planChimering,
};
