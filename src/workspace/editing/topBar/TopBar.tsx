/*
 * Draws the top line from the open book's state and passes every action up through callbacks; it
 * changes nothing itself. Dialogs are asked for by name through onOpenDialog, while the world map,
 * the bookshelf and logging out have callbacks of their own. The title and the sync sign are given
 * to the save buttons as children, so they stand between export and save.
 */
import "./TopBar.css";
import { Settings } from "lucide-react";
import type { ReactNode } from "react";
import { Button, type ButtonProps } from "../../../ui/Button";
import { IconButton } from "../../../ui/IconButton";
import { keepFocus } from "../../../ui/keepFocus";
import { ScrollingBar } from "../../../ui/ScrollingBar";
import { type ScreenDialogName, type ScreenPartProps, useOpenBookState } from "../screenParts";
import { DraftSyncSign } from "./DraftSyncSign";
import { SaveButtons } from "./SaveButtons";

interface TopBarProps extends ScreenPartProps {
  /**
   * Hides by attribute instead of unmounting, so the parts inside keep their state and
   * subscriptions.
   */
  isHidden: boolean;
  isSaving: boolean;
  /**
   * Spread whole into the spell check button, so its names must match that button's props.
   */
  spellCheck: SpellCheckProps;
  /** What stands between the buttons for the book and those for the screen. */
  children: ReactNode;
  onSaveFile: () => void;
  /**
   * Used for versions, goals, feedback, page setup and preferences; the name given is the only
   * thing that tells them apart.
   */
  onOpenDialog: (name: ScreenDialogName) => void;
  onOpenWorldMap: () => void;
  onBackToBookshelf: () => void;
  onLogout: () => void;
}

/** The first line of the window: the book, what is done with it as a whole, and the author. */
export function TopBar({ openBook, session, children, ...props }: TopBarProps) {
  const { isHidden, isSaving, onOpenDialog } = props;
  const { book, isDirty } = useOpenBookState(openBook);
  const { user } = session;
  // A missing analysis, a missing map and a map with an empty node list all come to false, and the
  // button is then disabled with a title that says why.
  const hasWorldMap = Boolean(book.manuscriptAnalysis?.worldMap?.nodes?.length);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the text keeps the keyboard.
    <header className="top-bar" hidden={isHidden} onMouseDown={keepFocus}>
      <ScrollingBar>
        <BarButton title="Back to bookshelf" onClick={props.onBackToBookshelf}>
          ← Bookshelf
        </BarButton>
        <SaveButtons
          book={book}
          isDirty={isDirty}
          isSaving={isSaving}
          onSaveFile={props.onSaveFile}
          onOpenVersions={() => onOpenDialog("versions")}
        >
          <div className="top-bar__title">
            <h1 className="ui-book" title={book.title}>
              {book.title}
            </h1>
            {isDirty && (
              <span className="top-bar__unsaved" title="Unsaved changes">
                ●
              </span>
            )}
          </div>
          <DraftSyncSign isRecovered={openBook.isRecovered} />
        </SaveButtons>
        <BarButton
          title="Goals & plans — deadlines for this manuscript"
          onClick={() => onOpenDialog("goals")}
        >
          Goals
        </BarButton>
        <BarButton
          title="Send feedback — rate Quillet and leave a comment"
          onClick={() => onOpenDialog("feedback")}
        >
          Feedback
        </BarButton>
        <span className="top-bar__gap" />
        {children}
        <BarButton
          title={hasWorldMap ? "Open World Map" : "No worldbuilding data available"}
          disabled={!hasWorldMap}
          onClick={props.onOpenWorldMap}
        >
          World Map
        </BarButton>
        <BarButton
          title="Page Setup — page size, orientation and margins for this manuscript"
          onClick={() => onOpenDialog("pageSetup")}
        >
          Page Setup
        </BarButton>
        <SpellCheckButton {...props.spellCheck} />
        <IconButton label="Settings" onClick={() => onOpenDialog("preferences")}>
          <Settings size={16} aria-hidden="true" />
        </IconButton>
        <small className="top-bar__author">{user.email ?? user.name}</small>
        <BarButton onClick={props.onLogout}>Log out</BarButton>
      </ScrollingBar>
    </header>
  );
}

/**
 * The state is owned by the caller; the button only shows it and asks for the change.
 */
interface SpellCheckProps {
  isOn: boolean;
  isPaused: boolean;
  toggle: () => void;
}

/**
 * The warning colour hangs on the described state, not on isPaused, so a check that is both off
 * and paused is drawn without it.
 */
function SpellCheckButton({ isOn, isPaused, toggle }: SpellCheckProps) {
  const [state, title] = describeSpellCheck(isOn, isPaused);
  return (
    <BarButton
      className={state === "Paused" ? "top-bar__warning" : undefined}
      title={title}
      data-testid="spell-check-pause"
      onClick={toggle}
    >
      Spell: {state}
    </BarButton>
  );
}

/**
 * Off is tested first and wins: isOn false with isPaused true gives "Off", and only a check that
 * is on can read "Paused". The titles tell what a click will do in that state, so they have to
 * change along with toggle.
 */
function describeSpellCheck(isOn: boolean, isPaused: boolean): [state: string, title: string] {
  if (!isOn) return ["Off", "Mark misspelled words"];
  return isPaused
    ? [
        "Paused",
        "Spell check is paused. The analysis dropdown's toggle is ignored while paused. Click to resume.",
      ]
    : [
        "On",
        "Pause the spell check overlay. Useful for very large documents. The analysis dropdown's toggle is honoured.",
      ];
}

/**
 * The props are spread last, so a caller can still override the variant or the size.
 */
const BarButton = (props: ButtonProps) => <Button variant="ghost" size="small" {...props} />;
