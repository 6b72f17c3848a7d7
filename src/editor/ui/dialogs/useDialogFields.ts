import { useState } from "react";

/**
 * What stands in the fields of an open dialog, and the function that changes some of it. The fields
 * are filled when the dialog opens, and anew when one of the `sources` is another one.
 */
export function useDialogFields<Fields extends object>(
  sources: readonly unknown[],
  fill: (before?: Fields) => Fields,
): readonly [Fields, (changes: Partial<Fields>) => void] {
  const [state, setState] = useState(() => ({ sources, fields: fill() }));
  const isSame = sources.every((source, index) => source === state.sources[index]);
  const current = isSame ? state : { sources, fields: fill(state.fields) };
  if (!isSame) setState(current);
  const change = (changes: Partial<Fields>) =>
    setState((before) => ({ ...before, fields: { ...before.fields, ...changes } }));
  return [current.fields, change];
}
