// What the player's own character can do, as the map server tells it.

import type { Gameplay } from "../../game/gameplay";
import type { SkillRecord } from "../../net/features/skills";
import { send } from "../../net/network";
import { extend } from "../../shell/extend";
import { whileOnline } from "../server-mode";

declare module "../../game/gameplay" {
	interface Gameplay {
		serverSkillLevels: Map<number, SkillRecord>;
		/** A list of skills has come: only now does a missing one mean that it isn't learned. */
		_serverSkillsReady: boolean;
		serverSkills(rows: readonly SkillRecord[]): void;
		/** Fits the skills' levels into a catalog that has just come. */
		renewServerSkills(): void;
		/** The server has answered what the skill window asked. */
		skillsAnswered(): void;
		requestSkills(id?: string): void;
	}
}

export function installOwnSkills(game: Gameplay): void {
	const forgetAll = (): void => {
		game.serverSkillLevels = new Map();
		game._serverSkillsReady = false;
	};
	forgetAll();

	game.skillsAnswered = () => {
		game._skillRequestPending = false;
		game.renderSkillList();
	};

	/** Until a list has come no level is known, and an empty catalog says nothing about what can be done. */
	const knowsSkills = (): boolean => game._serverSkillsReady && game.skillCatalog.length > 0;

	extend(game, "validHotkeys", (next) => (slots) => {
		if (!game.serverOnline || knowsSkills()) return next(slots);
		const inPlace = next([]);
		return inPlace.map((_, index) => (slots[index] as (typeof inPlace)[0] | undefined) ?? null);
	});

	game.renewServerSkills = () => {
		if (!knowsSkills()) return;
		for (const skill of game.skillCatalog) {
			const row = game.serverSkillLevels.get(skill.dbId ?? 0);
			skill.level = row?.level ?? 0;
			skill.serverUpgradable = Boolean(row?.upFlag);
			if (!row) continue;
			Object.assign(skill, { spCosts: { default: row.sp }, range: row.range2 });
			// The catalog came with the cost of an earlier level.
			if (row.level) skill.sp = row.sp;
		}
		game.hotkeySlots = game.validHotkeys(game.hotkeySlots);
		game.persistLocalState();
		game.updateHotkeysUI();
		game.skillsAnswered();
		if (game.statusWindow?.isVisible) game.updateStatusWindowUI();
	};

	game.serverSkills = (rows) => {
		game._serverSkillsReady = true;
		game.serverSkillLevels = new Map(rows.map((row) => [row.id, row]));
		game.renewServerSkills();
	};

	whileOnline(game, {
		requestSkills(id) {
			const skill = id && game.skillInfo(id)?.dbId;
			if (skill) send({ type: "learn", skill });
			else if (!id) game.renderSkillList();
		},
	});

	game.addFeature({
		enter: forgetAll,
		hears: { skills: ({ skills }) => game.serverSkills(skills) },
	});
}
