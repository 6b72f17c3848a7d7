/*
 * Shows the What-If chat: the buttons of the threads, the messages of the active one, the entries
 * it has named and the box to write in. Threads live in the store, and only the waiting for an
 * answer is kept here. A message goes from MessageBox through send to the store, and the changed
 * thread then feeds the messages and the ripple anew. When the flags name a missing model, old
 * talks can still be read, but the box and the button for a new thread are gone.
 */
import "./CodexChatView.css";
import { type ReactNode, useEffect, useMemo, useRef, useState } from "react";
import type { CodexThread } from "../../../services/records/codex";
import { useFeatureFlags } from "../../../services/session/useFeatureFlags";
import { Notice } from "../../../ui/Notice";
import type { CodexEntry } from "../entries/CodexEntry";
import type { CodexStore } from "../notebook/CodexStore";
import type { CodexViewProps } from "../views/CodexViewProps";
import { TypeDot } from "../views/TypeDot";
import { ChatMessageBubble } from "./ChatMessageBubble";
import { computeRipple } from "./computeRipple";
import { MessageBox } from "./MessageBox";

/** What would happen if … : the author asks, the service answers. */
export function CodexChatView({ store, entries, actions }: CodexViewProps) {
  // There may be no flags; missingModel is then undefined and asking is allowed.
  const { missingModel } = useFeatureFlags() ?? {};
  const [isRunning, setRunning] = useState(false);
  // Undefined when the active id is not among the threads. The message box is then still drawn but
  // does not send.
  const thread = store.threads.find(({ id }) => id === store.activeThreadId);
  const { characters, locations, all } = useMemo(
    () => computeRipple(thread, entries),
    [thread, entries],
  );
  // A character goes before a location, even if the location was named earlier. Which character is
  // first depends on the order of the entries, not on that of the talk. Undefined when neither is
  // named, and the places that use it have their own wording for that.
  const subject = (characters[0] ?? locations[0])?.name;
  const send = async (content: string) => {
    if (!thread) return;
    // Disables the message box and shows the waiting line until the store is done with the
    // message.
    setRunning(true);
    await store.sendUserMessage(thread.id, content);
    setRunning(false);
  };
  return (
    <div className="codex-chat">
      <ThreadBar store={store} canAsk={!missingModel} />
      <Messages thread={thread} subject={subject} isRunning={isRunning}>
        {thread?.messages.map((message) => (
          <ChatMessageBubble
            key={message.id}
            message={message}
            entries={entries}
            onLink={actions.goToFirstMention}
            onSave={(reply) => store.saveAsSpeculative(thread.id, reply)}
          />
        ))}
      </Messages>
      {all.length > 0 && <RippleStrip entries={all} onJump={actions.goToFirstMention} />}
      {missingModel ? (
        <Notice type="info">{missingModel}</Notice>
      ) : (
        <MessageBox
          subject={subject}
          isRunning={isRunning}
          canSend={Boolean(thread)}
          onSend={send}
        />
      )}
    </div>
  );
}

/**
 * A new thread becomes active at once through the id that addThread returns. Its name counts on
 * from the number of threads: with two of them it is "What-If 3".
 */
const ThreadBar = ({ store, canAsk }: { store: CodexStore; canAsk: boolean }) => (
  <nav className="codex-threads" aria-label="Threads">
    {store.threads.map(({ id, name }) => (
      <button
        key={id}
        type="button"
        className="codex-chip"
        aria-current={id === store.activeThreadId}
        onClick={() => store.setActiveThreadId(id)}
      >
        {name}
      </button>
    ))}
    {canAsk && (
      <button
        type="button"
        className="codex-chip"
        onClick={() =>
          store.setActiveThreadId(store.addThread(`What-If ${store.threads.length + 1}`))
        }
      >
        + New
      </button>
    )}
  </nav>
);

interface MessagesProps {
  thread: CodexThread | undefined;
  subject: string | undefined;
  isRunning: boolean;
  children: ReactNode;
}

/**
 * The default subject fills the example sentence as long as the thread has named no character or
 * location.
 */
function Messages({ thread, subject = "this character", isRunning, children }: MessagesProps) {
  const list = useRef<HTMLUListElement>(null);
  // Zero without a thread as well, so the hint shows in both cases.
  const count = thread?.messages.length ?? 0;
  // biome-ignore lint/correctness/useExhaustiveDependencies: follows what is new at the end.
  useEffect(() => {
    // Runs on the first drawing and when the count or the waiting changes; other renders leave the
    // reader's scroll position alone.
    list.current?.scrollTo({ top: list.current.scrollHeight, behavior: "smooth" });
  }, [count, isRunning]);
  return (
    <ul ref={list} className="codex-messages" aria-live="polite">
      {count === 0 && (
        <li className="codex-messages__none">
          <b>Start a What-If</b>
          <p>
            Ask the Codex how a change would ripple through your book. Example: “What if {subject}{" "}
            was killed at the end of Chapter 5?” The Codex references your entities by name and
            surfaces affected scenes.
          </p>
        </li>
      )}
      {children}
      {isRunning && (
        <li className="codex-message" data-role="assistant">
          <p>Thinking… grounding in Codex</p>
        </li>
      )}
    </ul>
  );
}

interface RippleStripProps {
  entries: readonly CodexEntry[];
  onJump: (entry: CodexEntry) => void;
}

/**
 * Gets the list of all types, already cut to its greatest length by computeRipple, and is drawn
 * only when that list is not empty.
 */
const RippleStrip = ({ entries, onJump }: RippleStripProps) => (
  <section className="codex-ripple">
    <h4 className="ui-caps">Ripple · this thread</h4>
    <div className="codex-chips">
      {entries.map((entry) => (
        <button
          key={entry.id}
          type="button"
          className="codex-chip"
          title={`${entry.type} — jump to first mention`}
          onClick={() => onJump(entry)}
        >
          <TypeDot type={entry.type} size={6} />
          {entry.name}
        </button>
      ))}
    </div>
  </section>
);
