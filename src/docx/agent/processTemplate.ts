import Docxtemplater from "docxtemplater";
import PizZip from "pizzip";
import { withoutForbidden } from "../write/xmlText";
import { formatTemplateError } from "./templateError";

export type TemplateValues = Readonly<Record<string, string | null | undefined>>;

export type TemplateOptions = Readonly<{
  /** What becomes of a placeholder without a value; "keep" when absent. */
  nullGetter?: "keep" | "empty" | "error";
  /** Whether line feeds in values become line breaks; true when absent. */
  linebreaks?: boolean;
  /** What opens and closes a placeholder; single braces when absent. */
  delimiters?: Readonly<{ start?: string; end?: string }>;
}>;

export type TemplateProcessResult = Readonly<{
  buffer: ArrayBuffer;
  /** Every name that has a value, whether the template uses it or not. */
  replacedVariables: readonly string[];
  /** The name of each placeholder that had none. */
  unreplacedVariables: readonly string[];
  warnings: readonly string[];
}>;

/** Fills the placeholders of a DOCX package. Throws a `TemplateError` record. */
export const processTemplate = (
  buffer: ArrayBuffer,
  values: TemplateValues,
  options?: TemplateOptions,
): ArrayBuffer => processTemplateDetailed(buffer, values, options).buffer;

export function processTemplateDetailed(
  buffer: ArrayBuffer,
  values: TemplateValues,
  { nullGetter = "keep", linebreaks = true, delimiters }: TemplateOptions = {},
): TemplateProcessResult {
  const unreplacedVariables: string[] = [];
  const fillMissing = ({ value: name = "" }: Readonly<{ value?: string }>): string => {
    if (nullGetter === "error") throw new Error(`Undefined variable: ${name}`);
    unreplacedVariables.push(name);
    return nullGetter === "empty" ? "" : `{${name}}`;
  };
  try {
    const template = new Docxtemplater(new PizZip(buffer), {
      paragraphLoop: true,
      linebreaks,
      errorLogging: false,
      nullGetter: fillMissing,
      modules: [createPlainNames()],
      ...(delimiters && {
        delimiters: { start: delimiters.start || "{", end: delimiters.end || "}" },
      }),
    });
    template.render(
      Object.fromEntries(
        Object.entries(values).map(([name, value]) => [name, value && withoutForbidden(value)]),
      ),
    );
    return {
      buffer: template.getZip().generate({
        type: "arraybuffer",
        compression: "DEFLATE",
        compressionOptions: { level: 6 },
      }),
      replacedVariables: Object.keys(values).filter((name) => values[name] != null),
      unreplacedVariables,
      warnings: [],
    };
  } catch (failure) {
    throw formatTemplateError(failure);
  }
}

/**
 * The engine takes the value of `{@name}` for markup, and any text would make the document unreadable.
 * Here the sign belongs to the name.
 */
const createPlainNames = (): Docxtemplater.DXT.Module => ({
  name: "plainNames",
  matchers: () => [["@", "", (texts) => ({ value: texts[0], priority: 1 })]],
});
