// Raising a skill by a level: whether it can be done now, and if not, why. The gateway or the map server has the last
// word.

import type { CatalogSkill, ProgressionRecord } from "../data/character-record";
import type { Rectangle, TextBlock } from "../engine/gui";
import { askForCharacter } from "../game/character-request";
import type { Gameplay } from "../game/gameplay";
import { ASH } from "../kit/hud-style";
import { clampLines, fitText } from "../kit/text-layout";
import { line, panel, standByShape } from "../kit/window-kit";
import { replyMessage, succeeded } from "../net/gateway-question";
import { RED } from "../shell/colors";

/** What a class must have learned before its later skills open. */
interface SkillAllocation {
	/** Levels of Basic Skill. */
	noviceRequired?: number;
	/**
	 * Compared with a skill's job as it stands; when it is absent, the rule about points spent is
	 * skipped.
	 */
	firstJob?: string;
	/** Points spent on the first job's skills. */
	firstRequired?: number;
}

/**
 * The body is cast to this without a check of its fields, so each one is optional and
 * applySkillData has to cope with its absence.
 */
interface SkillReply {
	skills?: CatalogSkill[];
	skillPoints?: number;
	progression?: ProgressionRecord | null;
	skillAllocation?: unknown;
}

declare module "../game/gameplay" {
	interface Gameplay {
		/**
		 * Shared by loading the catalog and raising a skill: while it is up, requestSkills drops
		 * further calls and skillLearnProblem gives the waiting text.
		 */
		_skillRequestPending: boolean;
		_skillXhr: { abort(): void } | null;
		/** The map server has told what can be raised. */
		_serverSkillsReady: boolean;
		/**
		 * Null until the first notice is shown; afterwards the same panel is hidden and filled
		 * again.
		 */
		skillLearnNotice: Rectangle | null;
		/** Why a skill can't be raised now; empty when it can. */
		skillLearnProblem(skill: CatalogSkill | undefined): string;
		learnSkill(id: string): void;
		/** Asks for the catalog, or to raise a skill. */
		requestSkills(id?: string): void;
		applySkillData(reply: SkillReply): void;
		showSkillLearnProblem(id: string, reason: string): void;
	}
}

export interface Learner {
	catalog: readonly CatalogSkill[];
	points: number;
	level: number;
	jobLevel: number;
	allocation: SkillAllocation;
	/** Set while a map server decides; whether it has told yet what can be raised. */
	server?: { ready: boolean };
}

/**
 * An id that the catalog lacks and a skill without a level both count as 0, so a requirement that
 * isn't listed reads as not learned.
 */
const levelOf = (catalog: readonly CatalogSkill[], id: string): number =>
	Number(catalog.find((skill) => skill.id === id)?.level) || 0;

/** What the class still has to learn first, where the server refuses and doesn't say why. */
function closedByClass(skill: CatalogSkill, { catalog, allocation }: Learner): string {
	// Missing numbers become 0, which no level falls short of, so an empty allocation closes
	// nothing here.
	const { noviceRequired = 0, firstJob, firstRequired = 0 } = allocation;
	if (skill.job !== "Novice" && levelOf(catalog, "nv_basic") < noviceRequired) {
		return `Naikkan Basic Skill ke Lv.${noviceRequired} dahulu.`;
	}
	// The points rule is for jobs after the first: Novice skills and those of the first job pass.
	if (!firstJob || skill.job === "Novice" || skill.job === firstJob) return "";
	// Quest skills take no part in the sum. Mage skills at 33 and a quest skill at 1 give 33, so
	// with 40 required the text asks for 7 more.
	const spent = catalog.reduce(
		(sum, { job, quest, level }) => sum + (job === firstJob && !quest ? (level ?? 0) : 0),
		0,
	);
	// Spending more than required would turn negative, and a negative number would count as
	// something still owed.
	const remaining = Math.max(0, firstRequired - spent);
	if (!remaining) return "";
	return `Habiskan ${remaining} point lagi pada skill ${firstJob} (${spent}/${firstRequired}) untuk membuka skill ${skill.job}.`;
}

/**
 * The first rule that fails gives the reason, so the order decides what the player reads. The
 * skill's own limits come before the learner's points and levels, and those before what the server
 * says. An empty string means that nothing stands in the way.
 */
export function learnProblem(skill: CatalogSkill | undefined, learner: Learner): string {
	const { catalog, points, level, jobLevel, server } = learner;
	if (!skill) return "Skill belum tersedia.";
	if (skill.quest) return "Skill ini diperoleh melalui quest atau syarat keluarga.";
	// A skill without maxLevel has no upper limit here.
	if (skill.maxLevel !== undefined && (skill.level ?? 0) >= skill.maxLevel)
		return "Skill sudah mencapai level maksimum.";
	if (points <= 0) return "Tiada baki skill point.";
	if (level < (skill.baseLevel ?? 0) || jobLevel < (skill.jobLevel ?? 0)) return "Base atau Job Level belum cukup.";
	if (server && !server.ready) return "Memuatkan status skill daripada server...";
	// A plain false is needed: an undefined serverUpgradable is no refusal, and without a server
	// the field is ignored.
	const refused = Boolean(server) && skill.serverUpgradable === false;
	// A refusal is explained by the class first, then by the missing skills below; the general
	// sentence at the end is left for when neither explains it.
	const closed = refused && closedByClass(skill, learner);
	if (closed) return closed;
	// Tested with or without a server. Basic Skill at 6 where 9 is needed stays in the list with
	// both numbers; a Fire Bolt at 33 where 5 is needed drops out.
	const missing = (skill.requires ?? []).filter((need) => levelOf(catalog, need.id) < need.level);
	if (missing.length) {
		const needs = missing.map((need) => `${need.name} Lv.${need.level} (sekarang ${levelOf(catalog, need.id)})`);
		return `Perlu: ${needs.join(", ")}`;
	}
	return refused ? "Skill ini belum dibuka oleh server." : "";
}

const NOTICE_MS = 6000;

export function installSkillLearning(game: Gameplay): void {
	game._skillRequestPending = false;
	game._skillXhr = null;
	game._serverSkillsReady = false;
	game.skillLearnNotice = null;
	// Filled together with the notice and kept for later calls, which change just the texts.
	let lines: TextBlock[] = [];
	let hiding: ReturnType<typeof setTimeout> | undefined;
	game.addFeature({
		// A flag still up from an earlier stay would make requestSkills return at once and block
		// learning.
		enter: () => {
			game._skillRequestPending = false;
		},
	});

	const hideNotice = (): void => {
		if (game.skillLearnNotice) game.skillLearnNotice.isVisible = false;
	};

	// Gathers the learner from the game's present state at each call. The server part is added
	// just while serverOnline holds; offline, its readiness and refusals don't count.
	game.skillLearnProblem = (skill) =>
		game._skillRequestPending
			? "Menunggu pengesahan skill..."
			: learnProblem(skill, {
					catalog: game.skillCatalog,
					points: game.charSkillPoints,
					level: game.charLevel,
					jobLevel: game.charJobLevel,
					allocation: (game.skillAllocation as SkillAllocation | null) ?? {},
					...(game.serverOnline && { server: { ready: game._serverSkillsReady } }),
				});

	// The reason is worked out anew at the click, so a button drawn earlier can't send a request
	// that the rules now forbid.
	game.learnSkill = (id) => {
		game.hideTooltipCard();
		hideNotice();
		const skill = game.skillInfo(id);
		const reason = game.skillLearnProblem(skill);
		const type = reason ? "blocked" : "request";
		globalThis.HV_Diagnostics?.record({ event: "skill-learn-click", skill: skill?.dbId ?? 0, type });
		if (reason) game.showSkillLearnProblem(id, reason);
		else game.requestSkills(id);
	};

	game.requestSkills = (id) => {
		const { charId, charAccountId } = game;
		// Returns without a word, so a second click during a request is dropped rather than
		// queued.
		if (!game.serverCharacter || !charAccountId || game._skillRequestPending) return;
		game._skillRequestPending = true;
		// Comes after the flag is raised, so a reason asked for while drawing is already the
		// waiting one.
		game.renderSkillList();
		// Without an id it loads the catalog; with one it also sends the level known here, taken
		// before the raise.
		const question =
			id === undefined
				? ({ method: "GET", path: `/api/skills?char_id=${charId}&account_id=${charAccountId}` } as const)
				: {
						path: "/api/learn_skill",
						body: {
							char_id: charId,
							account_id: charAccountId,
							skill_id: id,
							expected_level: levelOf(game.skillCatalog, id),
						},
					};
		// The flag falls before anything else, since the reload after a failed raise goes through
		// requestSkills and would be dropped. A failed load has no id and isn't repeated, so
		// failures can't loop.
		askForCharacter(game, "_skillXhr", question, (reply) => {
			game._skillRequestPending = false;
			if (succeeded(reply) && reply.body?.success === true) return game.applySkillData(reply.body as SkillReply);
			const words = replyMessage(reply, "Skill save failed. Reload the skill window to check points.");
			game.spawnNotificationPopup(words, RED);
			game.renderSkillList();
			// The point may have been spent all the same.
			if (id !== undefined) game.requestSkills();
		});
	};

	// Skills and points are replaced even when the reply lacks them, by an empty list and 0, while
	// progression and allocation keep their old values. The catalog is set before the hotkeys are
	// checked, and they are checked before the state is stored and drawn.
	game.applySkillData = ({ skills, skillPoints, progression, skillAllocation }) => {
		game.skillCatalog = Array.isArray(skills) ? skills : [];
		game.charSkillPoints = Number(skillPoints) || 0;
		if (progression) game.charProgression = progression;
		if (skillAllocation) game.skillAllocation = skillAllocation;
		game.hotkeySlots = game.validHotkeys(game.hotkeySlots ?? game.defaultHotkeys());
		game.persistLocalState();
		game.updateHotkeysUI();
		game.renderSkillList();
		if (game.statusWindow?.isVisible) game.updateStatusWindowUI();
	};

	game.showSkillLearnProblem = (id, reason) => {
		// The notice is a child of the skill window and couldn't be seen without it, so the reason
		// is told elsewhere.
		if (!game.skillWindow?.isVisible) return game.tell(reason);
		if (!game.skillLearnNotice) {
			const notice = panel("skillNotice", {}, { fill: "#130e1ff5", border: ASH, line: 2, round: 12 });
			const size = { width: 780, height: 180 };
			// Just above what turns the pages, which is higher for a thumb.
			standByShape(game.hudAdt!, [[notice, { ...size, bottom: 66 }, { ...size, bottom: 108 }]]);
			notice.zIndex = 500;
			// One line for the title and three for the reason, matching the limit given to
			// clampLines below.
			lines = [8, 48, 86, 124].map((top, index) =>
				line(`skillNotice${index}`, "", { top, width: 740, height: 36 }, 27, "#ffffff"),
			);
			for (const text of lines) notice.addControl(text);
			game.bindTouchButton(notice, hideNotice);
			game.skillWindow.addControl(notice);
			game.skillLearnNotice = notice;
		}
		const title = `${game.skillInfo(id)?.name ?? "Skill"} — Belum boleh tambah`;
		const texts = [fitText(title, 740, 27), ...clampLines(reason, 740, 27, 3)];
		// A short reason leaves lines over; they are emptied so that words of the previous notice
		// don't remain.
		lines.forEach((text, index) => {
			text.text = texts[index] ?? "";
		});
		game.skillLearnNotice.isVisible = true;
		// Without this, a notice shown 5 seconds after another would be hidden by the older timer
		// after 1 second instead of 6.
		clearTimeout(hiding);
		hiding = game.scheduleGameplayTask(hideNotice, NOTICE_MS, true);
	};
}
