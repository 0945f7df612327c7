// What the player orders a companion to do. Whatever changes it for good goes out one at a time; where it walks and whom it
// fights can be said at any moment.

import type { Gameplay } from "../game/gameplay";
import { OneCommand, type PendingCommand } from "../game/pending";
import type { ClientCommands, NewCommand } from "../net/commands";
import {
	type Companions,
	type Homunculus,
	type HomunculusSkill,
	type Kind,
	nobody,
	type Pet,
} from "../net/features/companions/state";
import { companionName } from "../net/player-words";
import { messageOf } from "../shell/error-text";

type OrderType = Extract<keyof ClientCommands, `pet${string}` | `hom${string}`>;
export type Order = { [Type in OrderType]: NewCommand<Type> }[OrderType];

/** What an order is about, and how things stood when it was given: from that one sees that it has been carried out. */
interface About {
	kind: Kind;
	id: number;
	name?: string;
	beforeName?: string;
	skill?: number;
	beforeLevel?: number;
}

declare module "../game/gameplay" {
	interface Gameplay {
		/** As the server last told them. */
		companions: Companions;
		companionPending: PendingCommand | null;
		/** It is there, and hears what it is told. */
		companionActive(kind: Kind, id: number | undefined): boolean;
		/** True when the order has gone out. */
		sendCompanionCommand(order: Order): boolean;
	}
}

/** Nobody waits for an answer to these. */
const AT_ANY_TIME: readonly OrderType[] = [
	"petInfo",
	"petSelectEgg",
	"petCapture",
	"petCancelCapture",
	"homInfo",
	"homFollow",
	"homMove",
	"homAttack",
	"homSkill",
	"homSkillGround",
];

const kindOf = ({ type }: Order): Kind => (type.startsWith("hom") ? "homunculus" : "pet");

export const skillOf = (one: Homunculus | null, id: number | undefined): HomunculusSkill | undefined =>
	one?.skills?.find((skill) => skill.id === id);

/** `sent` hears of every order that has gone out, `over` when one that was waited for came to nothing. */
export function installOrders(game: Gameplay, hear: { sent(order: Order): void; over(): void }): OneCommand<About> {
	const orders = new OneCommand<About>(game, {
		shown: "companionPending",
		stamp: "companionToken",
		harmless: AT_ANY_TIME,
		unanswered: "Belum ada jawapan. Semak status companion sebelum cuba lagi.",
		over: hear.over,
	});
	game.companions = nobody();

	game.companionActive = (kind, id) => {
		const { pet, homunculus } = game.companions;
		const own = kind === "pet" ? pet : homunculus;
		const hears = kind === "pet" || Boolean(homunculus?.alive && !homunculus.resting);
		return Boolean(id && own?.id === id && own.present && hears);
	};

	game.sendCompanionCommand = (order) => {
		const kind = kindOf(order);
		const id = "id" in order ? order.id : 0;
		if (!game.socialReady() || ("id" in order && !game.companionActive(kind, id))) return false;
		const about: About = { kind, id };
		if ("name" in order) {
			try {
				about.name = companionName(order.name);
			} catch (error) {
				game.warn(messageOf(error));
				return false;
			}
			about.beforeName = game.companions[kind]?.name;
		}
		if (order.type === "homLearn") {
			about.skill = order.skill;
			about.beforeLevel = skillOf(game.companions.homunculus, order.skill)?.level;
		}
		if (!orders.send(order, about)) return false;
		hear.sent(order);
		return true;
	};

	return orders;
}

/** Whether the news show that the order has been carried out, or that there is nobody left to do it. */
export function isDone({ type, kind, id, ...about }: PendingCommand & About, { pet, homunculus }: Companions): boolean {
	const own: Pet | Homunculus | null = kind === "pet" ? pet : homunculus;
	if (own?.id !== id || !own.present) return true;
	switch (type) {
		case "petRename":
		case "homRename":
			return own.name === about.name && Boolean(own.renamed || own.name !== about.beforeName);
		case "homLearn":
			return (skillOf(homunculus, about.skill)?.level ?? 0) > (about.beforeLevel ?? 0);
		case "petUnequip":
			return pet?.accessoryView === 0;
		case "petEquip":
			return Boolean(pet?.accessoryView);
		default:
			return false;
	}
}
