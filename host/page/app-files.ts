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

const openRequest = XMLHttpRequest.prototype.open as (method: string, url: string | URL, ...rest: unknown[]) => void;
XMLHttpRequest.prototype.open = function (this: XMLHttpRequest, method: string, url: string | URL, ...rest: unknown[]) {
	openRequest.call(this, method, served(String(url)), ...(rest.length ? rest : [true]));
} as typeof XMLHttpRequest.prototype.open;

const fetchFile = globalThis.fetch;
globalThis.fetch = (input, init) => fetchFile(typeof input === "string" ? served(input) : input, init);

const source = Object.getOwnPropertyDescriptor(HTMLImageElement.prototype, "src")!;
Object.defineProperty(HTMLImageElement.prototype, "src", {
	...source,
	set(this: HTMLImageElement, address: string) {
		source.set!.call(this, served(String(address)));
	},
});
