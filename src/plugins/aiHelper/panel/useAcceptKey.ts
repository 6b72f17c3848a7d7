import type { EditorView } from "prosemirror-view";
import { type RefObject, useEffect, useRef } from "react";
import { isNewestLayer } from "../../../ui/useDismiss";

const HAS_OWN_ENTER = "button, a, input, textarea, select, [role=combobox], [contenteditable]";

interface AcceptKeyOptions {
  /** What Enter would accept; undefined while there is nothing. */
  result: object | undefined;
  accept: () => void;
  panel: RefObject<HTMLElement | null>;
  view: EditorView;
  pages: HTMLElement | undefined;
}

/**
 * Enter accepts a result. It keeps its own meaning on buttons and in fields, and in the manuscript once
 * the author has typed or clicked there since the result came.
 */
export function useAcceptKey({ result, accept, panel, view, pages }: AcceptKeyOptions): void {
  const newest = useRef(accept);
  newest.current = accept;
  useEffect(() => {
    if (!result) return;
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
      if (isEnter && !isTaken && panel.current && isNewestLayer(panel.current)) {
        event.preventDefault();
        event.stopPropagation();
        newest.current();
      } else isWriting ||= isInText;
    };
    const listeners = new AbortController();
    const options = { signal: listeners.signal, capture: true };
    document.addEventListener("mousedown", handlePress, options);
    document.addEventListener("keydown", handleKey, options);
    return () => listeners.abort();
  }, [result, panel, view, pages]);
}
