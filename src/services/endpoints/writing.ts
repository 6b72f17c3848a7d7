/*
 * Binds the writing session, profile, goal and activity endpoints to one shared retry setting. The
 * exports are the functions that `ask` makes, except for the two lists with a limit, which put the
 * credentials first.
 */
import type { UserEmail } from "../records/userProfile";
import { withRetries } from "../request/withRetries";

/** None of this is urgent, so a struggling service is given time. */
const ask = withRetries(2, 8000);

export const saveWritingSession = ask("POST /api/writing-intelligence/session");
export const updateWritingSession = ask("PATCH /api/writing-intelligence/session/:sessionId");
export const getWritingProfile = ask("GET /api/writing-intelligence/profile");

/**
 * `ask` wants the value for `:limit` first; left out, it makes the query `limit=30`.
 */
export const getWritingSessions = (token: string, userEmail?: UserEmail, limit = 30) =>
  ask("GET /api/writing-intelligence/sessions?limit=:limit")(limit, token, userEmail);

export const getGoals = ask("GET /api/goals");
export const createGoal = ask("POST /api/goals");
export const updateGoal = ask("PATCH /api/goals/:goalId");
export const deleteGoal = ask("DELETE /api/goals/:goalId");

/** Newest first. */
export const getActivity = (token: string, userEmail?: UserEmail, limit = 12) =>
  ask("GET /api/activity?limit=:limit")(limit, token, userEmail);

export const clearActivity = ask("DELETE /api/activity");
