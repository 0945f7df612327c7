// One thing that was measured, beside what it is held against.

export interface Measured {
	name: string;
	value: number;
	unit: string;
	/** The same work done by the reference, or the goal, in the same unit. */
	reference: number;
}
