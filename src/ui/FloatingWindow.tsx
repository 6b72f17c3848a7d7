import "./FloatingWindow.css";
import { X } from "lucide-react";
import { type ComponentProps, type ReactNode, useId, useLayoutEffect, useRef } from "react";
import { createPortal } from "react-dom";
import { cn } from "./cn";
import { IconButton } from "./IconButton";
import { keepFocus } from "./keepFocus";
import { focusablesIn } from "./moveFocus";
import { isNewestLayer } from "./useDismiss";
import { useDragOffset } from "./useDragOffset";

interface FloatingWindowProps extends Omit<ComponentProps<"section">, "title"> {
  title: ReactNode;
  /** Before the title. */
  icon?: ReactNode;
  /** Between the title and the cross. */
  headerActions?: ReactNode;
  closeLabel: string;
  onClose: () => void;
}

/**
 * A tool that stays open beside the author's work until its cross closes it. Its header moves it.
 * Where it starts (top, left or right, width) is for `style` or `className` to say.
 */
export function FloatingWindow(props: FloatingWindowProps) {
  const { title, icon, headerActions, closeLabel, onClose, children, ...rest } = props;
  const titleId = useId();
  const { offset, startDrag } = useDragOffset();
  const section = useRef<HTMLElement>(null);
  useLayoutEffect(() => {
    const box = section.current;
    const opener = document.activeElement;
    if (!box || !(opener instanceof HTMLButtonElement) || !isNewestLayer(box)) return;
    // A key on the button has opened it, and the next keys are for it. The mouse leaves the focus in the text.
    focusablesIn(box)[0]?.focus();
    return () => {
      if (box.contains(document.activeElement)) opener.focus();
    };
  }, []);
  return createPortal(
    <section
      ref={section}
      aria-labelledby={titleId}
      onMouseDown={keepFocus}
      {...rest}
      className={cn("ui-window", rest.className)}
      style={{ ...rest.style, translate: `${offset.x}px ${offset.y}px` }}
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions: moving is for the pointer alone. */}
      <header onMouseDown={startDrag}>
        {icon}
        <h2 id={titleId}>{title}</h2>
        {headerActions}
        <IconButton label={closeLabel} onClick={onClose}>
          <X size={16} />
        </IconButton>
      </header>
      <div className="ui-window__content">{children}</div>
    </section>,
    document.body,
  );
}
