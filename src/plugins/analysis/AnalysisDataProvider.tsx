/*
 * Gathers everything that `useAnalysisData` gives out and provides it to the children. The book
 * first goes through `withReadableAnalysis`; entities are derived from that form, and the
 * operations work on the same book and entities. Overlay switches live in a store outside React's
 * state, whereas the selected and hovered entities are state of this component.
 */
import { type ReactNode, useMemo, useState, useSyncExternalStore } from "react";
import { type AnalysisData, AnalysisDataContext } from "./AnalysisData";
import { PluginSwitches } from "./PluginSwitches";
import { withReadableAnalysis } from "./readAnalysis";
import { useAnalysisEntities } from "./useAnalysisEntities";
import { type AnalysedBook, useEntityOperations } from "./useEntityOperations";

interface AnalysisDataProviderProps extends AnalysedBook {
  /** Those of the book, where others outside work them too. */
  pluginSwitches?: PluginSwitches;
  children: ReactNode;
}

/** To be mounted anew for each book: all overlays are off then. */
export function AnalysisDataProvider(props: AnalysisDataProviderProps) {
  // Made once per mount. They serve only when no switches are handed in.
  const [ownSwitches] = useState(() => new PluginSwitches());
  const { pluginSwitches = ownSwitches, children, ...given } = props;
  const openBook = { ...given, book: withReadableAnalysis(given.book) };
  const { book, token, userEmail } = openBook;
  const entities = useAnalysisEntities(book);
  const operations = useEntityOperations(openBook, entities);
  // Subscribing renders this component again when a switch changes, also when that was done from
  // outside.
  const enabledPlugins = useSyncExternalStore(pluginSwitches.subscribe, pluginSwitches.getSnapshot);
  const { togglePlugin, setPluginEnabled } = pluginSwitches;
  const [selectedEntityId, setSelectedEntityId] = useState<string | null>(null);
  const [hoveredEntityId, setHoveredEntityId] = useState<string | null>(null);
  // Readers render again when this object changes, so it is kept until one of its parts does. The
  // two state setters are missing from the list because React keeps them the same, and
  // `analysisData` because it comes from `book`.
  const data = useMemo<AnalysisData>(
    () => ({
      book,
      analysisData: book.manuscriptAnalysis,
      entities,
      token,
      userEmail,
      enabledPlugins,
      togglePlugin,
      setPluginEnabled,
      selectedEntityId,
      setSelectedEntityId,
      hoveredEntityId,
      setHoveredEntityId,
      ...operations,
    }),
    [
      book,
      entities,
      token,
      userEmail,
      enabledPlugins,
      togglePlugin,
      setPluginEnabled,
      selectedEntityId,
      hoveredEntityId,
      operations,
    ],
  );
  return <AnalysisDataContext value={data}>{children}</AnalysisDataContext>;
}
