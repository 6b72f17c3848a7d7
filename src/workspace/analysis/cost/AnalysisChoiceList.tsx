import type { AnalysisKey, AnalysisOptions } from "../../../services/records/analysisOptions";
import { Badge } from "../../../ui/Badge";
import { Checkbox } from "../../../ui/Checkbox";
import { ANALYSIS_OPTION_CHOICES } from "./analysisChoices";

interface AnalysisChoiceListProps {
  selections: AnalysisOptions;
  onToggle: (key: AnalysisKey) => void;
}

export const AnalysisChoiceList = ({ selections, onToggle }: AnalysisChoiceListProps) => (
  <ul className="analysis-choices">
    {ANALYSIS_OPTION_CHOICES.map(({ key, label, description, cost }) => (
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
  </ul>
);
