/*
 * Runs the plug-in inside a real editor in the browser: the author switches it on, writes a few
 * words, goes through the tabs of the panel and switches it off again. Editor takes the place of
 * the screen around the editor, holding the state of the switch and starting or ending the session
 * to match.
 */
import "../../ui/tokens.css";
import { useState } from "react";
import { expect, onTestFinished, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { DocxEditor } from "../../editor/widget/DocxEditor";
import { PluginHost } from "../../editor/widget/plugins/PluginHost";
import { paragraph } from "../../editor/widget/widgetFixture";
import { makeDocx } from "../../model/read/docxFixture";
import type { WritingProfile } from "../../services/records/writingProfile";
import { openRoot } from "../../ui/rootFixture";
import { createWritingIntelligencePlugin } from "./createWritingIntelligencePlugin";
import { WritingIntelligenceDropdown } from "./panel/WritingIntelligenceDropdown";
import { endWISession, startWISession } from "./session/writingSession";

/**
 * Answers each request of the test, whatever its address. The Growth and Insights tabs are checked
 * against its dates and its mistake.
 */
const PROFILE: WritingProfile = {
  totalSessions: 2,
  weeklyStats: [{ weekStart: "2026-12-28" }, { weekStart: "2026-12-21" }],
  topMistakes: [{ original: "teh", corrected: "the", count: 3 }],
};
/**
 * Made once outside the component, so that each render hands PluginHost the same array.
 */
const plugins = [createWritingIntelligencePlugin()];

function Editor({ bytes }: { bytes: ArrayBuffer }) {
  const [isOn, setOn] = useState(false);
  const toggle = () => {
    if (isOn) endWISession();
    else startWISession("book");
    setOn(!isOn);
  };
  return (
    <PluginHost plugins={plugins}>
      <DocxEditor
        documentBuffer={bytes}
        toolbarExtra={
          <WritingIntelligenceDropdown
            token="token"
            writingIntelligenceEnabled={isOn}
            onToggle={toggle}
          />
        }
      />
    </PluginHost>
  );
}

test("the window tells how the author writes, and colours the paragraphs", async () => {
  vi.stubGlobal("fetch", async () => Response.json(PROFILE));
  // The session lives in the module and not in the component, so a test that fails halfway would
  // leave it running.
  onTestFinished(() => {
    endWISession();
    vi.unstubAllGlobals();
  });
  const { element, root } = await openRoot(1200);
  const bytes = await makeDocx(paragraph("One bell") + paragraph("and another"));
  root.render(<Editor bytes={bytes.buffer} />);
  const text = page.getByText("One bell").last();
  await expect.element(text, { timeout: 30_000 }).toBeVisible();
  await page.getByRole("button", { name: "Toggle Writing Intelligence panel" }).click();
  await expect.element(page.getByText("Writing Intelligence is off.")).toBeVisible();
  await page.getByRole("switch", { name: "Writing Intelligence" }).click();

  // This must follow the switch, because recordTransaction drops what is typed while no session
  // runs. The click and End put the caret behind "One bell", so only the first paragraph is
  // touched.
  await text.click();
  await userEvent.keyboard("{End} rang, long ago");
  await page.getByRole("button", { name: "Confidence" }).click();
  await expect.element(page.getByText("Para 1")).toBeVisible();
  const boxes = () => element.querySelectorAll(".highlight-box").length;
  // The document has two paragraphs, but listConfidenceRanges gives a range only for those written
  // in.
  await expect.poll(boxes).toBe(1);

  await page.getByRole("tab", { name: "Heatmap" }).click();
  // Whether 3 seconds have passed without a change depends on how fast the test runs, so any
  // number will do.
  await expect.element(page.getByText(/\d pauses? recorded/)).toBeVisible();
  await page.getByRole("tab", { name: "Growth" }).click();
  await expect.element(page.getByText("12-28").first()).toBeVisible();
  await page.getByRole("tab", { name: "Insights" }).click();
  await expect.element(page.getByText('"teh" → "the" (3×)')).toBeVisible();

  await page.getByRole("switch", { name: "Writing Intelligence" }).click();
  // endWISession itself dispatches nothing to the editor. The click moves the caret, and with that
  // transaction the plug-ins are asked again what to draw.
  await text.click();
  await expect.poll(boxes).toBe(0);
});
