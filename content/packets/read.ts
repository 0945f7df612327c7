// Reads the definitions of the map server's packets; the form is told in the first lines of map-server.txt.

export type Field = [name: string, type: string];

export interface Structure {
	/** Bytes before the open field; a packet's number counts, a row has none. */
	size: number;
	fields: Field[];
}

/**
 * `size` and `length` differ only where the packet carries its length: `length` is then -1, while
 * `size` still counts the bytes before an open field, or all of them if there is none.
 */
export interface Packet extends Structure {
	name: string;
	/** More than one where the server takes a packet under several numbers; the client uses the first. */
	ids: number[];
	/** Whole length in bytes, -1 when the packet carries it. */
	length: number;
	layout: string | undefined;
}

/**
 * The maps keep the order of the text, and the written tables follow it.
 */
interface Definitions {
	version: number;
	limits: Map<string, number>;
	skills: Map<number, [key: string, name: string]>;
	structs: Map<string, Structure>;
	server: Map<string, Packet>;
	client: Map<string, Packet>;
}

const WIDTHS: Record<string, number> = {
	u8: 1,
	i8: 1,
	u16: 2,
	i16: 2,
	u32: 4,
	i32: 4,
	u64: 8,
	size: 2,
	cell: 3,
	walk: 6,
	cards: 8,
	options: 25,
};

/** Bytes that a field takes; 0 for an open one, which takes what is left. */
export function widthOf(type: string): number {
	// The number is part of the type: text24 takes 24 bytes, while plain "text" is open.
	const counted = /^(?:text|bytes)(\d+)$/.exec(type);
	// Asks for own keys only, or "constructor" would find what every object inherits and pass for
	// a type.
	const width = counted ? Number(counted[1]) : Object.hasOwn(WIDTHS, type) ? WIDTHS[type] : undefined;
	if (width !== undefined) return width;
	if (type === "text" || type === "bytes" || type.endsWith("[]")) return 0;
	throw new Error(`No field has the type "${type}".`);
}

export function readDefinitions(text: string): Definitions {
	const found: Definitions = {
		version: 0,
		limits: new Map(),
		skills: new Map(),
		structs: new Map(),
		server: new Map(),
		client: new Map(),
	};
	// Notes are blanked first, then indented lines are joined to the line before. A blanked note
	// leaves its line break, so a note between a definition and its indented fields cuts them off.
	const lines = text
		.replace(/^#.*$/gm, "")
		.replace(/\n[ \t]+(?=\S)/g, " ")
		.split("\n");
	for (const line of lines)
		if (line.trim())
			try {
				readLine(found, line.trim().split(/\s+/));
			} catch (error) {
				// Adds the whole joined line, since the messages from below name only a word or
				// two.
				throw new Error(`${(error as Error).message}\nin: ${line}`);
			}
	// Checked after the last line, so that a packet may use a row that is defined further down.
	for (const { fields } of [...found.structs.values(), ...found.server.values(), ...found.client.values()])
		for (const [, type] of fields)
			if (type.endsWith("[]") && !found.structs.has(type.slice(0, -2))) throw new Error(`${type} is not defined.`);
	return found;
}

/**
 * Takes the words of one definition from the front, so the order matters: numbers, then a layout
 * in brackets if there is one, then only fields are left.
 */
function readLine(found: Definitions, [kind, name = "", ...rest]: string[]): void {
	if (kind === "version") found.version = numberOf(name);
	else if (kind === "limit") add(found.limits, name, numberOf(rest[0]));
	else if (kind === "skill") add(found.skills, numberOf(name), [rest[0] ?? "", rest.slice(1).join(" ")]);
	else if (kind === "struct") add(found.structs, name, structure(rest, 0));
	else if (kind === "server" || kind === "client") {
		const ids = (rest.shift() ?? "").split(",").map(numberOf);
		const layout = rest[0]?.startsWith("(") ? rest.shift()!.slice(1, -1) : undefined;
		const { size, fields } = structure(rest, 2);
		// Only a size in the first field makes the length variable; elsewhere it is a field like
		// any other.
		const length = fields[0]?.[1] === "size" ? -1 : size;
		// A positive length means that no size comes first, so nothing would tell where an open
		// field ends.
		if (length > 0 && fields.some(([, type]) => !widthOf(type)))
			throw new Error("A packet with an open field begins with its size.");
		// Numbers are compared within one direction only: a server packet and a client packet may
		// share one.
		for (const other of found[kind].values())
			if (other.ids.some((id) => ids.includes(id))) throw new Error(`${other.name} has this number already.`);
		add(found[kind], name, { name, ids, length, layout, size, fields });
	} else throw new Error(`"${kind}" is no definition.`);
}

/**
 * A Map would silently replace the earlier value, and a doubled name would go unnoticed.
 */
function add<K, V>(to: Map<K, V>, key: K, value: V): void {
	if (to.has(key)) throw new Error(`${key} is defined twice.`);
	to.set(key, value);
}

/**
 * Number("") is 0, so an empty or absent word is turned into NaN to be refused. Hexadecimal
 * passes: "0x90" gives 144.
 */
function numberOf(text = ""): number {
	const value = Number(text || Number.NaN);
	if (!Number.isInteger(value) || value < 0) throw new Error(`"${text}" is no number.`);
	return value;
}

/**
 * Starts from 0 for rows and 2 for packets. Width 0 marks an open field; it adds nothing to the
 * size and may only come last, as no offset behind it could be known.
 */
function structure(words: string[], start: number): Structure {
	let size = start;
	const fields = words.map((word, at): Field => {
		const [name = "", type = ""] = word.split(":");
		const width = widthOf(type);
		if (!width && at < words.length - 1) throw new Error(`${name} is open, and so must be the last field.`);
		size += width;
		return [name, type];
	});
	return { size, fields };
}
