// Spells are seen through the effects, which stand in a room of their own and may be absent.

import type { HeldEffect } from "../../game/cast";
import type { Gameplay } from "../../game/gameplay";
import type { Waypoint } from "../../maps/map";

type Options = Parameters<NonNullable<typeof globalThis.HV_SkillEffects>["play"]>[3];

export const play = (game: Gameplay, name: string, point: Waypoint, options?: Options): HeldEffect =>
	globalThis.HV_SkillEffects?.play(game.scene, name, point, options) ?? undefined;
