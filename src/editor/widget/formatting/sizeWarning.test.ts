/*
 * Feeds pictures one by one into an editor state that has the size warning as its plugin, and
 * counts the messages after each. The state is carried on from picture to picture, so their order
 * matters.
 */
import { EditorState } from "prosemirror-state";
import { expect, test } from "vitest";
import { type PackedPicture, packPicture } from "../../../model/read/packedPictures";
import { schema } from "../../schema/schema";
import type { OpenDocument } from "../OpenDocument";
import { createSizeWarning } from "./sizeWarning";

test("the author hears once of a book that gets too large, at the picture that makes it so", async () => {
  // Leaves room for 100 bytes. Each picture has 60: the repeated one still counts 60, the next
  // makes 120 and warns, and at 180 the limit is already passed.
  const book = { originalBuffer: { byteLength: 2 ** 29 - 100 }, package: { media: new Map() } };
  const warnings: string[] = [];
  const warning = createSizeWarning(
    { getDocument: () => book } as unknown as OpenDocument,
    (message) => warnings.push(message),
  );
  let state = EditorState.create({ schema, plugins: [warning] });
  const warningsAfter = (picture: PackedPicture) => {
    const image = schema.node("image", { src: picture.address, _picture: picture });
    state = state.apply(state.tr.insert(1, image));
    return warnings.length;
  };
  const [a, b, c] = await Promise.all(
    ["a", "b", "c"].map((letter) =>
      packPicture(new Blob([letter.repeat(60)], { type: "image/png" })),
    ),
  );
  // The second one is stored with the first.
  expect([a!, a!, b!, c!].map(warningsAfter)).toEqual([0, 0, 1, 1]);
});
