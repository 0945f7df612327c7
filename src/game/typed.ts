// What is typed behind a command. Names may have blanks, so they may stand in quotes; keyboards of phones make curly ones.

const QUOTED = /^["“”„«»]([^"“”„«»]*)["“”„«»](?:\s+(.*))?$/s;

/** The whole line is a name. */
export function nameIn(typed: string): string {
	const [, name, more] = QUOTED.exec(typed.trim()) ?? [];
	return (name !== undefined && !more ? name : typed).trim();
}

/** A name and what follows it: `"Nama Watak" hello`, or `Nama hello`. Nothing where one of the two is missing. */
export function nameAndText(typed: string): { name: string; text: string } | undefined {
	const line = typed.trim();
	const [, name = "", text = ""] = QUOTED.exec(line) ?? /^([^\s"“”„«»]+)\s+(.*)$/s.exec(line) ?? [];
	return name.trim() && text ? { name: name.trim(), text } : undefined;
}
