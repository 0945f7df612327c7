// What the renderers keep on a record of someone in the world, and what they read of it. Online play and the simulation
// without a server own the records; theirs extend these.

import type { AbstractMesh, Mesh, Scene, StandardMaterial, Texture, TransformNode } from "../engine/core";
import type { AdvancedDynamicTexture, Rectangle } from "../engine/gui";
import type { ActFile, ActFrame } from "./actions";
import type { FigureTexture } from "./figure-texture";
import type { SprFrame } from "./images";
import type { PeerBuild } from "./sprite-parser";

/** Anyone who is drawn: monsters, people of the town, companions and other players. */
interface DrawnActor {
	id: string;
	/** An upright plane that turns to the camera. */
	mesh: Mesh;
	material: StandardMaterial;
	serverId?: number;
	serverClass?: number;
	serverDirection?: number;
	/** The server's option bits. */
	effectState?: number;
	/** 1 stone, 2 frozen. */
	bodyState?: number;
	isDying?: boolean;
	/** Milliseconds left. */
	hitFlashTimer?: number;
	attackAnimTimer?: number;
	isAttackingPlayer?: boolean;
	/** The direction of whoever is attacked. */
	aimDirection?: number;
	/** Counts the changes of its colours, where somebody does. */
	timesTinted?: number;
	/** World units from the player, and how loud that leaves the actor. */
	soundDist?: number;
	soundVolume?: number;
	/** A box of its own to tap, for those whose picture is hard to hit. */
	pickBody?: AbstractMesh;
}

/** One kind of monster, townsman or companion, as read from its files. */
export interface ActAsset {
	actions: ActFile;
	frames: { width: number; height: number }[];
	/** Until they are in a texture. */
	pixels?: readonly SprFrame[];
	indexedCount: number;
	/** Where each frame lies in the texture, from its bottom left corner, 0 to 1. */
	uvFrames?: { u: number; v: number; width: number; height: number }[];
	/** A texture of its own; without it the frames lie in the shared one. */
	atlas?: Texture;
}

export interface ActLayerPlane {
	mesh: Mesh;
	material: StandardMaterial;
	/** The plane's corners on a whole texture, and on that which it shows. */
	baseUV: Float32Array;
	corners: Float32Array;
	/** The frame that the corners lie around; -1 for none yet. */
	uvIndex: number;
}

/** Kept by the renderer of monsters, townspeople and companions. */
interface MonsterSpriteState {
	baseActAsset?: ActAsset;
	actAsset?: ActAsset;
	actLayers?: (ActLayerPlane | undefined)[];
	/** The frame that the layers lie as. */
	actFrame?: ActFrame | null;
	/** How often it had been tinted when its layers took on its colours. */
	actTint?: number | undefined;
	actDirection?: number;
	/** What is being done, and where to. Cleared by others to start it over. */
	actKey?: string | null;
	actTime?: number;
	/** The last frame whose sounds were heard. */
	actStep?: number;
	actPreviousX?: number;
	actPreviousZ?: number;
	attackDuration?: number;
	hurtDuration?: number;
	attackHitDealt?: boolean;
	petAccessoryRequested?: number | null;
	petAccessoryPromise?: Promise<boolean>;
	petAppearanceSerial?: number;
}

export type ActActor = DrawnActor & MonsterSpriteState;

/** What the server says of a player in sight. */
export interface PeerRecord {
	class?: number;
	sex?: number;
	hair?: number;
	hairColor?: number;
	clothColor?: number;
	effectState?: number;
	weapon?: number;
	shield?: number;
	headTop?: number;
	headMid?: number;
	headBottom?: number;
	dir?: number;
	/** 1 dead, 2 sitting. */
	state?: number;
}

/** The world that the renderer of other players draws into. */
export interface PeerWorld {
	scene: Scene | null;
	hudAdt?: AdvancedDynamicTexture | null;
	monsters: readonly unknown[];
	_characterSession: number;
	serverGeneration?: number;
	serverEntities?: ReadonlyMap<number, PeerRecord>;
	serverActorCartType?(serverId: number, record: PeerRecord | undefined): number;
}

export type PeerPose = "die" | "sit" | "cast" | "hurt" | "pickup" | "attack" | "walk" | "idle";

/** A short motion that the server told of; times in milliseconds. */
export interface ActionMotion {
	state: "hurt" | "pickup" | "attack";
	start: number;
	duration: number;
	session?: number;
	generation?: number;
}

/** Kept by the renderer of other players. */
export interface PeerSpriteState {
	/** Its presence marks the actor as a player. */
	peerBuild?: PeerBuild;
	peerRightView?: number;
	peerShieldView?: number;
	peerWeaponType?: number;
	peerViews?: Partial<Record<PeerPose, FigureTexture>>;
	peerLoads?: Partial<Record<PeerPose, Promise<unknown>>>;
	peerRetryAfter?: Partial<Record<PeerPose, number>>;
	peerDirection?: number;
	peerSitting?: boolean;
	peerDead?: boolean;
	peerActionMotion?: ActionMotion | null;
	peerGame?: PeerWorld | null;
	peerSession?: number;
	peerGeneration?: number;
	peerNameAnchor?: TransformNode | null;
	peerHeadAnchor?: TransformNode | null;
	peerCastBar?: Rectangle | null;
	peerCastFill?: Rectangle | null;
	peerState?: PeerPose | null;
	peerTime?: number;
	peerBubble?: Rectangle | null;
	peerBubbleUntil?: number;
	peerCastStart?: number;
	peerCastDuration?: number;
	/** Set to 0 to end a cast early. */
	peerCastUntil?: number;
	peerHideCastBar?: boolean;
	peerAttackStart?: number;
	peerAttackDuration?: number;
}

export type PeerActor = DrawnActor & PeerSpriteState;
