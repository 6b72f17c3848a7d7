/*
 * Fills small templates and reads the text back through `DocumentAgent`, then checks which error
 * record comes out when filling fails or when `formatTemplateError` gets an error directly.
 */
import { expect, test } from "vitest";
import { DocumentAgent } from "./DocumentAgent";
import { processTemplateDetailed, type TemplateOptions } from "./processTemplate";
import { formatTemplateError } from "./templateError";
import { makeTemplate } from "./templateFixture";

const makeText = (text: string) => makeTemplate(`<w:p><w:r><w:t>${text}</w:t></w:r></w:p>`);

// A null value and a missing one count alike. With only a start delimiter given, the end stays
// "}", and a kept placeholder comes back in single braces: "[[b}" as "{b}". An inherited property
// such as `constructor` is no value.
test.each<[string, TemplateOptions, string, string[]]>([
  ["{a} {b} {c}", {}, "A & <B> {b} {c}", ["b", "c"]],
  ["{a} {b} {c}", { nullGetter: "empty" }, "A & <B>  ", ["b", "c"]],
  ["[[a} [[b}", { delimiters: { start: "[[" } }, "A & <B> {b}", ["b"]],
  ["{@a} {constructor}", {}, "{@a} {constructor}", ["@a", "constructor"]],
])("%s filled with %j", async (text, options, expected, unreplacedVariables) => {
  const values = { a: "A & \u000b\ud800<B>", b: null, unused: "" };
  const { buffer, ...result } = processTemplateDetailed(await makeText(text), values, options);
  expect((await DocumentAgent.fromBuffer(buffer)).getText()).toBe(expected);
  // "unused" counts as replaced because an empty string is a value; only null and undefined are
  // not.
  expect(result).toEqual({
    replacedVariables: ["a", "unused"],
    unreplacedVariables,
    warnings: [],
  });
});

test.each<[string, TemplateOptions, object]>([
  [
    "{b}",
    { nullGetter: "error" },
    { type: "undefined", variable: "b", message: "Undefined variable: b" },
  ],
  ["{b", {}, { type: "render", variable: "b" }],
])("%s cannot be filled", async (text, options, expected) => {
  const template = await makeText(text);
  expect(() => processTemplateDetailed(template, {}, options)).toThrow(
    expect.objectContaining(expected),
  );
});

// In the last case the list of errors is empty, and the result must still be a record.
test.each([
  [new Error("Undefined tag: total"), { type: "undefined", variable: "total" }],
  [new Error("an unclosed thing"), { type: "parse" }],
  [new Error("no archive"), { type: "unknown" }],
  [Object.assign(new Error("x"), { properties: { errors: [] } }), { type: "render" }],
])("%s", (error, expected) =>
  expect(formatTemplateError(error)).toMatchObject({ ...expected, originalError: error }),
);
