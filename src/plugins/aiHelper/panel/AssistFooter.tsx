/*
 * Draws the buttons that fit the phase and keeps the keyboard among them as they change. Dismiss
 * is there in every phase; Generate joins it before a request and after an error, Cancel during
 * one, and the actions on a result after it. The order matters, because the focus goes to the last
 * button that focusablesIn finds.
 */
import { Check, Copy, Pencil, RotateCw, Sparkles } from "lucide-react";
import { useLayoutEffect, useRef } from "react";
import { Button } from "../../../ui/Button";
import { IconButton } from "../../../ui/IconButton";
import { focusablesIn } from "../../../ui/moveFocus";
import { Tooltip } from "../../../ui/Tooltip";
import type { Assist } from "./useAssist";

interface AssistFooterProps {
  assist: Assist;
  /** Whether there is a text to work on. */
  canGenerate: boolean;
  /** From the start. */
  takesFocus: boolean;
}

/** Its last button is the next step. */
export function AssistFooter({ assist, canGenerate, takesFocus }: AssistFooterProps) {
  const footer = useRef<HTMLElement>(null);
  // Kept in a ref so that the wish is granted once; later phases take the focus only if it was
  // lost.
  const asksForFocus = useRef(takesFocus);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each phase has other buttons.
  useLayoutEffect(() => {
    // The pressed one may have gone, and had the keyboard.
    const isLost = document.activeElement === document.body;
    // When a focused button is removed, the body becomes the active element. So after a press on
    // Generate, which gives way to Cancel, the focus moves to Cancel. If it is elsewhere, as in
    // the manuscript, it stays there.
    if (footer.current && (asksForFocus.current || isLost))
      focusablesIn(footer.current).at(-1)?.focus();
    asksForFocus.current = false;
  }, [assist.phase]);
  return (
    <footer ref={footer}>
      <Button variant="ghost" onClick={assist.dismiss}>
        Dismiss
      </Button>
      {(assist.phase === "controls" || assist.phase === "error") && (
        <Button variant="filled" disabled={!canGenerate} onClick={assist.generate}>
          <Sparkles size={16} />
          Generate
        </Button>
      )}
      {assist.phase === "loading" && <Button onClick={assist.cancel}>Cancel</Button>}
      {assist.phase === "result" && <ResultActions assist={assist} />}
    </footer>
  );
}

function ResultActions({ assist }: { assist: Assist }) {
  const { result, results, index, draft, acceptText } = assist;
  // An explanation alone leaves nothing to edit or accept, so Dismiss remains the only button.
  if (!result || (result.askedMode === "explain" && !result.suggestion)) return null;
  const { suggestion, explanation } = result;
  const copy = () => {
    // The text that would be accepted goes first, and the explanation is copied only if that is
    // empty.
    const text = acceptText || explanation;
    // The system may refuse: then nothing was copied, and nothing is lost.
    if (text) void navigator.clipboard.writeText(text).catch(() => {});
  };
  // The index counts from 0 but is shown from 1: with three results, index 1 reads 2/3, and index
  // 2 disables the way forward. Edit starts the draft from the suggestion. Accept is wrapped in a
  // function because accept can take a text, and would otherwise be handed the click event.
  return (
    <>
      {results.length > 1 && (
        <span className="ai-panel__history">
          <Button
            variant="ghost"
            size="icon-sm"
            aria-label="Previous result"
            disabled={index === 0}
            onClick={() => assist.show(index - 1)}
          >
            ‹
          </Button>
          {index + 1}/{results.length}
          <Button
            variant="ghost"
            size="icon-sm"
            aria-label="Next result"
            disabled={index === results.length - 1}
            onClick={() => assist.show(index + 1)}
          >
            ›
          </Button>
        </span>
      )}
      <IconButton label="Copy suggestion" size="icon" onClick={copy}>
        <Copy size={16} />
      </IconButton>
      {suggestion && draft === null && (
        <Tooltip content="Edit suggestion before accepting">
          <Button onClick={() => assist.edit(suggestion)}>
            <Pencil size={16} />
            Edit
          </Button>
        </Tooltip>
      )}
      <Tooltip content="Try again">
        <Button onClick={assist.generate}>
          <RotateCw size={16} />
          Retry
        </Button>
      </Tooltip>
      <Tooltip content="Accept (Enter)">
        <Button variant="filled" disabled={!acceptText} onClick={() => assist.accept()}>
          <Check size={16} />
          Accept
        </Button>
      </Tooltip>
    </>
  );
}
