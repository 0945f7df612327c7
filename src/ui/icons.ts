// Where the picture of a thing, a skill or an action lies.

import { itemIcons } from "../data/items";
import { skillIcons } from "../data/skill-icons";
import type { Gameplay } from "../game/gameplay";
import { entryOf } from "../shell/entry-of";

/** Whatever has a picture: a fast slot, or what could lie in one. */
interface Pictured {
	type?: string;
	icon?: string;
	item?: { icon?: string; itemId?: number | string; nameid?: number | string; id?: number | string };
	itemId?: number | string;
	skillId?: string;
	actionId?: string;
}

declare module "../game/gameplay" {
	interface Gameplay {
		/** An address, or the empty text when there is no picture. */
		getIconSource(data?: Pictured | null): string;
	}
}

const FOLDER = "app:///assets/hv/";
const ELSEWHERE = /^(app|https?):\/\//;
const SKILL = /^(nv|sm|al|mg|wz|ac|mc)_/;
const NO_PICTURE_YET = "nv_basic.png";

export function iconSource(data?: Pictured | null): string {
	if (!data) return "";
	const { type, item, skillId, actionId } = data;
	const itemId = Number(data.itemId ?? item?.itemId ?? item?.nameid ?? item?.id);
	const icon = (type === "item" && entryOf(itemIcons, String(itemId))) || data.icon || item?.icon;
	if (!icon || ELSEWHERE.test(icon)) return icon ?? "";
	if (type === "skill" || skillId || SKILL.test(icon)) {
		return `${FOLDER}skills/${skillIcons.has(icon) ? icon : NO_PICTURE_YET}`;
	}
	if (type === "action" || actionId || icon.startsWith("act_")) return `${FOLDER}actions/${icon}`;
	return `${FOLDER}items/${icon}`;
}

/** Feelings are drawn for paper, and some are as dark as what would lie behind them. */
export const needsPaper = (icon = ""): boolean => icon.startsWith(`${FOLDER}emotes/`);

export function installIcons(game: Gameplay): void {
	game.getIconSource = iconSource;
}
