// One thing that was measured, beside what it is held against.

export interface Measured {
	name: string;
	value: number;
	unit: string;
	/** The same work done by the reference, or the goal, in the same unit. */
	reference: number;
	/** Of a time: how fast the machine was beside it, where others were measured at another moment. */
	pace?: number;
}
