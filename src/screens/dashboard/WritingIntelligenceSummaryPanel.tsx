/*
 * Loads the writing profile of an account and shows its totals with a chart of words per week. The
 * panel itself deals with loading and with a profile that has no sessions, so Summary can rely on
 * a count other than zero.
 */
import "./WritingIntelligenceSummaryPanel.css";
import { useCallback } from "react";
import { getWritingProfile } from "../../services/endpoints/writing";
import type { Account } from "../../services/records/userProfile";
import type { WeeklyWritingStats, WritingProfile } from "../../services/records/writingProfile";
import { PanelCard } from "./PanelCard";
import { PanelChart } from "./PanelChart";
import { useLoad } from "./useLoad";

const WEEK_MS = 7 * 86_400_000;

export function WritingIntelligenceSummaryPanel({ token, userEmail }: Account) {
  // Has to stay the same function until the account changes, or useLoad would fetch after every
  // render.
  const load = useCallback(() => getWritingProfile(token, userEmail), [token, userEmail]);
  const { value: profile, isLoading } = useLoad<WritingProfile | null>({
    load,
    initial: null,
    fallback: "",
  });
  const content = () => {
    if (isLoading) return <p>Loading…</p>;
    if (!profile?.totalSessions) {
      return <p>Complete your first writing session to see growth trends.</p>;
    }
    return <Summary profile={profile} />;
  };
  return <PanelCard title="Writing intelligence">{content()}</PanelCard>;
}

function Summary({ profile }: { profile: WritingProfile }) {
  // The defaults stand in for figures missing from the profile. The weeks are expected newest
  // first, since the chart reverses them; toReversed makes a copy and leaves the loaded profile as
  // it was.
  const { totalSessions, totalWordsWritten = 0, avgWpm = 0, weeklyStats = [] } = profile;
  return (
    <>
      <dl className="writing-figures">
        <Figure label={totalSessions === 1 ? "session" : "sessions"} value={totalSessions} />
        <Figure label="words" value={totalWordsWritten.toLocaleString()} />
        <Figure label="avg wpm" value={avgWpm} />
      </dl>
      {weeklyStats.length >= 2 && (
        <PanelChart
          caption="Words per week"
          bars={weeklyStats.toReversed().map(weekBar)}
          height={80}
        />
      )}
    </>
  );
}

const Figure = ({ label, value }: { label: string; value: string | number | undefined }) => (
  <div>
    <dt>{label}</dt>
    <dd>{value}</dd>
  </div>
);

/**
 * A week that starts on 2026-03-23 is labelled 03-23. Without a zone the time is read as local
 * midnight, and the bar counts as the current one until 7 × 24 hours have passed since then.
 */
const weekBar = ({ weekStart, totalWords = 0 }: WeeklyWritingStats) => ({
  label: weekStart.slice(5),
  value: totalWords,
  isNow: Date.now() - new Date(`${weekStart}T00:00`).getTime() < WEEK_MS,
});
