// What the player does, as the in-game modules hand it to the network. A feature adds its own kinds where it encodes
// them:
//
//   declare module "./commands" {
//     interface ClientCommands { tradeRequest: { target: number; name: string } }
//   }

interface NpcTarget {
	/** The NPC's unit number. */
	target: number;
}

interface ItemSkillAnswer {
	offerId: number;
	ownerCharId: number;
}

export interface ClientCommands {
	/** The map is loaded. Nothing else is sent before it. */
	ready: object;
	move: { x: number; y: number };
	/** Goes on hitting unless `continuous` is false. */
	attack: { target: number; continuous?: boolean };
	stopAttack: object;
	sit: { sit: boolean };
	skill: { skill: number; level: number; target: number };
	skillGround: { skill: number; level: number; x: number; y: number };
	memo: object;
	learn: { skill: number };
	/** 13 to 18: strength, agility, vitality, intelligence, dexterity, luck. */
	stat: { stat: number };
	respawn: object;

	pickup: { target: number };
	use: { index: number };
	equip: { index: number; location: number };
	unequip: { index: number };
	drop: { index: number; amount: number };
	storagePut: { index: number; amount: number };
	storageGet: { index: number; amount: number };
	storageClose: object;
	cardList: { index: number };
	cardInsert: { index: number; equipmentIndex: number };

	npc: NpcTarget;
	npcNext: NpcTarget;
	npcClose: NpcTarget;
	npcMenu: NpcTarget & { choice: number };
	npcNumber: NpcTarget & { value: number };
	npcString: NpcTarget & { value?: string };
	/** 0 buy, 1 sell. */
	shopChoice: NpcTarget & { choice: number };
	buy: { itemId: number; amount: number };
	sell: { index: number; amount: number };

	emote: { emotion: number };
	chat: { text?: string };

	skillMenuChoice: { menuId: number; choice: number; materials?: number[] };
	skillMenuCancel: { menuId: number };
	itemSkill: ItemSkillAnswer & { skill: number; level: number; target?: number };
	itemSkillGround: ItemSkillAnswer & { skill: number; level: number; x: number; y: number };
	itemSkillCancel: ItemSkillAnswer;
}

type Kinds = keyof ClientCommands;

/** As a module gives it; the queue stamps the map generation unless the command brings its own. */
export type NewCommand<Kind extends Kinds = Kinds> = {
	[K in Kind]: { type: K; generation?: number } & ClientCommands[K];
}[Kind];

export type ClientCommand<Kind extends Kinds = Kinds> = NewCommand<Kind> & { generation: number };
