/*
 * Presses the undo and redo keys in a real browser page and reads from a button's label where the
 * history stands.
 */
import { expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import { openRoot } from "../../../ui/rootFixture";
import { useHistory } from "./useHistory";

function Counter() {
  // With an interval of 0 two quick clicks never share an entry, so two undos lead from 2 back to
  // 0.
  const { state, push, canRedo } = useHistory(0, { groupingInterval: 0 });
  return (
    <button type="button" onClick={() => push(state + 1)}>
      {state} {canRedo && "before the last"}
    </button>
  );
}

test("the undo keys work anywhere on the page", async () => {
  const { root } = await openRoot();
  root.render(<Counter />);
  const counter = page.getByRole("button");
  await counter.click();
  await counter.click();
  await userEvent.keyboard("{Control>}zz{/Control}");
  await expect.element(counter).toHaveTextContent("0 before the last");
  await userEvent.keyboard("{Control>}y{/Control}");
  await expect.element(counter).toHaveTextContent("1 before the last");
});
