/*
 * Puts the writing screen together from one session and one open book, which nearly every part
 * receives. State that several parts need, such as the open dialogs, the world map, focus mode and
 * the analysis run, is held here and passed down. The editor stands outside both error boundaries,
 * so a failure in the top bar or in the layers over the text doesn't unmount it. Saving to a file
 * goes through a single useLocalSave, whether the top bar or the menu asks for it.
 */
import "./ManuscriptViewerLite.css";
import { useEffect, useMemo, useState } from "react";
import { ErrorBoundary } from "../../../editor/widget/errors/ErrorBoundary";
import type { BookRecord } from "../../../services/records/bookRecord";
import type { Account, UserProfile } from "../../../services/records/userProfile";
import { setAuthErrorCallback } from "../../../services/request/signOutHook";
import { AnalysisLauncher } from "../../analysis/AnalysisLauncher";
import { AnalysisLayers } from "../../analysis/AnalysisLayers";
import { useAnalysisRun } from "../../analysis/useAnalysisRun";
import { useLocalSave } from "../saving/useLocalSave";
import { StatusBar } from "../statusBar/StatusBar";
import { TopBar } from "../topBar/TopBar";
import { useDraftSync } from "../useDraftSync";
import { EditorArea } from "./EditorArea";
import { FocusModeButton } from "./FocusModeButton";
import { ScreenDialogs } from "./ScreenDialogs";
import { useDialogs } from "./useDialogs";
import { useFocusMode } from "./useFocusMode";
import { useMenuCommands } from "./useMenuCommands";
import { useOpenBook } from "./useOpenBook";
import { useSpellCheck } from "./useSpellCheck";
import { WorldMapLayer } from "./WorldMapLayer";

interface ManuscriptViewerLiteProps extends Account {
  /** Another id is another book. */
  book: BookRecord;
  docxBuffer: ArrayBuffer;
  /** The bytes are a safety copy: the service has an older text. */
  isRecovered: boolean;
  /** What the top bar says at first. */
  openingMessage?: string;
  user: UserProfile;
  /** Also for a session that the service no longer knows. */
  onLogout: () => void;
  onBackToBookshelf: () => void;
  onBookUpdated: (book: BookRecord) => void;
  /** `extra` holds what the caller knows better than the service. */
  onUserRefresh: (extra?: Partial<UserProfile>) => void;
}

/** The screen on which a book is written. What fails beside the text leaves the text standing. */
export function ManuscriptViewerLite(props: ManuscriptViewerLiteProps) {
  const { token, userEmail, user, onUserRefresh, onLogout, onBackToBookshelf } = props;
  // Keeps its identity until one of its fields changes, since hooks below depend on it: a new
  // object on each render would remake the save callback each time.
  const session = useMemo(
    () => ({ token, userEmail, user, onUserRefresh }),
    [token, userEmail, user, onUserRefresh],
  );
  const openBook = useOpenBook(props);
  useEffect(() => setAuthErrorCallback(onLogout), [onLogout]);
  useDraftSync(openBook, session);
  const localSave = useLocalSave({ openBook, session });
  const spellCheck = useSpellCheck(openBook);
  // The map is not among the named dialogs, so it has to be opened, closed and asked about
  // separately.
  const [isWorldMapOpen, setIsWorldMapOpen] = useState(false);
  const dialogs = useDialogs();
  const analysisRun = useAnalysisRun({ openBook, session });
  // Passed as a function, so the hook can ask at the moment it matters; the phase of the analysis
  // run is read from its snapshot at that time.
  const { isFocusMode, toggleFocusMode } = useFocusMode(
    () =>
      isWorldMapOpen ||
      dialogs.open.includes("preferences") ||
      dialogs.open.includes("pageSetup") ||
      analysisRun.getSnapshot().phase === "choosing",
  );
  useMenuCommands({
    // A book with a gcsPath gets the versions dialog, from which a version is saved to the
    // service; one without it is written to a file at once.
    save: () => (openBook.getSnapshot().book.gcsPath ? dialogs.show("versions") : localSave.save()),
    saveAs() {
      // Keys that are held down ask again and again.
      if (!localSave.isSaving) localSave.save(true);
    },
    logOut: onLogout,
    pageSetup: () => dialogs.show("pageSetup"),
  });

  const parts = { openBook, session };
  return (
    <div className="editing-screen">
      <ErrorBoundary showDetails={false}>
        <TopBar
          {...parts}
          isHidden={isFocusMode}
          isSaving={localSave.isSaving}
          spellCheck={spellCheck}
          onSaveFile={() => localSave.save()}
          onOpenDialog={dialogs.show}
          onOpenWorldMap={() => setIsWorldMapOpen(true)}
          onBackToBookshelf={onBackToBookshelf}
          onLogout={onLogout}
        >
          <AnalysisLauncher {...parts} run={analysisRun} />
        </TopBar>
      </ErrorBoundary>
      <EditorArea {...parts} isFocusMode={isFocusMode} isSpellCheckPaused={spellCheck.isPaused} />
      <ErrorBoundary
        showDetails={false}
        onError={() => {
          // Closes the map and the dialogs, because one of them may be what failed. Left open, it
          // would be drawn again as soon as the author tries again, and fail again.
          setIsWorldMapOpen(false);
          dialogs.closeAll();
        }}
      >
        <StatusBar
          openBook={openBook}
          isSpellCheckPaused={spellCheck.isOn && spellCheck.isPaused}
          isHidden={isFocusMode}
        />
        <FocusModeButton isFocusMode={isFocusMode} onToggle={toggleFocusMode} />
        {isWorldMapOpen && (
          <WorldMapLayer
            {...parts}
            onClose={() => setIsWorldMapOpen(false)}
            onOpenSettings={() => dialogs.show("preferences")}
          />
        )}
        <AnalysisLayers {...parts} run={analysisRun} />
        <ScreenDialogs {...parts} open={dialogs.open} onClose={dialogs.close} />
      </ErrorBoundary>
    </div>
  );
}
