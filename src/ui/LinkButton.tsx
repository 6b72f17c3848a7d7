import "./LinkButton.css";
import type { ComponentProps } from "react";
import { cn } from "./cn";

/** Words in a text or below it that lead on. */
export const LinkButton = ({ className, ...rest }: ComponentProps<"button">) => (
  <button type="button" className={cn("ui-link", className)} {...rest} />
);
