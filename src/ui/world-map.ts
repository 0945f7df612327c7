// The map of the whole world: cities, and where one is. It is zoomed with two fingers or the buttons, and moved with one
// finger.

import { PointerEventTypes } from "../engine/core";
import { Container, Image, pointerIdOf, type Rectangle } from "../engine/gui";
import { pixelsPerUnit } from "../engine/projection";
import type { Gameplay } from "../game/gameplay";
import { isSlim, SLIM_WIDTH, THUMB } from "../kit/slim";
import {
	box,
	centredLine,
	type Look,
	onScreenSize,
	type Place,
	panel,
	picture,
	place,
	squeeze,
	standByShape,
	widthOf,
} from "../kit/window-kit";
import { BLUE } from "../shell/colors";
import { entryOf } from "../shell/entry-of";

declare module "../game/gameplay" {
	interface Gameplay {
		worldMapModal: Rectangle | null;
		wmViewport: Rectangle | null;
		wmMapContent: Container | null;
		wmPinLayer: Container | null;
		youAreHereBadge: Rectangle | null;
		mapBaseW: number;
		mapBaseH: number;
		wmZoom: number;
		/** The content's offset from the screen's middle. */
		wmPanX: number;
		wmPanY: number;
		/**
		 * By pointer id, in units of the GUI and not in screen pixels. The order in which fingers
		 * came decides which two make the pinch.
		 */
		wmActivePointers: Map<number, { x: number; y: number }>;
		/**
		 * Null while there are fewer than two fingers.
		 */
		wmStartPinchDist: number | null;
		wmStartZoom: number;
		/**
		 * Stays true until the last finger is lifted, so the one left over from a pinch doesn't
		 * drag the picture.
		 */
		wmIsPinching: boolean;
		setupWorldMapModal(): void;
		showWorldMap(): void;
		hideWorldMap(): void;
	}
}

type Spot = readonly [x: number, y: number];

const WIDTH = 1250;
const HEIGHT = 1000;
const CLOSEST = 4;
const STEP = 0.4;
const BADGE: Look = { fill: "#f59e0bee", border: "#ffffff", line: 2, round: 8 };

/** Places on the picture, as shares of its width and height. */
const CITIES: Record<string, readonly [label: string, x: number, y: number]> = {
	dovezave: ["Dovezave", 0.531, 0.586],
	izlude: ["Izlude", 0.594, 0.615],
	geffen: ["Geffen", 0.359, 0.508],
	morocc: ["Morocc", 0.375, 0.762],
	payon: ["Payon", 0.625, 0.723],
	alberta: ["Alberta", 0.766, 0.752],
	aldebaran: ["Al De Baran", 0.531, 0.352],
	yuno: ["Yuno", 0.391, 0.254],
	xmas: ["Lutie", 0.664, 0.176],
};

const FIELDS: Record<string, Spot> = {
	prt_fild00: [0.531, 0.49],
	prt_fild01: [0.531, 0.535],
	prt_fild04: [0.485, 0.535],
	prt_fild05: [0.485, 0.586],
	prt_fild06: [0.485, 0.635],
	prt_fild07: [0.485, 0.68],
	prt_fild08: [0.531, 0.635],
	gef_fild00: [0.359, 0.46],
	gef_fild01: [0.315, 0.508],
	gef_fild02: [0.405, 0.508],
	gef_fild04: [0.359, 0.555],
	moc_fild01: [0.42, 0.762],
	moc_fild07: [0.375, 0.715],
	moc_fild12: [0.375, 0.81],
	pay_fild01: [0.58, 0.723],
	pay_fild08: [0.625, 0.77],
	yuno_fild01: [0.391, 0.3],
	yuno_fild02: [0.435, 0.254],
	yuno_fild03: [0.345, 0.254],
	yuno_fild04: [0.391, 0.21],
};

/** Which city a map belongs to, by the beginning of its name. */
const REGIONS: readonly (readonly [prefix: string, city: string])[] = [
	["prt_", "dovezave"],
	["gef_", "geffen"],
	["moc_", "morocc"],
	["pay_", "payon"],
	["yuno_", "yuno"],
];

/**
 * The most exact answer wins: a field of its own, then a city of that name, then the city of its
 * region, and Dovezave for the rest. "moc_ruins" is neither field nor city, but begins with "moc_"
 * and so gets Morocc's 0.375, 0.762.
 */
export function spotOf(map: string): Spot {
	const field = entryOf(FIELDS, map);
	if (field) return field;
	const region = REGIONS.find(([prefix]) => map.startsWith(prefix));
	const [, x, y] = entryOf(CITIES, map) ?? CITIES[region?.[1] ?? "dovezave"]!;
	return [x, y];
}

/**
 * Turns shares counted from the top left corner into offsets from the picture's middle, where
 * controls are placed from. Dovezave at 0.531, 0.586 gives 38.75 and 86, so [39, 86].
 */
const onPicture = ([x, y]: Spot): Spot => [Math.round(x * WIDTH - WIDTH / 2), Math.round(y * HEIGHT - HEIGHT / 2)];

const SIGN_ABOVE = 24;
const HERE = { width: 240, height: 38 };
const HERE_ABOVE = 20;

/** Where the badge stands for a map: above its point. */
export function badgeSpot(map: string): Spot {
	// Dovezave's point [39, 86] puts the badge at [39, 66].
	const [x, y] = onPicture(spotOf(map));
	return [x, y - HERE_ABOVE];
}

interface MapView {
	zoom: number;
	panX: number;
	panY: number;
}

/** Keeps the picture on the screen; shown whole, it sits in the middle. A phone held upright never shows it whole. */
export function clampView({ zoom, panX, panY }: MapView, slim = false): MapView {
	const near = Math.min(CLOSEST, Math.max(1, zoom));
	// At zoom 1 the limits below would still leave 125 to each side and 150 up and down, so the
	// middle has to be forced here.
	if (near <= 1.05 && !slim) return { zoom: near, panX: 0, panY: 0 };
	// The picture may move by half of what sticks out of the view. At zoom 2 on a wide screen that
	// is (2500 - 1000) / 2 = 750 to each side and (2000 - 700) / 2 = 650 up and down.
	const farX = Math.round((WIDTH * near - (slim ? SLIM_WIDTH : 1000)) / 2);
	// On a slim screen at zoom 1 the picture is lower than the view, which would give -150.
	// Without the 0 the two limits would change places and push the picture off the middle.
	const farY = Math.max(0, Math.round((HEIGHT * near - (slim ? 1300 : 700)) / 2));
	return {
		zoom: near,
		panX: Math.min(farX, Math.max(-farX, panX)),
		panY: Math.min(farY, Math.max(-farY, panY)),
	};
}

export function installWorldMap(game: Gameplay): void {
	game.worldMapModal = null;
	// Closing goes through `hideWorldMap` because hiding the modal alone would leave fingers and a
	// pinch behind.
	game.addFeature({ windows: { worldMapModal: { close: () => game.hideWorldMap() } } });
	game.wmViewport = null;
	game.wmMapContent = null;
	game.wmPinLayer = null;
	game.youAreHereBadge = null;
	game.mapBaseW = WIDTH;
	game.mapBaseH = HEIGHT;
	game.wmZoom = 1;
	game.wmPanX = 0;
	game.wmPanY = 0;
	game.wmActivePointers = new Map();
	game.wmStartPinchDist = null;
	game.wmStartZoom = 1;
	game.wmIsPinching = false;

	/** Its picture is read when somebody looks at it. */
	let art: Image | undefined;

	game.setupWorldMapModal = () => {
		// Needs the HUD and builds once. A second run would add the scene's pointer listener
		// again, and with it a second hand on the same gesture.
		if (!game.hudAdt || game.worldMapModal) return;
		const modal = panel("worldMapModal", {}, { fill: "#000000" });
		modal.isVisible = false;
		// Above the character's name, which follows it over the HUD.
		modal.zIndex = 1;
		const viewport = panel("worldMapViewport", {}, { fill: "#000000" });
		viewport.forceClip = true;
		const content = place(new Container("worldMapContent"), { width: WIDTH, height: HEIGHT });
		content.isHitTestVisible = false;
		art = picture("worldMapPicture", null, {});
		art.stretch = Image.STRETCH_FILL;
		const pins = new Container("worldMapPins");
		// The picture goes in before the pins, which are drawn over it.
		content.addControl(art);
		content.addControl(pins);
		viewport.addControl(content);
		modal.addControl(viewport);
		game.worldMapModal = modal;
		game.wmViewport = viewport;
		game.wmMapContent = content;
		game.wmPinLayer = pins;
		for (const city of Object.values(CITIES)) pinCity(pins, ...city);
		game.youAreHereBadge = sign("youAreHere", "* YOU ARE HERE", HERE, BADGE, "#0f172a");
		// Added after the cities, so the badge covers their signs where they meet.
		pins.addControl(game.youAreHereBadge);
		// The marks lie over the viewport, and a drag can begin only if the viewport itself gets
		// the finger.
		for (const mark of pins.children) mark.isHitTestVisible = false;
		modal.addControl(controls(game));
		// A phone that is turned shows more of it, or less.
		onScreenSize(game.hudAdt, () => changeView(game, {}));
		followFingers(game, viewport);
		game.hudAdt.addControl(modal);
	};

	game.showWorldMap = () => {
		const { worldMapModal: modal, youAreHereBadge: badge } = game;
		// Before `setupWorldMapModal` has run there is nothing to show, and the call does nothing.
		if (!modal || !badge) return;
		game.openInPlace("worldMapModal", () => {
			if (art) art.source = "app:///assets/hv/minimaps/worldmap.png";
			modal.isVisible = true;
			const [x, y] = badgeSpot(game.currentMap || "dovezave");
			badge.leftInPixels = x;
			badge.topInPixels = y;
			// The content is scaled about its middle, so a point at x stands at x times the zoom,
			// and the opposite pan brings it to the middle of the screen. At zoom 2 the badge at
			// [39, 66] asks for a pan of -78, -132. A wide screen keeps the view it had when the
			// map was last closed.
			if (isSlim(widthOf(game.hudAdt))) changeView(game, { panX: -x * game.wmZoom, panY: -y * game.wmZoom });
		});
	};

	game.hideWorldMap = () => {
		if (game.worldMapModal) game.worldMapModal.isVisible = false;
		// Fingers still down are forgotten, so their further moves don't shift a hidden map. The
		// map object must be emptied and not replaced, because `followFingers` holds on to it.
		game.wmActivePointers.clear();
		game.wmIsPinching = false;
		game.wmStartPinchDist = null;
	};
}

function pinCity(layer: Container, label: string, nx: number, ny: number): void {
	const [x, y] = onPicture([nx, ny]);
	const pin = { x, y, width: 12, height: 12 };
	layer.addControl(box(`pin${label}`, pin, { fill: BLUE, border: "#ffffff", line: 1, round: 6 }));
	// Grows with the letters: "Payon" gets 5 * 16 + 28 = 108, "Al De Baran" 204.
	const width = Math.round(label.length * 16 + 28);
	const look = { fill: "#0b1324dd", border: BLUE, line: 1, round: 6 };
	layer.addControl(sign(`sign${label}`, label, { x, y: y - SIGN_ABOVE, width, height: 34 }, look, "#ffffff"));
}

function sign(name: string, text: string, at: Place & { width: number }, look: Look, ink: string): Rectangle {
	const made = box(name, at, look);
	const words = centredLine(`${name}Text`, text, at.width, 27, ink);
	squeeze(words, at.width - 20, 0.5);
	made.addControl(words);
	return made;
}

function controls(game: Gameplay): Container {
	const group = new Container("worldMapControls");
	const at = { left: 24, top: 24, width: 200, height: 62 };
	// The buttons are 56 across, so this scale makes them as large as THUMB. The HUD must exist by
	// now, which `setupWorldMapModal` has checked.
	standByShape(game.hudAdt!, [[group, at, { ...at, scale: THUMB / 56 }]]);
	group.isPointerBlocker = true;
	// Rounds to one decimal, so the buttons come back to even steps after a pinch: from 1.37, "+"
	// gives 1.77 and so 1.8. Going past either end is left to `clampView`, which turns 0.6 into 1.
	const zoomBy = (step: number) => () => changeView(game, { zoom: Math.round((game.wmZoom + step) * 10) / 10 });
	const buttons = [
		["-", "#1e293bcc", BLUE, zoomBy(-STEP)],
		["+", "#1e293bcc", BLUE, zoomBy(STEP)],
		["X", "#dc2626ee", "#ffffff", () => game.hideWorldMap()],
	] as const;
	buttons.forEach(([label, fill, color, action], index) => {
		// Buttons of 56 with gaps of 12: the three take 192 of the group's 200.
		const at = { left: index * 68, width: 56, height: 56 };
		const button = panel(`worldMap${label}`, at, { fill, border: color, line: 2, round: 10 });
		button.addControl(centredLine(`worldMap${label}Text`, label, 56, 28, color));
		game.bindTouchButton(button, action);
		group.addControl(button);
	});
	return group;
}

function changeView(game: Gameplay, change: Partial<MapView>): void {
	const content = game.wmMapContent;
	if (!content) return;
	// What the change leaves out stays as it is, so an empty change merely applies the limits of
	// the present screen. Pan isn't scaled along with the zoom but only cut: 750 at zoom 2 becomes
	// 375 at 1.4 on a wide screen.
	const wanted = { zoom: game.wmZoom, panX: game.wmPanX, panY: game.wmPanY, ...change };
	const view = clampView(wanted, isSlim(widthOf(game.hudAdt)));
	game.wmZoom = view.zoom;
	game.wmPanX = view.panX;
	game.wmPanY = view.panY;
	content.scaleX = view.zoom;
	content.scaleY = view.zoom;
	content.leftInPixels = view.panX;
	content.topInPixels = view.panY;
}

/**
 * The GUI tells a control only of the first finger on it, so that one begins the gesture and the scene's own events,
 * which come before the GUI's, carry it on.
 */
function followFingers(game: Gameplay, viewport: Rectangle): void {
	const fingers = game.wmActivePointers;
	/** Where the finger would be if the picture had not been moved. */
	const held = { x: 0, y: 0 };
	const span = (): number => {
		// The two that came first make the pinch; a third finger doesn't alter the distance.
		const [first, second] = fingers.values();
		return first && second ? Math.hypot(first.x - second.x, first.y - second.y) : 0;
	};
	const down = (id: number, at: { x: number; y: number }): void => {
		fingers.set(id, at);
		if (fingers.size >= 2) {
			// A further finger starts the pinch afresh from the zoom reached so far, so the
			// picture doesn't jump.
			game.wmStartPinchDist = span();
			game.wmStartZoom = game.wmZoom;
			game.wmIsPinching = true;
		} else {
			// A finger at 300 with a pan of 40 is held at 260; once it has moved to 350, the pan
			// is 90.
			held.x = at.x - game.wmPanX;
			held.y = at.y - game.wmPanY;
		}
	};
	const move = (id: number, at: { x: number; y: number }): void => {
		if (!fingers.has(id)) return;
		fingers.set(id, at);
		// Two fingers on the same point give a starting distance of 0, which is refused here
		// before it could be divided by.
		if (fingers.size >= 2 && game.wmStartPinchDist) {
			const distance = span();
			// Measured against the start of the pinch and not the last move, so rounding doesn't
			// add up: 200 growing to 300 turns a zoom of 1.4 into 2.1. Fingers 5 or less apart are
			// passed over.
			if (distance > 5) changeView(game, { zoom: (game.wmStartZoom * distance) / game.wmStartPinchDist });
		} else if (fingers.size === 1 && !game.wmIsPinching) {
			changeView(game, { panX: Math.round(at.x - held.x), panY: Math.round(at.y - held.y) });
		}
	};
	const lift = (id: number): void => {
		fingers.delete(id);
		if (fingers.size < 2) game.wmStartPinchDist = null;
		// If the pinch ended with its second finger, the last one would drag from a `held` taken
		// before the pinch, and the picture would leap.
		if (!fingers.size) game.wmIsPinching = false;
	};
	const scene = game.scene!;
	const place = (): { x: number; y: number } => {
		// The scene counts in pixels and the pan in GUI units. The ratio is asked for each time,
		// since the screen may have changed.
		const unit = pixelsPerUnit(game.hudAdt!);
		return { x: scene.pointerX / unit, y: scene.pointerY / unit };
	};
	viewport.onPointerDownObservable.add((_, state) => down(pointerIdOf(state), place()));
	scene.onPrePointerObservable.add(({ type, event }) => {
		// A gesture begins only on the viewport, so a press on a button moves nothing. Once it has
		// begun, another finger joins wherever it lands.
		if (!fingers.size) return;
		const id = (event as PointerEvent).pointerId ?? 0;
		if (type === PointerEventTypes.POINTERDOWN && !fingers.has(id)) down(id, place());
		else if (type === PointerEventTypes.POINTERMOVE) move(id, place());
		else if (type === PointerEventTypes.POINTERUP || event.type === "pointercancel") lift(id);
	});
}
