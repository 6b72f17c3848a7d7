import type { CSSProperties, ReactNode } from "react";
import { cn } from "../../../../ui/cn";
import { formatDate, getAvatarColor, getInitials } from "./people";

interface CardHeaderProps {
  author: string;
  /** What the avatar is made from when there is no author. */
  nameless?: string;
  date: string | null | undefined;
  isReply?: boolean;
  /** What can be done, at the right. */
  children?: ReactNode;
}

/** Who wrote it, and when. */
export function CardHeader(props: CardHeaderProps) {
  const { author, nameless = "U", date, isReply = false, children } = props;
  const avatarName = author || nameless;
  const color: CSSProperties & Record<"--avatar", string | undefined> = {
    "--avatar": getAvatarColor(avatarName),
  };
  return (
    <header>
      <span
        className={cn("docx-avatar", isReply && "docx-avatar--small")}
        style={color}
        aria-hidden="true"
      >
        {getInitials(avatarName)}
      </span>
      <div>
        <b>{author || "Unknown"}</b>
        {date && <small>{formatDate(date)}</small>}
      </div>
      {children}
    </header>
  );
}
