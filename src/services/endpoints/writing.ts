import type { Goal, NewGoal } from "../records/goal";
import type { UserEmail } from "../records/userProfile";
import type { WritingSession } from "../records/writingSession";
import { withRetries } from "../request/withRetries";

/** None of this is urgent, so a struggling service is given time. */
const ask = withRetries(2, 8000);

export const saveWritingSession = (session: WritingSession, token: string, userEmail?: UserEmail) =>
  ask("/api/writing-intelligence/session", { method: "POST", body: session }, token, userEmail);

export const updateWritingSession = (
  sessionId: string,
  body: Partial<WritingSession>,
  token: string,
  userEmail?: UserEmail,
) => {
  const options = { method: "PATCH", params: { sessionId }, body } as const;
  return ask("/api/writing-intelligence/session/:sessionId", options, token, userEmail);
};

export const getWritingProfile = (token: string, userEmail?: UserEmail) =>
  ask("/api/writing-intelligence/profile", {}, token, userEmail);

export const getWritingSessions = (token: string, userEmail?: UserEmail, limit = 30) => {
  const path = "/api/writing-intelligence/sessions?limit=:limit";
  return ask(path, { params: { limit } }, token, userEmail);
};

export const getGoals = (token: string, userEmail?: UserEmail) =>
  ask("/api/goals", {}, token, userEmail);

export const createGoal = (goal: NewGoal, token: string, userEmail?: UserEmail) =>
  ask("/api/goals", { method: "POST", body: goal }, token, userEmail);

export const updateGoal = (
  goalId: string,
  body: Partial<Goal>,
  token: string,
  userEmail?: UserEmail,
) => ask("/api/goals/:goalId", { method: "PATCH", params: { goalId }, body }, token, userEmail);

export const deleteGoal = (goalId: string, token: string, userEmail?: UserEmail) =>
  ask("/api/goals/:goalId", { method: "DELETE", params: { goalId } }, token, userEmail);

/** Newest first. */
export const getActivity = (token: string, userEmail?: UserEmail, limit = 12) =>
  ask("/api/activity?limit=:limit", { params: { limit } }, token, userEmail);

export const clearActivity = (token: string, userEmail?: UserEmail) =>
  ask("/api/activity", { method: "DELETE" }, token, userEmail);
