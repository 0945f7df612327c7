// One decoded image and one load for each address, however many image controls show it. The outcome of a load belongs
// to the entry that started it: a control that has moved on never hears of it, and a failed address is read afresh when
// it is asked for again.

import { EngineStore } from "@babylonjs/core/Engines/engineStore";
import type { IImage } from "@babylonjs/core/Engines/ICanvas";
import { Tools } from "@babylonjs/core/Misc/tools";
import { Image } from "@babylonjs/gui/2D/controls/image";

const SKILL_ICONS = "app:///assets/hv/skills/";
const BASIC_SKILL_ICON = `${SKILL_ICONS}nv_basic.png`;
const SVG = /\.svg([?#].*)?$/i;
/** Pixels across. A browser unpacks a picture when it is first painted, and the game stands still while it is a large one. */
const LARGE = 250;

type Outcome = (succeeded: boolean) => void;

interface Entry {
	img: IImage;
	timesUsed: number;
	loaded: boolean;
	failed: boolean;
	/** Its load has begun. A phone's pictures don't tell their address. */
	asked: boolean;
	waitingForLoadCallback: Outcome[];
}

/** What the GUI layer keeps in an image control, and what we add. */
interface ImageControl {
	source: string | null;
	referrerPolicy?: string;
	_host?: { getScene(): { getEngine(): CanvasMaker } | null };
	_urlRewriter?: (address: string) => string;
	_source: string | null;
	_loaded: boolean;
	_domImage: IImage;
	_imageDataCache: { data: unknown };
	_onImageLoaded(): void;
	_removeCacheUsage(address: string | null): void;
	dispose(): void;
	/** The entry whose image it shows, and the address under which it took it. */
	_shown?: { entry: Entry; address: string };
	_waiter?: { entry: Entry; told: Outcome };
	_gone?: boolean;
}

interface CanvasMaker {
	createCanvasImage(): IImage;
}

const cache = Image.SourceImgCache as unknown as Map<string, Entry>;

const isReady = (image: IImage): boolean =>
	image.width > 0 && image.height > 0 && (image as { complete?: boolean }).complete !== false;

function report(event: "image-not-ready" | "image-error", address: string): void {
	const route = address
		.replace(/[?#].*$/s, "")
		.replace(/^.*\//s, "")
		.slice(0, 80);
	globalThis.HV_Diagnostics?.record({ event, route });
}

function startEntry(engine: CanvasMaker, address: string): Entry {
	const img = engine.createCanvasImage();
	const entry: Entry = { img, timesUsed: 0, loaded: false, failed: false, asked: false, waitingForLoadCallback: [] };
	if (address) {
		cache.set(address, entry);
		img.onload = () => {
			if (img.width < LARGE || !globalThis.createImageBitmap) finishLoad(entry, address, true);
			else void unpack(entry).then(() => finishLoad(entry, address, true));
		};
		img.onerror = () => finishLoad(entry, address, false);
	}
	return entry;
}

/** Does so beside the game. */
async function unpack(entry: Entry): Promise<void> {
	try {
		entry.img = (await createImageBitmap(entry.img as unknown as ImageBitmapSource)) as unknown as IImage;
	} catch {
		// Then it is painted as it came.
	}
}

function finishLoad(entry: Entry, address: string, succeeded: boolean): void {
	if (succeeded && !isReady(entry.img)) {
		report("image-not-ready", address);
		return;
	}
	if (succeeded) entry.loaded = true;
	else entry.failed = true;
	const waiting = entry.waitingForLoadCallback.splice(0);
	// The host keeps an image's handlers for as long as the image lives; these hold on to nothing.
	entry.img.onload = entry.img.onerror = () => {};
	if (!succeeded) {
		if (cache.get(address) === entry) cache.delete(address);
		report("image-error", address);
	}
	for (const told of waiting) told(succeeded);
}

function stopWaiting(control: ImageControl): void {
	const waiter = control._waiter;
	if (!waiter) return;
	control._waiter = undefined;
	const waiting = waiter.entry.waitingForLoadCallback;
	const place = waiting.indexOf(waiter.told);
	if (place >= 0) waiting.splice(place, 1);
}

function show(control: ImageControl, engine: CanvasMaker, address: string): void {
	let entry = cache.get(address);
	if (entry?.failed) {
		cache.delete(address);
		entry = undefined;
	}
	const shown = entry ?? startEntry(engine, address);
	control._domImage = shown.img;
	control._shown = { entry: shown, address };
	shown.timesUsed += 1;
	if (!address) return;

	const told: Outcome = (succeeded) => {
		if (control._gone || control._shown?.entry !== shown || control._source !== address) return;
		control._waiter = undefined;
		control._domImage = shown.img;
		if (succeeded) {
			if (isReady(shown.img)) control._onImageLoaded();
		} else if (address.startsWith(SKILL_ICONS) && !address.endsWith("/nv_basic.png")) control.source = BASIC_SKILL_ICON;
	};
	if (shown.loaded && isReady(shown.img)) {
		told(true);
		return;
	}
	shown.loaded = false;
	shown.waitingForLoadCallback.push(told);
	control._waiter = { entry: shown, told };
	if (!shown.asked) {
		shown.asked = true;
		Tools.SetCorsBehavior(address, shown.img);
		if (control.referrerPolicy) shown.img.referrerPolicy = control.referrerPolicy;
		shown.img.src = address;
	}
}

/** Keeps the pixels of a small picture sharp when it is shown large. */
export function drawCrisp(image: Image): Image {
	const smooth = (on: boolean) => (): void => {
		(image.host.getContext() as { imageSmoothingEnabled?: boolean }).imageSmoothingEnabled = on;
	};
	image.onBeforeDrawObservable.add(smooth(false));
	image.onAfterDrawObservable.add(smooth(true));
	return image;
}

let installed = false;

export function installGuiImageCache(): void {
	if (installed) return;
	installed = true;
	const control = Image.prototype as unknown as ImageControl;
	const source = Object.getOwnPropertyDescriptor(Image.prototype, "source")!;
	const { _removeCacheUsage: releaseByAddress, dispose } = control;

	/** Lets go of the very entry that the control shows: its address may belong to a newer one by now. */
	control._removeCacheUsage = function (address) {
		const shown = this._shown;
		if (!shown) {
			if (address && SVG.test(address)) releaseByAddress.call(this, address);
			return;
		}
		this._shown = undefined;
		shown.entry.timesUsed -= 1;
		// A phone's canvas knows a picture by its place in memory. Once that is free, it would show the old one for the next.
		if (globalThis._native?.Engine) return;
		if (shown.entry.timesUsed === 0 && cache.get(shown.address) === shown.entry) cache.delete(shown.address);
	};

	control.dispose = function () {
		if (this._gone) return;
		this._gone = true;
		stopWaiting(this);
		dispose.call(this);
	};

	Object.defineProperty(Image.prototype, "source", {
		...source,
		set(this: ImageControl, value: string | null) {
			const address = value && this._urlRewriter ? this._urlRewriter(value) : value;
			if (address === this._source) return;
			stopWaiting(this);
			if (address && SVG.test(address)) {
				const rewriter = this._urlRewriter;
				this._urlRewriter = undefined;
				try {
					source.set!.call(this, address);
				} finally {
					this._urlRewriter = rewriter;
				}
				return;
			}
			this._removeCacheUsage(this._source);
			this._loaded = false;
			this._source = address;
			this._imageDataCache.data = null;
			const engine = this._host?.getScene()?.getEngine() ?? (EngineStore.LastCreatedEngine as CanvasMaker | null);
			if (engine) show(this, engine, address ?? "");
		},
	});
}
