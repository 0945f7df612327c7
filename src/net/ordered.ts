// A list whose order is fixed where it is made, whatever the order in which its members arrive. Features put themselves
// at their place by name; the reader of the list sees who is asked before whom.

export class Ordered<Name extends string, T> {
	private readonly members = new Map<Name, T>();

	constructor(
		private readonly order: readonly Name[],
		private readonly changed: (inOrder: T[]) => void,
	) {}

	set(name: Name, member: T): void {
		this.members.set(name, member);
		this.changed(this.order.flatMap((one) => (this.members.has(one) ? [this.members.get(one)!] : [])));
	}
}
