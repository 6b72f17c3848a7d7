import { headerFooterToProseDoc } from "../editor/state/toProseDoc";
import type { BlockContent } from "../model/document";
import type { StyleDefinitions } from "../model/styleDefinitions";
import type { FlowBlock } from "./flowBlock";
import type { FlowOptions } from "./flowOptions";
import { forEachPiece } from "./flowPieces";
import { toFlowBlocks } from "./toFlowBlocks";

export interface StoredContentOptions extends FlowOptions {
  /** Without them, text looks as its runs say and no more. */
  styles?: StyleDefinitions;
}

/** The flow blocks of a header, a footer or a note, which are no part of the text being written. */
export function convertStoredContent(
  content: readonly BlockContent[],
  options: StoredContentOptions,
): FlowBlock[] {
  const blocks = toFlowBlocks(headerFooterToProseDoc(content, options), options);
  for (const block of blocks) {
    forEachPiece(block, (piece) => {
      delete piece.pmStart;
      delete piece.pmEnd;
    });
  }
  return blocks;
}

export const lookAlike = (a: StoredContentOptions, b: StoredContentOptions) =>
  a.styles === b.styles && a.theme === b.theme && a.numbering === b.numbering;
