import "./FloatingWindow.css";
import { X } from "lucide-react";
import { type ComponentProps, type ReactNode, useId, useLayoutEffect, useRef } from "react";
import { createPortal } from "react-dom";
import { cn } from "./cn";
import { type Box, findFreePlace } from "./findFreePlace";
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
 * Where it starts (top, left or right, width) is for `style` or `className` to say; where something else
 * has that place, it opens beside it.
 */
export function FloatingWindow(props: FloatingWindowProps) {
  const { title, icon, headerActions, closeLabel, onClose, children, ...rest } = props;
  const titleId = useId();
  const { offset, setOffset, startDrag } = useDragOffset();
  const section = useRef<HTMLElement>(null);
  useLayoutEffect(() => {
    if (section.current) setOffset(findOffset(section.current));
  }, [setOffset]);
  useLayoutEffect(() => {
    const box = section.current;
    if (!box || !document.activeElement?.matches("button") || !isNewestLayer(box)) return;
    // A key on the button has opened it, and the next keys are for it. The mouse leaves the focus in the text.
    focusablesIn(box)[0]?.focus();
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
      {/* biome-ignore lint/a11y: moving is for the pointer alone, and only the page's own header is a landmark. */}
      <header role="presentation" onMouseDown={startDrag}>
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

/** How far it is from where the window starts to a free place. */
function findOffset(box: HTMLElement): { x: number; y: number } {
  const { offsetLeft: left, offsetTop: top, offsetWidth: width, offsetHeight: height } = box;
  const others = [...document.querySelectorAll(".ui-window, [data-keeps-place]")];
  const area = { width: window.innerWidth, height: window.innerHeight };
  const taken = others.filter((other) => other !== box).map(measurePlace);
  const place = findFreePlace({ left, top, width, height }, taken, area);
  return { x: place.left - left, y: place.top - top };
}

function measurePlace(element: Element): Box {
  const { left, top, width, height } = element.getBoundingClientRect();
  // What a tool shows may grow.
  const mayGrow = !element.matches("[data-keeps-place]");
  return { left, top, width, height: mayGrow ? window.innerHeight - top : height };
}
