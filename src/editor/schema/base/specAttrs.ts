import type { AttributeSpec } from "prosemirror-model";

/** The attributes of a node or mark spec, each with its default. */
export function specAttrs<Attrs extends object>(
  defaults: Attrs,
): { [name in keyof Attrs]: AttributeSpec } {
  const entries = Object.entries(defaults).map(([name, value]) => [name, { default: value }]);
  return Object.fromEntries(entries) as { [name in keyof Attrs]: AttributeSpec };
}
