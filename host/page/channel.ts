// The page's end of the line to the host program. The client's messages go out as they are; what comes back names the
// client's object that owns the answer.

type Owner = "HV_HTTP" | "HV_TCP" | "HV_ContentPacks";

type Reply = Record<string, unknown>;

/** What the page itself hears. */
interface Hearers {
	report(reply: Reply): void;
	files(news: Reply): void;
}

interface Answer {
	owner: Owner | keyof Hearers;
	reply: Reply;
}

type Receivers = Record<Owner, { onNative?(reply: object): void } | undefined>;

const LOST = "Program hos Duskmere telah berhenti.";

/** Gives the operation that sends a message. Every question asked gets an answer, also when the host program ends. */
export function openChannel(page: Hearers): (message: string) => void {
	const asked = new Set<number>();
	const links = new Set<number>();
	const packs = new Set<string>();
	const waiting: string[] = [];
	let socket: WebSocket | undefined;

	const tell = (owner: Owner, reply: object): void => (globalThis as unknown as Receivers)[owner]?.onNative?.(reply);

	function take({ owner, reply }: Answer): void {
		if (owner === "report" || owner === "files") {
			page[owner](reply);
			return;
		}
		if (owner === "HV_HTTP") asked.delete(reply.id as number);
		if (owner === "HV_TCP" && reply.type === "closed") links.delete(reply.id as number);
		if (owner === "HV_ContentPacks" && (reply.phase === "done" || reply.phase === "error"))
			packs.delete(String(reply.id));
		tell(owner, reply);
	}

	function connect(): void {
		const opened = new WebSocket(`${location.origin.replace("http", "ws")}/channel`);
		socket = opened;
		opened.onopen = () => {
			for (const message of waiting.splice(0)) opened.send(message);
		};
		opened.onmessage = (event) => take(JSON.parse(event.data));
		opened.onclose = () => {
			socket = undefined;
			waiting.length = 0;
			page.files({ isOver: true });
			for (const id of [...asked]) take({ owner: "HV_HTTP", reply: { id, status: 0 } });
			for (const id of [...packs]) take({ owner: "HV_ContentPacks", reply: { id, phase: "error", message: LOST } });
			for (const id of [...links]) take({ owner: "HV_TCP", reply: { id, type: "closed", message: LOST } });
		};
	}

	/** Remembers which answers are owed, so that none is lost with the line. */
	function note(message: string): void {
		const [, kind, body] = /^__(HTTP|TCP|PACK)__:(.*)$/s.exec(message) ?? [];
		if (!kind) return;
		const { id, action, cancel, release } = JSON.parse(body!);
		if (kind === "PACK") packs.add(id);
		else if (kind === "HTTP" && cancel) asked.delete(id);
		else if (kind === "HTTP" && !release) asked.add(id);
		else if (action === "connect") links.add(id);
		else if (action === "close") links.delete(id);
	}

	connect();
	return (message) => {
		note(message);
		if (!socket) connect();
		if (socket?.readyState === WebSocket.OPEN) socket.send(message);
		else waiting.push(message);
	};
}
