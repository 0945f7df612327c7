// The skills of a character that belongs to no account, and the actions and emotes that everybody has. Feature modules
// add their own actions to the end of the list.

export interface DemoSkill {
	/**
	 * A short job prefix, an underscore and a name, in the same form as the ids of CatalogSkill.
	 * Each occurs once in the list below, and a new one must not repeat another.
	 */
	id: string;
	name: string;
	/**
	 * A bare file name without a folder. In the list below it is the id with ".png" added, but
	 * nothing derives it, so whoever renames an id has to decide about the picture as well.
	 */
	icon: string;
	/** "Novice" skills have a page of their own. */
	job: string;
	/**
	 * One flat cost, as these skills have no levels; CatalogSkill can hold a cost for each level
	 * instead. 0 does not mark a passive skill: Trick Dead is active and costs nothing, so tell
	 * the two apart by the type.
	 */
	sp: number;
	/**
	 * The same two words that CatalogSkill uses. Here it is required, so a reader needs no
	 * fallback for a skill without one.
	 */
	type: "Active" | "Passive";
	/**
	 * Text for the player and nothing more. Numbers in it are written by hand: First Aid names its
	 * 3 SP here and again in sp, so a change of cost touches both. Figures such as Bash's 130%
	 * have no field of their own, and editing them changes only the words.
	 */
	desc: string;
}

/**
 * Describes an action without performing it: there is no function here that carries it out, so the
 * id is what ties an entry to its behaviour. isListed is a method and not a flag because its
 * answer may change while the game runs. It is optional and none of the common actions has it, so
 * a reader must allow for its absence.
 */
export interface GameAction {
	/**
	 * Has to be unique among all actions, those added by feature modules included. Turns begin
	 * with "turn_" and emotes with "emote_", which keeps them apart from the skills' job prefixes.
	 */
	id: string;
	name: string;
	/**
	 * Cannot be worked out from the id: "turn_left" goes with "act_turn_l.png" and "emote_heart"
	 * with "act_heart.png". Each entry therefore names its file in full.
	 */
	icon: string;
	/**
	 * A closed set, so a misspelt category does not compile. A module that brings a new kind of
	 * action has to add the word here first. The common actions use all five.
	 */
	category: "Posture" | "Combat" | "Interaction" | "Direction" | "Emote";
	desc: string;
	/** False while it would do nothing, or only what another one does better. */
	isListed?(): boolean;
}

/**
 * Skills of one job stand together, with the Novice ones first and the Wizard's before the Mage's,
 * so the order is neither alphabetical nor that of a career. The entries hold no level, range or
 * requirement; code that needs those has to work with CatalogSkill or bring its own values. The
 * list is readonly to the type checker only and is not frozen at run time.
 */
export const demoSkills: readonly DemoSkill[] = [
	{
		id: "nv_basic",
		name: "Basic Skill",
		icon: "nv_basic.png",
		job: "Novice",
		sp: 0,
		type: "Passive",
		desc: "Fundamental Novice training. Required for trade, emotes, and sitting.",
	},
	{
		id: "nv_firstaid",
		name: "First Aid",
		icon: "nv_firstaid.png",
		job: "Novice",
		sp: 3,
		type: "Active",
		desc: "Consumes 3 SP to immediately restore 5 HP to yourself.",
	},
	{
		id: "nv_trickdead",
		name: "Trick Dead",
		icon: "nv_trickdead.png",
		job: "Novice",
		sp: 0,
		type: "Active",
		desc: "Feigns death on the ground to immediately drop all monster aggro.",
	},
	{
		id: "wz_stormgust",
		name: "Storm Gust",
		icon: "wz_stormgust.png",
		job: "Wizard",
		sp: 78,
		type: "Active",
		desc: "Calls forth a violent blizzard dealing devastating water magic damage in a large area with chance to freeze.",
	},
	{
		id: "wz_jupitel",
		name: "Jupitel Thunder",
		icon: "wz_jupitel.png",
		job: "Wizard",
		sp: 38,
		type: "Active",
		desc: "Hurls a concentrated ball of electricity dealing 7 rapid hits of lightning damage and knocking back target.",
	},
	{
		id: "wz_lord",
		name: "Lord of Vermilion",
		icon: "wz_lord.png",
		job: "Wizard",
		sp: 74,
		type: "Active",
		desc: "Summons a torrential thunderstorm of lethal lightning across a massive area dealing devastating AOE damage.",
	},
	{
		id: "wz_meteorstorm",
		name: "Meteor Storm",
		icon: "wz_meteorstorm.png",
		job: "Wizard",
		sp: 60,
		type: "Active",
		desc: "Causes flaming meteors to crash down from the sky, exploding into fierce bursts of fire damage.",
	},
	{
		id: "wz_sightrasher",
		name: "Sightrasher",
		icon: "wz_sightrasher.png",
		job: "Wizard",
		sp: 35,
		type: "Active",
		desc: "Shoots fireballs outward in 8 directions from Sight, damaging and knocking back all nearby foes.",
	},
	{
		id: "wz_frostnova",
		name: "Frost Nova",
		icon: "wz_frostnova.png",
		job: "Wizard",
		sp: 45,
		type: "Active",
		desc: "Creates an explosive burst of frost around the caster with high chance to freeze adjacent enemies.",
	},
	{
		id: "wz_quagmire",
		name: "Quagmire",
		icon: "wz_quagmire.png",
		job: "Wizard",
		sp: 15,
		type: "Active",
		desc: "Transforms the ground into sticky mud, drastically slowing enemy movement speed.",
	},
	{
		id: "wz_heavendrive",
		name: "Heaven's Drive",
		icon: "wz_heavendrive.png",
		job: "Wizard",
		sp: 36,
		type: "Active",
		desc: "Impales enemies from below with massive spikes of earth, hitting even hidden targets.",
	},
	{
		id: "mg_firebolt",
		name: "Fire Bolt",
		icon: "mg_firebolt.png",
		job: "Mage",
		sp: 30,
		type: "Active",
		desc: "Conjures scorching flame bolts from above to deal heavy single-target fire magic damage.",
	},
	{
		id: "mg_coldbolt",
		name: "Cold Bolt",
		icon: "mg_coldbolt.png",
		job: "Mage",
		sp: 30,
		type: "Active",
		desc: "Rains piercing icicles from the sky, dealing 10 rapid hits of water magic damage.",
	},
	{
		id: "mg_lightningbolt",
		name: "Lightning Bolt",
		icon: "mg_lightningbolt.png",
		job: "Mage",
		sp: 30,
		type: "Active",
		desc: "Strikes a single foe with 10 electric bolts from the heavens.",
	},
	{
		id: "mg_soulstrike",
		name: "Soul Strike",
		icon: "mg_soulstrike.png",
		job: "Mage",
		sp: 18,
		type: "Active",
		desc: "Summons phantom spirits to strike rapidly, dealing ghost-element magic damage.",
	},
	{
		id: "mg_safetywall",
		name: "Safety Wall",
		icon: "mg_safetywall.png",
		job: "Mage",
		sp: 35,
		type: "Active",
		desc: "Creates a mystical barrier on the ground that completely blocks physical melee attacks.",
	},
	{
		id: "mg_energycoat",
		name: "Energy Coat",
		icon: "mg_energycoat.png",
		job: "Mage",
		sp: 30,
		type: "Active",
		desc: "Envelops the caster in a psychic barrier that consumes SP to absorb incoming damage.",
	},
	{
		id: "mg_srecovery",
		name: "Increase SP Recovery",
		icon: "mg_srecovery.png",
		job: "Mage",
		sp: 0,
		type: "Passive",
		desc: "Enhances natural SP regeneration and boosts SP potion effectiveness.",
	},
	{
		id: "sm_bash",
		name: "Bash",
		icon: "sm_bash.png",
		job: "Swordman",
		sp: 8,
		type: "Active",
		desc: "A powerful strike delivering 130% physical damage with a chance to stun.",
	},
	{
		id: "sm_magnum",
		name: "Magnum Break",
		icon: "sm_magnum.png",
		job: "Swordman",
		sp: 15,
		type: "Active",
		desc: "Unleashes a fierce fiery blast dealing fire damage to all monsters in 3.5m radius.",
	},
	{
		id: "al_heal",
		name: "Heal",
		icon: "al_heal.png",
		job: "Acolyte",
		sp: 13,
		type: "Active",
		desc: "Channels divine holy light to heal HP.",
	},
	{
		id: "al_incagi",
		name: "Increase AGI",
		icon: "al_incagi.png",
		job: "Acolyte",
		sp: 18,
		type: "Active",
		desc: "Boosts Agility and movement speed by +25% for 30 seconds.",
	},
	{
		id: "ac_double",
		name: "Double Strafe",
		icon: "ac_double.png",
		job: "Archer",
		sp: 12,
		type: "Active",
		desc: "Fires two swift arrows simultaneously to deal 180% damage.",
	},
	{
		id: "mc_mammonite",
		name: "Mammonite",
		icon: "mc_mammonite.png",
		job: "Merchant",
		sp: 5,
		type: "Active",
		desc: "Burns 100 Zeny to strike a devastating blow delivering 150% physical damage.",
	},
];

/**
 * The first two turns are relative and the last two absolute. At 45 degrees a step, eight presses
 * of "turn_left" make a full circle and four lead from south to north, while "turn_north" gets
 * there at once from anywhere. The type forbids pushing to this list, so a longer one can be had
 * by spreading it into a new array. What a description promises, such as the dice's 1 to 6, has to
 * be kept by the code that acts on the id.
 */
export const commonActions: readonly GameAction[] = [
	{
		id: "sit",
		name: "Sit / Stand",
		icon: "act_sit.png",
		category: "Posture",
		desc: "Toggles sitting posture. Sitting doubles natural HP & SP recovery rate.",
	},
	{
		id: "attack",
		name: "Auto Attack",
		icon: "act_attack.png",
		category: "Combat",
		desc: "Automatically targets and engages the closest hostile monster.",
	},
	{
		id: "loot",
		name: "Pick Up",
		icon: "act_loot.png",
		category: "Interaction",
		desc: "Gathers dropped items or loot within your pickup radius.",
	},
	{
		id: "turn_left",
		name: "Turn Left",
		icon: "act_turn_l.png",
		category: "Direction",
		desc: "Rotates character orientation 45 degrees counter-clockwise.",
	},
	{
		id: "turn_right",
		name: "Turn Right",
		icon: "act_turn_r.png",
		category: "Direction",
		desc: "Rotates character orientation 45 degrees clockwise.",
	},
	{
		id: "turn_south",
		name: "Face South",
		icon: "act_turn_s.png",
		category: "Direction",
		desc: "Turns character directly south facing towards the camera.",
	},
	{
		id: "turn_north",
		name: "Face North",
		icon: "act_turn_n.png",
		category: "Direction",
		desc: "Turns character directly north facing away from the camera.",
	},
	{
		id: "emote_heart",
		name: "Emote: Heart",
		icon: "act_heart.png",
		category: "Emote",
		desc: "Expresses romantic affection with a floating red heart.",
	},
	{
		id: "emote_sweat",
		name: "Emote: Sweat",
		icon: "act_sweat.png",
		category: "Emote",
		desc: "Expresses anxiety or nervousness with a blue sweat drop.",
	},
	{
		id: "emote_angry",
		name: "Emote: Anger",
		icon: "act_angry.png",
		category: "Emote",
		desc: "Expresses frustration or anger with a red anger cross.",
	},
	{
		id: "emote_dice",
		name: "Emote: Dice",
		icon: "act_dice.png",
		category: "Emote",
		desc: "Rolls a random casino dice number from 1 to 6.",
	},
];
