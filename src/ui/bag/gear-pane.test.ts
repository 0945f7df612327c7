import { expect, it, vi } from "vitest";
import { fontAdvances } from "../../data/font-advances";
import { quietWorld } from "../../game/quiet-world.fixture";
import { installGearPane } from "./gear-pane";

it("tells of what is worn in the chosen slot now, which its button takes off", () => {
	vi.stubGlobal("HV_FONT_ADVANCES", fontAdvances);
	const game = quietWorld(installGearPane);
	const [eqUnequipBtn, eqCardsBtn] = [{ isVisible: false }, { isVisible: false }];
	const [eqDetTitle, eqDetDesc] = [{ text: "" }, { tell: vi.fn() }];
	Object.assign(game, { eqDetTitle, eqDetDesc, eqUnequipBtn, eqCardsBtn, unifiedBagModal: { isVisible: true } });
	const seen = (worn: object): unknown[] => {
		game.equippedItems = worn as never;
		game.renderEquipmentSlots();
		return [eqDetTitle.text, eqUnequipBtn.isVisible];
	};
	game.equippedItems = { weapon: { itemId: 1102 } } as never;
	game.selectEquippedSlot("weapon");
	expect([seen({ weapon: { itemId: 1201 } }), seen({})]).toEqual([
		["Knife [0/3]", true],
		["- WEAPON SLOT -", false],
	]);
});
