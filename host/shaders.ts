// The engine's shaders without what this world never shows. They are texts, which a phone reads through again for every new
// material: half as long, they hold it up half as much.

/** What only switches these on is left out. A material that wanted one of them would do without. */
const NEVER_ON = new RegExp(
	`^(?:${[
		"PBR",
		"IRIDESCENCE",
		"SHEEN",
		"CLEARCOAT",
		"ANISOTROPIC",
		"SS_",
		"LIGHT_FALLOFF_(?:GLTF|PHYSICAL)",
		"SPOTLIGHT",
		"POINTLIGHT",
		"AREALIGHT",
		"RECTAREALIGHT",
		"CLUSTLIGHT",
		"IESLIGHT",
		"PROJECTEDLIGHT",
		"SHADOW",
		"REFLECTION",
		"REFRACTION",
		"\\w*FRESNEL",
		"BUMP",
		"PARALLAX",
		"DECAL",
		"DETAIL",
		"CLIPPLANE",
		"PREPASS",
		"ORDER_INDEPENDENT_TRANSPARENCY",
		"LOGARITHMICDEPTH",
		"MULTIVIEW",
		"MORPHTARGETS",
		"BAKED_VERTEX_ANIMATION_TEXTURE",
		"COLORCURVES",
		"COLORGRADING",
		"VIGNETTE",
		"DITHER",
	].join("|")})`,
);

/** Nothing where only the material can tell. */
type Known = boolean | undefined;

const both = (a: Known, b: Known): Known => (a === false || b === false ? false : a && b);
const either = (a: Known, b: Known): Known => (a || b ? true : a === false && b === false ? false : undefined);
const opposite = (a: Known): Known => (a === undefined ? undefined : !a);

const SIGNS = /defined\s*\(?\s*([\w{}]+)\s*\)?|&&|\|\||!(?!=)|[()]|[^()&|!\s]+/g;

function holds(condition: string): Known {
	const signs = [...condition.matchAll(SIGNS)];
	const one = (): Known => {
		const [sign, name] = signs.shift() ?? [];
		if (sign === "!") return opposite(one());
		if (sign === "(") {
			const inner = any();
			signs.shift();
			return inner;
		}
		// A comparison is three words, of which none is known.
		while (signs[0] && !/^(?:&&|\|\||[()])$/.test(signs[0][0])) signs.shift();
		return name && NEVER_ON.test(name) ? false : undefined;
	};
	const all = (): Known => {
		let known = one();
		while (signs[0]?.[0] === "&&") {
			signs.shift();
			known = both(known, one());
		}
		return known;
	};
	const any = (): Known => {
		let known = all();
		while (signs[0]?.[0] === "||") {
			signs.shift();
			known = either(known, all());
		}
		return known;
	};
	return any();
}

interface Choice {
	/** Whether anything around it is left out. */
	isSeen: boolean;
	/** Whether one of its branches is sure to be taken, so that none after it is. */
	isSettled: boolean;
	/** Whether it is still a choice in what is written. */
	isWritten: boolean;
}

export function withoutEffects(shader: string): string {
	const written: string[] = [];
	const choices: Choice[] = [];
	let isSeen = true;
	for (const line of shader.split("\n")) {
		const [, word = "", condition = ""] = /^\s*#\s*(ifdef|ifndef|if|elif|else|endif)\b(.*)$/.exec(line) ?? [];
		if (!word) {
			if (isSeen) written.push(line);
			continue;
		}
		if (word.startsWith("if")) choices.push({ isSeen, isSettled: false, isWritten: false });
		const choice = choices.at(-1)!;
		if (word === "endif") {
			choices.pop();
			isSeen = choice.isSeen;
			if (choice.isWritten) written.push(line);
			continue;
		}
		if (!choice.isSeen) continue;
		const isDefined = word === "ifdef" || word === "ifndef";
		const known = word === "else" || holds(isDefined ? `defined(${condition.trim()})` : condition);
		const isTrue = word === "ifndef" ? opposite(known as Known) : known;
		isSeen = !choice.isSettled && isTrue !== false;
		if (!isSeen) continue;
		if (isTrue) {
			choice.isSettled = true;
			if (choice.isWritten) written.push("#else");
		} else {
			written.push(choice.isWritten ? line : line.replace("elif", "if"));
			choice.isWritten = true;
		}
	}
	return written.join("\n");
}
