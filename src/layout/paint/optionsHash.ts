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

// Headers hold whole pictures as text, and they are asked for at every key press.
const descriptions = new WeakMap<HeaderFooterContent["blocks"], string>();

function describeContent({ blocks, height }: HeaderFooterContent): string {
  const description = descriptions.get(blocks) ?? JSON.stringify(blocks);
  descriptions.set(blocks, description);
  return `${height} ${description}`;
}
