/*
 * Asks the spelling service about a word and hands out the answer for as long as that word is
 * shown.
 */
import { useEffect, useState } from "react";
import { spellCheckService } from "../spelling/spellCheckService";

/** Other words for a misspelled one. None until they have come. */
export function useSuggestions(word: string): readonly string[] {
  const [answer, setAnswer] = useState<{ word: string; suggestions: readonly string[] }>();
  useEffect(() => {
    let isWanted = true;
    spellCheckService.suggest(word).then((suggestions) => {
      if (isWanted) setAnswer({ word, suggestions });
    });
    return () => {
      isWanted = false;
    };
  }, [word]);
  // Just after a change of word the state still holds the former word's answer.
  return answer?.word === word ? answer.suggestions : [];
}
