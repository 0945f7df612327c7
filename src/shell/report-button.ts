// The button on the log-in screen that opens the host's report screen.

import { type AdvancedDynamicTexture, Control, Rectangle, type TextBlock } from "../engine/gui";

/** What the button needs of the log-in screen. */
export interface ReportButtonPlace {
	adt: AdvancedDynamicTexture;
	/**
	 * Unset until addReportButton has run.
	 */
	diagnosticsButton?: Control;
	createCenteredText(name: string, text: string, width: number, size: number, color?: string): TextBlock;
	bindResponsiveButton(control: Control, action: () => void): void;
}

/**
 * The caller decides what opening means; this builds the button, hangs it on the screen and leaves
 * it in ui.diagnosticsButton for the screen to find.
 */
export function addReportButton(ui: ReportButtonPlace, open: () => void): void {
	const button = new Rectangle("diagnosticsButton");
	button.width = "350px";
	button.height = "54px";
	button.horizontalAlignment = Control.HORIZONTAL_ALIGNMENT_LEFT;
	button.verticalAlignment = Control.VERTICAL_ALIGNMENT_BOTTOM;
	button.left = "20px";
	// Offsets count from the aligned edge and grow downwards, so it takes a negative value to lift
	// the button off the bottom.
	button.top = "-20px";
	button.background = "#dce7ef";
	button.color = "#8da6bb";
	button.thickness = 1;
	button.cornerRadius = 8;
	button.addControl(ui.createCenteredText("diagnosticsLabel", "Laporan / Diagnostik", 350, 27, "#252c34"));
	ui.bindResponsiveButton(button, open);
	ui.adt.addControl(button);
	ui.diagnosticsButton = button;
}
