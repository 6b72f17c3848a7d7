import { DOMParser, type Slice } from "prosemirror-model";
import type { DirectEditorProps } from "prosemirror-view";
import { mapNodes } from "../../schema/base/mapNodes";
import { clipboardParser, createClipboardSerializer } from "../../schema/clipboard";
import { editingProps, readPastedHtml } from "../../schema/editingProps";
import { copyAsPlainText } from "../../schema/input/plainTextOf";
import { schema } from "../../schema/schema";

/** The browser writes it before what it copies itself: from a page where the text was changed, for instance. */
const COPIED_ELSEWHERE = /^<meta charset/;

/**
 * Keeps what was copied last in a view. As long as just that stands in the clipboard it is pasted there as it
 * was: to read a long book from its HTML takes a second.
 */
export class KeptCopy {
  private slice: Slice | null = null;
  private hasSameWords = false;
  private pasted: Slice | null = null;
  private readonly serializer = createClipboardSerializer();

  /** To be called when `slice` is about to be written for the clipboard. */
  keep(slice: Slice): void {
    this.slice = slice;
  }

  /** Its text comes from a document that is no longer open. */
  forget(): void {
    this.slice = null;
  }

  readonly props: Partial<DirectEditorProps> = {
    clipboardSerializer: this.serializer,
    clipboardParser: new KeptCopyParser(() => {
      const { pasted } = this;
      this.pasted = null;
      return pasted;
    }),
    handleDOMEvents: {
      ...editingProps.handleDOMEvents,
      paste: (_view, { clipboardData }) => {
        const words = clipboardData?.getData("text/plain").replaceAll("\r\n", "\n");
        this.hasSameWords =
          this.slice !== null && words === copyAsPlainText(this.slice.content, "\n");
        return false;
      },
    },
    transformPastedHTML: (html) => {
      const { slice, hasSameWords } = this;
      this.hasSameWords = false;
      const isKept = hasSameWords && this.serializer.hasWritten(html);
      if (!slice || !isKept || COPIED_ELSEWHERE.test(html)) return readPastedHtml(html);
      // Each node stands in a text only once.
      this.pasted = mapNodes(slice, (node) =>
        node.isLeaf ? node : node.type.create(node.attrs, node.content, node.marks),
      );
      // From this the toolkit reads how the slice begins and ends.
      return `<p data-pm-slice="${slice.openStart} ${slice.openEnd} []"></p>`;
    },
  };
}

class KeptCopyParser extends DOMParser {
  constructor(private readonly takePasted: () => Slice | null) {
    super(schema, clipboardParser.rules);
  }

  override parseSlice(...args: Parameters<DOMParser["parseSlice"]>): Slice {
    return this.takePasted() ?? super.parseSlice(...args);
  }
}
