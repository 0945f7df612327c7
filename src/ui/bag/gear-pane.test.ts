/*
 * Checks that redrawing the worn things leaves the told slot alone: the sword is taken off, yet
 * its name and button stay until the slot is tapped again.
 */
import { expect, it, vi } from "vitest";
import { fontAdvances } from "../../data/font-advances";
import { quietWorld } from "../../game/quiet-world.fixture";
import { installGearPane } from "./gear-pane";

it("tells of a slot as it was when it was tapped, until one is tapped again", () => {
	vi.stubGlobal("HV_FONT_ADVANCES", fontAdvances);
	const game = quietWorld(installGearPane);
	const [eqUnequipBtn, eqCardsBtn] = [{ isVisible: false }, { isVisible: false }];
	const [eqDetTitle, eqDetDesc] = [{ text: "" }, { tell: vi.fn() }];
	// The pane is never built; these few objects are all that selecting a slot writes to.
	Object.assign(game, { eqDetTitle, eqDetDesc, eqUnequipBtn, eqCardsBtn, unifiedBagModal: { isVisible: true } });
	const told = (): unknown[] => [eqDetTitle.text, eqUnequipBtn.isVisible];
	game.equippedItems = { weapon: { name: "Sword" } } as never;
	game.selectEquippedSlot("weapon");
	game.equippedItems = {};
	game.renderEquipmentSlots();
	expect(told()).toEqual(["Sword", true]);
	game.selectEquippedSlot("weapon");
	expect(told()).toEqual(["- WEAPON SLOT -", false]);
});
