/*
 * Joins the document editor with the analysis of one book: the overlays, spelling, clipboard,
 * story pages and the windows beside the pages. The editor hands up its view when it is ready;
 * held in state, the view then reaches the hooks and effects that were given undefined before.
 * `painting` is filled whenever the pages have been rendered, and is shared with the story pages
 * and the word cards. The component has to be mounted inside the provider of the analysis data,
 * from which it and its windows read.
 */
import "./InnerAnalysisEditor.css";
import type { EditorView } from "prosemirror-view";
import { type RefObject, useEffect, useMemo, useState } from "react";
import type { CursorEffectsConfig } from "../../editor/paged/pipeline/cursorEffectsConfig";
import type { CaretShape } from "../../editor/paged/pipeline/PagedEditorProps";
import { DocxEditor } from "../../editor/widget/DocxEditor";
import type { DocxEditorHandle } from "../../editor/widget/DocxEditorHandle";
import type { AddObject } from "../../editor/widget/DocxEditorProps";
import { Painting } from "../../editor/widget/OpenDocument";
import { PluginHost } from "../../editor/widget/plugins/PluginHost";
import type { BookRecord } from "../../services/records/bookRecord";
import type { UserEmail } from "../../services/records/userProfile";
import { cn } from "../../ui/cn";
import { useAnalysisData } from "../analysis/AnalysisData";
import { TensionArcWindow } from "../extras/tension/TensionArcWindow";
import { redrawUnsettled } from "../overlays/boxes/PaintedPages";
import { PovWindow } from "../pointOfView/PovWindow";
import type { StoryPages } from "../storyPages/StoryPages";
import { StoryPagesContext } from "../storyPages/useStoryPages";
import { BACKGROUND_PLUGINS } from "./editorPlugins";
import { ToolbarExtras } from "./ToolbarExtras";
import { unsentCommentsOf } from "./unsentComments";
import { useActivePlugins } from "./useActivePlugins";
import { useClipboard } from "./useClipboard";
import { useOverlayData } from "./useOverlayData";
import { useSpelling } from "./useSpelling";
import { useWritingSession } from "./useWritingSession";
import { WordCards } from "./WordCards";

/**
 * The memoised editor below depends on the props object as a whole, so a parent that renders this
 * with new props has the editor's element built again.
 */
export interface InnerAnalysisEditorProps {
  book: BookRecord;
  docxEditorRef: RefObject<DocxEditorHandle | null>;
  docxEditBuffer: ArrayBuffer;
  onEditorDirty: () => void;
  /** Gives what says later whether the text is still the same. Without it, it never is. */
  rememberText?: () => () => boolean;
  onSelectionChange: () => void;
  onAddObject: AddObject;
  writingIntelligenceEnabled?: boolean;
  onToggleWritingIntelligence: () => void;
  storyPages: StoryPages;
  token: string | null;
  userEmail: UserEmail;
  /** That of the dictionary. */
  language?: string;
  cursorEffectsConfig: CursorEffectsConfig | null;
  caretShape: CaretShape;
  spellCheckPaused?: boolean;
  clipboardHistoryEnabled?: boolean;
  onToggleClipboardHistory: () => void;
  /** Nothing but the pages, and the panels at their right. */
  isFocusMode?: boolean;
  authorName?: string;
}

/** The editor with every plug-in, and the book's analysis in them. */
export function InnerAnalysisEditor(props: InnerAnalysisEditorProps) {
  const { book, token, userEmail, language, storyPages } = props;
  const { writingIntelligenceEnabled = false, clipboardHistoryEnabled = false } = props;
  const { spellCheckPaused = false, isFocusMode = false } = props;
  const [editorView, setEditorView] = useState<EditorView>();
  // Made once by the state's initializer and never replaced: as a dependency it sets off no
  // effect, and those who hold it see each new rendering through the same object.
  const [painting] = useState(() => new Painting());
  // The list must stay the same object while neither flag changes: each new one makes the effect
  // below dispatch an empty transaction.
  const plugins = useActivePlugins({
    isWritingIntelligenceOn: writingIntelligenceEnabled,
    isFocusMode,
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: new plug-ins are to look at the text.
  useEffect(() => editorView?.dispatch(editorView.state.tr), [editorView, plugins]);
  useOverlayData(editorView);
  // A new list, like a new view, ends the following of the pages and starts it again: what
  // `follow` returns serves as the effect's cleanup.
  const { entityList } = useAnalysisData().entities;
  useEffect(
    () => editorView && storyPages.follow({ view: editorView, painting, entities: entityList }),
    [storyPages, editorView, painting, entityList],
  );
  useSpelling(editorView, { language, isPaused: spellCheckPaused });
  useWritingSession({ isOn: writingIntelligenceEnabled, bookId: book.id, token, userEmail });
  // One function for copying and cutting. It is a dependency of the memoised editor, so a new one
  // builds that element again.
  const recordCopy = useClipboard(editorView, clipboardHistoryEnabled);

  // Tied to the id and not to the record, which changes while the same book stays open.
  const unsentComments = useMemo(() => unsentCommentsOf(book.id), [book.id]);

  // The analysis and its switches change more often than the props, and the editor need not know.
  const editor = useMemo(() => {
    // One flag for all the tools: in focus mode the toolbar, ruler, zoom, page numbers, page
    // navigation and comments go together.
    const hasTools = !props.isFocusMode;
    return (
      <DocxEditor
        ref={props.docxEditorRef}
        documentBuffer={props.docxEditBuffer}
        author={props.authorName || "User"}
        showToolbar={hasTools}
        showRuler={hasTools}
        showZoomControl={hasTools}
        showPageNumbers={hasTools}
        enablePageNavigation={hasTools}
        showComments={hasTools}
        onChange={props.onEditorDirty}
        onSelectionChange={props.onSelectionChange}
        onEditorViewReady={setEditorView}
        onRenderedDomContextReady={(context) => {
          // The new context is stored first, so that whatever the redrawing sets off finds the
          // current pages in `painting`.
          painting.show(context);
          redrawUnsettled(context.pagesContainer);
        }}
        unsentComments={unsentComments}
        onAddObject={props.onAddObject}
        cursorEffectsConfig={props.cursorEffectsConfig}
        caretShape={props.caretShape}
        onCopy={recordCopy}
        onCut={recordCopy}
        style={{ width: "100%", height: "100%" }}
        toolbarExtra={<ToolbarExtras {...props} editorView={editorView} />}
      />
    );
  }, [props, editorView, painting, recordCopy, unsentComments]);
  // While `editor` is the same element, React can skip it when only the analysis has changed. It
  // is built anew when the view arrives, because the toolbar's extras need the view.
  return (
    <div className={cn("analysis-editor", isFocusMode && "analysis-editor--focused")}>
      <StoryPagesContext value={storyPages}>
        <PluginHost plugins={plugins} backgroundPlugins={BACKGROUND_PLUGINS}>
          {editor}
        </PluginHost>
        <WordCards editorView={editorView} painting={painting} />
      </StoryPagesContext>
      <TensionArcWindow />
      <PovWindow />
    </div>
  );
}
