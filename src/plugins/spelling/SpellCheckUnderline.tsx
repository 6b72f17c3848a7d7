import "./SpellCheckUnderline.css";
import type { Node } from "prosemirror-model";
import type { EditorView } from "prosemirror-view";
import { memo, useMemo } from "react";
import type { MarkedRange } from "../overlays/boxes/BoxLayer";
import { isSameOverlay, type OverlayProps } from "../overlays/boxes/isSameOverlay";
import { RangeBoxes } from "../overlays/boxes/RangeBoxes";
import type { TextRange } from "../overlays/text/textChange";
import type { Misspelling } from "./findMisspellings";
import { emitSpellCheckSelection } from "./spellCheckSelection";

interface SpellCheckUnderlineProps extends OverlayProps {
  misspellings: readonly Misspelling[];
  /** The document in which they were found. */
  itemsDoc: Node | null;
  view: EditorView | undefined;
}

type Underline = MarkedRange & Misspelling;

/**
 * A wavy line under each misspelled word near the view. A click on it asks for better words, and so
 * does a right click on the word.
 */
export const SpellCheckUnderline = memo(function SpellCheckUnderline({
  misspellings,
  ...place
}: SpellCheckUnderlineProps) {
  const ranges = useMemo(() => misspellings.map(toUnderline), [misspellings]);
  const selectWord = (id: string, { from, to }: TextRange) => {
    const range = ranges.find((range) => range.id === id);
    if (range) emitSpellCheckSelection({ from, to, word: range.word });
  };
  return <RangeBoxes {...place} ranges={ranges} areWords dress={dress} onClick={selectWord} />;
}, isSameOverlay);

const toUnderline = (misspelling: Misspelling): Underline => ({
  ...misspelling,
  id: `spell-${misspelling.from}-${misspelling.to}`,
});

function dress(box: HTMLElement): void {
  box.className = "spell-underline";
}
