/*
 * Runs short shaders through withoutEffects and compares what is left with the expected text. In
 * each row "; " stands for a line break, so that a whole shader fits into one string.
 */
import { expect, test } from "vitest";
import { withoutEffects } from "./shaders";

/**
 * Directives count only at the start of a line, so the breaks go in before the call. Afterwards
 * they become "; " again, and left and right of a failure can be read in one line.
 */
const written = (shader: string): string => withoutEffects(shader.replaceAll("; ", "\n")).replaceAll("\n", "; ");

test.each([
	[
		"a choice that only the material makes",
		"#ifdef DIFFUSE; a; #else; b; #endif",
		"#ifdef DIFFUSE; a; #else; b; #endif",
	],
	["what is never on, with all that it holds", "a; #ifdef SHADOW{X}; b; #ifdef DIFFUSE; c; #endif; #endif; d", "a; d"],
	["what is always so", "#ifndef PBR; a; #else; b; #endif", "a"],
	[
		"the rest of a longer choice",
		"#ifdef PBR; a; #elif defined(UV1); b; #else; c; #endif",
		"#if defined(UV1); b; #else; c; #endif",
	],
	[
		"a branch that ends the choice",
		"#ifdef UV1; a; #elif !defined(BUMP); b; #else; c; #endif",
		"#ifdef UV1; a; #else; b; #endif",
	],
	["half of a condition", "#if defined(BUMP) && (NUM > 0 || defined(UV1)); a; #endif; b", "b"],
	[
		"a condition that hangs on more",
		"#if defined(BUMP) || NUM > 0; a; #endif",
		"#if defined(BUMP) || NUM > 0; a; #endif",
	],
])("keeps or drops %s", (_, shader, left) => {
	expect(written(shader)).toBe(left);
});
