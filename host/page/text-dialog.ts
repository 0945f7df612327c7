// The host's text input: one question, one field. Passwords stay hidden until the player asks to see them.

type Answered = (text?: string | null) => void;

const SECRET = /password|kata laluan/i;
const ADDRESS = /e-?mail|emel/i;
const NUMBER = /nombor|peratus|level skill|jumlah|zeny|harga|bajet/i;

const element = <K extends keyof HTMLElementTagNameMap>(
	tag: K,
	fields: Partial<HTMLElementTagNameMap[K]>,
	...inside: HTMLElement[]
): HTMLElementTagNameMap[K] => {
	const made = Object.assign(document.createElement(tag), fields);
	made.append(...inside);
	return made;
};

/** A dialog over the game. Its keys and touches never reach the game beneath. */
export function openDialog(title: string, form: HTMLFormElement, closed: (button: string) => void): HTMLDialogElement {
	const dialog = element("dialog", {}, element("h2", { textContent: title }), form);
	for (const kind of ["keydown", "keyup", "pointerdown", "pointerup", "wheel"])
		dialog.addEventListener(kind, (event) => event.stopPropagation());
	// The tap that opens a dialog ends in a click, and that must not press what has come to lie under the finger.
	let touched = false;
	dialog.addEventListener("pointerdown", () => {
		touched = true;
	});
	dialog.addEventListener(
		"click",
		(event) => {
			if (touched || !event.detail) return;
			event.preventDefault();
			event.stopPropagation();
		},
		true,
	);
	dialog.addEventListener("close", () => {
		dialog.remove();
		document.getElementById("game")?.focus();
		closed(dialog.returnValue);
	});
	document.body.append(dialog);
	dialog.showModal();
	return dialog;
}

export function buttons(...labels: [value: string, label: string][]): HTMLElement {
	const made = labels.map(([value, textContent], index) =>
		element("button", { value, textContent, className: index === labels.length - 1 ? "chosen" : "" }),
	);
	// Enter in the field presses the first submit button of the form, and that must be the last one in the row.
	for (const button of made.slice(0, -1)) {
		button.type = "button";
		button.onclick = () => button.closest("dialog")!.close(button.value);
	}
	return element("div", { className: "buttons" }, ...made);
}

let asked: HTMLDialogElement | undefined;

/** Whoever asked hears the same as when the player gives up. */
export const cancelTextInput = (): void => asked?.close("");

/** One question stands at a time: a new one takes the place of the last. */
export function requestTextInput(prompt: string, callback: Answered): void {
	cancelTextInput();
	const secret = SECRET.test(prompt);
	const input = element("input", {
		type: secret ? "password" : "text",
		inputMode: ADDRESS.test(prompt) ? "email" : NUMBER.test(prompt) ? "numeric" : "text",
		autocapitalize: "off",
		autocomplete: "off",
		spellcheck: false,
		enterKeyHint: "done",
		ariaLabel: prompt,
	});
	const field = element("div", { className: "field" }, input);
	if (secret) {
		const reveal = element("button", { type: "button", textContent: "Tunjuk" });
		reveal.onclick = () => {
			const hidden = input.type === "text";
			input.type = hidden ? "password" : "text";
			reveal.textContent = hidden ? "Tunjuk" : "Sorok";
			input.focus();
		};
		field.append(reveal);
	}
	const form = element("form", { method: "dialog" }, field, buttons(["", "Batal"], ["ok", "OK"]));
	asked = openDialog(prompt, form, (button) => callback(button === "ok" ? input.value : null));
	input.focus();
}
