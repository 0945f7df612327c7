// Leaves out of the bundled engine what nobody needs. A bundler can't: it drops unused functions, but of a class that is
// used it keeps everything, and half of the client is such classes.

/** How the engine writes itself into files, told of every field of every class and asked at each object's birth. */
export function undecorated(module: string): string {
	const told = [...module.matchAll(/^\s*(\w+)_decorators = \[(?:serialize\w*\([^()]*\)(?:, )?)+\];$/gm)];
	if (!told.length) return module;
	const fields = `(?:${told.map(([, field]) => field).join("|")})`;
	return module
		.replace(new RegExp(`^\\s*(?:let )?${fields}_(?:decorators|initializers|extraInitializers)(?: = .*)?;$`, "gm"), "")
		.replace(new RegExp(`^\\s*__esDecorate\\(\\w+, null, ${fields}_decorators, .*\\);$`, "gm"), "")
		.replace(new RegExp(`__runInitializers\\(this, ${fields}_initializers, `, "g"), "(")
		.replace(new RegExp(`__runInitializers\\(this, ${fields}_extraInitializers\\)`, "g"), "0");
}

/** Above each module of an unminified bundle stands its file. */
const MODULE = /^ {2}\/\/ (node_modules|src|host)\//;
const ENGINE = "  // node_modules/@babylonjs/";
const CLASS = /\bclass\b.*\{$/;
const METHOD = /^ +(?:static )?(?:async )?(?:get |set |\*)?([\w$]+)\(.*\) \{$/;
/** Without the above these would lose what they copy. Whoever calls one learns it at once. */
const FOR_FILES = new Set(["serialize", "Parse", "Clone"]);
const WORD = /[A-Za-z_$][\w$]*/g;

interface Method {
	name: string;
	lines: string[];
}

/** A method stays when its name stands anywhere in what stays, be it in a text. */
export function withoutUnused(bundle: string): string {
	const lines = bundle.split("\n");
	const parts: (string | Method)[] = [];
	const methods = new Map<string, Method[]>();
	const known = new Set<string>(FOR_FILES);
	const found: string[] = [];
	const read = (line: string): void => {
		for (const [word] of line.matchAll(WORD)) {
			if (known.has(word)) continue;
			known.add(word);
			found.push(word);
		}
	};
	let isEngine = false;
	/** How far the methods are indented in whose class we are. */
	let inClass = -1;
	for (let at = 0; at < lines.length; at++) {
		const line = lines[at]!;
		if (MODULE.test(line)) isEngine = line.startsWith(ENGINE);
		const indent = line.search(/\S/);
		if (indent === inClass - 2 && line[indent] === "}") inClass = -1;
		if (isEngine && CLASS.test(line)) inClass = indent + 2;
		const name = indent === inClass ? METHOD.exec(line)?.[1] : undefined;
		if (!name || name === "constructor") {
			parts.push(line);
			read(line);
			continue;
		}
		const end = lines.indexOf(`${" ".repeat(indent)}}`, at);
		const method = { name, lines: lines.slice(at, end + 1) };
		parts.push(method);
		methods.set(name, [...(methods.get(name) ?? []), method]);
		at = end;
	}
	for (let word = found.pop(); word; word = found.pop())
		for (const { name, lines: own } of methods.get(word) ?? []) {
			read(own[0]!.replace(name, ""));
			for (const line of own.slice(1)) read(line);
		}
	const isUsed = (name: string): boolean => known.has(name) && !FOR_FILES.has(name);
	return parts.flatMap((part) => (typeof part === "string" ? part : isUsed(part.name) ? part.lines : [])).join("\n");
}
