// The guild: what the server tells of it, what the player asks for, and the window that shows both.

import type { Rectangle } from "../../engine/gui";
import type { Gameplay } from "../../game/gameplay";
import { OneCommand, type PendingCommand } from "../../game/pending";
import { nameIn } from "../../game/typed";
import type { NewCommand } from "../../net/commands";
import { GUILD_RIGHTS, type Guild, type GuildResults, noGuild } from "../../net/features/guild/state";
import { socialWindow } from "../../panels/window";
import { clock, timeOfDay } from "../../shell/clock";
import { installGuildBadges } from "./badges";
import { newDrawing } from "./editors";
import {
	ANSWERED,
	ANSWERED_BY_PEOPLE,
	type Drawing,
	type Edit,
	firstView,
	INFO,
	resultWords,
	type Tab,
	takeNews,
} from "./state";
import { type Desk, guildSheet, secondsLeft } from "./window";

declare module "../../game/gameplay" {
	interface Gameplay {
		/** As the server last told it; its number is 0 for whoever is in none. */
		guild: Guild;
		guildWindow: Rectangle | null;
		guildPending: PendingCommand | null;
		/** Opens it on this tab or on the last one, and asks the server for what is there unless told not to. */
		showGuildWindow(tab?: Tab, refresh?: boolean): void;
		/** True when the command has gone out. */
		guildCommand(command: NewCommand): boolean;
		/** 0 basic information and relations, 1 members, 2 ranks, 3 skills, 4 who was expelled. */
		requestGuildInfo(tab: number): void;
		/** A line that can't go out now stays as a draft. */
		sayToGuild(text: string): true | string;
	}
}

const GUILD_SKILLS = 10_000;
const INFO_AGAIN_MS = 1000;
const NOT_READY = "Tunggu sambungan server dan gameplay sedia.";
const INVITATION_KEPT = "Jemputan guild disimpan.";
const HARMLESS = ["guildInfo", "guildChat", "guildEmblemRequest"] as const;

/** What led to a command, so that nothing written is lost when it is refused. */
interface About {
	edit?: Edit | null;
	tab?: Tab;
	/** The emblem that the guild had. */
	emblem?: number;
	skill?: number;
}

export function installGuild(game: Gameplay): void {
	let view = firstView();
	let drawing: Drawing | undefined;
	/** When the server was last asked for each kind of information. */
	const asked = new Map<number, number>();
	/** What the button of a resting skill says. */
	let shownSeconds = 0;
	game.guild = noGuild();

	const orders = new OneCommand<About>(game, {
		shown: "guildPending",
		whyNot: () => !game.socialReady() && NOT_READY,
		harmless: HARMLESS,
		unanswered({ type }) {
			if (ANSWERED_BY_PEOPLE.has(type)) return undefined;
			if (window.isOpen) game.requestGuildInfo(INFO[view.tab]);
			return "Belum ada pengesahan guild. Refresh maklumat sebelum cuba lagi.";
		},
		over({ edit, tab }) {
			if (edit && tab === view.tab && !view.edit && !view.confirmation && game.guild.master) view.edit = edit;
			window.redraw();
		},
	});

	function whySkillWaits(skill: number): string | undefined {
		if (game.skillCast || game._serverCastRequest || game.pendingSkillTarget || game.serverSkillMenu)
			return "Tunggu casting atau pemilihan skill selesai.";
		return secondsLeft(game, skill) ? "Tunggu cooldown skill guild selesai." : undefined;
	}

	const ofThisGuild = (command: NewCommand): NewCommand => ({ guildId: game.guild.id, ...command }) as NewCommand;

	const about = (command: NewCommand): About => ({
		...{ edit: view.edit ?? view.confirmation?.edit, tab: view.tab, emblem: game.guild.emblemVersion ?? 0 },
		...(command.type === "guildSkill" && { skill: command.skill }),
	});

	game.guildCommand = (command) => {
		const why = command.type === "guildSkill" && game.socialReady() && whySkillWaits(command.skill);
		if (why) game.warn(why);
		return !why && orders.send(ofThisGuild(command), about(command));
	};

	/** The same for what is typed: the answer tells why it can't be sent. */
	const order = (command: NewCommand): true | string => orders.trySending(ofThisGuild(command), about(command));

	game.requestGuildInfo = (tab) => {
		const isTooSoon = clock() - (asked.get(tab) ?? Number.NEGATIVE_INFINITY) < INFO_AGAIN_MS;
		if (!game.guild.id || !game.socialReady() || isTooSoon) return;
		if (game.guildCommand({ type: "guildInfo", tab })) asked.set(tab, clock());
	};

	game.sayToGuild = (text) => {
		const command = { type: "guildChat", text } as const;
		const sent = order(command);
		if (sent !== true) game.rejectQueuedSocialCommand({ ...command, generation: game.serverGeneration ?? 0 });
		return sent;
	};

	function ask(text: string, yes: () => void): void {
		const { edit } = view;
		view.confirmation = { text, edit, yes };
		// Whoever thinks better of it goes on drawing.
		if (edit?.kind !== "emblem") view.edit = null;
	}

	const desk: Desk = {
		game,
		get view() {
			return view;
		},
		get window() {
			return window;
		},
		get isReady() {
			return game.socialReady() && !orders.current;
		},
		get drawing() {
			return (drawing ??= newDrawing(game.guild.id, game.guildEmblems.get(game.guild.id)?.pixels));
		},
		drawAnew: () =>
			ask("Buang lukisan ini dan mula semula?", () => {
				drawing = undefined;
				view.confirmation = null;
			}),
		send(command) {
			if (!game.guildCommand(command)) return;
			view.edit = view.confirmation = null;
		},
		confirm: (text, command) => ask(text, () => desk.send(command)),
		show: (tab) => game.showGuildWindow(tab),
	};

	const window = socialWindow(game, "guildWindow", (room) => guildSheet(desk, room), {
		closeFirst: `Tutup panel semasa dahulu. ${INVITATION_KEPT}`,
	});

	game.showGuildWindow = (tab = view.tab, refresh = true) => {
		if (tab !== view.tab || refresh) view.selected = null;
		view.tab = tab;
		if (!window.isOpen) view.putAside = null;
		window.open();
		if (!refresh) return;
		game.requestGuildInfo(INFO[tab]);
		if (tab === "basic") game.requestGuildEmblem(game.guild.id, game.guild.emblemVersion ?? 0);
	};

	/** Somebody asks for something. What one is writing, drawing or deciding here comes first. */
	function invited(): void {
		view.putAside = null;
		const isBusy = window.isOpen && (view.edit || view.confirmation || window.isAsking);
		if (isBusy) game.warn(INVITATION_KEPT);
		else game.openUnasked("guildWindow", () => game.showGuildWindow(undefined, false), INVITATION_KEPT);
	}

	const result =
		(type: keyof GuildResults) =>
		({ result: number }: { result: number }): void => {
			game.tell(resultWords(type, number));
			const isRelation = type === "guildAllianceResult" || type === "guildOppositionResult";
			if (isRelation && window.isOpen) game.requestGuildInfo(INFO.relations);
		};

	/** Whatever becomes of a skill, its button is free again. */
	const skillOver = (skill: number): void => {
		if (orders.current?.skill === skill && orders.answered("guildSkill")) window.redraw();
	};
	const isOwn = (source: number): boolean => source === game.charAccountId;

	installGuildBadges(game);
	game.addFeature({
		actions: [
			{
				...{ id: "guild", name: "Guild", icon: "act_heart.png", category: "Interaction" },
				desc: "Cipta dan urus guild, jemput ahli, rank, chat, notice, skill dan hubungan guild.",
				does: () => game.showGuildWindow(),
			},
		],
		forPlayer: [
			{
				...{ id: "guild", label: "Invite Guild" },
				mayDo: () => desk.isReady && Boolean(game.guild.id && game.guild.mode & GUILD_RIGHTS.invite),
				does: ({ serverId: target }) => void game.guildCommand({ type: "guildInviteId", target }),
			},
			{
				...{ id: "alliance", label: "Minta alliance" },
				mayDo: ({ guildId }) => desk.isReady && game.guild.master && guildId > 0 && guildId !== game.guild.id,
				does: ({ serverId: target }) => void game.guildCommand({ type: "guildAlliance", target }),
			},
		],
		commands: {
			"/guild": (name) => (name ? order({ type: "guildCreate", name: nameIn(name) }) : game.showGuildWindow()),
			"/guildinvite": (name) => Boolean(name) && order({ type: "guildInvite", name: nameIn(name) }),
			"/g": (text) => Boolean(text) && game.sayToGuild(text),
			"/guildchat": (text) => Boolean(text) && game.sayToGuild(text),
		},
		enter() {
			view = firstView();
			drawing = undefined;
			asked.clear();
			game.guild = noGuild();
		},
		everyFrame() {
			if (!window.isOpen || view.tab !== "skills" || view.selected === null) return;
			const seconds = secondsLeft(game, Number(view.selected));
			if (seconds !== shownSeconds) window.redraw();
			shownSeconds = seconds;
		},
		hears: {
			warp() {
				view = { ...firstView(), tab: view.tab };
				asked.clear();
				game.guild = { ...game.guild, invite: null, allianceInvite: null };
			},
			guildState({ reason, guild }) {
				const before = game.guild;
				game.guild = guild;
				takeNews(view, before, guild, reason);
				if (drawing?.guildId !== guild.id) drawing = undefined;
				const answered = ANSWERED[reason];
				if (answered) orders.answered(...answered);
				if (reason === "invite" || reason === "allianceInvite") invited();
				window.redraw();
			},
			guildDenied({ message }) {
				orders.answered();
				view.confirmation = null;
				game.warn(message);
				window.redraw();
			},
			guildEmblem({ guildId, version, pixels }) {
				if (guildId !== game.guild.id) return;
				// The old one may still have been on its way.
				const isNew = orders.current?.type === "guildEmblemUpload" && version !== orders.current.emblem;
				if (isNew && orders.answered()) game.tell("Emblem guild dikemaskini.");
				const isKept = drawing?.touched && drawing.pixels.some((colour, at) => colour !== pixels[at]);
				if (drawing && !isKept) drawing = { ...drawing, pixels: [...pixels], touched: false };
				window.redraw();
			},
			guildChat: ({ text }) => game.appendChatMessage({ time: timeOfDay(), sender: "Guild", text }),
			guildCreated: result("guildCreated"),
			guildInviteResult: result("guildInviteResult"),
			guildAllianceResult: result("guildAllianceResult"),
			guildOppositionResult: result("guildOppositionResult"),
			guildDisbandResult: result("guildDisbandResult"),
			guildMemberLeave: ({ name, expelled }) =>
				game.tell(`${name} ${expelled ? "dikeluarkan daripada guild." : "keluar guild."}`),
			skillFail: ({ skill }) => skillOver(skill),
			skillSuccess: ({ skill, source }) => void (isOwn(source) && skillOver(skill)),
			cast: ({ skill, source }) => void (isOwn(source) && skillOver(skill)),
			skillDelay: ({ skill }) => void (skill >= GUILD_SKILLS && window.redraw()),
		},
	});
}
