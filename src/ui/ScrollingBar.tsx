/*
 * Lays its children out in a row that can scroll sideways and measures, on scrolling and on
 * changes of size, whether something is out of sight at either end. The result is kept in state,
 * which sets the fade classes and decides which of the two buttons is rendered. A button scrolls
 * the row, the scroll events measure it again, and so the button goes once its end is reached.
 */
import "./ScrollingBar.css";
import { type ComponentProps, useLayoutEffect, useRef, useState } from "react";
import { cn } from "./cn";
import { IconButton } from "./IconButton";
import { MaterialSymbol } from "./icons/MaterialSymbol";

/** A row that may be wider than its place. Where it goes on it fades, beside a button that leads there. */
export function ScrollingBar({ className, children, ...rest }: ComponentProps<"div">) {
  const row = useRef<HTMLDivElement>(null);
  const [hidden, setHidden] = useState({ before: false, after: false });

  useLayoutEffect(() => {
    const box = row.current;
    if (!box) return;
    const update = () => {
      const { scrollLeft, clientWidth, scrollWidth } = box;
      // `scrollLeft` can be a fraction, so 1 px at either end counts as nothing hidden. With 300
      // px of 500 in view, 199.5 + 300 is not below 499, and `after` is false.
      const before = scrollLeft > 1;
      const after = scrollLeft + clientWidth < scrollWidth - 1;
      // Scroll events come often; handing back the same object lets React skip the render when
      // neither end has changed.
      setHidden((last) =>
        last.before === before && last.after === after ? last : { before, after },
      );
    };
    // The row's own width, and that of what it holds.
    const sizes = new ResizeObserver(update);
    // Observing also reports once at the start, which gives the first measurement.
    sizes.observe(box);
    for (const child of box.children) sizes.observe(child);
    box.addEventListener("scroll", update);
    box.addEventListener("focusin", showFocused);
    return () => {
      sizes.disconnect();
      box.removeEventListener("scroll", update);
      box.removeEventListener("focusin", showFocused);
    };
  }, []);

  // Moves by 70% of the visible width, so a row 300 px wide goes on by 210 and keeps some of what
  // was in view.
  const scroll = (direction: 1 | -1) =>
    row.current?.scrollBy({ left: direction * row.current.clientWidth * 0.7, behavior: "smooth" });
  return (
    <div className={cn("ui-scrolling-bar", className)}>
      {hidden.before && (
        <IconButton
          label="Show what comes before"
          className="ui-scrolling-bar__back"
          tabIndex={-1}
          onMouseDown={(event) => event.preventDefault()}
          onClick={() => scroll(-1)}
        >
          <MaterialSymbol name="keyboard_arrow_left" />
        </IconButton>
      )}
      <div
        ref={row}
        {...rest}
        className={cn(hidden.before && "is-cut-before", hidden.after && "is-cut-after")}
      >
        <div>{children}</div>
      </div>
      {hidden.after && (
        <IconButton
          label="Show more"
          className="ui-scrolling-bar__on"
          tabIndex={-1}
          onMouseDown={(event) => event.preventDefault()}
          onClick={() => scroll(1)}
        >
          <MaterialSymbol name="keyboard_arrow_right" />
        </IconButton>
      )}
    </div>
  );
}

/** The browser is content with what lies under the fade. */
const showFocused = ({ target }: FocusEvent) =>
  (target as Element).scrollIntoView({ block: "nearest", inline: "nearest" });
