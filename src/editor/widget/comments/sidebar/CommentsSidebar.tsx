/*
 * Shows the column of cards beside the pages and holds what they share: which single card is open,
 * and the drafts of a new comment and of a reply. Comments and tracked changes go through
 * useCardPlaces, which looks for the height of their words and returns `tops`; a comment or change
 * without an entry there gets no card. A new card is first drawn unseen, then measured, then
 * placed. Clicks on the text and on the cards both end in expandedCard, while changes to the
 * document are left to the callbacks in the props.
 */
import "./CommentsSidebar.css";
import { type RefObject, useEffect, useMemo, useRef, useState } from "react";
import type { Comment } from "../../../../model/document";
import { cn } from "../../../../ui/cn";
import { keepFocus } from "../../../../ui/keepFocus";
import type { TrackedChangeEntry } from "../extractTrackedChanges";
import { getColumnStyle } from "../reviewColumn";
import { CommentCard } from "./CommentCard";
import { commentCardId, listChangeCards, NEW_COMMENT_CARD } from "./cardPlaces";
import { keepKeys } from "./keepKeys";
import { NewCommentBox } from "./NewCommentBox";
import { Replies } from "./Replies";
import { type ReplyDraft, ReplySection } from "./ReplySection";
import { placeAt } from "./SideCard";
import { type SettleChange, TrackedChangeCard } from "./TrackedChangeCard";
import { type SubscribeToPainting, useCardPlaces } from "./useCardPlaces";
import { useClicksOnText } from "./useClicksOnText";

interface CommentsSidebarProps {
  /** With the replies. */
  comments: readonly Comment[];
  /** Where the blocks begin to which comments belong that no text shows. */
  unmarkedComments?: ReadonlyMap<number, number>;
  trackedChanges: readonly TrackedChangeEntry[];
  onCommentClick?: (id: number) => void;
  /** What has been written of a reply. Here and below, an owner that gives none leaves it to the sidebar. */
  replyDraft?: ReplyDraft | null;
  onReplyDraftChange?: (draft: ReplyDraft | null) => void;
  onCommentReply?: (id: number, text: string) => void;
  onCommentResolve?: (id: number) => void;
  onCommentDelete?: (id: number) => void;
  /** What has been written of a new comment. */
  newComment?: string;
  onNewCommentChange?: (text: string) => void;
  onAddComment?: (text: string) => void;
  onCancelAddComment?: () => void;
  onAcceptChange?: SettleChange;
  onRejectChange?: SettleChange;
  onTrackedChangeReply?: (revisionId: number, text: string) => void;
  topOffset?: number;
  showResolved?: boolean;
  isAddingComment?: boolean;
  addCommentYPosition?: number | null;
  /** Of the form for a story object that stands in the same column. */
  objectFormId?: number | undefined;
  /** As it is on the screen. */
  pageWidth?: number;
  /** The root element of the pages, which also holds the sidebar. */
  editorContainerRef?: RefObject<HTMLElement | null>;
  subscribeToPainting?: SubscribeToPainting;
}

/** The comments and tracked changes as notes beside the pages, each at the height of its words. */
export function CommentsSidebar(props: CommentsSidebarProps) {
  const { comments, trackedChanges, editorContainerRef } = props;
  const { isAddingComment = false, showResolved = false, pageWidth = 816, topOffset = 0 } = props;
  const [expandedCard, setExpandedCard] = useState<string | null>(null);
  // Depends on expandedCard as well as on the list: opening a resolved comment brings its card in,
  // and closing it takes the card out again unless showResolved is set.
  const visibleComments = useMemo(
    () =>
      comments.filter(({ id, parentId, done }) => {
        // A resolved one is still there for whoever clicks on its words.
        const isShown = !done || showResolved || commentCardId(id) === expandedCard;
        // The loose comparison takes null and undefined alike as "not a reply". Replies get no
        // card of their own; showThread puts them on the card they answer.
        return parentId == null && isShown;
      }),
    [comments, showResolved, expandedCard],
  );
  const [newComment, writeComment] = useDraft(props.newComment, props.onNewCommentChange, "");
  const [replyDraft, writeReply] = useDraft(props.replyDraft, props.onReplyDraftChange, null);
  // Closes the card first, since an expanded card stays visible even when its comment is done.
  // Left open, it would remain in the column after being resolved.
  const resolve = (id: number) => {
    setExpandedCard(null);
    props.onCommentResolve?.(id);
  };
  // Holds the card ids that useCardPlaces also derives from the same list, so a lookup in `tops`
  // finds them. Two changes with revision 7 become tc-7-0 and tc-7-1.
  const changeCards = listChangeCards(trackedChanges);
  const column = useRef<HTMLElement>(null);
  const { tops, isSettled } = useCardPlaces(column, {
    comments: visibleComments,
    unmarkedComments: props.unmarkedComments,
    trackedChanges,
    editorContainerRef,
    subscribeToPainting: props.subscribeToPainting,
    newCommentTarget: isAddingComment ? (props.addCommentYPosition ?? 0) : null,
    objectFormId: props.objectFormId,
    expandedCard,
  });
  useClicksOnText(editorContainerRef, ({ commentId, changePos = -1 }) => {
    // The words may bear the mark of a reply.
    const clicked = comments.find(({ id }) => id === commentId);
    // A reply leads to the thread it belongs to: for a reply with id 5 and parentId 2 this is 2.
    // For a comment that starts a thread, or an id that is not in the list, it is the clicked id
    // itself.
    const threadId = clicked?.parentId ?? commentId;
    // For a reply to a tracked change, parentId is a revision id. That number may also be the id
    // of some comment, so answersChange has to be checked before the number is looked up among the
    // comments.
    const isComment = !clicked?.answersChange && comments.some(({ id }) => id === threadId);
    if (isComment && threadId !== undefined) {
      setExpandedCard(commentCardId(threadId));
      props.onCommentClick?.(threadId);
      return;
    }
    // The end of a change is exclusive: one from 10 to 14 is hit at 10 to 13, but not at 14. The
    // default position of -1 lies before every range and so hits none.
    const changed = changeCards.find(({ change: { revisionId, from, to } }) =>
      clicked?.answersChange ? revisionId === threadId : from <= changePos && changePos < to,
    );
    // A click that hits neither a comment nor a change closes the open card.
    setExpandedCard(changed?.cardId ?? null);
  });

  // In a small window the box for a new comment can lie beyond its edge.
  const hasPlacedBox = tops.get(NEW_COMMENT_CARD) !== undefined;
  // Runs on mounting and whenever the box gains or loses its place, not each time it moves. Before
  // the box is placed, the column itself is brought into view. "nearest" leaves the view alone
  // when the element is already visible.
  useEffect(() => {
    const box = hasPlacedBox ? column.current?.querySelector(".docx-new-comment") : column.current;
    box?.scrollIntoView({ block: "nearest", inline: "nearest" });
  }, [hasPlacedBox]);

  // A null draft means that the reply was sent or cancelled. Its field then closes, so the
  // keyboard goes back to the editor, without scrolling the pages.
  const changeReply = (next: ReplyDraft | null) => {
    writeReply(next);
    if (!next) editorContainerRef?.current?.focus({ preventScroll: true }); // and so the text
  };
  // Holds what comment and change cards have in common. As expandedCard is a single id, opening
  // one card closes the other.
  const describeCard = (cardId: string) => ({
    cardId,
    top: tops.get(cardId),
    isExpanded: cardId === expandedCard,
    onToggle: () => setExpandedCard(cardId === expandedCard ? null : cardId),
  });
  // Ids of comments and of revisions are separate series that may overlap, so a reply must match
  // both the id and the kind of thing it answers. Without the second test, replies to revision 3
  // would also appear under comment 3.
  const showThread = ({ id, isExpanded, isOfChange = false, onReply }: Thread) => (
    <>
      <Replies
        isExpanded={isExpanded}
        replies={comments.filter(
          ({ parentId, answersChange = false }) => parentId === id && answersChange === isOfChange,
        )}
      />
      {isExpanded && onReply && (
        <ReplySection
          parentId={id}
          draft={replyDraft}
          onDraftChange={changeReply}
          onSubmit={onReply}
        />
      )}
    </>
  );

  // Counts the comments and changes themselves rather than the cards drawn, so the notice does not
  // appear merely because their pages are not painted at the moment.
  const isEmpty = visibleComments.length + trackedChanges.length === 0 && !isAddingComment;
  return (
    <aside
      ref={column}
      aria-label="Comments and changes"
      className={cn("docx-comments-sidebar", isSettled && "docx-comments-sidebar--settled")}
      style={{ ...getColumnStyle(pageWidth), top: topOffset }}
      onMouseDown={(event) => {
        keepFocus(event);
        event.stopPropagation();
      }}
      onKeyDown={keepKeys}
    >
      {isEmpty && <p className="docx-no-comments">No comments or changes yet.</p>}
      {isAddingComment && (
        <div
          className="docx-side-card docx-side-card--open docx-new-comment"
          data-card-id={NEW_COMMENT_CARD}
          style={placeAt(tops.get(NEW_COMMENT_CARD))}
        >
          <NewCommentBox
            text={newComment}
            onChange={writeComment}
            onSubmit={props.onAddComment}
            onCancel={props.onCancelAddComment}
          />
        </div>
      )}
      {visibleComments.map((comment) => {
        const card = describeCard(commentCardId(comment.id));
        // Asks for the entry and not for its value: an entry with an undefined top is a card still
        // to be measured, and it must be drawn, though transparent, to get a height.
        if (!tops.has(card.cardId)) return null;
        // The owner is told of the comment when its card closes as well as when it opens.
        const toggle = () => {
          card.onToggle();
          props.onCommentClick?.(comment.id);
        };
        return (
          <CommentCard
            key={card.cardId}
            {...card}
            onToggle={toggle}
            comment={comment}
            onResolve={props.onCommentResolve && !comment.done ? resolve : undefined}
            onDelete={props.onCommentDelete}
          >
            {showThread({
              id: comment.id,
              isExpanded: card.isExpanded,
              onReply: comment.done ? undefined : props.onCommentReply,
            })}
          </CommentCard>
        );
      })}
      {changeCards.map(({ cardId, change }) => {
        const card = describeCard(cardId);
        if (!tops.has(card.cardId)) return null;
        return (
          <TrackedChangeCard
            key={card.cardId}
            {...card}
            change={change}
            onAccept={props.onAcceptChange}
            onReject={props.onRejectChange}
          >
            {showThread({
              id: change.revisionId,
              isExpanded: card.isExpanded,
              isOfChange: true,
              onReply: props.onTrackedChangeReply,
            })}
          </TrackedChangeCard>
        );
      })}
    </aside>
  );
}

/** Keeps what is being written, unless the owner does, for whom it outlives the sidebar. */
function useDraft<T>(kept: T | undefined, onChange: ((draft: T) => void) | undefined, empty: T) {
  // Written to even when the owner keeps the draft, but read only while the owner's value is
  // undefined.
  const [own, setOwn] = useState(empty);
  const write = (draft: T) => {
    setOwn(draft);
    onChange?.(draft);
  };
  // Only undefined means that the owner keeps nothing. A null reply draft or an empty comment text
  // from the owner is a value and wins over the local one.
  return [kept === undefined ? own : kept, write] as const;
}

interface Thread {
  /** Of the comment or the tracked change that is answered. */
  id: number;
  isExpanded: boolean;
  isOfChange?: boolean;
  onReply: ((parentId: number, text: string) => void) | undefined;
}
