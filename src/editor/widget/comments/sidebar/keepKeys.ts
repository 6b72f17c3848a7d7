import type { KeyboardEvent } from "react";

/**
 * What is typed beside the pages is not for the text, but Escape leads back there. What opens from
 * here has its own keys.
 */
export function keepKeys(event: KeyboardEvent): void {
  const { key, target, currentTarget } = event;
  if (key === "Escape") return;
  if (target instanceof Node && currentTarget.contains(target)) event.stopPropagation();
}
