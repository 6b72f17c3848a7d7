import type { Goal, NewGoal } from "../records/goal";
import type { Credentials, UserEmail } from "../records/userProfile";
import type { WritingSession } from "../records/writingSession";
import { withRetries } from "../request/withRetries";

/** None of this is urgent, so a struggling service is given time. */
const ask = withRetries(2, 8000);

export const saveWritingSession = (body: WritingSession, ...author: Credentials) =>
  ask("POST /api/writing-intelligence/session", { body }, ...author);

export const updateWritingSession = (
  sessionId: string,
  body: Partial<WritingSession>,
  ...author: Credentials
) => ask("PATCH /api/writing-intelligence/session/:sessionId", { sessionId, body }, ...author);

export const getWritingProfile = (...author: Credentials) =>
  ask("GET /api/writing-intelligence/profile", {}, ...author);

export const getWritingSessions = (token: string, userEmail?: UserEmail, limit = 30) =>
  ask("GET /api/writing-intelligence/sessions?limit=:limit", { limit }, token, userEmail);

export const getGoals = (...author: Credentials) => ask("GET /api/goals", {}, ...author);

export const createGoal = (body: NewGoal, ...author: Credentials) =>
  ask("POST /api/goals", { body }, ...author);

export const updateGoal = (goalId: string, body: Partial<Goal>, ...author: Credentials) =>
  ask("PATCH /api/goals/:goalId", { goalId, body }, ...author);

export const deleteGoal = (goalId: string, ...author: Credentials) =>
  ask("DELETE /api/goals/:goalId", { goalId }, ...author);

/** Newest first. */
export const getActivity = (token: string, userEmail?: UserEmail, limit = 12) =>
  ask("GET /api/activity?limit=:limit", { limit }, token, userEmail);

export const clearActivity = (...author: Credentials) => ask("DELETE /api/activity", {}, ...author);
