/*
 * Reads and saves the notebook of a book as its "codex" supplement. The page sends its whole state
 * at once, but speculative entries arrive by a route of their own, so each way of saving has to
 * preserve what the other one stored.
 */
import { layNotesOver } from "../../src/services/codexNotes/CodexNotes";
import { readCodexNotes } from "../../src/services/codexNotes/readCodexNotes";
import type { CodexSpeculativeEntry, CodexState } from "../../src/services/records/codex";
import type { AuthorRoutes } from "../answerRequests";
import { jsonBody, textOf } from "../jsonBody";
import { Refusal } from "../Refusal";

/** The author's notebook of a book, kept as the page sends it. */
export const codexRoutes = {
  "GET /api/codex/:bookId": async ({ author, bookId }) => {
    // A book without a saved notebook gets an empty one, and nothing is written for it.
    const state = await author.books.readSupplement<CodexState>(bookId, "codex");
    return state ?? emptyState(bookId);
  },
  "POST /api/codex/:bookId": async ({ author, bookId, context }) => {
    const sent = await jsonBody(context);
    if (typeof sent.fieldEdits !== "object" || !Array.isArray(sent.threads)) {
      throw new Refusal(400, "This is no notebook.");
    }
    // The order of the spreads matters, since later ones win: defaults, then what was sent, then
    // the merged notes, and last the stored entries, whatever the page sent for them.
    await author.books.updateSupplement<CodexState>(bookId, "codex", (old) => ({
      ...emptyState(bookId),
      ...(sent as Partial<CodexState>),
      // Another window may have sent others meanwhile.
      ...layNotesOver(readCodexNotes(old ?? {}), readCodexNotes(sent)),
      // They come one by one, and the page never sends them back.
      speculativeEntries: old?.speculativeEntries ?? [],
    }));
    return { saved: true };
  },
  "POST /api/codex/:bookId/speculative": async ({ author, bookId, context }) => {
    const entry = await jsonBody(context);
    if (!textOf(entry.id)) throw new Refusal(400, "This is no entry of the notebook.");
    await author.books.updateSupplement<CodexState>(bookId, "codex", (old) => {
      const state = old ?? emptyState(bookId);
      // An entry sent again replaces the one with its id and moves to the end: s1, s2 and a new s1
      // become s2, s1.
      const others = state.speculativeEntries.filter((one) => idOf(one) !== entry.id);
      return { ...state, speculativeEntries: [...others, entry] };
    });
    return { saved: true };
  },
} satisfies Partial<AuthorRoutes>;

const emptyState = (bookId: string): CodexState => ({
  bookId,
  userId: "",
  fieldEdits: {},
  conflicts: [],
  threads: [],
  speculativeEntries: [],
});

/**
 * The cast checks nothing at run time. Entries are stored as they were sent, with only their id
 * looked at.
 */
const idOf = (entry: unknown) => (entry as CodexSpeculativeEntry).id;
