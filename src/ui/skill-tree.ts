// The window of skills: what the character can do, at what level and cost. A tap casts, a hold tells more or takes the
// skill to a fast slot, and "+" spends a point on it.

import type { CatalogSkill } from "../data/character-record";
import type { DemoSkill } from "../data/demo-catalogs";
import type { Container, Image, Rectangle, TextBlock } from "../engine/gui";
import { drawCrisp } from "../engine/gui-images";
import type { Gameplay } from "../game/gameplay";
import { type Dress, Tabs, TextButton } from "../kit/buttons";
import { framed, standBeside, type TitleBar } from "../kit/frames";
import { ASH, FAINT, LAMP, WELL } from "../kit/hud-style";
import { Pager, pageOf } from "../kit/pager";
import { type Slot, Slots, showPicture } from "../kit/rows";
import { fitText } from "../kit/text-layout";
import { box, dress, hintLine, line, panel, picture, standByShape } from "../kit/window-kit";
import type { HotkeySlot } from "./fast-slots";

/**
 * Tab keys rather than job names: skillsOf turns them into a filter, and "first" takes in whatever
 * job isn't "Novice", a skill without a job included.
 */
type SkillTab = "novice" | "first" | "all";
type Skill = CatalogSkill | DemoSkill;

declare module "../game/gameplay" {
	interface Gameplay {
		skillWindow: Rectangle | null;
		skillActiveTab: SkillTab;
		/**
		 * Counts from 0, so the pager's text adds 1. The renderer writes back the page it really
		 * showed.
		 */
		skillPage: number;
		toggleSkillWindow(): void;
		createSkillWindow(): void;
		renderSkillList(): void;
		updateSkillTabStyles(): void;
		changeSkillPage(page: number): void;
	}
}

const TABS = [
	["novice", "Novice"],
	["first", "1st Job"],
	["all", "All"],
] as const;
const TAB_LOOKS = {
	active: { fill: "#626262cc", border: "#c4c4c4", line: 2, round: 8, ink: "#ffffff" },
	idle: { fill: "#30303099", border: "#757575", line: 1, round: 8, ink: "#ffffff" },
};
const CAN_LEARN: Dress = { fill: "#626262cc", border: "#c4c4c4", ink: "#ffffff" };
const CANT_LEARN: Dress = { fill: "#34343499", border: "#666666", ink: "#888888" };
const SIZE = { width: 840, height: 960 };
/**
 * The upright layout is taller because tabs and footer grow to 92 high. The list ends at 246 + 720
 * = 966, and the footer starts at 1070 - 8 - 92 = 970, just clear of it.
 */
const ON_PHONE = 1070;
/**
 * Tied to ROW.step and the list's height: 6 rows of 120 fill its 720.
 */
const ON_A_PAGE = 6;
/** As near as the cost can stand to "Lv.10/10" and still be read. */
const COLUMNS = { level: 515, sp: 656 };
const HEADS = { name: 108, level: 540, sp: 690 };
const ROW = { width: 808, height: 104, step: 120 };

function skillsOf<T extends { job?: string }>(tab: SkillTab, all: readonly T[]): readonly T[] {
	// Both sides are booleans. On "novice" a skill passes if its job is "Novice"; on "first" the
	// right side is false, so the others pass.
	return tab === "all" ? all : all.filter(({ job }) => (job === "Novice") === (tab === "novice"));
}

export function installSkillTree(game: Gameplay): void {
	game.skillWindow = null;
	game.skillActiveTab = "novice";
	game.skillPage = 0;
	game.addFeature({ windows: { skillWindow: {} } });
	// Until the window is built these two do nothing, which lets other code call them at any time.
	// createSkillWindow puts the working versions in their place.
	game.renderSkillList = () => {};
	game.updateSkillTabStyles = () => {};
	let pageQueued = false;

	game.toggleSkillWindow = () => {
		// The window is built on first use. Later calls return at once, and without a HUD there is
		// still no window, hence the check below.
		game.createSkillWindow();
		const window = game.skillWindow;
		if (!window) return;
		if (window.isVisible) {
			window.isVisible = false;
			return;
		}
		game.openInPlace("skillWindow", () => {
			window.isVisible = true;
			// What is already known is drawn first, so the window isn't left waiting for the
			// server's answer to the request that follows.
			game.renderSkillList();
			if (game.serverCharacter) game.requestSkills();
		});
	};

	game.createSkillWindow = () => {
		// Building twice would add a second window to the HUD and leave the first without an
		// owner.
		if (!game.hudAdt || game.skillWindow) return;
		const { window, bar } = framed(game.bindTouchButton, "skill", "Skill Tree", SIZE, game.toggleSkillWindow);
		dress(window, { border: ASH, line: 2, round: 14 });
		bar.title.color = "#ffffff";
		const tabs = new Tabs<SkillTab>(
			game.bindTouchButton,
			"skillTab",
			{ top: 62, width: 808, height: 50 },
			{ width: 260, height: 48, step: 274 },
			TABS,
			(tab) => {
				game.skillActiveTab = tab;
				// A page number belongs to one tab's list, so another tab starts from its first
				// page. This has to come before the redraw, which reads it.
				game.skillPage = 0;
				game.updateSkillTabStyles();
				game.renderSkillList();
			},
			TAB_LOOKS,
		);
		game.updateSkillTabStyles = () => tabs.show(game.skillActiveTab);
		const heads = box("skillHeads", { top: 120, width: 808, height: 38 }, WELL);
		for (const [text, left] of [
			["Skill Name", HEADS.name],
			["Level", HEADS.level],
			["SP", HEADS.sp],
		] as const) {
			heads.addControl(line(`skillHead${text}`, text, { left, width: 200 }, 27, FAINT));
		}
		const list = box("skillRows", { top: 164, width: 808, height: 720 });
		list.clipChildren = false;
		const footer = skillFooter(game);
		for (const part of [tabs, heads, list, footer.pager, footer.hint]) window.addControl(part);
		const wide = { width: 808 };
		const foot = { bottom: 8, height: 92 };
		standBeside(game.hudAdt, window, SIZE, {
			height: ON_PHONE,
			parts: [
				...bar.parts(),
				...tabs.parts(),
				...footer.pager.parts(),
				[tabs, { ...wide, top: 62, height: 50 }, { ...wide, top: 102, height: 92 }],
				[heads, { ...wide, top: 120, height: 38 }, { ...wide, top: 202, height: 38 }],
				[list, { ...wide, top: 164, height: 720 }, { ...wide, top: 246, height: 720 }],
				[footer.pager, { width: 800, top: 894, height: 54 }, { width: 800, ...foot }],
				[footer.hint, { ...wide, top: 894, height: 54 }, { ...wide, ...foot }],
			],
		});
		game.skillWindow = window;
		game.hudAdt.addControl(window);
		// The real renderer needs the title bar, list and footer made above, so it can take over
		// from the empty one no sooner than here.
		game.renderSkillList = renderer(game, bar, list, footer);
		game.updateSkillTabStyles();
		game.renderSkillList();
	};

	game.changeSkillPage = (page) => {
		// The flag is set before the timer starts and cleared when it fires, so further calls in
		// between are dropped, not queued.
		if (pageQueued) return;
		pageQueued = true;
		const sameStay = game.stay.stamp();
		// Two taps of one finger on its way turn one page.
		setTimeout(() => {
			// Cleared before the checks and the drawing: an early return or a thrown error must
			// not block later page turns.
			pageQueued = false;
			// By the time the timer fires the stay may have changed or the window been closed, and
			// then the page stays as it was.
			if (!sameStay() || !game.skillWindow?.isVisible) return;
			game.skillPage = page;
			globalThis.HV_Diagnostics?.record({ event: "skill-page-start", skill: page });
			// A failure while drawing is recorded and told to the player here, since nothing else
			// would catch it inside a timer.
			try {
				game.renderSkillList();
				globalThis.HV_Diagnostics?.record({ event: "skill-page-done", skill: page });
			} catch (error) {
				globalThis.HV_Diagnostics?.error(error);
				game.warn("Skill list gagal dimuatkan. Buka semula tetingkap.");
			}
		}, 0);
	};
}

interface Footer {
	pager: Pager;
	/** Where there is nothing to turn. */
	hint: Container;
}

function skillFooter(game: Gameplay): Footer {
	const pager = new Pager(
		game.bindTouchButton,
		"skillPage",
		{ top: 894, width: 800, height: 54 },
		(by) => game.changeSkillPage(game.skillPage + by),
		{ back: "< PREV", next: "NEXT >", width: 140, height: 46 },
	);
	const hint = box("skillHint", { top: 894, width: 808, height: 54 });
	const words = "Tekan: Cast • Tahan 0.5s: Info • Tahan 2s: Fast Slot";
	hint.addControl(hintLine("skillHintText", words, 800, FAINT));
	return { pager, hint };
}

function renderer(game: Gameplay, bar: TitleBar, list: Container, { pager, hint }: Footer): () => void {
	// The row asks for its skill at the moment of the touch. Rows are used again for other pages
	// and tabs, so a skill remembered when the row was made would soon be the wrong one.
	const rows: Slots<Skill> = new Slots(list, ON_A_PAGE, (index) => skillRow(game, index, () => rows.things[index]));
	let shape = "";
	return () => {
		bar.say(`Skill Tree - Points: ${game.charSkillPoints}${game._skillRequestPending ? " (Saving...)" : ""}`);
		if (game.skillLearnNotice) game.skillLearnNotice.isVisible = false;
		// With a server character the list comes from its catalog; otherwise the demo skills stand
		// in.
		const all: readonly Skill[] = game.serverCharacter ? game.skillCatalog : game.HV_SKILLS_DATA;
		const { page, pages, things } = pageOf(skillsOf(game.skillActiveTab, all), game.skillPage, ON_A_PAGE);
		game.skillPage = page;
		const before = shape;
		// A fingerprint of what is listed. It decides just the "reuse" or "rebuild" word in the
		// diagnostics; the rows are shown either way, so levels and costs stay current.
		shape = JSON.stringify([
			game._characterSession,
			game.skillActiveTab,
			page,
			pages,
			things.map(({ id, icon }) => [id, icon]),
		]);
		rows.show(things);
		pager.show(page, pages, `Page ${page + 1} / ${pages}`);
		// Pager and hint share one strip at the window's foot, so their conditions must never both
		// hold.
		pager.isVisible = pages > 1;
		hint.isVisible = pages === 1;
		const type = shape === before ? "reuse" : "rebuild";
		globalThis.HV_Diagnostics?.record({ event: "skill-list-refresh", skill: page, type, status: things.length });
	};
}

/** What a skill's row offers to the finger that holds it. */
function held(game: Gameplay, skill: Skill): HotkeySlot {
	const { id, name, icon, job, sp, desc = "" } = skill;
	// Notes apply to a server character alone. Empty ones are dropped before joining: "Heals."
	// with no effect ready and no learning problem becomes "Heals." and one line below it.
	const notes = game.serverCharacter
		? [game.isSkillEffectReady(id) ? "" : "Skill effect is not implemented yet.", game.skillLearnProblem(skill)]
		: [];
	return { type: "skill", skillId: id, name, icon, job, sp, desc: [desc, ...notes.filter(Boolean)].join("\n") };
}

/**
 * Builds one row's controls once; show then refills them for whichever skill falls on that row.
 */
function skillRow(game: Gameplay, index: number, skillHere: () => Skill | undefined): Slot<Skill> {
	// Rows are placed by index: row 2 starts at 240 and ends at 344, leaving 16 before row 3.
	const at = { top: index * ROW.step, width: ROW.width, height: ROW.height };
	const fill = index % 2 ? "#2a2140b3" : "#46345e8c";
	const control = panel(`skillRow${index}`, at, { fill, border: ASH, line: 1, round: 8 });
	const frame = box(`skillRow${index}Frame`, { left: 14, width: 80, height: 80 }, WELL);
	const icon: Image = drawCrisp(picture(`skillRow${index}Icon`, null, { width: 72, height: 72 }));
	frame.addControl(icon);
	const say = (part: string, where: object, size: number, ink: string): TextBlock => {
		const made = line(`skillRow${index}${part}`, "", where, size, ink);
		control.addControl(made);
		return made;
	};
	const name = say("Name", { left: 108, top: 16, width: 400, height: 36 }, 28, "#ffffff");
	const note = say("Note", { left: 108, top: 56, width: 400, height: 36 }, 27, FAINT);
	const level = say("Level", { left: COLUMNS.level, width: 140, height: 40 }, 27, LAMP);
	const cost = say("Sp", { left: COLUMNS.sp, width: 70, height: 40 }, 27, "#8db8f5");
	const small = { right: 12, width: 60, height: 60 };
	const learn = new TextButton(`skillRow${index}Learn`, "+", small, { round: 6 }, 32);
	learn.label.fontFamily = "Tahoma";
	// The renderer is made only after createSkillWindow has found a HUD, which is what the "!"
	// relies on. Upright, the button grows from 60 to 96 for the finger.
	standByShape(game.hudAdt!, [[learn, small, { right: 3, width: 96, height: 96 }]]);
	const raise = (): void => {
		// The row may have been emptied since it was drawn, and then there is nothing to learn.
		const skill = skillHere();
		if (skill) game.learnSkill(skill.id);
	};
	game.bindTouchButton(learn, raise, () => skillHere()?.id);
	control.addControl(frame);
	control.addControl(learn);
	game.bindTouchHoldable(
		control,
		() => {
			const skill = skillHere();
			return skill && held(game, skill);
		},
		(pressed) => {
			// held fills in skillId for each skill, so it is present whenever something was
			// pressed.
			if (pressed) game.castSkill(pressed.skillId!);
		},
	);
	return {
		control,
		show(skill) {
			control.isVisible = Boolean(skill);
			// Rows past the end of a short page are hidden and keep their old contents, which the
			// next skill overwrites.
			if (!skill) return;
			const own = game.serverCharacter;
			const { id, job = "", type = "Active", sp = 0 } = skill;
			showPicture(icon, game.getIconSource({ type: "skill", icon: skill.icon }));
			name.text = fitText(skill.name, 400, 28);
			const kind = own && !game.isSkillEffectReady(id) ? "Effect pending" : job;
			note.text = fitText(`${type} • ${kind}`, 400, 27);
			// Demo skills may lack these fields despite the cast, hence the zeros. They are
			// printed for a server character; a demo skill reads "Lv.10".
			const { level: learned = 0, maxLevel = 0 } = skill as CatalogSkill;
			level.text = own ? `Lv.${learned}/${maxLevel}` : "Lv.10";
			cost.text = String(sp);
			learn.isVisible = own;
			// A learning problem greys the button but leaves it bound, so a tap still reaches
			// learnSkill.
			if (own) learn.wear(game.skillLearnProblem(skill) ? CANT_LEARN : CAN_LEARN);
		},
	};
}
