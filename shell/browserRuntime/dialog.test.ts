/*
 * Checks that a second message settles the first with its own `cancelId`, here 1, although the
 * window never answers either of them.
 */
import { expect, test } from "vitest";
import { dialog } from "./dialog";

test("a message whose place another one takes counts as cancelled", async () => {
  const window = { isAnswering: async () => true, pushToFrame() {} } as never;
  const options = { message: "Replace the file?", buttons: ["Replace", "Cancel"], cancelId: 1 };
  const first = dialog.showMessageBox(window, options);
  void dialog.showMessageBox(window, { message: "Close the window?" });
  expect((await first).response).toBe(1);
});
