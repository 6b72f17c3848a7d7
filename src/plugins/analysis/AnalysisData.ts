/*
 * Defines what components around the manuscript share about the open book: its analysis, the
 * entities found in it, the operations on them, and which overlays and entities are active. A
 * provider puts one such object into the context, and `useAnalysisData` reads it from there.
 */
import { createContext, useContext } from "react";
import type { BookRecord } from "../../services/records/bookRecord";
import type { ManuscriptAnalysis } from "../../services/records/manuscriptAnalysis";
import type { UserEmail } from "../../services/records/userProfile";
import type { AnalysisEntityIndex } from "./AnalysisEntity";
import type { EntityOperations } from "./useEntityOperations";

/** What all around the manuscript know of the open book's analysis. */
export interface AnalysisData extends EntityOperations {
  book: BookRecord;
  analysisData: ManuscriptAnalysis | undefined;
  entities: AnalysisEntityIndex;
  token: string | null;
  userEmail?: UserEmail;
  /** The ids of what is switched on over the pages. */
  enabledPlugins: ReadonlySet<string>;
  togglePlugin: (id: string) => void;
  setPluginEnabled: (id: string, enabled: boolean) => void;
  selectedEntityId: string | null;
  setSelectedEntityId: (id: string | null) => void;
  hoveredEntityId: string | null;
  setHoveredEntityId: (id: string | null) => void;
}

/**
 * Null stands for a missing provider, which the hook can so tell from a book without an analysis.
 */
export const AnalysisDataContext = createContext<AnalysisData | null>(null);

export function useAnalysisData(): AnalysisData {
  const data = useContext(AnalysisDataContext);
  // Failing here spares every caller a null check.
  if (!data) throw new Error("useAnalysisData must be used within an AnalysisDataProvider");
  return data;
}
