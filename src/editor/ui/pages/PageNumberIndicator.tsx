/*
 * Shows the page number as a status text, or as a button when `onClick` is given. What it displays
 * is chosen in order: `children`, then `formatText`, then the built-in text. The accessible label
 * stays "Page 3 of 12" whichever of them is shown.
 */
import type { KeyboardEvent, ReactNode } from "react";
import { PageNumberBox, type PageNumberProps } from "./PageNumberBox";

interface PageNumberIndicatorProps extends PageNumberProps {
  variant?: string;
  /** Whether it reads "Page 3 of 12" or "3 / 12". */
  showPrefix?: boolean;
  formatText?: (currentPage: number, totalPages: number) => string;
  /** Makes it a button. */
  onClick?: () => void;
  /** Shown in place of the text. */
  children?: ReactNode;
}

/** Says which page is in view. */
export function PageNumberIndicator(props: PageNumberIndicatorProps) {
  const { currentPage, totalPages, variant = "default", showPrefix = true, ...others } = props;
  const { formatText, onClick, children, ...rest } = others;
  const name = `Page ${currentPage} of ${totalPages}`;
  const text = showPrefix ? name : `${currentPage} / ${totalPages}`;
  // Falsy without `onClick` or when disabled, and spreading it then adds nothing. It is spread
  // after `rest`, so its `style` has to carry the caller's along; a cursor given there wins.
  const button = onClick &&
    !rest.disabled && {
      tabIndex: 0,
      style: { cursor: "pointer", ...rest.style },
      onClick: () => onClick(),
      onKeyDown: (event: KeyboardEvent) => {
        // A div gets no click from the keyboard, so Enter and Space are handled here; preventing
        // the default keeps Space from scrolling.
        if (event.key !== "Enter" && event.key !== " ") return;
        event.preventDefault();
        onClick();
      },
    };
  return (
    <PageNumberBox
      {...rest}
      name="docx-page-indicator"
      variant={variant}
      role={onClick ? "button" : "status"}
      aria-live="polite"
      aria-label={name}
      {...button}
    >
      {children ?? formatText?.(currentPage, totalPages) ?? text}
    </PageNumberBox>
  );
}
