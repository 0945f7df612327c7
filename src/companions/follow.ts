// When a homunculus is called back to its owner. The server walks it; whether it is time is told here, from what the
// player sees and has ordered.

import type { Cell } from "../game/place";
import type { ClientCommand, NewCommand } from "../net/commands";
import type { Homunculus } from "../net/features/companions/state";

/** What the rule remembers between two questions; the caller keeps it, and empties it with `atEase`. */
interface FollowState {
	/** The stay, the map and the homunculus that it belongs to. */
	key: string;
	/** What the player has ordered, and where they stood. */
	manual: (Cell & { type: "homMove" | "homAttack"; target?: number }) | null;
	nextAt: number;
}

export interface FollowInput {
	ready: boolean;
	ownerCharId: number;
	generation: number;
	homunculus: Homunculus | null;
	/** Everybody in sight, by unit. */
	entities: ReadonlyMap<number, Cell & { toX?: number; toY?: number; state?: number; hp?: number }>;
	/** 0 while it casts nothing. */
	castingUntil: number;
	/** The player's. */
	position: Cell | null;
}

const NEAR = 5;
const WANDERED = 2;
const BETWEEN_CALLS_MS = 500;
const AFTER_SKILL_MS = 2000;
const DEAD = 1;

export const atEase = (): FollowState => ({ key: "", manual: null, nextAt: 0 });

const apart = (one: Cell, other: Cell): number => Math.max(Math.abs(one.x - other.x), Math.abs(one.y - other.y));

/** What was ordered on another map, or of another homunculus, counts no more. */
function sameStay(state: FollowState, { ownerCharId, generation, homunculus }: FollowInput): void {
	const key = `${ownerCharId}:${generation}:${homunculus?.id ?? 0}`;
	if (state.key !== key) Object.assign(state, atEase(), { key });
}

/** Takes note of an order that has been sent. */
export function record(state: FollowState, input: FollowInput, command: NewCommand | ClientCommand, now: number): void {
	sameStay(state, input);
	switch (command.type) {
		case "homMove":
		case "homAttack": {
			const { type } = command;
			const target = type === "homAttack" ? command.target : undefined;
			if (input.position) state.manual = { x: input.position.x, y: input.position.y, type, target };
			break;
		}
		case "homFollow":
			state.manual = null;
			break;
		case "homSkill":
		case "homSkillGround":
			state.nextAt = now + AFTER_SKILL_MS;
			break;
	}
}

/** An order holds while its foe stands, and until the player goes on. */
function holds({ manual }: FollowState, { entities }: FollowInput, position: Cell): boolean {
	if (!manual || apart(manual, position) >= WANDERED) return false;
	const foe = entities.get(manual.target ?? 0);
	return manual.type === "homMove" || (foe !== undefined && foe.state !== DEAD && foe.hp !== 0);
}

/** The call to send now, or null. */
export function next(state: FollowState, input: FollowInput, now: number): NewCommand<"homFollow"> | null {
	sameStay(state, input);
	const { ready, position, homunculus, entities, castingUntil } = input;
	if (!ready || !position || !homunculus?.id || !homunculus.present || !homunculus.alive || homunculus.resting) {
		state.manual = null;
		return null;
	}
	if (holds(state, input, position)) return null;
	state.manual = null;
	if (now < Math.max(state.nextAt, castingUntil)) return null;
	const seen = entities.get(homunculus.id);
	if (seen && apart({ x: seen.toX ?? seen.x, y: seen.toY ?? seen.y }, position) <= NEAR) return null;
	state.nextAt = now + BETWEEN_CALLS_MS;
	return { type: "homFollow", id: homunculus.id };
}
