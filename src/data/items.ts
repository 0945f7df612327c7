// What the client knows of an item by its number.

export interface ItemDefinition {
	id: number;
	name: string;
	type: string;
	icon?: string;
	weight?: number;
	desc?: string;
	[detail: string]: unknown;
}

export interface ItemDatabase {
	get(id: number | string): ItemDefinition | null;
}
