/*
 * Loads the login events from the desktop bridge and shows them as a count and a bar chart. The
 * badge counts all events loaded, the chart only those of its fourteen days, so the two can
 * differ. Without the bridge a sentence takes the place of the chart.
 */
import { countOf } from "../../model/countOf";
import type { LoginEvent } from "../../services/desktopBridge";
import { buildBuckets } from "./buildBuckets";
import { PanelCard } from "./PanelCard";
import { PanelChart } from "./PanelChart";
import { useLoad } from "./useLoad";

const NO_EVENTS: readonly LoginEvent[] = [];

/** How often the program was used on this computer. */
export function UsagePanel() {
  // loadEvents stands outside the component because useLoad loads again whenever it gets another
  // function.
  const { value: events, isLoading } = useLoad({
    load: loadEvents,
    initial: NO_EVENTS,
    fallback: "",
  });
  const content = () => {
    if (!window.DesktopBridge?.getLoginEvents) {
      return <p>Usage tracking is only available in the desktop app.</p>;
    }
    if (isLoading) return null;
    if (events.length === 0) return <p>No logins recorded yet on this device.</p>;
    return (
      <PanelChart
        caption="Quillet launches, last 14 days"
        bars={buildBuckets(events)}
        height={90}
      />
    );
  };
  return (
    <PanelCard title="App usage" badge={describeCount(events.length)}>
      {content()}
    </PanelCard>
  );
}

const describeCount = (logins: number) => (logins > 0 ? countOf(logins, "login") : "");

/**
 * Without the bridge the optional calls give undefined, which becomes the empty list like anything
 * else that isn't an array.
 */
async function loadEvents(): Promise<readonly LoginEvent[]> {
  const events = await window.DesktopBridge?.getLoginEvents?.();
  return Array.isArray(events) ? events : NO_EVENTS;
}
