/*
 * Draws the find panel as a window that does not block the text, with a second row for replacing
 * when asked for. useFindPanel holds the texts, options and newest result, and the owner does the
 * finding and replacing through the props; this component turns keys, clicks and loss of focus
 * into calls on the panel. A result of null shows no status at all, one without matches shows that
 * nothing was found, and both disable the buttons for stepping and replacing.
 */
import "./FindReplaceDialog.css";
import { ChevronDown, ChevronUp } from "lucide-react";
import { type FocusEvent, type KeyboardEvent, useId } from "react";
import { Button } from "../../../ui/Button";
import { Checkbox } from "../../../ui/Checkbox";
import { cn } from "../../../ui/cn";
import { FloatingWindow } from "../../../ui/FloatingWindow";
import { LinkButton } from "../../../ui/LinkButton";
import { describeShortcut } from "../../../ui/shortcuts";
import { TextField } from "../../../ui/TextField";
import { Tooltip } from "../../../ui/Tooltip";
import { type FindReplaceDialogProps, useFindPanel } from "./useFindPanel";

/**
 * Each run names a function of the panel; "as const" keeps the names literal, so that panel[run]
 * can be typed.
 */
const STEPS = [
  {
    name: "Find previous",
    tooltip: `Find Previous (${describeShortcut("Shift-Enter")})`,
    Icon: ChevronUp,
    run: "findPrevious",
  },
  { name: "Find next", tooltip: "Find Next (Enter)", Icon: ChevronDown, run: "findNext" },
] as const;

/** Finds and replaces beside the text, which can be written on meanwhile. It leaves the searching to its owner. */
export function FindReplaceDialog(props: FindReplaceDialogProps) {
  const panel = useFindPanel(props);
  const { searchText, result, options, showsReplace } = panel;
  const id = useId();
  // This stands behind the hooks, because React needs the same hooks in every render. What was
  // typed also outlives closing as long as the component stays mounted.
  if (!props.isOpen) return null;

  const closeOnEscape = (event: KeyboardEvent) => {
    // While an input method is composing, Escape belongs to it and must not close the panel.
    if (event.key !== "Escape" || event.nativeEvent.isComposing) return;
    // Keeps the key from handlers further out once the panel has used it.
    event.stopPropagation();
    props.onClose();
  };
  // Wraps a field's action for Enter. The find field steps with it, or searches first when there
  // is no result yet; the replace field replaces the current match. The Enter that confirms a
  // composed word is left alone.
  const onEnter = (act: (event: KeyboardEvent) => void) => (event: KeyboardEvent) => {
    if (event.key !== "Enter" || event.nativeEvent.isComposing) return;
    event.preventDefault();
    act(event);
  };
  /** Who goes back to the text, closes the panel or looks at another window wants to stay where he is. */
  const searchOnLeaving = ({ relatedTarget, currentTarget }: FocusEvent) => {
    const content = currentTarget.closest(".docx-find");
    // With no element receiving the focus, the author has either clicked on something that takes
    // none or gone to another window; only in the first case does the document still have the
    // focus.
    const staysHere = relatedTarget ? content?.contains(relatedTarget) : document.hasFocus();
    // Typing sets the result to null, so text typed and then left by Tab is searched for once, and
    // a search that found nothing is not repeated.
    if (staysHere && !result && searchText.trim()) panel.search();
  };
  // Guards the count below as well, where index 0 of 3 reads "1 of 3 matches".
  const hasMatches = result !== null && result.totalCount > 0;
  return (
    <FloatingWindow
      role="dialog"
      aria-modal={false}
      title={showsReplace ? "Find and Replace" : "Find"}
      closeLabel="Close dialog"
      className="docx-find-replace-dialog"
      onClose={props.onClose}
      onKeyDown={closeOnEscape}
    >
      <div className="docx-find">
        <label htmlFor={`${id}find`}>Find:</label>
        <TextField
          id={`${id}find`}
          ref={panel.findField}
          aria-label="Find text"
          placeholder="Enter text to find..."
          value={searchText}
          onChange={({ target }) => panel.changeSearchText(target.value)}
          onKeyDown={onEnter(({ shiftKey }) =>
            shiftKey ? panel.findPrevious() : panel.findNext(),
          )}
          onBlur={searchOnLeaving}
        />
        <div className="docx-find__steps">
          {STEPS.map(({ name, tooltip, Icon, run }) => (
            <Tooltip key={name} content={tooltip}>
              <Button
                variant="ghost"
                size="icon"
                aria-label={name}
                disabled={!hasMatches}
                onClick={panel[run]}
              >
                <Icon size={14} />
              </Button>
            </Tooltip>
          ))}
        </div>
        {result && searchText.trim() && (
          <p role="status" className={cn("docx-find__status", !hasMatches && "is-empty")}>
            {hasMatches
              ? `${result.currentIndex + 1} of ${result.totalCount} matches`
              : "No results found"}
          </p>
        )}
        {showsReplace && (
          <>
            <label htmlFor={`${id}replace`}>Replace:</label>
            <TextField
              id={`${id}replace`}
              ref={panel.replaceField}
              aria-label="Replace text"
              placeholder="Enter replacement text..."
              value={panel.replacement}
              onChange={({ target }) => panel.setReplacement(target.value)}
              onKeyDown={onEnter(panel.replace)}
            />
            <div className="docx-find__replace">
              <Tooltip content="Replace current match">
                <Button disabled={!hasMatches} onClick={panel.replace}>
                  Replace
                </Button>
              </Tooltip>
              <Tooltip content="Replace all matches">
                <Button disabled={!hasMatches} onClick={panel.replaceAll}>
                  Replace All
                </Button>
              </Tooltip>
            </div>
          </>
        )}
        <div className="docx-find__options">
          <Checkbox
            label="Match case"
            checked={options.matchCase}
            onChange={(matchCase) => panel.changeOptions({ matchCase })}
          />
          <Checkbox
            label="Whole words"
            checked={options.matchWholeWord}
            onChange={(matchWholeWord) => panel.changeOptions({ matchWholeWord })}
          />
          {!showsReplace && (
            <LinkButton className="docx-find__more" onClick={panel.showReplace}>
              + Replace
            </LinkButton>
          )}
        </div>
      </div>
    </FloatingWindow>
  );
}
