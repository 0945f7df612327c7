// The player's own character as the map server tells of it: its figures, its looks, and what it wins.

import { type CatalogSkill, type ProgressionRecord, STATS, type Stat } from "../../data/character-record";
import { kindName } from "../../data/item-words";
import { characterData } from "../../data/jobs";
import type { Gameplay } from "../../game/gameplay";
import { STAT_FIELDS } from "../../game/progression";
import { REFERENCE_FRAME } from "../../game/walking";
import type { ServerEvent } from "../../net/events";
import { send } from "../../net/network";
import { clock } from "../../shell/clock";
import { YELLOW } from "../../shell/colors";
import { extend } from "../../shell/extend";
import { takeStates } from "../actors/effects";
import { SIT_DOWN, STAND_UP } from "../actors/units";
import { whileOnline } from "../server-mode";

type Looks = Partial<
	Record<"weapon" | "shield" | "headTop" | "headMid" | "headBottom" | "clothColor" | "robe", number>
>;

declare module "../../game/gameplay" {
	interface Gameplay {
		/** By the stat's number: what gear and states add to it. */
		serverStatBonuses: Map<number, number>;
		serverCombat: ServerEvent<"status">["combat"] | null;
		/** What the character shows, as far as the server has told. */
		serverAppearance: Looks;
		/** The class whose skills are in force; a "stat" may name a new one before its skills come. */
		_serverCatalogClass: number;
		/** Until when a skill rests, by its server number. */
		serverSkillCooldowns: Map<number, number>;
		/** Writes the server's figures into the windows that show them. */
		paintServerCombat(): void;
	}
}

/** The fields that the server's numbered figures set. */
const FIELDS = new Map([
	[0, "serverSpeed"],
	[1, "charBaseExp"],
	[2, "charJobExp"],
	[5, "charHp"],
	[6, "charMaxHp"],
	[7, "charSp"],
	[8, "charMaxSp"],
	[9, "charStatusPoints"],
	[11, "charLevel"],
	[12, "charSkillPoints"],
	[13, "charStr"],
	[14, "charAgi"],
	[15, "charVit"],
	[16, "charInt"],
	[17, "charDex"],
	[18, "charLuk"],
	[19, "charClass"],
	[20, "charZeny"],
	[22, "charBaseNextExp"],
	[23, "charJobNextExp"],
	[55, "charJobLevel"],
] as const);
const PACE = 0;
const SKILL_POINTS = 12;
const FIRST_STAT = 13;
const CLASS = 19;

/** Looks of the figure itself, by their number; class is number 0. */
const BODY = new Map([
	[1, "charHair"],
	[6, "charHairColor"],
	[7, "charClothColor"],
] as const);
/** Looks of what is worn over it. */
const WORN = new Map([
	[2, "weapon"],
	[3, "headBottom"],
	[4, "headTop"],
	[5, "headMid"],
	[7, "clothColor"],
	[8, "shield"],
] as const);

/** Riding, and in wedding dress: these options give the character another body. */
const OTHER_BODY = 32 | 4096;

export function installOwnState(game: Gameplay): void {
	game.serverStatBonuses = new Map();
	game.serverCombat = null;
	game.serverAppearance = {};
	game._serverCatalogClass = 0;
	game.serverSkillCooldowns = new Map();

	const toast = (text: string): void => game.spawnNotificationPopup(text, YELLOW);
	const isOwn = (id: number): boolean => id === game.charAccountId;

	function adopt(options: number | undefined, before: number | undefined, dyed = false): void {
		if (dyed || ((options ?? 0) ^ (before ?? 0)) & OTHER_BODY) game.updateCharacterTexture();
	}

	function takeClass({ value, catalog, progression, skillAllocation }: ServerEvent<"appearance">): void {
		game.charClass = value;
		game.charJob = characterData.jobName(value);
		game.updateCharacterTexture();
		if (!Array.isArray(catalog) || !catalog.length) return;
		const isNew = value !== game._serverCatalogClass;
		game.skillCatalog = catalog as CatalogSkill[];
		game._serverCatalogClass = value;
		if (isNew) {
			game.skillAllocation = skillAllocation ?? { noviceRequired: value === 0 ? 0 : 9, firstRequired: 0 };
			game.charProgression = (progression as ProgressionRecord | undefined) ?? null;
			game.cancelSkillCast("", true);
		}
		game.renewServerSkills();
	}

	game.paintServerCombat = () => {
		const { serverCombat: combat, serverOnline } = game;
		if (!serverOnline || !combat) return;
		STATS.forEach((stat, index) => {
			const shown = game.stValTxts[stat];
			const bonus = game.serverStatBonuses.get(FIRST_STAT + index) ?? 0;
			if (shown) shown.text = `${game[STAT_FIELDS[stat]]} + ${bonus}`;
		});
		const lines = [
			[`ATK: ${combat.atk} + ${combat.atk2}`, game.stAtkTxt, game.eqAtkTxt],
			[`DEF: ${combat.def} + ${combat.def2}`, game.stDefTxt, game.eqDefTxt],
			[`ASPD: ${Math.round(200 - combat.aspd / 10)}`, game.stAspdTxt, game.eqAspdTxt],
			[`MATK: ${combat.matkMin} ~ ${combat.matkMax}`, game.stMatkTxt, game.eqMatkTxt],
			[`HIT: ${combat.hit}`, game.stHitTxt, game.eqHitTxt],
			[`FLEE: ${combat.flee}`, game.stFleeTxt, game.eqFleeTxt],
			[`CRIT: ${(combat.crit / 10).toFixed(1)}`, game.stCritTxt, game.eqCritTxt],
			[`MDEF: ${combat.mdef} + ${combat.mdef2}`, game.stMdefTxt],
		] as const;
		for (const [text, ...blocks] of lines) for (const block of blocks) if (block) block.text = text;
	};
	for (const name of ["updateStatusWindowUI", "updateEquipmentStats"] as const)
		extend(game, name, (next) => () => {
			next();
			game.paintServerCombat();
		});

	whileOnline(game, {
		raiseStat(key) {
			const index = STATS.indexOf(key.toLowerCase() as Stat);
			if (index >= 0) send({ type: "stat", stat: FIRST_STAT + index });
		},
		toggleSitStand() {
			if (!game.isPlayerDead) send({ type: "sit", sit: !game.isSitting });
		},
		/** The server has reckoned them already. */
		recalculateStats() {
			game.updateHUDStats();
			game.updateEquipmentStats();
		},
	});

	game.addFeature({
		enter(character) {
			const record = typeof character === "string" ? undefined : character;
			game.serverStatBonuses = new Map();
			game.serverCombat = null;
			game.serverAppearance = { clothColor: Number(record?.clothColor) || 0 };
			game._serverCatalogClass = Number(record?.class) || 0;
			game.serverSkillCooldowns = new Map();
		},
		hears: {
			entity(event) {
				if (!isOwn(event.id)) return;
				const before = game.serverSelfState.effectState;
				game.serverSelfState = event;
				for (const name of ["weapon", "shield", "headTop", "headMid", "headBottom", "clothColor"] as const)
					if (event[name] !== undefined) game.serverAppearance[name] = event[name];
				const dyed = event.clothColor !== undefined && event.clothColor !== game.charClothColor;
				if (dyed) game.charClothColor = event.clothColor!;
				adopt(event.effectState, before, dyed);
			},
			entityState({ id, ...told }) {
				if (!isOwn(id)) return;
				const before = game.serverSelfState.effectState;
				takeStates(game.serverSelfState, told);
				adopt(game.serverSelfState.effectState, before);
			},
			/** Everybody arrives on their feet. */
			warp() {
				game.isSitting = false;
			},
			action({ source, action }) {
				if (!isOwn(source) || (action !== SIT_DOWN && action !== STAND_UP)) return;
				game.isSitting = action === SIT_DOWN;
				if (game.isSitting) game.stopWalking();
			},
			stat({ stat, value, bonus }) {
				const field = FIELDS.get(stat as 0);
				if (field) game[field] = value;
				if (bonus !== undefined) game.serverStatBonuses.set(stat, bonus);
				if (stat === PACE) game.moveSpeed = REFERENCE_FRAME / Math.max(50, value);
				if (stat === CLASS) {
					game.charJob = characterData.jobName(value);
					game.updateCharacterTexture();
				}
				game.updateHUDStats();
				game.updateExpBarsUI();
				if (game.statusWindow?.isVisible) game.updateStatusWindowUI();
				if (stat === SKILL_POINTS) game.skillsAnswered();
			},
			status({ points, stats, combat }) {
				game.charStatusPoints = points;
				for (const stat of STATS) game[STAT_FIELDS[stat]] = stats[stat];
				game.serverCombat = combat;
				game.updateHUDStats();
				game.updateEquipmentStats();
				game.updateStatusWindowUI();
			},
			appearance(event) {
				const { id, look, value, shield } = event;
				if (!isOwn(id)) return;
				const worn = WORN.get(look as 2);
				if (worn) game.serverAppearance[worn] = value;
				if (shield !== undefined) game.serverAppearance.shield = shield;
				const body = BODY.get(look as 1);
				if (body) {
					game[body] = value;
					game.updateCharacterTexture();
				}
				if (look === 0) takeClass(event);
			},
			skillDelay({ skill, milliseconds = 0 }) {
				// Its `until` is reckoned by whoever has read the packet: over the gateway, on another machine's clock.
				game.serverSkillCooldowns.set(skill, clock() + Math.max(0, milliseconds));
			},
			mvp({ id }) {
				const name = isOwn(id) ? "Kau" : game.serverEntity(id)?.name;
				if (name) toast(`${name} menjadi MVP!`);
			},
			mvpItem: ({ itemId }) => toast(`Hadiah MVP: ${kindName(itemId, `Item ${itemId}`)}`),
			mvpExp: ({ exp }) => toast(`Hadiah MVP: ${exp} EXP`),
			mvpOverweight: () => toast("Bag terlalu berat. Hadiah MVP jatuh di tanah."),
		},
	});
}
