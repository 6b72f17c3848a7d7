import "./OptionsMenu.css";
import { useLayoutEffect, useRef, useState } from "react";
import { cn } from "./cn";
import { Menu, type MenuEntry } from "./menu/Menu";
import { useDismiss } from "./useDismiss";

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
  const menu = useRef<HTMLDivElement>(null);
  const close = () => setIsOpen(false);
  // Presses in the text beside it go no further than that.
  useDismiss({ isOpen, onClose: close, inside: [root], hearsStoppedPresses: true });

  useLayoutEffect(() => {
    if (isOpen) menu.current?.scrollIntoView({ block: "nearest" });
  }, [isOpen]);

  const name = label.toLowerCase();
  const items: MenuEntry[] = [
    { label: "Insert current page number", onClick: () => onInsertField("PAGE") },
    { label: "Insert total page count", onClick: () => onInsertField("NUMPAGES") },
    { type: "separator" },
    ...(onRemove ? [{ label: `Remove ${name}`, onClick: onRemove }] : []),
    { label: `Close ${name} editing`, onClick: onClose },
  ];
  return (
    <div ref={root} className={cn("hf-options-menu", `hf-options-menu--${name}`)}>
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
      {isOpen && <Menu label={`${label} options`} items={items} onClose={close} menuRef={menu} />}
    </div>
  );
}
