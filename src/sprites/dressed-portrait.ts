// A character in everything that it wears, standing still: the figure in the bag.

import { type ActFile, type ActFrame, parseACT } from "./actions";
import { equipmentSprites } from "./equipment-layers";
import { type Appearance, wornParts } from "./equipment-parts";
import { equipmentPose } from "./equipment-pose";
import { FEET, HEAD, type Placed, placeFigure } from "./figure-sheet";
import { parseSPR, type SprFile } from "./images";
import { EQUIPMENT } from "./looks";
import { drawPlaced, PORTRAITS } from "./portraits";
import { spriteParser } from "./sprite-parser";

/** Facing whoever looks. */
const ACTION = 0;

/** The images of one worn piece, over a body whose head is at `head`. */
function placePiece(sprite: SprFile, actions: ActFile, hair: ActFile, onHead: boolean, head: typeof HEAD): Placed[] {
	// Only pieces on the head are matched against the hair's actions; a weapon or shield is chosen
	// by its own.
	const frame: ActFrame | undefined = equipmentPose.select(actions, ACTION, 0, onHead ? hair : undefined)?.animation;
	const joint = onHead ? frame?.pos[0] : undefined;
	// A head piece moves so that its own joint lands on the body's head: with the head at y -40
	// and the joint at y -38 it goes up by 2. Without a joint it lies around the feet point as it
	// is.
	const x = FEET.x + (joint ? head.x - joint.x : 0);
	const y = FEET.y + (joint ? head.y - joint.y : 0);
	return (frame?.layers ?? []).flatMap((layer) => {
		// Images of the second type are numbered after the indexed ones: with 10 indexed, number 3
		// of that type is frame 13.
		const image = layer.spr < 0 ? undefined : sprite.frames[layer.spr + (layer.sprType ? sprite.indexedCount : 0)];
		if (!image) return [];
		// A layer gives its middle, a placed image its top left corner; the shift keeps whole
		// pixels, so a width of 25 takes off 12.
		const left = x + layer.x - (image.width >> 1);
		return [{ image, left, top: y + layer.y - (image.height >> 1), mirror: layer.mirror }];
	});
}

/** A picture's address. What can't be had is left out. */
export async function dressedPortrait(look: Appearance): Promise<string> {
	const [manifest, parts] = await Promise.all([
		equipmentSprites.loadData(),
		spriteParser.loadAndParseCharacter(look.gender, look.hair, look.hairColor, look.job),
	]);
	const body = parts.bodyAct[ACTION]?.[0];
	const hair = parts.hairAct[ACTION]?.[0];
	if (!body || !hair) throw new Error("Character ACT action is unavailable: idle");
	const head = body.pos[0] ?? HEAD;
	// The results keep the order of the parts, whichever file comes first.
	const worn = await Promise.all(
		wornParts(manifest, { ...look, cartType: 0 }).map(async ({ kind, id }) => {
			const files = manifest.sprites[id];
			if (!files) return [];
			try {
				const [spr, act] = await Promise.all(
					[files.spr, files.act].map((name) => spriteParser.loadFile(EQUIPMENT + name)),
				);
				const onHead = kind !== "weapon" && kind !== "shield";
				return placePiece(parseSPR(spr!), parseACT(act!), parts.hairAct, onHead, head);
			} catch {
				// Caught piece by piece, since one rejection would otherwise cost the whole
				// picture.
				return [];
			}
		}),
	);
	return drawPlaced([...placeFigure(parts, body, hair), ...worn.flat()], PORTRAITS.preview);
}
