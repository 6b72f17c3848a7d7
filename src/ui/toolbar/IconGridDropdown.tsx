/*
 * Shows a trigger button whose popup holds a grid of icon buttons, one for each option. Popup
 * hands its content a close function; a click on an option first reports the value through
 * onSelect, then closes the popup. The present state stays with the caller, who passes it as
 * activeValue.
 */
import "./Toolbar.css";
import { Button } from "../Button";
import { MaterialSymbol } from "../icons/MaterialSymbol";
import { Popup } from "../Popup";

export interface IconGridOption<Value extends string = string> {
  /**
   * Also the React key and the end of the option's test id, so it must be unique among the
   * options.
   */
  value: Value;
  label: string;
  /** The name of a symbol. */
  iconName: string;
}

interface IconGridDropdownProps<Value extends string> {
  options: readonly IconGridOption<Value>[];
  /**
   * Left out, the buttons are plain commands without aria-pressed; given, each one says whether it
   * is pressed, even if none matches.
   */
  activeValue?: string;
  /** All in one row, unless this says otherwise. */
  columns?: number;
  triggerIcon: string;
  tooltipContent: string;
  onSelect: (value: Value) => void;
  disabled?: boolean;
  ariaLabel?: string;
  /** Of the trigger; with "-" and its value, that of each option. */
  testId?: string;
}

/** An icon that opens a row of icons, of which one can be the present state. */
export function IconGridDropdown<Value extends string>(props: IconGridDropdownProps<Value>) {
  const { options, activeValue, triggerIcon, tooltipContent, onSelect, testId } = props;
  // Two options without columns give repeat(2, auto), one row; the tooltip text doubles as the
  // label if none is given.
  const { disabled = false, ariaLabel = tooltipContent, columns = options.length } = props;
  return (
    <Popup
      label={ariaLabel}
      tooltip={tooltipContent}
      trigger={
        <Button
          variant="ghost"
          size="icon-sm"
          className="ui-tool ui-tool--opens"
          disabled={disabled}
          aria-label={ariaLabel}
          data-testid={testId}
        >
          <MaterialSymbol name={triggerIcon} />
          <MaterialSymbol name="arrow_drop_down" size={14} />
        </Button>
      }
    >
      {(close) => (
        <div className="ui-icon-grid" style={{ gridTemplateColumns: `repeat(${columns}, auto)` }}>
          {options.map(({ value, label, iconName }) => (
            <Button
              key={value}
              variant="ghost"
              size="icon"
              title={label}
              aria-label={label}
              aria-pressed={activeValue === undefined ? undefined : value === activeValue}
              data-testid={testId && `${testId}-${value}`}
              onClick={() => {
                onSelect(value);
                close();
              }}
            >
              <MaterialSymbol name={iconName} size={18} />
            </Button>
          ))}
        </div>
      )}
    </Popup>
  );
}
