import type { Document, RestOfDocument } from "../../../model/document";
import { pause } from "../../../model/pause";
import { convertRest } from "../../state/convert/toProseDoc";
import type { OpenDocument } from "../OpenDocument";
import { addTheRest } from "./addTheRest";
import { loadFonts } from "./useLoading";

/**
 * Lets the rest of a text follow its beginning, on which the author may be writing already. Gives back
 * the function that stops it.
 */
export function continueText(
  openDocument: OpenDocument,
  rest: RestOfDocument,
  onError: (message: string) => void,
): () => void {
  let isOver = false;
  const run = async () => {
    const { package: parts, ...beginning } = openDocument.getDocument();
    const following: Document = { ...beginning, package: { ...parts, document: rest.body } };
    void loadFonts(following);
    const addTo = await convertRest(following, { styles: parts.styles });
    // What follows takes as long as a step of its own.
    await pause();
    const view = openDocument.getBodyView();
    if (isOver || !view) return;
    // Both at once: a text without its document could not be saved.
    view.dispatch(addTo(view.state));
    openDocument.history.reset(addTheRest(openDocument.getDocument(), rest));
  };
  run().catch((error) => {
    if (!isOver) onError(`The text could not be shown: ${error.message}`);
  });
  return () => {
    isOver = true;
  };
}
