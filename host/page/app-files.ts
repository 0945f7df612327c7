// The client names its packaged files "app:///…". A browser knows no such address, so every way in which a page reads a
// file is taught where they lie.

const APP = "app:///";

/**
 * "app:///assets/x.png" lies at "/assets/x.png" of the page's own server. The gateway's pictures come through that server
 * too: they belong to another origin, which would have to allow the page to read them.
 */
export function served(address: string): string {
	if (address.startsWith(APP)) return `/${address.slice(APP.length)}`;
	const gateway = `https://${globalThis._hvGatewayHost}/`;
	return address.startsWith(gateway) ? `/gateway/${address.slice(gateway.length)}` : address;
}

let untilMade: (path: string) => Promise<void> | undefined = () => undefined;

/** Nothing is asked of the server before this lets it. */
export function askOnlyForWhatIsMade(until: typeof untilMade): void {
	untilMade = until;
}

const openRequest = XMLHttpRequest.prototype.open as (method: string, url: string | URL, ...rest: unknown[]) => void;
XMLHttpRequest.prototype.open = function (this: XMLHttpRequest, method: string, url: string | URL, ...rest: unknown[]) {
	const address = served(String(url));
	openRequest.call(this, method, address, ...(rest.length ? rest : [true]));
	const made = untilMade(address);
	if (made) held.set(this, made);
	else held.delete(this);
} as typeof XMLHttpRequest.prototype.open;

/** Opened requests whose file isn't there yet. */
const held = new WeakMap<XMLHttpRequest, Promise<void>>();
const sendRequest = XMLHttpRequest.prototype.send;
XMLHttpRequest.prototype.send = function (this: XMLHttpRequest, body) {
	const made = held.get(this);
	if (made) void made.then(() => held.get(this) === made && sendRequest.call(this, body));
	else sendRequest.call(this, body);
};
const abortRequest = XMLHttpRequest.prototype.abort;
XMLHttpRequest.prototype.abort = function (this: XMLHttpRequest) {
	held.delete(this);
	abortRequest.call(this);
};

const fetchFile = globalThis.fetch;
globalThis.fetch = async (input, init) => {
	if (typeof input !== "string") return fetchFile(input, init);
	await untilMade(served(input));
	return fetchFile(served(input), init);
};

/** An image may be given another picture while it waits for the first. */
const wanted = new WeakMap<HTMLImageElement, string>();
const source = Object.getOwnPropertyDescriptor(HTMLImageElement.prototype, "src")!;
Object.defineProperty(HTMLImageElement.prototype, "src", {
	...source,
	set(this: HTMLImageElement, address: string) {
		const path = served(String(address));
		const made = untilMade(path);
		wanted.set(this, path);
		if (made) void made.then(() => wanted.get(this) === path && source.set!.call(this, path));
		else source.set!.call(this, path);
	},
});
