// What comes of a blow is told along with it, while the arm is still lifted. Here it waits until the blow has landed: who
// falls by it, who freezes, and who grows.

import type { Gameplay } from "../game/gameplay";
import type { ServerEvent } from "../net/events";
import { FELL } from "../net/unit-kinds";
import { clock } from "../shell/clock";
import { stopAimingAt } from "./actors/actors";
import type { Blow } from "./actors/poses";
import { HP } from "./own/defeat";

/** Gives the function that is told of each blow, and how many ms it takes until the last of it has landed. */
export function installAftermath(game: Gameplay): (blow: Blow, lands: number) => void {
	/** When the last blow that the server has told of lands on someone. */
	const struckUntil = new Map<number, number>();
	/** The same by whose blow it is. */
	const strikesUntil = new Map<number, number>();

	/** Those who have fallen, and have yet to be hit by what felled them, with the last word about it. */
	const falling = new Map<number, ServerEvent<"vanish" | "stat">>();

	/** The server lets a creature fall as soon as it has reckoned the blow; here the blow has yet to land. */
	function fallsLater(event: ServerEvent<"vanish">): boolean {
		const { id, reason } = event;
		const wait = reason === FELL ? (struckUntil.get(id) ?? 0) - clock() : 0;
		const actor = game.serverEntity(id);
		struckUntil.delete(id);
		strikesUntil.delete(id);
		if (wait <= 0 || !actor) return false;
		actor.isDead = true;
		actor.fallsAt = clock() + wait + 1;
		stopAimingAt(game, actor);
		const record = game.serverEntities.get(id);
		game.scheduleGameplayTask(() => {
			// It may have been raised meanwhile, or have come anew, perhaps to fall again.
			if (falling.get(id) !== event) return;
			falling.delete(id);
			if (game.serverEntities.get(id) === record) game.removeServerEntity(id, true);
		}, wait + 1);
		falling.set(id, event);
		return true;
	}

	/** What has waited for the blows told before it; those told since don't hold it up. */
	const held = new WeakSet<object>();

	function holdUntil(
		time: number | undefined,
		event: ServerEvent<"levelEffect" | "entityState" | "vanish" | "stat">,
		tell = () => game.receiveServerEvent(event),
	): boolean {
		const wait = (time ?? 0) - clock();
		if (wait <= 0 || held.has(event)) return false;
		held.add(event);
		game.scheduleGameplayTask(tell, wait + 1);
		return true;
	}

	/** States that wait, in the order in which they were told. */
	const states = new Set<ServerEvent<"entityState">>();

	/** Those of one unit up to the last that is named, or all. None is overtaken by a newer one, however late a timer is. */
	function tellStates(id: number, last?: ServerEvent<"entityState">): void {
		if (last && !states.has(last)) return;
		for (const state of states) {
			if (state.id === id && states.delete(state)) game.receiveServerEvent(state);
			if (state === last) return;
		}
	}

	function befallsLater(event: ServerEvent<"entityState">): boolean {
		const { id } = event;
		if (held.has(event)) return false;
		const waits = holdUntil(struckUntil.get(id), event, () => tellStates(id, event));
		if (waits) states.add(event);
		else tellStates(id);
		return waits;
	}

	/** The player's own fall, which the server tells of twice. Whoever is raised before it is seen stays on their feet. */
	function fallOneselfLater(event: ServerEvent<"vanish" | "stat">): boolean {
		const id = game.charAccountId;
		const waits = holdUntil(struckUntil.get(id), event, () => {
			if (falling.has(id)) game.receiveServerEvent(event);
		});
		if (waits) falling.set(id, event);
		return waits;
	}

	const forgetAll = (): void => {
		struckUntil.clear();
		strikesUntil.clear();
		falling.clear();
		states.clear();
	};

	game.addFeature({
		enter: forgetAll,
		hears: {
			warp: forgetAll,
			vanish: (event) =>
				event.id === game.charAccountId ? event.reason === FELL && fallOneselfLater(event) : fallsLater(event),
			stat(event) {
				if (event.stat !== HP) return false;
				if (!event.value) return fallOneselfLater(event);
				falling.delete(game.charAccountId);
				return false;
			},
			levelEffect: (event) => holdUntil(strikesUntil.get(event.id), event),
			entityState: befallsLater,
			revive({ id }) {
				falling.delete(id);
			},
		},
	});

	return ({ source, target }, lands) => {
		const landed = clock() + lands;
		struckUntil.set(target, Math.max(landed, struckUntil.get(target) ?? 0));
		strikesUntil.set(source, Math.max(landed, strikesUntil.get(source) ?? 0));
	};
}
