// One minute beside a busy field, as the map server sends it: creatures and players walk, fight, talk and drop things.
// The same packets every time, for measurements and for tests that damage them.

import { serverPacket } from "./packets";

const UNITS = 120;
const PACKETS_A_SECOND = 90;
const NAMES = ["Jelly", "Meadow Wolf", "Moon Rabbit", "Cap Fellow", "Grub"];
const WORDS = ["Jom ke padang?", "Jual potion merah, 45z", "Terima kasih!", "Tunggu dekat gerbang selatan.", "héhé ☺"];

/** A small generator of its own, so that every run meets the same minute. */
export function chanceFrom(seed: number): (below: number) => number {
	// The state stays an unsigned number of 32 bits. Math.imul keeps the low bits of the product,
	// which a plain multiplication would lose to rounding. Divided by 2 to the 32nd it is below 1,
	// so the result runs from 0 to below - 1.
	let state = seed >>> 0;
	return (below) => {
		state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
		return Math.floor((state / 4294967296) * below);
	};
}

/**
 * The order in which chance is asked is part of the data: one more call anywhere changes the
 * packets after it.
 */
export function busyMinute(seconds = 60): Uint8Array[] {
	const chance = chanceFrom(20);
	const cell = () => ({ x: 100 + chance(80), y: 100 + chance(80) });
	const unit = () => {
		// Name, job, sex and head follow from the AID, so a unit that turns up again looks the
		// same; only speed and HP are drawn anew. Of the 120 ids, the 30 that divide by 4 are
		// players.
		const AID = 110_000_000 + chance(UNITS);
		const player = AID % 4 === 0;
		return {
			AID,
			GID: player ? 150_000 + (AID % 1000) : 0,
			objecttype: player ? 0 : 5,
			job: player ? AID % 7 : 1002 + (AID % 5),
			name: player ? `Pemain${AID % 1000}` : NAMES[AID % 5]!,
			speed: 150 + chance(100),
			HP: 40 + chance(400),
			maxHP: 500,
			head: 1 + (AID % 9),
			sex: AID % 2,
		};
	};
	const walk = () => {
		const { x, y } = cell();
		return serverPacket("unit_walkingType", {
			...unit(),
			MoveData: { x, y, toX: x + chance(9) - 4, toY: y + chance(9) - 4 },
		});
	};
	const blow = () => {
		const [{ AID: srcID }, { AID: targetID }] = [unit(), unit()];
		// One time in five chance(5) is 0, and && hands on that 0 as the damage; otherwise it is
		// 20 to 319.
		const damage = chance(5) && 20 + chance(300);
		return serverPacket("ZC_NOTIFY_ACT", { srcID, targetID, damage, div: 1, srcSpeed: 600, dmgSpeed: 480 });
	};
	const kinds: [weight: number, make: () => Uint8Array][] = [
		[45, walk],
		[22, blow],
		[8, () => serverPacket("unitHp", { id: unit().AID, hp: chance(500), maxHp: 500 })],
		[5, () => serverPacket("chat", { source: unit().AID, text: `Pemain${chance(999)} : ${WORDS[chance(5)]}` })],
		[5, () => serverPacket("idle_unitType", { ...unit(), PosDir: { ...cell(), dir: chance(8) } })],
		[4, () => serverPacket("vanish", { id: unit().AID, reason: chance(2) })],
		[3, () => serverPacket("stat", { stat: 5, value: chance(900) })],
		[3, () => serverPacket("dropped", { ITAID: chance(90_000), ITID: 909, xPos: 120, yPos: 130, count: 1 })],
		[
			2,
			() => serverPacket("ZC_NOTIFY_SKILL", { SKID: 19, AID: unit().AID, targetID: unit().AID, damage: 300, count: 5 }),
		],
		[2, () => serverPacket("statusStart", { status: 12, id: unit().AID, active: 1, duration: 60_000, value1: 10 })],
		[1, () => serverPacket("ZC_EMOTION", { GID: unit().AID, type: chance(30) })],
	];
	const all = kinds.reduce((sum, [weight]) => sum + weight, 0);
	return Array.from({ length: seconds * PACKETS_A_SECOND }, () => {
		// The weights add up to 100. A pick of 70 goes to 25 after walk, to 3 after blow and to -5
		// after unitHp, which is taken. The pick starts below the sum, so some kind is always
		// found.
		let pick = chance(all);
		return kinds.find(([weight]) => (pick -= weight) < 0)![1]();
	});
}
