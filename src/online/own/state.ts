// The player's own character as the map server tells of it: its figures, whether it sits, and what it wins.

import { STATS, type Stat } from "../../data/character-record";
import { kindName } from "../../data/item-words";
import { characterData } from "../../data/jobs";
import type { Gameplay } from "../../game/gameplay";
import { STAT_FIELDS } from "../../game/progression";
import { REFERENCE_FRAME } from "../../game/walking";
import type { ServerEvent } from "../../net/events";
import { SIT_DOWN, STAND_UP } from "../../net/features/fighting";
import { send } from "../../net/network";
import { clock } from "../../shell/clock";
import { YELLOW } from "../../shell/colors";
import { extend } from "../../shell/extend";
import { whileOnline } from "../server-mode";

declare module "../../game/gameplay" {
	interface Gameplay {
		/** By the stat's number: what gear and states add to it. */
		serverStatBonuses: Map<number, number>;
		/**
		 * Null from entering until the first "status"; until then `paintServerCombat` leaves the
		 * windows as they were drawn.
		 */
		serverCombat: ServerEvent<"status">["combat"] | null;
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
/**
 * A stat's number is this plus its place in `STATS`: place 2 gives 15, `charVit`. The order of
 * `STATS` therefore has to match the numbers 13 to 18 in `FIELDS`.
 */
const FIRST_STAT = 13;
const CLASS = 19;

export function installOwnState(game: Gameplay): void {
	game.serverStatBonuses = new Map();
	game.serverCombat = null;
	game.serverSkillCooldowns = new Map();

	const toast = (text: string): void => game.spawnNotificationPopup(text, YELLOW);
	const isOwn = (id: number): boolean => id === game.charAccountId;

	game.paintServerCombat = () => {
		const { serverCombat: combat, serverOnline } = game;
		if (!serverOnline || !combat) return;
		// The base value comes from the session and the bonus from what was told by number; a stat
		// without a told bonus shows "+ 0".
		STATS.forEach((stat, index) => {
			const shown = game.stValTxts[stat];
			const bonus = game.serverStatBonuses.get(FIRST_STAT + index) ?? 0;
			if (shown) shown.text = `${game[STAT_FIELDS[stat]]} + ${bonus}`;
		});
		// Each row is a text followed by the blocks that show it; a block that doesn't exist yet
		// is skipped. Two figures are converted: an `aspd` of 500 shows as 200 - 50 = 150, and a
		// `crit` of 15 as 1.5.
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
			// The window's own drawing goes first, so that the server's figures are written over
			// it. The other way round the local ones would remain.
			next();
			game.paintServerCombat();
		});

	whileOnline(game, {
		raiseStat(key) {
			// An unknown key has place -1 and nothing is sent. No figure changes here; the new
			// value is set when a "stat" or "status" is heard.
			const index = STATS.indexOf(key.toLowerCase() as Stat);
			if (index >= 0) send({ type: "stat", stat: FIRST_STAT + index });
		},
		toggleSitStand() {
			// Only asks. `isSitting` stays as it is until the server's "action" is heard, so a
			// second press before that sends the same wish again.
			if (!game.isPlayerDead) send({ type: "sit", sit: !game.isSitting });
		},
		/** The server has reckoned them already. */
		recalculateStats() {
			game.updateHUDStats();
			game.updateEquipmentStats();
		},
	});

	game.addFeature({
		enter() {
			// Bonuses, combat figures and cooldowns belong to one character and must not pass to
			// the next who enters.
			game.serverStatBonuses = new Map();
			game.serverCombat = null;
			game.serverSkillCooldowns = new Map();
		},
		hears: {
			/** Everybody arrives on their feet. */
			warp() {
				game.isSitting = false;
			},
			action({ source, action }) {
				// Other actions come by the same event, so anything but sitting down or standing
				// up has to leave `isSitting` untouched.
				if (!isOwn(source) || (action !== SIT_DOWN && action !== STAND_UP)) return;
				game.isSitting = action === SIT_DOWN;
				if (game.isSitting) game.stopWalking();
			},
			stat({ stat, value, bonus }) {
				// A number without a field stores no value, but its bonus is still kept and the
				// displays are still refreshed.
				const field = FIELDS.get(stat as 0);
				if (field) game[field] = value;
				if (bonus !== undefined) game.serverStatBonuses.set(stat, bonus);
				// The value is milliseconds per cell, so a greater one means slower: 300 gives
				// half the speed of 150. The floor of 50 also keeps a 0 from dividing by zero.
				if (stat === PACE) game.moveSpeed = REFERENCE_FRAME / Math.max(50, value);
				// `FIELDS` has just set `charClass`; the job's name must follow before the texture
				// is chosen anew.
				if (stat === CLASS) {
					game.charJob = characterData.jobName(value);
					game.updateCharacterTexture();
				}
				game.updateHUDStats();
				game.updateExpBarsUI();
				if (game.statusWindow?.isVisible) game.updateStatusWindowUI();
				// The count of skill points serves as the answer to the skill window: it ends the
				// pending request and draws the list again.
				if (stat === SKILL_POINTS) game.skillsAnswered();
			},
			status({ points, stats, combat }) {
				game.charStatusPoints = points;
				for (const stat of STATS) game[STAT_FIELDS[stat]] = stats[stat];
				// Has to be set before the updates below, because they end in `paintServerCombat`,
				// which reads it.
				game.serverCombat = combat;
				game.updateHUDStats();
				game.updateEquipmentStats();
				game.updateStatusWindowUI();
			},
			skillDelay({ skill, milliseconds = 0 }) {
				// Its `until` is reckoned by whoever has read the packet: over the gateway, on another machine's clock.
				game.serverSkillCooldowns.set(skill, clock() + Math.max(0, milliseconds));
			},
			mvp({ id }) {
				// Somebody else is named only if the server has told of them; without a name there
				// is no message.
				const name = isOwn(id) ? "Kau" : game.serverEntity(id)?.name;
				if (name) toast(`${name} menjadi MVP!`);
			},
			mvpItem: ({ itemId }) => toast(`Hadiah MVP: ${kindName(itemId, `Item ${itemId}`)}`),
			mvpExp: ({ exp }) => toast(`Hadiah MVP: ${exp} EXP`),
			mvpOverweight: () => toast("Bag terlalu berat. Hadiah MVP jatuh di tanah."),
		},
	});
}
