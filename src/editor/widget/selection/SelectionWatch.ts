import type { EditorState } from "prosemirror-state";
import { resolveColor } from "../../../model/colors";
import type { BorderSpec, TabStop } from "../../../model/formatting";
import { formattingEquals } from "../../../model/formattingEquals";
import { getPageIndex } from "../../paged/geometry/coordinates";
import { findCaretRun } from "../../paged/geometry/findCaretRun";
import { cursorParagraphAttrs } from "../../schema/base/selectedParagraphs";
import { shownMarks } from "../../schema/marks/currentMarks";
import { hasSeveralSizes } from "../../schema/marks/fontSizes";
import { hasBullet, shownIndents } from "../../schema/paragraphs/listItems";
import { type ContextInTable, getTableContext } from "../../schema/tables/tableContext";
import { Subscribable } from "../../state/history/Subscribable";
import { extractSelectionState } from "../../state/selectionState";
import type { SelectionFormatting } from "../../ui/commands/selectionFormatting";
import type { OpenDocument } from "../OpenDocument";
import { getImageContext, type ImageContext } from "./imageContext";
import { toSelectionFormatting } from "./selectionFormatting";

/** What toolbar and rulers show of the selection. Indents are twips. */
interface SelectionSummary {
  readonly selectionFormatting: SelectionFormatting;
  readonly paragraphIndentLeft: number;
  readonly paragraphIndentRight: number;
  readonly paragraphFirstLineIndent: number;
  readonly paragraphHangingIndent: boolean;
  readonly paragraphTabs: readonly TabStop[] | null;
  /** Its `table` may have another text by now, but not other attributes. */
  readonly pmTableContext: ContextInTable | null;
  readonly pmImageContext: ImageContext | null;
  /** The page of the caret, from 1. */
  readonly currentPage: number;
  /** Where the buttons for the selected text belong, in pixels within the content element. */
  readonly floatingCommentBtn: { readonly top: number; readonly left: number } | null;
}

/** From the middle of the page column to the buttons, when no page tells where they belong. */
const DEFAULT_BUTTON_DISTANCE = 408;

/** Follows the selection. Runs at every key press, and publishes only what is different. */
export class SelectionWatch extends Subscribable<SelectionSummary> {
  /** The selection of the body text, also while the author is in a dialog or a header. */
  lastSelection: { readonly from: number; readonly to: number } | null = null;
  /** What the border buttons of a table draw. */
  borderSpec: BorderSpec = { style: "single", size: 4, color: { rgb: "000000" } };
  private reported: EditorState | null = null;

  constructor(private readonly openDocument: OpenDocument) {
    super({
      selectionFormatting: {},
      paragraphIndentLeft: 0,
      paragraphIndentRight: 0,
      paragraphFirstLineIndent: 0,
      paragraphHangingIndent: false,
      paragraphTabs: null,
      pmTableContext: null,
      pmImageContext: null,
      currentPage: 1,
      floatingCommentBtn: null,
    });
  }

  /** To be called when the selection or its place on the pages may be another one. */
  report = () => {
    const { openDocument } = this;
    const body = openDocument.getBodyView()?.state.selection;
    if (body) this.lastSelection = { from: body.from, to: body.to };
    const state = openDocument.getActiveEditorView()?.state;
    if (!state) {
      this.update({
        selectionFormatting: {},
        pmTableContext: null,
        pmImageContext: null,
        floatingCommentBtn: null,
      });
      return;
    }
    const place = { floatingCommentBtn: this.placeButtons(), currentPage: this.findPage() };
    if (state === this.reported) {
      this.update(place);
    } else {
      this.reported = state;
      const selectionState = extractSelectionState(state);
      this.update({ ...this.summarize(state, selectionState), ...place });
      openDocument.props.onSelectionChange?.(selectionState);
    }
  };

  /** They come back with the next selection. */
  hideButtons = () => this.update({ floatingCommentBtn: null });

  private summarize(
    state: EditorState,
    selectionState: ReturnType<typeof extractSelectionState>,
  ): Partial<SelectionSummary> {
    const { paragraphFormatting: paragraph } = selectionState;
    const table = getTableContext(state);
    if (table.isInTable && table.cellBorderColor) this.takeBorderColor(table.cellBorderColor);
    const attrs = cursorParagraphAttrs(state);
    const { numbering } = this.openDocument.getDocument().package;
    const indents = attrs && shownIndents(attrs, numbering);
    return {
      selectionFormatting: {
        ...toSelectionFormatting(
          selectionState,
          shownMarks(state),
          attrs && hasBullet(attrs, numbering),
        ),
        ...(hasSeveralSizes(state) && { fontSize: null }),
      },
      paragraphIndentLeft: indents?.indentLeft ?? 0,
      paragraphIndentRight: paragraph.indentRight ?? 0,
      paragraphFirstLineIndent: indents?.indentFirstLine ?? 0,
      paragraphHangingIndent: indents?.hangingIndent ?? false,
      paragraphTabs: paragraph.tabs ?? null,
      pmTableContext: table.isInTable ? table : null,
      pmImageContext: getImageContext(state),
    };
  }

  private takeBorderColor(color: NonNullable<BorderSpec["color"]>): void {
    const theme = this.openDocument.getDocument().package.theme ?? this.openDocument.props.theme;
    const rgb = color.rgb ?? resolveColor(color, theme).slice(1);
    this.borderSpec = { ...this.borderSpec, color: { rgb } };
  }

  /** Stays where it is while the selected text is not painted. */
  private placeButtons(): SelectionSummary["floatingCommentBtn"] {
    const { painting, contentElement, props, headerFooter } = this.openDocument;
    const pages = painting.getSnapshot()?.pagesContainer;
    const { from, to } = this.lastSelection ?? { from: 0, to: 0 };
    if (from === to || props.readOnly || headerFooter.getSnapshot()) return null;
    const run = pages && findFirstRun(pages, from);
    if (!run || !contentElement) return this.getSnapshot().floatingCommentBtn;
    const corner = contentElement.getBoundingClientRect();
    const page = pages.querySelector(".layout-page")?.getBoundingClientRect();
    return {
      top: run.getBoundingClientRect().top - corner.top,
      left: page ? page.right - corner.left : corner.width / 2 + DEFAULT_BUTTON_DISTANCE,
    };
  }

  private findPage(): number {
    const { pagedEditor, painting } = this.openDocument;
    const caret = pagedEditor?.getCaretPosition();
    if (caret) return caret.pageIndex + 1;
    const pages = painting.getSnapshot()?.pagesContainer;
    const run = pages && this.lastSelection && findFirstRun(pages, this.lastSelection.from);
    return run ? getPageIndex(run) + 1 : this.getSnapshot().currentPage;
  }

  private update(changes: Partial<SelectionSummary>): void {
    const before = this.getSnapshot();
    const after = { ...before, ...changes };
    if (!formattingEquals(comparable(before), comparable(after))) this.setSnapshot(after);
  }
}

/** Of what is selected. A selection never begins at the end of a line. */
const findFirstRun = (pages: HTMLElement, from: number) => findCaretRun(pages, from, true);

/** The text of a table says nothing to the toolbar, and there is much of it. */
const comparable = ({ pmTableContext: table, ...others }: SelectionSummary) => ({
  ...others,
  table: table && { ...table, table: table.table.attrs },
});
