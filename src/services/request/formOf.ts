import type { FormWith } from "../serviceRequests";

/** A part without a value is left out. */
export function formOf<Name extends string>(
  parts: Record<Name, File | string | undefined>,
): FormWith<Name> {
  const form = new FormData();
  for (const [name, value] of Object.entries<File | string | undefined>(parts)) {
    if (value !== undefined) form.append(name, value);
  }
  return form;
}
