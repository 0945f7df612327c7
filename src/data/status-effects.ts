// What the client shows of a status that the map server reports: its name, its icon, and the colour it gives the actor.

export interface StatusMetadata {
	/**
	 * Not unique: 60 and 108 are both "Sacrifice", and 200 and 201 are both "Close Confine". Tell
	 * statuses apart by number.
	 */
	name: string;
	/** Icon file of the skill that causes it. */
	icon: string;
	/**
	 * Present only when true, like hidden below; a helpful status lacks the key and does not hold
	 * false.
	 */
	debuff?: true;
	/** A picture of its own below hv/status/. */
	statusIcon?: string;
	/** Red, green and blue, by which the actor's colour is multiplied. */
	tint?: readonly [red: number, green: number, blue: number];
	/** Never among the player's own status icons. */
	hidden?: true;
}

/**
 * Lends its icon to a status whose entry in NAMES gives no skill, such as Cloaking, so that icon
 * is never empty.
 */
const NO_SKILL = "nv_basic";

/** Ten a line; the first number stands before them. A skill that causes a status follows its name. */
const NAMES = `
0: Provoke sm_provoke, Endure sm_endure, Twohand Quicken kn_twohandquicken, Concentration ac_concentration, Hiding tf_hiding, Cloaking, Enchant Poison as_enchantpoison, Poison React as_poisonreact, Quagmire wz_quagmire, Angelus al_angelus
10: Blessing al_blessing, Signum Crucis al_crucis, Increase Agility al_incagi, Decrease Agility al_decagi, Slow Poison pr_slowpoison, Impositio Manus pr_impositio, Suffragium pr_suffragium, Aspersio pr_aspersio, Sacrament pr_benedictio, Kyrie Eleison pr_kyrie
20: Magnificat pr_magnificat, Gloria pr_gloria, Lex Aeterna pr_lexaeterna, Adrenaline Rush bs_adrenaline, Weapon Perfection bs_weaponperfect, Power-Thrust bs_overthrust, Maximize Power bs_maximize, Riding kn_riding, Falcon ht_blitzbeat, Play Dead nv_trickdead
30: Loud Voice mc_loud, Energy Coat mg_energycoat, Brokenarmor, Brokenweapon, Illusion, Weight 50%+, Weight 90%+, Quick Hands I, Quick Hands II, Quick Hands III
40: Atthaste Infinity, Speed Potion, Long Stride, Counter Attack kn_autocounter, Venom Splasher as_splasher, Ankle Snare ht_anklesnare, Postdelay, Noaction, Impossiblepickup, Barrier
50: Divest Weapon rg_stripweapon, Divest Shield rg_stripshield, Divest Armor rg_striparmor, Divest Helm rg_striphelm, Coated Weapon, Coated Shield, Coated Armor, Coated Helm, Auto Guard cr_autoguard, Reflect Shield cr_reflectshield
60: Sacrifice cr_devotion, Providence cr_providence, Defender cr_defender, Magic Rod sa_magicrod, Weapon Element, Hindsight sa_autospell, Hallowed Ground, Masked, Spear Quicken cr_spearquicken, Playing ba_musicalstrike
70: Whistling ba_pangvoice, Quick Tune, Old Poem, Orchard Song, Humming, Slow Waltz, Lucky Kiss, At Your Service, Pedlar's Tune, Market Noise
80: Drum Roll, Ring of Iron, Quiet Hall, Deep Well, Evening Hymn bd_lullaby, Root mo_bladestop, Fury mo_explosionspirits, Steel Body mo_steelbody, Guillotine Fist mo_extremityfist, Combo mo_chaincombo
90: Fire Element sa_flamelauncher, Water Element sa_frostweapon, Wind Element sa_lightningloader, Earth Element sa_seismicweapon, Magic Attack, Stop, Weapon Breaker, Propertyundead, Power Up, Agility Up
100: Siege, Invisible as_grimtooth, First Signs, Aura Blade, Parrying, Spear Focus, Deep Breath, Frenzy, Sacrifice, Gospel
110: Assumption, Basilica, Land Blessing sa_landprotector, Mystic Power, Deadly Poison, True Sight ht_detecting, Wind Walk, Shattered Guard, Spirit Bond mo_callspirits, Steady Heart
120: Cart Boost mc_cartrevolution, Chasewalk, Returned Blow, String Puller, Puppet, Jointbeat, Mindbreaker, Memorize, Fog Wall, Spiderweb
130: Baby we_baby, Weapon Ward, Kindled, Soft Landing, Auto Berserk am_berserkpitcher, Running, Spurt, Tumbling, Ready Storm, Ready Down
140: Ready Turn, Ready Counter, Dodge Ready, Spirit Link, Warm Light al_holylight, Sun Comfort, Moon Comfort, Star Comfort, Fusion, Tempered Skin bs_skintemper
150: Sturdy Frame, Long Memory mg_srecovery, Second Wind sm_recovery, Blade Oil, Moon Watch, Day Watch, Star Watch, Sprint Start, Adrenaline Share bs_adrenaline2, High Jump
160: Berry Glow, Onehand Quicken kn_onehand, Sea Legs, Soft Step, Steady Aim, Stone Skin mg_stonecurse, Warm Cloak, Dry Boots, Night Eyes ac_owl, Keen Ears
170: Strong Coffee, Cold Bath, Good Sleep, Light Purse, Full Stomach, Songbird, Old Friend, Fair Wind, Tail Wind, Head Wind sa_violentgale
180: Clear Sky, Harvest Luck, Lantern Light, Open Road, Fresh Paint, Clean Slate, Borrowed Time, Thin Ice, Overthrustmax, Suspended Blow
190: Lent Strength, Shared Breath, Quick Study, Even Temper, Shield Reflex cr_shieldcharge, Stone Wall, Heavy Rain, Dust Veil, Small World cr_shrink, Wink of Charm dc_winkcharm
200: Close Confine rg_closeconfine, Close Confine rg_closeconfine, Tiny Flame, Deep Focus, Madness Cancel, Coin Flip, Steady Barrel, Dust Shot, Haze, Smoke
210: Gathering Storm wz_jupitel, Nj Suiton, Mirror Image, Shadow Step, Still Water sa_deluge, Hidden Fire sa_volcano, Paper Charm, Bonus Vigour, Bonus Spirit, Bonus Reach
220: Merchant's Blessing, Traveller's Luck, Lucky Charm, Safe Return, Life Insurance, Bubble Gum, Bubbling Luck, Battle Manual, Field Manual, Craft Manual
230: Scholar's Tea, Iron Rations, Festival Mood, Party Spirit, Guild Pride, Guild Aura, Guild Haste, Guild Guard, Guild Glory, Guild Wisdom
240: Warm Welcome, STR Food, AGI Food, VIT Food, INT Food, DEX Food, LUK Food, Hit Food, Flee Food, Attack Food
250: Magic Food, STR Feast, AGI Feast, VIT Feast, INT Feast, DEX Feast, LUK Feast, Hit Feast, Flee Feast, Attack Feast
260: Magic Feast, Cold Resist, Fire Resist, Wind Resist, Earth Resist, Holy Resist, Shadow Resist, Poison Resist, Ghost Resist, Neutral Resist
270: Anodyne, Spark Candy, Slow Burn, Long Life, Calm Sea, Sweet Dreams, Armor Polish, Weapon Polish, Swift Cast, Steady Cast
280: Warm Stone, Cool Stone, Slowcast, Sound Mind, Second Skin, Thick Hide, Criticalwound, Defence Scroll, Attack Scroll, Magic Scroll
290: Haste Scroll, Mender's Scroll, Hunter's Scroll, Pilgrim's Scroll, Lantern Oil, Blessed Bread, Copper Bell, Silver Bell, Golden Bell, Evening Star
300: Morning Star, Noon Star, First Frost, First Snow, First Bloom, First Fruit, Owl's Company, Cat's Company, Fox's Company, Wolf's Company
310: Kettle Steam, Hearth Glow, Ship's Bell, Tide Mark, Salt Air, Mill Wheel, Honey Glaze, Bee Line, Wild Thyme, Dry Wood
320: Knight's Ride, Dragon's Breath, Dragon's Howl, Ancient Rune, Rune of Vigour, Rune of Storms, Rune of Stone, Rune of Luck, Rune of Mending, Rune of Will
330: Holy Oil, Long Prayer, Bell Tower, High Mass, Choir, Candle Line, Quiet Blade, Cloaked Step, Weapon Veil, Poison Coat
340: New Poison, Poison Research, Toxin, Paralyse, Venombleed, Magicmushroom, Deathhurt, Pyrexia, Oblivioncurse, Leechesend
350: White Breath, Frostmisty, Reading, Spellbook, Marshofabyss, Recognised, Stasis, Hunter's Patience, Wolf Dash, Wugbite
360: Camouflage, Acceleration
673: Pushcart mc_pushcart`;

/**
 * Status numbers, as in the three tables below; 8 is Quagmire and 13 Decrease Agility. They are
 * tied to positions in NAMES, so a name inserted in the middle of a line there would move the
 * later ones of that line away from their marks here.
 */
const HARMFUL = new Set([
	0, 8, 11, 13, 22, 32, 33, 34, 35, 36, 50, 51, 52, 53, 86, 95, 97, 125, 126, 129, 199, 211, 282, 286, 342, 343, 344,
	345, 346, 347, 348, 349, 351, 354, 359,
]);
/**
 * Postdelay, Noaction and Impossiblepickup. PICTURED leaves out the same three, with one range
 * ending at 45 and the next starting at 49.
 */
const HIDDEN = new Set([46, 47, 48]);

/**
 * A factor of 1 leaves a channel as it is and 0 removes it. Twohand Quicken, number 2, has [1, 1,
 * 0], which takes the blue away and turns white into yellow; Root, number 85, darkens all three
 * channels to a quarter. A status without an entry gets no tint key at all.
 */
const TINTS = new Map<number, StatusMetadata["tint"]>([
	[2, [1, 1, 0]],
	[25, [1, 0.75, 0.75]],
	[31, [0.5, 0.5, 0.85]],
	[68, [1, 1, 0]],
	[85, [0.25, 0.25, 0.25]],
	[86, [1, 0.75, 0.75]],
	[161, [1, 1, 0]],
	[188, [1, 0.75, 0.75]],
]);

/** First and last of the statuses that have a picture of their own. */
const PICTURED: readonly (readonly [number, number])[] = [
	[0, 39],
	[41, 45],
	[49, 62],
	[64, 68],
	[85, 97],
	[101, 101],
	[120, 130],
	[144, 149],
	[159, 161],
	[188, 188],
	[194, 201],
	[210, 215],
	[241, 270],
	[282, 283],
	[286, 297],
	[342, 361],
];
/**
 * Both ends of a range count, so 39 and 41 are pictured and 40 is not, and a single status is
 * written with its number twice, as 101 is.
 */
const isPictured = (status: number): boolean => PICTURED.some(([from, to]) => status >= from && status <= to);

/**
 * Makes the record for one entry of NAMES. The text gives name and icon, and the number decides
 * the rest through the four tables above.
 */
function read(text: string, status: number): StatusMetadata {
	// The name is taken as short as possible, up to a last word with lower-case letters before an
	// underscore. "Increase Agility al_incagi" splits into "Increase Agility" and al_incagi, while
	// "Play Dead" without a code would be all name. An empty text does not match, and the
	// destructuring would then throw as the module loads, so leave no comma at the end of a line.
	const [, name, skill] = /^(.+?)(?: ([a-z]+_\w+))?$/.exec(text)!;
	// Spreading false adds nothing, so a key appears only where its condition holds. Status 2
	// becomes the name "Twohand Quicken", the icon "kn_twohandquicken.png", the statusIcon
	// "status_2.png" and a tint, without debuff or hidden.
	return {
		name: name!,
		icon: `${skill ?? NO_SKILL}.png`,
		...(HARMFUL.has(status) && { debuff: true }),
		...(isPictured(status) && { statusIcon: `status_${status}.png` }),
		...(TINTS.has(status) && { tint: TINTS.get(status) }),
		...(HIDDEN.has(status) && { hidden: true }),
	};
}

/**
 * Reads NAMES once at load into records by status number. The trim removes the line break after
 * the opening backtick, which would otherwise count as an empty first line. Numbers between 361
 * and 673 have no record, so a lookup can give undefined.
 */
export const statusMetadata: Readonly<Record<string, StatusMetadata>> = Object.fromEntries(
	NAMES.trim()
		.split("\n")
		.flatMap((line) => {
			// Colon and space end the number, and comma and space part the names, so neither pair
			// may occur inside a name.
			const [first, names] = line.split(": ");
			// The place in the line is added to its first number: "Weight 50%+" is the sixth name
			// after 30, so it becomes 30 + 5 = 35. The Number call matters, because "30" + 5 would
			// join to "305".
			return names!.split(", ").map((text, at) => [Number(first) + at, read(text, Number(first) + at)]);
		}),
);
