import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from "react";
import { flushSync } from "react-dom";
import { createDefaultFindOptions, type FindOptions } from "./findAllMatches";
import type { FindResult } from "./findInDocument";

export interface FindReplaceDialogProps {
  isOpen: boolean;
  onClose: () => void;
  onFind: (searchText: string, options: FindOptions) => FindResult<unknown> | null;
  /** For the text with which the panel opens, where that differs from a search that the author asks for. */
  onOpen?: FindReplaceDialogProps["onFind"];
  onFindNext: () => unknown;
  onFindPrevious: () => unknown;
  /** Replaces the current match, and says whether it did. */
  onReplace: (replacement: string) => boolean;
  /** Gives back how many matches there were. */
  onReplaceAll: (searchText: string, replacement: string, options: FindOptions) => number;
  initialSearchText?: string;
  replaceMode?: boolean;
  /** Another number gives the panel the focus and fills it anew, as if it had just been opened. */
  openings?: number;
  /** The newest result of the owner, where that follows what happens to the document. */
  currentResult?: FindResult<unknown> | null;
}

const NOTHING: FindResult<unknown> = { matches: [], totalCount: 0, currentIndex: -1 };

/** What stands in the find panel, and what its fields and buttons do. */
export function useFindPanel(props: FindReplaceDialogProps) {
  const { initialSearchText = "", replaceMode = false, openings, currentResult } = props;
  const [searchText, setSearchText] = useState(initialSearchText);
  const [replacement, setReplacement] = useState("");
  const [showsReplace, setShowsReplace] = useState(replaceMode);
  const [options, setOptions] = useState(createDefaultFindOptions);
  const [result, setResult] = useState<FindResult<unknown> | null>(null);
  const findField = useRef<HTMLInputElement>(null);
  const replaceField = useRef<HTMLInputElement>(null);

  const [opened, setOpened] = useState({ openings, text: initialSearchText });
  if (openings !== opened.openings) {
    setOpened({ openings, text: initialSearchText });
    setShowsReplace(replaceMode);
    // Who only asks for the other row goes on with what is typed already.
    if (initialSearchText !== opened.text) {
      setSearchText(initialSearchText);
      setReplacement("");
    }
  }

  const [lastGiven, setLastGiven] = useState(currentResult);
  if (currentResult !== lastGiven) {
    setLastGiven(currentResult);
    setResult(currentResult ?? null);
  }

  const show = (found: FindResult<unknown> | null) => {
    setResult(found);
    // The buttons have nothing left to do: a disabled one would swallow the next keys.
    const isOnButton = document.activeElement?.matches("button");
    if (!found?.totalCount && isOnButton) findField.current?.focus();
  };
  const search = (text = searchText, withOptions = options) =>
    show(text.trim() ? props.onFind(text, withOptions) : null);

  const searchAtOnce = useEffectEvent(() => {
    const isTyped = searchText !== initialSearchText;
    if (!props.onOpen || isTyped || !searchText.trim()) return search();
    show(props.onOpen(searchText, options));
  });
  // Before the search, which takes its time in a long book: the next letters are for this field.
  // biome-ignore lint/correctness/useExhaustiveDependencies: each opening begins anew.
  useLayoutEffect(() => {
    findField.current?.focus();
    findField.current?.select();
    // A press on the toolbar gives the keyboard back to the text in the next frame.
    const frame = requestAnimationFrame(() => findField.current?.focus());
    return () => cancelAnimationFrame(frame);
  }, [openings]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each opening begins anew.
  useEffect(() => searchAtOnce(), [openings]);

  const step = (by: 1 | -1) => {
    if (!result || !searchText.trim()) return search();
    const match = by > 0 ? props.onFindNext() : props.onFindPrevious();
    if (!match) return;
    const { currentIndex, totalCount } = result;
    setResult({ ...result, currentIndex: (currentIndex + by + totalCount) % totalCount });
  };
  return {
    searchText,
    replacement,
    showsReplace,
    options,
    result,
    findField,
    replaceField,
    setReplacement,
    search,
    findNext: () => step(1),
    findPrevious: () => step(-1),
    showReplace: () => {
      flushSync(() => setShowsReplace(true)); // the field has to be there
      replaceField.current?.focus();
    },
    /** What was found belongs to the old text. */
    changeSearchText: (text: string) => {
      setSearchText(text);
      setResult(null);
    },
    changeOptions: (changes: Partial<FindOptions>) => {
      const changed = { ...options, ...changes };
      setOptions(changed);
      search(searchText, changed);
    },
    replace: () => {
      if (result?.totalCount && props.onReplace(replacement)) search();
    },
    replaceAll: () => {
      if (searchText.trim() && props.onReplaceAll(searchText, replacement, options) > 0) {
        show(NOTHING);
      }
    },
  };
}
