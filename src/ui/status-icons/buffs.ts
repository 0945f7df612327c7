// What has befallen the player's own character, and how long it is to last.

import { type StatusMetadata, statusMetadata } from "../../data/status-effects";
import type { Gameplay } from "../../game/gameplay";
import { HV_TCP_DATA } from "../../net/tables";
import { entryOf } from "../../shell/entry-of";

/** One icon: a status of the server's, or a state of the body. */
export interface Buff {
	key: string;
	meta: Pick<StatusMetadata, "name" | "icon" | "statusIcon" | "debuff">;
	state: { hudExpiresAt?: number | null | undefined; count?: number };
}

/** How many letters went today comes as a status, too. It is told where one writes. */
const { mailDailyStatus } = HV_TCP_DATA.limits;
/** The server gives these to what has no end of its own. */
const ENDLESS = 9999;
const LONGEST = 2147483647;

interface SelfState {
	effectState?: number;
	healthState?: number;
	bodyState?: number;
	spiritBalls?: number;
}

type Row = [key: string, name: string, icon: string, isOn: (state: SelfState) => unknown];

const option = (bits: number) => (state: SelfState) => (state.effectState ?? 0) & bits;
const health = (bits: number) => (state: SelfState) => (state.healthState ?? 0) & bits;
const body =
	(...kinds: number[]) =>
	({ bodyState = 0 }: SelfState) =>
		kinds.includes(bodyState);

const HELPFUL_STATES: readonly Row[] = [
	["sight", "Sight", "mg_sight", option(1)],
	["ruwach", "Ruwach", "al_ruwach", option(8192)],
	["spirits", "Spirit Spheres", "mo_callspirits", ({ spiritBalls = 0 }) => spiritBalls > 0],
];
const HARMFUL_STATES: readonly Row[] = [
	["body", "Stone Curse", "mg_stonecurse", body(1, 6)],
	["body", "Frozen", "mg_frostdiver", body(2)],
	["body", "Stunned", "mc_cartrevolution", body(3)],
	["body", "Sleep", "nv_basic", body(4)],
	["poison", "Poison", "tf_poison", health(1 | 128)],
	["silence", "Silence", "al_lexdivina", health(4)],
	["blind", "Blind", "nv_basic", health(16)],
	["curse", "Curse", "nv_basic", health(2)],
];

/** Until when a status lasts; `before` when the server doesn't say, null when it has no end. */
export function expiryOf(duration: number | undefined, before: number | null | undefined, now: number) {
	if (duration === undefined) return before;
	return duration > 0 && duration < LONGEST && duration !== ENDLESS ? now + duration : null;
}

export const secondsLeft = (expires: number | null | undefined, now: number): number | null =>
	expires == null ? null : Math.max(0, Math.ceil((expires - now) / 1000));

export function clockText(seconds: number | null): string {
	if (seconds === null) return "";
	return seconds < 60 ? `${seconds}s` : `${Math.floor(seconds / 60)}m`;
}

export function detailsOf({ meta, state }: Buff, now: number): string {
	const seconds = secondsLeft(state.hudExpiresAt, now);
	const count = state.count ? ` x${state.count}` : "";
	const time =
		seconds === null
			? "Aktif; tempoh mengikut server."
			: seconds
				? `Baki ${seconds} saat.`
				: "Menunggu pengesahan tamat daripada server.";
	return `${meta.name}${count}\n${time}`;
}

export function buffsOf(game: Gameplay): Buff[] {
	const statuses = [...(game.serverStatusEffects.get(game.charAccountId) ?? [])].sort(([one], [other]) => one - other);
	const buffs: Buff[] = [];
	for (const [status, state] of statuses) {
		const meta = entryOf(statusMetadata, status) ?? { name: `Status ${status}`, icon: "nv_basic.png" };
		if (!("hidden" in meta) && status !== mailDailyStatus) buffs.push({ key: `efst:${status}`, meta, state });
	}
	const own: SelfState = game.serverSelfState;
	for (const rows of [HELPFUL_STATES, HARMFUL_STATES]) {
		for (const [key, name, icon, isOn] of rows) {
			if (!isOn(own)) continue;
			const meta = { name, icon: `${icon}.png`, ...(rows === HARMFUL_STATES && { debuff: true as const }) };
			buffs.push({ key, meta, state: key === "spirits" ? { count: own.spiritBalls! } : {} });
		}
	}
	return buffs;
}
