// The colour of a state, as a body's material carries it: the layers that the body is painted on, and what it wears, take
// on the same.

import type { StandardMaterial } from "../engine/core";

type Colour = readonly [red: number, green: number, blue: number];

/** What a body looks like without any state. */
interface BaseTint {
	diffuse: Colour;
	emissive: Colour;
	alpha: number;
}

interface Tinted {
	_hvBaseTint?: BaseTint;
}

type Body = (StandardMaterial & Tinted) | null | undefined;

/** Kept from before the first tint, so that tints never add up. */
export function baseTint(material: StandardMaterial & Tinted): BaseTint {
	const { diffuseColor: lit, emissiveColor: own, alpha } = material;
	material._hvBaseTint ??= { diffuse: [lit.r, lit.g, lit.b], emissive: [own.r, own.g, own.b], alpha };
	return material._hvBaseTint;
}

const share = (now: number, own: number | undefined): number => (own ? now / own : 1);

/** Paints a layer in its own colour, as its body's state changes it. */
export function takeTint(layer: StandardMaterial, color: readonly number[], body: Body): void {
	const own = body?._hvBaseTint?.diffuse;
	const { r = 1, g = 1, b = 1 } = body?.diffuseColor ?? {};
	layer.diffuseColor.set(
		color[0]! * share(r, own?.[0]),
		color[1]! * share(g, own?.[1]),
		color[2]! * share(b, own?.[2]),
	);
	layer.alpha = color[3]! * (body?.alpha ?? 1);
}
