// What a new character can be: the choices of its window, and what it begins with.

import { drawPreset, type StatRecord } from "./stat-axes";

export interface CreateState {
	/** Counted from 0. */
	slotIndex: number;
	name: string;
	gender: "Male" | "Female";
	hairStyleIndex: number;
	hairColorIndex: number;
	destination: string;
	stats: StatRecord;
}

export const HAIR_STYLES = [
	"Style 1 (Classic)",
	"Style 2 (Spiky)",
	"Style 3 (Braid)",
	"Style 4 (Ponytail)",
	"Style 5 (Wild)",
	"Style 6 (Gentle)",
	"Style 7 (Bandana)",
	"Style 8 (Crown)",
];
export const HAIR_COLORS = [
	"Natural Brown",
	"Golden Blonde",
	"Lilac Violet",
	"Chestnut Brown",
	"Emerald Green",
	"Mystic Blue",
	"Silver White",
	"Ruby Red",
];
export const NAMES = [
	"Valkyrie",
	"PoringHunter",
	"AmbrelHero",
	"KafraGuard",
	"AuraNovice",
	"ShadowChaser",
	"RuneMaster",
	"DovezaveKnight",
	"OdinSeeker",
	"Fenrir",
	"LokiRogue",
	"ThorWarrior",
	"FreyaBless",
];
export const START_MAP = "prt_fild08";

export const newCharacter = (slotIndex: number): CreateState => ({
	slotIndex,
	name: "",
	gender: "Male",
	hairStyleIndex: 0,
	hairColorIndex: 0,
	destination: START_MAP,
	stats: drawPreset(Math.random()),
});

/** Only what the gateway takes in a name is kept of what the player types. */
export const cleanName = (text: string): string => text.replace(/[^A-Za-z0-9_]/g, "");

/** Why a character can't be called so, if it can't. */
export function nameComplaint(name: string): string | undefined {
	if (name.length < 4) return "Nama watak sekurang-kurangnya 4 huruf!";
	return cleanName(name) === name ? undefined : "Nama watak hanya boleh huruf, nombor & _";
}

/** The new character as the gateway takes it. */
export const creationRequest = (state: CreateState) => ({
	slot: state.slotIndex,
	name: state.name.trim(),
	hairStyle: state.hairStyleIndex + 1,
	hairColor: state.hairColorIndex,
	sex: state.gender === "Female" ? "F" : "M",
	destination: state.destination || START_MAP,
	stats: state.stats,
});
