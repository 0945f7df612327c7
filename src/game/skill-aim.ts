// From a skill to its target: why it can't be begun just now, and the tap that tells whom or where it is meant for.

import type { CatalogSkill } from "../data/character-record";
import { type DemoSkill, demoSkills } from "../data/demo-catalogs";
import type { SkillAim } from "../data/skill-timing";
import type { AbstractMesh, Camera, PointerInfo, Scene } from "../engine/core";
import type { Waypoint } from "../maps/map";
import { MONSTER, PLAYER } from "../net/unit-kinds";
import { clock } from "../shell/clock";
import { BLUE, GREY, RED, YELLOW } from "../shell/colors";
import type { Actor } from "./actors";
import { hideAll } from "./features";
import type { Gameplay } from "./gameplay";
import { actorsUnder, groundPoint } from "./input";
import { cellAt, centreOfCell } from "./place";
import { profileOf, type SpellProfile } from "./spell-profile";

/**
 * Takes a skill from the wish to cast it to a chosen target, and hands both to beginSkillCast.
 * castSkill turns an id into a profile and checks whether it may begin. startSkill then casts at
 * once if the target is clear, or parks the profile in pendingSkillTarget, the state that the
 * later tap reads. From there a tap goes by the profile's target to a trap, a body or a ground
 * cell. A refused tap leaves the profile waiting, so the player can tap again.
 */
declare module "./gameplay" {
	interface Gameplay {
		/** What a character can do that belongs to no account. */
		HV_SKILLS_DATA: readonly DemoSkill[];
		/** The skill whose target is still to be chosen. */
		pendingSkillTarget: SpellProfile | null;
		/**
		 * On the scale of clock(); castSkill refuses until that moment, and 0 means no wait.
		 */
		skillCooldownUntil: number;
		/** What a cast would be; nothing for a skill that isn't learned, or that can't be cast. */
		spellProfile(id: string): SpellProfile | null;
		/** Casts a learned skill, or asks for its target first. */
		castSkill(id: string): void;
		/** Leaves everything else for a skill: begins at once where its target is clear, else asks for that. */
		startSkill(profile: SpellProfile, whom?: string): void;
		/** Whether a cast of it does anything where no map server sees to that. */
		isSkillEffectReady(id: string): boolean;
		validSkillMonster(actor: Actor | null | undefined): actor is Actor;
		validSkillTarget(actor: Actor | null | undefined, profile: SpellProfile): boolean;
		skillGroundPoint(x: number, z: number): Waypoint;
		/** True when a skill waited for its target and took the tap. */
		handleSkillWorldPointer(scene: Scene, camera: Camera, info: PointerInfo): boolean;
		/**
		 * False when nothing was begun: no ground skill waits, or the place is refused.
		 */
		chooseSkillGround(x: number, z: number): boolean;
		/** Gives the waiting skill a creature as its target. */
		aimSkillAt(actor: Actor): void;
		/** The trap under a tap; absent where no server lays traps. */
		trapUnder?(scene: Scene): { id: number; point: Waypoint } | undefined;
	}
}

/** Spells beyond those of the demo character that work without a map server, too. */
export const moreMagic: ReadonlySet<string> = new Set([
	"mg_sight",
	"mg_stonecurse",
	"mg_napalmbeat",
	"mg_fireball",
	"mg_firewall",
	"mg_frostdiver",
	"mg_thunderstorm",
	"wz_waterball",
	"wz_icewall",
	"wz_firepillar",
	"wz_frostnova",
	"wz_earthspike",
	"wz_sightblaster",
	"wz_estimation",
]);

const DEMO_LEVEL = 10;
/**
 * The one skill, by dbId, that may be aimed at a dead player.
 */
const RESURRECTION = 54;

/**
 * Attack has no entry, so startSkill falls back on its own wording for it.
 */
const PROMPTS: Partial<Record<SkillAim, string>> = {
	Ground: "Tap tempat",
	Trap: "Tap perangkap",
	Support: "Tap diri atau sasaran",
};

/** A place is meant, whoever stands before it. */
const isNobody = (mesh: AbstractMesh): boolean =>
	mesh.isPickable && mesh.isVisible && mesh.isEnabled() && !mesh.name.startsWith("mob_");

export function installSkillAim(game: Gameplay): void {
	game.HV_SKILLS_DATA = demoSkills;
	game.pendingSkillTarget = null;
	game.skillCooldownUntil = 0;
	const toast = (text: string, color = GREY): void => game.spawnNotificationPopup(text, color);

	game.skillGroundPoint = (x, z) => ({ x, y: game.gat?.getAltitude(x, z) ?? 0, z });
	// Takes the ground's height rather than the mesh's, since the player's mesh is set
	// STANDING_HEIGHT above the ground.
	const feetOf = ({ position }: AbstractMesh): Waypoint => game.skillGroundPoint(position.x, position.z);

	game.validSkillMonster = (actor): actor is Actor => Boolean(actor && !actor.isDead && actor.mesh?.isEnabled());

	game.validSkillTarget = (actor, { target, skill }) => {
		// Dead players must be dealt with first, because validSkillMonster turns away whoever is
		// dead.
		if (game.serverOnline && actor?.serverKind === PLAYER && actor.isDead) {
			return target === "Support" && skill.dbId === RESURRECTION && Boolean(actor.mesh?.isEnabled());
		}
		if (!game.validSkillMonster(actor)) return false;
		// Offline, whoever lives will do. Online, a monster suits every skill that gets here, a
		// player those that aren't attacks.
		return !game.serverOnline || actor.serverKind === MONSTER || (target !== "Attack" && actor.serverKind === PLAYER);
	};

	game.isSkillEffectReady = (id) =>
		game.serverOnline ||
		moreMagic.has(id) ||
		game.HV_SKILLS_DATA.some((skill) => skill.id === id && skill.type === "Active");

	game.spellProfile = (id) => {
		const learned = game.serverCharacter ? game.skillInfo(id) : game.HV_SKILLS_DATA.find((skill) => skill.id === id);
		// Demo skills carry no learned level, so they share one. A catalog skill without a level
		// counts as 0 and yields no profile.
		const level = game.serverCharacter ? ((learned as CatalogSkill | undefined)?.level ?? 0) : DEMO_LEVEL;
		if (!learned || level <= 0 || learned.type === "Passive") return null;
		// DEX shortens the cast here: 75 of 150 halves it, unless the skill ignores DEX. A range
		// below 0 becomes the weapon's reach, so -1 with a reach of 3 gives 3.
		return profileOf(learned, level, {
			dex: game.charDex,
			reach: game.getWeaponReach(),
			serverOnline: game.serverOnline,
		});
	};

	game.castSkill = (id) => {
		// These cases end without a word; the refusals below each tell the player why.
		if (!game.playerMesh || game.isPlayerDead || !game.isLoaded || game.isGameplayLoading) return;
		if (game.skillCast) return toast("Sedang casting. Batal atau tunggu selesai.", YELLOW);
		if (clock() < game.skillCooldownUntil) return toast("Tunggu skill delay selesai.");
		const profile = game.spellProfile(id);
		if (!profile) return toast("Skill belum dipelajari atau skill pasif.", YELLOW);
		if (!game.isSkillEffectReady(id)) return toast(`Skill effect is not implemented yet: ${profile.name}`);
		// Having exactly the cost is enough: with a cost of 20, 20 SP pass and 19 don't.
		if (game.charSp < profile.cost) return toast(`Not enough SP! Requires ${profile.cost} SP.`, RED);
		game.startSkill(profile);
	};

	// Checks neither SP nor delay; castSkill has done so before it calls. The wording in whom
	// shows up where PROMPTS has none for the target.
	game.startSkill = (profile, whom = "Tap monster") => {
		// Earlier doings end before the new profile is parked or cast, so that ending them can't
		// touch it.
		game.cancelSkillCast("", true);
		game.cancelAutoAttack();
		game.stopWalking();
		if (game.isSitting) game.toggleSitStand();
		hideAll(game, ["skillWindow", "actionWindow", "statusWindow", "unifiedBagModal"]);
		game.hideTooltipCard();

		const { target } = profile;
		// A creature selected earlier spares the tap if the skill may be used on it.
		const selected = game.targetMonster;
		const isForSomebody = target === "Attack" || target === "Support";
		if (target === "Self") game.beginSkillCast(profile, { monster: null, point: feetOf(game.playerMesh!) });
		else if (isForSomebody && game.validSkillTarget(selected, profile)) game.aimSkill(profile, selected!);
		else {
			const prompt = PROMPTS[target] ?? whom;
			game.pendingSkillTarget = profile;
			game.showCastHud(`${profile.name} - ${prompt}`, 0);
			toast(`${prompt} untuk ${profile.name}`, BLUE);
		}
	};

	// Doesn't check the actor: callers must have passed it through validSkillTarget, which also
	// makes sure that it has a mesh.
	game.aimSkill = (profile, actor) => game.beginSkillCast(profile, { monster: actor, point: feetOf(actor.mesh) });

	const aimAtOneself = (profile: SpellProfile): boolean =>
		game.beginSkillCast(profile, {
			monster: null,
			targetId: game.charAccountId,
			point: feetOf(game.playerMesh!),
		});

	game.aimSkillAt = (actor) => {
		// Skills that aren't attacks, and unfit actors, are passed over silently, and the skill
		// goes on waiting.
		const profile = game.pendingSkillTarget;
		if (profile?.target === "Attack" && game.validSkillTarget(actor, profile)) game.aimSkill(profile, actor);
	};

	function aimAtTrap(profile: SpellProfile, scene: Scene): void {
		// Trap stays a target online alone; profileOf turns it into Ground otherwise.
		const trap = game.trapUnder?.(scene);
		if (trap) game.beginSkillCast(profile, { monster: null, targetId: trap.id, point: trap.point });
		else toast("Pilih perangkap yang masih aktif.");
	}

	function aimAtBody(profile: SpellProfile, scene: Scene): void {
		const own = { mesh: game.playerMesh, serverKind: PLAYER } as Actor;
		const [touched] = actorsUnder(game, scene, profile.target === "Support" ? own : undefined);
		if (touched === own) aimAtOneself(profile);
		else if (touched && game.validSkillTarget(touched, profile)) game.aimSkill(profile, touched);
		else {
			const wantsTheDead = profile.skill.dbId === RESURRECTION;
			toast(wantsTheDead ? "Pilih pemain yang sudah mati." : "Pilih sasaran yang masih hidup.");
		}
	}

	game.handleSkillWorldPointer = (scene, camera, info) => {
		const profile = game.pendingSkillTarget;
		if (!profile) return false;
		if (profile.target === "Trap") aimAtTrap(profile, scene);
		else if (profile.target !== "Ground") aimAtBody(profile, scene);
		else {
			// isNobody leaves out meshes named mob_, so a monster in front doesn't take the tap
			// meant for the ground behind it.
			const ground = groundPoint(game, scene, camera, info, isNobody);
			if (ground) game.chooseSkillGround(ground.x, ground.z);
			else toast("Tempat itu tidak boleh dipilih.");
		}
		return true;
	};

	game.chooseSkillGround = (x, z) => {
		const profile = game.pendingSkillTarget;
		// NaN or infinite coordinates would otherwise end up in the cell sums and the cast's
		// point.
		if (profile?.target !== "Ground" || !Number.isFinite(x) || !Number.isFinite(z)) return false;
		const grid = game.gat;
		let place = { x, z };
		if (grid) {
			// Range is measured between server cells, from the player to the tapped point, and
			// just online; offline, distance doesn't matter.
			if (game.serverOnline && game.playerMesh) {
				const from = game.serverCell(game.playerMesh.position.x, game.playerMesh.position.z);
				const to = game.serverCell(x, z);
				if (!grid.isCellInTargetRange(from.x, from.y, to.x, to.y, profile.range)) {
					toast(`Sasaran di luar kawasan. Range ${profile.range} petak.`);
					return false;
				}
			}
			const cell = cellAt(x, z, grid);
			if (!grid.isCellWalkable(cell.x, cell.y)) {
				toast("Pilih petak tanah yang boleh dilalui.");
				return false;
			}
			// The cast goes to the middle of the cell, wherever in it the tap fell. Without a grid
			// the point stays as tapped, at height 0.
			place = centreOfCell(cell, grid);
		}
		return game.beginSkillCast(profile, { monster: null, point: game.skillGroundPoint(place.x, place.z) });
	};
}
