// The character's sheet: who it is, its six stats and what raising them costs, and what they make of it in a fight.

import { STAT_NAMES, STATS, type Stat } from "../data/character-record";
import { Container, type Image, type Rectangle, type TextBlock } from "../engine/gui";
import type { Gameplay } from "../game/gameplay";
import { STAT_FIELDS } from "../game/progression";
import { button } from "../kit/buttons";
import { framed, GROWN, standBeside } from "../kit/frames";
import { FAINT, GOLD, LAMP, PAPER, REFUSED, WELL } from "../kit/hud-style";
import { inThousands, SMALLEST_TEXT } from "../kit/text-layout";
import { box, centredLine, line, picture, type Standing } from "../kit/window-kit";
import { GREY } from "../shell/colors";
import { writeNameAndJob } from "./hud";

/**
 * Each name serves three times: as the field on `Gameplay`, as the name of the control, and as the
 * key under which `combatValues` gives its text.
 */
type CombatLine =
	"stAtkTxt" | "stMatkTxt" | "stDefTxt" | "stMdefTxt" | "stHitTxt" | "stFleeTxt" | "stCritTxt" | "stAspdTxt";
type IdentityLine = "stLvTxt" | "stNameTxt" | "stJobTxt" | "stHpTxt" | "stSpTxt" | "stZenyTxt" | "stPtsTxt";

declare module "../game/gameplay" {
	// Partial, because the texts exist only once the window has been made. `updateStatusWindowUI`
	// checks `statusWindow` and then relies on all of them.
	interface Gameplay extends Partial<Record<CombatLine | IdentityLine, TextBlock>> {
		statusWindow: Rectangle | null;
		statusAvatarImg: Image | null;
		stValTxts: Partial<Record<Stat, TextBlock>>;
		stCostTxts: Partial<Record<Stat, TextBlock>>;
		stRaiseBtns: Partial<Record<Stat, Rectangle>>;
		toggleStatusWindow(): void;
		createStatusWindow(): void;
		updateStatusWindowUI(): void;
	}
}

/**
 * The order decides the place in the card: the first four go down the left column, the others down
 * the right.
 */
const COMBAT: readonly (readonly [CombatLine, string])[] = [
	["stAtkTxt", "ATK"],
	["stMatkTxt", "MATK"],
	["stDefTxt", "DEF"],
	["stMdefTxt", "MDEF"],
	["stHitTxt", "HIT"],
	["stFleeTxt", "FLEE"],
	["stCritTxt", "CRIT"],
	["stAspdTxt", "ASPD"],
];

const WIDTH = 808;

/** What the stats make of a character in a fight, as the window tells it. */
export function combatValues(game: Gameplay): Record<CombatLine, string> {
	const level = game.charLevel || 1;
	// A stat that is 0 or not yet known counts as 1. With 35 the magic attack reads 60 ~ 84: 35 +
	// 5 squared, and 35 + 7 squared.
	const int = game.charInt || 1;
	// With 25, luck adds 5 to FLEE, and CRIT is 7 + 1 = 8.
	const luk = game.charLuk || 1;
	const attack = game.getTotalAtk();
	const defence = game.getTotalDef();
	return {
		stAtkTxt: `${attack.base} + ${attack.weapon}`,
		stMatkTxt: `${int + Math.floor(int / 7) ** 2} ~ ${int + Math.floor(int / 5) ** 2}`,
		stDefTxt: `${defence.base} + ${defence.armor}`,
		stMdefTxt: `${Math.floor(int * 0.5)} + 0`,
		stHitTxt: `${level + (game.charDex || 1)}`,
		stFleeTxt: `${level + (game.charAgi || 1) + Math.floor(luk / 5)}`,
		stCritTxt: `${Math.floor(luk * 0.3) + 1}`,
		stAspdTxt: `${game.getASPD()}`,
	};
}

export function installStatusWindow(game: Gameplay): void {
	game.statusWindow = null;
	game.statusAvatarImg = null;
	game.stValTxts = {};
	game.stCostTxts = {};
	game.stRaiseBtns = {};
	game.addFeature({ windows: { statusWindow: {} } });

	game.toggleStatusWindow = () => {
		// The window is made at the first call. Without a HUD there is still none afterwards, and
		// the toggle ends there.
		game.createStatusWindow();
		const window = game.statusWindow;
		if (!window) return;
		if (window.isVisible) {
			window.isVisible = false;
			return;
		}
		game.openInPlace("statusWindow", () => {
			// Nothing is kept up to date here while the window is closed, so its figures are
			// written anew before it is shown.
			game.updateStatusWindowUI();
			game.updateAvatarImage();
			window.isVisible = true;
		});
	};

	game.createStatusWindow = () => {
		if (!game.hudAdt || game.statusWindow) return;
		const size = { width: 840, height: 960 };
		const title = "STATUS & ATTRIBUTES [Alt+A]";
		const { window, bar } = framed(game.bindTouchButton, "status", title, size, game.toggleStatusWindow, SMALLEST_TEXT);
		const content = new Container("statusContent");
		// Each entry holds a part, its usual place and its place when the window is grown.
		// `statRow` and `combatCard` add their own, so the list is complete only after both have
		// run, and `standBeside` must come after them.
		const inside: Standing[] = [
			...bar.parts(),
			[content, { top: 60, width: WIDTH, height: 890 }, { top: 60 + GROWN, width: WIDTH, height: 1102 }],
		];
		content.addControl(identity(game));
		content.addControl(line("statusCore", "CORE ATTRIBUTES", { left: 0, top: 188, width: 500, height: 34 }, 27, LAMP));
		for (const [index, stat] of STATS.entries()) content.addControl(statRow(game, stat, index, inside));
		content.addControl(combatCard(game, inside));
		window.addControl(content);
		standBeside(game.hudAdt, window, size, { height: 1172 + GROWN, parts: inside });
		// Set before the update below, which returns at once as long as there is no window.
		game.statusWindow = window;
		game.hudAdt.addControl(window);
		game.updateStatusWindowUI();
		game.updateAvatarImage();
	};

	game.updateStatusWindowUI = () => {
		if (!game.statusWindow) return;
		const points = game.charStatusPoints || 0;
		game.applyDIYCenter(game.stLvTxt!, `Lv.${game.charLevel}`, 27, 130);
		const job = `${game.charJob} (Job Lv.${game.charJobLevel || 1})`;
		// Name and job share one row. The job usually starts 278 after the name, at 446, where
		// `identity` puts it.
		const beside = { left: 168, room: 628, usual: 278, size: 30 };
		writeNameAndJob(game.stNameTxt!, game.stJobTxt!, [game.charName, job], beside);
		game.stHpTxt!.text = `HP ${game.charHp} / ${game.charMaxHp}`;
		game.stSpTxt!.text = `SP ${game.charSp} / ${game.charMaxSp}`;
		game.stZenyTxt!.text = `Zeny: ${inThousands(game.charZeny || 0)} Z`;
		game.applyDIYCenter(game.stPtsTxt!, `STATUS POINTS: ${points}`, 27, 430);
		for (const stat of STATS) {
			const value = game[STAT_FIELDS[stat]] || 1;
			const cost = game.getStatRaiseCost(value);
			// At 99 a stat can go no higher, however many points there are. Below that, 3 points
			// against a cost of 4 show the cost in the colour of refusal and a dimmed button.
			const affordable = value < 99 && points >= cost;
			game.stValTxts[stat]!.text = `${value} + 0`;
			game.stCostTxts[stat]!.text = value >= 99 ? "MAX" : `Cost: ${cost}`;
			game.stCostTxts[stat]!.color = value >= 99 ? GREY : affordable ? GOLD : REFUSED;
			// This only dims. A press still reaches `raiseStat`.
			game.stRaiseBtns[stat]!.alpha = affordable ? 1 : 0.45;
		}
		const values = combatValues(game);
		for (const [field, label] of COMBAT) game[field]!.text = `${label}:  ${values[field]}`;
	};
}

/**
 * Makes the upper card with empty texts and leaves them on `game`, where `updateStatusWindowUI`
 * fills them in.
 */
function identity(game: Gameplay): Rectangle {
	const made = box("statusIdentity", { top: 0, width: WIDTH, height: 180 }, WELL);
	const frame = box("statusAvatar", { left: 12, width: 136, height: 156 }, { ...WELL, fill: "#46345e" });
	game.statusAvatarImg = picture("statusAvatarImg", null, { top: 4, width: 110, height: 110 });
	const badge = box("statusLevel", { bottom: 2, width: 130, height: 36 }, { fill: "#231b33", round: 8 });
	game.stLvTxt = centredLine("stLvTxt", "", 130, 27, LAMP);
	badge.addControl(game.stLvTxt);
	frame.addControl(game.statusAvatarImg);
	frame.addControl(badge);
	made.addControl(frame);
	// Makes an empty line, adds it to the card and hands it back, so that the caller can keep it.
	const say = (name: string, left: number, top: number, width: number, size: number, color: string): TextBlock => {
		const text = line(name, "", { left, top, width, height: 40 }, size, color);
		made.addControl(text);
		return text;
	};
	game.stNameTxt = say("stNameTxt", 168, 8, 628, 30, PAPER);
	game.stJobTxt = say("stJobTxt", 446, 8, 350, 27, LAMP);
	game.stHpTxt = say("stHpTxt", 168, 48, 270, 27, "#86d383");
	game.stSpTxt = say("stSpTxt", 446, 48, 350, 27, "#8db8f5");
	game.stZenyTxt = say("stZenyTxt", 168, 88, 600, 27, FAINT);
	const points = box("statusPoints", { left: 168, top: 132, width: 430, height: 38 }, { fill: "#46345e", round: 8 });
	game.stPtsTxt = centredLine("stPtsTxt", "", 430, 27, GOLD);
	points.addControl(game.stPtsTxt);
	made.addControl(points);
	return made;
}

function statRow(game: Gameplay, stat: Stat, index: number, parts: Standing[]): Rectangle {
	// No place is given here, since `parts` holds both of them.
	const made = box(`statusRow${stat}`, {}, { fill: "#130e1f8c", round: 8 });
	made.addControl(line(`${stat}Label`, STAT_NAMES[stat], { left: 16, width: 290 }, 27, PAPER));
	const value = line(`${stat}Value`, "", { left: 320, width: 120 }, 27, "#ffffff");
	const cost = line(`${stat}Cost`, "", { left: 460, width: 150 }, 27, GOLD);
	const at = { right: 8, width: 180, height: 40 };
	// The price isn't checked here. The press only passes the stat on to `raiseStat`.
	const raise = button(game.bindTouchButton, `${stat}Raise`, "+ RAISE", at, () => game.raiseStat(stat));
	game.stValTxts[stat] = value;
	game.stCostTxts[stat] = cost;
	game.stRaiseBtns[stat] = raise;
	for (const part of [value, cost, raise]) made.addControl(part);
	// Rows are 54 apart, or 100 when grown. The sixth ends at 492 + 50 = 542, above the combat
	// card at 566; grown, it ends at 820, above 828. Whoever changes a step must move the card
	// too. The button has an entry of its own, as it grows from 40 high to 90 with its row.
	parts.push(
		[made, { top: 222 + index * 54, width: WIDTH, height: 50 }, { top: 224 + index * 100, width: WIDTH, height: 96 }],
		[raise, at, { right: 4, width: 190, height: 90 }],
	);
	return made;
}

function combatCard(game: Gameplay, parts: Standing[]): Rectangle {
	const made = box("statusCombat", {}, WELL);
	// The card ends at 876, or 1090 when grown, and so stays within the content's height of 890 or
	// 1102.
	parts.push([made, { top: 566, width: WIDTH, height: 310 }, { top: 828, width: WIDTH, height: 262 }]);
	made.addControl(
		line("statusDerived", "DERIVED COMBAT METRICS", { left: 16, top: 10, width: 600, height: 40 }, 27, LAMP),
	);
	COMBAT.forEach(([field], index) => {
		// FLEE, at index 5, stands in the right column on the second row: top 62 + 58 = 120, or
		// 102 when grown. The labels come later, with the values.
		const at = { left: index < 4 ? 24 : 420, width: 370, height: 42 };
		const text = line(field, "", {}, 27, PAPER);
		parts.push([text, { ...at, top: 62 + (index % 4) * 58 }, { ...at, top: 52 + (index % 4) * 50 }]);
		game[field] = text;
		made.addControl(text);
	});
	return made;
}
