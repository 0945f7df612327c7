// What pets wear and the tricks that they perform, as the map server tells of them.

import type { Gameplay } from "../../game/gameplay";
import type { ServerEvent } from "../../net/events";
import { PET } from "../../net/unit-kinds";
import { clock } from "../../shell/clock";
import { messageOf } from "../../shell/error-text";
import type { ActorState } from "../../sprites/actor-motion";
import { actorRenderer } from "../../sprites/actor-renderer";
import type { ServerActor } from "./units";

/**
 * `change` decides how `value` is read: with 3 it is the accessory worn, with 4 the number of a
 * trick. Any other change alters nothing on the pet.
 */
interface PetAppearance {
	id: number;
	change: number;
	value: number;
}

declare module "../../game/gameplay" {
	interface Gameplay {
		applyPetAppearance(change: PetAppearance): void;
		/** Lets a pet show what it feels, as players do. */
		applyPetEmotion(feeling: ServerEvent<"petEmotion">): void;
		/** Dresses and moves a pet as the server wants it, once it is drawn. */
		applyCompanionVisuals(actor: ServerActor): void;
	}
}

const ACCESSORY = 3;
const PERFORMANCE = 4;
/**
 * Indexed by the value told, so 2 gives "perform2". Zero, like a number past the end, gives
 * undefined, and no trick starts.
 */
const PERFORMANCES: readonly (ActorState | undefined)[] = [undefined, "perform1", "perform2", "perform3", "special"];

export function installPetLooks(game: Gameplay): void {
	// Does nothing until the sprite is attached. What was told before then waits on the actor, and
	// is applied when the figure is dressed and calls this again.
	game.applyCompanionVisuals = (actor) => {
		if (actor.serverKind !== PET || !actor.actAsset) return;
		if (actor.petAccessoryView !== undefined) {
			actorRenderer
				.setPetAccessory(actor, actor.petAccessoryView)
				.catch((error) => console.warn(`[PET_ACT] ${messageOf(error)}`));
		}
		const state = PERFORMANCES[actor.petPerformanceValue ?? 0];
		// A trick is used up once taken, or the next change of accessory would perform it again.
		// The accessory stays, and is set at each call.
		actor.petPerformanceValue = 0;
		if (!state) return;
		actor.petPerformance = { state, until: clock() + actorRenderer.duration(actor, state) };
		actor.actKey = null;
	};

	game.applyPetAppearance = ({ id, change, value }) => {
		const record = game.serverEntities.get(id);
		// Kept on the record even while the pet isn't drawn, so that `unitShown` can dress it when
		// it appears.
		if (change === ACCESSORY && record?.kind === PET) record.headBottom = value;
		const actor = game.serverEntity(id);
		if (actor?.serverKind !== PET) return;
		if (change === ACCESSORY) actor.petAccessoryView = value;
		else if (change === PERFORMANCE) actor.petPerformanceValue = value;
		game.applyCompanionVisuals(actor);
	};

	// Passed on as an ordinary "emote" event, with the packet's `value` as its emotion.
	game.applyPetEmotion = ({ id, value: emotion, seq, generation }) => {
		if (game.serverEntity(id)?.serverKind !== PET) return;
		game.receiveServerEvent({ type: "emote", id, emotion, seq, generation });
	};

	game.addFeature({
		unitShown(actor) {
			const record = game.serverEntities.get(actor.serverId);
			if (actor.serverKind !== PET || record?.headBottom === undefined) return;
			actor.petAccessoryView = record.headBottom;
			game.applyCompanionVisuals(actor);
		},
	});
}
