/*
 * Puts a row of extra buttons and dropdowns into the toolbar, handing each the props it needs. The
 * editor view goes to tracked changes and clipboard history, while PDF export reaches the document
 * through the editor's ref, which is read at the time of the export and not at rendering. That
 * button is there only with a token. The loss notices are started here too, so they last as long
 * as the toolbar is mounted.
 */
import type { EditorView } from "prosemirror-view";
import type { DocxEditorHandle } from "../../editor/widget/DocxEditorHandle";
import { CodexButton } from "../extras/CodexButton";
import { ClipboardHistoryDropdown } from "../extras/clipboard/ClipboardHistoryDropdown";
import { ExportPdfButton } from "../extras/ExportPdfButton";
import { AnalysisOverlaysDropdown } from "../extras/overlays/AnalysisOverlaysDropdown";
import { TrackChangesButton } from "../extras/TrackChangesButton";
import { WritingIntelligenceDropdown } from "../writing/panel/WritingIntelligenceDropdown";
import type { InnerAnalysisEditorProps } from "./InnerAnalysisEditor";
import { useLossNotices } from "./useLossNotices";

interface ToolbarExtrasProps extends InnerAnalysisEditorProps {
  editorView: EditorView | undefined;
}

/** The buttons behind those of the editor itself. */
export function ToolbarExtras(props: ToolbarExtrasProps) {
  const { editorView, docxEditorRef, book, token, userEmail } = props;
  // A switch that the host leaves undefined counts as off.
  const { writingIntelligenceEnabled = false, clipboardHistoryEnabled = false } = props;
  useLossNotices();
  return (
    <>
      <CodexButton />
      <TrackChangesButton editorView={editorView} />
      {token && (
        <ExportPdfButton
          bookId={book.id}
          token={token}
          userEmail={userEmail}
          serialize={() => serialize(docxEditorRef.current)}
          rememberText={props.rememberText}
        />
      )}
      <AnalysisOverlaysDropdown />
      <WritingIntelligenceDropdown
        token={token}
        userEmail={userEmail}
        writingIntelligenceEnabled={writingIntelligenceEnabled}
        onToggle={props.onToggleWritingIntelligence}
      />
      <ClipboardHistoryDropdown
        editorView={editorView}
        clipboardHistoryEnabled={clipboardHistoryEnabled}
        onToggle={props.onToggleClipboardHistory}
      />
    </>
  );
}

/** Null when no document is open. One that can't be written must not pass for none. */
async function serialize(editor: DocxEditorHandle | null): Promise<ArrayBuffer | null> {
  // A missing editor and a save without a result both end as null here; the next line tells them
  // apart.
  const docx = (await editor?.save()) ?? null;
  // An agent means that a document is open, so null would be a failed save. Throwing makes the
  // promise reject, where null would read as an empty editor.
  if (!docx && editor?.getAgent()) throw new Error("The manuscript could not be written.");
  return docx;
}
