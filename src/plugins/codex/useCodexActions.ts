/*
 * Turns what a reader does with an entry into calls on the store, the editor and the analysis. The
 * actions are made once and look up all three in a ref when they are called, so they work with the
 * latest render and still keep their identity. Notes belong to the entry's own id, whereas the
 * analysis is asked by `analysisEntityId`, and the two must not be mixed up.
 */
import { useEffect, useMemo, useRef } from "react";
import type { PluginPanelProps } from "../../editor/widget/plugins/EditorPlugin";
import { useAnalysisData } from "../analysis/AnalysisData";
import type { CodexEntry } from "./entries/CodexEntry";
import type { CodexFieldKey } from "./entries/codexFields";
import { findFirstMention } from "./findFirstMention";
import type { CodexStore } from "./notebook/CodexStore";
import { joinOwnTexts } from "./notebook/joinOwnTexts";

export type CodexEditor = Pick<PluginPanelProps, "editorView" | "scrollToPosition">;

/** What the views can do with an entry. The functions stay the same, so that no row is drawn for them. */
export interface CodexActions {
  edit: (entry: CodexEntry) => void;
  goToFirstMention: (entry: CodexEntry) => void;
  remove: (entry: CodexEntry) => void;
  merge: (source: CodexEntry, target: CodexEntry) => void;
}

export function useCodexActions(store: CodexStore, editor: CodexEditor): CodexActions {
  const data = useAnalysisData();
  const newest = useRef({ store, editor, data });
  // Without a dependency list this runs after every render, which keeps the actions from working
  // with old values.
  useEffect(() => {
    newest.current = { store, editor, data };
  });
  // The empty list is what keeps the functions the same, so nothing from the render may be used in
  // here except through `newest`.
  return useMemo(() => {
    const show = (entityId: string | null, viewMode: "edit" | "list") => {
      newest.current.store.setSelectedEntityId(entityId);
      newest.current.store.setViewMode(viewMode);
    };
    return {
      edit: (entry) => show(entry.id, "edit"),
      goToFirstMention({ analysisEntityId }) {
        const { editorView, scrollToPosition } = newest.current.editor;
        const { entityById, entityList } = newest.current.data.entities;
        const entity = entityById.get(analysisEntityId);
        // Does nothing when the analysis no longer knows the entity or no editor is there.
        if (!entity || !editorView) return;
        const pos = findFirstMention(editorView.state.doc, entity, entityList);
        // Compared with null because a position is a number, and 0 would count as false.
        if (pos !== null) scrollToPosition(pos);
      },
      remove({ id, analysisEntityId }) {
        const { entities, deleteEntity } = newest.current.data;
        const entity = entities.entityById.get(analysisEntityId);
        // An entity without a graph node or character leaves undefined in the list, which the loop
        // skips, and the set drops repeated ids. An entry unknown to the analysis is deleted by
        // its own id.
        const ids = entity ? [entity.id, entity.graphNode?.id, entity.character?.id] : [id];
        // The analysis may keep the parts of one entity under several ids.
        for (const part of new Set(ids)) if (part) void deleteEntity(part);
        show(null, "list");
      },
      merge(source, target) {
        const { store, data } = newest.current;
        // A map answers undefined for an entry without edits, even if its id is a word like
        // "constructor", and `joinOwnTexts` then takes an empty list.
        const edits = new Map(Object.entries(store.fieldEdits));
        const joined = joinOwnTexts(edits.get(target.id), edits.get(source.id));
        // This has to come before the joined texts, as the last version is the present one. With
        // "smith" in the target and "queen" in the source, the field goes through smith, queen and
        // smith again, and then gets both texts with a blank line between them.
        store.mergeFieldEdits(source.id, target.id);
        for (const [field, text] of joined)
          store.applyFieldEdit(target.id, field as CodexFieldKey, text, "user");
        void data.mergeEntities(source.analysisEntityId, target.analysisEntityId);
        show(target.id, "list");
      },
    };
  }, []);
}
