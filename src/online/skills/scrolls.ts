// Spells that a thing lends for one use, such as a scroll: they are aimed and cast like learned ones. Whoever turns to
// another skill, or gives up the aim, gives the scroll back.

import type { CatalogSkill } from "../../data/character-record";
import { skillData, valueAt } from "../../data/skill-timing";
import type { Gameplay } from "../../game/gameplay";
import type { SpellProfile } from "../../game/spell-profile";
import type { ServerEvent } from "../../net/events";
import { send } from "../../net/network";
import { HV_TCP_DATA } from "../../net/tables";
import { entryOf } from "../../shell/entry-of";
import { extend } from "../../shell/extend";

type Offer = ServerEvent<"itemSkillOffer"> & { session: number };

declare module "../../game/gameplay" {
	interface Gameplay {
		/** The spell that can be cast now without having been learned. */
		serverItemSkillOffer: Offer | null;
	}
}

const FARTHEST = 1023;
const NOT_CAST = "Skill item belum dihantar. Guna item semula.";

function profileOfOffer({ offerId, skill, level, name, target, range }: Offer): SpellProfile {
	const [id, known] = HV_TCP_DATA.labels[skill] ?? [`item_skill_${skill}`, name || "Item skill"];
	return {
		id,
		name: known,
		level,
		target,
		cost: 0,
		castMs: 0,
		delayMs: 0,
		hits: 1,
		skill: { id, dbId: skill, name: known, level, targetType: target } as CatalogSkill,
		range: Math.min(FARTHEST, Math.max(1, range)),
		duration: valueAt(entryOf(skillData.skills, id)?.duration, level),
		itemOfferId: offerId,
	};
}

export function installItemSkillOffer(game: Gameplay): void {
	let profile: SpellProfile | null = null;
	/** The player knows that a target is wanted. */
	let asked = false;
	/** What ran before ends; the scroll stays. */
	let isBeginning = false;
	game.serverItemSkillOffer = null;

	function put(offer: Offer | null): void {
		game.serverItemSkillOffer = offer;
		profile = offer && profileOfOffer(offer);
		asked = false;
	}

	const live = (): Offer | null => {
		const offer = game.serverItemSkillOffer;
		return offer && game.isCurrent(offer) ? offer : null;
	};

	/** Whatever was begun with it ends; a cast that the server has been asked for goes on. */
	function clearServerItemSkill(giveBack = false): void {
		const offer = game.serverItemSkillOffer;
		if (!offer) return;
		const isOpen = live() !== null;
		const spell = profile;
		put(null);
		if (game.pendingSkillTarget === spell) game.pendingSkillTarget = null;
		if (game._serverApproach?.profile === spell) game.cancelServerApproach("item-selection-closed");
		if (!game.skillCast && !game._serverCastRequest && !game.pendingSkillTarget) game.hideCastHud();
		if (!giveBack || !isOpen || !game.serverOnline) return;
		const stamps = { ownerCharId: game.charId, clientSession: game._characterSession };
		send({ type: "itemSkillCancel", offerId: offer.offerId, ...stamps });
	}

	const mayAim = (): boolean => game.socialReady() && Boolean(game.playerMesh && game.gat) && !game.serverSkillMenu;

	const isFree = (): boolean =>
		mayAim() &&
		!game.pendingSkillTarget &&
		!game.skillCast &&
		!game._serverCastRequest &&
		!game._serverApproach?.profile;

	function selectServerItemSkill(): void {
		const spell = profile;
		if (!spell || !mayAim()) return;
		asked = true;
		game.cancelServerWalkRoute();
		isBeginning = true;
		game.startSkill(spell, "Tap sasaran");
		isBeginning = false;
		// Where nothing is to be aimed, nothing can be tried again.
		if (spell.target !== "Self" || game._serverCastRequest || !live()) return;
		clearServerItemSkill(true);
		game.warn(NOT_CAST);
	}

	game.itemSkillForProfile = ({ itemOfferId, skill, level }) => {
		const offer = live();
		const isMeant = offer?.offerId === itemOfferId && offer?.skill === skill.dbId && offer?.level === level;
		return isMeant ? profile?.skill : undefined;
	};

	extend(game, "cancelSkillCast", (next) => (message, silent) => {
		next(message, silent);
		if (!isBeginning) clearServerItemSkill(true);
	});
	extend(game, "castSkill", (next) => (id) => {
		clearServerItemSkill(true);
		next(id);
	});

	game.addFeature({
		enter: () => clearServerItemSkill(),
		leave: () => clearServerItemSkill(),
		hears: {
			itemSkillOffer(event) {
				clearServerItemSkill();
				put({ ...event, session: game._characterSession });
				selectServerItemSkill();
			},
			itemSkillClosed({ offerId }) {
				if (game.serverItemSkillOffer?.offerId === offerId) clearServerItemSkill();
			},
			warp: () => clearServerItemSkill(),
			disconnect: () => clearServerItemSkill(),
		},
		everyFrame() {
			if (!profile || !live() || !isFree()) return;
			// It came while something else was to be chosen.
			if (!asked) return selectServerItemSkill();
			game.pendingSkillTarget = profile;
			game.showCastHud(`${profile.name} - Pilih semula sasaran`, 0);
		},
		refused(command) {
			if (command.type !== "itemSkill" && command.type !== "itemSkillGround") return;
			if (command.generation !== game.serverGeneration || live()?.offerId !== command.offerId) return;
			clearServerItemSkill(true);
			game.warn(NOT_CAST);
		},
	});
}
