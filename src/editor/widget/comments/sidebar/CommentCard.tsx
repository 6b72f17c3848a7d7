/*
 * Draws the card of one comment: its author, date and text, then the children that the caller
 * passes in, all inside a SideCard, which does the opening and closing. The buttons to resolve and
 * to delete show only on an expanded card and only when their handler is given, so a caller
 * withholds an action by passing undefined.
 */
import type { ReactNode } from "react";
import type { Comment } from "../../../../model/document";
import { IconButton } from "../../../../ui/IconButton";
import { MaterialSymbol } from "../../../../ui/icons/MaterialSymbol";
import { MenuButton } from "../../../../ui/menu/MenuButton";
import { CardHeader } from "./CardHeader";
import { CommentText } from "./CommentText";
import { type CardPlace, SideCard } from "./SideCard";

interface CommentCardProps extends CardPlace {
  comment: Comment;
  isExpanded: boolean;
  onToggle: () => void;
  onResolve: ((id: number) => void) | undefined;
  onDelete: ((id: number) => void) | undefined;
  /** The replies, and the field for another one. */
  children: ReactNode;
}

export function CommentCard(props: CommentCardProps) {
  // What stays in `card` is cardId, top and onToggle, which SideCard needs unchanged. isExpanded
  // is taken out because the buttons depend on it too, so it has to be passed on by name.
  const { comment, isExpanded, onResolve, onDelete, children, ...card } = props;
  const { id, author, date, content, done } = comment;
  return (
    <SideCard
      {...card}
      isExpanded={isExpanded}
      commentId={id}
      label={`Comment by ${author || "Unknown"}`}
      className={done ? "docx-comment-card docx-comment-card--done" : "docx-comment-card"}
    >
      <CardHeader author={author} date={date}>
        {isExpanded && onResolve && (
          <IconButton label="Resolve" onClick={() => onResolve(id)}>
            <MaterialSymbol name="check" size={20} />
          </IconButton>
        )}
        {isExpanded && onDelete && (
          <MenuButton
            label="More options"
            icon="more_vert"
            items={[{ label: "Delete", isDangerous: true, onClick: () => onDelete(id) }]}
          />
        )}
      </CardHeader>
      <CommentText content={content} />
      {children}
    </SideCard>
  );
}
