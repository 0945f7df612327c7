// Asynchronous work often outlives what it was started for: a character's stay, a map, a link. It takes a stamp when
// it starts and asks the stamp, after every wait, whether its result still counts.

/** True as long as the era that gave it goes on. */
export type Stamp = () => boolean;

export class Era {
	/** Counts up with every new era; peers that number their messages by it read it here. */
	number = 0;

	/** Ends the era before, and with it the worth of all its stamps. */
	begin(): Stamp {
		this.number += 1;
		return this.stamp();
	}

	stamp(): Stamp {
		const then = this.number;
		return () => this.number === then;
	}
}
