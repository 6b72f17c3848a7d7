/*
 * Draws the Codex panel: it turns the analysis entities into entries, opens the notebook store for
 * the book and shows one view according to the store's mode. Store, entries and actions are made
 * once here and handed down, so the views work on the same notebook. An empty list of entries goes
 * before any mode and shows a hint in place of the view.
 */
import { useMemo, useRef } from "react";
import { Tabs } from "../../ui/Tabs";
import { useAnalysisData } from "../analysis/AnalysisData";
import { CodexHeader } from "./CodexHeader";
import { CodexChatView } from "./chat/CodexChatView";
import { toCodexEntities } from "./entries/toCodexEntities";
import type { CodexViewMode } from "./notebook/CodexStore";
import { useCodexStore } from "./notebook/useCodexStore";
import { type CodexEditor, useCodexActions } from "./useCodexActions";
import { EditView } from "./views/EditView";
import { EmptyView } from "./views/EmptyView";
import { ListView } from "./views/ListView";
import { TimelineView } from "./views/TimelineView";

const TABS: readonly { value: CodexViewMode; label: string }[] = [
  { value: "list", label: "List" },
  { value: "timeline", label: "Timeline" },
  { value: "edit", label: "Edit" },
  { value: "chat", label: "What-If" },
];

/**
 * The props are the editor's view and scroll function and go whole to useCodexActions; the book
 * and its entities come from useAnalysisData.
 */
export function Codex(editor: CodexEditor) {
  const { book, analysisData, entities, token, userEmail } = useAnalysisData();
  const entries = useMemo(() => toCodexEntities(entities.entityList), [entities.entityList]);
  // Memoised so that the store gets the same object until the token or the address changes.
  // Without a token the user is null.
  const user = useMemo(() => (token ? { token, userEmail } : null), [token, userEmail]);
  const store = useCodexStore(entries, { bookId: book.id, user });
  const actions = useCodexActions(store, editor);
  const { viewMode, toast } = store;
  const views = { store, entries, actions };
  // Turns true at the first mode other than the list and stays so while the panel is mounted.
  // ListView can tell by it a return to the list from its first showing. A ref is enough, since
  // the mode change that sets it is itself a render.
  const hasLeftList = useRef(false);
  if (viewMode !== "list") hasLeftList.current = true;
  return (
    <section className="codex" aria-label="Codex">
      <CodexHeader title={book.title || "Untitled manuscript"} store={store} />
      <Tabs label="Codex" tabs={TABS} value={viewMode} onChange={store.setViewMode}>
        {entries.length === 0 ? (
          <EmptyView title="The Codex is empty for this book.">
            {analysisData?.noNames
              ? `${analysisData.noNames} Select a name in the text to add it as an object.`
              : "Run a worldbuilding analysis to populate the Codex with characters, locations, and timeline events — then edit them here while you write."}
          </EmptyView>
        ) : viewMode === "timeline" ? (
          <TimelineView worldMap={analysisData?.worldMap} entries={entries} onOpen={actions.edit} />
        ) : viewMode === "edit" ? (
          <EditView {...views} />
        ) : viewMode === "chat" ? (
          <CodexChatView {...views} />
        ) : (
          <ListView {...views} showsSelected={hasLeftList.current} />
        )}
        {toast && (
          <button
            type="button"
            className={`codex-toast codex-toast--${toast.tone}`}
            onClick={store.clearToast}
          >
            <span role="status">{toast.message}</span>
          </button>
        )}
      </Tabs>
    </section>
  );
}
