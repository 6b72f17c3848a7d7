import "./PageNumberBox.css";
import type { ComponentProps } from "react";
import { cn } from "../../../ui/cn";

/** What the indicator and the navigator take alike. */
export interface PageNumberProps {
  /** From 1. */
  currentPage: number;
  totalPages: number;
  position?:
    | "bottom-left"
    | "bottom-center"
    | "bottom-right"
    | "top-left"
    | "top-center"
    | "top-right";
  /** Over the nearest positioned element, in place of where it is written. */
  floating?: boolean;
  disabled?: boolean;
  className?: string;
  style?: ComponentProps<"div">["style"];
}

type PageNumberBoxProps = Omit<ComponentProps<"div">, "ref"> &
  Pick<PageNumberProps, "position" | "floating" | "disabled"> & {
    /** Tells the looks of the two apart. */
    name: "docx-page-indicator" | "docx-page-navigator";
    variant: string;
  };

/** The card, or whatever the variant makes of it, on which a page number stands. */
export function PageNumberBox(props: PageNumberBoxProps) {
  const { name, variant, position = "bottom-center", floating = true, disabled, ...rest } = props;
  return (
    <div
      {...rest}
      aria-disabled={disabled || undefined}
      className={cn(
        "docx-page-number",
        floating && `docx-page-number--floating docx-page-number--${position}`,
        `${name} ${name}-${variant}`,
        rest.className,
      )}
    />
  );
}
