/*
 * Takes in writing sessions and answers them, or the profile that they add up to. Both ways of
 * sending one end in `keepSession`, which lays the new fields over the stored session and has
 * `toSession` check the result. The profile is made from the weekly sums of `readWeeks`.
 */
import type { WritingSession } from "../../src/services/records/writingSession";
import type { AuthorRoutes } from "../answerRequests";
import { jsonBody } from "../jsonBody";
import { Refusal } from "../Refusal";
import type { Author } from "../store/Author";
import { summarizeWriting } from "./summarizeWriting";
import { readWeeks } from "./writingWeeks";

/** How the author writes, session by session. */
export const writingRoutes = {
  "POST /api/writing-intelligence/session": async ({ author, context }) => {
    const session = await jsonBody(context);
    return keepSession(author, session.sessionId, session);
  },
  // The first that is heard of a session is an update, while it still runs.
  "PATCH /api/writing-intelligence/session/:sessionId": async ({ author, sessionId, context }) =>
    keepSession(author, sessionId, await jsonBody(context)),
  "GET /api/writing-intelligence/sessions?limit=:limit": async ({ author, context }) => {
    // 30 also takes the place of a limit of 0 or one that is no number.
    const limit = Number(context.req.query("limit")) || 30;
    const sessions = await author.readSessions();
    return sessions.slice(0, limit);
  },
  "GET /api/writing-intelligence/profile": async ({ author }) =>
    summarizeWriting(await readWeeks(author)),
} satisfies Partial<AuthorRoutes>;

async function keepSession(author: Author, id: unknown, sent: Record<string, unknown>) {
  // 1 to 100 letters, digits, underscores or hyphens, with no hyphen in front.
  if (typeof id !== "string" || !/^\w[\w-]{0,99}$/.test(id)) {
    throw new Refusal(400, "The writing session has no usable id.");
  }
  await author.updateSession(id, (old) => {
    // The id comes last, so that a body can't name another session. Figures that an update leaves
    // out are taken from the stored session.
    const session = toSession({ ...old, ...sent, sessionId: id });
    // What was sent while the session ran may arrive after its end.
    return old && old.endTime > session.endTime ? old : session;
  });
  return { saved: true };
}

const FIGURES = ["startTime", "endTime", "durationMs", "wordsTyped", "wordsDeleted"] as const;
const LISTS = ["pauseEvents", "correctionEvents", "paragraphMetrics"] as const;

function toSession(sent: Record<string, unknown>): WritingSession {
  // `Number.isFinite` converts nothing: the text "200" is refused like a missing figure.
  if (!FIGURES.every((name) => Number.isFinite(sent[name]))) {
    throw new Refusal(400, "The writing session lacks figures.");
  }
  // A list that is missing or no array becomes an empty one, since `toWeek` maps over pauses and
  // corrections without asking.
  const lists = LISTS.map((name) => [name, Array.isArray(sent[name]) ? sent[name] : []]);
  return { ...sent, ...Object.fromEntries(lists) } as WritingSession;
}
