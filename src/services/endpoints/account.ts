import type { AiHelperPrefs } from "../records/aiHelperPrefs";
import type { UserEmail } from "../records/userProfile";
import type { UserSettingsUpdate } from "../records/userSettings";
import { messageIn, parseAnswer } from "../request/answerText";
import { fetchFromService } from "../request/fetchFromService";
import { serviceUrl } from "../request/serviceUrl";
import { withRetries } from "../request/withRetries";

const ask = withRetries(3, 1000);

export const fetchUserProfile = (token: string) => ask("/api/users/me", {}, token);

/** Answers the preferences as the service now holds them. */
export const updateUserSettings = (
  body: UserSettingsUpdate,
  token: string,
  userEmail?: UserEmail,
) => ask("/api/user/settings", { method: "POST", body }, token, userEmail);

export const updateAiHelperPrefs = (
  aiHelperPrefs: AiHelperPrefs,
  token: string,
  userEmail?: UserEmail,
) => updateUserSettings({ aiHelperPrefs }, token, userEmail);

export const clearAnalysisData = (analysisType: string, token: string, userEmail?: UserEmail) =>
  ask("/api/user/clear-analysis", { method: "POST", body: { analysisType } }, token, userEmail);

export const resetPassword = (
  currentPassword: string,
  newPassword: string,
  token: string,
  userEmail?: UserEmail,
) => {
  const body = { currentPassword, newPassword };
  return ask("/api/user/reset-password", { method: "POST", body }, token, userEmail);
};

export const sendFeedback = (
  feedback: string,
  token: string,
  userEmail?: UserEmail,
  userName?: string,
) => {
  const body = { feedback, userName };
  return ask("/api/contact/feedback", { method: "POST", body }, token, userEmail);
};

export const submitUserFeedback = (
  token: string,
  rating: number,
  comment: string,
  app = "quillet",
  userEmail?: UserEmail,
) => {
  const body = { rating, comment, app };
  return ask("/api/user/feedback", { method: "POST", body }, token, userEmail);
};

export const getTokenUsage = (token: string, userEmail?: UserEmail) =>
  ask("/api/user/token-usage", {}, token, userEmail);

export const addCredits = (amount: number, token: string, userEmail?: UserEmail) =>
  ask("/api/user/add-credits", { method: "POST", body: { amount } }, token, userEmail);

export const deductTokens = (
  cost: number,
  token: string,
  userEmail: UserEmail | undefined,
  operation: string,
  bookId: string,
  bookTitle: string,
) => {
  const body = { cost, operation, bookId, bookTitle };
  return ask("/api/user/deduct-tokens", { method: "POST", body }, token, userEmail);
};

// The rest is for people who are not signed in.

export const betaSignup = (body: object) =>
  requestSignedOut(serviceUrl("/api/user/beta-signup"), "Beta signup failed", body);

export const verifyEmail = (email: string, code: string) => {
  const query = `email=${encodeURIComponent(email)}&token=${encodeURIComponent(code)}`;
  const url = `${serviceUrl("/api/user/verify-email")}?${query}`;
  return requestSignedOut(url, "Email verification failed");
};

export const requestPasswordReset = (email: string) => {
  const url = serviceUrl("/api/user/request-password-reset");
  return requestSignedOut(url, "Failed to request password reset", { email });
};

/** `code` came with the mail that `requestPasswordReset` sends. */
export const resetPasswordWithToken = (email: string, code: string, newPassword: string) => {
  const url = serviceUrl("/api/user/reset-password-with-token");
  return requestSignedOut(url, "Failed to reset password", { email, token: code, newPassword });
};

async function requestSignedOut(url: string, failure: string, body?: object): Promise<unknown> {
  const response = await fetchFromService(url, {
    method: body ? "POST" : "GET",
    headers: { "Content-Type": "application/json", Accept: "application/json" },
    body: body && JSON.stringify(body),
    credentials: "omit",
  });
  const answer = parseAnswer(await response.text());
  if (!response.ok) throw new Error(messageIn(answer) ?? failure);
  return answer;
}
