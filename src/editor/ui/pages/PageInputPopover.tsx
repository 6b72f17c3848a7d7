/*
 * Lets the author type or step to a page number and reports it once it is valid. The typed text
 * stays a string in local state, so half-finished input is possible, and it is checked on
 * submitting by Enter or the Go button. A valid page goes to `onNavigate` and then `onClose`; a
 * refused one leaves the popover open with a message. The First and Last buttons skip the text and
 * its check.
 */
import { type KeyboardEvent, type RefObject, useLayoutEffect, useRef, useState } from "react";
import { Button } from "../../../ui/Button";
import { TextField } from "../../../ui/TextField";
import { useDismiss } from "../../../ui/useDismiss";
import { usePopupFocus } from "../../../ui/usePopupFocus";

interface PageInputPopoverProps {
  currentPage: number;
  totalPages: number;
  onNavigate: (page: number) => void;
  onClose: () => void;
  /** What opens and closes it: a press there is not one beside it. */
  anchorRef: RefObject<HTMLElement | null>;
}

/** Asks for the number of a page. */
export function PageInputPopover(props: PageInputPopoverProps) {
  const { currentPage, totalPages, onNavigate, onClose, anchorRef } = props;
  // The current page is read on mounting only, so a later change of `currentPage` doesn't
  // overwrite what is being typed.
  const [text, setText] = useState(String(currentPage));
  const [error, setError] = useState("");
  const popover = useRef<HTMLDivElement>(null);
  const field = useRef<HTMLInputElement>(null);
  usePopupFocus(popover, true);
  // With the old number selected, the first digit typed replaces it: "7" on page 4 gives 7 and not
  // 47.
  useLayoutEffect(() => field.current?.select(), []);
  // The anchor counts as inside because its own click toggles the popover; closing on the press
  // would let that click open it again.
  useDismiss({ isOpen: true, onClose, inside: [popover, anchorRef] });

  const write = (changed: string) => {
    setText(changed);
    setError("");
  };
  const goTo = (page: number) => {
    onNavigate(page);
    onClose();
  };
  const submit = () => {
    // `parseInt` reads the leading digits, so "7x" is page 7, while "abc" is NaN and needs its own
    // message, as NaN would pass both range comparisons.
    const page = Number.parseInt(text, 10);
    if (Number.isNaN(page)) setError("Please enter a number");
    else if (page < 1 || page > totalPages) setError(`Page must be 1-${totalPages}`);
    else goTo(page);
  };
  const handleKeyDown = (event: KeyboardEvent) => {
    // Undefined for other keys, which then return before `preventDefault`, so that ordinary typing
    // still reaches the field.
    const step = { ArrowUp: 1, ArrowDown: -1 }[event.key];
    if (event.key === "Enter") submit();
    else if (step) write(String(stepPage(text, step, totalPages)));
    else return;
    event.preventDefault();
  };
  return (
    <div ref={popover} role="dialog" aria-label="Go to page" className="docx-page-popover">
      <p>Go to page (1-{totalPages})</p>
      <div>
        <TextField
          ref={field}
          aria-label="Page number"
          aria-invalid={error ? true : undefined}
          inputMode="numeric"
          value={text}
          onChange={({ target }) => write(target.value)}
          onKeyDown={handleKeyDown}
        />
        <Button variant="filled" onClick={submit}>
          Go
        </Button>
      </div>
      {error && <p role="alert">{error}</p>}
      <div>
        <Button size="small" disabled={currentPage === 1} onClick={() => goTo(1)}>
          First
        </Button>
        <Button size="small" disabled={currentPage === totalPages} onClick={() => goTo(totalPages)}>
          Last
        </Button>
      </div>
    </div>
  );
}

/** Begins with the first page when there is no number to step from. */
function stepPage(text: string, step: number, totalPages: number): number {
  // Without a number the sum is NaN, and `|| 1` turns it into page 1. "-1" stepped down gives -2,
  // which the limits below raise to 1; 9 of 9 stepped up stays 9.
  const page = Number.parseInt(text, 10) + step || 1;
  return Math.min(Math.max(page, 1), totalPages);
}
