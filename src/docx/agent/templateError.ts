/*
 * Turns whatever was thrown while filling a template into one plain record with a message, a kind
 * and, where known, the placeholder concerned. Errors with a list in `properties.errors` are
 * recognised by that structure, all others only by the wording of their message.
 */
import { definedFields } from "../../model/definedFields";
import { isRecord } from "../../model/isRecord";

/** Why a template could not be filled. Filling throws such records rather than errors. */
export type TemplateError = Readonly<{
  message: string;
  /** The name of the placeholder at fault. */
  variable?: string;
  type: "render" | "undefined" | "parse" | "unknown";
  originalError?: Error;
}>;

export function formatTemplateError(failure: unknown): TemplateError {
  if (!(failure instanceof Error)) return { message: String(failure), type: "unknown" };
  const { message } = failure;
  // Comes before the tests on the message, since the list holds the details. Only its first entry
  // is reported; an empty list yields `undefined`, which the helpers accept, and the general
  // message.
  if (isTemplateEngineError(failure) && Array.isArray(failure.properties.errors)) {
    const [first]: unknown[] = failure.properties.errors;
    return definedFields<TemplateError>({
      message: textField(first, "message") || "Template processing error",
      variable: placeholderOf(first),
      type: "render",
      originalError: failure,
    });
  }
  if (/undefined/i.test(message)) {
    // "Undefined tag: total" gives the variable "total"; a message without that pattern keeps the
    // kind but names no variable.
    return definedFields<TemplateError>({
      message,
      variable: /undefined (?:variable|tag):\s*(\S+)/i.exec(message)?.[1],
      type: "undefined",
      originalError: failure,
    });
  }
  const type = /parse|unclosed|syntax/.test(message) ? "parse" : "unknown";
  return { message, type, originalError: failure };
}

/** Errors about the template itself tell in `properties` what is wrong with it. */
export const isTemplateEngineError = (
  error: unknown,
): error is Error & { properties: Record<string, unknown> } =>
  isRecord(error) && isRecord(error.properties);

/**
 * `xtag` is read only when `tag` is not a string.
 */
function placeholderOf(error: unknown): string | undefined {
  const properties = isRecord(error) ? error.properties : undefined;
  return textField(properties, "tag") ?? textField(properties, "xtag");
}

function textField(record: unknown, name: string): string | undefined {
  const value = isRecord(record) ? record[name] : undefined;
  return typeof value === "string" ? value : undefined;
}
