// How a blow sounds: the swing by who strikes and how, the hit by what the weapon is made of.

import { publishedEquipment, type SwingCue } from "../../data/appearance";
import { characterData } from "../../data/jobs";
import type { Gameplay } from "../../game/gameplay";
import { entryOf } from "../../shell/entry-of";
import { LOUDEST, nearness } from "../../shell/loudness";
import { spriteParser } from "../../sprites/sprite-parser";
import { type Blow, swingTime } from "./poses";
import type { ServerActor } from "./units";

/**
 * `hit` is undefined and `cues` is empty where the table has no entry for that weapon or pose.
 */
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
	// A set `renderSpriteJob` goes first; the sprite is worked out from class, job and effect
	// state only without one.
	const job =
		game.renderSpriteJob ??
		characterData.renderJob(charClass, charJob, charClothColor, game.serverSelfState.effectState);
	return { job, gender: charGender, weaponType: serverWeaponType, direction };
}

function another(game: Gameplay, actor: ServerActor): Striker {
	// With no record the striker counts as class 0 without colours, and an unknown sex sounds
	// male, as only 0 gives "f".
	const { class: of = 0, clothColor, effectState, sex } = game.serverEntities.get(actor.serverId) ?? {};
	return {
		job: characterData.renderJob(of, characterData.jobName(of), clothColor, effectState),
		gender: sex === 0 ? "f" : "m",
		weaponType: actor.peerWeaponType ?? 0,
		direction: actor.peerDirection ?? 0,
	};
}

/** Of the player's own weapon, or another player's; null where no table tells how weapons sound. */
function serverWeaponAudio(game: Gameplay, actor: ServerActor | undefined): WeaponSounds | null {
	const equipment = publishedEquipment();
	if (!equipment) return null;
	const { job, gender, weaponType, direction } = actor ? another(game, actor) : oneself(game);
	// The direction is added to the weapon's base action, so one weapon can have different cues
	// for each way the striker faces.
	const action = spriteParser.weaponActionBase(job, gender, weaponType) + direction;
	const swings = entryOf(equipment.attackCues, `${characterData.jobId(job)}/${gender}`);
	return { hit: entryOf(equipment.weaponHitSounds, weaponType), cues: swings?.[action] ?? [] };
}

/** How loud somebody is heard where the player stands. */
export function loudnessOf(game: Gameplay, id: number): number {
	// Somebody who can't be found is silent. The player's mesh must exist by the time a source is
	// found.
	const source = game.serverEffectActor(id);
	if (!source) return 0;
	const { x, z } = game.playerMesh!.position;
	return LOUDEST * nearness(Math.hypot(source.mesh.position.x - x, source.mesh.position.z - z));
}

export function hitSound(game: Gameplay, attacker: number): string {
	// Where `serverEntity` finds no actor, the player's own weapon is taken.
	const sounds = serverWeaponAudio(game, game.serverEntity(attacker));
	return sounds?.hit ? `hv_weapon_${sounds.hit}` : "swordman_hit.mp3";
}

export function hearSwing(game: Gameplay, blow: Blow, volume: number): void {
	const attacker = game.serverEntity(blow.source);
	const sounds = serverWeaponAudio(game, attacker);
	// The stock swing is for a missing table only; a weapon that the table gives no cues for stays
	// silent.
	if (!sounds) return void game.playEffectSound("novice_attack.mp3", volume, 70);
	const lasts = swingTime(blow);
	for (const { file, time } of sounds.cues) {
		const play = (): void => game.playEffectSound(`hv_weapon_${file}`, volume, 45);
		// A cue's time is a share of the swing: with no delay told the swing lasts 300 ms, so a
		// cue at 0.25 waits 75 ms.
		const wait = Math.round(time * lasts);
		if (wait) {
			game.scheduleGameplayTask(() => {
				// While the cue waited, the striker may have gone or its id have passed to another
				// actor. One who had no actor at the start is not checked.
				if (!attacker || game.serverEntity(blow.source) === attacker) play();
			}, wait);
		} else play();
	}
}
