import type { FieldContent } from "./flowBlock";

/** By footnote id: the number printed for the note. Its reference holds the id. */
export type FootnoteNumbers = ReadonlyMap<number, number>;

/** Where the painters are: fields show the page number and the page count. */
export interface RenderContext {
  /** As it is printed. */
  pageNumber: string;
  totalPages: number;
  section: "body" | "header" | "footer";
  /** Pixels. */
  contentWidth?: number;
  footnoteNumbers?: FootnoteNumbers;
}

/** All that the context lets a text show: the page's number, the page count, the numbers of notes. */
export const describeNumbers = ({ pageNumber, totalPages, footnoteNumbers }: RenderContext) =>
  JSON.stringify([pageNumber, totalPages, ...(footnoteNumbers ?? [])]);

export function getFieldText(
  field: FieldContent,
  context: Pick<RenderContext, "pageNumber" | "totalPages">,
): string {
  switch (field.fieldType) {
    case "PAGE":
      return context.pageNumber;
    case "NUMPAGES":
      return String(context.totalPages);
    case "DATE":
      return new Date().toLocaleDateString();
    case "TIME":
      return new Date().toLocaleTimeString();
    case "OTHER":
      return field.fallback;
  }
}
