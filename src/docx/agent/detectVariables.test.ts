/*
 * Checks the search for placeholders on bare strings and then on a small docx that is built in
 * memory and read by `parseDocx`, so the second result also depends on how the reader stores
 * links, fields and split runs.
 */
import { expect, test } from "vitest";
import { makeDocx } from "../../model/read/docxFixture";
import { parseDocx } from "../../model/read/parseDocx";
import { detectVariablesDetailed, extractVariablesFromText } from "./detectVariables";

// Doubled braces match once and repeats are kept; inner spaces, a leading digit and empty braces
// prevent a match.
test.each([
  ["Dear {first} {last}, {a.b-c_d}", ["first", "last", "a.b-c_d"]],
  ["{{x}} {x}", ["x", "x"]],
  ["{ x }, {9x} and {}", []],
])("placeholders in %j", (text, names) => expect(extractVariablesFromText(text)).toEqual(names));

test("placeholders in all places that are searched", async () => {
  const run = (text: string) => `<w:r><w:t>${text}</w:t></w:r>`;
  // The name inside `w:ins` is expected nowhere in the result. The last paragraph splits its
  // placeholder over two runs, so no single run holds it whole.
  const body = [
    `<w:p>${run("{_id} {Zeta}")}<w:hyperlink w:anchor="x">${run("{link}")}</w:hyperlink></w:p>`,
    `<w:p><w:fldSimple w:instr=" DOCVARIABLE {code} ">${run("{Zeta}")}</w:fldSimple></w:p>`,
    `<w:p><w:ins w:id="1" w:author="A">${run("{inserted}")}</w:ins></w:p>`,
    `<w:tbl><w:tr><w:tc><w:tbl><w:tr><w:tc><w:p>${run("{cell}")}</w:p></w:tc></w:tr></w:tbl><w:p/></w:tc></w:tr></w:tbl>`,
    `<w:p>${run("{div")}<w:r><w:rPr><w:b/></w:rPr><w:t>ided}</w:t></w:r></w:p>`,
  ];
  const namespace = 'xmlns:w="http://schemas.openxmlformats.org/wordprocessingml/2006/main"';
  const document = await parseDocx(
    await makeDocx(body.join(""), {
      "word/footnotes.xml": `<w:footnotes ${namespace}><w:footnote w:id="2"><w:p>${run("{Zeta}")}</w:p></w:footnote></w:footnotes>`,
    }),
  );
  // Six in the body, one in the footnote and the divided one make 8. The divided one comes last
  // and is absent from `byLocation.body`.
  expect(detectVariablesDetailed(document)).toEqual({
    variables: ["Zeta", "_id", "cell", "code", "divided", "link"],
    totalOccurrences: 8,
    byLocation: {
      body: ["Zeta", "_id", "cell", "code", "link"],
      headers: [],
      footers: [],
      footnotes: ["Zeta"],
      endnotes: [],
      textBoxes: [],
    },
    occurrences: [
      ...["_id", "Zeta", "link", "code", "Zeta", "cell"].map((name) => ({
        name,
        location: "body",
      })),
      { name: "Zeta", location: "footnote" },
      { name: "divided", location: "body" },
    ],
  });
});
