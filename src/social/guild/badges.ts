// The emblems beside other people's names. Each is asked for once, however many wear it.

import type { Gameplay } from "../../game/gameplay";
import { nameSize } from "../../kit/slim";
import { textWidth } from "../../kit/text-layout";
import { onScreenSize, widthOf } from "../../kit/window-kit";
import type { ServerEvent } from "../../net/events";
import { PLAYER } from "../../net/unit-kinds";
import { clock } from "../../shell/clock";

type Emblem = ServerEvent<"guildEmblem">;

declare module "../../game/gameplay" {
	interface Gameplay {
		/** The emblems that are known, by guild. */
		guildEmblems: Map<number, Emblem>;
		/** Asks the server for a guild's emblem, unless it is known. */
		requestGuildEmblem(guild: number, version: number): void;
	}
}

const MOST = 64;
const AGAIN_MS = 3000;

/** Beside a name of the usual size, in units of the HUD; smaller names have smaller ones. */
const BADGE = { side: 54, apart: 36, below: 22, name: 34 };
const WIDEST_NAME = 580;

/** Some packets have only two bytes for it. */
const isSameVersion = (one: number, other: number): boolean => (one & 0xffff) === (other & 0xffff);

export function installGuildBadges(game: Gameplay): void {
	/** When each guild's emblem was last asked for. */
	const asked = new Map<number, number>();
	game.guildEmblems = new Map();

	const known = (guild: number, version: number): Emblem | undefined => {
		const emblem = game.guildEmblems.get(guild);
		return emblem && isSameVersion(emblem.version, version) ? emblem : undefined;
	};

	game.requestGuildEmblem = (guild, version) => {
		if (!guild || !version || known(guild, version) || !game.socialReady()) return;
		const now = clock();
		if (now - (asked.get(guild) ?? Number.NEGATIVE_INFINITY) < AGAIN_MS) return;
		if (game.guildCommand({ type: "guildEmblemRequest", target: guild })) asked.set(guild, now);
	};

	type Shown = Parameters<NonNullable<(typeof game.features)[number]["unitShown"]>>[0];
	function renderGuildBadge({
		serverId: unit,
		serverKind,
		guildId: guild,
		guildEmblemVersion: version,
		name,
	}: Shown): void {
		if (serverKind !== PLAYER) return;
		const emblem = guild && version ? known(guild, version) : undefined;
		if (!emblem) {
			game.takeSign(unit, "guild");
			game.requestGuildEmblem(guild, version);
			return;
		}
		const size = nameSize(widthOf(game.hudAdt));
		const part = size / BADGE.name;
		const beside = Math.min(WIDEST_NAME, textWidth(name, size)) / 2 + BADGE.apart * part;
		game.hangSign(unit, "guild", {
			picture: { address: emblem.source, side: Math.round(BADGE.side * part) },
			at: "feet",
			up: -BADGE.below,
			left: Math.round(beside),
			low: true,
		});
	}

	/** All of a guild, or everybody. */
	function showAll(guild?: number): void {
		for (const { guildId, id } of game.serverEntities.values()) {
			const actor = guild === undefined || guildId === guild ? game.serverEntity(id) : undefined;
			if (actor) renderGuildBadge(actor);
		}
	}

	function keep(emblem: Emblem): void {
		const { guildEmblems } = game;
		const { guildId: guild } = emblem;
		if (!guildEmblems.has(guild) && guildEmblems.size >= MOST) guildEmblems.delete(Math.min(...guildEmblems.keys()));
		guildEmblems.set(guild, emblem);
		showAll(guild);
	}

	const forget = (): void => {
		game.guildEmblems.clear();
		asked.clear();
	};

	game.addFeature({
		enter: forget,
		hudBuilt: () => void onScreenSize(game.hudAdt!, () => showAll()),
		hears: {
			guildEmblem: keep,
			guildIdentity({ id, guildId, emblemVersion }) {
				// The record, too: whoever takes the next step is drawn from it.
				const record = game.serverEntities.get(id);
				if (record) Object.assign(record, { guildId, emblemVersion });
				const actor = game.serverEntity(id);
				if (actor) renderGuildBadge(Object.assign(actor, { guildId, guildEmblemVersion: emblemVersion }));
				if (guildId && guildId === game.guild.id) game.requestGuildEmblem(guildId, emblemVersion);
			},
		},
		unitShown: renderGuildBadge,
	});
}
