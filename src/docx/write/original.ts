import type { BlockContent } from "../../model/document";
import type { Run } from "../../model/paragraph";
import type { RunPart } from "./MergedRun";

/**
 * What the file says of a block that the author has changed. The writers ask it, so that whatever he
 * left alone inside the block stays as it was written.
 */
export interface Original {
  /** The text of a record that is still the one that was read. */
  textOf(record: object): string | undefined;
  /** The run, cut where it is cut in the file, with what stands between the parts there. */
  partsOf(run: Run): readonly RunPart[];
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
  textOf: () => undefined,
  partsOf: (run) => [{ run, behind: "" }],
  textOfBlock: () => undefined,
  keep: (owner, _name, write) => write(owner),
};
