/*
 * Renders one goal as a list row: a checkbox, the due date, the time left and the linked book, if
 * there is one. The row keeps no state; ticking and deleting go to the callbacks, and it changes
 * once the parent passes another goal.
 */
import type { Goal } from "../../services/records/goal";
import { Checkbox } from "../../ui/Checkbox";
import { daysLeft } from "./daysLeft";
import type { LinkedBook } from "./GoalsManager";

interface GoalItemProps {
  goal: Goal;
  books: readonly LinkedBook[];
  onToggle: () => void;
  onDelete: () => void;
}

export function GoalItem({ goal, books, onToggle, onDelete }: GoalItemProps) {
  const { action, dueDate, bookId, status } = goal;
  // The color ends up in a class name: an overdue goal gets is-danger.
  const { label, color } = daysLeft(dueDate);
  const isDone = status === "done";
  return (
    <li>
      <div>
        <Checkbox
          label={isDone ? <s>{action}</s> : <span>{action}</span>}
          checked={isDone}
          onChange={onToggle}
        />
        <small>
          {dueDate} · <span className={`goals__days is-${color}`}>{label}</span>
          {bookId && ` · ${titleOf(bookId, books)}`}
        </small>
      </div>
      <button type="button" aria-label="Delete goal" onClick={onDelete}>
        ×
      </button>
    </li>
  );
}

/**
 * The general wording covers both an id that isn't among the books and a book without a title.
 */
const titleOf = (bookId: string, books: readonly LinkedBook[]) =>
  books.find(({ id }) => id === bookId)?.title ?? "a linked book";
