import type { BlockContent } from "../../model/document";

/** What the file says of a block that the author has changed, beyond what the model knows. */
export interface Original {
  /** The text of a block inside this one that came from the file, with the changes made to it. */
  textOfBlock(block: BlockContent): string | undefined;
  /**
   * The child element `name` of `owner`, which `write` gives in full: with no more than the changes
   * made since `owner` was read, as far as that is known.
   */
  keep<Owner extends object>(owner: Owner, name: string, write: (owner: Owner) => string): string;
}

/** For what was made here and not read from a file. */
export const NO_ORIGINAL: Original = {
  textOfBlock: () => undefined,
  keep: (owner, _name, write) => write(owner),
};
