// What a smith may add to a weapon: up to three star crumbs and stones, chosen from the bag before the work begins. The
// map server decides what becomes of it.

import { itemName } from "../data/item-words";
import { itemDatabase } from "../data/items";
import type { Rectangle } from "../engine/gui";
import type { Gameplay } from "../game/gameplay";
import { OneCommand, type PendingCommand } from "../game/pending";
import { forgeMaterials } from "../net/features/skill-menus";
import { send } from "../net/network";
import { beside, button, type Parts, words } from "../panels/parts";
import { socialWindow } from "../panels/window";
import { messageOf } from "../shell/error-text";

type Menu = NonNullable<Gameplay["serverSkillMenu"]>;

interface Work {
	menu: Menu;
	/** Which of the menu's weapons. */
	choice: number;
}

interface Flow extends Work {
	/** Three materials; 0 for none. */
	slots: readonly number[];
	/** The one that is being chosen. */
	pick: number | null;
}

declare module "../game/gameplay" {
	interface Gameplay {
		serverForgeFlow: Flow | null;
		serverForgeWindow: Rectangle | null;
		serverForgePending: (PendingCommand & Work & { materials: readonly number[] }) | null;
	}
}

const MATERIALS: readonly (readonly [id: number, name: string])[] = [
	[0, "Tiada"],
	[1000, "Star Crumb"],
	[994, "Flame Heart (Fire)"],
	[995, "Mystic Frozen (Water)"],
	[996, "Rough Wind (Wind)"],
	[997, "Great Nature (Earth)"],
];
const NONE = [0, 0, 0];

const nameOf = (material: number): string => MATERIALS.find(([id]) => id === material)![1];

const inBag = ({ serverInventoryItems }: Gameplay, material: number): number =>
	serverInventoryItems.reduce((sum, { itemId, amount }) => sum + (itemId === material ? amount : 0), 0);

function whyNot({ serverInventoryItems }: Gameplay, slots: readonly number[]): string {
	try {
		forgeMaterials(serverInventoryItems, slots);
		return "";
	} catch (error) {
		return messageOf(error);
	}
}

/** What the views do with a press; the installer below carries it out. */
interface Desk {
	readonly game: Gameplay;
	/** The server hasn't answered the last attempt. */
	readonly busy: boolean;
	submitServerForge(flow: Flow): void;
	backToRecipes(): void;
}

const slotParts = ({ game, busy, submitServerForge, backToRecipes }: Desk, flow: Flow): Parts => [
	...flow.slots.map((id, at) =>
		button(`forgeSlot${at}`, `Bahan ${at + 1}: ${nameOf(id)}`, () => void Object.assign(flow, { pick: at }), true, {
			wide: true,
		}),
	),
	words("forgeNote", "Bahan digunakan walaupun forging gagal. Hasil ditentukan server."),
	beside(
		button("forgeTry", "Cuba forging", () => submitServerForge(flow), !busy && !whyNot(game, flow.slots)),
		button("forgeBack", "Kembali ke resipi", backToRecipes),
	),
];

function materialParts({ game }: Desk, flow: Flow, pick: number): Parts {
	const offered = MATERIALS.map(([id, name]) => {
		const slots = flow.slots.map((old, at) => (at === pick ? id : old));
		const choose = (): void => void Object.assign(flow, { slots, pick: null });
		const text = id ? `${name} · Beg ${inBag(game, id)}` : name;
		return button(`forgeMaterial${id}`, text, choose, !whyNot(game, slots), { wide: true });
	});
	return [words("forgeSlot", `Bahan pilihan ${pick + 1}`), ...offered];
}

export function installForging(game: Gameplay): void {
	game.serverForgeFlow = null;

	const currentServerForge = (flow: Flow): boolean =>
		game.serverForgeFlow === flow &&
		game.serverSkillMenu === flow.menu &&
		game.isCurrent(flow.menu) &&
		game.socialReady();

	const choice = new OneCommand<Work & { materials: readonly number[] }>(game, {
		shown: "serverForgePending",
		stamp: "forgeToken",
		/** The smith finds the work as it was, to choose something else. */
		over({ menu, choice: weapon, materials }, refused) {
			if (!refused || game.serverSkillMenu || !game.socialReady()) return;
			game.showServerSkillMenu(menu);
			begin(game.serverSkillMenu!, weapon, materials);
		},
	});

	function begin(menu: Menu, weapon: number, slots: readonly number[] = NONE): void {
		game.serverForgeFlow = { menu, choice: weapon, slots, pick: null };
		// Both are about the same question: one of them is seen, also where something open keeps the other away.
		const recipes = game.serverSkillMenuPanel!;
		recipes.isVisible = false;
		window.open();
		recipes.isVisible = !window.isOpen;
	}

	function end(): void {
		game.serverForgeFlow = null;
		window.close();
	}

	function backToRecipes(): void {
		end();
		if (game.serverSkillMenuPanel) game.serverSkillMenuPanel.isVisible = true;
	}

	function closeBoth(): void {
		game.closeServerSkillMenu();
		end();
	}

	function cancel({ menu }: Flow): void {
		if (menu.menuId !== undefined && send({ type: "skillMenuCancel", menuId: menu.menuId })) closeBoth();
	}

	function submitServerForge(flow: Flow): void {
		const { menu, choice: weapon, slots } = flow;
		if (!currentServerForge(flow) || choice.current || menu.menuId === undefined) return;
		const why = whyNot(game, slots);
		if (why) {
			game.warn(why);
			return;
		}
		const materials = [...slots];
		const about = { menu, choice: weapon, materials };
		const sent = choice.send({ type: "skillMenuChoice", menuId: menu.menuId, choice: weapon, materials }, about);
		if (sent && game.serverSkillMenu === menu) closeBoth();
	}

	const desk: Desk = {
		game,
		get busy() {
			return choice.current !== null;
		},
		submitServerForge,
		backToRecipes,
	};
	const window = socialWindow(
		game,
		"serverForgeWindow",
		() => {
			const flow = game.serverForgeFlow!;
			const { itemId = 0 } = flow.menu.options[flow.choice] ?? {};
			const head = [
				words("forgeItem", itemName({ itemId }), { most: 1 }),
				words("forgeHint", "Sehingga tiga bahan pilihan; maksimum satu batu elemen."),
			];
			const out = { text: "Batal", act: () => cancel(flow) };
			if (flow.pick === null) return { title: "FORGING", parts: [...head, ...slotParts(desk, flow)], out };
			const back = { text: "Kembali", act: () => void (flow.pick = null) };
			return { title: "FORGING", parts: [...head, ...materialParts(desk, flow, flow.pick)], out, back };
		},
		{
			place: "stays",
			// A talk may have begun above the recipes.
			beside: ["serverDialog"],
			// Put away by something else: the question is answered with a no, or nothing would ask it again.
			closed() {
				const flow = game.serverForgeFlow;
				game.serverForgeFlow = null;
				if (flow && game.serverSkillMenu === flow.menu) cancel(flow);
			},
		},
	);

	game.openServerForgeOptions = (menu, weapon) => {
		const { itemId } = menu.options[weapon] ?? {};
		if (menu.menuKind !== "produce" || itemDatabase.get(itemId)?.type !== "weapon") return false;
		if (game.socialReady()) begin(menu, weapon);
		return true;
	};

	game.addFeature({
		hears: {
			produceResult({ itemId, success }) {
				const { current } = choice;
				if (current?.menu.options[current.choice]?.itemId === itemId) choice.answered();
				const item = itemName({ itemId }, `Item ${itemId}`);
				if (success) game.tell(`Pembuatan berjaya: ${item}`);
				else game.warn(`Pembuatan gagal: ${item}`);
				window.redraw();
			},
			inventory: () => window.redraw(),
			skillMenu: end,
			skillMenuClosed({ menuId }) {
				// Nobody can choose from it any more, so there is nothing to come back to.
				if (choice.current?.menu.menuId === menuId) choice.answered();
				if (game.serverForgeFlow?.menu.menuId === menuId) end();
			},
		},
	});
}
