/*
 * Calls the service about the author's account: profile, settings, password, feedback and token
 * balance. Calls for a signed-in author go through `ask`, which turns a route into a function that
 * takes the body, if there is one, and then the token and e-mail. Sign-up, e-mail verification and
 * the password reset by mail have no token yet, so they go through `askSignedOut`, which builds
 * its own request and error.
 */
import type { AiHelperPrefs } from "../records/aiHelperPrefs";
import type { Credentials, UserEmail } from "../records/userProfile";
import { messageIn, parseAnswer } from "../request/answerText";
import { fetchFromService } from "../request/fetchFromService";
import { serviceUrl } from "../request/serviceUrl";
import { withRetries } from "../request/withRetries";

const ask = withRetries(3, 1000);

export const fetchUserProfile = ask("GET /api/users/me");

/** Answers the preferences as the service now holds them. */
export const updateUserSettings = ask("POST /api/user/settings");

/**
 * Wrapped in a field of its own, so that it goes out as one setting among those that
 * `updateUserSettings` can carry.
 */
export const updateAiHelperPrefs = (aiHelperPrefs: AiHelperPrefs, ...author: Credentials) =>
  updateUserSettings({ aiHelperPrefs }, ...author);

export const clearAnalysisData = (analysisType: string, ...author: Credentials) =>
  ask("POST /api/user/clear-analysis")({ analysisType }, ...author);

export const resetPassword = (
  currentPassword: string,
  newPassword: string,
  ...author: Credentials
) => ask("POST /api/user/reset-password")({ currentPassword, newPassword }, ...author);

export const sendFeedback = (
  feedback: string,
  token: string,
  userEmail?: UserEmail,
  userName?: string,
) => ask("POST /api/contact/feedback")({ feedback, userName }, token, userEmail);

/**
 * `app` has a default but stands before `userEmail`: a caller that gives an e-mail and wants the
 * default passes undefined for `app`.
 */
export const submitUserFeedback = (
  token: string,
  rating: number,
  comment: string,
  app = "quillet",
  userEmail?: UserEmail,
) => ask("POST /api/user/feedback")({ rating, comment, app }, token, userEmail);

export const getTokenUsage = ask("GET /api/user/token-usage");

export const addCredits = (amount: number, ...author: Credentials) =>
  ask("POST /api/user/add-credits")({ amount }, ...author);

/**
 * `userEmail` can't be left out, because required arguments follow it; pass undefined where there
 * is none.
 */
export const deductTokens = (
  cost: number,
  token: string,
  userEmail: UserEmail | undefined,
  operation: string,
  bookId: string,
  bookTitle: string,
) => ask("POST /api/user/deduct-tokens")({ cost, operation, bookId, bookTitle }, token, userEmail);

// The rest is for people who are not signed in.

export const betaSignup = (body: object) =>
  askSignedOut(serviceUrl("/api/user/beta-signup"), "Beta signup failed", body);

export const verifyEmail = (email: string, code: string) => {
  // The values fill the placeholders in order: `email` goes to `:email`, and `code` to `:code`,
  // which the query calls `token`.
  const url = serviceUrl("/api/user/verify-email?email=:email&token=:code", [email, code]);
  return askSignedOut(url, "Email verification failed");
};

export const requestPasswordReset = (email: string) => {
  const url = serviceUrl("/api/user/request-password-reset");
  return askSignedOut(url, "Failed to request password reset", { email });
};

/** `code` came with the mail that `requestPasswordReset` sends. */
export const resetPasswordWithToken = (email: string, code: string, newPassword: string) => {
  const url = serviceUrl("/api/user/reset-password-with-token");
  return askSignedOut(url, "Failed to reset password", { email, token: code, newPassword });
};

/**
 * With a body this is a POST, without one a GET. `credentials: "omit"` keeps cookies out of the
 * request, even where the browser still holds some from an earlier session.
 */
async function askSignedOut(url: string, failure: string, body?: object): Promise<unknown> {
  const response = await fetchFromService(url, {
    method: body ? "POST" : "GET",
    headers: { "Content-Type": "application/json", Accept: "application/json" },
    body: body && JSON.stringify(body),
    credentials: "omit",
  });
  // Parsed before the status is checked, because a refusal can carry its own message. `failure` is
  // used when `messageIn` finds none.
  const answer = parseAnswer(await response.text());
  if (!response.ok) throw new Error(messageIn(answer) ?? failure);
  return answer;
}
