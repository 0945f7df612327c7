// What the player orders a companion to do.

import { clock } from "../../../shell/clock";
import { packet } from "../../client-packet";
import type { ClientCommand, ClientCommands } from "../../commands";
import { PET_ACCESSORY } from "../../item-types";
import type { MapSession } from "../../map-session";
import { companionName } from "../../player-words";
import type { ProtocolFeature } from "../../protocol";
import { cellNumber, number, packedCell, unitNumber } from "../../wire";
import { type Companion, companionEvent, type Homunculus, type HomunculusSkill, type Pet } from "./state";

/**
 * Turns the player's orders for a pet or homunculus into packets for the server. Every writer
 * passes through `fromOwner`, which drops a command made for another character; orders that name a
 * companion then pass through `active`, which compares the id with what `session.companions` holds
 * now. A dropped or outdated command gives null, while an order that can't be carried out throws a
 * message. Choosing an egg and taming answer a question kept in `session.companions`, so they
 * clear it and tell of the change with `companionEvent`.
 */
interface FromOwner {
	ownerCharId?: number;
}
interface Order extends FromOwner {
	/** The companion's. */
	id: number;
}

declare module "../../commands" {
	interface ClientCommands {
		petInfo: FromOwner;
		petFeed: Order;
		petPerform: Order;
		petReturn: Order;
		petUnequip: Order;
		petEquip: Order & { index: number };
		petRename: Order & { name: string };
		/** Without an index no egg hatches. */
		petSelectEgg: FromOwner & { menuId: number; index?: number | null };
		petCapture: FromOwner & { captureId: number; target: number };
		petCancelCapture: FromOwner & { captureId: number };
		homInfo: FromOwner;
		homFeed: Order;
		homDelete: Order;
		homRename: Order & { name: string };
		homFollow: Order;
		homMove: Order & { x: number; y: number };
		/**
		 * Leaving out `continuous` sends 0, the same as false.
		 */
		homAttack: Order & { target: number; continuous?: boolean };
		homLearn: Order & { skill: number };
		homSkill: Order & { skill: number; level: number; target: number };
		homSkillGround: Order & { skill: number; level: number; x: number; y: number };
	}
}

const NO_EGG = 65535;
const LAST_PLACE = 65535;

/**
 * Picks commands by the start of their name, so one named otherwise can't go through `fromOwner`.
 */
type CompanionKind = Extract<keyof ClientCommands, `pet${string}` | `hom${string}`>;

/**
 * A command without `ownerCharId` counts as the current character's own.
 */
const fromOwner =
	<Kind extends CompanionKind>(write: (command: ClientCommand<Kind>, session: MapSession) => Uint8Array | null) =>
	(command: ClientCommand<Kind>, session: MapSession): Uint8Array | null =>
		(command.ownerCharId ?? session.charId) === session.charId ? write(command, session) : null;

/**
 * Kinds without an `id` become never and drop out of the union, such as `petInfo` or `petCapture`.
 * What is left can be checked by `active`.
 */
type OrderKind = { [One in CompanionKind]: ClientCommands[One] extends Order ? One : never }[CompanionKind];

/**
 * An id of 0 is refused even if the command says 0 too, because the server hasn't named the unit
 * yet. Comparing the ids stops an order given for an earlier companion from reaching its
 * successor.
 */
function active<One extends Companion>(one: One | null, id: number): One {
	if (!one?.id || !one.present || one.id !== id) throw new Error("Companion itu tidak lagi aktif.");
	return one;
}

const forPet = <One extends OrderKind>(
	write: (command: ClientCommand<One>, pet: Pet, session: MapSession) => Uint8Array,
) => fromOwner<One>((command, session) => write(command, active(session.companions.pet, command.id), session));

const forHomunculus = <One extends OrderKind>(
	write: (command: ClientCommand<One>, homunculus: Homunculus, session: MapSession) => Uint8Array,
) =>
	fromOwner<One>((command, session) => {
		const homunculus = active(session.companions.homunculus, command.id);
		// `alive` is absent until it has been told, and that refuses the order as well; an absent
		// `resting` doesn't.
		if (!homunculus.alive || homunculus.resting) throw new Error("Homunculus sedang mati atau berehat.");
		return write(command, homunculus, session);
	});

/**
 * Typed for all order kinds, so that one writer fits several entries of the table.
 */
const petMenu = (choice: number) => forPet<OrderKind>(() => packet("PetMenu", "B", [choice]));
const homunculusMenu = (choice: number) => forHomunculus<OrderKind>(() => packet("HomMenu", "HB", [0, choice]));

const renames =
	(handler: "ChangePetName" | "ChangeHomunculusName") =>
	({ name }: { name: string }, { renamed }: Companion): Uint8Array => {
		// An absent `renamed` lets the name through.
		if (renamed) throw new Error("Companion ini tidak boleh dinamakan semula.");
		return packet(handler, "24s", [companionName(name)]);
	};

function dress({ id, index }: ClientCommand<"petEquip">, _pet: Pet, session: MapSession): Uint8Array {
	const item = session.inventory.get(number(index, 2, LAST_PLACE));
	// An empty place fails the type test first, so `amount` is read only from an existing item.
	if (item?.typeId !== PET_ACCESSORY || item.amount < 1) throw new Error("Aksesori pet itu tiada dalam Beg.");
	const bytes = packet("EquipItem", "HI", [index, 0]);
	// Set only once the packet is built, so a refused order leaves the previous value alone.
	session.petDressing = { index, id };
	return bytes;
}

function selectEgg({ menuId, index }: ClientCommand<"petSelectEgg">, session: MapSession): Uint8Array | null {
	const { eggs } = session.companions;
	// With no menu open the left side is undefined, which also ends here.
	if (eggs?.menuId !== menuId) return null;
	// With places 4 and 9 on offer, 4 is sent as it is, 7 throws and leaves the menu open, and no
	// index sends 65535.
	if (index != null && !eggs.indices.includes(index)) throw new Error("Telur pet tidak lagi dalam menu.");
	const bytes = packet("SelectEgg", "H", [index ?? NO_EGG]);
	// Cleared before the event, whose copy must already show no menu. A second choice with the
	// same `menuId` then gives null.
	session.companions.eggs = null;
	companionEvent(session, "eggSelected");
	return bytes;
}

/**
 * Serves both taming and cancelling: a cancel is the same packet with target 0. Either one uses up
 * the question, so whichever comes second gives null.
 */
function capture(session: MapSession, captureId: number, target: number): Uint8Array | null {
	const { companions } = session;
	if (companions.capture?.captureId !== captureId) return null;
	const bytes = packet("CatchPet", "I", [target]);
	companions.capture = null;
	companionEvent(session, "captureSent");
	return bytes;
}

function skillOf({ skills }: Homunculus, id: number): HomunculusSkill {
	// Until the list of skills has been told, every skill counts as missing.
	const skill = skills?.find((one) => one.id === id);
	if (!skill) throw new Error("Skill homunculus tidak tersedia.");
	return skill;
}

/** Its level and number, which every use of a skill begins with. */
function useOf(command: { skill: number; level: number }, homunculus: Homunculus, session: MapSession): number[] {
	const { id, level } = skillOf(homunculus, command.skill);
	// Called only for its check: a skill known at level 3 may be used at 1 to 3.
	number(command.level, 1, level);
	// A skill without an entry counts as ready. An entry of 5000 refuses at 4999 and passes at
	// 5000.
	if ((session.skillCooldowns.get(id) ?? 0) > clock()) throw new Error("Tunggu cooldown skill homunculus.");
	return [command.level, id];
}

/**
 * `petInfo`, `homInfo`, the egg and the capture need no active companion, so they go through
 * `fromOwner` alone.
 */
export const companionWriters: ProtocolFeature["writes"] = {
	petInfo: fromOwner<"petInfo">(() => packet("PetMenu", "B", [0])),
	petFeed: petMenu(1),
	petPerform: petMenu(2),
	petReturn: petMenu(3),
	petUnequip: petMenu(4),
	petEquip: forPet<"petEquip">(dress),
	petRename: forPet<"petRename">(renames("ChangePetName")),
	petSelectEgg: fromOwner<"petSelectEgg">(selectEgg),
	petCapture: fromOwner<"petCapture">(({ captureId, target }, session) =>
		capture(session, captureId, unitNumber(target)),
	),
	petCancelCapture: fromOwner<"petCancelCapture">(({ captureId }, session) => capture(session, captureId, 0)),
	homInfo: fromOwner<"homInfo">(() => packet("HomMenu", "HB", [0, 0])),
	homFeed: homunculusMenu(1),
	homDelete: homunculusMenu(2),
	homRename: forHomunculus<"homRename">(renames("ChangeHomunculusName")),
	homFollow: forHomunculus<"homFollow">(({ id }) => packet("HomMoveToMaster", "I", [id])),
	homMove: forHomunculus<"homMove">(({ id, x, y }) =>
		packet("HomMoveTo", "I", [id], packedCell(cellNumber(x), cellNumber(y))),
	),
	homAttack: forHomunculus<"homAttack">(({ id, target, continuous }) =>
		packet("HomAttack", "IIB", [id, unitNumber(target), continuous ? 1 : 0]),
	),
	homLearn: forHomunculus<"homLearn">((command, homunculus) => {
		const { id, upgradable } = skillOf(homunculus, command.skill);
		// No points left and points not yet told are both refused.
		if (!upgradable || !homunculus.skillPoints) throw new Error("Skill homunculus tidak boleh dinaikkan.");
		return packet("SkillUp", "H", [id]);
	}),
	homSkill: forHomunculus<"homSkill">((command, homunculus, session) =>
		packet("UseSkillToId", "HHI", [...useOf(command, homunculus, session), unitNumber(command.target)]),
	),
	homSkillGround: forHomunculus<"homSkillGround">((command, homunculus, session) => {
		const place = [cellNumber(command.x), cellNumber(command.y)];
		// `useOf` puts the level before the skill's number: level 3 of skill 40 at cell 120, 85
		// goes out as 3, 40, 120, 85.
		return packet("UseSkillToPos", "4H", [...useOf(command, homunculus, session), ...place]);
	}),
};
