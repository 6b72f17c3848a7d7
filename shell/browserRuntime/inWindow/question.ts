/*
 * Shows one question and resolves with the number of the chosen button. If the document is still
 * loading, it waits until that is parsed, because the styles and the dialog need its head and
 * body.
 */
import type { Message } from "../windowMessages";
import dialogsCss from "./dialogs.css?inline";
import { drawMessage } from "./drawMessage";
import frameCss from "./frame.css?inline";

/** The only thing in its window. */
export async function ask(question: Message): Promise<number> {
  // The window opens just now.
  if (document.readyState === "loading")
    await new Promise((go) => addEventListener("DOMContentLoaded", go));
  const style = document.createElement("style");
  style.textContent = `${frameCss}${dialogsCss} dialog { box-shadow: none; }`;
  document.head.append(style);
  return new Promise((decide) => {
    const box = drawMessage(question, decide);
    document.body.append(box);
    box.showModal();
  });
}
