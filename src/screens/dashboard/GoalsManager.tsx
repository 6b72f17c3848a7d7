import "./GoalsManager.css";
import { useEffect } from "react";
import type { Account } from "../../services/records/userProfile";
import { GoalForm } from "./GoalForm";
import { GoalItem } from "./GoalItem";
import { useGoals } from "./useGoals";

export interface GoalsManagerProps extends Account {
  /** Those that a goal can be linked to. */
  books: readonly LinkedBook[];
  /** Chosen at first and after every added goal; empty for none. */
  defaultBookId?: string;
  /** Told how many there are. */
  onGoalsChanged?: (count: number) => void;
}

export interface LinkedBook {
  id: string;
  title?: string;
}

/** The author's goals, and a form for another. */
export function GoalsManager(props: GoalsManagerProps) {
  const { token, userEmail, books, defaultBookId = "", onGoalsChanged } = props;
  const { goals, error, isLoading, add, toggle, remove } = useGoals(token, userEmail);
  const count = goals.length;
  useEffect(() => onGoalsChanged?.(count), [count, onGoalsChanged]);

  return (
    <div className="goals">
      <GoalForm books={books} defaultBookId={defaultBookId} onAdd={add} />
      {error && (
        <p className="goals__error" role="alert">
          {error}
        </p>
      )}
      {isLoading && <p>Loading goals…</p>}
      {!isLoading && !error && count === 0 && <p>No goals yet. Set yourself a deadline above.</p>}
      {!isLoading && count > 0 && (
        <ul>
          {goals.map((goal) => (
            <GoalItem
              key={goal.id}
              goal={goal}
              books={books}
              onToggle={() => toggle(goal)}
              onDelete={() => remove(goal)}
            />
          ))}
        </ul>
      )}
    </div>
  );
}
