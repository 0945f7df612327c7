// Runs before the client's bundle and puts in place what the phone app gives it: the message channel and the sound
// player, stored preferences, fonts for the canvas, text input and packaged files. The native renderer is not among
// them, so the client draws with WebGL.

import { askOnlyForWhatIsMade } from "./app-files";
import { filesBeingMade } from "./being-made";
import { openChannel } from "./channel";
import { enterAsDemo } from "./demo";
import { showReport } from "./report-dialog";
import { soundPlayer } from "./sounds";
import { cancelTextInput, requestTextInput } from "./text-dialog";

const state = JSON.parse(document.getElementById("host-state")!.textContent!) as Record<string, unknown>;
Object.assign(globalThis, state);

const files = filesBeingMade((path) => send(`__FILE__:${path}`));
const send = openChannel({ report: ({ text }) => showReport(String(text)), files: files.hear });
if (state._hvBeingMade) askOnlyForWhatIsMade(files.until);

globalThis.NativeAudio = {
	...soundPlayer(),
	speak(message) {
		if (message === "__JS_PATCH_READY__" && state._hvDemo) enterAsDemo();
		send(message);
	},
};
globalThis._native = {
	Canvas: {
		async loadTTFAsync(name, bytes) {
			document.fonts.add(await new FontFace(name, bytes).load());
		},
	},
};
globalThis._nativeKeyboard = { requestTextInput, cancelTextInput };

// A long press or a right click belongs to the game.
addEventListener("contextmenu", (event) => {
	if (event.target instanceof HTMLCanvasElement) event.preventDefault();
});
