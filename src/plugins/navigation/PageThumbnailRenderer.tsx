import { type CSSProperties, useLayoutEffect, useRef, useSyncExternalStore } from "react";
import type { PagePictures } from "./PagePictures";

interface PageThumbnailRendererProps {
  pictures: PagePictures;
  pageNumber: number;
  /** How small the page is made. */
  size: { width: number; height: number; scale: number };
}

/** A page as it is painted, made small; its number as long as there is no picture. */
export function PageThumbnailRenderer(props: PageThumbnailRendererProps) {
  const { pictures, pageNumber, size } = props;
  const { width, height, scale } = size;
  const sheet = useRef<HTMLDivElement>(null);
  const picture = useSyncExternalStore(pictures.subscribe, () => pictures.getPicture(pageNumber));
  useLayoutEffect(() => {
    if (!picture) return;
    // Two chapters can begin on one page.
    const copy = picture.cloneNode(true);
    sheet.current?.replaceChildren(copy);
  }, [picture]);
  return (
    <div
      // What is put into the one is nothing to React.
      key={picture ? "picture" : "number"}
      ref={sheet}
      className="page-thumbnail"
      style={{ width, height, "--page-scale": scale } as CSSProperties}
      inert
    >
      {!picture && pageNumber}
    </div>
  );
}
