import "./SpellCheckUnderline.css";
import type { Node } from "prosemirror-model";
import type { EditorView } from "prosemirror-view";
import { memo, useEffect, useMemo } from "react";
import type { RenderedDomContext } from "../../editor/paged/geometry/RenderedDomContext";
import type { MarkedRange } from "../overlays/boxes/BoxLayer";
import { RangeBoxes } from "../overlays/boxes/RangeBoxes";
import type { TextRange } from "../overlays/text/textChange";
import type { Misspelling } from "./findMisspellings";
import { emitSpellCheckSelection } from "./spellCheckSelection";

interface SpellCheckUnderlineProps {
  context: RenderedDomContext;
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
  const { context, view } = place;
  useEffect(
    () => clickOnRightClick(context.pagesContainer, () => view?.state.selection.empty ?? false),
    [context.pagesContainer, view],
  );
  return <RangeBoxes {...place} ranges={ranges} areWords dress={dress} onClick={selectWord} />;
});

const toUnderline = (misspelling: Misspelling): Underline => ({
  ...misspelling,
  id: `spell-${misspelling.from}-${misspelling.to}`,
});

function dress(box: HTMLElement): void {
  box.className = "spell-underline";
}

/** What is selected has a menu of its own: then nothing is `wanted` here. */
function clickOnRightClick(pages: HTMLElement, wanted: () => boolean): () => void {
  const handle = (event: MouseEvent) => {
    if (!wanted()) return;
    const words = pages.parentElement?.querySelectorAll<HTMLElement>(".spell-underline") ?? [];
    const word = [...words].find((box) => isOver(event, box.getBoundingClientRect()));
    if (!word) return;
    event.preventDefault();
    event.stopPropagation();
    word.click();
  };
  pages.addEventListener("contextmenu", handle, { capture: true });
  return () => pages.removeEventListener("contextmenu", handle, { capture: true });
}

const isOver = ({ clientX: x, clientY: y }: MouseEvent, { left, right, top, bottom }: DOMRect) =>
  left <= x && x <= right && top <= y && y <= bottom;
