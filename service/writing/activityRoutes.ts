/*
 * Answers the author's recorded events, newest first, and empties that record on request.
 */
import type { ActivityEvent } from "../../src/services/records/activityEvent";
import type { AuthorRoutes } from "../answerRequests";

export const activityRoutes = {
  "GET /api/activity?limit=:limit": async ({ author, context }) => {
    const events = (await author.read<ActivityEvent[]>("activity")) ?? [];
    // A limit that is missing, 0 or no number becomes undefined, and the whole list is answered.
    return events.slice(0, Number(context.req.query("limit")) || undefined);
  },
  "DELETE /api/activity": async ({ author }) => {
    await author.update<ActivityEvent[]>("activity", () => []);
    return { cleared: true };
  },
} satisfies Partial<AuthorRoutes>;
