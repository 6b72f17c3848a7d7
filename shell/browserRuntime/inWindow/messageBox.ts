import type { Message } from "../windowMessages";
import { drawMessage } from "./drawMessage";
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
