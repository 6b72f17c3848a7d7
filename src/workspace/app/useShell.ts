import { useEffect } from "react";
import { enableFileLogging } from "../../services/logger";
import { holdClosingWindow } from "../draftSync/holdClosingWindow";
import type { AppStore } from "./AppStore";
import { handleQuilldeskUrl, takeBookFromAddress } from "./bookLinks";
import { handleOpenFileFromMenu, openPath } from "./localDocx";
import { restoreSession } from "./session";

/** Starts the application, and hears what the system and the menu ask of it for as long as it runs. */
export function useShell(app: AppStore, isSignedIn: boolean): void {
  useEffect(() => {
    const shell = window.DesktopBridge;
    const endings = [
      shell?.onLoggingChanged?.(enableFileLogging),
      shell?.onOpenWithFile?.((path) => openPath(app, path)),
      shell?.onQuilldeskUrl?.((link) => handleQuilldeskUrl(app, link)),
      holdClosingWindow(),
    ];
    followLoggingState();
    takeBookFromAddress(app);
    restoreSession(app);
    return () => {
      for (const end of endings) end?.();
    };
  }, [app]);
  useEffect(() => {
    if (!isSignedIn) return;
    return window.DesktopBridge?.onMenuEvent?.("open", () => handleOpenFileFromMenu(app));
  }, [app, isSignedIn]);
}

async function followLoggingState() {
  try {
    const settings = await window.DesktopBridge?.getLoggingState?.();
    if (settings?.loggingEnabled) enableFileLogging(true);
  } catch {
    // The shell tells when the author switches it.
  }
}
