/*
 * Decides whether the column beside the pages is open and builds the props with which the pages
 * show it. The hook starts the review's following of the document, draws one boolean from the
 * review's store and memoizes the overlay. The column inside that overlay subscribes to the same
 * store by itself, so a changed comment redraws the cards while the props of the pages stay the
 * same objects.
 */
import { useEffect, useMemo, useSyncExternalStore } from "react";
import type { Document } from "../../../model/document";
import type { PagedEditorProps } from "../../paged/pipeline/PagedEditorProps";
import type { DocxEditorProps } from "../DocxEditorProps";
import { useOpenDocument } from "../OpenDocument";
import { AddObjectCard } from "./AddObjectCard";
import { getLeastRootWidth, getPageWidth } from "./reviewColumn";
import { SelectionButtons } from "./SelectionButtons";
import { CommentsSidebar } from "./sidebar/CommentsSidebar";

type ColumnProps = Pick<
  PagedEditorProps,
  "commentsSidebarOpen" | "sidebarOverlay" | "scrollContainerRef" | "style"
>;

/** Keeps comments and tracked changes up to date, and gives the pages what stands beside them. */
export function useReviewColumn(
  document: Document,
  zoom: number,
  { readOnly = false, showComments = true, onAddObject }: DocxEditorProps,
): ColumnProps {
  const { review } = useOpenDocument();
  // biome-ignore lint/correctness/useExhaustiveDependencies: it says when there is something new.
  useEffect(() => review.follow(), [review, document]);
  // The snapshot is cut down to a boolean, so a change in the store renders the caller again only
  // when the column opens or closes. A comment being added or a form for a new object opens it
  // even when `showComments` is false.
  const isOpen = useSyncExternalStore(review.subscribe, () => {
    const { showCommentsSidebar, isAddingComment, newObject } = review.getSnapshot();
    return (showCommentsSidebar && showComments) || isAddingComment || newObject !== null;
  });
  // Only the presence of the handler counts here. A host that passes a new function at each render
  // would otherwise defeat the memo below.
  const canAddObject = onAddObject !== undefined;
  const pageWidth = getPageWidth(document, zoom);
  // The pages are drawn again when one of these is another object.
  return useMemo(() => {
    // F6 leads to the buttons for the selected words before all other cards.
    const sidebarOverlay = (
      <>
        {!readOnly && <SelectionButtons canAddObject={canAddObject} />}
        {isOpen && <ReviewColumn {...{ pageWidth, readOnly }} />}
      </>
    );
    const column = { scrollContainerRef: review.editorContainerRef, sidebarOverlay };
    // A closed column sets no least width, but the overlay still brings the selection buttons
    // unless the editor is read-only.
    if (!isOpen) return column;
    const style = { minWidth: getLeastRootWidth(pageWidth) };
    return { ...column, commentsSidebarOpen: true, style };
  }, [isOpen, review, pageWidth, readOnly, canAddObject]);
}

function ReviewColumn({ pageWidth, readOnly }: { pageWidth: number; readOnly: boolean }) {
  const openDocument = useOpenDocument();
  const { review, painting } = openDocument;
  const { newObject, ...shown } = useSyncExternalStore(review.subscribe, review.getSnapshot);
  // When read-only, the sidebar gets none of these props, rather than functions that do nothing.
  const actions = readOnly
    ? {}
    : {
        onCommentReply: review.reply,
        onCommentResolve: review.resolveComment,
        onCommentDelete: review.deleteComment,
        onNewCommentChange: review.writeComment,
        onReplyDraftChange: review.writeReply,
        onAddComment: review.addComment,
        onCancelAddComment: review.cancelComment,
        onAcceptChange: review.acceptChange,
        onRejectChange: review.rejectChange,
        onTrackedChangeReply: review.replyToChange,
      };
  // The key gives each new object a fresh form, so nothing typed for the one before stays.
  // `onAddObject` is read from the props at the moment of adding, and the async wrapper turns a
  // plain result or a thrown error into a promise.
  return (
    <>
      {newObject && (
        <AddObjectCard
          key={newObject.id}
          initialName={newObject.name}
          top={newObject.yPosition}
          pageWidth={pageWidth}
          onAdd={async (...object) => openDocument.props.onAddObject?.(...object)}
          onClose={() => review.closeObject(newObject.id)}
        />
      )}
      {shown.showCommentsSidebar && (
        <CommentsSidebar
          comments={shown.comments}
          unmarkedComments={shown.unmarkedComments}
          trackedChanges={shown.trackedChanges}
          isAddingComment={shown.isAddingComment}
          addCommentYPosition={shown.addCommentYPosition}
          newComment={shown.newComment}
          objectFormId={newObject?.id}
          replyDraft={shown.replyDraft}
          pageWidth={pageWidth}
          editorContainerRef={review.editorContainerRef}
          subscribeToPainting={painting.subscribe}
          {...actions}
        />
      )}
    </>
  );
}
