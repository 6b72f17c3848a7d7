/*
 * Shows the codex entries as a list that can be filtered by name and type and sorted, with only
 * the rows near the visible part in the page. The three controls write to one options object; a
 * deferred copy of it goes through `listEntries`, and the result is cut to the range that
 * `useRowsInView` reports. Scrolling updates that range. Everything about position rests on rows
 * of one fixed height.
 */
import "./ListView.css";
import { useDeferredValue, useLayoutEffect, useMemo, useRef, useState } from "react";
import { getFieldEdits } from "../../../services/codexNotes/fieldEdits";
import { leaveByTab, moveFocusByArrow } from "../../../ui/moveFocus";
import { SelectField } from "../../../ui/select/SelectField";
import { TextField } from "../../../ui/TextField";
import { useRowsInView } from "../../../ui/useRowsInView";
import type { CodexEntry } from "../entries/CodexEntry";
import type { CodexViewProps } from "./CodexViewProps";
import { EntryRow } from "./EntryRow";
import { type EntrySort, isOfType, type ListOptions, listEntries } from "./listEntries";

/**
 * In pixels. The list's height, its top padding and the first scroll position are all reckoned
 * from it, so it must match the height at which a row is drawn.
 */
const ROW_HEIGHT = 57;

/**
 * Entries of a type not named here have no choice of their own and are found only under "All".
 */
const TYPES = [
  { type: "Character", label: "Characters" },
  { type: "Location", label: "Locations" },
  { type: "Item", label: "Items" },
  { type: "Organization", label: "Organizations" },
  { type: "Concept", label: "Concepts" },
];

const SORTS: readonly { value: EntrySort; label: string }[] = [
  { value: "name", label: "A–Z" },
  { value: "type", label: "Type" },
  { value: "mentions", label: "Mentions" },
];

interface ListViewProps extends CodexViewProps {
  /** Begins at the selected entry, for an author who comes back to the list. */
  showsSelected: boolean;
}

export function ListView({ store, entries, actions, showsSelected }: ListViewProps) {
  const [options, setOptions] = useState<ListOptions>({ name: "", type: "all", sort: "name" });
  // The letter stands in its field before the rows have followed.
  const settled = useDeferredValue(options);
  // Follows the deferred options, so typing in the name field doesn't wait for filtering and
  // sorting. New entries count at once.
  const shown = useMemo(() => listEntries(entries, settled), [entries, settled]);
  // Counted over all entries, not the filtered ones, so the numbers in the type menu stay put
  // while the author types.
  const types = useMemo(() => countTypes(entries), [entries]);

  const list = useRef<HTMLDivElement>(null);
  // Takes only what changes and keeps the other options. The list goes back to its top, since the
  // old position means nothing in a new selection or order.
  const choose = (change: Partial<ListOptions>) => {
    setOptions({ ...options, ...change });
    list.current?.scrollTo({ top: 0 });
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: only where the list begins.
  useLayoutEffect(() => {
    // -1 when nothing is selected or the selected entry isn't in the list; the list then begins at
    // its top.
    const index = shown.findIndex(({ id }) => id === store.selectedEntityId);
    if (!list.current || !showsSelected || index < 0) return;
    // Puts the middle of the row in the middle of the view. Row 10 in a view 400 pixels high: 10.5
    // × 57 − 200 = 398.5. The browser holds values beyond either end to the nearest possible one.
    list.current.scrollTop = (index + 0.5) * ROW_HEIGHT - list.current.clientHeight / 2;
  }, []);
  // The padding stands in for the rows left out above: with `first` at 20 it is 1140 pixels, so
  // the first row drawn lies where the twentieth left-out row ends.
  const { first, end, updateRows } = useRowsInView(list, ROW_HEIGHT);
  return (
    <div className="codex-list">
      <div className="codex-filters">
        <TextField
          type="search"
          aria-label="Filter by name"
          placeholder="Filter by name…"
          value={options.name}
          onChange={({ target }) => choose({ name: target.value })}
        />
        <SelectField
          aria-label="Type"
          options={types}
          value={options.type}
          onChange={(type) => choose({ type })}
        />
        <SelectField
          aria-label="Sort"
          options={SORTS}
          value={options.sort}
          onChange={(sort) => choose({ sort })}
        />
      </div>
      <div ref={list} className="codex-view" onScroll={updateRows}>
        {shown.length === 0 && (
          <p className="codex-none">No matches. Try a different filter or search.</p>
        )}
        <ul
          style={{ height: shown.length * ROW_HEIGHT, paddingTop: first * ROW_HEIGHT }}
          onKeyDown={(event) => {
            moveFocusByArrow(event);
            leaveByTab(event);
          }}
        >
          {shown.slice(first, end).map((entry) => (
            <EntryRow
              key={entry.id}
              entry={entry}
              editCount={getFieldEdits(store.fieldEdits, entry.id).length}
              isSelected={entry.id === store.selectedEntityId}
              actions={actions}
            />
          ))}
        </ul>
      </div>
    </div>
  );
}

const countTypes = (entries: readonly CodexEntry[]) => [
  { value: "all", label: `All · ${entries.length}` },
  ...TYPES.map(({ type, label }) => {
    // Letter case doesn't matter, as in the filter itself, so the count agrees with what choosing
    // the type shows when no name is typed.
    const count = entries.filter((entry) => isOfType(entry, type)).length;
    return { value: type, label: `${label} · ${count}` };
  }),
];
