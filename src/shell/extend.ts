// How a later module puts itself in front of a method that an earlier one owns.

type Method<T> = { [K in keyof T]-?: T[K] extends ((...values: never[]) => unknown) | undefined ? K : never }[keyof T];

/** The newest form runs first and decides whether `next`, the form before it, sees the call. */
export function extend<T extends object, K extends Method<T>>(target: T, name: K, form: (next: T[K]) => T[K]): void {
	target[name] = form(target[name]);
}
