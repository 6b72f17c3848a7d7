import { expect, test } from "vitest";
import { schema } from "../../schema/schema";
import { marked, p, stateOf } from "../../schema/testDocs";
import { suggestingState } from "../../state/changes/testChanges";
import { extractTrackedChanges, findAgain } from "./extractTrackedChanges";

const added = { insertion: { revisionId: 1, author: "Ann" } };
const removed = { deletion: { revisionId: 2 } };

test("tracked changes are listed in pieces without gaps, and found again after more typing", () => {
  const content = [
    p({}, "x ", marked("ab", added), marked("c", { ...added, bold: {} }), marked("d", removed)),
    p({}, marked("ef", added)),
  ];
  const { doc, tr } = stateOf(...content);
  const changes = extractTrackedChanges(doc);
  const summary = changes.map(
    ({ type, text, author, from, to }) =>
      `${type} ${text} by ${author} ${doc.textBetween(from, to)}`,
  );
  expect(summary).toEqual([
    "insertion abc by Ann abc",
    "deletion d by  d",
    "insertion ef by Ann ef",
  ]);

  const newer = tr.insert(0, schema.node("paragraph", null, schema.text("new"))).doc;
  const last = findAgain(changes[2]!, changes, extractTrackedChanges(newer));
  expect(newer.textBetween(last!.from, last!.to)).toBe("ef");
});

test.each([{ date: "2026-01-01T10:00:00Z" }, {}])(
  "a cut over paragraphs or cells is one change, and a new paragraph's end alone is one: %o",
  (time) => {
    const cut = (revisionId: number) => ({ deletion: { revisionId, author: "Ed", ...time } });
    const end = (type: "insertion" | "deletion", id: number) => ({
      markChange: { type, info: { id, author: "Ed", ...time } },
    });
    const cell = schema.node("tableCell", null, p(end("deletion", 5), marked("f", cut(6))));
    const { doc } = stateOf(
      p(end("insertion", 1), "a"),
      p(end("deletion", 2), "b", marked("c", cut(3))),
      p({}, marked("d", cut(4)), "e"),
      schema.node("table", null, schema.node("tableRow", end("deletion", 7), [cell, cell])),
    );
    expect(extractTrackedChanges(doc).map(({ type, text }) => `${type} ${text}`)).toEqual([
      "insertion ¶",
      "deletion c d",
      "deletion f f",
    ]);
  },
);

test("a letter between two changes parts them, and what has no letters has a name", () => {
  const { doc } = suggestingState("{+B a}b{+B c} / {-B \t}");
  expect(extractTrackedChanges(doc).map(({ text }) => text)).toEqual(["a", "c", "→"]);
});
