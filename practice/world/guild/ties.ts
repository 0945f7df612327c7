// Allies, whom both sides want, and enemies, for whom one is enough.

import type { World } from "../living-world";
import type { Player } from "../units";
import { type Guild, guildOf, inform, ledBy, numbered, tellAll } from "./hall";

/** Allies and enemies, each. */
const MOST_RELATIONS = 3;

const [ALREADY, REFUSED, ALLIED, THEIRS_FULL, OWN_FULL, FORBIDDEN] = [0, 1, 2, 3, 4, 5];

/**
 * Looks at the list of the first guild only; whoever needs both sides has to ask twice.
 */
const isRelated = ({ relations }: Guild, other: Guild, enemy: boolean): boolean =>
	relations.some((one) => one.guild === other.id && one.enemy === enemy);
const isFull = ({ relations }: Guild, enemy: boolean): boolean =>
	relations.filter((one) => one.enemy === enemy).length >= MOST_RELATIONS;

/**
 * The first guild is the one that asks, and the two results about full lists depend on that order.
 * Enmity is looked for on both sides, since it stands only in the list of the guild that declared
 * it.
 */
function whyNoAlliance(guild: Guild, other: Guild): number | undefined {
	if (isRelated(guild, other, false)) return ALREADY;
	if (guild === other || isRelated(guild, other, true) || isRelated(other, guild, true)) return FORBIDDEN;
	if (isFull(other, false)) return THEIRS_FULL;
	return isFull(guild, false) ? OWN_FULL : undefined;
}

/**
 * Two masters have to be in the same place for this; a target who leads no guild or isn't near is
 * answered with FORBIDDEN.
 */
export function seekAlliance(world: World, player: Player, target: number): void {
	const guild = ledBy(world, player);
	if (!guild) return;
	const whom = near(world, player, target);
	const other = whom && ledBy(world, whom);
	const why = other ? whyNoAlliance(guild, other) : FORBIDDEN;
	if (why === undefined) {
		whom!.allianceRequest = { guild: guild.id, from: player };
		whom!.tell("ZC_REQ_ALLY_GUILD", { inviterId: player.id, inviterGuildName: guild.name });
	} else player.tell("guildAllianceResult", { result: why });
}

export function answerAlliance(world: World, player: Player, target: number, accepts: boolean): void {
	const { allianceRequest: request } = player;
	if (request?.from.id !== target) return;
	player.allianceRequest = undefined;
	const [guild, other] = [ledBy(world, player), numbered(world, request.guild)];
	if (!guild || !other) return;
	// Checked again, because either guild may have changed since the request. The asking guild
	// goes first, so that the result reads rightly for the player who asked.
	const why = accepts ? whyNoAlliance(other, guild) : REFUSED;
	if (why === undefined) {
		relate(world, guild, other, false);
		relate(world, other, guild, false);
	}
	// This needs ?? and not ||, because ALREADY is 0 and would otherwise turn into ALLIED.
	request.from.tell("guildAllianceResult", { result: why ?? ALLIED });
}

function relate(world: World, guild: Guild, other: Guild, enemy: boolean): void {
	guild.relations.push({ guild: other.id, enemy });
	inform(world, guild, 0);
	world.setting.keep();
}

const [OPPOSED, TOO_MANY, IS_ENEMY, IS_NO_ENEMY] = [0, 1, 2, 3];

/**
 * Any member of the other guild will do as target, not just its master, and nobody there is asked.
 * Looking for an alliance in the own list is enough, as answerAlliance writes it into both.
 */
export function oppose(world: World, player: Player, target: number): void {
	const guild = ledBy(world, player);
	if (!guild) return;
	const whom = near(world, player, target);
	const other = whom && guildOf(world, whom.character);
	const tell = (result: number): void => player.tell("guildOppositionResult", { result });
	if (!other || other === guild || isRelated(guild, other, false)) tell(IS_NO_ENEMY);
	else if (isRelated(guild, other, true)) tell(IS_ENEMY);
	else if (isFull(guild, true)) tell(TOO_MANY);
	else {
		relate(world, guild, other, true);
		tell(OPPOSED);
	}
}

export function endRelation(world: World, player: Player, otherId: number, enemy: boolean): void {
	const guild = ledBy(world, player);
	const other = numbered(world, otherId);
	if (!guild || !other || !isRelated(guild, other, enemy)) return;
	// Enemies are made by one side, allies by both.
	for (const [one, gone] of enemy ? [[guild, other] as const] : [[guild, other] as const, [other, guild] as const]) {
		// Guild and kind must both match for a relation to go, so ending an alliance can't wipe
		// out an enmity.
		one.relations = one.relations.filter((relation) => relation.guild !== gone.id || relation.enemy !== enemy);
		tellAll(world, one, "guildRelationGone", { guildId: gone.id, relation: Number(enemy) });
	}
	world.setting.keep();
}

/**
 * Being found by id is not enough: the other one must also be present and in the same place as the
 * player.
 */
function near(world: World, player: Player, id: number): Player | undefined {
	const whom = world.players.get(id);
	return whom?.present && whom.place === player.place ? whom : undefined;
}
