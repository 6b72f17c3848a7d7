import type { Message } from "../windowMessages";
import { makeElement } from "./makeElement";
import { ipcRenderer } from "./pageElectron";

/** Asks what only the author can decide. */
export function showMessages(onClose: () => void): void {
  let box: HTMLDialogElement | undefined;
  ipcRenderer.on("frame:message", (_event, message: Message) => {
    box?.remove(); // the same question, asked again
    box = drawMessage(message, (button) => {
      onClose();
      ipcRenderer.invoke("frame:decide", button);
    });
    document.body.append(box);
    box.showModal();
  });
}

function drawMessage(
  { message, detail, buttons, defaultId, cancelId }: Message,
  decide: (button: number) => void,
): HTMLDialogElement {
  const box = makeElement(
    "dialog",
    {
      role: "alertdialog",
      "aria-label": message,
      onclose: () => {
        box.remove();
        // Escape gives none.
        decide(Number(box.returnValue || cancelId));
      },
    },
    makeElement(
      "form",
      { method: "dialog" },
      makeElement("h2", {}, message),
      makeElement("p", {}, detail),
      makeElement(
        "footer",
        {},
        ...buttons.map((label, value) => {
          const isNext = value === defaultId;
          return makeElement(
            "button",
            { value, class: isNext ? "next" : null, autofocus: isNext },
            label,
          );
        }),
      ),
    ),
  );
  return box;
}
