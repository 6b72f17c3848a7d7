/*
 * Keeps in ProseMirror plugin state which entities to look for and which mentions were found. New
 * entities come in through `updateEntityHighlightEntities` with their regex and lookup, `rescan`
 * has a worker search the text, and its result replaces `matches`. Scans finish later than edits,
 * so `matches` hold positions of `itemsDoc`, which can be older than the document on screen. Code
 * that compares them with the current document has to carry them over with `findTextChange` and
 * `moveRange` first.
 */
import type { Node } from "prosemirror-model";
import { PluginKey } from "prosemirror-state";
import type { EditorView } from "prosemirror-view";
import type { AnalysisEntity } from "../analysis/AnalysisEntity";
import { createScanPlugin, NOTHING_SCANNED } from "../overlays/rescan/createScanPlugin";
import type { RescanState } from "../overlays/rescan/deferredRescan";
import { rescanLines } from "../overlays/rescan/rescanBlocks";
import { findTextChange, moveRange, type TextRange } from "../overlays/text/textChange";
import {
  buildEntityRegex,
  buildPatternLookup,
  type EntityLookup,
  type EntityMatch,
  getMatchId,
} from "./findEntities";
import { scanTextAsync } from "./scanTextAsync";

export interface EntityHighlightState extends RescanState {
  entities: readonly AnalysisEntity[];
  /**
   * Made from `entities`, as `lookup` is, so the three are replaced together. Null when no entity
   * has a name that can be searched for.
   */
  regex: RegExp | null;
  lookup: EntityLookup;
  /** In the order of the text, with the positions of `itemsDoc`. */
  matches: readonly EntityMatch[];
  /**
   * Both ids contain the start of the mention, so an id goes stale when text before it changes.
   */
  hoveredMatchId: string | null;
  selectedMatchId: string | null;
}

export const entityHighlightPluginKey = new PluginKey<EntityHighlightState>("entity-highlight");

/** Finds the entities in the text: all of it when they are new, then only what has changed. */
export const createEntityHighlightPMPlugin = () =>
  createScanPlugin<EntityHighlightState>({
    key: entityHighlightPluginKey,
    initial: {
      ...NOTHING_SCANNED,
      entities: [],
      regex: null,
      lookup: new Map(),
      matches: [],
      hoveredMatchId: null,
      selectedMatchId: null,
    },
    isOn: (state) => state.entities.length > 0,
    readInput: (state) => state.entities,
    rescan,
    followSelection,
  });

async function rescan(
  doc: Node,
  state: EntityHighlightState,
): Promise<Partial<EntityHighlightState> | null> {
  const { regex, lookup, matches, itemsDoc } = state;
  // Without a pattern there is nothing to search for, and the state stays as it is.
  if (!regex) return null;
  const found = await rescanLines(
    doc,
    { items: matches, itemsDoc },
    ({ combined, posMap }) => scanTextAsync(combined, posMap, regex, lookup),
    moveMatch,
  );
  return { matches: found };
}

/**
 * The id is built anew because it contains `from`: "r:10" moved by 3 becomes "r:13".
 */
const moveMatch = (match: EntityMatch, distance: number): EntityMatch => ({
  ...match,
  id: getMatchId(match.entityId, match.from + distance),
  from: match.from + distance,
  to: match.to + distance,
});

/** A mention that has moved has another id. */
function followSelection(
  { matches, selectedMatchId, itemsDoc }: EntityHighlightState,
  doc: Node,
): Partial<EntityHighlightState> {
  if (selectedMatchId === null) return {};
  const selected = matches.find((match) => match.id === selectedMatchId);
  const change = itemsDoc && findTextChange(itemsDoc, doc);
  // With no such match, or no difference between the documents, the selected id stays as it is.
  if (!selected || !change) return {};
  const place = moveRange(selected, change);
  // A mention that has no place left after the change is no longer selected.
  return { selectedMatchId: place && getMatchId(selected.entityId, place.from) };
}

export const getEntityHighlightState = (view: EditorView): EntityHighlightState | undefined =>
  entityHighlightPluginKey.getState(view.state);

/** A new scan can have given the mention another id since it was drawn. */
export function findMatchAt(view: EditorView, place: TextRange): EntityMatch | undefined {
  const { matches = [], itemsDoc } = getEntityHighlightState(view) ?? {};
  const change = itemsDoc && findTextChange(itemsDoc, view.state.doc);
  // Only the start is compared, in positions of the current document. The match that comes back
  // still has its positions in `itemsDoc`.
  return matches.find((match) => (change ? moveRange(match, change) : match)?.from === place.from);
}

/** An empty list takes all highlights away. */
export function updateEntityHighlightEntities(
  view: EditorView,
  entities: readonly AnalysisEntity[],
): void {
  const before = getEntityHighlightState(view)?.entities;
  // Lists are compared by identity: a new array with the same entities starts a full search, and
  // an array changed in place goes unnoticed.
  if (before === entities || (before?.length === 0 && entities.length === 0)) return;
  // Old matches stay until the search for the new names is done. With no entities `isOn` is false,
  // so they are emptied here.
  changeEntityHighlights(view, {
    entities,
    regex: buildEntityRegex(entities),
    lookup: buildPatternLookup(entities),
    // All of the text is to be searched for the new names.
    itemsDoc: null,
    ...(entities.length === 0 && { matches: [] }),
  });
}

export function changeEntityHighlights(
  view: EditorView,
  change: Partial<EntityHighlightState>,
): void {
  view.dispatch(view.state.tr.setMeta(entityHighlightPluginKey, change));
}
