import type { Mark, Node } from "prosemirror-model";
import type { TextFormatting } from "../../../model/formatting";
import { type FieldAttrs, fieldAttrs } from "../../schema/base/nodeAttrs";
import { marksToTextFormatting, textFormattingToMarks } from "./textMarks";

interface MarkedText {
  text: string;
  marks: readonly Mark[];
}

/** What a field's node holds of its result: the marks that all of it has are those of the node. */
export function joinParts(parts: readonly MarkedText[]): {
  attrs: Pick<FieldAttrs, "displayText" | "parts">;
  marks: readonly Mark[];
} {
  const [first, ...others] = parts;
  const isShared = (mark: Mark) => others.every((part) => mark.isInSet(part.marks));
  const shared = first?.marks.filter(isShared) ?? [];
  const looks = parts.map(({ text, marks }) => {
    const own = marks.filter((mark) => !mark.isInSet(shared));
    return { text, formatting: marksToTextFormatting(own) };
  });
  const hasLooks = parts.some(({ marks }) => marks.length > shared.length);
  const displayText = parts.map(({ text }) => text).join("");
  return { attrs: { displayText, parts: hasLooks ? looks : null }, marks: shared };
}

/** The text of a field, each part in its look. What the author gave the field holds for all of it. */
export function splitParts(field: Node): MarkedText[] {
  const { displayText, parts } = fieldAttrs(field);
  const withMarksOfField = (formatting: TextFormatting) =>
    field.marks.reduce<readonly Mark[]>(
      (marks, mark) => mark.addToSet(marks),
      textFormattingToMarks(formatting),
    );
  return (
    parts?.map(({ text, formatting }) => ({ text, marks: withMarksOfField(formatting) })) ?? [
      { text: displayText, marks: field.marks },
    ]
  );
}
