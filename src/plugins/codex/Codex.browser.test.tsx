/*
 * Drives the whole Codex in a browser against a stubbed fetch that keeps the last posted notebook
 * in stored. The first test writes into two entries, merges them and checks what is shown and what
 * is posted, also after the panel is unmounted. The second notes which messages the posted
 * notebook holds each time an answer is asked for. As stored is shared by both tests, the later
 * one resets it.
 */
import "../../ui/theme.css";
import { useState } from "react";
import { afterEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import type { BookRecord } from "../../services/records/bookRecord";
import { openRoot } from "../../ui/rootFixture";
import { AnalysisDataProvider } from "../analysis/AnalysisDataProvider";
import { Codex } from "./Codex";

/**
 * Elizabeth starts with a description from the analysis, which the test overwrites; Lizzy has only
 * what is typed in.
 */
const BOOK: BookRecord = {
  id: "b",
  manuscriptAnalysis: {
    worldMap: {
      nodes: [
        { id: "n1", name: "Elizabeth", type: "Character" },
        { id: "n2", name: "Lizzy", type: "Character" },
      ],
      details: { n1: { description: "The second daughter" } },
    },
  },
};

/**
 * Keeps the book in state, so that a change passed to onUpdateBook is drawn again.
 */
function Desk() {
  const [book, setBook] = useState(BOOK);
  return (
    <AnalysisDataProvider book={book} onUpdateBook={setBook} token="secret" userEmail="a@b.c">
      <Codex editorView={undefined} scrollToPosition={() => {}} />
    </AnalysisDataProvider>
  );
}

let stored = "{}";
afterEach(() => vi.unstubAllGlobals());

/**
 * Part of the button's text is enough, and the first match is taken.
 */
const openEntry = (name: string) =>
  page.getByRole("button", { name, exact: false }).first().click();

test("what the author writes of two entries stands after a merge, and when the panel has gone", async () => {
  vi.stubGlobal("fetch", async (url: string, { method, body }: RequestInit) => {
    if (method === "POST" && url.endsWith("/codex/b")) stored = String(body);
    // Whatever else is asked gets the last notebook as its answer, at first an empty object.
    return Response.json(JSON.parse(stored));
  });
  const { root } = await openRoot();
  root.render(<Desk />);
  await openEntry("Lizzy");
  await page.getByLabelText("Role").fill("Heroine");
  await page.getByLabelText("Description").fill("Walks a lot");
  // The press that leaves the box finds its button where it was.
  await page.getByRole("button", { name: "← Back to list" }).click();

  await openEntry("Elizabeth");
  await page.getByLabelText("Description").fill("Quick to judge");
  await page.getByRole("combobox", { name: "Merge an entry" }).click();
  await page.getByRole("option", { name: "Lizzy (Character)" }).click();
  await page.getByRole("button", { name: "Merge", exact: true }).click();
  await expect.element(page.getByText("User · 2")).toBeVisible();
  expect(page.getByRole("list").element().children).toHaveLength(1);

  await openEntry("Elizabeth");
  // Role was written for Lizzy alone and is taken over. Description was written for both, so the
  // text of the entry that stays comes first and the other follows after a blank line.
  await expect.element(page.getByLabelText("Role")).toHaveValue("Heroine");
  await expect
    .element(page.getByLabelText("Description"))
    .toHaveValue("Quick to judge\n\nWalks a lot");
  await userEvent.fill(page.getByLabelText("Significance"), "All of it");
  // While the author is still in the box.
  await expect.poll(() => stored).toContain("All of it");
  await userEvent.fill(page.getByLabelText("Significance"), "Nearly all of it");
  // Unmounts right after the typing, so the last text has to be sent although its box is gone.
  root.render(null);
  await expect.poll(() => stored).toContain("Nearly all of it");
  // Letter case counts: "Nearly all of it" has a small a, so this finds only the earlier text.
  expect(stored).not.toContain("All of it");
  expect(stored).toContain("Walks a lot");
});

test("the service has the whole talk before it is asked", async () => {
  const talks: string[][] = [];
  vi.stubGlobal("fetch", async (url: string, { method, body }: RequestInit) => {
    if (url.endsWith("/codex/b/chat")) {
      const [thread] = JSON.parse(stored).threads;
      // Copies the talk as it was posted before this request; a question saved too late would be
      // missing from it.
      talks.push(thread.messages.map(({ content }: { content: string }) => content));
      return Response.json({ assistantMessage: { id: `a${talks.length}`, content: "Nothing." } });
    }
    if (method === "POST") stored = String(body);
    // Empty flags name no missing model, so the message box is drawn.
    return Response.json(url.endsWith("/feature-flags") ? {} : JSON.parse(stored));
  });
  stored = "{}";
  const { root } = await openRoot();
  root.render(<Desk />);
  await page.getByRole("tab", { name: "What-If" }).click();
  for (const question of ["What if it rains?", "And if not?"]) {
    await page.getByLabelText("Message").fill(question);
    await userEvent.keyboard("{Enter}");
    await expect.element(page.getByText("Nothing.").last()).toBeVisible();
    // The box is disabled while an answer is awaited, and the next question can be filled in only
    // after that.
    await expect.element(page.getByLabelText("Message")).toBeEnabled();
  }
  // The second request must find the first answer in the notebook as well as both questions.
  expect(talks).toEqual([["What if it rains?"], ["What if it rains?", "Nothing.", "And if not?"]]);
});
