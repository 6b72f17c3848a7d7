/*
 * Keeps the goals in the state of useLoad and adds the ways to change them. Ticking and removing
 * alter the list before the request is sent, while adding waits, because the goal to show comes
 * from the service's answer. A failed load or add sets the error; a failed tick just goes back.
 */
import { useCallback } from "react";
import { createGoal, deleteGoal, getGoals, updateGoal } from "../../services/endpoints/writing";
import type { Goal, NewGoal } from "../../services/records/goal";
import type { UserEmail } from "../../services/records/userProfile";
import { failureText } from "../failureText";
import { useLoad } from "./useLoad";

const NO_GOALS: readonly Goal[] = [];

/** All goals of the author. Changes show at once, and are taken back when the service refuses. */
export function useGoals(token: string, userEmail: UserEmail) {
  const load = useCallback(() => getGoals(token, userEmail), [token, userEmail]);
  const goals = useLoad<readonly Goal[]>({
    load,
    initial: NO_GOALS,
    fallback: "Failed to load goals.",
  });

  // Works on the latest list, so that changes made while a request was running aren't lost.
  const setStatus = ({ id }: Goal, status: Goal["status"]) =>
    goals.setValue((all) => all.map((goal) => (goal.id === id ? { ...goal, status } : goal)));

  /** Answers whether it worked. */
  const add = async (newGoal: NewGoal): Promise<boolean> => {
    try {
      const added = await createGoal(newGoal, token, userEmail);
      goals.setValue((all) => [...all, added]);
      return true;
    } catch (failure) {
      goals.setError(failureText(failure, "Failed to add goal."));
      return false;
    }
  };

  const toggle = async (goal: Goal) => {
    const status = goal.status === "done" ? "active" : "done";
    setStatus(goal, status);
    try {
      await updateGoal(goal.id, { status }, token, userEmail);
    } catch {
      // goal is still the object from before the change, so its status is the old one.
      setStatus(goal, goal.status);
    }
  };

  const remove = async ({ id }: Goal) => {
    goals.setValue((all) => all.filter((goal) => goal.id !== id));
    try {
      await deleteGoal(id, token, userEmail);
    } catch {
      // Neither the removed goal nor its place was kept, so the whole list is fetched again.
      goals.reload();
    }
  };
  return {
    goals: goals.value,
    error: goals.error,
    isLoading: goals.isLoading,
    add,
    toggle,
    remove,
  };
}
