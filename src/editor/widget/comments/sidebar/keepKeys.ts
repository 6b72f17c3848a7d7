import type { KeyboardEvent } from "react";

/** What is typed beside the pages is not for the text. What opens from there has its own keys. */
export function keepKeys(event: KeyboardEvent): void {
  const { target, currentTarget } = event;
  if (target instanceof Node && currentTarget.contains(target)) event.stopPropagation();
}
