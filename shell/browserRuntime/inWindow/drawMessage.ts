/*
 * Builds a question as a dialog that is not yet in the document; the caller appends it and opens
 * it as a modal. Every button carries its place as value, the form closes the box with that value,
 * and the close handler removes the box and reports the number.
 */
import type { Message } from "../windowMessages";
import { makeElement } from "./makeElement";

/** `decide` gets the place of the pressed button. */
export function drawMessage(
  { message, detail, buttons, defaultId, cancelId }: Message,
  decide: (button: number) => void,
): HTMLDialogElement {
  const box = makeElement(
    "dialog",
    {
      role: "alertdialog",
      "aria-label": message,
      // `returnValue` is text, so the first button's "0" counts as an answer and gives 0; only an
      // empty one falls back to `cancelId`.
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
