import type { ActivityEvent } from "../records/activityEvent";
import type { Goal, NewGoal } from "../records/goal";
import type { WritingProfile } from "../records/writingProfile";
import type { WritingSession } from "../records/writingSession";
import { type ApiRequestOptions, apiRequest } from "../request/apiRequest";
import { pathSegment } from "../request/pathSegment";

export const saveWritingSession = (session: WritingSession, token: string, userEmail?: string) =>
  ask(`${WRITING}/session`, token, userEmail, { method: "POST", body: session });

export const updateWritingSession = async (
  sessionId: string,
  body: Partial<WritingSession>,
  token: string,
  userEmail?: string,
) =>
  ask(`${WRITING}/session/${pathSegment(sessionId)}`, token, userEmail, { method: "PATCH", body });

export const getWritingProfile = (token: string, userEmail?: string) =>
  ask<WritingProfile>(`${WRITING}/profile`, token, userEmail);

export const getWritingSessions = (token: string, userEmail?: string, limit = 30) =>
  ask<WritingSession[]>(`${WRITING}/sessions?limit=${limit}`, token, userEmail);

export const getGoals = (token: string, userEmail?: string) =>
  ask<Goal[]>("/api/goals", token, userEmail);

export const createGoal = (goal: NewGoal, token: string, userEmail?: string) =>
  ask<Goal>("/api/goals", token, userEmail, { method: "POST", body: goal });

export const updateGoal = async (
  goalId: string,
  body: Partial<Goal>,
  token: string,
  userEmail?: string,
) => ask(`/api/goals/${pathSegment(goalId)}`, token, userEmail, { method: "PATCH", body });

export const deleteGoal = async (goalId: string, token: string, userEmail?: string) =>
  ask(`/api/goals/${pathSegment(goalId)}`, token, userEmail, { method: "DELETE" });

/** Newest first. */
export const getActivity = (token: string, userEmail?: string, limit = 12) =>
  ask<ActivityEvent[]>(`/api/activity?limit=${limit}`, token, userEmail);

export const clearActivity = (token: string, userEmail?: string) =>
  ask("/api/activity", token, userEmail, { method: "DELETE" });

const WRITING = "/api/writing-intelligence";

/** None of this is urgent, so a struggling service is given time. */
const ask = <Answer>(
  path: string,
  token: string,
  userEmail?: string,
  options: ApiRequestOptions = {},
) => apiRequest<Answer>(path, options, token, 2, 8000, userEmail);
