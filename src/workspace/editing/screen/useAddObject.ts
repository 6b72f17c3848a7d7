import { useCallback } from "react";
import type { AddObject } from "../../../editor/widget/DocxEditorProps";
import { addWorldMapEntity } from "../../../services/endpoints/worldMap";
import type { ScreenPartProps } from "../screenParts";

/** Makes a person or a place of the story from what the author selected. */
export function useAddObject({ openBook, session }: ScreenPartProps): AddObject {
  const { token, userEmail } = session;
  return useCallback(
    async (name, type, description, role) => {
      const { id } = openBook.getSnapshot().book;
      const entity = { name, type, description, role };
      try {
        const changed = await addWorldMapEntity(id, entity, token, userEmail);
        openBook.updateBook((book) => ({ ...book, ...changed }));
      } catch (error) {
        console.error("[ManuscriptViewerLite] addObject failed:", error);
        throw error; // the form shows it
      }
    },
    [openBook, token, userEmail],
  );
}
