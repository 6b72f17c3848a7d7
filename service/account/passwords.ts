import { randomBytes, scrypt, timingSafeEqual } from "node:crypto";

/** What is kept of a password. */
export interface PasswordHash {
  salt: string;
  hash: string;
}

// 32 MB and a fifth of a second for each guess.
const COST = { N: 2 ** 15, r: 8, p: 3, maxmem: 2 ** 26 };

export async function hashPassword(password: string): Promise<PasswordHash> {
  const salt = randomBytes(16).toString("base64");
  return { salt, hash: (await derive(password, salt)).toString("base64") };
}

export async function isPassword(password: string, { salt, hash }: PasswordHash): Promise<boolean> {
  return timingSafeEqual(await derive(password, salt), Buffer.from(hash, "base64"));
}

// The same letter can be typed as one character or as two.
const derive = (password: string, salt: string): Promise<Buffer> =>
  new Promise((resolve, reject) =>
    scrypt(password.normalize("NFKC"), salt, 32, COST, (error, key) =>
      error ? reject(error) : resolve(key),
    ),
  );
