/**
 * Compares two texts by which words occur in them, not by position: a word is marked only if the
 * other text lacks it altogether, so one that merely moved is not. Below both texts the removed
 * words are listed again.
 */
interface DiffViewProps {
  oldText: string;
  newText: string;
}

/** Both texts, with the words marked that the other one does not have. */
export function DiffView({ oldText, newText }: DiffViewProps) {
  const oldWords = listWords(oldText);
  const newWords = listWords(newText);
  const kept = new Set(newWords);
  const known = new Set(oldWords);
  // From "the old dog" to "the dog barked" this leaves "old".
  const removed = oldWords.filter((word) => !kept.has(word));
  return (
    <div className="ai-diff">
      <p>{oldWords.map((word, index) => markWord(word, index, !kept.has(word) && "del"))}</p>
      <p>{newWords.map((word, index) => markWord(word, index, !known.has(word) && "ins"))}</p>
      <p>{removed.map((word, index) => markWord(word, index, "del"))}</p>
    </div>
  );
}

/**
 * The filter drops the empty strings that spaces at either end would give.
 */
const listWords = (text: string) => text.split(/\s+/).filter(Boolean);

function markWord(word: string, index: number, Mark: "del" | "ins" | false) {
  return Mark ? (
    <span key={index}>
      <Mark>{word}</Mark>{" "}
    </span>
  ) : (
    `${word} `
  );
}
