// What members give of their experience, what the guild learns from it, and what that does for them.

import { GUILD_SKILLS, type GuildSkill, guildExpAt, TOP_GUILD_LEVEL } from "../../rules/guilds";
import type { Experience } from "../features";
import type { World } from "../living-world";
import { distance } from "../place";
import { heal } from "../skill-hits";
import { giveState } from "../states";
import { STAT } from "../stats";
import type { Player } from "../units";
import { type Guild, guildOf, inform, ledBy, memberIn, playing } from "./hall";

/** Cells: whom a skill reaches. */
const COMPANY = 14;

/**
 * False means that the number is no guild skill; a player who leads no guild gets undefined
 * instead. The guild is informed even when no point could be spent.
 */
export function learn(world: World, player: Player, number: number): unknown {
	const skill = GUILD_SKILLS.get(number);
	if (!skill) return false;
	const guild = ledBy(world, player);
	if (!guild) return undefined;
	const known = (guild.skills[number] ??= { level: 0 });
	if (guild.skillPoints && known.level < skill.top) {
		guild.skillPoints -= 1;
		known.level += 1;
		world.setting.keep();
	}
	return inform(world, guild, 3);
}

const [SKILL_REFUSED, NO_SP, TOO_SOON] = [0, 1, 4];

export function useSkill(world: World, player: Player, number: number): unknown {
	const skill = GUILD_SKILLS.get(number);
	if (!skill) return false;
	const { use } = skill;
	const guild = ledBy(world, player);
	const known = guild?.skills[number];
	const now = world.setting.date();
	const refuse = (reason: number): void => player.tell("skillFail", { skill: number, reason });
	if (!guild || !use || !known?.level || player.fallen || player.casting) return refuse(SKILL_REFUSED);
	// The rest is kept with the guild's skill and not with the player, so a new master has to wait
	// it out too. Used at 1000 with a rest of 300, the skill is refused until 1300 and works again
	// from then on.
	if ((known.rests ?? 0) > now) return refuse(TOO_SOON);
	if (player.character.sp < use.sp) return refuse(NO_SP);
	// The refusals are all behind us here, so a refused skill costs neither SP nor rest.
	player.character.sp -= use.sp;
	known.rests = now + use.rests;
	player.tell("stat", { stat: STAT.sp, value: player.character.sp });
	player.tell("skillDelay", { skill: number, milliseconds: use.rests });
	const { level } = known;
	world.show(player, "ZC_USE_SKILL", { SKID: number, level, targetAID: player.id, srcAID: player.id, result: 1 });
	for (const one of playing(world, guild))
		if (one.present && one.place === player.place && !one.fallen && distance(one, player) <= COMPANY)
			benefit(world, one, use, level);
	world.setting.keep();
	return undefined;
}

function benefit(world: World, player: Player, use: NonNullable<GuildSkill["use"]>, level: number): void {
	// One skill can heal, give a state, or do both.
	if (use.heals) heal(player, Math.round(player.maxHp * use.heals(level)));
	if (!use.state) return;
	const [status, lasts, change] = use.state;
	giveState(world, player, status, lasts, change(level), [level]);
}

/** Members give their share before they get theirs. */
export function donate(world: World, shares: Map<Player, Experience>): void {
	for (const [player, share] of shares) {
		const guild = guildOf(world, player.character);
		const member = guild && memberIn(guild, player)!;
		// 25 percent of 999 is 249.75, so 249 go to the guild and 750 stay with the player. A
		// share too small to make a whole point gives nothing.
		const given = member ? Math.floor((share.base * guild.ranks[member.rank]!.donation) / 100) : 0;
		if (!given) continue;
		// Setting a key that the map already has doesn't make the loop visit it again.
		shares.set(player, { ...share, base: share.base - given });
		member!.given += given;
		guild!.exp += given;
		grow(world, guild!);
	}
}

function grow(world: World, guild: Guild): void {
	const { level } = guild;
	// One gift can lift the guild several levels: if the next two cost 100 and 150, then 260
	// experience pays for both and leaves 10. At the top level experience goes on gathering
	// unspent.
	while (guild.level < TOP_GUILD_LEVEL && guild.exp >= guildExpAt(guild.level)) {
		guild.exp -= guildExpAt(guild.level);
		guild.level += 1;
		guild.skillPoints += 1;
	}
	if (guild.level === level) return;
	inform(world, guild, 0);
	inform(world, guild, 3);
}
