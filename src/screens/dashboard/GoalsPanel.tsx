/*
 * Puts the goals into a folding card whose badge is the count that GoalsManager reports, with zero
 * turned into "" so that no badge shows.
 */
import { useState } from "react";
import { GoalsManager, type GoalsManagerProps } from "./GoalsManager";
import { PanelCard } from "./PanelCard";

export function GoalsPanel(props: Pick<GoalsManagerProps, "token" | "userEmail" | "books">) {
  const [count, setCount] = useState(0);
  return (
    <PanelCard title="Goals & plans" badge={count || ""}>
      <GoalsManager {...props} onGoalsChanged={setCount} />
    </PanelCard>
  );
}
