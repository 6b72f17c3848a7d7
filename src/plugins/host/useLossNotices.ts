/*
 * Warns once the clipboard history or the personal dictionary reports that it can't be stored.
 * Each is read as a store with a yes or no, which an effect turns into a message.
 */
import { use, useEffect, useSyncExternalStore } from "react";
import { ErrorContext } from "../../editor/widget/errors/ErrorProvider";
import { clipboardHistoryService } from "../extras/clipboard/clipboardHistoryService";
import { personalDictionary } from "../spelling/personalDictionary";

/** Tells the author what will be gone when the program closes. */
export function useLossNotices(): void {
  const { onHistoryChanged, isKept } = clipboardHistoryService;
  useLossNotice(useSyncExternalStore(onHistoryChanged, isKept), "texts of your clipboard history");
  const { subscribe, getSnapshot } = personalDictionary;
  // Picks out the boolean, so a new word alone causes no rendering.
  const isDictionaryKept = useSyncExternalStore(subscribe, () => getSnapshot().isKept);
  useLossNotice(isDictionaryKept, "words of your dictionary");
}

function useLossNotice(isKept: boolean, what: string): void {
  // Without a provider there is no warning.
  const showWarning = use(ErrorContext)?.showWarning;
  useEffect(() => {
    if (!isKept) {
      showWarning?.(`The new ${what} can't be stored: they last until you close Quillet.`);
    }
  }, [isKept, showWarning, what]);
}
