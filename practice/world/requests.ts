// What a player may ask of the world, by the names of the client's packets. Whatever is not here is heard and left.

import type { ClientPacket } from "../packets";
import { goodsNumbered } from "../rules/items";
import { FIRST_INDEX, insertCard, letFall, offerCard, pickUp, takeOff, use, wear } from "./bag";
import { load, unload } from "./cart";
import { decide, tools } from "./choices";
import { memorize } from "./deeds";
import type { Answer, Feature } from "./features";
import { sit, stand, wakeUp } from "./fighting";
import { learnSkill, raise } from "./growth";
import type { World } from "./living-world";
import { distance } from "./place";
import { setAside, usedUp } from "./quests";
import { buy, chooseDeal, sell } from "./shops";
import { useSkill } from "./skills";
import { closeStorage, fetch, store } from "./storage";
import { begin, endTalk, reply } from "./talk";
import { meet } from "./townsfolk";
import { Person, type Player } from "./units";
import { walkTo } from "./walking";

/**
 * Binds the names of client packets to functions that get the world, the player and the packet's
 * values. Many just rearrange the values and call the module that does the work, such as the bag,
 * the shops or the talk; others first check whether the player's state allows it. Two tables keep
 * what is answered even while a map loads apart from the rest. An attack ends here as an aim set
 * on the player, which walking or stopping clears again.
 */
type Values = ClientPacket["values"];

const EARSHOT = 12;
const [ATTACK, SIT, STAND, KEEP_ATTACKING] = [0, 2, 3, 7];
const [RESPAWN, LOG_OUT] = [0, 1];

function speak(world: World, player: Player, { text }: Values): void {
	// The client puts the speaker's name in front; nobody speaks for somebody else.
	const name = `${player.character.name} : `;
	// The text must carry more than the name: for Ayu the prefix "Ayu : " has 6 characters, so a
	// text of 6 says nothing and is dropped.
	if (!text.startsWith(name) || text.length <= name.length) return;
	player.tell("ownChat", { text });
	// distance takes the larger of the two differences, so earshot is a square of 25 by 25 cells
	// with the speaker in the middle.
	for (const watcher of world.watchers(player))
		if (distance(watcher, player) <= EARSHOT) watcher.tell("chat", { source: player.id, text });
}

const answers: Record<string, Answer> = {
	WalkToXY(world, player, { to }) {
		if (player.fallen || player.casting || player.held || player.hiding || world.isHeldUp(player)) return;
		if (player.sitting) stand(world, player);
		// Whoever walks by hand gives up the foe, so the aim goes before the walk begins.
		player.aim = undefined;
		walkTo(world, player, to);
	},
	ActionRequest(world, player, { target, action }) {
		if (player.fallen || world.isHeldUp(player)) return;
		// Any action but sitting gets a sitting player up first, an attack too.
		if (action === SIT) sit(world, player);
		else if (player.sitting) stand(world, player);
		// No blow is struck here. Action 0 sets an aim that isn't lasting, 7 one that is; sitting
		// and standing leave the aim to others, and an unknown action clears it.
		if (action === ATTACK || action === KEEP_ATTACKING) player.aim = { target, lasting: action === KEEP_ATTACKING };
		else if (action !== SIT && action !== STAND) player.aim = undefined;
	},
	StopAttack(_, player) {
		player.aim = undefined;
	},
	UseSkillToId: (world, player, { level, skill, target }) => useSkill(world, player, { level, skill, target }),
	// A skill on the ground has no target, so that is 0 and the cell says where it goes.
	UseSkillToPos: (world, player, { level, skill, x, y }) =>
		useSkill(world, player, { level, skill, target: 0, cell: { x, y } }),
	GlobalMessage: speak,
	Emotion: (world, player, { emotion: type }) => world.show(player, "ZC_EMOTION", { GID: player.id, type }),
	SolveCharName(world, player, { charId }) {
		// Only players now in the world are searched, but the client gets an answer even when
		// nobody fits.
		const known = [...world.players.values()].find(({ character }) => character.id === charId);
		player.tell("characterName", { gid: charId, name: known?.character.name ?? "" });
	},

	StatusUp: (world, player, { stat }) => raise(world, player, stat),
	SkillUp: (world, player, { skill }) => learnSkill(world, player, skill),

	UseItem(world, player, { index }) {
		// The goods are looked up before use, which may empty the slot. An empty slot, or an index
		// outside the bag, looks up number 0.
		const goods = goodsNumbered.get(player.character.bag[index - FIRST_INDEX]?.id ?? 0);
		const tool = goods && tools.get(goods.name);
		// Goods with an entry in tools run that in place of use; for a fallen player they take the
		// common way through use.
		if (tool && !player.fallen) tool(world, player);
		else if (use(world, player, index - FIRST_INDEX)) usedUp(world, player, goods!.name);
	},
	EquipItem: (world, player, { index, location }) => wear(world, player, index - FIRST_INDEX, location),
	UnequipItem: (world, player, { index }) => takeOff(world, player, index - FIRST_INDEX),
	DropItem: (world, player, { index, amount }) => letFall(world, player, index - FIRST_INDEX, amount),
	TakeItem: (world, player, { target }) => pickUp(world, player, target),
	UseCard: (_, player, { index }) => offerCard(player, index - FIRST_INDEX),
	InsertCard: (world, player, { cardIndex, equipmentIndex }) =>
		insertCard(world, player, cardIndex - FIRST_INDEX, equipmentIndex - FIRST_INDEX),

	NpcClicked(world, player, { npc }) {
		const person = player.place.units.get(npc);
		// The number comes from the client, so it has to belong to a person on the player's own
		// map whom the player has in sight. An unknown number gives undefined, which fails the
		// first check.
		if (!(person instanceof Person) || !player.seen.has(npc) || player.fallen) return;
		begin(player, person, meet({ world, player, person }));
	},
	NpcNextClicked: (_, player, { npc }) => reply(player, npc, "dialogNext"),
	NpcSelectMenu: (_, player, { npc, choice }) => reply(player, npc, "dialogMenu", choice),
	NpcAmountInput: (_, player, { npc, value }) => reply(player, npc, "dialogNumber", value),
	NpcStringInput: (_, player, { npc, value }) => reply(player, npc, "dialogText", value),
	NpcCloseClicked: (_, player, { npc }) => endTalk(player, npc),

	NpcBuySellSelected: (world, player, { npc, choice }) => chooseDeal(world, player, npc, choice),
	NpcBuyListSend: (world, player, { items }) => buy(world, player, items),
	NpcSellListSend: (world, player, { items }) => sell(world, player, items),
	// Unlike the bag's numbers above, those of storage and cart are passed on as the client sent
	// them, without taking off FIRST_INDEX.
	MoveToKafra: (world, player, { index, amount }) => store(world, player, index, amount),
	MoveFromKafra: (world, player, { index, amount }) => fetch(world, player, index, amount),
	CloseKafra: (world, player) => closeStorage(world, player),

	// Each of these hands decide the packet's own name along with what was picked; ProduceMix adds
	// its three materials as one list.
	UseSkillMap: (_, player, { map }) => decide(player, "UseSkillMap", map),
	AutoSpell: (_, player, { skill }) => decide(player, "AutoSpell", skill),
	ProduceMix: (_, player, { itemId, material1, material2, material3 }) =>
		decide(player, "ProduceMix", itemId, [material1, material2, material3]),
	Cooking: (_, player, { itemId }) => decide(player, "Cooking", itemId),
	SelectArrow: (_, player, { itemId }) => decide(player, "SelectArrow", itemId),
	ItemIdentify: (_, player, { index }) => decide(player, "ItemIdentify", index),
	RepairItem: (_, player, { index }) => decide(player, "RepairItem", index),

	GetItemFromCart: (world, player, { index, amount }) => unload(world, player, index, amount),
	PutItemToCart: (world, player, { index, amount }) => load(world, player, index, amount),

	RequestMemo: (world, player) => memorize(world, player),

	questStateAck: (world, player, { id, active }) => setAside(world, player, id, active === 1),
};

/** While the client loads a map it can only keep the link awake, say when it is ready, and leave. */
const answersAlways: Record<string, Answer> = {
	LoadEndAck: (world, player) => world.arrive(player),
	// The shift cuts the time to an unsigned 32-bit number: after 4294967295 it starts again at 0.
	TickSend: (world, player) => player.tell("tickAnswer", { time: world.now >>> 0 }),
	Restart(world, player, { type }) {
		if (type === RESPAWN) wakeUp(world, player);
		if (type !== LOG_OUT) return;
		// The client takes 1 for a yes. Whoever is in the middle of a fight has to stay.
		const busy = [...player.place.units.values()].some((unit) => "foe" in unit && unit.foe === player);
		// Any unit on the map that has this player as its foe holds them back, but a fallen player
		// may go all the same.
		if (busy && !player.fallen) player.tell("quitAnswer", { result: 1 });
		else {
			// The player leaves the world first and the link is closed last, since the answer
			// still has to go out over it.
			world.leave(player);
			player.tell("restartAnswer", { type: 1 });
			player.hangUp();
		}
	},
};

export const others: Feature = { answers, answersAlways };
