import { readdirSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";
import { readBook } from "./readBook";
import { signIn } from "./signIn";
import { makeHomeFolder, startApplication } from "./startApplication";

test("a book is opened and saved in the window, a second start hands its own over, and all ends with the window", async () => {
  const home = makeHomeFolder();
  const [first, second] = [join(home, "first.docx"), join(home, "second.docx")];
  // Longer than a piece in which bytes travel, and with every value.
  const book = Uint8Array.from({ length: 5_000_000 }, (_, index) => index % 251);
  writeFileSync(first, book);
  writeFileSync(second, "second");

  // The bare editor leaves to us what the shell tells the page.
  const application = await startApplication(home, second, "--quilldesk-parity-mode");
  const { page } = application;
  // Its bytes are gone when the shell fetches them, as after a crash of the page.
  await application.window.evaluate(() => window.quilletRequest?.('{"places":["none"]}'));
  const paths = await page.evaluateHandle(() => {
    const heard: string[] = [];
    window.DesktopBridge?.onOpenWithFile?.((path) => heard.push(path));
    return heard;
  });
  await expect.poll(() => paths.jsonValue()).toEqual([second]);

  const saving = page.evaluate(async () => {
    const bridge = window.DesktopBridge;
    const opened = await bridge?.openFile?.();
    return opened && bridge?.saveFileToPath?.(opened.buffer, "a/b", opened.name, false);
  });
  await application.chooseFile(first);
  await application.chooseFile(join(home, "copy"));
  expect(await saving).toEqual({ saved: true, path: join(home, "copy.docx") });
  const backups = join(home, "Quillet", "backups", "a_b");
  for (const copy of [join(home, "copy.docx"), join(backups, readdirSync(backups)[0] ?? "")])
    expect(readFileSync(copy).equals(book)).toBe(true);

  await application.startAgain(first);
  await expect.poll(() => paths.jsonValue()).toEqual([second, first]);

  // The page has words on their way when the author closes the window.
  await page.locator("body").click();
  await page.evaluate(() => {
    let asked = 0;
    window.addEventListener("beforeunload", (event) => {
      if (++asked < 3) event.preventDefault();
      else localStorage.setItem("words", "arrived");
    });
  });
  await application.close();

  const again = await startApplication(home);
  expect(await again.page.evaluate(() => localStorage.getItem("words"))).toBe("arrived");

  // What the page prints from lies within it: with a window of its own, Electron would end.
  await again.page.evaluate(() => setTimeout(() => window.open("", "_blank")));
  await expect.poll(() => again.page.evaluate(() => window.length)).toBe(1);

  // These have nowhere to go.
  await again.page.locator("body").click();
  await again.page.evaluate(() =>
    window.addEventListener("beforeunload", (event) => event.preventDefault()),
  );
  const closing = again.close();
  await again.decide("Close without them");
  await closing;
});

test("a page that hangs is loaded anew where the author wants it, with the words typed right before", async () => {
  const first = await startApplication(makeHomeFolder());
  const openStory = async ({ page }: typeof first) => {
    await page.getByRole("rowheader", { name: "Slack Water" }).click();
    await page.locator(".layout-run").first().click();
  };
  await signIn(first.page);
  await openStory(first);
  await first.window.keyboard.type("Just now, ");
  const reloaded = first.window.waitForEvent("framenavigated");
  await first.page.evaluate(() => {
    setTimeout(() => {
      for (;;);
    });
  });
  await first.decideBeside("Load anew");
  await reloaded;
  const again = await first.reconnect();
  await openStory(again);
  await expect.poll(() => readBook(again.page)).toContain("Just now, ");
});
