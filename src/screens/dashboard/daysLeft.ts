const DAY_MS = 86_400_000;

/** How long there is until a day, given as YYYY-MM-DD in the author's calendar. */
export function daysLeft(dueDate: string): {
  label: string;
  color: "danger" | "warning" | "muted";
} {
  const due = new Date(`${dueDate}T00:00`).getTime();
  const today = new Date().setHours(0, 0, 0, 0);
  // Rounded, since a day may have 23 or 25 hours.
  const days = Math.round((due - today) / DAY_MS);
  if (days < 0) return { label: `${-days}d overdue`, color: "danger" };
  if (days === 0) return { label: "due today", color: "warning" };
  return { label: `${days}d left`, color: "muted" };
}
