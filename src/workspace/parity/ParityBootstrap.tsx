/*
 * Shows one editor for the file that the driver has opened, or a line of instructions while there
 * is none. The driver holds the state and this component subscribes to it, so a call from outside
 * the page leads to a new render. The driver's methods are put on the window once the component is
 * mounted.
 */
import "./ParityBootstrap.css";
import { useEffect, useState, useSyncExternalStore } from "react";
import { DocxEditor } from "../../editor/widget/DocxEditor";
import { prepareReading } from "../../editor/widget/loading/readDocx";
import { ParityDriver } from "./ParityDriver";

/** The bare editor, for checking from outside that a DOCX comes back from it as it was. */
export function ParityBootstrap() {
  // Made in the initialiser so that renders share one driver, and with it one subscription and one
  // editor ref.
  const [driver] = useState(() => new ParityDriver());
  const { generation, buffer, fixtureName, saveInfo } = useSyncExternalStore(
    driver.subscribe,
    driver.getSnapshot,
  );
  useEffect(prepareReading, []);
  // The methods can be taken off the driver because they are arrow functions that keep their
  // `this`. The ready flag is set last, so whoever waits for it finds the methods in place.
  useEffect(() => {
    const { open, save, getEditorRef } = driver;
    window.__quilldesk_parity = { open, save, getEditorRef };
    window.__QUILLDESK_PARITY_READY__ = true;
  }, [driver]);

  // The generation is the editor's key: opening a file, even the same one again, mounts a fresh
  // editor.
  return (
    <main className="parity">
      <header>
        <b>DOCX parity bootstrap</b>
        {fixtureName === undefined
          ? " — waiting for harness to call open(...)"
          : ` — fixture: ${fixtureName}`}
        {saveInfo && ` — ${saveInfo}`}
      </header>
      {buffer ? (
        <DocxEditor
          key={generation}
          ref={driver.editor}
          documentBuffer={buffer}
          showToolbar
          showRuler
          showZoomControl
          showPageNumbers
          enablePageNavigation
        />
      ) : (
        <p>
          Call <code>__quilldesk_parity.open(path)</code> with an absolute path to load a fixture.
        </p>
      )}
    </main>
  );
}
