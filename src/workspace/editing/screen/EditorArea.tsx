/*
 * Gathers the open book with its callbacks, the user's settings and the screen's flags, and hands
 * them to AnalysisEditorWrapper. The key of the open book makes React mount a new editor when
 * another book comes, while the state held in this component lives on across that change. A
 * missing caret shape falls back to the default, and an empty author name to the email address.
 */
import { useCallback, useState } from "react";
import type { CaretShape } from "../../../editor/paged/pipeline/PagedEditorProps";
import { AnalysisEditorWrapper } from "../../../plugins/host/AnalysisEditorWrapper";
import { DEFAULT_USER_SETTINGS } from "../../../services/records/userSettings";
import { useSettings } from "../saving/useSettings";
import { type ScreenPartProps, useOpenBookState } from "../screenParts";
import { useAddObject } from "./useAddObject";
import { useCursorEffects } from "./useCursorEffects";

interface EditorAreaProps extends ScreenPartProps {
  isFocusMode: boolean;
  isSpellCheckPaused: boolean;
}

/** The editor, as this author likes it. Each book gets a fresh one. */
export function EditorArea({ openBook, session, ...screen }: EditorAreaProps) {
  const { token, userEmail, user } = session;
  const { book, docxEditBuffer } = useOpenBookState(openBook);
  const { clipboardHistoryEnabled, toggleClipboardHistory } = useSettings(session);
  // The stored setting gives only the first value: a later change of the user doesn't move this
  // switch, and toggling it here changes just this state.
  const [isWiEnabled, setIsWiEnabled] = useState(user.writingIntelligenceEnabled ?? false);
  // The updater form reads the current value, so the callback needs no dependencies and keeps its
  // identity.
  const handleToggleWI = useCallback(() => setIsWiEnabled((isOn) => !isOn), []);
  const handleAddObject = useAddObject({ openBook, session });
  const cursorEffectsConfig = useCursorEffects(user);
  return (
    <main>
      <AnalysisEditorWrapper
        key={openBook.key}
        book={book}
        docxEditorRef={openBook.docxEditorRef}
        docxEditBuffer={docxEditBuffer}
        onEditorDirty={openBook.noteEdit}
        rememberText={openBook.rememberText}
        onSelectionChange={openBook.noteSelection}
        onAddObject={handleAddObject}
        onUpdateBook={openBook.updateBook}
        pluginSwitches={openBook.pluginSwitches}
        storyPages={openBook.storyPages}
        writingIntelligenceEnabled={isWiEnabled}
        onToggleWritingIntelligence={handleToggleWI}
        clipboardHistoryEnabled={clipboardHistoryEnabled}
        onToggleClipboardHistory={toggleClipboardHistory}
        token={token}
        userEmail={userEmail}
        language={user.language}
        cursorEffectsConfig={cursorEffectsConfig}
        caretShape={(user.caretShape ?? DEFAULT_USER_SETTINGS.caretShape) as CaretShape}
        spellCheckPaused={screen.isSpellCheckPaused}
        isFocusMode={screen.isFocusMode}
        authorName={user.name || userEmail}
      />
    </main>
  );
}
