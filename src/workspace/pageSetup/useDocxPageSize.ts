import { useEffect, useState } from "react";
import { type DocxPageInfo, getDocxPageSize, UNKNOWN_PAGE } from "../pageGeometry/docxPageGeometry";

/** The page of a manuscript; null until it is read for the first time. */
export function useDocxPageSize(docx: ArrayBuffer): DocxPageInfo | null {
  const [page, setPage] = useState<DocxPageInfo | null>(null);
  useEffect(() => {
    let isOver = false;
    getDocxPageSize(docx).then(
      (read) => !isOver && setPage(read),
      () => !isOver && setPage((before) => before ?? UNKNOWN_PAGE),
    );
    return () => {
      isOver = true;
    };
  }, [docx]);
  return page;
}
