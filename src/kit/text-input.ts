// Text typed by the player, through the host's own dialog. It masks what it is asked for when the prompt names a
// password.

/**
 * `answer` hears the text, or nothing at all when the player gives up. The host's dialog begins empty, the platform's own
 * prompt with what is `given`. False when nobody can be asked here.
 */
export function askText(prompt: string, given: string, answer: (text: string) => void, gaveUp?: () => void): boolean {
	const heard = (text?: string | null): void => {
		if (text !== null && text !== undefined) answer(String(text));
		else gaveUp?.();
	};
	if (globalThis._nativeKeyboard?.requestTextInput) globalThis._nativeKeyboard.requestTextInput(prompt, heard);
	else if (typeof globalThis.prompt === "function") heard(globalThis.prompt(prompt, given));
	else return false;
	return true;
}

/** Takes back what is being asked: whom it was meant for has gone. */
export const stopAsking = (): void => globalThis._nativeKeyboard?.cancelTextInput?.();

/**
 * The same for a question that waits for an answer: a player who gives up answers with an empty text. False where the host
 * can't ask.
 */
export function askHost(prompt: string, answer: (text: string) => void): boolean {
	const keyboard = globalThis._nativeKeyboard;
	if (!keyboard?.requestTextInput) return false;
	keyboard.requestTextInput(prompt, (text) => answer(String(text ?? "").trim()));
	return true;
}
