import type { AiHelperPrefs } from "../records/aiHelperPrefs";
import type { UserProfile } from "../records/userProfile";
import type { UserSettingsUpdate } from "../records/userSettings";
import { messageIn, parseAnswer } from "../request/answerText";
import { apiRequest } from "../request/apiRequest";
import { fetchFromService } from "../request/fetchFromService";

export const fetchUserProfile = (token: string) =>
  apiRequest<UserProfile>("/api/users/me", {}, token);

/** Answers the preferences as the service now holds them. */
export const updateUserSettings = (body: UserSettingsUpdate, token: string, userEmail?: string) =>
  post<UserSettingsUpdate>("/api/user/settings", body, token, userEmail);

export const updateAiHelperPrefs = (
  aiHelperPrefs: AiHelperPrefs,
  token: string,
  userEmail?: string,
) => updateUserSettings({ aiHelperPrefs }, token, userEmail);

export const clearAnalysisData = (analysisType: string, token: string, userEmail?: string) =>
  post("/api/user/clear-analysis", { analysisType }, token, userEmail);

export const resetPassword = (
  currentPassword: string,
  newPassword: string,
  token: string,
  userEmail?: string,
) => post("/api/user/reset-password", { currentPassword, newPassword }, token, userEmail);

export const sendFeedback = (
  feedback: string,
  token: string,
  userEmail?: string,
  userName?: string,
) => post("/api/contact/feedback", { feedback, userName }, token, userEmail);

export const submitUserFeedback = (
  token: string,
  rating: number,
  comment: string,
  app = "quillet",
  userEmail?: string,
) => post("/api/user/feedback", { rating, comment, app }, token, userEmail);

export const getTokenUsage = (token: string, userEmail?: string) =>
  apiRequest("/api/user/token-usage", {}, token, 3, 1000, userEmail);

export const addCredits = (amount: number, token: string, userEmail?: string) =>
  post("/api/user/add-credits", { amount }, token, userEmail);

export const deductTokens = (
  cost: number,
  token: string,
  userEmail: string | undefined,
  operation: string,
  bookId: string,
  bookTitle: string,
) => post("/api/user/deduct-tokens", { cost, operation, bookId, bookTitle }, token, userEmail);

const post = <Answer>(path: string, body: object, token: string, userEmail?: string) =>
  apiRequest<Answer>(path, { method: "POST", body }, token, 3, 1000, userEmail);

// The rest is for people who are not signed in.

export const betaSignup = (body: object) =>
  requestSignedOut("/api/user/beta-signup", "Beta signup failed", { method: "POST", body });

export const verifyEmail = (email: string, code: string) => {
  const query = `email=${encodeURIComponent(email)}&token=${encodeURIComponent(code)}`;
  const failure = "Email verification failed";
  return requestSignedOut(`/api/user/verify-email?${query}`, failure, { method: "GET" });
};

export const requestPasswordReset = (email: string) =>
  requestSignedOut("/api/user/request-password-reset", "Failed to request password reset", {
    method: "POST",
    body: { email },
  });

/** `code` came with the mail that `requestPasswordReset` sends. */
export const resetPasswordWithToken = (email: string, code: string, newPassword: string) =>
  requestSignedOut("/api/user/reset-password-with-token", "Failed to reset password", {
    method: "POST",
    body: { email, token: code, newPassword },
  });

async function requestSignedOut(
  path: string,
  failure: string,
  { method, body }: { method: string; body?: object },
): Promise<unknown> {
  const response = await fetchFromService(path, {
    method,
    headers: { "Content-Type": "application/json", Accept: "application/json" },
    body: body && JSON.stringify(body),
    credentials: "omit",
  });
  const answer = parseAnswer(await response.text());
  if (!response.ok) throw new Error(messageIn(answer) ?? failure);
  return answer;
}
