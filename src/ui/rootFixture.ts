import { createRoot } from "react-dom/client";
import { onTestFinished } from "vitest";
import { page } from "vitest/browser";

/** For tests: a place to draw in, until the test ends. */
export async function openRoot(windowWidth = 1000) {
  await page.viewport(windowWidth, 800);
  const element = document.body.appendChild(document.createElement("div"));
  element.style.height = "700px";
  const root = createRoot(element);
  onTestFinished(() => {
    root.unmount();
    element.remove();
  });
  return { element, root };
}
