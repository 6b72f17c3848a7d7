/*
 * Checks that a name without an icon is rendered as text, with a warning; "constructor" is a name
 * that plain objects inherit, so a bare lookup would find something.
 */
import { renderToStaticMarkup } from "react-dom/server";
import { expect, test, vi } from "vitest";
import { MaterialSymbol } from "./MaterialSymbol";

test.each(["constructor", "Undo"])("%s is no icon, and stands there as a word", (name) => {
  const warn = vi.spyOn(console, "warn").mockReturnValue();
  expect(renderToStaticMarkup(<MaterialSymbol name={name} size={16} />)).toBe(
    `<span class="" style="font-size:16px;width:16px;height:16px">${name}</span>`,
  );
  expect(warn).toHaveBeenCalledWith(`Icon not found: ${name}`);
});
