/*
 * Saves documents whose comment threads were changed and checks the resulting XML. Each test reads
 * a small package with two comments and an insertion, swaps in another list of comments while the
 * body stays as read, and saves. The first starts without a threads part and also reads the result
 * back; the second starts with one and compares its text exactly.
 */
import { expect, test } from "vitest";
import type { Comment } from "../../model/document";
import { parseDocx } from "../../model/read/parseDocx";
import { repackDocx } from "./repackDocx";
import { p, r, read, save } from "./savingFixture";

const THREADS = "word/commentsExtended.xml";
const entries = (...texts: readonly string[]) =>
  `<w15:commentsEx xmlns:w15="w">${texts.join("\n")}</w15:commentsEx>`;
const on = (id: number, content: string) =>
  `<w:commentRangeStart w:id="${id}"/>${content}<w:commentRangeEnd w:id="${id}"/>`;
const mark = (id: number) =>
  `<w:r><w:rPr><w:rStyle w:val="CommentReference"/></w:rPr><w:commentReference w:id="${id}"/></w:r>`;

const answer = (id: number, answered: Partial<Comment>): Comment => ({
  id,
  author: "B",
  content: [
    { type: "paragraph", content: [{ type: "run", content: [{ type: "text", text: "b" }] }] },
  ],
  ...answered,
});

async function openBook(threads?: string) {
  // The name has the usual eight digits only while `id` is a single digit.
  const comment = (id: number) =>
    `<w:comment w:id="${id}" w:author="A"><w:p w14:paraId="0000000${id}"/></w:comment>`;
  const change = `<w:ins w:id="7" w:author="A">${r("c")}</w:ins>`;
  return read(p(on(1, r("a")) + mark(1) + on(2, r("b")) + mark(2) + change), {
    "word/comments.xml": `<w:comments xmlns:w14="w">${comment(1)}${comment(2)}</w:comments>`,
    ...(threads && { [THREADS]: threads }),
  });
}

test("answers and resolved comments are there again, and stand where other programs find them", async () => {
  const document = await openBook();
  const [first, second] = document.package.document.comments!;
  // The two large ids don't fit into 32 bits, so they are saved as 3 and 4, the next ones free
  // after 1 and 2. Parent 7 is the insertion, not a comment.
  const comments = [
    { ...first!, done: true },
    second!,
    answer(1700000000000, { parentId: 2 }),
    answer(1700000000001, { parentId: 7, answersChange: true }),
  ];
  const { package: parts } = document;
  const edited = {
    ...document,
    package: { ...parts, document: { ...parts.document, comments } },
  };
  const { body } = await save(edited);
  // Answer 3 gets a range around the text of comment 2 and its mark, and answer 4 one around the
  // whole insertion.
  expect(body).toBe(
    p(
      on(1, r("a")) +
        mark(1) +
        `<w:commentRangeStart w:id="2"/>${on(3, `${r("b")}<w:commentRangeEnd w:id="2"/>${mark(2)}`)}${mark(3)}` +
        on(4, `<w:ins w:id="7" w:author="A">${r("c")}</w:ins>`) +
        mark(4),
    ),
  );
  const again = await parseDocx(await repackDocx(edited), { preloadFonts: false });
  // `toEqual` ignores undefined fields, so comment 4 is expected to come back without a parent.
  expect(
    again.package.document.comments!.map(({ id, parentId, done }) => ({ id, parentId, done })),
  ).toEqual([{ id: 1, done: true }, { id: 2 }, { id: 3, parentId: 2 }, { id: 4 }]);
});

test("only the entries of changed threads change", async () => {
  const known = (id: number, done: number) =>
    `<w15:commentEx w15:paraId="0000000${id}" w15:x="1" w15:done="${done}"/>`;
  const document = await openBook(entries(known(1, 0), known(2, 0), known(9, 1), "<w15:y/>"));
  const { package: parts } = document;
  const [first] = parts.document.comments!;
  // Leaving out the second comment deletes it, while entry 9 belongs to no comment from the start.
  const comments = [{ ...first!, done: true }, answer(3, { parentId: 1 })];
  const saved = await save({
    ...document,
    package: { ...parts, document: { ...parts.document, comments } },
  });
  // The answer is not marked as done itself; it takes the 1 from its resolved parent.
  const added = '<w15:commentEx w15:paraId="00010000" w15:paraIdParent="00000001" w15:done="1"/></';
  // The entry of comment 2 leaves an empty line behind, as only the element is cut. The first `</`
  // is the root's end tag, since the entries close themselves, so the new entry lands last.
  expect(saved.parts.get(THREADS)).toBe(
    entries(known(1, 1), "", known(9, 1), "<w15:y/>").replace("</", added),
  );
});
