// One measured figure of ours, beside what it is held against.

export interface Figure {
	name: string;
	value: number;
	unit: string;
	/** The same work done by the reference, or the goal, in the same unit. */
	reference: number;
}
