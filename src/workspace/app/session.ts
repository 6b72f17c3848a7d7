import { fetchUserProfile, updateUserSettings } from "../../services/endpoints/account";
import type { UserProfile } from "../../services/records/userProfile";
import { fillIn, type UserSettingsUpdate } from "../../services/records/userSettings";
import { endSession } from "../../services/session/endSession";
import { clearStoredToken, getStoredToken } from "../../services/session/tokenStore";
import { leaveDraftSync } from "../draftSync/draftSync";
import { type AppStore, SIGNED_OUT } from "./AppStore";
import { isDesktopApp } from "./isDesktopApp";

const TRANSITION_MS = 1800;

/** Signs the author in again with the session that was stored. */
export async function restoreSession(app: AppStore): Promise<void> {
  try {
    const token = await getStoredToken();
    if (!token) return app.set({ screen: "login" });
    const user = await fetchUserProfile(token);
    app.set({ token, user, screen: "bookshelf" });
    recordLogin(user);
  } catch {
    await clearStoredToken();
    app.set({ screen: "login" });
  }
}

export function handleLogin(app: AppStore, token: string, profile: UserProfile): void {
  const { token: _, ...user } = profile;
  recordLogin(user);
  // A plain browser has a way to go before it shows the bookshelf: it leaves at once.
  app.set({ token, user, screen: isDesktopApp() ? "transitioning" : "bookshelf" });
  const isSameSession = app.rememberSession();
  setTimeout(() => {
    // A link may have opened a book meanwhile.
    if (isSameSession() && app.state.screen === "transitioning") app.set({ screen: "bookshelf" });
  }, TRANSITION_MS);
}

export function handleLogout(app: AppStore): void {
  void endSession(app.state.token, leaveDraftSync());
  void clearStoredToken();
  app.set(SIGNED_OUT);
}

/** Fetches the profile anew. `extra` holds what the caller knows better. */
export async function handleUserRefresh(
  app: AppStore,
  extra: Partial<UserProfile> = {},
): Promise<void> {
  const isSameSession = app.rememberSession();
  try {
    const fetched = await fetchUserProfile(app.state.token);
    if (isSameSession()) app.set({ user: { ...app.state.user, ...fetched, ...extra } });
  } catch (error) {
    console.error("[App] Failed to refresh user:", error);
  }
}

export async function handleSaveSettings(app: AppStore, sent: UserSettingsUpdate): Promise<void> {
  const { token, user } = app.state;
  const isSameSession = app.rememberSession();
  try {
    const saved = await updateUserSettings(sent, token, user?.email);
    if (isSameSession()) app.set({ user: withSettings(app.state.user, saved, sent) });
  } catch (error) {
    console.error("Failed to save settings:", error);
  }
}

/** Older services answer only the first preferences: what was sent holds for the others. */
function withSettings(
  user: UserProfile | undefined,
  saved: UserSettingsUpdate,
  sent: UserSettingsUpdate,
): UserProfile {
  return {
    ...user,
    ...fillIn(saved, sent),
    sensitivityLens: saved.sensitivityLens,
    language: saved.language,
    animationStyle: saved.animationStyle,
    displayTheme: saved.displayTheme,
    writingIntelligenceEnabled: saved.writingIntelligenceEnabled,
  };
}

function recordLogin({ email = "" }: UserProfile): void {
  // The history is for the author's eyes only: nothing depends on it.
  window.DesktopBridge?.recordLogin?.(email).catch(() => {});
}
