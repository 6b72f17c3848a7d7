/*
 * Keeps an author's goals as one list in his store, which requests read, append to, change or
 * shorten. Each change runs inside `author.update` on the list as it is stored, and a missing list
 * counts as empty. What the page sends for a new goal or a new status is checked before the list
 * is touched.
 */
import { randomUUID } from "node:crypto";
import type { Goal } from "../../src/services/records/goal";
import type { AuthorRoutes } from "../answerRequests";
import { jsonBody, textOf } from "../jsonBody";
import { Refusal } from "../Refusal";

export const goalRoutes = {
  "GET /api/goals": async ({ author }) => (await author.read<Goal[]>("goals")) ?? [],
  "POST /api/goals": async ({ author, context }) => {
    const { action, dueDate, bookId } = await jsonBody(context);
    const goal: Goal = {
      id: randomUUID(),
      action: textOf(action),
      dueDate: textOf(dueDate),
      bookId: textOf(bookId) || null,
      status: "active",
    };
    // "2027-03-01" fits the pattern, "soon" does not.
    if (!goal.action || !/^\d{4,}-\d\d-\d\d$/.test(goal.dueDate)) {
      throw new Refusal(400, "A goal needs a text and a day.");
    }
    await author.update<Goal[]>("goals", (goals = []) => [...goals, goal]);
    return goal;
  },
  "PATCH /api/goals/:goalId": async ({ author, goalId, context }) => {
    const { status } = await jsonBody(context);
    if (status !== "active" && status !== "done") {
      throw new Refusal(400, "A goal is active or done.");
    }
    const goals = await author.update<Goal[]>("goals", (old = []) =>
      old.map((goal) => (goal.id === goalId ? { ...goal, status } : goal)),
    );
    // An unknown id has left the goals as they were, so it shows only now, when the updated list
    // lacks it.
    const changed = goals.find(({ id }) => id === goalId);
    if (!changed) throw new Refusal(404, "There is no such goal.");
    return changed;
  },
  "DELETE /api/goals/:goalId": async ({ author, goalId }) => {
    // One that is gone already is no failure: the page may ask twice.
    await author.update<Goal[]>("goals", (old = []) => old.filter(({ id }) => id !== goalId));
    return { deleted: true };
  },
} satisfies Partial<AuthorRoutes>;
