// The people next door: players like oneself, whom the practice server plays. They answer when somebody invites, trades,
// whispers or writes, so that one person alone can use everything that takes two. Nobody here has seen the sun go down
// for forty sleeps, and each of them has an explanation; none is right. `content/words/bible.md` tells the real one.

import type { Voice } from "../../content/words/shapes";
import type { Character } from "../people";

/** What people ask of each other. For a duel one goes to the arena; into a family come children. */
export type Favour = "party" | "friend" | "guild" | "trade" | "duel" | "family";
/** What somebody says to them, as `manners.ts` makes it out. */
export type Topic = Favour | "hello" | "thanks" | "bye" | "help" | "where" | "sun" | "shop" | "other";

/** They say yes, or not yet. */
type Consent = "joins" | "befriended" | "invited" | "adopts" | "no";
/** They have a present, or none left; money went back into a bag; all is done. */
type AtTheTable = "gives" | "waits for you" | "unfair" | "traded";
/** They have taken something from the player's stall, or sold something to a store that buys. */
type AtAStall = "buys" | "sells";
/**
 * "helps" belongs to a fight beside the player, the other three to a fight against them. As the
 * lines are written, "yields" is said by a neighbour who has lost and "spares" by one who stops
 * before the player is beaten. Everybody has a line for "yields", but "duels" and "spares" are
 * filled only for Latch, Ladle and Nearly, the three who carry the duels flag. Take care not to
 * mix up "helps" with the topic "help", which is a question about how to play.
 */
type InAFight = "helps" | "duels" | "yields" | "spares";
/** After ten minutes without a sign of the player, and after twenty. */
type InSilence = "stays" | "leaves";
/** What else they speak about. Who has no line for it does it without a word. */
type Occasion = Consent | AtTheTable | AtAStall | InAFight | InSilence | "companion";

/**
 * Every key under which a neighbour can have lines. The two halves are held to differently in
 * Neighbour.answers: all fourteen topics must be there, or the neighbour doesn't compile, while an
 * occasion may be left out. So a new topic needs a line from each of the six, but a new occasion
 * can be given to one of them first. Some words name a cue and something else besides: "trade" and
 * "party" are memories too, and "helps" and "duels" are also fields of Neighbour with other
 * values.
 */
export type Cue = Topic | Occasion;

/** What a neighbour and a player have been through together. */
export type Memory = "party" | "friend" | "trade" | "fight" | "duel" | "letter" | "family" | "guild";

/** Lines that fit the hour or what has been come before the others; each time the next one is said. */
export type Line = string | { hours?: readonly [from: number, until: number]; after?: Memory; says: string };

/** Things by name, and how many of each. */
export type Things = Readonly<Record<string, number>>;

/** Things by name: how many a day, and what one costs. */
type Wares = Readonly<Record<string, readonly [amount: number, price: number]>>;

/**
 * The fields keep the names and types they have in Character, so a neighbour can be spread
 * straight into one. The test relies on that twice: it hands a neighbour to newCharacter, and it
 * lays one over a grown character to ask mayWear, where the neighbour's own job, level and stats
 * win. Renaming a field here, or giving it another shape, would part the two. Stats are the
 * finished values, not points still to be spent, and must be affordable at baseLv.
 */
type Looks = Pick<Character, "name" | "sex" | "hairStyle" | "hairColor" | "job" | "baseLv" | "jobLv" | "stats">;

/**
 * One neighbour as plain data: how they look, where they stand, what they say and what they do
 * when asked. Nothing in here acts by itself. Things, maps and creatures are given by name as
 * plain strings, so the compiler can't catch a misspelt one; the test looks them up instead.
 * Several fields lean on each other and on the wording of the lines: a flag such as duels goes
 * with lines for its cues, a letter's text speaks of what it holds, and a title on a stall or
 * store is what the player sees and taps.
 */
export interface Neighbour extends Looks {
	/**
	 * Names of goods, the weapon and any arrows among them. No two may claim the same place on the
	 * body, and the neighbour's own job and level must allow each one, so changing job or baseLv
	 * can make an outfit impossible. The order carries no rule that the test checks. The ring
	 * matters beyond looks: the three neighbours who have a part in adoption as grown-ups, Latch,
	 * Ladle and Thimble, all wear a Wedding Ring, and Smidgen's line about families asks for one
	 * on each adult.
	 */
	wears: readonly string[];
	/** Where they are from each hour of the player's clock on; the last place also holds through the night. */
	day: readonly (readonly [hour: number, map: string, x: number, y: number])[];
	/** What they say to passers-by, in the form of the townsfolk's voices. */
	sayings: Voice["sayings"];
	/** {place} is filled by the server. */
	answers: Readonly<Record<Topic, readonly Line[]>> & Readonly<Partial<Record<Occasion, readonly Line[]>>>;
	/** In a fight beside the player. */
	helps: "strikes" | "misses" | "shields" | "heals";
	/**
	 * Either true or left out; there is no false to write. Whoever lacks it still needs an answer
	 * to the topic "duel", since that one is required, and it should then be worded as a refusal:
	 * Thimble says both hands are busy sewing, and Sundry declares himself beaten without getting
	 * up. With the flag, the same answer is an agreement, as with Latch. Adding or removing it
	 * therefore means rewriting that line too, and looking at the lines for "duels" and "spares".
	 */
	duels?: true;
	/** Says no to everything once. */
	choosy?: true;
	/** What they lay on a trading table, each at most so many times, and what they never take, with the reason. */
	offers: Things;
	/**
	 * The key is the thing, the value the sentence said when it is refused, so Ladle meets a
	 * Jellopy with an apology. A value is a single plain line, without hours or memories to choose
	 * by. These sentences count among the neighbour's lines in the test: they must fit into one
	 * chat message and may not repeat any line of anybody. The key must be a known thing, and it
	 * would make no sense to name it in offers as well; no neighbour does.
	 */
	never: Readonly<Record<string, string>>;
	/** A stall that sells, or one that buys for as much as its purse holds a day. Open while its keeper is at home. */
	stall?: { title: string; sells: Wares; cart: number };
	/**
	 * Two limits work together: an amount for each thing and one purse for all. With Thimble's
	 * purse of 4000, sixty Rabbit Fur at 55 come to 3300 and leave 700, enough for 43 Grub Silk at
	 * 16, though up to 80 are wanted. No single price may exceed the purse, or that thing could
	 * never be sold here, and amount times price must reach 500 so that a walk to the store is
	 * worth it. Its wares must be dropped by some creature and be missing from the townsfolk's
	 * shops.
	 */
	store?: { title: string; buys: Wares; purse: number };
	/** To a newcomer, so many minutes after the first step into the world. */
	letter: { minutes: number; title: string; text: string; holds: Things; zeny: number };
	/** Who is married to them; the two may adopt a player. */
	spouse?: string;
	/** Lends a name to a player who wants to adopt somebody and isn't married. */
	signs?: true;
	/** What walks with them: a pet by its creature, or a homunculus by its class. */
	companion?: { name: string; creature: string; wears?: string } | { name: string; homunculus: number };
}

/**
 * Several lines repeat figures from the data and must change along with them. A saying gives the
 * level as 76, the letter speaks of three Sour Plum, which is what it holds, and it says that six
 * of them live here, which is the length of NEIGHBOURS. The answer about shops sends people to
 * Sundry to buy and to Thimble to sell. The spouse is written on both sides, here and with Ladle,
 * and the family answer asks the player to invite both to a party. Hours [22, 5] run past
 * midnight. Day has Latch indoors from 13 to 15 and in dovezave for the rest.
 */
const LATCH: Neighbour = {
	name: "Latch",
	sex: "F",
	hairStyle: 4,
	hairColor: 7,
	job: 7,
	baseLv: 76,
	jobLv: 50,
	stats: { str: 80, agi: 28, vit: 57, int: 1, dex: 25, luk: 5 },
	wears: ["Captain's Sabre", "Lion Shield", "Knight's Plate", "Iron Greaves", "Bandana", "Wedding Ring"],
	day: [
		[13, "prt_in", 47, 134],
		[15, "dovezave", 158, 183],
	],
	sayings: [
		"Ada balang? Beratur di kiri. Jem dahulu, jeruk kemudian.",
		"Level 76. Sebahagian besarnya balang.",
		"Lawan saya yang paling kuat setakat ini ialah sebalang jeruk Granny Moss. Tiga tidur. Kami saling menghormati.",
		{ below: 10, says: "Baru pindah? Ketuk pintu kami bila-bila. Tak perlu sebab. Gula pun boleh jadi sebab." },
		{ jobs: [1], says: "Swordman? Cuba balang ini. ...Tak apa. Semua orang kalah dengan balang pertama." },
		{ hours: [22, 5], says: "Dah lewat di tempat awak. Pintu ini boleh tunggu. Pintu memang pandai menunggu." },
	],
	answers: {
		hello: [
			{ after: "party", says: "Masuk. Kerusi awak masih di tempat yang sama." },
			{ hours: [22, 5], says: "Ketukan malam. Perlahan, kemas. Awak tak boleh tidur, atau tak mahu?" },
			"Selamat petang. Awak ketuk dulu. Saya suka itu.",
		],
		thanks: ["Sama-sama. Kalau ada balang, bawa. Kalau tak ada, bawa diri."],
		bye: ["Jalan baik-baik. Pintu saya rapat saja, tak berkunci."],
		party: ["Boleh. Saya di depan, awak di tengah, sup di belakang."],
		friend: ["Boleh. Jiran itu kawan yang tinggal dekat dengan gula."],
		guild: ["Pintu Sebelah ada satu peraturan: ketuk dulu. Awak baru saja ketuk. Masuklah."],
		trade: ["Saya datang. Letak barang di atas meja, jangan dalam tangan saya. Nanti ia terbuka."],
		duel: ["Boleh. Saya selalu berhenti sebelum kacanya retak."],
		family: [
			{ after: "party", says: "Kerusi kecil itu masih kosong. Jawab bila awak sedia, bukan bila kami sedia." },
			"Ladle bawa sebalang jem, saya buka. Esoknya dia bawa lagi. Sekarang kami kahwin, dan ada satu kerusi kecil yang kosong. Jemput kami berdua ke party, kalau awak perlukan kerusi.",
		],
		shop: ["Sundry menjual, Thimble membeli. Saya buka penutupnya."],
		where: ["Di {place}. Ketuk apa saja yang dekat, saya dengar."],
		help: [
			"Tekan lama pada seseorang: Trade, Party, Guild, semuanya di situ. Tekan lama pada balang: tak jadi apa-apa. Bawa kepada saya.",
		],
		sun: ["Saya rasa penutupnya ketat. Saya nak cuba, tapi tak sampai."],
		other: ["Saya dengar. Saya cuma tengah pegang balang.", "Itu soalan untuk Ladle. Dia jawab dengan sup."],
		joins: ["Saya ikut. Kalau ada pintu, saya dulu."],
		befriended: ["Nama awak saya tulis di pintu. Di sebelah dalam, supaya tak luntur."],
		invited: ["Dua pintu, satu dinding. Setuju."],
		adopts: ["Kerusi kecil itu dah lama menunggu. Ia tak kata apa-apa, tapi saya dengar ia lega."],
		gives: ["Ambil. Penutupnya dah saya longgarkan."],
		"waits for you": ["Meja ini kosong. Saya suka meja kosong. Tapi silakan."],
		unfair: ["Tadi ada zeny di situ. Kita mula semula, perlahan-lahan."],
		traded: ["Setuju. Jabat tangan? ...Lain kali sajalah. Awak masih perlukan tangan itu."],
		buys: ["Saya ambil yang ini. Kalau penutupnya ketat, lagi bagus."],
		sells: ["Ini dari poket sebelah balang. Awak perlukan ini, saya perlukan poket."],
		helps: ["Berdiri di belakang saya. Saya pegang, awak pukul."],
		duels: ["Mula perlahan-lahan. Beritahu kalau terasa macam balang."],
		yields: ["Cukup. Awak menang. Balang ini piala awak. Isinya jeruk."],
		spares: ["Berhenti. Saya dengar bunyi kaca."],
		stays: ["Ambil masa awak. Saya jaga pintu. Tak ada pintu di sini, tapi saya jaga."],
		leaves: ["Saya balik dulu. Ketuk bila awak dah sedia."],
	},
	helps: "shields",
	duels: true,
	offers: { "Sour Plum": 3, "Goat Cheese": 1, "Red Potion": 5 },
	never: { "Empty Bottle": "Botol kosong? Tak ada apa nak dibuka. Simpanlah." },
	letter: {
		minutes: 4,
		title: "Dari pintu sebelah",
		text: "Selamat datang. Saya jiran awak. Kalau ada bunyi ketukan, itu saya. Kalau ada bunyi 'pop', itu balang. Dalam surat ini ada tiga Sour Plum. Penutupnya dah saya longgarkan. Kami berenam di sini, dan semuanya akan menulis. Jangan risau, yang lain lebih pelik. Ketuk bila-bila. Tak perlu sebab.",
		holds: { "Sour Plum": 3 },
		zeny: 0,
	},
	spouse: "Ladle",
};

/**
 * The last entry of day reaches over midnight: indoors from 21 until 10, with another spell from
 * 13 to 15. That second spell is the time Latch is in prt_in as well, twelve cells away, so the
 * couple can be met together there. The letter tells the hungry to open what is attached, so it
 * must not be sent empty. As healer of the party Ladle has most points in int, and at level 72 he
 * is, like Latch, above the 70 that Smidgen asks of parents. He has no line for "invited".
 */
const LADLE: Neighbour = {
	name: "Ladle",
	sex: "M",
	hairStyle: 6,
	hairColor: 3,
	job: 8,
	baseLv: 72,
	jobLv: 48,
	stats: { str: 1, agi: 5, vit: 42, int: 82, dex: 42, luk: 5 },
	wears: ["Bell Hammer", "Chapel Robe", "Felt Slippers", "Mushroom Hat", "Wedding Ring"],
	day: [
		[10, "dovezave", 157, 202],
		[13, "prt_in", 47, 146],
		[15, "dovezave", 157, 202],
		[21, "prt_in", 47, 146],
	],
	sayings: [
		"Maaf, saya tak nampak awak. Saya tengah minta maaf kepada Poring itu.",
		"Setiap makhluk yang saya pukul, saya hantar sup selepasnya. Mereka tak pernah balas. Mangkuknya pun tidak.",
		"Saya memberkati sup. Kadang-kadang sup yang memberkati saya. Nanti saya cuci jubah ini.",
		{ below: 10, says: "HP awak macam kuah yang tinggal sedikit. Duduk dulu, nanti ia naik sendiri." },
		{ jobs: [4], says: "Acolyte! Rahsianya senang: tangan bersih, hati tenang, api kecil." },
		{ hours: [22, 5], says: "Kalau awak lapar pukul begini, itu bukan lapar. Itu mengantuk yang sesat." },
	],
	answers: {
		hello: [
			{ after: "family", says: "Dah balik? Sup awak di hujung dapur. Yang tak panas sangat." },
			{ after: "party", says: "Awak! Mangkuk awak saya simpan. Ya, sekarang awak ada mangkuk." },
			{ hours: [11, 14], says: "Dah makan tengah hari? Kalau belum, duduk. Kalau dah, duduk juga." },
			"Selamat petang! Maaf, tangan saya berkuah. Saya lambai dengan senduk.",
		],
		thanks: ["Maaf. Eh, sama-sama. Saya selalu tertukar."],
		bye: [
			{ hours: [20, 5], says: "Selamat malam. Kami di sini dah lupa caranya. Tolong ingatkan bila awak balik." },
			"Jumpa lagi. Kalau lapar di jalan, fikir tentang sup, perlahan-lahan.",
		],
		party: ["Boleh! Saya jemput awak sekarang. Maaf kalau bunyinya kuat."],
		friend: ["Kawan? Saya ingat kita memang dah kawan. Maaf, saya terawal."],
		guild: ["Latch pegang kunci, saya pegang senduk. Dua-dua boleh buka pintu. Masuklah."],
		trade: ["Saya datang. Maaf kalau barangnya suam."],
		duel: ["Boleh. Maaf. Saya minta maaf awal-awal, supaya nanti boleh tumpukan perhatian."],
		family: [
			{
				after: "party",
				says: "Mangkuk kecil itu dah saya cuci. Tak payah jawab cepat. Sup memang sedap bila ditunggu.",
			},
			"Isteri saya Latch. Saya jatuh hati pada penutup yang pertama. Kami ada satu mangkuk kecil yang belum bertuan. Jemput kami berdua ke party, nanti saya isi.",
		],
		shop: ["Sup saya tak dijual. Sup diberi, mangkuk dipulangkan. Kalau nak kedai, cari Sundry."],
		where: ["Di {place}. Ikut baunya. Kalau hangit, itu saya juga, maaf."],
		help: ["HP tinggal separuh, duduk. Tinggal suku, minum Red Potion. Kalau dah terbaring, itu pun sejenis duduk."],
		sun: ["Saya rasa ia lapar. Dah empat puluh tidur ia menjenguk tingkap dapur kita."],
		other: ["Maaf, supnya mendidih. Awak kata apa?", "Jawapannya saya tak tahu. Resipinya saya tahu."],
		joins: ["Saya ikut! Kejap, padam api. Sudah. Maaf, api."],
		befriended: ["Saya tak menangis. Ini bawang. Saya memang selalu bawa bawang."],
		adopts: ["Mangkuk kecil itu dah bertuan. Maaf. Ini bawang lagi."],
		gives: ["Ambil, ambil. Masih panas. Maaf, pernah panas."],
		"waits for you": ["Periuk saya dah kosong hari ini. Maaf. Awak pula?"],
		unfair: ["Maaf, tawaran awak mengecut. Bayam pun begitu. Kita masak semula."],
		traded: ["Selamat menjamu selera! Eh. Selamat bertukar."],
		buys: ["Maaf, saya tersentuh barang awak. Sekarang saya kena beli. Saya memang nak."],
		sells: ["Ambillah. Maaf kalau ada bau sup. Semua barang saya begitu."],
		helps: ["Jangan jatuh! Saya tambah kuah. HP, maksud saya."],
		duels: ["Maaf. Maaf. Aduh. Maaf."],
		yields: ["Saya kalah. Awak ada luka? Mari saya tengok."],
		spares: ["Cukup, cukup. Siapa nak sup?"],
		stays: ["Saya kecilkan api. Ambil masa awak."],
		leaves: ["Saya balik ke dapur. Bahagian awak saya tutup dengan pinggan."],
	},
	helps: "heals",
	duels: true,
	offers: { "Barley Bread": 2, "Goat Milk": 1, "Mushroom Soup": 3 },
	never: {
		Jellopy: "Jellopy? Oh. Yang ini saya belum habis minta maaf.",
		"Frog Leg": "Kaki katak? Tidak, tidak. Saya kenal keluarganya.",
	},
	letter: {
		minutes: 12,
		title: "Maaf, surat ini suam",
		text: "Saya tulis di dapur. Kalau hujung surat ini basah, itu bukan air mata, itu kuah. Kalau awak luka, duduk. Kalau awak lapar, buka lampiran. Kalau kedua-duanya, duduk dulu, baru buka. Mangkuknya pulangkan bila-bila. Kami ada sembilan belas. Dulu dua puluh, tapi saya tak nak sebut nama Poring itu.",
		holds: { "Mushroom Soup": 1 },
		zeny: 0,
	},
	spouse: "Latch",
};

/**
 * The joke is that he never quite arrives, and the data plays along. GUILD.members leaves him out,
 * while his answer about the guild and the guild's own notice both say he has nearly joined;
 * entering him there would make both untrue. In a fight he "misses" rather than strikes. The
 * letter names 40 Arrow, the number it holds. Tepat is both his favourite word and the name of his
 * Lunatic, and the name turns up in sayings, answers, a refusal and the letter, so it can't be
 * changed in companion alone.
 */
const NEARLY: Neighbour = {
	name: "Nearly",
	sex: "M",
	hairStyle: 2,
	hairColor: 1,
	job: 3,
	baseLv: 24,
	jobLv: 20,
	stats: { str: 5, agi: 21, vit: 1, int: 5, dex: 33, luk: 1 },
	wears: ["Composite Bow", "Arrow", "Forester's Vest", "Sandals", "Forester's Cap"],
	day: [
		[12, "dovezave", 162, 181],
		[14, "prt_fild08", 172, 359],
	],
	sayings: [
		"Tepat! ...Bukan, aku panggil arnab. Namanya Tepat.",
		"Aku tak pernah tersasar. Poring itu yang berdiri di tempat salah.",
		"Tadi sebatang anak panah aku hampir kena tiga Poring sekali gus. Tiga-tiga tak perasan.",
		{ below: 5, says: "Baru sampai? Berdiri di depan aku. Setakat ini, depan aku paling selamat." },
		{ jobs: [3], says: "Archer juga? Bagus. Kalau dua-dua tersasar, Poring itu terkepung." },
		{ hours: [22, 5], says: "Dah lewat. Tadi aku hampir tertidur. Kau pula, cubalah sampai habis." },
	],
	answers: {
		hello: [
			{ after: "fight", says: "Kau lagi! Poring di sini mesti dah mula berkemas." },
			{ hours: [5, 10], says: "Awalnya! Aku pun hampir bangun." },
			"Hai! Aku hampir tegur kau dulu.",
		],
		thanks: ["Tak ada apa-apa. Betul, hampir tak ada apa-apa."],
		bye: ["Jumpa lagi! Tepat, lambai. ...Dia hampir melambai."],
		party: ["Jom! Aku jemput kau. Tekan cepat, sebelum aku terjemput Poring."],
		friend: ["Kawan? Kita memang dah hampir. Nah, aku buat rasmi."],
		guild: ["Aku hampir jadi ahli Pintu Sebelah. Borangnya tinggal satu ruang kosong: nama."],
		trade: ["Kejap, aku datang. Jangan bergerak. Sasaran bergerak bukan kepakaran aku."],
		duel: ["Boleh. Aku janji anak panah aku takkan kena kau. Itu bukan budi, itu rekod."],
		family: ["Keluarga aku semuanya datang tepat pada masa. Aku ni kejutan."],
		shop: ["Aku cuma ada anak panah terpakai. Semuanya macam baharu. Tak pernah kena apa-apa."],
		where: ["Di {place}. Cari anak panah di tanah, lepas itu cari orang yang mengutipnya."],
		help: ["Tekan makhluk dua kali, tangan kau buat kerja sendiri. Tangan aku pun buat kerja sendiri. Itu masalahnya."],
		sun: ["Aku pernah panah matahari. Hampir kena. Sejak itu ia tak turun-turun. Jangan beritahu orang."],
		other: ["Aku hampir faham. Cuba sekali lagi?", "Tepat! ...Maaf, dia lari. Kau kata apa tadi?"],
		joins: ["Aku ikut! Dah hampir sampai. Kali ini betul-betul hampir."],
		befriended: ["Tepat pun suka kau. Dia hampir tak gigit."],
		invited: ["Guild kau? Aku masuk! Borangnya tak ada ruang nama, kan?"],
		gives: ["Nah. Ini hampir semua yang aku ada."],
		"waits for you": ["Hari ini poket aku kosong. Hampir. Ada habuk. Kau dulu."],
		unfair: ["Eh, zeny tadi ke mana? Biasanya aku yang tersasar."],
		traded: ["Jadi! Kali ini kena betul-betul."],
		buys: ["Aku nak yang itu! ...Yang sebelah pun boleh. Dekat."],
		sells: ["Aku kutip ini masa cari anak panah. Hampir semua yang aku kutip memang bukan anak panah."],
		helps: ["Aku bantu! Tunduk sikit. Bukan makhluk itu. Kau."],
		duels: ["Jangan risau. Berdiri saja di situ, betul-betul di depan aku."],
		yields: ["Aku kalah. Tapi hampir seri, kan? Katakanlah hampir."],
		spares: ["Berhenti! Ada satu yang kena. Aku sendiri terkejut."],
		stays: ["Aku tunggu. Ambil masa kau, aku ada banyak anak panah nak dikutip."],
		leaves: ["Aku balik dulu. Kalau kau baca ini, kita hampir jumpa."],
		companion: ["Tepat itu Lunatic aku. Dia selalu duduk di tempat yang aku bidik. Di situ paling selamat."],
	},
	helps: "misses",
	duels: true,
	offers: { Carrot: 3, "Red Potion": 1, Arrow: 200 },
	never: {
		"Rabbit Fur": "Sorok bulu itu! Tepat tengah tengok.",
		"Hunter's Trap": "Perangkap? Aku yang akan masuk dulu. Simpanlah.",
	},
	letter: {
		minutes: 22,
		title: "Hampir sampai",
		text: "Surat ini patutnya sampai tadi. Aku hantar dengan anak panah, terus ke pintu kau. Ia kena pintu jiran kau. Jiran kau baik, dia tolong hantar. Dalam ini ada 40 Arrow. Semuanya macam baharu, tak pernah kena apa-apa. Kalau kau nampak arnab di padang, panggil 'Tepat'. Kalau ia datang, itu dia. Kalau ia lari, itu pun dia.",
		holds: { Arrow: 40 },
		zeny: 0,
	},
	companion: { name: "Tepat", creature: "Lunatic", wears: "Bell Collar" },
};

/**
 * The only one who is choosy, and so the only one with a line for "no", which invites the player
 * to ask again. Level 9 is quoted in a saying and is the bound for the remark to those of lower
 * level; the answer about help says she is close to Job Level 10, which holds while jobLv is 9.
 * Hers is also the only letter with money in it: the text promises 11 zeny and three Chestnut, as
 * zeny and holds have it. She is the child in the family story, hence a line for "adopts" without
 * a spouse or a ring.
 */
const SMIDGEN: Neighbour = {
	name: "Smidgen",
	sex: "F",
	hairStyle: 3,
	hairColor: 0,
	job: 0,
	baseLv: 9,
	jobLv: 9,
	stats: { str: 5, agi: 5, vit: 10, int: 10, dex: 5, luk: 9 },
	wears: ["Knife", "Novice Guard", "Cotton Shirt", "Novice Egg Cap"],
	day: [
		[17, "dovezave", 161, 183],
		[20, "prt_fild08", 173, 370],
	],
	sayings: [
		"Saya sedang menemu duga keluarga. Awak keluarga? Tak apa. Kalau ternampak satu, beritahu saya.",
		"Dah dua keluarga saya tolak. Kerusi mereka tinggi sangat. Saya tak suka kaki tergantung.",
		"Saya Level 9. Sebelum ini Level 8. Nampak? Rekod saya menaik.",
		{ below: 9, says: "Level awak lebih rendah daripada saya. Saya akan cuba tak menyebutnya lagi." },
		{ from: 60, says: "Wah, Level awak tinggi. Kerusi di rumah awak pun tinggi?" },
		{ hours: [21, 5], says: "Ini waktu tidur awak. Saya ada catat. Awak lewat." },
	],
	answers: {
		hello: [
			{ after: "family", says: "Selamat petang, keluarga. Saya masih ada soalan. Kurang sedikit." },
			{ after: "friend", says: "Selamat petang, kawan. Saya sebut kuat-kuat supaya yang lain dengar." },
			{ hours: [21, 5], says: "Selamat malam. Di sini tiada siapa guna perkataan itu. Masih macam baharu." },
			"Selamat petang. Nama awak dah ada, nama saya dah ada. Kita terus ke soalan kedua.",
		],
		thanks: ["Markah awak naik satu."],
		bye: ["Temu duga ditangguhkan. Awak kekal dalam senarai."],
		party: ["Baik, saya ketua. Syaratnya satu: jangan jalan lebih laju daripada saya."],
		friend: ["Jawatan kawan masih kosong. Ada tiga calon. Dua daripadanya batu."],
		guild: ["Pintu Sebelah dah tawarkan kerusi. Saya akan jawab selepas senja."],
		trade: ["Saya datang. Sediakan barang, dan dua orang yang boleh cerita tentang awak."],
		duel: ["Saya kecil. Nanti awak yang kena terangkan kepada orang."],
		family: [
			"Permohonan dibuka. Bawa dua orang dewasa Level 70, cincin masing-masing, party yang sama, dan kerusi rendah.",
		],
		shop: ["Saya tak jual apa-apa. Saya cuma ada soalan, dan soalan percuma."],
		where: ["Di {place}. Saya yang duduk. Kalau semua orang duduk, saya yang paling pendek."],
		help: [
			"Job Level 10 dan Basic Skill 9, baru boleh pilih job. Saya dah hampir. Saya tak kejar. Topi Novice ini baru muat.",
		],
		sun: ["Matahari pun belum pilih nak duduk di mana. Saya faham dia."],
		other: [
			"Saya tak faham, tapi saya catat.",
			"Soalan saya dulu. Di rumah awak, siapa basuh pinggan?",
			"Jawapan yang menarik. Bukan betul. Menarik.",
		],
		no: ["Jawapan pertama saya selalu tidak. Ia menjimatkan masa. Tanya sekali lagi."],
		joins: ["Diterima. Dalam tempoh percubaan."],
		befriended: ["Tahniah. Dua calon yang lain terima keputusan ini dengan tenang."],
		invited: ["Saya terima. Guild awak masih kecil. Saya pun."],
		adopts: ["Kerusinya rendah, supnya panas, dan awak tanya dua kali. Diterima."],
		gives: ["Ini daripada poket kiri. Poket kanan belum sedia."],
		"waits for you": ["Poket kiri dah kosong. Giliran awak. Saya perhatikan."],
		unfair: ["Tawaran awak berubah selepas saya tengok. Itu saya terpaksa catat."],
		traded: ["Urusan selesai. Awak boleh bernafas."],
		buys: ["Saya beli. Ini bukan pujian. Ini bahan bukti."],
		sells: ["Saya lepaskan yang ini kepada awak. Nanti saya datang memeriksanya."],
		helps: ["Makhluk ini tak buat janji temu! Saya bantu."],
		yields: ["Saya kalah. Tolong tulis di sini, dan di sini."],
		stays: ["Awak diam sepuluh minit. Saya anggap awak sedang berfikir."],
		leaves: ["Saya balik dulu. Markah awak tak turun. Semua orang perlu tidur."],
	},
	helps: "strikes",
	choosy: true,
	offers: { Chestnut: 5, Clover: 1, "Red Apple": 2 },
	never: { "Lantern Candy": "Gula-gula? Daripada orang yang belum habis ditemu duga? Tidak, terima kasih." },
	letter: {
		minutes: 35,
		title: "Keputusan temu duga, bahagian 1",
		text: "Terima kasih kerana lalu di depan saya hari ini. Awak tak tahu itu temu duga. Itu bahagian temu duganya. Markah awak: berjalan 7, rambut 8, tak terpijak saya 10. Bahagian 2 diadakan bila-bila awak singgah. Sila bawa kerusi. Bersama ini elaun perjalanan 11 zeny, dan tiga Chestnut kalau zeny itu tak sedap.",
		holds: { Chestnut: 3 },
		zeny: 11,
	},
};

/**
 * A single entry at hour 0 keeps him on one cell all day and night, and since a stall is open
 * while its keeper is at home, his is closed only when something else calls him away. His answer
 * about shops names the square of Dovezave outright instead of using {place}, so it must follow if
 * he moves. Entries in sells keep the order they are written in, and a saying tells newcomers that
 * their things are in the top row, so the cheap potions and wings belong first. Each price must
 * stay above what the cleverest merchant gets for the same thing in a shop.
 */
const SUNDRY: Neighbour = {
	name: "Sundry",
	sex: "M",
	hairStyle: 5,
	hairColor: 3,
	job: 5,
	baseLv: 38,
	jobLv: 40,
	stats: { str: 26, agi: 1, vit: 43, int: 1, dex: 1, luk: 26 },
	wears: ["Axe", "Merchant's Coat", "Felt Slippers", "Straw Hat"],
	day: [[0, "dovezave", 162, 197]],
	sayings: [
		"Aku tak tidur. Aku berniaga dengan mata tertutup.",
		"Harga itu termasuk aku tak bangun.",
		"Kedai aku tutup bila senja. Ayat itu aku pilih dengan teliti.",
		{
			below: 10,
			says: "Barang orang baru di baris atas. Aku susun begitu supaya tak payah cakap. Tengok, sekarang aku dah cakap.",
		},
		{ jobs: [5], says: "Merchant? Duduk. Itu pelajaran pertama. Pelajaran kedua pun duduk." },
		{ hours: [22, 5], says: "Kau patut tidur. Tengok aku. Beginilah caranya." },
	],
	answers: {
		hello: [
			{ after: "party", says: "Kau. Kaki aku ingat kau. Dua-dua belum maafkan." },
			{ hours: [5, 10], says: "Pagi? Aku belum tidur lagi, jadi aku belum boleh bangun." },
			"Aku dah angguk tadi. Kau tak nampak, tapi aku dah angguk.",
		],
		thanks: ["Hm. Letak saja terima kasih itu di kaunter."],
		bye: ["Jalan elok-elok. Aku tengok dari sini."],
		party: ["Berjalan? ...Yalah. Kejap, aku tutup gerai. Ini pengorbanan. Tolong ingat."],
		friend: ["Boleh. Kawan yang baik tak suruh kita bangun."],
		guild: ["Aku masuk Pintu Sebelah sebab ia di sebelah."],
		trade: ["Gerai kan ada. ...Yalah, yalah. Aku datang."],
		duel: ["Aku kalah. Nampak? Cepat, dan tak payah bangun."],
		family: ["Ada, di utara. Aku turun ke selatan sebab jalannya menurun."],
		shop: ["Gerai aku di dataran Dovezave. Tekan papannya. Jangan tekan aku."],
		where: ["Di mana lagi? {place}. Aku jenis yang boleh dicari."],
		help: ["Beli Fly Wing. Kalau kau sesat, ia bawa kau sesat di tempat lain, tapi cepat."],
		sun: ["Matahari tak nak turun. Orang kata itu pelik. Aku kata itu rakan sekerja."],
		other: ["Hm.", "Aku dengar separuh. Separuh itu bagus.", "Tanya esok. Esok belum ada, jadi kita sama-sama rehat."],
		joins: ["Aku ikut. Kalau lambat, itu bukan aku. Itu cart."],
		befriended: ["Kawan. Bagus. Jangan kejutkan aku untuk meraikannya."],
		gives: ["Nah. Yang ini paling dekat dengan tangan."],
		"waits for you": ["Hari ini aku dah hulur tangan sekali. Kau pula."],
		unfair: ["Zeny kau bangun dan pergi. Aku tak suka benda yang bangun."],
		traded: ["Jadi. Itu kerja aku untuk hari ini."],
		buys: ["Aku beli di gerai orang. Rasanya macam cuti."],
		sells: ["Kau beli, aku tak payah bangun. Lebih banyak kedai patut begini."],
		helps: ["Makhluk, tolong perlahan sikit. ...Yalah, aku bangun."],
		yields: ["Menang, kau menang. Aku memang nak baring."],
		stays: ["Kau diam, aku diam. Party paling sedap setakat ini."],
		leaves: ["Aku balik ke gerai. Papan itu rindu nak bersandar pada aku."],
		companion: ["Siput aku namanya Segera. Dia perlahan, tapi aku lagi perlahan. Jadi dia rasa laju."],
	},
	helps: "strikes",
	offers: { "Barley Bread": 1, "Red Potion": 5, "Fly Wing": 3 },
	never: { Boots: "Kasut? Untuk apa?", "Riding Boots": "Kasut untuk menunggang? Kenapa tak duduk terus?" },
	stall: {
		title: "Ketuk papan, bukan aku",
		cart: 1,
		sells: {
			"Red Potion": [60, 54],
			"Orange Potion": [20, 215],
			"Fly Wing": [30, 65],
			"Butterfly Wing": [10, 320],
			"Barley Bread": [40, 22],
			"Novice Guard": [3, 110],
			"Wool Cap": [2, 750],
			"Pet Incubator": [3, 3200],
			"Lunatic Egg": [1, 900],
			"Mossback Snail Egg": [1, 900],
			"Bow Tie": [2, 540],
			"Gift Box": [5, 330],
		},
	},
	letter: {
		minutes: 50,
		title: "Hm",
		text: "Orang kata jiran baru patut disambut di pintu. Pintu kau jauh. Jadi ini surat. Siput aku yang hantar, namanya Segera. Kalau surat ini lambat, jangan marah dia. Dia dah buat yang terbaik, dan itu lebih daripada aku. Dalam ini ada sehelai Fly Wing, supaya ada seorang antara kita yang bergerak.",
		holds: { "Fly Wing": 1 },
		zeny: 0,
	},
	companion: { name: "Segera", creature: "Mossback Snail", wears: "Postman's Bag" },
};

/**
 * Her store buys and never sells, and the lines say so. One saying names Rabbit Fur and Grub Silk
 * with the creatures that carry them, the letter asks for Rabbit Fur again, so both should stay in
 * buys. All five wares together would cost 8050 a day, about twice the purse, which therefore runs
 * out first. She wears a ring but has no spouse: the answer about family offers her name to
 * somebody who needs a second one, which is what signs stands for. Her saying after "The Long
 * Afternoon" uses the condition of the townsfolk's voices, not one of the memories that answers
 * know.
 */
const THIMBLE: Neighbour = {
	name: "Thimble",
	sex: "F",
	hairStyle: 8,
	hairColor: 6,
	job: 18,
	baseLv: 71,
	jobLv: 45,
	stats: { str: 1, agi: 5, vit: 37, int: 45, dex: 81, luk: 5 },
	wears: ["Kitchen Knife", "Merchant's Coat", "Shoes", "Beret", "Reading Glasses", "Wedding Ring"],
	day: [[0, "dovezave", 151, 197]],
	sayings: [
		"Saya jahit selimut untuk matahari. Dah empat puluh tidur ia tak masuk tidur. Mungkin ia sejuk.",
		"Dari sini, matahari sebesar ibu jari. Jadi saya mula dengan ibu jari.",
		"Benang itu biri-biri saya. Benang yang ini pula benang. Tolong jangan tarik dua-dua.",
		{ below: 12, says: "Lunatic ada Rabbit Fur, Fabre ada Grub Silk. Kalau awak tak perlu, saya perlu." },
		{ hours: [21, 5], says: "Awak menguap! Elok. Tolong menguap ke arah matahari. Mana tahu berjangkit." },
		{
			after: "The Long Afternoon",
			says: "Jadi senja cuma sopan? Selimut ini saya siapkan juga. Orang sopan pun sejuk.",
		},
	],
	answers: {
		hello: [
			{ after: "trade", says: "Awak! Barang awak dah masuk baris ketujuh. Matahari pasti perasan." },
			{ hours: [5, 10], says: "Awal betul awak. Matahari pun baru... tak, ia memang di situ." },
			"Selamat petang. Jangan bergerak. Sembilan jengkal. Terima kasih, sekarang boleh.",
		],
		thanks: ["Sama-sama. Kalau ada bulu di baju awak, itu pun saya terima."],
		bye: ["Jalan baik-baik. Kalau terkoyak, saya ada benang. Dua jenis."],
		party: ["Boleh. Saya lipat kedai dulu. Benang ikut, dia mengembek ikut rentak."],
		friend: ["Boleh. Kita jahit longgar dulu, kemudian baru ketat."],
		guild: ["Pintu Sebelah beri saya dinding untuk sandarkan selimut. Sekarang dindingnya pun tidur lena."],
		trade: ["Saya datang. Kalau lembut, saya berminat. Kalau tajam, sarungkan dulu."],
		duel: ["Tak boleh. Dua-dua tangan saya sedang menjahit."],
		family: [
			"Saya seorang, dengan seekor biri-biri. Tapi borang anak angkat perlukan dua nama dan dua cincin. Nama saya jarang dipakai. Kalau awak perlukan satu, pinjamlah.",
		],
		shop: ["Kedai saya membeli, bukan menjual. Bulu, sutera, apa saja yang lembut. Tekan papan di atas kepala saya."],
		where: ["Di {place}. Ikut benang. Yang panjang, bukan yang mengembek."],
		help: ["Barang yang jatuh jangan dibuang. Selalu ada orang pelik yang membelinya. Di sini, orang itu saya."],
		sun: ["Besar ibu jari, panas macam sup, dan tak pernah berselimut. Kalau awak, boleh tidur?"],
		other: [
			"Maaf, jarum di mulut. Angguk sekali untuk ya.",
			"Tujuh, lapan... ah. Tak apa. Selimut ini memang belum ada hujung.",
		],
		joins: ["Saya ikut. Awak jalan, saya menjahit sambil jalan. Jangan belok mengejut."],
		befriended: ["Nama awak saya sulam di tepi selimut. Tepinya selalu berpindah, tapi nama awak ikut."],
		gives: ["Ambil. Ini lebihan dari tepi selimut."],
		"waits for you": ["Lebihan hari ini dah habis dijahit. Awak bawa apa?"],
		unfair: ["Tawaran awak terbuka jahitannya. Kita mula dari simpul pertama."],
		traded: ["Kemas. Sambungannya pun tak nampak."],
		buys: ["Saya beli. Kalau tak jadi selimut, jadi sarung jarum."],
		helps: ["Benang, ke tepi! Yang ini bukan kawan."],
		yields: ["Awak menang. Pegang hujung benang ini, saya nak baring sekejap."],
		stays: ["Elok betul awak diam. Macam patung baju. Saya sambung menjahit."],
		leaves: ["Saya buka kedai semula. Tempat awak saya tanda dengan jarum. Jangan duduk mengejut."],
		companion: ["Benang beri saya bulu, saya beri dia nasihat. Setakat ini dia yang untung."],
	},
	helps: "strikes",
	offers: { Fluff: 2, "Wool Yarn": 1, "Linen Cloth": 2 },
	never: {
		"Candle Stub": "Lilin? Dekat bulu? Tolong undur tiga langkah.",
		Firework: "Bunga api? Dekat selimut? Tolong undur tiga puluh langkah.",
	},
	store: {
		title: "Bulu untuk matahari",
		purse: 4000,
		buys: {
			"Rabbit Fur": [60, 55],
			"Grub Silk": [80, 16],
			"Fox Tail": [10, 122],
			"Wolf Pelt": [15, 88],
			"Boar Hide": [15, 62],
		},
	},
	letter: {
		minutes: 70,
		title: "Ukuran awak",
		text: "Awak lalu tadi, dan saya sempat mengukur. Sembilan jengkal, kalau tak melompat. Saya jahitkan sesuatu, tapi ia jadi selimut. Semua yang saya jahit jadi selimut. Jadi saya kirim Fluff saja, untuk poket yang berangin. Kalau awak jumpa Rabbit Fur, kedai saya di dataran. Matahari kirim salam. Ia tak cakap, tapi saya rasa begitu.",
		holds: { Fluff: 3 },
		zeny: 0,
	},
	signs: true,
	companion: { name: "Benang", homunculus: 6002 },
};

/**
 * The order is that of the letters: after 4, 12, 22, 35, 50 and 70 minutes, though the minutes in
 * each letter decide, not the place in this list. Whoever isn't listed here can't be found by name
 * and isn't checked. A seventh neighbour would touch more than this line: the test counts six
 * different places at every hour, Latch's letter says there are six, and all letters together must
 * stay below the worth of a newcomer's bag. The constants above have to be defined before this
 * line runs.
 */
export const NEIGHBOURS: readonly Neighbour[] = [LATCH, LADLE, NEARLY, SMIDGEN, SUNDRY, THIMBLE];

/**
 * Both names are lowered before comparing, so "latch" and "LATCH" find Latch, as a player may type
 * it in a whisper. Otherwise the whole name has to match: "Lat" or a name with a space at the end
 * finds nobody. Callers get undefined for anyone who isn't a neighbour, real players included, and
 * must handle that. The first match wins, so two neighbours whose names differ only in capitals
 * could not both be reached.
 */
export const neighbourNamed = (name: string): Neighbour | undefined =>
	NEIGHBOURS.find((who) => who.name.toLowerCase() === name.toLowerCase());

/** The emblem's colours are those of the client's editor; a point is transparent. */
const INKS: Record<string, number> = { ".": 0xff00ff, k: 0, w: 0xffffff, o: 0xffa500, y: 0xffe04b, n: 0x784830 };

/** A door, ajar, with a knocker. */
const EMBLEM = `
........................
...kkkkkkkkkkkkkkkkkk...
...knnnnnnnnnnnnnnnnk...
...knkkkkkkkkkkkkkknk...
...knkyyyyyyyyykkkknk...
...knkyyyyyyykknnkknk...
...knkyyyyykknnnnkknk...
...knkyyywyknnnnnkknk...
...knkyywwyknnnnnkknk...
...knkyywwyknnonnkknk...
...knkyywwyknononkknk...
...knkyywwyknnonnkknk...
...knkyywwyknnnnnkknk...
...knkyywwyknnnnnkknk...
...knkyyywyknnnnnkknk...
...knkyyyyyknnnnnkknk...
...knkyyyyyykknnnkknk...
...knkyyyyyyyykknkknk...
...kkkyyyyyyyyyykkkkk...
....oyyyyyyyyyyyyo......
...oyyyyyyyyyyyyo.......
..ooyyyyyyyyyyoo........
..oooooooooooo..........
........................
`;

/**
 * The rights of a rank are single bits added up in its mode, so they can be joined with | and
 * tested one by one with &. The key holder's 1 | 16 | 256 makes 273, the ladle holder's 1 | 256
 * makes 257. All three constants must stand above GUILD, which reads them as soon as the module
 * loads.
 */
const INVITES = 1;
/**
 * Given to rank 0 alone, and so, among the four members, to Latch alone. Ladle's 257 & 16 is 0: he
 * may bring people in but not put them out.
 */
const EXPELS = 16;
/**
 * Ranks 0 to 2 have it, and with them every neighbour in the guild. The last rank has mode 0, so a
 * newcomer begins without any of the three rights until somebody raises their rank.
 */
const STORES = 256;

/**
 * The numbers in members are positions in ranks, so inserting or reordering ranks moves everybody:
 * Latch 0 is the key holder, Ladle 1 the ladle holder, Sundry and Thimble 2 have a chair. Member
 * names must be spelt exactly as in NEIGHBOURS. Names may take 23 bytes, the notice 59 for its
 * subject and 119 for its text. The emblem is worked out once, on loading: all white space is
 * dropped from the drawing and each remaining letter becomes its ink, so line breaks there are
 * free, but 24 rows of 24 letters must remain and each letter needs an entry in INKS.
 */
export const GUILD = {
	name: "Pintu Sebelah",
	level: 5,
	/** By their numbers; 0 leads. */
	ranks: [
		{ name: "Pemegang Kunci", mode: INVITES | EXPELS | STORES, donation: 0 },
		{ name: "Pemegang Senduk", mode: INVITES | STORES, donation: 0 },
		{ name: "Ada Kerusi", mode: STORES, donation: 0 },
		{ name: "Baru Ketuk", mode: 0, donation: 0 },
	],
	/** Newcomers begin at the last rank. Nearly has nearly joined. */
	members: { Latch: 0, Ladle: 1, Sundry: 2, Thimble: 2 } as Readonly<Record<string, number>>,
	notice: {
		subject: "Ketuk dulu",
		text: "Pintu tak berkunci. Ketuk juga, itu adabnya. Yang masuk terakhir, jangan tutup: Nearly hampir sampai.",
	},
	/** 576 colours, row by row from the top. */
	emblem: [...EMBLEM.replace(/\s/g, "")].map((ink) => INKS[ink]!),
};
