import type { EditorView } from "prosemirror-view";
import { type RefObject, useEffect, useRef } from "react";
import { isNewestLayer } from "../../../ui/useDismiss";

const HAS_OWN_ENTER = "button, a, input, textarea, select, [role=combobox], [contenteditable]";

interface AcceptKeyOptions {
  /** Another number for each question, and 0 before the first one. */
  question: number;
  /** Undefined while there is nothing to accept. */
  accept: (() => void) | undefined;
  panel: RefObject<HTMLElement | null>;
  view: EditorView;
  pages: HTMLElement | undefined;
}

/**
 * Enter accepts a result. It keeps its own meaning on buttons and in fields, and in the manuscript once
 * the author has typed or clicked there since asking: an answer may come in the middle of a sentence.
 */
export function useAcceptKey({ question, accept, panel, view, pages }: AcceptKeyOptions): void {
  const newest = useRef(accept);
  newest.current = accept;
  useEffect(() => {
    if (question === 0) return;
    let isWriting = false;
    const isManuscript = (target: EventTarget | null) =>
      target instanceof Node && (view.dom.contains(target) || pages?.contains(target) === true);
    const handlePress = ({ target }: MouseEvent) => {
      isWriting ||= isManuscript(target);
    };
    const handleKey = (event: KeyboardEvent) => {
      const { key, target, isComposing, ctrlKey, metaKey, altKey, shiftKey } = event;
      const isInText = isManuscript(target);
      const isEnter = key === "Enter" && !(isComposing || ctrlKey || metaKey || altKey || shiftKey);
      const isTaken = isInText
        ? isWriting
        : target instanceof Element && target.closest(HAS_OWN_ENTER) !== null;
      const act = newest.current;
      if (act && isEnter && !isTaken && panel.current && isNewestLayer(panel.current)) {
        event.preventDefault();
        event.stopPropagation();
        act();
      } else isWriting ||= isInText;
    };
    const listeners = new AbortController();
    const options = { signal: listeners.signal, capture: true };
    document.addEventListener("mousedown", handlePress, options);
    document.addEventListener("keydown", handleKey, options);
    return () => listeners.abort();
  }, [question, panel, view, pages]);
}
