import "./OptionsMenu.css";
import { useEffect, useRef, useState } from "react";

interface OptionsMenuProps {
  label: "Header" | "Footer";
  onInsertField: (fieldType: "PAGE" | "NUMPAGES") => void;
  /** Without it there is no entry to remove the header or footer. */
  onRemove?: () => void;
  onClose: () => void;
}

/** What can be done with the header or footer that is being edited. */
export function OptionsMenu({ label, onInsertField, onRemove, onClose }: OptionsMenuProps) {
  const [isOpen, setIsOpen] = useState(false);
  const root = useRef<HTMLDivElement>(null);
  useEffect(
    () => (isOpen ? onPressOutside(root.current, () => setIsOpen(false)) : undefined),
    [isOpen],
  );

  const name = label.toLowerCase();
  const entry = (text: string, run: () => void) => (
    <button
      type="button"
      role="menuitem"
      onClick={() => {
        setIsOpen(false);
        run();
      }}
    >
      {text}
    </button>
  );
  return (
    <div ref={root} className="hf-options-menu">
      <button
        type="button"
        aria-haspopup="menu"
        aria-expanded={isOpen}
        onMouseDown={(event) => event.stopPropagation()}
        onClick={(event) => {
          event.stopPropagation();
          setIsOpen(!isOpen);
        }}
      >
        Options ▾
      </button>
      {isOpen && (
        <div className="hf-options-menu__entries" role="menu">
          {entry("Insert current page number", () => onInsertField("PAGE"))}
          {entry("Insert total page count", () => onInsertField("NUMPAGES"))}
          <hr />
          {onRemove && entry(`Remove ${name}`, onRemove)}
          {entry(`Close ${name} editing`, onClose)}
        </div>
      )}
    </div>
  );
}

/** Hears of the presses that go no further than some part of the page, too. */
function onPressOutside(element: Element | null, handle: () => void): () => void {
  const handlePress = ({ target }: MouseEvent) => {
    if (target instanceof Node && !element?.contains(target)) handle();
  };
  window.addEventListener("mousedown", handlePress, true);
  return () => window.removeEventListener("mousedown", handlePress, true);
}
