// Passwords are kept as slow, salted hashes; session tokens as quick ones, since nobody can guess a token.

import { createHash, randomBytes, scrypt, timingSafeEqual } from "node:crypto";
import { promisify } from "node:util";
import type { Account } from "../people";

const slowHash = promisify<string, Buffer, number, Buffer>(scrypt);
/**
 * Hashes kept before a change of this number would no longer be comparable: timingSafeEqual throws
 * on buffers of unequal length instead of giving false.
 */
const LENGTH = 32;

export async function hashPassword(password: string): Promise<Account["password"]> {
	const salt = randomBytes(16);
	const hash = await slowHash(password, salt, LENGTH);
	return { salt: salt.toString("base64"), hash: hash.toString("base64") };
}

export async function isPassword(password: string, kept: Account["password"]): Promise<boolean> {
	// The kept salt has to go in again, since a new one would give other bytes even for the right
	// password.
	const hash = await slowHash(password, Buffer.from(kept.salt, "base64"), LENGTH);
	return timingSafeEqual(hash, Buffer.from(kept.hash, "base64"));
}

export const newToken = (): string => randomBytes(32).toString("base64url");

/**
 * Without a salt the same token gives the same text each time, so a session can be looked up by
 * its hash.
 */
export const hashToken = (token: string): string => createHash("sha256").update(token).digest("base64");
