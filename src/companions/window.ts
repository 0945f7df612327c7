// What the window tells of the pet and the homunculus, and what can be done with them.

import { itemName } from "../data/item-words";
import type { Gameplay } from "../game/gameplay";
import type { Homunculus, HomunculusSkill, Kind, Pet } from "../net/features/companions/state";
import { beside, button, list, type Part, type Parts, tabs, words } from "../panels/parts";
import type { Sheet, SocialWindow } from "../panels/window";
import type { AimType } from "./aim";
import { bagRows, isAccessory, isIncubator } from "./gear";
import { type Order, skillOf } from "./orders";

/**
 * "eggs" and "accessories" are side pages of the pet without a tab of their own.
 */
export type Page = Kind | "skills" | "eggs" | "accessories";

/** What is open in the window; `install.ts` carries out what is asked for there. */
export interface Desk {
	readonly game: Gameplay;
	readonly window: Pick<SocialWindow, "ask" | "close">;
	page: Page;
	/** Of the list that stands there. */
	listPage: number;
	/** What can't be taken back is asked about first. */
	question: { type: "petReturn" | "homDelete"; id: number } | null;
	/** The skill that is looked at, and the level to use it at. */
	skill: number | null;
	/**
	 * `turnTo` in `install.ts` leaves this as it was, so it can be out of range for the next
	 * skill. `open` sets it anew and `skillParts` clamps it on each build.
	 */
	skillLevel: number;
	/**
	 * Also goes back to the first list page and drops the open question and skill, so nothing from
	 * the old page shows on the new one.
	 */
	turnTo(page: Page): void;
}

/**
 * Shared by the three lists. They use the same `listPage`, which is why changing pages through
 * `turnTo` has to reset it.
 */
const paged = (desk: Desk) => ({
	page: desk.listPage,
	turned: (page: number): void => void (desk.listPage = page),
	steps: ["Sebelum", "Seterusnya"] as const,
	counted: true,
});
const GAP = "    ";

const ownerSkill = (game: Gameplay, key: string): number => game.skillInfo(key)?.level ?? 0;

/**
 * Built from the desk as it stands at that moment. The buttons change the desk or send an order,
 * and the next build shows the result.
 */
export function companionSheet(desk: Desk): Sheet {
	const { game, window, page } = desk;
	// The side pages light up the "Pet" tab, as they have none themselves.
	const chosen = page === "eggs" || page === "accessories" ? "pet" : page;
	const turn = (other: Page): void => {
		// Leaving by a tab declines the eggs. `showCompanionWindow("pet")` would lead straight
		// back to them while `companions.eggs` is still set, and declining only sends a command
		// without clearing it, so the desk is turned directly.
		if (page === "eggs") {
			game.cancelCompanionEggs();
			desk.turnTo(other);
		} else game.showCompanionWindow(other);
	};
	return {
		title: "PET / HOMUNCULUS",
		parts: [
			tabs(
				"companionTab",
				[
					["pet", "Pet"],
					["homunculus", "Homunculus"],
					["skills", "Skill"],
				],
				chosen,
				turn,
			),
			...(asked(desk) ?? pageOf(desk)),
		],
		out: {
			// Closing by hand gives up both the selection and the eggs on offer. Without a menu of
			// eggs `cancelCompanionEggs` sends nothing.
			act() {
				game.cancelCompanionSelection();
				game.cancelCompanionEggs();
				window.close();
			},
		},
	};
}

function pageOf(desk: Desk): Parts {
	switch (desk.page) {
		case "eggs":
			return eggs(desk);
		case "accessories":
			return accessories(desk);
		case "skills":
			return buildCompanionSkills(desk);
		default:
			return status(desk, desk.page);
	}
}

/**
 * False while an order waits for its answer, which disables the buttons that would send another
 * one.
 */
const isFree = ({ game }: Desk): boolean => game.socialReady() && !game.companionPending;
/**
 * Adds to `isFree` that the companion is present and, for the homunculus, alive and not resting.
 */
const hears = (desk: Desk, kind: Kind): boolean =>
	isFree(desk) && desk.game.companionActive(kind, desk.game.companions[kind]?.id);

/** The question, as long as there is somebody whom it is about. */
function asked(desk: Desk): Part[] | undefined {
	const { game, question } = desk;
	if (!question) return undefined;
	const { type, id } = question;
	const kind = type === "petReturn" ? "pet" : "homunculus";
	// The question lapses once its companion can't hear any more, for example when the homunculus
	// dies or rests while it is open. Returning undefined lets `companionSheet` show the ordinary
	// page instead.
	if (!game.companionActive(kind, id)) {
		desk.question = null;
		return undefined;
	}
	const name = game.companions[kind]?.name ?? "companion";
	const [text, yes] =
		type === "petReturn"
			? [`Pulangkan ${name} ke telur?`, "Kembali ke telur"]
			: [`Padam ${name} secara kekal? Homunculus ini akan hilang.`, "Padam kekal"];
	const confirm = (): void => {
		// A refused order leaves the question standing, so the player can confirm again.
		if (game.sendCompanionCommand({ type, id })) desk.question = null;
	};
	const no = (): void => {
		desk.question = null;
	};
	return [
		words("companionQuestion", text),
		beside(button("companionNo", "Batal", no), button("companionYes", yes, confirm, isFree(desk))),
	];
}

/**
 * The server offers eggs as bag indices. The choice goes back with the `menuId` of that offer, so
 * it is tied to the menu it was made from.
 */
function eggs(desk: Desk): Parts {
	const { game } = desk;
	const menu = game.companions.eggs;
	const hatch = (index: number) => (): void => {
		// The page is set directly, because `showCompanionWindow` would return to the eggs as long
		// as the menu is still in the state.
		if (menu && game.sendCompanionCommand({ type: "petSelectEgg", menuId: menu.menuId, index })) desk.page = "pet";
	};
	const rows = (menu?.indices ?? []).map((index) => {
		// The offer and the bag may disagree. An index without a matching row still gets a line,
		// under a general name.
		const [row] = bagRows(game, (one) => one.index === index);
		return choice(index, row ? itemName(row) : "Telur pet", "Pilih", hatch(index), isFree(desk));
	});
	return [
		words("companionHint", "Pilih telur untuk ditetaskan."),
		list("companionEgg", rows, { ...paged(desk), nothing: "Tiada telur pet dalam Beg." }),
	];
}

function accessories(desk: Desk): Parts {
	const { game } = desk;
	// Id 0 stands for no pet. `companionActive` refuses it, and `hears` has the buttons disabled
	// by then.
	const id = game.companions.pet?.id ?? 0;
	const wear = (index: number) => (): void => {
		if (game.sendCompanionCommand({ type: "petEquip", id, index })) desk.page = "pet";
	};
	const rows = bagRows(game, isAccessory).map((row) =>
		choice(row.index, itemName(row) || "Aksesori pet", "Pasang", wear(row.index), hears(desk, "pet")),
	);
	return [
		words("companionHint", "Pilih aksesori pet dalam Beg."),
		list("companionHat", rows, { ...paged(desk), nothing: "Tiada aksesori pet dalam Beg." }),
	];
}

/** A row that is chosen by the button at its end. */
const choice = (key: number, name: string, text: string, act: () => void, enabled: boolean) => ({
	key,
	name,
	deeds: [{ name: "Choose", text, act, enabled }],
});

/**
 * Only an unknown value becomes "-"; a hunger of 0 still reads "0 / 100".
 */
const measure = (value: number | undefined, most: number): string => (value === undefined ? "-" : `${value} / ${most}`);

/**
 * The comparison with `homunculus` keeps a pet from ever being called resting or dead. Presence is
 * tested first, then resting, then death, and an `alive` that is not known counts as merely
 * absent.
 */
function presence(own: Pet | Homunculus | null, homunculus: Homunculus | null): string {
	if (own?.present) return own.visible === false ? "Aktif di luar paparan" : "Aktif";
	if (own && own === homunculus && homunculus.resting) return "Berehat";
	return own && own === homunculus && homunculus.alive === false ? "Mati" : "Tidak berada di peta.";
}

/**
 * Values the server has not told are shown as 0.
 */
function statsOf({
	hp = 0,
	maxHp = 0,
	sp = 0,
	maxSp = 0,
	exp = 0,
	expNext = 0,
	skillPoints = 0,
}: Homunculus): string[] {
	return [`HP ${hp} / ${maxHp}${GAP}SP ${sp} / ${maxSp}`, `EXP ${exp} / ${expNext}${GAP}Skill points: ${skillPoints}`];
}

/**
 * The page for either kind; it also has to make sense with no companion, when the name says so and
 * the measures read "-".
 */
function status(desk: Desk, kind: Kind): Parts {
	const { game } = desk;
	const { homunculus } = game.companions;
	const own = game.companions[kind];
	// Taken once and handed to the button builders, so all orders to the companion are enabled or
	// disabled together.
	const active = hears(desk, kind);
	const name = own ? `${own.name || "Companion"} · Lv.${own.level ?? "?"}` : `Tiada ${kind} di peta.`;
	const needs = `Hunger: ${measure(own?.hunger, 100)}${GAP}Intimacy: ${measure(own?.intimacy, 1000)}`;
	const life =
		kind === "homunculus" && homunculus ? statsOf(homunculus) : ["Gunakan Pet Incubator untuk menetaskan telur."];
	// With a capture on offer or an aim under way, the button that gives it up takes the place of
	// the pet's hint.
	const isAimed = Boolean(game.companions.capture || game.companionAim);
	return [
		beside(
			words("companionName", name),
			kind === "pet" &&
				button("companionRefresh", "Refresh", () => game.sendCompanionCommand({ type: "petInfo" }), game.socialReady()),
		),
		words("companionState", [presence(own, homunculus), needs, ...life].join("\n")),
		...(kind === "pet" ? petButtons(desk, active) : homunculusButtons(desk, active)),
		isAimed
			? button("companionGiveUp", "Batal pilihan sasaran", game.cancelCompanionSelection, game.socialReady(), {
					wide: true,
				})
			: kind === "pet" && words("companionHint", "Feed dan intimacy dikira oleh server."),
	];
}

/** Sends what has nothing more to say than whom it is for. */
const order = (
	desk: Desk,
	name: string,
	text: string,
	type: Extract<Order["type"], "petFeed" | "petPerform" | "petUnequip" | "homFeed" | "homFollow">,
	enabled: boolean,
): Part => {
	const { game } = desk;
	// The prefix of the order type picks the companion, so types passed in must begin with "pet"
	// or "hom".
	const own = type.startsWith("pet") ? game.companions.pet : game.companions.homunculus;
	return button(name, text, () => game.sendCompanionCommand({ type, id: own?.id ?? 0 }), enabled);
};

function rename(desk: Desk, kind: Kind, active: boolean): Part {
	const { game, window } = desk;
	const own = game.companions[kind];
	const type = kind === "pet" ? "petRename" : "homRename";
	// The name is not checked here: `sendCompanionCommand` runs it through `companionName` and
	// warns if that throws.
	const ask = (): void =>
		window.ask("Nama baharu companion:", (name) => game.sendCompanionCommand({ type, id: own?.id ?? 0, name }));
	// Disabled once the server marks the companion as renamed.
	return button("companionRename", "Nama baharu", ask, active && !own?.renamed);
}

/**
 * Sends nothing. It only puts the question on the desk; `asked` shows it, and the order goes out
 * when that is confirmed.
 */
const ask = (desk: Desk, type: "petReturn" | "homDelete", id: number | undefined) => (): void => {
	desk.question = { type, id: id ?? 0 };
};

function petButtons(desk: Desk, active: boolean): Part[] {
	const { game } = desk;
	const { pet } = game.companions;
	// Either field is enough to offer taking the accessory off instead of putting one on.
	const isDressed = Boolean(pet?.accessoryItem || pet?.accessoryView);
	const hasHat = bagRows(game, isAccessory).length > 0;
	return [
		beside(order(desk, "companionFeed", "Feed", "petFeed", active), rename(desk, "pet", active)),
		beside(
			order(desk, "companionPerform", "Performance", "petPerform", active),
			isDressed
				? order(desk, "companionUndress", "Tanggalkan aksesori", "petUnequip", active)
				: button("companionDress", "Pasang aksesori", () => desk.turnTo("accessories"), active && hasHat),
		),
		beside(
			button("companionReturn", "Kembali ke telur", ask(desk, "petReturn", pet?.id), active),
			button(
				"companionIncubator",
				"Pet Incubator",
				game.useCompanionIncubator,
				isFree(desk) && bagRows(game, isIncubator).length > 0,
			),
		),
	];
}

/**
 * Starts an aim instead of sending an order, since the target is still to be picked. The level is
 * read when the button is pressed, not when it is built.
 */
function aim(desk: Desk, name: string, text: string, type: AimType, active: boolean, skill?: HomunculusSkill): Part {
	const { game } = desk;
	const own = game.companions.homunculus;
	const act = (): void =>
		void (own && game.beginCompanionAim(type, own, skill && { id: skill.id, level: desk.skillLevel }));
	return button(name, text, act, active);
}

function homunculusButtons(desk: Desk, active: boolean): Part[] {
	const { game } = desk;
	const { homunculus } = game.companions;
	// These are skills of the owner, so they need a learned level but no active homunculus. Tying
	// them to `active` would make calling or reviving impossible when it is resting or dead.
	const cast = (name: string, text: string, key: string, wide = false): Part =>
		button(name, text, () => game.castCompanionOwnerSkill(key), isFree(desk) && ownerSkill(game, key) > 0, { wide });
	const call = cast("companionCall", "Call Homunculus", "am_callhomun");
	const revive = cast("companionRevive", "Resurrect Homunculus", "am_resurrecthomun");
	// Only a definite false counts as dead; with no homunculus known, calling comes first.
	const isDead = homunculus?.alive === false;
	const isOut = game.companionActive("homunculus", homunculus?.id);
	return [
		beside(order(desk, "companionFeed", "Feed", "homFeed", active), rename(desk, "homunculus", active)),
		beside(
			order(desk, "companionFollow", "Ikut pemilik", "homFollow", active),
			aim(desk, "companionGo", "Pergi ke lokasi", "homMove", active),
		),
		beside(
			aim(desk, "companionAttack", "Serang sasaran", "homAttack", active),
			button("companionDelete", "Padam homunculus", ask(desk, "homDelete", homunculus?.id), active),
		),
		isOut ? cast("companionRest", "Rest", "am_rest", true) : beside(...(isDead ? [revive, call] : [call, revive])),
	];
}

/**
 * Bits of a skill's `inf`, tested with `&`, so one skill can have several of them.
 */
const [PLACE, ONESELF, FRIEND] = [2, 4, 16];
/** Used on itself, these are for its owner. */
const FOR_OWNER = new Set([8001, 8002, 8005, 8006]);

function buildCompanionSkills(desk: Desk): Parts {
	const { homunculus } = desk.game.companions;
	// If the skill is no longer in the list, nothing is found and the list is shown again.
	const opened = skillOf(homunculus, desk.skill ?? undefined);
	if (opened && homunculus) return skillParts(desk, homunculus, opened);
	const open = (skill: HomunculusSkill) => (): void => {
		desk.skill = skill.id;
		// Starts at the highest learned level, or at 1 for a skill not learned yet.
		desk.skillLevel = Math.max(1, skill.level);
	};
	const rows = (homunculus?.skills ?? []).map((skill) =>
		choice(skill.id, `${skill.name} · Lv.${skill.level}`, "Pilih", open(skill), true),
	);
	return [
		words("companionPoints", `Skill points: ${homunculus?.skillPoints ?? 0}`),
		list("companionSkill", rows, {
			...paged(desk),
			perPage: 4,
			nothing: "Belum ada senarai skill homunculus daripada server.",
		}),
	];
}

/**
 * `inf` decides how the skill is used: place comes before oneself, any other bit means picking a
 * target, and 0 means passive. The friend bit adds a row of two direct buttons. With 20 (16 + 4),
 * the main button uses it on the homunculus itself and the extra row appears as well; with 16
 * alone, the main button starts an aim.
 */
function skillParts(desk: Desk, own: Homunculus, skill: HomunculusSkill): Parts {
	const { game, window } = desk;
	const { id, inf, level, sp, range, name } = skill;
	const active = hears(desk, "homunculus");
	const mayUse = active && level > 0;
	// Keeps the level between 1 and what is learned: 5 with level 3 becomes 3, and with level 0
	// the result is 1, where `mayUse` disables use anyway.
	desk.skillLevel = Math.min(Math.max(1, desk.skillLevel), Math.max(1, level));
	const askLevel = (): void =>
		window.ask(`Level skill (1 - ${level}):`, (text) => {
			// Empty text turns into 0 and "2.5" is no whole number, so both are refused and the
			// old level stays.
			const wanted = Number(text);
			if (Number.isInteger(wanted) && wanted >= 1 && wanted <= level) desk.skillLevel = wanted;
			else game.warn("Level skill tidak sah.");
		});
	// Uses the skill without aiming, on a target known beforehand. The window stays open if the
	// order is not sent.
	const useOn = (target: number) => (): void => {
		const sent = game.sendCompanionCommand({
			type: "homSkill",
			id: own.id,
			skill: id,
			level: desk.skillLevel,
			target,
		});
		if (sent) window.close();
	};
	const use =
		inf & PLACE
			? aim(desk, "companionUse", "Pilih lokasi skill", "homSkillGround", mayUse, skill)
			: inf & ONESELF
				? button(
						"companionUse",
						FOR_OWNER.has(id) ? "Guna pada watak sendiri" : "Guna pada homunculus",
						useOn(own.id),
						mayUse,
					)
				: inf
					? aim(desk, "companionUse", "Pilih sasaran skill", "homSkill", mayUse, skill)
					: words("companionUse", "Skill pasif.");
	// The order remembers the level it started from, and `isDone` waits for a higher one: learned
	// at level 2, it is finished when the server reports 3.
	const learn = (): unknown => game.sendCompanionCommand({ type: "homLearn", id: own.id, skill: id });
	return [
		words("companionSkillName", `${name}\nLv.${level}${GAP}SP ${sp}${GAP}Range ${range}`),
		beside(
			button("companionLevel", `Level guna: ${desk.skillLevel}`, askLevel, mayUse),
			button("companionLearn", "Naikkan skill", learn, active && Boolean(skill.upgradable && own.skillPoints)),
		),
		use,
		Boolean(inf & FRIEND) &&
			beside(
				button("companionOnOwner", "Watak sendiri", useOn(game.charAccountId), mayUse),
				button("companionOnItself", "Homunculus", useOn(own.id), mayUse),
			),
		button("companionSkills", "Senarai skill", () => {
			// `listPage` is left alone, so the player returns to the part of the list the skill
			// was opened from.
			desk.skill = null;
		}),
	];
}
