/*
 * Turns the phase of the assist into what the author sees: nothing before a request, a notice
 * while it runs, fails or has gone stale, and then the result. A result is laid out by its own
 * askedMode, not by the action chosen now. The draft and the accepting belong to the assist, which
 * the footer shares; only the switch between suggestion and changes is kept here.
 */
import { useEffect, useRef, useState } from "react";
import { Button } from "../../../ui/Button";
import { Notice } from "../../../ui/Notice";
import { TextArea } from "../../../ui/TextField";
import { Chip } from "./Chip";
import { DiffView } from "./DiffView";
import type { Assist } from "./useAssist";

/** How the request goes, and then what has come of it. */
export function AssistAnswer({ assist }: { assist: Assist }) {
  switch (assist.phase) {
    case "controls":
      return null;
    case "loading":
      return <Notice type="info">Working on it…</Notice>;
    // An empty errorText also gives way to the general sentence.
    case "error":
      return <Notice type="error">{assist.errorText || "Something went wrong."}</Notice>;
    case "stale":
      return (
        <Notice type="warning">
          The text under the cursor changed while the suggestion was generated — nothing was
          applied.
          <Button size="small" onClick={assist.recapture}>
            Re-capture &amp; retry
          </Button>
        </Notice>
      );
    case "result":
      return <Result assist={assist} />;
  }
}

function Result({ assist }: { assist: Assist }) {
  const { result, draft, hasTarget, target } = assist;
  // Any other phase unmounts Result, so the answer to a retry begins with the plain suggestion
  // again.
  const [showsChanges, setShowsChanges] = useState(false);
  const element = useRef<HTMLDivElement>(null);
  // In a low window it would come below the edge.
  // biome-ignore lint/correctness/useExhaustiveDependencies: for each new result.
  useEffect(() => void element.current?.scrollIntoView({ block: "nearest" }), [result]);
  // Only after the hooks, which have to run even without a result.
  if (!result) return null;
  const { askedMode, suggestion, suggestions, explanation } = result;
  // A comparison needs the old text, so it is not offered for a text the author typed in, nor once
  // a draft is begun.
  const canCompare = askedMode === "rewrite" && hasTarget && suggestion && draft === null;
  // A click on a continuation accepts that very text, with no draft in between. A draft emptied to
  // "" is still not null, so the text area stays open instead of giving way to the suggestion.
  return (
    <div ref={element} className="ai-result">
      {askedMode === "explain" && explanation && <p>{explanation}</p>}
      {canCompare && (
        <div className="ai-chips">
          <Chip active={!showsChanges} onClick={() => setShowsChanges(false)}>
            Suggestion
          </Chip>
          <Chip active={showsChanges} onClick={() => setShowsChanges(true)}>
            Changes
          </Chip>
        </div>
      )}
      {askedMode === "continue" && suggestions ? (
        suggestions.map((text) => (
          <button
            key={text}
            type="button"
            className="ai-result__text"
            onClick={() => assist.accept(text)}
          >
            {text}
          </button>
        ))
      ) : draft !== null ? (
        <TextArea
          aria-label="Suggestion"
          rows={8}
          className="ai-result__draft"
          value={draft}
          onChange={({ target: { value } }) => assist.edit(value)}
        />
      ) : (
        suggestion && (
          <div className="ai-result__text">
            {canCompare && showsChanges ? (
              <DiffView oldText={target.text} newText={suggestion} />
            ) : (
              suggestion
            )}
          </div>
        )
      )}
    </div>
  );
}
