// How a blow sounds: the swing by who strikes and how, the hit by what the weapon is made of.

import { equipmentData, type SwingCue } from "../data/appearance";
import { characterData } from "../data/jobs";
import type { Gameplay } from "../game/gameplay";
import { entryOf } from "../shell/entry-of";
import { spriteParser } from "../sprites/sprite-parser";
import type { ServerActor } from "./actors";

interface WeaponSounds {
	hit: string | undefined;
	cues: readonly SwingCue[];
}

interface Striker {
	job: ReturnType<typeof characterData.renderJob>;
	gender: "f" | "m";
	weaponType: number;
	direction: number;
}

function oneself(game: Gameplay): Striker {
	const { charClass, charJob, charClothColor, charGender, serverWeaponType, direction } = game;
	// A renderSpriteJob that is set wins; the job is worked out from class, clothes and effect
	// state only when it is null or undefined.
	const job =
		game.renderSpriteJob ??
		characterData.renderJob(charClass, charJob, charClothColor, game.serverSelfState.effectState);
	return { job, gender: charGender, weaponType: serverWeaponType, direction };
}

/**
 * An actor whose entity is no longer listed still gives a full Striker: class 0, and "m", since
 * any sex but 0 counts as male. Weapon type and direction come from the actor itself and fall back
 * to 0.
 */
function another(game: Gameplay, actor: ServerActor): Striker {
	const { class: of = 0, clothColor, effectState, sex } = game.serverEntities.get(actor.serverId) ?? {};
	return {
		job: characterData.renderJob(of, characterData.jobName(of), clothColor, effectState),
		gender: sex === 0 ? "f" : "m",
		weaponType: actor.peerWeaponType ?? 0,
		direction: actor.peerDirection ?? 0,
	};
}

/** Of the player's own weapon, or another player's. */
export function weaponSounds(game: Gameplay, actor: ServerActor | undefined): WeaponSounds {
	const { job, gender, weaponType, direction } = actor ? another(game, actor) : oneself(game);
	// Each direction has its own action, counted up from the weapon's base: base 40 and direction
	// 3 look up the cues of action 43.
	const action = spriteParser.weaponActionBase(job, gender, weaponType) + direction;
	const swings = entryOf(equipmentData.attackCues, `${characterData.jobId(job)}/${gender}`);
	// A weapon without an entry leaves hit undefined, while a job, gender or action without cues
	// gives an empty list, so callers can loop over cues unchecked.
	return { hit: entryOf(equipmentData.weaponHitSounds, weaponType), cues: swings?.[action] ?? [] };
}
