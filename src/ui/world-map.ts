// The map of the whole world: cities, and where one is. It is zoomed with two fingers or the buttons, and moved with one.

import { PointerEventTypes } from "../engine/core";
import { Container, Control, Image, pointerIdOf, Rectangle, TextBlock } from "../engine/gui";
import { pixelsPerUnit } from "../engine/projection";
import type { Gameplay } from "../game/gameplay";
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
		wmActivePointers: Map<number, { x: number; y: number }>;
		wmStartPinchDist: number | null;
		wmStartZoom: number;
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

export function spotOf(map: string): Spot {
	const field = entryOf(FIELDS, map);
	if (field) return field;
	const region = REGIONS.find(([prefix]) => map.startsWith(prefix));
	const [, x, y] = entryOf(CITIES, map) ?? CITIES[region?.[1] ?? "dovezave"]!;
	return [x, y];
}

const onPicture = ([x, y]: Spot): Spot => [Math.round(x * WIDTH - WIDTH / 2), Math.round(y * HEIGHT - HEIGHT / 2)];

export interface MapView {
	zoom: number;
	panX: number;
	panY: number;
}

/** Keeps the picture on the screen; shown whole, it sits in the middle. */
export function clampView({ zoom, panX, panY }: MapView): MapView {
	const near = Math.min(CLOSEST, Math.max(1, zoom));
	if (near <= 1.05) return { zoom: near, panX: 0, panY: 0 };
	const farX = Math.round((WIDTH * near - 1000) / 2);
	const farY = Math.round((HEIGHT * near - 700) / 2);
	return {
		zoom: near,
		panX: Math.min(farX, Math.max(-farX, panX)),
		panY: Math.min(farY, Math.max(-farY, panY)),
	};
}

function box(name: string, width: number, height: number, look: Partial<Rectangle>): Rectangle {
	const made = new Rectangle(name);
	made.widthInPixels = width;
	made.heightInPixels = height;
	made.isHitTestVisible = false;
	return Object.assign(made, look);
}

export function installWorldMap(game: Gameplay): void {
	game.worldMapModal = null;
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

	game.setupWorldMapModal = () => {
		if (!game.hudAdt || game.worldMapModal) return;
		const modal = new Rectangle("worldMapModal");
		Object.assign(modal, { background: "#000000", thickness: 0, isPointerBlocker: true, isVisible: false });
		// Above the character's name, which follows it over the HUD.
		modal.zIndex = 1;
		const viewport = new Rectangle("worldMapViewport");
		Object.assign(viewport, { background: "#000000", thickness: 0, isPointerBlocker: true, forceClip: true });
		const content = new Container("worldMapContent");
		content.widthInPixels = WIDTH;
		content.heightInPixels = HEIGHT;
		content.isHitTestVisible = false;
		const picture = new Image("worldMapPicture", "app:///assets/hv/minimaps/worldmap.png");
		picture.stretch = Image.STRETCH_FILL;
		const pins = new Container("worldMapPins");
		pins.isHitTestVisible = false;
		content.addControl(picture);
		content.addControl(pins);
		viewport.addControl(content);
		modal.addControl(viewport);
		game.worldMapModal = modal;
		game.wmViewport = viewport;
		game.wmMapContent = content;
		game.wmPinLayer = pins;
		for (const city of Object.values(CITIES)) pinCity(game, pins, ...city);
		game.youAreHereBadge = badge(game, pins);
		modal.addControl(controls(game));
		followFingers(game, viewport);
		game.hudAdt.addControl(modal);
	};

	game.showWorldMap = () => {
		if (!game.worldMapModal || !game.youAreHereBadge) return;
		game.worldMapModal.isVisible = true;
		const [x, y] = onPicture(spotOf(game.currentMap || "dovezave"));
		game.youAreHereBadge.leftInPixels = x;
		game.youAreHereBadge.topInPixels = y - 20;
	};

	game.hideWorldMap = () => {
		if (game.worldMapModal) game.worldMapModal.isVisible = false;
		game.wmActivePointers.clear();
		game.wmIsPinching = false;
		game.wmStartPinchDist = null;
	};
}

function pinCity(game: Gameplay, layer: Container, label: string, nx: number, ny: number): void {
	const [x, y] = onPicture([nx, ny]);
	const color = "#38bdf8";
	const pin = box(`pin${label}`, 12, 12, { background: color, color: "#ffffff", thickness: 1, cornerRadius: 6 });
	pin.leftInPixels = x;
	pin.topInPixels = y;
	const width = Math.round(label.length * 16 + 28);
	const sign = box(`sign${label}`, width, 34, { background: "#0b1324dd", color, thickness: 1, cornerRadius: 6 });
	sign.leftInPixels = x;
	sign.topInPixels = y - 24;
	const text = new TextBlock(`name${label}`);
	text.color = "#ffffff";
	game.applyDIYCenter(text, label, 27, width);
	sign.addControl(text);
	layer.addControl(pin);
	layer.addControl(sign);
}

function badge(game: Gameplay, layer: Container): Rectangle {
	const made = box("youAreHere", 240, 38, {
		background: "#f59e0bee",
		color: "#ffffff",
		thickness: 2,
		cornerRadius: 8,
	});
	const text = new TextBlock("youAreHereText");
	text.color = "#0f172a";
	game.applyDIYCenter(text, "* YOU ARE HERE", 27, 240);
	made.addControl(text);
	layer.addControl(made);
	return made;
}

function controls(game: Gameplay): Container {
	const group = new Container("worldMapControls");
	Object.assign(group, {
		width: "200px",
		height: "62px",
		left: "24px",
		top: "24px",
		horizontalAlignment: Control.HORIZONTAL_ALIGNMENT_LEFT,
		verticalAlignment: Control.VERTICAL_ALIGNMENT_TOP,
		isPointerBlocker: true,
	});
	const zoomBy = (step: number) => () => changeView(game, { zoom: Math.round((game.wmZoom + step) * 10) / 10 });
	const buttons = [
		["-", "#1e293bcc", "#38bdf8", zoomBy(-STEP)],
		["+", "#1e293bcc", "#38bdf8", zoomBy(STEP)],
		["X", "#dc2626ee", "#ffffff", () => game.hideWorldMap()],
	] as const;
	buttons.forEach(([label, background, color, action], index) => {
		const button = box(`worldMap${label}`, 56, 56, { background, color, thickness: 2, cornerRadius: 10 });
		button.isHitTestVisible = true;
		button.isPointerBlocker = true;
		button.leftInPixels = index * 68;
		button.horizontalAlignment = Control.HORIZONTAL_ALIGNMENT_LEFT;
		const text = new TextBlock(`worldMap${label}Text`);
		text.color = color;
		game.applyDIYCenter(text, label, 28, 56);
		button.addControl(text);
		game.bindTouchButton(button, action);
		group.addControl(button);
	});
	return group;
}

function changeView(game: Gameplay, change: Partial<MapView>): void {
	const content = game.wmMapContent;
	if (!content) return;
	const view = clampView({ zoom: game.wmZoom, panX: game.wmPanX, panY: game.wmPanY, ...change });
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
		const [first, second] = fingers.values();
		return first && second ? Math.hypot(first.x - second.x, first.y - second.y) : 0;
	};
	const down = (id: number, at: { x: number; y: number }): void => {
		fingers.set(id, at);
		if (fingers.size >= 2) {
			game.wmStartPinchDist = span();
			game.wmStartZoom = game.wmZoom;
			game.wmIsPinching = true;
		} else {
			held.x = at.x - game.wmPanX;
			held.y = at.y - game.wmPanY;
		}
	};
	const move = (id: number, at: { x: number; y: number }): void => {
		if (!fingers.has(id)) return;
		fingers.set(id, at);
		if (fingers.size >= 2 && game.wmStartPinchDist) {
			const distance = span();
			if (distance > 5) changeView(game, { zoom: (game.wmStartZoom * distance) / game.wmStartPinchDist });
		} else if (fingers.size === 1 && !game.wmIsPinching) {
			changeView(game, { panX: Math.round(at.x - held.x), panY: Math.round(at.y - held.y) });
		}
	};
	const lift = (id: number): void => {
		fingers.delete(id);
		if (fingers.size < 2) game.wmStartPinchDist = null;
		if (!fingers.size) game.wmIsPinching = false;
	};
	const scene = game.scene!;
	const place = (): { x: number; y: number } => {
		const unit = pixelsPerUnit(game.hudAdt!);
		return { x: scene.pointerX / unit, y: scene.pointerY / unit };
	};
	viewport.onPointerDownObservable.add((_, state) => down(pointerIdOf(state), place()));
	scene.onPrePointerObservable.add(({ type, event }) => {
		if (!fingers.size) return;
		const id = (event as PointerEvent).pointerId ?? 0;
		if (type === PointerEventTypes.POINTERDOWN && !fingers.has(id)) down(id, place());
		else if (type === PointerEventTypes.POINTERMOVE) move(id, place());
		else if (type === PointerEventTypes.POINTERUP || event.type === "pointercancel") lift(id);
	});
}
