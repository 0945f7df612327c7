// Knows which files are still being made, as long as any are.

interface News {
	/** This file is there now. */
	path?: string;
	/** Everything is. */
	isOver?: boolean;
}

interface FilesBeingMade {
	/** Ends when the server has the file, or will never have it. */
	until(path: string): Promise<void> | undefined;
	hear(news: News): void;
}

export function filesBeingMade(ask: (path: string) => void): FilesBeingMade {
	const awaited = new Map<string, { made: Promise<void>; tell(): void }>();
	/** The log-in screen waits to hear whether there is music, and asks once more when there is none yet. */
	const answeredAtOnce = new Set(["/assets/audio/hv_title.mp3"]);
	let isOver = false;
	return {
		until(path) {
			if (isOver || !path.startsWith("/assets/") || answeredAtOnce.delete(path)) return undefined;
			let one = awaited.get(path);
			if (!one) {
				let tell = (): void => {};
				one = { made: new Promise((done) => (tell = done)), tell };
				awaited.set(path, one);
				ask(path);
			}
			return one.made;
		},
		hear(news) {
			isOver ||= Boolean(news.isOver);
			for (const path of isOver ? awaited.keys() : [news.path!]) awaited.get(path)?.tell();
		},
	};
}
