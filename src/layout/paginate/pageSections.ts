import type { DocumentBody } from "../../model/document";
import type { SectionProperties } from "../../model/section";
import type { FlowBlock } from "../flow/flowBlock";
import type { TextBox } from "../flow/objectPlace";
import { fitHeaderFooter, type HeaderFooterContent } from "../measure/headerFooterContent";
import type { PageMargins, PageSize } from "./documentLayout";
import { getMargins, getPageSize } from "./pageGeometry";

/** The page setups in a document. Those before the last one are as they were when it was read. */
export function listPageSetups(
  { sections = [] }: Pick<DocumentBody, "sections">,
  lastSection: SectionProperties | null | undefined,
) {
  return [...sections.slice(0, -1).map(({ properties }) => properties), lastSection];
}

/** Blocks whose pages have one size and the same margins. */
export interface PageSection {
  /** The index behind its last block. */
  end: number;
  pageSize: PageSize;
  margins: PageMargins;
  pageNumbers?: SectionProperties["pageNumbers"];
}

/** Pixels of a page that the text keeps, however high its header and footer are. */
const LEAST_TEXT_HEIGHT = 96;

interface RunningContent {
  headerContent?: HeaderFooterContent;
  footerContent?: HeaderFooterContent;
}

/** The sections of a text; what the last one is like the text itself does not say. */
export function listPageSections(
  blocks: readonly FlowBlock[],
  lastSection: SectionProperties | null | undefined,
  running: RunningContent = {},
): PageSection[] {
  const ends = [createSection(blocks.length, lastSection, running)];
  let following = lastSection;
  for (let index = blocks.length - 1; index >= 0; index--) {
    const block = blocks[index];
    if (block?.kind !== "sectionBreak") continue;
    // A break made in the editor divides a section into two alike.
    following = block.section ?? following;
    ends.push(createSection(index + 1, following, running));
  }
  return ends.reverse();
}

function createSection(
  end: number,
  properties: SectionProperties | null | undefined,
  running: RunningContent,
): PageSection {
  const pageSize = getPageSize(properties);
  const margins = getMargins(properties);
  const { pageNumbers } = properties ?? {};
  return { end, pageSize, margins: makeRoom(pageSize, margins, running), pageNumbers };
}

/** A header or footer that does not fit into its margin pushes the text aside. */
function makeRoom(
  pageSize: PageSize,
  margins: PageMargins,
  { headerContent, footerContent }: RunningContent,
): PageMargins {
  if (!headerContent && !footerContent) return margins;
  const contentWidth = getContentWidth({ pageSize, margins });
  const getEnd = (distance: number, content: HeaderFooterContent | undefined) =>
    content ? distance + fitHeaderFooter(content, contentWidth).height : 0;
  const room = pageSize.h - LEAST_TEXT_HEIGHT;
  const wantedBottom = Math.max(margins.bottom, getEnd(margins.footer, footerContent));
  const bottom = Math.max(margins.bottom, Math.min(wantedBottom, room - margins.top));
  const wantedTop = Math.max(margins.top, getEnd(margins.header, headerContent));
  const top = Math.max(margins.top, Math.min(wantedTop, room - bottom));
  return { ...margins, top, bottom };
}

export const getContentWidth = ({ pageSize, margins }: Pick<PageSection, "pageSize" | "margins">) =>
  pageSize.w - margins.left - margins.right;

export const getTextBox = ({
  pageSize,
  margins,
}: Pick<PageSection, "pageSize" | "margins">): TextBox => ({
  left: margins.left,
  top: margins.top,
  height: pageSize.h - margins.top - margins.bottom,
});

/** The section in which a block stands. */
export const findSection = <Section extends Pick<PageSection, "end">>(
  sections: readonly Section[],
  blockIndex: number,
): Section | undefined => sections.find(({ end }) => blockIndex < end) ?? sections.at(-1);
