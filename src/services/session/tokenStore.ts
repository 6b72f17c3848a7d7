import { isSealed, seal, unseal } from "./sealedText";

const STORAGE_KEY = "quillet.authToken";

/** Serves where it can't be stored encrypted. The page forgets it when it closes. */
let tokenInMemory: string | null = null;
let latestChange = 0;

/** The stored session token, or null. The shell keeps it, and without a shell the page. */
export async function getStoredToken(): Promise<string | null> {
  try {
    const { getToken } = window.DesktopBridge ?? {};
    if (getToken) return (await getToken()) || null;
    const stored = localStorage.getItem(STORAGE_KEY);
    if (!stored) return tokenInMemory;
    if (isSealed(stored)) return await unseal(stored);
    // Earlier pages stored it as it is.
    await setStoredToken(stored);
    return stored;
  } catch {
    return tokenInMemory;
  }
}

export async function setStoredToken(token: string): Promise<void> {
  const { setToken } = window.DesktopBridge ?? {};
  if (setToken) return setToken(token);
  const change = ++latestChange;
  const sealed = await seal(token).catch(() => null);
  // Signed out in the meantime.
  if (change !== latestChange) return;
  keepInPage(token, sealed);
}

/** Never fails. */
export async function clearStoredToken(): Promise<void> {
  const { clearToken } = window.DesktopBridge ?? {};
  if (clearToken) return clearToken().catch(() => {});
  latestChange += 1;
  keepInPage(null, null);
}

function keepInPage(token: string | null, sealed: string | null) {
  tokenInMemory = token;
  try {
    if (sealed === null) localStorage.removeItem(STORAGE_KEY);
    else localStorage.setItem(STORAGE_KEY, sealed);
  } catch {
    // A page without storage has the token in memory.
  }
}
