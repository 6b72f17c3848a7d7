import { useEffect, useSyncExternalStore } from "react";
import { clipboardHistory, clipboardHistoryService } from "./clipboardHistoryService";

const { getHistory, addEntry, removeEntry, clearHistory, onHistoryChanged } =
  clipboardHistoryService;

/** The copied texts, and what can be done with them. */
export function useClipboardHistory() {
  const history = useSyncExternalStore(onHistoryChanged, getHistory);
  useEffect(() => void clipboardHistory.load(), []);
  return { history, add: addEntry, remove: removeEntry, clear: clearHistory };
}
