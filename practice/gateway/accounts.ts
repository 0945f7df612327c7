// Registering, logging in and out.

import type { KeptFile } from "../../host/kept-file";
import { type Account, accountNamed, accountWithEmail, type People, SLOTS } from "../people";
import { text } from "./given";
import { hashPassword, hashToken, isPassword, newToken } from "./passwords";
import { keepOrRefuse, Refusal } from "./refusal";
import type { Routes } from "./server";

const NAME = /^\w{4,23}$/;
const EMAIL = /^[\w.-]+@[\w.-]+\.\w+$/;
const isGoodPassword = (password: string): boolean =>
	password.length >= 6 && password.length <= 200 && [/[A-Z]/, /[a-z]/, /\d/].every((kind) => kind.test(password));

/** After so many wrong passwords in a row, an account's name rests for a while. */
const TRIES = 5;
const REST = 30_000;

/** Counts tries, not failures: many at once would all begin before the first has failed. */
class Tries {
	/**
	 * Keyed by the name as it was typed, lower-cased, whether or not such an account exists. An
	 * entry goes when its time is up or the right password is given.
	 */
	private readonly made = new Map<string, { count: number; until: number }>();

	/**
	 * Throws before it writes, so a refused try neither adds to the count nor prolongs the rest.
	 * With eight tries at once the first five find counts 0 to 4 and pass; the other three find 5
	 * and get 429.
	 */
	begin(name: string): void {
		const now = performance.now();
		// Sweeps out whatever has expired under other names too, or the map would grow with each
		// name that was tried once.
		for (const [other, { until }] of this.made) if (until <= now) this.made.delete(other);
		const count = this.made.get(name)?.count ?? 0;
		if (count >= TRIES) throw new Refusal("Terlalu banyak percubaan. Cuba lagi dalam setengah minit.", 429);
		this.made.set(name, { count: count + 1, until: now + REST });
	}

	succeed(name: string): void {
		this.made.delete(name);
	}
}

/** `takeOut` ends what the account is still playing; a player is in the world once. */
export function accountRoutes(kept: KeptFile<People>, takeOut: (account: Account) => void): Routes {
	const people = kept.value;
	const tries = new Tries();

	// The name is looked at before the email, so when both are taken only the name is reported.
	const refusalFor = (name: string, email: string): string | undefined =>
		accountNamed(people, name)
			? "Username telah didaftarkan!"
			: accountWithEmail(people, email)
				? "Email telah didaftarkan!"
				: undefined;

	function endSession(hash: string): void {
		const at = people.sessions.findIndex((session) => session.hash === hash);
		// Without the check an unknown hash would give -1, and splice would then remove the last
		// session in the list, which is somebody else's.
		if (at >= 0) people.sessions.splice(at, 1);
		kept.save();
	}

	return {
		open: {
			"GET /api/check_reg"({ given }) {
				const message = refusalFor(text(given.username), text(given.email));
				return message ? { available: false, message } : { available: true };
			},

			async "POST /api/register"({ given }) {
				const name = text(given.username);
				const email = text(given.email);
				const password = text(given.password);
				if (!NAME.test(name) || !EMAIL.test(email) || !isGoodPassword(password))
					throw new Refusal("Maklumat pendaftaran tidak sah.");
				const hashed = await hashPassword(password);
				// Looked up only after the hashing, which lets other requests run. From here to
				// the push nothing waits, so two registrations of one name can't both get through.
				const message = refusalFor(name, email);
				if (message) throw new Refusal(message);
				people.lastAccount += 1;
				const slots = Array.from({ length: SLOTS }, () => null);
				people.accounts.push({ id: people.lastAccount, name, email, password: hashed, slots, storage: [] });
				// Taking back the last entry is enough, as it was pushed just before. The number
				// in lastAccount stays used, which leaves a gap but no duplicate.
				keepOrRefuse(kept, () => people.accounts.pop());
				return { account_id: people.lastAccount };
			},

			async "POST /api/login"({ given }) {
				const name = text(given.username).toLowerCase();
				tries.begin(name);
				const account = accountNamed(people, name);
				// An unknown name and a wrong password end in the same refusal, so the answer
				// doesn't tell which names exist.
				if (!account || !(await isPassword(text(given.password), account.password)))
					throw new Refusal("Username atau password salah.", 403);
				tries.succeed(name);
				takeOut(account);
				const token = newToken();
				// An account has one session at a time: a new login drops the older one. Only the
				// token's hash is stored, so the token itself is known just from the reply.
				people.sessions = people.sessions.filter((session) => session.account !== account.id);
				people.sessions.push({ hash: hashToken(token), account: account.id, used: Date.now() });
				kept.save();
				return { session: token, account_id: account.id };
			},

			/** Ends a session that may have ended already. */
			"POST /api/game/close"({ token }) {
				const hash = hashToken(token);
				const session = people.sessions.find((held) => held.hash === hash);
				// Without a session the id is compared with undefined and matches no account, so
				// nobody is taken out and the reply is still an empty success.
				const account = people.accounts.find(({ id }) => id === session?.account);
				if (account) takeOut(account);
				endSession(hash);
				return {};
			},
		},
		own: {},
	};
}
