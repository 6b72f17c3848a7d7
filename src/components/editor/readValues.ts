import { isRecord } from "../../model/isRecord";

// The analysis is written by a language model and now and then of another shape than agreed. These
// readers take what can be shown and leave out the rest, so that one odd entry spoils nothing.

export const readList = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

export const readRecords = (value: unknown) => readList(value).filter(isRecord);

/** A text, or a number as text; else empty. */
export const readText = (value: unknown): string =>
  typeof value === "string" ? value : typeof value === "number" ? String(value) : "";

/** The texts of a list, or a list of the one text that stands in its place. */
export const readTexts = (value: unknown): string[] =>
  (Array.isArray(value) ? value : [value]).map(readText).filter((text) => text.trim() !== "");

export const readNumber = (value: unknown): number | undefined =>
  typeof value === "number" && Number.isFinite(value) ? value : undefined;
