// The window of merchants and of the storage: the choice between buying and selling, one list of goods or, for the storage,
// two. It is laid out for the screen, and drawn from what the session knows.

import type { Rectangle, TextBlock } from "../../engine/gui";
import type { Gameplay } from "../../game/gameplay";
import { button, type TextButton } from "../../kit/buttons";
import { shapedWindow, standOnMenu } from "../../kit/frames";
import { COUNTER, LAMP } from "../../kit/hud-style";
import { pageOf } from "../../kit/pager";
import { box, centre, centredLine } from "../../kit/window-kit";
import type { Furniture } from "../../panels/furniture";
import { listsOf, TITLES } from "./lists";
import { ROWS, shelf, shelvesIn, UPRIGHT, WIDE } from "./shelf";

declare module "../../game/gameplay" {
	interface Gameplay {
		serverCommerce: Rectangle | null;
		serverCommerceTitle: TextBlock | null;
		serverCommerceBody: Rectangle | null;
		/** The pages shown: of the bag or the shop, and of the storage. They are kept when another shop opens. */
		serverCommercePages: [number, number];
		renderServerCommerce(): void;
	}
}

/** Below the windows about other players: whoever is invited goes on dealing afterwards. */
const LAYER = 420;
const SHELVES = ["commerceLeft", "commerceRight"];

interface Visit {
	/** To buy or to sell, as the map server counts them. */
	choose(deal: number): void;
	leave(): void;
}

/** Gives the way to show it. */
export function installShopWindow(game: Gameplay, visit: Visit): () => void {
	let shape = WIDE;
	let shelves: Furniture;
	let choices: TextButton[];
	Object.assign(game, { serverCommerce: null, serverCommerceTitle: null, serverCommerceBody: null });
	game.serverCommercePages = [0, 0];

	/** Everything that it can show, for the shape that it has now. */
	function furnish(window: Rectangle): void {
		const { bindTouchButton: bind } = game;
		window.clearControls();
		game.serverCommerceTitle = centredLine("serverCommerceTitle", "", 640, 30, LAMP, { top: 16, width: 640 });
		game.serverCommerceBody = box("serverCommerceBody", {});
		shelves = shelvesIn(game.serverCommerceBody, game);
		const close = button(bind, "serverCommerceClose", "TUTUP", shape.close, visit.leave, COUNTER);
		choices = ["BELI", "JUAL"].map((text, deal) =>
			button(bind, `shopChoice${deal}`, text, shape.choices[deal]!, () => visit.choose(deal), COUNTER),
		);
		for (const choice of choices) game.serverCommerceBody.addControl(choice);
		for (const part of [game.serverCommerceTitle, game.serverCommerceBody, close]) window.addControl(part);
		game.renderServerCommerce();
	}

	game.renderServerCommerce = () => {
		if (!game.serverCommerce?.isVisible) return;
		const mode = game.serverCommerceMode;
		const { count = 0, maximum = 0 } = game.serverStorage ?? {};
		const heading = mode === "storage" ? `KAFRA STORAGE  ${count}/${maximum}` : `KEDAI NPC  —  ${TITLES[mode]}`;
		centre(game.serverCommerceTitle!, heading, 640, 30);
		const lists = listsOf(game);
		const height = lists.length > 1 ? shape.height : (shape.short ?? shape.height);
		standOnMenu(game.hudAdt!, game.serverCommerce, height);
		for (const choice of choices) choice.isVisible = mode === "choice";
		const items = lists.flatMap((list, side) => {
			const { page } = pageOf(list.rows, game.serverCommercePages[side]!, ROWS);
			game.serverCommercePages[side] = page;
			return shelf(SHELVES[side]!, list, shape, lists.length > 1 ? shape.sides[side]! : shape.alone, {
				page,
				turned(to) {
					game.serverCommercePages[side] = to;
					game.renderServerCommerce();
				},
				take: (item) => game.requestCommerceAmount(list.deal, item),
			});
		});
		shelves.become(items);
	};

	return () =>
		game.openAtOnce("serverCommerce", () => {
			game.serverCommerce ??= shapedWindow(game.hudAdt!, "serverCommerce", LAYER, [WIDE, UPRIGHT], (taken, window) => {
				shape = taken;
				furnish(window);
			});
			game.serverCommerce.isVisible = true;
		});
}
