import { headerFooterToProseDoc } from "../../editor/state/convert/toProseDoc";
import type { BlockContent } from "../../model/document";
import type { FlowBlock } from "./flowBlock";
import type { FlowOptions } from "./flowOptions";
import { forEachPiece } from "./flowPieces";
import { toFlowBlocks } from "./toFlowBlocks";

/** The flow blocks of a header, a footer or a note, which are no part of the text being written. */
export function convertStoredContent(
  content: readonly BlockContent[],
  options: FlowOptions,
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

export const lookAlike = (a: FlowOptions, b: FlowOptions) =>
  a.styles === b.styles &&
  a.theme === b.theme &&
  a.numbering === b.numbering &&
  a.settings === b.settings;
