// Under which names the client finds our sounds, and where each piece of music is heard.

/** File in assets/audio/ → the effect in it. */
export const SOUND_FILES: Record<string, string> = {
	"click.mp3": "click",
	"error.mp3": "error",
	"ef_coin1.mp3": "coin",
	"ef_levelup.mp3": "levelUp",
	"ef_teleportation.mp3": "teleport",
	"se_drink_potion.mp3": "potion",
	"_heal_effect.mp3": "heal",
	"novice_attack.mp3": "swordSwing",
	"novice_attack.wav": "swordSwing",
	"swordman_hit.mp3": "swordHit",
	"swordman_hit.wav": "swordHit",
	"poring_damage.mp3": "jellyHurt",
	"poring_die.mp3": "jellyBurst",
	"skills/begin.wav": "spellBegins",
	"skills/storm.wav": "blizzard",
	"skills/fire.wav": "fire",
	"skills/ice.wav": "ice",
	"skills/meteor.wav": "meteor",
	"skills/lord.wav": "lightning",
	"skills/wall.wav": "wallOfFire",
	"skills/safety.wav": "guardianLight",
};

export const TITLE_FILE = "hv_title.mp3";

interface Track {
	/** The name in the map music table. */
	track: string;
	/** The client plays two tracks under names of their own. */
	file?: string;
	piece: string;
}

/** What is played where, by the mood of a place. */
export const TRACKS = {
	capital: { track: "08.mp3", file: "dovezave_bgm.mp3", piece: "capital" },
	meadow: { track: "12.mp3", file: "streamside_bgm.mp3", piece: "fields" },
	harbour: { track: "26.mp3", piece: "seaside" },
	shore: { track: "28.mp3", piece: "shore" },
	market: { track: "15.mp3", piece: "market" },
	desert: { track: "11.mp3", piece: "desert" },
	canals: { track: "39.mp3", piece: "canals" },
	heights: { track: "40.mp3", piece: "heights" },
	forest: { track: "14.mp3", piece: "forest" },
	bells: { track: "13.mp3", piece: "bells" },
	hills: { track: "36.mp3", piece: "mountain" },
	hearth: { track: "52.mp3", piece: "inn" },
	cave: { track: "66.mp3", piece: "cave" },
	arena: { track: "119.mp3", piece: "arena" },
} satisfies Record<string, Track>;

export type Mood = keyof typeof TRACKS;
