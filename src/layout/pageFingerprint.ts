import type { LayoutPage } from "./documentLayout";
import type { HeaderFooterContent, RenderPagesOptions } from "./paintedPage";

/** A text that changes with everything on the page that has a place. */
export function computePageFingerprint(page: LayoutPage): string {
  const { size, margins, number, footnoteReservedHeight = 0, fragments } = page;
  const parts: (string | number)[] = [size.w, size.h, number, footnoteReservedHeight];
  parts.push(margins.top, margins.right, margins.bottom, margins.left);
  for (const fragment of fragments) {
    const { kind, blockId, x, y, width, height } = fragment;
    parts.push(kind, blockId, x, y, width, height);
    if (fragment.kind === "paragraph") parts.push(fragment.fromLine, fragment.toLine);
    if (fragment.kind === "table") {
      const { fromRow, toRow, firstRowFrom = [], lastRowTo = [] } = fragment;
      parts.push(fromRow, toRow, ...firstRowFrom, ...lastRowTo);
    }
  }
  return parts.join();
}

/** A text that changes with everything on the page but its text. */
export function describePage(page: LayoutPage, { footnotesByPage }: RenderPagesOptions): string {
  const notes = footnotesByPage?.get(page.number) ?? [];
  const noteTexts = notes.map(({ displayNumber, text }) => `${displayNumber} ${text}`);
  return computePageFingerprint(page) + noteTexts.join("\n");
}

/** A text that changes with all that is the same on every page. */
export function computeOptionsHash(options: RenderPagesOptions): string {
  const { headerContent, footerContent, theme, pageBorders } = options;
  return [
    headerContent && describeContent(headerContent),
    footerContent && describeContent(footerContent),
    theme?.name,
    JSON.stringify(pageBorders),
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
