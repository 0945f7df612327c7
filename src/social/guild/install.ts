// The guild: what the server tells of it, what the player asks for, and the window that shows both.

import type { Rectangle } from "../../engine/gui";
import type { Gameplay } from "../../game/gameplay";
import { nameIn } from "../../game/typed";
import { GUILD_RIGHTS, type Guild, type GuildResults, noGuild } from "../../net/features/guild/state";
import { socialWindow } from "../../panels/window";
import { timeOfDay } from "../../shell/clock";
import { waitToJoin } from "../joining";
import { installGuildBadges } from "./badges";
import { newDrawing } from "./editors";
import { installOrders } from "./orders";
import { ANSWERED, type Drawing, firstView, INFO, resultWords, type Tab, takeNews } from "./state";
import { type Desk, guildSheet, invitationIn, secondsLeft } from "./window";

declare module "../../game/gameplay" {
	interface Gameplay {
		/** As the server last told it; its number is 0 for whoever is in none. */
		guild: Guild;
		guildWindow: Rectangle | null;
		/** Opens it on this tab or on the last one, and asks the server for what is there unless told not to. */
		showGuildWindow(tab?: Tab, refresh?: boolean): void;
	}
}

const INVITATION_KEPT = "Jemputan guild disimpan.";

export function installGuild(game: Gameplay): void {
	let drawing: Drawing | undefined;
	/** What the button of a resting skill says. */
	let shownSeconds = 0;
	game.guild = noGuild();

	function ask(text: string, yes: () => void): void {
		const { view } = desk;
		const { edit } = view;
		view.confirmation = { text, edit, yes };
		// Whoever thinks better of it goes on drawing.
		if (edit?.kind !== "emblem") view.edit = null;
	}

	const desk: Desk = {
		game,
		view: firstView(),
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
				desk.view.confirmation = null;
			}),
		joining: waitToJoin(game, () => window.redraw()),
		send(command) {
			if (!game.guildCommand(command)) return;
			desk.view.edit = desk.view.confirmation = null;
			if (command.type === "guildReply" && command.accept && !game.guild.id) desk.joining.begins();
		},
		confirm: (text, command) => ask(text, () => desk.send(command)),
		show: (tab) => game.showGuildWindow(tab),
	};

	const orders = installOrders(desk);
	const window = socialWindow(game, "guildWindow", (room) => guildSheet(desk, room), {
		closeFirst: `Tutup panel semasa dahulu. ${INVITATION_KEPT}`,
	});

	game.showGuildWindow = (tab = desk.view.tab, refresh = true) => {
		const { view } = desk;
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
		const { view } = desk;
		view.putAside = null;
		game.openUnasked("guildWindow", () => game.showGuildWindow(undefined, false), {
			kept: INVITATION_KEPT,
			word: `${invitationIn(game.guild)?.text}. Buka Action Guild.`,
			isBusy: window.isOpen && Boolean(view.edit || view.confirmation || window.isAsking),
		});
	}

	const result =
		(type: keyof GuildResults) =>
		({ result: number }: { result: number }): void => {
			game.tell(resultWords(type, number));
			const isRelation = type === "guildAllianceResult" || type === "guildOppositionResult";
			if (isRelation && window.isOpen) game.requestGuildInfo(INFO.relations);
		};

	installGuildBadges(game);
	game.addFeature({
		actions: [
			{
				id: "guild",
				name: "Guild",
				icon: "act_heart.png",
				category: "Interaction",
				desc: "Cipta dan urus guild, jemput ahli, rank, chat, notice, skill dan hubungan guild.",
				does: () => game.showGuildWindow(),
			},
		],
		forPlayer: [
			{
				id: "guild",
				label: "Invite Guild",
				mayDo: () => desk.isReady && Boolean(game.guild.id && game.guild.mode & GUILD_RIGHTS.invite),
				does: ({ serverId: target }) => void game.guildCommand({ type: "guildInviteId", target }),
			},
		],
		commands: {
			"/guild": (name) =>
				name ? orders.trySending({ type: "guildCreate", name: nameIn(name) }) : game.showGuildWindow(),
			"/guildinvite": (name) => Boolean(name) && orders.trySending({ type: "guildInvite", name: nameIn(name) }),
			"/g": (text) => Boolean(text) && game.sayToGuild(text),
			"/guildchat": (text) => Boolean(text) && game.sayToGuild(text),
		},
		enter() {
			desk.view = firstView();
			drawing = undefined;
			desk.joining.ends();
			game.guild = noGuild();
		},
		everyFrame() {
			const { view } = desk;
			if (!window.isOpen || view.tab !== "skills" || view.selected === null) return;
			const seconds = secondsLeft(game, Number(view.selected));
			if (seconds !== shownSeconds) window.redraw();
			shownSeconds = seconds;
		},
		hears: {
			warp() {
				desk.view = { ...firstView(), tab: desk.view.tab };
				game.guild = { ...game.guild, invite: null, allianceInvite: null };
			},
			guildState({ reason, guild }) {
				const before = game.guild;
				game.guild = guild;
				if (guild.id) desk.joining.ends();
				takeNews(desk.view, before, guild, reason);
				if (drawing?.guildId !== guild.id) drawing = undefined;
				const answered = ANSWERED[reason];
				if (answered) orders.answered(...answered);
				if (reason === "invite" || reason === "allianceInvite") invited();
				window.redraw();
			},
			guildDenied({ message }) {
				orders.answered();
				desk.view.confirmation = null;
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
		},
	});
}
