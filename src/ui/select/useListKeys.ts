/*
 * Turns key presses anywhere on the page into moves of the active option, for as long as the list
 * is mounted. A layout effect first makes the chosen option active. A listener on the document
 * then looks up the options in the DOM at each key, moves the active id or clicks the active
 * option, and keeps the keys it used from going further.
 */
import { type RefObject, useEffect, useLayoutEffect, useRef } from "react";

const TYPE_AHEAD_MS = 500;

interface ListKeysOptions {
  list: RefObject<HTMLElement | null>;
  activeId: string | null;
  setActiveId: (id: string | null) => void;
  close: () => void;
}

/** Gives an open list the keys, while the focus stays where it is. */
export function useListKeys(options: ListKeysOptions): void {
  // Lets the one listener see the newest activeId and close; adding it anew for each change would
  // lose the letters typed so far.
  const latest = useRef(options);
  useEffect(() => {
    latest.current = options;
  });
  const { list, setActiveId } = options;

  useLayoutEffect(() => {
    const chosen = list.current?.querySelector("[aria-selected='true']");
    chosen?.scrollIntoView({ block: "nearest" });
    // With nothing chosen the index is -1, so ArrowDown starts at the first option and ArrowUp at
    // the last.
    setActiveId(chosen?.id ?? null);
  }, [list, setActiveId]);

  useEffect(() => {
    let typed = "";
    let lastKeyTime = 0;

    const handleKey = (event: KeyboardEvent) => {
      if (event.ctrlKey || event.metaKey || event.altKey || event.isComposing) return;
      const { activeId, close } = latest.current;
      const items = optionsIn(list.current);
      const index = items.findIndex(({ id }) => id === activeId);
      // Past either end there is no option, and the active one stays.
      const activate = (option: HTMLElement | undefined) => {
        option?.scrollIntoView({ block: "nearest" });
        if (option) setActiveId(option.id);
      };

      if (event.key === "Tab") return close();
      if (event.key === "ArrowDown") activate(items[index + 1]);
      else if (event.key === "ArrowUp") activate(index < 0 ? items.at(-1) : items[index - 1]);
      else if (event.key === "Home") activate(items[0]);
      else if (event.key === "End") activate(items.at(-1));
      else if (event.key === "Enter" || (event.key === " " && !typed)) {
        // The key that opened the list may still be held down.
        if (!event.repeat) items[index]?.click();
      } else if (event.key.length === 1) {
        // "c" and then "a" 200 ms later search for "ca"; 600 ms later, for "a" alone.
        typed = event.timeStamp - lastKeyTime < TYPE_AHEAD_MS ? typed + event.key : event.key;
        lastKeyTime = event.timeStamp;
        activate(findByStart(items, index, typed.toLowerCase()));
      } else return;
      event.preventDefault();
      event.stopPropagation();
    };
    document.addEventListener("keydown", handleKey, true);
    return () => document.removeEventListener("keydown", handleKey, true);
  }, [list, setActiveId]);
}

const optionsIn = (list: HTMLElement | null): HTMLElement[] => [
  ...(list?.querySelectorAll<HTMLElement>("[role='option']:not([aria-disabled='true'])") ?? []),
];

/** One letter, typed again, goes on to the next option that begins with it. */
function findByStart(items: HTMLElement[], index: number, start: string): HTMLElement | undefined {
  // A longer start may still fit the active option, so the search begins there: at Calibri, "ca"
  // stays, while "c" goes on to Cambria.
  const first = start.length === 1 ? index + 1 : Math.max(index, 0);
  return [...items.slice(first), ...items.slice(0, first)].find(({ textContent }) =>
    textContent.trim().toLowerCase().startsWith(start),
  );
}
