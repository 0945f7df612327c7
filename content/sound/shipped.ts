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

interface Track {
	piece: string;
	/** The name in the map music table. */
	track: string;
	/** The client plays two tracks under names of their own. */
	file?: string;
	maps: string[];
}

const numbered = (name: string, from: number, to: number): string[] =>
	Array.from({ length: to - from + 1 }, (_, index) => `${name}${String(from + index).padStart(2, "0")}`);

export const TITLE_FILE = "hv_title.mp3";

export const TRACKS: Track[] = [
	{ piece: "capital", track: "08.mp3", file: "dovezave_bgm.mp3", maps: ["dovezave", "prt_in"] },
	{ piece: "fields", track: "12.mp3", file: "streamside_bgm.mp3", maps: numbered("prt_fild", 0, 11) },
	{ piece: "seaside", track: "26.mp3", maps: ["izlude"] },
	{ piece: "mountain", track: "14.mp3", maps: ["payon"] },
	{ piece: "forest", track: "36.mp3", maps: numbered("pay_fild", 1, 11) },
	{ piece: "cave", track: "66.mp3", maps: [...numbered("pay_dun", 0, 4), ...numbered("prt_maze", 1, 3)] },
	{
		piece: "inn",
		track: "52.mp3",
		maps: ["izlude_in", "geffen_in", "alberta_in", "payon_in01", "payon_in02", "payon_in03"],
	},
];
