/*
 * Shows a font size between two step buttons, and on a click becomes a text field with a list of
 * sizes below. `typed` tells the two states apart: null is the resting button, a string is the
 * open field. Typed text passes through `commit`, list picks go straight to `onChange`, and steps
 * go to `onChange` or, for text of mixed sizes, to `onStep`. The `agreed` ref remembers which
 * field text needs no reporting.
 */
import "../../../ui/select/Select.css";
import "./FontSizePicker.css";
import {
  type CSSProperties,
  type KeyboardEvent,
  memo,
  type RefObject,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import { createPortal } from "react-dom";
import { Button } from "../../../ui/Button";
import { cn } from "../../../ui/cn";
import { MaterialSymbol } from "../../../ui/icons/MaterialSymbol";
import { keepFocus } from "../../../ui/keepFocus";
import { useFixedDropdown } from "../../../ui/useFixedDropdown";
import {
  DEFAULT_MAX_SIZE,
  DEFAULT_MIN_SIZE,
  DEFAULT_SIZES,
  getNextSize,
  getPrevSize,
} from "../options/fontSizes";

/** All sizes are points. */
interface FontSizePickerProps {
  value?: number;
  onChange?: (points: number) => void;
  /** For text of several sizes, which has no value: takes the steps, and is told which size follows which. */
  onStep?: (next: (points: number) => number) => void;
  /** They rise. */
  sizes?: readonly number[];
  /**
   * While true, neither the field nor an open list is rendered.
   */
  disabled?: boolean;
  className?: string;
  /** Shown, and stepped from, when there is no value. */
  placeholder?: string;
  /**
   * With `maxSize`, bounds the steps and what is typed; a size picked from `sizes` is reported as
   * it is.
   */
  minSize?: number;
  maxSize?: number;
}

const FALLBACK_SIZE = 11;

export const FontSizePicker = memo(function FontSizePicker(props: FontSizePickerProps) {
  const {
    value,
    onChange,
    onStep,
    sizes = DEFAULT_SIZES,
    disabled = false,
    placeholder = "11",
  } = props;
  const { minSize = DEFAULT_MIN_SIZE, maxSize = DEFAULT_MAX_SIZE, className } = props;
  const isMixed = value === undefined && onStep !== undefined;
  // NaN fits mixed text: every comparison with it is false, so neither step button is disabled by
  // a limit and no list option is selected. Otherwise the value counts, then the placeholder's
  // number, and the fallback for a placeholder such as "–".
  const size = isMixed
    ? Number.NaN
    : (value ?? (Number.parseInt(placeholder, 10) || FALLBACK_SIZE));
  const getSmaller = (points: number) => getPrevSize(points, sizes, minSize);
  const getLarger = (points: number) => getNextSize(points, sizes, maxSize);

  const [isOpen, setOpen] = useState(false);
  /** Null while the field is at rest. */
  const [typed, setTyped] = useState<string | null>(null);
  /** What the field held when it last said the same as the text. */
  const agreed = useRef("");

  // Stores the text as shown, so that `commit` can tell an untouched field from an edited one.
  const edit = () => {
    agreed.current = value === undefined ? placeholder : String(value);
    setTyped(agreed.current);
    setOpen(true);
  };
  const commit = () => {
    setTyped(null);
    // A field left as it was would give the first size to all of a mixed selection.
    if (typed === null || typed === agreed.current) return;
    // Enter or an outside press commits, and a blur may follow that still sees the same `typed`.
    // Marking it as agreed makes such a second run return above instead of reporting the size
    // twice.
    agreed.current = typed;
    // A decimal comma is accepted: "10,5" is read as 10.5. Text without a number gives NaN, which
    // fails both comparisons below, and a size out of range is dropped, not clamped.
    const points = Number.parseFloat(typed.replace(",", "."));
    if (points >= minSize && points <= maxSize) onChange?.(points);
  };
  // For Enter and for the closing of the dropdown. A blur alone runs just `commit` and leaves
  // `isOpen` as it is.
  const finish = () => {
    commit();
    setOpen(false);
  };
  const step = (next: (points: number) => number) => {
    if (isMixed) onStep(next);
    else onChange?.(next(size));
  };
  // Steps from `size`, not from the digits being typed. The result is written into the field and
  // marked as agreed, so that a later Enter or blur does not report it again. Mixed text has no
  // single result, so the field goes blank.
  const stepInField = (next: (points: number) => number) => {
    agreed.current = isMixed ? "" : String(next(size));
    setTyped(agreed.current);
    step(next);
  };

  const handleKey = (event: KeyboardEvent) => {
    if (event.key === "Enter") finish();
    else if (event.key === "ArrowUp") stepInField(getLarger);
    else if (event.key === "ArrowDown") stepInField(getSmaller);
    else if (event.key === "Escape") {
      // Drops the entry without going through `commit`.
      setTyped(null);
      setOpen(false);
    } else return;
    // Reached by the four handled keys; the others returned above and keep their usual effect in
    // the field.
    event.preventDefault();
  };

  const { containerRef, dropdownRef, dropdownStyle } = useFixedDropdown({
    isOpen: isOpen && !disabled,
    onClose: finish,
    // The press that ends the typing may select other text, and the size is for this one.
    hearsStoppedPresses: true,
  });
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the text keeps its selection.
    <div ref={containerRef} className={cn("docx-font-size", className)} onMouseDown={keepFocus}>
      <Stepper
        label="Decrease font size"
        icon="remove"
        disabled={disabled || size <= minSize}
        onStep={() => step(getSmaller)}
      />
      {typed === null || disabled ? (
        <button
          type="button"
          className="docx-font-size__field"
          aria-label="Font size"
          aria-description={String(value ?? placeholder)}
          aria-haspopup="listbox"
          aria-expanded={isOpen}
          disabled={disabled}
          onClick={edit}
        >
          {value ?? placeholder}
        </button>
      ) : (
        <SizeField value={typed} onChange={setTyped} onBlur={commit} onKeyDown={handleKey} />
      )}
      <Stepper
        label="Increase font size"
        icon="add"
        disabled={disabled || size >= maxSize}
        onStep={() => step(getLarger)}
      />
      {isOpen &&
        !disabled &&
        createPortal(
          <SizeList
            listRef={dropdownRef}
            style={dropdownStyle}
            sizes={sizes}
            current={size}
            onPick={(points) => {
              // Clears the typed text without `commit`, so that the pick is not preceded by a
              // report of half-typed digits.
              setTyped(null);
              setOpen(false);
              onChange?.(points);
            }}
          />,
          document.body,
        )}
    </div>
  );
});

interface StepperProps {
  label: string;
  icon: string;
  disabled: boolean;
  onStep: () => void;
}

/**
 * A mouse press steps at once on mouse down. The click that follows has a `detail` of 1 or more
 * and is ignored, or one press would step twice.
 */
const Stepper = ({ label, icon, disabled, onStep }: StepperProps) => (
  <Button
    variant="ghost"
    size="icon-sm"
    aria-label={label}
    disabled={disabled}
    onMouseDown={onStep}
    // From a key, a click comes alone.
    onClick={({ detail }) => detail === 0 && onStep()}
  >
    <MaterialSymbol name={icon} size={18} />
  </Button>
);

interface SizeFieldProps {
  value: string;
  onChange: (text: string) => void;
  onBlur: () => void;
  onKeyDown: (event: KeyboardEvent) => void;
}

function SizeField({ value, onChange, onBlur, onKeyDown }: SizeFieldProps) {
  const field = useRef<HTMLInputElement>(null);
  // Runs once, as the field replaces the button, and selects the text so that typing overwrites
  // it. Running it after each change would select everything again at every keystroke.
  useLayoutEffect(() => {
    field.current?.focus();
    field.current?.select();
  }, []);
  return (
    <input
      ref={field}
      className="docx-font-size__field"
      aria-label="Font size"
      inputMode="decimal"
      value={value}
      onChange={(event) => onChange(event.target.value)}
      onBlur={onBlur}
      onKeyDown={onKeyDown}
    />
  );
}

interface SizeListProps {
  listRef: RefObject<HTMLDivElement | null>;
  style: CSSProperties;
  sizes: readonly number[];
  current: number;
  onPick: (points: number) => void;
}

function SizeList({ listRef, style, sizes, current, onPick }: SizeListProps) {
  // Brings the current size into view when the list appears; with no selected option the optional
  // call does nothing.
  useLayoutEffect(() => {
    listRef.current?.querySelector("[aria-selected='true']")?.scrollIntoView({ block: "nearest" });
  }, [listRef]);
  return (
    <div
      ref={listRef}
      role="listbox"
      aria-label="Font sizes"
      tabIndex={-1}
      className="ui-popup docx-font-size__list"
      style={style}
      onMouseDown={keepFocus}
    >
      {sizes.map((points) => (
        // biome-ignore lint/a11y/useKeyWithClickEvents: the keys go to the field, which steps.
        <div
          key={points}
          role="option"
          tabIndex={-1}
          aria-selected={points === current}
          className="ui-select__option"
          onClick={() => onPick(points)}
        >
          {points}
        </div>
      ))}
    </div>
  );
}
