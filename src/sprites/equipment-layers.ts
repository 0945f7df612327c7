// What a character wears over its body: headgear, weapon, shield and cart, each a sprite of its own.

import type { Scene } from "../engine/core";
import { readText } from "../engine/files";
import type { PeerActor } from "./actor";
import type { FigureJob } from "./looks";

interface SpriteFiles {
	spr: string;
	act: string;
	source?: string;
}

/** Which sprite is drawn for a piece of equipment; the tables give the keys of `sprites`. */
export interface EquipmentManifest {
	schema: number;
	sprites: Record<string, SpriteFiles>;
	headgear: Record<string, string>;
	weapons: Record<string, string>;
	shields: Record<string, string>;
	carts?: Record<string, string>;
}

export interface Appearance {
	jobId: number;
	job: FigureJob;
	gender: string;
	hair: number;
	hairColor: number;
	weapon: number;
	weaponType: number;
	shield: number;
	headTop: number;
	headMid: number;
	headBottom: number;
	clothColor: number;
	cartType: number;
}

/** What the body shows in this frame. */
export interface BodyPose {
	direction: number;
	actionBase: number;
	frame: number;
	/** Milliseconds into the current attack. */
	elapsed: number;
	duration?: number;
}

export interface EquipmentSprites {
	loadData(): Promise<EquipmentManifest>;
	update?(actor: PeerActor | object, scene: Scene, appearance: Appearance, pose: BodyPose): void;
	remove?(actor: PeerActor | object, scene: Scene): void;
	clear?(scene: Scene): void;
}

const MANIFEST = "app:///assets/hv/equipment/manifest.json";

let loading: Promise<EquipmentManifest> | undefined;

export const equipmentSprites: EquipmentSprites = {
	/** Read once; a failure is forgotten, so that the next call tries again. */
	loadData() {
		loading ??= readText(MANIFEST)
			.then((text) => {
				if (!text) throw new Error("Equipment manifest unavailable");
				return JSON.parse(text) as EquipmentManifest;
			})
			.catch((error) => {
				loading = undefined;
				throw error;
			});
		return loading;
	},
};
