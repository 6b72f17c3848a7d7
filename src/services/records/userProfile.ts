import type { UserSettingsUpdate } from "./userSettings";

/** The signed-in author with the preferences. */
export interface UserProfile extends UserSettingsUpdate {
  /** The session token: only in the answer to a sign-in, and never kept with the profile. */
  token?: string;
  email?: UserEmail;
  name?: string;
  level?: string;
  /** The balance of service credits, with which analyses are paid. */
  tokens?: number;
  /** Whether the preferences offer those for editing. */
  editingEnabled?: boolean;
}

/** Empty where it isn't known. No text that could be something else, such as a token, passes for one. */
export type UserEmail = `${string}@${string}` | "";

/** In whose name a service is asked. */
export interface Account {
  token: string;
  userEmail: UserEmail;
}

/** The same as the last arguments of a function. */
export type Credentials = [token: string, userEmail?: UserEmail];
