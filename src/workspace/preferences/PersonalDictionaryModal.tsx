/*
 * Lists the author's own words and lets them be searched, added, removed one by one or cleared.
 * The words come from a hook, and the lists and buttons are drawn from what it returns. Search
 * text and pending confirmations are held by the section, while the form keeps the word being
 * typed to itself. Removing and clearing take two presses on the same button.
 */
import "./PersonalDictionaryModal.css";
import { type FormEvent, useState } from "react";
import { usePersonalDictionary } from "../../plugins/spelling/usePersonalDictionary";
import { Button } from "../../ui/Button";
import { Notice } from "../../ui/Notice";
import { TextField } from "../../ui/TextField";
import { explainRefusal, isDictionaryWord } from "./isDictionaryWord";
import { SectionDialog } from "./SectionDialog";
import { useSecondPress } from "./useSecondPress";

export const PersonalDictionaryModal = ({ onClose }: { onClose: () => void }) => (
  <SectionDialog title="Personal Dictionary" onClose={onClose}>
    <PersonalDictionarySection />
  </SectionDialog>
);

/** Changes the dictionary at once. */
function PersonalDictionarySection() {
  const { words, isKept, add, remove, clear } = usePersonalDictionary();
  const [search, setSearch] = useState("");
  // A press marks the word as awaited, which turns its button into a question; the hook gets the
  // removal to carry out once that is confirmed.
  const removal = useSecondPress(remove);
  // Kept apart from the removal of single words, so a word that waits for its second press can't
  // confirm the clearing. There is one thing to clear, hence the single key "all".
  const clearing = useSecondPress<"all">(clear);
  const isClearing = clearing.isAwaited("all");
  return (
    <div className="word-list">
      {!isKept && (
        <Notice type="warning">
          New words can't be stored: they last until you close Quillet.
        </Notice>
      )}
      <TextField
        type="search"
        aria-label="Search"
        placeholder="Search…"
        disabled={words.length === 0}
        value={search}
        onChange={({ target }) => setSearch(target.value)}
      />
      <WordList words={words} search={search} removal={removal} />
      <AddWordForm onAdd={add} />
      {words.length > 0 && (
        <Button
          variant="ghost"
          size="small"
          className={isClearing ? "word-list__confirm" : "word-list__clear"}
          onClick={() => clearing.press("all")}
        >
          {isClearing ? `Confirm clear all (${words.length})?` : "Clear all"}
        </Button>
      )}
      <p>
        Words you add here are remembered across sessions and shared between US/UK English. The
        session-only <em>Ignore</em> action is not shown.
      </p>
    </div>
  );
}

interface WordListProps {
  words: readonly string[];
  search: string;
  removal: ReturnType<typeof useSecondPress<string>>;
}

function WordList({ words, search, removal }: WordListProps) {
  // Case and outer spaces don't count: " Foo " finds "food". An empty search is contained in every
  // word and so shows the whole list.
  const sought = search.trim().toLowerCase();
  const found = words.filter((word) => word.toLowerCase().includes(sought));
  // Has to come before the check for matches: an empty dictionary finds nothing either and would
  // be reported as a failed search.
  if (words.length === 0) {
    return (
      <p className="word-list__words">
        <em>No custom words yet. Right-click a squiggle in the editor and choose </em>
        <b>Add to Dictionary</b>.
      </p>
    );
  }
  if (found.length === 0) return <p className="word-list__words">No matches for “{search}”.</p>;
  // The words themselves are the keys, which requires that none occurs twice. Each button asks
  // whether its own word is awaited, so the question appears on that row.
  return (
    <ul className="word-list__words">
      {found.map((word) => (
        <li key={word}>
          <span title={word}>{word}</span>
          <button
            type="button"
            className={removal.isAwaited(word) ? "word-list__confirm" : undefined}
            aria-label={`${removal.isAwaited(word) ? "Confirm remove" : "Remove"} ${word}`}
            onClick={() => removal.press(word)}
          >
            {removal.isAwaited(word) ? "Confirm?" : "✕"}
          </button>
        </li>
      ))}
    </ul>
  );
}

function AddWordForm({ onAdd }: { onAdd: (word: string) => void }) {
  const [text, setText] = useState("");
  // Check, hint and adding all use the trimmed word, while the field keeps the text as typed.
  const word = text.trim();
  // Without preventDefault the browser would send the form and load the page anew. A refused word
  // stays in the field to be corrected; an added one makes room for the next.
  const handleSubmit = (event: FormEvent) => {
    event.preventDefault();
    if (!isDictionaryWord(word)) return;
    onAdd(word);
    setText("");
  };
  return (
    <form onSubmit={handleSubmit}>
      <TextField
        aria-label="Add word"
        placeholder="Add word…"
        hint={explainRefusal(word)}
        value={text}
        onChange={({ target }) => setText(target.value)}
      />
      <Button type="submit" disabled={!isDictionaryWord(word)}>
        Add
      </Button>
    </form>
  );
}
