// What the app brings along when the rest comes in packs: the capital with its surroundings. Everywhere else is a region
// of its own.

export const FIRST_MAPS = ["dovezave", "prt_fild08", "prt_fild09", "prt_in"];

export interface Region {
	id: string;
	title: string;
	maps: string[];
}

/** Each town with the fields that lead there. */
export const REGIONS: Region[] = [
	{ id: "izlude", title: "Izlude", maps: ["izlude"] },
	{ id: "payon", title: "Payon", maps: ["payon", "pay_fild01"] },
	{ id: "alberta", title: "Alberta", maps: ["alberta", "pay_fild08"] },
	{ id: "geffen", title: "Geffen", maps: ["geffen", "geffen_in", "gef_in01", "gef_fild00"] },
	{ id: "morocc", title: "Morocc", maps: ["morocc", "moc_fild01"] },
	{ id: "aldebaran", title: "Aldebaran", maps: ["aldebaran", "prt_fild01"] },
	{ id: "yuno", title: "Yuno", maps: ["yuno", "yuno_fild01"] },
];

export const STARTERS = [
	{ id: "starter_maps", title: "Peta permulaan", prefixes: ["assets/hv/maps/"] },
	{ id: "starter_shared", title: "Model dan tekstur", prefixes: ["assets/hv/map_shared/"] },
	{ id: "starter_actors", title: "Monster dan NPC", prefixes: ["assets/hv/raw/actors/", "assets/hv/raw/monsters/"] },
	{ id: "starter_audio", title: "Muzik dan bunyi", prefixes: ["assets/audio/"] },
];
