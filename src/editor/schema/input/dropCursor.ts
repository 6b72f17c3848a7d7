/*
 * Shows a line two pixels wide where dragged content would land when dropped.
 */
import { dropCursor } from "prosemirror-dropcursor";
import { createExtension } from "../base/extension";

export const DropCursorExtension = createExtension({
  name: "dropCursor",
  onSchemaReady: () => ({
    plugins: [dropCursor({ color: "var(--doc-primary, #4285f4)", width: 2 })],
  }),
});
