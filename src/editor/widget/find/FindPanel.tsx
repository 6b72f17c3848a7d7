import { useEffect, useState } from "react";
import { FindReplaceDialog } from "../../ui/find/FindReplaceDialog";
import type { FindResult } from "../../ui/find/findInDocument";
import type { useFindReplace } from "../../ui/find/useFindReplace";
import { useOpenDocument } from "../OpenDocument";
import { markText } from "./markText";
import { TextSearch } from "./TextSearch";

/** Finds and replaces in the open document. To be rendered as long as `find` says that it is open. */
export function FindPanel({ find }: { find: ReturnType<typeof useFindReplace> }) {
  const open = useOpenDocument();
  const [result, setResult] = useState<FindResult | null>(null);
  const [search] = useState(() => new TextSearch(open, find, setResult));
  useEffect(
    () => (result ? markText(open, search.locateCurrent) : undefined),
    [open, search, result],
  );
  useEffect(() => () => void requestAnimationFrame(open.focusActiveEditor), [open]);
  const close = () => {
    search.end();
    find.close(search.getText());
  };
  const { isOpen, searchText, replaceMode, openings } = find.state;
  return (
    <FindReplaceDialog
      isOpen={isOpen}
      onClose={close}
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
