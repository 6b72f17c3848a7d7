/*
 * Joins the entity matches kept in the editor state to the overlay that draws them. State changes
 * reach `renderOverlay`, which turns matches into coloured ranges; hovering and clicking go back
 * as changes to the same state. A click also announces the selected mention through
 * `emitEntitySelection`, so the stored selection and the announced one change together in
 * `selectMatch`.
 */
import type { EditorView } from "prosemirror-view";
import type { EditorPlugin } from "../../editor/widget/plugins/EditorPlugin";
import { remember } from "../../model/remember";
import { HighlightOverlay, type HighlightRange } from "../overlays/boxes/HighlightOverlay";
import { followState } from "../overlays/followState";
import type { TextRange } from "../overlays/text/textChange";
import { getEntityColor } from "./entityColors";
import {
  changeEntityHighlights,
  createEntityHighlightPMPlugin,
  type EntityHighlightState,
  entityHighlightPluginKey,
  findMatchAt,
  getEntityHighlightState,
} from "./entityHighlightState";
import { emitEntitySelection } from "./entitySelection";
import type { EntityMatch } from "./findEntities";

/** Tints and underlines each place where the text names one of the story's entities. */
export function createEntityHighlightPlugin(): EditorPlugin<EntityHighlightState | undefined> {
  const listRanges = remember((matches: readonly EntityMatch[]) => matches.map(toRange));
  const listenOn = remember((view: EditorView) => ({
    // Null takes the hover away.
    onHover: (id: string | null) => changeEntityHighlights(view, { hoveredMatchId: id }),
    onClick: (_id: string, place: TextRange) => selectMatch(view, place),
  }));
  return {
    id: "entity-highlight",
    name: "Entity highlights",
    editingPlugins: [createEntityHighlightPMPlugin()],
    ...followState(entityHighlightPluginKey, (state) => [
      state.matches,
      state.itemsDoc,
      state.selectedMatchId,
    ]),
    // Nothing is drawn without a state. Without a view the ranges are drawn, but with no handlers
    // for hover and click.
    renderOverlay: (context, state, view) =>
      state && (
        <HighlightOverlay
          context={context}
          ranges={listRanges(state.matches)}
          itemsDoc={state.itemsDoc}
          view={view}
          areWords
          selectedId={state.selectedMatchId}
          {...(view && listenOn(view))}
        />
      ),
  };
}

/**
 * The colours depend on the entity's type alone, so all mentions of one type look alike.
 */
function toRange({ id, from, to, entityType }: EntityMatch): HighlightRange {
  const { background, activeBackground, underline } = getEntityColor(entityType);
  const borderBottom = `2px solid ${underline}`;
  return { id, from, to, color: background, hoverColor: activeBackground, borderBottom };
}

/** `place` is where the mention stands now. A second click takes the selection back. */
function selectMatch(view: EditorView, place: TextRange): void {
  // Read before the change below, since it must tell what was selected when the click came.
  const { selectedMatchId = null } = getEntityHighlightState(view) ?? {};
  const clicked = findMatchAt(view, place);
  // With "m1" selected, a click on "m1" leaves `match` undefined, which clears the selection; a
  // click on "m2" moves it there. A place where no match is found clears it as well.
  const match = clicked?.id === selectedMatchId ? undefined : clicked;
  // `place` is spread last, so its positions replace those stored in the match.
  emitEntitySelection(match ? { ...match, ...place } : null);
  changeEntityHighlights(view, { selectedMatchId: match?.id ?? null });
}
