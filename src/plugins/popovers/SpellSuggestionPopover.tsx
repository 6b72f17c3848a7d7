/*
 * Joins a clicked misspelling to its card: `useSuggestions` brings the other words,
 * `useClickedWord` the word's present place, and `SuggestionMenu` reports what was chosen. A
 * replacement is dispatched to the editor, while adding and ignoring are left to the parent's
 * callbacks. All three then close the card, except that a replacement does nothing while there is
 * no editable view.
 */
import type { EditorView } from "prosemirror-view";
import type { RenderedDomContext } from "../../editor/paged/geometry/RenderedDomContext";
import { replaceMatches } from "../../editor/widget/find/replaceMatches";
import type { Misspelling } from "../spelling/findMisspellings";
import { SuggestionMenu } from "./SuggestionMenu";
import { useClickedWord } from "./useClickedWord";
import { useSuggestions } from "./useSuggestions";
import { WordCard } from "./WordCard";

interface SpellSuggestionPopoverProps {
  /** As it stood when the author clicked it. */
  misspelling: Misspelling;
  renderedDomContext: RenderedDomContext;
  editorView: EditorView | undefined;
  onClose: () => void;
  /**
   * The button is there without a handler too; it then just closes the card.
   */
  onAddToDictionary?: (word: string) => void;
  onIgnore?: (word: string) => void;
}

/** Offers other words for a misspelled one. */
export function SpellSuggestionPopover(props: SpellSuggestionPopoverProps) {
  const { misspelling, renderedDomContext, editorView, onClose } = props;
  const { onAddToDictionary, onIgnore } = props;
  const { word } = misspelling;
  const suggestions = useSuggestions(word);
  const { range, hasChanged } = useClickedWord(editorView, misspelling);

  const replace = (suggestion: string) => {
    if (!editorView?.editable) return;
    // Read at the press, not at the rendering, so the word is compared in the same document that
    // the transaction starts from.
    const { state } = editorView;
    // What the author has written meanwhile stays.
    if (range && state.doc.textBetween(range.from, range.to) === word) {
      editorView.dispatch(replaceMatches(state, [[range]], suggestion));
    }
    // Reached also when the word no longer stands there: nothing is replaced, and the card goes.
    onClose();
  };
  return (
    <WordCard
      label="Misspelled word"
      range={range ?? misspelling}
      context={renderedDomContext}
      onClose={onClose}
      className="spelling-card"
    >
      <SuggestionMenu
        word={word}
        suggestions={suggestions}
        takesArrowKeys={!hasChanged}
        onReplace={replace}
        onAddToDictionary={() => {
          onAddToDictionary?.(word);
          onClose();
        }}
        onIgnore={() => {
          onIgnore?.(word);
          onClose();
        }}
      />
    </WordCard>
  );
}
