import type { UserProfile } from "../../src/services/records/userProfile";
import {
  DEFAULT_USER_SETTINGS,
  type UserSettingsUpdate,
} from "../../src/services/records/userSettings";
import type { Author } from "../store/Author";

// Nothing costs anything here. The page counts down from a balance, so there has to be one.
const BALANCE = 100_000;

export async function profileOf(author: Author): Promise<UserProfile> {
  const kept = await author.read<UserProfile>("profile");
  return { ...kept, tokens: BALANCE, editingEnabled: true };
}

/** Keeps the settings that were sent and leaves the others as they are. Answers all of them. */
export async function changeSettings(
  author: Author,
  sent: Record<string, unknown>,
): Promise<UserSettingsUpdate> {
  const known = Object.entries(DEFAULT_USER_SETTINGS).filter(
    ([name, usual]) => typeof sent[name] === typeof usual && sent[name] !== null,
  );
  const changes = Object.fromEntries(known.map(([name]) => [name, sent[name]]));
  const { email, name, ...settings } = await author.update<UserProfile>("profile", (old) => ({
    ...old,
    ...changes,
  }));
  return settings;
}
