// The host's sound player on the browser's audio. Sounds are decoded to memory once, so a looping piece goes round
// without a gap: the decoder heeds the exact cuts that our MP3 files carry.

type Sound = {
	buffer: Promise<AudioBuffer | undefined>;
	playing: Map<AudioBufferSourceNode, GainNode>;
	wanted: number;
};

/** A sound that takes longer than this to be ready is no longer an answer to what happened. */
const LATE = 0.25;
/** Music begins and ends in the middle of a sounding chord. It takes this long to come and go, else that would click. */
const FADE = 0.15;
/** All sounds are made to be heard about this loud. A click says nothing of it, and would drown the music at its full. */
const USUAL_VOLUME = 0.2;

export function soundPlayer(): Omit<NativeAudio, "speak"> {
	const context = new AudioContext();
	const sounds = new Map<string, Sound>();
	/** The client hands over the same bytes under several names to let a sound overlap itself. */
	const decoded = new WeakMap<ArrayBuffer, Promise<AudioBuffer | undefined>>();

	// Browsers keep quiet until the player has touched the page.
	const wake = (): void => {
		if (context.state !== "running" && !document.hidden) void context.resume();
	};
	for (const gesture of ["pointerdown", "pointerup", "keydown"]) addEventListener(gesture, wake, true);
	document.addEventListener("visibilitychange", () => (document.hidden ? void context.suspend() : wake()));

	function decode(name: string, bytes: ArrayBuffer): Promise<AudioBuffer | undefined> {
		let buffer = decoded.get(bytes);
		if (!buffer) {
			// Decoding takes the bytes away from their owner, who may hand them over again.
			buffer = context.decodeAudioData(bytes.slice(0)).catch(() => {
				console.warn(`[HOST] The sound '${name}' cannot be decoded.`);
				return undefined;
			});
			decoded.set(bytes, buffer);
		}
		return buffer;
	}

	function stop(name: string): void {
		const sound = sounds.get(name);
		if (!sound) return;
		sound.wanted += 1;
		const now = context.currentTime;
		for (const [source, gain] of sound.playing) {
			gain.gain.setTargetAtTime(0, now, FADE / 4);
			source.stop(now + FADE);
		}
		sound.playing.clear();
	}

	return {
		loadSound(name, bytes) {
			stop(name);
			sounds.set(name, { buffer: decode(name, bytes), playing: new Map(), wanted: 0 });
		},
		play(name, volume = USUAL_VOLUME, loop = false) {
			const sound = sounds.get(name);
			// While the page is quiet a single sound would only pile up for the first touch; music waits for it.
			if (!sound || (!loop && context.state !== "running")) return;
			if (loop) stop(name);
			const wanted = sound.wanted;
			const asked = context.currentTime;
			void sound.buffer.then((buffer) => {
				if (!buffer || sound.wanted !== wanted || (!loop && context.currentTime - asked > LATE)) return;
				const source = new AudioBufferSourceNode(context, { buffer, loop });
				const loudness = Math.max(0, volume);
				const gain = new GainNode(context, { gain: loop ? 0 : loudness });
				if (loop) gain.gain.setTargetAtTime(loudness, context.currentTime, FADE / 4);
				source.connect(gain).connect(context.destination);
				source.onended = () => {
					sound.playing.delete(source);
					gain.disconnect();
				};
				sound.playing.set(source, gain);
				source.start();
			});
		},
		stop,
		unloadSound(name) {
			stop(name);
			sounds.delete(name);
		},
	};
}
