import { memo } from "react";
import type { BookRecord } from "../../services/records/bookRecord";
import { AnalysisDataProvider } from "../analysis/AnalysisDataProvider";
import type { PluginSwitches } from "../analysis/PluginSwitches";
import { InnerAnalysisEditor, type InnerAnalysisEditorProps } from "./InnerAnalysisEditor";

interface AnalysisEditorWrapperProps extends InnerAnalysisEditorProps {
  /** Changes the open book's record; nothing is saved. */
  onUpdateBook: (update: (book: BookRecord) => BookRecord) => void;
  pluginSwitches?: PluginSwitches;
}

/**
 * The editor of one book with all that the analysis knows of it. To be mounted anew for each book. It
 * is drawn again only when one of its props is another one: each must stay the same while the author
 * writes.
 */
export const AnalysisEditorWrapper = memo(function AnalysisEditorWrapper({
  onUpdateBook,
  pluginSwitches,
  ...editor
}: AnalysisEditorWrapperProps) {
  const { book, token, userEmail } = editor;
  return (
    <AnalysisDataProvider
      book={book}
      onUpdateBook={onUpdateBook}
      token={token}
      userEmail={userEmail}
      pluginSwitches={pluginSwitches}
    >
      <InnerAnalysisEditor {...editor} />
    </AnalysisDataProvider>
  );
});
