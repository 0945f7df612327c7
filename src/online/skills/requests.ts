// Asking the map server for a skill. The request goes out once the target is in reach and in sight; then one waits for the
// answer, but never for good.

import type { Gameplay } from "../../game/gameplay";
import { OneCommand, type PendingCommand } from "../../game/pending";
import type { CastTarget, SpellProfile } from "../../game/spell-profile";
import type { NewCommand } from "../../net/commands";
import { GUILD_SKILLS } from "../../net/features/guild/state";
import { VENDING } from "../../net/features/stalls";
import { gameNetwork, send } from "../../net/network";
import { clock } from "../../shell/clock";
import { GREY } from "../../shell/colors";
import { extend } from "../../shell/extend";
import type { ServerActor } from "../actors/units";
import { whileOnline } from "../server-mode";

/** A skill that the server has been asked for. */
type CastRequest = PendingCommand & { profile: SpellProfile; context: CastTarget };

declare module "../../game/gameplay" {
	interface Gameplay {
		/** The one that has not been answered yet. */
		_serverCastRequest: CastRequest | null;
		/** An answer has come, or none is wanted any more. */
		forgetCastRequest(): void;
		/** The offer of a thing to cast a skill once; absent until things offer any. */
		itemSkillForProfile?(profile: SpellProfile): SpellProfile["skill"] | undefined;
	}
}

/**
 * After this long the request is dropped and the player may ask again. Without a limit, one lost
 * answer would hold the character.
 */
const ANSWER_MS = 15_000;
/**
 * Sent when the player breaks off a running cast by hand, provided the skill has been learned.
 */
const CAST_CANCEL = 275;

const ANY_REASON = "Skill ditolak server. Semak target, jarak dan syarat skill.";
const REASONS = new Map([
	[1, "SP tidak mencukupi."],
	[2, "HP tidak mencukupi."],
	[3, "Bahan skill tidak mencukupi."],
	[4, "Tunggu skill delay selesai."],
	[5, "Zeny tidak mencukupi."],
	[6, "Senjata ini tidak sesuai."],
	[7, "Red Gemstone diperlukan."],
	[8, "Blue Gemstone diperlukan."],
	[9, "Berat barang terlalu tinggi."],
	[11, "Target ini tidak sesuai."],
	[16, "Skill prasyarat diperlukan."],
	[23, "Keadaan watak tidak membenarkan skill."],
	[26, "Skill tidak boleh digunakan di tempat itu."],
	[57, "Pasang cart melalui Kafra dahulu."],
	[83, "Terlalu dekat dengan NPC. Bergerak lebih jauh sebelum buka kedai."],
]);

/**
 * A reason in the table always wins. Reason 0 isn't in it, so it gets a text by the kind of skill,
 * and a number found nowhere gets the general one.
 */
function refusalOf(skill: number, reason: number): string {
	const told = REASONS.get(reason);
	if (told) return told;
	// The server's general refusal, which for these has its usual causes.
	if (reason === 0 && skill >= GUILD_SKILLS) return "Skill guild ditolak. Semak syarat map/WoE, master dan cooldown.";
	if (reason === 0 && skill === VENDING) {
		return "Vending ditolak. Semak cart, syarat skill dan kawasan yang membenarkan kedai.";
	}
	return ANY_REASON;
}

/** A map that only takes some skills away lets a running cast go on. */
const SOME_SKILLS = 1;

/**
 * A profile with an offer takes its skill from the offer, any other from what the player has
 * learned. Undefined means it can't be cast, and callers stop there.
 */
const skillOf = (game: Gameplay, profile: SpellProfile) =>
	profile.itemOfferId === undefined ? game.skillInfo(profile.id) : game.itemSkillForProfile?.(profile);

/** Walks up to a target that stands too far away, or behind something, and asks again from there. */
function approach(game: Gameplay, profile: SpellProfile, { monster, targetId, point }: CastTarget): boolean {
	const foe = monster as ServerActor | null | undefined;
	game.cancelAutoAttack();
	// Range and target are given as functions, so they are worked out when the approach asks and
	// not fixed at the start.
	return game.startServerApproach({
		kind: "skill",
		profile,
		targetId: foe?.serverId ?? targetId ?? 0,
		range: () => profile.range,
		target() {
			// The skill may be lost on the way, by a reset or an offer that has ended; then there
			// is no use in walking on.
			if (!skillOf(game, profile)?.level) {
				game.cancelServerApproach("unlearned");
				return undefined;
			}
			// Without a creature the number belongs to something laid on the ground, which can be
			// walked up to only while it is visible.
			if (!foe) {
				const trap = game.serverSkillUnitData.get(targetId!);
				return trap?.visible ? { cell: trap } : undefined;
			}
			// Looked up anew by its number, because the creature may have gone, or have become no
			// valid target, since the walk began.
			const now = game.serverEntity(foe.serverId);
			if (!now || !game.validSkillTarget(now, profile)) return undefined;
			return { cell: game.serverCell(now.mesh.position.x, now.mesh.position.z), actor: now };
		},
		// Goes through beginSkillCast again, so every check is made once more from the new place.
		// For a creature the point is where it stands now, not where it stood at the tap.
		reached(now) {
			const at = now ? game.skillGroundPoint(now.mesh.position.x, now.mesh.position.z) : point;
			return game.beginSkillCast(profile, { monster: now ?? null, point: at, ...(targetId && { targetId }) });
		},
	});
}

function commandOf(
	game: Gameplay,
	profile: SpellProfile,
	{ monster, targetId, point }: CastTarget,
	skill: number,
): NewCommand {
	const { level, itemOfferId: offerId } = profile;
	const { x, y } = game.serverCell(point.x, point.z);
	// The creature first, then the number given, and the player's own character if there is
	// neither.
	const target = (monster as ServerActor | null | undefined)?.serverId ?? targetId ?? game.charAccountId;
	const onGround = profile.target === "Ground";
	// Level 5 of skill 19 on creature 9 becomes type "skill" with target 9. A ground skill sends
	// the cell instead, and has no target.
	if (offerId === undefined) {
		return onGround ? { type: "skillGround", skill, level, x, y } : { type: "skill", skill, level, target };
	}
	// A skill from a thing also names its offer, the character and the session, so that the
	// request is tied to that one offer.
	const answer = { offerId, ownerCharId: game.charId, clientSession: game._characterSession };
	return onGround
		? { type: "itemSkillGround", skill, level, x, y, ...answer }
		: { type: "itemSkill", skill, level, target, ...answer };
}

export function installSkillRequests(game: Gameplay): void {
	// Holds one request at a time and shows it as _serverCastRequest, where serverCast reads the
	// level that was asked for.
	const request = new OneCommand<Pick<CastRequest, "profile" | "context">>(game, {
		shown: "_serverCastRequest",
		patience: ANSWER_MS,
		unanswered() {
			console.warn("[HV_GAME] Skill request expired without a server response.");
			return "Skill belum mendapat jawapan. Cuba semula.";
		},
	});
	game.forgetCastRequest = () => request.forget();

	whileOnline(game, {
		// False means that nothing was sent. All checks come before the first change, so a refused
		// cast leaves walking and fighting as they were.
		beginSkillCast(profile, context) {
			const skill = skillOf(game, profile)?.dbId;
			const grid = game.gat;
			if (!skill || !grid || gameNetwork()?.recovering) return false;
			if (game.serverSkillMenu || game.isHeldBySkill()) return false;
			if (!game.playerMesh || !game.isLoaded || game.isGameplayLoading || game.isPlayerDead) return false;
			const { monster, targetId, point } = context;
			if (monster && !game.validSkillTarget(monster, profile)) return false;
			const { position } = game.playerMesh;
			// A creature may have moved since the tap, so its present place counts; the point is
			// used only when there is no creature.
			const end = monster?.mesh.position ?? point;
			const from = game.serverCell(position.x, position.z);
			const to = game.serverCell(end.x, end.z);
			if (!grid.canTargetCell(from.x, from.y, to.x, to.y, profile.range)) {
				const isOneself = !monster && targetId === game.charAccountId;
				// Only a skill aimed at somebody else is worth a walk. Ground skills, and those on
				// oneself, end with a message instead.
				if (profile.target !== "Ground" && profile.target !== "Self" && !isOneself) {
					return approach(game, profile, context);
				}
				// Asked only after canTargetCell has said no. If the distance alone is fine,
				// something must stand in between, and the message says so.
				const near = grid.isCellInTargetRange(from.x, from.y, to.x, to.y, profile.range);
				const far = `Sasaran di luar kawasan. Range ${profile.range} petak.`;
				game.spawnNotificationPopup(near ? "Sasaran terlindung oleh halangan." : far, GREY);
				return false;
			}
			// Walking and attacking end before the skill is sent, so no later step or blow gets in
			// its way. The old request is dropped because there is room for only one.
			game.stopWalking();
			game.cancelServerWalkRoute();
			game.pendingSkillTarget = null;
			game.cancelAutoAttack();
			game.hideCastHud();
			game.forgetCastRequest();
			return request.send(commandOf(game, profile, context, skill), { profile, context });
		},
		/** Its release comes from the server. */
		finishSkillCast() {},
		// Empty, because damage and effects come with the server's events; doing them here as well
		// would show them twice.
		executeSkill() {},
		executeAdditionalMagic() {},
		getWeaponReach: () => game.serverWeaponRange,
	});

	extend(game, "castSkill", (next) => (id) => {
		if (game.serverSkillMenu) return game.warn("Pilih atau batal menu skill dahulu.");
		if (game.serverOnline) {
			if (game._serverCastRequest) return game.warn("Menunggu jawapan skill daripada server.");
			const skill = game.skillInfo(id)?.dbId ?? 0;
			// The time at which the skill is free again, on the scale of clock(). A skill without
			// an entry counts as 0 and is never held back.
			if ((game.serverSkillCooldowns.get(skill) ?? 0) > clock()) {
				return game.spawnNotificationPopup("Tunggu cooldown skill ini selesai.", GREY);
			}
		}
		next(id);
	});

	extend(game, "cancelSkillCast", (next) => (message, silent) => {
		// Comes first, so a walk towards a target ends whoever cancels, and whether or not a cast
		// is running.
		game.cancelServerApproach("cancel-skill");
		// No message and not silent means that the player pressed cancel. Calls from the code pass
		// one or the other.
		const byHand = !message && !silent;
		// The server has begun this cast and only the server can end it. So the display stays, and
		// next isn't called until its answer comes.
		if (game.serverOnline && byHand && game.skillCast?.skillId !== undefined) {
			const cancel = game.skillCatalog.find(({ dbId }) => dbId === CAST_CANCEL);
			if (cancel?.level) send({ type: "skill", skill: CAST_CANCEL, level: cancel.level, target: game.charAccountId });
			else game.warn("Casting berhenti bila diganggu serangan. Cast Cancel ialah skill Sage.");
			return;
		}
		// Cancelled by hand, a request that is already out stays pending: its answer may still
		// come, and castSkill refuses another one until then.
		if (!byHand) game.forgetCastRequest();
		next(message, silent);
	});

	game.finishServerCast = (skill) => {
		const cast = game.skillCast;
		// A cast that the server announced has its own skillId; one begun locally is known by its
		// profile. A cast of another skill is left alone.
		if (cast && (cast.skillId ?? cast.profile.skill.dbId) === skill) game.cancelSkillCast("", true);
		// For an answer that comes without any cast having begun, as with a skill that takes no
		// time.
		if (game._serverCastRequest?.profile.skill.dbId === skill) game.forgetCastRequest();
	};

	game.addFeature({
		hears: {
			skillFail({ skill, reason }) {
				// Silent, so that the refusal below is all the player reads. It also drops the
				// request and so frees the character.
				game.cancelSkillCast("", true);
				game.warn(refusalOf(skill, reason));
			},
			skillMapRestriction({ reason, message }) {
				if (reason !== SOME_SKILLS) game.cancelSkillCast("", true);
				game.warn(message);
			},
			// A delay after the skill means that it has been done, so it ends the waiting even if
			// no cast or hit was told.
			skillDelay: ({ skill }) => game.finishServerCast(skill),
			castCancel({ source }) {
				// The message keeps this from counting as cancelled by hand, which would ask the
				// server again instead of ending the cast.
				if (source === game.charAccountId) game.cancelSkillCast("Casting dibatalkan oleh server.");
			},
		},
	});
}
