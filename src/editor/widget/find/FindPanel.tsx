/*
 * Joins the find dialog to the search in the open document. The dialog's calls go to one
 * `TextSearch`, which puts the matches into `find` and hands its result back through `setResult`;
 * that result redraws the dialog and has the current match marked on the pages.
 */
import { useEffect, useState } from "react";
import { FindReplaceDialog } from "../../ui/find/FindReplaceDialog";
import type { FindResult } from "../../ui/find/findInDocument";
import type { useFindReplace } from "../../ui/find/useFindReplace";
import { useOpenDocument } from "../OpenDocument";
import type { PageMatch } from "./findOnPages";
import { markText } from "./markText";
import { TextSearch } from "./TextSearch";

/** Finds and replaces in the open document. To be rendered as long as `find` says that it is open. */
export function FindPanel({ find }: { find: ReturnType<typeof useFindReplace<PageMatch>> }) {
  const openDocument = useOpenDocument();
  const [result, setResult] = useState<FindResult<PageMatch> | null>(null);
  // Made once per mount, when it notes the scroll position to which closing may return. Each
  // opening therefore needs a new mount.
  const [search] = useState(() => new TextSearch(openDocument, find, setResult));
  useEffect(
    () => (result ? markText(openDocument, search.locateCurrent) : undefined),
    [openDocument, search, result],
  );
  // `end` still needs the current match to place the caret or scroll back, so it runs before
  // `find.close`.
  const close = () => {
    search.end();
    find.close(search.getText());
  };
  const { isOpen, searchText, replaceMode, openings } = find.state;
  return (
    <FindReplaceDialog
      isOpen={isOpen}
      onClose={close}
      onOpen={search.showFound}
      onFind={search.find}
      onFindNext={search.findNext}
      onFindPrevious={search.findPrevious}
      onReplace={search.replace}
      onReplaceAll={search.replaceAll}
      initialSearchText={searchText}
      replaceMode={replaceMode}
      openings={openings}
      currentResult={result}
    />
  );
}
