import type { OpenDocument } from "../OpenDocument";

/** 0 until the pages are laid out. */
export const getPageCount = ({ pagedEditor }: OpenDocument): number =>
  pagedEditor?.getLayout()?.pages.length ?? 0;
