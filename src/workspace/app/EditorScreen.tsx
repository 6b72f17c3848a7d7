/*
 * Shows one book in the editor under a bar with its title, the state of the draft and the buttons
 * to save, leave and log out. `useDraft` stands between the two: the editor reports changes and
 * its layout to it, and the bar reads the sync state from it. The editor is keyed by the book's
 * id, so another book gets a fresh editor instead of inheriting the text and history of the last
 * one.
 */
import "./EditorScreen.css";
import { useEffect, useRef } from "react";
import { DocxEditor } from "../../editor/widget/DocxEditor";
import type { DocxEditorHandle } from "../../editor/widget/DocxEditorHandle";
import type { BookRecord } from "../../services/records/bookRecord";
import type { UserProfile } from "../../services/records/userProfile";
import { setAuthErrorCallback } from "../../services/request/signOutHook";
import { Button } from "../../ui/Button";
import { uploadDraftNow } from "../draftSync/draftSync";
import { useDraft } from "./useDraft";

export interface EditorScreenProps {
  book: BookRecord;
  docxBuffer: ArrayBuffer;
  /** The bytes are a safety copy: the service has an older text. */
  isRecovered: boolean;
  token: string;
  userEmail: string;
  user: UserProfile;
  /** Also for a session that the service no longer knows. */
  onLogout: () => void;
  onBackToBookshelf: () => void;
  onBookUpdated: (book: BookRecord) => void;
  /** `extra` holds what the caller knows better than the service. */
  onUserRefresh: (extra?: Partial<UserProfile>) => void;
}

/**
 * Has one text for each sync status; a status without an entry would leave the bar blank. "idle"
 * is empty on purpose, as there is nothing to tell yet.
 */
const SYNC_TEXTS = {
  idle: "",
  pending: "Draft pending…",
  syncing: "Syncing…",
  synced: "Draft synced",
  retry: "Sync failed, trying again",
  disabled: "Not synced: the text is kept on this computer",
};

/** One book to write in. */
export function EditorScreen(props: EditorScreenProps) {
  const { book, docxBuffer, isRecovered, token, userEmail, user } = props;
  const { onLogout, onBackToBookshelf } = props;
  const editor = useRef<DocxEditorHandle>(null);
  // Gets the ref itself, not its content, which is null until the editor has mounted.
  const draft = useDraft({ editor, bookId: book.id, token, userEmail, isRecovered });
  // What the call returns becomes the effect's cleanup, so it has to be a function or undefined. A
  // new `onLogout` registers again.
  useEffect(() => setAuthErrorCallback(onLogout), [onLogout]);

  return (
    <div className="editor-screen">
      <header>
        <Button variant="ghost" size="small" onClick={onBackToBookshelf}>
          ← Bookshelf
        </Button>
        <h1 className="ui-book">{book.title}</h1>
        <small role="status">{SYNC_TEXTS[draft.sync.status]}</small>
        {/* The sync state tells how it went. */}
        <Button size="small" onClick={() => uploadDraftNow().catch(() => {})}>
          Save
        </Button>
        <small>{userEmail}</small>
        <Button variant="ghost" size="small" onClick={onLogout}>
          Log out
        </Button>
      </header>
      <DocxEditor
        key={book.id}
        ref={editor}
        documentBuffer={docxBuffer}
        author={user.name || userEmail}
        onChange={draft.noteChange}
        onEditorViewReady={draft.noteLayout}
      />
    </div>
  );
}
