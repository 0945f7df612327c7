// What the name of an item says about its looks, and what its number decides where the name is silent.

import type { Material } from "../../drawing/materials";
import type { Bench } from "../drawing/bench";
import { cloth, metal } from "../drawing/stuffs";

/**
 * Turns an item's number and name into repeatable choices of form, colour and stuff for a design
 * to draw with. The number seeds a stream of draws, and the name is cut into words that are looked
 * up in the tables here. Where the name may decide, the draw is made first and a known word then
 * overrides it, so a telling name does not shift the draws that follow. Every draw moves the one
 * shared state on, so an item keeps its looks only while its design asks in the same order.
 */
const COLOURS: Record<string, string> = {
	red: "#d8453f",
	crimson: "#b62f45",
	scarlet: "#d8453f",
	bloody: "#a92f3c",
	blood: "#a92f3c",
	orange: "#ee8b34",
	yellow: "#f0c53c",
	gold: "#e0ad45",
	golden: "#e0ad45",
	green: "#5fae4e",
	emerald: "#3fa872",
	jade: "#4fae86",
	blue: "#4384d6",
	azure: "#4fb0d8",
	sapphire: "#3d6fd0",
	navy: "#3a4d86",
	purple: "#8d5cc0",
	violet: "#8d5cc0",
	plum: "#7d4a8c",
	amethyst: "#9a62c8",
	pink: "#ee92a8",
	rose: "#d9627c",
	white: "#f2eee2",
	pearl: "#efe6e2",
	black: "#4a4456",
	dark: "#4f4662",
	shadow: "#4f4662",
	grey: "#8f8c98",
	gray: "#8f8c98",
	silver: "#c8d3de",
	brown: "#9a6a3c",
	straw: "#ecca74",
	ruby: "#d13a56",
	topaz: "#efb03e",
	opal: "#d9e6e4",
	fire: "#e8632c",
	flame: "#e8632c",
	burning: "#e8632c",
	ice: "#8ad2ee",
	frozen: "#8ad2ee",
	frost: "#8ad2ee",
	water: "#4a9fd6",
	aqua: "#4fc0cc",
	wind: "#7fcfa2",
	earth: "#a67c48",
	holy: "#f3e3a4",
	poison: "#8aa83c",
	cursed: "#6f4a80",
	coal: "#4a4456",
	moonsilver: "#cfd9ea",
	moonstone: "#cfd6ee",
	sunstone: "#f0a83c",
	sunroot: "#ee8b34",
	emperium: "#f0c53c",
	oridecon: "#b48fd8",
	milk: "#f2eee2",
	fox: "#dd7d3c",
	wolf: "#8f93a6",
	sea: "#58b8b0",
	rime: "#8ad2ee",
	ember: "#e8632c",
	storm: "#6a74c8",
	nature: "#5fae4e",
	royal: "#e0ad45",
};

/**
 * Blades ask here before COLOURS, so a word may stand in both: silver gives a blade #d3dde6, while
 * colour() gives #c8d3de.
 */
const METALS: Record<string, string> = {
	iron: "#98a3b0",
	steel: "#c3cfdc",
	silver: "#d3dde6",
	gold: "#e0ad45",
	golden: "#e0ad45",
	bronze: "#b98548",
	copper: "#c97b4a",
	brass: "#d0a54a",
	mythril: "#8fc6d8",
	crystal: "#a6dcec",
	bone: "#e9dfc4",
	stone: "#a39b94",
	wooden: "#a8743f",
};

const DYES = [
	"#b8473f",
	"#c9743a",
	"#d6a53c",
	"#6f9a48",
	"#3f8a7c",
	"#4a78b4",
	"#5a5aa2",
	"#8a5a9c",
	"#b85a7c",
	"#7a5a44",
	"#54617a",
	"#e6dcc4",
];
/** Words that speak of a form by another name, or of several. */
const FORMS: Record<string, string> = {
	grape: "grapes",
	berry: "grapes",
	lemon: "orange",
	peach: "orange",
	plum: "berry",
	bread: "loaf",
	toast: "loaf",
	biscuit: "bun",
	cookie: "bun",
	donut: "ring",
	pie: "cake",
	lollipop: "stick",
	chocolate: "heart",
	cream: "ice",
	sabre: "sabre",
	cutlass: "sabre",
	curved: "sabre",
	katana: "sabre",
	falchion: "sabre",
	rapier: "straight",
	claymore: "straight",
	avenger: "straight",
	serpent: "wavy",
	ember: "wavy",
	spear: "leaf",
	javelin: "leaf",
	pike: "lance",
	billhook: "hook",
	morning: "star",
	blossom: "leaf",
	birch: "leaf",
	moonlit: "moon",
	wolf: "fox paw",
	fox: "paw",
	bear: "paw",
	boar: "paw",
	bat: "wing",
	owl: "eye",
	frog: "eye",
	ghost: "skull",
	imp: "flame",
	golem: "skull",
	poring: "jelly",
	pipkin: "wing",
	honeybuzz: "wing",
	reedhopper: "eye",
	stumpling: "leaf",
	snail: "grub",
	thornroll: "star",
	snapbloom: "leaf",
	capling: "mushroom",
	duskwing: "wing",
	wisp: "flame",
	squire: "skull",
	fabre: "grub",
	spider: "star",
	crab: "star",
	beetle: "grub",
	snake: "leaf",
	wool: "knit",
	sailor: "beret",
	shell: "fan",
	pearl: "round",
	rosary: "cross",
	apprentice: "line",
	chapel: "cross",
	forester: "feather",
};
const BLADES = ["#c3cfdc", "#a9b7c6", "#d9d2c0", "#b4a8c8", "#9cc0cc", "#c9a26a", "#8d97aa", "#d0b0ac"];
const HILTS = ["#e0ad45", "#b98548", "#98a3b0", "#c97b4a", "#5f8f9c", "#a4506a"];

export class Whim {
	private state: number;
	private readonly words: readonly string[];

	constructor(id: number, name: string) {
		// Spreads neighbouring numbers far apart: 1 starts at 2654435761, 2 at 1013904226.
		// Math.imul keeps the low 32 bits exact where a plain product could round them away.
		this.state = Math.imul(id, 2654435761) >>> 0;
		// Only whole words count, so table keys must be lower-case letters. "Wolf's Cap +2"
		// becomes wolf, s, cap and an empty word, which matches nothing.
		this.words = name.toLowerCase().split(/[^a-z]+/);
	}

	chance(): number {
		// The step is odd, so the state passes through all 32-bit values before it repeats; a
		// start of 0 is no special case.
		this.state = (this.state + 0x6d2b79f5) >>> 0;
		let t = Math.imul(this.state ^ (this.state >>> 15), this.state | 1);
		t ^= t + Math.imul(t ^ (t >>> 7), t | 61);
		// Dividing by 2 to the 32nd keeps the result below 1, on which pick() relies to stay
		// inside its list.
		return ((t ^ (t >>> 14)) >>> 0) / 4294967296;
	}

	pick<T>(list: readonly T[]): T {
		// The list needs at least one entry, since an empty one would give undefined. Of 12 dyes,
		// a draw of 0.5 takes index 6.
		return list[Math.floor(this.chance() * list.length)];
	}

	between(low: number, high: number): number {
		return low + (high - low) * this.chance();
	}

	/** The form that the name speaks of, else one of the list. */
	form<Form extends string>(forms: readonly Form[]): Form {
		// Drawn even if a word decides. The earliest matching word wins; if it speaks of several
		// forms, the order of the list decides.
		const drawn = this.pick(forms);
		return (
			this.words
				.map((word) => forms.find((form) => form === word || FORMS[word]?.split(" ").includes(form)))
				.find(Boolean) ?? drawn
		);
	}

	private said(colours: Record<string, string>): string | undefined {
		// Own keys only, or a word like "constructor" would find what every object inherits.
		for (const word of this.words) if (Object.hasOwn(colours, word)) return colours[word];
		return undefined;
	}

	/** The colour that the name speaks of, else one of the list. */
	colour(list: readonly string[] = DYES): string {
		const drawn = this.pick(list);
		return this.said(COLOURS) ?? drawn;
	}

	/** A second colour, whatever the name says. */
	trim(list: readonly string[] = DYES): string {
		return this.pick(list);
	}

	blade(): Material {
		const drawn = this.pick(BLADES);
		// A metal anywhere in the name beats a colour before it: "bloody iron" is iron, not red.
		return metal(this.said(METALS) ?? this.said(COLOURS) ?? drawn);
	}

	hilt(): Material {
		return metal(this.pick(HILTS));
	}

	grip(): Material {
		return cloth(this.pick(["#8a5636", "#5d4038", "#7a3f42", "#3f5a6a", "#54617a", "#6a7a44"]));
	}
}

/** Draws one kind of thing. */
export type Design = (b: Bench, w: Whim) => void;
