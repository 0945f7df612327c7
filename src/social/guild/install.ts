// The guild: what the server tells of it, what the player asks for, and the window that shows both.

import type { Rectangle } from "../../engine/gui";
import type { Gameplay } from "../../game/gameplay";
import { GUILD_RIGHTS, type Guild, type GuildResults, noGuild } from "../../net/features/guild/state";
import { socialWindow } from "../../panels/window";
import { timeOfDay } from "../../shell/clock";
import { installGuildBadges } from "./badges";
import { installOrders } from "./orders";
import { ANSWERED, firstView, INFO, keepWork, resultWords, type Tab, takeNews } from "./state";
import { type Desk, guildSheet, secondsLeft } from "./window";

declare module "../../game/gameplay" {
	interface Gameplay {
		/** As the server last told it; its number is 0 for whoever is in none. */
		guild: Guild;
		guildWindow: Rectangle | null;
		/** Opens it on this tab or on the last one, and asks the server for what is there unless told not to. */
		showGuildWindow(tab?: Tab, refresh?: boolean): void;
	}
}

const INVITATION_KEPT = "Tutup panel semasa dahulu. Jemputan guild disimpan.";

export function installGuild(game: Gameplay): void {
	/** What the button of a resting skill says. */
	let shownSeconds = 0;
	game.guild = noGuild();

	const desk: Desk = {
		game,
		view: firstView(),
		// A getter, because `window` is declared further down: `installOrders` gets the desk
		// before the window exists, so it may only be read once a callback runs.
		get window() {
			return window;
		},
		get isReady() {
			return game.socialReady() && !orders.current;
		},
		// The edit and the question go only when the command really went out; after a refusal they
		// stay, so nothing typed is lost. `guildCommand` notes the work in hand before this clears
		// it.
		send(command) {
			if (game.guildCommand(command)) desk.view.edit = desk.view.confirmation = null;
		},
		// The edit moves into the confirmation instead of being dropped, so `workIn` still finds
		// it there while the question is open.
		confirm(text, command) {
			const { view } = desk;
			view.confirmation = { text, edit: view.edit, command };
			view.edit = null;
		},
		// The chosen key belongs to the list of the tab that is being left, and each list makes
		// its keys in its own way, so it is cleared first.
		show(tab) {
			desk.view.selected = null;
			game.showGuildWindow(tab);
		},
	};

	const orders = installOrders(desk);
	const window = socialWindow(game, "guildWindow", (room) => guildSheet(desk, room), {
		closeFirst: INVITATION_KEPT,
		beside: ["serverCommerce"],
	});

	game.showGuildWindow = (tab = desk.view.tab, refresh = true) => {
		desk.view.tab = tab;
		window.open();
		if (!refresh) return;
		// `requestGuildInfo` itself drops the request for whoever is in no guild, and when the
		// same number was asked less than 1000 ms ago, so opening the window again and again
		// doesn't flood the server.
		game.requestGuildInfo(INFO[tab]);
		if (tab === "basic") game.requestGuildEmblem(game.guild.id, game.guild.emblemVersion ?? 0);
	};

	function invited(): void {
		// Must come before the test: it puts the edit of an open question back into `view.edit`,
		// so a notice waiting for its yes counts as work too.
		keepWork(desk.view);
		if (desk.view.edit) game.warn(INVITATION_KEPT);
		else window.openUnasked();
	}

	const result =
		(type: keyof GuildResults) =>
		({ result: number }: { result: number }): void => {
			game.tell(resultWords(type, number));
			const isRelation = type === "guildAllianceResult" || type === "guildOppositionResult";
			if (isRelation && window.isOpen) game.requestGuildInfo(INFO.relations);
		};

	installGuildBadges(game);
	// An empty text gives false and sends nothing. Otherwise the result is undefined, whether or
	// not the command went out.
	const say = (text: string): unknown => Boolean(text) && void game.guildCommand({ type: "guildChat", text });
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
			"/guild": (name) => (name ? void game.guildCommand({ type: "guildCreate", name }) : game.showGuildWindow()),
			"/guildinvite": (name) => Boolean(name) && void game.guildCommand({ type: "guildInvite", name }),
			"/g": say,
			"/guildchat": say,
		},
		enter() {
			desk.view = firstView();
			game.guild = noGuild();
		},
		everyFrame() {
			const { view } = desk;
			// The countdown matters only while its button can be seen, with a skill chosen on the
			// skills tab. Comparing whole seconds means one redraw when 3 becomes 2, not one each
			// frame.
			if (!window.isOpen || view.tab !== "skills" || view.selected === null) return;
			const seconds = secondsLeft(game, Number(view.selected));
			if (seconds !== shownSeconds) window.redraw();
			shownSeconds = seconds;
		},
		hears: {
			warp() {
				desk.view.edit = desk.view.confirmation = null;
				// The guild itself outlasts a change of map; the two invitations don't, nor does
				// unsent work.
				game.guild = { ...game.guild, invite: null, allianceInvite: null };
			},
			guildState({ reason, guild }) {
				// The old guild is kept aside because `takeNews` compares its number, master and
				// mode with the new ones to decide what of the view survives.
				const before = game.guild;
				game.guild = guild;
				takeNews(desk.view, before, guild, reason);
				const answered = ANSWERED[reason];
				if (answered) orders.answered(...answered);
				// Runs after the new guild is in place, since the window it may open draws the
				// invitation from `game.guild`.
				if (reason === "invite" || reason === "allianceInvite") invited();
				window.redraw();
			},
			guildDenied({ message }) {
				orders.answered();
				desk.view.confirmation = null;
				game.warn(message);
				window.redraw();
			},
			guildEmblem({ guildId, version }) {
				// The old one may still have been on its way.
				const isNew = guildId === game.guild.id && version !== orders.current?.emblem;
				// `orders.current.emblem` is the version held when the command was sent. If that
				// was 4, news of version 4 is the old picture and confirms nothing, while 5 ends
				// the wait and is told to the player.
				if (isNew && orders.answered("guildEmblemUpload")) game.tell("Emblem guild dikemaskini.");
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
