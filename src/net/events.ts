// What the map server tells: one record a kind, the same over the native link and from the gateway's stream. A feature
// adds its own kinds where it decodes them:
//
//   declare module "./events" {
//     interface ServerEvents { tradeClosed: { result: number; reason: "request" | "cancel" | "complete" } }
//   }

import type { Movement, Position, RandomOption } from "./wire";

/** One item as the server lists it. Which fields a row has depends on the packet it first came with. */
export interface ServerItem {
	/** The server's slot: from 2 in the bag, from 1 in storage. */
	index: number;
	itemId: number;
	typeId: number;
	amount: number;
	/** Where it is worn now, a bit for each place; 0 when it is not worn. */
	wear?: number;
	/** Where it could be worn; for a card, where it fits. */
	location?: number;
	identified: boolean;
	/** From an equipment list, or picked up as equipment. */
	equipment?: boolean;
	/** One item number a card slot; a crafted item carries its maker's mark instead. */
	cards: number[];
	refine?: number;
	bound?: number;
	damaged?: boolean;
	options?: RandomOption[];
	creatorName?: string;
}

/** A row of a shop. Of a bag row that the client does not know, only the index and the price are there. */
export type ShopItem = Partial<ServerItem> & { price: number };

export interface SkillRecord {
	id: number;
	/** The server's bits for what it may be aimed at. */
	inf?: number;
	level?: number;
	sp?: number;
	range2?: number;
	/** Not 0 when a skill point can raise it. */
	upFlag?: number;
}

export type SkillMenuKind = "warp" | "autoSpell" | "produce" | "cooking" | "arrow" | "identify" | "repair";

export interface SkillMenuOption {
	/** A map name, a skill, an item or a bag index: what the answer names. */
	value: number | string;
	label?: string;
	itemId?: number;
	index?: number;
	refine?: number;
	cards?: number[];
}

export interface SkillMenu {
	menuId: number;
	menuKind: SkillMenuKind;
	options: SkillMenuOption[];
	skill: number;
	listType: number;
}

export interface ItemSkillOffer {
	offerId: number;
	skill: number;
	level: number;
	inf: number;
	sp: number;
	range: number;
	name: string;
	target: "Ground" | "Trap" | "Attack" | "Support" | "Self";
}

export interface PartyMember {
	/** The account's number. */
	id: number;
	name: string;
	/** Without ".gat". */
	map: string;
	leader: boolean;
	offline: boolean;
}

/** A unit in sight: standing with `dir`, or walking with `toX` and `toY`. */
export interface EntityRecord {
	id: number;
	charId: number;
	/** 0 player, 1 and 6 NPC, 5 monster, 7 pet, 8 homunculus. */
	kind: number;
	class: number;
	speed: number;
	name: string;
	hp: number;
	maxHp: number;
	sex: number;
	hair: number;
	hairColor: number;
	bodyState: number;
	healthState: number;
	effectState: number;
	virtue: number;
	guildId: number;
	emblemVersion: number;
	weapon?: number;
	shield?: number;
	headBottom?: number;
	headTop?: number;
	headMid?: number;
	clothColor?: number;
	robe?: number;
	x: number;
	y: number;
	dir?: number;
	toX?: number;
	toY?: number;
	/** 1 is dead. */
	state?: number;
}

export interface SkillHit {
	skill: number;
	source: number;
	target: number;
	damage: number;
	level: number;
	count: number;
	delay: number;
	hurtDelay: number;
	action: number;
	tick: number;
	x?: number;
	y?: number;
}

type Stats = Record<"str" | "agi" | "vit" | "int" | "dex" | "luk", number>;
type Combat = Record<
	| "atk"
	| "atk2"
	| "matkMax"
	| "matkMin"
	| "def"
	| "def2"
	| "mdef"
	| "mdef2"
	| "hit"
	| "flee"
	| "flee2"
	| "crit"
	| "aspd"
	| "aspd2",
	number
>;

export interface ServerEvents {
	// Units
	position: { id: number; x: number; y: number; map?: string; dir?: number };
	entity: EntityRecord;
	actorName: { id: number; name: string };
	/** Reason 0: out of sight, 1: died. */
	vanish: { id: number; reason: number };
	revive: { id: number };
	move: { id: number } & Movement;
	/** `look`: 0 class, 1 hair, 2 weapon, 3 to 5 lower, upper, middle headgear, 6 hair colour, 7 clothes, 8 shield. */
	appearance: {
		id: number;
		look: number;
		value: number;
		shield?: number;
		catalog?: unknown;
		progression?: unknown;
		skillAllocation?: unknown;
	};
	warp: { map: string; x: number; y: number };
	entityState: { id: number; bodyState?: number; healthState?: number; effectState: number; virtue?: number };
	entityHp: { id: number; hp: number; maxHp: number };
	spiritBalls: { id: number; amount: number };
	statusEffect: { id: number; status: number; active: boolean; duration?: number; values?: number[] };
	visualEffect: { id: number; effect: number; value?: number };
	levelEffect: { id: number; effect: number };

	// The own character and battle
	stat: { stat: number; value: number; bonus?: number };
	status: { points: number; stats: Stats; combat: Combat };
	mvp: { id: number };
	mvpItem: { itemId: number };
	mvpExp: { exp: number };
	mvpOverweight: object;
	/** `action` 2 and 3 are sitting down and standing up; the others are hits. */
	action: {
		source: number;
		target: number;
		damage: number;
		damage2: number;
		count: number;
		action: number;
		delay: number;
		hurtDelay: number;
	};
	attackFail: { reason: number };
	attackRange: { target: number; targetX: number; targetY: number; x: number; y: number; range: number };
	weaponRange: { range: number };

	// Skills
	cast: { source: number; target: number; skill: number; x: number; y: number; castMs: number; element: number };
	skillScale: { source: number; skill: number; level: number; x: number; y: number; castMs: number };
	castCancel: { source: number };
	skillHit: SkillHit;
	skillGround: { skill: number; source: number; level: number; x: number; y: number };
	skillSuccess: { skill: number; level: number; target: number; source: number; success: boolean };
	skillFail: { skill: number; reason: number };
	skillUnit: { id: number; source: number; x: number; y: number; class: number; level: number; visible: number };
	skillUnitGone: { id: number };
	/** `until`, on the wall clock, is added on the way. */
	skillDelay: { skill: number; milliseconds?: number; until?: number };
	skills: { skills: SkillRecord[] };
	skillMapRestriction: { reason: number; message: string };
	monsterInfo: {
		class: number;
		level: number;
		size: number;
		hp: number;
		def: number;
		race: number;
		mdef: number;
		element: number;
		resistances: number[];
	};
	skillMenu: SkillMenu;
	skillMenuClosed: { menuId: number };
	itemSkillOffer: { ownerCharId: number } & ItemSkillOffer;
	itemSkillClosed: {
		ownerCharId: number;
		offerId: number;
		reason: "native" | "replaced" | "cancelled" | "sent" | "other-action";
	};

	// Items
	inventory: { items: ServerItem[] };
	storage: { items: ServerItem[]; count: number; maximum: number };
	storageClose: object;
	shopChoice: { npc: number };
	shop: { mode: "buy" | "sell"; items: ShopItem[] };
	shopResult: { mode: "buy" | "sell"; result: number };
	drop: { id: number; itemId: number; x: number; y: number; amount: number };
	dropGone: { id: number };
	cardList: { cardIndex: number; cardId: number; indices: number[] };
	cardResult: { success: boolean; equipmentIndex?: number; cardIndex?: number; message?: string };
	creatorName: { charId: number; name: string };
	produceResult: { result: number; itemId: number; success: boolean };

	// Talk
	message: { message: string };
	chat: { source: number; system: boolean; text: string; color?: string };
	emote: { id: number; emotion: number };
	dialog: { npc: number; text: string; menu: boolean };
	dialogClear: { npc: number };
	/** The dialog waits for "next", or for "close". */
	dialogControl: { npc: number; next: boolean };
	dialogInput: { npc: number; number: boolean };
	/** `position` 0 to 4 shows the picture; every other one, and an empty name, only closes the last. */
	npcCutin: { name: string; position: number };

	// Party
	partyList: { name: string; members: PartyMember[] };
	partyMember: { partyName: string; member: PartyMember & { x: number; y: number }; pickup: number; share: number };
	partyInvite: { partyId: number; name: string };
	partyInviteResult: { name: string; result: number };
	partyCreated: { result: number };
	partyOptions: { exp: number; pickup: number; share: number };
	partyHp: { id: number; hp: number; maxHp: number };
	partyPosition: { id: number; x: number; y: number };
	partyLeave: { id: number; result: number };
	partyChat: { source: number; text: string };

	/** Only the gateway's stream has it. */
	disconnect: { message: string };
}

type Kinds = keyof ServerEvents;

/** An event on its way out, before it is numbered. */
export type NewEvent<Kind extends Kinds = Kinds> = { [K in Kind]: { type: K } & ServerEvents[K] }[Kind];

export interface Stamped {
	/** Counts the session's events from 1. */
	seq: number;
	/** The map generation it belongs to. */
	generation: number;
	/** The skill's key in the client's tables and its name, on events that name a skill the tables know. */
	skillKey?: string;
	skillName?: string;
}

export type ServerEvent<Kind extends Kinds = Kinds> = NewEvent<Kind> & Stamped;

export type { Movement, Position, RandomOption };
