// Draws the other players in sight: the sheet of what each is doing, its cast bar and what it says. Online play owns the
// actors and tells of their looks, weapons and deeds.

import { characterData } from "../data/jobs";
import { hangBalloon } from "../engine/balloon";
import { TransformNode } from "../engine/core";
import { joinCrowd } from "../engine/crowd";
import { Control, Rectangle } from "../engine/gui";
import { placeOnScreen } from "../engine/projection";
import { STANDING_HEIGHT } from "../engine/standing";
import { LINE, textLayout } from "../kit/text-layout";
import { clock } from "../shell/clock";
import { messageOf } from "../shell/error-text";
import type { ActionMotion, PeerActor, PeerPose, PeerRecord, PeerWorld } from "./actor";
import { directionOf } from "./actor-motion";
import { equipmentSprites } from "./equipment-layers";
import type { Appearance } from "./equipment-parts";
import { ACTION_BASES, characterFrame } from "./figure-actions";
import { COLUMNS, DIRECTIONS } from "./figure-sheet";
import { spriteParser } from "./sprite-parser";

/**
 * Times in milliseconds. A bubble is fully visible for 4400 of its 5000 and fades over the last
 * 600.
 */
const RETRY_AFTER = 5000;
const BUBBLE_LASTS = 5000;
const BUBBLE_FADES = 600;
/**
 * The fill is two units narrower than the bar, one for the border on either side.
 */
const CAST_BAR = { width: 120, height: 12, fill: 118 };
/**
 * Heights above the mesh's own origin for a grown figure; placeAnchors brings them down for
 * smaller ones.
 */
const NAME_HEIGHT = -1.45;
const HEAD_HEIGHT = 1.35;

/**
 * attach takes hold of a look and dispose lets go of it; in between, update is to be called once a
 * frame. What comes back late is measured against current, so nothing has to be cancelled when an
 * actor leaves or changes.
 */
export const otherPlayers = {
	attach(actor: PeerActor, record: PeerRecord, game: PeerWorld): void {
		const name = characterData.jobName(record.class);
		const job = characterData.renderJob(record.class, name, record.clothColor, record.effectState);
		const gender = record.sex === 0 ? "f" : "m";
		// This hold keeps the look's sheets in the parser's cache until dispose or a change of
		// look releases it.
		actor.peerBuild = spriteParser.acquirePeerBuild(gender, record.hair, record.hairColor, job);
		actor.peerRightView = record.weapon || 0;
		actor.peerShieldView = record.shield || 0;
		actor.peerWeaponType = characterData.weaponType(actor.peerRightView, actor.peerShieldView);
		// load expects these tables to exist, so they are set up before the first sheet is asked
		// for.
		forgetSheets(actor);
		// Keeps the direction within 0 to 7: 9 becomes 1, and a record without one faces 0.
		actor.peerDirection = (record.dir ?? 0) & (DIRECTIONS - 1);
		actor.peerSitting = record.state === 2;
		actor.peerDead = record.state === 1;
		actor.peerActionMotion = null;
		actor.peerGame = game;
		// Noted now so that current can tell later whether the map or the character has changed
		// since.
		actor.peerSession = game._characterSession;
		actor.peerGeneration = game.serverGeneration;

		actor.material.diffuseColor.set(1, 1, 1);
		actor.material.emissiveColor.set(0.55, 0.55, 0.55);
		actor.material.useAlphaFromDiffuseTexture = true;
		// Hidden until update has a sheet to show, as the plane has no picture yet.
		actor.mesh.isVisible = false;
		joinCrowd(actor.mesh);
		if (game.hudAdt) addMarks(actor, game);
		// Comes last, because load asks current, which needs the build, game, session and
		// generation set above, and the actor already listed in game.monsters.
		otherPlayers.load(actor, poseOf(actor, clock(), false));
	},

	/** False once the map, the character's stay or the actor itself has gone. */
	current(actor: PeerActor): boolean {
		// dispose sets peerGame to null, so an actor that was disposed fails at the first
		// condition.
		const game = actor.peerGame;
		return Boolean(
			game &&
				actor.peerBuild &&
				!actor.peerBuild.released &&
				game._characterSession === actor.peerSession &&
				game.serverGeneration === actor.peerGeneration &&
				game.monsters.includes(actor),
		);
	},

	/** True when the record gives the actor another look. */
	appearance(actor: PeerActor, record: PeerRecord): boolean {
		if (!otherPlayers.current(actor)) return false;
		const old = actor.peerBuild!;
		// A record may hold only what has changed. Whatever it leaves out is taken from the actor
		// or from the old build, so that a lone hair colour doesn't reset the rest.
		const classId = record.class ?? actor.serverClass;
		const oldDye = typeof old.job === "object" && old.job ? old.job.clothColor : 0;
		const job = characterData.renderJob(
			classId,
			characterData.jobName(classId),
			record.clothColor ?? oldDye,
			record.effectState ?? actor.effectState,
		);
		const gender = record.sex === undefined ? old.gender : record.sex === 0 ? "f" : "m";
		const look = [gender, record.hair ?? old.hairStyle, record.hairColor ?? old.hairColor, job] as const;
		// The suffix covers job, sex, hair and hair colour. A record that changes only a shield or
		// headgear ends here and keeps its sheets.
		if (spriteParser.characterSuffix(...look) === old.suffix) return false;

		// The new hold comes first, so that what both looks share is never dropped in between.
		actor.peerBuild = spriteParser.acquirePeerBuild(...look);
		// The material lets go of the old view before disposeViews destroys it.
		actor.material.diffuseTexture = null;
		actor.mesh.isVisible = false;
		disposeViews(actor);
		equipmentSprites.remove(actor, actor.peerGame!.scene!);
		spriteParser.releasePeerBuild(old);
		// Sheets still on their way for the old look find another build on the actor when they
		// arrive, and are dropped.
		forgetSheets(actor);
		// No pose equals null, so the next update starts the time of its pose at 0.
		actor.peerState = null;
		placeAnchors(actor);
		otherPlayers.load(actor, poseOf(actor, clock(), false));
		return true;
	},

	/** Asks for the sheet of a pose, unless it is there, on its way, or failed a moment ago. */
	load(actor: PeerActor, state: PeerPose): void {
		// Called every frame by update, so the usual case, a view that is already there, is
		// settled first.
		if (actor.peerViews?.[state] || !otherPlayers.current(actor)) return;
		const loads = actor.peerLoads!;
		// An entry in peerLoads remains after success. Only a failure, another weapon type or
		// another look takes it away and lets the pose be asked for again.
		if (loads[state] || clock() < (actor.peerRetryAfter![state] ?? 0)) return;
		const build = actor.peerBuild!;
		const weaponType = actor.peerWeaponType ?? 0;
		const scene = actor.peerGame!.scene!;
		const { gender, hairStyle, hairColor, job } = build;
		// Asked when the sheet arrives and also when it fails, since the actor may have left,
		// changed its look or taken another weapon in the meantime. The weapon matters only to the
		// attack sheet, which is drawn for its type.
		const wanted = (): boolean =>
			otherPlayers.current(actor) &&
			actor.peerBuild === build &&
			(state !== "attack" || (actor.peerWeaponType ?? 0) === weaponType);
		loads[state] = spriteParser
			.loadCharacterTexture(state, scene, gender, hairStyle, hairColor, job, weaponType)
			.then((atlas) => {
				if (!wanted()) return;
				// The atlas is shared by all who wear the look, but update moves the offsets to
				// the actor's own row and column, so each actor needs a view of its own.
				actor.peerViews![state] = spriteParser.createCharacterTextureView(atlas, scene);
				characterData.applyRenderScale(actor.mesh, job);
				// Shows the new sheet at once rather than with the next frame; the 0 adds nothing
				// to the time of the pose.
				otherPlayers.update(actor, 0, clock(), false);
			})
			.catch((error) => {
				// Errors thrown while the view is made end up here too, for example when the atlas
				// has been given up in between.
				if (!wanted()) return;
				delete actor.peerLoads![state];
				actor.peerRetryAfter![state] = clock() + RETRY_AFTER;
				console.log(`[HV_GAME] Peer ${state} atlas unavailable: ${messageOf(error)}`);
			});
	},

	weapon(actor: PeerActor, view: number | undefined, shield?: number): void {
		actor.peerRightView = view || 0;
		// A call without a shield keeps the one known, whereas a missing weapon view means empty
		// hands.
		if (shield !== undefined) actor.peerShieldView = shield;
		const type = characterData.weaponType(actor.peerRightView, actor.peerShieldView);
		// Another weapon of the same type swings in the same way, so the sheet can stay.
		if (type === (actor.peerWeaponType ?? 0)) return;
		actor.peerWeaponType = type;
		const swing = actor.peerViews?.attack;
		if (swing) {
			// The figure may be in the middle of the swing, so it goes over to another sheet
			// before this one is destroyed.
			if (actor.material.diffuseTexture === swing) showWalk(actor);
			swing.dispose();
			delete actor.peerViews!.attack;
		}
		// Without this the old request or a recent failure would hold back the sheet for the new
		// weapon.
		delete actor.peerLoads?.attack;
		delete actor.peerRetryAfter?.attack;
		otherPlayers.load(actor, "attack");
	},

	/** Once a frame; times in milliseconds. */
	update(actor: PeerActor, dt: number, now: number, walking: boolean): void {
		if (!otherPlayers.current(actor)) return;
		// Comes before anything about sheets, so bubble and cast bar also work while there is no
		// body to show.
		showMarks(actor, now);
		const motion = actor.peerActionMotion;
		// A motion that is over is cleared before the pose is chosen; it would otherwise be shown
		// for one more frame.
		if (motion && motion.start + motion.duration <= now) actor.peerActionMotion = null;

		const state = poseOf(actor, now, walking);
		otherPlayers.load(actor, state);
		// What they do now is drawn first: most of a crowd stands, which takes least. Then the walk, which stands in for all else.
		if (actor.peerViews![state] || !actor.peerLoads![state]) otherPlayers.load(actor, "walk");
		if (state !== actor.peerState) {
			actor.peerState = state;
			actor.peerTime = 0;
		} else actor.peerTime = (actor.peerTime ?? 0) + Math.max(0, dt);

		const own = actor.peerViews![state];
		// While the pose has no sheet, the walk is shown, or else the idle sheet. With neither of
		// them the mesh stays as it was, hidden if nothing has been shown yet.
		const view = own ?? actor.peerViews!.walk ?? actor.peerViews!.idle;
		if (!view) return;
		const direction = actor.peerDirection ?? 0;
		const held = (actor.bodyState === 1 || actor.bodyState === 2) && state !== "die";
		const column = own && !held ? columnOf(actor, state, now) : 0;
		view.uOffset = column / COLUMNS;
		// Rows run against the direction: 0 is at 7/8 and 7 at 0.
		view.vOffset = (DIRECTIONS - 1 - direction) / DIRECTIONS;
		if (actor.material.diffuseTexture !== view) actor.material.diffuseTexture = view;
		actor.mesh.isVisible = true;

		const scene = actor.peerGame!.scene!;
		// The equipment gets the same direction and column as the body, and the action base of the
		// sheet really shown, so that both stay in step even while the walk stands in.
		equipmentSprites.update(actor, scene, gameAppearance(actor), {
			direction,
			actionBase: view.hvActionBase ?? ACTION_BASES[state],
			frame: column,
			elapsed: now - (actor.peerAttackStart ?? 0),
			duration: actor.peerAttackDuration ?? 0,
		});
	},

	face(actor: PeerActor, point: { x: number; z: number } | null | undefined): void {
		if (!point) return;
		const dx = point.x - actor.mesh.position.x;
		const dz = point.z - actor.mesh.position.z;
		// So close to the point the direction would be chance, and the actor keeps the one it has.
		if (Math.abs(dx) + Math.abs(dz) > 0.01) actor.peerDirection = directionOf(dx, dz);
	},

	speak(actor: PeerActor, text: string): void {
		// Nothing to hang the bubble on without a HUD or head anchor, and text of mere spaces gets
		// no bubble.
		if (!actor.peerGame?.hudAdt || !actor.peerHeadAnchor || !text.trim()) return;
		const { width, lines, height } = textLayout.speech(text);
		// A new line replaces the old one, even if that had time left.
		actor.peerBubble?.dispose();
		const bubble = new Rectangle(`${actor.id}_speech`);
		bubble.widthInPixels = width;
		bubble.heightInPixels = height;
		bubble.background = "#181a20c7";
		bubble.color = "#8b8f99";
		bubble.thickness = 2;
		bubble.cornerRadius = 10;
		const label = textLayout.label(`${actor.id}_speechText`, width - 32, lines.length * LINE, 27, "white", true);
		label.text = lines.join("\n");
		bubble.addControl(label);
		hangBalloon(actor.peerGame.hudAdt, bubble, true);
		actor.peerBubble = bubble;
		const now = clock();
		actor.peerBubbleUntil = now + BUBBLE_LASTS;
		// In a crowd its turn comes only with the next frame but one.
		showMarks(actor, now);
	},

	dispose(actor: PeerActor): void {
		// peerBuild is kept after a dispose, so a second call passes here as well and finds only
		// empty fields; the parser counts the release of one hold once.
		if (!actor.peerBuild) return;
		disposeViews(actor);
		for (const part of ["peerBubble", "peerNameAnchor", "peerHeadAnchor", "peerCastBar"] as const) {
			actor[part]?.dispose();
			actor[part] = null;
		}
		// The fill is a child of the cast bar and went with it in the loop above.
		actor.peerCastFill = null;
		spriteParser.releasePeerBuild(actor.peerBuild);
		actor.peerViews = {};
		// From here on current is false, and sheets still on their way are dropped when they
		// arrive.
		actor.peerGame = null;
	},
};

export type OtherPlayers = typeof otherPlayers;

/**
 * Only forgets the views without freeing them; a caller that still has some must call disposeViews
 * first.
 */
function forgetSheets(actor: PeerActor): void {
	actor.peerViews = {};
	actor.peerLoads = {};
	actor.peerRetryAfter = {};
}

function disposeViews(actor: PeerActor): void {
	for (const view of Object.values(actor.peerViews ?? {})) view.dispose();
}

/** Keeps a body on screen while the sheet that it showed is replaced. */
function showWalk(actor: PeerActor): void {
	actor.material.diffuseTexture = actor.peerViews?.walk ?? actor.peerViews?.idle ?? null;
	if (!actor.material.diffuseTexture) actor.mesh.isVisible = false;
}

/**
 * The order is one of rank: death hides everything, sitting hides a cast, and a cast hides a
 * motion or an attack. Walking shows only when none of these applies.
 */
function poseOf(actor: PeerActor, now: number, walking: boolean): PeerPose {
	if (actor.peerDead) return "die";
	if (actor.peerSitting) return "sit";
	if (now < (actor.peerCastUntil ?? 0)) return "cast";
	if (actor.peerActionMotion) return actor.peerActionMotion.state;
	if ((actor.attackAnimTimer ?? 0) > 0) return "attack";
	return walking ? "walk" : "idle";
}

function columnOf(actor: PeerActor, state: PeerPose, now: number): number {
	const view = actor.peerViews![state];
	// Frames of a deed follow the time since it began, unlike the walk, which follows the time
	// spent in the pose. The defaults serve when start or duration is undefined.
	const once = (start = 0, duration = 300, frames = 5): number =>
		characterFrame(view, actor.peerDirection, now - start, duration, false, frames);
	const motion: ActionMotion | null | undefined = actor.peerActionMotion;
	switch (state) {
		case "walk":
			return characterFrame(view, actor.peerDirection, actor.peerTime, undefined, true, 8);
		case "attack":
			return once(actor.peerAttackStart, actor.peerAttackDuration, 5);
		case "cast":
			return once(actor.peerCastStart, actor.peerCastDuration, 6);
		case "hurt":
		case "pickup":
			return once(motion?.start, motion?.duration, 3);
		// Idle, sit and die keep their first column.
		default:
			return 0;
	}
}

function addMarks(actor: PeerActor, game: PeerWorld): void {
	const anchor = (name: string): TransformNode => {
		const node = new TransformNode(`${actor.id}_${name}`, game.scene!);
		// As children of the mesh the anchors move with the actor, and their absolute position is
		// where the marks belong.
		node.parent = actor.mesh;
		return node;
	};
	actor.peerNameAnchor = anchor("peerNameAnchor");
	actor.peerHeadAnchor = anchor("peerHeadAnchor");
	placeAnchors(actor);
}

const ABOVE_HEAD = 32;
/** Just under the name, which the bar would else cross out. */
const BELOW_NAME = 48;
/**
 * One object for all marks, filled and read again at once in hangBelow, so that nothing is
 * allocated per frame. Its values last only until the next call.
 */
const place = { x: 0, y: 0 };

/** Where it is seen that many units of the HUD below a point of the figure; nowhere while the camera doesn't see it. */
function hangBelow(actor: PeerActor, mark: Rectangle, node: TransformNode, below: number): void {
	const { hudAdt, scene } = actor.peerGame!;
	const { x, y, z } = node.getAbsolutePosition();
	if (!placeOnScreen(hudAdt!, scene!, x, y, z, place)) {
		// Alpha and not isVisible, which showMarks sets by time. The caller sets alpha afresh
		// before each call, so the mark comes back with the camera.
		mark.alpha = 0;
		return;
	}
	mark.leftInPixels = place.x;
	mark.topInPixels = place.y + below;
}

/** Few ever cast in sight. */
function castBarOf(actor: PeerActor): Rectangle {
	const bar = new Rectangle(`${actor.id}_castBar`);
	bar.widthInPixels = CAST_BAR.width;
	bar.heightInPixels = CAST_BAR.height;
	bar.thickness = 1;
	bar.color = "#1c2b1f";
	bar.background = "#0c120ebf";
	bar.isVisible = false;
	bar.isHitTestVisible = false;
	const fill = new Rectangle(`${actor.id}_castFill`);
	fill.widthInPixels = 1;
	fill.heightInPixels = CAST_BAR.height - 2;
	fill.thickness = 0;
	fill.background = "#5fd068";
	// Held to the left, the fill grows to the right; centred, it would grow both ways.
	fill.horizontalAlignment = Control.HORIZONTAL_ALIGNMENT_LEFT;
	bar.addControl(fill);
	hangBalloon(actor.peerGame!.hudAdt!, bar);
	actor.peerCastFill = fill;
	return bar;
}

/** Name and bubble come down to a child's height with its body. */
function placeAnchors(actor: PeerActor): void {
	const scale = characterData.actorScale(actor.peerBuild!.job);
	// Scales about the feet, which are at -STANDING_HEIGHT: a scale of 1 gives back y, and 0.5 a
	// point halfway between the feet and y.
	const height = (y: number): number => -STANDING_HEIGHT + (y + STANDING_HEIGHT) * scale;
	actor.peerNameAnchor?.position.set(0, height(NAME_HEIGHT), 0);
	actor.peerHeadAnchor?.position.set(0, height(HEAD_HEIGHT), 0);
}

function showMarks(actor: PeerActor, now: number): void {
	const bubble = actor.peerBubble;
	if (bubble) {
		const left = (actor.peerBubbleUntil ?? 0) - now;
		bubble.isVisible = left > 0;
		// Full until 600 ms are left, then fading: 300 ms give 0.5. It must come before hangBelow,
		// which may set it to 0.
		bubble.alpha = Math.min(1, Math.max(0, left / BUBBLE_FADES));
		if (bubble.isVisible) hangBelow(actor, bubble, actor.peerHeadAnchor!, -ABOVE_HEAD);
	}
	const casts = now < (actor.peerCastUntil ?? 0) && !actor.peerHideCastBar;
	// The bar is made at the first cast that can be seen, and then kept and merely hidden between
	// casts.
	if (!actor.peerCastBar && !(casts && actor.peerGame?.hudAdt)) return;
	const bar = (actor.peerCastBar ??= castBarOf(actor));
	bar.isVisible = casts;
	if (!bar.isVisible) return;
	bar.alpha = 1;
	hangBelow(actor, bar, actor.peerNameAnchor!, BELOW_NAME);
	// A missing or zero duration counts as 1 ms, which avoids a division by zero. After 500 of
	// 2000 ms done is 0.25, and 118 * 0.25 = 29.5 is rounded to a width of 30.
	const done = Math.min(1, (now - (actor.peerCastStart ?? 0)) / Math.max(1, actor.peerCastDuration ?? 0));
	actor.peerCastFill!.widthInPixels = Math.max(1, Math.round(CAST_BAR.fill * done));
}

function gameAppearance(actor: PeerActor): Appearance {
	const game = actor.peerGame!;
	const { job, jobId, gender, hairStyle, hairColor } = actor.peerBuild!;
	// Sex, hair and job come from the build, so they agree with the body being shown, while
	// weapon, shield and headgear are read from the server's record each time. Without a record
	// they are 0.
	const record = game.serverEntities?.get(actor.serverId ?? 0);
	return {
		jobId,
		job,
		gender: gender as string,
		hair: hairStyle ?? 0,
		hairColor: hairColor ?? 0,
		weapon: record?.weapon ?? 0,
		weaponType: actor.peerWeaponType ?? 0,
		shield: record?.shield ?? 0,
		headTop: record?.headTop ?? 0,
		headMid: record?.headMid ?? 0,
		headBottom: record?.headBottom ?? 0,
		clothColor: record?.clothColor ?? 0,
		cartType: game.serverActorCartType?.(actor.serverId ?? 0, record) ?? 0,
	};
}
