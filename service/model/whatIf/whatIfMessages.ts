import type { CodexState, CodexThread } from "../../../src/services/records/codex";
import { shownEntities } from "../../analysis/entities/StoryEntity";
import { describeStoryApart } from "../../books/textsApart";
import { textOf } from "../../jsonBody";
import type { Bookshelf } from "../../store/Bookshelf";
import type { ModelMessage } from "../askModel";

/** Ends the id of a reply that only says why there is none. */
export const FAILED = "-err";

/** A longer talk would leave a small model no room for the story. */
const MOST_TURNS = 6;

/** The author's question, after what was said before and all that the notebook knows. */
export async function whatIfMessages(
  books: Bookshelf,
  bookId: string,
  { message, threadId, subjectEntityId }: Record<string, unknown>,
): Promise<ModelMessage[]> {
  const { title = "Untitled" } = await books.readRecord(bookId);
  const notebook = await books.readSupplement<CodexState>(bookId, "codex");
  const thread = notebook?.threads.find(({ id }) => id === threadId);
  const question = textOf(message);
  const about = { question, subjectId: subjectEntityId, notes: notebook?.fieldEdits ?? {} };
  const entities = shownEntities((await books.readSupplement(bookId, "entities")) ?? []);
  const story = await books.withText(bookId, (path) => describeStoryApart(path, entities, about));
  const instruction = `You are the notebook of the novel “${title}”, and know its story from the notes below. The author asks you what would happen if something in it were different.
Say how the change would ripple through the book: whom it touches, in which chapters, and what would have to be told anew. Call people, places and things by the names in the notes.
Build on the notes alone, and say so where they don’t tell enough. Write in the language of the question, in plain text without any markup, and no more than 200 words.

${story}`;
  return [
    { role: "system", content: instruction },
    ...answeredTurns(thread).slice(-2 * MOST_TURNS),
    { role: "user", content: question },
  ];
}

/** Questions and answers take turns, or some models refuse them. */
function answeredTurns({ messages = [] }: Partial<CodexThread> = {}): ModelMessage[] {
  return messages.flatMap(({ role, content, id }, index) => {
    const question = messages[index - 1];
    if (role !== "assistant" || question?.role !== "user" || id.endsWith(FAILED)) return [];
    return [
      { role: "user", content: question.content },
      { role, content },
    ];
  });
}
