/*
 * Draws one row for each analysis the service can make, with its label, description and base cost,
 * and a last row naming the choices it can't make. It keeps no state: the ticks come in as
 * `selections`, and a toggle only reports its key upwards.
 */
import type { AnalysisKey, AnalysisOptions } from "../../../services/records/analysisOptions";
import type { OfferedAnalyses } from "../../../services/records/featureFlags";
import { Badge } from "../../../ui/Badge";
import { Checkbox } from "../../../ui/Checkbox";
import { ANALYSIS_OPTION_CHOICES, listOffered } from "./analysisChoices";
import { isOffered } from "./effectiveOptions";

interface AnalysisChoiceListProps {
  /**
   * The ticks as the author left them, not what effectiveOptions makes of them.
   */
  selections: AnalysisOptions;
  offered: OfferedAnalyses | undefined;
  onToggle: (key: AnalysisKey) => void;
}

export function AnalysisChoiceList({ selections, offered, onToggle }: AnalysisChoiceListProps) {
  // Without `offered`, isOffered is true for every key, so this is empty and the last row is left
  // out.
  const missing = ANALYSIS_OPTION_CHOICES.filter(({ key }) => !isOffered(key, offered));
  return (
    <ul className="analysis-choices">
      {listOffered(offered).map(({ key, label, description, cost }) => (
        <li key={key}>
          <Checkbox
            checked={selections[key]}
            onChange={() => onToggle(key)}
            label={
              <>
                <span>
                  <b>{label}</b> {key === "worldbuilding" && <Badge>World Map</Badge>}
                  <small>{description}</small>
                </span>
                <span>+{cost}</span>
              </>
            }
          />
        </li>
      ))}
      {missing.length > 0 && (
        <li className="analysis-choices__missing">
          <b>Not available here</b>
          <small>{missing.map(({ label }) => label).join(", ")}</small>
        </li>
      )}
    </ul>
  );
}
