/*
 * Draws one chat message, with the entry names in it as buttons. splitAtNames cuts the text into
 * pieces; a piece with an entry hands that entry to onLink when pressed, and the others stay plain
 * text. Only answers offer the button that passes the message to onSave.
 */
import type { CodexMessage } from "../../../services/records/codex";
import { LinkButton } from "../../../ui/LinkButton";
import type { CodexEntry } from "../entries/CodexEntry";
import { splitAtNames } from "./entityLinks";

interface ChatMessageBubbleProps {
  message: CodexMessage;
  entries: readonly CodexEntry[];
  onLink: (entry: CodexEntry) => void;
  onSave: (message: CodexMessage) => void;
}

export function ChatMessageBubble({ message, entries, onLink, onSave }: ChatMessageBubbleProps) {
  const { role, content, timestamp } = message;
  // Whatever is not from the user is shown as the Codex's.
  const isOwn = role === "user";
  const time = new Date(timestamp).toLocaleTimeString([], { hour: "2-digit", minute: "2-digit" });
  return (
    <li className="codex-message" data-role={isOwn ? "user" : "assistant"}>
      <p>{renderWithEntityLinks(content, entries, onLink)}</p>
      <small>
        {time} · {isOwn ? "You" : "Codex"}
        {!isOwn && (
          <LinkButton title="Save as speculative entry" onClick={() => onSave(message)}>
            ★ Save as speculative
          </LinkButton>
        )}
      </small>
    </li>
  );
}

/**
 * With entries Ann and Bo, "Ann met Bo." gives four pieces, of which numbers 0 and 2 become
 * buttons with those keys.
 */
const renderWithEntityLinks = (
  content: string,
  entries: readonly CodexEntry[],
  onLink: (entry: CodexEntry) => void,
) =>
  splitAtNames(content, entries).map(({ text, entry }, index) =>
    entry ? (
      // biome-ignore lint/suspicious/noArrayIndexKey: a name can stand there twice, and a message stays.
      <LinkButton key={index} onClick={() => onLink(entry)}>
        {text}
      </LinkButton>
    ) : (
      text
    ),
  );
