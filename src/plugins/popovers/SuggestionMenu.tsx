/*
 * Shows the misspelled word, a button for each suggestion or a line saying that there are none,
 * and two actions below. It changes no text or dictionary itself but calls back to its parent.
 * Keys pressed on the buttons bubble to the outer `div`, where `moveFocusByArrow` handles them.
 */
import "./SuggestionMenu.css";
import { createRef, useRef } from "react";
import { Button } from "../../ui/Button";
import { moveFocusByArrow } from "../../ui/moveFocus";
import { usePopupFocus } from "../../ui/usePopupFocus";

interface SuggestionMenuProps {
  word: string;
  /**
   * They are the keys of the list items too, so no two may be alike.
   */
  suggestions: readonly string[];
  /** An arrow key leads from the text to the suggestions. */
  takesArrowKeys: boolean;
  onReplace: (suggestion: string) => void;
  onAddToDictionary: () => void;
  onIgnore: () => void;
}

/**
 * Attached to no element, so its `current` stays null.
 */
const NOWHERE = createRef<HTMLElement>();

export function SuggestionMenu(props: SuggestionMenuProps) {
  const { word, suggestions, takesArrowKeys, onReplace, onAddToDictionary, onIgnore } = props;
  const menu = useRef<HTMLDivElement>(null);
  // A hook has to run at each rendering, so it is given an empty ref instead of being skipped when
  // the arrow keys belong to the text.
  usePopupFocus(takesArrowKeys ? menu : NOWHERE, false);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the keys come from its buttons.
    <div ref={menu} onKeyDown={moveFocusByArrow}>
      <header>
        <small>Misspelled word</small>
        <b>{word}</b>
      </header>
      {suggestions.length > 0 ? (
        <ul>
          {suggestions.map((suggestion) => (
            <li key={suggestion}>
              <button type="button" onClick={() => onReplace(suggestion)}>
                {suggestion}
              </button>
            </li>
          ))}
        </ul>
      ) : (
        <p>No suggestions available</p>
      )}
      <footer>
        <Button variant="ghost" size="small" onClick={onAddToDictionary}>
          Add to Dictionary
        </Button>
        <Button variant="ghost" size="small" onClick={onIgnore}>
          Ignore
        </Button>
      </footer>
    </div>
  );
}
