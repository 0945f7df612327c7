// The host's report screen: what led up to a problem, to read and to copy.

import { buttons, openDialog } from "./text-dialog";

export function showReport(text: string): void {
	const form = document.createElement("form");
	form.method = "dialog";
	const page = document.createElement("pre");
	page.textContent = text;
	form.append(page, buttons(["copy", "Salin"], ["", "Tutup"]));
	openDialog("Laporan / Diagnostik", form, (button) => {
		if (button === "copy") void navigator.clipboard?.writeText(text);
	});
}
