import { type KeyboardEvent, type MouseEvent, useState } from "react";
import { useFixedDropdown } from "./useFixedDropdown";

interface PopupOptions {
  disabled?: boolean;
  align?: "left" | "right";
  gapPx?: number;
}

/** Whether the popup of a button is open, and all that the button and the popup need for it. */
export function usePopup({ disabled = false, ...placement }: PopupOptions) {
  const [opened, setOpened] = useState<"by mouse" | "by keyboard" | null>(null);
  const isOpen = opened !== null && !disabled;
  const close = () => setOpened(null);
  const { handleMouseDown, ...dropdown } = useFixedDropdown({
    isOpen,
    onClose: close,
    ...placement,
  });
  const triggerProps = {
    "aria-expanded": isOpen,
    onMouseDown: handleMouseDown,
    // A click that comes from a key has no count.
    onClick: ({ detail }: MouseEvent) =>
      setOpened(isOpen ? null : detail ? "by mouse" : "by keyboard"),
    onKeyDown: (event: KeyboardEvent) => {
      if (event.key !== "ArrowDown" || isOpen) return;
      event.preventDefault();
      setOpened("by keyboard");
    },
  };
  return { isOpen, close, takesFocus: opened === "by keyboard", triggerProps, ...dropdown };
}
