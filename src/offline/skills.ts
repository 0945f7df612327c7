// What the skills of the demo character do where no map server sees to it.

import type { CatalogSkill } from "../data/character-record";
import type { Actor } from "../game/actors";
import type { ReleasedCast } from "../game/cast";
import type { Gameplay } from "../game/gameplay";
import type { Waypoint } from "../maps/map";
import { clock } from "../shell/clock";
import { type LocalMonster, localMonsters } from "./monsters";

/**
 * Carries out the demo character's skills on the client, from the check whether one may be cast to
 * its damage, healing or timed state. executeSkill is the way in: it finds the skill's row in a
 * map, works out cost and level, and hands them over as a Cast. The skill itself spends the SP
 * once nothing stands in its way, and its boolean answer decides whether the game is saved. Later
 * hits and endings go through game.scheduleGameplayTask, and the enter hook clears the timers of
 * lasting states.
 */
declare module "../game/gameplay" {
	interface Gameplay {
		/** AGI is raised, for a while. */
		agiBuffActive: boolean;
		_agiTimer: ReturnType<typeof setTimeout> | null;
		_energyCoatTimer: ReturnType<typeof setTimeout> | null;
		executeSkill(id: string, context?: ReleasedCast): void;
	}
}

const GREY = "#94a3b8";
const YELLOW = "#facc15";
const RED = "#f87171";
const BLUE = "#38bdf8";
const GREEN = "#22c55e";
const ORANGE = "#f97316";

/**
 * In ms, from the latest cast.
 */
const PLAYING_DEAD = 3500;

interface Cast {
	name: string;
	level: number;
	cost: number;
	/**
	 * Undefined when the skill was called without a released cast; area skills then look for a
	 * centre themselves.
	 */
	context: ReleasedCast | undefined;
}

/** False when it came to nothing: no SP are gone then, and nothing needs saving. */
type Skill = (cast: Cast) => boolean;

export function installSkills(game: Gameplay): void {
	game.agiBuffActive = false;
	game._agiTimer = null;
	game._energyCoatTimer = null;
	// The pending end of playing dead. It lives out here so that a second cast and the enter hook
	// can both cancel it.
	let rising: ReturnType<typeof setTimeout> | undefined;

	const toast = (text: string, color = GREY): void => game.spawnNotificationPopup(text, color);
	// Returns the literal false, so that a skill can show its reason and give up in one statement.
	const refuse = (text: string, color = GREY): false => {
		toast(text, color);
		return false;
	};
	// Drops the handle, so a task started this way can't be cancelled from here. It has to check
	// for itself whether its target is still there.
	const later = (delay: number, act: () => void): void => void game.scheduleGameplayTask(act, delay);
	// A fraction from 0 up to, but not including, most. Callers round it: floor(chance(8)) gives 0
	// to 7.
	const chance = (most: number): number => most * Math.random();
	const attack = (): number => game.getTotalAtk().total;

	// Doesn't check the balance: executeSkill has compared SP and cost before. Skills call it
	// after their last possible refusal, because nothing gives the SP back.
	function spend({ cost, name }: Cast, exclamation = "!"): void {
		game.charSp -= cost;
		game.updateHUDStats();
		game.showSpeechBubble(name + exclamation);
	}

	function over(text: string, color: string): void {
		const { x, y, z } = game.playerMesh!.position;
		game.spawnDamagePopup(x, y + 0.9, z, text, false, false, color);
	}

	// Also narrows the type to LocalMonster, which is why the code behind it may use the mesh
	// without another check.
	const isAlive = (monster: Actor | null | undefined): monster is LocalMonster =>
		Boolean(monster && !monster.isDead && monster.mesh);
	const awayFrom = ({ x, z }: { x: number; z: number }): number => {
		const { position } = game.playerMesh!;
		return Math.hypot(x - position.x, z - position.z);
	};

	// Measures on the ground and ignores height; the edge counts as inside. A creature 3 and 4
	// units off along the axes is 5 away and is found with radius 5. The result is a new array, so
	// callers may move creatures while they walk through it.
	function within(centre: { x: number; z: number }, radius: number): LocalMonster[] {
		return localMonsters(game).filter((monster) => {
			if (!isAlive(monster)) return false;
			const { x, z } = monster.mesh.position;
			return Math.hypot(x - centre.x, z - centre.z) <= radius;
		});
	}

	/** The selected creature, or the nearest one. */
	function victim(range: number, select: boolean): LocalMonster | null {
		// A living selected creature is returned at whatever distance; range limits the search for
		// the nearest one alone. Skills that must not reach farther measure with awayFrom
		// afterwards.
		if (isAlive(game.targetMonster)) return game.targetMonster;
		const nearest = game.findNearestMonster(range) as LocalMonster | null;
		if (select && nearest) game.targetMonster = nearest;
		return nearest;
	}

	const heal =
		(amount: number, sound?: string): Skill =>
		(cast) => {
			// Healing stops at the maximum: 80 of 100 HP and a heal of 45 make 100.
			game.charHp = Math.min(game.charMaxHp, game.charHp + amount);
			spend(cast);
			over(`+${amount} HP`, GREEN);
			if (sound) game.playEffectSound(sound, 0.2);
			return true;
		};

	/** A state of one's own that ends by itself; cast again, it begins anew. */
	function buff(
		cast: Cast,
		[flag, timer]: ["agiBuffActive", "_agiTimer"] | ["energyCoatActive", "_energyCoatTimer"],
		lasts: number,
		[begun, color]: [string, string],
		over: string,
		exclamation?: string,
	): boolean {
		spend(cast, exclamation);
		game[flag] = true;
		toast(begun, color);
		// Without this the timer of the first cast would end the second one early. Cast again
		// after 20 of 30 seconds, the state lasts until second 50, not 30.
		if (game[timer]) clearTimeout(game[timer]);
		game[timer] = game.scheduleGameplayTask(
			() => {
				game[flag] = false;
				// The handle is spent; null tells the next cast that there is nothing to cancel.
				game[timer] = null;
				toast(over);
			},
			lasts,
			true,
		);
		return true;
	}

	// The one skill here that never calls spend, in keeping with executeSkill, which lets it pass
	// without enough SP.
	const playDead: Skill = ({ name }) => {
		game.cancelAutoAttack();
		game.targetMonster = null;
		game.stopWalking();
		game.isTrickDead = true;
		// Clears both marks on every local creature, not just on those near the player.
		for (const monster of localMonsters(game)) monster.targetPlayer = monster.isAttackingPlayer = false;
		game.playerMesh!.scaling.set(1.15, 0.45, 1.15);
		game.showSpeechBubble(`${name}...`);
		toast("Playing dead! Monster aggro dropped.");
		// On the first cast rising is undefined, which clearTimeout ignores.
		clearTimeout(rising);
		rising = game.scheduleGameplayTask(
			() => {
				game.isTrickDead = false;
				// Whoever has sat down in the meantime keeps the scaling that sitting set.
				if (!game.isSitting) game.playerMesh!.scaling.setAll(1);
			},
			PLAYING_DEAD,
			true,
		);
		return true;
	};

	const bash: Skill = (cast) => {
		const monster = victim(12, true);
		if (!monster) return refuse("No monster in range for Bash!");
		// Creatures are looked for within 12 units, but the blow needs 3.5. At 8 units the player
		// starts walking and the cast ends as refused: no SP are taken, and the skill has to be
		// cast again on arrival.
		if (awayFrom(monster.mesh.position) > 3.5) {
			game.walkToMonster(monster);
			return refuse("Moving into Bash range...", BLUE);
		}
		spend(cast, "!!");
		// An attack of 100 gives 135 plus 0 to 7.
		game.dealDamageToMonster(monster, Math.round(attack() * 1.35) + Math.floor(chance(8)), true);
		game.click();
		return true;
	};

	const magnumBreak: Skill = (cast) => {
		// Spends before it looks around, so a cast that strikes nobody still costs SP and counts
		// as done.
		spend(cast, "!!");
		const struck = within(game.playerMesh!.position, 4.5);
		for (const monster of struck) {
			game.magicHit("sm_magnum", monster, Math.round(attack() * 1.1) + Math.floor(chance(10)), true);
		}
		toast(`Magnum Break hit ${struck.length} monster(s)!`, ORANGE);
		return true;
	};

	const doubleStrafe: Skill = (cast) => {
		const monster = victim(14, false);
		if (!monster) return refuse("No target in range for Double Strafe!");
		// Worked out once for both arrows: an attack of 100 gives 90 now and 90 after 150 ms.
		const damage = Math.round(attack() * 0.9);
		spend(cast);
		game.dealDamageToMonster(monster, damage, false);
		later(150, () => {
			// The first arrow, or something else within the 150 ms, may have killed it.
			if (!monster.isDead) game.dealDamageToMonster(monster, damage, true);
		});
		return true;
	};

	const mammonite: Skill = (cast) => {
		const monster = victim(3.5, false);
		if (!monster) return refuse("No target in range for Mammonite!");
		// Stands before both payments, so a refusal costs neither Zeny nor SP.
		if (game.charZeny < 100) return refuse("Not enough Zeny! (Requires 100 Zeny)", RED);
		game.charZeny -= 100;
		spend(cast);
		game.dealDamageToMonster(monster, Math.round(attack() * 1.5) + 12, true);
		game.playEffectSound("ef_coin1.mp3", 0.2);
		return true;
	};

	interface Bolts {
		id: string;
		color: string;
		/**
		 * Asked again on each round of the loop that plans the bolts, so it must give the same
		 * answer throughout a cast.
		 */
		count(cast: Cast): number;
		/**
		 * Ms between two bolts; 180 when left out.
		 */
		interval?: number;
		/** Damage for each point of INT, by chance, and always. */
		power?: readonly [int: number, chance: number, sure: number];
		/** The caster stands still, and doesn't reach farther than it sees. */
		steady?: boolean;
		pushes?: boolean;
	}

	// Shifts along the line from the given point through the creature and leaves its height alone.
	// From (0, 0), a creature at (3, 4) pushed by 1.5 lands at (3.9, 5.2).
	function push(monster: LocalMonster, from: { x: number; z: number }, units: number): void {
		const { position } = monster.mesh;
		const dx = position.x - from.x;
		const dz = position.z - from.z;
		// On the very same spot the length is 0 and the division would give NaN. With 1 instead,
		// the creature stays where it is.
		const length = Math.hypot(dx, dz) || 1;
		position.x += (dx / length) * units;
		position.z += (dz / length) * units;
	}

	const bolts =
		({ id, color, count, interval = 180, power = [0.95, 5, 10], steady, pushes }: Bolts): Skill =>
		(cast) => {
			const monster = victim(14, true);
			if (!monster) return refuse(`No target in range for ${cast.name}!`);
			if (steady) {
				// Needed although victim was given 14 as well, since a selected creature comes
				// back unmeasured.
				if (awayFrom(monster.mesh.position) > 14) return refuse(`Target too far for ${cast.name}!`);
				game.cancelAutoAttack();
				game.stopWalking();
			}
			spend(cast, "!!");
			const [int, luck, sure] = power;
			// All bolts are planned at once for the one creature chosen above. Ten bolts 180 ms
			// apart start from 0 to 1620 ms.
			for (let i = 0; i < count(cast); i++) {
				later(i * interval, () => {
					// Asked anew for each bolt, as an earlier one may have killed the target. The
					// remaining bolts are then lost, and so are their SP.
					if (!game.validSkillMonster(monster)) return;
					// The first four bolts don't push. Of seven, the last three do, 0.4 units each
					// and 1.2 in all.
					if (pushes && i >= 4) push(monster, game.playerMesh!.position, 0.4);
					// With the default power, 40 INT give 38 plus up to 5 by chance, rounded, plus
					// 10: from 48 to 53.
					game.launchMagicHit(id, monster, Math.round(game.charInt * int + chance(luck)) + sure, true, color);
				});
			}
			return true;
		};

	interface Storm {
		id: string;
		color: string;
		radius: number;
		power: readonly [int: number, chance: number, sure: number];
		/** When each wave comes, in ms. */
		waves: readonly number[];
		says?: string;
		steady?: boolean;
	}

	// The point of the released cast comes first, then the selected creature, then the player. Of
	// a mesh's position the numbers are copied, so that later waves stay in place while it walks
	// on.
	const centreOf = ({ context }: Cast): Waypoint => {
		if (context) return context.point;
		const { x, y, z } = (isAlive(game.targetMonster) ? game.targetMonster.mesh : game.playerMesh!).position;
		return { x, y, z };
	};
	// everyMs(5, 1000, 750) gives 750, 1750, 2750, 3750 and 4750; without first, the opening wave
	// comes at 0.
	const everyMs = (count: number, interval: number, first = 0): number[] =>
		Array.from({ length: count }, (_, wave) => first + wave * interval);

	const storm =
		({ id, color, radius, power: [int, luck, sure], waves, says, steady }: Storm): Skill =>
		(cast) => {
			const centre = centreOf(cast);
			if (steady) {
				if (awayFrom(centre) > 14) return refuse(`Target too far for ${cast.name}!`);
				game.cancelAutoAttack();
				game.stopWalking();
			}
			spend(cast, "!!");
			if (says) toast(says, color);
			for (const wave of waves) {
				later(wave, () => {
					// Searched anew for each wave: whoever has walked out is spared, and whoever
					// has come in is hit.
					for (const monster of within(centre, radius)) {
						game.magicHit(id, monster, Math.round(game.charInt * int + chance(luck)) + sure, true, color);
					}
				});
			}
			return true;
		};

	const sightrasher: Skill = (cast) => {
		spend(cast, "!!");
		const { x, z } = game.playerMesh!.position;
		// Gathered before anyone is pushed, so the pushes can't change who is struck.
		const struck = within({ x, z }, 4.8);
		for (const monster of struck) {
			game.magicHit("wz_sightrasher", monster, Math.round(game.charInt * 3.6 + chance(15)) + 30, true, ORANGE);
			push(monster, { x, z }, 1.5);
		}
		toast(`Sightrasher blasted ${struck.length} enemy(s)!`, ORANGE);
		return true;
	};

	const quagmire: Skill = (cast) => {
		spend(cast, "!!");
		const slowed = within(centreOf(cast), 6);
		for (const monster of slowed) {
			// Sets a moment on the clock instead of adding to it: cast again after 10 seconds, the
			// slowing lasts 25 seconds in all, not 30.
			monster.slowUntil = clock() + 15_000;
			const { x, y, z } = monster.mesh.position;
			game.spawnDamagePopup(x, y + 0.8, z, "SLOWED", false, false, "#a3e635");
		}
		toast(`Quagmire slowed ${slowed.length} monster(s)!`, "#a3e635");
		return true;
	};

	const safetyWall: Skill = (cast) => {
		spend(cast, "!!");
		// The wall itself rises with the spell's release.
		toast(`Safety Wall created! Blocks next ${cast.level + 1} physical attacks.`, BLUE);
		over("BARRIER", BLUE);
		return true;
	};

	const byLevel = ({ level }: Cast): number => level;
	const firstAid = heal(5, "se_drink_potion.mp3");

	// The cost in a row applies where no learned skill is known. Some skills stand under two ids
	// that share one function.
	const skills = new Map<string, readonly [name: string, cost: number, Skill]>([
		["nv_firstaid", ["First Aid", 3, firstAid]],
		["first_aid", ["First Aid", 3, firstAid]],
		["nv_trickdead", ["Trick Dead", 0, playDead]],
		["trick_dead", ["Trick Dead", 0, playDead]],
		["sm_bash", ["Bash", 8, bash]],
		["sm_magnum", ["Magnum Break", 15, magnumBreak]],
		["al_heal", ["Heal", 13, heal(45)]],
		[
			"al_incagi",
			[
				"Increase AGI",
				18,
				(cast) =>
					buff(
						cast,
						["agiBuffActive", "_agiTimer"],
						30_000,
						["AGI Boosted! Move speed +25% (30s)", BLUE],
						"Increase AGI expired.",
					),
			],
		],
		["ac_double", ["Double Strafe", 12, doubleStrafe]],
		["mc_mammonite", ["Mammonite", 5, mammonite]],
		["mg_safetywall", ["Safety Wall", 35, safetyWall]],
		[
			"mg_energycoat",
			[
				"Energy Coat",
				30,
				(cast) =>
					buff(
						cast,
						["energyCoatActive", "_energyCoatTimer"],
						60_000,
						["Energy Coat activated! Damage received -30% (60s)", "#a855f7"],
						"Energy Coat has expired.",
						"!!",
					),
			],
		],
		["mg_firebolt", ["Fire Bolt", 30, bolts({ id: "mg_firebolt", color: ORANGE, count: byLevel, steady: true })]],
		["mg_coldbolt", ["Cold Bolt", 30, bolts({ id: "mg_coldbolt", color: BLUE, count: byLevel })]],
		["mg_lightningbolt", ["Lightning Bolt", 30, bolts({ id: "mg_lightningbolt", color: YELLOW, count: byLevel })]],
		[
			"mg_soulstrike",
			[
				"Soul Strike",
				18,
				bolts({ id: "mg_soulstrike", color: "#c084fc", count: () => 5, interval: 70, power: [1.5, 8, 15] }),
			],
		],
		[
			"wz_jupitel",
			[
				"Jupitel Thunder",
				38,
				bolts({
					id: "wz_jupitel",
					color: YELLOW,
					// A released cast may bring its own number of hits; without one there are
					// seven.
					count: ({ context }) => context?.profile?.hits ?? 7,
					power: [1.5, 10, 15],
					pushes: true,
				}),
			],
		],
		[
			"wz_stormgust",
			[
				"Storm Gust",
				78,
				storm({
					id: "wz_stormgust",
					color: BLUE,
					radius: 6.5,
					power: [4.2, 25, 50],
					waves: everyMs(10, 450, 450),
					says: "Storm Gust unleashed! (Blizzard AOE)",
					steady: true,
				}),
			],
		],
		[
			"wz_lord",
			[
				"Lord of Vermilion",
				74,
				storm({
					id: "wz_lord",
					color: YELLOW,
					radius: 7,
					power: [3.5, 20, 40],
					waves: everyMs(4, 200),
					says: "Lord of Vermilion strikes! (Thunder AOE)",
				}),
			],
		],
		[
			"wz_meteorstorm",
			[
				"Meteor Storm",
				60,
				storm({
					id: "wz_meteorstorm",
					color: ORANGE,
					radius: 6.5,
					power: [3.8, 22, 35],
					waves: everyMs(5, 1000, 750),
					says: "Meteors raining from sky! (Fire AOE)",
				}),
			],
		],
		[
			"wz_heavendrive",
			[
				"Heaven's Drive",
				36,
				storm({ id: "wz_heavendrive", color: "#d97706", radius: 5, power: [1.6, 8, 15], waves: everyMs(5, 90) }),
			],
		],
		["wz_sightrasher", ["Sightrasher", 35, sightrasher]],
		["wz_quagmire", ["Quagmire", 15, quagmire]],
	]);

	game.executeSkill = (id, context) => {
		if (!game.playerMesh || game.isPlayerDead || !game.isLoaded || game.isGameplayLoading) return;
		// The skill of the released cast wins, then the catalog of a server character. Without
		// either it stays undefined, which means built-in cost and level 10.
		const learned: CatalogSkill | undefined = context?.skill ?? (game.serverCharacter ? game.skillInfo(id) : undefined);
		if (game.serverCharacter && !(learned?.level && learned.level > 0)) {
			return toast("Skill has not been learned.", YELLOW);
		}
		if (learned?.type === "Passive") return toast("This is a passive skill.");
		// Comes before the cost is checked, so even a skill refused for lack of SP leaves the
		// player standing.
		if (game.isSitting) game.toggleSitStand();
		const [name, builtIn, run] = skills.get(id) ?? [];
		if (!name || !run) toast(`Skill effect is not implemented yet: ${id}`);
		else {
			// A learned skill without an SP value is free; the built-in cost doesn't step in for
			// it.
			const cost = learned ? (learned.sp ?? 0) : (builtIn ?? 0);
			if (run !== playDead && game.charSp < cost) return toast(`Not enough SP! (Requires ${cost} SP)`, RED);
			// False means that the skill has refused and spent nothing, so saving is skipped.
			if (!run({ name, level: learned?.level ?? 10, cost, context })) return;
		}
		game.persistLocalState();
	};

	game.addFeature({
		enter() {
			// A timer left running would end a state that was begun after entering.
			for (const timer of [game._agiTimer, game._energyCoatTimer, rising]) if (timer) clearTimeout(timer);
			game._agiTimer = null;
			game._energyCoatTimer = null;
			game.agiBuffActive = false;
			game.energyCoatActive = false;
		},
	});
}
