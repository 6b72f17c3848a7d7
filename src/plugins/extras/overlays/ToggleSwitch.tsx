import "./ToggleSwitch.css";
import { Switch } from "../../../ui/Switch";
import { Tooltip } from "../../../ui/Tooltip";

interface ToggleSwitchProps {
  enabled: boolean;
  onChange: () => void;
  /** For the label that names it. */
  id: string;
  disabled?: boolean;
  tooltip?: string;
}

/** Disabled it looks off, whatever is on. */
export const ToggleSwitch = (props: ToggleSwitchProps) => (
  <Tooltip content={props.tooltip} side="top" delayMs={0}>
    {/* A disabled button doesn't notice the pointer. */}
    <span className="toggle-switch">
      <Switch
        id={props.id}
        checked={props.enabled}
        disabled={props.disabled}
        onChange={props.onChange}
      />
    </span>
  </Tooltip>
);
