import { BaseKeymapExtension } from "./baseKeymap";
import {
  AllCapsExtension,
  BoldExtension,
  ItalicExtension,
  SmallCapsExtension,
  StrikeExtension,
  SubscriptExtension,
  SuperscriptExtension,
  UnderlineExtension,
} from "./characterMarks";
import { DropCursorExtension } from "./dropCursor";
import {
  CharacterSpacingExtension,
  EmbossExtension,
  EmphasisMarkExtension,
  ImprintExtension,
  TextOutlineExtension,
  TextShadowExtension,
} from "./effectMarks";
import type { EditorExtension } from "./extension";
import { FieldExtension } from "./fieldNode";
import {
  FontFamilyExtension,
  FontSizeExtension,
  HighlightExtension,
  TextColorExtension,
} from "./fontMarks";
import { HistoryExtension } from "./history";
import { ImageDragExtension } from "./imageDrag";
import { ImageExtension } from "./imageNode";
import { ListExtension } from "./listExtension";
import { MathExtension } from "./mathNode";
import { ParagraphExtension } from "./paragraphNode";
import {
  DocExtension,
  HardBreakExtension,
  HorizontalRuleExtension,
  PageBreakExtension,
  TabExtension,
  TextExtension,
} from "./plainNodes";
import {
  CommentExtension,
  DeletionExtension,
  FootnoteRefExtension,
  HyperlinkExtension,
  InsertionExtension,
} from "./referenceMarks";
import { SdtExtension } from "./sdtNode";
import { SelectionTrackerExtension, type SelectionTrackerOptions } from "./selectionTracker";
import { ShapeExtension } from "./shapeNode";
import { createTableExtensions } from "./tableNodes";
import { TextBoxExtension } from "./textBoxNode";

export interface StarterKitOptions extends SelectionTrackerOptions {
  /** Names of extensions to leave out; "table" stands for all that tables need. */
  disable?: readonly string[];
  historyDepth?: number;
  historyNewGroupDelay?: number;
}

/** All extensions of the editor. Their order is that of the schema's types and of the plug-ins. */
export function createStarterKit(options: StarterKitOptions = {}): EditorExtension[] {
  const { disable = [], historyDepth, historyNewGroupDelay, onSelectionChange } = options;
  const kit: Record<string, () => EditorExtension | EditorExtension[]> = {
    doc: DocExtension,
    text: TextExtension,
    paragraph: ParagraphExtension,
    history: () => HistoryExtension({ depth: historyDepth, newGroupDelay: historyNewGroupDelay }),
    bold: BoldExtension,
    italic: ItalicExtension,
    underline: UnderlineExtension,
    strike: StrikeExtension,
    textColor: TextColorExtension,
    highlight: HighlightExtension,
    fontSize: FontSizeExtension,
    fontFamily: FontFamilyExtension,
    superscript: SuperscriptExtension,
    subscript: SubscriptExtension,
    hyperlink: HyperlinkExtension,
    allCaps: AllCapsExtension,
    smallCaps: SmallCapsExtension,
    footnoteRef: FootnoteRefExtension,
    characterSpacing: CharacterSpacingExtension,
    emboss: EmbossExtension,
    imprint: ImprintExtension,
    textShadow: TextShadowExtension,
    emphasisMark: EmphasisMarkExtension,
    textOutline: TextOutlineExtension,
    comment: CommentExtension,
    insertion: InsertionExtension,
    deletion: DeletionExtension,
    hardBreak: HardBreakExtension,
    tab: TabExtension,
    image: ImageExtension,
    textBox: TextBoxExtension,
    shape: ShapeExtension,
    imageDrag: ImageDragExtension,
    dropCursor: DropCursorExtension,
    horizontalRule: HorizontalRuleExtension,
    pageBreak: PageBreakExtension,
    field: FieldExtension,
    sdt: SdtExtension,
    math: MathExtension,
    table: createTableExtensions,
    list: ListExtension,
    baseKeymap: BaseKeymapExtension,
    selectionTracker: () => SelectionTrackerExtension({ onSelectionChange }),
  };
  return Object.entries(kit)
    .filter(([name]) => !disable.includes(name))
    .flatMap(([, make]) => make());
}
