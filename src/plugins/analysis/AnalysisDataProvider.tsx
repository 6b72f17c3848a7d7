import { type ReactNode, useCallback, useMemo, useState } from "react";
import { type AnalysisData, AnalysisDataContext } from "./AnalysisData";
import { DEFAULT_ENABLED } from "./analysisPlugins";
import { withReadableAnalysis } from "./readAnalysis";
import { useAnalysisEntities } from "./useAnalysisEntities";
import { type OpenBook, useEntityOperations } from "./useEntityOperations";

interface AnalysisDataProviderProps extends OpenBook {
  children: ReactNode;
}

/** To be mounted anew for each book: all overlays are off then. */
export function AnalysisDataProvider({ children, ...props }: AnalysisDataProviderProps) {
  const openBook = { ...props, book: withReadableAnalysis(props.book) };
  const { book, token, userEmail } = openBook;
  const entities = useAnalysisEntities(book);
  const operations = useEntityOperations(openBook, entities);
  const switches = usePluginSwitches();
  const [selectedEntityId, setSelectedEntityId] = useState<string | null>(null);
  const [hoveredEntityId, setHoveredEntityId] = useState<string | null>(null);
  const data = useMemo<AnalysisData>(
    () => ({
      book,
      analysisData: book.manuscriptAnalysis,
      entities,
      token,
      userEmail,
      ...switches,
      selectedEntityId,
      setSelectedEntityId,
      hoveredEntityId,
      setHoveredEntityId,
      ...operations,
    }),
    [book, entities, token, userEmail, switches, selectedEntityId, hoveredEntityId, operations],
  );
  return <AnalysisDataContext value={data}>{children}</AnalysisDataContext>;
}

function usePluginSwitches() {
  const [enabledPlugins, setEnabledPlugins] = useState(DEFAULT_ENABLED);
  const setPluginEnabled = useCallback((id: string, enabled: boolean) => {
    setEnabledPlugins((before) => switchPlugin(before, id, enabled));
  }, []);
  const togglePlugin = useCallback((id: string) => {
    setEnabledPlugins((before) => switchPlugin(before, id, !before.has(id)));
  }, []);
  return useMemo(
    () => ({ enabledPlugins, togglePlugin, setPluginEnabled }),
    [enabledPlugins, togglePlugin, setPluginEnabled],
  );
}

function switchPlugin(plugins: ReadonlySet<string>, id: string, enabled: boolean) {
  const others = [...plugins].filter((plugin) => plugin !== id);
  return new Set(enabled ? [...others, id] : others);
}
