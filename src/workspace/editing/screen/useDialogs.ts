/*
 * Keeps a list of names in opening order; showing a name that is already in it returns the same
 * array, so React has nothing to draw again.
 */
import { useState } from "react";
import type { ScreenDialogName } from "../screenParts";

/** Which dialogs are open, the newest last. */
export function useDialogs() {
  const [open, setOpen] = useState<readonly ScreenDialogName[]>([]);
  return {
    open,
    show: (name: ScreenDialogName) =>
      setOpen((before) => (before.includes(name) ? before : [...before, name])),
    close: (name: ScreenDialogName) =>
      setOpen((before) => before.filter((other) => other !== name)),
    closeAll: () => setOpen([]),
  };
}
