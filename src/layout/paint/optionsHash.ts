import { remember } from "../../model/remember";
import type { HeaderFooterContent } from "../measure/headerFooterContent";
import type { RenderPagesOptions } from "./paintedPage";

/** A text that changes with all that is the same on every page. */
export function computeOptionsHash(options: RenderPagesOptions): string {
  const { headerContent, footerContent, theme, pageBorders } = options;
  return [
    headerContent && describeContent(headerContent),
    footerContent && describeContent(footerContent),
    theme?.name,
    JSON.stringify(pageBorders),
    options.pageGap,
    options.headerDistance,
    options.footerDistance,
  ].join("\n");
}

const describeContent = ({ blocks, height }: HeaderFooterContent) =>
  `${height} ${describeBlocks(blocks)}`;

// They hold whole pictures as text, and are asked for at every key press.
const describeBlocks = remember((blocks: HeaderFooterContent["blocks"]) => JSON.stringify(blocks));
