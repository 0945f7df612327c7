// What the guild's window shows: an invitation, how to found a guild, its five tabs, and the questions before what can't be
// taken back. Buttons are dimmed for what one may not do.

import type { Gameplay } from "../../game/gameplay";
import type { NewCommand } from "../../net/commands";
import {
	GUILD_RIGHTS,
	type Guild,
	type GuildMember,
	type GuildSkill,
	ON_ONESELF,
} from "../../net/features/guild/state";
import { PLAYER } from "../../net/unit-kinds";
import { button, inRow, list, type Part, type Row, tabs, words } from "../../panels/parts";
import type { Room, Sheet, SocialWindow } from "../../panels/window";
import { clock } from "../../shell/clock";
import { editorSheet, newDrawing } from "./editors";
import { INFO, type Tab, type View, yesNo } from "./state";

/** What the window can do; `install.ts` carries it out. */
export interface Desk {
	readonly game: Gameplay;
	/**
	 * Replaced as a whole when the player enters the game, so code that lives longer than one
	 * drawing reads it through the desk each time.
	 */
	view: View;
	readonly window: Pick<SocialWindow, "ask" | "close" | "isOpen" | "redraw">;
	/** The server can be asked, and no other change is under way. */
	readonly isReady: boolean;
	/** Sends a change, and leaves what led to it. */
	send(command: NewCommand): void;
	/** Asks first. */
	confirm(text: string, command: NewCommand): void;
	show(tab: Tab): void;
}

/**
 * "expulsions" is a tab without a heading here: the button "Senarai kick" on the first tab leads
 * to it.
 */
const TABS: readonly (readonly [Tab, string])[] = [
	["basic", "Info"],
	["members", "Ahli"],
	["ranks", "Rank"],
	["skills", "Skill"],
	["relations", "Hubungan"],
];

/**
 * Chooses one thing to show, the most urgent first: an open question, then an edit, then an
 * invitation not put aside, then founding for whoever has no guild, and last the tabs. The order
 * matters: an edit placed after the invitation would vanish from sight as soon as somebody invited
 * the player.
 */
export function guildSheet(desk: Desk, room: Room): Sheet {
	const { game, view, window } = desk;
	const { guild } = game;
	const out = {
		act() {
			// Leaving by this way gives up the question and the unsent work, so the next opening
			// starts at the tabs or at an invitation.
			view.edit = view.confirmation = null;
			window.close();
		},
	};
	const title = guild.id ? `GUILD: ${guild.name}` : "GUILD";
	if (view.confirmation) return { title, parts: question(desk, view.confirmation), out };
	// Nobody's invitation takes away what one is drawing or writing.
	if (view.edit) return { title, ...editorSheet(desk, view.edit, room), out };
	const invitation = invitationIn(guild);
	// Compared by number, so putting invitation 7 aside doesn't hide a later one numbered 8.
	if (invitation && invitation.inviteId !== view.putAside) {
		const putAside = (): void => {
			view.putAside = invitation.inviteId;
		};
		// Else a stranger's question to somebody who may not answer it would lock the guild away.
		const back = invitation.mayAnswer ? undefined : { text: "Kembali", act: putAside };
		return { title, parts: invited(desk, invitation), out, back };
	}
	if (!guild.id) return { title, parts: founding(desk), out };
	const waits = game.guildPending ? " · Menunggu pengesahan server..." : "";
	return {
		title: title + waits,
		parts: [{ ...tabs("guildTab", TABS, view.tab, desk.show), each: 192 }, ...TAB_PARTS[view.tab](desk, guild)],
		out,
	};
}

/**
 * The yes goes through `send`, which takes the question away only when the command went out. While
 * another change is pending the button is dimmed, but the question can still be cancelled.
 */
const question = ({ view, isReady, send }: Desk, { text, command }: NonNullable<View["confirmation"]>): Part[] => [
	words("guildQuestion", text, { most: 10, widest: 984 }),
	inRow(
		400,
		button("guildNo", "Batal", () => {
			view.confirmation = null;
		}),
		button("guildYes", "SAHKAN", () => send(command), isReady),
	),
];

/**
 * Brings both kinds of invitation into one shape, so that `invited` needs no cases: `answer`
 * already holds the ids that its command needs.
 */
interface Invitation {
	inviteId: number;
	text: string;
	/** Anybody may join a guild; only a master makes allies. */
	mayAnswer: boolean;
	answer(accept: boolean): NewCommand;
}

/**
 * An invitation to a guild goes before one to an alliance when both are there; the second shows
 * once the first is gone. Undefined means that there is nothing to answer.
 */
function invitationIn({ invite, allianceInvite, master }: Guild): Invitation | undefined {
	if (invite) {
		const { guildId, inviteId, name } = invite;
		const answer = (accept: boolean): NewCommand => ({ type: "guildReply", guildId, inviteId, accept });
		return { inviteId, text: `Jemputan guild: ${name}`, mayAnswer: true, answer };
	}
	if (!allianceInvite) return undefined;
	const { target, inviteId, name } = allianceInvite;
	const answer = (accept: boolean): NewCommand => ({ type: "guildAllianceReply", target, inviteId, accept });
	return { inviteId, text: `Jemputan alliance: ${name}`, mayAnswer: master, answer };
}

/**
 * Once an answer is on its way `isReady` is false, so both buttons are dimmed and a second press
 * can't send the opposite answer.
 */
const invited = ({ game, isReady, send }: Desk, { text, mayAnswer, answer }: Invitation): Part[] => [
	words("guildInvitation", text),
	inRow(
		400,
		button("guildAccept", "Terima", () => send(answer(true)), isReady && mayAnswer),
		button("guildDecline", "Tolak", () => send(answer(false)), isReady && mayAnswer),
	),
	...(game.guildPending ? [words("guildWaits", "Menunggu penghantaran / pengesahan server...")] : []),
];

const founding = ({ window, isReady, send }: Desk): Part[] => [
	words(
		"guildFounding",
		"Cipta guild dengan nama unik.\nItem dan syarat ciptaan ditentukan server.\nGuild biasa memerlukan Emperium.",
	),
	button(
		"guildCreate",
		"Buat guild",
		() => window.ask("Nama guild (maksimum 23 bait):", (name) => send({ type: "guildCreate", name })),
		isReady,
	),
	words("guildHelp", "/guild nama | /guildinvite nama | /g mesej"),
];

/**
 * The functions named here are declared further down and hoisted, so the table can stand before
 * them. Being a full record over `Tab`, it won't compile if a new tab is left without its parts.
 */
const TAB_PARTS: Readonly<Record<Tab, (desk: Desk, guild: Guild) => Part[]>> = {
	basic,
	members,
	ranks,
	skills,
	relations,
	expulsions: (desk, { expulsions }) => [
		listOf(
			desk,
			"Expelled",
			expulsions.map(({ name, reason }) => ({ key: name, name, note: reason })),
		),
		refresh(desk),
	],
};

function basic(desk: Desk, guild: Guild): Part[] {
	const { game, view, window, isReady, send, confirm } = desk;
	const { master, masterName, level, online, maximum, exp, nextExp, notice, name } = guild;
	// `||` and `??` differ on purpose of the value: a level or maximum of 0 counts as not known,
	// while 0 online or 0 EXP is a real number. Level 0, online 0 and maximum 0 give "Level: -- |
	// Online: 0 / --".
	const facts = [
		master ? "Guild master" : "Ahli guild",
		`Master: ${masterName || "--"}`,
		`Level: ${level || "--"} | Online: ${online ?? "--"} / ${maximum || "--"}`,
		`EXP: ${exp ?? "--"} / ${nextExp ?? "--"}`,
		notice.subject,
		notice.text || "Tiada notice.",
	];
	// Two hurdles before the guild is gone: the name must be typed exactly, capitals included, and
	// then the question confirmed. Nothing is sent until the second.
	const disband = (): void =>
		window.ask(`Taip nama guild untuk bubarkan: ${name}`, (typed) => {
			if (typed !== name) return game.warn("Nama guild tidak sepadan.");
			const text = `Bubarkan guild ${name}?\nTindakan ini memadam guild. Server akan semak syaratnya.`;
			confirm(text, { type: "guildDisband", name });
		});
	// The reason is asked first and carried inside the command that the question holds. `empty`
	// lets the player go on without giving one.
	const leave = (): void =>
		window.ask(
			"Sebab keluar (maksimum 39 bait; boleh kosong):",
			(reason) => confirm(`Keluar guild ${name}?`, { type: "guildLeave", reason }),
			{ empty: true },
		);
	const draw = (): void => {
		// Starts from the emblem as it is known here; without one, `newDrawing` gets undefined.
		view.edit = { kind: "emblem", drawing: newDrawing(game.guildEmblems.get(guild.id)?.pixels) };
	};
	// The refresh button here asks for three kinds, numbers 0, 1 and 2. Each has its own waiting
	// time in `requestGuildInfo`, so one asked just now doesn't hold back the other two. `forEach`
	// also passes an index and the array, which that function doesn't take.
	return [
		words("guildFacts", facts.join("\n"), { most: 14, widest: 974 }),
		inRow(
			300,
			button(
				"guildChat",
				"Chat guild",
				() => window.ask("Mesej guild:", (text) => void game.guildCommand({ type: "guildChat", text })),
				game.socialReady(),
			),
			button(
				"guildInvite",
				"Invite",
				() => window.ask("Nama watak:", (who) => send({ type: "guildInvite", name: who })),
				isReady && Boolean(guild.mode & GUILD_RIGHTS.invite),
			),
			button("guildNotice", "Edit notice", () => (view.edit = { kind: "notice", ...notice }), isReady && master),
		),
		inRow(
			300,
			button("guildRefresh", "Refresh", () => [0, 1, 2].forEach(game.requestGuildInfo), game.socialReady()),
			button("guildExpelled", "Senarai kick", () => desk.show("expulsions")),
			master
				? button("guildDisband", "Bubar guild", disband, isReady)
				: button("guildLeave", "Leave guild", leave, isReady),
		),
		inRow(300, button("guildDraw", "Edit emblem", draw, isReady && master)),
	];
}

/** Where the buttons for a chosen row will stand. */
const NO_DEEDS = words("guildDeeds", "", { forButtons: true });
const NO_DEED = words("guildDeed", "", { forButtons: true });

/**
 * Asks for the open tab alone. "basic" and "relations" share number 0, so they share its waiting
 * time as well: refreshing one right after the other sends nothing.
 */
const refresh = ({ game, view }: Desk): Part =>
	button("guildRefresh", "Refresh", () => game.requestGuildInfo(INFO[view.tab]), game.socialReady());

/**
 * Turns plain rows into rows that can be chosen. Keys are compared strictly, so a tab must use the
 * same type when it looks the chosen one up: numbers for ranks and skills, text for members and
 * relations.
 */
const listOf = ({ view }: Desk, name: string, rows: readonly Row[]): Part =>
	list(
		`guild${name}`,
		rows.map((row) => ({
			...row,
			chosen: row.key === view.selected,
			act() {
				view.selected = row.key;
			},
		})),
		{ counted: true, lit: true, nothing: "Tiada maklumat. Tekan Refresh jika perlu." },
	);

/**
 * An empty name becomes undefined, as a missing rank does, so that the caller's `??` can put "Rank
 * 3" in its place; an empty string would pass through `??` unchanged.
 */
const rankName = ({ positions }: Guild, rank: number): string | undefined =>
	positions.find(({ id }) => id === rank)?.name || undefined;

/** One account may have two characters in a guild. */
const memberKey = ({ id, charId }: GuildMember): string => `${id}:${charId}`;

function members(desk: Desk, guild: Guild): Part[] {
	const { game, view, window, isReady, confirm } = desk;
	const rows = guild.members.map((member): Row => {
		const rank = rankName(guild, member.position) ?? `Rank ${member.position}`;
		return {
			key: memberKey(member),
			name: `${member.name} · Lv.${member.level} · ${member.online ? "ONLINE" : "OFFLINE"}`,
			note: `${rank} | Donation EXP: ${member.exp}`,
		};
	});
	// Looked up afresh in the current list at each drawing, so a member who has left since leaves
	// no buttons behind.
	const chosen = guild.members.find((member) => memberKey(member) === view.selected);
	// Both numbers must match: another character of the player's own account is somebody else
	// here, and can be kicked or given a rank.
	const isOwn = chosen?.id === game.charAccountId && chosen.charId === game.charId;
	let deeds: Part = NO_DEEDS;
	// Position 0 is the master's place, the one that `handOver` gives away, so whoever holds it
	// gets no buttons. Neither does the player's own row.
	if (chosen && !isOwn && chosen.position) {
		const { id: target, charId, name } = chosen;
		const kick = (): void =>
			window.ask(
				"Sebab kick (maksimum 39 bait):",
				(reason) => confirm(`Kick ${name}?`, { type: "guildKick", target, charId, reason }),
				{ empty: true },
			);
		// The same command as a change of rank, with position 0. It goes through a question
		// because the player loses the master's power by it.
		const handOver = (): void => {
			game.requestGuildInfo(2);
			const text = `Serahkan guild master kepada ${name}?\nKau akan kehilangan kuasa master.`;
			confirm(text, { type: "guildMemberPosition", target, charId, position: 0 });
		};
		const changeRank = (): void => {
			game.requestGuildInfo(2);
			// `workIn` doesn't count this kind as work, so an invitation or a change of master
			// closes the choice of rank, where a half-written notice would be kept. The member is
			// held as it was when the button was pressed.
			view.edit = { kind: "memberPosition", member: chosen, page: 0 };
		};
		// Three different conditions: kicking needs the right in the mode bits, changing a rank
		// needs the master, and handing over needs the master and a member who is online.
		deeds = inRow(
			300,
			button("guildKick", "Kick ahli", kick, isReady && Boolean(guild.mode & GUILD_RIGHTS.expel)),
			button("guildRank", "Tukar rank", changeRank, isReady && guild.master),
			button("guildHandOver", "Serah master", handOver, isReady && guild.master && chosen.online),
		);
	}
	return [listOf(desk, "Member", rows), deeds, refresh(desk)];
}

function ranks(desk: Desk, { positions, master }: Guild): Part[] {
	const { view, isReady } = desk;
	// A rank whose mode isn't known yet is listed as if it had no rights. That is for display
	// only, as the edit button stays dimmed until `mode` is there.
	const rows = positions.map(({ id, name, mode = 0, donation }): Row => {
		const rights = `Invite ${yesNo(mode & GUILD_RIGHTS.invite)} | Kick ${yesNo(mode & GUILD_RIGHTS.expel)}`;
		return { key: id, name: `${id} · ${name || "Rank"}`, note: `EXP ${donation ?? "--"}% | ${rights}` };
	});
	// Testing the found rank and not the key matters, because 0 is a valid rank number and would
	// count as nothing chosen.
	const chosen = positions.find(({ id }) => id === view.selected);
	const edit = (): void => {
		// `chosen` can't be missing here, since the button that calls this exists only with a
		// chosen rank. Defaults fill what the server left out, as an `Edit` needs every value.
		const { id: position, name = "", mode = 0, donation = 0 } = chosen!;
		view.edit = { kind: "rank", position, name, mode, donation };
	};
	return [
		listOf(desk, "Rank", rows),
		chosen
			? button("guildEditRank", `Edit rank ${chosen.id}`, edit, isReady && master && chosen.mode !== undefined)
			: NO_DEEDS,
		refresh(desk),
	];
}

/** Whole seconds until a skill can be used again. */
export const secondsLeft = (game: Gameplay, skill: number): number =>
	Math.max(0, Math.ceil(((game.serverSkillCooldowns.get(skill) ?? 0) - clock()) / 1000));

/**
 * Points, level and cooldown are checked at drawing time, so the buttons are right only as of the
 * last redraw. `everyFrame` in `install.ts` sees to the countdown.
 */
function skills(desk: Desk, { skills: known, skillPoints, master }: Guild): Part[] {
	const { game, view, window, isReady, confirm } = desk;
	const rows = known.map(({ id, name, level, upgrade }): Row => {
		return { key: id, name: `${name} · Lv.${level}`, note: upgrade ? "Boleh upgrade" : "" };
	});
	const chosen = known.find(({ id }) => id === view.selected);
	const use = ({ id: skill, level }: GuildSkill): Part => {
		// Rounded up to whole seconds: with 2100 ms to go this is 3, and it reaches 0 only when
		// the time is over, so the button never opens early.
		const left = secondsLeft(game, skill);
		const act = (): void => {
			// The window closes only when the skill has gone out. If casting or a cooldown holds
			// it back, the player gets a warning and the window stays.
			if (game.guildCommand({ type: "guildSkill", skill })) window.close();
		};
		return button("guildUse", left ? `Tunggu ${left}s` : "Guna skill", act, isReady && master && level > 0 && !left);
	};
	const upgrade = ({ id: skill, name, level, upgrade: mayRise }: GuildSkill): Part =>
		button(
			"guildLearn",
			"Upgrade skill",
			() => confirm(`Naikkan ${name} ke Lv.${level + 1}?`, { type: "guildLearn", skill }),
			isReady && master && mayRise && skillPoints > 0,
		);
	// The button for using a skill appears only for one whose `inf` has the `ON_ONESELF` bit;
	// otherwise an empty place keeps the row's layout.
	return [
		listOf(desk, "Skill", rows),
		inRow(460, words("guildPoints", `Skill points: ${skillPoints}`), chosen ? upgrade(chosen) : NO_DEED),
		inRow(460, chosen && chosen.inf & ON_ONESELF ? use(chosen) : NO_DEED, refresh(desk)),
	];
}

function relations(desk: Desk, { relations: known, master }: Guild): Part[] {
	const { game, view, window, isReady, confirm } = desk;
	/** The same guild may be an ally and an enemy. */
	const keyOf = ({ id, enemy }: (typeof known)[0]): string => `${id}:${enemy}`;
	const rows = known.map((one): Row => ({ key: keyOf(one), name: one.name, note: one.enemy ? "Enemy" : "Ally" }));
	const chosen = known.find((one) => keyOf(one) === view.selected);
	/** Guilds are met through somebody who stands near. */
	const through = (prompt: string, then: (target: number, name: string) => void) => (): void =>
		window.ask(prompt, (name) => {
			// The name must match exactly, and monsters and dead players don't count. The id is
			// tested against undefined, not for truth, so a 0 would still be used.
			const met = game.monsters.find((one) => one.serverKind === PLAYER && !one.isDead && one.name === name);
			if (met?.serverId !== undefined) then(met.serverId, name);
			else game.warn("Pemain mesti berada pada peta ini.");
		});
	const ally = through("Nama master guild berdekatan:", (target, name) =>
		confirm(`Minta alliance melalui ${name}?`, { type: "guildAlliance", target }),
	);
	const oppose = through("Nama pemain guild berdekatan:", (target, name) =>
		confirm(`Jadikan guild pemain ${name} sebagai enemy?`, { type: "guildOpposition", target }),
	);
	const end = (): void => {
		// Here `target` is the number of the guild, unlike in the two requests above, where it is
		// the player through whom the guild is met. `enemy` goes along because one guild may stand
		// in the list twice.
		const { id: target, enemy, name } = chosen!;
		confirm(`Padam hubungan dengan ${name}?`, { type: "guildRelationDelete", target, enemy });
	};
	const may = isReady && master;
	return [
		listOf(desk, "Relation", rows),
		inRow(
			300,
			button("guildAlly", "Minta alliance", ally, may),
			button("guildOppose", "Jadikan enemy", oppose, may),
			chosen ? button("guildEnd", "Padam hubungan", end, may) : NO_DEED,
		),
		refresh(desk),
	];
}
