/*
 * Gives each state of the widget the same outer element and style sheet, with the state as a
 * class: view "error" adds docx-editor-error, no view adds none.
 */
import "./DocxEditor.css";
import type { ReactNode } from "react";
import { cn } from "../../ui/cn";
import type { DocxEditorProps } from "./DocxEditorProps";

interface EditorRootProps extends Pick<DocxEditorProps, "className" | "style"> {
  /** What stands in place of the document. */
  view?: "loading" | "error" | "empty";
  children?: ReactNode;
}

/**
 * Callers may spread all props of the widget into it; whatever is not named here is dropped.
 */
export const EditorRoot = ({ view, className, style, children }: EditorRootProps) => (
  <div
    className={cn("hv-root docx-editor", view && `docx-editor-${view}`, className)}
    style={style}
    data-testid="docx-editor"
  >
    {children}
  </div>
);
