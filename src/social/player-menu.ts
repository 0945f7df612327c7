// The menu that opens under a finger held on another player: whatever can be done for them or with them. Each feature
// brings its own buttons (`forPlayer`); a press that is short stays a tap.

import type { Scene } from "../engine/core";
import type { Rectangle } from "../engine/gui";
import type { Actor } from "../game/actors";
import type { Feature } from "../game/features";
import type { Gameplay } from "../game/gameplay";
import type { Tap } from "../game/input";
import { PLAYER } from "../net/unit-kinds";
import { button } from "../panels/parts";
import { socialWindow } from "../panels/window";
import { clock } from "../shell/clock";
import type { Stamp } from "../shell/era";

type PlayerDeed = NonNullable<Feature["forPlayer"]>[number];
type Player = Parameters<PlayerDeed["does"]>[0];

declare module "../game/gameplay" {
	interface Gameplay {
		playerMenu: Rectangle | null;
		showPlayerMenu(player: Actor | null | undefined): void;
	}
}

/** The finger that rests on somebody. */
interface Press {
	player: Player;
	pointer: number;
	scene: Scene;
	down: Tap;
	/**
	 * Taken when the finger comes down and asked again at the end; if it says false then, the
	 * press comes to nothing.
	 */
	counts: Stamp;
	timer: ReturnType<typeof setTimeout>;
}

/** From top to bottom; what isn't named here follows. */
const ORDER = ["trade", "party", "guild", "whisper", "friend", "family", "info"];

const LONG = 500;
/** In the scene's pixels; a finger never rests quite still. */
const STILL = 14;
const SIZE = { width: 900, height: 940 };
const TITLE = { top: -400, width: 790, height: 35 };
/** The first button and the way out, and how far one is from the next. */
const FIRST = { top: -318, width: 760, height: 66 };
const LAST = { ...FIRST, top: 390 };
/**
 * Eight buttons fit above the way out: the eighth is at -318 + 7 * 88 = 298, while a ninth would
 * be at 386 and lie on `LAST` at 390.
 */
const STEP = 88;

export function installPlayerMenu(game: Gameplay): void {
	let player: Player | undefined;
	// One press at a time. Whoever ends it takes a copy first, because `cancelPlayerPress` clears
	// it together with its timer.
	let press: Press | undefined;

	// Looks for the very object, so somebody who left and came back as a new one no longer counts.
	const canBeMet = (one: Actor | null | undefined): one is Player =>
		Boolean(one && game.monsters.includes(one) && one.serverKind === PLAYER && !one.isDead && game.socialReady());

	const mayDo = ({ mayDo: may }: PlayerDeed): boolean => !may || may(player!);

	const placeOf = ({ id }: PlayerDeed): number => (ORDER.includes(id) ? ORDER.indexOf(id) : ORDER.length);
	// `flatMap` gives a new array, so sorting leaves the features' own lists alone. Deeds with the
	// same place, such as all those not in `ORDER`, keep the order in which the features brought
	// them.
	const deeds = (): PlayerDeed[] =>
		game.features.flatMap(({ forPlayer = [] }) => forPlayer).sort((one, other) => placeOf(one) - placeOf(other));

	// Checks again, as the player may have fallen or gone since the menu opened. With `evenFallen`
	// it is enough that messages can be sent. If the deed can't be done, `waits` keeps the menu
	// open; otherwise it closes with nothing done.
	function act({ does, evenFallen, waits }: PlayerDeed): void {
		const whom = player;
		const can = evenFallen ? game.messagingReady() : canBeMet(whom);
		if (waits && !can) return;
		window.close();
		if (can) does(whom!);
	}

	const window = socialWindow(
		game,
		"playerMenu",
		() => ({
			title: `PEMAIN: ${player?.name || "Pemain"}`,
			titleAt: TITLE,
			parts: deeds().map((deed, index) => {
				const at = { ...FIRST, top: FIRST.top + index * STEP };
				return button(`playerMenu_${deed.id}`, deed.label, () => act(deed), mayDo(deed), { at, wide: true });
			}),
			out: { at: LAST },
		}),
		{ ...SIZE, closed: () => game.cancelPlayerPress?.() },
	);

	game.showPlayerMenu = (whom) => {
		// A menu already open goes first, even if the new one then can't open. `player` has to be
		// set before `window.open`, since the title and `mayDo` read it.
		window.close();
		if (!canBeMet(whom) || game.isAnyModalOpen()) return;
		player = whom;
		window.open();
	};

	/** `isDown`: the finger still rests there. Otherwise it has just gone, and only others could be in the way. */
	function playerPressValid({ player: whom, pointer, scene, counts }: Press, isDown: boolean): boolean {
		// Any other finger spoils the press. The own one is looked for only while it should be
		// down, because the world has already removed it when `endPlayerPress` runs.
		const isElsewhere = [...game.activePointers.keys()].some((id) => id !== pointer);
		const isBusy =
			game.isPinching || game.isDraggingItem || game.isAnyModalOpen() || globalThis.activeGUIPointers?.size;
		const isAiming = game.pendingSkillTarget || game.serverSkillMenu || game.skillCast;
		if (isElsewhere || isBusy || isAiming || (isDown && !game.activePointers.has(pointer))) return false;
		return counts() && game.scene === scene && canBeMet(whom);
	}

	function openFor(whom: Player): void {
		game.lastMonsterTap = null;
		game.cancelAutoAttack();
		game.cancelServerWalkRoute();
		game.showPlayerMenu(whom);
	}

	game.cancelPlayerPress = () => {
		clearTimeout(press?.timer);
		press = undefined;
	};

	game.beginPlayerPress = (whom, pointer, scene, down) => {
		game.cancelPlayerPress!();
		// A timer always runs after `begin` has returned, and cancelling clears it, so `press` is
		// set here. It is dropped before the menu opens, so that lifting the finger afterwards
		// does nothing more.
		const hold = (): void => {
			const held = press!;
			game.cancelPlayerPress!();
			if (playerPressValid(held, true)) openFor(held.player);
		};
		// Takes off the time that passed before the world heard of the finger: 150 ms late leaves
		// 350. A negative delay runs at the next chance.
		const timer = setTimeout(hold, LONG - (clock() - down.time));
		press = { player: whom as Player, pointer, scene, down, counts: game.stampServerMap(), timer };
		// The finger may have moved on before this was called, so its present place is checked at
		// once.
		game.movePlayerPress!(pointer, scene.pointerX, scene.pointerY);
	};

	// Once beyond `STILL` the press is gone for good; coming back doesn't revive it.
	game.movePlayerPress = (pointer, x, y) => {
		if (press?.pointer === pointer && Math.hypot(x - press.down.x, y - press.down.y) > STILL) game.cancelPlayerPress!();
	};

	game.endPlayerPress = (pointer, { x, y, time }) => {
		// The last place counts too: a finger lifted too far away loses its press here, and the
		// next line returns.
		game.movePlayerPress!(pointer, x, y);
		if (press?.pointer !== pointer) return;
		const ended = press;
		game.cancelPlayerPress!();
		if (!playerPressValid(ended, false)) return;
		// Goes by the finger's own times, not the clock. A long press whose timer was late still
		// opens the menu, and a short one heard of late stays a tap.
		if (time - ended.down.time >= LONG) openFor(ended.player);
		else game.handleMonsterTap(ended.player, time);
	};

	game.addFeature({
		forPlayer: [
			{
				id: "info",
				label: "Info pemain",
				does({ name, serverClass, guildId }) {
					// Falls back from the job's name to its label and then to its number, as in
					// Job #7. A guild id of 0 is filtered out below.
					const told = globalThis.HV_BETA_JOBS?.[serverClass];
					const job = told?.name || told?.label || `Job #${serverClass}`;
					const facts = [name || "Pemain", job, guildId && `Guild ID ${guildId}`];
					game.tell(facts.filter(Boolean).join(" · "));
				},
			},
		],
		hears: { partyLeader: window.close, partyLeave: window.close, guildState: window.close },
		unitGone(gone) {
			// Only the departure of the pressed player has to end the press here, but the menu
			// closes whoever goes.
			if (press?.player === gone) game.cancelPlayerPress!();
			window.close();
		},
	});
}
