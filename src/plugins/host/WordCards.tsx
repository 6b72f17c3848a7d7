/*
 * Shows a card for the entity or the misspelling that was last selected in the text. Both cards
 * work alike: an effect listens for selections, the state holds the current one, and nothing is
 * drawn while there is none. An open card is wrapped in OnPages, which subscribes to the painting
 * and hands the card its latest context. A closed card returns before that, so it costs no
 * rendering when pages are repainted.
 */
import type { EditorView } from "prosemirror-view";
import { type ReactNode, useEffect, useState, useSyncExternalStore } from "react";
import type { RenderedDomContext } from "../../editor/paged/geometry/RenderedDomContext";
import type { Painting } from "../../editor/widget/OpenDocument";
import { useAnalysisData } from "../analysis/AnalysisData";
import { changeEntityHighlights } from "../entities/entityHighlightState";
import { onEntitySelection } from "../entities/entitySelection";
import type { EntityMatch } from "../entities/findEntities";
import { EntityPopover } from "../popovers/EntityPopover";
import { SpellSuggestionPopover } from "../popovers/SpellSuggestionPopover";
import type { Misspelling } from "../spelling/findMisspellings";
import { onSpellCheckSelection } from "../spelling/spellCheckSelection";
import { spellCheckService } from "../spelling/spellCheckService";
import { forceSpellCheckRescan } from "../spelling/spellCheckState";

interface WordCardsProps {
  editorView: EditorView | undefined;
  painting: Painting;
}

/** What opens beside a word when the author clicks it: a card of the story, or other spellings. */
export const WordCards = (props: WordCardsProps) => (
  <>
    <EntityCard {...props} />
    <SpellingCard {...props} />
  </>
);

function EntityCard({ editorView, painting }: WordCardsProps) {
  const { entityById } = useAnalysisData().entities;
  const [match, setMatch] = useState<EntityMatch | null>(null);
  // A state setter stays the same for the life of the component, so one subscription is enough.
  // What the call returns serves as the effect's cleanup.
  useEffect(() => onEntitySelection(setMatch), []);
  // Looked up at each rendering, so an open card follows a new analysis. If the entity is gone
  // from it, the card disappears although the match is still held.
  const entity = match && entityById.get(match.entityId);
  if (!entity) return null;
  const close = () => {
    setMatch(null);
    // The selected match is also held with the highlights in the text, so closing has to reset
    // both.
    if (editorView) changeEntityHighlights(editorView, { selectedMatchId: null });
  };
  return (
    <OnPages painting={painting}>
      {(context) => (
        <EntityPopover
          selectedMatch={match}
          entity={entity}
          renderedDomContext={context}
          onClose={close}
        />
      )}
    </OnPages>
  );
}

function SpellingCard({ editorView, painting }: WordCardsProps) {
  const [misspelling, setMisspelling] = useState<Misspelling | null>(null);
  useEffect(() => onSpellCheckSelection(setMisspelling), []);
  if (!misspelling) return null;
  /** Makes a word right. */
  const accept = (makeRight: (word: string) => void) => (word: string) => {
    // First the word is accepted, then the text is scanned again: the other way round, the scan
    // would still judge by the old word list.
    makeRight(word);
    if (editorView) forceSpellCheckRescan(editorView, word);
  };
  return (
    <OnPages painting={painting}>
      {(context) => (
        <SpellSuggestionPopover
          misspelling={misspelling}
          renderedDomContext={context}
          editorView={editorView}
          onClose={() => setMisspelling(null)}
          onAddToDictionary={accept((word) => spellCheckService.addToPersonalDictionary(word))}
          onIgnore={accept((word) => spellCheckService.ignoreWord(word))}
        />
      )}
    </OnPages>
  );
}

interface OnPagesProps {
  painting: Painting;
  children: (context: RenderedDomContext) => ReactNode;
}

/** Follows the pages. Only what is open does: they are painted with every letter. */
function OnPages({ painting, children }: OnPagesProps) {
  // Both functions are passed without their object, so they have to work without a caller's
  // "this". While the snapshot is empty, no card is drawn.
  const context = useSyncExternalStore(painting.subscribe, painting.getSnapshot);
  return context && children(context);
}
