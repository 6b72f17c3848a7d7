import { useEffect, useState } from "react";
import { clipboardHistoryService } from "./clipboardHistoryService";

const { getHistory, addEntry, removeEntry, clearHistory, onHistoryChanged } =
  clipboardHistoryService;

/** The copied texts, and what can be done with them. */
export function useClipboardHistory() {
  const [history, setHistory] = useState(getHistory);
  useEffect(() => onHistoryChanged(() => setHistory(getHistory())), []);
  return { history, add: addEntry, remove: removeEntry, clear: clearHistory };
}
