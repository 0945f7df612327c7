// The one way out to the host: a text through its sound player, which also carries messages.

/** Sends a message where there is a host to take it. An error of the host reaches the caller. */
export function tellHost(message: string): void {
	globalThis.NativeAudio?.speak?.(message, -1, -1);
}
