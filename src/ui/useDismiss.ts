import { type RefObject, useEffect, useRef } from "react";

interface DismissOptions {
  isOpen: boolean;
  onClose: () => void;
  /** A press in any of these is not outside. */
  inside: readonly RefObject<Element | null>[];
  closesOnPress?: boolean;
  /** Also the presses that go no further than some part of the page. */
  hearsStoppedPresses?: boolean;
  closesOnEscape?: boolean;
  /** Also closes when anything else on the page scrolls. */
  closesOnScroll?: boolean;
}

/** All that is open, the newest last: Escape closes that one only. */
const openLayers: ((target: EventTarget | null) => boolean)[] = [];

/** Whether nothing has been opened from this layer, or later: the keys are for the newest one. */
export const isNewestLayer = (layer: Element) => openLayers.at(-1)?.(layer) ?? true;

/** Closes what floats above the page on a press beside it and on Escape. */
export function useDismiss(options: DismissOptions): void {
  const latest = useRef(options);
  useEffect(() => {
    latest.current = options;
  });
  const { isOpen } = options;
  useEffect(() => {
    if (!isOpen) return;
    const contains = (target: EventTarget | null) =>
      target instanceof Node &&
      latest.current.inside.some(({ current }) => current?.contains(target));
    const close = () => latest.current.onClose();

    const handlePress = ({ target }: MouseEvent) => {
      if (latest.current.closesOnPress === false) return;
      // What was opened from here may lie anywhere on the page, and still belongs to it.
      const own = openLayers.slice(openLayers.indexOf(contains));
      if (!own.some((holds) => holds(target))) close();
    };
    const takesEscape = ({ key, isComposing }: KeyboardEvent) =>
      key === "Escape" &&
      !isComposing &&
      openLayers.at(-1) === contains &&
      latest.current.closesOnEscape !== false;
    // The text, where the caret has stayed, must not act on this Escape as well.
    const handleKeyElsewhere = (event: KeyboardEvent) => {
      if (!takesEscape(event) || contains(event.target)) return;
      event.preventDefault();
      event.stopPropagation();
      close();
    };
    const handleKeyInside = (event: KeyboardEvent) => {
      if (takesEscape(event) && !event.defaultPrevented) close();
    };
    // What gets the focus as this opens may first have to come into view.
    let isSettled = false;
    const settling = requestAnimationFrame(() => {
      isSettled = true;
    });
    const handleScroll = ({ target }: Event) => {
      if (isSettled && latest.current.closesOnScroll && !contains(target)) close();
    };

    openLayers.push(contains);
    const listeners = new AbortController();
    const { signal } = listeners;
    const capture = latest.current.hearsStoppedPresses;
    document.addEventListener("mousedown", handlePress, { signal, capture });
    document.addEventListener("keydown", handleKeyElsewhere, { signal, capture: true });
    document.addEventListener("keydown", handleKeyInside, { signal });
    window.addEventListener("scroll", handleScroll, { signal, capture: true });
    return () => {
      listeners.abort();
      cancelAnimationFrame(settling);
      openLayers.splice(openLayers.indexOf(contains), 1);
    };
  }, [isOpen]);
}
