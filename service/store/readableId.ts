import { randomBytes } from "node:crypto";

/** A new id that can't be guessed, is fit for a folder's name, and says what it stands for. */
export const readableId = (text: string, fallback: string): string =>
  `${wordsOf(text) ?? fallback}-${randomBytes(5).toString("hex")}`;

/** Whether the id may have been made from this text. */
export const isIdOf = (id: string, text: string): boolean => wordsIn(id) === wordsOf(text);

/** What is left in an id of the title that it was made from. */
export const titleIn = (id: string): string =>
  wordsIn(id)
    .replaceAll("-", " ")
    .replace(/^./, (letter) => letter.toUpperCase());

const wordsIn = (id: string) => id.replace(/-[0-9a-f]{10}$/, "");

function wordsOf(text: string): string | undefined {
  const plain = text.normalize("NFKD").replace(/\p{M}/gu, "").toLowerCase();
  return plain
    .match(/[a-z0-9]+/g)
    ?.join("-")
    .slice(0, 40)
    .replace(/-$/, "");
}

/** Also keeps ids from outside within the folder that they are looked for in. */
export const isReadableId = (text: string) => /^[a-z0-9]+(-[a-z0-9]+)*$/.test(text);
