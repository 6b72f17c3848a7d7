/*
 * Builds a single-choice list from parts that share their state through a context. The caller
 * keeps the chosen value; Select keeps only whether the list is open and which option is active. A
 * click on the trigger opens the list, which is mounted in the body just while it is open and
 * takes the keys through useListKeys. Pointer and keys both move the active id, and Enter clicks
 * the active option, so either way the choice ends in the click handler of SelectItem, which
 * closes the list and reports the value.
 */
import "../Popup.css";
import "./Select.css";
import { Check, ChevronDown } from "lucide-react";
import { type ComponentProps, createContext, type ReactNode, use, useId, useState } from "react";
import { createPortal } from "react-dom";
import { cn } from "../cn";
import { useFixedDropdown } from "../useFixedDropdown";
import { useListKeys } from "./useListKeys";

interface SelectProps {
  value?: string;
  onValueChange: (value: string) => void;
  disabled?: boolean;
  children: ReactNode;
}

interface SelectState extends Omit<SelectProps, "children"> {
  isOpen: boolean;
  setOpen: (isOpen: boolean) => void;
  listId: string;
  /** The id of the option that Enter would choose. */
  activeId: string | null;
  setActiveId: (id: string | null) => void;
  dropdown: ReturnType<typeof useFixedDropdown<HTMLButtonElement>>;
}

const SelectContext = createContext<SelectState | null>(null);

function useSelect(): SelectState {
  const state = use(SelectContext);
  if (!state) throw new Error("This part of a select stands outside of one");
  return state;
}

/**
 * One choice among several, in a list below its trigger. The focus never moves into the list, so
 * that the caret and the selection stay in the text; the open list gets the keys all the same.
 */
export function Select({ children, ...props }: SelectProps) {
  const [wantsOpen, setOpen] = useState(false);
  const [activeId, setActiveId] = useState<string | null>(null);
  const listId = useId();
  // Worked out in the render itself, so a select that becomes disabled loses its list at once.
  const isOpen = wantsOpen && !props.disabled;
  const dropdown = useFixedDropdown<HTMLButtonElement>({ isOpen, onClose: () => setOpen(false) });
  return (
    <SelectContext value={{ ...props, isOpen, setOpen, listId, activeId, setActiveId, dropdown }}>
      {children}
    </SelectContext>
  );
}

/**
 * What stands before the spread can be replaced by the caller's props; ref, onClick and onKeyDown
 * after it cannot. A caller's onMouseDown runs as well, after the dropdown's own, which lets
 * SelectField move the focus to the trigger.
 */
export function SelectTrigger({ className, children, ...rest }: ComponentProps<"button">) {
  const { isOpen, setOpen, disabled, listId, activeId, dropdown } = useSelect();
  return (
    <button
      type="button"
      role="combobox"
      aria-haspopup="listbox"
      aria-expanded={isOpen}
      aria-controls={isOpen ? listId : undefined}
      aria-activedescendant={(isOpen && activeId) || undefined}
      disabled={disabled}
      {...rest}
      ref={dropdown.containerRef}
      className={cn("ui-select", className)}
      onMouseDown={(event) => {
        dropdown.handleMouseDown(event);
        rest.onMouseDown?.(event);
      }}
      onClick={() => setOpen(!isOpen)}
      onKeyDown={(event) => {
        // An open list handles the keys in a document listener; when closed, the two arrows open
        // it, while Enter and Space already click the button natively.
        if (isOpen || (event.key !== "ArrowDown" && event.key !== "ArrowUp")) return;
        event.preventDefault();
        setOpen(true);
      }}
    >
      {children}
      <ChevronDown size={16} aria-hidden="true" />
    </button>
  );
}

interface SelectValueProps {
  placeholder?: string;
  /** What is shown in place of the value itself. */
  children?: ReactNode;
}

export function SelectValue({ placeholder, children }: SelectValueProps) {
  const { value } = useSelect();
  // An empty string counts as no value here, so "" without children shows the placeholder.
  return <span className="ui-select__value">{children || value || placeholder}</span>;
}

export function SelectContent(props: ComponentProps<"div">) {
  const { isOpen } = useSelect();
  if (!isOpen) return null;
  return createPortal(
    <div className="hv-root" style={{ display: "contents" }}>
      <SelectList {...props} />
    </div>,
    document.body,
  );
}

/**
 * Stands apart from SelectContent so that useListKeys runs its effects on each opening and removes
 * its listener on closing.
 */
function SelectList({ className, style, ...rest }: ComponentProps<"div">) {
  const { setOpen, listId, activeId, setActiveId, dropdown } = useSelect();
  // The trigger is on the page before the list opens, so it can be measured here: one 180 pixels
  // wide gives "180px" to the style sheet.
  const triggerWidth = { "--ui-trigger-width": `${dropdown.containerRef.current?.offsetWidth}px` };
  useListKeys({ list: dropdown.dropdownRef, activeId, setActiveId, close: () => setOpen(false) });
  return (
    <div
      id={listId}
      role="listbox"
      tabIndex={-1}
      onMouseDown={(event) => event.preventDefault()}
      {...rest}
      ref={dropdown.dropdownRef}
      className={cn("ui-popup", "ui-select__list", className)}
      style={{ ...dropdown.dropdownStyle, ...triggerWidth, ...style }}
    />
  );
}

interface SelectItemProps extends ComponentProps<"div"> {
  value: string;
  disabled?: boolean;
}

/**
 * The spread comes after the handlers here, so an onClick passed by a caller replaces the
 * choosing.
 */
export function SelectItem({ value, disabled, className, children, ...rest }: SelectItemProps) {
  const select = useSelect();
  const id = useId();
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: the open list hears the keys, wherever the focus is.
    <div
      id={id}
      role="option"
      tabIndex={-1}
      aria-selected={value === select.value}
      aria-disabled={disabled}
      data-active={id === select.activeId}
      onPointerMove={() => select.setActiveId(disabled ? null : id)}
      onClick={() => {
        // aria-disabled does not stop clicks on a div, so this check does.
        if (disabled) return;
        select.setOpen(false);
        select.onValueChange(value);
      }}
      {...rest}
      className={cn("ui-select__option", className)}
    >
      <span>{children}</span>
      {value === select.value && <Check size={16} aria-hidden="true" />}
    </div>
  );
}

export const SelectGroup = (props: ComponentProps<"fieldset">) => <fieldset {...props} />;

/**
 * Has no option role, so the arrow keys and the search by typed letters pass over it.
 */
export const SelectLabel = ({ className, ...rest }: ComponentProps<"div">) => (
  <div {...rest} className={cn("ui-select__label", className)} />
);

export const SelectSeparator = ({ className, ...rest }: ComponentProps<"hr">) => (
  <hr {...rest} className={cn("ui-select__separator", className)} />
);
