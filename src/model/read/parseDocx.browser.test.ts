/*
 * Runs the worker in a browser and checks the order of its messages and the documents they carry.
 * A helper starts a fresh module worker for a request, collects what it posts until "complete" or
 * "error" arrives, and terminates it whether the request succeeded or not.
 */
import { expect, test } from "vitest";
import { makeDocx } from "./docxFixture";
import type { ParseWorkerMessage } from "./parseDocx.worker";

/** Posts one request and gathers the answers up to the last one. */
async function ask(request: unknown): Promise<ParseWorkerMessage[]> {
  const worker = new Worker(new URL("./parseDocx.worker.ts", import.meta.url), { type: "module" });
  try {
    return await new Promise((resolve, reject) => {
      const messages: ParseWorkerMessage[] = [];
      // An uncaught error in the worker fails the test at once instead of leaving the promise
      // waiting for a last message.
      worker.onerror = reject;
      worker.onmessage = ({ data }: MessageEvent<ParseWorkerMessage>) => {
        messages.push(data);
        if (data.type === "complete" || data.type === "error") resolve(messages);
      };
      worker.postMessage(request);
    });
  } finally {
    worker.terminate();
  }
}

test("the worker answers with the body first and then with the whole document", async () => {
  const buffer = await makeDocx("<w:p/>", {
    "word/media/a.png": "picture",
    "word/media/b.png": "picture",
    "word/footnotes.xml": `<w:footnotes><w:footnote w:id="1"/></w:footnotes>`,
  });
  const messages = await ask({ buffer });
  // Seven stages up to the body report a start and an end, which makes 14; the ten afterwards
  // include a single message each for the comments and the skipped fonts.
  expect(messages.map(({ type }) => type).join(" ")).toMatch(
    /^(progress ){14}phase1 (progress ){10}complete$/,
  );
  const partial = messages.find((message) => message.type === "phase1")?.partialDoc;
  const document = messages.find((message) => message.type === "complete")?.doc;
  expect(partial?.package.footnotes).toBeUndefined();
  expect(document?.package.footnotes).toHaveLength(1);
  for (const each of [partial, document]) {
    expect(new Uint8Array(each?.originalBuffer ?? [])).toEqual(buffer);
    const picture = each?.package.media.get("media/b.png");
    expect(new TextDecoder().decode(picture?.data)).toBe("picture");
    expect(each?.package.media.get("word/media/b.png")).toBe(picture);
  }
});

// A missing file fails before the first stage, so the error comes alone. The three bytes fail
// while being unzipped, after that stage has reported its start, hence two messages.
test.each([
  ["no file", {}, /^Unsupported DocxInput type: /, 1],
  ["no DOCX", { buffer: new Uint8Array([1, 2, 3]) }, /^Failed to parse DOCX: /, 2],
])("the worker answers %s with an error", async (_what, request, message, count) => {
  const messages = await ask(request);
  expect(messages).toHaveLength(count);
  expect(messages.at(-1)).toEqual({ type: "error", message: expect.stringMatching(message) });
});
