/*
 * Puts together the list of extensions from which an editor's schema and plug-ins are built. A
 * table of named factories is filtered by the names to leave out, and the remaining factories are
 * called in the order in which they are written. Options for the history and the selection tracker
 * are passed on to those two.
 */
import type { EditorExtension } from "./base/extension";
import { BaseKeymapExtension } from "./input/baseKeymap";
import { DropCursorExtension } from "./input/dropCursor";
import { HistoryExtension } from "./input/history";
import { ListExtension } from "./input/listExtension";
import { SelectionTrackerExtension, type SelectionTrackerOptions } from "./input/selectionTracker";
import {
  AllCapsExtension,
  BoldExtension,
  ItalicExtension,
  SmallCapsExtension,
  StrikeExtension,
  SubscriptExtension,
  SuperscriptExtension,
  UnderlineExtension,
} from "./marks/characterMarks";
import {
  CharacterSpacingExtension,
  EmbossExtension,
  EmphasisMarkExtension,
  ImprintExtension,
  TextOutlineExtension,
  TextShadowExtension,
} from "./marks/effectMarks";
import {
  FontFamilyExtension,
  FontSizeExtension,
  HighlightExtension,
  TextColorExtension,
} from "./marks/fontMarks";
import {
  CommentExtension,
  DeletionExtension,
  FootnoteRefExtension,
  HyperlinkExtension,
  InsertionExtension,
} from "./marks/referenceMarks";
import { FieldExtension } from "./nodes/fieldNode";
import { ImageDragExtension } from "./nodes/imageDrag";
import { ImageExtension } from "./nodes/imageNode";
import { MathExtension } from "./nodes/mathNode";
import { ObjectExtension } from "./nodes/objectNode";
import {
  DocExtension,
  HardBreakExtension,
  HorizontalRuleExtension,
  PageBreakExtension,
  TabExtension,
  TextExtension,
} from "./nodes/plainNodes";
import { SdtExtension } from "./nodes/sdtNode";
import { ShapeExtension } from "./nodes/shapeNode";
import { TextBoxExtension } from "./nodes/textBoxNode";
import { ParagraphExtension } from "./paragraphs/paragraphNode";
import { createTableExtensions } from "./tables/tableNodes";

/**
 * The names in disable are the keys of the kit below, such as "textColor", and an unknown name has
 * no effect. ProseMirror cannot build a schema without "doc" and "text", nor one in which a
 * content expression names a missing node, so such entries can be left out only if nothing in the
 * schema needs them.
 */
export interface StarterKitOptions extends SelectionTrackerOptions {
  /** Names of extensions to leave out; "table" stands for all that tables need. */
  disable?: readonly string[];
  /**
   * Reaches the history extension as depth.
   */
  historyDepth?: number;
  /**
   * Reaches the history extension as newGroupDelay.
   */
  historyNewGroupDelay?: number;
}

/** All extensions of the editor. Their order is that of the schema's types and of the plug-ins. */
export function createStarterKit(options: StarterKitOptions = {}): EditorExtension[] {
  const { disable = [], historyDepth, historyNewGroupDelay, onSelectionChange } = options;
  // The values are functions, so an extension that is left out is never created. The order of the
  // keys matters: ProseMirror ranks marks by their order in the schema, which decides how they
  // nest, and offers an event to the plug-ins in turn until one handles it. A new entry therefore
  // needs its place chosen, not just added at the end.
  const kit: Record<string, () => EditorExtension | EditorExtension[]> = {
    doc: DocExtension,
    text: TextExtension,
    paragraph: ParagraphExtension,
    // Wrapped because the option names differ. Options that were not given arrive as undefined.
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
    object: ObjectExtension,
    table: createTableExtensions,
    list: ListExtension,
    baseKeymap: BaseKeymapExtension,
    selectionTracker: () => SelectionTrackerExtension({ onSelectionChange }),
  };
  // Object.entries keeps the written order for these keys. flatMap is needed because a factory may
  // return several extensions, as the one for tables can; they then stand in the list at the place
  // of their entry.
  return Object.entries(kit)
    .filter(([name]) => !disable.includes(name))
    .flatMap(([, make]) => make());
}
