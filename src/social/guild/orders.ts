// What the player asks the server for about the guild: one change at a time, and information whenever it may be old.

import type { Gameplay } from "../../game/gameplay";
import { OneCommand, type PendingCommand } from "../../game/pending";
import type { NewCommand } from "../../net/commands";
import { GUILD_SKILLS } from "../../net/features/guild/state";
import { clock } from "../../shell/clock";
import { type Edit, type Tab, workIn } from "./state";
import { type Desk, secondsLeft } from "./window";

declare module "../../game/gameplay" {
	interface Gameplay {
		guildPending: PendingCommand | null;
		/** True when the command has gone out. */
		guildCommand(command: NewCommand): boolean;
		/** 0 basic information and relations, 1 members, 2 ranks, 3 skills, 4 who was expelled. */
		requestGuildInfo(tab: number): void;
	}
}

/** What led to a command, so that nothing written is lost when it is refused. */
interface About {
	edit?: Edit | null;
	tab?: Tab;
	/** The emblem that the guild had. */
	emblem?: number;
	skill?: number;
}

type Orders = Pick<OneCommand<About>, "current" | "answered">;

const INFO_AGAIN_MS = 1000;
const NOT_READY = "Tunggu sambungan server dan gameplay sedia.";
const HARMLESS = ["guildInfo", "guildChat", "guildEmblemRequest"] as const;

function whySkillWaits(game: Gameplay, skill: number): string | undefined {
	if (game.skillCast || game._serverCastRequest || game.pendingSkillTarget || game.serverSkillMenu)
		return "Tunggu casting atau pemilihan skill selesai.";
	return secondsLeft(game, skill) ? "Tunggu cooldown skill guild selesai." : undefined;
}

export function installOrders(desk: Desk): Orders {
	const { game } = desk;
	/** When the server was last asked for each kind of information. */
	const asked = new Map<number, number>();

	const orders = new OneCommand<About>(game, {
		shown: "guildPending",
		whyNot: () => !game.socialReady() && NOT_READY,
		harmless: HARMLESS,
		unanswered() {
			if (desk.window.isOpen) game.showGuildWindow();
			return "Belum ada pengesahan guild. Refresh maklumat sebelum cuba lagi.";
		},
		over({ edit, tab }) {
			const { view } = desk;
			if (edit && tab === view.tab && !view.edit && !view.confirmation && game.guild.master) view.edit = edit;
			desk.window.redraw();
		},
	});

	const ofThisGuild = (command: NewCommand): NewCommand => ({ guildId: game.guild.id, ...command }) as NewCommand;

	const about = (command: NewCommand): About => ({
		edit: workIn(desk.view),
		tab: desk.view.tab,
		emblem: game.guild.emblemVersion ?? 0,
		...(command.type === "guildSkill" && { skill: command.skill }),
	});

	game.guildCommand = (command) => {
		const why = command.type === "guildSkill" && game.socialReady() && whySkillWaits(game, command.skill);
		if (why) game.warn(why);
		return !why && orders.send(ofThisGuild(command), about(command));
	};

	game.requestGuildInfo = (tab) => {
		const isTooSoon = clock() - (asked.get(tab) ?? Number.NEGATIVE_INFINITY) < INFO_AGAIN_MS;
		if (!game.guild.id || !game.socialReady() || isTooSoon) return;
		if (game.guildCommand({ type: "guildInfo", tab })) asked.set(tab, clock());
	};

	const forget = (): void => asked.clear();
	/** Whatever becomes of a skill, its button is free again. */
	const skillOver = (skill: number): void => {
		if (orders.current?.skill === skill && orders.answered("guildSkill")) desk.window.redraw();
	};
	const isOwn = (source: number): boolean => source === game.charAccountId;
	game.addFeature({
		enter: forget,
		hears: {
			warp: forget,
			skillFail: ({ skill }) => skillOver(skill),
			skillSuccess: ({ skill, source }) => void (isOwn(source) && skillOver(skill)),
			cast: ({ skill, source }) => void (isOwn(source) && skillOver(skill)),
			skillDelay: ({ skill }) => void (skill >= GUILD_SKILLS && desk.window.redraw()),
		},
	});

	return orders;
}
