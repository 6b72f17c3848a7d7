import { randomBytes } from "node:crypto";

/** A new id that can't be guessed, is fit for a folder's name, and says what it stands for. */
export function readableId(text: string, fallback: string): string {
  const plain = text.normalize("NFKD").replace(/\p{M}/gu, "").toLowerCase();
  const words = plain
    .match(/[a-z0-9]+/g)
    ?.join("-")
    .slice(0, 40)
    .replace(/-$/, "");
  return `${words ?? fallback}-${randomBytes(5).toString("hex")}`;
}

/** Also keeps ids from outside within the folder that they are looked for in. */
export const isReadableId = (text: string) => /^[a-z0-9]+(-[a-z0-9]+)*$/.test(text);
