/*
 * Turns the loaded profile into three figures, two charts and a short list of facts, with a line
 * of text in their place while it loads or when no session has been counted. The charts are
 * fetched once there are at least two weeks to compare, and get the weeks reversed because they
 * draw them in the order of time.
 */
import { Suspense } from "react";
import { lazyPart } from "../../../ui/lazyPart";
import { StatCard, StatCards } from "./StatCard";
import type { LoadedProfile } from "./useWritingProfile";

// The chart library is large, and few authors look at it.
const WeekCharts = lazyPart(() => import("./WeekCharts"));

/** How the author's writing has changed over the weeks. */
export function GrowthTab({ profile, isLoading }: LoadedProfile) {
  if (isLoading) return <p className="writing-empty">Loading your growth data…</p>;
  // Catches a missing profile as well as a count of zero, so everything below can rely on a
  // profile.
  if (!profile?.totalSessions) {
    return (
      <p className="writing-empty">Complete your first writing session to see growth trends.</p>
    );
  }
  const { avgWpm = 0, totalWordsWritten = 0, weeklyStats = [], avgCorrectionRate = 0 } = profile;
  // Without a style summary the session length shows as 0 min; 90,000 ms rounds to 2 min.
  const { preferredTimeOfDay = "", avgSessionDurationMs = 0 } = profile.styleSummary ?? {};
  return (
    <>
      <StatCards>
        <StatCard label="Sessions" value={profile.totalSessions} />
        <StatCard label="Avg WPM" value={avgWpm} />
        <StatCard label="Total Words" value={totalWordsWritten.toLocaleString()} />
      </StatCards>
      {weeklyStats.length > 1 && (
        <Suspense fallback={<div className="writing-charts" />}>
          <WeekCharts weeks={weeklyStats.toReversed()} />
        </Suspense>
      )}
      <ul className="writing-facts">
        <li>
          Best writing time:{" "}
          <b>{preferredTimeOfDay.charAt(0).toUpperCase() + preferredTimeOfDay.slice(1)}</b>
        </li>
        <li>
          Avg session: <b>{Math.round(avgSessionDurationMs / 60_000)} min</b>
        </li>
        <li>
          Correction rate: <b>{(avgCorrectionRate * 100).toFixed(1)}%</b>
        </li>
      </ul>
    </>
  );
}
