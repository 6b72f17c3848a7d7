import type { Mark } from "prosemirror-model";
import { markAttrs } from "../base/markAttrs";
import { resolveFontFamily } from "./fontMapping";

/** For an editing view whose letters look, and take as much room, as they do on the page. */
export function showFont(mark: Mark): { dom: HTMLElement } {
  const { ascii, hAnsi } = markAttrs<"fontFamily">(mark);
  const name = ascii || hAnsi;
  const dom = document.createElement("span");
  if (name) dom.style.fontFamily = resolveFontFamily(name).cssFallback;
  return { dom };
}
