/** Something the author means to have done by a day. */
export interface Goal {
  id: string;
  action: string;
  /** A day of the author's calendar, as YYYY-MM-DD. */
  dueDate: string;
  bookId: string | null;
  status: "active" | "done";
}

export type NewGoal = Pick<Goal, "action" | "dueDate" | "bookId">;
