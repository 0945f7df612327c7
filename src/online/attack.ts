// The player's attacks where the map server decides them: the client says whom it wants to hit, walks up to them, and shows
// what comes of it when it is told.

import type { Actor } from "../game/actors";
import type { Gameplay } from "../game/gameplay";
import { DOUBLE_TAP } from "../game/input";
import type { Cell } from "../game/place";
import { gameNetwork, send } from "../net/network";
import { HOMUNCULUS, isTownsfolk, MONSTER, PLAYER } from "../net/unit-kinds";
import { clock } from "../shell/clock";
import { GREY } from "../shell/colors";
import { spriteParser } from "../sprites/sprite-parser";
import type { ServerActor } from "./actors/units";
import { whileOnline } from "./server-mode";

declare module "../game/gameplay" {
	interface Gameplay {
		/** How far the weapon reaches, in cells. */
		serverWeaponRange: number;
		/** False after an attack that was meant to be a single blow. */
		_serverAttackContinuous: boolean;
		isServerAttackTarget(actor: Actor | null | undefined): boolean;
		/**
		 * True once the request has been handed over, not when the blow has landed.
		 */
		sendServerAttack(actor: ServerActor, continuous?: boolean): boolean;
		/** Players may fight each other on this map; absent where nobody can tell. */
		isServerPvpMap?(): boolean;
		/** The player's own pet or homunculus. */
		isOwnCompanion?(id: number): boolean;
	}
}

/**
 * This reason only brings a message: the handler returns before it cancels, so the attack goes on.
 */
const NO_AMMUNITION = 3;
/**
 * The refusal's reason is the index, so the order matters; reasons beyond the list get a general
 * text.
 */
const REFUSALS = [
	"Anak panah tiada atau belum dipasang.",
	"Berat barang terlalu tinggi untuk menyerang.",
	"Berat barang terlalu tinggi untuk menggunakan skill.",
];

/**
 * A unit whose mesh is switched off counts as gone, even if it isn't marked dead.
 */
const isAlive = (actor: Actor | null | undefined): actor is ServerActor =>
	Boolean(actor && !actor.isDead && actor.mesh.isEnabled());

/** Walks up to somebody and strikes. The server may have said where it saw the two. */
function approach(
	game: Gameplay,
	actor: ServerActor,
	continuous: boolean,
	seen: Partial<Record<"startCell" | "targetCell", Cell>> = {},
): void {
	game.startServerApproach({
		...seen,
		kind: "attack",
		targetId: actor.serverId,
		// Read anew at each step, so a range that changes during the walk counts at once.
		range: () => game.serverWeaponRange,
		// Looked up by id each time, since the unit may have moved, died or been replaced;
		// undefined makes the approach give up.
		target() {
			const now = game.serverEntity(actor.serverId);
			if (!now || !game.isServerAttackTarget(now)) return undefined;
			const { x, z } = now.mesh.position;
			return { cell: game.serverCell(x, z), actor: now };
		},
		// The actor is there, because `target` gives either a cell with its actor or nothing, and
		// nothing ends the approach earlier.
		reached: (now) => game.sendServerAttack(now!, continuous),
		giveUp: () => game.cancelAutoAttack(),
	});
}

export function installServerAttack(game: Gameplay): void {
	game.serverWeaponRange = 1;
	game._serverAttackContinuous = true;
	// Kept from before the online handlers are put in place: it ends the attack here without
	// telling the server, and the online cancel calls it last.
	const endAttack = game.cancelAutoAttack;

	game.isServerAttackTarget = (actor) => {
		if (!isAlive(actor)) return false;
		if (actor.serverKind === MONSTER) return true;
		if (actor.serverKind !== PLAYER && actor.serverKind !== HOMUNCULUS) return false;
		// Without a way to tell that players may fight here, the answer is no; one's own companion
		// is spared even where they may.
		return Boolean(game.isServerPvpMap?.()) && !game.isOwnCompanion?.(actor.serverId);
	};

	game.sendServerAttack = (actor, continuous = true) => {
		const sent = send({ type: "attack", target: actor.serverId, continuous });
		if (sent) return true;
		// Not the online cancel, which would try to send a stop right after a send that failed.
		endAttack();
		game.warn("Serangan belum dapat dihantar. Cuba semula.");
		return false;
	};

	whileOnline(game, {
		cancelAutoAttack() {
			game.cancelServerApproach("cancel-attack");
			// A stop is sent only if an attack was intended, so cancelling while idle sends
			// nothing. The intent is read before `endAttack` runs.
			if (game.attackIntentTarget && gameNetwork()?.mapActive) send({ type: "stopAttack" });
			endAttack();
		},
		handleMonsterTap(actor, tapTime = clock()) {
			if (game.serverSkillMenu || !isAlive(actor) || game.isPlayerDead || !game.isLoaded) return;
			game.cancelServerWalkRoute();
			game.cancelServerApproach("target-tap");
			// While a skill waits for its target the tap belongs to it, and is used up even if the
			// one tapped is no monster.
			if (game.pendingSkillTarget) {
				if (actor.serverKind === MONSTER) game.aimSkillAt(actor);
				return;
			}
			if (actor.serverKind !== MONSTER) {
				game.cancelAutoAttack();
				if (isTownsfolk(actor.serverKind)) game.talkToServerNpc(actor.serverId);
				else game.showSpeechBubble(actor.name);
				return;
			}
			// During a cast a tap only changes the selection; the cancel below would go too far.
			if (game.skillCast) {
				game.targetMonster = actor;
				return;
			}
			const last = game.lastMonsterTap;
			// Both taps must meet the same actor object, with no more than `DOUBLE_TAP` between
			// them.
			const again = last?.monster === actor && tapTime - last.time <= DOUBLE_TAP;
			// So a single tap stops a running attack and selects; only the second one starts the
			// attack.
			game.cancelAutoAttack();
			game.targetMonster = actor;
			if (again) game.executeAutoAttack();
			else game.lastMonsterTap = { monster: actor, time: tapTime };
		},
		executeAutoAttack(continuous = true) {
			const grid = game.gat;
			if (game.serverSkillMenu || game.isHeldBySkill() || game.pendingSkillTarget || game.isPlayerDead) return;
			if (!grid || !game.playerMesh || !game.isLoaded || gameNetwork()?.recovering) return;
			const selected = game.targetMonster;
			const nearest = (): Actor | null => game.findNearestMonster(Number.POSITIVE_INFINITY);
			// A valid selection wins, which may be a player where fighting is allowed; otherwise
			// the nearest monster is taken, however far off.
			const target = (game.isServerAttackTarget(selected) ? selected : nearest()) as ServerActor | null;
			if (!target) return game.spawnNotificationPopup("Tiada monster berdekatan.", GREY);
			if (game.isSitting) send({ type: "sit", sit: false });
			// This must come before the new intent is written: the cancel judges by
			// `attackIntentTarget` whether to send a stop, and should see the old one.
			game.cancelAutoAttack();
			game.cancelServerWalkRoute();
			game.pendingServerPickup = null;
			game.targetMonster = target;
			game.attackIntentTarget = target;
			// Kept for later: `attackRange` walks up with the same wish, and `swingOneself` drops
			// the intent after a single blow.
			game._serverAttackContinuous = continuous;
			const from = game.serverCell(game.playerMesh.position.x, game.playerMesh.position.z);
			const to = game.serverCell(target.mesh.position.x, target.mesh.position.z);
			if (grid.canTargetCell(from.x, from.y, to.x, to.y, game.serverWeaponRange))
				game.sendServerAttack(target, continuous);
			else approach(game, target, continuous);
		},
		/** The pose of a blow that the server has told of. */
		updateAttack(frameMs) {
			// The timer runs even without a sheet, so the pose still ends. A swing of 300 ms at 16
			// ms a frame is over in the 19th frame, at 304.
			game.attackTimer += frameMs;
			const sheet = game.charAttackTexture;
			if (sheet) {
				const { direction, attackTimer, attackDuration } = game;
				const frame = spriteParser.characterFrame(sheet, direction, attackTimer, attackDuration, false, 5);
				game.showFigure(sheet, frame);
			}
			if (game.attackTimer >= game.attackDuration) game.isAttacking = false;
		},
	});

	const fight = { icon: "act_attack.png", category: "Combat" } as const;
	game.addFeature({
		actions: [
			{
				...fight,
				id: "attack_once",
				name: "Attack Once",
				desc: "Serang sasaran sekali. Double tap monster atau Auto Attack untuk serangan berterusan.",
				does: () => game.executeAutoAttack(false),
			},
			{
				...fight,
				id: "stop_attack",
				name: "Stop Attack",
				desc: "Hentikan serangan berterusan.",
				does: () => game.cancelAutoAttack(),
			},
		],
		enter() {
			// The range and the wish of an earlier stay must not carry over; the server tells the
			// range anew through `weaponRange`.
			game.serverWeaponRange = 1;
			game._serverAttackContinuous = true;
		},
		hears: {
			weaponRange({ range = 1 }) {
				// Never below one cell: a told range of 0 becomes 1.
				game.serverWeaponRange = Math.max(1, range);
			},
			attackFail({ reason }) {
				if (reason === NO_AMMUNITION) return void game.tell("Ammo sudah dipasang.");
				// Cancelled before the text is shown; a reason of 1 picks the second refusal.
				game.cancelAutoAttack();
				const text = REFUSALS[reason] ?? "Server menolak serangan. Semak weapon dan ammo.";
				game.warn(text);
			},
			attackRange({ target, targetX, targetY, x, y, range = 1 }) {
				// The range is taken over even if the rest of the message is ignored.
				game.serverWeaponRange = Math.max(1, range);
				const foe = game.attackIntentTarget as ServerActor | null;
				// Word about an earlier target is dropped, and a walk that is already under way
				// isn't started again.
				if (foe?.serverId !== target || game._serverApproach || game.isHeldBySkill()) return;
				send({ type: "stopAttack" });
				// If either coordinate is missing this is false, and spreading false adds nothing;
				// the approach then uses the cell where the client sees the target.
				const seen = targetX !== undefined && targetY !== undefined && { targetCell: { x: targetX, y: targetY } };
				// With a start cell the approach skips its own test of reach for the first plan.
				// Otherwise a client that believes itself in reach would strike again from the
				// same spot and be refused again.
				approach(game, foe, game._serverAttackContinuous, { startCell: { x, y }, ...seen });
			},
		},
	});
}
