import type { BlockContent } from "../../model/document";

/** What the writers of blocks ask about the file that these go into. */
export interface Original {
  /** The text of a block inside this one that came from the file, with the changes made to it. */
  textOfBlock(block: BlockContent): string | undefined;
  /** An element with its children in the order that the file format wants. */
  inOrder(name: string, text: string): string;
}

/** For what goes into no file. */
export const NO_ORIGINAL: Original = {
  textOfBlock: () => undefined,
  inOrder: (_name, text) => text,
};
