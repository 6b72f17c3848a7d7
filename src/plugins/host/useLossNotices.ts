import { use, useEffect, useSyncExternalStore } from "react";
import { ErrorContext } from "../../editor/widget/errors/ErrorProvider";
import type { KeptValue } from "../../services/KeptValue";
import { clipboardHistory } from "../extras/clipboard/clipboardHistoryService";
import { personalDictionary } from "../spelling/personalDictionary";

/** Tells the author what will be gone when the program closes. */
export function useLossNotices(): void {
  useLossNotice(personalDictionary, "The new words of your dictionary");
  useLossNotice(clipboardHistory, "The new texts of your clipboard history");
}

function useLossNotice<Value>({ subscribe, getSnapshot }: KeptValue<Value>, what: string): void {
  const showWarning = use(ErrorContext)?.showWarning;
  const isKept = useSyncExternalStore(subscribe, () => getSnapshot().isKept);
  useEffect(() => {
    if (!isKept) showWarning?.(`${what} can't be stored: they last until you close Quillet.`);
  }, [isKept, showWarning, what]);
}
