/*
 * Shows the latest activity of the account in a card and lets the author clear it. `useLoad` holds
 * the list, the loading flag and the error; the card shows the first that applies of loading,
 * error, empty and list. Clearing changes that same state ahead of the service's answer and takes
 * it back on failure.
 */
import "./ActivityPanel.css";
import { useCallback } from "react";
import { clearActivity, getActivity } from "../../services/endpoints/writing";
import type { ActivityEvent } from "../../services/records/activityEvent";
import type { Account } from "../../services/records/userProfile";
import { Button } from "../../ui/Button";
import { Tooltip } from "../../ui/Tooltip";
import { failureText } from "../failureText";
import { ActivityItem } from "./ActivityItem";
import { PanelCard } from "./PanelCard";
import { useLoad } from "./useLoad";

const ACTIVITY_DISPLAY_LIMIT = 12;
const NO_EVENTS: readonly ActivityEvent[] = [];

export function ActivityPanel({ token, userEmail }: Account) {
  // Keeps its identity until the token or the email changes, rather than being a new function on
  // every render.
  const load = useCallback(
    () => getActivity(token, userEmail, ACTIVITY_DISPLAY_LIMIT),
    [token, userEmail],
  );
  const activity = useLoad<readonly ActivityEvent[]>({
    load,
    initial: NO_EVENTS,
    fallback: "Failed to load activity.",
  });
  const events = activity.value;

  const clear = async () => {
    // The list empties at once, before the service has answered.
    activity.setValue(NO_EVENTS);
    activity.setError(null);
    try {
      await clearActivity(token, userEmail);
    } catch (failure) {
      // `events` is still the list of the render in which the button was clicked, so it brings
      // back what was cleared. The error set next is shown in its place, because `content` checks
      // for it first.
      activity.setValue(events);
      activity.setError(failureText(failure, "Failed to clear activity."));
    }
  };

  const content = () => {
    if (activity.isLoading) return <p>Loading activity…</p>;
    if (activity.error) return <p className="panel-card__error">{activity.error}</p>;
    if (events.length === 0) {
      return <p>No activity yet. Create a book or push a new version to see it here.</p>;
    }
    return (
      <>
        <Tooltip content="Clear activity history">
          <Button variant="ghost" size="small" className="activity__clear" onClick={clear}>
            Clear
          </Button>
        </Tooltip>
        <ul className="activity">
          {events.map((event) => (
            <ActivityItem key={event.id} event={event} />
          ))}
        </ul>
      </>
    );
  };
  // A count of 0 becomes an empty badge instead of the digit.
  return (
    <PanelCard title="Activity" badge={events.length || ""}>
      {content()}
    </PanelCard>
  );
}
