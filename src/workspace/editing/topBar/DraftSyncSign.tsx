/*
 * Subscribes to the shared draft sync state and turns it into one short status line. The status
 * chooses the text and its tooltip; the warnings about a missing copy and the reason are decided
 * apart from it, so they can appear even when the status itself has nothing to say.
 */
import { Circle } from "lucide-react";
import { useSyncExternalStore } from "react";
import type { DraftSyncState } from "../../draftSync/BookDraft";
import { getDraftSyncState, subscribeDraftSync } from "../../draftSync/draftSync";

interface DraftSyncSignProps {
  /** The book was opened with edits that had never reached the service. */
  isRecovered: boolean;
}

/** Tells whether the service has what was written. */
export function DraftSyncSign({ isRecovered }: DraftSyncSignProps) {
  const sync = useSyncExternalStore(subscribeDraftSync, getDraftSyncState);
  const sign = describe(sync);
  // The news lasts until the first sync: once lastSyncedAt has a time, it is gone. Without a sign
  // it is left out too.
  const isNews = sign && isRecovered && sync.lastSyncedAt === null;
  // Both must hold: a missing copy alone, without a sync error, does not raise the alarm.
  const isNowhere = sync.isCopyMissing && sync.lastError !== null;
  return (
    <small role="status" className="top-bar__sync" title={sign?.title}>
      {isNowhere && <b>Your last words are saved nowhere yet</b>}
      {isNews && "Recovered your last edits ·"} {sign?.content}
      {sync.reason && <span className="top-bar__warning">{sync.reason}</span>}
    </small>
  );
}

/**
 * Null means that there is nothing to tell, which callers must allow for.
 */
function describe({ status, lastSyncedAt, lastError }: DraftSyncState) {
  switch (status) {
    case "idle":
    case "disabled":
      return null;
    case "pending":
      return {
        content: "Cloud sync pending",
        title: "Edits queued — cloud draft syncs shortly",
      };
    case "syncing":
      return {
        // It stands still: nothing moves beside the author's eyes.
        content: (
          <>
            <Circle size={10} strokeDasharray="47 16" aria-hidden="true" /> Syncing…
          </>
        ),
        title: "Syncing cloud draft…",
      };
    case "retry":
      // An error without a message of its own is told as "network".
      return {
        content: <span className="top-bar__warning">⚠ Sync retry</span>,
        title: `Draft sync failed (${lastError ?? "network"}) — retrying automatically`,
      };
    case "synced": {
      // Without a time the title ends after "synced", with no space left hanging.
      const time = lastSyncedAt === null ? "" : ` ${new Date(lastSyncedAt).toLocaleTimeString()}`;
      return { content: "Draft synced", title: `Cloud draft synced${time}` };
    }
  }
}
