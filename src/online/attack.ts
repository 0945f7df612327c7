// The player's attacks and defeats where the map server decides them: the client says whom it wants to hit, walks up to
// them, and shows what comes of it when it is told.

import type { Rectangle } from "../engine/gui";
import type { Actor } from "../game/actors";
import type { Gameplay } from "../game/gameplay";
import type { Cell } from "../game/place";
import { BUTTON, PAPER } from "../kit/hud-style";
import { centredLine, panel } from "../kit/window-kit";
import { gameNetwork, send } from "../net/network";
import { clock } from "../shell/clock";
import { GREY, YELLOW } from "../shell/colors";
import { spriteParser } from "../sprites/sprite-parser";
import { FELL, HOMUNCULUS, isTownsfolk, MONSTER, PLAYER, type ServerActor } from "./actors";
import { whileOnline } from "./server-mode";

declare module "../game/gameplay" {
	interface Gameplay {
		/** How far the weapon reaches, in cells. */
		serverWeaponRange: number;
		/** False after an attack that was meant to be a single blow. */
		_serverAttackContinuous: boolean;
		serverRespawnButton: Rectangle | null;
		isServerAttackTarget(actor: Actor | null | undefined): boolean;
		sendServerAttack(actor: ServerActor, continuous?: boolean): boolean;
		showServerRespawn(): void;
		/** Players may fight each other on this map; absent where nobody can tell. */
		isServerPvpMap?(): boolean;
		/** The player's own pet or homunculus. */
		isOwnCompanion?(id: number): boolean;
	}
}

const DOUBLE_TAP = 350;
const NO_AMMUNITION = 3;
const REFUSALS = [
	"Anak panah tiada atau belum dipasang.",
	"Berat barang terlalu tinggi untuk menyerang.",
	"Berat barang terlalu tinggi untuk menggunakan skill.",
];

const isAlive = (actor: Actor | null | undefined): actor is ServerActor =>
	Boolean(actor && !actor.isDead && actor.mesh.isEnabled());

export function installServerAttack(game: Gameplay): void {
	game.serverWeaponRange = 1;
	game._serverAttackContinuous = true;
	game.serverRespawnButton = null;
	const endAttack = game.cancelAutoAttack;

	game.isServerAttackTarget = (actor) => {
		if (!isAlive(actor)) return false;
		if (actor.serverKind === MONSTER) return true;
		if (actor.serverKind !== PLAYER && actor.serverKind !== HOMUNCULUS) return false;
		return Boolean(game.isServerPvpMap?.()) && !game.isOwnCompanion?.(actor.serverId);
	};

	function nearestMonster(): ServerActor | undefined {
		const { position } = game.playerMesh!;
		let nearest: ServerActor | undefined;
		let least = Number.POSITIVE_INFINITY;
		for (const actor of game.monsters) {
			if (actor.serverKind !== MONSTER || !isAlive(actor)) continue;
			const { x, y, z } = actor.mesh.position;
			const distance = (x - position.x) ** 2 + (y - position.y) ** 2 + (z - position.z) ** 2;
			if (distance >= least) continue;
			least = distance;
			nearest = actor;
		}
		return nearest;
	}

	function approach(actor: ServerActor, continuous: boolean, cells: Partial<Record<"startCell" | "targetCell", Cell>>) {
		game.startServerApproach({
			...cells,
			kind: "attack",
			targetId: actor.serverId,
			range: () => game.serverWeaponRange,
			target() {
				const now = game.serverEntity(actor.serverId);
				if (!now || !game.isServerAttackTarget(now)) return undefined;
				const { x, z } = now.mesh.position;
				return { cell: game.serverCell(x, z), actor: now };
			},
			reached: (now) => game.sendServerAttack(now!, continuous),
			giveUp: () => game.cancelAutoAttack(),
		});
	}

	game.sendServerAttack = (actor, continuous = true) => {
		const sent = send({ type: "attack", target: actor.serverId, continuous });
		if (sent) return true;
		endAttack();
		game.spawnNotificationPopup("Serangan belum dapat dihantar. Cuba semula.", YELLOW);
		return false;
	};

	game.showServerRespawn = () => {
		if (!game.hudAdt) return;
		if (!game.serverRespawnButton) {
			// Below the fallen, so that one sees who it is.
			const button = panel("serverRespawn", { width: 500, height: 90 }, BUTTON);
			button.topInPixels = 150;
			button.zIndex = 500;
			button.addControl(centredLine("serverRespawnText", "RETURN TO SAVE POINT", 500, 27, PAPER));
			game.bindTouchButton(button, () => void send({ type: "respawn" }));
			game.serverRespawnButton = button;
			game.hudAdt.addControl(button);
		}
		game.serverRespawnButton.isVisible = true;
	};

	const rise = (): void => {
		game.isPlayerDead = false;
		game.characterActionMotion = null;
		game.playerMaterial?.emissiveColor.set(0, 0, 0);
		if (game.serverRespawnButton) game.serverRespawnButton.isVisible = false;
	};

	whileOnline(game, {
		cancelAutoAttack() {
			game.cancelServerApproach("cancel-attack");
			if (game.attackIntentTarget && gameNetwork()?.mapActive) send({ type: "stopAttack" });
			endAttack();
		},
		handleMonsterTap(actor, tapTime = clock()) {
			if (game.serverSkillMenu || !isAlive(actor) || game.isPlayerDead || !game.isLoaded) return;
			game.cancelServerWalkRoute();
			game.cancelServerApproach("target-tap");
			if (game.pendingSkillTarget) return game.aimSkillAt(actor);
			if (actor.serverKind !== MONSTER) {
				game.cancelAutoAttack();
				if (isTownsfolk(actor.serverKind)) game.talkToServerNpc(actor.serverId);
				else game.showSpeechBubble(actor.name);
				return;
			}
			if (game.skillCast) {
				game.targetMonster = actor;
				return;
			}
			const last = game.lastMonsterTap;
			const again = last?.monster === actor && tapTime - last.time <= DOUBLE_TAP;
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
			const target = game.isServerAttackTarget(selected) ? (selected as ServerActor) : nearestMonster();
			if (!target) return game.spawnNotificationPopup("Tiada monster berdekatan.", GREY);
			if (game.isSitting) send({ type: "sit", sit: false });
			game.cancelAutoAttack();
			game.cancelServerWalkRoute();
			game.pendingServerPickup = null;
			game.targetMonster = target;
			game.attackIntentTarget = target;
			game._serverAttackContinuous = continuous;
			const from = game.serverCell(game.playerMesh.position.x, game.playerMesh.position.z);
			const to = game.serverCell(target.mesh.position.x, target.mesh.position.z);
			if (grid.canTargetCell(from.x, from.y, to.x, to.y, game.serverWeaponRange))
				game.sendServerAttack(target, continuous);
			else approach(target, continuous, {});
		},
		/** The pose of a blow that the server has told of. */
		updateAttack(frameMs) {
			game.attackTimer += frameMs;
			const sheet = game.charAttackTexture;
			if (sheet) {
				const { direction, attackTimer, attackDuration } = game;
				const frame = spriteParser.characterFrame(sheet, direction, attackTimer, attackDuration, false, 5);
				game.showFigure(sheet, frame);
			}
			if (game.attackTimer >= game.attackDuration) game.isAttacking = false;
		},
		handlePlayerDefeat() {
			game.cancelServerWalkRoute();
			game.charHp = 0;
			if (game.isPlayerDead) return;
			game.isPlayerDead = true;
			game.isSitting = false;
			game.stopWalking();
			game.cancelSkillCast("", true);
			game.cancelAutoAttack();
			game.showServerRespawn();
		},
	});

	game.addFeature({
		enter() {
			game.serverWeaponRange = 1;
			game._serverAttackContinuous = true;
			if (game.serverRespawnButton) game.serverRespawnButton.isVisible = false;
		},
		leave() {
			if (game.serverRespawnButton) game.serverRespawnButton.isVisible = false;
		},
		hears: {
			weaponRange({ range }) {
				game.serverWeaponRange = Math.max(1, range);
			},
			attackFail({ reason }) {
				if (reason === NO_AMMUNITION) return void game.spawnNotificationPopup("Ammo sudah dipasang.", "#ffffff");
				game.cancelAutoAttack();
				const text = REFUSALS[reason] ?? "Server menolak serangan. Semak weapon dan ammo.";
				game.spawnNotificationPopup(text, YELLOW);
			},
			attackRange({ target, targetX, targetY, x, y, range }) {
				game.serverWeaponRange = Math.max(1, range);
				const foe = game.attackIntentTarget as ServerActor | null;
				if (foe?.serverId !== target || game._serverApproach || game.isHeldBySkill()) return;
				send({ type: "stopAttack" });
				const cells = { startCell: { x, y }, targetCell: { x: targetX, y: targetY } };
				approach(foe, game._serverAttackContinuous, cells);
			},
			vanish({ id, reason }) {
				if (id === game.charAccountId && reason === FELL) game.handlePlayerDefeat();
			},
			revive({ id }) {
				if (id === game.charAccountId) rise();
			},
			stat({ stat, value }) {
				if (stat !== HP) return;
				if (!value) game.handlePlayerDefeat();
				else if (game.isPlayerDead) rise();
			},
		},
	});
}

const HP = 5;
