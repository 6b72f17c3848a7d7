/*
 * Draws floating buttons beside the text, one for the passage that the indicator marks and one for
 * a selection that is not empty. The buttons and the shortcut share one function, which captures a
 * range as the target and hands it to openAiHelper. Only the indicator's button asks for a run at
 * once, and only the shortcut asks for the focus.
 */
import "./AiHelperOverlay.css";
import { Sparkles } from "lucide-react";
import type { EditorView } from "prosemirror-view";
import { memo, useEffect, useLayoutEffect, useRef, useSyncExternalStore } from "react";
import { createPortal } from "react-dom";
import { useFeatureFlags } from "../../../services/session/useFeatureFlags";
import { keepFocus } from "../../../ui/keepFocus";
import { describeShortcut, isShortcut } from "../../../ui/shortcuts";
import { isSilenced } from "../../../ui/useModal";
import { useAnalysisData } from "../../analysis/AnalysisData";
import { isSameOverlay, type OverlayProps } from "../../overlays/boxes/isSameOverlay";
import type { TextRange } from "../../overlays/text/textChange";
import { type AiHelperState, openAiHelper } from "../aiHelperState";
import { AI_HELPER_KEYS } from "../assist/aiHelperOptions";
import { getAiHelperPrefs, subscribeAiHelperPrefs } from "../assist/aiHelperPrefs";
import { captureTarget, caretParagraphRange } from "../text/assistTarget";
import { keepBesideRange } from "./keepBesideRange";

interface AiHelperOverlayProps extends OverlayProps {
  state: AiHelperState | undefined;
  editorView: EditorView;
}

/** Offers the writing helper where the author has selected something, or has paused. */
export const AiHelperOverlay = memo(function AiHelperOverlay({
  context: { pagesContainer },
  state,
  editorView,
}: AiHelperOverlayProps) {
  // The subscription renders the buttons anew when the preferences change, even if isSameOverlay
  // finds the props alike.
  const { enabled } = useSyncExternalStore(subscribeAiHelperPrefs, getAiHelperPrefs);
  const { book } = useAnalysisData();
  const flags = useFeatureFlags();
  const open = ({ from, to }: TextRange, autoRun = false, takesFocus = false) =>
    openAiHelper(editorView, captureTarget(editorView, book.id, from, to), autoRun, takesFocus);
  // It has to stand before the early return, since React needs the same hooks in each render. The
  // key hangs on the preference alone, so it stays on when a missing model or an open panel hides
  // the buttons.
  useShortcut(enabled, () => {
    // The range is read when the key is pressed, not when the overlay was last rendered.
    if (!isSilenced(editorView.dom)) open(chooseRange(editorView), false, true);
  });
  // Without flags nothing is offered, just as when a model is missing.
  const canAnswer = flags && !flags.missingModel;
  if (!enabled || !canAnswer || !state || state.panelOpen) return null;
  const { selectionEmpty, selFrom, selTo, indicator } = state;
  return (
    <>
      {indicator && (
        <OfferButton
          label="AI suggestion available"
          className="ai-offer--quiet"
          pagesContainer={pagesContainer}
          {...indicator}
          onClick={() => open(indicator, true)}
        />
      )}
      {!selectionEmpty && (
        <OfferButton
          label="AI Writing Helper"
          title={`AI Writing Helper (${describeShortcut(AI_HELPER_KEYS)})`}
          pagesContainer={pagesContainer}
          from={selFrom}
          to={selTo}
          onClick={() => open({ from: selFrom, to: selTo })}
        />
      )}
    </>
  );
}, isSameOverlay);

/** The selection, else the paragraph with the caret, else the caret alone: the panel asks for a text. */
function chooseRange(view: EditorView): TextRange {
  const { empty, from, to } = view.state.selection;
  // A selection from 5 to 9 is not empty and is taken as it is. A caret at 5 gives its paragraph,
  // or 5 to 5 if none is found.
  return (empty && caretParagraphRange(view)) || { from, to };
}

interface OfferButtonProps extends TextRange {
  label: string;
  title?: string;
  className?: string;
  pagesContainer: HTMLElement;
  onClick: () => void;
}

function OfferButton(props: OfferButtonProps) {
  // The label has to be taken out before the title, which falls back on it.
  const { label, title = label, className = "", pagesContainer, from, to, onClick } = props;
  const button = useRef<HTMLButtonElement>(null);
  // A layout effect places the button before the browser paints it. The dependencies are the two
  // numbers, because a range object made in each render would start the placing again every time.
  useLayoutEffect(
    () =>
      button.current ? keepBesideRange(button.current, pagesContainer, { from, to }) : undefined,
    [pagesContainer, from, to],
  );
  // The place is reckoned in the window, so the button hangs on the body, outside the scaled and
  // scrolled pages.
  return createPortal(
    <button
      ref={button}
      type="button"
      className={`ai-offer ${className}`}
      aria-label={label}
      title={title}
      onMouseDown={keepFocus}
      onClick={onClick}
    >
      <Sparkles size={className ? 12 : 14} />
    </button>,
    document.body,
  );
}

/** Wherever the focus is. */
function useShortcut(isOn: boolean, open: () => void): void {
  // The listener calls what the last render left here. So it can stay on the document while each
  // render brings a new function with fresh props.
  const newest = useRef(open);
  newest.current = open;
  useEffect(() => {
    if (!isOn) return;
    const handleKeyDown = (event: KeyboardEvent) => {
      if (!isShortcut(event, AI_HELPER_KEYS)) return;
      event.preventDefault();
      newest.current();
    };
    document.addEventListener("keydown", handleKeyDown);
    return () => document.removeEventListener("keydown", handleKeyDown);
  }, [isOn]);
}
