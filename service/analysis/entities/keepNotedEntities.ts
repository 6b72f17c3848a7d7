import type { CodexState } from "../../../src/services/records/codex";
import type { Bookshelf } from "../../store/Bookshelf";
import type { StoryEntity } from "./StoryEntity";

/** What the author has written about in the Codex stays, though the text may call it otherwise by now. */
export async function keepNotedEntities(books: Bookshelf, bookId: string): Promise<void> {
  const codex = await books.readSupplement<CodexState>(bookId, "codex");
  await books.updateSupplement<StoryEntity[]>(bookId, "entities", (entities = []) =>
    entities.map((entity) =>
      codex?.fieldEdits[entity.id]?.length ? { ...entity, isAuthors: true } : entity,
    ),
  );
}
