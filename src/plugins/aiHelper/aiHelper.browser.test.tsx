/*
 * Drives the writing helper in a browser through keys and clicks, and checks the document's text
 * and the questions that reached the service. `openEditor` renders two paragraphs, stubs `fetch`
 * with a queue of answers and clicks into the first paragraph; the tests then find the panel's
 * controls by their labels. `flags` and `isAnswering` belong to the whole module, so what one test
 * sets there holds for the tests after it.
 */
import type { EditorView } from "prosemirror-view";
import { useSyncExternalStore } from "react";
import { expect, onTestFinished, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import "../../ui/tokens.css";
import { DocxEditor } from "../../editor/widget/DocxEditor";
import { PluginHost } from "../../editor/widget/plugins/PluginHost";
import { paragraph } from "../../editor/widget/widgetFixture";
import { makeDocx } from "../../model/read/docxFixture";
import { openRoot } from "../../ui/rootFixture";
import { AnalysisDataProvider } from "../analysis/AnalysisDataProvider";
import { saveAiHelperPrefs } from "./assist/aiHelperPrefs";
import { createAiHelperDockPlugin, createAiHelperPlugin } from "./createAiHelperPlugin";
import { getAiHelperPanelOpen, subscribeAiHelperPanelOpen } from "./panelOpenFlag";

/** What the service says of itself. */
let flags: object = { modelServer: "localhost:8000" };
/** Until then, it keeps its answers back. */
let isAnswering = Promise.resolve();

const BOOK = { id: "b", title: "Bells" };
const helper = createAiHelperPlugin();
/**
 * The dock plugin is in the list only while the panel is open. Both lists are made once, so a new
 * rendering passes on the same arrays.
 */
const lists = { open: [helper, createAiHelperDockPlugin()], closed: [helper] };

interface EditorProps {
  bytes: ArrayBuffer;
  onView: (view: EditorView) => void;
}

function Editor({ bytes, onView }: EditorProps) {
  // The editor's side reports `panelOpen` to this flag, and a change of it renders the host anew
  // with the other list.
  const isOpen = useSyncExternalStore(subscribeAiHelperPanelOpen, getAiHelperPanelOpen);
  return (
    <AnalysisDataProvider book={BOOK} token="token" onUpdateBook={() => {}}>
      <PluginHost plugins={lists[isOpen ? "open" : "closed"]} backgroundPlugins={lists.closed}>
        <DocxEditor documentBuffer={bytes} onEditorViewReady={onView} />
      </PluginHost>
    </AnalysisDataProvider>
  );
}

/** An editor on two paragraphs, and a service that answers the helper with `answers`, one after the other. */
async function openEditor(...answers: object[]) {
  const asked: { text: string; action: string }[] = [];
  vi.stubGlobal("fetch", async (url: string, { body }: RequestInit) => {
    if (url.endsWith("/feature-flags")) return Response.json(flags);
    if (url.endsWith("/user/settings")) return Response.json({});
    // A request that is neither of the two above counts as a question and must have a JSON body.
    // It is noted before the wait, so `asked` has it even while the answer is held back.
    asked.push(JSON.parse(String(body)));
    await isAnswering;
    return Response.json(answers.shift() ?? {});
  });
  onTestFinished(() => {
    vi.unstubAllGlobals();
    localStorage.clear();
  });
  const { root } = await openRoot(1200);
  const bytes = await makeDocx(paragraph("The bell rung twice.") + paragraph("Nobody came down."));
  const view = await new Promise<EditorView>((onView) => {
    root.render(<Editor bytes={bytes.buffer} onView={onView} />);
  });
  const first = page.getByText("The bell rung twice.").last();
  await expect.element(first, { timeout: 30_000 }).toBeVisible();
  // Puts the caret into the first paragraph, which is what the helper then asks about.
  await first.click();
  return {
    asked,
    readText: () => view.state.doc.textBetween(0, view.state.doc.content.size, " / "),
    openHelper: () => userEvent.keyboard("{Control>}{Shift>}A{/Shift}{/Control}"),
  };
}

const suggest = (suggestion: string) => ({ mode: "rewrite", suggestion });
/**
 * Without `exact`, a name would also match a longer label that contains it.
 */
const button = (name: string) => page.getByRole("button", { name, exact: true });
const panel = page.getByRole("dialog", { name: "AI Writing Helper" });

test("Enter accepts a suggestion, but not once the author writes on", async () => {
  const { readText, openHelper, asked } = await openEditor(
    suggest("The bell rang twice."),
    suggest("The bell rang three times."),
  );
  await openHelper();
  await expect.element(panel.getByText("localhost:8000")).toBeVisible();
  await button("Generate").click();
  await expect.element(panel.getByText("The bell rang twice.")).toBeVisible();
  await userEvent.keyboard("{Enter}");
  await expect.poll(() => panel.query()).toBeNull();
  expect(readText()).toBe("The bell rang twice. / Nobody came down.");

  await openHelper();
  let answer = () => {};
  // Holds back the second answer until `answer` is called, so that the author can leave the panel
  // in between.
  isAnswering = new Promise((resolve) => {
    answer = resolve;
  });
  await button("Generate").click();
  await page.getByText("Nobody came down.").last().click();
  await userEvent.keyboard("{End}");
  answer();
  await expect.element(panel.getByText("three times")).toBeVisible();
  // The caret is back in the text, so Enter starts a new paragraph instead of accepting, and
  // "Ever" becomes the third one.
  await userEvent.keyboard("{Enter}Ever");
  expect(readText()).toBe("The bell rang twice. / Nobody came down. / Ever");
  await userEvent.keyboard("{Escape}");
  await expect.poll(() => panel.query()).toBeNull();
  expect(asked.map(({ text }) => text)).toEqual(["The bell rung twice.", "The bell rang twice."]);
});

test("a text that was changed meanwhile is not overwritten, but asked about anew", async () => {
  const { readText, openHelper, asked } = await openEditor(
    suggest("A bell."),
    suggest("Two bells."),
  );
  await openHelper();
  await button("Generate").click();
  await expect.element(panel.getByText("A bell.")).toBeVisible();
  await page.getByText("The bell rung twice.").last().click();
  await userEvent.keyboard("X");
  // The X lands wherever the click put the caret, so the text is read back and not spelled out.
  const edited = readText();
  await button("Accept").click();
  await expect.element(panel.getByText("nothing was applied")).toBeVisible();
  expect(readText()).toBe(edited);
  await button("Re-capture & retry").click();
  await expect.element(panel.getByText("Two bells.")).toBeVisible();
  // "none" makes the check fail when no second question came; an empty string would be the start
  // of any text.
  expect(edited.startsWith(asked[1]?.text ?? "none")).toBe(true);
  await button("Accept").click();
  expect(readText()).toBe("Two bells. / Nobody came down.");
});

test("what the author chooses goes with the question, and is chosen the next time", async () => {
  const { asked, openHelper } = await openEditor();
  const choose = async (list: string, option: string) => {
    await panel.getByRole("combobox", { name: list }).click();
    await page.getByRole("option", { name: option }).click();
  };
  await openHelper();
  await button("Make shorter").click();
  await choose("Profile", "Creative Partner"); // brings a tone and a strength of its own
  // Comes after the profile, which sets the strength to "improve"; the other way round, "rewrite"
  // would be lost.
  await choose("Strength", "Rewrite freely");
  await panel.getByRole("checkbox", { name: "Preserve voice" }).click();
  await panel.getByRole("textbox", { name: "Instruction" }).click();
  await userEvent.keyboard("keep it dry{Enter}");
  await expect.poll(() => asked.length).toBe(1);
  await userEvent.keyboard("{Escape}");
  await expect.poll(() => panel.query()).toBeNull();

  await openHelper();
  await button("Punchy").click();
  await button("Generate").click();
  // Profile, strength and voice outlast the closing of the panel. The action does not: it is
  // "improve" again without a click.
  const kept = { profile: "creative", strength: "rewrite", preserveVoice: false };
  await expect
    .poll(() => asked)
    .toMatchObject([
      { ...kept, action: "shorten", tone: "natural", customInstruction: "keep it dry" },
      { ...kept, action: "improve", tone: "punchy" },
    ]);
});

test("a pause brings an offer, whose continuation is put behind the paragraph", async () => {
  saveAiHelperPrefs({ pauseMs: 100, cooldownMs: 0 });
  // The blank line parts the first suggestion: "And once more." joins the caret's paragraph after
  // a space, and the rest becomes a paragraph of its own.
  const suggestions = ["And once more.\n\nThen it was still.", "It never did again."];
  const { readText, openHelper } = await openEditor(suggest("?"), {
    mode: "continue",
    suggestions,
  });
  // The paragraph has 20 characters and gets 24 more. With 44 it passes the 40 of
  // `MIN_SUGGEST_CHARS`; without them no offer would come.
  await userEvent.keyboard("{End} Ines counted the rungs.");
  // Taking up the offer asks at once: the first answer arrives without a click on "Generate".
  await button("AI suggestion available").click();
  await expect.element(panel.getByText("?")).toBeVisible();
  // Another opening drops what was suggested.
  await openHelper();
  await expect.poll(() => panel.getByText("?").query()).toBeNull();
  await button("More ▾").click();
  await button("Continue writing").click();
  await button("Generate").click();
  await panel.getByText("Then it was still.").click();
  expect(readText()).toBe(
    "The bell rung twice. Ines counted the rungs. And once more. / Then it was still. / Nobody came down.",
  );
});

test("without a language model nothing is offered, and the panel says what it needs", async () => {
  // Stays set after this test, so a test that needs a model belongs above it.
  flags = { missingModel: "Name a language model." };
  // What the service said before holds for a minute.
  vi.useFakeTimers({ toFake: ["Date"], now: Date.now() + 61_000 });
  onTestFinished(() => void vi.useRealTimers());
  // Only `Date` is faked, so the timer for this pause of 1 ms really runs.
  saveAiHelperPrefs({ pauseMs: 1, cooldownMs: 0 });
  const { openHelper } = await openEditor();
  await userEvent.keyboard("{End} Ines counted the rungs.{Shift>}{Home}{/Shift}");
  await openHelper();
  await expect.element(panel.getByText("Name a language model.")).toBeVisible();
  await userEvent.keyboard("{Enter}");
  await expect.poll(() => panel.query()).toBeNull();
  expect(page.getByRole("button", { name: /^AI / }).query()).toBeNull();
});
