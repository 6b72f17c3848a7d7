/*
 * Lists the analysis overlays with a switch for each and a count of the active ones. Which are on
 * comes from the shared analysis data, and a switch changes it through `togglePlugin`, so the
 * count and the rows are drawn from the same set.
 */
import "./AnalysisControlPanel.css";
import { useAnalysisData } from "../../analysis/AnalysisData";
import { countActiveOverlays, PLUGINS } from "./analysisOverlays";
import { getPluginDataStatus } from "./getPluginDataStatus";
import { ToggleSwitch } from "./ToggleSwitch";

/** A switch for each overlay. One for which the book has no data stays as it is. */
export function AnalysisControlPanel() {
  const { book, enabledPlugins, togglePlugin } = useAnalysisData();
  return (
    <section className="overlay-switches">
      <header>
        <h2>Analysis Overlays</h2>
        <small>
          {countActiveOverlays(enabledPlugins)} / {PLUGINS.length} active
        </small>
      </header>
      <ul>
        {PLUGINS.map(({ id, name, description, Icon }) => {
          const isOn = enabledPlugins.has(id);
          // Empty when nothing is lacking. Otherwise its fields are spread last onto the switch,
          // so they win over `enabled` and `onChange` if they have the same names.
          const missing = getPluginDataStatus(id, book);
          return (
            <li key={id} data-on={isOn} data-disabled={missing?.disabled}>
              <Icon size={16} aria-hidden="true" />
              <label htmlFor={`toggle-${id}`}>{name}</label>
              <ToggleSwitch
                id={`toggle-${id}`}
                enabled={isOn}
                onChange={() => togglePlugin(id)}
                {...missing}
              />
              <small>{description}</small>
            </li>
          );
        })}
      </ul>
    </section>
  );
}
