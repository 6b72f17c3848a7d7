import { Hono } from "hono";
import { layNotesOver } from "../../src/services/codexNotes/CodexNotes";
import { readCodexNotes } from "../../src/services/codexNotes/readCodexNotes";
import type { CodexSpeculativeEntry, CodexState } from "../../src/services/records/codex";
import { jsonBody, textOf } from "../jsonBody";
import { Refusal } from "../Refusal";
import type { ServiceEnv } from "../serviceEnv";

/** The author's notebook of a book, kept as the page sends it. */
export const codexRoutes = () =>
  new Hono<ServiceEnv>()
    .get("/api/codex/:bookId", async (context) => {
      const bookId = context.req.param("bookId");
      const state = await context.var.author.books.readSupplement<CodexState>(bookId, "codex");
      return context.json(state ?? emptyState(bookId));
    })
    .post("/api/codex/:bookId", async (context) => {
      const bookId = context.req.param("bookId");
      const sent = await jsonBody(context);
      if (typeof sent.fieldEdits !== "object" || !Array.isArray(sent.threads)) {
        throw new Refusal(400, "This is no notebook.");
      }
      await context.var.author.books.updateSupplement<CodexState>(bookId, "codex", (old) => ({
        ...emptyState(bookId),
        ...sent,
        // Another window may have sent others meanwhile.
        ...layNotesOver(readCodexNotes(old ?? {}), readCodexNotes(sent)),
        // They come one by one, and the page never sends them back.
        speculativeEntries: old?.speculativeEntries ?? [],
      }));
      return context.json({ saved: true });
    })
    .post("/api/codex/:bookId/speculative", async (context) => {
      const bookId = context.req.param("bookId");
      const entry = await jsonBody(context);
      if (!textOf(entry.id)) throw new Refusal(400, "This is no entry of the notebook.");
      await context.var.author.books.updateSupplement<CodexState>(bookId, "codex", (old) => {
        const state = old ?? emptyState(bookId);
        const others = state.speculativeEntries.filter((one) => idOf(one) !== entry.id);
        return { ...state, speculativeEntries: [...others, entry] };
      });
      return context.json({ saved: true });
    });

const emptyState = (bookId: string): CodexState => ({
  bookId,
  userId: "",
  fieldEdits: {},
  conflicts: [],
  threads: [],
  speculativeEntries: [],
});

const idOf = (entry: unknown) => (entry as CodexSpeculativeEntry).id;
