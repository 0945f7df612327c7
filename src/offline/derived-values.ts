// What a character's stats and gear make of it where no server reckons: attack, defence and speed.

import type { InventoryItem } from "../data/belongings";
import type { Gameplay } from "../game/gameplay";

declare module "../game/gameplay" {
	interface Gameplay {
		getTotalAtk(): { base: number; weapon: number; total: number };
		getTotalDef(): { base: number; armor: number; total: number };
		getASPD(): number;
		/** How far the weapon in hand reaches, in cells. */
		getWeaponReach(): number;
	}
}

const FASTEST = 193;
const SLOWEST = 120;
const BARE_HANDED = 160;
/** An arm's length counts as it does for plain blows, which land from up to 2.5 cells away. */
const ARM = 3;
const BOW = 9;

/** How much a weapon slows its wearer, and the agility it lends. */
function handling(weapon: InventoryItem): { base: number; agi: number } {
	const name = (weapon.name ?? "").toLowerCase();
	const kind = String(weapon.weaponType || weapon.type || "").toLowerCase();
	if (name.includes("katar") || kind.includes("katar") || name.includes("jur")) {
		return { base: 160, agi: weapon.agiBonus || (/swiftness|jur/.test(name) ? 90 : 0) };
	}
	if (/knife|cutter|dagger/.test(name) || kind.includes("dagger")) return { base: 150, agi: 0 };
	if (name.includes("sword")) return { base: 145, agi: 0 };
	return { base: name.includes("bow") ? 140 : 150, agi: 0 };
}

function attackSpeed(weapon: InventoryItem | null | undefined, agi: number, dex: number): number {
	if (weapon?.aspd) return Math.min(FASTEST, weapon.aspd);
	const { base, agi: lent } = weapon ? handling(weapon) : { base: BARE_HANDED, agi: 0 };
	const delay = 200 - base;
	const speed = 200 - (delay - ((delay * (agi + lent)) / 25 + (delay * dex) / 100));
	return Math.min(FASTEST, Math.max(SLOWEST, Math.round(speed)));
}

export function installDerivedValues(game: Gameplay): void {
	game.getTotalAtk = () => {
		const str = game.charStr || 1;
		const base =
			str + Math.floor(str / 10) ** 2 + Math.floor((game.charDex || 1) / 5) + Math.floor((game.charLuk || 1) / 5);
		const weapon = Number(game.equippedItems?.weapon?.atk) || 0;
		return { base, weapon, total: base + weapon };
	};

	game.getTotalDef = () => {
		const base = Math.floor((4 * (game.charVit || 1)) / 5);
		const armor = game.equippedInventoryItems().reduce((sum, item) => sum + (Number(item.def) || 0), 0);
		return { base, armor, total: base + armor };
	};

	game.getWeaponReach = () => (/bow/i.test(game.equippedItems?.weapon?.weaponType ?? "") ? BOW : ARM);

	game.getASPD = () =>
		attackSpeed(game.equippedItems?.weapon, (game.charAgi || 9) + (game.agiBuffActive ? 12 : 0), game.charDex || 9);
}
