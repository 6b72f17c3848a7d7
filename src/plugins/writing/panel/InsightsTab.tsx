/*
 * Joins two sources: advice and frequent mistakes from the stored profile, and the corrections of
 * the running session. Fixed rules turn the profile into advice, while both lists of word pairs
 * are drawn by the same component. A section without entries is left out, and a single line of
 * text replaces them all when all three are empty.
 */
import type { WritingProfile } from "../../../services/records/writingProfile";
import { useWritingIntelligenceState } from "../session/writingSession";
import type { LoadedProfile } from "./useWritingProfile";

/**
 * Limits both lists, but from different ends: the first ten stored mistakes, and the last ten
 * corrections of the session. With 14 corrections the heading says 14 and the list shows the
 * latest ten.
 */
const SHOWN_ENTRIES = 10;

/** What the author could do better, and which words are often mended. */
export function InsightsTab({ profile, isLoading }: LoadedProfile) {
  const { correctionEvents } = useWritingIntelligenceState();
  if (isLoading) return <p className="writing-empty">Loading insights…</p>;
  // A missing profile just leaves these two lists empty; the session's corrections can still be
  // shown.
  const insights = profile ? listInsights(profile) : [];
  const mistakes = profile?.topMistakes?.slice(0, SHOWN_ENTRIES) ?? [];
  if (insights.length + mistakes.length + correctionEvents.length === 0) {
    return <p className="writing-empty">Insights will appear after a few writing sessions.</p>;
  }
  return (
    <>
      {insights.length > 0 && (
        <section>
          <h3>Coaching insights</h3>
          <ul className="writing-insights">
            {insights.map((insight) => (
              <li key={insight}>{insight}</li>
            ))}
          </ul>
        </section>
      )}
      {mistakes.length > 0 && (
        <section>
          <h3>Personal mistake dictionary (top {mistakes.length})</h3>
          <Corrections corrections={mistakes} maxHeight={192} />
        </section>
      )}
      {correctionEvents.length > 0 && (
        <section>
          <h3>Corrections this session ({correctionEvents.length})</h3>
          <Corrections corrections={correctionEvents.slice(-SHOWN_ENTRIES)} maxHeight={128} />
        </section>
      )}
    </>
  );
}

/**
 * Each rule adds at most one sentence, in a fixed order. The sentences have to differ from each
 * other, because the list uses them as React keys.
 */
function listInsights({ styleSummary, avgCorrectionRate = 0, topMistakes }: WritingProfile) {
  const insights: string[] = [];
  if ((styleSummary?.avgPauseFrequency ?? 0) > 10) {
    insights.push(
      "You pause frequently while writing — try setting a 5-minute free-write timer to build flow.",
    );
  }
  // The rate is a fraction, so advice starts above 15%; a missing rate counts as 0 and gives none.
  if (avgCorrectionRate > 0.15) {
    insights.push("Your correction rate is high. Slowing down slightly could reduce rewrites.");
  }
  // The first entry is taken for the most common one, which relies on the profile listing its
  // mistakes by falling count.
  const mistake = topMistakes?.[0];
  if (mistake) {
    const { original, corrected, count } = mistake;
    insights.push(
      `Your most common correction: "${original}" → "${corrected}" (${count}×). Consider adding this to your spellcheck custom dictionary.`,
    );
  }
  if (styleSummary?.preferredTimeOfDay === "night") {
    insights.push("You write most at night. Your peak creative window may be after 9 pm.");
  }
  return insights;
}

interface CorrectionsProps {
  /**
   * Session corrections carry no `count`, as each is a single event; the "×" figure is then left
   * out.
   */
  corrections: readonly { original: string; corrected: string; count?: number }[];
  /** Pixels. */
  maxHeight: number;
}

const Corrections = ({ corrections, maxHeight }: CorrectionsProps) => (
  <ul className="writing-list" style={{ maxHeight }}>
    {corrections.map(({ original, corrected, count }, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: the same words may be corrected twice.
      <li key={index} className="writing-correction">
        <del>{original}</del>
        <span>→</span>
        <ins>{corrected}</ins>
        {count !== undefined && <span>{count}×</span>}
      </li>
    ))}
  </ul>
);
