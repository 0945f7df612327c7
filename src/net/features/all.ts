// Everything the client can say to the map server and understand of it: a file a feature.

import { protocolOf } from "../protocol";
import { arrival } from "./arrival";
import { bag } from "./bag";
import { buyingStores } from "./buying-stores/buying-stores";
import { cards } from "./cards";
import { cart } from "./cart";
import { character } from "./character";
import { chat } from "./chat";
import { companions } from "./companions/companions";
import { dialogs } from "./dialogs";
import { family } from "./family/family";
import { fighting } from "./fighting";
import { friends } from "./friends";
import { guild } from "./guild/guild";
import { itemSkills } from "./item-skills";
import { looks } from "./looks";
import { mail } from "./mail/mail";
import { party } from "./party";
import { quests } from "./quests";
import { shops } from "./shops";
import { skillMenus } from "./skill-menus";
import { cooldowns, skills } from "./skills";
import { stalls } from "./stalls";
import { storage } from "./storage";
import { trade } from "./trade";
import { units } from "./units";
import { whispers } from "./whispers";

/**
 * Who stands first is asked first, and sees first what the others tell: a keeper of a store trades with nobody, an answer
 * about a pet's clothes is none of the bag's, a skill may still cool down, and an item's skill ends right before the event
 * that ends it.
 */
export const protocol = protocolOf([
	buyingStores,
	character,
	family,
	mail,
	quests,
	companions,
	cooldowns,
	arrival,
	units,
	looks,
	fighting,
	skills,
	skillMenus,
	bag,
	storage,
	shops,
	cards,
	dialogs,
	chat,
	party,
	guild,
	friends,
	whispers,
	trade,
	cart,
	stalls,
	itemSkills,
]);
