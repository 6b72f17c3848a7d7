/*
 * Shows the current page and turns buttons, keys and a popover into page requests. It stores no
 * page of its own: a request goes out through `onNavigate`, and the display changes once the owner
 * passes a new `currentPage`. The one piece of state is whether the popover is open, toggled by
 * the middle button and cleared by the popover's `onClose`. Disabling blocks both the buttons and
 * the keys.
 */
import "./PageNavigator.css";
import { ChevronDown, ChevronLeft, ChevronRight, ChevronUp } from "lucide-react";
import { type KeyboardEvent, useRef, useState } from "react";
import { Button } from "../../../ui/Button";
import { keepFocus } from "../../../ui/keepFocus";
import { Tooltip } from "../../../ui/Tooltip";
import { PageInputPopover } from "./PageInputPopover";
import { PageNumberBox, type PageNumberProps } from "./PageNumberBox";

interface PageNavigatorProps extends PageNumberProps {
  /** Told the number of the page that the author asks for. */
  onNavigate: (page: number) => void;
  /**
   * Becomes the end of a class name, `docx-page-navigator-default` unless given, so a new variant
   * needs matching styles.
   */
  variant?: string;
  /**
   * False removes the two arrow buttons; the keys and the popover go on working.
   */
  showButtons?: boolean;
}

/** Says which page is in view, and leads to others. */
export function PageNavigator(props: PageNavigatorProps) {
  const { currentPage, totalPages, onNavigate, variant = "default", ...others } = props;
  // `disabled` is taken out because the keys and buttons here need it too, and is handed on to the
  // box separately. `rest` keeps what the box alone uses, such as `position` and `className`.
  const { showButtons = true, disabled = false, ...rest } = others;
  const [isOpen, setOpen] = useState(false);
  // Handed to the popover as its anchor, so that a press on this button is left to the button's
  // own toggle.
  const display = useRef<HTMLButtonElement>(null);

  const handleKeyDown = (event: KeyboardEvent) => {
    const page = findPageForKey(event.key, currentPage, totalPages);
    // Compares with undefined since 0 is a possible result: ArrowLeft on page 1 gives 0 and must
    // still reach the next line.
    if (page === undefined || disabled) return;
    // Comes before the range check, so that PageUp on the first page or PageDown on the last
    // doesn't scroll instead.
    event.preventDefault();
    // Home and End pass this check even when their page is already in view, so `onNavigate` may
    // get the current page again.
    if (page >= 1 && page <= totalPages) onNavigate(page);
  };
  return (
    <PageNumberBox
      {...rest}
      name="docx-page-navigator"
      variant={variant}
      disabled={disabled}
      role="navigation"
      aria-label="Page navigation"
      tabIndex={0}
      onKeyDown={handleKeyDown}
      onMouseDown={keepFocus}
    >
      {showButtons && (
        <Tooltip content="Previous page (←)" side="top">
          <Button
            variant="ghost"
            size="icon-sm"
            aria-label="Previous page"
            disabled={disabled || currentPage === 1}
            onClick={() => onNavigate(currentPage - 1)}
          >
            <ChevronLeft size={16} />
          </Button>
        </Tooltip>
      )}
      <Tooltip content={!isOpen && "Click to go to a specific page"} side="top">
        <Button
          ref={display}
          variant="ghost"
          size="small"
          className="docx-page-navigator__display"
          aria-label={`Page ${currentPage} of ${totalPages}. Click to go to a specific page.`}
          aria-haspopup="dialog"
          aria-expanded={isOpen}
          disabled={disabled}
          onClick={() => setOpen(!isOpen)}
        >
          <span>
            Page <b>{currentPage}</b> of {totalPages}
          </span>
          {isOpen ? <ChevronUp size={14} /> : <ChevronDown size={14} />}
        </Button>
      </Tooltip>
      {isOpen && (
        <PageInputPopover
          currentPage={currentPage}
          totalPages={totalPages}
          onNavigate={onNavigate}
          onClose={() => setOpen(false)}
          anchorRef={display}
        />
      )}
      {showButtons && (
        <Tooltip content="Next page (→)" side="top">
          <Button
            variant="ghost"
            size="icon-sm"
            aria-label="Next page"
            disabled={disabled || currentPage === totalPages}
            onClick={() => onNavigate(currentPage + 1)}
          >
            <ChevronRight size={16} />
          </Button>
        </Tooltip>
      )}
    </PageNumberBox>
  );
}

/** Undefined for a key that leads to no page; past either end the number is none. */
function findPageForKey(key: string, currentPage: number, totalPages: number): number | undefined {
  switch (key) {
    case "ArrowLeft":
    case "PageUp":
      // Left unlimited on purpose of the caller's check: clamping to 1 here would report page 1
      // again on each further press.
      return currentPage - 1;
    case "ArrowRight":
    case "PageDown":
      return currentPage + 1;
    case "Home":
      return 1;
    case "End":
      return totalPages;
    default:
      return undefined;
  }
}
