import type { BookRecord } from "../../../services/records/bookRecord";
import { PLUGINS } from "./analysisOverlays";

interface MissingData {
  disabled: true;
  tooltip: string;
}

/** Why there is nothing for an overlay to show, or null when it can be used. */
export function getPluginDataStatus(
  pluginId: string,
  book: BookRecord | undefined,
): MissingData | null {
  const overlay = PLUGINS.find(({ id }) => id === pluginId);
  const tooltip = overlay?.explainMissing?.(book?.manuscriptAnalysis ?? {});
  return tooltip ? { disabled: true, tooltip } : null;
}
