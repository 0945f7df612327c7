// npx tsx test/film.ts [NAME-online|NAME-alone...]: fights as the player sees them, eight moments beside each other, with a
// map server and without. The strips lie in dist/pictures/.

import { mkdirSync, mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import sharp from "sharp";
import { readyBrowser } from "../commands/ready.mjs";
import { buildClient, DIST } from "../host/build";
import { breedNamed } from "../practice/rules/creatures";
import { goodsNamed } from "../practice/rules/items";
import { SKILLS } from "../practice/rules/skills";
import { startPractice } from "../practice/start";
import { takeUpJob } from "../practice/world/jobs";
import { tellBody } from "../practice/world/stats";
import { Creature } from "../practice/world/units";
import { type Player, sitDown } from "./player";

/**
 * Both times count from the moment the action has been started, not from the start of the scene's
 * preparations.
 */
interface Scene {
	/** The skill that is cast; without one it is a blow. */
	skill?: string;
	level?: number;
	/** Where the creature stands, in steps from the player. */
	foe: [east: number, north: number];
	/** The first and the last moment, in ms. */
	from: number;
	to: number;
	/** Only just alive. */
	weak?: boolean;
	/** The player is the target. */
	self?: boolean;
	/** Who can do it; a wizard, where nothing else is said. */
	job?: number;
}

const WIZARD = 9;
const PRIEST = 8;
const ARCHER = 3;

/**
 * The keys name the pictures and are what the command line asks for, with -online or -alone added.
 */
const SCENES: Record<string, Scene> = {
	blow: { foe: [1, 0], from: 0, to: 1000 },
	bolt: { skill: "mg_firebolt", level: 5, foe: [4, 1], from: 400, to: 3200 },
	storm: { skill: "wz_stormgust", level: 5, foe: [4, 1], from: 500, to: 6500 },
	thunder: { skill: "wz_jupitel", level: 5, foe: [4, 1], from: 400, to: 3600 },
	lightning: { skill: "mg_lightningbolt", level: 5, foe: [4, 1], from: 400, to: 3600 },
	mud: { skill: "wz_quagmire", level: 5, foe: [4, 1], from: 0, to: 3000 },
	shower: { skill: "ac_shower", level: 5, foe: [4, 1], from: 0, to: 900, job: ARCHER },
	frost: { skill: "mg_frostdiver", level: 5, foe: [5, 1], from: 200, to: 2200 },
	pillar: { skill: "wz_firepillar", level: 5, foe: [4, 1], from: 400, to: 3600 },
	heal: { skill: "al_heal", level: 10, foe: [4, 1], from: 0, to: 1200, self: true, job: PRIEST },
	death: { skill: "mg_coldbolt", level: 5, foe: [3, 1], from: 1300, to: 4200, weak: true },
};
/**
 * The strip's layout of four across and two down is written out in film(), so another number here
 * needs another layout there.
 */
const MOMENTS = 8;
/**
 * The grain of simulated time: moments are rounded to it, and each step costs some real waiting.
 */
const STEP = 100;
const SEEN = { width: 440, height: 400 };
const DEX = 100;

/**
 * This waits in real time, which the page's halted clock doesn't touch.
 */
const rest = (ms: number): Promise<void> => new Promise((done) => setTimeout(done, ms));

/** Time passes only as far as it is told to, for the player and for the server. */
class Studio {
	/**
	 * Simulated ms since the studio opened. It grows in whole steps.
	 */
	private now = 0;
	constructor(
		readonly player: Player,
		private readonly pass: (ms: number) => void,
	) {}

	/**
	 * The order matters: the loop stops and the old time is read before the clock is replaced, and
	 * drawing starts again only once the replacement is in place.
	 */
	static async open(player: Player, pass: (ms: number) => void = () => {}): Promise<Studio> {
		const { page } = player;
		const reached = await page.evaluate(() => {
			const engine = globalThis.hvScene.getEngine();
			engine.stopRenderLoop();
			return performance.now();
		});
		await page.clock.install();
		// The clock can only be paused at a time still ahead of it, hence the extra second.
		await page.clock.pauseAt(Date.now() + 1000);
		await page.evaluate((before) => {
			// The game's time goes on from where it stood; what it has noted for later stays right.
			const passed = performance.now.bind(performance);
			// If the game had reached 52000 and the new clock reads 1000 here, a reading of 1300
			// later gives the game 52300.
			const start = passed();
			performance.now = () => before + passed() - start;
			globalThis.hvScene.getEngine().runRenderLoop(() => globalThis.hvScene.render());
		}, reached);
		return new Studio(player, pass);
	}

	async goOn(ms: number): Promise<void> {
		// Lengths are rounded up to whole steps: 250 takes three and moves the time by 300. Zero
		// or less does nothing.
		for (const end = this.now + ms; this.now < end; this.now += STEP) {
			// The server's time moves first, so that its messages for this step can arrive during
			// the rest, before the page's time follows.
			this.pass(STEP);
			// What the server has to say is on its way meanwhile.
			await rest(60);
			await this.player.page.clock.fastForward(STEP);
		}
	}

	/** The browser's own picture would wait for time to pass. */
	private async picture(): Promise<Buffer> {
		const address = await this.player.page.evaluate(() => {
			const scene = globalThis.hvScene;
			const engine = scene.getEngine();
			const coarse = engine.getHardwareScalingLevel();
			// At level 1 a picture has one pixel for each of the viewport's, which the clip in
			// film() counts on.
			engine.setHardwareScalingLevel(1);
			// What hangs over the world finds its place in the second frame.
			for (let frame = 0; frame < 2; frame++) scene.render();
			// The canvas is read in the same turn as the drawing, since a browser may clear it
			// once control goes back.
			const address = engine.getRenderingCanvas()!.toDataURL();
			engine.setHardwareScalingLevel(coarse);
			return address;
		});
		// The part before the comma only says what kind of data follows.
		return Buffer.from(address.split(",")[1]!, "base64");
	}

	async film(name: string, { from, to }: Scene): Promise<void> {
		const { width, height } = this.player.page.viewportSize()!;
		// In a viewport of 1280 by 800 this cuts from 480 across and 180 down, a little right of
		// the middle and above it.
		const clip = { left: (width - SEEN.width) / 2 + 60, top: (height - SEEN.height) / 2 - 20, ...SEEN };
		const start = this.now;
		const moments: Buffer[] = [];
		for (let moment = 0; moment < MOMENTS; moment++) {
			// Dividing by one less than the count puts the last moment exactly at the end of the
			// span.
			const due = start + from + ((to - from) * moment) / (MOMENTS - 1);
			// The distance is taken from where time really stands, so rounding doesn't add up. A
			// span from 0 to 1000 is seen at 0, 100, 300, 400, 600, 700, 900 and 1000.
			await this.goOn(Math.round((due - this.now) / STEP) * STEP);
			moments.push(
				await sharp(await this.picture())
					.extract(clip)
					.toBuffer(),
			);
		}
		// The sixth moment, at 5, lies in the second column of the second row: 444 across and 404
		// down.
		const layers = moments.map((input, at) => ({
			input,
			left: (at % 4) * (SEEN.width + 4),
			top: Math.floor(at / 4) * (SEEN.height + 4),
		}));
		const file = join(DIST, "pictures", `film-${name}.png`);
		const size = { width: 4 * (SEEN.width + 4), height: 2 * (SEEN.height + 4) };
		await sharp({ create: { ...size, channels: 3, background: "#222" } })
			.composite(layers)
			.png()
			.toFile(file);
		console.log(file);
	}
}

/**
 * This runs in the page and is asked from the start, when the game's object may not exist yet.
 */
const isThere = () => globalThis.GameplayTest?.isLoaded && !globalThis.GameplayTest.isGameplayLoading;

/** Does what the scene is about, as the player would. */
async function act({ page }: Player, { skill, self }: Scene): Promise<void> {
	await page.evaluate(
		([key, onSelf]) => {
			const game = globalThis.GameplayTest;
			const { x, z } = game.playerMesh!.position;
			if (!key) return game.executeAutoAttack();
			// The foe is remembered before the target is cleared, as the place for a ground skill
			// is taken from it.
			const foe = game.targetMonster!;
			if (onSelf) game.targetMonster = null;
			game.castSkill(key as string);
			// This is set if the skill still waits for a target. Otherwise the cast needs nothing
			// more.
			const asked = game.pendingSkillTarget;
			if (onSelf && asked) {
				const point = game.skillGroundPoint(x, z);
				game.beginSkillCast(asked, { monster: null, targetId: game.charAccountId, point });
			} else if (asked) game.chooseSkillGround(foe.mesh.position.x, foe.mesh.position.z);
		},
		[skill, self] as const,
	);
}

async function filmOnline(scenes: [string, Scene][]): Promise<void> {
	const kept = mkdtempSync(join(tmpdir(), "duskmere-film-"));
	let now = performance.now();
	let runs = true;
	let last = now;
	// The server's clock follows real time while runs is true. After that it stands still between
	// the studio's steps, though the last real reading is still kept up.
	const time = (): number => {
		const real = performance.now();
		if (runs) now += real - last;
		last = real;
		return now;
	};
	// A fixed chance makes each roll come out alike, so strips from different runs can be
	// compared.
	const practice = await startPractice(join(kept, "people.json"), { clock: time, chance: () => 0.3 });
	const player = await sitDown({ viewport: { width: 1280, height: 800 } }, { practice, socket: true });
	await player.comeAs({ name: "Seri", sex: "F", hairStyle: 3, hairColor: 2 });
	await player.tap("enterButton");
	await player.page.waitForFunction(isThere, undefined, { timeout: 60_000 });
	const { world } = practice;
	const [seri] = [...world.players.values()];
	const { character, place } = seri!;
	Object.assign(character, { baseLv: 60, skills: SKILLS.map(({ key, top }) => [key, top]) });
	Object.assign(character.stats, { dex: DEX, int: 60 });
	const bag = ["Bow", "Arrow", "Blue Gemstone"].map(goodsNamed).map(({ id, location, type }) => {
		return { id, amount: type === "weapon" ? 1 : 100, worn: location ?? 0 };
	});
	// The units are copied into a list first, because removing changes the collection being
	// walked.
	for (const unit of [...place.units.values()]) if (unit instanceof Creature) world.remove(unit);
	await rest(3000);
	const studio = await Studio.open(player, (ms) => {
		now += ms;
	});
	// From here the time comes only from goOn. Until the studio was open, the server had to keep
	// running on real time.
	runs = false;
	let id = 150_000_000;
	for (const [name, scene] of scenes) {
		const [east, north] = scene.foe;
		const breed = breedNamed.get("Bone Squire")!;
		const foe = new Creature(id++, place, { x: seri!.x + east, y: seri!.y + north }, breed, place.about.herds[0]!);
		foe.next = Number.POSITIVE_INFINITY;
		if (scene.weak) foe.hp = 20;
		world.add(foe);
		takeUpJob(world, seri!, scene.job ?? WIZARD);
		// Each scene gets its own copy of the full bag, so arrows or stones spent in one aren't
		// missing in the next.
		character.bag = structuredClone(bag);
		// A new level would outshine everything.
		Object.assign(character, { jobLv: 50, baseExp: 0 });
		// The greatest values are read after the change of job. Who heals himself starts at 300,
		// so that there is something to heal.
		Object.assign(character, { hp: scene.self ? 300 : seri!.maxHp, sp: seri!.maxSp });
		tellBody(seri!);
		// The page must know the creature before it is looked up by its id below.
		await studio.goOn(1500);
		await player.page.evaluate((number) => {
			const game = globalThis.GameplayTest;
			game.targetMonster = game.serverEntity(number)!;
		}, foe.id);
		// No simulated time passes between this and the filming, so the scene's moments count from
		// the action.
		await act(player, scene);
		await studio.film(`${name}-online`, scene);
		// A creature that died in the scene isn't removed a second time.
		if (foe.hp > 0) world.remove(foe);
		// A storm that still rages would wake the next creature.
		for (const field of place.fields) field.until = 0;
		await studio.goOn(3000);
	}
	await player.leave();
	await practice.close();
	rmSync(kept, { recursive: true, force: true });
}

async function filmAlone(scenes: [string, Scene][]): Promise<void> {
	const player = await sitDown({ viewport: { width: 1280, height: 800 } }, { alone: true });
	await player.page.waitForFunction(isThere, undefined, { timeout: 120_000 });
	await player.page.evaluate(() => globalThis.GameplayTest.switchMap("prt_fild08", 166, 352));
	// The map's own creatures must be there as well, since one of them is borrowed as the foe.
	const arrived = () => {
		const { isLoaded, isGameplayLoading, currentMap, monsters } = globalThis.GameplayTest;
		return isLoaded && !isGameplayLoading && currentMap === "prt_fild08" && monsters.length > 0;
	};
	await player.page.waitForFunction(arrived, undefined, { timeout: 120_000 });
	await rest(3000);
	// There is no server here whose time would have to move along, so the empty default serves.
	const studio = await Studio.open(player);
	for (const [name, scene] of scenes) {
		await player.page.evaluate(
			([[east, north], weak, isHurt]) => {
				const game = globalThis.GameplayTest;
				const { x, z } = game.playerMesh!.position;
				// The whole crowd is moved 60 to the east, out of the scene, and then the chosen
				// one is brought back.
				for (const { mesh } of game.monsters) mesh.position.x = x + 60;
				// Whoever was hit before would come and break the cast.
				const foe = game.monsters.find((one) => !one.isDead && "hp" in one && "maxHp" in one && one.hp === one.maxHp)!;
				foe.mesh.position.set(x + east, game.gat!.getAltitude(x + east, z + north) + 0.9, z + north);
				// With 9000 hp it outlasts the scene, unless it is to be weak. At 20 of 9000 it
				// isn't whole, so a later scene won't choose it. Its home is moved along with it.
				Object.assign(foe, {
					hp: weak ? 20 : 9000,
					maxHp: 9000,
					spawnX: x + east,
					spawnZ: z + north,
					wanderTimer: 1e9,
				});
				game.targetMonster = foe;
				game.charHp = isHurt ? 300 : game.charMaxHp;
				game.charSp = game.charMaxSp;
				// The cooldown left by the scene before would otherwise hold up this cast.
				game.skillCooldownUntil = 0;
			},
			[scene.foe, scene.weak, scene.self] as const,
		);
		await studio.goOn(200);
		await act(player, scene);
		await studio.film(`${name}-alone`, scene);
		await studio.goOn(3000);
	}
	await player.leave();
}

await readyBrowser();
await buildClient();
mkdirSync(join(DIST, "pictures"), { recursive: true });
const wanted = process.argv.slice(2);
/**
 * Without arguments each scene is filmed both ways. "bolt-online" picks one strip, while "bolt"
 * alone matches nothing.
 */
const scenesOf = (kind: string): [string, Scene][] =>
	Object.entries(SCENES).filter(([name]) => !wanted.length || wanted.includes(`${name}-${kind}`));
for (const [kind, film] of [
	["online", filmOnline],
	["alone", filmAlone],
] as const) {
	const scenes = scenesOf(kind);
	// A kind with no scenes wanted is passed over before a browser or server is started for it.
	if (scenes.length) await film(scenes);
}
