/** What the writers ask about the file that their texts go into. */
export interface Original {
  /** An element with its children in the order that the file format wants. */
  inOrder(name: string, text: string): string;
}

/** For what goes into no file. */
export const NO_ORIGINAL: Original = { inOrder: (_name, text) => text };
