// What can befall a body. The client shows the first kind one at a time and the second together, by these numbers.

/** Who is in one of these can do nothing. */
export const BODY_STATES = { stone: 1, freeze: 2, stun: 3, sleep: 4 } as const;
export const HEALTH_BITS = { poison: 1, curse: 2, silence: 4 } as const;

export type BodyState = keyof typeof BODY_STATES;
export type HealthBit = keyof typeof HEALTH_BITS;
export type Ailment = BodyState | HealthBit;

/** Milliseconds, where no skill says otherwise. */
export const USUALLY_LASTS: Record<Ailment, number> = {
	stone: 8000,
	freeze: 6000,
	stun: 3000,
	sleep: 8000,
	poison: 20_000,
	curse: 15_000,
	silence: 15_000,
};

export const holdsStill = (ailment: Ailment): ailment is BodyState => Object.hasOwn(BODY_STATES, ailment);

/** Bits of what a figure carries or hides behind, as the client draws them. */
export const OPTION = { sight: 1, hidden: 2, falcon: 16, riding: 32, wedding: 4096, ruwach: 8192 } as const;
export const CART_OPTIONS = [8, 128, 256, 512, 1024] as const;
