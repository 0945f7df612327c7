// What the services of the host have in common. Each takes the messages of one kind from one page.

/** The client's objects that take answers, and what the page itself hears. */
type Owner = "HV_HTTP" | "HV_TCP" | "HV_ContentPacks" | "report" | "files";

export type Answer = (owner: Owner, reply: object) => void;

export interface Service {
	/** What a message of this kind begins with. */
	readonly kind: string;
	take(body: string): void;
	/** The page has gone. */
	close?(): void;
}
