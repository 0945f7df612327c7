/** Plain data that shares nothing with what it was copied from. */
export const copyOf = <T>(value: T): T => JSON.parse(JSON.stringify(value));
