import { EditorState } from "prosemirror-state";
import { expect, test } from "vitest";
import { schema } from "../../schema/schema";
import type { OpenDocument } from "../OpenDocument";
import { createSizeWarning } from "./sizeWarning";

test("the author hears once of a book that gets too large, at the picture that makes it so", () => {
  const book = { originalBuffer: { byteLength: 2 ** 29 - 100 } };
  const warnings: string[] = [];
  const warning = createSizeWarning(
    { getDocument: () => book } as unknown as OpenDocument,
    (message) => warnings.push(message),
  );
  let state = EditorState.create({ schema, plugins: [warning] });
  const warningsAfter = (letter: string) => {
    const src = `data:image/png;base64,${letter.repeat(60)}`;
    state = state.apply(state.tr.insert(1, schema.node("image", { src })));
    return warnings.length;
  };
  // The second one is stored with the first.
  expect(["a", "a", "b", "c"].map(warningsAfter)).toEqual([0, 0, 1, 1]);
});
