// What happens to units on the map may concern the family: who can be chosen, who has asked, and who was asked.

import { characterData } from "../../../data/jobs";
import type { NewEvent } from "../../events";
import type { MapSession } from "../../map-session";
import { FELL } from "../../unit-kinds";
import { type Candidate, canBeChosen, endAll, familyEvent, isCandidate, retireFamilyInvite } from "./state";

const HP = 5;
const BASE_LEVEL = 11;
const CLASS = 0;
const PLAYER = 0;
const DIED = 1;

/**
 * May run twice for one death; the second time nothing is left to end, and nothing is told.
 */
function die(session: MapSession): void {
	session.family.dead = true;
	endAll(session, "death");
}

/** True when the window may show something else. */
function see(session: MapSession, { id, charId, name, class: job, state }: NewEvent<"entity">): boolean {
	const { peers } = session.family;
	const dead = state === DIED;
	const known = peers.get(id);
	// The token survives a new name or a death, but not another character or class under the same
	// unit number.
	const isSame = known?.charId === charId && known.class === job;
	if (isSame && known.name === name && known.dead === dead) return false;
	const seen: Candidate = { id, charId, name, class: job, dead, token: isSame ? known.token : session.newNumber() };
	peers.set(id, seen);
	// Both the former and the present player count: one changing from class 5 to 7 leaves the
	// list, which the window must hear too.
	return canBeChosen(session, known) || canBeChosen(session, seen);
}

function lose(session: MapSession, id: number, died: boolean): boolean {
	const { family, account } = session;
	const { peers, invite, pending } = family;
	if (id === account && died) die(session);
	const peer = peers.get(id);
	// Asked before the player is marked dead or removed, since afterwards the answer would be no.
	const couldBeChosen = canBeChosen(session, peer);
	// Who lies there may rise again, and nobody would announce it.
	if (peer && died) peer.dead = true;
	else peers.delete(id);
	// A parent's death ends the invitation just as walking out of sight does.
	if (id === account || invite?.parents.some((parent) => parent.id === id))
		retireFamilyInvite(session, "actor-unavailable");
	if (pending?.kind === "request" && pending.target === id) {
		family.pending = null;
		familyEvent(session, "candidate-unavailable");
		// The event just sent already carries the new candidates, so no second one is wanted.
		return false;
	}
	return couldBeChosen;
}

function rise(session: MapSession, id: number): boolean {
	const { family, account } = session;
	if (id === account) family.dead = false;
	const peer = family.peers.get(id);
	if (peer) peer.dead = false;
	return canBeChosen(session, peer);
}

function changeClass(session: MapSession, id: number, job: number): boolean {
	const { family, account, charId: ownerCharId } = session;
	const { pending, peers } = family;
	const peer = peers.get(id);
	// The class is changed in place below, so the former answer must be taken first.
	const couldBeChosen = canBeChosen(session, peer);
	if (peer) peer.class = job;
	// After asking, the other player must become a baby; after accepting, oneself. With nothing
	// pending this is undefined, which no unit matches.
	const awaited = pending?.kind === "request" ? pending.target : pending ? account : undefined;
	if (id === awaited && characterData.isBaby(job)) {
		family.pending = null;
		session.emit({ type: "familyAdopted", ownerCharId, id, class: job });
		familyEvent(session, "adopted");
		return false;
	}
	return couldBeChosen || canBeChosen(session, peer);
}

/** True when others can be chosen now. */
export function follow(session: MapSession, event: NewEvent): boolean {
	// Runs before the event is passed on, so the family is up to date when others hear of it. Some
	// cases also end an invitation or a question themselves.
	const { family, account } = session;
	switch (event.type) {
		case "entity":
			// The own unit is never kept among the players in sight, so nobody can choose oneself.
			return event.kind === PLAYER && event.id !== account && see(session, event);
		case "vanish":
			return lose(session, event.id, event.reason === FELL);
		case "revive":
			return rise(session, event.id);
		case "stat":
			if (event.stat === BASE_LEVEL) family.level = event.value;
			if (event.stat === HP) {
				if (event.value > 0) family.dead = false;
				else die(session);
			}
			return false;
		case "partyLeave":
			if (event.id === account || family.invite?.parents.some(({ id }) => id === event.id))
				retireFamilyInvite(session, "party-changed");
			// Membership isn't asked here, because whoever leaves matters for having been in the
			// party, whether or not the list still names them.
			return isCandidate(session, family.peers.get(event.id));
		case "partyMember":
			return isCandidate(session, family.peers.get(event.member.id));
		case "partyList":
			// One possible child in the list is enough, even if that player was in the party
			// before.
			return event.members.some(({ id }) => isCandidate(session, family.peers.get(id)));
		case "appearance":
			// Other looks, such as equipment, don't matter; only the class decides who can be
			// adopted.
			return event.look === CLASS && changeClass(session, event.id, event.value);
		default:
			return false;
	}
}
