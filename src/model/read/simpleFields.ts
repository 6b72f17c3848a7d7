import { definedFields } from "../definedFields";
import type { ComplexField, ParagraphContent, Run, RunContent, SimpleField } from "../paragraph";
import { parseFieldType } from "./fieldType";
import { parseFieldFlags } from "./parseRun";
import { getAttribute, type XmlElement } from "./xml";

/** `content` is what the runs of the field's element were read into. */
export function parseSimpleField(element: XmlElement, content: readonly Run[]): SimpleField {
  const instruction = getAttribute(element, "w", "instr") ?? "";
  return definedFields<SimpleField>({
    type: "simpleField",
    instruction,
    fieldType: parseFieldType(instruction),
    content,
    ...parseFieldFlags(element),
  });
}

/** The same field as it is written with field characters, around `result`. */
export function fieldRuns<Result extends ParagraphContent>(
  { instruction, fldLock, dirty }: SimpleField | ComplexField,
  result: readonly Result[],
): (Run | Result)[] {
  const run = (content: RunContent): Run => ({ type: "run", content: [content] });
  return [
    run(definedFields<RunContent>({ type: "fieldChar", charType: "begin", fldLock, dirty })),
    run({ type: "instrText", text: instruction }),
    run({ type: "fieldChar", charType: "separate" }),
    ...result,
    run({ type: "fieldChar", charType: "end" }),
  ];
}
