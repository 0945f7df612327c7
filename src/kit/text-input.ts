// Text typed by the player, through the host's own dialog. It masks what it is asked for when the prompt names a
// password.

/** `answer` hears the text, or nothing at all when the player gives up. The platform's prompt begins with `given`. */
export function askText(prompt: string, given: string, answer: (text: string) => void): void {
	const heard = (text?: string | null): void => {
		if (text !== null && text !== undefined) answer(String(text));
	};
	if (globalThis._nativeKeyboard?.requestTextInput) globalThis._nativeKeyboard.requestTextInput(prompt, heard);
	else if (typeof globalThis.prompt === "function") heard(globalThis.prompt(prompt, given));
}
