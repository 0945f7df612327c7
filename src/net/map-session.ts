// The codec of one connection to the map server: whole packets in, events out; commands in, packets out. It keeps only
// what the protocol needs on this side. Features take part through its three ordered lists.

import type { CharacterRecord } from "../data/character-record";
import { clock } from "../shell/clock";
import { packet } from "./client-packet";
import type { ClientCommand } from "./commands";
import type { NewEvent, ServerEvent } from "./events";
import { protocol } from "./features/all";
import type { ServerItem } from "./features/bag";
import { catalogClassOf } from "./features/looks";
import { menuPacket, type SkillMenu, type SkillMenuKind, type SkillMenuOption } from "./features/skill-menus";
import type { SkillRecord } from "./features/skills";
import type { Emit, Protocol } from "./protocol";
import { HV_TCP_DATA } from "./tables";
import { craftedItem, type Position, u16, withoutGat } from "./wire";

/** What the session asks of its link. */
interface LinkControl {
	accept(position: Position, sex: number): void;
	/** The own class changed to one whose skill catalog is missing. */
	catalog(rawClass: number, catalogClass: number): void;
	/** The server's answer to a logout. */
	restart(success: boolean): void;
}

interface CatalogMeta {
	progression?: unknown;
	skillAllocation?: unknown;
}

/** The gateway may write the numbers of account and character as text. */
export type MapCharacter = Omit<CharacterRecord, "account_id" | "char_id"> & {
	account_id?: number | string;
	char_id: number | string;
};

interface CardSelection {
	index: number;
	itemId: number;
	at: number;
	candidates: number[];
}

interface CardInsertion {
	index: number;
	equipmentIndex: number;
	itemId: number;
	cards: number[];
	slot: number;
	amount: number;
	at: number;
}

interface ProduceRequest {
	itemId: number;
	materials: number[];
	generation: number;
}

const LOOKUP_MS = 5000;
const LOOKUPS = 256;
const WRONG_LENGTH = "Panjang paket server tidak sah.";

const inIndexOrder = (items: ReadonlyMap<number, ServerItem>): ServerItem[] =>
	[...items.values()].sort((one, other) => one.index - other.index);

/** The event of the packet being read belongs to nobody yet. All others are copied, which costs more than reading them. */
let unshared: NewEvent | undefined;

export class MapSession {
	/** Also the own unit's number on the map. */
	readonly account: number;
	readonly charId: number;
	readonly name: string;
	readonly initialZeny: number | undefined;
	readonly initialBaseLevel: number | undefined;
	initialFamily: unknown;
	map: string;
	/** Rises with every map, so that nothing meant for one map reaches the next. */
	generation: number;
	/** The `seq` of the last event. */
	sequence = 0;
	/** The server knows that this map is loaded. */
	ready = false;
	accepted = false;
	readonly skills = new Map<number, SkillRecord>();
	/** Until when a skill cools down, on the steady clock. */
	readonly skillCooldowns = new Map<number, number>();
	readonly inventory = new Map<number, ServerItem>();
	readonly storage = new Map<number, ServerItem>();
	storageActive = false;
	storageCount = 0;
	storageMax = 0;
	readonly creatorNames = new Map<number, string>();
	readonly creatorRequested = new Set<number>();
	creatorQueue: number[] = [];
	/** Whose name is being asked for; 0 for nobody's. */
	creatorLookup = 0;
	creatorLookupAt = 0;
	cardSelection: CardSelection | null = null;
	cardPending: CardInsertion | null = null;
	menu: SkillMenu | null = null;
	menuSerial = 0;
	producePending: ProduceRequest | null = null;
	ownClass: number;
	readonly catalogs = new Map<number, unknown>();
	readonly catalogMeta = new Map<number, CatalogMeta>();
	/** The family feature's, once it is there: the gateway told new relations. */
	declare familyEvent?: (reason: string) => void;
	private readonly emitThrough: Emit;

	constructor(
		character: MapCharacter,
		generation: number,
		readonly onEvent: (event: ServerEvent) => void,
		/** Sends what no command asked for: answers to the server and the session's own questions. */
		readonly write: (bytes: Uint8Array) => void,
		readonly control: LinkControl,
		private readonly features: Protocol = protocol,
	) {
		this.emitThrough = features.levels.reduceRight((next, level) => level(next), stampAndSend);
		const { zeny = -1, baseLv = 0, location, skills, progression, skillAllocation } = character;
		this.account = Number(character.account_id);
		this.charId = Number(character.char_id);
		this.name = character.name;
		this.initialZeny = Number.isInteger(zeny) && zeny >= 0 ? zeny : undefined;
		this.initialBaseLevel = Number.isInteger(baseLv) && baseLv > 0 ? baseLv : undefined;
		this.initialFamily = character.family;
		this.map = withoutGat(String(location || "dovezave"));
		this.generation = generation;
		this.ownClass = Number(character.class);
		this.catalogs.set(catalogClassOf(this.ownClass), skills ?? []);
		this.catalogMeta.set(catalogClassOf(this.ownClass), { progression, skillAllocation });
		features.begin(this);
	}

	emit(event: NewEvent): void {
		this.emitThrough(this, event);
	}

	/** Takes one whole packet of the server. */
	decode(bytes: Uint8Array): void {
		const { length } = bytes;
		const kind = length < 2 ? undefined : this.features.packets.get(u16(bytes));
		if (!kind) throw new Error(WRONG_LENGTH);
		if (kind.length < 0 ? length < 4 || u16(bytes, 2) !== length : kind.length !== length)
			throw new Error(WRONG_LENGTH);
		this.requestCreatorName();
		for (const reader of kind.readers) {
			const answer = reader(this, bytes);
			if (answer === false) continue;
			if (answer) {
				unshared = answer;
				this.emit(answer);
			}
			return;
		}
	}

	/** The command's packet, or null when nothing is to be sent. An error carries the text for the player. */
	command(command: ClientCommand): Uint8Array | null {
		if (command.generation !== this.generation) return null;
		if (command.type === "ready") {
			if (this.ready) return null;
			const loaded = packet("LoadEndAck");
			this.ready = true;
			return loaded;
		}
		if (!this.ready) return null;
		for (const writer of this.features.writers.get(command.type) ?? []) {
			const answer = writer(command, this);
			if (answer !== undefined) return answer;
		}
		throw new Error("Arahan HV tidak disokong.");
	}

	/** The answer to a skill menu; a choice of null cancels it. */
	menuPacket(menu: SkillMenu, choice: number | null, materials?: readonly number[]): Uint8Array {
		return menuPacket(this.inventory, menu, choice, materials);
	}

	inventoryEvent(): void {
		const items = inIndexOrder(this.inventory);
		const unknown = new Set<number>();
		for (const item of items) {
			const maker = craftedItem(item)?.creatorId;
			if (!maker) continue;
			const name = maker === this.charId ? this.name : this.creatorNames.get(maker);
			if (name) item.creatorName = name;
			else if (!this.creatorRequested.has(maker)) unknown.add(maker);
		}
		this.creatorQueue = [...unknown];
		this.emit({ type: "inventory", items });
		this.requestCreatorName();
	}

	/** Asks for the next maker's name: one at a time, nobody twice, and not without end. */
	requestCreatorName(): void {
		if (!this.ready || !this.creatorQueue.length) return;
		const now = clock();
		if (this.creatorLookup && now - this.creatorLookupAt >= LOOKUP_MS) this.creatorLookup = 0;
		if (this.creatorLookup || this.creatorRequested.size >= LOOKUPS) return;
		this.creatorLookup = this.creatorQueue.shift()!;
		this.creatorLookupAt = now;
		this.creatorRequested.add(this.creatorLookup);
		this.write(packet("SolveCharName", "I", [this.creatorLookup]));
	}

	storageEvent(): void {
		const { storageCount: count, storageMax: maximum } = this;
		this.emit({ type: "storage", items: inIndexOrder(this.storage), count, maximum });
	}

	openMenu(menuKind: SkillMenuKind, options: SkillMenuOption[], skill = 0, listType = 0): void {
		if (menuKind === "produce") this.producePending = null;
		this.menuSerial += 1;
		this.menu = { menuId: this.menuSerial, menuKind, options, skill, listType };
		this.emit({ type: "skillMenu", ...this.menu });
	}
}

/** The last level: it numbers the event and hands a copy to the link. */
function stampAndSend(session: MapSession, event: NewEvent): void {
	const sent = (event === unshared ? event : { ...event }) as ServerEvent;
	unshared = undefined;
	if (sent.type === "skillDelay") {
		sent.until = clock() + Math.max(0, sent.milliseconds ?? 0);
		session.skillCooldowns.set(sent.skill, sent.until);
	}
	session.sequence += 1;
	sent.seq = session.sequence;
	sent.generation = session.generation;
	const { skill } = sent as { skill?: number };
	const label = skill === undefined ? undefined : HV_TCP_DATA.labels[skill];
	if (label) {
		sent.skillKey = label[0];
		sent.skillName = label[1];
	}
	session.onEvent(sent);
}
