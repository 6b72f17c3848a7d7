/*
 * Counts mentions off the main thread: takes texts and names from a message, runs `countMentions`
 * and posts the counts back.
 */
import { type CharacterNames, countMentions, type MentionCounts } from "./countMentions";

interface MentionsRequest {
  type: "count-mentions";
  payload: { id: string; texts: readonly string[]; characterNames: CharacterNames };
}

export interface MentionsResult {
  type: "mentions-result";
  /**
   * Repeats the id of the request, which tells answers apart.
   */
  id: string;
  result: ReadonlyMap<number, MentionCounts>;
}

addEventListener("message", ({ data }: MessageEvent<MentionsRequest>) => {
  // Messages of another type get no answer.
  if (data.type !== "count-mentions") return;
  const { id, texts, characterNames } = data.payload;
  const result = countMentions(texts, characterNames);
  postMessage({ type: "mentions-result", id, result } satisfies MentionsResult);
});
