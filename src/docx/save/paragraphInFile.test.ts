/*
 * Reads a paragraph with merged runs, a field, a tracked insertion and a link, then asks
 * `findInFile` which elements each inline came from. The answer is compared as one line of element
 * names for each inline.
 */
import { expect, test } from "vitest";
import { flattenContent } from "../../model/inlines";
import { findInFile } from "./paragraphInFile";
import { p, r, read } from "./savingFixture";

test("every inline of a paragraph knows the elements that it was read from", async () => {
  const bold = `<w:rPr><w:b/><w:lang w:val="fr-FR"/></w:rPr>`;
  const char = (type: string) => `<w:fldChar w:fldCharType="${type}"/>`;
  const merged = `${r("Hel", bold)}<w:proofErr/>${r("lo", bold)}`;
  const field = `<w:r><w:t>a</w:t>${char("begin")}${char("separate")}</w:r><w:bookmarkStart w:id="1"/>${r("3")}<w:r>${char("end")}</w:r>`;
  const change = `<w:ins>${r("b")}<w:commentRangeStart w:id="1"/>${r("c")}</w:ins>`;
  const text = p(`${merged}<w:tab/>${field}${change}<w:hyperlink>${r("d")}</w:hyperlink>`);
  // This bookmark stands before the paragraph but ends up in its content. Its elements are not in
  // `text`, so its line stays empty.
  const { package: parts } = await read(`<w:bookmarkStart w:id="1"/>${text}`);
  const [record] = parts.document.content;
  if (record?.type !== "paragraph") throw new Error("There is no paragraph.");

  const { leaves } = findInFile(record, text, 0, parts.theme);
  const elementsOf = (content: Parameters<typeof flattenContent>[0]): string[] =>
    flattenContent(content).map(({ item }) => {
      // A leaf without a node of its own goes by the name of the element around it.
      const names = (leaves.get(item) ?? []).map(({ node, parent }) => (node ?? parent)?.localName);
      const results = item.type === "complexField" ? ` (${elementsOf(item.fieldResult)})` : "";
      return `${item.type}: ${names.join(" ")}${results}`;
    });
  // "Hel" and "lo" have the same formatting and become one text with two elements. The field owns
  // its three `fldChar` elements, while its result keeps its own.
  expect(elementsOf(record.content)).toEqual([
    "bookmarkStart: ",
    "text: t t",
    "text: t",
    "bookmarkStart: bookmarkStart",
    "complexField: fldChar fldChar fldChar (text: t)",
    "text: t",
    "commentRangeStart: commentRangeStart",
    "text: t",
    "text: t",
  ]);
});
