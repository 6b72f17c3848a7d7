/*
 * Draws one entry of the list as two buttons side by side: the wide one opens the entry for
 * editing, the small one goes to its first mention. Both hand the whole entry to `actions`. The
 * badge tells whether the author has edited the entry.
 */
import { memo } from "react";
import { countOf } from "../../../model/countOf";
import type { CodexEntry } from "../entries/CodexEntry";
import type { CodexActions } from "../useCodexActions";
import { ProvenanceBadge } from "./ProvenanceBadge";
import { TypeDot } from "./TypeDot";

interface EntryRowProps {
  entry: CodexEntry;
  /**
   * A number and not the edits themselves: `memo` compares props by identity, and equal counts
   * never cause a new drawing.
   */
  editCount: number;
  isSelected: boolean;
  /**
   * Has to stay the same object between drawings of the list, or `memo` spares no row.
   */
  actions: CodexActions;
}

/** Drawn again only for a change of its own: there are hundreds. */
export const EntryRow = memo(function EntryRow(props: EntryRowProps) {
  const { entry, editCount, isSelected, actions } = props;
  // Without a count, or with zero, the mention text stays empty.
  const { name, type, summary, mentionCount = 0 } = entry;
  return (
    <li>
      <button
        type="button"
        className="codex-row"
        aria-current={isSelected}
        onClick={() => actions.edit(entry)}
      >
        <TypeDot type={type} />
        <span className="codex-row__name">
          <b>{name}</b> <span className="ui-caps">{type}</span>
        </span>
        <small>{mentionCount > 0 && countOf(mentionCount, "mention")}</small>
        <em>{summary}</em>
        {editCount > 0 ? (
          <ProvenanceBadge provenance="user">User · {editCount}</ProvenanceBadge>
        ) : (
          <ProvenanceBadge provenance="extracted">Extracted</ProvenanceBadge>
        )}
      </button>
      <button
        type="button"
        className="codex-row__jump"
        title="Jump to first mention in manuscript"
        aria-label={`Jump to first mention of ${name} in manuscript`}
        onClick={() => actions.goToFirstMention(entry)}
      >
        ¶
      </button>
    </li>
  );
});
