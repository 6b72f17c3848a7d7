import { type DBSchema, type IDBPDatabase, openDB } from "idb";
import { windowName } from "./endpoints/knownTexts";
import { logger } from "./logger";

/**
 * What an author has written and the service lacks, on this machine's disk: it outlives a crash. Each window
 * keeps its own, in parts that are written by themselves.
 */
interface UnsentSchema extends DBSchema {
  copies: { key: [subject: string, window: string, part: string] | string; value: unknown };
}

export interface UnsentWork {
  window: string;
  /** Null stands for one that can't be read: longer ones lie in files of their own, which may be damaged. */
  parts: Record<string, unknown>;
}

const LOCK = "Quillet window ";
/**
 * Held until this page is left: nobody else touches its work before. A browser may keep it for "Back" after
 * that, with all that it holds.
 */
globalThis.navigator?.locks?.request(
  LOCK + windowName,
  () => new Promise((release) => globalThis.addEventListener?.("pagehide", release)),
);

let opening: Promise<IDBPDatabase<UnsentSchema>> | undefined;

interface OwnPart {
  content: unknown;
  isWritten: boolean;
}

/** What this window keeps, by subject and part. */
const own = new Map<string, Map<string, OwnPart>>();

/** Replaces these parts of this window's work. Ends when they are on the disk; what is there already stays. */
export async function keepUnsent(subject: string, parts: UnsentWork["parts"]): Promise<void> {
  const ownParts = own.get(subject) ?? new Map<string, OwnPart>();
  own.set(subject, ownParts);
  const changed = Object.entries(parts).flatMap(([name, content]) => {
    const before = ownParts.get(name);
    if (before?.isWritten && before.content === content) return [];
    const part: OwnPart = { content, isWritten: false };
    ownParts.set(name, part);
    return [{ name, part }];
  });
  const database = await openStore();
  // Strict: not merely handed to the system, which a power cut would stop as well.
  const transaction = database.transaction("copies", "readwrite", { durability: "strict" });
  const written = changed.map(({ name, part }) =>
    transaction.store.put(part.content, [subject, windowName, name]),
  );
  transaction.commit(); // also where the page stands still from now on
  await Promise.all([...written, transaction.done]);
  for (const { part } of changed) part.isWritten = true;
}

/** The browser closes the database when the author clears its data, also while he writes. */
function keepAllAgain() {
  opening = undefined;
  for (const [subject, ownParts] of own) {
    const parts = Object.fromEntries([...ownParts].map(([name, { content }]) => [name, content]));
    for (const part of ownParts.values()) part.isWritten = false;
    keepUnsent(subject, parts).catch((error) =>
      logger.warn("[unsentWork] Work could not be kept again", { subject, reason: String(error) }),
    );
  }
}

/** Of this window, and of all that are closed. */
export async function findUnsent(subject: string): Promise<UnsentWork[]> {
  const others = await findOtherWindows();
  const works = new Map<string, UnsentWork>();
  // Earlier versions of the program kept nothing but one DOCX for each book.
  const old = await read(subject);
  if (old !== undefined) works.set("", { window: "", parts: { docx: old } });
  for (const key of await (await openStore()).getAllKeys("copies", allOf(subject))) {
    const [, window = "", part = ""] = key;
    if (others.has(window)) continue;
    const work = works.get(window) ?? { window, parts: {} };
    work.parts[part] = await read(key);
    works.set(window, work);
  }
  return [...works.values()];
}

/** In a transaction of its own, since it ends with one that can't be read. */
async function read(key: UnsentSchema["copies"]["key"]): Promise<unknown> {
  const { store, done } = (await openStore()).transaction("copies");
  const [content] = await Promise.all([store.get(key), done]).catch(() => [null]);
  return content;
}

export async function forgetUnsent(subject: string, window = windowName): Promise<void> {
  if (window === windowName) own.delete(subject);
  await (await openStore()).delete("copies", window ? allOf(subject, window) : subject);
}

const allOf = (...start: string[]) => IDBKeyRange.bound(start, [...start, []]);

async function findOtherWindows(): Promise<Set<string>> {
  const { held = [] } = (await globalThis.navigator?.locks?.query()) ?? {};
  const names = held.map(({ name = "" }) => name).filter((name) => name.startsWith(LOCK));
  return new Set(
    names.map((name) => name.slice(LOCK.length)).filter((name) => name !== windowName),
  );
}

function openStore() {
  opening ??= openDB<UnsentSchema>("QuilletSafetyCopies", 1, {
    upgrade: (created) => void created.createObjectStore("copies"),
    terminated: keepAllAgain,
  });
  opening.catch(() => {
    opening = undefined; // the next call tries again
  });
  return opening;
}
