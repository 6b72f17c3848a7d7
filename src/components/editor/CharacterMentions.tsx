/*
 * Shows what the analysis of a whole manuscript has to say about one name: how often it occurs,
 * which passages feature it and which repeated phrases contain it. The component gathers all three
 * from the book record first and then renders them, with the counts as badges and the passages and
 * phrases as shortened lists. Parts of the analysis may be lacking, so it is read with optional
 * steps throughout.
 */
import type { ReactNode } from "react";
import type { BookRecord } from "../../services/records/bookRecord";
import { Badge } from "../../ui/Badge";
import { cutOff, findNames, mentions, passagesAbout, sumCounts } from "./bookMentions";
import { readRecords, readText } from "./readValues";

/**
 * Of five passages three are listed, followed by “+2 more exemplary”.
 */
const SHOWN_COUNT = 3;
const CONTEXT_LENGTH = 100;

/** What the book's analysis says of a character whom it doesn't describe. */
export function CharacterMentions({ name, book }: { name: string; book: BookRecord }) {
  const analysis = book.manuscriptAnalysis;
  const found = findNames(name, analysis?.nlpAnalysis?.entities?.topPeople);
  const count = sumCounts(found);
  const passages = passagesAbout(name, book);
  // The book's own repetition analysis steps in only where the manuscript analysis has none. One
  // that is there but lists no phrases still wins.
  const repetitions = findRepetitions(
    name,
    analysis?.repetitionAnalysis ?? book.repetitionAnalysis,
  );
  // The text of the first match, which may differ from the name on the card. It is undefined
  // without a match, but it is shown only when the count is above zero.
  const foundAs = found[0]?.text;
  return (
    <section className="character-profile__mentions">
      <h4>Mentions</h4>
      {count > 0 ? (
        <p>
          Mentioned <b>{count}</b> time{count === 1 ? "" : "s"} in the manuscript
          {foundAs !== name && ` (matched as “${foundAs}”)`}.
        </p>
      ) : (
        <p>Not detected by manuscript-level analysis.</p>
      )}
      <p className="character-profile__chips">
        <Badge color="var(--doc-blue)">NLP: {count}</Badge>
        <Badge color="var(--doc-green)">Exemplary: {passages.length}</Badge>
        {repetitions.length > 0 && (
          <Badge color="var(--doc-amber)">Repetition: {repetitions.length}</Badge>
        )}
      </p>
      <FirstOf
        items={passages.map(({ quote, page }) => (
          <>
            “{quote}”<small>— p. {page}</small>
          </>
        ))}
        rest="more exemplary"
        height={192}
      />
      {repetitions.length > 0 && <h4>Repetition Contexts</h4>}
      <FirstOf
        items={repetitions.map(({ phrase, count: times, context }) => (
          <>
            “{phrase}” ×{times}
            {context && <small>{context}</small>}
          </>
        ))}
        rest="more"
        height={128}
      />
      <small>From manuscript-level analysis (NLP, exemplary passages, repetition patterns).</small>
    </section>
  );
}

/** The first few, and how many more there are. */
function FirstOf({ items, rest, height }: { items: ReactNode[]; rest: string; height: number }) {
  // Callers may pass an empty list, which leaves no bare list element behind. The height is a
  // number, which React writes as pixels.
  if (!items.length) return null;
  return (
    <ul style={{ maxHeight: height }}>
      {items.slice(0, SHOWN_COUNT).map((item, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two may be alike, and none ever moves.
        <li key={index}>{item}</li>
      ))}
      {items.length > SHOWN_COUNT && (
        <li>
          +{items.length - SHOWN_COUNT} {rest}
        </li>
      )}
    </ul>
  );
}

/**
 * The analysis is untyped, so each value is turned into text before it is used. Only the phrase
 * decides: a name that occurs just in the context doesn't count. The context is cut for display.
 */
const findRepetitions = (name: string, analysis: Record<string, unknown> | undefined) =>
  readRecords(analysis?.repetitivePhrases)
    .map(({ phrase, count, context }) => ({
      phrase: readText(phrase),
      count: readText(count),
      context: cutOff(readText(context), CONTEXT_LENGTH),
    }))
    .filter(({ phrase }) => mentions(phrase, name));
