import type { UserSettingsUpdate } from "./userSettings";

/** The signed-in author with the preferences. */
export interface UserProfile extends UserSettingsUpdate {
  /** The session token: only in the answer to a sign-in, and never kept with the profile. */
  token?: string;
  email?: string;
  name?: string;
  level?: string;
  /** The balance of service credits, with which analyses are paid. */
  tokens?: number;
  /** Whether the preferences offer those for editing. */
  editingEnabled?: boolean;
}
