/*
 * Turns a value of unknown type into a typed layout response by checking it, without copying or
 * converting anything. The checks run from the top-level numbers to the report and then to each
 * render command. Every refusal goes through fail, which throws, so the first fault ends the check
 * and later ones are not reported.
 */
import { isRecord } from "../../model/isRecord";
import type { PagewrightLayoutResponse } from "./pagewrightRecords";

/** The engine's answer itself, or an error that names its first fault. */
export function ensureValidPagewrightBridgeResponse(response: unknown): PagewrightLayoutResponse {
  assertLayoutResponse(response);
  return response;
}

function assertLayoutResponse(response: unknown): asserts response is PagewrightLayoutResponse {
  if (!isRecord(response)) fail("expected an object");
  for (const field of ["pageCount", "initialLayoutMs", "editLayoutRenderMs"]) {
    assertFiniteNonNegativeNumber(response[field], field);
  }
  assertLayoutReport(response.layoutReport);
  if (!Array.isArray(response.renderCommands)) fail("renderCommands must be an array");
  // forEach also passes the index, which puts the place into the message, as in
  // "renderCommands[1].yPx".
  response.renderCommands.forEach(assertRenderCommand);
}

const REPORT_FIELDS = [
  "firstChangedParagraph",
  "recomputedParagraphs",
  "repaginatedParagraphs",
  "pagesBefore",
  "pagesAfter",
];

function assertLayoutReport(report: unknown) {
  // Null is a valid report, but a report that is left out is undefined and is refused below.
  if (report === null) return;
  if (!isRecord(report)) fail("layoutReport must be null or an object");
  for (const field of REPORT_FIELDS) {
    assertFiniteNonNegativeNumber(report[field], `layoutReport.${field}`);
  }
}

const COMMAND_FIELDS = ["pageNumber", "paragraphIndex", "lineIndex", "xPx", "yPx"];

function assertRenderCommand(command: unknown, index: number) {
  const name = `renderCommands[${index}]`;
  if (!isRecord(command)) fail(`${name} must be an object`);
  for (const field of COMMAND_FIELDS) {
    assertFiniteNonNegativeNumber(command[field], `${name}.${field}`);
  }
  if (typeof command.text !== "string") fail(`${name}.text must be a string`);
}

function assertFiniteNonNegativeNumber(value: unknown, field: string) {
  if (!isFiniteNonNegativeNumber(value)) fail(`${field} must be a finite non-negative number`);
}

/**
 * Zero and fractions pass; NaN, the infinities and numbers given as strings do not.
 */
const isFiniteNonNegativeNumber = (value: unknown) =>
  typeof value === "number" && Number.isFinite(value) && value >= 0;

/**
 * The return type never lets the compiler narrow a value after each "if (...) fail(...)", so the
 * fields can be read without casts.
 */
function fail(fault: string): never {
  throw new Error(`Invalid Pagewright response: ${fault}`);
}
