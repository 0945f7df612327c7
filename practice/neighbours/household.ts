// Lets the neighbours live on the practice server: sees that they are there when somebody plays, tells them what happens
// about them, and carries out what `manners.ts` decides. Each is a player without a client. What the server sends them is
// what they notice, and what they want they ask for by the client's own packets.

import { sayingsFor } from "../../content/words/telling";
import type { Values } from "../packets";
import type { Account, Character, Item } from "../people";
import { newCharacter } from "../rules/character";
import { AMMUNITION, goodsNamed } from "../rules/items";
import { skillKeyed } from "../rules/skills";
import { FIRST_INDEX } from "../world/bag";
import { sit, stand } from "../world/fighting";
import { reachOf } from "../world/figures";
import type { World } from "../world/living-world";
import { type Cell, distance } from "../world/place";
import { listenerOf } from "../world/quests";
import { closeStall, offerStall } from "../world/stall";
import { Creature, type Player } from "../world/units";
import { face, walkTo } from "../world/walking";
import { type Act, type Happenings, react, stranger, whereabouts, whoAnswers } from "./manners";
import { NEIGHBOURS, type Neighbour } from "./neighbours";

/** Those of other players lie above these. */
const FIRST_ACCOUNT = 1_900_000;
const FIRST_CHARACTER = 140_000;

/** Milliseconds from look to look. */
const LOOK = 1000;
/** Cells: who comes by, who hears, and who stands beside somebody. */
const NEAR = 4;
const EARSHOT = 12;
const BESIDE = 8;
/** The longest way walked at once. What lies further is reached on a wing, as by other players. */
const WALK = 14;
const ARM = 2;
/** How long they stay with whoever wanted something of them, before the day takes them on. */
const STAYS = 60_000;

const HEAL = { skill: skillKeyed.get("al_heal")!.number, level: 10 };
const TOP_VENDING = 10;
/** A critical blow is so much harder. */
const HARDEST = 1.4;

const gearOf = ({ wears }: Neighbour): Item[] =>
	wears.map((name) => {
		const { id, type, location = 0 } = goodsNamed(name);
		return type === "ammo" ? { id, amount: 500, worn: AMMUNITION } : { id, amount: 1, worn: location };
	});

const waresOf = ({ stall }: Neighbour): Item[] =>
	Object.entries(stall?.sells ?? {}).map(([name, [amount]]) => ({ id: goodsNamed(name).id, amount, worn: 0 }));

function characterOf(who: Neighbour, id: number, hour: number): Character {
	const { job, baseLv, jobLv, stall, helps } = who;
	const [, map, x, y] = whereabouts(who, hour);
	const character = newCharacter(id, who);
	Object.assign(character, { job, baseLv, jobLv, map, x, y, home: { map, x, y }, bag: gearOf(who) });
	if (stall) character.cart = { type: stall.cart, holds: [] };
	if (helps === "heals") character.skills.push(["al_heal", HEAL.level]);
	return character;
}

class Resident {
	/** Whom they go along with. */
	with: Player | undefined;
	occupied = 0;
	/** Who stood near at the last look. */
	near: readonly Player[] = [];
	/** The day for which the stall was filled. */
	stocked = 0;
	player!: Player;
	constructor(readonly who: Neighbour) {}
	get hardestBlow(): number {
		const { atk, gearAtk } = this.player.fighter;
		return (atk + gearAtk) * HARDEST;
	}
}

class Household {
	private residents: Resident[] = [];

	constructor(private readonly world: World) {}

	private get hour(): number {
		return new Date(this.world.setting.date()).getHours();
	}
	/** Also who is just loading a map. */
	private isGuest(player: Player): boolean {
		return !this.residents.some((one) => one.player === player);
	}

	look(): void {
		const { world } = this;
		const guests = [...world.players.values()].filter((player) => this.isGuest(player));
		if (guests.length && !this.residents.length)
			for (const [at, who] of NEIGHBOURS.entries()) this.bringIn(new Resident(who), at + 1);
		// Where nobody comes nobody waits, so that empty maps can sleep.
		if (!guests.length) for (const { player } of this.residents.splice(0)) world.leave(player);
		for (const resident of this.residents) this.live(resident, guests);
		world.later(LOOK, () => this.look());
	}

	private bringIn(resident: Resident, number: number): void {
		const { world } = this;
		const { who } = resident;
		const character = characterOf(who, FIRST_CHARACTER + number, this.hour);
		const account: Account = {
			...{ id: FIRST_ACCOUNT + number, name: who.name, email: "", password: { salt: "", hash: "" } },
			...{ slots: [character], storage: [] },
		};
		const notice = (name: string, values: Values = {}): void => this.senses[name]?.(resident, values);
		resident.player = world.enter(account, character, notice, () => {});
		this.residents.push(resident);
		Object.assign(character, { hp: resident.player.maxHp, sp: resident.player.maxSp });
		world.arrive(resident.player);
	}

	private live(resident: Resident, guests: readonly Player[]): void {
		const { world } = this;
		const { who, player } = resident;
		if (player.fallen) {
			this.ask(resident, "Restart", { type: 0 });
			world.arrive(player);
		}
		if (!guests.includes(resident.with!)) resident.with = undefined;
		const [, map, x, y] = whereabouts(who, this.hour);
		if (resident.with) {
			if (resident.with.present) this.approach(resident, resident.with.place.map, resident.with, ARM);
		} else if (world.now >= resident.occupied && this.approach(resident, map, { x, y })) this.openStall(resident);
		const near = guests.filter(
			(guest) => guest.present && guest.place === player.place && distance(guest, player) <= NEAR,
		);
		for (const guest of near.filter((one) => !resident.near.includes(one)))
			this.happen(resident, guest, "passed", { sayings: sayingsFor(who, listenerOf(world, guest)) });
		resident.near = near;
	}

	/** True when they are there; else they are on the way. */
	private approach({ player }: Resident, map: string, cell: Cell, within = 0): boolean {
		const { world } = this;
		const isHere = player.place.map === map;
		const goal = world.place(map)!.standable(cell);
		if (isHere && distance(player, goal) <= within) return true;
		if (player.walk || player.casting) return false;
		if (player.sitting) stand(world, player);
		closeStall(world, player);
		const walks = isHere && distance(player, goal) <= WALK && walkTo(world, player, goal);
		if (!walks && world.send(player, { map, ...goal })) world.arrive(player);
		return false;
	}

	private openStall(resident: Resident): void {
		const { player, who } = resident;
		const { cart } = player.character;
		if (!who.stall || !cart) return;
		const today = new Date(this.world.setting.date()).getDate();
		if (resident.stocked !== today) {
			closeStall(this.world, player);
			resident.stocked = today;
			cart.holds = waresOf(who);
		}
		if (player.stall || !cart.holds.some(Boolean)) return;
		const prices = Object.values(who.stall.sells).map(([, price]) => price);
		const items = cart.holds.flatMap((item, at) =>
			item ? [{ index: at + FIRST_INDEX, amount: item.amount, price: prices[at]! }] : [],
		);
		offerStall(player, TOP_VENDING);
		this.ask(resident, "OpenVending", { title: who.stall.title, open: 1, items });
	}

	private ask({ player }: Resident, name: string, values: object): void {
		this.world.answer(player, { name, values });
	}

	/** What they notice, by the server's packets. Party, trade, whispers and the rest each want a line here. */
	private readonly senses: Record<string, (resident: Resident, values: Values) => void> = {
		chat: (resident, { source, text }) => {
			const speaker = this.world.players.get(Number(source));
			if (!speaker || !this.isGuest(speaker)) return;
			const hears = (player: Player): boolean =>
				player !== speaker && player.place === speaker.place && distance(player, speaker) <= EARSHOT;
			const listeners = this.residents
				.filter(({ player }) => hears(player))
				.sort((one, other) => distance(one.player, speaker) - distance(other.player, speaker))
				.map(({ who }) => who);
			const others = [...this.world.players.values()].some((player) => this.isGuest(player) && hears(player));
			const said = String(text).slice(`${speaker.character.name} : `.length);
			if (whoAnswers(said, NEIGHBOURS, listeners, others).includes(resident.who))
				this.happen(resident, speaker, "told", { text: said, channel: "near" });
		},
		ZC_NOTIFY_ACT: (resident, { srcID, targetID }) => {
			const { player, near } = resident;
			const foe = player?.place.units.get(Number(srcID));
			const struck = this.world.players.get(Number(targetID));
			if (!(foe instanceof Creature) || !struck || distance(struck, player) > BESIDE) return;
			const guest = struck === player ? near[0] : struck;
			// With nobody beside them they see to it themselves.
			if (!guest) player.aim = { target: foe.id, lasting: true };
			if (!guest || !this.isGuest(guest)) return;
			const { hp } = foe.breed;
			const [left, blow] = [foe.hp / hp, resident.hardestBlow / hp];
			this.happen(resident, guest, "attacked", { foe: foe.id, left, blow, player: guest.character.hp / guest.maxHp });
		},
	};

	private happen<What extends keyof Happenings>(
		resident: Resident,
		guest: Player,
		what: What,
		event: Happenings[What],
	): void {
		const { world, hour } = this;
		const { who } = resident;
		const bonds = (guest.character.bonds ??= {});
		const surroundings = { now: world.setting.date(), hour, chance: world.setting.chance, worth: goodsNamed };
		const { bond, deeds } = react(who, bonds[who.name] ?? stranger(), what, event, surroundings);
		bonds[who.name] = bond;
		if (what !== "passed") resident.occupied = world.now + STAYS;
		if (deeds.length) world.setting.keep();
		for (const { after, ...act } of deeds)
			world.later(after, () => {
				if (this.residents.includes(resident) && !resident.player.fallen) this.perform(resident, guest, act);
			});
	}

	/** What the server can't do yet is left undone; each wants a line here. */
	private perform(resident: Resident, guest: Player, act: Act): void {
		const { world } = this;
		const { player, who } = resident;
		switch (act.does) {
			case "say": {
				const text = `${who.name} : ${act.text.replace("{place}", player.place.about.name)}`;
				if (act.channel === "near") this.ask(resident, "GlobalMessage", { text });
				return;
			}
			case "come":
				closeStall(world, player);
				this.approach(resident, guest.place.map, guest, ARM);
				return;
			case "go along":
				resident.with = guest;
				return;
			case "go home":
				resident.with = undefined;
				return;
			case "sit":
				sit(world, player);
				return;
			case "heal":
				this.ask(resident, "UseSkillToId", { ...HEAL, target: guest.id });
		}
		const foe = "foe" in act && player.place.units.get(act.foe);
		if (foe instanceof Creature) this.fight(resident, foe, act);
	}

	private fight(resident: Resident, foe: Creature, act: Act): void {
		const { player } = resident;
		if (act.does === "shield") foe.foe = player;
		if (act.does === "strike" && foe.hp - resident.hardestBlow >= act.until * foe.breed.hp) {
			if (this.approach(resident, foe.place.map, foe, reachOf(player))) player.aim = { target: foe.id, lasting: false };
		}
		if (act.does === "miss") {
			face(player, foe);
			const srcSpeed = player.fighter.rhythm;
			this.world.show(player, "ZC_NOTIFY_ACT", { srcID: player.id, targetID: foe.id, srcSpeed, div: 1 });
		}
	}
}

/** From now on somebody is there for whoever plays alone. */
export const moveIn = (world: World): void => new Household(world).look();
