// The window of merchants and of the storage: the choice between buying and selling, one list of goods or, for the storage,
// two. It is laid out for the screen, and drawn from what the session knows.

import type { Rectangle, TextBlock } from "../../engine/gui";
import type { Gameplay } from "../../game/gameplay";
import { button, type TextButton } from "../../kit/buttons";
import { ANSWER_LAYER, shapedWindow, standOnMenu } from "../../kit/frames";
import { COUNTER, GOLD, LAMP } from "../../kit/hud-style";
import { inThousands } from "../../kit/text-layout";
import { box, centre, centredLine, place } from "../../kit/window-kit";
import type { Furniture } from "../../panels/furniture";
import { listsOf, TITLES } from "./lists";
import { shelf, shelvesIn, UPRIGHT, WIDE } from "./shelf";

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

/** How large the buttons are written. */
const LETTERS = 34;
const SHELVES = ["commerceLeft", "commerceRight"];
/** As the map server counts them. */
const DEALS = ["buy", "sell"] as const;

interface Visit {
	/** Whether there is a merchant who can be asked for either list. */
	hasMerchant(): boolean;
	choose(deal: number): void;
	leave(): void;
}

/** Gives the way to show it. */
export function installShopWindow(game: Gameplay, visit: Visit): () => void {
	let shape = WIDE;
	let shelves: Furniture;
	let choices: TextButton[];
	let money: TextBlock;
	let close: TextButton;
	Object.assign(game, { serverCommerce: null, serverCommerceTitle: null, serverCommerceBody: null });
	game.serverCommercePages = [0, 0];

	/** Everything that it can show, for the shape that it has now. */
	function furnish(window: Rectangle): void {
		const { bindTouchButton: bind } = game;
		window.clearControls();
		game.serverCommerceTitle = centredLine("serverCommerceTitle", "", 640, 30, LAMP, { top: 16, width: 640 });
		game.serverCommerceBody = box("serverCommerceBody", {});
		shelves = shelvesIn(game.serverCommerceBody, game);
		money = centredLine("serverCommerceMoney", "", 600, 27, GOLD, shape.money);
		close = button(bind, "serverCommerceClose", "TUTUP", shape.close, visit.leave, COUNTER, LETTERS);
		choices = ["BELI", "JUAL"].map((text, deal) =>
			button(bind, `shopChoice${deal}`, text, shape.choices[deal]!, () => visit.choose(deal), COUNTER, LETTERS),
		);
		for (const choice of choices) game.serverCommerceBody.addControl(choice);
		for (const part of [game.serverCommerceTitle, game.serverCommerceBody, money, close]) window.addControl(part);
		game.renderServerCommerce();
	}

	/** Large while nothing else is shown. Beside one list stands the way to the other. */
	function offerChoices(): void {
		const mode = game.serverCommerceMode;
		const isShelf = mode === "buy" || mode === "sell";
		const isBeside = isShelf && visit.hasMerchant();
		for (const [deal, choice] of choices.entries()) {
			choice.isVisible = mode === "choice" || (isBeside && DEALS[deal] !== mode);
			place(choice, isBeside ? shape.other : shape.choices[deal]!);
		}
		place(close, isBeside ? shape.closeBeside : shape.close);
		centre(money, isShelf ? `Zeny: ${inThousands(game.charZeny || 0)} Z` : "", 600, 27);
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
		offerChoices();
		const items = lists.flatMap((list, side) =>
			shelf(SHELVES[side]!, list, shape, lists.length > 1 ? shape.sides[side]! : shape.alone, {
				page: game.serverCommercePages[side]!,
				turned(page) {
					game.serverCommercePages[side] = page;
					game.renderServerCommerce();
				},
				take: (item) => game.requestCommerceAmount(list.deal, item),
			}),
		);
		shelves.become(items);
	};

	return () =>
		game.openAtOnce("serverCommerce", () => {
			game.serverCommerce ??= shapedWindow(
				game.hudAdt!,
				"serverCommerce",
				ANSWER_LAYER,
				[WIDE, UPRIGHT],
				(taken, window) => {
					shape = taken;
					furnish(window);
				},
			);
			game.serverCommerce.isVisible = true;
		});
}
