// One tap on the world that is meant for a companion: the creature to be tamed, or where the homunculus goes, whom it fights
// and on what it uses a skill.

import type { Feature } from "../game/features";
import type { Gameplay } from "../game/gameplay";
import type { Homunculus } from "../net/features/companions/state";
import { HOMUNCULUS, MONSTER, PET, PLAYER } from "../net/unit-kinds";
import type { Stamp } from "../shell/era";
import { extend } from "../shell/extend";

export type AimType = "homMove" | "homAttack" | "homSkill" | "homSkillGround";

/** Somebody who can be tapped. */
type Tapped = Parameters<NonNullable<Feature["unitTapped"]>>[0];

interface Aim {
	type: AimType;
	/** The homunculus. */
	id: number;
	skill: number;
	level: number;
	counts: Stamp;
}

declare module "../game/gameplay" {
	interface Gameplay {
		companionAim: Aim | null;
		/** The next tap is an order for the homunculus. */
		beginCompanionAim(type: AimType, own: Homunculus, skill?: { id: number; level: number }): void;
		/** Gives up the aim, and the creature that was to be tamed. */
		cancelCompanionSelection(): void;
	}
}

/** Whoever opens one of these has something else in mind. */
const TURNED_TO = new Set<string>([
	"partyWindow",
	"guildWindow",
	"economyWindow",
	"friendsWindow",
	"whisperWindow",
	"playerMenu",
]);
const TARGETS = new Set([PLAYER, MONSTER, PET, HOMUNCULUS]);

const isForPlace = ({ type }: Pick<Aim, "type">): boolean => type === "homMove" || type === "homSkillGround";

/** `isChosen` tells whether what opens now was opened by the player. */
export function installAim(game: Gameplay, window: { close(): void }, isChosen: () => boolean): void {
	game.companionAim = null;

	/** The aim, as long as there is a homunculus to carry it out. */
	function validCompanionAim(): Aim | null {
		const { companionAim: aim } = game;
		if (aim && !(aim.counts() && game.socialReady() && game.companionActive("homunculus", aim.id)))
			game.companionAim = null;
		return game.companionAim;
	}

	game.cancelCompanionSelection = () => {
		game.companionAim = null;
		const { capture } = game.companions;
		if (capture) game.sendCompanionCommand({ type: "petCancelCapture", captureId: capture.captureId });
	};

	game.beginCompanionAim = (type, { id }, { id: skill, level } = { id: 0, level: 0 }) => {
		if (!game.socialReady() || !game.companionActive("homunculus", id)) return;
		if (game.isHeldBySkill() || game.pendingSkillTarget)
			return game.warn("Selesaikan pilihan atau casting skill dahulu.");
		game.cancelCompanionSelection();
		game.cancelAutoAttack();
		game.cancelServerWalkRoute();
		game.companionAim = { type, id, skill, level, counts: game.stampServerMap() };
		window.close();
		game.tell(`Tap ${isForPlace({ type }) ? "lokasi pada peta" : "sasaran"}. Action Homunculus untuk batal.`);
	};

	function sendTo({ id, type, skill, level }: Aim, x: number, z: number): void {
		const cell = game.serverCell(x, z);
		const sent = game.sendCompanionCommand(
			type === "homMove" ? { type, id, ...cell } : { type: "homSkillGround", id, skill, level, ...cell },
		);
		if (sent) game.companionAim = null;
	}

	function sendAt(aim: Aim, { serverId: target, serverKind: kind, isDead, mesh }: Tapped): void {
		const { type, id, skill, level } = aim;
		if (isDead || !TARGETS.has(kind)) return;
		if (isForPlace(aim)) {
			sendTo(aim, mesh.position.x, mesh.position.z);
			return;
		}
		const isRival = game.isServerPvpMap?.() && (kind === PLAYER || (kind === HOMUNCULUS && target !== id));
		if (type === "homAttack" && kind !== MONSTER && !isRival) return;
		const sent = game.sendCompanionCommand(
			type === "homAttack" ? { type, id, target, continuous: true } : { type: "homSkill", id, skill, level, target },
		);
		if (sent) game.companionAim = null;
	}

	function tame({ serverId: target, serverKind, isDead }: Tapped, captureId: number): void {
		if (serverKind !== MONSTER || isDead) return;
		game.cancelAutoAttack();
		game.sendCompanionCommand({ type: "petCapture", captureId, target });
	}

	extend(game, "requestServerWalk", (next) => (x, z, forPickup) => {
		// A tap that was meant for the homunculus never walks the player, also when it can't be told just now.
		if (!game.companionAim) return next(x, z, forPickup);
		const aim = validCompanionAim();
		if (aim && isForPlace(aim)) sendTo(aim, x, z);
	});
	extend(game, "openInPlace", (next) => (opened, open, unasked) => {
		const isOpen = next(opened, open, unasked);
		if (isOpen && isChosen() && TURNED_TO.has(opened)) {
			game.cancelCompanionSelection();
			game.cancelCompanionEggs();
		}
		return isOpen;
	});

	game.addFeature({
		enter() {
			game.companionAim = null;
		},
		leave() {
			game.companionAim = null;
		},
		unitTapped(actor) {
			if (!game.socialReady()) return false;
			const { capture } = game.companions;
			const isMeant = Boolean(capture || game.companionAim);
			const aim = validCompanionAim();
			if (capture) tame(actor, capture.captureId);
			else if (aim) sendAt(aim, actor);
			return isMeant;
		},
		hears: {
			companionsState: () => void validCompanionAim(),
			disconnect() {
				game.companionAim = null;
			},
			warp() {
				game.companionAim = null;
			},
		},
	});
}
