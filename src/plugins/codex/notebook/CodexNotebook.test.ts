/*
 * These tests drive a whole notebook through edits, failures and restarts and look at what reaches
 * a pretended service. The stubbed `fetch` keeps the last state posted in `service` and adds a
 * line to `saves` for each post, with the fake second at which it came. Time moves through `pass`,
 * which turns the fake clock and lets the database finish on both sides of it. All of them share
 * one database that nothing here empties, so the book ids matter.
 */
import "fake-indexeddb/auto";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { addFieldVersion, getFieldEdits } from "../../../services/codexNotes/fieldEdits";
import { addMessage } from "../../../services/codexNotes/threads";
import type { CodexState } from "../../../services/records/codex";
import { CodexNotebook } from "./CodexNotebook";

const USER = { token: "secret", userEmail: "a@b.c" } as const;
const service = { stored: {} as unknown, isDown: false };
/** What reached the service: the second, and the author's texts and words. */
let saves: string[] = [];

beforeEach(() => {
  // The database works with the real `setImmediate`.
  vi.useFakeTimers({ now: 0, toFake: ["setTimeout", "clearTimeout", "Date"] });
  // A POST replaces all that is stored, as a save carries the whole state. Other requests just get
  // back what is there.
  vi.stubGlobal("fetch", async (_url: string, { method, body }: RequestInit) => {
    // `fetch` itself rejects with a TypeError when the network fails, so the notebook sees a
    // failure that it may try again.
    if (service.isDown) throw new TypeError("Failed to fetch");
    if (method === "POST") {
      service.stored = JSON.parse(String(body));
      saves.push(`${Date.now() / 1000}: ${listWords(service.stored as CodexState)}`);
    }
    return Response.json(service.stored);
  });
  // The notebook logs the failures that these tests cause on purpose.
  for (const channel of ["debug", "info", "warn", "error"] as const) {
    vi.spyOn(console, channel).mockReturnValue();
  }
  Object.assign(service, { stored: {}, isDown: false });
  saves = [];
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

/**
 * Field values come before messages, whatever was written first, so the expected strings list them
 * in that order.
 */
const listWords = ({ fieldEdits, threads }: Pick<CodexState, "fieldEdits" | "threads">) =>
  [
    ...Object.values(fieldEdits).flatMap((edits) => edits.flatMap((edit) => edit.valuesByVersion)),
    ...threads.flatMap((thread) => thread.messages),
  ]
    .map((item) => ("value" in item ? item.value : item.content))
    .join(" ");

/** Lets the database do its work before and after. */
async function pass(seconds: number) {
  await settle();
  await vi.advanceTimersByTimeAsync(seconds * 1000);
  await settle();
}

async function settle() {
  // `setImmediate` is not among the faked timers, so these turns are real and pass without moving
  // the clock.
  for (let turn = 0; turn < 20; turn += 1) await new Promise((resolve) => setImmediate(resolve));
}

function write(notebook: CodexNotebook, value: string) {
  const version = { value, provenance: "user", timestamp: Date.now() } as const;
  notebook.changeFieldEdits((edits) => addFieldVersion(edits, "anna", "role", version));
}

const say = (notebook: CodexNotebook, content: string) =>
  notebook.changeThreads((threads) =>
    addMessage(threads, "default", { id: content, role: "user", content, timestamp: 0 }),
  );

// The empty notes go out at 1.5. The second "smith" changes nothing, while "queen" at 5 moves the
// save from 5.5 to 6.5. The question at 10 starts no timer while the panel is open and waits for
// `close` at 20.
test("notes are sent once after a load, after the last of several edits, and when the panel goes", async () => {
  const notebook = new CodexNotebook("b", USER);
  const close = notebook.open(USER);
  await pass(4);
  write(notebook, "smith");
  await pass(1);
  write(notebook, "smith");
  write(notebook, "queen");
  await pass(5);
  say(notebook, "why?");
  await pass(10);
  close();
  await pass(0);
  expect(saves).toEqual(["1.5: ", "6.5: smith queen", "20: smith queen why?"]);
});

test("what is written while the service is away comes after what it has", async () => {
  const anna = { entityId: "anna", field: "role", valuesByVersion: [{ value: "smith" }] };
  // The damaged items have to be dropped in reading, or they would break the merge or show up in
  // the words.
  service.stored = {
    fieldEdits: { anna: [null, { field: "age" }, anna], bob: "damaged" },
    threads: [{ id: "t-1", name: "Old", messages: [{ content: "hello" }, 7] }, {}],
  };
  service.isDown = true;
  const notebook = new CodexNotebook("b", USER);
  const close = notebook.open(USER);
  await pass(4);
  expect(notebook.getState().saveError).toBe("Failed to load Codex state from server");
  write(notebook, "queen");
  say(notebook, "why?");
  close();
  await pass(60);
  expect(saves).toEqual([]);
  service.isDown = false;
  await pass(20);
  // The retry after at most 15 seconds loads first and then saves, so the stored words stand
  // before the new ones. The second of that save doesn't matter here.
  expect(saves).toEqual([expect.stringMatching(/: smith queen hello why\?$/)]);
  const { fieldEdits } = notebook.getState().notes;
  expect(getFieldEdits(fieldEdits, "anna")).toHaveLength(1);
  expect(notebook.isOnItsWay).toBe(false);
});

test("what a crash has kept from the service is sent after the next start", async () => {
  service.isDown = true;
  const crashed = new CodexNotebook("c", USER);
  crashed.open(USER);
  await pass(4);
  write(crashed, "queen");
  // No time passes, but the database gets its turns to keep "queen" before the notebook is cut
  // off.
  await pass(0);
  crashed.open(null); // it sends nothing more

  service.isDown = false;
  // A new notebook has empty notes, so "queen" can come from the database alone.
  new CodexNotebook("c", USER).open(USER);
  await pass(4);
  expect(saves).toEqual([expect.stringMatching(/: queen$/)]);
});
