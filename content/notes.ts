// What the workshop notes down about its own work. The first line of a part's note tells from which sources it was made or
// begun; the others name its files, each with its size.

import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from "node:fs";
import { join } from "node:path";

/** Ends the name of the list to which a part at work adds whatever it has written. */
const LIST = ".files";
/** What an older version wrote, and may have left behind. */
const EARLIER = "earlier";

export class Notes {
	/** The files are named from `root` on. */
	constructor(
		private readonly folder: string,
		private readonly root: string,
	) {
		mkdirSync(folder, { recursive: true });
	}

	private read(name: string): string {
		const path = join(this.folder, name);
		return existsSync(path) ? readFileSync(path, "utf8") : "";
	}

	private write(name: string, lines: readonly string[]): void {
		writeFileSync(join(this.folder, name), lines.join("\n"));
	}

	listOf(part: string): string {
		return join(this.folder, part + LIST);
	}

	/** Nothing of the part is there, or all of it comes from these sources. */
	isFresh(part: string, sources: string): boolean {
		const note = this.read(part);
		return !note || note.includes(sources);
	}

	/** After a crash of the machine a file may be there and empty. */
	isDone(part: string, sources: string): boolean {
		const [from, ...files] = this.read(part).split("\n");
		return from === sources && files.every((line) => line === this.sized(line.replace(/^\d+ /, "")));
	}

	private sized(file: string): string | undefined {
		const found = statSync(join(this.root, file), { throwIfNoEntry: false });
		return found && `${found.size} ${file}`;
	}

	begin(part: string, sources: string): void {
		this.write(part, [this.isFresh(part, sources) ? `begun from ${sources}` : "begun over something old"]);
		rmSync(this.listOf(part), { force: true });
	}

	finish(part: string, sources: string): void {
		const files = [...new Set(this.read(part + LIST).split("\n"))];
		this.write(part, [sources, ...files.flatMap((file) => (file && this.sized(file)) || [])]);
		rmSync(this.listOf(part), { force: true });
	}

	private filesIn(names: readonly string[]): Set<string> {
		const lines = names.flatMap((name) => this.read(name).split("\n"));
		return new Set(lines.map((line) => line.replace(/^\d+ /, "")).filter((file) => file.includes("/")));
	}

	/** Before anything is begun: from here on the notes tell of what is made anew. */
	rememberFiles(): void {
		// Older versions also kept half-written files here, with numbers in their names.
		this.write(EARLIER, [...this.filesIn(readdirSync(this.folder).filter((name) => !/\d/.test(name)))]);
	}

	/** Once everything is made: takes away what was written earlier and belongs to none of these parts any more. */
	clearAway(parts: readonly string[]): void {
		const wanted = this.filesIn(parts);
		for (const file of this.filesIn([EARLIER])) if (!wanted.has(file)) rmSync(join(this.root, file), { force: true });
		for (const name of readdirSync(this.folder)) if (!parts.includes(name)) rmSync(join(this.folder, name));
	}
}
